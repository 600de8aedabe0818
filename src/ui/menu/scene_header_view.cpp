/*
 * Fills the bar of currencies, tickets and stamina and answers taps on its slots. The bar gives
 * each slot one kind from its model; the slot then follows that kind's stream, runs a recovery
 * timer for stamina, or reads a ticket count once. Each slot holds its data subscriptions and
 * those of its current timer in two sets, and both are cleared before it is filled anew. A tap
 * leads through GetMoreAsync to a popup or to the shop. The controller at the end passes calls
 * from templates on to the main menu.
 */
#include "ui/menu/scene_header_view.h"

#include "api/gacha/gacha_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/taps.h"
#include "engine/ui/event_system.h"
#include "master/shop_masters.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "userdata/items/user_item_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(SceneHeaderViewItem);
REGISTER_COMPONENT(SceneHeaderView);
REGISTER_COMPONENT(UIMainMenuController);

namespace {

// Works only while both enums give a kind the same number.
E_ItemType ItemTypeOf(E_HeaderItemType type) { return static_cast<E_ItemType>(type); }

// The count is cut to the range of int: 3,000,000,000 becomes 2,147,483,647 rather than wrapping
// round.
DataItem ItemOf(E_ItemType type, int64_t count) {
  return DataItem(ItemMaster::OfType(EnumName(type)), static_cast<int>(std::min<int64_t>(count, INT32_MAX)));
}

Task<> OfferShopAsync(DataItem lacking) {
  if (!co_await Ui::AskAsync("UI_SHOP_TXT_0080", {lacking.Name()})) co_return;
  GameDataManager::Instance().SetLackForMoonstone();
  SceneMove::ToShop();
}

}  // namespace

void SceneHeaderViewItem::Initialize(UserPtr userDataModel, RecoveryPtr recoveryModel,
                                     E_HeaderItemType itemType) {
  // Drops what the slot followed before its models are replaced, so that a refilled slot doesn't
  // hear from the old ones.
  Stop();
  _user = std::move(userDataModel);
  _recovery = std::move(recoveryModel);
  bool isStamina = itemType == E_HeaderItemType::Stamina;
  if (std::exchange(_itemType, itemType) != itemType) {
    EventSystem::Renew(Host());  // a double tap leads to one place
    // Stamina is held as elixir.
    if (auto row = ItemMaster::OfType(EnumName(ItemTypeOf(itemType)))) _button->SetIcon(Icon::Of(*row));
  }
  // Stamina shows its points through the recovery view, not through the button's count.
  _button->SetActiveCount(!isStamina);
  if (_recoveryView) _recoveryView->Host().SetActive(isStamina);
  bool isShard = itemType == E_HeaderItemType::MemoryShard || itemType == E_HeaderItemType::OblivionShard;
  Ui::Show(_more, !isShard);  // those are only left by summons
  if (isStamina)
    FollowStamina();
  else if (IsTicket())
    ShowTicketCount();
  else
    FollowCurrency();
  OnTap(_button, this, &SceneHeaderViewItem::GetMoreAsync);
}

void SceneHeaderViewItem::Stop() {
  IgnoreTaps(ButtonOf(_button));
  Freeze();
  if (_recoveryView) _recoveryView->Hide();
}

// Clears both sets but leaves the tap handler, which only Stop takes away.
void SceneHeaderViewItem::Freeze() {
  _disposable.Clear();
  _timerPoints.Clear();
}

// A ticket count has no subscription behind it, so this must be called again after a purchase. A
// kind the player has no entry for hides the count instead of showing 0.
void SceneHeaderViewItem::ShowTicketCount() {
  auto held = UserItemUseCase().GetModel(ItemTypeOf(_itemType));
  _button->SetActiveCount(held != nullptr);
  if (held) _button->SetCount(static_cast<int64_t>(held->Count));
}

