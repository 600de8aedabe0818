/*
 * Tests popups, buttons, lists, labels and prices against the sandbox's content, with plain
 * templates as the second source. The fixture builds a PopupManager over these loaders; a test
 * starts a task, drives it by frames through Finish or Open, and calls ExpectFreeScreen where a
 * leftover popup, loading sign or input block would lock the player out. A Completion plays the
 * part of a request, which the test sets, fails or cancels at the moment it needs. The destructor
 * closes open popups and runs some frames before it clears the manager they belong to.
 */
#include "common/errors/network_error_handler.h"
#include "common/presenter/scene_presenter.h"
#include "data/packets/shop_packets.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"
#include "engine/templates/template_file.h"
#include "engine/ui/canvas_group.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/network/base_request.h"
#include "framework/presentation/popup/popup_system.h"
#include "master/equip_masters.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "ui/kit/popup_kit.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Waits for a request while it is being filled, and has a button that buys.
class PopupKitSample final : public PopupBase {
  COMPONENT(PopupKitSample, PopupBase)
  SETTINGS((Ptr<Button>, _yesButton), (Ptr<Button>, _buyButton))
 public:
  // The answer is the number that the popup was closed with: Confirmed, which is 1, from one
  // button and 7 from the other. Without an offer it ends with 0 and doesn't show itself.
  Task<int> ShowAsync(Task<> request, bool hasOffer = true) {
    co_await request;
    if (!hasOffer) co_return 0;
    CloseOn(_yesButton, Confirmed);
    OnTap(_buyButton, this, [this] { Close(7); });
    co_return co_await ShowAndWaitAsync();
  }
};
REGISTER_COMPONENT(PopupKitSample);

struct IPopupNobodyBuilt {
  static constexpr std::string_view Name = "PopupNobodyBuilt";
  virtual ~IPopupNobodyBuilt() = default;
  virtual Task<bool> ShowAsync() = 0;
};

class KitTest : public InterfaceTest {
 protected:
  KitTest() {
    Files::SetFolders(_folder / "own", "sandbox/content");
    AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{
        std::make_shared<ResourcesAssetLoader>(), std::make_shared<ResourcesAssetLoader>(PlainTemplates())});
    // The manager is built on the loader, which therefore has to be set first.
    App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
    Finish(App::Popup->InitializeAsync());
  }
  ~KitTest() override {
    App::Popup->CloseAllPopup();
    Loop::Run(0.1);
    App::Popup = nullptr;
    AssetServices::Loader = nullptr;
  }

  template <class T>
  static T Finish(Task<T> task) {
    // A task that hangs makes the test fail after 100 frames instead of blocking the run.
    for (int i = 0; i < 100 && !task.Done(); ++i) Loop::Frame();
    if (!task.Done()) throw std::logic_error("the task doesn't end");
    return task.Get();
  }
  template <class T>
  static T* Open() {
    Loop::Run(0.1);
    auto& open = App::Popup->OpenPopups();
    // Null when nothing is open, and also when the last popup is of another type.
    return open.empty() ? nullptr : dynamic_cast<T*>(open.back().Get());
  }
  static void ExpectFreeScreen() {
    EXPECT_FALSE(App::Popup->IsOpenedPopup());
    EXPECT_FALSE(App::Popup->IsShowLoading());
    EXPECT_FALSE(InputBlockController::IsBlocking());
  }
  static std::exception_ptr LostRequest() { return std::make_exception_ptr(NoReplyException("cut off")); }

  MasterRows rows;

 private:
  TempFolder _folder;
};

TEST_F(KitTest, APopupAnswersWithWhatClosedIt) {
  for (auto [button, id] : {std::pair{&PopupKitSample::_yesButton, 1}, {&PopupKitSample::_buyButton, 7}}) {
    auto answer = OpenPopupAsync<PopupKitSample>(Task<>::FromResult());
    (Open<PopupKitSample>()->*button)->Click();
    EXPECT_EQ(Finish(answer), id);
    ExpectFreeScreen();
  }
}

