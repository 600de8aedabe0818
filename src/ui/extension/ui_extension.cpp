/*
 * Turns game data into the atlas and sprite names of its picture, and loads pictures into images
 * so that a slow load doesn't replace a later one. An Icon goes through FromAtlas or FromFile,
 * which yield a sprite, and ShowAsync puts it on the image if no newer request has come since. Its
 * callers hide the image first and show it again only when ShowAsync says true and there is a
 * sprite. The count of requests sits on the image's object, so atlas and file loads for one image
 * compete in the same count.
 */
#include "ui/extension/ui_extension.h"

#include "data/characters/data_character_ability.h"
#include "data/characters/data_character_hero.h"
#include "data/characters/data_hero_skin.h"
#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_equip.h"
#include "data/equipment/data_item.h"
#include "data/rewards/data_reward.h"
#include "data/run/data_world_info.h"
#include "data/skills/data_hero_skill.h"
#include "data/skills/data_hero_tag_skill.h"
#include "data/skills/data_time_effect.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_services.h"
#include "userdata/heroes/hero_rewards.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

// Counts the requests for an image, so that a slow one doesn't replace a newer.
class IconRequests : public Component {
  COMPONENT(IconRequests, Component)
 public:
  int Count = 0;
};
REGISTER_COMPONENT(IconRequests);

using Load = Task<Shared<Sprite>> (*)(Icon);

// Art that doesn't exist gets a stand-in made of its name.
Task<Shared<Sprite>> FromFile(Icon icon) {
  auto sprite = co_await AssetServices::Loader->LoadAsync<Sprite>(icon.Sprite);
  co_return sprite ? sprite : Sprite::StandIn(icon.Sprite);
}

// What an atlas lacks may lie alone, in a folder of its name.
Task<Shared<Sprite>> FromAtlas(Icon icon) {
  auto name = ReplaceAll(icon.Sprite, ".png", "");
  if (name.empty()) co_return nullptr;
  auto path = "SpriteAtlas/" + icon.Atlas;
  auto atlas = co_await AssetServices::Loader->LoadAsync<Atlas>(path);
  auto sprite = atlas ? atlas->Find(name) : nullptr;
  if (!sprite || !sprite->Missing.empty()) co_return co_await FromFile({.Sprite = path + "/" + name});
  // It keeps its atlas, which would be read anew for the next one.
  co_return Shared<Sprite>(atlas, sprite.get());
}

// Whether this request is still the image's last when its picture is there.
Task<bool> ShowAsync(Ptr<Image> image, Icon icon, Load load) {
  // The image must exist here; both callers check that before they call.
  auto& requests = image->Host().GetOrAdd<IconRequests>();
  // Taken before the await. If request 2 raises Count to 2 while request 1 still loads, request 1
  // finds 2 != 1 and leaves the image alone.
  int own = ++requests.Count;
  auto sprite = co_await load(std::move(icon));
  // The image may be gone after the load, so it is tested again before its host is touched.
  if (!image || image->Host().GetOrAdd<IconRequests>().Count != own) co_return false;
  image->sprite = sprite;
  co_return true;
}

Task<> ShowHiddenAsync(Ptr<Image> image, Icon icon, Load load) {
  if (!image) co_return;
  image->Host().SetActive(false);
  // Without a picture it would be a white area.
  if (co_await ShowAsync(image, std::move(icon), load))
    image->Host().SetActive(static_cast<bool>(image->sprite));
}

}  // namespace

Icon Icon::Localized(const std::string& atlas, std::string name) {
  // The language's enum name becomes a folder in front of the atlas, below the SpriteAtlas/ that
  // FromAtlas adds.
  return {EnumName(OptionSaveData::Instance().Language()) + "/" + atlas, std::move(name)};
}

