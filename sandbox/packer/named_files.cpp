/*
 * Follows the names in table cells to files under the resource folder, and compares what those
 * files contain with the rows that use them. CheckNamedFiles makes one NamedFiles and runs its
 * five passes; they share the folder, the tables and the list of complaints, and none needs the
 * result of another. Trees and Scripts ask whether a file exists, by way of EachFile. Attacks,
 * Grounds and Tiles also read the files, and leave a missing one to a complaint made elsewhere or
 * make it themselves.
 */
#include "named_files.h"

#include <filesystem>

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

// Of an enemy, by their numbers: special skills have numbers of their own.
void AddAttacks(const Value& task, std::set<int64_t>& attacks) {
  // The number of a special skill is passed over, but the walk still goes on to the children of
  // its task.
  if (task["class"].AsString().find("SpecialSkill") == std::string::npos)
    if (auto number = task["SkillIndex"].TryInt()) attacks.insert(*number);
  for (auto& child : task["children"].AsList()) AddAttacks(child, attacks);
}

// Holds references to the tables and complaints, so both have to outlive it.
class NamedFiles {
 public:
  NamedFiles(std::string resources, const SourceTables& tables, Complaints& complaints)
      : _resources(std::move(resources)), _tables(tables), _complaints(complaints) {}

  void Trees() {
    for (auto* table : {"EnemyMaster", "PetMaster"})
      EachFile(table, "AI", [&](auto& name) { return "BehaviourTree/" + name + ".tree.json"; });
  }

  // An enemy has what his tree shoots.
  void Attacks() {
    auto& enemies = _tables.find("EnemyMaster")->second;
    for (size_t row = 0; row < enemies.Count(); ++row) {
      auto tree = fmt::format("BehaviourTree/{}.tree.json", enemies.Text(row, *enemies.Column("AI")));
      auto text = Files::Read(_resources + "/" + tree);
      // Trees() already complains about a missing tree, and a row without an AI has none to
      // compare.
      if (!text) continue;
      // A set, so an attack that a tree shoots in several places is told once per enemy.
      std::set<int64_t> attacks;
      AddAttacks(ParseJson(*text), attacks);
      for (auto attack : attacks) {
        auto name = fmt::format("Attack{}", attack);
        auto* column = enemies.Column(name);
        // A number beyond the table's columns counts like an empty cell: a tree that shoots 7
        // needs a column Attack7 with something in it.
        if (!column || enemies.Text(row, *column).empty())
          Complain(enemies, row, name, fmt::format("is empty, but {} shoots it", tree));
      }
    }
  }

  void Scripts() {
    std::map<std::string, std::string> scripts;
    // Scripts are found by their bare name, whatever folder they lie in. Of two files with the
    // same name the later one listed is kept.
    for (auto& file : Files::List(_resources + "/Prefabs/UI", true))
      if (file.ends_with(".txt")) scripts[std::filesystem::path(file).stem()] = "Prefabs/UI/" + file;
    for (auto& [name, table] : _tables)
      for (auto* column : {"Dialogue", "DialogueIntro", "EventScriptBeforeBattle", "EventScriptAfterBattle"})
        if (table.Column(column))
          EachFile(name, column, [&](auto& script) {
            // An unknown script gets a path that doesn't exist, so that EachFile finds it missing
            // and its message reads "there is no script NAME".
            auto found = scripts.find(script);
            return found == scripts.end() ? "script " + script : found->second;
          });
  }

