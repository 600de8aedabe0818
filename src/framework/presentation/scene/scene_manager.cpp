/*
 * Runs moves between scenes one at a time and keeps a stack of loaders for the way back. A forward
 * move goes through LoadProcess, SwitchTo and OnLoadSceneAsync, and gets its stack entry after it
 * has succeeded. Going back shortens the stack first and then runs the loader on top, which enters
 * at LoadProcess. The flag _isLoading is what later moves wait for. A battle's result popup is
 * tied to a position in the same stack.
 */
#include "framework/presentation/scene/scene_manager.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/texture.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Tarsel {
namespace {

constexpr std::string_view lobbyPresenter = "ScLobbyPresenter";
constexpr std::string_view lobbyScene = "ScLobby";

// The application's very first scene was loaded by nobody.
ISceneBase& FirstScene() {
  auto scenes = Object::FindAll<ISceneBase>();
  if (scenes.empty()) throw std::logic_error("there is no scene to leave");
  return *scenes.front();
}

}  // namespace

Task<> SceneManager::LoadSceneAsync(Request request) {
  double startedAt = Time::SinceStart();
  {
    auto block = InputBlockController::BlockWithUsing();
    co_await Until([] { return !_isLoading; });
  }
  if (!_currentScene) _currentScene = FirstScene();
  // Taken now, because the move unloads this scene.
  auto previous = _currentScene->sceneObject().Name();

  // The loader on the stack shares this request, so changes made to it after the load also hold
  // for coming back.
  auto shared = std::make_shared<Request>(std::move(request));
  co_await LoadProcess(shared);
  LogMove(previous, startedAt);

  if (shared->presenter == lobbyPresenter) {
    ClearStack();
    // Coming back to the lobby does not repeat this visit's initializer; an initializerForBack is
    // still used.
    shared->initializer = {};
    BattleExit();
  }
  if (!shared->inGameDontStack && !_currentScene->DontAddStack()) {
    auto comeBack = [shared] {
      if (shared->initializerForBack) shared->initializer = shared->initializerForBack;
      shared->isShowLoading = true;  // also where another sign stood the first time
      return LoadProcess(shared);
    };
    _sceneLoaderStack.push_back({shared->presenter, comeBack});
  }
  if (_isBattleResult && _popupResult) _popupResult->Host().SetActive(false);
}

Task<> SceneManager::LoadProcess(std::shared_ptr<Request> request) {
  // Loaders from the stack come here directly, so the wait is needed here too. Nothing is awaited
  // between it and setting the flag.
  co_await Until([] { return !_isLoading; });
  _isLoading = true;
  // A handler can't contain co_await, so the exception is kept and the clean-up is done after it.
  std::exception_ptr error;
  {
    auto block = InputBlockController::BlockWithUsing();
    try {
      co_await SwitchTo(request);
    } catch (...) {
      error = std::current_exception();
    }
    // Cleared before FinishSceneInLoadAsync below: a scene that awaits another move from there
    // would otherwise wait for itself.
    _isLoading = false;
  }
  if (error && PopupManager::Current()) PopupManager::Current()->ShowLoading(false);
  BeginStay();
  if (_currentScene) co_await _currentScene->FinishSceneInLoadAsync();
  if (error) std::rethrow_exception(error);
}

Task<> SceneManager::SwitchTo(std::shared_ptr<Request> request) {
  if (_currentScene) co_await _currentScene->StartSceneOutLoadAsync();
  if (PopupManager::Current()) PopupManager::Current()->ShowLoading(request->isShowLoading);
  LogTrace("OnLoadSceneAsync start");
  auto* scene = co_await LoadSceneFileAsync(request->presenter);
  co_await OnLoadSceneAsync(scene, request->initializer);
}

Task<> SceneManager::OnLoadSceneAsync(ISceneBase* loaded, Initializer initializer) {
  Ptr<ISceneBase> scene = loaded;
  std::exception_ptr error;
  try {
    LogTrace("scene.InitializeAsync()");
    co_await scene->InitializeAsync();
    LogTrace("initializer()");
    if (initializer) co_await initializer(*scene);
    // This compares the scene object's name, not the presenter's.
    if (scene->sceneObject().Name() == lobbyScene) co_await Until(AreAtlasesLoaded);
    co_await Until(&Texture::AreAllThere);
    // Both tasks exist before either is awaited, so that opening and closing can overlap.
    auto opened = scene->OpenAsync();
    auto closed = _currentScene ? _currentScene->CloseAsync() : Task<>::FromResult();
    co_await WhenAll(opened, closed);
  } catch (...) {
    error = std::current_exception();
  }
  if (error) {
    // The old scene stays; two at once would answer the same touches.
    if (_currentScene && scene) co_await UnloadSceneFileAsync(scene.Get());
    std::rethrow_exception(error);
  }
  scene->SetInitialized(true);
  // From here on an error no longer brings the old scene back.
  if (_currentScene) co_await UnloadSceneFileAsync(_currentScene.Get());
  _currentScene = scene;
  BeginStay();
  co_await scene->FinishOpenAsync();
  if (PopupManager::Current()) PopupManager::Current()->ShowLoading(false);
}

void SceneManager::BeginStay() {
  // A stay that still runs is kept. A successful move calls this twice, here and in LoadProcess,
  // and begins just one.
  if (Stay().IsOver()) _stay.Renew();
}

Task<> SceneManager::OpenOnItsOwnAsync(ISceneBase* scene, Initializer initializer) {
  auto request = std::make_shared<Request>(std::string(scene->GetClass().name), initializer);
  co_await OnLoadSceneAsync(scene, initializer);
  _sceneLoaderStack.push_back({request->presenter, [request] { return LoadProcess(request); }});
}

