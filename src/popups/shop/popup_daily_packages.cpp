/*
 * Sells packages that pay a reward a day and lets the player claim the days. The attendance books
 * in GameDataManager hold the state: a package whose book is there has been bought, and a view
 * looks its book up by id each time instead of keeping a pointer. A purchase adds a provisional
 * book and then reads the account anew; purchases and successful claims redraw the days and
 * publish OnDirty. The starter popup settles on one package when it opens, while the celebration
 * popup fills further views as changes come in.
 */
#include "popups/shop/popup_daily_packages.h"

#include "api/event/event_use_cases.h"
#include "core/session/session.h"
#include "master/mission_masters.h"
#include "popups/shop/shop_purchase.h"
#include "popups/summons/popup_tag_skill.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(RewardItemRoots);
REGISTER_COMPONENT(DailyPackageView);
REGISTER_COMPONENT(Popup100dayPackageView);
REGISTER_COMPONENT(PopupStarterPackage);
REGISTER_COMPONENT(Popup100dayPackage);

namespace {

// One reward group for each day, sorted by Index because the table's order isn't relied on.
// Position 0 is day 1.
std::vector<int> RewardGroupsByDay(int attendanceId) {
  auto found = AttendanceRewardMaster::Where<&AttendanceRewardMaster::AttendanceId>(attendanceId);
  std::vector<Row<AttendanceRewardMaster>> rows(found.begin(), found.end());
  std::ranges::stable_sort(rows, {}, [](auto& row) { return row->Index; });
  std::vector<int> groups;
  for (auto& row : rows) groups.push_back(row->RewardGroupKey);
  return groups;
}

std::vector<int> HeldBooks(AttendanceType type) {
  std::vector<int> ids;
  for (auto& book : GameDataManager::Instance().AttendanceData)
    if (book.Type == type) ids.push_back(book.Id);
  return ids;
}

// A missing book counts as nothing to claim, just as IsOver counts it as not over.
bool HasDayToClaim(int attendanceId) {
  auto* book = GameDataManager::Instance().FindAttendance(attendanceId);
  return book && book->HasDayToClaim();
}

bool IsOver(int attendanceId) {
  auto* book = GameDataManager::Instance().FindAttendance(attendanceId);
  return book && book->IsOver();
}

// What names the package that brought the book, since the shop may not list it any more; null where the tables lack it.
std::shared_ptr<ShopProductPacket> PackageOf(int attendanceId) {
  // Products of this condition type keep the id of their book in RewardGroupID, so both columns
  // must match.
  auto row = ShopProductInfoMaster::First<&ShopProductInfoMaster::RewardGroupID,
                                          &ShopProductInfoMaster::ConditionType>(
      attendanceId, EnumName(PurchaseLimitType::AttendanceProduct));
  if (!row) return nullptr;
  return std::make_shared<ShopProductPacket>(
      ShopProductPacket{.NameKey = row->ProductNameKey, .DescKey = row->DescKey});
}

// The reward group of an offer is the id of its book, so an offer whose book is held has been
// bought already.
void DropBought(ShopModels& packages, const std::vector<int>& books) {
  std::erase_if(packages, [&](auto& package) {
    return std::ranges::count(books, package->Product->RewardGroupId) > 0;
  });
}

}  // namespace

// ── A package ──

void DailyPackageView::Initialize(ShopModelPtr shopModel) {
  Ui::Price(_buyButton, *shopModel->Product);
  OnTap(_buyButton, this, [this, shopModel] { return BuyAsync(shopModel); });
  // The overload for ids does the rest. For an offer it finds no book and leaves the button ready
  // for sale.
  Initialize(shopModel->Product->RewardGroupId);
}

void DailyPackageView::Initialize(int attendanceId) {
  _attendanceId = attendanceId;
  auto* book = Book();
  _isBought = book != nullptr;
  ShowBought(_isBought);
  // The days are shown from 1 while the index starts at 0, hence index + 1. The cap on the last
  // argument keeps it inside the list: at step 7 of 7 it is 6, the last row.
  _rewards->Show<RewardItemRoots>(
      RewardGroupsByDay(attendanceId),
      [this](RewardItemRoots& row, int rewardGroup, int index) { ShowDay(row, rewardGroup, index + 1); },
      book ? std::min(book->NowStep, static_cast<int>(book->RewardInfo.size()) - 1) : 0);
}

