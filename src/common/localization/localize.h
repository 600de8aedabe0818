#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "data/enums/game_enums.h"
#include "framework/data/util/text_format.h"
#include "framework/hook.h"
#include "master/text_masters.h"

namespace Korvane {

// The texts that code names itself; a member's name is the text's key.
ENUM(E_Localize, SYSTEM_POPUP_TITLE_DEFAULT, SYSTEM_POPUP_TITLE_WARNING, SYSTEM_POPUP_TITLE_NOTICE_DELETE,
     SYSTEM_POPUP_TITLE_NOTICE_DELETE_CONFIRM, SYSTEM_POPUP_CONFIRM, SYSTEM_POPUP_YES, SYSTEM_POPUP_NO,
     SYSTEM_POPUP_CLOSE, SYSTEM_POPUP_NOTICE_DELETE, SYSTEM_POPUP_NOTICE_DELETE_ALL,
     SYSTEM_POPUP_NOTICE_DELETE_CONFIRM, SYSTEM_POPUP_NOT_ENOUGH_GEM, SYSTEM_POPUP_NOT_ENOUGH_COIN,
     SYSTEM_POPUP_NOT_ENOUGH_STAMINA, SYSTEM_POPUP_CHARACTER_NOT_AVAILABLE,
     SYSTEM_POPUP_SEASONPASS_PURCHASE_SUCCESS, SYSTEM_POPUP_NOT_ENOUGH_SOUL,
     SYSTEM_POPUP_RELIC_SHOP_REFRESH_UNAVAILABLE, SYSTEM_POPUP_WEAPON_NOT_EQUIPPED,
     SYSTEM_POPUP_BATTLE_EXIT_CONFIRM, SYSTEM_POPUP_BATTLE_BREAK_CONTINUE,
     SYSTEM_POPUP_FUSION_CONDITION_NOT_MET, SYSTEM_POPUP_NOT_ENOUGH_DAILY_TICKET,
     SYSTEM_POPUP_ASK_RECOVERY_DAILY_TICKET, SYSTEM_POPUP_NO_REWARD_AVAILABLE,
     SYSTEM_POPUP_NO_NOTICE_TO_DELETE, SYSTEM_POPUP_STAMINA_CHARGED, SYSTEM_POPUP_RETRY,
     SYSTEM_POPUP_GO_TO_TITLE, SYSTEM_SETTING_LANGUAGE, SYSTEM_SETTING_RESOLUTION, SYSTEM_SETTING_GRAPHICS,
     SYSTEM_ERROR_CANNOT_RECOVERY_DAILY_TICKET, SYSTEM_REMAIN_BUY_COUNT, SYSTEM_ERROR_ALREADY_EQUIPED,
     SYSTEM_ERROR_NOT_ENOUGH_MATERIAL, SYSTEM_ERROR_NOT_ENOUGH_STAMINA, SYSTEM_ERROR_NOT_COMPLETE_ADS,
     UI_ROOM_SELECT_BATTLE_NAME, UI_ROOM_SELECT_BATTLE_DESC, UI_ROOM_SELECT_RELIC_NAME,
     UI_ROOM_SELECT_RELIC_DESC);

// The texts that come with the application, for the time before anything has been downloaded. The files are
// Localization/Eng, Jpn and Kor, with a key, a tab or "=", and its text on each line.
class SystemLocalization {
 public:
  // In the player's language, or English.
  void Load();
  // Empty for an unknown key.
  const std::string& Get(std::string_view key) const;

  // The process's own; null before start-up has made it.
  inline static std::unique_ptr<SystemLocalization> Current;

 private:
  std::unordered_map<std::string, std::string> _currentLanguageStrings;
};

// The text of a key in the player's language; the key itself where nobody knows it.
struct Localize {
  static std::string Get(std::string_view key);
  static std::string Get(std::string_view key, const TextArguments& param);
  static std::string Get(E_Localize key, std::string argument = "");

  // How a language calls itself.
  static std::string GetLanguageNameText(E_Language language);
  // Korean where a row lacks the language.
  static std::string GetLocalizedText(const LocalizeMaster& row, E_Language language);
};

// Lines of stories, with the player's name in the place of "[name]".
struct DialogueLocalize {
  static std::string Get(std::string_view key);
  static std::string Get(std::string_view key, const TextArguments& param);
  static std::string GetLocalizedText(const DialogueLocalizeMaster& row, E_Language language);

  // The player's name; empty while nobody knows it. Whoever has the account sets this.
  inline static Hook<std::string()> PlayerName{"PlayerName", [] { return std::string(); }};
};

// The same lines as they stand.
struct LocalizeDialogue {
  static std::string Get(std::string_view key, std::string_view defaultString = "");
  static std::string Get(std::string_view key, const TextArguments& param);
};

}  // namespace Korvane
