/*
 * Checks the panels for heroes, equipment, abilities and the season pass, and the countdown of a
 * label. The fixture points files, assets and the server's clock at test values; a test then adds
 * the master rows it needs, makes a view from its plain template, fills it with a model and reads
 * the view's own fields. Rows and settings have to be there before the models that look them up by
 * id. A fill is waited for with Get(), while countdowns and the server's answer need the loop to
 * run.
 */
#include "api/equip/equip_use_cases.h"
#include "engine/io/files.h"
#include "engine/templates/plain.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/popup/popup_base.h"
#include "master/config_masters.h"
#include "support/game_server_stub.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "ui/extension/text_extension.h"
#include "ui/status/ability_view.h"
#include "ui/status/character_status_view.h"
#include "ui/status/equip_status_view.h"
#include "ui/status/season_pass_info_view.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {
namespace {

// The panels as the game's own templates make them. Texts show as their keys.
class StatusViewsTest : public InterfaceTest {
 protected:
  StatusViewsTest() {
    Files::SetFolders(folder / "data", "sandbox/content");
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
    // The end dates in the tests are counted from this midnight, so a change here shifts what the
    // countdowns show.
    ServerTime::SetNow(DateTime::Of(2024, 5, 1).Ticks);
  }
  // Scenes, repositories and loader are static and outlive a test. The scenes go first, so that no
  // component is left when the repositories are reset and the loader is dropped.
  ~StatusViewsTest() override {
    Scenes::Clear();
    RepositoryMain::Reset();
    AssetServices::Loader = nullptr;
  }

  // The template is found by the name the class is registered with, so Make<AbilityView>() loads
  // "Plain/AbilityView". The new object hangs below the canvas and lives until the scenes are
  // cleared, which is why a plain reference is enough.
  template <class T>
  T& Make() {
    return *Instantiate(*LoadTemplate("Plain/" + std::string(T::Class().name)), canvas).template Get<T>();
  }
  void Configure(std::string key, std::string text) {
    rows.Add<GlobalConfigMaster>({.Key = key, .ValueString = text});
  }

  // With a form of each rarity from SR on, and 100 attack for each level.
  void AddHeroGroup(int group, std::string name) {
    // Ids are the group times ten plus the step: group 1 gives 11, 12 and 13 for SR, SSR and UR.
    // The key is made before step++, so "Aster_1" and id 11 belong together.
    for (int step = 1; auto rarity : {"SR", "SSR", "UR"}) {
      auto key = fmt::format("{}_{}", name, step);
      int id = group * 10 + step++;
      rows.Add<HeroTagSkillMaster>({.Key = key, .Icon = "Tag" + key});
      rows.Add<RevenantAbilityMaster>({.id = id, .AbilityGroupKey = id, .Icon = "Passive" + key});
      RevenantMaster form{.id = id,
                          .GroupKey = group,
                          .Rarity = rarity,
                          .Name = name,
                          .NameKey = name,
                          .MaxLevel = 20,
                          .TagSkill = key};
      // From 100 at level 1 to 2000 at level 20 makes 100 a level, so level 12 has 1200. The
      // tests' numbers hold only while MaxLevel and these two fit together.
      form.AttackMin = 100;
      form.AttackMax = 2000;
      form.AbilityGroupKey = id;
      rows.Add(form);
    }
  }
  void AddHeroes() {
    // The three rarities are those of the forms made by AddHeroGroup, in the same order as their
    // steps.
    Configure("TagSkillOpenRarity", "SR:SSR:UR");
    Configure("PassiveSkillOpenRarity", "SR:SSR:UR");
    AddHeroGroup(1, "Aster");
    AddHeroGroup(2, "Calla");
  }
  // Looks the form up by id, so AddHeroes has to run first. The list of equipment is empty, which
  // leaves the attack at the hero's own value.
  static auto Hero(int id, int level = 1) {
    return std::make_shared<DataCharacterHero>(RevenantMaster::Get(id), EquipList(), nullptr, level, false);
  }

