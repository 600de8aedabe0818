#pragma once

#include "data/characters/data_hero_skin.h"
#include "data/equipment/data_cosmetic.h"
#include "engine/ui/slider.h"
#include "ui/icons/icon_view_base.h"

namespace Korvane {

struct UserItemModel;

// An item, a currency, a cosmetic or a hero's memory piece, with its number.
class ItemIconView : public IconViewBase {
  COMPONENT(ItemIconView, IconViewBase)
  SETTINGS((Ptr<Object>, _select), (Ptr<UITypeSetting>, _etcType),  // by the rarity of a piece's hero
           (Ptr<Slider>, _progress), (Ptr<Object>, _newObj))
 public:
  void Initialize(Reward data) override;
  // The number of memory pieces is up to who asks.
  void Initialize(const UserItemModel& model);
  void Initialize(const DataItem& data);
  void Initialize(const DataItem& data, int count);
  // "5/10", with how far that is.
  void Initialize(const DataItem& data, int count, int minCount);
  // The memory pieces of a hero.
  void Initialize(const DataCharacterHero& data);
  void Initialize(const DataCharacterHero& data, int count);
  void Initialize(const DataCharacterHero& data, int count, int maxCount);
  void Initialize(const DataCosmetic& data);
  void Initialize(const DataHeroSkin& data);
  // One with a number that is up to chance shows none.
  void Initialize(const DataReward& data);

  // Hidden for none.
  void SetCount(int count);
  void SetCount(std::string count);
  void SetProgress(float rate);
  void SetSelect(bool isSelect) { _select->SetActive(isSelect); }
  bool IsSelect() const { return _select->ActiveSelf(); }
  void SetEtcType(int etc);

  // The hero whose memory pieces these are; null for other items.
  static Shared<DataCharacterHero> CheckMemoryPiece(const DataItem& dataItem);

 private:
  void ShowOther(const Reward& reward);
  void ShowRatio(int count, int needed);
};

}  // namespace Korvane
