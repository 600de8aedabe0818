#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/enums/common_enums.h"
#include "data/rewards/reward_base.h"
#include "framework/data/util/date_time.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/world_masters.h"

namespace Korvane {

struct DataEvent;
struct GachaModel;
class UserCharacterModel;
class UserDataModel;
class UserEquipModel;
struct InvasionData;
struct MaterialData;
struct ZedizevData;
enum class GachaEnableType : int;

// A scene that is told something when it has loaded. Presenters derive it through ScenePresenter.
template <class... Args>
class OpenedWith {
 public:
  virtual ~OpenedWith() = default;
  virtual Task<> InitializeAsync(Args... args) = 0;
};

// What each scene is opened with; nothing for those that aren't listed. Both the move and the presenter are
// held to it by the compiler.
template <E_Scene>
struct SceneArguments {
  using Opened = OpenedWith<>;
};
#define SCENE_ARGUMENTS(scene, ...)         \
  template <>                               \
  struct SceneArguments<E_Scene::scene> {   \
    using Opened = OpenedWith<__VA_ARGS__>; \
  }

SCENE_ARGUMENTS(ScLobby, std::vector<Reward>);          // told only on the way from a story
SCENE_ARGUMENTS(ScEventContents, std::vector<Reward>);  // told only on the way from a story
SCENE_ARGUMENTS(ScDownload, uint32_t, uint32_t);        // versions of the tables and of the bundles
SCENE_ARGUMENTS(ScDialogue, std::string);               // the script
SCENE_ARGUMENTS(ScGloomriftMain, int);                  // the world
SCENE_ARGUMENTS(ScGloomriftReady, int);                 // the world
SCENE_ARGUMENTS(ScBattleReady, E_Scene, Row<WorldMaster>, Shared<UserCharacterModel>, E_EquipSlot);
SCENE_ARGUMENTS(ScSweepClear, E_Scene, Row<WorldMaster>);
SCENE_ARGUMENTS(ScAbadonReady, Shared<ZedizevData>);
SCENE_ARGUMENTS(ScMaterialReady, Shared<MaterialData>, DateTime);
SCENE_ARGUMENTS(ScEventInvasionReady, Shared<InvasionData>);
SCENE_ARGUMENTS(ScCharacter, int64_t);                       // the hero's unique id
SCENE_ARGUMENTS(ScCharacterInfo, int, std::vector<Reward>);  // the hero; what a story has paid, or nothing
SCENE_ARGUMENTS(ScCharacterInfoUIOff, int);                  // the hero
SCENE_ARGUMENTS(ScEquipCombine, Shared<UserEquipModel>);
SCENE_ARGUMENTS(ScConversion, Shared<UserEquipModel>);
SCENE_ARGUMENTS(ScSummonsCharacter, std::vector<Reward>, std::shared_ptr<UserDataModel>, std::vector<int>,
                Shared<GachaModel>, bool, GachaEnableType, int);  // last, how many were summoned
SCENE_ARGUMENTS(ScSummonsEquipment, std::vector<Reward>, std::vector<int>, Shared<GachaModel>, bool,
                GachaEnableType, int);  // the same
SCENE_ARGUMENTS(ScEventRevenantRegular, Shared<DataEvent>);
SCENE_ARGUMENTS(ScEventCombine, Shared<DataEvent>);
#undef SCENE_ARGUMENTS

// "ScLobbyPresenter".
std::string PresenterOf(E_Scene scene);
// For a scene that opens: whether the player comes back to it.
bool ComesBackTo(E_Scene scene);

// A move to a scene with its arguments. SceneMove has the usual ones ready.
//
//   SceneRequest<E_Scene::ScCharacter>(hero->Uid).Unstacked().Start();
template <E_Scene Destination, class = typename SceneArguments<Destination>::Opened>
class SceneRequest;

template <E_Scene Destination, class... Args>
class SceneRequest<Destination, OpenedWith<Args...>> {
 public:
  explicit SceneRequest(Args... args) {
    if constexpr (sizeof...(Args) > 0) _request.initializer = Telling(std::move(args)...);
  }

  // What the scene is told when the player comes back to it; otherwise the same again.
  SceneRequest& OnTheWayBack(Args... args) {
    _request.initializerForBack = Telling(std::move(args)...);
    return *this;
  }
  // Then it is told only this, or nothing.
  template <class... Others>
  SceneRequest& OnTheWayBackOnly(Others... args) {
    _request.initializerForBack = [args...](ISceneBase& scene) {
      if constexpr (sizeof...(Others) == 0)
        return Task<>::FromResult();
      else
        return dynamic_cast<OpenedWith<Others...>&>(scene).InitializeAsync(args...);
    };
    return *this;
  }
  // The way back passes over it.
  SceneRequest& Unstacked(bool isUnstacked = true) {
    _request.inGameDontStack = isUnstacked;
    return *this;
  }
  SceneRequest& WithoutLoadingSign() {
    _request.isShowLoading = false;
    return *this;
  }

  Task<> LoadAsync() const { return SceneManager::LoadSceneAsync(_request); }
  // Comes to nothing for a player who is on his way to another scene.
  void Start() const {
    if (!SceneManager::Stay().IsOver()) LoadAsync().Forget();
  }
  // For a scene in which the player has gone on to something else: from now on the way back to it leads there.
  void ReplaceWayBack() const {
    auto way = SceneManager::WayBack();
    if (way.empty() || way.back().presenter != _request.presenter) return;
    way.back().loader = [request = SceneRequest(*this).Unstacked()] { return request.LoadAsync(); };
    SceneManager::RestoreWayBack(std::move(way));
  }

 private:
  static SceneManager::Initializer Telling(Args... args) {
    return [args...](ISceneBase& scene) {
      auto* opened = dynamic_cast<OpenedWith<Args...>*>(&scene);
      if (!opened) throw std::logic_error(PresenterOf(Destination) + " takes other arguments");
      return opened->InitializeAsync(args...);
    };
  }

  SceneManager::Request _request{.presenter = PresenterOf(Destination)};
};

}  // namespace Korvane
