#pragma once

#include "engine/figures/figure_body.h"
#include "engine/ui/graphic.h"

namespace engine {

// A figure of the interface with animations by name, on numbered tracks that play together. Until there are
// skeletons of its own art it draws the figure that its name stands for, which knows every animation: it does
// what the name on track 0 says.
//
//   skeleton->SetAnimation(0, "Idle_1", true);
//   skeleton->SetAnimation(1, "Smile", false).Completed.Subscribe(…);
class SkeletonGraphic : public Graphic {
  COMPONENT(SkeletonGraphic, Graphic)
  SETTINGS((std::string, skeleton), (std::string, startingAnimation), (bool, startingLoop, true),
           (float, timeScale, 1.0f), (bool, unscaledTime))
 public:
  struct Entry {
    std::string Animation;
    bool Loop = false;
    float Duration = 1;
    float Time = 0;
    OneShot<Unit> Completed;  // one that loops never says it
  };
  // In place of what the track plays and of all that waits there.
  Entry& SetAnimation(int track, const std::string& name, bool loop);
  // After it; at once where nothing plays.
  Entry& AddAnimation(int track, const std::string& name, bool loop);
  void ClearTracks() { _tracks.clear(); }
  // Null where nothing plays. A finished one stays until another comes.
  const Entry* Current(int track) const;
  static float DurationOf(std::string_view animation);
  // As at first.
  void Initialize();

  void Draw(Painter& painter) override;
  glm::vec2 PreferredSize() const override { return {560, 1000}; }

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  std::map<int, std::vector<std::shared_ptr<Entry>>> _tracks;  // what plays, then what waits
};

}  // namespace engine
