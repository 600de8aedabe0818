#pragma once

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterBase;

// An enemy's shield: points that take hits in place of its hit points, and come back after a pause without
// hits. Whatever breaks it, the rest of that hit is lost. Without points at all it takes nothing.
class ShieldHp {
 public:
  explicit ShieldHp(GoCharacterBase& parent);
  ~ShieldHp() { Stop(); }
  ShieldHp(const ShieldHp&) = delete;

  Subject<float> OnUpdateHp;  // the share that is left
  Subject<> OnBreakShield;

  // Full. It regains `regenSpeed` points a second once it hasn't been hit for so many seconds.
  void Initialize(int maxHp, float regenSpeed, float regenWaitTime);
  void Start();
  void Stop() { _regeneration.Dispose(); }

  int Current() const;
  bool IsBroken() const { return _current <= 0; }  // so is one without points
  bool IsActive() const { return !_isBroken && _maxHp >= 1 && _current > 0; }

  // Gives the damage that it lets through.
  int Damaged(int damage);
  void ForceBreak();
  void ForceRemove();  // without OnBreakShield
  // By a share of all its points; a broken one too.
  void Recovery(float rate);

 private:
  void Regenerate();
  void PublishHp() { OnUpdateHp.Publish(_current / static_cast<float>(_maxHp)); }

  Ptr<GoCharacterBase> _parent;
  float _current = 0;
  int _maxHp = 0;
  float _regenSpeed = 1, _regenDelayTime = 1;
  float _curDelayTime = 0;  // since the last hit
  bool _isBroken = false;
  Subscription _regeneration;
};

}  // namespace Korvane
