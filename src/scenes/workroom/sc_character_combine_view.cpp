/*
 * Lets the player put together one hero fusion and hands it on through a subject, without sending
 * anything itself. The list publishes a tapped row, and the view then chooses a base, clears the
 * board, or fills or empties a slot. The list reads the view's own board through a pointer, so the
 * board has to be changed before the list and the slots are redrawn. New heroes reset the board
 * and renew the batch that the auto button offers.
 */
#include "scenes/workroom/sc_character_combine_view.h"

#include "userdata/heroes/user_team_model.h"

namespace Korvane {

REGISTER_COMPONENT(ScCharacterCombineInventoryView);
REGISTER_COMPONENT(ScCharacterCombineRecipeCard);
REGISTER_COMPONENT(ScCharacterCombineView);

// ── The list ──

void ScCharacterCombineInventoryView::Initialize(const HeroBoard& board) {
  _board = &board;
  _filterRevenent->OnChangeWeaponType()
      .Subscribe([this](E_WeaponType weapon) { ChangeFilter(weapon, _curElement); })
      .AddTo(*this);
  _filterRevenent->OnChangeAttribute()
      .Subscribe([this](E_ElementType element) { ChangeFilter(_curWeapon, element); })
      .AddTo(*this);
}

void ScCharacterCombineInventoryView::ChangeFilter(E_WeaponType weapon, E_ElementType element) {
  SoundExtension::Play(E_Se::Touch);
  _curWeapon = weapon;
  _curElement = element;
  ShowList();
}

// Only stores the rows and draws nothing: UpdateInventoryView clears the board afterwards, and
// that shows them. IsDisable means here that the hero can't be a base.
void ScCharacterCombineInventoryView::SetHeroes(const FusionHeroes& heroes) {
  auto bases = HeroFusion::Bases(heroes);
  UserTeamUseCase teams;
  _items.clear();
  for (auto& hero : heroes)
    _items.push_back(
        {hero, hero->DataCharacter->GetBattlePower(), teams.IsInTeam(hero->Uid), !bases.contains(hero->Uid)});
  // The order is descending and true counts above false, so possible bases come first, then the
  // higher rarity, grade and so on down the tuple.
  std::ranges::stable_sort(_items, std::greater(), [](auto& row) {
    auto& hero = *row.CharacterData;
    return std::tuple(!row.IsDisable, hero.GetCharacterRarityToInt(), hero.Grade(), hero.HeroGroup(),
                      row.BattlePower, row.IsInTeam, hero.IsLock);
  });
}

std::vector<ScCharacterInventoryData> ScCharacterCombineInventoryView::Rows() const {
  auto rows = _items;
  // The filter works on lists, so each hero goes in as a list of one, and an empty answer means
  // that he is filtered out. This also holds for the base, which stays on the board while its row
  // is hidden.
  std::erase_if(rows, [&](auto& row) {
    return ObjFilterRevenent::Filter({row.CharacterData}, _curWeapon, _curElement).empty();
  });
  if (!_board->Base) return rows;

  // With a base, IsDisable gets a new meaning: the hero fits no row of the recipe. Under a preview
  // all rows but the base are dimmed.
  for (auto& row : rows) {
    auto fits = [&](auto& asked) {
      return HeroFusion::Fits(asked, *row.CharacterData->DataCharacter->Master);
    };
    row.IsDisable = !_board->IsBase(*row.CharacterData) &&
                    (_board->IsPreview || std::ranges::none_of(_board->Recipe, fits));
  }
  // The partition returns the dimmed tail, so its begin is where the usable rows end. Only the
  // usable part is sorted again; the tail keeps the order from SetHeroes.
  auto dimmed = std::ranges::stable_partition(rows, [](auto& row) { return !row.IsDisable; });
  std::ranges::stable_sort(rows.begin(), dimmed.begin(), std::greater(), [&](auto& row) {
    auto& hero = *row.CharacterData;
    return std::tuple(_board->IsBase(hero), hero.HeroGroup() == _board->Base->HeroGroup(), row.IsInTeam,
                      hero.IsLock, row.BattlePower);
  });
  return rows;
}

void ScCharacterCombineInventoryView::ShowList() {
  _list->Show<CharacterCardView>(
      Rows(), [this](CharacterCardView& card, const ScCharacterInventoryData& row) { ShowRow(card, row); });
}

void ScCharacterCombineInventoryView::ShowRow(CharacterCardView& card, ScCharacterInventoryData row) {
  auto& hero = *row.CharacterData;
  // The row is a copy, so dimming for a full board doesn't stick to the list's data. The tap below
  // publishes this copy, and SetCharacterCard turns it away while the board is full.
  row.IsDisable = row.IsDisable || (_board->IsReady() && !_board->Holds(hero));
  if (card.CharacterModel != row.CharacterData) card.Initialize(row.CharacterData);
  card.SetSelect(_board->Holds(hero), _board->IsBase(hero));
  card.SetEnable(row.IsDisable);
  OnTap(&card, this, [this, row] { OnClickCharacter.Publish(row); });
}

// ── The board ──

void ScCharacterCombineRecipeCard::Show(const HeroFusion::Material& asked, const FusionHero& placed) {
  Ui::Show(_emptyCard, !placed);
  Ui::Show(_selectCard, placed != nullptr);
  if (placed) return _selectCard->Initialize(placed);
  // A material that names one hero is drawn as that hero; the code further down draws one that
  // asks only for a grade, rarity and element.
  if (auto hero = HeroFusion::HeroAskedBy(asked))
    return _emptyCard->Initialize(UserCharacterUseCase().GetDefaultModel(hero->id));

  // Nothing may stay of a hero that the card has shown before.
  auto& card = *_emptyCard;
  card.CharacterModel = nullptr;
  card.CheckCardType(CharacterCardView::E_ResourceType::random);
  card.Initialize(asked->Grade, TryParseEnum<Rarity>(asked->Rarity).value_or(Rarity::N), asked->ElementType);
  card.SetEnable(true);
  Ui::Localized(card._nameText, asked->Rarity);
  Ui::Text(card._levelNumberText, "");
}

void ScCharacterCombineView::Initialize() {
  BindHelp(E_GuideType::CraftCharCombine);
  _inventoryView->Initialize(_board);
  OnTap(_inventoryView->OnClickCharacter, this, &ScCharacterCombineView::SetCharacterCard);
  OnTap(_mainCard, this, &ScCharacterCombineView::ClearSelectCard);
  OnTap(_combineBtn, this, [this] {
    if (_board.IsReady()) OnClickCharacterCombine.Publish(_board.Set());
  });
  OnTap(_autoCombineBtn, this, [this] {
    if (_autoCombine.empty()) return Ui::Toast("UI_WORKROOM_TXT_FUSION_MESSAGE_01");
    OnClickAutoCombine.Publish(_autoCombine);
  });
}

void ScCharacterCombineView::UpdateInventoryView(const FusionHeroes& characterModels) {
  // Worked out from the full list, whatever the filter hides.
  _autoCombine =
      HeroFusion::Propose(characterModels, GlobalConfigMaster::GetInt("RevenantEvolutionMaxCount", 0));
  ShowAutoButton(!_autoCombine.empty(), true);
  _inventoryView->SetHeroes(characterModels);
  ClearSelectCard();
}

void ScCharacterCombineView::ClearSelectCard() {
  // Resets the recipe and the preview flag along with the base and slots, so nothing of the last
  // choice affects the next.
  _board = {};
  _inventoryView->ShowList();
  ShowSlots();
}

void ScCharacterCombineView::SetCharacterCard(const ScCharacterInventoryData& row) {
  // Without a base even a dimmed row is accepted and becomes a preview. Once there is a base, a
  // tap on it clears the board, and dimmed rows do nothing.
  if (!_board.Base)
    ChooseBase(row.CharacterData, row.IsDisable);
  else if (_board.IsBase(*row.CharacterData))
    ClearSelectCard();
  else if (!row.IsDisable)
    OnClickedRecipeCard(row.CharacterData);
}

void ScCharacterCombineView::ChooseBase(const FusionHero& hero, bool isPreview) {
  // A hero without a result can't be a base, and the board stays as it was.
  auto result = HeroFusion::Preview(*hero);
  if (!result) return;
  _board.Base = hero;
  _board.IsPreview = isPreview;
  _board.Recipe = HeroFusion::RecipeOf(*hero);
  // Recipe and Slots are read with the same index and must stay equally long. A recipe of three
  // rows on two cards leaves two of each.
  _board.Recipe.resize(std::min(_board.Recipe.size(), _recipeCards.size()));
  _board.Slots.resize(_board.Recipe.size());
  _inventoryView->ShowList();
  ShowSlots();
  _mainCard->Initialize(hero);
  _resultCard->Initialize(result);
}

int ScCharacterCombineView::OpenSlotFor(const UserCharacterModel& hero) const {
  int slot = -1;
  // Suppose slot 0 asks for a kind and slot 1 names this hero, both open: 0 is remembered, but 1
  // is returned. If slot 1 is taken, the loop runs out and 0 is returned.
  for (size_t i = 0; i < _board.Slots.size(); ++i) {
    if (_board.Slots[i] || !HeroFusion::Fits(_board.Recipe[i], *hero.DataCharacter->Master)) continue;
    if (HeroFusion::HeroAskedBy(_board.Recipe[i])) return static_cast<int>(i);
    if (slot < 0) slot = static_cast<int>(i);
  }
  return slot;
}

void ScCharacterCombineView::OnClickedRecipeCard(const FusionHero& hero) {
  // A hero who is already placed is taken out before any check, so neither a team nor a lock can
  // keep him in his slot.
  if (!_board.Release(*hero)) {
    int slot = OpenSlotFor(*hero);
    if (slot < 0) return;
    // Asked only once a slot is found, so a team member who couldn't be placed anyway brings up no
    // message. A locked hero is ignored silently.
    if (UserTeamUseCase().IsInTeam(hero->Uid))
      return Ui::TellAsync("UI_WORKROOM_TXT_FUSION_MESSAGE_02").Forget();
    if (hero->IsLock) return;
    _board.Slots[static_cast<size_t>(slot)] = hero;
  }
  ShowSlots();
}

void ScCharacterCombineView::ShowSlots() {
  ShowProgress(_board.Base != nullptr, _board.IsReady());
  _inventoryView->ShowMarks();
  Ui::FillSlots(_recipeCards, _board.Recipe,
                [this](ScCharacterCombineRecipeCard& card, auto& asked, int index) {
                  auto placed = _board.Slots[static_cast<size_t>(index)];
                  card.Show(asked, placed);
                  // The handler keeps the hero placed at this moment, so it is bound anew on each
                  // redraw. For an open slot that is null, which OnClickedRecipeCard can't take;
                  // Show has hidden the select card in that case.
                  OnTap(card._selectCard, this, [this, placed] { OnClickedRecipeCard(placed); });
                });
}

}  // namespace Korvane
