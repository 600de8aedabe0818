#include "battle/hud/figures.h"

#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

Task<Ptr<SkeletonGraphic>> LoadFigureAsync(Ptr<Object> root, std::string name) {
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Spine/Character/Prefab/" + name);
  if (!original || !root) co_return nullptr;
  for (auto& old : root->Children()) old->Destroy();
  auto* figure = Instantiate(*original, root.Get()).GetInChildren<SkeletonGraphic>(true);
  if (figure) figure->SetAnimation(0, "Idle_1", true);
  co_return figure;
}

void PlayOnce(SkeletonGraphic& figure, const std::string& animation) {
  auto* current = figure.Current(0);
  if (animation.empty() || (current && current->Animation == animation)) return;
  figure.SetAnimation(0, animation, false);
  figure.AddAnimation(0, "Idle_1", true);
}

}  // namespace Korvane
