/*
 * Drives one presenter through back key presses, popups, lessons and scene moves, and checks who
 * gets the key and what is left open. PressBack posts the key and returns how many back events
 * reached the presenter. The tests run the frames themselves, so one task can be left half done
 * while another begins. Several tests move to a scene that does not exist, to see the present one
 * recover. Popups, the asset loader, scene state and game data are shared by the process, so the
 * destructor clears them.
 */
#include "common/presenter/scene_presenter_base.h"

#include "common/errors/network_error_handler.h"
#include "common/navigation/game_popups.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"
#include "engine/templates/template_file.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_system.h"
#include "master/reward_masters.h"
#include "master/story_masters.h"
#include "master/text_masters.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

class ScCellarPresenter : public ScenePresenterBase {
  COMPONENT(ScCellarPresenter, ScenePresenterBase)
 public:
  int backs = 0, arrivals = 0;

 protected:
  void OnCameIn() override { ++arrivals; }
  // The host object is called ScShop as well, and the tutorial rows below use that name, so their
  // lessons apply to this scene.
  E_Scene _scene() const override { return E_Scene::ScShop; }
};
REGISTER_COMPONENT(ScCellarPresenter);

// Each answers as the test has laid down.
class PopupEventShop : public PopupBase, public IPopupEventShop {
  COMPONENT(PopupEventShop, PopupBase)
 public:
  // Static because the code under test opens the popup, so the test has no instance to prepare.
  static inline std::deque<Result> answers;
  Task<Result> ShowAsync(ShopMenuType, std::shared_ptr<UserDataModel>, std::vector<Shared<ShopModel>>,
                         bool) override {
    // Taking the front of an empty deque is undefined, so a test has to lay down one answer for
    // each showing.
    auto answer = answers.front();
    answers.pop_front();
    co_return answer;
  }
};
REGISTER_COMPONENT(PopupEventShop);

class PopupCellar : public PopupBase {
  COMPONENT(PopupCellar, PopupBase)
 public:
  Task<int> ShowAsync() { return ShowAndWaitAsync(); }
};
REGISTER_COMPONENT(PopupCellar);

// As where a popup's layout has yet to be downloaded.
class SlowAssetLoader final : public IAssetLoader {
 public:
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override {
    // This half second leaves a gap in which a scene move can begin while the popup is asked for
    // but not yet there.
    co_await Delay(0.5);
    co_return co_await _quick.LoadAsync(std::move(path), kind);
  }

 private:
  ResourcesAssetLoader _quick{PlainTemplates()};
};

// Each is over as soon as it starts.
class CountedLessons : public Component, public ITutorialManager {
  COMPONENT(CountedLessons, Component)
 public:
  int starts = 0;
  Task<> InitializeAsync(std::string) override {
    ++starts;
    co_return;
  }
  bool IsRunning() const override { return false; }
  void CleanUp() override {}
};
REGISTER_COMPONENT(CountedLessons);

class ScenePresenterTest : public InterfaceTest {
 protected:
  ScenePresenterTest() {
    Files::SetFolders(_folder / "own", "sandbox/content");
    App::Popup = std::make_unique<PopupManager>(std::make_shared<ResourcesAssetLoader>());
    App::Popup->InitializeAsync().Get();
    auto& host = Object::Create("ScShop");
    // The host stays off until the back button is set, so the presenter does not come to life
    // without it.
    host.SetActive(false);
    presenter = &host.Add<ScCellarPresenter>();
    presenter->_backButton = Element("Back", canvas).Add<Button>();
    host.SetActive(true);
    presenter->OnBack().Subscribe([this] { ++presenter->backs; }).AddTo(*presenter);
    Loop::Frame();
  }
  ~ScenePresenterTest() override {
    SceneManager::Reset();
    AssetServices::Loader = nullptr;
    App::Popup = nullptr;
    // Assigning a new manager wipes the cleared worlds and learnt lessons that a test has entered.
    GameDataManager::Instance() = GameDataManager();
  }

  // Sets the count to zero, presses and releases Escape, and gives the press four frames to get
  // through. Each call therefore counts its own press alone, and 0 means that somebody else took
  // the key or that it was held back.
  int PressBack() {
    presenter->backs = 0;
    Input::PostKey(Key::Escape, true);
    Input::PostKey(Key::Escape, false);
    for (int i = 0; i < 4; ++i) Loop::Frame();
    return presenter->backs;
  }

  MasterRows rows;
  ScCellarPresenter* presenter;

 private:
  TempFolder _folder;
};

