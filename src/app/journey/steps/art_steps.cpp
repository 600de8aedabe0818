#include <fmt/ranges.h>

#include "app/journey/journey.h"
#include "app/journey/step.h"
#include "core/sound/sound_manager.h"
#include "core/sound/sound_names.h"
#include "data/characters/data_character_hero.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/draw/soft_renderer.h"
#include "engine/draw/stand_in.h"
#include "engine/io/files.h"
#include "engine/sound/sound_clip.h"
#include "framework/data/assets/asset_services.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"
#include "master/reward_masters.h"
#include "master/skill_masters.h"
#include "master/text_masters.h"
#include "ui/extension/ui_extension.h"

// Files in place of the stand-ins, drawn and rendered from them: sandbox/real-files makes content of these.
namespace Korvane {
namespace {

// Hears which pictures stand in, as the log's traces tell of those that are drawn.
class Art {
 public:
  const std::string folder;
  std::set<std::string> pictures;  // by their paths

  explicit Art(std::string into) : folder(std::move(into)) {}

 private:
  // "stands in: UI/Box 64x64" yields UI/Box. The last blank ends the path, so a path may hold
  // blanks itself. Without a path that blank lies at 10, which isn't above the prefix's 11
  // characters, and the line is passed over.
  void Note(std::string_view line) {
    constexpr std::string_view news = "stands in: ";  // and behind the path a picture's size
    auto end = line.rfind(' ');
    if (line.starts_with(news) && end > news.size() && line.find('x', end) != line.npos)
      pictures.emplace(line.substr(news.size(), end - news.size()));
  }

  // The listener keeps this, so an Art may not move. Declared after pictures, it also goes before
  // them when the object is destroyed.
  LogListener _hearing{[this](LogLevel, std::string_view line) { Note(line); }};
  ScopedSubscription _looking = EveryLateFrame().Subscribe([frame = 0]() mutable {
    constexpr int framesBetween = 10;
    if (++frame % framesBetween == 0) Screen::Capture();
  });
};
std::unique_ptr<Art> art;

void NoteStandIns(const Step& step) {
  SetLogLevel(LogLevel::Trace);
  Screen::SetSize({270, 480});  // which is quickly drawn
  art = std::make_unique<Art>(step.journey->PictureFolder() + "/../art/");
}

// ── Pictures ──

// What a picture's place would have from its painters.
glm::ivec2 SizeOf(const std::string& path) {
  struct Kind {
    std::string_view part;
    glm::ivec2 size;
  };
  // The first part found anywhere in the path decides, so the order of the entries matters: a
  // Banner inside Atlas_Title gets 2160 by 3840.
  static constexpr Kind kinds[] = {{"Atlas_WorldImg", {3840, 2160}},
                                   {"World_MapBg", {2160, 3840}},
                                   {"Atlas_Title", {2160, 3840}},
                                   {"LoadingImage", {1080, 1920}},
                                   {"Atlas_Shop_Summon", {1080, 1920}},
                                   {"Atlas_CharacterPortrait", {512, 700}},
                                   {"Atlas_CharacterStory", {1080, 1440}},
                                   {"Atlas_SceneStory", {1280, 720}},
                                   {"Atlas_SceneGloomrift", {1280, 720}},
                                   {"Banner", {1280, 480}},
                                   {"Atlas_IconNum", {64, 96}}};
  for (auto& kind : kinds)
    if (path.find(kind.part) != path.npos) return kind.size;
  return {256, 256};
}

// A thin frame shows where a place cuts or stretches it.
void Paint(Texture& page, const std::string& path, Box box) {
  SoftRenderer renderer;
  glm::vec2 size(page.Width(), page.Height());
  Painter painter(&page, size, Painter::ScreenView(size), &renderer);
  DrawStandIn(painter, *Sprite::StandIn(path), box, Color::white);
  constexpr Color line{1, 1, 1, 0.5f};
  // A picture 256 wide would get 1.28 pixels and so takes 2; one 3840 wide gets 19.2.
  float thick = std::max(2.0f, box.Size().x / 200);
  painter.Fill({box.min, {box.max.x, box.min.y + thick}}, line);
  painter.Fill({{box.min.x, box.max.y - thick}, box.max}, line);
  painter.Fill({box.min, {box.min.x + thick, box.max.y}}, line);
  painter.Fill({{box.max.x - thick, box.min.y}, box.max}, line);
}

// Small pictures lie side by side on pages, larger ones have a file each.
class AtlasWriter {
 public:
  AtlasWriter(const std::string& folder, std::string path) : _folder(folder), _path(std::move(path)) {}

