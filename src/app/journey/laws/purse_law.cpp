#include "app/journey/laws/purse_law.h"

#include <charconv>

#include "app/journey/laws/law.h"
#include "app/journey/screen_reader.h"
#include "battle/popups/popup_battle_result.h"
#include "core/app.h"
#include "engine/input/input.h"
#include "engine/io/device.h"
#include "engine/ui/event_system.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/popup/popup_system.h"
#include "master/hero_masters.h"
#include "popups/inventory/popup_inventory.h"
#include "popups/items/popup_item_get.h"
#include "ui/popups/popup_battle_rank_up.h"
#include "ui/utility/multiple_buy_view.h"
#include "userdata/account/user_data_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// A number on the screen. One that is written as 12K can stand for a little more.
struct Amount {
  int64_t least = 0, most = 0;
  auto operator<=>(const Amount&) const = default;
};
// By the thing whose picture stands beside them.
using Amounts = std::map<std::string, std::vector<Amount>>;

constexpr auto anything = "";
bool isDistrusted = false;

struct Exception {
  std::string_view thing, reason;
};
constexpr Exception exceptions[] = {
    {"Icon_Elixir", "stamina comes back with time, which nobody tells"},
    {"Icon_RiftPass", "so do the tickets of the raids"},
    {"Icon_AccountExp", "experience fills a level, and is no balance"},
    {"Icon_PassExp", "the same"},
    {"Icon_HeroSlot", "room for heroes is no balance"},
    {"Icon_BagSlot", "nor is that for equipment"},
};

bool IsCompared(std::string_view thing) {
  return std::ranges::count(exceptions, thing, &Exception::thing) == 0 &&
         ItemMaster::First<&ItemMaster::Icon>(std::string(thing)) != nullptr;
}

std::map<std::string, int64_t> BalancesNow() {
  std::map<std::string, int64_t> balances;
  UserDataModel user(*RepositoryMain::Instance().User.Get());
  for (auto& row : ItemMaster::GetList()) {
    auto type = TryParseEnum<E_ItemType>(row->ItemType);
    if (type && UserDataModel::IsCurrency(*type)) balances[row->Icon] = user.GetCurrencyAmount(*type);
  }
  for (auto& item : RepositoryMain::Instance().Item.GetAll())
    if (auto row = ItemMaster::GetOrDefault(item->ItemId)) balances[row->Icon] += item->Count;
  return balances;
}

// In a text such as "12,500", "×3" or "12K".
std::vector<Amount> NumbersIn(std::string text) {
  std::vector<Amount> numbers;
  text = ReplaceAll(text, ",", "");
  constexpr std::string_view digits = "0123456789";
  for (size_t at = 0; (at = text.find_first_of(digits, at)) != text.npos;) {
    int64_t number = 0;
    auto end = std::from_chars(text.data() + at, text.data() + text.size(), number).ptr;
    at = static_cast<size_t>(end - text.data());
    char unit = at < text.size() ? text[at] : ' ';
    int64_t size = unit == 'K' ? 1000 : unit == 'M' ? 1'000'000 : unit == 'B' ? 1'000'000'000 : 1;
    numbers.push_back({number * size, number * size + size - 1});
  }
  return numbers;
}

std::vector<Amount> NumbersOn(const Object& element) {
  std::vector<Amount> numbers;
  for (auto& text : TextsIn(element)) std::ranges::move(NumbersIn(text), std::back_inserter(numbers));
  return numbers;
}

// The picture that stands for the same thing in its table: icons show a hero's pieces by his face.
std::string ThingOn(const Image& picture) {
  if (!picture.sprite) return "";
  std::string name(picture.sprite->Name());
  if (picture.sprite->Path().find("Atlas_IconPiece") == std::string::npos) return name;
  auto hero = RevenantMaster::First<&RevenantMaster::Icon>(name);
  auto piece = hero ? ItemMaster::GetOrDefault(hero->PieceId) : nullptr;
  return piece ? std::string(piece->Icon) : name;
}

bool IsSummonShown() { return IsScene("ScSummonsCharacter") || IsScene("ScSummonsEquipment"); }

// Of "7/30" the second counts: what is needed of what is held.
void ReadPair(const Ptr<Image>& picture, const Ptr<Label>& label, Amounts& amounts) {
  if (!picture || !label || !picture->sprite || !picture->Host().ActiveInTree()) return;
  auto numbers = NumbersOn(label->Host());
  if (!numbers.empty()) amounts[ThingOn(*picture)].push_back(numbers.back());
}

