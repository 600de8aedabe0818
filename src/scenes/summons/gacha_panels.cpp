/*
 * Shows one summon at large and turns taps on it into orders. Initialize must come first, as it
 * binds the buttons and keeps the account; Update then puts a product on show, and UpdatePrices
 * alone follows changes of the account's gems. BindOwnButtons and ShowFeatured hold what differs
 * between the panels: one shows a single hero, the other the slots of the chosen ones. Taps are
 * published through the GachaTaps that the carousel hands over.
 */
#include "scenes/summons/gacha_panels.h"

#include "engine/ui/event_system.h"
#include "master/summon_masters.h"
#include "popups/summons/popup_custom_pickup_list.h"
#include "popups/summons/popup_tag_skill.h"
#include "scenes/scene_kit.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(GachaLimitInfo);
REGISTER_COMPONENT(GachaSelectInfo);

void GachaPanel::Initialize(GachaTaps taps, std::shared_ptr<UserDataModel> account) {
  _taps = std::move(taps);
  _userDataModel = std::move(account);
  for (auto& button : {_oneBtnInfo, _tenBtnInfo, _freeBtnInfo})
    OnTap(button->_button, this, [this, button] { Order(*button); });
  OnTap(_gachaInfo->_rateBtn, this, [this] { _taps.OnClickRate.Publish(_product); });
  OnTap(_gachaInfo->_guideBtn, this, [this] { _taps.OnClickGuide.Publish(); });
  // Tickets are bought with moonstones, also in the header.
  _userDataModel->OnUpdateFreeGem.Subscribe([this] { UpdatePrices(); }).AddTo(*this);
  BindOwnButtons();
}

void GachaPanel::Order(const GachaPayButtonInfo& button) {
  auto& orders = _product->IsSelectable() ? _taps.OnClickSelect : _taps.OnClickSingle;
  // Enable() travels with the order and doesn't stop it: a tap on a button that isn't enabled is
  // published too, and the listener decides.
  orders.Publish({_product, button.Enable(), button.PlayCount()});
}

void GachaPanel::Update(ProductPtr product) {
  EventSystem::Renew(Host());  // another finger may be on the button of the summon before
  _product = std::move(product);
  if (_changeAnimation) _changeAnimation->Restart();
  Ui::Localized(_gachaTitle, _product->NameKey);
  if (auto summon = GachaMasterRev::GetOrDefault(_product->ProductId))
    Ui::Picture(_backdrop, {"Atlas_Shop_Summon", summon->BackgroundImage});
  ShowFeatured();
  ShowGuarantee();
  UpdatePrices();
}

void GachaPanel::UpdatePrices() {
  // The gems may change before the first Update, when there is no product to price yet.
  if (!_product) return;
  _gachaInfo->Update(*_product, *_userDataModel);
  for (auto& button : {_oneBtnInfo, _tenBtnInfo, _freeBtnInfo}) button->Update(*_product, *_userDataModel);
  UpdateFreeGacha();
}

void GachaPanel::ShowGuarantee() {
  auto guarantee = SummonGuarantee::Of(*_product);
  Ui::Text(_countDescText, _product->Description());
  Ui::Localized(_countText, "UI_SUMMON_STACK_COUNT", {guarantee.Count, guarantee.Max});
  Ui::Show(_slider, !_product->PickupInfos.empty());
  // A Count of 30 with a Max of 100 puts the slider at 0.3; the casts keep the fraction.
  _slider->SetNormalized(static_cast<float>(guarantee.Count) / static_cast<float>(guarantee.Max));
}