Task<> SceneManager::BackAsync() {
  // With three entries two remain. With one the result is 0, and with none it wraps around to the
  // largest size_t; BackTo refuses both.
  return BackTo([] { return _sceneLoaderStack.size() - 1; });
}

Task<> SceneManager::BackNoRepeatAsync(bool DontPopup) {
  return BackTo([DontPopup] {
    // For entries A, B, B the answer is 1, so A opens. With DontPopup the count stays whole and
    // the top entry itself is opened.
    size_t count = _sceneLoaderStack.size();
    if (DontPopup || count == 0) return count;
    auto left = _sceneLoaderStack.back().presenter;
    while (count > 0 && _sceneLoaderStack[count - 1].presenter == left) --count;
    return count;
  });
}

Task<> SceneManager::BackToAsync(std::string presenter) {
  return BackTo([presenter] {
    // The search starts below the top, so asking for the top's own presenter finds an older entry.
    // Looking for A in A, B, C gives 1.
    size_t count = _sceneLoaderStack.empty() ? 0 : _sceneLoaderStack.size() - 1;
    while (count > 0 && _sceneLoaderStack[count - 1].presenter != presenter) --count;
    return count;
  });
}

// `findEntry` says how many entries remain; the newest of them is opened again. Nothing is dropped before it
// is known that there is one, or when it can't be opened.
Task<> SceneManager::BackTo(std::function<size_t()> findEntry) {
  double startedAt = Time::SinceStart();
  auto block = InputBlockController::BlockWithUsing();
  Ptr<ISceneBase> asking = _currentScene;
  co_await Until([] { return !_isLoading; });
  // Counted after the wait, since the move that ran until then may have changed the stack.
  auto remaining = findEntry();
  if (remaining == 0 && _currentScene != asking) co_return;  // a move to the lobby has come first
  if (remaining == 0 || remaining > _sceneLoaderStack.size())
    throw std::logic_error("there is no scene to go back to");
  Ptr<ISceneBase> left = _currentScene;
  auto previous = left ? left->sceneObject().Name() : std::string();
  try {
    if (left) co_await left->StartSceneOutLoadAsync();
  } catch (...) {
    BeginStay();
    if (left) left->FinishSceneInLoadAsync().Forget();
    throw;
  }
  if (_isLoading || _currentScene != left) co_return;  // leaving has set off another move

  auto before = _sceneLoaderStack;
  _sceneLoaderStack.resize(remaining);
  // A copy, because the stack may be changed while the loader runs.
  auto loader = _sceneLoaderStack.back().loader;
  try {
    co_await loader();
  } catch (...) {
    // Once the left scene is no longer current, the shortened stack is kept.
    if (left && _currentScene == left) _sceneLoaderStack = before;
    throw;
  }
  LogMove(previous, startedAt);
}

void SceneManager::RemoveStackToScene(std::string_view sceneName) {
  // The argument is compared with presenter names, so "ScLobbyPresenter" matches and "ScLobby"
  // does not. It stops at the first other entry.
  while (!_sceneLoaderStack.empty() && _sceneLoaderStack.back().presenter == sceneName)
    _sceneLoaderStack.pop_back();
}

void SceneManager::DiscardCurrentScene() {
  if (!_sceneLoaderStack.empty()) _sceneLoaderStack.pop_back();
}

void SceneManager::LogMove(std::string_view previous, double startedAt) {
  // Cuts the time to thousandths: 1.2345 becomes 1.234.
  LogInfo("===== {0} => {1} : {2}", previous, _currentScene->sceneObject().Name(),
          static_cast<float>(std::floor((Time::SinceStart() - startedAt) * 1000) * 0.001));
}

void SceneManager::BattleResultTeamEdit(PopupBase& resultPopup) {
  _popupResult = resultPopup;
  _isBattleResult = true;
  // Also the index of the first entry that is pushed from now on.
  _entriesBelowResult = _sceneLoaderStack.size();
}

size_t SceneManager::EndOfResultScreen() {
  // With 2 entries below and the stack A, B, C, C, D the end is 4. IsBattleResult is then false
  // because of D, and BattleExit removes both C and leaves A, B, D.
  size_t end = _entriesBelowResult;
  while (end < _sceneLoaderStack.size() &&
         _sceneLoaderStack[end].presenter == _sceneLoaderStack[_entriesBelowResult].presenter)
    ++end;
  return end;
}

bool SceneManager::IsBattleResult() {
  return _isBattleResult && EndOfResultScreen() >= _sceneLoaderStack.size();
}

void SceneManager::BattleExit() {
  // After a move to the lobby the stack is already empty, and just the flag and the popup remain
  // to be cleared.
  if (_isBattleResult && _entriesBelowResult < _sceneLoaderStack.size()) {
    auto entries = _sceneLoaderStack.begin();
    _sceneLoaderStack.erase(entries + static_cast<std::ptrdiff_t>(_entriesBelowResult),
                            entries + static_cast<std::ptrdiff_t>(EndOfResultScreen()));
  }
  _isBattleResult = false;
  if (_popupResult) PopupManager::Current()->RemovePopup(*_popupResult);
  _popupResult = nullptr;
}

void SceneManager::Reset() {
  _currentScene = nullptr;
  _sceneLoaderStack.clear();
  _isLoading = _isBattleResult = false;
  _stay.Renew();
  _popupResult = nullptr;
}

}  // namespace Tarsel
