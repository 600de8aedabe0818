/*
 * Loads popups from templates, hangs them below the root of their layer and tracks the open ones
 * in _caches, newest last. InitializeAsync has to finish first, since CreateAsync uses the roots
 * it loads. Wire ties each popup back to the manager: once shown it turns the loading picture off,
 * once hidden it goes through RemovePopup, which drops it from _caches and destroys it. The
 * standard dialogs are built on CreateAsync, and the error dialogs add a guard against showing the
 * same one twice.
 */
#include "framework/presentation/popup/popup_manager.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/network/base_request.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_system.h"
#include "framework/presentation/popup/toast_message.h"
#include "framework/presentation/scene/scene_manager.h"
#include "framework/upward.h"

namespace Tarsel {
namespace {

constexpr std::string_view popupFolder = "Prefabs/UI/Popup/";
PopupManager* current = nullptr;

}  // namespace

PopupManager* PopupManager::Current() { return current; }

PopupManager::PopupManager(std::shared_ptr<IAssetLoader> assetLoader) : _assetLoader(std::move(assetLoader)) {
  current = this;
}

PopupManager::~PopupManager() {
  // If a newer manager has taken over, the end of the older one must not clear it.
  if (current == this) current = nullptr;
}

std::shared_ptr<IAssetLoader> PopupManager::PopupLoader() const {
  // Chosen anew at each call, so a loader set later is used from the next popup on. Roots and
  // parts keep to _assetLoader.
  return AssetServices::Loader ? AssetServices::Loader : _assetLoader;
}

Task<Object*> PopupManager::LoadCopyAsync(std::string path, Object* parent) {
  Ptr<Object> place = parent;
  auto original = co_await _assetLoader->LoadAsync<Template>(path);
  if (!original) {
    LogError("Prefab not found : {}", path);
    co_return nullptr;
  }
  auto& copy = Instantiate(*original, place.Get());
  if (!place) Scenes::KeepAcrossLoads(copy);
  co_return &copy;
}

Task<PopupRoot*> PopupManager::LoadRootAsync(std::string name) {
  auto* root = co_await LoadCopyAsync(std::string(popupFolder) + name, nullptr);
  if (!root || !root->Get<PopupRoot>()) throw std::runtime_error("the popups have no " + name);
  co_return root->Get<PopupRoot>();
}

// The roots come first because the loading picture and the connecting sign hang below two of them.
// A missing root throws; a missing loading picture is only logged, and ShowLoading then does
// nothing.
Task<> PopupManager::InitializeAsync() {
  auto folder = std::string(popupFolder);
  _popupRoot = co_await LoadRootAsync("PopupRoot");
  _upperRoot = co_await LoadRootAsync("UpperRoot");
  _systemRoot = co_await LoadRootAsync("SystemRoot");
  _loading = co_await LoadCopyAsync(folder + "LocalLoading", &_upperRoot->_contentsRoot->Host());
  if (_loading) _loading->SetActive(false);
  co_await LoadCopyAsync("Connecting", &_systemRoot->_contentsRoot->Host());
  _touchRoot = co_await LoadCopyAsync(folder + "TouchRoot", nullptr);
}

PopupRoot* PopupManager::RootFor(PopupLayer layer, PopupRoot* customRoot) const {
  switch (layer) {
    case PopupLayer::Upper:
      return _upperRoot.Get();
    case PopupLayer::System:
      return _systemRoot.Get();
    case PopupLayer::Custom:
      return customRoot;
    default:
      return _popupRoot.Get();
  }
}

void PopupManager::Wire(PopupBase& popup, PopupRoot* root) {
  popup.Initialize(*this, root);
  popup.OnShowComplete.Subscribe([this] { ShowLoading(false); });
  // The handle guards against a popup that is already gone when the event arrives.
  popup.OnHideComplete.Subscribe([this, handle = Ptr<PopupBase>(popup)] {
    if (handle) RemovePopup(*handle);
  });
}

Task<PopupBase*> PopupManager::CreateAsync(std::string typeName, bool isShowLoading, PopupRoot* customRoot) {
  // A custom root may be destroyed during the load; the handle then turns null instead of
  // dangling.
  Ptr<PopupRoot> custom = customRoot;
  auto block = InputBlockController::BlockWithUsing();
  ShowLoading(isShowLoading);
  Shared<Template> original;
  auto path = std::string(popupFolder) + typeName;
  try {
    original = co_await PopupLoader()->LoadAsync<Template>(path);
  } catch (...) {
    // No popup will come to turn the picture off through OnShowComplete, so each failing way out
    // does it itself.
    ShowLoading(false);
    throw;
  }
  // Without a template `copy` merely stands for the popup root's object, because a reference has
  // to refer to something. It must not be changed or destroyed then, hence the check of `original`
  // before DestroyNow.
  auto& copy =
      original ? InstantiateHidden(*original, &_popupRoot->_contentsRoot->Host()) : _popupRoot->Host();
  auto* popup = original ? copy.Get<PopupBase>() : nullptr;
  if (!popup) {
    LogError("Prefab not found : {}", path);
    if (original) copy.DestroyNow();
    ShowLoading(false);
    co_return nullptr;
  }

  auto* root = RootFor(popup->LayerRoot(), custom.Get());
  if (root && root != _popupRoot.Get()) copy.SetParent(&root->_contentsRoot->Host(), false);
  copy.GetOrAdd<Rectangle>().Stretch();
  copy.SetLocalScale(1);
  copy.SetLocalPosition(glm::vec3(0));
  copy.SetAsLastSibling();
  Wire(*popup, root);

  auto kind = popup->ReplacesKind();
  // Searched before the new popup is added, or it would find itself. An empty kind matches
  // nothing.
  auto older = std::find_if(_caches.begin(), _caches.end(), [&](auto& open) {
    return !kind.empty() && open && open->ReplacesKind() == kind;
  });
  // Copied out as a handle, since emplace_back may move the vector's storage and leave `older`
  // invalid.
  Ptr<PopupBase> replaced = older == _caches.end() ? nullptr : *older;
  _caches.emplace_back(popup);
  if (replaced) replaced->ForceClose();
  co_return popup;
}

Task<PopupBase*> PopupManager::CreateLoadingRoomAsync() {
  auto block = InputBlockController::BlockWithUsing();
  auto path = std::string(popupFolder) + "LoadingRoom";
  auto original = co_await PopupLoader()->LoadAsync<Template>(path);
  auto* copy = original ? &InstantiateHidden(*original) : nullptr;
  auto* popup = copy ? copy->Get<PopupBase>() : nullptr;
  if (!popup) {
    LogError("Prefab not found : {}", path);
    if (copy) copy->DestroyNow();
    co_return nullptr;
  }
  Scenes::KeepAcrossLoads(*copy);
  // Wired like the others but never put into _caches, so neither the back key nor CloseAllPopup
  // reaches it.
  Wire(*popup, nullptr);
  co_return popup;
}

void PopupManager::RemovePopup(PopupBase& popup) {
  // A popup that was never shown has not published OnShowComplete, so its loading picture may
  // still be on. During a scene change the picture is left as it is.
  if (!popup.WasShown() && !SceneManager::IsLoading()) ShowLoading(false);
  std::erase_if(_caches, [&](auto& open) { return !open || open == &popup; });
  // Last, because `popup` refers to a destroyed object from here on.
  popup.Host().DestroyNow();
}

void PopupManager::CloseAllPopup() {
  // Works on a copy: a popup that closes takes itself out of _caches through RemovePopup, which
  // would upset the iteration.
  auto open = _caches;
  for (auto popup = open.rbegin(); popup != open.rend(); ++popup)
    if (*popup) (*popup)->ForceClose();
}

bool PopupManager::IsUsingPopupRoot() const { return _popupRoot->_contentsRoot->Host().ChildCount() > 0; }

bool PopupManager::IsEnableClose() {
  // Destroyed popups go first, so that back() below is a live one.
  std::erase_if(_caches, [](auto& open) { return !open; });
  if (_caches.empty()) return false;
  auto& newest = *_caches.back();
  // True without closing anything: the key counts as used and goes no further.
  if (newest.DisableBackKey() || newest.BackKeyLock()) return true;
  if (!newest.Host().ActiveSelf()) return false;
  newest.ClosePopupBackKey().Forget();
  return true;
}

void PopupManager::ShowLoading(bool isShowLoading) {
  // Only switching on can be refused; switching off works during a request too.
  if (!_loading || (isShowLoading && BaseRequest::IsConnecting())) return;
  _loading->SetActive(isShowLoading);
}

bool PopupManager::IsShowLoading() const { return _loading && _loading->ActiveSelf(); }

// ── Standard dialogs ──

namespace {

std::string OrText(const std::string& text, const std::string& key) {
  return text.empty() ? LocalizeText(key) : text;
}

Task<int> ShowSystemAsync(PopupSystem* dialog, PopupManager::Texts texts, bool hasNo) {
  // This is no coroutine, so a missing dialog throws at the call itself, not when the task is
  // awaited.
  if (!dialog) throw std::runtime_error("there is no dialog to show");
  dialog->SetDisableBackKey(texts.isFinal);
  auto title = OrText(texts.title, "SYSTEM_POPUP_TITLE_DEFAULT");
  if (!hasNo) return dialog->ShowAsync(title, texts.desc, OrText(texts.yes, "SYSTEM_POPUP_CONFIRM"));
  return dialog->ShowAsync(title, texts.desc, OrText(texts.yes, "SYSTEM_POPUP_YES"),
                           OrText(texts.no, "SYSTEM_POPUP_NO"));
}

}  // namespace

Task<> PopupManager::ShowOkAsync(Texts texts) {
  co_await ShowSystemAsync(co_await CreateAsync<PopupSystem>(), texts, false);
}

Task<bool> PopupManager::ShowYesNoAsync(Texts texts) {
  // Any id other than 1 counts as no, including the -1 of the back key or a forced close.
  co_return co_await ShowSystemAsync(co_await CreateAsync<PopupSystem>(), texts, true) == 1;
}

Task<> PopupManager::ShowErrorAsync(std::string title, std::string message) {
  constexpr auto name = "Error Internet";
  if (co_await _sync.WaitUnlock(name)) co_return;
  // Held until this coroutine ends, which is after the connection is back and not when the player
  // closes the dialog.
  ScopedSubscription lock = _sync.Lock(name);
  Ptr<PopupSystem> dialog = co_await CreateAsync<PopupSystem>();
  // Not awaited, because the connection decides when this ends, not the player's tap.
  ShowSystemAsync(dialog.Get(), {.title = title, .desc = message}, false).Forget();
  co_await Until([] { return Device::Reachable().Value() == Reachability::Verified; });
  // The handle is null if the player has closed the dialog meanwhile.
  if (dialog) dialog->ForceClose();
}

Task<> PopupManager::ShowErrorAsync(Texts texts, uint32_t errorCode) {
  co_await AskOnceAsync(std::move(texts), errorCode, false);
}

Task<bool> PopupManager::AskErrorAsync(Texts texts, uint32_t errorCode) {
  return AskOnceAsync(std::move(texts), errorCode, true);
}

Task<bool> PopupManager::AskOnceAsync(Texts texts, uint32_t errorCode, bool hasNo) {
  auto& answer = _errorAnswers[errorCode];
  // A new dialog starts only if none has run for this code or the last one is finished. Two calls
  // with code 7 while it is open give one dialog with the first caller's texts, and both get its
  // answer.
  if (!answer || answer.Done())
    answer = Launch(
        [](PopupManager* self, Texts shown, bool withNo) -> Task<bool> {
          // Everything comes in as parameters, which a coroutine copies into its own frame.
          // Captures would stay in the lambda object, which is gone before the dialog is answered.
          co_return co_await ShowSystemAsync(co_await self->CreateAsync<PopupSystem>(), shown, withNo) == 1;
        },
        this, std::move(texts), hasNo);
  // A later call may put a new task into the map's slot, so each waiter keeps its own copy.
  auto shared = answer;
  co_return co_await shared;
}

Task<> PopupManager::ShowToastMessageAsync(std::string key, TextArguments param) {
  // Passes false so that a passing line of text does not bring up the loading picture.
  auto* toast = co_await CreateAsync<ToastMessage>(false);
  if (toast) co_await toast->ShowAsync(FormatText(LocalizeText(key), param));
}

}  // namespace Tarsel
