#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "master/summon_masters.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

// One thing that a summon can give, with its chance.
class PopupRateNoticeItem final : public Component {
  COMPONENT(PopupRateNoticeItem, Component)
  SETTINGS((Ptr<CharacterCardView>, _characterCardView), (Ptr<EquipIconView>, _equipIconView),
           (Ptr<UIButton>, _pieceImg), (Ptr<Label>, _nameText), (Ptr<Label>, _rateText),
           (Ptr<Object>, _pickUp))
 public:
  void Initialize(std::string_view gachaControlType, const GachaRewardMasterRev& reward);

 private:
  void ShowHero(int heroId);
  void ShowPieces(int heroId);
  void ShowEquipment(int rewardGroup);
};

// All of one grade and kind, with the sum of their chances.
class PopupRateNoticeGroup final : public Component {
  COMPONENT(PopupRateNoticeGroup, Component)
  SETTINGS((Ptr<PopupRateNoticeItem>, _noticeItem), (Ptr<Label>, _titleText), (Ptr<Label>, _rateText),
           (Ptr<UITypeSetting>, _raritySprites))
 public:
  void Initialize(const GachaControlMasterRev& control);
};

// The chances of one summon.
class PopupRateNotice final : public PopupBase {
  COMPONENT(PopupRateNotice, PopupBase)
  SETTINGS((Ptr<PopupRateNoticeGroup>, _noticeGroup))
 public:
  Task<> ShowAsync(Row<GachaMasterRev> gachaMaster);
};

}  // namespace Korvane
