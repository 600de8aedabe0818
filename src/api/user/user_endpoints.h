/*
 * Declares the calls for signing in, the profile, the lobby, notices and a few services around
 * them, each binding a server path to its request and response fields. A use case fills the
 * Request, awaits ConnectAsync and reads the response, where null means that the call brought
 * nothing. Where the response has no fields, its mere presence tells of success.
 */
#pragma once

#include "api/common/alert_type.h"
#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"
#include "data/packets/lobby_packets.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

// Signing in, the account itself, and what the lobby needs of it.
namespace Api::User {

ENDPOINT(GetAuthInfo, "Auth/GetAuthInfo",
         REQUEST((std::string, DeviceModel), (Korvane::StoreType, StoreType), (std::string, Region),
                 (std::string, VID),  // the member id of the sign-in service
                 (int, VenderType),   // the way of signing in, as that service numbers it
                 (std::string, SessionKey)),
         RESPONSE((int64_t, AccountIdx), (std::string, Nickname), (std::string, VID)));

// The request has no fields of its own. ServerTime is what LoginUseCase sets the clock by before
// it converts other times from the replies.
ENDPOINT(Login, "Auth/Login", REQUEST(),
         RESPONSE((AccountPacket, Account), (int64_t, ServerTime), (int64_t, ServerTimeOffset)));

// Brings the inventory as a whole: the stored items are replaced by Data, not merged with it.
ENDPOINT(ItemInfo, "Item/GetItemInventory", REQUEST(), RESPONSE((std::vector<ItemPacket>, Data)));

// For the first name. No balance comes back, unlike with ChangeNickName.
ENDPOINT(SetNickName, "Auth/SetNickname", SETTING_REQUEST((std::string, Nickname)),
         RESPONSE((int64_t, NicknameChangeRemainTime)));

// MoonStone goes unchanged into the account's UpdateFreeGem, so the client works out no price
// itself.
ENDPOINT(ChangeNickName, "Auth/ChangeNickname", PAYING_REQUEST((std::string, Nickname)),
         RESPONSE((int64_t, NicknameChangeRemainTime), (int64_t, MoonStone)));

ENDPOINT(GetProfile, "Profile/GetMyProfile", REQUEST(),
         RESPONSE((ProfileImagePacket, ProfileImages), (bool, EnableCouponButton)));

// The reply doesn't repeat the ids; the use case stores those it sent once there is a response.
ENDPOINT(EditProfile, "Profile/ChangeProfileImage", SETTING_REQUEST((int, ImageId), (int, FrameId)),
         RESPONSE());

ENDPOINT(LobbyHero, "Revenant/SetRepresentRevenant",
         SETTING_REQUEST((int64_t, TargetIdx)),  // the hero's group
         RESPONSE());

// GoodsBag brings the balances, which the account row built at login leaves out.
ENDPOINT_ACROSS_DAYS(
    Lobby, "Lobby/EnterLobby", REQUEST(),
    RESPONSE((GoodsBagPacket, GoodsBag), (std::vector<AdmissionTicketPacket>, AdmissionTickets),
             (DailyUseLimitPacket, DailyUseLimit),
             (std::vector<RewardPacket>, RewardData),  // of check-ins and memberships
             (std::vector<EventPacket>, EventList), (std::vector<SeasonPassPacket>, SeasonPassData),
             (std::vector<MembershipPacket>, MembershipData), (std::vector<AttendancePacket>, AttendanceBook),
             (int, MaxClearGloomriftWorld), (int64_t, LastMailIdx), (bool, TodayFirstLogin),
             (std::vector<FreeGachaTimePacket>, FreeGachaTime), (std::vector<int>, NewPopupProducts)));

ENDPOINT(SeasonPass, "Lobby/GetSeasonPass", REQUEST(),
         RESPONSE((std::vector<SeasonPassPacket>, Data)));  // the first that runs counts

ENDPOINT(GenrateVendorId, "Auth/GenerateVenderId", REQUEST(), RESPONSE((std::string, VID)));

ENDPOINT(Update, "api/user/update",
         REQUEST((std::string, GamePotEmail), (std::string, GamePotMemberId), (std::string, GamePotUserName),
                 (std::string, GamePotToken), (std::string, GamePotUserId)),
         RESPONSE());

// One kind with a list of values, so that several keys of a kind fit into one call.
ENDPOINT(AlertClear, "api/user/AlertClear", REQUEST((E_AlertType, AlertType), (std::vector<int>, Values)),
         RESPONSE());

ENDPOINT_ACROSS_DAYS(Delete, "Auth/Unregistered", REQUEST(), RESPONSE());

}  // namespace Api::User

namespace Api::Front {
ENDPOINT_ACROSS_DAYS(KeepAlive, "Front/KeepAlive", REQUEST(), RESPONSE());
}

namespace Api::Notice {
// Asked for one store; notices and banners come together in the same reply.
ENDPOINT(Get, "Lobby/Notice", REQUEST((Korvane::StoreType, StoreType)),
         RESPONSE((int, Interval), (int64_t, NextUpdate), (std::vector<NoticePacket>, NoticeList),
                  (std::vector<BannerPacket>, BannerList)));
}

namespace Api::Gm {
// The reply doesn't tell which worlds are cleared now; GetClearWorldInfo reads that.
ENDPOINT(ClearAllWorlds, "GMS/AllClearWorld", REQUEST(), RESPONSE());
}
