/*
 * Builds widgets under a canvas and checks the text, pictures and active nodes they show. A test
 * adds master rows first, because the views take names, icons and rarities from them, then makes
 * the widget, initialises it and reads its tree. Pictures arrive later, so the loop has to run
 * between an initialisation and a look at a sprite. Loader, scenes and account are shared state
 * that the fixture clears after each test. A derived fixture adds a stored account and a clock
 * moved by hand for the header, timers and menu.
 */
#include "common/localization/localize.h"
#include "engine/templates/plain.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/config_masters.h"
#include "master/skill_masters.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "ui/extension/ui_extension.h"
#include "ui/icons/reward_items_view.h"
#include "ui/image/atlas_loader.h"
#include "ui/lists/sort_and_filter.h"
#include "ui/menu/common_menu_view.h"
#include "ui/menu/scene_header_view.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/items/user_item_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Widgets as the game's own templates make them.
class WidgetsTest : public InterfaceTest {
 protected:
  TempFolder _files{"sandbox/content"};

  WidgetsTest() {
    AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{
        std::make_shared<ResourcesAssetLoader>(), std::make_shared<ResourcesAssetLoader>(PlainTemplates())});
    ServerTime::SetNow(DateTime::Of(2024, 5, 1).Ticks);
  }
  // What is cleared here is static and outlives the fixture. Two tests put in a loader of their
  // own, which would otherwise reach the next test.
  ~WidgetsTest() override {
    Scenes::Clear();
    RepositoryMain::Reset();
    AssetServices::Loader = nullptr;
  }

  // The default path comes from the class name, so UIButton is loaded from Plain/UIButton; a
  // template elsewhere needs its path. The template's root must carry T, because the result of Get
  // is dereferenced unchecked.
  template <class T>
  T& Make(std::string path = "Plain/" + std::string(T::Class().name)) {
    return *Instantiate(*LoadTemplate(path), canvas).template Get<T>();
  }
  static std::string TextOf(const Component& part, std::string_view path) {
    return part.Host().Find(path)->Get<Label>()->text;
  }
  static bool Shows(const Component& part, std::string_view path) {
    return part.Host().Find(path)->ActiveInTree();
  }

  // Numbers follow from id so that heroes differ in a known way: hero 1 has piece item 501, and
  // ListOrder falls as Index rises, 99 for hero 1 and 97 for hero 3. Each hero names the skill
  // Dash, but its row comes with hero 1, so it isn't added twice.
  void AddHero(int id, std::string rarity, std::string element = "Fire") {
    if (id == 1) rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<RevenantMaster>({.id = id,
                              .GroupKey = id,
                              .Rarity = rarity,
                              .Grade = id % 10,
                              .Index = id,
                              .ElementType = element,
                              .NameKey = "Hero" + std::to_string(id),
                              .MaxLevel = 10,
                              .Icon = "Face",
                              .TagSkill = "Dash",
                              .PieceId = 500 + id,
                              .ListOrder = 100 - id});
  }
  void AddItem(int id, std::string type) {
    rows.Add<ItemMaster>({.id = id, .ItemType = type, .SpriteAtlas = "Atlas_IconBasics", .Icon = type});
  }

  MasterRows rows;
};

// ── Looks and buttons ──

TEST_F(WidgetsTest, ASwitcherAppliesTheLookOfANumber) {
  auto& lamp = Object::Create("Lamp", canvas).Add<Image>();
  auto& inner = Object::Create("Inner", canvas).Add<UITypeSetting>();
  inner.infoList.resize(3);
  auto& looks = Object::Create("Looks", canvas).Add<UITypeSetting>();
  looks.infoList.resize(2);
  looks.infoList[0].TintColorList = {{lamp, Color::red}};
  looks.infoList[1].TintColorList = {{lamp, Color::black}, {nullptr, Color::red}};
  looks.infoList[1].TypeSettingIdList = {{inner, 2}};
  // False picks entry 1 and Enable picks entry 0. Entry 1 also passes number 2 on to the inner
  // switcher, and its colour without a target is skipped.
  looks.Active(false);
  EXPECT_EQ(lamp.color, Color::black);
  EXPECT_EQ(inner.CurrentID(), 2);
  looks.Active(E_ButtonType::Enable);
  EXPECT_EQ(lamp.color, Color::red);
  // Two entries make 0 and 1 the valid numbers. A number past the end is logged and leaves
  // CurrentID at 0.
  looks.Active(2);
  EXPECT_EQ(looks.CurrentID(), 0);
  EXPECT_TRUE(Logged("List out of range. List count : 2, index : 2"));
}

