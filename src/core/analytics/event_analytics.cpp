/*
 * Turns what happens in the game into named events with key-value lists and hands them to
 * OutsideServices under the service name "event-analytics". The logger methods keep nothing
 * between calls: what their arguments lack they read at that moment from the master tables, the
 * user models and DescribeBattle. The helpers in the unnamed namespace build the nested parts,
 * such as reward lists and hero records, so that events which share a part send it in the same
 * shape.
 */
#include "core/analytics/event_analytics.h"

#include "core/analytics/battle_summary.h"
#include "core/analytics/outside_services.h"
#include "data/characters/data_character_hero.h"
#include "data/packets/shop_packets.h"
#include "framework/upward.h"
#include "master/config_masters.h"
#include "master/world_masters.h"
#include "userdata/heroes/hero_rewards.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/seasons/user_season_pass_model.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using Values = Value::Members;

void Track(const std::string& name, Values values = {}) {
  OutsideServices::Track("event-analytics", name, std::move(values));
}

// Expands the product's reward group into one record per reward. The field names are the keys that
// ToDictionary yields, so a change there changes the events too.
Value RewardsOf(const ShopProductPacket& product) {
  Value::List rewards;
  for (auto& reward : RewardMasterExtension::ToRewardBases(product.RewardGroupId)) {
    Values values;
    for (auto& [key, text] : RewardExtension::ToDictionary(reward)) values.emplace_back(key, text);
    rewards.push_back(values);
  }
  return rewards;
}

// Health is RemainHp only while FlagRemainHp is set, otherwise Hp(). With the flag set, RemainHp
// 40 and Hp() 100, the event says 40.
Value HeroOf(const DataCharacterHero& hero) {
  Value::List items, skills;
  for (auto& equip : hero.Equips()) items.push_back(equip->Name());
  for (auto& ability : hero.CharacterAbilities) skills.push_back(ability->Name());
  return Values{{"revenant_id", std::to_string(hero.Master->id)},
                {"revenant_level", hero.Level},
                {"revenant_health", hero.FlagRemainHp ? hero.RemainHp : hero.Hp()},
                {"revenant_power", hero.GetBattlePower()},
                {"revenant_item_list", items},
                {"revenant_skill_list", skills}};
}

// One or two.
Value HeroesOf(const Shared<DataCharacterHero>& main, const Shared<DataCharacterHero>& sub) {
  // Main comes before sub. A null hero is skipped, so a party of one gives a list of one record
  // and not a gap.
  Value::List heroes;
  for (auto& hero : {main, sub})
    if (hero) heroes.push_back(HeroOf(*hero));
  return heroes;
}
// A null hero counts as 0, which lets BattleResult add up both heroes without asking whether there
// is a second.
int PowerOf(const Shared<DataCharacterHero>& hero) { return hero ? hero->GetBattlePower() : 0; }
// An empty team slot becomes a null hero, which HeroesOf then leaves out.
Shared<DataCharacterHero> DataOf(const UserTeamModel::Member& member) {
  return member ? member->DataCharacter : nullptr;
}

// The summary counts refreshes used, while the event wants those left. The allowance comes from
// one of two config keys, depending on whether the paid season pass is open: 5 allowed and 2 used
// gives 3.
int RelicShopRefreshesLeft(const BattleSummary& battle) {
  bool isPassOpen = UserSeasonPassUseCase().GetInfo()->IsOpenPaidPass;
  auto key = isPassOpen ? "RelicShopRefreshSeasonPassCount" : "RelicShopRefreshNormalCount";
  return GlobalConfigMaster::GetInt(key, 0) - battle.RelicShopRefreshCount;
}

}  // namespace

// The account id travels with "login" alone; "ta_login" carries no values.
void SDKThinkingDataEvent::Login(const std::string& accoundIdx) {
  Track("login", {{"account", accoundIdx}});
  Track("ta_login");
}
// The order mirrors Login, so the "ta_" pair lies within the other one. Neither event carries the
// account id.
void SDKThinkingDataEvent::Logout(const std::string&) {
  Track("ta_logout");
  Track("logout");
}

// Heroes and power come from the team that is passed in, not from DescribeBattle as in
// BattleResult. worldId has to name a world in WorldMaster.
void SDKThinkingDataEvent::BattleStart(int worldId, const UserTeamModel& teamModel) {
  auto world = WorldMaster::Get(worldId);
  Track("battle_start", {{"battle_type", std::string(world->WorldType)},
                         {"stage_id", std::to_string(world->Index)},
                         {"battle_id", std::to_string(worldId)},
                         {"total_power", teamModel.GetTotalBattlePower()},
                         {"revenant_info", HeroesOf(DataOf(teamModel.Main()), DataOf(teamModel.Sub()))}});
}

