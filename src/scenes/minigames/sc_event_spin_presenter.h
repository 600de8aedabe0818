#pragma once

#include "engine/anim/animator.h"
#include "scenes/events/event_header_view.h"

namespace Korvane {

// Where a reel stops.
struct SlotViewData {
  // Gives an entry for each of the `reels`. A symbol that the game doesn't have is an error, and its reel is
  // blank.
  static std::vector<SlotViewData> Of(const SpinMaster& master, const std::vector<std::string>& result,
                                      size_t reels);

  std::string ResultImage;
  std::string ResultName;  // a key
  bool IsVfx = false;      // another reel shows the same
};

// A reel.
class ScEventSpinViewSlotItem final : public Component {
  COMPONENT(ScEventSpinViewSlotItem, Component)
  SETTINGS((Ptr<Image>, _resultImage), (Ptr<Label>, _resultName), (Ptr<Object>, _vfx),
           (std::vector<Ptr<Image>>, _symbols))  // those that rush by
 public:
  void SetSymbols(const std::vector<std::string>& sprites);
  void Initialize(const SlotViewData& data);
};

// A line of the list of prizes.
class ScEventSpinViewItem final : public Component {
  COMPONENT(ScEventSpinViewItem, Component)
  SETTINGS((Ptr<Image>, _itemIcon), (Ptr<Label>, _itemTitleText), (Ptr<Label>, _itemCount),
           (Ptr<Button>, _itemButton))
 public:
  void Initialize(const SpinRewardMaster& row);
};

class ScEventSpinView final : public Component {
  COMPONENT(ScEventSpinView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<Animator>, _animator),
           (std::vector<Ptr<ScEventSpinViewSlotItem>>, _slotItemList, 3),
           (Ptr<ScEventSpinViewItem>, _rewardItem),  // copied for each prize
           (Ptr<UIButton>, _btnFree), (Ptr<Label>, _btnFreeTimeText), (Ptr<UIBuyButton>, _btnPay))
 public:
  Task<> InitializeAsync(Shared<DataEvent> event, Row<SpinMaster> master);
  void ShowClosed();
  void UpdateView(int freeCount, DateTime nextFreeSpin, bool hasEnded);
  // Ends when the reels stand.
  Task<> StageAsync(std::vector<std::string> result);

 private:
  void ShowReels(const std::vector<std::string>& result);
  void ShowFreeButton(bool isReady);

  Row<SpinMaster> _master;
  bool _isTriple = false;
};

// Three reels: free some times a day with a rest between, otherwise for a ticket.
class ScEventSpinPresenter final : public ScenePresenter<E_Scene::ScEventSpin> {
  COMPONENT(ScEventSpinPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventSpinView>, _view))
 public:
  Task<> InitializeAsync() override;

 private:
  void Keep(const SpinGamePacket& game);
  void ShowSpinsLeft();
  bool MaySpin(bool isFree) const;
  Task<> SpinStart(bool isFree);

  EventTerms _terms;
  int _freeCount = 0;
  DateTime _coolTime;  // from when the next free spin may be played
};

}  // namespace Korvane
