#include "scenes/heroes/hero_portrait.h"

namespace Korvane {

Task<> HeroPortraitView::ShowPortraitAsync(HeroScreens::HeroPtr hero, E_Scene scene) {
  Ui::Look(_bgTypeSetting, static_cast<int>(hero->WeaponType()) - 1);
  std::string name = hero->Skin.Master->Spine;
  int wish = ++_wish;
  if (_spineView && _spineView->SpineName == name) co_return;
  // While the new one is on its way, the old one must not stand under his name.
  if (auto old = std::exchange(_spineView, nullptr)) old->Host().Destroy();
  auto loaded = co_await SpineExtension::LoadSpineAsync(_spineParent, name);
  if (wish != _wish) co_return loaded->Host().Destroy();  // the page has been turned again meanwhile
  _spineView = loaded;
  co_await loaded->InitializeAsync(name, true, true, nullptr, scene);
}

// Both flags, since the player may have tapped both ways during one turn.
void HeroPortraitView::EndChangeAnimation() {
  _uiOffAnimator->SetBool("PagePrev", false);
  _uiOffAnimator->SetBool("PageNext", false);
}

}  // namespace Korvane