  // A ring of 10 attack for each level, whose options cost two of item 9, or three where one is locked.
  void AddRing() {
    EquipMaster ring{.id = 1, .Rarity = "SR", .EquipType = "Ring", .MaxLevel = 10};
    // Ten levels from 10 to 100: level 3 has 30 attack and level 4 has 40.
    ring.AttackMin = 10;
    ring.AttackMax = 100;
    rows.Add(ring);
    // The doubled braces come out as "{0}", which the view fills with DescPoint: id 7 reads "Rune7
    // 5%".
    for (int id : {7, 8})
      rows.Add<EquipSkillMaster>({.id = id, .DescKey = fmt::format("Rune{} {{0}}", id), .DescPoint = "5%"});
    rows.Add<ItemMaster>({.id = 9, .ItemType = "EquipOptionTicket"});
    // An SR ring has two slots and a UR one three, so the views list a third slot for the SR ring
    // that isn't open yet.
    Configure("EquipSubSkillCount", R"([{"Rarity":"SR","SkillCount":2},{"Rarity":"UR","SkillCount":3}])");
    // The tests hold two of item 9: just enough with nothing locked and one too few with one
    // option locked. Other amounts here would upset them.
    Configure("ChangeEquipmentOption", R"([{"LockedOption":0,"RewardType":5,"Param1":9,"Param2":2},
                                           {"LockedOption":1,"RewardType":5,"Param1":9,"Param2":3}])");
  }
  // Gives the states in the order of the rows below _subRoot, which the tests compare with the
  // order of the slots.
  static std::vector<E_SubSkillStatus> OptionStates(const AbilityView& view) {
    std::vector<E_SubSkillStatus> states;
    for (auto* row : view._subRoot->GetAllInChildren<AbilityViewItemAbility>()) states.push_back(row->Status);
    return states;
  }

  // Both are built before the constructor's body, which already reads folder, and go after the
  // destructor's body, so they are still there while the scenes are cleared.
  TempFolder folder;
  MasterRows rows;
};

// The second argument of InitializeAsync asks for a comparison. A fill without it sets the values
// to compare with; a fill with it leaves them as they are.
TEST_F(StatusViewsTest, AHeroIsComparedWithTheLastPlainFill) {
  AddHeroes();
  auto& view = Make<CharacterStatusView>();
  auto& attack = *view._atk;
  view.InitializeAsync(Hero(11, 5), true).Get();
  EXPECT_EQ(attack._upgradeValueTypeSetting->CurrentID(), 0) << "there is nothing to compare with";

  view.InitializeAsync(Hero(11, 12), false).Get();
  EXPECT_EQ(view._nameText->text, "Lv.12 Aster");
  struct Case {
    int level, look;
    std::string value, difference;
  };
  // Each level is compared with level 12, not with the case before: 1000 - 1200 is -200 and 1300 -
  // 1200 is +100. If a compared fill became the new base, level 13 after level 10 would show +300.
  // Look 2 stands for less, 1 for more and 0 for no difference.
  for (auto& [level, look, value, difference] :
       {Case{10, 2, "1000", "(-200)"}, Case{13, 1, "1300", "(+100)"}, Case{12, 0, "1200", ""}}) {
    view.InitializeAsync(Hero(11, level), true).Get();
    EXPECT_EQ(attack._upgradeValueTypeSetting->CurrentID(), look);
    EXPECT_EQ(attack._status->text, value);
    // A hidden label counts as empty here, whatever text it still holds.
    EXPECT_EQ(attack._upgradeValue->IsActive() ? attack._upgradeValue->text : "", difference);
  }

  // Differences can also be given directly, without a model. Attack speed is kept in hundredths,
  // so 10 is shown as +0.1, while attack is shown as it is.
  view.ShowModValues({{E_CharacterStatus::Attack, -5}, {E_CharacterStatus::AttackSpeed, 10}});
  EXPECT_EQ(attack._upgradeValue->text, "(-5)");
  EXPECT_EQ(view._atkSpeed->_upgradeValue->text, "(+0.1)");
}

TEST_F(StatusViewsTest, ASkillSlotShowsItsStepAndRaisesOnlyItsLastHero) {
  AddHeroes();
  auto& slot = Make<TagSkillInfoView>();
  std::vector<std::string> tapped;
  // Subscribed once, before both fills. A click handler left over from the first hero would put
  // "Aster" into the list as well.
  slot.OnClick().Subscribe([&](auto& hero) { tapped.push_back(hero->Name()); }).AddTo(slot);
  // The icon follows the step that is passed and not the form of the hero: hero 11 is the first
  // form, yet step 2 shows "TagAster_2". The second argument chooses between the tag skill and the
  // passive one.
  slot.InitializeAsync(Hero(11), false, true, 2).Get();
  EXPECT_EQ(slot._icon->sprite->Name(), "TagAster_2");
  slot.InitializeAsync(Hero(21), true, false, 3).Get();
  EXPECT_EQ(slot._icon->sprite->Name(), "PassiveCalla_3");
  EXPECT_EQ(slot._levelType->CurrentID(), 1);
  slot._button->Button()->Click();
  EXPECT_THAT(tapped, testing::ElementsAre("Calla"));
}

