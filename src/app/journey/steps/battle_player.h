#pragma once

#include "app/journey/hands.h"
#include "app/journey/step.h"
#include "app/journey/steps/answers.h"
#include "app/journey/steps/careful_hero.h"
#include "app/journey/steps/run_check.h"

namespace Korvane {

// Starts a run in that world, and ends when the player can act in it.
Task<> EnterBattleAsync(int worldId, bool isPractice = false);
bool HasFightBegun();
// Answers what a battle asks without a popup: the choice of a room, the start of a trial. False for nothing.
Task<bool> AnswerBattleViewsAsync();

enum class Fighting {
  Auto,
  AutoWithTags,  // whenever the partner is ready
  Standing,      // the hero moves only when he can't hurt anybody from where he is
  Careful        // by hand, stepping aside from what comes, and with tags
};

// Plays a battle, and does by hand what auto battle leaves to the player.
class BattlePlayer {
 public:
  explicit BattlePlayer(Step step, Fighting fighting = Fighting::Auto);
  // Auto battle is again as the player had it.
  ~BattlePlayer();

  // The step fails when the battle stalls, or when its time is over.
  Task<> PlayUntilAsync(std::function<bool()> isDone);
  int WorldId() const { return _worldId; }
  // "cleared" or "lost"; empty before the result.
  const std::string& Outcome() const { return _outcome; }

 private:
  bool FightsByAuto() const { return _fighting == Fighting::Auto || _fighting == Fighting::AutoWithTags; }
  Task<> ActAsync();
  // Where the hero has to go, and auto battle doesn't.
  std::optional<glm::vec3> Errand();
  std::optional<glm::vec3> NextStepByHand();
  std::optional<glm::vec3> NextStepInFight();
  Task<> WalkToAsync(glm::vec3 goal);
  void NoteOutcome();
  void CheckProgress();

  Step _step;
  Fighting _fighting;
  CarefulHero _carefulHero;
  RunCheck _runCheck;
  Answers _answers{Answers::Aim::Victory};
  Hands::Stick _stick;
  bool _wasAutoBattle;
  glm::vec3 _ambush{0};  // for the dog
  double _ambushEnd = 0;
  double _strikeEnd = 0;  // until when the hero stands, in the first battle
  int _worldId = 0;
  std::string _outcome;
  std::string _progress;   // differs whenever the battle has moved on
  double _progressAt = 0;  // when it last did
};

}  // namespace Korvane
