/*
 * Measures each frame of a fight against the moment when something began to keep the player from
 * it. Find holds that moment in _since while one holder follows another without a gap, and renews
 * it in every frame without one, so small drifts add up instead of being forgotten. FindInHit
 * relies on the same moment, and so on Find running every frame.
 */
#include "app/journey/laws/interruption_law.h"

#include "app/journey/screen_reader.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/popups/popup_battle_continue.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/enemy_manager.h"
#include "framework/data/network/base_request.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/scene/scene_manager.h"
#include "scenes/tutorial/tutorial_manager.h"

namespace Korvane {
namespace {

// What keeps the player from the fight; empty for nothing.
std::string HolderNow() {
  // Asked first, because FindInOffer knows an offer by the popup's name.
  if (auto* popup = WaitingPopup()) return popup->Host().Name();
  if (InputBlockController::IsBlocking()) return "a block of the input";
  if (BaseRequest::IsAwaitingReply()) return "a call";
  auto* scene = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene());
  auto* lessons = scene ? TutorialManager::Of(*scene) : nullptr;
  return lessons && lessons->IsWaitingForPlayer() ? "a lesson" : "";
}

}  // namespace

auto InterruptionLaw::Now(const BattleManager& battle) -> Moment {
  Moment moment{HolderNow(), battle.RoomTimer};
  // Distances are needed only behind a holder; without one the map stays empty.
  if (moment.Holder.empty()) return moment;
  for (auto& enemy : battle.EnemyManager->FieldEnemies())
    if (enemy && !enemy->IsDie())
      moment.Distances[enemy.Get()] =
          glm::distance(enemy->Position(), battle.PlayerManager->ControlHero()->Position());
  return moment;
}

std::string InterruptionLaw::Find(const BattleManager& battle) {
  auto now = Now(battle);
  auto countdown = FindInCountdown();
  // Leaves _lastHolder untouched, so a change of holder is still noticed in the next frame.
  if (!countdown.empty()) return countdown;
  // The exchange must come before FindInOffer, which reads the new holder from _lastHolder.
  if (now.Holder != std::exchange(_lastHolder, now.Holder)) {
    auto offer = FindInOffer(battle);
    if (!offer.empty()) return offer;
  }
  if (now.Holder.empty() || _since.Holder.empty()) {
    _since = std::move(now);
    return {};
  }
  constexpr float shortest = 0.1f;  // seconds; one thing may follow another within a frame
  // With a start at 12.0, a clock at 12.05 passes and one at 12.3 is reported as 0.3 s.
  if (now.RoomTimer - _since.RoomTimer > shortest)
    return fmt::format("the room's clock ran {:.1f} s behind {}", now.RoomTimer - _since.RoomTimer,
                       now.Holder);
  constexpr float step = 0.5f;  // who was pushed slides on
  // From 4.0 at the start, 3.6 passes and 3.4 is a breach. An enemy who appeared later has no
  // earlier distance and is skipped.
  for (auto& [enemy, distance] : now.Distances)
    if (auto before = _since.Distances.find(enemy);
        before != _since.Distances.end() && before->second - distance > step)
      return fmt::format("{} came {:.1f} nearer behind {}", enemy->Host().Name(), before->second - distance,
                         now.Holder);
  return {};
}

std::string InterruptionLaw::FindInHit(const GoCharacterBase& victim) const {
  // Both must hold: Find has seen the interruption begin, and it still lasts at the time of the
  // hit.
  auto holder = _since.Holder.empty() ? "" : HolderNow();
  return holder.empty() ? "" : fmt::format("{} was hurt behind {}", victim.Host().Name(), holder);
}

std::string InterruptionLaw::FindInOffer(const BattleManager& battle) const {
  bool isOffer = _lastHolder.starts_with("PopupRelic") && _lastHolder != "PopupRelicDetail";
  if (!isOffer || battle.IsRunWon()) return {};
  if (battle.PlayerManager->ControlHero()->IsDie()) return _lastHolder + " came to a fallen hero";
  return battle.IsPlayingTagSkillAnimation ? _lastHolder + " covers a tag" : "";
}

std::string InterruptionLaw::FindInCountdown() {
  const PopupBattleContinue* offer = nullptr;
  for (auto* popup : PopupsOnScreen())
    if (auto* found = popup->Get<PopupBattleContinue>()) offer = found;
  bool isReachable = !offer || (WaitingPopup() == offer && !InputBlockController::IsBlocking());
  // Empty while the player can answer, which also restarts the comparison. A breach takes two
  // successive looks out of his reach with different texts, such as "9" and then "8".
  auto shown = isReachable ? "" : offer->_countdown->text;
  auto before = std::exchange(_countdown, shown);
  return before.empty() || shown.empty() || before == shown ? ""
                                                            : "\"Continue?\" counts where nobody can answer";
}

}  // namespace Korvane