TEST_F(WidgetsTest, ALookChangesOnlyTheEffectsAndMeasuresThatItNames) {
  auto& plate = Element("Plate", canvas, {10, 20});
  auto& shadow = plate.Add<ShadowEffect>();
  auto& glow = plate.Add<GlowEffect>();
  auto shadowColor = shadow.color;
  UITypeSettingInfo look;
  look.BehaviourList = {{plate, "ShadowEffect", false}, {plate, "NoSuchClass", false}};
  // The filter decides which effect is coloured, not the component given. Both entries name the
  // shadow, yet the first reddens the glow on the same object, and the second finds no outline
  // there and changes nothing.
  look.UIFXColorList = {{UIFX::GlowFilter, shadow, Color::red}, {UIFX::OutlineFilter, shadow, Color::red}};
  look.RectList = {{._rectObject = plate.Rectangle(), ._size = {30, 40}, ._isSize = true}};
  look.Active();
  EXPECT_FALSE(shadow.Enabled());
  EXPECT_EQ(glow.color, Color::red);
  EXPECT_EQ(shadow.color, shadowColor);
  EXPECT_EQ(plate.Rectangle()->sizeDelta, glm::vec2(30, 40));
  EXPECT_EQ(plate.Rectangle()->anchoredPosition, glm::vec2(10, 20));
}

TEST_F(WidgetsTest, ABuyButtonShowsWhatThingsCost) {
  AddItem(1, "Coin");
  auto& button = Make<UIBuyButton>();
  auto need = [&](const char* price = "Price1") {
    return TextOf(button, std::string("Prices/") + price + "/Need");
  };
  // The first argument enables or disables the button, and the fifth is the percentage off.
  // Further down, Free wins over the amount of 1500 that is passed with it.
  button.Initialize(true, E_ShopPayType::Coin, 1500, "KRW", 0, 100);
  EXPECT_EQ(need(), "1,500");
  EXPECT_FALSE(Shows(button, "Sale")) << "0 % off is no sale";
  EXPECT_EQ(button.GetButtonType(), E_ButtonType::Enable);
  button.Initialize(false, E_ShopPayType::Free, 1500, "", 20, 0);
  EXPECT_EQ(need(), Localize::Get("UI_COMMON_TXT_FREE"));
  EXPECT_TRUE(Shows(button, "Sale"));
  EXPECT_EQ(button.GetButtonType(), E_ButtonType::Disable);

  button.Initialize(1, E_ItemType::Coin, 30);
  EXPECT_TRUE(Shows(button, "Prices/Price1"));
  button.SetLack(1, true);
  EXPECT_TRUE(button.IsLack(1));
  EXPECT_FALSE(button.IsLack(0) || button.IsLack(7));
  button.Initialize(GoodsType::Coin, 7);
  EXPECT_TRUE(Shows(button, "Prices/Price1"));
  EXPECT_FALSE(Shows(button, "Prices/Price2")) << "the first price hides the others";
  // Coin has the one item row of this test. A currency without a row yields null, which callers
  // must expect.
  EXPECT_EQ(button.Initialize(E_ItemType::Karma, 7), nullptr);
  EXPECT_EQ(need(), "7") << "what costs something in an unknown currency isn't free";
}

TEST_F(WidgetsTest, AButtonShrinksWhilePressedEvenInAPause) {
  auto& button = Make<UIButton>();
  int clicks = 0;
  auto held = button.OnClickEvent().Subscribe([&](Unit) { ++clicks; });
  Loop::Frame();
  Time::SetScale(0);
  // The point lies 0.49 of the size from the centre, just inside the edge at 0.5. At scale 0.9 the
  // edge has moved in to 0.45, so the finger is outside the button by then.
  auto corner = CenterOf(button.Host()) + button.Host().Rectangle()->Size() * 0.49f;
  Input::PostPointer(Kind::PointerDown, corner, 0);
  Loop::Run(0.05, 0.01);
  float half = button.Host().LocalScale().x;
  EXPECT_TRUE(half < 0.99f && half > 0.91f) << half;
  Loop::Run(0.2, 0.01);
  EXPECT_FLOAT_EQ(button.Host().LocalScale().x, 0.9f);
  Input::PostPointer(Kind::PointerUp, corner, 0);
  // One short step after the release the scale is still below 0.95, where the edge is at 0.475.
  // The click was therefore counted before the button grew back under the finger.
  Loop::Run(0.01, 0.01);
  EXPECT_LT(button.Host().LocalScale().x, 0.95f);
  EXPECT_EQ(clicks, 1) << "though it had shrunk away from the finger";
  Loop::Run(0.2, 0.01);
  EXPECT_FLOAT_EQ(button.Host().LocalScale().x, 1);
}