Icon Icon::Of(const DataItem& data) { return {data.SpriteAtlas(), data.Icon()}; }
Icon Icon::Of(const DataReward& data) { return {data.SpriteAtlas, data.Icon}; }
Icon Icon::Of(const DataEquip& data) { return Equip(data.Master->Icon); }
Icon Icon::Of(const DataCosmetic& data) { return {data.SpriteAtlas(), data.Icon()}; }
Icon Icon::Of(const DataHeroSkin& data) {
  // Without a Master the name is empty, which FromAtlas answers with null, so the image stays
  // hidden.
  return {"Atlas_IconEquipped", data.Master ? std::string(data.Master->Icon) : ""};
}
Icon Icon::Of(const DataHeroTagSkill& data) { return HeroSkill(data.Master->Icon); }
Icon Icon::Of(const DataHeroSkill& data) { return {"Atlas_IconSkill", data.Master->Icon}; }
Icon Icon::Of(const DataCharacterAbility& data) { return Common(data.Icon); }
Icon Icon::Of(const DataTimeEffect& data) { return Battle(data.Master->Icon); }
Icon Icon::Of(const DataWorldInfo& data) { return World(data.Icon()); }
Icon Icon::Of(const DataCharacterHero& data) { return Of(*data.Master); }
Icon Icon::Of(const RevenantMaster& row) { return {"Atlas_IconEquipped", row.Icon}; }
Icon Icon::Of(const ItemMaster& row) {
  // A row that names no atlas of its own falls back to the one of Icon::Item.
  return row.SpriteAtlas.IsNull() ? Item(row.Icon) : Icon{row.SpriteAtlas, row.Icon};
}

// The first kind that yields data wins. A hero gives its portrait here, not the picture that
// Of(RevenantMaster) gives. Where no kind fits, the Icon is empty and nothing is shown.
Icon Icon::Of(const Reward& reward) {
  if (auto hero = RewardExtension::GetDataRevenant(reward)) return PortraitOf(*hero->Master);
  if (auto equip = RewardExtension::GetDataEquip(reward)) return Of(*equip);
  if (auto cosmetic = RewardExtension::GetDataCosmetic(reward)) return Of(*cosmetic);
  auto item = RewardExtension::GetDataItem(reward);
  return item ? Of(*item) : Icon();
}

Icon Icon::BackgroundOf(const DataWorldInfo& data) { return World(data.IconBg()); }
Icon Icon::RelicFrameOf(const DataHeroSkill& data) { return {"Atlas_IconSkill", data.RelicGradeFrame()}; }
Icon Icon::PortraitOf(const RevenantMaster& row) { return {"Atlas_CharacterPortrait", row.Icon}; }
Icon Icon::PieceOf(const RevenantMaster& row) { return {"Atlas_IconPiece", row.Icon}; }
Icon Icon::WeaponOf(const RevenantMaster& row) {
  return Common("Ico_Chinfo_Type_" + row.WeaponType + row.ElementType);
}

void UIExtension::Text(Label* label, std::string msg) {
  // The text is moved only where there is a label, so the log line still has it.
  if (label)
    label->text = std::move(msg);
  else
    LogError("Invalid SetText : {}", msg);
}

void UIExtension::SetColor(Graphic& graphic, int r, int g, int b, int a) {
  // Divided as floats, since whole numbers would turn all from 0 to 254 into 0; 51 becomes 0.2.
  // Nothing is clamped.
  graphic.color = {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
                   static_cast<float>(a) / 255};
}

Task<> UIExtension::LoadIconInPlaceAsync(Ptr<Image> image, Icon icon) {
  if (!image) co_return;
  image->SetEnabled(false);
  // False means that a newer request has taken the image over, and showing it is left to that one.
  if (co_await ShowAsync(image, std::move(icon), &FromAtlas))
    image->SetEnabled(static_cast<bool>(image->sprite));
}

Task<> UIExtension::LoadIconAsync(Ptr<Image> image, Icon icon) {
  return ShowHiddenAsync(image, std::move(icon), &FromAtlas);
}

Task<> UIExtension::LoadSpriteAsync(Ptr<Image> image, std::string path) {
  return ShowHiddenAsync(image, {.Sprite = std::move(path)}, &FromFile);
}

}  // namespace Korvane
