#pragma once

#include "battle/views/relic_offer.h"
#include "common/navigation/open_popup.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_stage_room_relic.h"

namespace Korvane {

struct SelectSkillBoardPacket;

// The popups in which the rooms of a run offer relics. Each is made, then filled, and shown when its time has
// come; showing it ends with the player's choice.

class IPopupRelicShop {
 public:
  static constexpr std::string_view Name = "PopupRelicShop";
  using Board = std::shared_ptr<SelectSkillBoardPacket>;
  struct Answer {
    std::vector<DataRelicShopItem> Items;  // may be empty
    int BoardKey = 0;
  };
  virtual ~IPopupRelicShop() = default;
  // Without a board the room's own tables make the offer.
  virtual Task<> InitializeAsync(Shared<DataStageRoomRelic> dataStage, Board board) = 0;
  virtual Task<> RefreshRelicItems(Shared<DataStageRoomRelic> dataStage, Relics selectSkills,
                                   Board board) = 0;
  virtual Task<Answer> ShowAsync() = 0;
  // The player wants another offer; gives the board's key.
  virtual Stream<int> OnRefresh() const = 0;
};

class IPopupRelicShopInvasion {
 public:
  static constexpr std::string_view Name = "PopupRelicShopInvasion";
  virtual ~IPopupRelicShopInvasion() = default;
  virtual Task<> InitializeAsync(Shared<DataStageRoomInvasion> dataStage, int skillGroupId) = 0;
  virtual Task<std::vector<DataRelicShopInvasionItem>> ShowAsync() = 0;
};

class IPopupRelicInvasion {
 public:
  static constexpr std::string_view Name = "PopupRelicInvasion";
  virtual ~IPopupRelicInvasion() = default;
  virtual Task<> InitializeAsync(Relics skills) = 0;
  virtual Task<DataRelicShopItem> ShowAsync() = 0;
};

// One of several relics from somebody who speaks; the lines may be null.
class IPopupRelicSelect {
 public:
  static constexpr std::string_view Name = "PopupRelicSelect";
  virtual ~IPopupRelicSelect() = default;
  virtual Task<> InitializeAsync(Row<StageEventScriptMaster> script, Relics skills) = 0;
  virtual Task<DataRelicShopItem> ShowAsync(Row<StageEventScriptMaster> script) = 0;
};

// A relic for a penalty.
class IPopupRelicDeathCall {
 public:
  static constexpr std::string_view Name = "PopupRelicDeathCall";
  virtual ~IPopupRelicDeathCall() = default;
  virtual Task<> InitializeAsync(Row<StageEventScriptMaster> script, Shared<DataHeroSkill> skill,
                                 std::string penaltyText) = 0;
  // 1 when it is accepted.
  virtual Task<int> ShowAsync(Row<StageEventScriptMaster> script) = 0;
};

}  // namespace Korvane