// ── Icons ──

TEST_F(WidgetsTest, AnAtlasThatIsMissingKeepsNoSceneWaiting) {
  auto& loader = Object::Create("Loader").Add<AtlasLoader>();
  std::vector<std::string> arrived;
  int ended = 0;
  loader.OnLoaded = [&] { ++ended; };
  auto request = [&](std::string name) {
    loader.RequestAtlas(name, [&, name](auto) { arrived.push_back(name); });
    Loop::Run(0.1);
  };
  request("Atlas_IconBasics");
  // An empty list of loaders finds nothing, so the next request fails. Its own callback stays
  // silent, but OnLoaded still runs and the atlas no longer counts as pending; a scene waiting for
  // it would hang otherwise.
  AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{});
  request("Atlas_Nowhere");
  EXPECT_THAT(arrived, ElementsAre("Atlas_IconBasics"));
  EXPECT_EQ(ended, 2);
  EXPECT_TRUE(SceneManager::AreAtlasesLoaded());
}

TEST_F(WidgetsTest, ThePicturesBesideTheOneShownAreNotDecodedAgain) {
  auto& image = Element("Floor", canvas).Add<Image>();
  UIExtension::LoadIcon(&image, Icon::World("Img_World01_1"));
  Loop::Frame();
  ASSERT_TRUE(image.sprite);
  // The weak pointer owns nothing and the result of LoadAsset dies with this statement, so the
  // texture lives on only while something else holds it. That holder is the shown sprite: once it
  // is dropped, the neighbouring picture has to go too.
  std::weak_ptr<Texture> next = LoadAsset<Texture>("StageAssets/Mill/View");
  EXPECT_FALSE(next.expired());
  image.sprite = nullptr;
  EXPECT_TRUE(next.expired());
}

TEST_F(WidgetsTest, ASpriteThatNoAtlasHoldsMayLieAlone) {
  auto& image = Element("Coin", canvas).Add<Image>();
  // The file lies under the atlas name and then the sprite name. Its unusual size of 3 by 2 proves
  // that the icon came from here.
  Files::Write(_files / "SpriteAtlas/Atlas_IconBasics/Coin.png", Texture(3, 2).EncodePng());
  FolderAssetSource folder(_files.Path());
  AssetServices::Loader = std::make_shared<MultiAssetLoader>(
      std::vector<std::shared_ptr<IAssetLoader>>{std::make_shared<ResourcesAssetLoader>(folder),
                                                 std::make_shared<ResourcesAssetLoader>(PlainTemplates())});
  UIExtension::LoadIcon(&image, Icon::Item("Coin"));
  Loop::Frame();
  EXPECT_EQ(image.sprite->Size, glm::vec2(3, 2));
}

TEST_F(WidgetsTest, AnItemIconShowsAMemoryPieceAsItsHero) {
  AddHero(1, "SSR");
  // 501 is the PieceId that AddHero gives hero 1, which leads from the item to the hero. The
  // picture is therefore the hero's Face and not the item's MemoryPiece.
  AddItem(501, "MemoryPiece");
  AddItem(2, "Material");
  auto& icon = Make<ItemIconView>();
  icon.Initialize(std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = 501, .Value = 12}));
  EXPECT_TRUE(Shows(icon, "Piece"));
  EXPECT_EQ(TextOf(icon, "Count"), "12");
  Loop::Frame();
  EXPECT_EQ(icon.Host().Find("Icon")->Get<Image>()->sprite->Path(), "SpriteAtlas/Atlas_IconPiece/Face");

  // The same icon is filled again, so what the memory piece switched on must be switched off. An
  // amount of 0 hides the count instead of showing it.
  icon.Initialize(std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = 2, .Value = 0}));
  EXPECT_FALSE(Shows(icon, "Piece") || Shows(icon, "Count"));
  icon.Initialize(DataItem(2, 0), 5, 10);
  EXPECT_EQ(TextOf(icon, "Count"), "<style=ItemLack>5</style>/10");
  icon.Initialize(std::make_shared<RewardRevenant>(RevenantPacket{.RevenantId = 1}));
  Loop::Frame();
  EXPECT_EQ(icon.Host().Find("Icon")->Get<Image>()->sprite->Path(),
            "SpriteAtlas/Atlas_CharacterPortrait/Face")
      << "a whole hero shows its portrait";
}

