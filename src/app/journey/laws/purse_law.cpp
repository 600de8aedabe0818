#include "app/journey/laws/purse_law.h"

#include <charconv>

#include "app/journey/laws/law.h"
#include "app/journey/screen_reader.h"
#include "battle/popups/popup_battle_result.h"
#include "core/app.h"
#include "engine/input/input.h"
#include "engine/io/device.h"
#include "engine/io/http_lockstep.h"
#include "engine/ui/event_system.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/popup/popup_system.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/hero_masters.h"
#include "popups/inventory/popup_inventory.h"
#include "popups/items/popup_item_get.h"
#include "scenes/minigames/sc_event_marble_presenter.h"
#include "scenes/summons/summon_result_view.h"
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

// Null where none is shown.
SummonResultView* SummonOnScreen() {
  bool isThere = IsScene("ScSummonsCharacter") || IsScene("ScSummonsEquipment");
  return isThere ? SceneOnScreen()->GetInChildren<SummonResultView>() : nullptr;
}

// All that it has brought stands there.
bool IsAtItsEnd(const SummonResultView& summon) { return summon._exitBtn->Host().ActiveInTree(); }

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

void AddPrices(const UIBtnUtility& button, Amounts& amounts) {
  for (auto& price : button.currencyData) ReadPair(price.iconImg, price.need, amounts);
}

// The prices on it are asked only of who presses it.
bool CanBePressed(const UIBtnUtility& button) { return button.Button() && button.Button()->interactable; }

// What the marble's card pays is told by a tap on it.
bool IsCardOnScreen() {
  auto* marble = IsScene("ScEventMarble") ? SceneOnScreen()->GetInChildren<ScEventMarbleView>() : nullptr;
  return marble && marble->_eventCard->Host().ActiveInTree();
}

// What icons say of things and their numbers, and prices that are only shown.
Amounts AmountsOn(const Object& tree) {
  Amounts amounts;
  for (auto* button : tree.GetAllInChildren<UIBtnUtility>()) {
    ReadPair(button->itemIcon, button->itemCount, amounts);
    if (!CanBePressed(*button)) AddPrices(*button, amounts);
  }
  return amounts;
}

bool IsPriceOfButton(const Image& picture) {
  auto* button = picture.Host().GetInParents<UIBtnUtility>();
  return button && CanBePressed(*button) && std::ranges::any_of(button->currencyData, [&](auto& price) {
           return price.iconImg.Get() == &picture;
         });
}