  void Add(const std::string& name) {
    auto path = _path + "/" + name;
    auto size = SizeOf(path);
    if (size.x > largestOnPage || size.y > largestOnPage) {
      Texture picture(size.x, size.y);
      Paint(picture, path, {{0, 0}, size});
      Files::Write(_folder + path + ".png", picture.EncodePng());
      _entries.push_back(fmt::format(R"("{}": {{"Texture": "{}"}})", name, path));
      return;
    }
    // Rows fill from the left. With pictures of 256 and the gap of 4, seven starts from 0 to 1560
    // fit into 2048; an eighth at 1820 would end at 2076, and opens a row below the tallest of
    // this one. Seven rows fit likewise, hence 49 to a page.
    if (_next.x + size.x > pageSide) _next = {0, _next.y + std::exchange(_rowHeight, 0) + gap};
    if (!_page || _next.y + size.y > pageSide) TurnPage();
    Paint(*_page, path, {_next, _next + size});
    // The page is settled by now, so _pages names the one that holds the picture.
    _entries.push_back(fmt::format(R"("{}": {{"Texture": "{}/{}", "Corner": [{}, {}], "Size": [{}, {}]}})",
                                   name, _path, _pages, _next.x, _next.y, size.x, size.y));
    _next.x += size.x + gap;
    _rowHeight = std::max(_rowHeight, size.y);
  }

  // Saves the last page, which no TurnPage has written. With large pictures alone there is no
  // page, and just the index is written.
  void Finish() {
    SavePage();
    Files::Write(_folder + _path + ".atlas.json",
                 fmt::format("{{\"Sprites\": {{\n{}}}}}\n", fmt::join(_entries, ",\n")));
  }

 private:
  static constexpr int pageSide = 2048, largestOnPage = 1024, gap = 4;

  void TurnPage() {
    // This must come before ++_pages, as the old page is saved under the old number; the first
    // page is 1.
    SavePage();
    _page = std::make_unique<Texture>(pageSide, pageSide);
    _next = {0, 0};
    _rowHeight = 0;
    ++_pages;
  }
  void SavePage() const {
    if (_page) Files::Write(fmt::format("{}{}/{}.png", _folder, _path, _pages), _page->EncodePng());
  }

