// Turns the readable content of the sandbox into what the game downloads and what it is shipped with:
//
//   pack sandbox/content build/content [2026-05-17]
//
// The sample events run on that day (see sample_dates.h); without one, on the day of the journeys.
//
//   pack --rows TABLE sandbox/content
//
// prints the rows that the game gets of a table in a journey.
//
// The sources:
//   master/TABLE.json         master tables (docs/tables.md)
//   Resources/…               assets inside the application; Localization/{Eng,Kor,Jpn}.txt are its texts
//   AssetBundles/NAME/…       assets in the bundle "name"; dependencies.json there lists bundles that others
//                             need: {"monster": ["effect"]}. OnDemand/KIND/NAME/… is fetched on first use,
//                             as "ondemand_kind_name"; Scenes/ScLobby.scene.json becomes "scenes_sclobby"
//   Voices.json               the heroes' lines (voices.h), in bundles like "sound_voice_jpn_aster"
//   Images/FOLDER/NAME.png    pictures that the game loads by address
//   Fonts/NAME.ttf            what Resources/Theme.json names
//
// The output:
//   web/                      what a web server offers at its root
//     master/dev/             MasterUrl of the environment list: MasterList.msgpack and TABLE.msgpack
//     assetbundle/dev/android/  ResourceAndroidUrl: ResourceList.msgpack, assetbundle_info.msgpack, bundles
//     pictures/               the address of pictures
//   shipped/                  Files::ShippedFolder() of the game
//     Resources/…, Fonts/…    as in the sources
//     Master/TABLE.msgpack    the first tables of a new installation; those of the missiles come in
//                             the bundle "master"
//
// The game server itself answers ConnectionInfo.json, which names those addresses.
//
// A file gets a new version only when its content has changed. Mistakes in the content are listed by file,
// row and column; then the exit code is 1, and the output stays as it was. Files that nothing reads only get a warning.
// docs/publishing.md tells how it all gets to players, docs/art.md how to bring pictures and sounds.

#include <fcntl.h>
#include <sys/file.h>

#include <cstdio>
#include <filesystem>
#include <ranges>

#include "content_packer.h"
#include "engine/core/log.h"
#include "source_table.h"

namespace {

int PrintRows(const std::string& name, const std::string& content) {
  Korvane::Complaints complaints;
  auto tables = Korvane::ReadSourceTables(content + "/master", complaints);
  auto table = tables.find(name);
  if (table == tables.end()) complaints = {"there is no table " + name};
  for (auto& complaint : complaints) fmt::print(stderr, "{}\n", complaint);
  if (complaints.empty()) fmt::print("{}\n", table->second.Json());
  return complaints.empty() ? 0 : 1;
}

// Two scripts may pack at once. It ends with the program.
void Lock(const char* folder) {
  std::filesystem::create_directories(folder);
  flock(open(folder, O_RDONLY | O_CLOEXEC), LOCK_EX);
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 4 && arguments[1] == std::string_view("--rows")) return PrintRows(arguments[2], arguments[3]);
  auto day = Korvane::JourneyDay();
  if (count != 3 && (count != 4 || !Tarsel::DateTime::Parse(arguments[3], day))) {
    fmt::print(stderr, "usage: pack CONTENT OUTPUT [DAY], or pack --rows TABLE CONTENT\n");
    return 2;
  }
  try {
    Lock(arguments[2]);
    auto complaints = Korvane::PackContent(arguments[1], arguments[2], day);
    constexpr size_t told = 50;  // a file that is missing or there twice would make hundreds
    for (auto& complaint : complaints | std::views::take(told)) fmt::print(stderr, "{}\n", complaint);
    if (complaints.size() > told) fmt::print(stderr, "… and {} more\n", complaints.size() - told);
    if (!complaints.empty()) fmt::print(stderr, "Nothing was packed. Mistakes: {}\n", complaints.size());
    return complaints.empty() ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
