/*
 * Shows who the player is and lets him pick a picture, a frame and a lobby hero from three lists
 * of the same kind. A pick is only held in its list, where it differs from the id in use until it
 * is applied. ApplyAsync sends what has changed, makes the picks the ones in use, and tells the
 * callback what the lobby must redraw. Each new pick also clears its mark of being new, after
 * which the page counts the red dots again.
 */
#include "popups/settings/popup_profile_view.h"

#include "api/user/user_use_cases.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/equipment/data_cosmetic.h"
#include "engine/io/device.h"
#include "master/hero_masters.h"
#include "master/reward_masters.h"
#include "popups/nickname/popup_nickname.h"

namespace Korvane {

REGISTER_COMPONENT(PopupProfileListView);
REGISTER_COMPONENT(PopupProfileView);

namespace {

// A player who has chosen none uses the first.
PopupProfileData CosmeticChoices(CosmeticType type, std::vector<int> held, int chosen, E_AlertType alert) {
  PopupProfileData choices{.HasIds = std::move(held), .UseId = chosen, .Alert = alert};
  for (auto& row : CosmeticMaster::Where<&CosmeticMaster::Type>(EnumName(type)))
    choices.All.push_back({row->Id, Icon::Of(DataCosmetic(row->Id)), row->LocationKey});
  // An id of 0 stands for no choice. Putting the first row's id in its place gives Picked a real
  // id, and IsChanged stays false until the player picks another.
  if (chosen == 0 && !choices.All.empty()) choices.UseId = choices.All.front().Id;
  return choices;
}

PopupProfileData LobbyHeroChoices(const UserDataModel& user) {
  PopupProfileData choices{.UseId = user.ShowwindowHeroGroupKey, .Alert = E_AlertType::ProfileLobbyCharacter};
  for (auto& story : user.RevenantCollection) choices.HasIds.push_back(story.RevenantGroupId);
  // Several heroes may share a group key, and the key is the id that is picked and sent. Only the
  // first hero of a group gives an entry, with his icon.
  for (auto& hero : RevenantMaster::GetList())
    if (std::ranges::count(choices.All, hero->GroupKey, &PopupProfileData::Entry::Id) == 0)
      choices.All.push_back({hero->GroupKey, {"Atlas_CharacterAvatar", hero->Icon}, ""});
  return choices;
}

// An id without a row falls back to the first cosmetic of its type. If the type has no rows, the
// image keeps what it shows.
void ShowCosmetic(const Ptr<Image>& image, int id, CosmeticType type) {
  auto row = CosmeticMaster::GetOrDefault(id);
  if (!row) row = CosmeticMaster::First<&CosmeticMaster::Type>(EnumName(type));
  if (row) Ui::Picture(image, Icon::Of(DataCosmetic(row->Id)));
}

}  // namespace

// ── A list ──

void PopupProfileListView::Initialize(PopupProfileData data) {
  _data = std::move(data);
  // Stable, so both halves keep the order of the table: of 1, 2, 3, 4 with 2 and 4 held, the list
  // becomes 2, 4, 1, 3. It must come before the buttons are made, since ShowMarks goes through
  // buttons and entries together.
  std::ranges::stable_partition(_data.All, [this](auto& entry) { return IsHeld(entry.Id); });
  _buttons =
      Ui::FillCopies(_buttonBase, _data.All, [this](UIButton& button, const PopupProfileData::Entry& entry) {
        button.SetIcon(entry.Picture);
        OnTap(button, this, [this, entry] { Pick(entry); });
      });
  ShowMarks();
}

bool PopupProfileListView::HasNew() const { return GameRedDotManager::Instance().Has({_data.Alert}); }

void PopupProfileListView::Pick(const PopupProfileData::Entry& entry) {
  // Comes before the check below, so that a tap on an entry not held still tells how to get it.
  if (!entry.LocationKey.empty()) Ui::Localized(_openCondition, entry.LocationKey);
  // Before the first pick _pickedId is 0, so even the entry in use gets past this. Its mark is
  // then removed, while IsChanged stays false.
  if (entry.Id == _pickedId || !IsHeld(entry.Id)) return;
  // Must come before OnClick is published, because the page counts the marks again in answer to
  // it.
  GameRedDotManager::Instance().Remove(_data.Alert, std::to_string(entry.Id));
  _pickedId = entry.Id;
  ShowMarks();
  OnClick.Publish(entry.Id);
}

void PopupProfileListView::UpdateData() {
  // From here on Picked equals UseId, so IsChanged is false and applying again sends nothing for
  // this list.
  _data.UseId = Picked();
  ShowMarks();
}

void PopupProfileListView::ShowMarks() {
  constexpr int held = 0, inUse = 1, notHeld = 2;
  Ui::FillSlots(_buttons, _data.All, [this](UIButton& button, const PopupProfileData::Entry& entry) {
    // In use goes before held. The unary plus makes plain values of the constants, so the lambda
    // need not capture them.
    button.SetEtc(entry.Id == _data.UseId ? +inUse : IsHeld(entry.Id) ? +held : +notHeld);
    button.SetSelect(entry.Id == _pickedId);
    button.SetRedDot(GameRedDotManager::Instance().Has(_data.Alert, std::to_string(entry.Id)));
  });
}

// ── The page ──

void PopupProfileView::Initialize(std::shared_ptr<UserDataModel> userDataModel,
                                  const ProfileImagePacket& profileImage,
                                  std::function<void(ProfileChange)> changeShowWindowCharacter,
                                  std::function<void(bool)> showNew) {
  _user = std::move(userDataModel);
  _tellChange = std::move(changeShowWindowCharacter);
  _showNew = std::move(showNew);
  // The lists must be filled before ShowIcon and ShowRedDots, which read their picks and marks.
  // The hero list needs _user, which is set above.
  _characterListView->Initialize(CosmeticChoices(CosmeticType::ProfileImage, profileImage.Images,
                                                 profileImage.SelectedImageId, E_AlertType::ProfileImage));
  _frameListView->Initialize(CosmeticChoices(CosmeticType::ProfileFrame, profileImage.Frames,
                                             profileImage.SeletedFrameId, E_AlertType::ProfileFrame));
  _showwindowCharListView->Initialize(LobbyHeroChoices(*_user));
  for (auto& list : Lists()) list->OnClick.Subscribe([this](int) { ShowRedDots(); }).AddTo(*this);
  Ui::Tabs(_toggleController, 0, [this](int tab) { Ui::ShowOnly(Lists(), tab); });
  ShowPlayer();
  ShowIcon();
  ShowRedDots();

  OnTap(_apply, this, &PopupProfileView::ApplyAsync);
  OnTap(_username, this, &PopupProfileView::ChangeNameAsync);
  OnTap(_uid, this, [this] {
    Device::SetClipboard(std::to_string(_user->PlayerId));
    Ui::Toast("TOASTMSG_SETTING_UID_COPY");
  });
}

void PopupProfileView::ShowPlayer() {
  auto level = UserLevelTableMaster::GetOrDefault(_user->Level);
  bool canRise = level && level->GainExp > 0;
  // The bar is full where the level has no row or needs no experience, which also avoids a
  // division by zero. With 50 of 200 the slider gets 0.25 and the label reads 25%; fractions of a
  // percent are cut off.
  _exp->SetSilently(canRise ? static_cast<float>(_user->Exp) / static_cast<float>(level->GainExp) : 1);
  Ui::Text(_percentText, fmt::format("{}%", static_cast<int>(_exp->value * 100)));
  Ui::Text(_rank, _user->Level);
  _username->SetName(_user->UserName());
  _uid->SetName(fmt::format("UID : {}", _user->PlayerId));
}

void PopupProfileView::ShowIcon() {
  ShowCosmetic(_characterIcon, _characterListView->Picked(), CosmeticType::ProfileImage);
  ShowCosmetic(_frameIcon, _frameListView->Picked(), CosmeticType::ProfileFrame);
}

void PopupProfileView::ShowRedDots() {
  auto lists = Lists();
  // Tabs are numbered in the order of Lists(), which also decides the page that a tab shows.
  for (int tab = 0; auto& list : lists) _toggleController->SetRedDot(tab++, list->HasNew());
  _showNew(std::ranges::any_of(lists, [](auto& list) { return list->HasNew(); }));
}

Task<> PopupProfileView::ApplyAsync() {
  // Picture and frame go in one request, so both picks are sent even if only one has changed.
  if (_characterListView->IsChanged() || _frameListView->IsChanged()) {
    co_await Api::User::EditProfile::UseCase::ConnectAsync(_user, _characterListView->Picked(),
                                                           _frameListView->Picked());
    // Done only after the request. Should it throw, the picks still count as changed and can be
    // applied again.
    _characterListView->UpdateData();
    _frameListView->UpdateData();
    ShowIcon();
    _tellChange(ProfileChange::Icon);
  }
  // The hero has a request of its own, so a player who changed both gets two requests, one after
  // the other, and the callback is called for each.
  if (_showwindowCharListView->IsChanged()) {
    co_await Api::User::LobbyHero::UseCase::ConnectAsync(_showwindowCharListView->Picked(), _user);
    _showwindowCharListView->UpdateData();
    _tellChange(ProfileChange::LobbyHero);
  }
}

Task<> PopupProfileView::ChangeNameAsync() {
  auto name = co_await OpenPopupAsync<PopupChangeNickName>(_user);
  // An empty name leaves the page as it is, and the button is checked because the page may have
  // gone while the popup was open.
  if (name.empty() || !_username) co_return;
  _username->SetName(name);
  Ui::Toast("TOASTMSG_USERNAME_CHANGE_CONFIRM");
}

}  // namespace Korvane
