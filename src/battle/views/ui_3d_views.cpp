/*
 * Draws models of characters and equipment into images of the interface. Create3dViewAsync makes a
 * stage from a template and ties its end to that of the image; the view's InitializeAsync then
 * adds the model, gives the stage its place in a row and lets its camera draw into a new texture.
 * Loading takes time in which the image may go, so the image is tested again after the waits.
 */
#include "battle/views/ui_3d_views.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/character_attachers.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(UICharacter3DView);
REGISTER_COMPONENT(UIEquip3DView);

namespace {

constexpr int TextureSize = 1024;            // pixels each way
constexpr float CameraPositionOffset = 100;  // from one stage to the next
constexpr float DragThreshold = 1.2f;        // pixels; a last movement below that is none

// The camera rests while nobody sees the image.
std::shared_ptr<Texture> ShowInImage(Camera& camera, RawImage& image) {
  camera.target = std::make_shared<Texture>(TextureSize, TextureSize);
  image.texture = camera.target;
  camera.SetEnabled(true);
  // Tied to the camera, whose reference it captures. The image is held by a Ptr, and one that is
  // gone counts as unseen.
  EveryLateFrame()
      .Subscribe([&camera, image = Ptr(image)] { camera.SetEnabled(image && image->IsActive()); })
      .AddTo(camera);
  return camera.target;
}

// Puts the stages of one kind of view side by side, so that none sees another's model.
template <class View>
void LineUp(View& newest, int firstPlace) {
  // A static of a template: characters and equipment have a list each.
  static auto& registerViews = *new std::vector<Ptr<Object>>();
  std::erase_if(registerViews, [](auto& view) { return !view; });
  registerViews.emplace_back(newest.Host());
  // Places are given anew at each call, so a stage may move up when an older one has gone. With
  // firstPlace 1 the stages stand at x = -100, -200 and so on, with 0 at 0, -100 and so on.
  int place = firstPlace;
  for (auto& view : registerViews)
    view->SetPosition({-CameraPositionOffset * static_cast<float>(place++), 0, 0});
}

template <class View>
Task<Ptr<View>> CreateStageAsync(std::string path, Ptr<RawImage> image) {
  auto original = co_await AssetServices::Loader->LoadAsync<Template>(path);
  if (!original) throw MissingObject("The template " + path);
  // Tested before the stage is made, because a stage without an image would have nothing to end
  // it.
  if (!image) throw Cancelled();  // its screen is gone
  Object& stage = Instantiate(*original);
  Scenes::KeepAcrossLoads(stage);
  image->Host().Destroyed().Subscribe([&stage] { stage.Destroy(); }).AddTo(stage);
  co_return stage.Get<View>();
}

}  // namespace

Task<> UICharacter3DView::InitializeAsync(Shared<DataCharacter> data, Ptr<RawImage> targetImage,
                                          Ptr<Component> touchBox, bool isRun) {
  if (!targetImage) co_return LogError("RawImage is null");
  if (!co_await CreateCharacter(data) || !targetImage) co_return;
  PlaceRootFor(*data);
  // Follows the creation of the model, as the layer is set on the objects that exist at that
  // moment.
  PutOnLayer();
  LineUp(*this, 1);
  _character->SetActive(true);
  RenderTexture = ShowInImage(*_renderCamera, *targetImage);
  ListenTo(touchBox ? *touchBox : *targetImage);

  auto hero = std::dynamic_pointer_cast<DataCharacterHero>(data);
  // Pets and enemies are done here; the weapon's animation and the choice between running and
  // idling concern heroes.
  if (!hero) co_return;
  if (hero->DataEquipWeapon)
    co_await _animation->SetWeaponAnimation(hero->DataEquipWeapon->WeaponType, hero->IsWeaponUnique(), true);
  co_await NextFrame();  // an animation forgets at its start what it was told before
  if (!_animation) co_return;
  if (isRun)
    _animation->Run();
  else
    _animation->LobbyIdle();
}

