#pragma once

#include "engine/core/lifetime.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_base.h"

namespace Tarsel {

// Moves the client from one screen to the next and remembers the way back.
class SceneManager {
 public:
  // Prepares the new scene after its own InitializeAsync.
  using Initializer = std::function<Task<>(ISceneBase&)>;
  struct Request {
    std::string presenter;  // the class's name, "ScLobbyPresenter"
    Initializer initializer;
    Initializer initializerForBack;  // for coming back; without one, the same
    bool isShowLoading = true;
    bool inGameDontStack = false;
  };

  struct StackEntry {
    std::string presenter;
    std::function<Task<>()> loader;
  };

  // Moves there, after any move that runs already. Throws what went wrong on the way; the old scene is then
  // still the current one, unless it had been unloaded already.
  static Task<> LoadSceneAsync(Request request);
  template <class T>
  static Task<> LoadSceneAsync(std::function<Task<>(T&)> initializer = {}, bool isShowLoading = true,
                               std::function<Task<>(T&)> initializerForBack = {},
                               bool inGameDontStack = false) {
    return LoadSceneAsync({std::string(T::Class().name), For(std::move(initializer)),
                           For(std::move(initializerForBack)), isShowLoading, inGameDontStack});
  }

  // To the scene below the top one.
  static Task<> BackAsync();
  // The same, past entries of the scene being left. `DontPopup` is for a scene without an entry of its own.
  static Task<> BackNoRepeatAsync(bool DontPopup = false);
  // To the nearest entry of that presenter.
  static Task<> BackToAsync(std::string presenter);
  template <class T>
  static Task<> BackToAsync() {
    return BackToAsync(std::string(T::Class().name));
  }
  static bool CanBack() { return _sceneLoaderStack.size() > 1; }
  static void ClearStack() { _sceneLoaderStack.clear(); }
  // Drops entries of that presenter from the top.
  static void RemoveStackToScene(std::string_view sceneName);
  static void DiscardCurrentScene();
  // For who drops entries before a move that may fail.
  static std::vector<StackEntry> WayBack() { return _sceneLoaderStack; }
  static void RestoreWayBack(std::vector<StackEntry> entries) { _sceneLoaderStack = std::move(entries); }

  // Null before the first scene.
  static ISceneBase* CurrentScene() { return _currentScene.Get(); }
  static bool IsLoading() { return _isLoading; }

  // The player's stay in the current scene. It ends as he sets out for another, before the popups close; the next
  // begins when that one is open, or when the move has failed.
  static Lifetime Stay() { return _stay.Current(); }
  static void EndStay() { _stay.End(); }

  // A battle's result popup can outlive the battle while the player looks after his team: each move hides it,
  // and the lobby or the next battle ends it.
  static PopupBase* PopupResult() { return _popupResult.Get(); }
  // Whether the way back leads to that popup, with no other screen in between.
  static bool IsBattleResult();
  static void BattleResultTeamEdit(PopupBase& resultPopup);
  static void BattleResultLvUp(PopupBase& resultPopup) { BattleResultTeamEdit(resultPopup); }
  // Drops the popup, and the screen over it from the way back.
  static void BattleExit();

  // Opens a scene that is loaded already, in place of the current one.
  static Task<> OnLoadSceneAsync(ISceneBase* scene, Initializer initializer);
  // The same for one that was started without a move, with an entry that leads back to it.
  static Task<> OpenOnItsOwnAsync(ISceneBase* scene, Initializer initializer);

  // "ScLobbyPresenter" → "ScLobby".
  static std::string ToSceneName(std::string_view presenter);
  // Brings the scene's bundle and all that it needs up to date and loads it beside the current scene.
  static Task<ISceneBase*> LoadSceneFileAsync(std::string presenter);
  static Task<> UnloadSceneFileAsync(ISceneBase* scene);

  // Whether the interface's pictures are there; set by those who load them.
  inline static std::function<bool()> AreAtlasesLoaded = [] { return true; };
  // Forgets everything, for tests.
  static void Reset();

 private:
  template <class T>
  static Initializer For(std::function<Task<>(T&)> initializer) {
    if (!initializer) return {};
    return [initializer = std::move(initializer)](ISceneBase& scene) {
      return initializer(dynamic_cast<T&>(scene));
    };
  }
  static Task<> LoadProcess(std::shared_ptr<Request> request);
  static Task<> SwitchTo(std::shared_ptr<Request> request);
  static Task<> BackTo(std::function<size_t()> findEntry);
  static void BeginStay();
  static void LogMove(std::string_view previous, double startedAt);
  // The entries of the screen for which the result was left, from the first up to the other index.
  static size_t EndOfResultScreen();

  inline static Ptr<ISceneBase> _currentScene;
  // Outlasts whatever the program's end still unwinds.
  inline static LifetimeSource& _stay = *new LifetimeSource();
  inline static std::vector<StackEntry> _sceneLoaderStack;  // the newest last
  inline static bool _isLoading = false;
  inline static bool _isBattleResult = false;
  inline static Ptr<PopupBase> _popupResult;
  inline static size_t _entriesBelowResult = 0;
};

// Starts a scene on its own, without the start-up before it: for work on that scene. Derive it for a
// presenter and put it beside that in the scene.
template <class T>
class DebugStarterBase : public Component {
  COMPONENT_BASE(DebugStarterBase, Component)
 public:
  virtual Task<> AwakeAsync() { return Task<>::FromResult(); }
  virtual Task<> InitializeAsync(T&) { return Task<>::FromResult(); }
  virtual Task<> FinishOpenAsync(T&) { return Task<>::FromResult(); }

 protected:
  void OnCreated() override {
    if (!SceneManager::CurrentScene()) StartAsync().Forget();
  }

 private:
  Task<> StartAsync() {
    co_await AwakeAsync();
    // Whoever comes back finds a new scene with a starter of its own.
    co_await SceneManager::OpenOnItsOwnAsync(
        Host().Root().template GetInChildren<T>(), [](ISceneBase& scene) {
          auto* starter = scene.Host().Root().template GetInChildren<DebugStarterBase>();
          return starter ? starter->InitializeAsync(dynamic_cast<T&>(scene)) : Task<>::FromResult();
        });
    co_await FinishOpenAsync(dynamic_cast<T&>(*SceneManager::CurrentScene()));
  }
};

}  // namespace Tarsel
