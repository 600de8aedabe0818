/*
 * Works out a hero's next grade with its price in pieces, and shows both grades side by side.
 * UpdateTarget has to run first, since RefreshUi only displays what the model holds.
 */
#include "scenes/heroes/liberation.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterTabViewLiberation);

void LiberationModel::UpdateTarget(HeroScreens::HeroPtr target) {
  using Price = RevenantLiberationMaster;
  TargetCharacter = target;
  NextCharacter = UserCharacterUseCase().GetNextGradeModel(target->Uid);
  auto pieces = UserItemUseCase().GetModel(target->DataCharacter->Master->PieceId);
  // Without an entry for the piece the player owns none.
  Stock = pieces ? pieces->Count : 0;
  auto price = Price::First<&Price::GroupKey, &Price::Grade>(target->HeroGroup(), target->Grade());
  Cost = price ? price->Param2 : 0;
  // At the highest grade a missing price is no error. Below it, the next grade is dropped: with
  // Cost left at 0, IsAffordable would otherwise hold for any stock.
  if (price || !NextCharacter) return;
  LogError("the liberation of hero {} has no price", target->HeroId());
  NextCharacter = nullptr;
}

Task<> CharacterTabViewLiberation::RefreshUi(LiberationModel liberation) {
  auto &target = liberation.TargetCharacter, &next = liberation.NextCharacter;
  bool isMaxGrade = next == nullptr;
  btnPerformLiberation->SetButtonType(ButtonTypeOf(liberation.IsAffordable()));
  if (next) {
    _postStars->Initialize(next->Grade());
    Ui::Text(_txtPostMaxLv, next->MaxLevel());
    Ui::Text(_txtPostBP, next->DataCharacter->GetBattlePower());
  }
  _txtPostBP->color = _txtPostMaxLv->color = _increaseColor;
  _preStars->Initialize(target->Grade());
  Ui::Text(_txtPreMaxLv, target->MaxLevel());
  Ui::Text(_txtPreBP, target->DataCharacter->GetBattlePower());

  if (auto piece = ItemMaster::Get(target->DataCharacter->Master->PieceId))
    Ui::Picture(_imgFragment, Icon::Of(*piece));
  Ui::Text(_txtStock, liberation.Stock);
  Ui::Text(_txtCost, liberation.Cost);
  // The same limit as in IsAffordable: 20 of 20 is enough, 19 is not.
  _txtStock->color = liberation.Stock < liberation.Cost ? _invalidColor : _validColor;

  // Only this has to wait for the page, which is seen from its first frame on.
  co_await Until([this] { return _animator->Host().ActiveInTree(); });
  // Clears the opposite trigger first, in case an earlier refresh set it and it is still pending.
  _animator->ResetTrigger(isMaxGrade ? "Up" : "Max");
  _animator->SetTrigger(isMaxGrade ? "Max" : "Up");
}

}  // namespace Korvane
