/*
 * Two overlays that cover a change of room or map and survive the scene load between. Initialize
 * starts one in the place that is left, and HideAsync ends it in the next. The room overlay takes
 * the hero's own object and runs it before its own camera; the map overlay lists the maps of the
 * world and waits for a tap.
 */
#include "battle/hud/scene_move_animations.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/room/battle_camera.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Korvane {

REGISTER_COMPONENT(BattleSceneMoveAnimation);
REGISTER_COMPONENT(BattleSceneMoveAnimationMapClearItem);
REGISTER_COMPONENT(BattleSceneMoveAnimationMapClear);

// ── From room to room ──

void BattleSceneMoveAnimation::OnCreated() {
  Scenes::KeepAcrossLoads(Host());
  _group->alpha = 0;
}

void BattleSceneMoveAnimation::Initialize(E_Direction4 exit, GoCharacterHero& hero,
                                          BattleCamera& battleCamera, const DataWorld&) {
  constexpr glm::vec3 farFromAnyRoom{10000, 0, 0};
  _group->alpha = 0;
  _camera->size = _cameraSize = battleCamera.GetMainOrthoSize();
  Host().SetPosition(farFromAnyRoom);
  // Viewport coordinates carry the hero's place on the screen from the battle camera to this one.
  // They must be read before TakeFigure moves him. He then slides to the middle along the exit's
  // axis: leaving upward from (0.7, 0.9), he goes to (0.7, 0.5).
  auto seenAt = battleCamera.Camera()->WorldToViewport(hero.Position());
  auto goal = seenAt;
  (exit == E_Direction4::Up || exit == E_Direction4::Down ? goal.y : goal.x) = 0.5f;

  TakeFigure(hero, exit);
  _characterRoot->SetPosition(_camera->ViewportToWorld(seenAt));
  _twMove = Tween::Move(*_characterRoot, _camera->ViewportToWorld(goal), 1);
  Tween::To(*_group, &CanvasGroup::alpha, 1, 0.2f).Forget();
  Host().SetActive(true);
  Timer(0.5).Subscribe([] { SoundExtension::Play(E_Se::Move_Portal_Step); }).AddTo(*this);
}

void BattleSceneMoveAnimation::TakeFigure(GoCharacterHero& hero, E_Direction4 exit) {
  // Indexed by the exit, so the order must match the values of E_Direction4.
  constexpr glm::vec3 ways[] = {{0, 0, 1}, {0, 0, -1}, {-1, 0, 0}, {1, 0, 0}};
  _characterAnimation = hero.Animation();
  hero.Host().SetParent(_characterRoot.Get(), false);
  hero.Host().SetLocalPosition({0, 0, 0});
  // A kinematic body isn't moved by physics, which would otherwise carry the figure off its root.
  if (auto* body = hero.Rigidbody()) body->SetKinematic(true);
  hero.LookAtDirect(hero.Position() + ways[static_cast<size_t>(exit)]);
  // The last call on the hero: his animation and body are fetched and he is turned before the
  // components go.
  hero.RemoveAllComponents();
  _characterAnimation->Run();
  // Starts the run again whenever it has stopped, until HideAsync disposes of this.
  _dispose = EveryFrame()
                 .Subscribe([this] {
                   if (_characterAnimation && !_characterAnimation->IsRunning()) _characterAnimation->Run();
                 })
                 .AddTo(*this);
}

Task<> BattleSceneMoveAnimation::HideAsync(glm::vec3 position, Ptr<Camera> targetCamera, Ptr<BattleUI> ui) {
  // The slide from Initialize takes a second and may not be over; two tweens would fight for the
  // same root.
  _twMove.Kill();
  Tween::To(*_camera, &Camera::size, _cameraSize, 0.25f).Forget();
  co_await Tween::Move(*_characterRoot, _camera->ViewportToWorld(targetCamera->WorldToViewport(position)),
                       0.25f);
  _group->alpha = 0;
  _dispose.Dispose();
  Host().SetActive(false);
  ui->SceneInAnimation();
}

// ── From map to map ──

void BattleSceneMoveAnimationMapClearItem::Initialize(int stageNumber, bool isClear) {
  Host().SetActive(true);
  Ui::Show(_clear, isClear);
  Ui::Hide(_active);
  for (auto& number : _stageNumber) Ui::Text(number, stageNumber);
}

void BattleSceneMoveAnimationMapClear::OnCreated() {
  Scenes::KeepAcrossLoads(Host());
  _canvasRoot->alpha = 0;
}

void BattleSceneMoveAnimationMapClear::Initialize(E_Direction4, GoCharacterHero&, BattleCamera&,
                                                  const DataWorld& dataWorld) {
  for (auto& original : {_prefab, _prefabBoss}) original->Host().SetActive(false);
  int count = dataWorld.StageMapCount();
  // With three maps and CurrentMapIndex 1, map 1 is marked clear, map 2 becomes the target and map
  // 3 uses the boss prefab.
  for (int i = 0; i < count; ++i) {
    auto& item = Instantiate(*(i == count - 1 ? _prefabBoss : _prefab), &_root->Host());
    // Each new item goes in front of its siblings, so the first map ends up last.
    item.Host().SetSiblingIndex(0);
    auto& place = item.GetOrAdd<Rectangle>();
    // The maps share the height equally: a root 900 high gives three maps 300 each.
    place.SetSize({place.Size().x, _root->Size().y / static_cast<float>(count)});
    item.Initialize(i + 1, i < dataWorld.CurrentMapIndex);
    if (i == dataWorld.CurrentMapIndex) _targetStage = item;
  }
  // No tap is taken until HideAsync switches this on in the next scene.
  _touch->Host().SetActive(false);
  PlayAsync().Forget();
}

Task<> BattleSceneMoveAnimationMapClear::PlayAsync() {
  if (App::ScreenFader) {
    co_await App::ScreenFader->FadeIn();
    // Not awaited, so the overlay appears while the fader is still at work.
    App::ScreenFader->FadeOut().Forget();
  }
  co_await Tween::To(*_canvasRoot, &CanvasGroup::alpha, 1, 0.25f);
  co_await Delay(0.5, Clock::Unscaled);
  // Unset when the current index matches none of the maps; then none is lit.
  if (_targetStage) _targetStage->Active();
}

Task<> BattleSceneMoveAnimationMapClear::HideAsync(glm::vec3, Ptr<Camera>, Ptr<BattleUI>) {
  _touch->Host().SetActive(true);
  InputBlockController::ForceRelease();  // the load that it covers waits for the tap
  co_await ButtonClickEventHelper::OnClickWithSoundAsync(_touch, E_Se::Touch);
  co_await Tween::To(*_canvasRoot, &CanvasGroup::alpha, 0, 0.25f);
  Host().SetActive(false);
}

}  // namespace Korvane