  // Only a reference: the string, here that of art, must outlive the writer.
  const std::string& _folder;
  std::string _path;
  std::unique_ptr<Texture> _page;
  glm::ivec2 _next{0};
  int _rowHeight = 0, _pages = 0;
  std::vector<std::string> _entries;
};

// These icons get files even if the journey never showed them; the set drops those already noted.
void AddIconsOfTables(std::set<std::string>& pictures) {
  auto add = [&](const Icon& icon) {
    if (!icon.Sprite.empty()) pictures.insert("SpriteAtlas/" + icon.Atlas + "/" + icon.Sprite);
  };
  for (auto& row : RevenantMaster::GetList())
    for (auto& icon : {Icon::Of(*row), Icon::PortraitOf(*row), Icon::PieceOf(*row), Icon::WeaponOf(*row)})
      add(icon);
  for (auto& row : EquipMaster::GetList()) add(Icon::Equip(row->Icon));
  for (auto& row : HeroSkillMaster::GetList()) add({"Atlas_IconSkill", row->Icon});
  for (auto& row : HeroTagSkillMaster::GetList()) add(Icon::HeroSkill(row->Icon));
  for (auto& row : ItemMaster::GetList())
    add({row->SpriteAtlas.IsNull() ? "Atlas_IconBasics" : std::string(row->SpriteAtlas), row->Icon});
}

void MakePictures() {
  // A copy, since the listener is still at work and may add to art's own set during the walk.
  auto pictures = art->pictures;
  AddIconsOfTables(pictures);
  std::map<std::string, AtlasWriter> atlases;
  for (auto& path : pictures) {
    auto cut = path.rfind('/') + 1;  // 0 for one without a folder
    if (IsEmojiName(path.substr(cut)) || path.find("//") != path.npos) continue;
    if (path.starts_with("SpriteAtlas/")) {
      auto atlas = path.substr(0, cut - 1);
      if (LoadAsset<Atlas>(atlas)) continue;  // it has pictures already
      // try_emplace makes a writer at an atlas's first picture and finds it again later.
      // SpriteAtlas/A/b goes to the atlas SpriteAtlas/A under the name b.
      atlases.try_emplace(atlas, art->folder, atlas).first->second.Add(path.substr(cut));
      continue;
    }
    auto size = SizeOf(path);
    Texture picture(size.x, size.y);
    Paint(picture, path, {{0, 0}, size});
    Files::Write(art->folder + path + ".png", picture.EncodePng());
  }
  for (auto& [name, atlas] : atlases) atlas.Finish();
  fmt::print("{} pictures in {} atlases\n", pictures.size(), atlases.size());
}

// ── Sounds ──

void WriteWav(const std::string& file, const SoundSamples& sound) {
  // One second of stereo at 44100 has 88200 values or 176400 bytes. That makes 4 bytes per moment,
  // 176400 per second, and a length of 176436, which leaves out the first 8 of the head's 44
  // bytes.
  auto bytes = static_cast<uint32_t>(sound.values.size() * sizeof(int16_t));
  // The fields lie without padding in the 44 bytes of a plain WAV head, and go out as they lie in
  // memory, which takes a little-endian machine.
  struct Head {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t length;
    char format[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t formatLength = 16;
    uint16_t kind = 1, channels;
    uint32_t rate, bytesPerSecond;
    uint16_t bytesPerMoment, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t dataLength;
  } head{.length = bytes + 36,
         .channels = static_cast<uint16_t>(sound.channels),
         .rate = static_cast<uint32_t>(sound.rate),
         .bytesPerSecond = static_cast<uint32_t>(sound.rate * sound.channels * 2),
         .bytesPerMoment = static_cast<uint16_t>(sound.channels * 2),
         .dataLength = bytes};
  std::string content(reinterpret_cast<const char*>(&head), sizeof head);
  content.append(reinterpret_cast<const char*>(sound.values.data()), bytes);
  Files::Write(file, content);
}

Task<> MakeSoundsAsync() {
  // A sound may be named by an enum and by a table; the set has it written once.
  std::set<std::string> paths;
  auto add = [&](const char* folder, std::string_view name) {
    if (!name.empty() && name != "None") paths.insert(folder + std::string(name));
  };
  for (auto sound : EnumValues<E_Se>())
    if (sound != E_Se::BATTLE_SOUND_EFFECT_MAX) add("Sound/Se/", EnumName(sound));
  for (auto music : EnumValues<E_Bgm>()) add("Sound/Bgm/", EnumName(music));
  for (auto& row : SoundEffectsMaster::GetList()) add("Sound/Se/", std::string(row->File));
  for (auto& row : BgmMaster::GetList()) add("Sound/Bgm/", std::string(row->File));
  for (auto& hero : RevenantMaster::GetList())
    for (auto& line : CharacterVoiceMaster::GetList())
      paths.insert(
          fmt::format("{0}{1}/{1}_{2}", SoundManager::GetVoicePath(), hero->Name, line->SoundKeyExtension));
  int count = 0;
  for (auto& path : paths) {
    auto clip = co_await AssetServices::Loader->LoadAsync<SoundClip>(path);
    if (!clip) clip = SoundClip::StandIn(path);
    if (!clip) continue;
    WriteWav(art->folder + path + ".wav", clip->Samples());
    ++count;
  }
  fmt::print("{} sounds\n", count);
}

Task<> MakeFilesAsync(Step step) {
  if (!art) step.Fail("no stand-ins were noted");
  MakePictures();
  co_await MakeSoundsAsync();
  art = nullptr;
}

[[maybe_unused]] const bool artSteps = AddSteps({
    {"note stand-ins", AtOnce(&NoteStandIns)},
    {"make files of stand-ins", &MakeFilesAsync, 600},
});

}  // namespace
}  // namespace Korvane
