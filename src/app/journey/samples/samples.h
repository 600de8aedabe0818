#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/navigation/open_popup.h"
#include "common/navigation/scene_move.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

class UserRecoveryModel;

// How "open NAME" opens a screen. Each feature has a file here:
//
//   [[maybe_unused]] const bool shopSamples = AddSamples({
//       {"ScCharacter", [] { SceneMove::ToCharacter(SampleHero()->Uid, false); }},
//       {"PopupProfile", [] { return ShowSample<PopupProfile>(SampleUser()); }},
//       {"PopupProfile locked", []() -> Task<> { co_await …; }},  // "open PopupProfile locked"
//   });
//
// A scene that SceneMove::Move reaches needs none.
struct Sample {
  template <class Open>
  Sample(std::string name, Open open) : name(std::move(name)) {
    if constexpr (std::is_void_v<std::invoke_result_t<Open>>)
      this->open = [open] { return open(), Task<>::FromResult(); };
    else
      this->open = open;
  }
  std::string name;
  std::function<Task<>()> open;
};
bool AddSamples(std::vector<Sample> samples);
std::vector<std::string> SampleNames();

// Makes the popup and calls its ShowAsync.
template <class Popup, class... Args>
Task<> ShowSample(Args... args) {
  co_await OpenPopupAsync<Popup>(std::move(args)...);
}

// What a sample takes from the tables; it throws where they lack it.
template <class Pointer>
Pointer Existing(Pointer thing) {
  if (!thing) throw MissingObject("What this screen shows");
  return thing;
}

// From the player's account. They throw where it has none.
std::shared_ptr<UserDataModel> SampleUser();
std::shared_ptr<UserRecoveryModel> SampleStamina();
Shared<UserCharacterModel> SampleHero();
Shared<UserEquipModel> SampleEquip();
// The first floor.
Row<WorldMaster> SampleWorld();
// Coins, gems and an item, which the account doesn't get.
std::vector<Reward> SampleRewards();

}  // namespace Korvane
