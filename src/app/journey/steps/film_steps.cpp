#include <filesystem>
#include <fstream>

#include "app/journey/journey.h"
#include "app/journey/step.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"

namespace Korvane {
namespace {

// What sandbox/film-tag-skills makes films of: NAME.rgb holds the pictures of a hero's tag skill one after the
// other, each of a square in the middle of the screen. Without the cut-in, whose words are in one language.
class TagSkillFilms {
 public:
  explicit TagSkillFilms(std::string folder) : _folder(std::move(folder)) {
    std::filesystem::create_directories(_folder);
    Screen::SetSize({720, 1280});
    _frames = EveryLateFrame().Subscribe([this] { TakeFrame(); });
  }

 private:
  static constexpr int side = 540, picturesPerSecond = 20;
  static constexpr double cutIn = 1, length = 3.5;  // seconds

  void TakeFrame() {
    auto battle = BattleManager::Instance();
    if (!battle || !battle->PlayerManager) return;
    double now = Time::Now(Clock::Unscaled);
    for (auto& hero : battle->PlayerManager->Heroes())
      if (hero && hero->IsPlayingTagSkill()) _begun.try_emplace(hero->DataHero->Master->Name, now);
    if (now < _next) return;
    _next = std::max(_next, now - 0.1) + 1.0 / picturesPerSecond;
    for (auto& [name, begin] : _begun)
      if (now >= begin + cutIn && now < begin + cutIn + length) AddPicture(_folder + "/" + name + ".rgb");
  }

  static void AddPicture(const std::string& file) {
    auto picture = Screen::Capture();
    std::string bytes;
    int left = (picture->Width() - side) / 2, top = (picture->Height() - side) / 2;
    for (int y = top; y < top + side; ++y)
      for (int x = left; x < left + side; ++x)
        bytes.append(reinterpret_cast<const char*>(picture->Row(y)[x].data()), 3);
    std::ofstream(file, std::ios::binary | std::ios::app) << bytes;
  }

  std::string _folder;
  std::map<std::string, double, std::less<>> _begun;  // by the heroes' names
  double _next = 0;
  ScopedSubscription _frames;
};
std::unique_ptr<TagSkillFilms> films;

[[maybe_unused]] const bool filmSteps =
    AddSteps({{"film tag skills", AtOnce([](const Step& step) {
                 films = std::make_unique<TagSkillFilms>(step.journey->PictureFolder());
               })}});

}  // namespace
}  // namespace Korvane
