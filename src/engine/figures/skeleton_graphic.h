#pragma once

#include "engine/anim/clip.h"
#include "engine/ui/graphic.h"

namespace engine {

// A 2D character of the interface that moves by named animations, on tracks that play at the same time: its
// body on 0, its face on 1. Its art are images below its object and the clips that move them; without clips
// it draws a plain figure that knows every animation.
class SkeletonGraphic : public Graphic {
  COMPONENT(SkeletonGraphic, Graphic)
  SETTINGS((std::vector<AssetLink<Clip>>, animations), (std::string, look),  // a name for FigureLook::Of
           (float, timeScale, 1.0f))
 public:
  // From its beginning, in place of what the track plays. One that doesn't loop stays at its end and then
  // calls `onComplete`, unless it was replaced before.
  void SetAnimation(int track, std::string animation, bool loop, std::function<void()> onComplete = {});
  // Empty for none.
  const std::string& AnimationOn(int track) const;
  float DurationOf(std::string_view animation) const;
  void ClearTracks() { _tracks.clear(); }

  void Draw(Painter& painter) override;

 protected:
  void OnLateFrame() override;

 private:
  struct Track {
    std::string animation;
    bool loop = false;
    float time = 0;
    std::function<void()> onComplete;
    std::optional<BoundClip> clip;
  };
  std::shared_ptr<Clip> FindClip(std::string_view animation) const;

  std::map<int, Track> _tracks;
};

}  // namespace engine
