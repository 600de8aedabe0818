#pragma once

#include "common/navigation/scene_move.h"

namespace Korvane {

class LoadingRoom;
struct SceneParam;

// The scene in which one room is played. Its presenter, which lies above, derives this.
class IBattleScene : public OpenedWith<std::shared_ptr<SceneParam>, Ptr<LoadingRoom>> {
 public:
  virtual Task<> StartGame() = 0;

  // Loads it anew for the run's current room, behind whatever covers the way. Where the room doesn't come the
  // player may try again; Cancelled when he leaves instead.
  static Task<Ptr<IBattleScene>> LoadAsync(std::shared_ptr<SceneParam> run, Ptr<LoadingRoom> loadingRoom,
                                           bool isShowLoading);
};

}  // namespace Korvane
