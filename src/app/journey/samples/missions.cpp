/*
 * Opens the popups of missions, mail, adventure, settings, rankings and stories. Some need fresh
 * data and ask the server first, as the guide, the profile and the ranking do; others get a mail
 * or standings that are made up here. The adverts are prepared on the device: saved banner entries
 * and picture files are written before their popup opens. Whatever comes from the account is read
 * only when a sample is opened.
 */
#include "api/durirude/durirude_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "api/user/user_endpoints.h"
#include "app/journey/samples/samples.h"
#include "common/image/cloud_storage_downloader.h"
#include "engine/io/files.h"
#include "master/event_masters.h"
#include "popups/lobby/popup_ads_event.h"
#include "popups/lobby/popup_adventure.h"
#include "popups/mail/popup_mail_list.h"
#include "popups/missions/popup_starter_guide.h"
#include "popups/rankings/popup_durirude_ranking.h"
#include "popups/rankings/popup_durirude_results.h"
#include "popups/rankings/popup_team_info.h"
#include "popups/settings/option_list_popups.h"
#include "popups/settings/popup_profile.h"
#include "popups/stories/popup_story.h"
#include "popups/stories/popup_story_character.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

Task<> ShowSampleMissions() { co_await ShowMissionsAsync(SampleUser()); }

Task<> ShowSampleGuide() {
  // The popup is given no arguments, so the guide's missions have to be fetched before it opens.
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Guide);
  co_await ShowSample<PopupStarterGuide>();
}

Task<> ShowSampleNotice() {
  // The mail exists only in memory. Its rewards are set on the model, since they are ready-made
  // and not packets.
  MailModel mail(
      MailPacket{.MailType = MailType::GMS, .Title = "Welcome", .Message = "Something for the road."});
  mail.RewardItems = SampleRewards();
  return ShowSample<PopupMailDetail>(mail);
}

Task<> ShowSampleQuickAdventure() {
  // value() throws if the adventure's configuration is missing, so the sample fails before a popup
  // is made.
  return ShowSample<PopupAdventureQuick>(
      1, 3, GlobalConfigMaster::GetDataAtJson<AdventureConfig>().value().QuicklyPickup);
}

// With the banners of two events, of which one ends in three days and one tomorrow.
Task<> ShowSampleAdverts() {
  // A reference to the saved data itself: the player's own banners are replaced, not added to.
  auto& banners = UserGameSaveData::Instance().BannerInfos;
  banners.clear();
  for (auto& event : EventMaster::GetList()) {
    // Events without a picture are passed over, and after two banners the rest of the table is
    // skipped.
    if (event->BannerImage.empty() || banners.size() == 2) continue;
    // The list's size decides the day: it is empty for the first event, which gets 3 days, and
    // holds one entry for the second, which gets 1.
    auto end = ServerTime::NowDateTime().AddDays(banners.empty() ? 3 : 1);
    // The end is kept as one number with the year first, then month and day, so a later day is a
    // greater number.
    banners.push_back({.Path = event->BannerImage, .EndDate = std::stoi(end.Format("yyyyMMdd"))});
    auto file =
        co_await CloudStorageDownloader::DownloadTextureSpriteAsync("Banner/Lobby", event->BannerImage);
    // The path is derived from the banner just added, so the push has to come first. value()
    // throws if the downloaded file can't be read.
    Files::Write(PopupAdsEventListViewItem::PicturePath(banners.back()), Files::Read(file).value());
  }
  co_await ShowSample<PopupAdsEvent>();
}

Task<> ShowSampleProfile() {
  auto profile = co_await Api::User::GetProfile::Request().ConnectAsync();
  // The callback does nothing, so a change reported by the popup has no effect here.
  co_await ShowSample<PopupProfile>(SampleUser(), profile->ProfileImages, [](ProfileChange) {});
}

Task<> ShowSampleRanking() {
  auto tower = co_await Api::Durirude::Info::UseCase::ConnectAsync();
  // Asks for up to sixty places, starting at 1; the player's own ranks of both seasons come from
  // the tower's info above.
  auto board = co_await Api::Durirude::RankList::Request{.OffSet = 1, .Limit = 60}.ConnectAsync();
  co_await ShowSample<PopupDurirudeRanking>(board->RankingData, tower->RankMyInfos, tower->PrevRankMyInfos);
}

