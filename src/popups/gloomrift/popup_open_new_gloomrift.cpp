/*
 * Fills and shows the announcement of a newly opened world. The title, an opened mode, a story and
 * the relics are set while input is held, and only then does the popup wait for the player. The
 * cleared world decides about the mode, the next world about the story and the relics.
 */
#include "popups/gloomrift/popup_open_new_gloomrift.h"

#include "battle/popups/relic_choice.h"
#include "popups/gloomrift/floor_name.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(PopupOpenNewGloomrift);

namespace {

struct OpenedMode {
  E_WorldType Mode;
  std::string_view WorldKey;  // of the world whose clear opens it
  std::string_view NameKey;
};
constexpr OpenedMode modes[] = {
    {E_WorldType::Durirude, "DurirudeOpenWorldKey", "UI_DURIRUDE_TXT_SCENETITLE"},
    {E_WorldType::Storehouse, "SubWorldOpenWorldKey", "UI_SUBWORLD_TXT_SCENETITLE"},
    {E_WorldType::Zedizev, "ZedizevOpenWorldKey", "UI_ZEDIZEV_TXT_SCENETITLE"}};

const OpenedMode* ModeOpenedBy(int worldId) {
  // Looks up the mode noted in the player's save data. That mode counts only if the world
  // configured for it is the one just cleared, so other clears do not announce it again. The end
  // test has to come first, as a mode outside the table gives no entry to read.
  auto mode =
      std::ranges::find(modes, UserGameSaveData::Instance().OpenExpeditionContents, &OpenedMode::Mode);
  bool isOpen = mode != std::end(modes) && GlobalConfigMaster::GetInt(mode->WorldKey, 0) == worldId;
  return isOpen ? mode : nullptr;
}

bool OpensStory(int worldId) {
  return std::ranges::any_of(MainStoryMaster::GetList(), [&](auto& story) {
    // OpenValue is a world id only for this OpenType; without the first test a value of another
    // kind could match by chance.
    return story->OpenType == "WorldClear" && story->OpenValue == worldId;
  });
}

}  // namespace

Task<> PopupOpenNewGloomrift::ShowAsync(DataWorldInfo currentWorldInfo, DataWorldInfo nextWorldInfo) {
  auto block = HoldInput();
  SetTitle(Localize::Get("UI_ALRAM_WORLD_OPEN", {FloorNameOf(*nextWorldInfo.Master)}));
  auto* mode = ModeOpenedBy(currentWorldInfo.WorldId);
  // Stays empty without a mode, which does no harm: ShowContent hides the entry and returns before
  // it uses the picture.
  auto picture = mode ? "Img_Open_Contents_" + EnumName(mode->Mode) : "";
  bool hasMode = ShowContent(0, mode, {"Atlas_SceneGloomrift", picture}, mode ? mode->NameKey : "");
  bool hasStory =
      ShowContent(1, OpensStory(nextWorldInfo.WorldId),
                  {"Atlas_SceneBattleContents", "Img_BattleContentsStory"}, "UI_STORY_TXT_SCENETITLE");
  // One entry is enough for the layout with contents; the other layout is for when both are
  // hidden.
  _uiTypeSetting->Active(hasMode || hasStory);
  co_await ShowRelicsAsync(nextWorldInfo.AddRelics());
  // Released only once the relic pictures are ready, but before the wait, which lasts until the
  // popup closes and needs the player's input.
  block.Release();
  co_await ShowAndWaitAsync();
}

bool PopupOpenNewGloomrift::ShowContent(size_t index, bool isOpen, Icon picture, std::string_view nameKey) {
  // A layout with fewer entries is allowed: the content is left out and reported as not shown.
  if (index >= _openContents.size()) return false;
  auto& content = _openContents[index];
  content.Root->SetActive(isOpen);
  if (!isOpen) return false;
  Ui::Picture(content.Bg, std::move(picture));
  Ui::Localized(content.Name, nameKey);
  return true;
}

Task<> PopupOpenNewGloomrift::ShowRelicsAsync(std::vector<std::string> relics) {
  std::vector<Task<>> pictures;
  Ui::FillSlots(_relicIconViewItems, relics, [&](RelicIconViewItem& slot, const std::string& key) {
    auto relic = std::make_shared<DataHeroSkill>(key);
    pictures.push_back(slot.InitializeAsync(relic));
    // The handler holds its own share of the relic, so the data is still there when the tap comes,
    // long after this method has ended.
    OnTap(slot.OnClick(), this, [relic] { return PopupRelicDetail::OpenAsync(relic); });
  });
  return WhenAll(pictures);
}

}  // namespace Korvane
