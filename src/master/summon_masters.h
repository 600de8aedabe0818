/*
 * Declares the rows that describe summon banners and their draws. In the tables ending in Rev, a
 * banner names up to three control groups, a control entry belongs to such a group and names a
 * reward group, and the rewards carry the number of their group. GachaGroupGradeMaster and
 * GachaRewardMaster describe groups with columns of their own, so the two sets of rows are not
 * interchangeable.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

struct GachaMasterRev : MasterBase<int, GachaMasterRev> {
  // Repeated columns belong together by their number: PickupCount2 goes with PickupRewardType2,
  // PickupReward2 and PickupRewardAmount2, and ControlGroup3 with ControlGroup3Rate. A fourth
  // pick-up reward or control group would need new columns, not just new rows.
  FIELDS((int, GachaID), (NullableString, Type), (NullableString, Category), (NullableString, GachaIndex),
         (NullableString, NameKey), (NullableString, DescKey), (NullableString, BackgroundImage),
         (NullableString, BannerNameKey), (NullableString, BannerImage), (NullableString, ProductImage),
         (NullableString, BonusRewardImage), (int, BonusRewardGroupID), (NullableString, CharacterSpine),
         (NullableString, RewardImage), (int, PickupCount1), (int, PickupRewardType1), (int, PickupReward1),
         (int, PickupRewardAmount1), (int, PickupCount2), (int, PickupRewardType2), (int, PickupReward2),
         (int, PickupRewardAmount2), (int, PickupCount3), (int, PickupRewardType3), (int, PickupReward3),
         (int, PickupRewardAmount3), (int, RequiredItemID), (int, RequiredAmount1), (int, RequiredAmount10),
         (int, ControlGroup1), (int, ControlGroup1Rate), (int, ControlGroup2), (int, ControlGroup2Rate),
         (int, ControlGroup3), (int, ControlGroup3Rate), (int, MaxCount), (NullableString, StartDate),
         (NullableString, EndDate), (bool, Enable))
};

// Control entry of a banner's draw.
struct GachaControlMasterRev : MasterBase<int, GachaControlMasterRev> {
  // ControlGroupID is the number that the banner refers to; ControlID only tells the entries of a
  // group apart.
  FIELDS((int, ControlID), (int, ControlGroupID), (NullableString, GachaControlType), (int, RewardGroup),
         (int, RewardGroupRate))
};

// Reward of a reward group.
struct GachaRewardMasterRev : MasterBase<int, GachaRewardMasterRev> {
  // RewardRate is a number and can be calculated with directly, while Rate is text.
  FIELDS((int, GachaRewardID), (int, GachaRewardGroup), (bool, IsPickUp), (NullableString, RewardGrade),
         (int, RewardID), (int, RewardRate), (NullableString, RewardType), (NullableString, Rate),
         (bool, Remove))
};

// The draw-stack ceiling of one banner type and category.
struct GachaCorrectionMaster : MasterBase<int, GachaCorrectionMaster> {
  // Category and GachaType together name the banners that the row is for, so neither is enough for
  // a lookup.
  FIELDS((int, id), (NullableString, Category), (NullableString, GachaType), (int, StartCount),
         (int, MaxCount), (int, Value))
};

// Grade entry of a reward group.
struct GachaGroupGradeMaster : MasterBase<int, GachaGroupGradeMaster> {
  FIELDS((int, id), (int, GroupKey), (NullableString, RewardType), (int, RewardGroup),
         (NullableString, Grade), (NullableString, ElementType), (int, Rate))
};

struct GachaPickUpInfoMaster : MasterBase<int, GachaPickUpInfoMaster> {
  FIELDS((int, id), (int, PickUpGroup), (NullableString, PickUpType), (int, RewardID))
};

// Reward of a group.
struct GachaRewardMaster : MasterBase<int, GachaRewardMaster> {
  // The first parameter is text and the other three are whole numbers, so they cannot be swapped
  // freely.
  FIELDS((int, id), (int, GroupKey), (NullableString, RewardType), (NullableString, param1), (int, param2),
         (int, param3), (int, param4), (NullableString, Grade), (NullableString, ElementType), (int, Rate))
};

}  // namespace Korvane