TEST_F(KitTest, APopupGoesHoweverItsFillingEnds) {
  Completion<> failing;
  auto failed = OpenPopupAsync<PopupKitSample>(failing.GetTask());
  Loop::Run(0.1);
  EXPECT_TRUE(App::Popup->IsShowLoading());
  // The failure has to reach the caller, and the loading sign that the wait put up has to go with
  // the popup.
  failing.Fail(LostRequest());
  EXPECT_THROW(Finish(failed), NoReplyException);
  ExpectFreeScreen();

  EXPECT_EQ(Finish(OpenPopupAsync<PopupKitSample>(Task<>::FromResult(), false)), 0);
  ExpectFreeScreen();

  Completion<> slow;
  auto overtaken = OpenPopupAsync<PopupKitSample>(slow.GetTask());
  Loop::Run(0.1);
  App::Popup->CloseAllPopup();  // as a scene move does
  // The request ends after the popup was closed: it must answer Dismissed and not open over
  // whatever came since.
  slow.Set();
  EXPECT_EQ(Finish(overtaken), PopupBase::Dismissed);
  ExpectFreeScreen();
}

TEST_F(KitTest, APopupThatDoesNotExistIsAnError) {
  EXPECT_THROW(Finish(OpenPopupAsync<IPopupNobodyBuilt>()), MissingObject);
  ExpectFreeScreen();
}

TEST_F(KitTest, AHandlerRunsOnceUntilItHasEndedAndANewOneReplacesIt) {
  auto& button = Element("Buy", canvas).Add<Button>();
  auto& owner = Object::Create("Screen");
  std::vector<int> runs;
  Completion<> request;
  auto bind = [&](int which) {
    OnTap(button, &owner, [&, which] {
      runs.push_back(which);
      return request.GetTask();
    });
  };
  bind(1);
  button.Click();
  button.Click();
  bind(2);
  button.Click();
  // One run so far: the second click and the one after bind(2) both fall while handler 1 still
  // waits for its request.
  EXPECT_THAT(runs, ElementsAre(1));
  // A fresh completion takes the old one's place before the cancelling lets handler 1 end. It is
  // set at once, so handler 2 has nothing to wait for when the next click runs it.
  std::exchange(request, {}).Cancel();
  request.Set();
  button.Click();
  owner.DestroyNow();
  button.Click();
  EXPECT_THAT(runs, ElementsAre(1, 2));
}

TEST_F(KitTest, AReplyThatFindsItsScreenGoneIsNoError) {
  auto tapAndLose = [&](bool losesScreen) {
    auto& button = Element("Buy", canvas).Add<Button>();
    auto& screen = Object::Create("Screen");
    Ptr<Object> part = Object::Create("Part", &screen);
    Completion<> request;
    OnTap(button, &screen, [&]() -> Task<> {
      co_await request.GetTask();
      part->SetActive(false);
    });
    // Either way the part is gone when the handler goes on, as destroying the screen takes its
    // child along. The missing object is an error only while the screen, which owns the handler,
    // still exists.
    button.Click();
    (losesScreen ? screen : *part).DestroyNow();
    request.Set();
  };
  tapAndLose(true);
  EXPECT_FALSE(Logged("no Object here"));
  tapAndLose(false);
  EXPECT_TRUE(Logged("no Object here")) << "a screen should have its parts";
}

TEST_F(KitTest, AfterALostReplyThePlayerIsToldAboveTheCoverAndCanGoOn) {
  NetworkErrorHandler::TellOfLostReplies();
  App::ScreenFader = Instantiate(*LoadTemplate("ScreenFader")).Get<ScreenFader>();
  auto& button = Element("Buy", canvas).Add<Button>();
  std::optional<Completion<>> request(std::in_place);
  bool isBusy = false;
  int runs = 0;
  OnTap(button, canvas, [&]() -> Task<> {
    ++runs;
    // These guards release what they hold when the exception from the request leaves the handler.
    // Otherwise the flag, the input block, the sign and the cover would outlast the lost reply.
    auto busy = HoldFlag(isBusy);
    auto block = HoldInput();
    auto sign = HoldLoadingSign();
    auto cover = co_await Cover::PlainAsync();
    co_await request->GetTask();
  });
  button.Click();
  Loop::Run(0.5);
  auto& shade = *App::ScreenFader->_canvasGroup;
  EXPECT_EQ(shade.alpha, 1);
  request->Fail(LostRequest());

  auto* dialog = Open<PopupSystem>();
  ASSERT_TRUE(dialog);
  // On a lower canvas the dialog would lie hidden behind the opaque cover.
  EXPECT_GT(dialog->Host().GetInParents<Canvas>()->order, shade.Host().GetInParents<Canvas>(true)->order);
  Tap(dialog->_yes->Host());
  Loop::Run(0.1);
  ExpectFreeScreen();
  EXPECT_EQ(shade.alpha, 0);
  EXPECT_FALSE(isBusy);
  request.emplace().Set();
  button.Click();
  EXPECT_EQ(runs, 2);
  // The second run uses this test's locals by reference and gets time to end before they go.
  Loop::Run(0.5);
}

