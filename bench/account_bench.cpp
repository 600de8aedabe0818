/*
 * Times the use cases that list heroes and equipment against a generated account held in memory.
 * Each benchmark builds its own Account before its timed loop, so filling the tables isn't
 * measured, and the account's destructor resets the shared repository for the next one.
 */
#include <benchmark/benchmark.h>

#include "large_account.h"

// "One by one" asks for each hero alone, which looks at everybody's abilities each time.

namespace Korvane {
namespace {

using namespace Large;

void AllHeroes(benchmark::State& state) {
  Account account(static_cast<int>(state.range(0)));
  for (auto _ : state) benchmark::DoNotOptimize(UserCharacterUseCase(account.data).GetAll());
}
void AllHeroesOneByOne(benchmark::State& state) {
  Account account;
  // One use case serves all rounds here, whereas AllHeroes makes a new one in each round and
  // counts that too.
  UserCharacterUseCase heroes(account.data);
  for (auto _ : state) {
    for (int i = 1; i <= Heroes; ++i) benchmark::DoNotOptimize(heroes.GetModel(i));
  }
}
void AllEquipment(benchmark::State& state) {
  Account account;
  for (auto _ : state) benchmark::DoNotOptimize(UserEquipUseCase(account.data.Equip).GetAll());
}
void WhatCanBeFused(benchmark::State& state) {
  Account account;
  for (auto _ : state) benchmark::DoNotOptimize(UserEquipUseCase(account.data.Equip).CanFusion());
}

// Runs with 500 and with 1,000 heroes: a cost that is linear doubles, one where each hero looks at
// all others grows fourfold.
BENCHMARK(AllHeroes)->ArgName("times")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
BENCHMARK(AllHeroesOneByOne)->Unit(benchmark::kMillisecond);
BENCHMARK(AllEquipment)->Unit(benchmark::kMillisecond);
BENCHMARK(WhatCanBeFused)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Korvane
