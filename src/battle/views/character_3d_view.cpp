/*
 * Puts a character's model on a screen's 3D stage in place of the one before and plays the effects
 * that its animation asks for. InitializeAsync leads the way: it clears the stage or keeps the old
 * model standing, places the root, lets the base class build the new model hidden, then shows it
 * and starts its animation. Another call or a removal can come in during its waits, so it checks
 * before and after showing the model that this is still the current one.
 */
#include "battle/views/character_3d_view.h"

#include "battle/characters/character_attachers.h"
#include "battle/rules/battle_util.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/loop.h"
#include "engine/draw/particle_system.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(Character3DView);

namespace {

// The size of the tallest single visual, not of all of them together: 1.2 and 0.5 give 1.2.
// Without visuals it is 0.
float HeightOf(const Object& body) {
  float height = 0;
  for (auto* visual : body.GetAllInChildren<WorldVisual>())
    height = std::max(height, visual->WorldBounds().Size().y);
  return height;
}

// Once the idle has begun, which would otherwise take the entrance's place.
Task<> EnterAsync(Ptr<CharacterAnimation> animation) {
  co_await NextFrame();
  co_await EndOfFrame();
  if (animation) co_await animation->TriggerSwap();
}

}  // namespace

Task<> Character3DView::InitializeAsync(Shared<DataCharacter> data, Ptr<Component> touchBox, bool isRun,
                                        bool isSwap, bool keepAnimationResources) {
  // One who only changes his clothes stands there until he has.
  if (!_before) _before = std::exchange(_character, nullptr);
  // The slash makes the whole last part of the path count: a model named "Knight" matches
  // "Heroes/Knight" but not "Heroes/BlackKnight".
  bool isSame = _before && data->GetPrefabPath().ends_with("/" + _before->Name());
  // RemoveCharacter destroys whatever is in _before, so a model that is to stay is taken out for
  // that call and put back after it.
  Ptr<Object> staying = isSame ? std::exchange(_before, nullptr) : nullptr;
  RemoveCharacter();
  _before = staying;
  _isRun = isRun;
  _keepAnimationResources = keepAnimationResources;
  PlaceRootFor(*data);
  // On false the stage may already belong to a later request, so nothing more is touched.
  if (!co_await CreateCharacter(data)) co_return;
  if (auto hero = std::dynamic_pointer_cast<DataCharacterHero>(data)) PrepareHero(hero);

  // Remembers which model this call made; the comparison fails as soon as another has taken its
  // place.
  auto model = _character;
  auto isOnShow = [&] { return Alive() && model && model == _character; };
  co_await EndOfFrame();
  if (!isOnShow()) co_return;
  // As the player has turned him.
  if (_before && !isSwap) _character->SetLocalRotation(_before->LocalRotation());
  RemoveBefore();
  _character->SetActive(true);
  co_await NextFrame();  // an animation forgets at its start what it was told before
  if (!isOnShow()) co_return;
  OnActivated();
  // Without a touch box the camera tween, the entrance and the shadow's animation are left out,
  // too.
  if (!touchBox) co_return;
  ListenTo(*touchBox);
  ActiveCamTween(true);
  if (isSwap) co_await EnterAsync(_animation);
  if (!_shadowAnim) co_return;
  _shadowAnim->Host().SetActive(true);
  _shadowAnim->Restart();
}

void Character3DView::PlaceRootFor(const DataCharacter& data) {
  auto& root = *_characterRoot;
  // Kept from the first call on, as each character is placed from here. If the root stands at
  // height 1, an enemy with a PosY of 0.5 gets 1.5 and the hero after it 1 again; measured anew,
  // the offsets would pile up.
  if (!_rootPlace) _rootPlace = Placement{root.LocalPosition(), root.LocalScale(), root.LocalRotation()};
  auto* enemy = dynamic_cast<const DataCharacterEnemy*>(&data);
  root.SetLocalPosition(_rootPlace->Position + glm::vec3(0, enemy ? enemy->Master->PosY : 0, 0));
  // An enemy's scale takes the place of the root's own and isn't multiplied with it.
  root.SetLocalScale(enemy ? glm::vec3(enemy->Master->CameraScale) : _rootPlace->Scale);
  root.SetLocalRotation(_rootPlace->Rotation);
  // Set in world space, unlike the line before, so a pet stands unturned however the root's
  // parents are turned.
  if (dynamic_cast<const DataCharacterPet*>(&data)) root.SetRotation({1, 0, 0, 0});
}