TEST_F(StatusViewsTest, APieceShowsOnlyItsOwnStats) {
  AddRing();
  auto& view = Make<EquipStatusView>();
  view.Initialize(*DataEquip::Create(1, 1), false);
  // Compared with the plain fill at level 1 just before: 30 - 10 gives the +20 below.
  view.Initialize(*DataEquip::Create(1, 3), true);
  // The ring has attack and nothing else, so the rows of the other stats must not be found; battle
  // power is shown for a piece in any case.
  EXPECT_THAT(view.Host().GetAllInChildren<StatusTextWithIconView>(),
              testing::UnorderedElementsAre(view._atk.Get(), view._battlePower.Get()));
  EXPECT_EQ(view._atk->_upgradeValue->text, "(+20)");
  // The battle power keeps its neutral look even in a compared fill.
  EXPECT_EQ(view._battlePower->_upgradeValueTypeSetting->CurrentID(), 0);
}

TEST_F(StatusViewsTest, AbilitiesTellTheGainsAndWhichOptionsAreOpen) {
  using enum E_SubSkillStatus;
  AddRing();
  auto& group = Make<AbilityGroupView>();
  auto& view = *group._abilityView;
  // One option on an SR ring: the first slot is filled, the second is open to it but empty, and
  // the third needs a higher rarity.
  group.InitializeAsync(UserEquipUseCase().GetDefaultModel(1, 1, {7})).Get();
  // This reference is read again after the second fill, so it also relies on the row being reused
  // and not made anew.
  auto& attack = *view.Host().GetInChildren<AbilityViewItemStatus>();
  EXPECT_EQ(attack._abilityText->text, "+10");
  EXPECT_FALSE(attack._upgradeText->IsActive());
  EXPECT_THAT(OptionStates(view), testing::ElementsAre(Open, NotYet, NotOpen));
  auto options = view._subRoot->GetAllInChildren<AbilityViewItemAbility>();
  EXPECT_EQ(options[0]->_text->text, "Rune7 5%");
  // A slot that isn't open names the rarity that would open it, here the one with three slots in
  // EquipSubSkillCount.
  EXPECT_EQ(options[2]->Rarity, "UR");
  EXPECT_FALSE(options[0]->_changeButton->IsActive()) << "nobody says whose piece it is";

  // Level 4 has 40 attack, 30 more than level 1. The third option lies beyond the two slots of an
  // SR ring, but an option that is there is shown as open all the same.
  view.InitializeAsync(DataEquip::Create(1, 4, {{.OptionID = 7}, {.OptionID = 8}, {.OptionID = 7}})).Get();
  EXPECT_EQ(attack._upgradeText->text, "<color=aqua>30</color>");
  EXPECT_THAT(OptionStates(view), testing::ElementsAre(Open, Open, Open));
}

// Tells an AbilityView whose piece it shows, which brings out the buttons for changing options.
// The piece is looked up anew at each call, so it is the one last stored under index 5; a test has
// to store its ring with EquipmentIdx 5.
class HeldRingView : public Component, public IEquipDetailInfoView {
  COMPONENT(HeldRingView, Component)
 public:
  std::shared_ptr<UserDataModel> UserModel() const override {
    return std::make_shared<UserDataModel>(UserDataEntity());
  }
  Shared<UserEquipModel> EquipModel() const override { return UserEquipUseCase().GetModel(5); }
};
REGISTER_COMPONENT(HeldRingView);

