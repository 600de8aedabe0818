/*
 * Finds faults that show only when a cell is held against other cells, other rows or the files of
 * the resources. CheckSecondRows makes one SecondRows and runs its checks in turn. Many of them
 * hand Each a function that looks at one row and returns the fault as text, or an empty text if
 * there is none; Complain then puts the place of the cell before it. The checks share just the
 * tables, which they read, and the list of complaints, which they add to, so their order decides
 * only the order of the complaints.
 */
#include "second_rows.h"

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "master/event_masters.h"
#include "master/shop_masters.h"

namespace Korvane {
namespace {

class SecondRows {
 public:
  SecondRows(const SourceTables& tables, Complaints& complaints) : _tables(tables), _complaints(complaints) {}

  // Calls name these by their numbers alone.
  void Numbers(std::initializer_list<std::string_view> names) {
    std::map<std::string, std::string_view> known;
    for (auto name : names) {
      auto& table = _tables.find(name)->second;
      for (size_t row = 0; row < table.Count(); ++row) {
        // emplace keeps the first entry, so the complaint falls on the later row and names the
        // table that had the number first. The same number twice within one table is found as
        // well.
        auto [first, isNew] = known.emplace(table.Text(row, table.KeyColumn()), name);
        if (!isNew) Complain(table, row, table.KeyColumn().name, "{} has this number, too", first->second);
      }
    }
  }

  // Only the last episode that was read is remembered, of each hero's story too, so nobody may pass one over.
  void Episodes(std::string_view name) {
    auto& table = _tables.find(name)->second;
    auto* hero = table.Column("CharKey");
    // Sorted by id, so the order of the rows in the table doesn't matter.
    std::map<double, size_t> rows;
    for (size_t row = 0; row < table.Count(); ++row) rows.emplace(table.Number(row, table.KeyColumn()), row);
    std::map<double, double> last;
    for (auto [id, row] : rows) {
      // A new entry starts at 0, so the first episode has to name 0: ids 101, 102 and 103 need 0,
      // 101 and 102. Without a CharKey column all rows form one chain.
      auto& before = last[hero ? table.Number(row, *hero) : 0];
      if (table.Number(row, *table.Column("OpenStoryId")) != before)
        Complain(table, row, "OpenStoryId", "must be {}, the episode before it", before);
      // Writes through the reference into `last`, even after a complaint, so that one wrong row
      // doesn't make the following ones look wrong.
      before = id;
    }
  }

  // A script that has ended tells whose story it was. Only a chapter of an event may run again with its old ones.
  void Scripts() {
    std::map<std::string, std::string> stories;
    for (auto [name, column] : {std::pair("MainStoryMaster", "Dialogue"),
                                {"EventStoryMaster", "Dialogue"},
                                {"RevenantStoryMaster", "DialogueIntro"}}) {
      auto& table = _tables.find(name)->second;
      bool mayRunAgain = name == std::string_view("EventStoryMaster");
      for (size_t row = 0; row < table.Count(); ++row) {
        auto script = table.Text(row, *table.Column(column));
        // All rows of the event table count as one story and may share a script among themselves,
        // but not with another table. Elsewhere each key is a story of its own.
        auto story = mayRunAgain ? name : fmt::format("{} {}", name, table.Text(row, table.KeyColumn()));
        auto [first, isNew] = stories.emplace(script, story);
        if (!script.empty() && first->second != story)
          Complain(table, row, column, "\"{}\" is that of {}", script, first->second);
      }
    }
  }