void UICharacter3DView::PlaceRootFor(const DataCharacter& data) {
  if (dynamic_cast<const DataCharacterPet*>(&data)) _characterRoot->SetRotation({1, 0, 0, 0});
  auto* enemy = dynamic_cast<const DataCharacterEnemy*>(&data);
  if (!enemy) return;
  if (enemy->Grade == E_EnemyGrade::Boss) {
    _characterRoot->SetLocalPosition({0, 0, 20});
    // The height is 2 less the boss's PosY: for a PosY of 0.5 the camera stands at 1.5.
    _renderCamera->Host().SetLocalPosition({0, 2 - enemy->Master->PosY, 0});
  } else {
    // Added to the present position, so a second call would lift the model by another 0.5.
    _characterRoot->SetLocalPosition(_characterRoot->LocalPosition() + glm::vec3(0, 0.5f, 0));
  }
}

void UICharacter3DView::PutOnLayer() {
  if (_character) _character->SetLayerOfAll(Layer::UICharacter);
}

Task<> UICharacter3DView::ChangeWeaponAsync(Shared<DataEquipWeapon> weapon, bool isUnique) {
  if (_weapon) co_await _weapon->ChangeAsync(weapon);
  // Needed after each change, since a new part of the model may not be on the layer yet.
  PutOnLayer();
  if (_animation && weapon) _animation->SetWeaponAnimation(weapon->WeaponType, isUnique, true).Forget();
}

Task<> UICharacter3DView::ChangeHatAsync(Shared<DataEquip> hat) {
  if (!_hat) co_return;
  if (hat)
    co_await _hat->EquipAsync(hat->Master->Prefab);
  else
    _hat->UnEquip();
  PutOnLayer();
}

// A last movement of 1.0 or -1.0 selects; one of exactly 1.2, or of -1.5, cancels.
void UICharacter3DView::OnReleased(float lastDrag) {
  (std::abs(lastDrag) < DragThreshold ? _subjectSelect : _subjectCancel).Publish();
}

Task<> UIEquip3DView::InitializeAsync(Shared<DataEquip> data, Ptr<RawImage> targetImage) {
  if (!targetImage) co_return LogError("RawImage is null");
  // Hidden until the texture is set at the end, so a return before that leaves it hidden.
  targetImage->Host().SetActive(false);
  auto path = "SingleAssets/EquipWeapon/" + data->Master->Prefab;
  auto original = co_await AssetServices::Loader->LoadAsync<Template>(path + "_01");
  // The name with the suffix has precedence: for a Prefab "Bow" it tries "Bow_01", then "Bow".
  if (!original) original = co_await AssetServices::Loader->LoadAsync<Template>(path);
  if (!original || !Alive() || !targetImage) co_return;

  auto& model = Instantiate(*original, _root.Get());
  model.SetLocalPosition(glm::vec3(0));
  model.SetLocalRotation({1, 0, 0, 0});
  model.SetLocalScale(1);
  model.SetLayerOfAll(Layer::UICharacter);
  LineUp(*this, 0);
  RenderTexture = ShowInImage(*_renderCamera, *targetImage);
  targetImage->Host().SetActive(true);
}

Task<Ptr<UICharacter3DView>> Create3dViewAsync(Ptr<RawImage> image, Shared<DataCharacter> data,
                                               Ptr<Component> touchBox, bool isRun, bool isRoomLoading) {
  auto view = co_await CreateStageAsync<UICharacter3DView>(
      isRoomLoading ? "UICharacter3DView_RoomLoading" : "UICharacter3DView", image);
  co_await view->InitializeAsync(data, image, touchBox, isRun);
  // The view may have ended with its image during the wait. A living one is returned even if its
  // initialisation stopped early, so it may lack a model.
  auto model = view ? view->MainCharacter() : nullptr;
  if (auto* body = isRoomLoading && model ? model->Find("CharacterRoot") : nullptr)
    body->SetAngles({30, 180, 0});
  co_return view;
}

Task<Ptr<UIEquip3DView>> Create3dViewAsync(Ptr<RawImage> image, Shared<DataEquip> data) {
  auto view = co_await CreateStageAsync<UIEquip3DView>("Prefabs/UI/UIEquip3DView", image);
  co_await view->InitializeAsync(data, image);
  co_return view;
}

}  // namespace Korvane
