/*
 * Answers the calls about an account outside battle: sign-in, names and profile, the lobby with
 * its events and attendances, the season pass and the teams. An answer takes the player and the
 * request, stops at a Demand that isn't met, and else fills the response. One state spans several
 * calls: EnterLobby gathers gifts and offers in UnheardNews and tells them at each visit until
 * GetSeasonPass empties it. The account keeps the ends of waiting times as ticks, which become
 * remaining times only in what is sent.
 */
#include "answers.h"
#include "api/event/event_endpoints.h"
#include "api/team/team_endpoints.h"
#include "api/user/user_endpoints.h"
#include "data/config/global_config.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/event_masters.h"
#include "master/mission_masters.h"
#include "master/shop_masters.h"
#include "master/story_masters.h"
#include "shop.h"

namespace Sandbox {
namespace {

constexpr int NicknameRestDays = 7;
constexpr std::string_view TakenNickname = "Aster";  // also on a server with one player

// ── The account ──

void Login(Player& player, const Api::User::Login::Request&, Api::User::Login::Response& response) {
  // The assignment yields the response's Account, so info is the copy that is sent. What is
  // written to it below leaves the player's own data as it was; the stored end of the nickname's
  // rest must not be overwritten by a remaining time.
  auto& info = response.Account = player.account.Info;
  info.NicknameChangeRemainTime = player.Remaining(info.NicknameChangeRemainTime);
  info.EquipmentCount = static_cast<int>(player.account.Equipment.size());
  info.UnLockedDurirude = player.HasCleared(GlobalConfigMaster::GetInt("DurirudeOpenWorldKey", 0));
  response.ServerTime = player.now.Ticks;
}

// Shared by the first naming and later changes. It starts no rest of its own: it returns what is
// left until the end already stored, so a caller that wants a new rest must store its end first.
int64_t Rename(Player& player, const std::string& nickname) {
  Demand(!nickname.empty(), ErrorCode::ERROR_IGNORE_WORD);
  Demand(nickname != TakenNickname, ErrorCode::ERROR_ALREADY_EXIST_NICKNAME);
  for (auto& other : player.everyone)
    Demand(other.Info.Nickname != nickname, ErrorCode::ERROR_ALREADY_EXIST_NICKNAME);
  player.account.Info.Nickname = nickname;
  return player.Remaining(player.account.Info.NicknameChangeRemainTime);
}

// Gives the first name only, free of charge and without starting a rest. A player who has another
// name already must go through ChangeNickname.
void SetNickname(Player& player, const Api::User::SetNickName::Request& request,
                 Api::User::SetNickName::Response& response) {
  auto& present = player.account.Info.Nickname;
  if (present == request.Nickname) return;  // a client that hasn't heard the answer asks again
  Demand(present.empty(), ErrorCode::SYSTEM_UNACCEPTABLE_PACKET);
  response.NicknameChangeRemainTime = Rename(player, request.Nickname);
}

void ChangeNickname(Player& player, const Api::User::ChangeNickName::Request& request,
                    Api::User::ChangeNickName::Response& response) {
  auto& info = player.account.Info;
  Demand(player.Remaining(info.NicknameChangeRemainTime) == 0, ErrorCode::ERROR_NOT_YET_NICKNAME_CHANGE_TIME);
  using Prices = std::map<std::string, int>;
  // Without the config the map is empty, and prices["Cost"] then adds an entry of 0, so the change
  // costs nothing.
  auto prices = GlobalConfigMaster::GetDataAtJson<Prices>("NickNameChangeConfig").value_or(Prices());
  player.Pay(GoodsType::Moonstone, prices["Cost"]);
  // Has to come before Rename, which reads this end for its result: after a change on day 1 the
  // reply tells the seven days up to day 8.
  info.NicknameChangeRemainTime = player.now.AddDays(NicknameRestDays).Ticks;
  response.NicknameChangeRemainTime = Rename(player, request.Nickname);
  response.MoonStone = player.account.Goods.MoonStone;
}

void GetProfile(Player& player, const Api::User::GetProfile::Request&,
                Api::User::GetProfile::Response& response) {
  response.ProfileImages = player.account.Info.ProfileImage;
}

void ChangeProfile(Player& player, const Api::User::EditProfile::Request& request,
                   Api::User::EditProfile::Response&) {
  auto& profile = player.account.Info.ProfileImage;
  // An id of 0 passes without being owned, so a client can choose no image or no frame. Both ids
  // are checked before either is stored, so a refusal changes neither.
  auto isOwned = [](auto& owned, int id) { return id == 0 || std::ranges::count(owned, id) > 0; };
  Demand(isOwned(profile.Images, request.ImageId), ErrorCode::ERROR_NOT_YET_HAVE_IMAGE);
  Demand(isOwned(profile.Frames, request.FrameId), ErrorCode::ERROR_NOT_YET_HAVE_FRAME);
  profile.SelectedImageId = request.ImageId;
  profile.SeletedFrameId = request.FrameId;
}

void ShowInLobby(Player& player, const Api::User::LobbyHero::Request& request,
                 Api::User::LobbyHero::Response&) {
  // TargetIdx is compared with hero groups in the book, not with the RevenantIdx of a single hero.
  // RepresentativeIdx therefore holds a group, too.
  auto isKnown = [&](auto& story) { return story.RevenantGroupId == request.TargetIdx; };
  Demand(std::ranges::any_of(player.account.HeroBook, isKnown), ErrorCode::ERROR_NOT_FOUND_REVENANT);
  player.account.Info.RepresentativeIdx = request.TargetIdx;
}

void GetItems(Player& player, const Api::User::ItemInfo::Request&, Api::User::ItemInfo::Response& response) {
  response.Data = player.account.Items;
}

// ── The lobby ──

// For some days after the end of play the cells and lines of a bingo board can still be exchanged.
DateTime LastMomentOf(const EventMaster& event) {
  // A default DateTime goes back unchanged, since added days would turn it into a real date. Other
  // events than bingo end with their EndDate.
  auto end = ToDateTime(event.EndDate);
  if (end == DateTime() || event.EventType != EnumName(EventType::Bingo)) return end;
  return end.AddDays(
      GlobalConfigMaster::GetDataAtJson<BingoConfig>().value_or(BingoConfig()).RewardExpireDays);
}

// Lists what runs now by the rows of the table. The longer time of a bingo board decides only
// whether it is listed, while its packet still tells the end of play: with an EndDate on the 10th
// and 3 days for exchange it is listed until the 13th, but tells the 10th.
std::vector<EventPacket> RunningEvents(const Player& player) {
  std::vector<EventPacket> events;
  auto& pass = player.account.SeasonPass;
  for (auto& row : EventMaster::GetList()) {
    auto start = ToDateTime(row->StartDate), end = ToDateTime(row->EndDate);
    if (!player.IsWithin(start, LastMomentOf(*row))) continue;
    // A pass lasts as long as it was told to, also where its season is prolonged.
    if (row->EventType == EnumName(EventType::SeasonPass) && row->Season == pass.SeasonPassId)
      end = DateTime{pass.ExpireTime};
    events.push_back({.id = row->Id,
                      .EventType = ParseEnum<EventType>(row->EventType),
                      .EventScene = row->EventScene,
                      .EventTargetId = row->EventTargetID,
                      .EventNameKey = row->EventNameKey,
                      .EventDescKey = row->EventDescKey,
                      .ProductTargetID = row->ProductTargetID,
                      .Index = row->Index,
                      .StartDate = start.Ticks,
                      .EndDate = end.Ticks,
                      .NoticeDescKey = row->NoticeDescKey,
                      .BannerImage = row->BannerImage,
                      .BgImage = row->BgImage,
                      .Season = row->Season});
  }
  return events;
}

// A lesson is over with any later one. Those from 2081 on hold nobody back, as in the game.
bool HasLobbyLessonsAhead(const Player& player) {
  // Suppose the lobby's lessons are 1010 and 1050. A player whose latest is 1010 still has one
  // ahead; one who has had 1060, from whatever scene, has none, as 1060 is not below 1050. Without
  // such lessons both stay 0, and nothing is ahead.
  constexpr int firstOfLaterOnes = 2081;
  int lastHad = 0, lastOfLobby = 0;
  for (auto& lesson : TutorialMaster::Where<&TutorialMaster::IsOptional>(0)) {
    if (std::ranges::count(player.account.Tutorials, lesson->Id) > 0) lastHad = std::max(lastHad, lesson->Id);
    if (lesson->SceneName == "ScLobby" && lesson->Id < firstOfLaterOnes)
      lastOfLobby = std::max(lastOfLobby, lesson->Id);
  }
  return lastHad < lastOfLobby;
}

// Attendances that nobody has to buy pay out by themselves, once a day, those of events while they run. The lobby tells
// of them after its lessons.
Rewards Attend(Player& player) {
  // Pays at most one day of each attendance per call. IsReceived bars the next payment, and
  // nothing in here clears it or moves NowStep on. While lessons are ahead it returns empty and
  // marks nothing, so the day isn't lost.
  Rewards rewards;
  if (HasLobbyLessonsAhead(player)) return rewards;
  auto& attendances = player.account.Attendances;
  auto events = RunningEvents(player);
  for (auto& row : AttendanceMaster::GetList()) {
    auto type = ParseEnum<AttendanceType>(row->type);
    bool isOfRunningEvent = std::ranges::any_of(events, [&](auto& event) {
      return event.EventType == EventType::EventAttendance && event.EventTargetId == row->AttendanceId;
    });
    // The other types are passed over, as are attendances of events that don't run now; those
    // already in the account can still be claimed through ClaimAttendance.
    if (type != AttendanceType::Default && !(type == AttendanceType::Event && isOfRunningEvent)) continue;
    auto attendance = std::ranges::find(attendances, row->AttendanceId, &AttendancePacket::Id);
    if (attendance == attendances.end()) {
      attendances.push_back(
          {.Type = type, .Id = row->AttendanceId, .RewardInfo = DaysOf(row->AttendanceId), .NowStep = 1});
      // The push may have moved the vector's elements, which makes the old iterator invalid, so it
      // is taken anew from the end.
      attendance = std::prev(attendances.end());
    }
    int days = static_cast<int>(attendance->RewardInfo.size());
    if (attendance->IsReceived || days == 0) continue;
    // Steps count from 1. With 7 days and NowStep at 8, a repeating attendance starts over at 1,
    // and another is finished and skipped by the next line.
    if (attendance->NowStep > days && row->isRepeat) attendance->NowStep = 1;
    if (attendance->NowStep > days) continue;
    attendance->IsReceived = true;
    auto& day = attendance->RewardInfo[static_cast<size_t>(attendance->NowStep) - 1];
    // The list may hold rewards of earlier attendances. Only those added from this position on get
    // this attendance's id as their cause.
    auto first = rewards.size();
    player.GiveSet(rewards, CauseType::Attendance, day.RewardGroupKey);
    for (auto i = first; i < rewards.size(); ++i)
      rewards[i].Cause = fmt::format("Attendance_{}", attendance->Id);
  }
  return rewards;
}

void ClaimAttendance(Player& player, const Api::Event::GetAttendanceReward::Request& request,
                     Api::Event::GetAttendanceReward::Response& response) {
  auto& attendances = player.account.Attendances;
  auto attendance = std::ranges::find(attendances, request.AttendanceID, &AttendancePacket::Id);
  auto days = DaysOf(request.AttendanceID);  // as the package shows them, even if it was bought with others
  // The step must be the one that is due, so a client can't skip days. The bound on the days keeps
  // the index below within the list, also where NowStep has run past its end. A second claim
  // fails, as IsReceived is set by then.
  Demand(attendance != attendances.end() && !attendance->IsReceived && request.Step == attendance->NowStep &&
             request.Step <= static_cast<int>(days.size()),
         ErrorCode::SYSTEM_UNACCEPTABLE_PACKET);
  attendance->IsReceived = true;
  response.AttendanceID = request.AttendanceID;
  response.Step = request.Step;
  auto& day = days[static_cast<size_t>(request.Step) - 1];
  response.Rewards = player.GiveSet(CauseType::Attendance, day.RewardGroupKey);
}

// The order matters: everything is paid out before goods and tickets are copied into the reply, so
// that they already contain the gifts listed beside them.
void EnterLobby(Player& player, const Api::User::Lobby::Request&, Api::User::Lobby::Response& response) {
  auto& account = player.account;
  auto& news = account.UnheardNews;
  // The flag leaves the account at once but stays in the news, so a repeated call still reports
  // the first login of the day. Gifts and offers are appended likewise to those not yet heard.
  news.IsFirstLoginOfDay |= std::exchange(account.IsFirstLoginOfDay, false);
  std::ranges::move(Attend(player), std::back_inserter(news.Gifts));
  // The exchange empties the list before paying, so each set is paid by one visit only. Its gifts
  // stay in the news for repeated replies.
  for (int rewards : std::exchange(account.DueRewards, {}))
    player.GiveSet(news.Gifts, CauseType::Membership, rewards);
  std::ranges::move(std::exchange(account.NewOffers, {}), std::back_inserter(news.Offers));
  account.ToldOffers.clear();
  // Runs once all gifts are in the list and before the list is copied into the response.
  player.BringUpToDate(news.Gifts);
  response.TodayFirstLogin = news.IsFirstLoginOfDay;
  response.RewardData = news.Gifts;
  response.NewPopupProducts = news.Offers;
  // Must precede the copy of the tickets, or the reply would carry them as they were before.
  player.RenewTicketMaximum();
  response.GoodsBag = account.Goods;
  response.AdmissionTickets = account.Tickets;
  response.DailyUseLimit = account.LeftToday;
  response.DailyUseLimit.RemainTime = player.Remaining(account.NextDay);
  response.EventList = RunningEvents(player);
  response.MembershipData = account.Memberships;
  response.AttendanceBook = account.Attendances;
  response.MaxClearGloomriftWorld = player.HighestCleared();
  // The highest index among the mails, wherever it stands in the list.
  for (auto& mail : account.Mails) response.LastMailIdx = std::max(response.LastMailIdx, mail.MailIdx);
  response.FreeGachaTime = player.FreeSummons();
}

// A banner for each event that has a screen of its own.
void GetNotices(Player& player, const Api::Notice::Get::Request&, Api::Notice::Get::Response& response) {
  auto& account = player.account;
  // Notices are numbered from 1 in their stored order. An event without a scene or a banner image
  // yields no banner, and a link set in the account replaces the usual one for all banners.
  response.Interval = 4;
  for (auto& notice : account.Notices)
    response.NoticeList.push_back(
        {.Idx = static_cast<int>(response.NoticeList.size()) + 1, .Contents = notice});
  for (auto& event : RunningEvents(player)) {
    if (event.EventScene == 0 || event.BannerImage.empty()) continue;
    response.BannerList.push_back(
        {.Idx = event.Index,
         .StartTime = event.StartDate,
         .EndTime = event.EndDate,
         .BannerImage = event.BannerImage,
         .URL = account.BannerLink.empty() ? "ScEventContents" : account.BannerLink});
  }
}

// ── The season pass ──

// The rows of the paid track are its levels.
std::vector<Row<SeasonPassMaster>> LevelsOf(int season, SeasonPassRewardType track) {
  std::vector<Row<SeasonPassMaster>> levels;
  for (auto& row : SeasonPassMaster::Where<&SeasonPassMaster::Season>(season))
    if (row->SeasonPassRewardType == EnumName(track)) levels.push_back(row);
  // ClaimPassLevel uses a row's position in this list as the index of its flag. The order by level
  // keeps the two in step, whatever order the table has.
  std::ranges::sort(levels, {}, [](auto& row) { return row->Level; });
  return levels;
}

SeasonPassPacket Shown(const Player& player) {
  // A copy, so that the remaining time goes to the client while the account keeps ExpireTime as
  // the end.
  auto pass = player.account.SeasonPass;
  pass.RamainTime = player.Remaining(pass.ExpireTime);
  return pass;
}

// The lobby asks for it once it has heard its news.
void GetSeasonPass(Player& player, const Api::User::SeasonPass::Request&,
                   Api::User::SeasonPass::Response& response) {
  // This call is what ends the repetition: until it comes, EnterLobby sends the same gifts and
  // offers again. An account without a pass gets no data.
  player.account.UnheardNews = {};
  if (player.account.SeasonPass.SeasonPassId) response.Data = {Shown(player)};
}

SeasonPassPacket& RunningPass(Player& player, int seasonPassId) {
  auto& pass = player.account.SeasonPass;
  // The test for 0 is needed because an account without a pass has the id 0, which a request for 0
  // would otherwise match.
  Demand(pass.SeasonPassId == seasonPassId && seasonPassId != 0, ErrorCode::ERROR_EXPIRED_SEASON_PASS);
  return pass;
}

// Checks run from the track to the level to the flag. The level must have a row in the chosen
// track and be reached by the pass; each track has flags of its own, so one level can pay once in
// both.
void ClaimPassLevel(Player& player, const Api::Event::SeasonPassReward::Request& request,
                    Api::Event::SeasonPassReward::Response& response) {
  auto& pass = RunningPass(player, request.SeasonPassId);
  Demand(!request.IsPaid || pass.OpenPaidPass, ErrorCode::ERROR_NEED_PAID_SEASON_PASS);
  auto levels =
      LevelsOf(pass.SeasonPassId, request.IsPaid ? SeasonPassRewardType::Paid : SeasonPassRewardType::Free);
  auto level = std::ranges::find(levels, request.Level, [](auto& row) { return row->Level; });
  Demand(level != levels.end() && request.Level <= pass.Level, ErrorCode::ERROR_INVALID_SEASON_PASS_LEVEL);
  // A reference into the stored flags, so setting it below marks the reward as taken in the
  // account.
  auto& isTaken = (request.IsPaid ? pass.PaidRewardFlag : pass.RewardFlag)
                      .at(static_cast<size_t>(level - levels.begin()));
  Demand(!isTaken, ErrorCode::ERROR_ALREADY_TAKEN_SEASON_PASS_REWARD);
  isTaken = 1;
  response.Rewards = player.GiveSet(CauseType::SeasonPass, (*level)->RewardGroupKey);
}

void ClaimPassRepeat(Player& player, const Api::Event::SeasonPassRepeatReward::Request& request,
                     Api::Event::SeasonPassRepeatReward::Response& response) {
  auto& pass = RunningPass(player, request.SeasonPassId);
  Demand(pass.OpenPaidPass, ErrorCode::ERROR_NEED_PAID_SEASON_PASS);
  Demand(pass.RepeatRewardCount > 0, ErrorCode::ERROR_NOT_ENOUGHT_SEASON_PASS_REPEAT_COUNT);
  // A repeat pays the reward of the highest paid level again. RepeatRewardCount grows in
  // BuyPassLevel at the end of the track.
  int last = LevelsOf(pass.SeasonPassId, SeasonPassRewardType::Paid).back()->RewardGroupKey;
  --pass.RepeatRewardCount;
  response.Rewards = player.GiveSet(CauseType::SeasonPass, last);
}

void BuyPassLevel(Player& player, const Api::Event::SeasonPassLevelPaidOpen::Request& request,
                  Api::Event::SeasonPassLevelPaidOpen::Response& response) {
  auto& pass = RunningPass(player, request.SeasonPassId);
  // With 30 flags, level 28 is raised to 29. From 29 on the level stays, and each purchase adds
  // one repeat reward instead, which needs the paid pass because only its owner can claim it.
  bool isAtEnd = pass.Level + 1 >= static_cast<int>(pass.RewardFlag.size());  // the last level repeats
  Demand(!isAtEnd || pass.OpenPaidPass, ErrorCode::ERROR_INVALID_SEASON_PASS_LEVEL);
  auto config = GlobalConfigMaster::GetDataAtJson<SeasonPassConfig>().value_or(SeasonPassConfig());
  player.Pay(ParseEnum<GoodsType>(config.LevelUnLockCost.GoodsType), config.LevelUnLockCost.NeedValue);
  if (isAtEnd)
    ++pass.RepeatRewardCount;
  else
    ++pass.Level;
  response.SeasonPass = std::make_shared<SeasonPassPacket>(Shown(player));
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

// ── Teams ──

void GetTeams(Player& player, const Api::Team::GetTeamInfo::Request&,
              Api::Team::GetTeamInfo::Response& response) {
  response.TeamInfo = player.account.Teams;
}

void ModifyTeam(Player& player, const Api::Team::Edit::Request& request, Api::Team::Edit::Response&) {
  auto& teams = player.account.Teams;
  auto team = std::ranges::find(teams, request.TeamIdx, &TeamInfoPacket::TeamIdx);
  Demand(team != teams.end(), ErrorCode::ERROR_NOT_FOUND_TEAM);
  // The whole list is checked before the team is touched. Members of 5 and 8 are stored in that
  // order; 5 and 5 are refused, since the second insert finds the first.
  std::set<int64_t> members;
  for (auto id : request.Members)
    Demand(members.insert(player.Hero(id).RevenantIdx).second,
           ErrorCode::ERROR_NOT_SET_SAME_REVENANT_IN_TEAM);
  team->Members = request.Members;
}

}  // namespace

// The request type of each function gives the name under which it is entered. Adding a second one
// for the same request would replace the first.
void AddAccountAnswers(Answers& answers) {
  answers.Add(&Login);
  answers.Add(&SetNickname);
  answers.Add(&ChangeNickname);
  answers.Add(&GetProfile);
  answers.Add(&ChangeProfile);
  answers.Add(&ShowInLobby);
  answers.Add(&GetItems);
  answers.Add(&EnterLobby);
  answers.Add(&GetSeasonPass);
  answers.Add(&ClaimPassLevel);
  answers.Add(&ClaimPassRepeat);
  answers.Add(&BuyPassLevel);
  answers.Add(&ClaimAttendance);
  answers.Add(&GetTeams);
  answers.Add(&ModifyTeam);
  answers.Add<Api::Front::KeepAlive::Request>();
  answers.Add(&GetNotices);
  // Gets a good reply, but the account stays as it is.
  answers.Add<Api::User::Delete::Request>();
  // Nothing in the game asks for these.
  answers.Add<Api::User::Update::Request>();
  answers.Add<Api::User::AlertClear::Request>();
  answers.Add<Api::User::GenrateVendorId::Request>();
  answers.Add<Api::Team::EditName::Request>();
}

}  // namespace Sandbox
