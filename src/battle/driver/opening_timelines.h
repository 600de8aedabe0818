#pragma once

#include "engine/timeline/timeline_player.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

// Staged moments that bring their own player. Each stays hidden but while it plays.
namespace Korvane {

class GoCharacterBase;

// What happens as a stage begins.
class StartEventTimeLine final : public Component {
  COMPONENT(StartEventTimeLine, Component)
  SETTINGS((Ptr<TimelinePlayer>, _director))
 public:
  Task<> InitializeAsync();
  Task<> PlayAsync();

 private:
  bool _isInitialized = false;
};

// The entrance of a boss, whom it holds until its end.
class BossAppearTimeLine final : public Component {
  COMPONENT(BossAppearTimeLine, Component)
  SETTINGS((Ptr<TimelinePlayer>, _director), (Ptr<Object>, _characterRoot), (Ptr<Label>, _title),
           (bool, _bindCharacter, true))  // else the timeline has a figure of its own
 public:
  Task<> InitializeAsync(Ptr<GoCharacterBase> character);
  Task<> PlayAsync();

 private:
  void BindCharacter();
  void ReleaseCharacter();

  Ptr<GoCharacterBase> _character;
  glm::vec3 _originalScale{1};
  bool _isInitialized = false;
};

}  // namespace Korvane