TEST_F(KitTest, ALostReplyInTheBackgroundDisturbsNobody) {
  NetworkErrorHandler::TellOfLostReplies();
  ReportError(std::make_exception_ptr(NoReplyException("cut off", IfLost::Nothing)), "keeping alive");
  EXPECT_FALSE(Open<PopupSystem>());
  EXPECT_FALSE(Logged("keeping alive")) << "it is no error";
}

TEST_F(KitTest, SlotsAndCopiesFollowTheirList) {
  std::vector<Ptr<Label>> slots;
  for (int i = 0; i < 3; ++i) slots.emplace_back(Object::Create("Slot", canvas).Add<Label>());
  auto write = [](Label& label, int number) { Ui::Text(label, number); };
  auto shown = [&] {
    std::vector<std::string> texts;
    for (auto* label : canvas->GetAllInChildren<Label>()) texts.push_back(label->text);
    return texts;
  };
  // Three slots take the first three numbers and drop the fourth; given two numbers, the third
  // slot is hidden.
  Ui::FillSlots(slots, std::vector{1, 2, 3, 4}, write);
  EXPECT_THAT(shown(), ElementsAre("1", "2", "3"));
  Ui::FillSlots(slots, std::vector{5, 6}, write);
  EXPECT_THAT(shown(), ElementsAre("5", "6"));
  Ui::FillCopies(slots[0], std::vector{7, 8, 9}, write);
  Ui::FillCopies(slots[0], std::vector{3, 4}, write);
  // The third copy is no longer shown, and 6 still stands in slots[1]. It comes last because the
  // copy of slots[0] is placed before it, next to its original.
  EXPECT_THAT(shown(), ElementsAre("3", "4", "6"));
}

TEST_F(KitTest, AListRecyclesItsRowsAndFollowsItsSize) {
  auto& host = Element("List", canvas, {0, 0}, {400, 100});
  auto& viewport = Element("Viewport", &host);
  viewport.Rectangle()->Stretch();
  auto& content = *Element("Content", &viewport).Rectangle();
  // Pinned by its top edge, so that an offset of 0 means the beginning of the list, as the last
  // check needs.
  content.anchorMin = content.anchorMax = content.pivot = {0.5f, 1};
  auto& row = Object::Create("Row", &content.Host());
  row.Add<Label>();
  row.Rectangle()->anchorMin.x = 0;
  row.Rectangle()->anchorMax.x = 1;
  host.Add<ScrollView>().content = content;
  auto& list = host.Add<ScrollList>();
  auto write = [](Label& label, int, int index) { Ui::Text(label, index); };

  list.Show<Label>(std::vector<int>(1000), write, 500);
  host.Rectangle()->SetSize({600, 500});
  Loop::Run(0.1);
  EXPECT_EQ(list.GetListItemCount(), 7);
  ASSERT_TRUE(list.RowAt(500));
  EXPECT_EQ(list.RowAt(500)->Get<Label>()->text, "500");
  EXPECT_EQ(list.RowAt(500)->Rectangle()->Width(), 600);
  list.Replace<Label>(std::vector<int>(999), write);
  EXPECT_TRUE(list.RowAt(500)) << "it stays where it was";
  // Entry 500 no longer exists, so the list has to move back to its top; the second of running
  // lets it get there.
  list.Replace<Label>(std::vector<int>(2), write);
  Loop::Run(1);
  EXPECT_EQ(content.Host().GetAllInChildren<Label>().size(), 2u);
  EXPECT_NEAR(content.anchoredPosition.y, 0, 1);
}

