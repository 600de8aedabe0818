#pragma once

#include <string>

#include "engine/core/task.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/data/util/text_format.h"
#include "framework/framework.h"

namespace Korvane {

class DataCharacterAbility;
class DataCharacterHero;
class DataCosmetic;
class DataEquip;
class DataHeroSkill;
struct DataHeroSkin;
struct DataHeroTagSkill;
class DataItem;
struct DataReward;
class DataTimeEffect;
struct DataWorldInfo;
struct EquipMaster;
struct ItemMaster;
struct RevenantMaster;
struct RewardBase;

// A picture in an atlas.
struct Icon {
  std::string Atlas;
  std::string Sprite;

  static Icon Common(std::string name) { return {"Atlas_Common", std::move(name)}; }
  static Icon Item(std::string name) { return {"Atlas_IconBasics", std::move(name)}; }
  static Icon Buff(std::string name) { return {"Atlas_IconBuff", std::move(name)}; }
  static Icon Equip(std::string name) { return {"Atlas_IconEquip", std::move(name)}; }
  static Icon Battle(std::string name) { return {"Atlas_Battle", std::move(name)}; }
  static Icon Lobby(std::string name) { return {"Atlas_SceneLobby", std::move(name)}; }
  static Icon World(std::string name) { return {"Atlas_WorldImg", std::move(name)}; }
  static Icon HeroSkill(std::string heroName) { return {"Atlas_IconCharacterSkills", std::move(heroName)}; }
  static Icon Tutorial(std::string name) { return {"Atlas_Tutorial", std::move(name)}; }
  static Icon ShopCharge(std::string name) { return {"Atlas_Shop_Charge", std::move(name)}; }
  static Icon EquipType(const std::string& typeName) { return Common("Ico_Chinfo_" + typeName); }
  static Icon Rarity(std::string_view rarity) { return Common("Icon_Grade_" + std::string(rarity)); }
  // One that holds text, in the player's language.
  static Icon Localized(const std::string& atlas, std::string name);

  // What each thing looks like.
  static Icon Of(const DataItem& data);
  static Icon Of(const DataReward& data);
  static Icon Of(const DataEquip& data);
  static Icon Of(const DataCosmetic& data);
  static Icon Of(const DataHeroSkin& data);
  static Icon Of(const DataHeroTagSkill& data);
  static Icon Of(const DataHeroSkill& data);
  static Icon Of(const DataCharacterAbility& data);
  static Icon Of(const DataTimeEffect& data);
  static Icon Of(const DataWorldInfo& data);
  static Icon Of(const DataCharacterHero& data);
  static Icon Of(const RevenantMaster& row);
  static Icon Of(const ItemMaster& row);
  static Icon Of(const std::shared_ptr<RewardBase>& reward);
  static Icon BackgroundOf(const DataWorldInfo& data);
  static Icon RelicFrameOf(const DataHeroSkill& data);
  static Icon PortraitOf(const RevenantMaster& row);
  static Icon PieceOf(const RevenantMaster& row);
  static Icon WeaponOf(const RevenantMaster& row);
};

// Filling texts and pictures of the interface.
struct UIExtension {
  // Where the label is missing, a line in the log says so.
  static void Text(Label* label, std::string msg);
  static void Text(Label* label, int64_t number) { Text(label, std::to_string(number)); }
  // With "{0}" and so on.
  static void Text(Label* label, std::string_view msg, const TextArguments& args) {
    Text(label, FormatText(msg, args));
  }

  static void SetAlpha(Graphic& graphic, float alpha) { graphic.SetAlpha(alpha); }
  // Of 255.
  static void SetColor(Graphic& graphic, int r, int g, int b, int a);

  // Shows the picture as soon as it is there; until then the image draws nothing, but keeps its place. The
  // last request for an image counts.
  static void LoadIcon(Image* image, Icon icon) { LoadIconInPlaceAsync(image, std::move(icon)).Forget(); }
  static Task<> LoadIconInPlaceAsync(Ptr<Image> image, Icon icon);
  // The same, with the image's object hidden, and ends when it has loaded.
  static Task<> LoadIconAsync(Ptr<Image> image, Icon icon);
  // A sprite with a file of its own.
  static Task<> LoadSpriteAsync(Ptr<Image> image, std::string path);
};

}  // namespace Korvane
