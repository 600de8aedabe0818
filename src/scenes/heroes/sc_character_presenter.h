#pragma once

#include "scenes/heroes/sc_character_skill_view.h"
#include "scenes/heroes/sc_character_view.h"

namespace Korvane {

// The hero screen, where a hero is levelled, equipped and liberated.
class ScCharacterPresenter final : public ScenePresenter<E_Scene::ScCharacter> {
  COMPONENT(ScCharacterPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScCharacterView_New>, _view_), (Ptr<ScCharacterView>, _view),
           (Ptr<ScCharacterEquipmentView>, _equipView), (Ptr<ScCharacterSkillView>, _skillView))
 public:
  // On the list for 0, and for a hero that isn't held any more. A battle's result calls it again for another.
  Task<> InitializeAsync(int64_t heroUId) override;
  Task<> StartSceneOutLoadAsync() override;
  // The hero on show; null until one has been chosen.
  HeroScreens::HeroPtr CharacterModel() const { return _view_->CurCharacterModel(); }

 protected:
  void OnCameIn() override { ShowPopupEventAsync().Forget(); }

 private:
  void ListenToView();
  void FillList();
  Task<> ChooseHeroAsync(int64_t uid);
  Task<> PageAsync(bool isNext);
  void LeaveWayBack() const;
  Task<> ComeBackAsync(int64_t uid, CharacterTab tab);
  // All that depends on the hero on show.
  Task<> FollowHeroAsync();
  // After a change of this hero, or of what pays for one.
  Task<> RefreshHeroAsync();
  Task<> SwitchTabAsync(int index);
  Task<> ShowTabAsync(CharacterTab tab);
  Task<> BackAsync();

  Task<> LevelUpAsync(ScCharacterView_New::LevelUpWish wish);
  Task<> ShowPopupEventAsync();
  Task<> ShowStatsAsync();
  Task<> ResetLevelAsync();
  Task<> LockAsync(bool isLock);

  void UpdateCharacterModel();
  void OpenLiberation();
  Task<> LiberateAsync();

  Task<> InitalizeEquipmentListAsync();
  Task<> InitializeAsync_EquipmentList();
  // After a change of what the hero wears; with the power before it, the badge tells the difference.
  Task<> RefreshEquipmentAsync(std::optional<int> oldBattlePower = {});
  Task<> OpenEquipAsync(EquipClick click);
  Task<> AutoMountAsync();
  Task<> UnMountAsync();

  LiberationModel _liberationModel;
  bool _isListening = false;
  ScopedSubscription _autoEquipCooldown;
};

}  // namespace Korvane
