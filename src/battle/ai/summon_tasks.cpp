/*
 * Lets an enemy call others, by index, by key or at given places. SummonTask checks who calls and
 * how many are there already, starts the SummonAsync of its kind and ends when that task does.
 * Kinds with a motion go through Animate, which makes the call at the animation's event and not at
 * the start.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"

// Enemies call others.
namespace Korvane {
namespace {

struct SummonTask : ActionTask {
  FIELDS((int, LimitSummonCount, 3), (std::string, SummonKey))  // without a key: by index, or the first set

 protected:
  virtual Task<> SummonAsync() = 0;
  void OnStarted() final {
    if (!Enemy()) LogError("Only enemy can use");
    // The limit is looked at only before the call: with 2 of 3 there, the task goes ahead without
    // counting how many the call will bring.
    if (!Enemy() || Enemy()->CurrentSummonMonsterCount >= LimitSummonCount) return End();
    EndAfter(SummonAsync());
  }
  // After a pause it doesn't wait for the rest of the animation.
  void OnResumed() final { End(); }
  // With the animation; `summon` comes at its event.
  Task<> Animate(std::function<void()> summon, bool isCalledOffByJump) {
    Ptr<CharacterAnimation> animation = Enemy()->Animation();
    Subscriptions events;
    animation->OnSummon.AsStream().First().Subscribe([summon](Unit) { summon(); }).AddTo(events);
    // A jump drops both subscriptions, so a summon event that comes after it calls nobody.
    if (isCalledOffByJump)
      animation->OnJumpStart.Subscribe([&events](Unit) { events.Clear(); }).AddTo(events);
    co_await Enemy()->Life().Wait(animation->SummonAsync());
  }
};

// Around itself.
struct NcSummon final : SummonTask {
  MIXED_RECORD(NcSummon)
  FIELDS_AFTER(SummonTask, (int, SummonIndex, 1))
 protected:
  Task<> SummonAsync() override {
    return Animate([this] { Enemy()->SummonAsync(SummonIndex, SummonKey); }, true);
  }
};
REGISTER_MIXED_RECORD(NcSummon);

struct NcSummonWithoutMotion final : SummonTask {
  MIXED_RECORD(NcSummonWithoutMotion)
  FIELDS_AFTER(SummonTask, (int, SummonIndex, 1))
 protected:
  Task<> SummonAsync() override {
    Enemy()->SummonAsync(SummonIndex, SummonKey);
    // Already finished, so the task doesn't wait for the call that it has just made.
    return Task<>::FromResult();
  }
};
REGISTER_MIXED_RECORD(NcSummonWithoutMotion);

// At places of the room, from 0 to 1.
struct NcSummonByCoordinate final : SummonTask {
  MIXED_RECORD(NcSummonByCoordinate)
  FIELDS_AFTER(SummonTask, (bool, WithoutMotion), (std::vector<glm::vec2>, Positions))
 protected:
  Task<> SummonAsync() override {
    if (WithoutMotion) return Enemy()->SummonAsync(Places(), SummonKey);
    // Here the task lasts as long as the animation, while without motion it lasts as long as the
    // call itself.
    return Animate([this] { Enemy()->SummonAsync(Places(), SummonKey).Forget(); }, false);
  }

 private:
  std::vector<glm::vec3> Places() const {
    std::vector<glm::vec3> places;
    for (auto position : Positions)
      places.push_back(BattleUtil::NormalizePositionToWorldPosition(position, true));
    return places;
  }
};
REGISTER_MIXED_RECORD(NcSummonByCoordinate);

}  // namespace
}  // namespace Korvane
