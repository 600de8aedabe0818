#pragma once

#include "data/skills/data_time_effect.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"

namespace Korvane {

class GoCharacterBase;
class TimeEffectManager;

// A buff, debuff or crowd control while it lasts on one character. This base shows it and counts its time;
// each kind says what it does.
class TimeEffectBase : public std::enable_shared_from_this<TimeEffectBase> {
 public:
  virtual ~TimeEffectBase() = default;

  Shared<DataTimeEffect> Data;

  virtual void Initialize(TimeEffectManager& manager, Shared<DataTimeEffect> data, GoCharacterBase& target,
                          float currentLifeTime);
  virtual void Apply();
  virtual void OnUpdate();
  // Takes back what it did.
  virtual void OnDestroy();
  // Takes a further one of the same skill into itself, if it can.
  virtual bool Merge(const DataTimeEffect& data) { return false; }
  // How much it gives, for those who watch.
  virtual std::pair<int, int> GetResultValues() const;

  float CurrentLifeTime() const { return _curLifeTime; }  // seconds that have passed
  bool IsComplete() const { return _flagComplete; }
  Subject<> OnComplete;  // once
  // Ends it now.
  void ForceRelease();
  // Before Apply: it begins without the row's CreateEffect.
  void DisableCreateEffect() { _showCreateEffect = false; }
  // The manager applies its additional skill with it; other kinds choose their moment.
  virtual bool AutoExecuteAddSkill() const { return true; }
  // It keeps its character from acting by itself.
  bool HoldsTarget() const { return _holdsTarget; }
  // Before its time is up.
  void EndIcon();

 protected:
  void ExecuteAddSkill();
  void CleanUp();

  GoCharacterBase& Target() const { return *_target; }
  std::shared_ptr<TimeEffectManager> Manager() const { return _manager.lock(); }
  const TimeEffectMaster& Master() const { return *Data->Master; }
  // What the skill's value makes of a base value at the effect's level.
  int GetTargetValueWithLevelMod(int baseValue) const;
  float GetTargetValueWithLevelMod(float baseValue) const;
  // Lets the character think again, unless something else holds it.
  void ResumeTarget();

  Ptr<GoCharacterBase> _target;
  float _curLifeTime = 0;
  bool _holdsTarget = false;  // until ResumeTarget

 private:
  Task<> AttachEffectAsync();
  Task<> AttachCameraEffectAsync();
  void AttachOutlineEffect();
  void DetachOutlineEffect();
  void ReleaseVisuals();
  void ApplyIcon();
  std::string IconKey() const;
  void PlayEffect(const NullableString& name);

  std::weak_ptr<TimeEffectManager> _manager;
  Ptr<Object> _attachEffect, _attachCameraEffect;
  Subscription _nextStage;
  bool _showCreateEffect = true;
  bool _flagComplete = false;
  bool _isOver = false;  // nothing of it is to be seen any more
};

}  // namespace Korvane