// Of other things the numbers that stand near their pictures.
Amounts AllAmountsOn(const Object& tree) {
  auto onIcons = AmountsOn(tree), amounts = onIcons;
  for (auto* picture : tree.GetAllInChildren<Image>()) {
    auto thing = ThingOn(*picture);
    if (!IsCompared(thing) || onIcons.contains(thing) || IsPriceOfButton(*picture)) continue;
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

void Append(const Amounts& more, const std::string& thing, std::vector<Amount>& all) {
  if (auto found = more.find(thing); found != more.end())
    std::ranges::copy(found->second, std::back_inserter(all));
}

// What it may have cost: by the button, and by what else stands around it.
struct Press {
  int element = 0;  // its id
  Amounts onButton, nearby;
  void Join(const Press& other);
  // What stands there and has come as a gain was no price.
  std::vector<Amount> PricesOf(const std::string& thing, const std::vector<Amount>& gains) const;
  bool operator==(const Press&) const = default;
};

void Press::Join(const Press& other) {
  for (auto& [thing, unused] : other.onButton) Append(other.onButton, thing, onButton[thing]);
  for (auto& [thing, unused] : other.nearby) Append(other.nearby, thing, nearby[thing]);
}

std::vector<Amount> Press::PricesOf(const std::string& thing, const std::vector<Amount>& gains) const {
  std::vector<Amount> prices;
  Append(nearby, thing, prices);
  for (auto& gain : gains) std::erase(prices, Amount{-gain.most, -gain.least});
  Append(onButton, thing, prices);
  Append(onButton, anything, prices);
  return prices;
}

// By all that the player sees.
Press PressAt(glm::vec2 place) {
  auto* around = ScreenInFront();
  auto hits = EventSystem::HitsAt(place);
  if (hits.empty() || !around) return {};
  Press press{.element = hits.front()->Host().Id()};
  auto* button = hits.front()->Host().GetInParents<UIBtnUtility>();
  Amounts prices;
  if (button) AddPrices(*button, prices);
  for (auto& [thing, amounts] : prices) MoveNegative(amounts, press.onButton[thing]);
  auto nearby = button ? AmountsOn(button->Host()) : Amounts();
  if (nearby.empty() && prices.empty()) {
    nearby = AllAmountsOn(*around);
    // Where only what is held stands there, or nothing, it is one: a die, say.
    auto onIcons = AmountsOn(*around);
    auto held = BalancesNow();
    for (auto& [thing, amounts] : nearby)
      if (!onIcons.contains(thing) || std::ranges::count(amounts, Amount{held[thing], held[thing]}) > 0)
        press.onButton[thing].push_back({-1, -1});
  }
  for (auto& [thing, amounts] : nearby) MoveNegative(amounts, press.nearby[thing]);
  // What a question names, or the player has chosen on a slider, may be of anything.
  auto& ofAnything = press.onButton[anything];
  if (around->Get<PopupSystem>()) MoveNegative(NumbersOn(*around), ofAnything);
  for (auto* choice : around->GetAllInChildren<MultipleBuyView>()) {
    auto chosen = NumbersOn(choice->Host());
    MoveNegative(chosen, ofAnything);
    std::ranges::move(chosen, std::back_inserter(ofAnything));
  }
  // A sale is told before it is made.
  if (auto* bag = around->Get<PopupInventory>(); bag && bag->_sellPriceText->Host().ActiveInTree())
    std::ranges::move(NumbersOn(bag->_sellPriceText->Host()), std::back_inserter(press.nearby["Icon_Coin"]));
  return press;
}

// What a balance gains or loses between two quiet moments is what the player was told, as a reward or as a price,
// and a reward he was told once. Nobody reports to it: it reads the popups that name a gain and the button that is
// pressed, as he does.
class PurseLaw final : public Law {
  struct Gain {
    std::string thing, where;
    std::vector<Amount> choice;  // one of these
    bool isCertain = true;       // others may repeat what was told, or will be
  };
  struct Page {
    std::string name;
    Amounts gains;
    bool isCertain = true;
    bool isToldAgain = false;  // to a player who was led away from it
  };

  void Watch() override;
  void ReadPrices();
  void ReadGains();
  void Compare();
  // By which the balance of a thing may have changed, after all that was told.
  std::vector<Amount> ChangesOf(const std::string& thing) const;
  std::string WordsOn(const std::string& thing) const;

  int _restingFrames = 0;
  std::optional<std::map<std::string, int64_t>> _balances;  // at the last quiet moment
  std::vector<Gain> _gains;                                 // since then
  std::vector<Press> _presses;                              // that were followed by a call
  std::vector<Press> _asked;                                // that weren't yet
  Press _pressed;                                           // as it was read last
  std::map<int, Page> _pages;                               // that are open, by their objects' ids
  bool _isSummoning = false;
  bool _hasSilentGains = false;  // who turns back before a summon's end isn't told what it has brought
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
    _gains.clear();
    _presses.clear();
    return;
  }
  ReadPrices();
  ReadGains();
  constexpr int quietFrames = 30;
  auto& state = GameDataManager::Instance();
  bool hasNews = !state.AttendanceReward.empty() || state.StoryReward || !state.TowerFloorReward.empty() ||
                 !state.TowerPointReward.empty() || !state.TowerRecordReward.empty();
  bool isStaged = IsScene("ScBattle") || SummonOnScreen() || IsCardOnScreen();  // what has come is told later
  bool isQuiet = !hasNews && !isStaged && IsAtRest() && !WaitingPopup();
  _restingFrames = isQuiet ? _restingFrames + 1 : 0;
  if (_restingFrames == quietFrames) Compare();
}

// A call is paid by one of the presses before it: by a button, or by the question that it asks. A button that is pressed
// again, or held until its price has changed, is paid again.
void PurseLaw::ReadPrices() {
  for (auto& touch : Input::Touches()) {
    if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled) continue;
    if (IsScene("ScBattle") && !WaitingPopup()) continue;
    bool isNew = touch.phase == Touch::Phase::Began;
    auto press = PressAt(touch.position);
    if (!isNew && press == _pressed) continue;
    if (isNew && press.element != _pressed.element && !_asked.empty())
      _asked.back().Join(press);
    else
      _asked.push_back(press);
    _pressed = std::move(press);
  }
  if (IsHttpBusy()) std::ranges::move(std::exchange(_asked, {}), std::back_inserter(_presses));
}

