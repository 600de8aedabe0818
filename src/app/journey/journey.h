#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// A text that plays the game as a player would, one step a line:
//
//   # comment
//   expect scene ScTitle within 30  # "expect no …" for the opposite
//   expect popup PopupShop
//   expect text "Hello"
//   expect event battle_start       # that analytics or another outside service was told
//   tap screen                      # its middle
//   tap StartButton                 # in the newest popup or the scene, by its name
//   tap "Start Game"                # or by the text it shows
//   drag HeroList 0 600             # from its middle, so far to the right and up; also: drag screen …
//   steer 0 150 1.5                 # the stick of a battle, so far to the right and up, for so many seconds
//   battle 10011                    # enters that world at once
//   type "Luna"
//   key back
//   adverts Closed                  # how they end from now on: Rewarded, Closed or Failed
//   payments fail                   # or succeed
//   wait 1.5
//   picture lobby.png
//   server Maintenance true         # troubles of the sandbox's server; "server well" ends them
//
// An expectation, and a tap whose element isn't there yet or is covered, waits for 10 seconds of game time or
// what "within" says.
class Journey {
 public:
  // Pictures go to `pictureFolder`. Throws std::invalid_argument, which names the line.
  explicit Journey(std::string_view text, std::string pictureFolder = ".");

  // Throws std::runtime_error when something did not come true: it says what, and what was on the screen.
  Task<> PlayAsync();
  // The line being played, also for another thread.
  int Line() const { return _line; }

 private:
  struct Step {
    int line = 0;
    std::string text;  // as written
    std::vector<std::string> words;
    double within = 10;
    const std::string& Word(size_t index) const { return words.at(index); }
  };
  static Step Read(int line, std::string_view text);
  static void Check(const Step& step);

  Task<> PlayStep(const Step* step);
  Task<> Expect(const Step* step);
  Task<> TroubleServer(const Step* step);
  Task<> TouchAsync(const Step* step, glm::vec2 way);
  Task<> Steer(const Step* step);
  // Until it holds; fails when its time is over.
  Task<> WaitFor(const Step* step, std::function<bool()> condition);

  std::vector<Step> _steps;
  std::string _pictureFolder;
  std::atomic<int> _line = 0;
};

}  // namespace Korvane
