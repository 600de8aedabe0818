#pragma once

#include "battle/views/character_stage.h"
#include "engine/draw/camera.h"
#include "engine/ui/raw_image.h"

// 3D models inside images of the interface. Each has a small stage far off the screen, with a camera of its
// own, and lives as long as its image:
//
//   auto view = co_await Create3dViewAsync(_heroImage, hero->DataCharacter);
namespace Korvane {

class UICharacter3DView final : public CharacterStage {
  COMPONENT(UICharacter3DView, CharacterStage)
  SETTINGS((Ptr<Camera>, _renderCamera))
 public:
  std::shared_ptr<Texture> RenderTexture;

  // Without a touch box the image takes the touches.
  Task<> InitializeAsync(Shared<DataCharacter> data, Ptr<RawImage> targetImage, Ptr<Component> touchBox,
                         bool isRun);
  Ptr<Object> MainCharacter() const { return _character; }
  Ptr<Camera> RenderCamera() const { return _renderCamera; }

  Task<> ChangeWeaponAsync(Shared<DataEquipWeapon> weapon, bool isUnique);
  // Null takes it off.
  Task<> ChangeHatAsync(Shared<DataEquip> hat);

  // The finger left it standing still, and in a movement.
  Stream<Unit> OnSelect() const { return _subjectSelect; }
  Stream<Unit> OnCancel() const { return _subjectCancel; }

 protected:
  void OnReleased(float lastDrag) override;
  void OnDestroyed() override { ClearResources(true); }

 private:
  void PlaceRootFor(const DataCharacter& data);
  void PutOnLayer();

  Subject<Unit> _subjectSelect, _subjectCancel;
};

class UIEquip3DView final : public Component {
  COMPONENT(UIEquip3DView, Component)
  SETTINGS((Ptr<Camera>, _renderCamera), (Ptr<Object>, _root))
 public:
  std::shared_ptr<Texture> RenderTexture;

  // The image stays hidden for a piece without a model.
  Task<> InitializeAsync(Shared<DataEquip> data, Ptr<RawImage> targetImage);
};

Task<Ptr<UICharacter3DView>> Create3dViewAsync(Ptr<RawImage> image, Shared<DataCharacter> data,
                                               Ptr<Component> touchBox = nullptr, bool isRun = false,
                                               bool isRoomLoading = false);
Task<Ptr<UIEquip3DView>> Create3dViewAsync(Ptr<RawImage> image, Shared<DataEquip> data);

}  // namespace Korvane