  // A script is looked for in the first chapter that names it.
  void Chapters(const std::string& resources) {
    std::map<std::string, std::string> chapters;
    Each("EventStoryMaster", "Dialogue", [&](auto& table, size_t row) {
      auto script = table.Text(row, *table.Column("Dialogue")), own = table.Text(row, *table.Column("Group"));
      // The first row with this script settles its chapter; later rows get that same chapter back.
      auto& played = chapters.emplace(script, own).first->second;
      auto file = fmt::format("{}/Prefabs/UI/Dialogue/Scripts/{}/{}.txt", resources, own, script);
      // Sharing a script across chapters is fine as long as the later chapter has no file of that
      // name itself, for that file would be passed over.
      return played != own && Files::Exists(file) ? "the game plays that of chapter " + played : "";
    });
  }

  // The one column says what the other has to be.
  void Towers() {
    Each("DurirudeMaster", "Id", [](auto& table, size_t row) {
      auto world = table.Text(row, *table.Column("World"));
      return table.Text(row, table.KeyColumn()) == world ? "" : "must be that of its world, " + world;
    });
  }
  void CheckIns() {
    Each("EventMaster", "EventTargetID", [](auto& table, size_t row) {
      bool isRegular = table.Text(row, *table.Column("EventType")) == "DefaultAttendance";
      bool isFirst = table.Text(row, *table.Column("EventTargetID")) == "1";
      return isRegular && !isFirst ? "the regular check-in has the book 1" : "";
    });
  }
  // Else the game would show the things of all.
  void Albums() {
    auto& slots = _tables.find("EventCollectMaster")->second;
    auto& album = *slots.Column("Group");
    std::set<std::string> albums;
    // Gathered before the events are looked at, since each event is held against the whole set.
    // With a single album there is nothing to mix up, so no event is reported.
    for (size_t row = 0; row < slots.Count(); ++row) albums.insert(slots.Text(row, album));
    Each("EventMaster", "EventTargetID", [&](auto& table, size_t row) {
      bool hasAlbum = table.Text(row, *table.Column("EventType")) == "EventCollect";
      auto own = table.Text(row, *table.Column("EventTargetID"));
      return hasAlbum && albums.size() > 1 && !albums.contains(own) ? "must be one of the albums" : "";
    });
  }
  // A call names a place by its number, and the gift for the whole album by how many there are.
  void Places() {
    auto& table = _tables.find("EventCollectMaster")->second;
    // A multiset, so that places with the same number still count towards the size of the album.
    std::map<int, std::multiset<int>> albums;
    for (size_t row = 0; row < table.Count(); ++row) {
      auto& place = table.Row<EventCollectMaster>(row);
      albums[place.Group].insert(place.CollectSlotID);
    }
    // The albums must be complete by now, as both tests need all places of the group. In an album
    // of three, the numbers 1, 2 and 4 pass, while 1, 2 and 3 fail at the 3. The return type is
    // written out because the branches return both literals and strings.
    Each<EventCollectMaster>("CollectSlotID", [&](auto& place) -> std::string {
      auto& album = albums[place.Group];
      if (album.count(place.CollectSlotID) > 1) return "another place of this album has the same";
      if (place.CollectSlotID != std::ssize(album)) return "";
      return fmt::format("{} stands for the whole album, which has so many places", album.size());
    });
  }
  // The season's screen sells one, and no column says of which season it is.
  void Passes() {
    // A pass that ends at the moment the other starts counts as over. One without an end date is
    // never over, so it clashes with any that starts later.
    auto endsBefore = [](auto& pass, auto& other) {
      return !pass.EndDate.empty() && ToDateTime(pass.EndDate) <= ToDateTime(other.StartDate);
    };
    std::vector<const ShopProductInfoMaster*> passes;
    Each<ShopProductInfoMaster>("StartDate", [&](auto& pass) -> std::string {
      if (pass.ConditionType != "SeasonPass" || !pass.Enable) return "";
      std::string fault;
      for (auto* other : passes)
        if (!endsBefore(*other, pass) && !endsBefore(pass, *other))
          fault = fmt::format("the season pass {} is on sale at the same time", other->id);
      // Added only after the comparison, so a pass never meets itself and each pair is looked at
      // once, at its later row. Disabled passes never get here.
      passes.push_back(&pass);
      return fault;
    });
  }
  void Guide() {
    Each("GuideMissionMaster", "GroupNo", [](auto& table, size_t row) {
      constexpr double steps = 5;
      return table.Number(row, *table.Column("GroupNo")) > steps ? "the guide has five steps" : "";
    });
  }

