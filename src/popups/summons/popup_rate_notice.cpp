/*
 * Lists the chances of a summon as groups of reward lines. PopupRateNotice makes one block per
 * control row, the block looks up the rewards of its group and makes one line for each, and the
 * line picks its picture by the kind of the control. The block's percentage is added up from the
 * same rates that its lines show, so it is known once they are filled.
 */
#include "popups/summons/popup_rate_notice.h"

#include <charconv>

#include "ui/kit/popup_kit.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRateNoticeItem);
REGISTER_COMPONENT(PopupRateNoticeGroup);
REGISTER_COMPONENT(PopupRateNotice);

namespace {

// From 0 to 1; 0 for a text that is no number.
float ChanceOf(const GachaRewardMasterRev& reward) {
  float chance = 0;
  std::string_view text = reward.Rate;
  // On text that can't be parsed, from_chars leaves chance as it was, which is why it starts at 0.
  std::from_chars(text.data(), text.data() + text.size(), chance);
  return chance;
}

std::string AsPercent(float chance) { return fmt::format("{:.2f}%", chance * 100); }

// Those of its two groups in turn.
std::vector<Row<GachaControlMasterRev>> ControlsOf(const GachaMasterRev& summon) {
  auto rowsOf = [](int group) {
    std::vector<Row<GachaControlMasterRev>> rows;
    if (group == 0) return rows;
    for (auto& row : GachaControlMasterRev::Where<&GachaControlMasterRev::ControlGroupID>(group))
      rows.push_back(row);
    return rows;
  };
  std::array groups{rowsOf(summon.ControlGroup1), rowsOf(summon.ControlGroup2)};
  std::vector<Row<GachaControlMasterRev>> controls;
  // Takes one row from each group per round and goes on with the longer group alone: {A, B, C} and
  // {X} give A, X, B, C.
  for (size_t i = 0; i < std::max(groups[0].size(), groups[1].size()); ++i)
    for (auto& group : groups)
      if (i < group.size()) controls.push_back(group[i]);
  return controls;
}

}  // namespace

// RewardID means different things by kind: a hero's number for Revenant and Piece, a reward group
// for Equipment. A kind that is none of the three hides the three pictures but still shows the
// rate.
void PopupRateNoticeItem::Initialize(std::string_view gachaControlType, const GachaRewardMasterRev& reward) {
  Ui::Show(_characterCardView, gachaControlType == "Revenant");
  Ui::Show(_pieceImg, gachaControlType == "Piece");
  Ui::Show(_equipIconView, gachaControlType == "Equipment");
  if (gachaControlType == "Revenant") ShowHero(reward.RewardID);
  if (gachaControlType == "Piece") ShowPieces(reward.RewardID);
  if (gachaControlType == "Equipment") ShowEquipment(reward.RewardID);
  Ui::Text(_rateText, AsPercent(ChanceOf(reward)));
  Ui::Show(_pickUp, reward.IsPickUp);
}

void PopupRateNoticeItem::ShowHero(int heroId) {
  auto row = RewardMaster::First<&RewardMaster::AssetId, &RewardMaster::RewardType>(
      heroId, EnumName(RewardType::Revenant));  // a sword may bear the same number
  auto reward = RewardMasterExtension::ToRewardBase(row);
  auto hero = RewardExtension::GetDataRevenant(reward);
  if (!hero) return;
  _characterCardView->Initialize(reward);
  _characterCardView->SetEnable(E_ButtonType::Enable);  // held or not
  Ui::Text(_nameText, hero->Name());
}

void PopupRateNoticeItem::ShowPieces(int heroId) {
  auto hero = RevenantMaster::GetOrDefault(heroId);
  auto pieces = hero ? ItemMaster::GetOrDefault(hero->PieceId) : nullptr;
  if (!pieces) return;
  _pieceImg->SetIcon(Icon::Of(*pieces));
  Ui::Localized(_nameText, pieces->NameKey);
}

void PopupRateNoticeItem::ShowEquipment(int rewardGroup) {
  auto equip = RewardMasterExtension::ToDataEquip(RewardMaster::First<&RewardMaster::GroupKey>(rewardGroup));
  if (!equip) return;
  _equipIconView->Initialize(equip);
  Ui::Text(_nameText, equip->Name());
}

void PopupRateNoticeGroup::Initialize(const GachaControlMasterRev& control) {
  const auto& rewards =
      GachaRewardMasterRev::Where<&GachaRewardMasterRev::GachaRewardGroup>(control.RewardGroup);
  // Must come before front(), which needs a row to read.
  if (rewards.empty()) return Ui::Hide(*this);
  std::string grade = rewards.front()->RewardGrade, kind = control.GachaControlType;
  auto nameKey = "UI_SUMMON_KIND_" + kind, name = Localize::Get(nameKey);
  // Where the lookup hands back the key itself, the raw kind stands in for the name.
  Ui::Localized(_titleText, "UI_POPUP_TXT_GACHARATEGROUP_TITLE", {grade, name == nameKey ? kind : name});
  // A grade that is no Rarity leaves the look as it is.
  if (auto rarity = TryParseEnum<Rarity>(grade)) Ui::Look(_raritySprites, static_cast<int>(*rarity) - 1);

  float total = 0;
  Ui::FillCopies(_noticeItem, rewards, [&](PopupRateNoticeItem& line, const auto& reward) {
    line.Initialize(kind, *reward);
    total += ChanceOf(*reward);
  });
  // Rates of 0.01 and 0.005 add up to 1.50%.
  Ui::Text(_rateText, AsPercent(total));
}

Task<> PopupRateNotice::ShowAsync(Row<GachaMasterRev> gachaMaster) {
  if (!gachaMaster) co_return;
  Ui::FillCopies(_noticeGroup, ControlsOf(*gachaMaster),
                 [](PopupRateNoticeGroup& block, const auto& control) { block.Initialize(*control); });
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