TEST_F(WidgetsTest, AnEquipmentIconKeepsSummonsSecretUntilTheirResult) {
  rows.Add<EquipMaster>({.id = 5, .Rarity = "SSR", .Grade = 4, .EquipType = "Ring", .Icon = "Band"});
  auto piece = DataEquip::Create(5, 3);
  auto& icon = Make<EquipIconView>();
  auto sprite = [&] { return std::string(icon.Host().Find("Plate/Icon")->Get<Image>()->sprite->Name()); };
  // The flag says whether the result may be seen. Until then the stars stay hidden as well, since
  // they would give away the grade of 4.
  icon.InitializeForSummonAsync(piece, false).Forget();
  Loop::Frame();
  EXPECT_EQ(sprite(), "Ico_Question");
  EXPECT_FALSE(Shows(icon, "Plate/Stars"));
  icon.InitializeForSummonAsync(piece, true).Forget();
  Loop::Frame();
  EXPECT_EQ(sprite(), "Band");
  EXPECT_TRUE(Shows(icon, "Plate/Stars/Star4"));
  EXPECT_FALSE(Shows(icon, "Plate/Stars/Star5"));
  EXPECT_EQ(TextOf(icon, "Level"), "3");

  Shared<DataEquip> clicked;
  icon.OnClickEquip().Subscribe([&](auto& equip) { clicked = equip; }).AddTo(icon);
  Tap(icon.Host());
  EXPECT_EQ(clicked, piece);
  icon.SetEmpty(E_EquipSlot::RingLeft, E_WeaponType::Gun);
  Loop::Frame();
  EXPECT_FALSE(Shows(icon, "Plate"));
  EXPECT_EQ(icon.Host().Find("Type")->Get<Image>()->sprite->Name(), "Ico_Chinfo_Ring");
}

TEST_F(WidgetsTest, ACardOfAHeroThatIsNotHeldLiesUnderItsCover) {
  AddHero(1, "SR");
  auto& card = Make<CharacterCardView>();
  auto hero = UserCharacterUseCase().GetDefaultModel(1, 12);
  hero->UpdateActive(true);
  card.Initialize(hero);
  EXPECT_EQ(TextOf(card, "Level"), "Lv.12");
  EXPECT_NE(TextOf(card, "Power/Text"), "");
  EXPECT_FALSE(card.IsDisable());
  // The second filling has to undo the first: the power text is emptied and the level loses its
  // prefix, 12 instead of Lv.12.
  hero->UpdateActive(false);
  card.Initialize(hero);
  EXPECT_EQ(TextOf(card, "Level"), "12");
  EXPECT_EQ(TextOf(card, "Power/Text"), "");
  EXPECT_TRUE(card.IsDisable());
  card.Initialize(3, Rarity::SSR, "Water");
  EXPECT_TRUE(Shows(card, "Element"));
}

TEST_F(WidgetsTest, AStripHasAnIconForEachReward) {
  AddHero(1, "SR");
  AddItem(2, "Material");
  rows.Add<EquipMaster>({.id = 5, .Rarity = "SSR", .Grade = 4, .EquipType = "Ring"});
  auto item = std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = 2, .Value = 3});
  std::vector<Reward> rewards = {
      std::make_shared<RewardRevenant>(RevenantPacket{.RevenantId = 1, .Level = 1}),
      std::make_shared<RewardEquipment>(EquipmentPacket{.EquipmentId = 5, .Level = 2}), item};
  auto& strip = Make<RewardItemsView>();
  auto kinds = [&] {
    Loop::Run(0.1);
    std::vector<std::string> names;
    for (auto* icon : strip._rewardRoot->GetAllInChildren<IconViewBase>())
      names.emplace_back(icon->GetClass().name);
    return names;
  };
  // The single item is placed before the three rewards, and as it is also the last of them, it
  // appears at both ends.
  strip.Initialize(rewards, item, true, false);
  strip.SetGainReward(true);  // while pictures are still to come
  EXPECT_THAT(kinds(), ElementsAre("ItemIconView", "CharacterCardView", "EquipIconView", "ItemIconView"));
  for (auto* icon : strip._rewardRoot->GetAllInChildren<IconViewBase>())
    EXPECT_TRUE(icon->IsDisable()) << icon->GetClass().name;
  strip.Initialize({}, item, true, false);
  EXPECT_TRUE(Shows(strip, "Empty"));
  strip.Initialize(rewards, item, true, true);
  EXPECT_TRUE(Shows(strip, "FreePlay"));
  EXPECT_TRUE(kinds().empty());
}