// Among a hundred players, this season and the last.
Shared<UserDurirudeModel> SampleStandings(int sumRank, int recordRank) {
  UserDurirudeEntity tower;
  for (auto [type, rank] : {std::pair(DurirudeRankingType::PointStack, sumRank),
                            std::pair(DurirudeRankingType::Record, recordRank)}) {
    // The score falls as the rank number grows: rank 2 gives 30000, rank 10 gives 6000 and rank 30
    // gives 2000. The division is by the rank, so it must not be zero.
    tower.RankMyInfos.push_back({type, rank, rank, 60'000 / rank});
    // The last season gets the same ranks and scores, in its own type of entry.
    tower.PrevRankMyInfos.push_back({{}, type, rank, rank, 60'000 / rank});
  }
  return std::make_shared<UserDurirudeModel>(tower, 1);
}

template <class Popup>
Task<> ShowSampleStories() {
  return ShowSample<Popup>(SampleUser(), std::vector<Reward>());
}

template <class Popup>
Task<> ShowSampleHeroStories() {
  // Throws if the account's collection has no hero.
  return ShowSample<Popup>(SampleUser()->RevenantCollection.at(0));
}

// The two rank updates differ in what gets better. The plain one goes from 30 to 12 in the sum and
// from 3 to 2 in the record; the other goes from 12 to 30 in the sum, so only its record improves,
// from 3 to 2.
[[maybe_unused]] const bool missionSamples = AddSamples({
    {"PopupMissionCommon", &ShowSampleMissions},
    {"PopupStarterGuide", &ShowSampleGuide},
    {"PopupStarterGuideUnlock", [] { return ShowSample<PopupStarterGuideUnlock>(2); }},
    {"PopupMailList", &MailListPopupUseCase::ShowMailListPopupAsync},
    {"PopupMailDetail", &ShowSampleNotice},
    {"PopupAdventure", [] { return ShowSample<PopupAdventure>(SampleUser(), SampleStamina()); }},
    {"PopupAdventureQuick", &ShowSampleQuickAdventure},
    {"PopupAdsEvent", &ShowSampleAdverts},
    {"PopupProfile", &ShowSampleProfile},
    {"PopupService", [] { return ShowSample<PopupService>(); }},
    {"PopupLanguageList",
     [] {
       return ShowSample<PopupLanguageList>(std::vector{E_Language::Eng, E_Language::Jpn, E_Language::Kor},
                                            E_Language::Eng);
     }},
    {"GraphicsListPopup",
     [] {
       using enum PerformanceType;
       return ShowSample<GraphicsListPopup>(std::vector{Quality, Default, BatterySave});
     }},
    {"ResolutionListPopup",
     [] {
       using enum ResolutionType;
       return ShowSample<ResolutionListPopup>(std::vector{High, Middle, Low});
     }},
    {"PopupDurirudeRanking", &ShowSampleRanking},
    {"PopupDurirudeRankingRewardList",
     [] { return ShowSample<PopupDurirudeRankingRewardList>(SampleStandings(10, 2)->RankMyInfos); }},
    {"PopupDurirudeReward",
     [] {
       return ShowSample<PopupDurirudeReward>(SampleStandings(10, 2), SampleRewards(), SampleRewards());
     }},
    {"PopupDurirudeRankUpdate",
     [] { return ShowSample<PopupDurirudeRankUpdate>(SampleStandings(30, 3), SampleStandings(12, 2)); }},
    {"PopupDurirudeRankUpdate record",
     [] { return ShowSample<PopupDurirudeRankUpdate>(SampleStandings(12, 3), SampleStandings(30, 2)); }},
    {"PopupTeamStatusDetail", [] { return ShowSample<PopupTeamStatusDetail>(SampleHero(), SampleHero()); }},
    {"PopupTeamInfo", [] { return ShowSample<PopupTeamInfo>(); }},
    {"PopupStory", &ShowSampleStories<PopupStory>},
    {"PopupEventStory", &ShowSampleStories<PopupEventStory>},
    {"PopupStoryCharacter", &ShowSampleHeroStories<PopupStoryCharacter>},
    {"PopupStoryEvent", &ShowSampleHeroStories<PopupStoryEvent>},
});

}  // namespace
}  // namespace Korvane