  // The screen has so many places for heroes as its layout says.
  void Recipes(const std::string& layout) {
    constexpr std::string_view component = "+ScCharacterCombineRecipeCard";
    int places = 0;
    for (auto card = layout.find(component); card != layout.npos; card = layout.find(component, card + 1)) {
      // Looks from the quote that opens the text around the component for a star. If the star
      // stands before the component, its number counts the copies, so "box Slot*2
      // +ScCharacterCombineRecipeCard" adds 2; a star further on, or none, means 1.
      auto copies = layout.find('*', layout.rfind('"', card));  // "box Slot*2 …"
      places += copies < card ? std::atoi(layout.c_str() + copies + 1) : 1;
    }
    // Without a layout or a card in it there is no number to hold the rows against.
    if (places == 0) return;
    std::map<std::string, int> heroes;
    Each("RevenantEvoultionMaterialMaster", "MaterialGroup", [&](auto& table, size_t row) {
      // Equality rather than "more than" gives one complaint per group: with 2 places the third
      // row is reported and the fourth isn't.
      bool isOneTooMany = ++heroes[table.Text(row, *table.Column("MaterialGroup"))] == places + 1;
      return isOneTooMany ? fmt::format("the screen has places for {} heroes", places) : "";
    });
  }

 private:
  template <class... Args>
  void Complain(const SourceTable& table, size_t row, std::string_view column,
                fmt::format_string<Args...> format, Args&&... args) {
    _complaints.push_back(table.Place(row, column) + fmt::format(format, std::forward<Args>(args)...));
  }
  // Calls `faultOf` once per row, in table order, which the checks that count or remember earlier
  // rows rely on. `column` only says where the complaint points.
  template <class Fault>
  void Each(std::string_view name, std::string_view column, Fault faultOf) {
    auto& table = _tables.find(name)->second;
    for (size_t row = 0; row < table.Count(); ++row)
      if (std::string fault = faultOf(table, row); !fault.empty()) Complain(table, row, column, "{}", fault);
  }
  // The same for checks that want the row as a struct; the type's own name picks the table.
  template <class Master, class Fault>
  void Each(std::string_view column, Fault faultOf) {
    Each(engine::TypeOf<Master>().name, column,
         [&](auto& table, size_t row) { return faultOf(table.template Row<Master>(row)); });
  }

  // Both belong to the caller and have to outlive this object.
  const SourceTables& _tables;
  Complaints& _complaints;
};

}  // namespace

// Every table named in these checks must be in `tables`, since the lookups use what find returns
// without asking.
void CheckSecondRows(const std::string& resources, const SourceTables& tables, Complaints& complaints) {
  SecondRows rows(tables, complaints);
  // Each call has its own set of numbers, so a shop product and a mission may share one.
  rows.Numbers({"ShopProductInfoMaster", "ShopPopUpProductInfoMaster"});
  rows.Numbers({"MissionMaster", "AchievementMaster", "EventMissionMaster", "GuideMissionMaster"});
  rows.Episodes("MainStoryMaster");
  rows.Episodes("EventStoryMaster");
  rows.Episodes("RevenantStoryMaster");
  rows.Scripts();
  rows.Chapters(resources);
  rows.Towers();
  rows.CheckIns();
  rows.Albums();
  rows.Places();
  rows.Passes();
  rows.Guide();
  // A scene that can't be read counts as an empty layout, which skips this check.
  rows.Recipes(Files::Read(resources + "/Scenes/ScCharacterCombine.scene.json").value_or(""));
}

}  // namespace Korvane
