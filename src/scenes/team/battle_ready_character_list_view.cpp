/*
 * Shows the player's heroes as a filtered, sorted list and marks the selected hero and the two of
 * the team. The list keeps all heroes in _cardList, and Refresh derives the shown ones from it.
 * Marks go another way: they sit in a context shared with the rows, so they can change without a
 * new layout. A click travels through that same context from the row to whoever listens to the
 * list.
 */
#include "scenes/team/battle_ready_character_list_view.h"

#include "ui/lists/filter_choices.h"
#include "ui/lists/lay_out_screen.h"

namespace Korvane {

REGISTER_COMPONENT(BattleReadyCharacterListViewItem);
REGISTER_COMPONENT(BattleReadyCharacterListView);

// ── Rows ──

void BattleReadyCharacterListViewItem::OnCreated(const Shared<UserCharacterModel>&, int) {
  _characterCardView->OnClickCharacter()
      .Subscribe([this] { Context->SubjectClickCharacter.Publish(_data); })
      .AddTo(*this);
}

void BattleReadyCharacterListViewItem::UpdateData(const Shared<UserCharacterModel>& data) {
  _data = data;
  _characterCardView->Initialize(data);
  ShowMarks();
}

void BattleReadyCharacterListViewItem::ShowMarks() {
  // A row has no hero until its first UpdateData.
  if (!_data) return;
  _select->SetActive(_data->Uid == Context->SelectedUid);
  _teamPosObj.at(0)->SetActive(_data->Uid == Context->MainUid);
  _teamPosObj.at(1)->SetActive(_data->Uid == Context->SubUid);
}

// ── The list ──

void BattleReadyCharacterListView::OnCreated() {
  // The context has to exist before anything else is called, since Initialize, the marks and
  // OnClickCharacter all go through it.
  Base::Initialize(std::make_shared<BattleReadyCharacterListViewContext>());
  _filterRevenent->Initialize();
  auto show = &BattleReadyCharacterListView::Refresh;
  FollowChoice(_filterRevenent->OnChangeWeaponType(), this, _curWeapon, show);
  FollowChoice(_filterRevenent->OnChangeAttribute(), this, _curElement, show);
  FollowChoice(_filterRevenent->OnClickSortDropdown(), this, _sort, show);
  FollowChoice(DescendingOf(*_filterRevenent), this, _isDescending, show);
}

void BattleReadyCharacterListView::Initialize(Heroes characterModels, int64_t mainUid, int64_t subUid) {
  _cardList = std::move(characterModels);
  _mainUid = mainUid;
  _subUid = subUid;
  // Only the sort key goes back to its start; weapon, element and direction stay as the player
  // left them.
  _sort = E_MateSort::BattlePower;
  if (auto order = _filterRevenent->SortDropdown()) order->SetSilently(0);
  // Set before Refresh, so that the rows it fills find the new marks.
  _context->MainUid = mainUid;
  _context->SubUid = subUid;
  Refresh();
}

void BattleReadyCharacterListView::Refresh() {
  auto heroes = ObjFilterRevenent::Sort(ObjFilterRevenent::Filter(_cardList, _curWeapon, _curElement), _sort,
                                        _isDescending);
  // The stable sort moves the team to the front and leaves the others in their order: with main 7
  // and sub 3, the heroes 5, 3, 9, 7 become 7, 3, 5, 9. It goes by the stored team, not by the
  // marks, so heroes don't jump about while the player is choosing.
  std::ranges::stable_sort(heroes, {}, [this](auto& hero) {
    return hero->Uid == _mainUid ? 0 : hero->Uid == _subUid ? 1 : 2;
  });
  LayOutScreenOf(*this);
  SetList(std::move(heroes));
}

Shared<UserCharacterModel> BattleReadyCharacterListView::FindCharacterModel(int64_t uid) const {
  auto hero = std::ranges::find(_dataList, uid, &UserCharacterModel::Uid);
  return hero == _dataList.end() ? nullptr : *hero;
}

Shared<UserCharacterModel> BattleReadyCharacterListView::NextCharacter(int64_t uid, bool Next) const {
  auto hero = std::ranges::find(_dataList, uid, &UserCharacterModel::Uid);
  // Both ends must be caught here, as the step below would leave the list. Of 7, 3, 5 the next
  // after 3 is 5, and after 5 there is none.
  if (hero == _dataList.end() || *hero == (Next ? _dataList.back() : _dataList.front())) return nullptr;
  return hero[Next ? 1 : -1];
}

std::pair<bool, bool> BattleReadyCharacterListView::isLast(int64_t uid) const {
  if (_dataList.empty()) return {false, false};
  // A hero who is alone in the list is last and first at once.
  return {_dataList.back()->Uid == uid, _dataList.front()->Uid == uid};
}

void BattleReadyCharacterListView::MarkTeam(int64_t mainUid, int64_t subUid) {
  _context->MainUid = mainUid;
  _context->SubUid = subUid;
  ShowMarks();
}

void BattleReadyCharacterListView::MarkSelected(int64_t uid) {
  _context->SelectedUid = uid;
  ShowMarks();
}

void BattleReadyCharacterListView::ShowMarks() {
  // Rows filled later take their marks from the context in UpdateData.
  for (auto& row : _listItemViewList) row->ShowMarks();
}

}  // namespace Korvane