void SceneHeaderViewItem::FollowCurrency() {
  auto changes = [&]() -> Stream<int64_t> {
    switch (_itemType) {
      case E_HeaderItemType::Coin:
        return _user->OnUpdateGold;
      case E_HeaderItemType::Moonstone:
        return _user->OnUpdateFreeGem;
      case E_HeaderItemType::Onyx:
        return _user->OnUpdatePayGem;
      case E_HeaderItemType::MemoryShard:
        return _user->OnUpdateMemoryShard;
      case E_HeaderItemType::OblivionShard:
        return _user->OnUpdateOblivionShard;
      default:
        return {};
    }
  };
  // Set directly first, so that the number is right before any change arrives.
  _button->SetCount(_user->GetCurrencyAmount(ItemTypeOf(_itemType)));
  changes().Subscribe([this](int64_t amount) { _button->SetCount(amount); }).AddTo(_disposable);
}

void SceneHeaderViewItem::FollowStamina() {
  if (!_recovery || !_recoveryView) return;
  _recovery->OnUpdateRecovery.Subscribe([this] { StartTimer(); }).AddTo(_disposable);
  StartTimer();
}

// Runs at the first fill and again at each update of the recovery model. The view keeps the new
// timer alive after this returns.
void SceneHeaderViewItem::StartTimer() {
  _timerPoints.Clear();
  auto timer =
      std::make_shared<LimitedRecoveryTimer>(_recovery->MaxPoint, _recovery->GetRecoveryTargetTime());
  _recoveryView->Initialize(*_recovery, timer);
  timer->CurrentPoint.Changes().Subscribe([this] { StoreRecoveredPoints(); }).AddTo(_timerPoints);
  // Initialize already counts the time since the stamp, before the subscription above exists. With
  // 3 points of 10 stamped 700 seconds ago and 300 seconds a point, the timer stands at 5 here
  // while the model says 3, so the gain is stored now.
  if (timer->CurrentPoint != _recovery->CurrentPoint) StoreRecoveredPoints();
}

// Starts the timer anew by its change.
void SceneHeaderViewItem::StoreRecoveredPoints() {
  // One entity serves both the stored data and the model, so the two agree; the store comes first
  // because the model's update starts the next timer.
  auto entity = _recovery->ToEntity();
  UserRecoveryUseCase().Set(entity);
  _recovery->UpdateRecoveryPoint(entity);
}

// ── More of it ──

Task<bool> TradeForTicketsAsync(E_ItemType ticket, std::shared_ptr<UserDataModel> user) {
  auto product = ShopProductInfoMaster::Get(static_cast<int>(ticket));  // each kind is sold by its own number
  // A discount of 0 means there is none: 100 with a discount price of 80 costs 80, with 0 it costs
  // 100.
  int price = product->DiscountPrice > 0 ? product->DiscountPrice : product->Price;
  auto moonstones = ItemOf(E_ItemType::Moonstone, user->FreeGem);
  auto held = UserItemUseCase().GetModel(ticket);
  auto answer =
      co_await OpenPopupAsync<IPopupShopTrade>(moonstones, ItemOf(ticket, held ? held->Count : 0), price);
  if (!answer.IsConfirmed) co_return false;
  // The balance is read again after the popup. With 250 moonstones and a price of 300, or with a
  // confirmed count of 0, the player is offered the shop and the caller gets false.
  if (user->FreeGem < price || answer.Count < 1) {
    co_await OfferShopAsync(moonstones);
    co_return false;
  }
  co_await Api::Shop::Buy::UseCase::ConnectAsync(product->id, user, answer.Count);
  co_return true;
}

// Tickets are a range of kinds and leave before the switch. Shards end in the default case, where
// a tap does nothing. What the player lacks is noted before the move to the shop.
Task<> SceneHeaderViewItem::GetMoreAsync() {
  if (IsTicket()) return BuyTicketsAsync();
  switch (_itemType) {
    case E_HeaderItemType::Coin:
      GameDataManager::Instance().SetLackForGold();
      SceneMove::ToShop();
      break;
    case E_HeaderItemType::Onyx:
      GameDataManager::Instance().SetLackForMoonstone();
      SceneMove::ToShop();
      break;
    case E_HeaderItemType::Moonstone:
      return ExchangeAsync();
    case E_HeaderItemType::Stamina:
      return RecoverAsync();
    default:
      break;
  }
  return Task<>::FromResult();
}

Task<> SceneHeaderViewItem::RecoverAsync() { co_await OpenPopupAsync<IPopupStaminaLack>(_recovery, _user); }

