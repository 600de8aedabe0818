#pragma once

#include <memory>
#include <string>

#include "framework/presentation/fader/screen_fader.h"
#include "framework/presentation/input/default_input_blocker.h"
#include "framework/presentation/popup/popup_manager.h"

namespace Korvane {

class MainMenuManager;
class MasterUpdater;

// The client's services that live as long as the process. Those with an Instance of their own aren't here.
struct App {
  // Makes them all, in their order. The entry scene awaits it before anything else; after a failure it may be
  // run again. What belongs to upper layers is put in there, so it is defined among the scenes.
  static Task<> InitializeAsync();
  // The menus around the scenes; only the first call makes them.
  static Task<> LoadMainMenuAsync();
  // The atlas provider, likewise.
  static Task<> SetAtlasLoader();

  // "1.8.0.b1271.dev2". A developer may store another beginning as "ForceVersion".
  static std::string Version();
  static bool IsNetVerified();

  inline static std::unique_ptr<PopupManager> Popup;
  inline static Ptr<Tarsel::ScreenFader> ScreenFader;
  inline static Ptr<Tarsel::LoadingScreenFaderBase> LoadingScreenFader;
  inline static Ptr<DefaultInputBlocker> InputBlocker;
  inline static std::shared_ptr<MainMenuManager> MainMenu;  // null at the title
  inline static Ptr<Object> AtlasLoader;
  inline static std::shared_ptr<Korvane::MasterUpdater> MasterUpdater;
};

}  // namespace Korvane
