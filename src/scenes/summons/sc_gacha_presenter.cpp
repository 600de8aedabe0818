/*
 * Runs the screen where a summon is chosen and ordered. InitializeAsync reads which tab to open,
 * fetches the summons from the server, binds the taps and only then hands the products to the
 * view. From there a tap carries a SummonOrder to SummonAsync, PlayGacha draws it, and
 * ToResultScene passes the rewards on to the scene that stages them. Banner and toggle follow each
 * other through OnBannerChanged and ChangeToggle. GameDataManager carries the chosen tab between
 * scenes, so it has to be set before a move.
 */
#include "scenes/summons/sc_gacha_presenter.h"

#include "core/state/tutorials.h"
#include "engine/core/loop.h"
#include "popups/help/popup_help.h"
#include "popups/heroes/popup_revenant_info.h"
#include "popups/summons/popup_custom_pickup_list.h"
#include "popups/summons/popup_rate_notice.h"
#include "popups/summons/popup_tag_skill.h"
#include "scenes/scene_kit.h"
#include "scenes/summons/summon_draw.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(ScGachaView);
REGISTER_SCENE(ScGachaPresenter);

namespace {

InventoryType KindOfSummonTab(int tab) {
  return tab == 1 ? InventoryType::Equipment : InventoryType::Revenant;
}

Task<> ShowSummonRatesAsync(int productId) {
  if (auto summon = GachaMasterRev::GetOrDefault(productId)) return OpenPopupAsync<PopupRateNotice>(summon);
  return Ui::TellAsync("SYSTEM_ERROR_NETWORK_CODE_3000");
}

void GoToShardShop() {
  constexpr int shardMenu = 3;
  GameDataManager::Instance().SceneTabClickIndex = shardMenu;
  GameDataManager::Instance().SceneSubTabClickIndex = 0;
  SceneMove::ToShop();
}

void ToResultScene(const SummonResult& result, const SummonOrder& order,
                   std::shared_ptr<UserDataModel> account) {
  // That screen counts the time left from when it opens.
  auto product = std::make_shared<GachaModel>(*order.Product);
  // Written into the copy, so the order's product stays untouched. A sale that ends in 90 seconds
  // goes over as 90 seconds' worth of ticks.
  if (auto end = order.Product->SaleEnd) product->SaleRemainTime = (*end - ServerTime::NowDateTime()).Ticks;
  bool isPickup = product->GachaType == GachaType::Pickup;
  if (product->InventoryType == InventoryType::Revenant)
    SceneMove::ToSummonsCharacter(result.Rewards, account, result.PickupIds, product, isPickup, order.Kind,
                                  SizeOf(order.Count));
  else
    SceneMove::ToSummonsEquipment(result.Rewards, result.PickupIds, product, isPickup, order.Kind,
                                  SizeOf(order.Count));
}

}  // namespace

void ScGachaView::Initialize(std::vector<ProductPtr> products, std::shared_ptr<UserDataModel> account) {
  // They come back by themselves, whichever summon is on show.
  auto showFreeOnes = [this, account, shown = std::vector<bool>()]() mutable {
    std::vector<bool> free;
    for (int tab : {0, 1}) free.push_back(account->IsAvailableFreeGacha({KindOfSummonTab(tab)}));
    // Redraws only when an answer has changed. The list starts empty, so the first call always
    // draws; after {true, false}, the same pair a second later ends here, while {true, true} puts
    // a dot on the second tab too.
    if (std::exchange(shown, free) == free) return;
    for (int tab : {0, 1}) _toggleController->SetRedDot(tab, free[static_cast<size_t>(tab)]);
    Banners().ShowBanners();
  };
  showFreeOnes();
  Interval(1, Clock::Unscaled).Subscribe(showFreeOnes).AddTo(*this);
  auto followBanner = [this](const ProductPtr& product) {
    // Without notifying, or ChangeToggle would turn the banners again in answer to their own
    // change.
    _toggleController->ToggleWithoutNotify(product->IsForHeroes() ? 0 : 1);
  };
  Banners().OnBannerChanged.Subscribe(followBanner).AddTo(*this);
  auto turnTo = [=, this](int tab) {
    Banners().TurnTo(KindOfSummonTab(tab));
    if (auto shown = Banners().Current()) followBanner(shown);  // there may be none of that kind
  };
  _toggleController->ChangeToggle.Subscribe(turnTo).AddTo(*this);
  Banners().Initialize(std::move(products), account);
  if (GameDataManager::Instance().GachaTabType == InventoryType::Equipment)
    Banners().TurnTo(InventoryType::Equipment);
}

void ScGachaView::HideObjects(bool isHide) {
  for (auto& object : _hideObjects) Ui::Show(object, !isHide);
}

Task<> ScGachaPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  // Bound before the request, so that the player can also leave where it fails.
  OnTap(OnBack(), this, &ScGachaPresenter::LeaveAsync);
  _isTutorial = Tutorials::IsTutorial("ScGacha");
  _userModel = InitializeSceneMenu().User;
  auto& game = GameDataManager::Instance();
  // Taking the index and leaving 0 keeps a tab that was asked for once from being opened at the
  // next visit.
  game.GachaTabType = KindOfSummonTab(std::exchange(game.SceneTabClickIndex, 0));
  // Only the way back leads to the summon that was last on show.
  if (!ComesBackTo(E_Scene::ScGacha)) game.GachaCharacterTabIndex = game.GachaEquipTabIndex = 0;

  if (!co_await Api::Gacha::Info::UseCase::ConnectAsync()) co_return;
  std::vector<ProductPtr> products;
  for (auto& model : GachaUseCase().GetAll()) products.push_back(std::make_shared<SummonProduct>(*model));
  // BindView comes first, since Initialize may already change the banner and ShowHeader has to
  // hear of it.
  BindView();
  _view->Initialize(std::move(products), _userModel);
}

