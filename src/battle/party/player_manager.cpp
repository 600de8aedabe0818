#include "battle/party/player_manager.h"

#include "data/skills/data_hero_skill.h"

namespace Korvane {

#define NOT_YET                              \
  {                                          \
    throw std::logic_error("not built yet"); \
  }

PlayerManager::PlayerManager(std::shared_ptr<MissileManager> missileManager, HeroSkills selectSkills,
                             std::shared_ptr<IHeroController> controller)
    : _missileManager(std::move(missileManager)),
      _controller(std::move(controller)),
      _selectSkills(std::move(selectSkills)) {}
PlayerManager::~PlayerManager() = default;

GoCharacterHero* PlayerManager::ControlHero() const {
  if (!_currentHero && !_heroes.empty()) _currentHero = _heroes.front();
  return _currentHero.Get();
}
GoCharacterHero* PlayerManager::SubHero() const {
  if (_heroes.size() != 2) return nullptr;
  return (_heroes[0].Get() == ControlHero() ? _heroes[1] : _heroes[0]).Get();
}
GoCharacterBase* PlayerManager::GetClosestCharacter(glm::vec3) const NOT_YET
    bool PlayerManager::IsAllDie() const NOT_YET bool PlayerManager::IsAnyDie()
        const NOT_YET std::vector<std::string> PlayerManager::WeaponTypes() const NOT_YET
    void PlayerManager::AddHeroSkill(std::shared_ptr<DataHeroSkill>, bool) NOT_YET
    void PlayerManager::AddExtraHeroSkill(std::shared_ptr<DataHeroSkill>) NOT_YET
    void PlayerManager::RemoveHeroSkill(std::shared_ptr<DataHeroSkill>) NOT_YET
    void PlayerManager::AddInvasionSkill(InvasionSkillData) NOT_YET
    void PlayerManager::RemoveInvasionSkill(const InvasionSkillData&) NOT_YET
    Task<Ptr<GoCharacterHero>> PlayerManager::CreateHeroAsync(std::shared_ptr<DataCharacterHero>, glm::vec3)
        NOT_YET Task<Ptr<GoCharacterHero>> PlayerManager::SwapCharacterAsync() NOT_YET
    void PlayerManager::Start(float) NOT_YET
    void PlayerManager::ControlOn(bool) NOT_YET Task<> PlayerManager::ReviveAsync(bool, float) NOT_YET
    bool PlayerManager::IsReviveAvailable() const NOT_YET
    bool PlayerManager::IsAutoTagAvailable() const NOT_YET void PlayerManager::SetReviveCount(int) NOT_YET
    void PlayerManager::SetAutoTagCount(int) NOT_YET void PlayerManager::DecrementReviveCount() NOT_YET
    void PlayerManager::DecrementAutoTagCount() NOT_YET void PlayerManager::TagSkillLock() NOT_YET
    void PlayerManager::TagSkillUnlock() NOT_YET void PlayerManager::CleanUpForSceneMove() NOT_YET
    void PlayerManager::ClearAll() NOT_YET

}  // namespace Korvane
