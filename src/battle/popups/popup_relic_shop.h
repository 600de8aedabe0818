#pragma once

#include "battle/popups/relic_choice.h"
#include "battle/popups/relic_popups.h"
#include "battle/popups/relic_selection.h"
#include "data/packets/battle_packets.h"

namespace Korvane {

class BattleWorldClearMissionStartView;

// Offers the relics of a relic room or of a new soul level. It only returns what the player has chosen:
// whoever opened it grants the relics and takes their price.
//
//   co_await shop->InitializeAsync(room, board);
//   shop->OnRefresh().Subscribe(…);  // get new ones, then RefreshRelicItems
//   auto answer = co_await shop->ShowAsync();
class PopupRelicShop final : public PopupBase, public IPopupRelicShop {
  COMPONENT(PopupRelicShop, PopupBase)
  SETTINGS((Ptr<UITypeSetting>, _battleType),    // free, or for points
           (Ptr<UITypeSetting>, _contentsType),  // up to three cards, or more
           (std::vector<Ptr<RelicShopViewItem>>, _relicItems, 5),
           (std::vector<Ptr<Animator>>, _cardAnimators, 5),  // "Select" reveals a card, "Reset" hides it
           (Ptr<Label>, _refreshCountText), (Ptr<Label>, _obtainLimitCount),
           (Ptr<TypewriteText>, _typewriteText), (Ptr<Label>, _soulLevel), (Ptr<Label>, _totalPoint),
           (Ptr<UIBuyButton>, _buyPointButton), (Ptr<UIButton>, _obtainButton),
           (Ptr<UIButton>, _oversoul),  // asks for another offer
           (Ptr<Button>, _dontBuyButton), (Ptr<Object>, _rangeSwitchRoot), (Ptr<Toggle>, _rangeSwitch),
           (Ptr<BattleWorldClearMissionStartView>, _battleWorldClearMissionView))
 public:
  PopupLayer LayerRoot() const override { return PopupLayer::Custom; }
  Task<> InitializeAsync(Shared<DataStageRoomRelic> dataStage, Board boardPacket) override;
  Task<Answer> ShowAsync() override;

  Stream<int> OnRefresh() const override { return _subjectRefresh; }
  Task<> RefreshRelicItems(Shared<DataStageRoomRelic> dataStage, Relics selectSkills,
                           Board boardPacket) override;

  // As a tap on that card.
  void SelectShopViewItemAtIndex(int index);
  RelicShopViewItem* GetRelicShopViewItem(int index) const {
    return _relicItems.at(static_cast<size_t>(index)).Get();
  }

 private:
  static bool IsTower();
  size_t CardCount() const { return std::min(_relicItems.size(), _relics.size()); }
  Relics Pick(DataStageRoomRelic& dataStage, const Relics& owned, const Board& board, bool isRefresh);
  void Offer(DataStageRoomRelic& dataStage, const Relics& owned, const Board& board, bool isRefresh);
  bool IsAnyForAll() const;
  void ShowLooks(bool isInBattleRoom);
  Task<> FillCardsAsync();
  void BindControls();
  void ShowRefreshCount();
  Task<> ShowGradeUpAsync(int grade, double seconds);
  Task<> PlayCardsAsync(std::string trigger);
  int Price() const;
  void ShowSelection();
  void Speak(const DataHeroSkill& relic);
  Task<> BuyAsync();
  Task<> RefuseAsync();
  Task<> AskRefreshAsync();

  Subject<int> _subjectRefresh;
  std::vector<DataRelicShopItem> _relics;
  RelicSelection _selection;
  std::shared_ptr<Property<int>> _buyTotalPoint = std::make_shared<Property<int>>(0);
  Completion<> _completionSource;
  RelicSpeechBubble _bubble;
  RelicReaders _readers;
  int _currentSkillBoardKey = 0;
  int _gradeUp = 0;
  bool _isRefreshAnimationPlaying = false;
};

}  // namespace Korvane