Amount SumOf(const std::vector<Amount>& amounts) {
  Amount sum;
  for (auto& amount : amounts) sum = {sum.least + amount.least, sum.most + amount.most};
  return sum;
}

// What buttons and icons say of things and their numbers.
Amounts AmountsOn(const Object& tree) {
  Amounts amounts;
  for (auto* button : tree.GetAllInChildren<UIBtnUtility>()) {
    ReadPair(button->itemIcon, button->itemCount, amounts);
    for (auto& price : button->currencyData) ReadPair(price.iconImg, price.need, amounts);
  }
  return amounts;
}

// Also those that stand near a picture without being a button's or an icon's.
Amounts AllAmountsOn(const Object& tree) {
  auto amounts = AmountsOn(tree);
  for (auto* picture : tree.GetAllInChildren<Image>()) {
    auto thing = ThingOn(*picture);
    if (!IsCompared(thing)) continue;
    constexpr int nearness = 2;
    auto* around = picture->Host().Parent();
    for (int i = 0; i < nearness && around && NumbersOn(*around).empty(); ++i) around = around->Parent();
    if (around) std::ranges::move(NumbersOn(*around), std::back_inserter(amounts[thing]));
  }
  return amounts;
}

void MoveNegative(const std::vector<Amount>& prices, std::vector<Amount>& losses) {
  for (auto& price : prices) losses.push_back({-price.most, -price.least});
}

// What a tap there may cost by all that the player sees: by the button, or else by what stands around it.
Amounts PricesAt(glm::vec2 place) {
  auto* around = ScreenInFront();
  auto hits = EventSystem::HitsAt(place);
  if (hits.empty() || !around) return {};
  auto* button = hits.front()->Host().GetInParents<UIBtnUtility>();
  auto prices = button ? AmountsOn(button->Host()) : Amounts();
  if (prices.empty()) prices = AllAmountsOn(*around);
  Amounts changes;
  for (auto& [thing, amounts] : prices) MoveNegative(amounts, changes[thing]);
  // What a question names, or the player has chosen on a slider, may be of anything; where no number stands, it is
  // one: a die, say.
  auto& ofAnything = changes[anything];
  ofAnything.push_back({-1, -1});
  if (around->Get<PopupSystem>()) MoveNegative(NumbersOn(*around), ofAnything);
  for (auto* choice : around->GetAllInChildren<MultipleBuyView>()) {
    auto chosen = NumbersOn(choice->Host());
    MoveNegative(chosen, ofAnything);
    std::ranges::move(chosen, std::back_inserter(ofAnything));
  }
  // A sale is told before it is made.
  if (auto* bag = around->Get<PopupInventory>(); bag && bag->_sellPriceText->Host().ActiveInTree())
    std::ranges::move(NumbersOn(bag->_sellPriceText->Host()), std::back_inserter(changes["Icon_Coin"]));
  return changes;
}

// What a balance gains or loses between two quiet moments is what the player was told, as a reward or as a price,
// and a reward he was told once. Nobody reports to it: it reads the popups that name a gain and the button that is
// pressed, as he does.
class PurseLaw final : public Law {
  // By what a balance may have changed, after all that was told of it.
  struct Told {
    std::vector<Amount> changes{{}};
    std::map<std::string, int> words;  // and how often
  };
  struct Page {
    std::string name;
    Amounts gains;
    bool isCertain = true;  // others may repeat what was told, or will be
  };

  void Watch() override;
  void ReadPrices();
  void ReadGains();
  void ReadSummon();
  void Compare();
  // That the balance of a thing has changed by one of these, or perhaps hasn't.
  void Tell(const std::string& thing, const std::vector<Amount>& choice, bool isCertain,
            std::string_view where);

  int _restingFrames = 0;
  std::optional<std::map<std::string, int64_t>> _balances;  // at the last quiet moment
  std::map<std::string, Told> _told;                        // since then
  std::map<int, Page> _pages;                               // that are open, by their objects' ids
  bool _isAtSummon = false;
  Amounts _prices, _summoned;  // as they were read last
  // Who is called away isn't told what he has just got.
  ScopedSubscription _pauses = Device::Pauses().Subscribe([](bool) { DistrustBalances(); });
};

[[maybe_unused]] const bool purseLaw = AddLaw<PurseLaw>();