// ── Lists ──

TEST_F(WidgetsTest, EquipmentIsSortedByRarityWithTheHerosOwnFirst) {
  // Items 1 and 2 share rarity R but differ in kind, and 3 is the one SSR. Grade is 1 throughout,
  // so the Epic filter below has to go by rarity.
  for (int id : {1, 2, 3})
    rows.Add<EquipMaster>({.id = id,
                           .Rarity = id == 3 ? "SSR" : "R",
                           .Grade = 1,
                           .EquipType = id == 1 ? "Hat" : "Ring",
                           .MaxLevel = 9});
  ObjFilterEquipment::List list;
  auto add = [&](UserEquipEntity entity) { list.push_back(std::make_shared<UserEquipModel>(entity)); };
  add({.Uid = 10, .EquipId = 2, .Level = 1});
  add({.Uid = 11, .EquipId = 1, .Level = 1});
  add({.Uid = 12, .EquipId = 3, .Level = 1, .RegTime = 5});
  add({.Uid = 13, .EquipId = 1, .RevenantIdx = 7, .Level = 1});
  add({.Uid = 14, .EquipId = 1, .Level = 4});
  auto uids = [](const ObjFilterEquipment::List& sorted) {
    std::vector<int64_t> found;
    for (auto& equip : sorted) found.push_back(equip->Uid);
    return found;
  };
  AddHero(1, "N");
  auto hero = UserCharacterUseCase().GetDefaultModel(1, 1);
  hero->Uid = 7;
  using Filters = ObjFilterEquipment;
  // Rarity puts 12 first, then level 4 puts 14 ahead of the rest. Item 13 is worn by the hero
  // whose Uid is 7, so passing that hero moves it to the front. Ascending order is the exact
  // reverse, which leaves it last.
  EXPECT_THAT(uids(Filters::Sort(list, E_InventorySort::Rarity, true)), ElementsAre(12, 14, 13, 11, 10));
  EXPECT_THAT(uids(Filters::Sort(list, E_InventorySort::Rarity, true, hero.get())),
              ElementsAre(13, 12, 14, 11, 10));
  EXPECT_THAT(uids(Filters::Sort(list, E_InventorySort::Rarity, false, hero.get())),
              ElementsAre(10, 11, 14, 12, 13));
  EXPECT_THAT(uids(Filters::Sort(list, E_InventorySort::Level, true)), ElementsAre(14, 12, 13, 11, 10));
  EXPECT_THAT(uids(Filters::Filter(list, E_EquipType::Ring, E_EquipGrade::Default)), ElementsAre(10, 12));
  EXPECT_THAT(uids(Filters::Filter(list, E_EquipType::Default, E_EquipGrade::Epic)), ElementsAre(12));
  EXPECT_THROW(Filters::Sort(list, E_InventorySort(3), true), std::invalid_argument);
}