// Takes one summary of the battle and sends it as "battle_win" or "battle_lose". Both share most
// values; a win adds is_first, attack_num and charge_num, a loss adds fail_reason.
void SDKThinkingDataEvent::BattleResult(bool isClear) {
  auto battle = DescribeBattle();
  auto world = WorldMaster::Get(battle.WorldId);
  auto user = GetHeaderUserModel();
  Value::List items, skills;
  for (auto& item : battle.PickItems)
    items.push_back(Values{{"item_id", std::to_string(item.ItemId)}, {"item_num", item.ItemValue}});
  for (auto& name : battle.SkillNames) skills.push_back(name);

  // stage_step is the world's Index as a number, whereas BattleStart sends the same Index as text
  // under stage_id.
  Values values{{"battle_id", std::to_string(battle.WorldId)},
                {"stage_step", world->Index},
                {"battle_type", std::string(world->WorldType)},
                {"get_item_info", items}};
  // Appends at the end, so the order of the calls below is the order of the values in the event.
  auto add = [&](const char* name, Value value) { values.emplace_back(name, std::move(value)); };
  // A first clear is known by its world id matching FirstClearWorldId, so that id has to be set
  // before this runs. A loss without a hint gets the general game-over text, so fail_reason isn't
  // left empty for want of a hint.
  if (isClear)
    add("is_first", battle.WorldId == GameDataManager::Instance().FirstClearWorldId);
  else
    add("fail_reason", battle.DefeatHint.empty() ? LocalizeText("GAME_OVER_TEXT_11") : battle.DefeatHint);
  add("duration", battle.PlayTimeSec);
  add("total_power", PowerOf(battle.Main) + PowerOf(battle.Sub));
  if (isClear) {
    add("attack_num", battle.NormalHitCount);
    add("charge_num", battle.ChargeStartCount);
  }
  add("tag_num", battle.TagCount);
  // Without a user model, rank and exp go out as 0 and the event is still sent.
  add("rank", user ? user->Level : 0);
  add("exp", user ? user->Exp : 0);
  add("soul_reroll", RelicShopRefreshesLeft(battle));
  add("soul_level", battle.SoulLevel);
  add("soul_total", battle.SoulTotal);
  add("soul_skill_list", skills);
  add("revenant_info", HeroesOf(battle.Main, battle.Sub));
  Track(isClear ? "battle_win" : "battle_lose", std::move(values));
}

// The payment type's name is looked up among the item types. When an item matches, its id and
// localized name describe the payment; otherwise the id is "0" and the name is that of the payment
// type itself.
void SDKThinkingDataEvent::ShopBuy(const ShopModel& shopModel) {
  auto& product = *shopModel.Product;
  auto payment = EnumName(product.PaymentType);
  auto paidWith = ItemMaster::First<&ItemMaster::ItemType>(NullableString(payment));
  auto id = paidWith ? std::to_string(paidWith->id) : "0";
  auto name = paidWith ? LocalizeText(paidWith->NameKey) : payment;
  int price = product.PriceToPay();
  // The same payment again, as a list of one. The amount is text here and a number in
  // resource_num: a price of 300 goes out as "300" and as 300.
  Value::List used{Values{{"item_id", id}, {"item_name", name}, {"item_num", std::to_string(price)}}};
  Track("shop_buy", {{"resource_id", id},
                     {"resource_name", name},
                     {"resource_num", price},
                     {"product_id", std::to_string(product.ProductId)},
                     {"product_name", LocalizeText(product.NameKey)},
                     {"use_item_info", used},
                     {"get_item_info", RewardsOf(product)}});
}

// Gets no order id, unlike ShopBuyIAP and ShopFailBuyIAP, which send the one they are given. The
// currency is named currency_type here but price_currency in ShopBuyIAP.
void SDKThinkingDataEvent::ShopStartBuyIAP(const ShopProductPacket& product) {
  Track("init_order", {{"order_id", ""},
                       {"product_id", std::to_string(product.ProductId)},
                       {"product_name", LocalizeText(product.NameKey)},
                       {"price", product.PriceToPay()},
                       {"currency_type", product.Currency}});
}

// Price, currency and rewards are all taken from the product packet; the order id is the one value
// that comes from the caller.
void SDKThinkingDataEvent::ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) {
  Track("in_app_pay", {{"order_id", orderId},
                       {"product_id", std::to_string(product.ProductId)},
                       {"product_name", LocalizeText(product.NameKey)},
                       {"price", product.PriceToPay()},
                       {"price_currency", product.Currency},
                       {"payment_way", ""},
                       {"is_first", false},
                       {"get_item_info", RewardsOf(product)}});
}

// The price goes under pay_amount here. errorMsg is passed on unchanged as fail_reason, a key that
// "battle_lose" uses too.
void SDKThinkingDataEvent::ShopFailBuyIAP(const ShopProductPacket& product, const std::string& orderId,
                                          const std::string& errorMsg) {
  Track("payment_fail", {{"order_id", orderId},
                         {"pay_amount", product.PriceToPay()},
                         {"product_id", std::to_string(product.ProductId)},
                         {"product_name", LocalizeText(product.NameKey)},
                         {"product_num", 1},
                         {"product_type", ""},
                         {"fail_reason", errorMsg}});
}

// Going from level 9 to 10 sends rank 10 and rank_before 9.
void SDKThinkingDataEvent::LevelUp(int prevLevel, int level) {
  Track("rank_up", {{"rank", level}, {"rank_before", prevLevel}});
}

// The caller's eventName becomes the name of the sent event, and it also decides which of the
// optional values below are added.
void SDKThinkingDataEvent::Ads(const std::string& eventName, const std::string& adId,
                               const std::string& placement, const std::string& currentPage,
                               const AdResponseInfo& info, double time) {
  Values values{{"ad_platform", "Google"},
                {"ad_id", adId},
                {"ad_type", info.SourceName},
                {"ad_placement_name", placement},
                {"current_page", currentPage}};
  // The group name is added for these three events alone, and left out altogether when it is
  // empty.
  bool isOnScreen = eventName == "ta_ad_show" || eventName == "ta_ad_click" || eventName == "ta_ad_close";
  if (isOnScreen && !info.MediationGroupName.empty())
    values.emplace_back("ad_app_name", info.MediationGroupName);
  // time matters just for the closing event. The cast drops the fraction, so 12.9 is sent as 12.
  if (eventName == "ta_ad_close") values.emplace_back("ad_play_duration", static_cast<int>(time));
  Track(eventName, std::move(values));
}

}  // namespace Korvane
