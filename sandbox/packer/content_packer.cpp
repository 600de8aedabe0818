/*
 * Checks the content folder as a whole and, if there is nothing to complain of, turns it into the
 * files of the content server and those shipped with the game. PackContent leads through it: first
 * the JSON by itself, then the tables, then all that refers from one to another, and only after
 * the last check does it write. MasterFolder takes the tables and decides which have changed,
 * PackBundles groups the assets into bundles, and CopyFolder mirrors plain folders. Tables and
 * voices may end up in bundles too, so the bundles are packed after the tables.
 */
#include "content_packer.h"

#include <filesystem>

#include "art.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/bundle_packer.h"
#include "framework/data/assets/master_loader.h"
#include "framework/data/config/config.h"
#include "kinds.h"
#include "master/master_updater.h"
#include "named_files.h"
#include "needed_rows.h"
#include "references.h"
#include "second_rows.h"
#include "texts.h"
#include "voices.h"
#include "worlds.h"

namespace Korvane {
namespace {

// These go into a bundle instead of the shipped folder; PackContent tells them apart by this list.
constexpr std::string_view MissileTables[] = {"MissileMaster", "MissileScriptMaster"};

// Those of the tables are read later.
void CheckJson(const std::string& content, Complaints& complaints) {
  for (auto& file : Files::List(content, true)) {
    if (!file.ends_with(".json") || file.starts_with("master/")) continue;
    try {
      // The parsed value is dropped: all that matters is whether parsing throws.
      ParseJson(Files::Read(content + "/" + file).value());
    } catch (const FormatError& error) {
      complaints.push_back(fmt::format("{}/{}: {}", content, file, error.what()));
    }
  }
}

// A missing file reads as no value, which differs even from an empty string, so empty files are
// written too.
void WriteIfNew(const std::string& path, const std::string& bytes) {
  if (Files::Read(path) != bytes) Files::Write(path, bytes);
}

// The content server's master tables with their list, and the same files as they are shipped.
class MasterFolder {
 public:
  // The folder must end with a slash, because file names are simply appended. Without a list from
  // an earlier packing each table counts as new.
  explicit MasterFolder(std::string folder) : _folder(std::move(folder)) {
    if (auto list = Files::Read(_folder + MasterUpdater::MasterListName))
      _before = FromMessagePack<FileList>(*list);
  }

  // Each packing enciphers anew, so what counts is what is inside. Returns the file's bytes.
  std::string Add(std::string_view table, const std::string& messagePack) {
    auto name = std::string(table) + ".msgpack";
    auto* before = _before.Find(name);
    // A file that the old list doesn't know isn't looked at, and is written anew.
    auto bytes = before ? Files::Read(_folder + name) : std::nullopt;
    bool same = bytes && Holds(*bytes, messagePack);
    if (!same) {
      bytes = MasterLoader::Wrap(messagePack);
      // As BundlePacker does: another size than before. These bytes make one more block of the cipher.
      if (before && std::ssize(*bytes) == before->Size)
        bytes = MasterLoader::Wrap(messagePack + std::string(12, '\0'));
      // Only remembered here; Finish writes it, after the list.
      _changed[name] = *bytes;
    }
    // An unchanged table keeps its version. It can be the same only if the old list had it, so
    // before isn't null where its version is taken over.
    _now[name] = {.Version = same ? before->Version : NextVersion(before),
                  .Size = static_cast<int>(bytes->size())};
    // For an unchanged table these are the bytes of the old file, so the shipped copy stays as it
    // is, too.
    return *bytes;
  }

  // The list goes first, so that the next packing sees which tables a broken-off one has left as they were.
  void Finish() {
    auto* before = _before.Find(MasterUpdater::MasterListName);
    // The list has an entry for itself. It is taken over as it was, so that the comparison below
    // sees only differences in the tables, including one that has been dropped. In a first packing
    // the old list is empty and the new one isn't, so it gets written.
    _now[MasterUpdater::MasterListName] = before ? *before : ListedFile();
    if (_now == _before) return;
    _now[MasterUpdater::MasterListName].Version = NextVersion(before);
    Files::Write(_folder + MasterUpdater::MasterListName, ToMessagePack(_now));
    for (auto& [name, bytes] : _changed) Files::Write(_folder + name, bytes);
  }

 private:
  static bool Holds(const std::string& file, const std::string& messagePack) {
    try {
      // The beginning is enough, since Add may have put twelve zero bytes after the table.
      return MasterLoader::Unwrap(file).starts_with(messagePack);
    } catch (const std::exception&) {
      return false;  // damaged, or made with another key
    }
  }

