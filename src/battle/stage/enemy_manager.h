#pragma once

#include "battle/rules/character_status.h"
#include "battle/rules/team_manager.h"
#include "engine/core/lifetime.h"
#include "engine/object/object.h"

namespace Korvane {

class DataCharacterEnemy;
class GoCharacterEnemy;
class MissileManager;
class WaveEntity;
struct DamageInfo;

// The enemies of a room: makes them, knows those that live, counts hits and kills, and lets the dead drop
// what they have.
class EnemyManager final : public ITeamManager, public std::enable_shared_from_this<EnemyManager> {
 public:
  using Enemies = std::vector<Ptr<GoCharacterEnemy>>;
  struct EnemyDamage {
    Ptr<GoCharacterEnemy> Enemy;
    std::shared_ptr<DamageInfo> Damage;
  };

  explicit EnemyManager(std::shared_ptr<MissileManager> missileManager);
  ~EnemyManager();

  Subject<Ptr<GoCharacterEnemy>> OnSpawned;
  Subject<Ptr<GoCharacterEnemy>> OnEnemyCollisionDamage;
  Subject<EnemyDamage> OnDamage;
  Subject<Ptr<GoCharacterBase>> OnKnockBack;
  Subject<Ptr<GoCharacterEnemy>> OnEnemyDieBefore;  // begins to die
  Subject<EnemyDamage> OnDiedOnDamage;
  Subject<Ptr<GoCharacterEnemy>> OnEnemyDie;  // is gone
  Subject<> OnEnemyAllDie;

  Task<> PreloadAsync(std::vector<Shared<WaveEntity>> waves);
  // Null where its model can't be had.
  Task<Ptr<GoCharacterEnemy>> CreateEnemy(Shared<DataCharacterEnemy> data, glm::vec3 pos);
  // All begin to fight.
  void Start();
  void SetAiTarget(GoCharacterBase* character);
  void ResumeAIs();

  // Without gimmicks that are made like enemies.
  const Enemies& FieldEnemies() const { return _fieldEnemies; }
  const Enemies& GimmickEnemies() const { return _gimmickEnemies; }
  const Enemies& SpawnedEnemies() const { return _spawnedEnemies; }  // the dead too
  const std::vector<Ptr<GoCharacterBase>>& Characters() const override { return _characters; }
  GoCharacterEnemy* GetClosestEnemy(glm::vec3 pos) const;
  GoCharacterBase* GetClosestCharacter(glm::vec3 pos) const override;
  // One lives or is about to come.
  bool IsExistEnemy() const { return _fieldEnemyCount > 0 || _loading > 0; }

  int FieldEnemyCount() const { return _fieldEnemyCount; }
  int GimmickEnemyCount() const { return _gimmickEnemyCount; }
  int KillCount() const { return _killCount; }
  int BossKillCount() const { return _bossKillCount; }
  int AttackHitCount() const { return _attackHitCount; }
  int ChargeAttackHitCount() const { return _chargeAttackHitCount; }
  int ChargeAttackKillCount() const { return _chargeAttackKillCount; }
  int TagAttackHitCount() const { return _tagAttackHitCount; }
  int TagAttackKillCount() const { return _tagAttackKillCount; }

  // Killed.
  void ForceRemove(GoCharacterEnemy& enemy, bool playDieAnimation);
  void ForceRemoveAll();
  // Gone as if it had never been there.
  void ForceDisappear(GoCharacterEnemy& enemy);
  // The party leaves the room: nobody stays, and nobody comes any more.
  void ForceDisappearAll();
  // Destroys all bodies, before another map and at the end of the battle.
  void ClearAll();

  void ActivateIndicators(bool activate);
  void HideGaugeUIs();
  void SetGlobalMissileSpeedModifier(int rate);
  // Of all bosses together.
  CharacterStatus::HpParam GetCombinedBossHpParam() const;

 private:
  void ForAll(const std::function<void(GoCharacterEnemy&)>& action);
  Task<Ptr<GoCharacterEnemy>> GetAsync(Shared<DataCharacterEnemy> data, glm::vec3 pos);
  // Gives back a body that was made ready too late, and throws Cancelled.
  void CheckRoom(const Lifetime& room, const Ptr<GoCharacterEnemy>& enemy);
  void Watch(GoCharacterEnemy& enemy, int soulValue);
  void CountKill(GoCharacterEnemy& enemy);
  void CountForVoice();
  void CountHit(GoCharacterEnemy& enemy, const std::shared_ptr<DamageInfo>& damage, bool killed);
  void Drop(GoCharacterEnemy& enemy, int soulValue);
  void Bury(GoCharacterEnemy& enemy);
  void Return(GoCharacterEnemy& enemy);
  void Forget(GoCharacterEnemy& enemy);

  std::shared_ptr<MissileManager> _missileManager;
  Enemies _fieldEnemies, _gimmickEnemies, _spawnedEnemies;
  std::vector<Ptr<GoCharacterBase>> _characters;    // the field enemies again
  std::vector<Shared<DataCharacterEnemy>> _bosses;  // that have come so far
  int _loading = 0;
  bool _isDeserted = false;  // the party has left
  int _fieldEnemyCount = 0, _gimmickEnemyCount = 0;
  int _killCount = 0, _bossKillCount = 0;
  int _attackHitCount = 0;
  int _chargeAttackHitCount = 0, _chargeAttackKillCount = 0;
  int _tagAttackHitCount = 0, _tagAttackKillCount = 0;
  int _windowedKillCount = 0;  // within the last second
  Subscription _killWindow;
};

}  // namespace Korvane
