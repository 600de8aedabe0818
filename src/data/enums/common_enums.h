/*
 * Numbered names for worlds, gear, currencies, shops, mail and scenes. A member without a number
 * takes the previous one plus 1, starting from 0, so a member put in the middle shifts those after
 * it up to the next explicit number. Several lists share names but not numbers, which makes a
 * plain cast between them wrong.
 */
#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"
#include "master/enums.h"

namespace Korvane {

ENUM(E_ServerDev, Dev, Dev2);
// None is -1, so a zeroed value means Gloomrift and "no world" has to be set explicitly.
ENUM(E_WorldType, None = -1, Gloomrift, Storehouse, Durirude, Zedizev, Tutorial, Prologue, Invasion,
     BattleExperience, Test = 9999);
ENUM(E_WorldDifficulty, None, Normal, Hard, Max);
ENUM(E_StorehouseType, Gold = 1001, LevelUp, Weapon);
ENUM(E_TowerWorldType, Battle = 1, Trap, Bullet, Dark);
// Real types are 1 to 6. Default at 0 stands before them and Count at 7 only marks the end.
ENUM(E_EquipType, Default, Weapon, Armor, Hat, Necklace, Ring, Pet, Count);
ENUM(E_WeaponType, Default, Sword, Staff, Book, Gun, Blunt);
ENUM(E_ItemType, None, Coin, Moonstone, Onyx, Equip, Elixir, Gacha, SeasonPassExp, SubWorldTicket,
     EquipOptionTicket, Karma, AccountExp, ProfileImage, ProfileFrame, Material, MemoryPiece,
     RandomMemoryPiece, MemoryShard, OblivionShard, RevenantSummonSpecial, RevenantSummon,
     EquipmentSummonSpecial, EquipmentSummon, SpinTicket, LuckyPendant, Invasion, MarbleDice, ConsumableItem,
     Revenant, PaidSeasonPass);
// The numbers equal those of the same names in E_ItemType, for example MemoryShard at 17 in both.
// Stamina is the exception: 5 is Elixir there. A new member in the middle of E_ItemType would
// break the match.
ENUM(E_HeaderItemType, Coin = 1, Moonstone, Onyx, Stamina = 5, MemoryShard = 17, OblivionShard,
     RevenantSummonSpecial, RevenantSummon, EquipmentSummonSpecial, EquipmentSummon);
ENUM(E_CosmeticType, ProfileImage, ProfileFrame);
ENUM(E_PayType, Cash, Gem, Coin, Item, Free, Ads);
ENUM(E_DailyTicketId, SubWorld = 1);
ENUM(E_ShopBuyType, Invalid, Currency, Advertisement);
ENUM(E_RecoveryBuyType, Invalid, Gem, AD);
// Not interchangeable with E_PayType: Coin is 1 here and 2 there.
ENUM(E_ShopPayType, Invalid, Coin, FreeGem, PayGem, Free, Cash, Karma, MemoryShard, OblivionShard, Gacha);
ENUM(E_BuildPhase, INVALID = -1, DEVELOP, QA, PRODUCTION, LIVE_DEVELOP, DEVELOP2, CHINA);
ENUM(E_MailType, Normal, Notice);
ENUM(E_MailStatus, Unread, Read);
// Numbered apart from E_ItemType: Coin and Equip agree, but Gacha is 12 here and 6 there.
ENUM(E_MailItemType, Coin = 1, Gem, Item, Equip, Hero, Stamina, CraftTicket, Skin, HeroPiece, Package, Revive,
     Gacha, SpExp, PaidSeasonPass, SubWorldTicket, EquipOptionTicket, ShopMileage, RaidMileage, ProfileImage,
     ProfileFrame);
ENUM(E_StoreType, Invalid, Apple, Google, One, Galaxy);
// Slots count from 0, one below the types in E_EquipType up to Necklace; the second ring slot then
// brings Pet to 6 in both. MaxSlot, 7, is the number of slots.
ENUM(E_EquipSlot, Invalid = -1, Weapon, Armor, Hat, Necklace, RingRight, RingLeft, Pet, MaxSlot);
ENUM(E_MainEventType, SeasonPass = 1, SummonEvent, LobbyBanner);
ENUM(E_GuideType, Mission = 1, Adventure, Inventory, CraftCharCombine, CraftEquipCombine,
     CraftEquipConversion, Storehouse, Seasonpass, Spin, Zedizev, Summon, Bingo, GuideMission, Pickup,
     Combine, Marble, RevenanstRegular, Invasion, CollectEvent);
// The explicit numbers leave gaps at 13, 18, 22, 24 and 28 and hold the later scenes at their
// values.
ENUM(E_Scene, Invalid = -1, ScEntry, ScLobby, ScGloomriftMain, ScBattle, ScCharacter, ScCharacterLevelUp,
     ScCharacterInfo, ScTeamEdit, ScTitle, ScEquipList, ScFusion, ScDownload, ScBattleTest, ScShop = 14,
     ScSetting, ScSubWorldSelect, ScTowerSelect, ScCharacterList = 19, ScInventory, ScConversion,
     ScSeasonPass = 23, ScAscension = 25, ScDungeonStart, ScStory, ScBattleContents = 29, ScRevenentList,
     ScBattleReady, ScGacha, ScGloomriftSelect, ScGloomriftReady, ScRevenentCollection, ScCharacterCombine,
     ScCharacterInfoUIOff, ScDialogue, ScEquipCombine, ScSummonsCharacter, ScSummonsEquipment, ScAbadonMain,
     ScAbadonReady, ScMaterialMain, ScMaterialReady, ScEventContents, ScEventSpin, ScSweepClear, ScEventBingo,
     ScEventPickup, ScEventCombine, ScEventInvasionMain, ScEventInvasionReady, ScEventMarble,
     ScEventRevenantRegular, ScEventCollect, Dialogue, Back);

}  // namespace Korvane