void GachaPanel::UpdateFreeGacha() {
  auto& freeTimes = _userDataModel->FreeGachaRemainTime;
  auto next = freeTimes.find(_product->InventoryType);
  // Only a standard summon with an entry in FreeGachaRemainTime has free pulls. If one is free
  // now, the free button replaces the single one; if not, the single button stays and the
  // countdown runs. Other summons show the single button alone.
  bool hasFreeOnes = _product->GachaType == GachaType::Standard && next != freeTimes.end();
  bool isFree = hasFreeOnes && _userDataModel->IsAvailableFreeGacha({_product->InventoryType});
  Ui::Show(_freeBtnInfo, isFree);
  Ui::Show(_oneBtnInfo, !isFree);
  Ui::Show(_remainTimeObj, hasFreeOnes && !isFree);
  if (!hasFreeOnes || isFree) return Ui::StopCountdown(_remainTimeText);
  // The countdown's end runs this method again, so the free button can appear without a new
  // Update.
  Ui::Countdown(_remainTimeText, next->second,
                {.Key = "UI_SUMMON_FREE_IN", .OnEnd = [this] { UpdateFreeGacha(); }});
}

void GachaLimitInfo::BindOwnButtons() {
  OnTap(_infoButton, this, [this] { _taps.OnClickSingleInfo.Publish(_product->FeaturedHero()); });
  OnTap(_videoButton, this, [this] { _taps.OnClickSingleVideo.Publish(_product->FeaturedHero()); });
}

void GachaLimitInfo::ShowFeatured() {
  auto hero = _product->FeaturedHero();
  auto art = ReplaceAll(_product->ProductImage, "Spine_Main_", "");
  Ui::Show(_heroRoot, hero != nullptr);
  Ui::Show(_pickupImage, !hero && !art.empty());
  if (!hero) {
    _spineParent->Clear();
    if (!art.empty()) Ui::Picture(_pickupImage, {"Atlas_Shop_Summon", ReplaceAll(art, ".png", "")});
    return;
  }
  _spineParent->ShowAsync(art, E_Scene::ScGacha).Forget();
  _weaponIconView->InitializeAsync(*hero).Forget();
  _rarityView->InitializeAsync(*hero).Forget();
  Ui::Localized(_pickupName, hero->NameKey);
  auto shown = ShopGachaInfoMaster::GetOrDefault(_product->ProductId);
  Ui::Show(_videoButton, shown && shown->VideoButton);
}

Task<> GachaLimitInfo::ShowVideoAsync() {
  auto hero = _product ? _product->FeaturedHero() : nullptr;
  if (!hero) co_return;
  // Kept in a local, because the player may turn to another summon during the video, and _product
  // would then be that one.
  int id = _product->ProductId;
  auto shown = ShopGachaInfoMaster::GetOrDefault(id);
  if (!shown || !shown->AutoVideo ||
      std::ranges::count(UserGameSaveData::Instance().GachaSummonVideoPlayIds, id) > 0)
    co_return;
  // The ID is saved only after a true result, so a video that gives false is offered again, while
  // a saved one doesn't start by itself any more.
  if (!co_await PopupTagSkill::PlaySummonVideoAsync(hero->Name, false)) co_return;
  UserGameSaveData::Instance().GachaSummonVideoPlayIds.push_back(id);
  UserGameSaveData::Instance().Save();
}

void GachaSelectInfo::BindOwnButtons() {
  auto choose = [this] { _taps.OnClickChange.Publish(_product); };
  OnTap(_changeBtn, this, choose);
  for (auto& slot : _gachaSelectItems) OnTap(slot->_cardBtn, this, choose);
}

void GachaSelectInfo::ShowFeatured() {
  auto chosen = _product->FeaturedIds();
  // Asked before the resize below, after which the size no longer tells how many were chosen.
  bool isComplete = chosen.size() >= PopupCustomPickupList::HeroesToChoose;
  Ui::Show(_changeBtn, isComplete);
  Ui::Show(_selectNoticeObj, !isComplete);
  // With two heroes chosen and five slots, three zeros are added, and 0 makes a slot look empty.
  chosen.resize(_gachaSelectItems.size());
  Ui::FillSlots(_gachaSelectItems, chosen,
                [](GachaSelectItem& slot, int heroId) { slot.Initialize(heroId); });
}

}  // namespace Korvane
