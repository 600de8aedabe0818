/*
 * Declares the summon screen's view, which keeps banners and toggle in step, and its presenter,
 * which answers the taps. The presenter gathers the account and the products, and the view gets
 * both through Initialize once the server has answered.
 */
#pragma once

#include "common/presenter/scene_presenter.h"
#include "framework/presentation/widgets/toggle_controller.h"
#include "scenes/summons/gacha_carousels.h"

namespace Korvane {

class ScGachaView final : public Component {
  COMPONENT(ScGachaView, Component)
  SETTINGS((Ptr<GachaMainInfo>, _gachaCharacterMainInfo),  // holds the summons of equipment too
           (Ptr<Button>, _pointShopBtn), (Ptr<Button>, _fullBtn),
           (Ptr<ToggleController>, _toggleController),  // heroes, equipment
           (std::vector<Ptr<Object>>, _hideObjects))    // all but the picture
 public:
  GachaMainInfo& Banners() const { return *_gachaCharacterMainInfo; }
  void Initialize(std::vector<ProductPtr> products, std::shared_ptr<UserDataModel> account);
  void HideObjects(bool isHide);
};

// Where heroes and equipment are summoned.
class ScGachaPresenter final : public ScenePresenter<E_Scene::ScGacha> {
  COMPONENT(ScGachaPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScGachaView>, _view))
 public:
  Task<> InitializeAsync() override;

 private:
  // Not awaited: coming in doesn't wait for the video or the lesson.
  void OnCameIn() override { GreetAsync().Forget(); }
  Task<> GreetAsync();
  void BindView();
  void ShowHeader();
  void ToggleFullScreen();
  Task<> LeaveAsync();

  Task<> SummonAsync(SummonOrder order);
  Task<> SummonChosenAsync(SummonOrder order);
  Task<> OpenSelectRevenantPopup(ProductPtr product);

  std::shared_ptr<UserDataModel> _userModel;
  // Set on entry and spent by the first summon, so later ones ask before gems are spent.
  bool _isTutorial = false;
  bool _isSendToOpen = false;  // a summon is under way
  bool _fullScreen = false;
};

}  // namespace Korvane