  // A ground's file gives the place of Monster1 as 101, and the goal as 200.
  void Grounds() {
    for (auto& [name, table] : _tables) {
      if (!table.Column("StagePrefab")) continue;
      // The column is spelled in two ways among the tables; one of them must be there, since the
      // pointer is used unchecked.
      auto& room = *(table.Column("RoomId") ? table.Column("RoomId") : table.Column("RoomID"));
      std::map<std::string, std::string> grounds;  // by room: its first row says it, also for later steps
      for (size_t row = 0; row < table.Count(); ++row) {
        // emplace keeps the first entry. If a room's rows name A and then B, both are checked
        // against A, and a missing ground is told just at the first.
        auto [own, isFirst] =
            grounds.emplace(table.Text(row, room), table.Text(row, *table.Column("StagePrefab")));
        auto& stage = own->second;
        auto ground = Files::Read(fmt::format("{}/Tile/{}.csv", _resources, stage));
        if (isFirst && !ground && !Has("Stage/" + stage + ".template.json"))
          Complain(table, row, "StagePrefab",
                   stage.empty() ? "is empty" : fmt::format("there is no Tile/{}.csv", stage));
        // Line ends become commas, so the whole ground is one list of cells. A stage that has a
        // template but no csv gets no such check.
        if (ground) Places(table, row, stage, ReplaceAll(*ground, "\n", ","));
      }
    }
  }

  // A ground's cells are numbers of TileData; 0 or nothing leaves one bare.
  void Tiles() {
    std::set<std::string, std::less<>> known{"", "0"};
    // The second field of a line is the tile's number; shorter lines are skipped.
    for (auto& line : Split(Files::Read(_resources + "/Tile/TileData.csv").value_or(""), '\n'))
      if (auto fields = Split(line, ','); fields.size() > 1) known.emplace(Trim(fields[1]));
    for (auto& name : Files::List(_resources + "/Tile")) {
      if (!name.ends_with(".csv") || name == "TileData.csv") continue;
      int lineNumber = 0;
      for (auto& line : Split(Files::Read(_resources + "/Tile/" + name).value(), '\n')) {
        ++lineNumber;
        for (auto& cell : Split(line, ','))
          if (!known.contains(Trim(cell)))
            _complaints.push_back(
                fmt::format("Tile/{}:{}: \"{}\" is no tile of TileData.csv", name, lineNumber, Trim(cell)));
      }
    }
  }

 private:
  void Places(const SourceTable& table, size_t row, const std::string& stage, const std::string& ground) {
    // Counts up until the table has no such column, so a gap in the numbering would end the check.
    // What stands in Monster3 needs 103 on the ground.
    for (int i = 1; auto* monster = table.Column("Monster" + std::to_string(i)); ++i)
      if (!table.Text(row, *monster).empty() && ground.find(std::to_string(100 + i)) == ground.npos)
        Complain(table, row, monster->name, fmt::format("Tile/{}.csv has no {} to place it", stage, 100 + i));
    auto* aim = table.Column("ClearCondition");
    if (aim && table.Text(row, *aim) == "ReachGoal" && ground.find("200") == ground.npos)
      Complain(table, row, aim->name, fmt::format("Tile/{}.csv has no goal, 200", stage));
  }

  // Checks one column of a table, with fileOf turning a cell into a path below the resource
  // folder. Empty cells name nothing and pass. fileOf is called again for the message, so it has
  // to give the same answer twice.
  template <class FileOf>
  void EachFile(std::string_view tableName, std::string_view column, FileOf fileOf) {
    auto& table = _tables.find(tableName)->second;
    for (size_t row = 0; row < table.Count(); ++row) {
      auto name = table.Text(row, *table.Column(column));
      if (!name.empty() && !Has(fileOf(name))) Complain(table, row, column, "there is no " + fileOf(name));
    }
  }

  void Complain(const SourceTable& table, size_t row, std::string_view column, const std::string& what) {
    table.Complain(row, column, what, _complaints);
  }
  bool Has(const std::string& file) const { return Files::Exists(_resources + "/" + file); }

  std::string _resources;
  const SourceTables& _tables;
  Complaints& _complaints;
};

}  // namespace

void CheckNamedFiles(const std::string& resources, const SourceTables& tables, Complaints& complaints) {
  NamedFiles files(resources, tables, complaints);
  files.Trees();
  files.Attacks();
  files.Scripts();
  files.Grounds();
  files.Tiles();
}

}  // namespace Korvane
