/*
 * Checks that pictures can be read and that sprites lie within them, and looks for files that are
 * superfluous or missing. CheckArt builds a SpriteCheck, whose constructor collects the files and
 * the size of each picture; only then can CheckAll hold the cut-outs against those sizes. What is
 * found there goes into the caller's complaints, whereas the two functions that name files merely
 * log warnings.
 */
#include "art.h"

#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/icon_sheet.h"
#include "engine/draw/picture_size.h"
#include "engine/figures/figure_look.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

constexpr std::string_view AssetFolders[] = {"Resources", "AssetBundles"};

// A part of a picture, or all of it where it has no size.
struct CutOut {
  FIELDS((std::string, Texture), (glm::vec2, Corner, 0.0f), (glm::vec2, Size, 0.0f))
};
using CutOuts = std::map<std::string, CutOut>;
// An atlas. Its Texture serves those sprites that name no picture of their own.
struct CutOutList {
  FIELDS((std::string, Texture), (CutOuts, Sprites))
};

class SpriteCheck {
 public:
  // Files are kept by their path without "OnDemand/": "OnDemand/Icons/Gem.png" is found as
  // "Icons/Gem.png". Where two files come to the same path, emplace keeps the first, so Resources
  // goes before AssetBundles. The pictures under Images are read only for the sake of complaints:
  // their sizes aren't kept, and no sprite can refer to them.
  SpriteCheck(const std::string& content, Complaints& complaints) : _complaints(complaints) {
    for (auto folder : AssetFolders)
      for (auto& file : Files::List(fmt::format("{}/{}", content, folder), true))
        _files.emplace(ReplaceAll(file, "OnDemand/", ""), fmt::format("{}/{}/{}", content, folder, file));
    for (auto& [name, file] : _files)
      if (IsFileOf(AssetKind::Texture, name)) _pictures.emplace(AssetPathOf(name), SizeOf(file));
    for (auto& file : Files::List(content + "/Images", true))
      if (file.ends_with(".png")) SizeOf(fmt::format("{}/Images/{}", content, file));
  }

  void CheckAll() {
    for (auto& [name, file] : _files) {
      // Caught for each file, so that one with a mistake doesn't keep the rest from being checked.
      try {
        if (IsFileOf(AssetKind::Atlas, name)) {
          auto atlas = FromJson<CutOutList>(Files::Read(file).value());
          for (auto& [sprite, part] : atlas.Sprites)
            Check(fmt::format("{}: {}", file, sprite), part, atlas.Texture);
        } else if (name.ends_with(".sprite.json")) {
          // A single sprite that names no picture means the one at its own asset path.
          Check(file, FromJson<CutOut>(Files::Read(file).value()), AssetPathOf(name));
        }
      } catch (const FormatError& error) {
        _complaints.push_back(fmt::format("{}: {}", file, error.what()));
      }
    }
  }

 private:
  // Nothing where it can't be shown.
  std::optional<PictureSize> SizeOf(const std::string& file) {
    try {
      return PictureSize::Of(Files::Read(file).value());
    } catch (const std::runtime_error& error) {
      _complaints.push_back(fmt::format("{}: {}", file, error.what()));
      return std::nullopt;
    }
  }

  void Check(const std::string& place, const CutOut& part, const std::string& usualTexture) {
    auto& texture = part.Texture.empty() ? usualTexture : part.Texture;
    auto picture = _pictures.find(texture);
    if (picture == _pictures.end()) {
      _complaints.push_back(fmt::format("{}: there is no picture \"{}\"", place, texture));
      return;
    }
    // SizeOf has already complained about this picture, so its sprites don't repeat it.
    if (!picture->second) return;
    glm::vec2 size(picture->second->width, picture->second->height), end = part.Corner + part.Size;
    // Touching the edge is allowed. In a picture 128 pixels wide, a part that starts at 64 and is
    // 64 wide just fits; one that starts at 96 ends at 160 and is reported. A part without a size
    // ends where it starts.
    if (part.Corner.x < 0 || part.Corner.y < 0 || end.x > size.x || end.y > size.y)
      _complaints.push_back(
          fmt::format("{}: lies outside its picture of {} by {} pixels", place, size.x, size.y));
  }

  // By their paths in the game.
  std::map<std::string, std::string> _files;
  // An entry without a size is a picture that exists but couldn't be read; a path that isn't here
  // has no picture at all.
  std::map<std::string, std::optional<PictureSize>> _pictures;
  Complaints& _complaints;
};

bool IsAsset(std::string_view file) {
  return std::ranges::any_of(EnumValues<AssetKind>(), [&](auto kind) { return IsFileOf(kind, file); });
}

// Takes a path relative to the content folder. The first rule that fits decides, so the narrow
// ones for AssetBundles must stand before the general one for assets. A file outside any folder
// counts as its own folder name and falls through to the last line.
bool IsRead(const std::string& file) {
  auto folder = file.substr(0, file.find('/'));
  if (folder == "master") return file.ends_with(".json");
  if (folder == "Images") return file.ends_with(".png");
  if (folder == "Fonts") return IsFileOf(AssetKind::Font, file) || file.ends_with(".ttc");
  // A single slash means that the file lies directly in AssetBundles, where PackBundles reads
  // nothing but the dependencies.
  if (folder == "AssetBundles" && std::ranges::count(file, '/') == 1)
    return file.ends_with("/dependencies.json");
  // "AssetBundles/Sound/Voice/English/Aster/Hello.ogg" has five slashes and goes on to the next
  // rule; without the hero's folder it has four and is named as unread.
  if (file.starts_with("AssetBundles/Sound/Voice/") && std::ranges::count(file, '/') < 5)
    return false;  // it belongs to a hero's folder in one of the languages
  if (std::ranges::count(AssetFolders, folder) > 0) return IsAsset(file);
  return file == "Voices.json" || file == "Difficulty.json";
}

}  // namespace

void CheckArt(const std::string& content, Complaints& complaints) {
  SpriteCheck(content, complaints).CheckAll();
  auto icons = content + "/Resources/Icons.txt";
  try {
    // The sheet is built only to see whether its constructor throws. A missing file counts as an
    // empty sheet, as a missing file of looks below counts as "{}".
    IconSheet sheet(Files::Read(icons).value_or(""));
  } catch (const std::invalid_argument& error) {
    complaints.push_back(fmt::format("{}: {}", icons, error.what()));
  }
  auto looks = content + "/Resources/FigureLooks.json";
  FigureLook::ReadSheet(Files::Read(looks).value_or("{}"),
                        [&](auto& mistake) { complaints.push_back(fmt::format("{}: {}", looks, mistake)); });
}

void NameUnreadFiles(const std::string& content) {
  for (auto& file : Files::List(content, true))
    if (!IsRead(file)) LogWarning("{}/{}: nothing reads this file", content, file);
}

void NameMissingFilms(const std::string& content, const SourceTable& heroes) {
  // A set, so that a name that stands in several rows is warned of once.
  std::set<std::string> names;
  for (size_t row = 0; row < heroes.Count(); ++row) names.insert(heroes.Text(row, *heroes.Column("Name")));
  for (auto& name : names)
    for (auto film : {"Summon", "TagSkill1", "TagSkill2", "TagSkill3"})
      if (auto file = fmt::format("{0}/AssetBundles/OnDemand/Video/{1}/{1}{2}.mp4", content, name, film);
          !Files::Exists(file))
        LogWarning("{} is missing: sandbox/film-tag-skills makes it", file);
}

}  // namespace Korvane