void ScGachaPresenter::BindView() {
  auto& taps = _view->Banners().Taps;
  OnTap(taps.OnClickSingle, this, &ScGachaPresenter::SummonAsync);
  OnTap(taps.OnClickSelect, this, &ScGachaPresenter::SummonChosenAsync);
  OnTap(taps.OnClickChange, this, &ScGachaPresenter::OpenSelectRevenantPopup);
  OnTap(taps.OnClickRate, this,
        [](const ProductPtr& product) { return ShowSummonRatesAsync(product->ProductId); });
  OnTap(taps.OnClickGuide, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Summon); });
  OnTap(taps.OnClickSingleInfo, this, [](const Row<RevenantMaster>& hero) {
    return OpenPopupAsync<PopupRevenantInfo>(UserCharacterUseCase().GetModelWithHeroId(hero->id));
  });
  OnTap(taps.OnClickSingleVideo, this, [](const Row<RevenantMaster>& hero) {
    return PopupTagSkill::PlaySummonVideoAsync(hero->Name, true);
  });
  OnTap(_view->_pointShopBtn, this, &GoToShardShop);
  OnTap(_view->_fullBtn, this, &ScGachaPresenter::ToggleFullScreen);
  _view->Banners().OnBannerChanged.Subscribe([this] { ShowHeader(); }).AddTo(*this);
}

Task<> ScGachaPresenter::GreetAsync() {
  co_await SceneManager::Stay().Wait(_view->Banners().ShowVideoAsync());
  co_await ProcessTutorialAsync(true);
}

// With the ticket of the summon on show.
void ScGachaPresenter::ShowHeader() {
  auto product = _view->Banners().Current();
  // Four looks: 0 and 1 for heroes, 2 and 3 for equipment, the odd ones for other than standard
  // summons. An equipment summon that isn't Standard gives 2 + 1 = 3.
  size_t look = (product->IsForHeroes() ? 0 : 2) + (product->GachaType == GachaType::Standard ? 0 : 1);
  InitializeSceneMenu(_userModel, App::MainMenu->GetHeaderRecoveryModel(), look);
}

void ScGachaPresenter::ToggleFullScreen() {
  _fullScreen = !_fullScreen;
  _view->HideObjects(_fullScreen);
  App::MainMenu->ShowHeaderMenu(!_fullScreen);
}

Task<> ScGachaPresenter::LeaveAsync() {
  // The main menu outlives this scene, and its header would stay hidden on the next one.
  if (_fullScreen) ToggleFullScreen();
  return SceneManager::BackNoRepeatAsync();
}

Task<> ScGachaPresenter::SummonAsync(SummonOrder order) {
  // A second tap while a summon is under way ends here, before anything is paid twice.
  if (_isSendToOpen || IsLeaving()) co_return;
  auto sending = HoldFlag(_isSendToOpen);
  auto backKey = HoldBackKey(*this);
  // The lesson's own summon isn't asked about; what follows is the player's wish.
  auto result = co_await PlayGacha(order, _userModel, std::exchange(_isTutorial, false));
  if (Alive() && !IsLeaving()) {
    // Also without a result: tickets may have been bought, and what the player holds changed,
    // though no summon took place.
    _view->Banners().UpdatePrices();
    ShowHeader();
  }
  if (result) ToResultScene(*result, order, _userModel);
}

Task<> ScGachaPresenter::SummonChosenAsync(SummonOrder order) {
  auto product = _view->Banners().Current();
  // Equipment needs no choice, and a full choice goes straight on. Otherwise the player is asked
  // to choose first; the order is dropped then, and the summon takes another tap.
  if (!product->IsForHeroes() || product->PickupInfos.size() >= PopupCustomPickupList::HeroesToChoose)
    co_return co_await SummonAsync(order);
  PopupManager::Texts question{.title = Localize::Get("UI_SUMMON_CUSTOM_POPUP_NOTICE_TITLE"),
                               .desc = Localize::Get("UI_SUMMON_CUSTOM_POPUP_NOTICE_DESC"),
                               .yes = Localize::Get("UI_SUMMON_CUSTOM_POPUP_NOTICE_BUTTON"),
                               .no = Localize::Get("UI_WORKROOM_TXT_FUSION_POPUP_01_BUTTON_01")};
  if (co_await Ui::AskAsync(question)) co_await OpenSelectRevenantPopup(product);
}

Task<> ScGachaPresenter::OpenSelectRevenantPopup(ProductPtr product) {
  auto candidates = product->PickupTargetInfo->PickupTargetIds;
  auto places = co_await OpenPopupAsync<PopupCustomPickupList>(candidates, product->FeaturedIds());
  if (!places) co_return;
  Api::Gacha::Select::Request request{.GachaId = product->ProductId};
  // The popup gives places in the list, not heroes: places 0 and 2 of candidates 11, 12, 13 select
  // 11 and 13.
  for (int place : *places) request.SelectedTargets.push_back(candidates.at(place));
  if (!co_await request.ConnectAsync()) co_return;

  // Only after the server has accepted the choice; a closed popup or a failed request leaves the
  // old heroes in place.
  product->PickupInfos.clear();
  for (int heroId : request.SelectedTargets)
    product->PickupInfos.push_back({RewardType::Revenant, heroId, 1});
  GachaUseCase().Update(*product);
  _view->Banners().UpdateSelectView();
}

}  // namespace Korvane