// Goes the whole way of a roll: a tap on the empty slot sends the request, the prepared answer
// updates the user's data, and the view shows the new option and what can still be paid.
TEST_F(StatusViewsTest, AnEmptySlotThatIsRolledShowsItsNewOption) {
  using enum E_SubSkillStatus;
  using Request = Api::Equip::ChangeOption::Request;
  AddRing();
  EquipmentPacket ring{
      .EquipmentIdx = 5, .EquipmentId = 1, .Level = 1, .OptionString = R"([{"OptionID":7}])"};
  // The user's ring is stored with one option. The packet is changed only afterwards, to serve as
  // the server's answer with two.
  auto held = UserEquipUseCase().Update(ring);
  UserItemUseCase().Update(ItemPacket{.ItemId = 9, .Amount = 2});
  GameServerStub server;
  ring.OptionString = R"([{"OptionID":7},{"OptionID":8}])";
  server.Answer<Request>(
      {.Equipment = ring, .UseItem = std::make_shared<ItemPacket>(ItemPacket{.ItemId = 9})});

  auto& view = Make<AbilityView>();
  // The owner has to be set before the fill, since the rows' buttons depend on it.
  view._equipDetailInfoView = &view.Host().Add<HeldRingView>();
  view.InitializeAsync(held->DataEquip).Get();
  auto& empty = *view._subRoot->GetAllInChildren<AbilityViewItemAbility>()[1];
  // The wait begins before the click, so the event can't be missed. What it carries isn't needed
  // and is mapped away.
  auto changed = NextOf(view.OnOptionChanged().Map([](auto&) { return Unit(); }));
  empty._changeButton->Click();
  Await(changed);
  // Slots count from 0, so the second one is 1.
  EXPECT_EQ(server.Last<Request>().OptionSlot, 1);
  EXPECT_THAT(OptionStates(view), testing::ElementsAre(Open, Open, NotOpen));
  EXPECT_EQ(empty._text->text, "Rune8 5%");
  EXPECT_EQ(empty._buttonType->CurrentID(), 1) << "the items are used up";
}

// SlotIndex has to be the option's place in OptionString. It can't be taken from the rows that are
// filled or from the rune's id, as the three cases show.
TEST_F(StatusViewsTest, ARollIsForTheOptionThatWasTapped) {
  AddRing();
  // The ring's own skills 6 and 8 are also rolled as options below, and EquipSkillMain2 is left
  // out, so neither an id nor a count of the skills leads to the right slot.
  rows.Add<EquipMaster>({.id = 2,
                         .Rarity = "SR",
                         .EquipType = "Ring",
                         .MaxLevel = 10,
                         .EquipSkillMain1 = 6,
                         .EquipSkillMain3 = 8});
  rows.Add<EquipSkillMaster>({.id = 6, .DescKey = "Rune6 {0}", .DescPoint = "5%"});
  UserItemUseCase().Update(ItemPacket{.ItemId = 9, .Amount = 2});
  auto& view = Make<AbilityView>();
  view._equipDetailInfoView = &view.Host().Add<HeldRingView>();
  struct Case {
    int first;
    std::string shown, reason;
  };
  for (auto& [first, shown, reason] :
       {Case{0, "", "the first slot is still empty"}, Case{99, "", "the tables lack its rune"},
        Case{6, "Rune6 5%", "the ring has such a rune by itself, too"}}) {
    auto held = UserEquipUseCase().Update(
        {.EquipmentIdx = 5,
         .EquipmentId = 2,
         .Level = 1,
         .OptionString = fmt::format(R"([{{"OptionID":{}}},{{"OptionID":7}},{{"OptionID":8}}])", first)});
    view.InitializeAsync(held->DataEquip).Get();
    // The map sorts by text, which puts "" and "Rune6 5%" before "Rune7 5%" and fits the order
    // expected below. emplace keeps the first row if a text comes twice.
    std::map<std::string, int> slots;
    for (auto* row : view._subRoot->GetAllInChildren<AbilityViewItemAbility>())
      slots.emplace(row->Status == E_SubSkillStatus::Open ? row->_text->text : "", row->SlotIndex);
    EXPECT_THAT(slots, testing::ElementsAre(testing::Pair(shown, 0), testing::Pair("Rune7 5%", 1),
                                            testing::Pair("Rune8 5%", 2)))
        << reason;
  }
  EXPECT_TRUE(Logged("EquipSkill not found :99"));
}

TEST_F(StatusViewsTest, LockedOptionsMakeAChangeOfTheOthersDearer) {
  AddRing();
  UserItemUseCase().Update(ItemPacket{.ItemId = 9, .Amount = 2});
  auto& view = Make<AbilityView>();
  view._equipDetailInfoView = &view.Host().Add<HeldRingView>();
  // Stores the ring with the given options under the same index, fills the view again and gives
  // the button looks of the first two rows: 1 where the price can't be paid, otherwise 0.
  auto cantPay = [&](std::string options) {
    view.InitializeAsync(
            UserEquipUseCase()
                .Update({.EquipmentIdx = 5, .EquipmentId = 1, .Level = 1, .OptionString = options})
                ->DataEquip)
        .Get();
    std::vector<int> looks;
    for (auto* row : view._subRoot->GetAllInChildren<AbilityViewItemAbility>())
      looks.push_back(row->_buttonType->CurrentID());
    // Drops the third row, which an SR ring can't use.
    looks.resize(2);
    return looks;
  };
  EXPECT_THAT(cantPay(R"([{"OptionID":7},{"OptionID":8}])"), testing::ElementsAre(0, 0));
  // One lock raises the price from two to three, and only two are held. The locked option itself
  // isn't up for a change and keeps look 0.
  EXPECT_THAT(cantPay(R"([{"OptionID":7},{"OptionID":8,"IsLock":true}])"), testing::ElementsAre(1, 0))
      << "the first stands for all that aren't locked";
}