TEST_F(ScenePresenterTest, TheBackKeyGoesToWhoeverIsInFront) {
  EXPECT_EQ(PressBack(), 1);
  {
    // The block lasts as long as this variable, so the inner braces end it. A press of the key
    // must not lift it.
    auto block = InputBlockController::BlockWithUsing();
    EXPECT_EQ(PressBack(), 0);
    EXPECT_TRUE(InputBlockController::IsBlocking());
  }
  auto asked = App::Popup->ShowYesNoAsync("Leave?");
  // The popup needs some frames to open before it can take the key.
  for (int i = 0; i < 10; ++i) Loop::Frame();
  EXPECT_EQ(PressBack(), 0);
  // The back key has answered the question with No, and with the popup gone the next press reaches
  // the scene again.
  EXPECT_FALSE(asked.Get());
  EXPECT_EQ(PressBack(), 1);
  presenter->SetBackKeyLock(true);
  EXPECT_EQ(PressBack(), 0);
}

TEST_F(ScenePresenterTest, ARefusalNamesWhatIsLacking) {
  // The refusal carries just its code. The handler builds the key from it and has to know by
  // itself that 1007 is about Onyx. The item's name has no text row, so its key is shown as it is.
  rows.Add<LocalizeMaster>({.Key = "SYSTEM_ERROR_NETWORK_CODE_1007", .Kor = "Not enough: {0}"});
  rows.Add<ItemMaster>({.ItemType = "Onyx", .NameKey = "Black stone"});
  auto told = NetworkErrorHandler::ShowErrorPopupAsync({.Code = 1007}, false, false);
  for (int i = 0; i < 10; ++i) Loop::Frame();
  auto* dialog = dynamic_cast<PopupSystem*>(App::Popup->OpenPopups().back().Get());
  ASSERT_TRUE(dialog);
  EXPECT_EQ(dialog->_desc->text, "Not enough: Black stone");
}

TEST_F(ScenePresenterTest, WhoTriesADownloadAgainWaitsAsBefore) {
  // Two blocks are held at once. The first round releases one of them, and the other keeps the
  // input blocked through both rounds. In the second round over is released again, which must not
  // take the block of waiting with it.
  auto waiting = InputBlockController::BlockWithUsing(), over = InputBlockController::BlockWithUsing();
  for (int failures : {1, 2}) {
    auto asked = NetworkErrorHandler::ShowRetryFileDownloadErrorPopupAsync({.Code = 503});
    for (int i = 0; i < 10; ++i) Loop::Frame();
    // The blocks are still held, but they are suspended while the question is open, or nobody
    // could tap Yes.
    EXPECT_FALSE(InputBlockController::IsBlocking()) << failures;
    Tap(*App::Popup->OpenPopups().back()->Host().Find("Window/Buttons/Yes"));
    over.Release();
    Loop::Frame();
    EXPECT_TRUE(asked.Get());
    // With the question answered, the remaining block and its loading sign are back in force.
    EXPECT_TRUE(InputBlockController::IsBlocking()) << failures;
    EXPECT_TRUE(App::Popup->IsShowLoading()) << failures;
    EXPECT_EQ(PressBack(), 0);
  }
  waiting.Release();
  for (int i = 0; i < 2; ++i) Loop::Frame();
  EXPECT_FALSE(InputBlockController::IsBlocking());
  EXPECT_FALSE(App::Popup->IsShowLoading());
  EXPECT_EQ(PressBack(), 1);
}

TEST_F(ScenePresenterTest, ALessonOfTheSceneKeepsThePlayerThere) {
  // The lesson is due once world 10 is cleared. Until then, and again when its Id is among the
  // learnt ones, the back key works; in between it is held back.
  rows.Add<TutorialMaster>({.Id = 3, .SceneName = "ScShop", .WorldClearCheck = 10, .Dialogue = "Buy"});
  EXPECT_EQ(PressBack(), 1);  // not yet reached
  GameDataManager::Instance().LastClearGloomriftWorldId = 10;
  EXPECT_EQ(PressBack(), 0);
  GameDataManager::Instance().TutorialIds = {3};
  EXPECT_EQ(PressBack(), 1);
}

TEST_F(ScenePresenterTest, ALessonStartsInASceneThatComesInAtOnce) {
  rows.Add<TutorialMaster>({.Id = 3, .SceneName = "ScShop", .Dialogue = "Buy"});
  auto& lessons = presenter->Host().Add<CountedLessons>();
  presenter->_tutorialManager = lessons;
  // This root view has no animator, so there is no coming-in movement to wait for and the lesson
  // has to start without one.
  presenter->_commonRootView = presenter->Host().Add<CommonUIRootView>();
  auto opening = presenter->FinishOpenAsync();
  Loop::Run(1);
  EXPECT_TRUE(opening.Done());
  EXPECT_EQ(lessons.starts, 1);
  GameDataManager::Instance().TutorialIds = {3};
  EXPECT_EQ(PressBack(), 1) << "once it has been learnt";
}

