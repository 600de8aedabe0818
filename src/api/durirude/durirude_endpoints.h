/*
 * Declares the calls for the tower's lobby, its ranking board and the heroes of one ranked player,
 * with the records that describe such a hero and the equipment on it. Being plain ENDPOINTs, they
 * aren't sent across the daily reset.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/battle_packets.h"

namespace Api::Model::Durirude {

struct DurirudeEquip {
  FIELDS((int, EquipId), (int, Level), (std::vector<int>, SubSkills))
};

struct DurirudeHero {
  FIELDS((int, HeroId), (int, Level), (int, AscensionLevel), (std::vector<DurirudeEquip>, DurirudeEquips))
};

}  // namespace Api::Model::Durirude

// The ranked tower of the season.
namespace Api::Durirude {

ENDPOINT(Info, "World/EnterDurirudeLobby", REQUEST(),
         RESPONSE((std::vector<ClearDurirudeWorldPacket>, DurirudeClearData),
                  (std::vector<int>, InSeasonWorldIds), (std::vector<MyDurirudeRankingPacket>, MyRankingData),
                  (std::vector<MyPrevDurirudeRankingPacket>, MyPrevRankingData)));

ENDPOINT(RankList, "World/GetDurirudeRankingBoard", REQUEST((int, OffSet), (int, Limit)),
         RESPONSE((std::vector<UserDurirudeRankingPacket>, RankingData)));

// The heroes are pointers because either may be missing from the reply, so test each before use.
ENDPOINT(RankUserInfo, "api/durirude/RankUserInfo", REQUEST((int64_t, TargetPlayerId)),
         RESPONSE((std::shared_ptr<Model::Durirude::DurirudeHero>, MainHero),
                  (std::shared_ptr<Model::Durirude::DurirudeHero>, SubHero)));

}  // namespace Api::Durirude