TEST_F(StatusViewsTest, TheSeasonPassMarksWhatCanBeClaimed) {
  Configure("SeasonPassConfig", R"({"LevelupNeedExp":100})");
  for (int level = 1; level <= 4; ++level)
    rows.Add<SeasonPassMaster>({.Id = level, .Season = 1, .Level = level, .SeasonPassRewardType = "Paid"});
  UserSeasonPassUseCase pass;
  pass.Set(UserSeasonPassInfoEntity{.SeasonPassNumber = 1});
  // Level 1's free reward has been claimed already and its paid one hasn't. So at level 1 without
  // exp there is nothing to claim until the pass is paid for.
  pass.Set(UserSeasonPassEntity{.Level = 1, .IsGainReward = true});
  auto& view = Make<SeasonPassInfoView>();

  struct Case {
    int level, exp;
    bool isPaid, isMarked;
    std::string gauge;
  };
  // At 100 exp level 1 is full and a free reward waits; at level 3 the free ones of levels 2 and 3
  // do. The gauge then reads 100/100 in spite of the 10 exp.
  for (auto& [level, exp, isPaid, isMarked, gauge] :
       {Case{1, 0, false, false, "0/100"}, Case{1, 40, true, true, "40/100"},
        Case{1, 100, false, true, "100/100"}, Case{3, 10, false, true, "100/100"}}) {
    UserSeasonPassInfoModel info({.CurrentLevel = level, .GainExp = exp, .IsOpenPaidPass = isPaid});
    view.Initialize(pass, info, DateTime::Of(2024, 5, 9));
    EXPECT_EQ(view._reward->CurrentID(), isMarked ? 0 : 1) << level << ", " << exp;
    EXPECT_EQ(view._seasonInfoGaugeText->text, gauge);
  }
  // With both rewards of levels 1 to 3 claimed, only level 4 is left to decide the mark, and it
  // counts for a paid pass alone.
  for (int level : {1, 2, 3})
    pass.Set(UserSeasonPassEntity{.Level = level, .IsGainReward = true, .IsGainRewardPaid = true});
  pass.Set(UserSeasonPassEntity{.Level = 4, .RepeatRewardCount = 1});
  for (bool isPaid : {false, true}) {
    view.CheckReward(UserSeasonPassInfoModel({.CurrentLevel = 3, .IsOpenPaidPass = isPaid}));
    EXPECT_EQ(view._reward->CurrentID(), isPaid ? 0 : 1) << "the last level's reward waits";
  }

  EXPECT_THAT(view._dateText->text, testing::StartsWith("UI_EVENT_TIMER_DESC 7"));
  // The clock is set right onto the end. The view isn't filled again, so its running countdown has
  // to change the text by itself.
  ServerTime::SetNow(DateTime::Of(2024, 5, 9).Ticks);
  Loop::Run(3);
  EXPECT_EQ(view._dateText->text, "UI_SHOP_TIME_IS_UP");
}

TEST_F(StatusViewsTest, OnlyTheLastCountdownOfALabelTellsOfItsEnd) {
  auto& label = Element("Left", canvas).Add<Label>();
  std::vector<int> ended;
  // Both ends lie before the time set below, so a first countdown that went on beside the second
  // would add its 1 to the list.
  TextExtension::SetRemainTimer(label, DateTime::Of(2024, 5, 1, 0, 1), "", "", [&] { ended.push_back(1); });
  TextExtension::SetRemainTimer(label, DateTime::Of(2024, 5, 1, 0, 2), "", "", [&] { ended.push_back(2); });
  ServerTime::SetNow(DateTime::Of(2024, 5, 1, 0, 3).Ticks);
  Loop::Run(3);
  EXPECT_THAT(ended, testing::ElementsAre(2));
}

}  // namespace
}  // namespace Korvane
