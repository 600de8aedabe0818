/*
 * Makes floor pads that react when a character enters their trigger: footprints that open a gate,
 * jump pads, slowing tiles and teleports. Creators turn cells into world positions where a pad
 * needs them, and all pads but the footprints listen through ListenToCharacters, whose
 * subscription is tied to the pad. Footprint items report their first step to the parent event,
 * which opens the gate once none is left. Jumps and teleports run on as tasks of their own after
 * the trigger, because they hold a character for a while.
 */
#include "battle/gimmicks/go_gimmick_pads.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_map.h"
#include "data/skills/data_time_effect.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorEventFootPrint);
REGISTER_COMPONENT(GoGimmickEventFootPrintItem);
REGISTER_COMPONENT(GoGimmickEventFootPrint);
REGISTER_COMPONENT(GimmickCreatorJump);
REGISTER_COMPONENT(GoGimmickJump);
REGISTER_COMPONENT(GimmickCreatorSlowTile);
REGISTER_COMPONENT(GoGimmickSlowTile);
REGISTER_COMPONENT(GimmickCreatorTeleport);
REGISTER_COMPONENT(GoGimmickTeleport);

namespace {

Task<> FlashRed(Ptr<SpriteRenderer> sprite) {
  if (!sprite) co_return;
  sprite->color = Color::red;
  co_await Delay(0.5);
  // The sprite can be destroyed during the wait.
  if (sprite) sprite->color = Color::white;
}

// Calls `enter` for each character that comes onto the pad.
void ListenToCharacters(GoGimmickBase& pad, std::function<void(GoCharacterBase&)> enter) {
  auto* handler = pad.Get<CollisionEventHandler>();
  if (!handler) {
    LogError("CollisionEventHandler not found");
    return;
  }
  handler->OnEnterTrigger
      .Subscribe([enter](const Ptr<Collider>& other) {
        auto* character = other->Host().Get<GoCharacterBase>();
        if (character && character->IsActive()) enter(*character);
      })
      .AddTo(pad);
}

// InitializeAsync shuts the gate under this key and CheckComplete opens it, so both must use the
// same one.
constexpr const char* footPrintGate = "GoGimmickEventFootPrint";

}  // namespace

// ── Footprints ──

Task<Ptr<GoGimmickBase>> GimmickCreatorEventFootPrint::CreateGimmick(Ptr<Tilemap> tilemap) {
  std::vector<glm::vec3> positions;
  for (auto& cell : Positions) positions.push_back(GetWorldPosition(*tilemap, cell));
  // Its own cell goes last, so NextFootprint names the listed cells before it.
  positions.push_back(Host().Position());
  auto& event = MakeEmpty<GoGimmickEventFootPrint>("GimmickCreatorEventFootPrint");
  co_await event.InitializeAsync(positions);
  co_return event;
}

void GoGimmickEventFootPrintItem::OnCreated() {
  if (!_eventHandler) return;
  _eventHandler->OnEnterTrigger
      .Subscribe([this](const Ptr<engine::Collider>& other) {
        if (IsActiveByFootPrint || other->Host().Tag() != Tag::Player) return;
        // Set before publishing, because CheckComplete reads this flag to see whether a footprint
        // is left.
        IsActiveByFootPrint = true;
        OnTriggerEnter.Publish();
        Activate();
      })
      .AddTo(*this);
}

// Changes the colour only. In a room opened before, items turn red while their flag stays false,
// and the parent's _isComplete makes up for that.
void GoGimmickEventFootPrintItem::Activate() {
  if (_spriteRenderer) _spriteRenderer->color = Color::red;
}

Task<> GoGimmickEventFootPrint::InitializeAsync(std::vector<glm::vec3> positions) {
  auto battle = BattleManager::Instance();
  auto original = co_await battle->PrefabCache->NeedAsync("Prefabs/GoGimmickEventFootPrintItem");
  // The player has been here before.
  _isComplete = battle->DataMap->CurrentRoom->IsOpened;
  // Not shut in a room opened before: CheckComplete returns at once there and would never open it
  // again.
  if (!_isComplete) battle->Stage->BackgroundManager->SetCustomGateOpen(footPrintGate, false);
  for (auto& position : positions) {
    auto& item =
        InstantiateAt(*original, position, {1, 0, 0, 0}, &Host()).GetOrAdd<GoGimmickEventFootPrintItem>();
    _cacheItems.emplace_back(item);
    if (_isComplete) item.Activate();
    item.OnTriggerEnter.Subscribe([this] { CheckComplete(); }).AddTo(*this);
  }
}

Object* GoGimmickEventFootPrint::NextFootprint() const {
  auto next = std::ranges::find_if(_cacheItems, [](auto& item) { return !item->IsActiveByFootPrint; });
  return _isComplete || next == _cacheItems.end() ? nullptr : &(*next)->Host();
}

void GoGimmickEventFootPrint::CheckComplete() {
  if (_isComplete || NextFootprint()) return;
  _isComplete = true;
  BattleManager::Instance()->Stage->BackgroundManager->GateOpen(footPrintGate);
}

// ── Jump pads ──

