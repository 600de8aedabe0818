#include "data/equipment/data_item.h"

#include "engine/core/text.h"
#include "framework/upward.h"

namespace Korvane {

DataItem::DataItem(Row<ItemMaster> master, int count) : Master(std::move(master)) {
  if (!Master) return;
  Count = count;
  ReadEnum(Master->ItemType, ItemType);
}

DataItem::DataItem(int itemId, int count) : DataItem(ItemMaster::GetOrDefault(itemId), count) {
  if (Master)
    ItemId = itemId;
  else
    LogError("not found item id : {}", itemId);
}

DataItem::DataItem(const std::string& itemType, int count) : DataItem(ItemMaster::OfType(itemType), count) {
  if (Master)
    ItemId = Master->id;
  else
    LogError("not found item type : {}", itemType);
}

std::string DataItem::Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
std::string DataItem::Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }
std::string DataItem::Location() const { return Master ? LocalizeAll(Master->LocationKey) : ""; }

std::string DataItem::SpriteAtlas() const {
  return Master && !Master->SpriteAtlas.IsNull() ? Master->SpriteAtlas : "Atlas_IconBasics";
}

std::string LocalizeAll(std::string_view keys) {
  std::vector<std::string> texts = Split(keys, ';');
  for (auto& text : texts) text = LocalizeText(text);
  return fmt::format("{}", fmt::join(texts, " "));
}

}  // namespace Korvane