TEST_F(KitTest, RowsAppearOneAfterAnotherOnceTheyAreSeen) {
  auto& window = Object::Create("Window", canvas);
  auto& host =
      *Instantiate(
           *ReadTemplate(ParseJson(R"(["list List w=400 h=500", ["row h=100", "label Name"]])"), "Sample"),
           &window)
           .Get<ScrollList>();
  auto shown = [&](int row) { return CanvasGroup::On(*host.RowAt(row)).alpha; };
  window.SetActive(false);
  // The rows are filled a second before they can be seen. Their fade must wait for the window, or
  // it would be over by the first look.
  host.Show<Component>(std::vector<int>(5), [](Component&, int) {});
  Loop::Run(1);
  window.SetActive(true);
  Loop::Frame();
  EXPECT_LT(shown(0), 1);
  // The fades are staggered: after a quarter of a second the first row is there and the fifth
  // isn't yet.
  Loop::Run(0.25);
  EXPECT_EQ(shown(0), 1);
  EXPECT_LT(shown(4), 1);
  Loop::Run(1);
  EXPECT_EQ(shown(4), 1);
  host.Show<Component>(std::vector<int>(5), [](Component&, int) {});
  Loop::Frame();
  EXPECT_EQ(shown(4), 1) << "they are there already";
  // Replace brings row 5 in, and the Show after it must not start a fade for that row.
  host.Replace<Component>(std::vector<int>(6), [](Component&, int) {});
  Loop::Frame();
  host.Show<Component>(std::vector<int>(6), [](Component&, int) {});
  EXPECT_EQ(shown(5), 1) << "and so is one that has joined them";
}

TEST_F(KitTest, ACardThatPopsUpIsAsLargeAfterATouch) {
  auto& card = Instantiate(*ReadTemplate(ParseJson(R"(["box Card 200 tap pops"])"), "Sample"), canvas);
  Loop::Run(0.05);
  EXPECT_LT(card.LocalScale().x, 0.99f);
  Loop::Run(0.5);
  // Twice, as a size wrongly remembered from the first touch would show in the second. The card
  // rests at 1, shrinks while pressed and returns to 1.
  for (int touch = 0; touch < 2; ++touch) {
    Pointer(Kind::PointerDown, CenterOf(card));
    Loop::Run(0.3);
    EXPECT_LT(card.LocalScale().x, 0.99f);
    Pointer(Kind::PointerUp, CenterOf(card));
    Loop::Run(0.3);
    EXPECT_FLOAT_EQ(card.LocalScale().x, 1);
  }
}

TEST_F(KitTest, ATextThatCodeHasSetStays) {
  auto& page = InstantiateHidden(*ReadTemplate(ParseJson(R"(["column Page looks=Goal@KILLS|Goal@WAVES",
                                                    "button Next @NEXT", "label Goal @GOAL"])"),
                                               "Sample"),
                                 canvas);
  auto text = [](const Object& under, std::string_view part) -> std::string& {
    return under.Find(part)->GetInChildren<Label>(true)->text;
  };
  auto showAgain = [&] {
    page.SetActive(false);
    page.SetActive(true);
  };
  // The page was made hidden, so this write comes before the label first becomes active; the key
  // from the template must not overwrite it then.
  text(page, "Next") = "Next level";  // before the page is seen for the first time
  showAgain();
  EXPECT_EQ(text(page, "Next"), "Next level");
  EXPECT_EQ(text(page, "Goal"), "GOAL");
  text(page, "Goal").clear();
  showAgain();
  EXPECT_EQ(text(page, "Goal"), "");
  // Look 1 is the second of the two in the template, the one with WAVES.
  page.Get<UITypeSetting>()->Active(1);
  EXPECT_EQ(text(page, "Goal"), "WAVES") << "a look brings its own";
  EXPECT_EQ(text(Instantiate(page, canvas), "Next"), "Next level");
}

TEST_F(KitTest, ARewardsIconIsOfItsKind) {
  rows.Add<ItemMaster>({.id = 2, .ItemType = "Material"});
  rows.Add<EquipMaster>({.id = 5, .Rarity = "SSR", .Grade = 4, .EquipType = "Ring"});
  auto& view = *Instantiate(*LoadTemplate("Kit/Reward"), canvas).Get<RewardIconView>();
  auto kindsFor = [&](const Reward& reward) {
    // The same view serves one reward after another, so an icon of the previous kind has to
    // disappear; null leaves none.
    view.Initialize(reward);
    Loop::Run(0.1);
    std::vector<std::string_view> kinds;
    for (auto* icon : view.Host().GetAllInChildren<IconViewBase>()) kinds.push_back(icon->GetClass().name);
    return kinds;
  };
  EXPECT_THAT(kindsFor(std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = 2, .Value = 3})),
              ElementsAre("ItemIconView"));
  EXPECT_THAT(kindsFor(std::make_shared<RewardEquipment>(EquipmentPacket{.EquipmentId = 5, .Level = 2})),
              ElementsAre("EquipIconView"));
  EXPECT_THAT(kindsFor(nullptr), ElementsAre());
}

