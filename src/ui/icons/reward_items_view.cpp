/*
 * Builds a strip of reward icons by copying a template for each kind under `_rewardRoot`.
 * `Initialize` clears the old copies, picks between the strip, the empty text and the practice
 * text, then adds the first-clear reward and the others. Each reward goes by its type to a method
 * that fills a copy, hooks up its clicks and shows it. The templates live among the copies, so
 * clearing and covering must pass them over.
 */
#include "ui/icons/reward_items_view.h"

#include "common/navigation/open_popup.h"
#include "engine/templates/template.h"
#include "ui/kit/parts.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(RewardItemsView);

bool RewardItemsView::IsTemplate(const Object& object) const {
  return &object == &_characterCardView->Host() || &object == &_itemIconView->Host() ||
         &object == &_equipIconView->Host();
}

void RewardItemsView::Clear() {
  for (auto& child : _rewardRoot->Children())
    if (!IsTemplate(*child)) child->Destroy();
}

void RewardItemsView::Initialize(const std::vector<Reward>& rewardItems, const Reward& firstClearReward,
                                 bool allowClick, bool isPractice) {
  Clear();
  _characterCardView->Host().SetActive(false);
  _itemIconView->Host().SetActive(false);
  _equipIconView->Host().SetActive(false);
  bool hasRewards = !isPractice && !rewardItems.empty();
  Ui::Show(_rewardRoot, hasRewards);
  Ui::Show(_emptyText, !isPractice && !hasRewards);
  Ui::Show(_resultFreePlay, isPractice);
  // Practice ends here too, whatever rewards were passed in.
  if (!hasRewards) return;
  // Added before the loop so that it stands in front.
  if (auto first = RewardExtension::GetDataItem(firstClearReward)) {
    auto& icon = Instantiate(*_itemIconView, _rewardRoot.Get());
    icon.Initialize(*first, first->Count);
    icon.Host().SetActive(true);
    icon.SetFirstReward(1);
    if (allowClick) TellOnClick(icon, *first);
  } else if (firstClearReward) {
    AddFirstClearAsync(firstClearReward, allowClick).Forget();
  }
  // These can always be clicked, whatever `allowClick` says.
  for (auto& reward : rewardItems) InitializeAsync(reward, true).Forget();
}

Task<> RewardItemsView::AddFirstClearAsync(Reward reward, bool allowClick) {
  (co_await InitializeAsync(std::move(reward), allowClick))->SetFirstReward(1);
}

Task<IconViewBase*> RewardItemsView::InitializeAsync(Reward reward, bool allowClick) {
  // `Initialize` may have hidden the strip for want of rewards; an icon added later brings it
  // back.
  Ui::Show(_rewardRoot, true);
  if (reward->Type == RewardType::Revenant) return AddHeroAsync(std::move(reward), allowClick);
  if (reward->Type == RewardType::Equipment) return AddEquipAsync(std::move(reward), allowClick);
  return AddItemAsync(std::move(reward), allowClick);
}

Task<IconViewBase*> RewardItemsView::AddHeroAsync(Reward reward, bool allowClick) {
  auto& card = Instantiate(*_characterCardView, _rewardRoot.Get());
  // Covers a hero that isn't held, so the cover can be lifted only after this.
  card.Initialize(reward);
  card.SetEnable(false);  // one that isn't held yet is no less of a reward
  card.Host().SetActive(true);
  if (allowClick)
    card.OnClickCharacter()
        .Subscribe([](Ptr<CharacterCardView> clicked) {
          OpenPopupAsync<IPopupRevenantInfo>(clicked->CharacterModel).Forget();
        })
        .AddTo(card);
  co_return &card;
}

Task<IconViewBase*> RewardItemsView::AddEquipAsync(Reward reward, bool allowClick) {
  Ptr<EquipIconView> icon = Instantiate(*_equipIconView, _rewardRoot.Get());
  auto piece = RewardExtension::GetDataEquip(reward);
  if (allowClick)
    icon->OnClickEquip()
        .Subscribe([](Shared<DataEquip> clicked) { OpenPopupAsync<IPopupEquipDetail>(clicked).Forget(); })
        .AddTo(*icon);
  // The copy is shown once the sign of its type has loaded; until then it is a hidden child that
  // `Clear` still finds.
  co_await icon->InitializeAsync(piece);
  // Filling the icon shows the level again, so it is hidden afterwards.
  icon->HideLevelText();
  icon->Host().SetActive(true);
  co_return icon.Get();
}

Task<IconViewBase*> RewardItemsView::AddItemAsync(Reward reward, bool allowClick) {
  auto& icon = Instantiate(*_itemIconView, _rewardRoot.Get());
  // Cosmetics are tried first; what is neither cosmetic nor item throws.
  if (auto cosmetic = RewardExtension::GetDataCosmetic(reward)) {
    icon.Initialize(*cosmetic);
    if (allowClick) TellOnClick(icon, *cosmetic);
  } else {
    auto item = RewardExtension::GetDataItem(reward);
    if (!item) throw MissingObject("a reward that is no item");
    icon.Initialize(*item, item->Count);
    if (allowClick) TellOnClick(icon, *item);
  }
  icon.Host().SetActive(true);
  co_return &icon;
}

template <class Shown>
void RewardItemsView::TellOnClick(ItemIconView& icon, const Shown& shown) {
  // The handler keeps its own copy of `shown`, as it runs long after the caller's data may be
  // gone. The subscription is tied to the icon.
  icon.OnClick().Subscribe([shown] { OpenPopupAsync<IPopupItemInfo>(shown).Forget(); }).AddTo(icon);
}

void RewardItemsView::SetGainReward(bool isGain) {
  constexpr bool hiddenToo = true;  // until its picture has come, a piece of equipment is
  // Templates are left alone, since later icons are copied from them.
  for (auto* icon : _rewardRoot->GetAllInChildren<IconViewBase>(hiddenToo))
    if (!IsTemplate(icon->Host())) icon->SetEnable(isGain);
}

}  // namespace Korvane