void Character3DView::PrepareHero(const Shared<DataCharacterHero>& hero) {
  if (hero->DataEquipWeapon) WeaponAnimation(hero->DataEquipWeapon->WeaponType);
  _animation->OnEffectEvent
      .Subscribe([this, hero, model = _character](const CharacterAnimation::EffectEvent& event) {
        // Events of a model that has been replaced in the meantime are dropped.
        if (model == _character) PlayEffectAsync(hero, event).Forget();
      })
      .AddTo(*_character);
}

Task<> Character3DView::PlayEffectAsync(Shared<DataCharacterHero> hero,
                                        CharacterAnimation::EffectEvent event) {
  constexpr float leastSeconds = 2;
  auto model = _character;
  Ptr animator = _animation->Animator();
  // Noted before the loading, so a change of clip during it already counts as the end of the
  // animation.
  auto clip = animator->CurrentClip();
  auto isAskedFor = [&](auto& equip) { return equip->Master->GroupKey == event.EquipKey; };
  // A key of 0 or less needs no equipment; any other plays the effect just for a hero who wears
  // something of that group.
  if (event.EquipKey > 0 && std::ranges::none_of(hero->Equips(), isAskedFor)) co_return;
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Effect/" + event.Name);
  if (!original || !model) co_return;

  auto& body = *Ptr(model->Find("CharacterRoot"));
  auto top = body.Position() + glm::vec3(0, HeightOf(body), 0);
  Ptr<Object> effect = Instantiate(*original, model.Get());
  effect->SetPosition(BattleUtil::GetPositionWithCharacterPosition(body.Position(), top, event.Position));
  effect->SetLocalRotation({1, 0, 0, 0});
  // The effect lasts until the clip changes or the animator is gone, or else as long as its
  // longest particles but at least 2 seconds: 0.8 becomes 2, and 3.5 stays.
  if (event.RemoveAfterAnimation)
    co_await UntilOrGone([&] { return !animator || animator->CurrentClip() != clip; });
  else
    co_await Delay(std::max(leastSeconds, ParticleSystem::LongestDuration(*effect)));
  // It hangs on the model and may have gone with it during the wait.
  if (effect) effect->Destroy();
}

void Character3DView::RemoveBefore() {
  auto before = std::exchange(_before, nullptr);
  if (!before) return;
  before->SetActive(false);
  before->Destroy();
}

void Character3DView::RemoveCharacter() {
  RemoveBefore();
  DestroyCharacter();
  if (_shadowAnim) _shadowAnim->Host().SetActive(false);
}

// ── What it does ──

// While it is hidden an animator forgets what it was told.
void Character3DView::OnActivated() {
  if (_isRun)
    RunAnimation();
  else
    LobbyIdle();
}

void Character3DView::LobbyIdle() {
  if (_animation) _animation->LobbyIdle();
}
void Character3DView::RunAnimation() {
  if (_animation) _animation->Run();
}
void Character3DView::LobbySwapAnimation() {
  if (_animation) _animation->LobbySwap();
}
void Character3DView::WeaponAnimation(E_WeaponType weaponType) {
  if (_animation) _animation->SetWeaponAnimation_Idle(weaponType).Forget();
}

Task<> Character3DView::UpdateWeapon(Shared<DataCharacterHero> data) {
  ActiveCamTween(false);
  // The pose for the new weapon is awaited before the weapon itself changes. With none equipped
  // the pose stays, but the attacher is still told.
  if (_animation && data->DataEquipWeapon)
    co_await _animation->SetWeaponAnimation_Idle(data->DataEquipWeapon->WeaponType);
  if (_weapon) _weapon->ChangeAsync(data->DataEquipWeapon).Forget();
}

void Character3DView::ActiveCamTween(bool isOn) {
  if (!_camTween) return;
  _camTween->SetEnabled(isOn);
  // The tween stops wherever it happens to be, so its object is put back in its default place.
  if (!isOn) _camTween->Host().SetLocalPosition(_defaultCamPos);
}

}  // namespace Korvane
