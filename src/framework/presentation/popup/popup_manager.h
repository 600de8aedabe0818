#pragma once

#include "framework/data/assets/asset_loader.h"
#include "framework/data/util/sync_object.h"
#include "framework/data/util/text_format.h"
#include "framework/presentation/popup/popup_base.h"

namespace Tarsel {

// Makes every popup, keeps the open ones in order, and answers the back key for them.
class PopupManager {
 public:
  // The loader has the roots and parts; popups may also come from what was downloaded.
  explicit PopupManager(std::shared_ptr<IAssetLoader> assetLoader);
  ~PopupManager();
  // The application's; null before start-up.
  static PopupManager* Current();

  // No popup before this is done.
  Task<> InitializeAsync();
  const std::shared_ptr<IAssetLoader>& AssetLoader() const { return _assetLoader; }

  // A new popup, hidden: its own ShowAsync shows it. Null, with a line in the log, where it has no template.
  template <class T>
  Task<T*> CreateAsync(bool isShowLoading = true, PopupRoot* customRoot = nullptr) {
    co_return static_cast<T*>(co_await CreateAsync(std::string(T::Class().name), isShowLoading, customRoot));
  }
  Task<PopupBase*> CreateAsync(std::string typeName, bool isShowLoading = true,
                               PopupRoot* customRoot = nullptr);
  // One that is not among the open popups; its owner removes it.
  Task<PopupBase*> CreateLoadingRoomAsync();
  // The loading sign of one that was never shown goes with it.
  void RemovePopup(PopupBase& popup);
  // The newest first. Each closes by its own way out, unless it is blocked.
  void CloseAllPopup();

  bool IsOpenedPopup() const { return !_caches.empty(); }
  const std::vector<Ptr<PopupBase>>& OpenPopups() const { return _caches; }  // the newest last
  bool IsUsingPopupRoot() const;
  // Tells what a touch hits among the ordinary popups.
  Canvas* PopupRaycaster() const { return _popupRoot ? _popupRoot->_canvas.Get() : nullptr; }
  // The back key: true when a popup took it.
  bool IsEnableClose();

  // The loading picture and the sign of a slow request never cover each other: the first one stays.
  void ShowLoading(bool isShowLoading);
  bool IsShowLoading() const;

  // ── Standard dialogs ──
  struct Texts {
    std::string title;  // empty: the usual one
    std::string desc;
    std::string yes;  // also OK
    std::string no;
    bool isFinal = false;  // "no" has to be tapped as well: the back key is no answer
  };
  Task<> ShowOkAsync(Texts texts);
  Task<> ShowOkAsync(std::string desc) { return ShowOkAsync({.desc = std::move(desc)}); }
  Task<bool> ShowYesNoAsync(Texts texts);
  Task<bool> ShowYesNoAsync(std::string desc) { return ShowYesNoAsync({.desc = std::move(desc)}); }

  // Goes by itself when the internet is back. There is no second one before, even if the player closes it.
  Task<> ShowErrorAsync(std::string title, std::string message);
  // One dialog for each code: who comes meanwhile waits for it and shares its answer.
  Task<> ShowErrorAsync(Texts texts, uint32_t errorCode);
  Task<bool> AskErrorAsync(Texts texts, uint32_t errorCode);

  // A line that goes by itself, and replaces the one before.
  void ShowToastMessage(std::string key, TextArguments param = {}) {
    ShowToastMessageAsync(std::move(key), std::move(param)).Forget();
  }
  Task<> ShowToastMessageAsync(std::string key, TextArguments param = {});

 private:
  Task<PopupRoot*> LoadRootAsync(std::string name);
  Task<Object*> LoadCopyAsync(std::string path, Object* parent);
  PopupRoot* RootFor(PopupLayer layer, PopupRoot* customRoot) const;
  void Wire(PopupBase& popup, PopupRoot* root);
  Task<bool> AskOnceAsync(Texts texts, uint32_t errorCode, bool hasNo);

  std::shared_ptr<IAssetLoader> PopupLoader() const;
  std::shared_ptr<IAssetLoader> _assetLoader;
  Ptr<PopupRoot> _popupRoot, _upperRoot, _systemRoot;
  Ptr<Object> _loading, _touchRoot;
  std::vector<Ptr<PopupBase>> _caches;
  SyncObject _sync;
  std::map<uint32_t, Task<bool>> _errorAnswers;
};

}  // namespace Tarsel