TEST_F(WidgetsTest, HeroesOfOneMomentStandByTheirIndex) {
  AddHero(1, "SR", "Neutral");
  AddHero(2, "SSR", "Water");
  AddHero(3, "SR", "Fire");
  ObjFilterRevenent::List list;
  for (int id : {3, 1, 2}) list.push_back(UserCharacterUseCase().GetDefaultModel(id, id == 1 ? 9 : 2));
  auto ids = [](const ObjFilterRevenent::List& sorted) {
    std::vector<int> found;
    for (auto& hero : sorted) found.push_back(hero->HeroId());
    return found;
  };
  using Filters = ObjFilterRevenent;
  // The three models are equally new, so the index decides. The flag turns the order of moments
  // around but not this tie-breaker, hence 1, 2, 3 both times.
  EXPECT_THAT(ids(Filters::Sort(list, E_MateSort::New, true)), ElementsAre(1, 2, 3));
  EXPECT_THAT(ids(Filters::Sort(list, E_MateSort::New, false)), ElementsAre(1, 2, 3));
  EXPECT_THAT(ids(Filters::Sort(list, E_MateSort::Level, true)).front(), 1);
  // SSR puts hero 2 first. Of the two SR heroes, 3 precedes 1 although 1 has level 9 against 2, so
  // level is not what settles the tie.
  EXPECT_THAT(ids(Filters::Sort(list, E_MateSort::Grade, true)), ElementsAre(2, 3, 1));
  EXPECT_THAT(ids(Filters::Sort(list, E_MateSort::Revenent, false)), ElementsAre(3, 2, 1));
  EXPECT_THROW(Filters::Sort(list, E_MateSort::Id, true), std::invalid_argument);
  EXPECT_THAT(ids(Filters::Filter(list, E_WeaponType::Default, E_ElementType::Fire)), ElementsAre(3));
  // Neutral means no restriction: the Fire and Water heroes pass as well. The panel's toggle for
  // all elements publishes the same value.
  EXPECT_EQ(Filters::Filter(list, E_WeaponType::Default, E_ElementType::Neutral).size(), 3u);

  auto& panel = Make<ObjFilterRevenent>();
  panel.Initialize();
  std::vector<E_ElementType> chosen;
  panel.OnChangeAttribute().Subscribe([&](E_ElementType element) { chosen.push_back(element); }).AddTo(panel);
  panel._attributeWater->Set(true);
  panel._attributeAll->Set(true);
  EXPECT_THAT(chosen, ElementsAre(E_ElementType::Water, E_ElementType::Neutral));
}

// ── The menus around the scenes ──

class MenusTest : public WidgetsTest {
 protected:
  // The clock reads the member now through this lambda, so the destructor must take it away before
  // the member is gone. The account is stored here because UserDataUseCase returns null as long as
  // there is none.
  MenusTest() {
    Time::SetRealClock([this] { return now; });
    AddItem(1, "Coin");
    rows.Add<AdmissionTicketMaster>({.Id = 1, .TicketType = "Elixir", .MaxCount = 10, .ChargingTime = 60});
    RepositoryMain::Instance().User.Set({.Level = 9, .Gold = 1200});
  }
  ~MenusTest() override { Time::SetRealClock(nullptr); }
  void Pass(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      now += 1;
      Loop::Frame(1);
    }
  }
  double now = 1000;
};

TEST_F(MenusTest, TheHeaderFollowsTheAccountAndStoresWhatComesBack) {
  auto user = UserDataUseCase().GetModel();
  // At 60 seconds a point, 130 seconds are 2 points and 10 seconds over. So 3 becomes 5, and 50
  // seconds remain until the next point.
  auto recovery =
      std::make_shared<UserRecoveryModel>(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir,
                                                             .CurrentPoint = 3,
                                                             .StampTime = ServerTime::NowSec() - 130});
  auto& header = Make<SceneHeaderView>("Prefabs/UI/SceneHeaderView");
  header.Initialize({user, recovery, {E_HeaderItemType::Coin, E_HeaderItemType::Stamina}});
  EXPECT_EQ(TextOf(header, "Bar/Slot1/Count"), "1,200");
  user->UpdateCoin(1300);
  EXPECT_EQ(TextOf(header, "Bar/Slot1/Count"), "1,300");
  EXPECT_FALSE(Shows(header, "Bar/Slot3"));

  auto points = [&] { return TextOf(header, "Bar/Slot2/Recovery/Point"); };
  auto time = [&] { return TextOf(header, "Bar/Slot2/Recovery/Time"); };
  EXPECT_EQ(points() + " " + time(), "5/10 00:50");
  // The test never stored this recovery, so finding 5 here shows that the header writes the
  // credited points to the account.
  EXPECT_EQ(UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir)->CurrentPoint, 5);
  Pass(49);
  EXPECT_EQ(points() + " " + time(), "5/10 00:01");
  Pass(2);
  EXPECT_EQ(points(), "6/10");
  EXPECT_EQ(recovery->CurrentPoint, 6);
  // A stopped header no longer follows the account, so the balance of 5 stays unseen until
  // PlayAnimation(true) reads it anew.
  header.Stop();
  user->UpdateCoin(5);
  EXPECT_EQ(TextOf(header, "Bar/Slot1/Count"), "1,300");
  header.PlayAnimation(true);
  EXPECT_EQ(TextOf(header, "Bar/Slot1/Count"), "5") << "shown again, it catches up";
}

