/*
 * Stages a summon's results one after another, heroes behind a door and equipment on an anvil.
 * Prepare resets the scene and fills the cards of the whole haul, then NextButton opens it with
 * the look and sounds of the best rarity and later moves on. The hero view takes its results in
 * LoadCharacter, at an event of the animation, while the equipment view takes one at each
 * NextButton. Both read _index before the first TakeResult to tell the opening from what follows.
 */
#include "scenes/summons/sc_summons_views.h"

#include "core/badges/game_red_dot_manager.h"
#include "core/sound/sound_manager.h"
#include "scenes/scene_kit.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(ScSummonsCharacterView);
REGISTER_COMPONENT(ScSummonsEquipmentView);

namespace {

constexpr const char* doorSounds[] = {"Gacha_Character_Enter", "Gacha_Character_Touch"};
// Of memory pieces that were drawn as such, and not in place of a hero.
constexpr std::string_view causeOfPlainPieces = "gachaShopId_1001";

// True once for a hero whom the account has never held before.
bool TakeNewMark(const Reward& reward) {
  auto hero = RewardExtension::GetDataRevenant(reward);
  if (!hero) return false;
  auto& marks = GameRedDotManager::Instance();
  auto group = std::to_string(hero->Master->GroupKey);
  // Read before it is removed. Where one summon brings the same new hero twice, only the first
  // card gets the mark.
  bool isNew = marks.Has(E_AlertType::CharacterGachaNew, group);
  marks.Remove(E_AlertType::CharacterGachaNew, group);
  return isNew;
}

}  // namespace

// ── Heroes ──

void ScSummonsCharacterView::Prepare() {
  _aniSlider->Set(0);
  // They loop until EndOpening stops them, at the first NextButton or when the view is destroyed.
  for (auto* sound : doorSounds) SoundManager::Instance().PlaySe(sound, {.isLoop = true});
  Ui::FillSlots(_resultCharacters, _haul.Results(),
                [](ScSummonsCharacterItemInfo& card, const Reward& reward) {
                  card.Initialize(reward, TakeNewMark(reward));
                });
}

void ScSummonsCharacterView::EndOpening() {
  for (auto* sound : doorSounds) SoundManager::Instance().StopSe(sound);
}

void ScSummonsCharacterView::OnFrame() {
  // While pulled, the door follows the slider; while waiting, _spineAnimator is held at its start.
  if (CurrentStep() == Step::Pulling)
    OnChangeAnimationValue(_aniSlider->Normalized());
  else if (CurrentStep() == Step::Waiting)
    _spineAnimator->Play("", 1, 0);
}

void ScSummonsCharacterView::OnChangeAnimationValue(float pulled) {
  _animator->Play("", 0, pulled);
  _spineAnimator->Play("", 1, pulled);
  constexpr float asGoodAsOpen = 0.96f;  // nobody lets go exactly at the end
  // NextButton leaves the step Pulling, so OnFrame stops calling this and the door opens once:
  // 0.95 still follows the slider, 0.97 opens.
  if (pulled >= asGoodAsOpen) NextButton();
}

void ScSummonsCharacterView::OnStagingEvent(const std::string& name) {
  if (name == "StartDrag" && CurrentStep() == Step::Waiting) GoTo(Step::Pulling);
  if (name == "Next" && HasMore()) NextButton();
  if (name == "LoadCharacter") LoadCharacter().Forget();
  if (name == "EndAnimation") _onceResultCharacter->ChangeShard();
}

void ScSummonsCharacterView::NextButton() {
  GoTo(Step::Busy);
  // Past the opening there is no door left; the animator is only told to bring on the next result,
  // which LoadCharacter takes at its event.
  if (_index > 0) return _animator->SetBool("ShowOnce", true);
  EndOpening();
  int rarity = _haul.TopRarity();
  PlayByRarity(rarity, {"Gacha_Character_Appearance_01", "Gacha_Character_Appearance_01",
                        "Gacha_Character_Appearance_02", "Gacha_Character_Appearance_03"});
  Ui::Look(_rarityTypeSetting, rarity);
  for (auto& animator : {_animator, _spineAnimator}) {
    animator->SetInt("Rarity", rarity);
    animator->SetTrigger("Next");
  }
}

Task<> ScSummonsCharacterView::LoadCharacter() {
  SoundManager::Instance().StopVoice();
  _animator->SetBool("ShowOnce", false);
  // After the last result this only stops the voice and lowers ShowOnce.
  if (!HasMore()) co_return;
  GoTo(Step::Busy);
  auto result = TakeResult();
  int rarity = SummonHaul::RarityOf(result);
  PlayByRarity(rarity, {"Gacha_Get", "Gacha_Get_01", "Gacha_Get_02", "Gacha_Get_03"});
  bool isPlainPieces = result->Type == RewardType::Item && result->Cause == causeOfPlainPieces;
  bool showsHero = !isPlainPieces && ScSummonsCharacterOnceInfo::HeroOf(result);
  // -1 tells the animator that no hero is shown, whatever the rarity of the pieces.
  _animator->SetInt("Rarity", showsHero ? rarity : -1);

  // What has been paid for is shown to its end, also where a figure fails to load.
  auto goOn = Finally([this, isHero = result->Type == RewardType::Revenant] {
    // Runs however the loading ends. A view that is gone, or has moved on to another step
    // meanwhile, is left as it is.
    if (!Alive() || CurrentStep() != Step::Busy) return;
    _animator->SetTrigger("EndLoading");
    if (isHero) GoTo(Step::Showing);  // pieces aren't tapped away before they have been seen
  });
  if (showsHero)
    co_await _onceResultCharacter->InitializeAsync(result);
  else
    _onceResultCharacter->Initialize_Shard(result);
}

// ── Equipment ──

void ScSummonsEquipmentView::Prepare() {
  _weaponAnimator->Rebind();
  Ui::Hide(_effectNormalObj);
  Ui::Hide(_effectSpecialObj);
  Ui::FillSlots(_resultEquips, _haul.Results(),
                [](EquipIconView& icon, const Reward& reward) { icon.Initialize(reward); });
}

void ScSummonsEquipmentView::Open() {
  int top = _haul.TopRarity();
  PlayByRarity(top, {"Gacha_Equip_Bell_01", "Gacha_Equip_Bell_01", "Gacha_Equip_Bell_02"});
  // Judged by the best piece of the haul: SR itself still gets the normal effect, only what is
  // above it the special one.
  Ui::Show(top > static_cast<int>(Rarity::SR) ? _effectSpecialObj : _effectNormalObj);
  _spineAnimator->SetInt("Rarity", top);
}

void ScSummonsEquipmentView::NextButton() {
  GoTo(Step::Busy);
  if (_index == 0) Open();
  _animator->SetBool("ShowOnce", _index > 0);
  auto result = TakeResult();
  _shownRarity = SummonHaul::RarityOf(result);
  _onceResultEquip->Initialize(result);
  Ui::Text(_onceResultName, RewardExtension::GetDataEquip(result)->Name());
  _animator->SetInt("Rarity", _shownRarity);
  for (auto& animator : {_animator, _spineAnimator, _weaponAnimator}) animator->SetTrigger("Next");
}

void ScSummonsEquipmentView::OnStagingEvent(const std::string& name) {
  if (name == "PlayOpenSound")
    PlayByRarity(_shownRarity,
                 {"Gacha_Get_Equip", "Gacha_Get_Equip_01", "Gacha_Get_Equip_02", "Gacha_Get_Equip_03"});
}

}  // namespace Korvane