TEST_F(ScenePresenterTest, NothingAwaitsThePlayerInASceneThatHeLeavesAsItComesIn) {
  // Here the page has an animator and the root view's _animator points to that same object, so
  // coming in takes time. After 0.1 seconds it is still under way.
  constexpr auto frame = R"(["box Page +Animator graph=Kit/SceneInOut +CommonUIRootView _animator=./"])";
  auto& page = Instantiate(*ReadTemplate(ParseJson(frame), "Sample"), canvas);
  presenter->_commonRootView = page.Get<CommonUIRootView>();
  presenter->FinishOpenAsync().Forget();
  Loop::Run(0.1);
  // Leaving starts before the arrival is complete, so OnCameIn must not be called even when the
  // time for it has passed.
  presenter->StartSceneOutLoadAsync().Forget();
  Loop::Run(1);
  EXPECT_EQ(presenter->arrivals, 0);
  presenter->FinishSceneInLoadAsync().Forget();  // the move has failed
  Loop::Run(1);
  EXPECT_EQ(presenter->arrivals, 1);
}

TEST_F(ScenePresenterTest, AfterAFailedMoveTheSceneIsBack) {
  auto move = SceneManager::LoadSceneAsync({.presenter = "ScNowherePresenter"});
  Loop::Run(1);
  // Get throws the failure of the load. The presenter must then be usable as before, with no
  // loading sign and the back key working.
  EXPECT_ANY_THROW(move.Get());
  EXPECT_FALSE(presenter->IsLeaving());
  EXPECT_FALSE(App::Popup->IsShowLoading());
  EXPECT_EQ(PressBack(), 1);
}

TEST_F(ScenePresenterTest, WhoLeavesIsAskedNothingMoreUntilHeHasArrived) {
  AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
  // One popup is open before the move starts and another is asked for after it has begun. Both
  // have to end as cancelled.
  std::vector asked{OpenPopupAsync<PopupCellar>()};
  Loop::Run(0.1);
  EXPECT_EQ(App::Popup->OpenPopups().size(), 1u);
  auto move = SceneManager::LoadSceneAsync({.presenter = "ScNowherePresenter"});
  asked.push_back(OpenPopupAsync<PopupCellar>());
  SceneMove::ToShop();
  Loop::Run(1);
  for (auto& answer : asked) EXPECT_TRUE(answer.WasCancelled());
  EXPECT_TRUE(move.Failed());
  // The failure was read through Failed and not through Get, so it is marked as seen by hand.
  move.MarkObserved();

  // A failed move does not bar later popups. This one opens, and closing it with the rest gives
  // Dismissed, not a cancellation.
  auto late = OpenPopupAsync<PopupCellar>();
  Loop::Run(0.1);
  App::Popup->CloseAllPopup();
  EXPECT_EQ(late.Get(), PopupBase::Dismissed);

  // With the slow loader the move begins while the layout is still loading. The popup must not
  // turn up afterwards, so the test looks again well past the half second.
  AssetServices::Loader = std::make_shared<SlowAssetLoader>();
  auto loading = OpenPopupAsync<PopupCellar>();
  auto another = SceneManager::LoadSceneAsync({.presenter = "ScNowherePresenter"});
  Loop::Run(2);
  EXPECT_TRUE(loading.Done() && loading.WasCancelled());
  EXPECT_TRUE(App::Popup->OpenPopups().empty());
  another.MarkObserved();
}

TEST_F(ScenePresenterTest, OneOfferThatIsBoughtCountsWhateverBecomesOfTheNext) {
  using Result = IPopupEventShop::Result;
  struct Case {
    std::deque<Result> answers;
    Result expected;
  };
  // The scene is known from its first move on.
  auto move = SceneManager::LoadSceneAsync({.presenter = "ScNowherePresenter"});
  Loop::Run(1);
  EXPECT_ANY_THROW(move.Get());
  AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
  // The products go into a repository shared by the process. This clears it when the test ends,
  // also if a Get throws.
  auto reset = Finally([] { RepositoryMain::Reset(); });
  for (auto& [answers, expected] : {Case{{Result::CLOSE, Result::CLOSE}, Result::CLOSE},
                                    {{Result::BUY, Result::CLOSE}, Result::BUY},
                                    {{Result::CLOSE, Result::BUY}, Result::BUY}}) {
    // Two new products make two offers, one for each answer of the case, and they are put in again
    // for every case.
    for (int product : {1, 2})
      ShopUseCase().Update(ShopEntity{.TabMenuType = ShopMenuType::PopUpStandard,
                                      .Product = std::make_shared<ShopProductPacket>(
                                          ShopProductPacket{.ProductId = product, .MaxBuyCount = 1}),
                                      .IsNew = true});
    PopupEventShop::answers = answers;
    auto showing = ShowEventShopPopupAsync(ShopMenuType::PopUpStandard, nullptr);
    Loop::Run(0.5);
    EXPECT_EQ(showing.Get(), expected);
    // No answer is left over, so the second offer was shown whatever came of the first.
    EXPECT_TRUE(PopupEventShop::answers.empty());
  }
}

TEST_F(ScenePresenterTest, AHeaderThatTheSceneLacksIsTold) {
  // The fixture gives the presenter no header, so the call has to log this and return. The Korean
  // words mean "3 or more".
  presenter->InitializeSceneMenu(nullptr, nullptr, 2);
  EXPECT_TRUE(Logged("3개 이상"));
}

}  // namespace
}  // namespace Korvane
