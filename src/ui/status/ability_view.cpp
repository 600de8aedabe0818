/*
 * Lists a piece of equipment's stats, abilities and options in rows copied from templates, and
 * lets the player roll options anew. Rows are kept between fills: missing ones are added and
 * surplus ones hidden. The option rows also depend on the piece held by the detail view, which
 * supplies the locks and decides whether change buttons appear. The group view puts this list
 * beside the name and icon and reports taps with the whole model.
 */
#include "ui/status/ability_view.h"

#include "api/equip/equip_use_cases.h"
#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "data/config/global_config.h"
#include "engine/templates/template.h"
#include "master/config_masters.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "ui/status/status_text_with_icon_view.h"

namespace Korvane {

REGISTER_COMPONENT(AbilityView);
REGISTER_COMPONENT(AbilityGroupView);

namespace {

// How many options the pieces of each rarity can have.
class OptionSlots {
 public:
  // Throws when the configuration is missing, so the lookups below can rely on the list. A rarity
  // that isn't in it has 0 slots.
  OptionSlots() {
    auto counts = GlobalConfigMaster::GetDataAtJson<std::vector<EquipSubSkillCount>>();
    if (!counts) throw MissingObject("The configuration EquipSubSkillCount");
    _counts = std::move(*counts);
  }
  int CountOf(const std::string& rarity) const {
    auto found = std::ranges::find(_counts, rarity, &EquipSubSkillCount::Rarity);
    return found == _counts.end() ? 0 : found->SkillCount;
  }
  std::string RarityWith(int count) const {
    auto found = std::ranges::find(_counts, count, &EquipSubSkillCount::SkillCount);
    return found == _counts.end() ? "" : found->Rarity;
  }

