/*
 * Records films of tag skills during a battle, which must be under way when the step runs, since
 * the constructor reaches for its UI. The recorder outlasts the step: at each late frame it notes
 * heroes who have begun their skill and appends a picture to the films still running.
 */
#include <filesystem>
#include <fstream>

#include "app/journey/journey.h"
#include "app/journey/step.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas_group.h"

namespace Korvane {
namespace {

// What sandbox/film-tag-skills makes films of: NAME.rgb holds the pictures of a hero's tag skill one after the
// other, each of the square about the place where he begins it.
class TagSkillFilms {
 public:
  explicit TagSkillFilms(std::string folder) : _folder(std::move(folder)) {
    std::filesystem::create_directories(_folder);
    Screen::SetSize({720, 1280});
    BattleManager::Instance()->UI->Host().GetOrAdd<CanvasGroup>().alpha = 0;  // no stick, and no words
    _frames = EveryLateFrame().Subscribe([this] { TakeFrame(); });
  }

 private:
  // A film has about 52 pictures (15 × 3.5) of 540 × 540 × 3 = 874,800 bytes each.
  static constexpr int side = 540, picturesPerSecond = 15;
  static constexpr double length = 3.5;  // seconds
  struct Film {
    double begin;
    int top;  // of the square, in pixels
  };

  void TakeFrame() {
    auto battle = BattleManager::Instance();
    if (!battle || !battle->PlayerManager) return;
    double now = Time::Now(Clock::Unscaled);
    // Done before the check of the time, so a beginning is noted in its own frame and not at the
    // next picture. try_emplace keeps the first entry, so a second use of the skill starts no new
    // film.
    for (auto& hero : battle->PlayerManager->Heroes())
      if (hero && hero->IsPlayingTagSkill())
        _films.try_emplace(hero->DataHero->Master->Name, Film{now, TopAbout(hero->Position())});
    if (now < _next) return;
    // Counting on from the due time keeps the rhythm: due at 10.00 and taken at 10.02, the next is
    // due at 10.067. After a long stall at most 0.1 seconds are caught up.
    _next = std::max(_next, now - 0.1) + 1.0 / picturesPerSecond;
    for (auto& [name, film] : _films)
      if (now < film.begin + length) AddPicture(_folder + "/" + name + ".rgb", film.top);
  }

  static int TopAbout(glm::vec3 place) {
    auto screen = Screen::Size();
    // Turns a height counted from below into one from the top. With a middle of 800 the square
    // begins at 800 - 324 = 476; with 200 it is held at 0.
    float middle = screen.y - BattleManager::Instance()->Util->WorldToUIPosition(place).y;
    return static_cast<int>(std::clamp(middle - side * 0.6f, 0.0f, screen.y - side));
  }

  static void AddPicture(const std::string& file, int top) {
    auto picture = Screen::Capture();
    std::string bytes;
    int left = (picture->Width() - side) / 2;
    for (int y = top; y < top + side; ++y)
      for (int x = left; x < left + side; ++x)
        bytes.append(reinterpret_cast<const char*>(picture->Row(y)[x].data()), 3);
    std::ofstream(file, std::ios::binary | std::ios::app) << bytes;
  }

  std::string _folder;
  std::map<std::string, Film> _films;  // by the heroes' names
  double _next = 0;
  // Declared last, so it is destroyed first, before the films it writes to.
  ScopedSubscription _frames;
};
std::unique_ptr<TagSkillFilms> films;

[[maybe_unused]] const bool filmSteps =
    AddSteps({{"film tag skills", AtOnce([](const Step& step) {
                 films = std::make_unique<TagSkillFilms>(step.journey->PictureFolder());
               })}});

}  // namespace
}  // namespace Korvane
