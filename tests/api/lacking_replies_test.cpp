/*
 * Plays one use case after another against replies that are empty or filled with a senseless
 * number, and expects that none throws and that heroes and equipment stay held. FillWith writes
 * the number into a reply by walking its reflected type, AnswerBadly registers that reply with the
 * stub, and PLAY does this and then makes the call. The login comes first and needs sensible
 * replies, so the stub is created after it.
 */
#include "account_test.h"
#include "api/adventure/adventure_use_cases.h"
#include "api/battle/battle_use_cases.h"
#include "api/durirude/durirude_use_cases.h"
#include "api/equip/equip_use_cases.h"
#include "api/event/event_use_cases.h"
#include "api/gacha/gacha_use_cases.h"
#include "api/hero/hero_use_cases.h"
#include "api/item/item_use_cases.h"
#include "api/karma/karma_use_cases.h"
#include "api/mail/mail_use_cases.h"
#include "api/mini_game/mini_game_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "api/user/user_use_cases.h"
#include "api/world/world_use_cases.h"
#include "support/game_server_stub.h"

namespace Api {
namespace {

// One entry in every list, and that number wherever one fits.
void FillWith(int number, const Type& type, void* target) {
  // An enum takes the number as it is, so 99 or -7 can become a value that no enumerator has.
  // Kinds that aren't named in this function keep their default.
  if (type.kind == Type::Kind::Int || type.kind == Type::Kind::Enum) StoreInt(type, target, number);
  // The value is created first, as an empty optional has no place to write the number into.
  if (type.kind == Type::Kind::Optional) FillWith(number, type.element(), type.emplace(target));
  if (type.kind == Type::Kind::List) {
    type.resize(target, 1);
    FillWith(number, type.element(), type.at(target, 0));
  }
  if (type.kind != Type::Kind::Record) return;
  // ErrorCode keeps its default, so that the reply isn't taken for a refusal and the odd numbers
  // reach the code that reads the data.
  for (auto& field : type.fields())
    if (field.name != "ErrorCode") FillWith(number, field.type(), static_cast<char*>(target) + field.offset);
}

// The server answers with nothing at all (0), or with a number that means the wrong thing or nothing.
class LackingRepliesTest : public AccountTest, public testing::WithParamInterface<int> {
 protected:
  // The reply's type comes from the request itself. With the parameter 0 it stays as constructed,
  // so lists are empty.
  template <class Request>
  void AnswerBadly() {
    typename Request::Response response;
    if (GetParam() != 0) FillWith(GetParam(), TypeOf<decltype(response)>(), &response);
    stub->Answer<Request>(response);
  }

  // Empty until the test has entered with the server of AccountTest; from emplace() on the stub
  // gives the replies.
  std::optional<GameServerStub> stub;
};

// The arguments are variadic because a braced list such as {{EquipSlotType::Hat, piece}} holds a
// comma at which the preprocessor splits it; __VA_ARGS__ joins it again. The endpoint's name goes
// into the failure message, and the calls after a failed one are still played.
#define PLAY(Endpoint, ...)              \
  AnswerBadly<Api::Endpoint::Request>(); \
  EXPECT_NO_THROW(Await(Api::Endpoint::UseCase::ConnectAsync(__VA_ARGS__))) << #Endpoint

TEST_P(LackingRepliesTest, LeaveWhatIsHeld) {
  Enter();
  auto hero = Hero(0);
  auto piece = Piece(0);
  stub.emplace();
  PLAY(Adventure::GetAdventureReward, user, elixir);
  PLAY(Adventure::GetAdventureQuicklyReward, SpecificActionType::Ad, user, elixir);
  PLAY(Battle::Ready, 1, false);
  PLAY(Battle::End, {});
  PLAY(Battle::ClearRoom, {});
  PLAY(Battle::DefeatToBattle, {});
  PLAY(Battle::Continue, E_PayType::Ads, user);
  PLAY(Battle::PickSkill, 1, {1});
  PLAY(Battle::RerollSkill, 1);
  PLAY(Durirude::Info);
  PLAY(Durirude::RankUserInfo, 1);
  PLAY(Equip::EquipmentEvolution, {{piece}});
  PLAY(Equip::ChangeOption, user, piece->Uid, 0);
  PLAY(Equip::Change, hero, {{EquipSlotType::Hat, piece}});
  PLAY(Equip::Unequip, piece);
  PLAY(Equip::Reset, user, piece);
  PLAY(Equip::LevelUp, user, piece, 1);
  PLAY(Event::SeasonPassReward, 1, 1, false);
  PLAY(Event::SeasonPassLevelPaidOpen, 1, user);
  PLAY(Event::GetAttendanceReward, 1, 1);
  PLAY(Gacha::Info);
  PLAY(Gacha::Buy, 1, 10, user, InventoryType::Revenant);
  PLAY(Hero::RevenantLevelReset, hero);
  PLAY(Hero::RevenantEvolution, {{hero}});
  PLAY(Hero::RevenantCollection, user);
  PLAY(Hero::ClaimRevenantStoryReward, 1, 1);
  PLAY(Item::UseConsumeItem, 2, 1);
  PLAY(Karma::Refresh, user);
  PLAY(Mail::GetMail);
  PLAY(Mail::RewardGet, {1});
  PLAY(MiniGame::RollDiceMarble);
  PLAY(MiniGame::GetEventShop, 1, ShopMenuType::Bingo);
  PLAY(Mission::Info);
  PLAY(Mission::Reward, {1});
  PLAY(Shop::Info, ShopMenuType::All);
  PLAY(Shop::Popup);
  PLAY(Shop::Buy, 1, user, 1);
  PLAY(Shop::RecoveryBuy, elixir, user, SpecificActionType::Ad);
  PLAY(User::SeasonPass);
  PLAY(World::WorldSweep, 1, {hero}, user, elixir);
  PLAY(World::GetSeasons, user);
  PLAY(World::GetClearWorldInfo);
  PLAY(World::GetChallengeCount, user);
  // Written out because the request belongs to Hero and the use case to Character, while PLAY
  // takes one name for both.
  AnswerBadly<Api::Hero::LevelUp::Request>();
  EXPECT_NO_THROW(Await(Character::LevelUp::UseCase::ConnectAsync(user, hero)));

  EXPECT_EQ(UserCharacterUseCase().GetAll().size(), 3u);
  EXPECT_EQ(UserEquipUseCase().GetAll().size(), 3u);
  // Asked by type as well, so a piece that is still held but has been given a wrong type by a
  // reply would be noticed.
  EXPECT_EQ(UserEquipUseCase().GetAll(E_EquipType::Hat).size(), 3u);
}

#undef PLAY

// The whole list of calls runs once for each value. The test names carry the index and not the
// value, so a failure in /3 belongs to -7.
INSTANTIATE_TEST_SUITE_P(With, LackingRepliesTest, testing::Values(0, 2, 99, -7));

}  // namespace
}  // namespace Api
