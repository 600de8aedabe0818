/*
 * Keeps the registry of samples and runs the step that opens one. The feature files fill the
 * registry at program start; the step logs in, waits for rest, looks the name up and starts the
 * opening. It then watches the screen and the started task together, so an error in a sample ends
 * the step at once. The helpers at the end give the samples their account data and rewards.
 */
#include "app/journey/samples/samples.h"

#include <map>

#include "app/journey/laws/purse_law.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/home.h"
#include "engine/core/loop.h"
#include "master/reward_masters.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {
namespace {

// A static inside a function is made on the first call. AddSamples is called while other files'
// constants are initialised, in no fixed order, so a plain global might not exist yet.
std::map<std::string, std::function<Task<>()>>& Samples() {
  static std::map<std::string, std::function<Task<>()>> samples;
  return samples;
}

template <class Model>
Model FirstHeld(const std::vector<Model>& models, const char* what) {
  if (models.empty()) throw std::runtime_error(fmt::format("this player has no {}", what));
  return models.front();
}

Task<> StartOpening(const Step& step) {
  // The first word is "open" itself. "open PopupProfile locked" has three words and looks for
  // "PopupProfile locked"; with two words the screen's name alone is the key.
  auto name = step.words.size() > 2 ? step.Word(1) + " " + step.Word(2) : step.Word(1);
  if (auto sample = Samples().find(name); sample != Samples().end()) return sample->second();
  if (auto scene = TryParseEnum<E_Scene>(name)) SceneMove::Move(*scene);
  // Reached only without a sample. If no scene is loading now, the name was no scene or the move
  // didn't start one, and the step fails.
  if (!SceneManager::IsLoading()) step.Fail("it has no sample in src/app/journey/samples");
  return Task<>::FromResult();
}

Task<> OpenSample(Step step) {
  co_await LogInAsync(step);
  co_await step.WaitFor(&IsAtRest);
  fmt::print("open {}\n", step.Word(1));                      // for sandbox/play-journeys
  if (step.Word(1).starts_with("Popup")) DistrustBalances();  // the gains of a sample never come
  auto opening = StartOpening(step);
  // The task isn't awaited, as a popup's sample may last until the popup is closed. It is enough
  // that the popup is shown, or the scene reached and at rest.
  co_await step.WaitFor([&] {
    if (opening.Failed()) step.Fail(Describe(opening.Error()));
    return IsPopupShown(step.Word(1)) || (IsScene(step.Word(1)) && IsAtRest());
  });
  co_await Delay(0.5, Clock::Unscaled);  // it moves in
}

[[maybe_unused]] const bool openSteps =
    AddSteps({{"open SCREEN", &OpenSample, 120}, {"open SCREEN SAMPLE", &OpenSample, 120}});

}  // namespace

bool AddSamples(std::vector<Sample> samples) {
  // A name that is registered twice keeps the later opening.
  for (auto& sample : samples) Samples()[sample.name] = std::move(sample.open);
  return true;
}

std::vector<std::string> SampleNames() {
  std::vector<std::string> names;
  // The map is ordered, so the names come out sorted.
  for (auto& [name, open] : Samples()) names.push_back(name);
  return names;
}

std::shared_ptr<UserDataModel> SampleUser() { return GetHeaderUserModel(); }
std::shared_ptr<UserRecoveryModel> SampleStamina() {
  return UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir);
}
Shared<UserCharacterModel> SampleHero() { return FirstHeld(UserCharacterUseCase().GetAll(), "hero"); }
Shared<UserEquipModel> SampleEquip() { return FirstHeld(UserEquipUseCase().GetAll(), "equipment"); }
Row<WorldMaster> SampleWorld() { return WorldMaster::Get(10011); }

std::vector<Reward> SampleRewards() {
  DistrustBalances();  // they never come
  auto material = ItemMaster::OfType("Material");
  return {std::make_shared<RewardGoods>(GoodsRewardPacket{.GoodsType = GoodsType::Coin, .Value = 12500}),
          std::make_shared<RewardGoods>(GoodsRewardPacket{.GoodsType = GoodsType::Moonstone, .Value = 80}),
          std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = material->id, .Value = 3})};
}

}  // namespace Korvane
