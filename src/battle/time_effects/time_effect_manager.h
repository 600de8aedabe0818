#pragma once

#include "battle/room/battle_enums.h"
#include "battle/time_effects/time_effect_base.h"

namespace Korvane {

// The effects of a hero on their way to its partner or into the next room.
struct TimeEffectTransferData {
  std::vector<Shared<DataTimeEffect>> TransferDataTimeEffects;
  std::vector<float> TransferTimeEffectsLifeTime;  // seconds that each has lasted
  std::map<std::string, float> TransferCoolDownTimeDic;
};

// The buffs and debuffs of one character: which take hold, how they go together, and when they end.
class TimeEffectManager : public std::enable_shared_from_this<TimeEffectManager> {
 public:
  struct Applied {
    Shared<DataTimeEffect> Data;
    std::pair<int, int> Values;
  };

  explicit TimeEffectManager(GoCharacterBase& character);
  ~TimeEffectManager() { Stop(); }

  // Null where the effect didn't take hold or went up in another.
  Shared<TimeEffectBase> Apply(Shared<DataTimeEffect> data);
  Subject<Applied> OnEffectApply;
  Subject<Shared<DataTimeEffect>> OnEffectClear;  // it ended by itself or was cleared

  // Lets time pass for them, in that of the character's side.
  void Play();
  void Stop() { _update.Dispose(); }

  // End effects as if their time were over.
  void Clear();
  void ClearByType(E_TimeEffect type);
  void ClearByData(const Shared<DataTimeEffect>& data);  // this very object
  void ClearDebuff();
  // Drops them without a word.
  void RemoveTimeEffectBySkillId(std::string_view skillId);
  // Forgets it without taking back what it did.
  void ForceRemoveTimeEffect(TimeEffectBase& effect);

  const std::vector<Shared<TimeEffectBase>>& CurrentEffects() const { return _currentEffects; }
  bool IsExistDotDamage(E_DotDamageType type) const;
  // Nothing else stuns, freezes or throws the character.
  bool IsLogicResumable(const TimeEffectBase& current) const;
  // One of them keeps the character from acting by itself.
  bool HoldsCharacter() const;
  // It is of that type, or crowd control of that name.
  static bool Does(const DataTimeEffect& data, E_TimeEffect type);
  bool IsDoneByOther(const TimeEffectBase& effect, E_TimeEffect type) const;
  static bool IsCC(const DataTimeEffect& data);
  static bool IsCCDot(E_TimeEffect type) { return type == E_TimeEffect::DotDamage; }

  TimeEffectTransferData GetTransferData() const;
  // On a tag only effects pass that are meant to.
  void ApplyTransferData(const TimeEffectTransferData& transferData, bool applyTagFilter);

  // What they come to.
  bool IsFreeze = false;
  bool IsSnare = false;
  bool IsCantControlState = false;
  bool IsSilenceShootSE = false;
  bool IsInvincibility = false;
  bool IsShielded = false;
  bool IsCCState = false;
  bool IsCCDotState = false;

  // Attached effects that are being loaded, by their paths.
  std::vector<std::string> LoadingAttachEffects;

 private:
  using Effect = Shared<TimeEffectBase>;

  bool IsRefused(const DataTimeEffect& data) const;
  bool IsImmune(const DataTimeEffect& data) const;  // to being held
  bool IsIgnoreCheck(const DataTimeEffect& data) const;
  bool CheckProb(const DataTimeEffect& data) const;
  bool IsBoss() const;
  // Applies an effect of the table that came with another.
  bool ProcessNewTimeEffect(const NullableString& skillId, const DataTimeEffect& data);
  // True when the effect is used up by those that are there.
  bool Combine(const Shared<DataTimeEffect>& data, const Effect& existing);
  bool Stack(const Shared<DataTimeEffect>& data, const Effect& existing);
  std::vector<Effect> StackOf(const DataTimeEffect& data) const;
  void ApplyTimeEffect(Shared<DataTimeEffect> data, const Effect& effect, float currentLifeTime);
  void Complete(const Effect& effect);
  void ClearIf(const std::function<bool(const DataTimeEffect&)>& goes);
  bool Holds(const TimeEffectBase& effect) const;
  void RemoveTimeEffect(const Effect& effect);
  void ClearStack(const DataTimeEffect& data);
  void UpdateCoolDownTime(const DataTimeEffect& data);
  void UpdateCacheValues();
  void Update();

  Ptr<GoCharacterBase> _targetCharacter;
  std::vector<Effect> _currentEffects;  // the oldest first
  int _changes = 0;                     // of that list
  std::map<std::string, float> _coolDownTimeDic;
  std::map<std::string, float> _ignoreList;  // crowd control that a boss has just got rid of
  Subscription _update;
};

}  // namespace Korvane