TEST_F(MenusTest, StaminaMayComeBackByPurchasesAlone) {
  // The constructor has already added this row, so it is changed in place before the header reads
  // it. With 0, neither the 130 seconds gone by nor the next 70 earn a point.
  const_cast<AdmissionTicketMaster&>(*AdmissionTicketMaster::Get(1)).ChargingTime = 0;
  auto recovery =
      std::make_shared<UserRecoveryModel>(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir,
                                                             .CurrentPoint = 3,
                                                             .StampTime = ServerTime::NowSec() - 130});
  auto& header = Make<SceneHeaderView>("Prefabs/UI/SceneHeaderView");
  header.Initialize({UserDataUseCase().GetModel(), recovery, {E_HeaderItemType::Stamina}});
  Pass(70);
  EXPECT_EQ(TextOf(header, "Bar/Slot1/Recovery/Point"), "3/10");
  EXPECT_FALSE(Shows(header, "Bar/Slot1/Recovery/Time"));
}

TEST_F(MenusTest, TicketsComeBackAllAtOnceAndLightTheirBlocks) {
  auto& view = Object::Create("Tickets", canvas).Add<BlockRecoveryTimerView>();
  view._textTime = Object::Create("Time", canvas).Add<Label>();
  view._isShowHour = true;
  for (int i = 0; i < 10; ++i) view._gaugeList.push_back(Object::Create("Block", canvas));
  auto lit = [&] {
    return std::ranges::count_if(view._gaugeList, [](auto& block) { return block->ActiveSelf(); });
  };
  UserRecoveryModel tickets({.RecoveryType = AdmissionTicketType::Elixir, .CurrentPoint = 3});
  // The timer fills up to 10 at one instant, 65 seconds ahead. After 64 seconds 3 blocks are lit
  // and after 66 there are 10, with no steps between.
  view.Initialize(tickets, std::make_shared<UnlimitedRecoveryTimer>(10, ServerTime::NowSec() + 65));
  EXPECT_EQ(view._textTime->text, "00:01:05");
  Pass(64);
  EXPECT_EQ(lit(), 3);
  Pass(2);
  EXPECT_EQ(lit(), 10);
}

TEST_F(MenusTest, PlacesOpenWithLevelAndWorlds) {
  auto& menu = Make<CommonMenuView>("Prefabs/UI/CommonMenuView");
  auto& summons = *menu.Host().Find("Summons")->Get<CommonMenuButtonViewItem>();
  // Both demands of the row must be met, and reaching the exact number is enough. The first two
  // cases each miss one by 1.
  struct {
    int level, world;
    bool isLocked;
  } cases[] = {{9, 500, true}, {10, 499, true}, {10, 500, false}};
  menu.InitializeAsync(E_Scene::ScLobby).Forget();
  EXPECT_FALSE(summons.IsLocked()) << "no row asks for anything";
  rows.Add<GlobalConfigMaster>(
      {.id = 1, .Key = "NavBarGacha", .ValueString = R"({"AccountLevel":10,"WorldID":500})"});
  for (auto& c : cases) {
    RepositoryMain::Instance().User.Set({.Level = c.level});
    GameDataManager::Instance().LastClearGloomriftWorldId = c.world;
    menu.InitializeAsync(E_Scene::ScLobby).Forget();
    EXPECT_EQ(summons.IsLocked(), c.isLocked) << c.level << " " << c.world;
  }
  // The fixture's destructor doesn't reset this manager, so the value has to be put back here for
  // the tests that follow.
  GameDataManager::Instance().LastClearGloomriftWorldId = 0;
  EXPECT_TRUE(Shows(menu, "Lobby/Current"));
  menu.InitializeAsync(E_Scene::ScCharacter).Forget();
  EXPECT_TRUE(Shows(menu, "Heroes/Current")) << "a scene that belongs to it";
  EXPECT_FALSE(menu.PlayCommonSimpleMenu(E_Scene::ScBattle));
}

}  // namespace
}  // namespace Korvane
