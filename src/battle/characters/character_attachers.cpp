/*
 * Hangs weapon and hat models on a hero by loading templates asynchronously and instantiating them
 * under places of its rig. A weapon change first clears the hands, then ends there, switches on an
 * object built into the hero's own model, or waits for a template. Another change may begin during
 * that wait, so the wanted weapon is kept in a field and compared when the load returns. Both
 * attachers need their initialising call first: it finds the roots for weapons, and stores the
 * hero whose prefab name is part of a hat's path.
 */
#include "battle/characters/character_attachers.h"

#include "data/characters/data_character_hero.h"
#include "engine/anim/animator.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterWeaponAttacher);
REGISTER_COMPONENT(CharacterHatAttacher);

namespace {

void Show(const Ptr<Object>& object, bool show) {
  if (object) object->SetActive(show);
}

void ResetPlace(Object& object) {
  object.SetLocalPosition({0, 0, 0});
  object.SetLocalRotation({1, 0, 0, 0});
  object.SetLocalScale(1);
}

}  // namespace

// ── Weapons ──

Task<> CharacterWeaponAttacher::InitializeAsync(Shared<DataEquipWeapon> dataEquipWeapon,
                                                Ptr<Object> characterRoot) {
  _characterRoot = characterRoot;
  _rigRoot = characterRoot->ChildCount() > 0 ? &characterRoot->Child(0) : characterRoot.Get();
  _weaponRoot = characterRoot->Find("fc_weapon_root");
  _subWeaponRoot = characterRoot->Find("fc_sub_weapon_root");
  return ChangeAsync(std::move(dataEquipWeapon));
}

Task<> CharacterWeaponAttacher::ChangeAsync(Shared<DataEquipWeapon> dataEquipWeapon) {
  // Stored before any exit, so that a load still running for an earlier weapon finds itself
  // outdated, even when this call only empties the hands.
  _wanted = dataEquipWeapon;
  if (Weapon) Weapon->DestroyNow();
  // Bones that moved to the rig are no longer below the weapon, so destroying it doesn't take them
  // along.
  DropBones();
  Show(_baseWeapon, false);
  Show(_uniqueRoot, false);
  if (!dataEquipWeapon || dataEquipWeapon->Master->Prefab.empty() || !_characterRoot) co_return;
  auto* placeName = dataEquipWeapon->GetWeaponTransformName();
  // A book goes to the rig's root instead of a hand, as does any weapon when the model has no
  // weapon root.
  bool isInHand = _weaponRoot && dataEquipWeapon->WeaponType != E_WeaponType::Book;
  if (isInHand && !_weaponRoot->Find(placeName)) {
    LogError("Weapon root not found : {}", placeName);
    co_return;
  }
  auto owner = _characterRoot->Parent() ? _characterRoot->Parent()->Name() : std::string();
  // A kind named Sword below "Knight(Clone)" would give "Sword_Knight".
  _uniqueRoot = _characterRoot->Find(
      fmt::format("{}_{}", EnumName(dataEquipWeapon->WeaponType), ReplaceAll(owner, "(Clone)", "")));
  Show(_uniqueRoot, false);
  if (dataEquipWeapon->IsUniqueWeapon() && _uniqueRoot) {
    _uniqueRoot->SetActive(true);
    co_return;
  }
  auto& prefab = dataEquipWeapon->Master->Prefab;
  auto model = co_await AssetServices::Loader->LoadAsync<Template>("SingleAssets/EquipWeapon/" + prefab);
  if (!model || !Alive() || !_rigRoot || _wanted != dataEquipWeapon) co_return;
  auto* place = isInHand ? _weaponRoot->Find(placeName) : nullptr;
  // Two calls with the same data both pass the check above; the later one removes the earlier
  // one's model here.
  if (Weapon) Weapon->DestroyNow();
  Weapon = Instantiate(*model, place ? place : _rigRoot.Get());
  ResetPlace(*Weapon);
  ProcessWeaponAnimationStructure();
  if (_subWeaponRoot) {
    if (SubWeapon) SubWeapon->Destroy();
    SubWeapon = Instantiate(*model, _subWeaponRoot.Get());
    ResetPlace(*SubWeapon);
    _subWeaponRoot->SetLocalScale(0);
  }
  ShootPoint = Weapon->Find("ShootPoint");
}

void CharacterWeaponAttacher::DropBones() {
  for (auto& bone : std::exchange(_weaponTransforms, {}))
    if (bone) bone->DestroyNow();
}

// Some weapons move on bones of their own, which join those of the hero.
void CharacterWeaponAttacher::ProcessWeaponAnimationStructure() {
  Ptr<Object> root = Weapon->Find("Wp_Root");
  if (!root || !_rigRoot->Find("Wp_Root_")) return;
  DropBones();
  _weaponTransforms = Weapon->Children();
  // Runs over the stored list, since the weapon's own children change with each move.
  for (auto& bone : _weaponTransforms) bone->SetParent(_rigRoot.Get());
  root->SetLocalPosition({1, 1.5f, 0.5f});
  root->SetLocalAngles({-45, 45, 0});
  auto* animator = _rigRoot->GetInChildren<Animator>();
  if (!animator) return;
  animator->Rebind();
  animator->Advance(0);
  animator->SetTrigger("LobbyIdle");
}

// ── Hats ──

void CharacterHatAttacher::Initialize(Shared<DataCharacterHero> hero) {
  _hero = std::move(hero);
  if (!_attachRoot) _attachRoot = Host().Find("HatRoot");
  UnEquip();
}

Task<> CharacterHatAttacher::EquipAsync(std::string prefabName) {
  auto path = fmt::format("EquipHat/{}/{}", prefabName, _hero->Prefab);
  auto model = co_await AssetServices::Loader->LoadAsync<Template>(path);
  if (!model) {
    LogError("not found hat prefab : {}", prefabName);
    co_return;
  }
  if (!_attachRoot) {
    LogWarning("No attach root defined for : {} Hat name : {}", _hero->Name(), prefabName);
    co_return;
  }
  auto& hat = Instantiate(*model, _attachRoot.Get());
  ResetPlace(hat);
  // The old hat goes only after the new one is made, so a failed load leaves it on.
  if (CurrentHat) CurrentHat->Destroy();
  Show(_baseHatTrm, false);
  CurrentHat = hat;
}

void CharacterHatAttacher::UnEquip() {
  if (CurrentHat) CurrentHat->Destroy();
  CurrentHat = nullptr;
  Show(_baseHatTrm, true);
}

}  // namespace Korvane
