#pragma once

#include <initializer_list>
#include <map>
#include <set>
#include <string>

#include "api/common/alert_type.h"
#include "master/enums.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

// The notification badges: small marks on buttons, tabs and list entries where something waits for the
// player. A kind holds a key for each marked entry: a group, an id or a name as text. One that stands for a
// single button holds "1".
class GameRedDotManager {
 public:
  using Keys = std::set<std::string>;

  // So many celebration packages can be shown at once.
  static constexpr int CelebrationPlaces = 2;

  static GameRedDotManager& Instance();
  // All off.
  void Initialize() { _keys.clear(); }

  // One of these kinds marks anything at all.
  bool Has(std::initializer_list<E_AlertType> types) const;
  bool Has(E_AlertType type, const std::string& value) const;
  const std::map<E_AlertType, Keys>& GetAll() const { return _keys; }

  // Marks something new: a hero (by group) or a cosmetic, until the player has looked at it.
  void Add(E_AlertType type, const std::string& key) { _keys[type].insert(key); }
  void Remove(E_AlertType type, const std::string& key) { _keys[type].erase(key); }

  // These work their kind out anew from the account; Update all but missions, mails and what is new.
  void Update(const UserDataModel& account);
  void UpdateMission();
  void UpdateInventory();
  void UpdateMainStory(const UserDataModel& account);
  void UpdateCharacterStory(const UserDataModel& account);
  void UpdateAdventure(const UserDataModel& account);
  void UpdateBattleContents(const UserDataModel& account);
  void UpdateShop(const UserDataModel& account);
  void UpdateSeasonPass();
  // Whether any of that item is held.
  void UpdateItem(E_ItemType item);
  void UpdateStarterPackage();
  void UpdateEvent100Day();
  void UpdateMail(int64_t newestMail);

 private:
  void Set(E_AlertType type, bool isLit) { _keys[type] = isLit ? Keys{"1"} : Keys(); }

  std::map<E_AlertType, Keys> _keys;
};

}  // namespace Korvane