  std::string _folder;
  FileList _before, _now;
  std::map<std::string, std::string> _changed;
};

// "OnDemand/Video/Aster/AsterSummon.mp4" → "ondemand_video_aster".
std::string BundleOf(const std::string& file) {
  auto parts = Split(file, '/');
  // "Scenes/Town/Town.json" → "scenes_town": a scene has its own bundle, named after the file up
  // to its first dot.
  if (parts[0] == "Scenes") return "scenes_" + ToLower(parts.back().substr(0, parts.back().find('.')));
  // "Sound/Voice/English/Aster/Hello.ogg" → "sound_voice_english_aster". A shorter path has no
  // hero's folder and falls through to "sound".
  if (file.starts_with("Sound/Voice/") && parts.size() > 4)
    return ToLower(fmt::format("sound_voice_{}_{}", parts.at(2), parts.at(3)));
  // The second folder counts only if the file lies within it: "OnDemand/Video/Intro.mp4" →
  // "ondemand_video".
  if (parts[0] == "OnDemand")
    return ToLower("ondemand_" + parts.at(1) + (parts.size() > 3 ? "_" + parts[2] : ""));
  return ToLower(parts[0]);
}

void PackBundles(const std::string& sources, const std::string& folder,
                 const std::map<std::string, std::string>& madeFiles) {
  std::map<std::string, std::map<std::string, std::string>> bundles;
  std::set<std::string> brought;
  for (auto& file : Files::List(sources, true)) {
    // Files that lie directly in the folder, such as dependencies.json, belong to no bundle.
    if (file.find('/') == file.npos) continue;
    bundles[BundleOf(file)][file] = Files::Read(sources + "/" + file).value();
    brought.insert(AssetPathOf(file));
  }
  // A file from the content folder goes before a made one with the same asset path.
  for (auto& [file, bytes] : madeFiles)
    if (!brought.contains(AssetPathOf(file))) bundles[BundleOf(file)][file] = bytes;
  using Needs = std::map<std::string, std::vector<std::string>>;
  auto needs = FromJson<Needs>(Files::Read(sources + "/dependencies.json").value_or("{}"));
  BundlePacker packer(folder);
  // A bundle that the dependencies don't mention gets an empty list from needs[name].
  for (auto& [name, files] : bundles) packer.Add(name, files, needs[name]);
  packer.Finish();
}

void CopyFolder(const std::string& from, const std::string& to) {
  // The binary search below needs this list to be sorted.
  auto files = Files::List(from, true);
  for (auto& file : files) WriteIfNew(to + "/" + file, Files::Read(from + "/" + file).value());
  // Makes the target a mirror: whatever the source no longer has is deleted there.
  for (auto& file : Files::List(to, true))
    if (!std::ranges::binary_search(files, file)) Files::Delete(to + "/" + file);
}

// A web server or a player is another user than the one who packs. A sandbox that is being played draws pictures there
// meanwhile, whose unfinished files go again.
void LetAllRead(const std::string& folder) {
  using std::filesystem::perms;
  // With an error code permissions() doesn't throw, so a file that vanishes after the listing
  // doesn't break off the packing.
  std::error_code hasGone;
  for (auto& file : Files::List(folder, true))
    permissions(std::filesystem::path(folder + "/" + file), perms::group_read | perms::others_read,
                std::filesystem::perm_options::add, hasGone);
}

}  // namespace

std::vector<std::string> PackContent(const std::string& content, const std::string& output,
                                     Tarsel::DateTime day) {
  Files::SetFolders(output, content);  // the keys are in the shipped configuration
  Complaints complaints;
  CheckJson(content, complaints);
  // The steps that follow read some of these files again and need them to be well-formed.
  if (!complaints.empty()) return complaints;
  auto tables = ReadSourceTables(content + "/master", complaints, day);
  if (!complaints.empty()) return complaints;  // whatever names a row that wasn't read would seem wrong, too
  auto texts = CheckTexts(content + "/Resources/Localization", tables.at("LocalizeMaster"), complaints);
  CheckNamedTexts(content + "/Resources", texts, tables.at("LocalizeMaster"), complaints);
  FillInFigures(tables, complaints);
  CheckReferences(tables, texts, complaints);
  CheckSecondRows(content + "/Resources", tables, complaints);
  CheckNamedFiles(content + "/Resources", tables, complaints);
  CheckIdleKinds(tables, complaints);
  CheckParameters(tables, complaints);
  CheckWorlds(tables, complaints);
  CheckArt(content, complaints);
  auto forBundles = SingVoices(content + "/Voices.json", complaints);
  // Lets the check read the tables through the loader, straight from memory, before any file
  // exists. The function refers to the local tables, so it has to be taken out again before they
  // go.
  MasterLoader::SetSource([&](std::string_view table) { return tables.find(table)->second.Bytes(); });
  CheckNeededRows(complaints);
  MasterLoader::SetSource(nullptr);
  // The checks above all add to one list, so that their mistakes are shown together. Nothing has
  // been written up to here.
  if (!complaints.empty()) return complaints;

  MasterFolder masters(output + "/web/master/dev/");
  for (auto& [name, table] : tables) {
    auto bytes = masters.Add(name, table.Bytes());
    if (std::ranges::find(MissileTables, name) == std::end(MissileTables))
      WriteIfNew(output + "/shipped/Master/" + name + ".msgpack", bytes);
    else
      forBundles["Master/" + name + ".msgpack"] = bytes;
  }
  // Comes after the last Add, because a table that hasn't been added would seem to have been
  // dropped.
  masters.Finish();
  PackBundles(content + "/AssetBundles", output + "/web/assetbundle/dev/android/", forBundles);
  CopyFolder(content + "/Images", output + "/web/pictures");
  CopyFolder(content + "/Resources", output + "/shipped/Resources");
  CopyFolder(content + "/Fonts", output + "/shipped/Fonts");
  for (auto* folder : {"/web", "/shipped"}) LetAllRead(output + folder);
  // These two only warn: the content has been packed by now, and the result stays empty.
  NameUnreadFiles(content);
  NameMissingFilms(content, tables.at("RevenantMaster"));
  return {};
}

}  // namespace Korvane
