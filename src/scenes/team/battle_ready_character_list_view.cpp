#include "scenes/team/battle_ready_character_list_view.h"

#include "common/sound/sound_extension.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(BattleReadyCharacterListViewItem);
REGISTER_COMPONENT(BattleReadyCharacterListView);

// ── Rows ──

void BattleReadyCharacterListViewItem::OnCreated(const std::shared_ptr<UserCharacterModel>&, int) {
  _characterCardView->OnClickCharacter()
      .Subscribe([this] { Context->SubjectClickCharacter.Publish(_data); })
      .AddTo(*this);
}

void BattleReadyCharacterListViewItem::UpdateData(const std::shared_ptr<UserCharacterModel>& data) {
  _data = data;
  _characterCardView->Initialize(data);
  ShowMarks();
}

void BattleReadyCharacterListViewItem::ShowMarks() {
  if (!_data) return;
  _select->SetActive(_data->Uid == Context->SelectedUid);
  _teamPosObj.at(0)->SetActive(_data->Uid == Context->MainUid);
  _teamPosObj.at(1)->SetActive(_data->Uid == Context->SubUid);
}

// ── The list ──

void BattleReadyCharacterListView::OnCreated() {
  Base::Initialize(std::make_shared<BattleReadyCharacterListViewContext>());
  _filterRevenent->Initialize();
  auto change = [this](auto& setting) {
    return [this, &setting](auto value) {
      SoundExtension::Play(E_Se::Touch);
      setting = static_cast<std::decay_t<decltype(setting)>>(value);
      Refresh();
    };
  };
  _filterRevenent->OnChangeWeaponType().Subscribe(change(_curWeapon)).AddTo(*this);
  _filterRevenent->OnChangeAttribute().Subscribe(change(_curElement)).AddTo(*this);
  _filterRevenent->OnClickSortDropdown().Subscribe(change(_sort)).AddTo(*this);
  _filterRevenent->OnClickSortOrder()
      .Map([](bool isOn) { return !isOn; })
      .Subscribe(change(_isDescending))
      .AddTo(*this);
}

void BattleReadyCharacterListView::Initialize(Heroes characterModels, int64_t mainUid, int64_t subUid) {
  _cardList = std::move(characterModels);
  _mainUid = mainUid;
  _subUid = subUid;
  _sort = E_MateSort::BattlePower;
  if (auto* order = _filterRevenent->SortDropdown()) order->SetSilently(0);
  _context->MainUid = mainUid;
  _context->SubUid = subUid;
  Refresh();
}

void BattleReadyCharacterListView::Refresh() {
  auto heroes = ObjFilterRevenent::Sort(ObjFilterRevenent::Filter(_cardList, _curWeapon, _curElement), _sort,
                                        _isDescending);
  std::ranges::stable_sort(heroes, {}, [this](auto& hero) {
    return hero->Uid == _mainUid ? 0 : hero->Uid == _subUid ? 1 : 2;
  });
  GameDataManager::Instance().SetCharacterList(heroes);
  SetList(std::move(heroes));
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
  for (auto& row : _listItemViewList) row->ShowMarks();
}

auto BattleReadyCharacterListView::SortAutoCharacter(Heroes heroes)
    -> std::pair<std::shared_ptr<UserCharacterModel>, std::shared_ptr<UserCharacterModel>> {
  std::ranges::stable_sort(heroes, std::greater(),
                           [](auto& hero) { return hero->DataCharacter->GetBattlePower(); });
  GameDataManager::Instance().SetCharacterList(heroes);
  if (heroes.empty()) return {};
  auto second = std::ranges::find_if(
      heroes, [&](auto& hero) { return hero->HeroGroup() != heroes.front()->HeroGroup(); });
  return {heroes.front(), second == heroes.end() ? nullptr : *second};
}

}  // namespace Korvane
