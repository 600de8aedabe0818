#include "app/journey/step.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"

// Content that lacks something here and there, as where the tables are newer than the game or a file is damaged.
namespace Korvane {
namespace {

// A world's row, its rooms with their doors and tiles, and the scene for them: without these there is no world that
// could be played to its end.
bool IsWorldItself(std::string_view name) {
  constexpr std::string_view parts[] = {"Tile/", "Stage/", "Scenes/ScBattle.", "Prefabs/UI/BattleUI."};
  return name == "WorldMaster" || name == "StageMaster" || name.ends_with("RoomMaster") ||
         std::ranges::any_of(parts, [name](auto part) { return name.starts_with(part); });
}

// What is lost of one file, always the same.
class Losses {
 public:
  Losses(uint32_t seed, std::string_view file) : _dice(seed) {
    for (auto letter : file) _dice.seed(_dice() + static_cast<uint8_t>(letter));
  }

  bool OneIn(uint32_t count) { return _dice() % count == 0; }

  // A table's file: keys, each with the cells of its row.
  std::string Table(const std::string& file) {
    MessagePackReader reader(file);
    MessagePackWriter rows;
    uint32_t count = 0;
    for (auto left = reader.ReadMapSize(); left > 0; --left) {
      auto key = reader.ReadValue(), row = reader.ReadValue();
      if (OneIn(1000)) continue;
      Value::List cells;
      for (auto& cell : row.AsList()) cells.push_back(OneIn(5000) ? Blank(cell) : cell);
      rows.Write(key);
      rows.Write(Value(std::move(cells)));
      ++count;
    }
    MessagePackWriter table;
    table.WriteMapSize(count);
    return table.bytes + rows.bytes;
  }

  // Of a layout, a tree or an animation.
  Value Parts(const Value& whole) {
    if (whole.IsList()) {
      Value::List left;
      for (auto& part : whole.AsList())
        if (!OneIn(5000)) left.push_back(Parts(part));
      return left;
    }
    if (!whole.IsObject()) return whole;
    Value::Members left;
    for (auto& [name, part] : whole.AsMembers())
      if (!OneIn(5000)) left.emplace_back(name, Parts(part));
    return left;
  }

 private:
  static Value Blank(const Value& cell) {
    if (cell.IsString()) return "";
    if (cell.IsList()) return Value::List();
    if (cell.IsNumber()) return 0;
    return cell.IsBool() ? Value(false) : Value();
  }

  std::mt19937 _dice;
};

// The files are this game's own copies.
void LoseFiles(uint32_t seed) {
  auto folder = Files::ShippedFolder() + "/Resources/";
  for (auto& file : Files::List(folder, true)) {
    Losses losses(seed, file);
    if (file == "ConfigData.json" || IsWorldItself(file)) continue;
    if (losses.OneIn(500))
      Files::Delete(folder + file);
    else if (file.ends_with(".json"))
      Files::Write(folder + file, WriteJson(losses.Parts(ParseJson(Files::Read(folder + file).value()))));
  }
}

void LoseContent(const Step& step) {
  auto seed = static_cast<uint32_t>(step.Integer(2));
  LoseFiles(seed);
  MasterLoader::SetSource([seed](std::string_view table) {
    auto rows = MasterLoader::Unwrap(Files::Read(MasterLoader::PathOf(table)).value());
    return IsWorldItself(table) ? rows : Losses(seed, table).Table(rows);
  });
}

[[maybe_unused]] const bool lossSteps = AddSteps({{"lose content NUMBER", AtOnce(&LoseContent)}});

}  // namespace
}  // namespace Korvane
