#pragma once

#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"

// The pairs of heroes for each kind of world; the main hero first.
namespace Api::Team {

ENDPOINT(GetTeamInfo, "Revenant/GetTeamInfo", REQUEST(), RESPONSE((std::vector<TeamInfoPacket>, TeamInfo)));

ENDPOINT_ACROSS_DAYS(Edit, "Revenant/ModifyTeam",
                     SETTING_REQUEST((int64_t, TeamIdx), (std::vector<int64_t>, Members)), RESPONSE());

ENDPOINT(EditName, "Revenant/EditName", SETTING_REQUEST((int, TeamIndex), (std::string, TeamName)),
         RESPONSE());

}  // namespace Api::Team