const AttendancePacket* DailyPackageView::Book() const {
  return GameDataManager::Instance().FindAttendance(_attendanceId);
}

// As the server will tell it. Where that reply is lost the package must not be for sale again.
void DailyPackageView::AddBook() const {
  // A book that is already there is kept, so the list never gets a second one with this id from
  // here.
  if (Book()) return;
  auto master = AttendanceMaster::First<&AttendanceMaster::AttendanceId>(_attendanceId);
  AttendancePacket book{
      .Type = master ? ParseEnum<AttendanceType>(master->type) : AttendanceType::ProductBeginner,
      .Id = _attendanceId,
      .NowStep = 1};
  // The size before the push, plus one, numbers the days from 1: the first group becomes day 1,
  // the second day 2.
  for (int group : RewardGroupsByDay(_attendanceId))
    book.RewardInfo.push_back({static_cast<int>(book.RewardInfo.size()) + 1, group});
  GameDataManager::Instance().AttendanceData.push_back(std::move(book));
}

bool DailyPackageView::IsClaimable(int day) const {
  // Only the current step can be claimed, and only once; earlier and later days give false.
  auto* book = Book();
  return book && book->NowStep == day && !book->IsReceived;
}

void DailyPackageView::ShowDay(RewardItemRoots& row, int rewardGroup, int day) {
  auto* book = Book();
  bool isClaimable = IsClaimable(day);
  Ui::Localized(row._day, "UI_EVENT_ATTENDANCE_DAYCOUNT", {day});
  Ui::Rewards(row._roots, RewardMasterExtension::ToRewardBases(rewardGroup));
  // Days up to the current step are complete, except the one that still waits. At step 3 with day
  // 3 not received, days 1 and 2 are complete, day 3 has the red dot, and day 4 has neither.
  row._button->SetComplete(book && day <= book->NowStep && !isClaimable);
  row._button->SetRedDot(isClaimable);
  row._button->SetLock(isClaimable);  // the look that invites the tap
  // Bound on each day, claimable or not, since ClaimAsync tests the day again when it is tapped.
  OnTap(row._button, this, [this, day] { return ClaimAsync(day); });
}

Task<> DailyPackageView::BuyAsync(ShopModelPtr shopModel) {
  if (_isBought) co_return;
  if (!co_await ShopPurchase::BuyAsync(GetHeaderUserModel(), shopModel, ShopPurchase::Confirmation::Given))
    co_return;
  // Set before the account is read, so that a tap during that wait doesn't buy again.
  _isBought = true;
  ShowBought(true);
  AddBook();
  Ui::Toast(_boughtKey);
  // The first day can be claimed, even if the news can't be read.
  auto refresh = Finally([view = Ptr(*this)] {
    if (!view || !view->_rewards) return;  // the popup has gone meanwhile
    view->_rewards->Refresh();
    view->OnDirty.Publish();
  });
  // The guard above runs when this ends, even by an exception, and redraws the rows from the books
  // held by then.
  co_await UpdateLobbyInfoAsync();
}

Task<> DailyPackageView::ClaimAsync(int day) {
  if (!IsClaimable(day)) co_return Session::EndWithTheDay();  // it may be the new day's
  auto rewards = co_await Api::Event::GetAttendanceReward::UseCase::ConnectAsync(_attendanceId, day);
  // Without rewards the rows, the badges and OnDirty are left alone.
  if (!rewards) co_return;
  // The popup may have gone during the request. The badges are updated in any case, and all of
  // this comes before the wait for the reward display.
  if (_rewards) _rewards->Refresh();
  GameRedDotManager::Instance().UpdateStarterPackage();
  GameRedDotManager::Instance().UpdateEvent100Day();
  OnDirty.Publish();
  co_await Ui::ShowRewardsAsync(*rewards);
}

// ── The popups ──

