#pragma once

#include "engine/assets/asset_link.h"
#include "engine/core/log.h"
#include "engine/core/ordered_map.h"
#include "engine/draw/sprite.h"
#include "engine/reflect/json.h"
#include "framework/framework.h"

namespace Tarsel {

// A designer's table of pictures, shipped as "SpriteTable/" and its class's name:
//
//   struct EquipFrameTable : SpriteTableBase<EquipFrameTable, int> {};
//   …
//   _frame->sprite = EquipFrameTable::Find(rarity);
template <class T, class TKey>
struct SpriteTableBase {
  using Dic = OrderedMap<TKey, AssetLink<Sprite>>;
  FIELDS((Dic, _dic))

  // Null while there is none.
  static const T* Get() {
    static std::unique_ptr<T> cache;
    if (cache) return cache.get();
    auto path = "SpriteTable/" + std::string(PlainNameOf<T>());
    if (auto text = BuiltinAssets().Load<TextAsset>(path)) cache = std::make_unique<T>(RecordIn<T>(*text));
    return cache.get();
  }
  // Null for a key without a picture.
  static Shared<Sprite> Find(TKey key) {
    auto* table = Get();
    auto* sprite = table ? table->_dic.Find(key) : nullptr;
    return sprite ? sprite->Shared() : nullptr;
  }
};

}  // namespace Tarsel
