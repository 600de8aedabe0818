/*
 * Times how long the lists of a large account take to open, sort, filter and scroll, and how long
 * it takes to choose equipment for a hero. Each list is described by a small struct with its
 * scene, the paths of two filter toggles and a Fill that hands the account's data to the view and
 * returns the list. OpenList loads such a scene and clears it again at the end of its life, and
 * the benchmark templates work on whatever list it has opened. The account is declared before the
 * list, so it is there when Fill asks for data and outlives the scene.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/screen.h"
#include "engine/io/files.h"
#include "engine/templates/plain.h"
#include "engine/templates/scene_file.h"
#include "framework/data/assets/asset_services.h"
#include "large_account.h"
#include "scenes/heroes/auto_equip.h"
#include "scenes/heroes/sc_equip_list_view.h"
#include "scenes/heroes/sc_revenent_list.h"
#include "scenes/workroom/sc_combine_presenters.h"
#include "scenes/workroom/sc_conversion_presenter.h"

// The lists of a large account in the game's own layouts, without drawing. Each is to open, sort or filter
// within three frames' time, 50 ms, and to scroll with the rows that it began with. Run from the project's
// root.

namespace Korvane {
namespace {

// Loads a scene and fills its list from the account.
struct HeroList {
  static constexpr auto Scene = "ScRevenentList";
  static constexpr auto Filter = "Elements/Fire", NoFilter = "Elements/All";
  // The scene must have been loaded, since front() needs at least one view. The list belongs to
  // that view, so the reference is good only until the scenes are cleared.
  static RecyclingList& Fill() {
    auto& view = *Object::FindAll<ScRevenentListView>(true).front();
    view.Initialize(UserCharacterUseCase().GetAll(), Large::Heroes);
    return *view._listView;
  }
};

struct EquipmentList {
  static constexpr auto Scene = "ScEquipList";
  static constexpr auto Filter = "Types/Ring", NoFilter = "Types/All";
  static RecyclingList& Fill() {
    auto& view = *Object::FindAll<ScEquipListView>(true).front();
    // Nothing waits for this task here; the frame that OpenList runs after Fill gives it a chance
    // to go on.
    view.InitializeAsync(ScEquipListUseCase().GetModel()).Forget();
    return *view._equipListView;
  }
};

// The grid and the order of the bag, as the workroom shows them.
struct BagGrid {
  static constexpr auto Scene = "ScConversion";
  static constexpr auto Filter = "Types/Ring", NoFilter = "Types/All";
  static RecyclingList& Fill() {
    auto& view = *Object::FindAll<ScConversionInventoryView>(true).front();
    view.Initialize(UserEquipUseCase().GetAll(), nullptr);
    return *view._listView->Get<ScrollList>();
  }
};

// View is the view of a fusion scene, and Held the use case that supplies what the account owns.
// The two structs below store a pointer to an instance of this as their Fill, which OpenList calls
// just like the static functions above.
template <class View, class Held>
RecyclingList& FillFusionList() {
  auto& view = *Object::FindAll<View>(true).front();
  view.Initialize();
  view.UpdateInventoryView(Held().GetAll());
  return *view._inventoryView->_list;
}

struct HeroFusionList {
  static constexpr auto Scene = "ScCharacterCombine";
  static constexpr auto Filter = "Elements/Fire", NoFilter = "Elements/All";
  static constexpr auto Fill = &FillFusionList<ScCharacterCombineView, UserCharacterUseCase>;
};

struct EquipmentFusionList {
  static constexpr auto Scene = "ScEquipCombine";
  static constexpr auto Filter = "Types/Ring", NoFilter = "Types/All";
  static constexpr auto Fill = &FillFusionList<ScEquipCombineView, UserEquipUseCase>;
};

// Holds one opened scene: the constructor returns when the list is filled and has had a frame, the
// destructor clears all scenes. Only one should live at a time, and nothing found in it may be
// used afterwards.
template <class List>
struct OpenList {
  OpenList() {
    Files::SetFolders("unused", "sandbox/content");
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
    Screen::SetSize({1080, 1920});
    // Loading goes on while frames run, so waiting for it means running them.
    for (auto loading = LoadScene(List::Scene); !loading.Done();) Loop::Frame();
    list = &List::Fill();
    Loop::Frame();
  }
  ~OpenList() { Scenes::Clear(); }

  // Climbs from the list to the topmost object and follows the path from there. Both the object
  // and its control must exist, as neither result is tested.
  template <class Control>
  Control& Find(std::string_view path) const {
    const Object* screen = &list->Host();
    while (screen->Parent()) screen = screen->Parent();
    return *screen->Find(path)->Get<Control>();
  }

  RecyclingList* list;
};

template <class List>
void Open(benchmark::State& state) {
  Large::Account account;
  OpenList<List>();  // the first time reads the layout and the fonts
  // The temporary dies at the end of its statement, so each round measures the clearing of the
  // scene along with its opening.
  for (auto _ : state) OpenList<List>();
}

template <class List>
void Sort(benchmark::State& state) {
  Large::Account account;
  OpenList<List> open;
  auto& order = open.template Find<Dropdown>("Order/Sort");
  for (auto _ : state) {
    // Swaps the options 0 and 1, so that each round really changes the order. The dropdown must
    // start at one of these two: 2 would become -1.
    order.Set(1 - order.value);
    Loop::Frame();
  }
}

template <class List>
void Filter(benchmark::State& state) {
  Large::Account account;
  OpenList<List> open;
  auto &some = open.template Find<Toggle>(List::Filter), &all = open.template Find<Toggle>(List::NoFilter);
  // Turns on the filter if it is off, and otherwise the toggle that shows all, so the rounds go to
  // and fro. That needs the two to exclude each other: if the filter stayed on, each later round
  // would choose "all" again.
  for (auto _ : state) {
    (some.isOn ? all : some).Set(true);
    Loop::Frame();
  }
}

// A frame in which the list jumps ahead by a few lines.
template <class List>
void Scroll(benchmark::State& state) {
  constexpr int step = 12;
  Large::Account account;
  OpenList<List> open;
  // Counted after the opening frame and compared after the loop: a list that makes new rows while
  // it scrolls, instead of using its own again, is found out.
  int rows = open.list->GetListItemCount(), index = 0;
  for (auto _ : state) {
    // The index goes 0, 12, 24 and so on, and wraps at the number of heroes in the equipment lists
    // too, so there it stays among the first Large::Heroes entries.
    open.list->UpdateSelection(index = (index + step) % Large::Heroes, {.Mode = ScrollSnapMode::TopLeft});
    Loop::Frame();
  }
  // The count is reported beside the times. A list without rows fails as well, because scrolling
  // it would measure nothing.
  state.counters["rows"] = rows;
  if (rows == 0 || open.list->GetListItemCount() != rows)
    state.SkipWithError("the number of rows has changed");
}

void ChooseEquipment(benchmark::State& state) {
  Large::Account account;
  // Done once before the loop, so that each round chooses from the same pieces in the same state.
  for (auto& piece : account.data.Equip.GetAll()) piece->RevenantIdx = 0;
  auto hero = UserCharacterUseCase().GetModel(Large::Heroes);
  // The hero is fetched once, but the list of equipment and the AutoEquip are made anew in each
  // round and are part of the time.
  for (auto _ : state)
    benchmark::DoNotOptimize(AutoEquip(hero, UserEquipUseCase().GetAll()).IsAvailableAutoEquip());
}

BENCHMARK(Open<HeroList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Sort<HeroList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Filter<HeroList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll<HeroList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<EquipmentList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Sort<EquipmentList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Filter<EquipmentList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll<EquipmentList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<BagGrid>)->Unit(benchmark::kMillisecond);
BENCHMARK(Filter<BagGrid>)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll<BagGrid>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<HeroFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Filter<HeroFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll<HeroFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Open<EquipmentFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Filter<EquipmentFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll<EquipmentFusionList>)->Unit(benchmark::kMillisecond);
BENCHMARK(ChooseEquipment)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Korvane