Task<> SceneHeaderViewItem::ExchangeAsync() {
  // Held locally, because the slot may be given another user while the popup is open; nothing
  // after the wait reads the slot's fields.
  auto user = _user;
  auto onyx = ItemOf(E_ItemType::Onyx, user->PayGem);
  auto answer =
      co_await OpenPopupAsync<IPopupShopTrade>(onyx, ItemOf(E_ItemType::Moonstone, user->FreeGem), 1);
  if (!answer.IsConfirmed) co_return;
  if (user->PayGem > 0)
    co_await Api::Gacha::ExchangeOnyx::UseCase::ConnectAsync(answer.Count, user);
  else
    co_await OfferShopAsync(onyx);
}

Task<> SceneHeaderViewItem::BuyTicketsAsync() {
  // The slot may show another kind by the time the purchase ends. That fill has set its own
  // display, so the count is refreshed only if the kind is still the same.
  auto type = _itemType;
  bool hasBought = co_await TradeForTicketsAsync(ItemTypeOf(type), _user);
  if (hasBought && _itemType == type) ShowTicketCount();
}

// ── The bar ──

void SceneHeaderView::Initialize(SceneHeaderViewModel model) {
  // The model is kept for later refills. It comes by value, so the bar can pass its own
  // `_headerModel` and still move from a copy.
  _headerModel = std::move(model);
  _isStopped = false;
  auto& types = _headerModel.ItemTypes;
  for (size_t i = 0; i < _viewItems.size(); ++i) {
    auto& item = _viewItems[i];
    item->Host().SetActive(i < types.size());
    if (i < types.size())
      item->Initialize(_headerModel.User, _headerModel.Recovery, types[i]);
    else
      item->Stop();
  }
}

void SceneHeaderView::Stop() {
  _isStopped = true;
  for (auto& item : _viewItems) item->Stop();
}

ScopedSubscription SceneHeaderView::HoldCounts() {
  auto bars = Object::FindAll<SceneHeaderView>(true);  // one that a battle has hidden counts on
  if (bars.empty()) return {};
  Ptr<SceneHeaderView> bar = *bars.front();
  for (auto& item : bar->_viewItems) item->Freeze();
  // Ending the handle fills the bar from the model it has by then, which brings the counts up to
  // date. The caller must keep the handle, or the hold ends at once. The bar may be gone by that
  // time, hence the check.
  return Subscription::FromAction([bar] {
    if (bar) bar->Initialize(bar->_headerModel);
  });
}

void SceneHeaderView::PlayAnimation(bool isShow) {
  // Comes before the check for an animator, so that a bar without one is refilled too.
  if (isShow && _isStopped) Initialize(_headerModel);
  if (!_animator || std::exchange(_isShown, isShow) == isShow) return;
  _animator->SetTrigger(isShow ? "Appear" : "Disappear");
  // Clears the opposite trigger, so that a hide followed quickly by a show doesn't leave both set.
  _animator->ResetTrigger(isShow ? "Disappear" : "Appear");
}

void SceneHeaderView::RestartAnimation() {
  // Must match the animator after its reset; if it stayed false, the next call to hide the bar
  // would be dropped as a repeat.
  _isShown = true;
  if (_animator) _animator->Rebind();
}

// ── Calls from templates ──

namespace {

// An empty value leaves that menu as it is, while false hides it: HideHeaderMenu passes false and
// nothing, so the common menu stays untouched.
void ShowMenus(std::optional<bool> header, std::optional<bool> common) {
  auto menu = App::MainMenu;
  if (!menu) return;
  if (header) menu->ShowHeaderMenu(*header);
  if (common) menu->ShowCommonMenu(*common);
}

}  // namespace

void UIMainMenuController::ShowAll() { ShowMenus(true, true); }
void UIMainMenuController::ShowHeaderMenu() { ShowMenus(true, {}); }
void UIMainMenuController::ShowCommonMenu() { ShowMenus({}, true); }
void UIMainMenuController::HideAll() { ShowMenus(false, false); }
void UIMainMenuController::HideHeaderMenu() { ShowMenus(false, {}); }
void UIMainMenuController::HideCommonMenu() { ShowMenus({}, false); }

}  // namespace Korvane