TEST_F(KitTest, APriceIsRedWhileThePlayerHasLess) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  auto user = std::make_shared<UserDataModel>(UserDataEntity{.Gold = 50});
  // Keeps the current function before the next line replaces it, and puts it back when the test
  // ends.
  auto restore = Finally([before = GetHeaderUserModel] { GetHeaderUserModel = before; });
  GetHeaderUserModel = [user] { return user; };
  Ptr<UIBuyButton> button = Instantiate(*LoadTemplate("Kit/Price"), canvas).Get<UIBuyButton>();
  auto& price = button->currencyData.at(0).need->text;

  Ui::Price(button, ShopProductPacket{.PaymentType = GoodsType::Coin, .Price = 100, .DiscountPrice = 80});
  // The discounted 80 counts, not the 100: 50 gold is too little and exactly 80 is enough.
  EXPECT_EQ(price, "80");
  EXPECT_TRUE(button->IsLack(0));
  user->Gold = 80;
  user->OnUpdateGold.Publish(80);
  EXPECT_FALSE(button->IsLack(0));

  Ui::Price(button, ShopProductPacket{.PaymentType = GoodsType::IAP, .Price = 900});
  user->Gold = 0;
  // If the button still compared its price with the gold, 0 against 900 would now count as a lack.
  user->OnUpdateGold.Publish(0);
  EXPECT_EQ(price, "900");
  EXPECT_FALSE(button->IsLack(0)) << "the store's money is never short";
}

TEST_F(KitTest, APriceInStaminaFollowsWhatComesBackWhereNoHeaderCounts) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Elixir"});
  auto start = DateTime::Of(2026, 1, 5);
  ServerTime::SetNow(start.Ticks);
  RepositoryMain::Instance().Recovery.Set(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir,
                                                             .CurrentPoint = 4,
                                                             .IncreaseMaxPoint = 60,
                                                             .StampTime = ServerTime::NowSec()});
  auto restore = Finally([] { RepositoryMain::Reset(); });
  Ptr<UIBuyButton> button = Instantiate(*LoadTemplate("Kit/Price"), canvas).Get<UIBuyButton>();
  Ui::Price(button, E_ItemType::Elixir, 5);
  EXPECT_TRUE(button->IsLack(0));
  // The hour has to bring the 4 points to at least the 5 needed. The test publishes no change, so
  // the button must look again by itself, within 1.1 s of frames.
  ServerTime::SetNow(start.AddSeconds(3600).Ticks);
  Loop::Run(1.1);
  EXPECT_FALSE(button->IsLack(0));
}

TEST_F(KitTest, ACountdownEndsOnceAndReplacesTheLast) {
  Ptr<Label> label = Object::Create("Time", canvas).Add<Label>();
  int ends = 0;
  auto start = DateTime::Of(2026, 1, 5);
  ServerTime::SetNow(start.Ticks);
  auto count = [&](int worth) {
    Ui::Countdown(label, start.AddSeconds(100),
                  {.EndedKey = "Over",
                   .Format = [](TimeSpan left) { return left.TotalSeconds() > 50 ? "long" : "short"; },
                   .OnEnd = [&ends, worth] { ends += worth; }});
  };
  count(10);
  // Takes over the label from the first countdown, whose 10 must not be added at the end: the sum
  // stays at 1.
  count(1);
  EXPECT_EQ(label->text, "long");
  // After 60 s 40 are left, which is below 50; at 101 the end has passed. The 2.5 s of frames
  // leave room for further updates, in which OnEnd must not run again.
  for (auto [seconds, text] : {std::pair{60, "short"}, {101, "Over"}}) {
    ServerTime::SetNow(start.AddSeconds(seconds).Ticks);
    Loop::Run(2.5);
    EXPECT_EQ(label->text, text);
  }
  EXPECT_EQ(ends, 1);
}

}  // namespace
}  // namespace Korvane
