/*
 * Skill handlers that raise one of the hero's stats while a condition holds: until the first hurt,
 * or while the run has enough souls. Each works out the amount once in Apply, keeps it and gives
 * back that same amount later, so other changes to the stat in between don't upset the sum. Both
 * have to make sure that the raise is neither added nor taken back twice. The stat is a
 * constructor argument, so one class serves two skill types.
 */
#include "battle/room/battle_prefab_cache.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "engine/ui/rectangle.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {
namespace {

// Holds until the hero is first hurt.
class HeroSKillApplyStatusUpUntilDamage final : public HeroSkillApplyHandler {
 public:
  explicit HeroSKillApplyStatusUpUntilDamage(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    auto& status = *hero.StatusHero;
    float rate = Rate(Row().Param1);
    // Attack is raised by a rounded share of its base value, move speed by an unrounded share of
    // its present value. This comes before Raise, so the raise isn't part of its own base.
    _up = _stat == Stat::Attack ? Rounded(rate * static_cast<float>(status.BaseAtk()))
                                : status.MoveSpeed() * rate;
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Raise(status, _stat, _up);
    // One who is immune isn't hurt.
    auto hurts = hero.OnDamage.AsStream().Filter([](auto& damage) { return damage->Damage > 0; });
    // The filter stands before First(), so a hit of 0 damage doesn't use up the one event.
    Listen(hurts.First(), [this] { Lower(); });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) Lower();
  }

 private:
  // Exchange leaves 0 behind. If the hero was hurt and the skill is released later, the first call
  // takes back 12, say, and the second takes back 0.
  void Lower() { Raise(*_hero->StatusHero, _stat, -std::exchange(_up, 0.0f)); }

  Stat _stat;
  float _up = 0;
};

// Holds while the run has brought so many souls; an icon at the hero says so.
class HeroSkillApplyCoinOverUp final : public HeroSkillApplyHandler {
 public:
  explicit HeroSkillApplyCoinOverUp(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto& status = *hero.StatusHero;
    float base = _stat == Stat::AttackSpeed ? static_cast<float>(status.AtkSpeed()) : status.MoveSpeed();
    // Fixed at Apply. Raising and lowering use this number, even if the stat's value changes
    // meanwhile.
    _up = Rounded(Rate(Row().Param2) * base);
    Listen(Battle().OnUpdateSoul, [this](int souls) { SetActive(souls >= Row().Param1); });
    ShowIconAsync().Forget();
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (!_hero) return;
    // The raise is taken back first; the flag then keeps a ShowIconAsync that is still loading
    // from switching it on again.
    SetActive(false);
    _isReleased = true;
    if (_icon) _icon->Host().Destroy();
  }

 private:
  Task<> ShowIconAsync() {
    if (auto original = co_await BattlePrefabCache::Load("Prefabs/UI/ImagePrefab");
        original && !_isReleased && _hero && _hero->HeadIconRoot()) {
      Ptr<Image> icon = Instantiate(*original, _hero->HeadIconRoot()).GetOrAdd<Image>();
      // Stored before the picture is loaded, so that SetActive and Release can already reach the
      // icon during that wait.
      _icon = icon;
      if (icon->Host().Rectangle()) icon->Host().Rectangle()->SetSize({35, 35});
      auto picture = _stat == Stat::AttackSpeed ? Icon::Of(*Data) : Icon::Battle("Icon_Buff_MoveSpeed_Up");
      co_await UIExtension::LoadIconAsync(icon, picture);
      // The state may have changed while the picture was loading, so the icon takes it over now.
      if (icon) icon->Host().SetActive(_isActive);
    }
    // Covers souls collected before the skill came, for which no update event arrives. It stands
    // outside the block above, so the raise works without an icon as well.
    if (!_isReleased && _hero && BattleManager::IsExist()) SetActive(Battle().Soul() >= Row().Param1);
  }
  void SetActive(bool active) {
    // Soul updates come often, and only a change may touch the stat. With a limit of 100, the
    // counts 90, 120, 150 and 80 give nothing, one raise, nothing and one lowering.
    if (active == _isActive) return;
    _isActive = active;
    Raise(*_hero->StatusHero, _stat, active ? _up : -_up);
    if (_icon) _icon->Host().SetActive(active);
  }

  Stat _stat;
  float _up = 0;
  bool _isActive = false;
  bool _isReleased = false;
  Ptr<Image> _icon;
};

}  // namespace

HeroSkillKinds ConditionalStatSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {AttackUpUntilDamage, OtherSkills, Make<HeroSKillApplyStatusUpUntilDamage, Stat::Attack>},
      {MoveSpeedUpUntilDamage, OtherSkills, Make<HeroSKillApplyStatusUpUntilDamage, Stat::MoveSpeed>},
      {CoinOverAttackSpeedUp, OtherTypes, Make<HeroSkillApplyCoinOverUp, Stat::AttackSpeed>},
      {CoinOverMoveSpeedUp, OtherTypes, Make<HeroSkillApplyCoinOverUp, Stat::MoveSpeed>},
  };
  return kinds;
}

}  // namespace Korvane