 private:
  std::vector<EquipSubSkillCount> _counts;
};

// Why a slot's option can't be rolled anew; null where it can. The first slot stands for all that aren't locked.
const char* RefusalOf(const std::vector<EquipmentOption>& options, size_t slot) {
  // A slot beyond the options has nothing to lock and is not refused. For slot 0, a piece without
  // options isn't refused either; only one whose options are all locked is.
  if (slot > 0) return slot < options.size() && options[slot].IsLock ? "TOASTMSG_CONVERSION_LOCKED" : nullptr;
  bool isAllLocked = !options.empty() && std::ranges::all_of(options, &EquipmentOption::IsLock);
  return isAllLocked ? "TOASTMSG_CONVERSION_NO_SLOT" : nullptr;
}

}  // namespace

void AbilityView::OnCreated() {
  // The originals stay hidden and serve only to be copied; the copies are shown row by row as they
  // are filled.
  Ui::Show(_statusTemplate, false);
  for (auto& original : {_abilityTemplate, _mainSkillTemplate, _subSkillTemplate}) Ui::Show(original, false);
}

Task<> AbilityView::InitializeAsync(EquipPtr equip) {
  if (_statusTemplate) AddStatuses(*equip);
  if (_abilityTemplate) AddAbilities(equip, equip->AbilitySkills, _abilityCaches, *_abilityTemplate);
  if (_mainSkillTemplate) AddAbilities(equip, equip->MainSkills, _mainSkillCaches, *_mainSkillTemplate);
  if (_subSkillTemplate) AddSubAbilities(equip);
  co_return;
}

void AbilityView::AddStatuses(const DataEquip& equip) {
  // The stats of the last fill are kept, so that each row gets the earlier value of its own type
  // to compare with, wherever that stood. On the first fill there is none.
  auto before = std::exchange(_shownStats, GetStatusEntities(equip));
  while (_statusCaches.size() < _shownStats.size()) {
    auto& row = Instantiate(*_statusTemplate, _mainRoot.Get());
    // Stats stay together, above the abilities of an earlier fill.
    if (!_statusCaches.empty()) row.Host().SetSiblingIndex(_statusCaches.back()->Host().SiblingIndex() + 1);
    _statusCaches.emplace_back(row);
  }
  for (size_t i = 0; i < _statusCaches.size(); ++i) {
    Ui::Show(_statusCaches[i], i < _shownStats.size());
    if (i < _shownStats.size())
      _statusCaches[i]->Initialize(_shownStats[i], FindStatus(before, _shownStats[i].Type));
  }
}

// Handlers are attached only when a row is created, so reusing it doesn't make one tap count
// twice. The list's address tells option rows apart, and they alone get the handler for changes.
void AbilityView::ShowAbilityRows(size_t count, AbilityRows& caches, const AbilityViewItemAbility& original,
                                  Object* root) {
  while (caches.size() < count) {
    auto& row = Instantiate(original, root);
    row.OnClick.Subscribe([this](const EquipPtr& equip) { _subjectAbility.Publish(equip); }).AddTo(*this);
    if (&caches == &_subSkillCaches) OnTap(row.OnChangeClick(), this, &AbilityView::ChangeOptionAsync);
    caches.emplace_back(row);
  }
  for (size_t i = 0; i < caches.size(); ++i) Ui::Show(caches[i], i < count);
}

void AbilityView::AddAbilities(const EquipPtr& equip, const AbilityList& abilities, AbilityRows& caches,
                               const AbilityViewItemAbility& original) {
  ShowAbilityRows(abilities.size(), caches, original, _mainRoot.Get());
  for (size_t i = 0; i < abilities.size(); ++i)
    caches[i]->Initialize(static_cast<int>(i), equip, abilities[i].get(), E_SubSkillStatus::Open, "");
}

// Row i falls into one of three cases. With 4 rows, 3 open slots and 2 options, rows 0 and 1 show
// their options, row 2 is open but still empty, and row 3 is closed and names the rarity that has
// 4 slots.
void AbilityView::AddSubAbilities(const EquipPtr& equip) {
  OptionSlots slots;
  int openSlots = slots.CountOf(equip->Master->Rarity);
  auto piece = HeldPiece();
  // The number of locks goes only to the row of slot 0, which stands for the options that aren't
  // locked. With one of three locked it gets 1; with three of three it gets 0.
  int locked =
      piece ? static_cast<int>(std::ranges::count(piece->Options, true, &EquipmentOption::IsLock)) : 0;
  if (piece && locked == std::ssize(piece->Options)) locked = 0;  // there is no price for changing none
  auto shownSlots = OptionSlotsAsShown(piece ? piece->Options : std::vector<EquipmentOption>(), _subSkillMax);
  ShowAbilityRows(static_cast<size_t>(_subSkillMax), _subSkillCaches, *_subSkillTemplate, _subRoot.Get());
  for (size_t i = 0; i < _subSkillCaches.size(); ++i) {
    auto& row = *_subSkillCaches[i];
    // The place is where the row stands, the slot is what a change request names; the two can
    // differ.
    int place = static_cast<int>(i), slot = shownSlots[i];
    if (i < equip->SubSkills.size())
      row.Initialize(slot, equip, equip->SubSkills[i].get(), E_SubSkillStatus::Open, "",
                     slot == 0 ? locked : 0);
    else if (place < openSlots)
      row.Initialize(slot, nullptr, nullptr, E_SubSkillStatus::NotYet, "");
    else
      row.Initialize(slot, nullptr, nullptr, E_SubSkillStatus::NotOpen, slots.RarityWith(place + 1));
    // Must follow Initialize, since it reads the status of the new fill. Without a held piece no
    // row offers a change.
    Ui::Show(row._changeButton, piece && row.Status != E_SubSkillStatus::NotOpen);
  }
}

Shared<UserEquipModel> AbilityView::HeldPiece() const {
  return _equipDetailInfoView ? _equipDetailInfoView->EquipModel() : nullptr;
}

Task<> AbilityView::ChangeOptionAsync(AbilityViewItemAbility::Change change) {
  auto piece = HeldPiece();
  if (!piece) co_return;
  // A locked choice is answered with a toast, before any request is made.
  if (auto* refusal = RefusalOf(piece->Options, static_cast<size_t>(change.SlotIndex)))
    co_return Ui::Toast(refusal);
  auto changed = co_await Api::Equip::ChangeOption::UseCase::ConnectAsync(
      _equipDetailInfoView->UserModel(), piece->Uid, static_cast<uint8_t>(change.SlotIndex));
  // The request may bring nothing back, or the view may be gone by then; in both cases no row is
  // touched. Otherwise only the option rows are refilled, and listeners hear of the changed piece
  // after that.
  if (!changed || !Alive()) co_return;
  AddSubAbilities(changed->DataEquip);
  _subjectOptionChanged.Publish(changed);
  co_await OutlastDoubleTap();
}

// ── With its piece ──

void AbilityGroupView::OnCreated() {
  // Both handlers are attached once and read `_equipModel` at the time of the tap, so they report
  // the piece set last.
  OnTap(_statusShortcut, this, [this] { _subjectClickShortcut.Publish(_equipModel); });
  _abilityView->OnClickAbility()
      .Subscribe([this] { _subjectClickAbility.Publish(_equipModel); })
      .AddTo(*this);
}

Task<> AbilityGroupView::InitializeAsync(ModelPtr equipModel) {
  _equipModel = std::move(equipModel);
  // Kept locally, so that the texts, the list and the icon show the same piece even if
  // `_equipModel` is replaced during a wait.
  auto equip = _equipModel->DataEquip;
  Ui::Text(_gradeName,
           Localize::Get("SYSTEM_COMMON_TXT_EQUIPCATEGORY",
                         {Localize::Get(equip->Master->Rarity), Localize::Get(equip->Master->EquipTypeKey)}));
  Ui::Text(_name, equip->Name());
  co_await _abilityView->InitializeAsync(equip);
  co_await _equipIconView->InitializeAsync(equip);
}

}  // namespace Korvane