Task<bool> PopupStarterPackage::ShowAsync(ShopModels onSale) {
  auto books = HeldBooks(AttendanceType::ProductBeginner);
  // Must come before the test for emptiness, which would otherwise count bought packages as
  // offers.
  DropBought(onSale, books);
  if (onSale.empty() && books.empty()) {
    Ui::Toast("TOASTMSG_COMMON_NOMORE_BUY");
    co_return false;
  }
  // A day that waits comes before the next offer, and a book that goes on before one that is over.
  std::ranges::stable_sort(books, {}, &IsOver);
  // Being stable, this second sort leads and the first decides among equals. If A goes on with
  // nothing to claim, B is over and C has a day to claim, the order becomes C, A, B.
  std::ranges::stable_sort(books, std::greater(), &HasDayToClaim);
  // After the sorts, a first book without a day to claim means that no book has one. The offer is
  // then shown if there is one; otherwise the first book is, even if it is over.
  bool isOffer = books.empty() || (!onSale.empty() && !HasDayToClaim(books.front()));
  auto package = isOffer ? onSale.front()->Product : PackageOf(books.front());
  if (isOffer)
    _view->Initialize(onSale.front());
  else
    _view->Initialize(books.front());
  // Where the tables lack the package, the title and the description stay as they are.
  if (package) {
    SetTitle(Localize::Get(package->NameKey));
    Ui::Localized(_desc, package->DescKey);
  }
  _view->OnDirty.Subscribe([this] { _isDirty = true; }).AddTo(*this);
  OnTap(_tagSkillButton, this, [this] {
    return OpenPopupAsync<PopupTagSkill>(_featuredHero, 1,
                                         Localize::Get("POPUP_STARTERPACKAGE_TAGSKILL_DESC"), false);
  });
  co_await ShowAndWaitAsync();
  co_return _isDirty;
}

Task<bool> Popup100dayPackage::ShowAsync(ShopModels shopModels) {
  ShowPackages(std::move(shopModels));
  // With no view filled the popup isn't opened at all.
  if (_filledCount == 0) co_return false;
  // The offers are fetched anew on each change, since a purchase may make way for the next
  // package.
  auto onChange = [this] {
    _isDirty = true;
    ShowPackages(ShopUseCase().GetOffers(ShopMenuType::CelebrationPackage));
  };
  // Views still empty are subscribed too, because ShowPackages may fill them later.
  for (auto& view : _views) view->OnDirty.Subscribe(onChange).AddTo(*this);
  Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(_views, tab); });
  OnTap(_tagSkillButton, this, [this] { return PopupTagSkill::PlaySummonVideoAsync(_featuredHero, true); });
  co_await ShowAndWaitAsync();
  co_return _isDirty;
}

// Those that were bought, and after them the next one on sale, for which those that are over make room. Where nothing
// else is left, the last of them stays. A view is filled once.
void Popup100dayPackage::ShowPackages(ShopModels onSale) {
  auto books = HeldBooks(AttendanceType::CelebrationPackage);
  DropBought(onSale, books);
  size_t offers = onSale.empty() ? 0 : 1;
  // With two views, one book that is over, one that goes on and an offer make 3, so the finished
  // book is dropped and the other two fit.
  if (books.size() + offers > _views.size()) {
    // Dropping the finished books here would leave nothing to show, so the last one is kept.
    if (offers == 0 && std::ranges::all_of(books, IsOver))
      books.erase(books.begin(), books.end() - 1);
    else
      std::erase_if(books, IsOver);
  }
  size_t count = std::min(books.size() + offers, _views.size());
  // _filledCount lasts between calls, so filled views are passed over. If an offer fills view 0
  // and is bought, the next call has one book and perhaps a new offer: the count becomes 2 and
  // only view 1 is filled.
  for (; _filledCount < count; ++_filledCount) {
    // Books take the first places, so a place past the last book belongs to the offer.
    bool isOffer = _filledCount >= books.size();
    auto package = isOffer ? onSale.front()->Product : PackageOf(books[_filledCount]);
    if (isOffer)
      _views[_filledCount]->Initialize(onSale.front());
    else
      _views[_filledCount]->Initialize(books[_filledCount]);
    if (package && _filledCount < _names.size()) Ui::Localized(_names[_filledCount], package->NameKey);
  }
  Ui::Show(_secondToggle, _filledCount > 1);
}

}  // namespace Korvane