void PurseLaw::Watch() {
  bool isLoggedIn = RepositoryMain::Instance().User.Get() && App::MainMenu && !IsAtStart();
  if (!isLoggedIn) isDistrusted = false;
  if (LostReplies::Any()) DistrustBalances();  // what they told
  if (!isLoggedIn || isDistrusted) {
    _balances.reset();
    _told.clear();
    return;
  }
  ReadPrices();
  ReadGains();
  ReadSummon();
  constexpr int quietFrames = 30;
  auto& state = GameDataManager::Instance();
  bool hasNews = !state.AttendanceReward.empty() || state.StoryReward || !state.TowerFloorReward.empty() ||
                 !state.TowerPointReward.empty() || !state.TowerRecordReward.empty();
  bool isStaged = IsScene("ScBattle") || IsSummonShown();  // what has come is told at the end
  bool isQuiet = !hasNews && !isStaged && IsAtRest() && !WaitingPopup();
  _restingFrames = isQuiet ? _restingFrames + 1 : 0;
  if (_restingFrames == quietFrames) Compare();
}

// One that is held can change its price, and each is paid then.
void PurseLaw::ReadPrices() {
  for (auto& touch : Input::Touches()) {
    if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled) continue;
    if (IsScene("ScBattle") && !WaitingPopup()) continue;
    if (touch.phase == Touch::Phase::Began) _prices.clear();
    auto prices = PricesAt(touch.position);
    for (auto& [thing, amounts] : prices)
      if (amounts != _prices[thing]) Tell(thing, amounts, false, "a price");
    _prices = std::move(prices);
  }
}

// A popup is read until it goes, since its pictures come one by one.
void PurseLaw::ReadGains() {
  auto open = PopupsOnScreen();
  std::erase_if(_pages, [&](auto& entry) {
    auto& [id, page] = entry;
    if (std::ranges::any_of(open, [id](auto* popup) { return popup->Id() == id; })) return false;
    for (auto& [thing, amounts] : page.gains) Tell(thing, {SumOf(amounts)}, page.isCertain, page.name);
    return true;
  });
  for (auto* popup : open) {
    bool isCertain = popup->Get<PopupItemGet>() || popup->Get<PopupBattleResult_01>();
    if (isCertain || popup->Get<PopupBattleResult>() || popup->Get<PopupBattleRankUp>())
      _pages[popup->Id()] = {popup->Name(), AmountsOn(*popup), isCertain};
  }
}

// It shows its shards with each result, and their sum at last.
void PurseLaw::ReadSummon() {
  if (!IsSummonShown()) {
    // Who has turned back at its door isn't told what waited there.
    if (std::exchange(_isAtSummon, false) && _summoned.empty()) _balances.reset();
    _summoned.clear();
    return;
  }
  _isAtSummon = true;
  auto shown = AllAmountsOn(*SceneOnScreen());
  for (auto& [thing, amounts] : shown)
    if (amounts != _summoned[thing] && !amounts.empty())
      Tell(thing, {amounts.back(), SumOf(amounts)}, false, "the summon");
  _summoned = std::move(shown);
}

void PurseLaw::Tell(const std::string& thing, const std::vector<Amount>& choice, bool isCertain,
                    std::string_view where) {
  auto& told = _told[thing];
  auto changes = isCertain ? std::vector<Amount>() : told.changes;
  for (auto& step : choice) {
    for (auto& change : told.changes) changes.push_back({change.least + step.least, change.most + step.most});
    ++told.words[fmt::format("{} {:+}", where, step.least)];
  }
  std::ranges::sort(changes);
  changes.erase(std::ranges::unique(changes).begin(), changes.end());
  constexpr size_t most = 10'000;  // after that nobody could say what has been told
  told.changes = changes.size() <= most ? std::move(changes) : std::vector<Amount>{{INT32_MIN, INT32_MAX}};
}

void PurseLaw::Compare() {
  auto balances = BalancesNow();
  auto told = std::exchange(_told, {});
  auto before = std::exchange(_balances, balances);
  if (!before) return;
  auto ofAnything = told[anything];
  for (auto& [thing, unused] : balances) told[thing];
  for (auto& [thing, news] : told) {
    if (!IsCompared(thing)) continue;
    auto change = balances[thing] - (*before)[thing];
    auto fits = [&](const Amount& own) {
      return std::ranges::any_of(ofAnything.changes, [&](auto& other) {
        return own.least + other.least <= change && change <= own.most + other.most;
      });
    };
    bool isTold = std::ranges::any_of(news.changes, fits);
    if (isTold && change == 0) continue;
    auto text = fmt::format("{} changed by {:+}, and told was", thing, change);
    for (auto& [words, times] : news.words) text += fmt::format(" {} ({} times),", words, times);
    if (news.words.empty()) text += " nothing";
    isTold ? LogTrace("{}", text) : Report(text);
  }
}

}  // namespace

void DistrustBalances() { isDistrusted = true; }

}  // namespace Korvane