Task<Ptr<GoGimmickBase>> GimmickCreatorJump::CreateGimmick(Ptr<Tilemap> tilemap) {
  auto target = GetWorldPosition(*tilemap, TargetPos);
  auto pad = co_await Make<GoGimmickJump>("Prefabs/GoGimmickJump");
  pad->Initialize(target, *this);
  co_return pad;
}

void GoGimmickJump::Initialize(glm::vec3 targetPos, const GimmickCreatorJump& data) {
  _targetPos = targetPos;
  _flight = {data.TimeMin, data.TimeMax, data.DistanceMin, data.DistanceMax};
  ListenToCharacters(*this, [this](GoCharacterBase& character) {
    if (IsApply(E_Team::Neutral, character.Host()) && character.Data->MoveType != E_MoveType::Flying)
      Throw(character).Forget();
  });
}

Task<> GoGimmickJump::Throw(Ptr<GoCharacterBase> character) {
  FlashRed(_spriteRenderer).Forget();
  // Held until ResumeLogic below; a return added in between would leave the character paused.
  character->PauseLogic();
  float distance = glm::distance(character->Position(), _targetPos);
  float range = _flight.DistanceMax - _flight.DistanceMin;
  // Flight time grows with distance between the two limits. By the defaults 6.5 units give part
  // 0.5 and so 1.5 s, anything under 3 units 1 s, anything over 10 units 2 s. Equal limits take
  // TimeMin instead of dividing by zero.
  float part = range == 0 ? 0 : std::clamp((distance - _flight.DistanceMin) / range, 0.0f, 1.0f);
  float time = _flight.TimeMin + part * (_flight.TimeMax - _flight.TimeMin);
  co_await character->JumpAsync(_targetPos, time, true, -20, true);
  character->ResumeLogic();
}

// ── Slow tiles ──

Task<Ptr<GoGimmickBase>> GimmickCreatorSlowTile::CreateGimmick(Ptr<Tilemap>) {
  auto tile = co_await Make<GoGimmickSlowTile>("Prefabs/GoGimmickSlowTile");
  tile->Initialize(ApplyTeam, Direction, Radius);
  co_return tile;
}

void GoGimmickSlowTile::Initialize(E_Team applyTeam, E_Direction4 direction, float radius) {
  _collisionEventHandler = Get<Korvane::CollisionEventHandler>();
  if (_collider) _collider->radius = radius;
  // The scale is the diameter: a radius of 0.5 gives scale 1.
  if (_fxRoot) _fxRoot->SetLocalScale(radius * 2);
  Host().LookAt(Position() + ConvertWorldVector(direction));
  // Made once and captured, so characters on this tile are given the same effect object.
  auto slow = std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("MoveSpeedDownSlowTile"), 1);
  ListenToCharacters(*this, [slow, applyTeam](GoCharacterBase& character) {
    if (IsApply(applyTeam, character.Host())) character.ApplyTimeEffect(slow);
  });
}

void GoGimmickSlowTile::OnFrame() {
  GoGimmickBase::OnFrame();
  // The slow is applied on entering only, so the trigger is cycled whenever more than 0.3 s have
  // passed.
  _sinceRenewal += Time::Delta();
  if (_sinceRenewal <= 0.3f || !_collisionEventHandler) return;
  _sinceRenewal = 0;
  // Those who still stand there come in anew.
  _collisionEventHandler->ColliderOnOffTimer(0.01f);
}

// ── Teleports ──

Task<Ptr<GoGimmickBase>> GimmickCreatorTeleport::CreateGimmick(Ptr<Tilemap> tilemap) {
  auto target = GetWorldPosition(*tilemap, TargetPos);
  auto pad = co_await Make<GoGimmickTeleport>("Prefabs/GoGimmickTeleport");
  pad->Initialize(target);
  co_return pad;
}

void GoGimmickTeleport::Initialize(glm::vec3 targetPos) {
  ListenToCharacters(*this, [this, targetPos](GoCharacterBase& character) {
    if (character.Host().Tag() != Tag::Player) return;
    FlashRed(_spriteRenderer).Forget();
    TakeHero(targetPos).Forget();
  });
}

Task<> GoGimmickTeleport::TakeHero(glm::vec3 targetPos) {
  auto players = BattleManager::Instance()->PlayerManager;
  // The hero under control is taken, not the character the trigger reported.
  Ptr hero = players->ControlHero();
  // Control, AI and looks go off before the move, and the hero waits out the second hidden at the
  // target.
  hero->ControlOff();
  hero->ActiveAI(false);
  hero->HideCharacter();
  hero->Host().SetPosition(targetPos);
  co_await hero->Life().Delay(1);
  // If he was tagged out during the wait, he stays hidden.
  if (hero->IsTaggedOut) co_return;
  hero->ShowCharacter();
  // The tag gives control back, or whoever revives him.
  if (hero->IsDie() || BattleManager::Instance()->IsPlayingTagSkillAnimation) co_return;
  players->ControlOn(false);
  hero->ActiveAI(true);  // auto battle goes on, if it is on
  // Has to come after ActiveAI(true): only if that leaves the AI idle is the hero put into attack
  // mode here.
  if (!hero->IsAiRunning()) hero->AttackMode();
}

}  // namespace Korvane