// A popup is read until it goes, since its pictures come one by one.
void PurseLaw::ReadGains() {
  auto open = PopupsOnScreen();
  auto* summon = SummonOnScreen();
  if (!summon && _isSummoning) _hasSilentGains = true;
  _isSummoning = summon && !IsAtItsEnd(*summon);
  if (summon && !_isSummoning) {
    open.push_back(&summon->Host());
    _pages[summon->Host().Id()] = {"the summon", AllAmountsOn(summon->Host())};
  }
  std::erase_if(_pages, [&](auto& entry) {
    auto& [id, page] = entry;
    if (std::ranges::any_of(open, [id](auto* popup) { return popup->Id() == id; })) return false;
    bool isCertain = page.isCertain && !(page.isToldAgain && SceneManager::Stay().IsOver());
    for (auto& [thing, amounts] : page.gains)
      _gains.push_back({thing, page.name, {SumOf(amounts)}, isCertain});
    return true;
  });
  for (auto* popup : open) {
    bool isReward = popup->Get<PopupItemGet>(), isCertain = isReward || popup->Get<PopupBattleResult_01>();
    if (isCertain || popup->Get<PopupBattleRankUp>())
      _pages[popup->Id()] = {popup->Name(), AmountsOn(*popup), isCertain, isReward};
  }
}

std::vector<Amount> PurseLaw::ChangesOf(const std::string& thing) const {
  constexpr size_t most = 1'000;  // with more nobody could say what has been told
  std::vector<Amount> changes{{}};
  auto add = [&](const std::vector<Amount>& choice, bool isCertain) {
    if (choice.empty() || changes.size() > most) return;
    auto before = std::exchange(changes, isCertain ? std::vector<Amount>() : changes);
    for (auto& step : choice)
      for (auto& change : before) changes.push_back({change.least + step.least, change.most + step.most});
    std::ranges::sort(changes);
    changes.erase(std::ranges::unique(changes).begin(), changes.end());
  };
  std::vector<Amount> gains;
  for (auto& gain : _gains) {
    if (gain.thing != thing) continue;
    add(gain.choice, gain.isCertain);
    if (gain.isCertain) gains.push_back(gain.choice.front());
  }
  for (auto& press : _presses) add(press.PricesOf(thing, gains), false);
  if (changes.size() > most) return {{INT32_MIN, INT32_MAX}};
  return changes;
}

std::string PurseLaw::WordsOn(const std::string& thing) const {
  std::string words;
  for (auto& gain : _gains)
    if (gain.thing == thing) words += fmt::format(" {} {:+},", gain.where, gain.choice.front().least);
  for (auto& press : _presses)
    for (auto* prices : {&press.onButton, &press.nearby})
      if (auto price = prices->find(thing); price != prices->end() && !price->second.empty())
        words += fmt::format(" a price {:+},", price->second.front().least);
  return words.empty() ? " nothing" : words;
}

void PurseLaw::Compare() {
  auto balances = BalancesNow();
  auto before = std::exchange(_balances, balances);
  if (before) {
    auto things = balances;
    for (auto& gain : _gains) things[gain.thing];
    for (auto& [thing, unused] : things) {
      if (!IsCompared(thing)) continue;
      auto change = balances[thing] - (*before)[thing];
      bool isPromised =
          std::ranges::any_of(_gains, [&](auto& gain) { return gain.isCertain && gain.thing == thing; });
      if (change == 0 && !isPromised) continue;
      bool isTold = std::ranges::any_of(ChangesOf(thing), [&](auto& told) {
        return told.least <= change && (change <= told.most || _hasSilentGains);
      });
      auto text = fmt::format("{} changed by {:+}, and told was{}", thing, change, WordsOn(thing));
      isTold ? LogTrace("{}", text) : Report(text);
    }
  }
  _gains.clear();
  _presses.clear();
  _hasSilentGains = false;
}

}  // namespace

void DistrustBalances() { isDistrusted = true; }

}  // namespace Korvane
