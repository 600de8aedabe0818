/*
 * Gives tests a player of the sample content whose calls are answered by the server's code within
 * the same process. SetUp loads the tables, registers the answers and then begins the player, and
 * Call works only after that. Supply writes to the account that the player was made with, so tests
 * and answers see the same state.
 */
#pragma once

#include "api/battle/battle_endpoints.h"
#include "master/reward_masters.h"
#include "sample_content.h"
#include "server/answers.h"
#include "server/shaping.h"

namespace Sandbox {

// A player of the sample content and the server's answers to his calls. He is given whatever things cost.
class SamplePlayerTest : public Korvane::SampleContentTest {
 protected:
  void SetUp() override {
    SampleContentTest::SetUp();
    for (auto add : {&AddBattleAnswers, &AddHeroAnswers, &AddEquipmentAnswers, &AddItemAnswers,
                     &AddMissionAnswers, &AddShopAnswers, &AddSummonAnswers, &AddMiniGameAnswers})
      add(_answers);
    player.Begin();
    BecomeSamplePlayer(player, "starter");
  }

  template <class Request>
  typename Request::Response Call(const Request& request) {
    // Request and answer both pass through JSON, and what the server throws reaches the test.
    return FromJson<typename Request::Response>(_answers.Answer(Request::ApiName, player, ToJson(request)));
  }

  void Supply() {
    constexpr int plenty = 1'000'000, slots = 30'000;
    for (auto goods : EnumValues<GoodsType>())
      if (goods != GoodsType::None && goods != GoodsType::IAP) player.Balance(goods) = plenty;
    account.Info.RevenantInventorySlotCount = account.Info.EquipInventorySlotCount = slots;
    for (auto& ticket : account.Tickets) ticket.Amount = 100;
    for (auto& dungeon : account.Challenges) dungeon.EnterableCount = 1;
    // Items are granted at the first call only, while the goods, tickets and entries above are set
    // anew each time.
    if (std::exchange(_hasItems, true)) return;
    for (auto& item : ItemMaster::GetList())
      if (TryParseEnum<ItemType>(item->ItemType)) Grant(player, RewardType::Item, item->id, plenty);
  }

  // Wins a run, and those before it that open its world.
  void Fight(int worldId) {
    // If world 3 is opened by 2 and 2 by 1, asking for 3 fights 1, 2 and 3 in turn, leaving out
    // openers that are cleared already.
    auto opener = WorldMaster::GetOrDefault(Existing(WorldMaster::Get(worldId)).OpenWorldId);
    if (opener && !player.HasCleared(opener->World)) Fight(opener->World);
    Supply();
    auto& hero = account.Heroes[0];
    Api::Battle::Start::Request start{
        .BattleRevenants = {{.RevenantIdx = hero.RevenantIdx, .RevenantId = hero.RevenantId}}};
    // The number of rooms is taken once, from the layout; each room then needs its start, end and
    // clearing in this order.
    for (auto rooms = Call(Api::Battle::Ready::Request{.WorldId = worldId}).RoomLayout.size(); rooms > 0;
         --rooms) {
      Call(start);
      Call(Api::Battle::End::Request{.BattleInfo = {.MonsterKillCount = 10}});
      Call(Api::Battle::ClearRoom::Request());
    }
  }

  Account account;
  const std::vector<Account> nobodyElse;
  // Must stay below the two members it is made from, as members are initialized in the order of
  // their declaration.
  Player player{account, JourneyDay().AddSeconds(12 * 3600), nobodyElse};

 private:
  Answers _answers;
  bool _hasItems = false;
};

}  // namespace Sandbox
