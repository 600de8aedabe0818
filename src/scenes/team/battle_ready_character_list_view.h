#pragma once

#include "framework/presentation/list/list_item_view_animation.h"
#include "framework/presentation/list/list_view.h"
#include "ui/icons/character_card_view.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

// What the rows know of the whole list.
struct BattleReadyCharacterListViewContext {
  using HeroPtr = Shared<UserCharacterModel>;
  Subject<HeroPtr> SubjectClickCharacter;
  int64_t MainUid = 0, SubUid = 0, SelectedUid = 0;  // the heroes who have a mark
};

class BattleReadyCharacterListViewItem final
    : public ListItemViewAnimation<Shared<UserCharacterModel>,
                                   std::shared_ptr<BattleReadyCharacterListViewContext>> {
  using Base =
      ListItemViewAnimation<Shared<UserCharacterModel>, std::shared_ptr<BattleReadyCharacterListViewContext>>;
  COMPONENT(BattleReadyCharacterListViewItem, Base)
  SETTINGS((Ptr<CharacterCardView>, _characterCardView), (Ptr<Object>, _select),
           (std::vector<Ptr<Object>>, _teamPosObj, 2))  // the main hero, the other
 public:
  void UpdateData(const Shared<UserCharacterModel>& data) override;
  void OnCreated(const Shared<UserCharacterModel>& data, int index) override;
  void ShowMarks();

 private:
  Shared<UserCharacterModel> _data;
};

// The player's heroes with a filter above them. Those in the team come first. Its order is the one in which
// the hero screens go through the heroes.
class BattleReadyCharacterListView final
    : public VerticalListView<BattleReadyCharacterListViewItem, Shared<UserCharacterModel>,
                              std::shared_ptr<BattleReadyCharacterListViewContext>> {
  using Base = VerticalListView<BattleReadyCharacterListViewItem, Shared<UserCharacterModel>,
                                std::shared_ptr<BattleReadyCharacterListViewContext>>;
  COMPONENT(BattleReadyCharacterListView, Base)
  SETTINGS((Ptr<ObjFilterRevenent>, _filterRevenent))
 public:
  using Heroes = std::vector<Shared<UserCharacterModel>>;

  void Initialize(Heroes characterModels, int64_t mainUid, int64_t subUid);
  Stream<Shared<UserCharacterModel>> OnClickCharacter() const { return _context->SubjectClickCharacter; }
  // 0 for nobody.
  void MarkTeam(int64_t mainUid, int64_t subUid);
  void MarkSelected(int64_t uid);

  // Among the heroes that the filter lets through, in the order shown; null where there is none.
  Shared<UserCharacterModel> FindCharacterModel(int64_t uid) const;
  Shared<UserCharacterModel> NextCharacter(int64_t uid, bool Next) const;
  // Nobody stands after this hero; nobody before. Neither holds for one who isn't shown.
  std::pair<bool, bool> isLast(int64_t uid) const;

 protected:
  void OnCreated() override;

 private:
  void Refresh();
  void ShowMarks();

  Heroes _cardList;
  int64_t _mainUid = 0, _subUid = 0;  // of the team as it is stored
  E_MateSort _sort = E_MateSort::BattlePower;
  bool _isDescending = true;
  E_ElementType _curElement = E_ElementType::Neutral;
  E_WeaponType _curWeapon = E_WeaponType::Default;
};

}  // namespace Korvane
