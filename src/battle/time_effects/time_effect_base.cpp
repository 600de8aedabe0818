/*
 * Runs one timed effect on a character, from its start through its countdown to its end, with
 * everything that shows it. Apply starts the visuals and the icon, OnUpdate counts the time,
 * ForceRelease reports completion once, and OnDestroy clears up. Effects with the same asset path
 * share one visual object, so the last one still showing it hands it back to the pool. Loading is
 * asynchronous and an effect can end meanwhile; _isOver tells the loading code to give its result
 * back.
 */
#include "battle/time_effects/time_effect_base.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_buff_icon_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/gauge_bar_base.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/pools/simple_pool.h"
#include "data/characters/units.h"

namespace Korvane {

namespace {

std::string GetEffectName(const std::string& effectPath) {
  // Without a slash, rfind gives npos, and adding 1 wraps it to 0, so the whole path is the name.
  // "Fx/Burn" becomes "Burn".
  return effectPath.substr(effectPath.rfind('/') + 1);
}

Ptr<Object> DirectChild(const Object& parent, std::string_view name) {
  for (int i = 0; i < parent.ChildCount(); ++i)
    if (parent.Child(i).Name() == name) return parent.Child(i);
  return nullptr;
}

// The pointer is taken by reference and cleared in any case, so calling this again for the same
// member does nothing.
void Return(Ptr<Object>& effect) {
  auto battle = BattleManager::Instance();
  if (effect && battle) battle->EffectPool->Return(*effect);
  effect = nullptr;
}

}  // namespace

void TimeEffectBase::Initialize(TimeEffectManager& manager, Shared<DataTimeEffect> data,
                                GoCharacterBase& target, float currentLifeTime) {
  _manager = manager.weak_from_this();
  Data = std::move(data);
  _target = target;
  _curLifeTime = currentLifeTime;
}

void TimeEffectBase::Apply() {
  if (_showCreateEffect) PlayEffect(Master().CreateEffect);
  AttachEffectAsync().Forget();
  AttachOutlineEffect();
  AttachCameraEffectAsync().Forget();
  ApplyIcon();
  // The subscription holds the effect weakly and doesn't prolong its life. On the next stage only
  // the visuals are taken down; the effect isn't marked as complete.
  _nextStage = BattleManager::Instance()->OnNextStage.Subscribe([self = weak_from_this()] {
    if (auto effect = self.lock()) effect->CleanUp();
  });
}

void TimeEffectBase::OnUpdate() {
  if (_flagComplete) return;
  _curLifeTime += BattleTime::GetDeltaTime(_target->MyTeam());
  // The comparison is strict: with a time of 5, the effect still runs at exactly 5.
  if (_curLifeTime > Master().Time) ForceRelease();
}

void TimeEffectBase::OnDestroy() {
  PlayEffect(Master().DestroyEffect);
  // An icon is ended here only if the effect was released early, say after 3 of its 5 seconds.
  // Once the time has run out, this leaves the icon alone.
  if (_flagComplete && _curLifeTime <= Master().Time) EndIcon();
  CleanUp();
}

std::pair<int, int> TimeEffectBase::GetResultValues() const { return {Master().SkillValue, 0}; }

void TimeEffectBase::ForceRelease() {
  // The flag is set before the listeners are told, so one that calls ForceRelease again doesn't
  // cause a second message.
  if (!std::exchange(_flagComplete, true)) OnComplete.Publish();
}

void TimeEffectBase::ExecuteAddSkill() {
  auto& id = Master().AddSkillId;
  if (id.empty()) return;
  auto row = TimeEffectMaster::GetOrDefault(id);
  if (!row) {
    LogError("TimeEffect not found : {}", id);
    return;
  }
  auto data = std::make_shared<DataTimeEffect>(row, 1);
  // The follow-up effect inherits the value that was given to this one from outside, which its
  // table row doesn't hold.
  data->CustomValueByExternal = Data->CustomValueByExternal;
  if (auto manager = Manager()) manager->Apply(data);
}

void TimeEffectBase::ResumeTarget() {
  // The hold is given up before the manager is asked and stays given up even if the answer is no.
  _holdsTarget = false;
  auto manager = Manager();
  if (!manager || !manager->IsLogicResumable(*this)) return;
  _target->ResumeLogic();
  if (auto* enemy = dynamic_cast<GoCharacterEnemy*>(_target.Get())) enemy->SetBlackboardCCTrigger();
}

// ── Its value ──

int TimeEffectBase::GetTargetValueWithLevelMod(int baseValue) const {
  auto& row = Master();
  auto share = [&](int perMille) {
    // Each share is rounded up by itself, before the levels are multiplied in. With a base of 90,
    // a value of 105, 15 more per level and level 3, that is 10 + 2 * 2 = 14, where rounding the
    // sum once would give 13. "Down" turns it into -14.
    return MathfExt::RoundUpToInt(ConvertIntToRate(perMille) * static_cast<float>(baseValue));
  };
  int levels = std::max(Data->Level - 1, 0);
  int value = Data->StatusApplyType == E_TimeEffectStatusApplyType::Percent
                  ? share(row.SkillValue) + share(row.AddSkillValueByLevel) * levels
                  : row.SkillValue + row.AddSkillValueByLevel * levels;
  return row.SkillTypeParam == "Down" ? -value : value;
}

float TimeEffectBase::GetTargetValueWithLevelMod(float baseValue) const {
  auto& row = Master();
  int levels = std::max(Data->Level - 1, 0);
  // Here the value is per mille even when it isn't a percentage, and nothing is rounded. At level
  // 1, a value of 150 gives 0.15, or 0.6 as a percentage of a base of 4.
  float value = ConvertIntToRate(row.SkillValue + row.AddSkillValueByLevel * levels);
  if (Data->StatusApplyType == E_TimeEffectStatusApplyType::Percent) value *= baseValue;
  return row.SkillTypeParam == "Down" ? -value : value;
}

// ── What is seen of it ──

void TimeEffectBase::PlayEffect(const NullableString& name) {
  if (!name.empty())
    BattleUtil::CreateEffectAsync(name, _target->GetPosition(E_CharacterPosition::Center), 2).Forget();
}

Task<> TimeEffectBase::AttachEffectAsync() {
  std::string path = Master().AttachEffect;
  auto manager = Manager();
  if (path.empty() || !manager) co_return;
  Ptr<Object> root = _target->CharacterRoot;
  _attachEffect = DirectChild(*root, GetEffectName(path));
  if (_attachEffect) co_return;

  auto& loading = manager->LoadingAttachEffects;
  // Another effect is already loading the same visual. This one leaves, and the loader hands it
  // the object when it arrives.
  if (std::ranges::find(loading, path) != loading.end()) co_return;
  loading.push_back(path);
  auto position = BattleUtil::GetPositionWithCharacterPosition(*_target, Data->AttachPosition);
  auto effect = co_await BattleUtil::CreateEffectAsync(path, position, 0, root);
  // The path is removed before the result is checked; otherwise a failed load would block all
  // later attempts.
  std::erase(loading, path);
  if (!effect) co_return;
  effect->SetName(GetEffectName(path));
  effect->SetLocalScale(1);
  effect->SetLocalRotation({1, 0, 0, 0});
  // The height found for the attach position is kept, while the other two axes are centred on the
  // character.
  effect->SetLocalPosition({0, effect->LocalPosition().y, 0});
  _attachEffect = effect;
  // Others of its kind may have come meanwhile.
  for (auto& other : manager->CurrentEffects())
    if (!other->_isOver && other->Master().AttachEffect == path) other->_attachEffect = effect;
  // This effect ended during the load. ReleaseVisuals returns the object only if no running effect
  // has just been given it.
  if (_isOver) ReleaseVisuals();
}

Task<> TimeEffectBase::AttachCameraEffectAsync() {
  std::string path = Master().AttachScreenEffect;
  auto battle = BattleManager::Instance();
  if (path.empty() || _target->MyTeam() != E_Team::Player || !battle->Camera) co_return;
  Ptr<Object> root = battle->Camera->EffectRoot();
  _attachCameraEffect = DirectChild(*root, GetEffectName(path));
  if (_attachCameraEffect) co_return;

  auto effect = co_await BattleUtil::CreateEffectAsync(path, root->Position(), 0, root);
  if (!effect) co_return;
  effect->SetName(GetEffectName(path));
  effect->SetLocalScale(1);
  effect->SetLocalRotation({1, 0, 0, 0});
  effect->SetLocalPosition({0, 0, 0});
  _attachCameraEffect = effect;
  if (_isOver) Return(_attachCameraEffect);
}

void TimeEffectBase::AttachOutlineEffect() {
  auto* hero = dynamic_cast<GoCharacterHero*>(_target.Get());
  if (hero && !Master().OutlineEffect.empty()) hero->EnableOutlineEffect(Master().OutlineEffect);
}

void TimeEffectBase::DetachOutlineEffect() {
  auto* hero = dynamic_cast<GoCharacterHero*>(_target.Get());
  if (hero && !Master().OutlineEffect.empty()) hero->DisableOutlineEffect();
}

void TimeEffectBase::ApplyIcon() {
  auto& ui = BattleManager::Instance()->UI;
  if (_target->MyTeam() == E_Team::Enemy) {
    if (auto bar = _target->GaugeBar()) bar->SetBuff(Data);
  } else if (_target->MyTeam() == E_Team::Player && ui && ui->BuffIconView()) {
    auto& row = Master();
    // An effect with a time of 10 that has already run for 4 shows 6.
    float left = row.Time - _curLifeTime;  // it may have begun in the room before
    ui->BuffIconView()->SetIconAsync(row.Icon, row.IconType, IconKey(), left, true).Forget();
  }
}

// A shield breaks, and who is tagged out leaves his ills behind. Whoever is in play may have such an effect, too.
void TimeEffectBase::EndIcon() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->UI || !_target) return;
  bool isHero = _target->MyTeam() == E_Team::Player;
  auto* shown = isHero ? battle->PlayerManager->ControlHero() : _target.Get();
  auto isAlike = [this](auto& other) { return other.get() != this && other->IconKey() == IconKey(); };
  // Icons are told apart only by their key, so another effect with the same key keeps the icon.
  // For the player's side, the effects of the hero in control are the ones checked.
  if (shown && std::ranges::any_of(shown->TimeEffect()->CurrentEffects(), isAlike)) return;
  if (!isHero) {
    if (auto bar = _target->GaugeBar()) bar->EndBuff(IconKey());
  } else if (auto icons = battle->UI->BuffIconView()) {
    icons->EndIcon(IconKey());
  }
}

std::string TimeEffectBase::IconKey() const { return Master().SkillType + Master().SkillTypeParam; }

void TimeEffectBase::CleanUp() {
  // This can run twice, on the next stage and again in OnDestroy. By then the visual pointers are
  // null, so nothing goes back to the pool a second time.
  _isOver = true;
  _nextStage.Dispose();
  DetachOutlineEffect();
  ReleaseVisuals();
}

// Others of its kind may show the same ones.
void TimeEffectBase::ReleaseVisuals() {
  auto manager = Manager();
  for (auto effect : {&TimeEffectBase::_attachEffect, &TimeEffectBase::_attachCameraEffect}) {
    // Of two effects showing the same object, the first to end merely forgets it and the second
    // returns it. Effects that are already over don't count as users.
    bool isShared = manager && std::ranges::any_of(manager->CurrentEffects(), [&](auto& other) {
                      return other.get() != this && !other->_isOver && (*other).*effect == this->*effect;
                    });
    if (isShared)
      this->*effect = nullptr;
    else
      Return(this->*effect);
  }
}

}  // namespace Korvane
