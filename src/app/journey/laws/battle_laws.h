#pragma once

#include <map>
#include <set>
#include <string>

#include "app/journey/laws/fight_traces.h"
#include "app/journey/laws/interruption_law.h"
#include "app/journey/laws/law.h"
#include "engine/core/lifetime.h"
#include "engine/templates/object_pool.h"
#include "framework/framework.h"

namespace Korvane {

class BattleManager;
class DataCharacterHero;
class DataStageMap;
class GoCharacterBase;
class GoCharacterHero;
struct SceneParam;

// What holds in every battle, whichever relics, heroes and rooms meet in it. A breach tells what was there.
class BattleLaws final : public Law {
  using Stats = std::map<std::string_view, double>;
  // A hero on his way through a door.
  struct Traveller {
    const DataCharacterHero* Data = nullptr;  // by which two copies of one hero are told apart
    std::string Name;
    int Hp = 0;
    Stats Own;
    Ptr<Object> Body;
  };

  // A missile, an effect or the like, in use when its room was left.
  struct Pooled {
    explicit Pooled(Object& object) : Thing(object), IsSameUse(object) {}
    Ptr<Object> Thing;
    SameUse IsSameUse;
  };

  void Watch() override;
  void WatchResult();
  void EnterRoom();
  void Hear(GoCharacterHero& victim);
  void LeaveRoom();

  void CheckWayBack();
  void CheckAftermath();
  void CheckBeginners();
  void CheckHitPoints();
  void CheckWayOut();
  void CheckTravellers();
  void CheckTraveller(const Traveller& before, GoCharacterHero& hero);
  void CheckLeftovers();
  void CheckTraces();
  void CheckInterruption(const std::string& breach);
  void CheckEnd();
  // Once for each room.
  void Breach(const char* law, std::string_view what);

  LifePtr<BattleManager> _room;
  std::weak_ptr<SceneParam> _run;
  bool _hasBegun = false;
  bool _wasPenalised = false;          // when the fight began
  std::set<std::string_view> _broken;  // in this room
  std::set<const GoCharacterHero*> _heard, _hurt;
  double _taggedAt = 0;  // when the last tag skill began in this room
  std::vector<Traveller> _travellers;
  std::weak_ptr<SceneParam> _travellersRun;  // which may have been left behind the door
  std::weak_ptr<DataStageMap> _travellersMap;
  std::weak_ptr<BattleManager> _travellersRoom;
  std::vector<LifePtr<GoCharacterBase>> _lastFighters;
  std::vector<Pooled> _lastPooled;
  FightTraces _traces;
  InterruptionLaw _interruption;
  std::vector<std::string> _wayBack;  // beneath the last battle
  bool _isResultInFront = false;      // that was kept, so the next battle begins from there
  double _idleSeconds = 0;            // since the room could have ended
  Subscriptions _hearing;             // from this room
};

}  // namespace Korvane
