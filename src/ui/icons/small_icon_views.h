#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/framework.h"
#include "userdata/items/upgrade_table.h"

namespace Korvane {

class DataCharacterHero;
struct EquipMaster;
struct RevenantMaster;

// Parts that tell one thing each.

class RarityIconView : public Component {
  COMPONENT(RarityIconView, Component)
  SETTINGS((Ptr<Image>, _icon))
 public:
  Task<> InitializeAsync(const DataCharacterHero& data);
  Task<> InitializeAsync(const RevenantMaster& master);
  Task<> InitializeAsync(const EquipMaster& master);
};

// A hero's kind of weapon and element, on the image of its own object.
class WeaponIconView : public Component {
  COMPONENT(WeaponIconView, Component)
  SETTINGS((bool, _SetNative))
 public:
  Task<> InitializeAsync(const DataCharacterHero& data);
  Task<> InitializeAsync(const RevenantMaster& master);

 private:
  Task<> LoadAsync(Ptr<Image> image, struct Icon icon);
};

// A price, red where the player has less.
class CoinButton : public Component {
  COMPONENT(CoinButton, Component)
  SETTINGS((Ptr<Label>, _price), (Ptr<Button>, _button))
 public:
  Stream<Unit> OnClick() const;
  void Initialize(int64_t currentCoin, int needCoin);
};

class ItemTextView : public Component {
  COMPONENT(ItemTextView, Component)
  SETTINGS((Ptr<Object>, _bgObject), (Ptr<Label>, _name), (Ptr<Label>, _count), (Ptr<Button>, _button))
 public:
  Stream<Unit> OnClick() const;
  void Initialize(std::string name, int count, bool isShowBg);
};

class UpgradeMaterialViewItem : public Component {
  COMPONENT(UpgradeMaterialViewItem, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _text), (Ptr<Label>, _count))
 public:
  void Initialize(const DataItem& item, int needCount, int64_t currentCount);
};

// What an upgrade needs, each beside what is held.
class UpgradeMaterialView : public Component {
  COMPONENT(UpgradeMaterialView, Component)
  SETTINGS((Ptr<Object>, _materialRoot), (Ptr<Object>, _materialPrefab))
 public:
  // The price in coins is often shown elsewhere.
  void Initialize(const UserDataModel& userDataModel, const UserItemUseCase& itemUseCase,
                  const UpgradeTable& upgradeTable, bool isShowCoin);

 protected:
  void OnCreated() override { _materialPrefab->SetActive(false); }

 private:
  std::vector<Ptr<Object>> _materialCaches;
};

}  // namespace Korvane
