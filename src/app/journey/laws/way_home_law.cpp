#include <fmt/ranges.h>

#include "app/journey/laws/law.h"
#include "app/journey/screen_reader.h"
#include "common/navigation/scene_request.h"
#include "common/presenter/scene_presenter_base.h"
#include "framework/presentation/scene/scene_manager.h"
#include "ui/menu/common_menu_view.h"

namespace Korvane {
namespace {

// What is wrong with the way home from there; empty for nothing.
std::string FaultOf(const ScenePresenterBase& screen) {
  std::vector<std::string> way;
  for (auto& entry : SceneManager::WayBack()) way.push_back(entry.presenter);
  auto tell = [&](std::string_view fault) {
    return fmt::format("{}: {} (the way back is {})", screen.Host().Name(), fault, fmt::join(way, " "));
  };
  // A new player's first hour leads from the title to the lobby, and no way back out of it.
  if (std::ranges::find(way, PresenterOf(E_Scene::ScTitle)) != way.end()) return {};
  if (way.empty() || way.front() != PresenterOf(E_Scene::ScLobby))
    return tell("Back doesn't end in the lobby");
  // A summon's result leads to the newest entry.
  bool isOnTheWay = way.back() == screen.GetClass().name;
  if (!isOnTheWay && !screen.DontAddStack()) return tell("Back passes over the screen before");
  bool isMenuShown = std::ranges::any_of(Object::FindAll<CommonMenuView>(),
                                         [](auto* menu) { return menu->Host().ActiveInTree(); });
  if (isMenuShown != screen.EnableCommonMenu()) return tell(isMenuShown ? "a menu bar" : "no menu bar");
  return {};
}

// Wherever the player comes to rest, "Back" leads to another screen and in the end to the lobby, and the menus are
// those of the screen.
class WayHomeLaw final : public Law {
  void Watch() override {
    constexpr int settledFrames = 10;
    auto* screen = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene());
    bool isResting = screen && !IsAtStart() && !IsScene("ScBattle") && IsAtRest() && !screen->IsLeaving();
    _restingFrames = isResting ? _restingFrames + 1 : 0;
    if (_restingFrames != settledFrames) return;
    auto fault = FaultOf(*screen);
    if (!fault.empty() && std::exchange(_lastBreach, fault) != fault) Report(fault);
  }

  int _restingFrames = 0;
  std::string _lastBreach;
};

[[maybe_unused]] const bool wayHomeLaw = AddLaw<WayHomeLaw>();

}  // namespace
}  // namespace Korvane
