/*
 * Sets up and plays special moments of a fight: a relic or penalty gained at will, charge attacks,
 * tag skills and a hero's fall. The steps wait for a fight and then work on the party through
 * Party(). Spar strings the parts together: it makes the fighters undying, then charges, fights
 * and tags once for each hero. The undying state outlasts it, until "finish sparring" or a
 * finished "charge until" ends it.
 */
#include "app/journey/screen_reader.h"
#include "app/journey/steps/battle_player.h"
#include "app/journey/steps/sandbox_commands.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "battle/views/relic_cards.h"
#include "engine/core/loop.h"

namespace Korvane {
namespace {

// Asks for no battle first, so there must be one when it is called.
PlayerManager& Party() { return *BattleManager::Instance()->PlayerManager; }

Task<> GainRelic(Step step) {
  auto row = HeroSkillMaster::GetOrDefault(step.Word(1));
  // Checked before the wait, so that a wrong name fails at once.
  if (!row) step.Fail("there is no such relic");
  co_await step.WaitFor(&HasFightBegun);
  // An offer may have brought it already, or waits with it until a dog is caught.
  for (auto& held : Party().ControlHero()->HeroSkillManager->Skills())
    if (held->Master == row && held->IsMaxLevel()) co_return;
  // A card that offers the relic is enough: the step leaves it there and adds no second one.
  for (auto* card : Object::FindAll<RelicShopViewItem>(true))
    if (card->Data.HeroSkill && card->Data.HeroSkill->Master == row) co_return;
  // The server comes first. If it refuses, the step fails here and the client doesn't hold a relic
  // that the server knows nothing of.
  co_await CommandServerAsync(step, {"relic", std::to_string(row->id)});
  Party().AddHeroSkill(std::make_shared<DataHeroSkill>(row), true);
}

Task<> SufferPenalty(Step step) {
  auto row = StagePenaltyMaster::First<&StagePenaltyMaster::PenaltyType>(step.Word(1));
  if (!row) step.Fail("there is no such penalty");
  co_await step.WaitFor(&HasFightBegun);
  auto penalty = std::make_shared<DataStagePenalty>(row);
  penalty->SetReleaseRoomCount(2, E_StageEventType::DeathCall);
  // Applied in the client's battle alone; no command tells the server of it.
  BattleManager::Instance()->Stage->PenaltyManager->Apply(penalty);
}

Task<> FightForAsync(Step step, double seconds) {
  BattlePlayer player(step);
  co_await player.PlayUntilAsync([end = Time::Now() + seconds] { return Time::Now() >= end; });
}

// The hero walks in a circle until he is charged. A blow may stop him, and then he begins anew.
Task<> MakeChargeAttackAsync(Step step) {
  constexpr float push = 140;  // pixels; more would be a dash
  // An attack shows in this count, and the loop runs until it changes.
  int before = Party().ChargeAttackCount();
  double end = Time::Now() + step.within;
  Hands::Stick stick;
  bool hasReleased = false;
  while (Party().ChargeAttackCount() == before) {
    if (Time::Now() > end)
      step.Fail(Party().ControlHero()->DataHero->Master->Name + " made no charge attack");
    // Four radians a second, so a full circle takes about 1.6 seconds.
    auto angle = static_cast<float>(Time::Now() * 4);
    // Lets go when the charge is ready, but not twice in a row: if the second's wait after a
    // release brought no attack, the next pass pushes the stick again and charges anew.
    hasReleased = !hasReleased && Party().ControlHero()->StatusHero->IsChargeSkillReady();
    if (hasReleased)
      stick.Release();
    else
      co_await stick.PushAsync(push * glm::vec2(std::sin(angle), std::cos(angle)));
    co_await Delay(hasReleased ? 1 : 0.1);
  }
}

Task<> TagAsync(Step step) {
  // Held from here on, because after the swap SubHero() is the other hero.
  Ptr partner = Party().SubHero();
  auto name = partner->DataHero->Master->Name;
  // The skill may begin and end between two looks, so events set these flags. Both subscriptions
  // end with the function.
  bool hasBegun = false, hasEnded = false;
  ScopedSubscription begin = partner->OnTagSkill.Subscribe([&] { hasBegun = true; });
  ScopedSubscription end = partner->OnTagSkillEnd.Subscribe([&] { hasEnded = true; });
  double latest = Time::Now() + step.within;
  while (!hasBegun) {
    if (Time::Now() > latest) step.Fail(name + " can't be tagged in");
    if (partner->IsTaggedOut) {
      // Takes the whole cooldown off, so that the button can be used at once. The tap is tried
      // again every 0.1 seconds, since a single one may come to nothing.
      partner->StatusHero->TagCooltimeReduce(partner->StatusHero->TagCooltime());
      co_await Hands::TryTapAsync(BattleManager::Instance()->UI->TagButtonView()->CurrentButton().Get());
    }
    co_await Delay(0.1);
  }
  // The words are those of the sparring step: "spar" has one, "spar pictures" two.
  if (step.words.size() > 1) {
    co_await Delay(1.1);
    // A copy gets the words of a picture step and is played as such, while the step itself keeps
    // its own.
    auto picture = step;
    picture.words = {"picture", fmt::format("tag-{}.png", name)};
    co_await FormOf(picture.words).play(picture);
  }
  co_await step.WaitFor([&] { return hasEnded && !partner->IsPlayingTagSkill(); });
}

// Whoever was beaten meanwhile gets up again.
void SetUndying(bool isUndying) {
  std::vector<Ptr<GoCharacterBase>> fighters(Party().Heroes().begin(), Party().Heroes().end());
  // Takes in the enemies of this moment; those that appear later stay as they are.
  for (auto& enemy : BattleManager::Instance()->EnemyManager->FieldEnemies()) fighters.emplace_back(enemy);
  for (auto& fighter : fighters) {
    if (!fighter || fighter->IsDie()) continue;
    // Filled up when the state ends as well, so nobody goes back to mortal fighting almost beaten.
    fighter->Status()->SetHp(fighter->Status()->MaxHp());
    fighter->Status()->SetNoDieWithNoRecovery(isUndying, false);
  }
}

Task<> Spar(Step step) {
  co_await step.WaitFor(
      [] { return HasFightBegun() && !BattleManager::Instance()->EnemyManager->FieldEnemies().empty(); });
  if (!Party().SubHero()) step.Fail("it takes two heroes");
  SetUndying(true);
  // A tag puts the partner in front, so with two heroes the second turn is the other one's. Where
  // tags are locked, the same hero takes both.
  for (size_t turn = 0; turn < Party().Heroes().size(); ++turn) {
    co_await MakeChargeAttackAsync(step);
    co_await FightForAsync(step, 3);
    // A relic may forbid tags.
    if (!Party().IsTagLocked()) co_await TagAsync(step);
  }
  co_await FightForAsync(step, 4);  // for what a tag skill leaves behind
}

bool IsInPlay(const std::string& name) {
  auto hero = Party().ControlHero();
  return HasFightBegun() && hero && !hero->IsDie() && hero->DataHero->Master->Name == name;
}

Task<> ExpectHeroInPlay(Step step) {
  co_await step.WaitFor([&] { return IsInPlay(step.Word(1)); });
}

Task<> Fall(Step step) {
  co_await step.WaitFor([] { return HasFightBegun() && !Party().ControlHero()->IsPlayingTagSkill(); });
  // "fall behind" has a second word and means the partner, "fall" the hero in play.
  bool isPartner = step.words.size() > 1;
  auto& status = *(isPartner ? Party().SubHero() : Party().ControlHero())->StatusHero;
  // Full hit points as damage are at least as many as are left.
  status.Damaged(status.MaxHp());
}

Task<> ChargeUntilTagged(Step step) {
  co_await step.WaitFor(&HasFightBegun);
  // Neither side can be beaten now, so the fight goes on for as many attacks as it takes.
  SetUndying(true);
  double end = Time::Now() + step.within;
  while (!IsInPlay(step.Word(2))) {
    if (Time::Now() > end) step.Fail("no charge attack brought that hero in");
    co_await MakeChargeAttackAsync(step);
    // Gives the other hero time to come in before the loop looks again.
    co_await Delay(2);
  }
  SetUndying(false);
}

[[maybe_unused]] const bool sparringSteps = AddSteps({
    {"relic NAME", &GainRelic, 30},
    {"penalty NAME", &SufferPenalty, 30},
    {"fall", &Fall, 30},
    {"fall behind", &Fall, 30},
    {"expect NAME in play", &ExpectHeroInPlay, 20},
    {"charge until NAME", &ChargeUntilTagged, 90},
    {"spar", &Spar, 30},
    {"spar pictures", &Spar, 30},
    {"finish sparring", AtOnce([](const Step&) { SetUndying(false); })},
});

}  // namespace
}  // namespace Korvane
