/*
 * Registers samples of the summon scenes and their popups. The rewards are read from the reward
 * table by group id, so no summon is requested for them. The two scenes and the carousel need the
 * server's gacha info, which they await before they ask GachaUseCase for models.
 * SampleSummonedEquipment feeds the equipment scene, the bag popup and a result popup, so a change
 * of its ids shows in all three.
 */
#include "api/gacha/gacha_use_cases.h"
#include "app/journey/samples/samples.h"
#include "data/rewards/reward_extension.h"
#include "engine/io/files.h"
#include "framework/data/config/config.h"
#include "popups/summons/popup_custom_pickup_list.h"
#include "popups/summons/popup_get_character.h"
#include "popups/summons/popup_get_equipment.h"
#include "popups/summons/popup_item_rate.h"
#include "popups/summons/popup_rate_notice.h"
#include "popups/summons/popup_summon_result.h"
#include "popups/summons/popup_tag_skill.h"
#include "scenes/summons/gacha_carousels.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {
namespace {

// The hero summon is used by the character scene alone, the equipment summon by its scene and by
// the rate notice.
constexpr int sampleHeroSummon = 1002, sampleEquipSummon = 2001;
constexpr int sampleLegend = 100851, sampleRandomBox = 203;

// Of the reward table, from the best pieces down; the account doesn't get them.
std::vector<Reward> SampleSummonedEquipment(int count) {
  std::vector<Reward> rewards;
  // Every second group id is taken, and of each group the first reward: a count of 10 reads 12002,
  // 12004 and so on up to 12020, a count of 1 only 12002. A group without rewards makes at(0)
  // throw.
  for (int i = 0; i < count; ++i)
    rewards.push_back(RewardMasterExtension::ToRewardBases(12002 + 2 * i).at(0));
  return rewards;
}

Task<> ShowSampleBag(bool isSelectable, int count) {
  std::vector<Shared<DataEquip>> equips;
  // The popup takes DataEquip and not rewards, hence the conversion. The temporary list lives
  // until the loop ends, so a reference to its elements is enough.
  for (auto& reward : SampleSummonedEquipment(count)) equips.push_back(RewardExtension::GetDataEquip(reward));
  return ShowSample<PopupGetEquipment>(isSelectable, equips);
}

Task<> StageSampleHero() {
  // Has to be over before GetModel is called for the summon below.
  co_await Api::Gacha::Info::UseCase::ConnectAsync();
  // The whole group goes to the scene, not just its first reward.
  std::vector<Reward> hero = RewardMasterExtension::ToRewardBases(12001);
  SceneMove::ToSummonsCharacter(hero, SampleUser(), {sampleLegend}, GachaUseCase().GetModel(sampleHeroSummon),
                                true, GachaEnableType::SpeciailInvitation, 1);
}

Task<> StageSampleEquipment() {
  co_await Api::Gacha::Info::UseCase::ConnectAsync();
  // The 10 at the end of the call goes with the ten pieces; change both together.
  SceneMove::ToSummonsEquipment(SampleSummonedEquipment(10), {}, GachaUseCase().GetModel(sampleEquipSummon),
                                false, GachaEnableType::Invitation, 10);
}

// No scene has this carousel, so a bare popup holds it.
Task<> ShowSampleTwinPanels() {
  co_await Api::Gacha::Info::UseCase::ConnectAsync();
  std::vector<ProductPtr> products;
  // Models with a PickupTargetInfo are left out. The others are wrapped as products, which is what
  // the carousel takes.
  for (auto& model : GachaUseCase().GetAll())
    if (!model->PickupTargetInfo) products.push_back(std::make_shared<SummonProduct>(*model));
  // The popup is created and shown in two steps, so that the carousel in it can be filled in
  // between. ShowAndWaitAsync comes last, as it returns only when the popup is done.
  auto popup = co_await popup_opening::CreateAsync("PopupGachaSubInfo", true, nullptr);
  popup->Host().GetInChildren<GachaSubInfo>(true)->Initialize(products, InventoryType::Revenant,
                                                              SampleUser());
  co_await popup->ShowAndWaitAsync();
}

// As after a fault of the device's storage.
Task<> ShowSampleDamagedVideo() {
  // The file name carries the same "Aster" and 1 that the popup is given. The text must be in
  // place before the popup opens, or the popup would find the file as it was.
  Files::Write(Config::Instance()->AssetBundlesFullPath() + "AsterTagSkill1.mp4", "no video");
  return ShowSample<PopupTagSkill>("Aster", 1, "", false);
}

[[maybe_unused]] const bool summonSamples = AddSamples({
    {"ScSummonsCharacter", &StageSampleHero},
    {"ScSummonsEquipment", &StageSampleEquipment},
    {"PopupGachaSubInfo", &ShowSampleTwinPanels},
    {"PopupCustomPickupList",
     [] {
       // The second list holds the chosen heroes, here one of the four in the first list.
       return ShowSample<PopupCustomPickupList>(std::vector{100751, sampleLegend, 100441, 100541},
                                                std::vector{sampleLegend});
     }},
    {"PopupItemRate", [] { return ShowSample<PopupItemRate>(sampleRandomBox); }},
    {"PopupRateNotice", [] { return ShowSample<PopupRateNotice>(GachaMasterRev::Get(sampleEquipSummon)); }},
    {"PopupGetCharacter",
     [] {
       UserCharacterUseCase heroes;
       return ShowSample<PopupGetCharacter>(heroes.GetDefaultModel(100121, 1),
                                            heroes.GetDefaultModel(100151, 1));
     }},
    {"PopupGetEquipment", [] { return ShowSampleBag(false, 10); }},
    {"PopupGetEquipment one", [] { return ShowSampleBag(true, 1); }},
    {"PopupGetEquipment held",
     [] { return ShowSample<PopupGetEquipment>(false, std::vector{SampleEquip()}); }},
    {"PopupSummonResult", [] { return ShowSample<PopupSummonResult>(SampleSummonedEquipment(10)); }},
    {"PopupSummonResult one",
     [] {
       return ShowSample<PopupSummonResult>(
           std::vector{SampleRewards().at(0), RewardMasterExtension::ToRewardBases(12001).at(0)});
     }},
    {"PopupTagSkill",
     [] { return ShowSample<PopupTagSkill>("Aster", 1, "A blazing cut across the room.", false); }},
    {"PopupTagSkill damaged", &ShowSampleDamagedVideo},
});

}  // namespace
}  // namespace Korvane
