/*
 * Ties a gimmick to the run of a battle. Initialize takes over what the creator says and waits for
 * the game to start. OnGameStart then hands control either to a behaviour tree, loaded at that
 * moment, or to Activate, and may arrange a DeActivate for the end of the stage. The rest serves
 * its looks: the visuals gathered on creation give the rim light its targets and the head object
 * its height, and the health bar hangs on that head.
 */
#include "battle/gimmicks/go_gimmick_base.h"

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_stage_map.h"
#include "engine/draw/visual.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(GoGimmickBase);

GoGimmickBase::GoGimmickBase() : StateRawData(std::make_shared<GimmickStateRawData>()) {}
GoGimmickBase::~GoGimmickBase() = default;

// SetRimLight and HeadTransformForUI work from this list, so a visual added under the host later
// has to be put in as well.
void GoGimmickBase::OnCreated() {
  for (auto* visual : Host().GetAllInChildren<WorldVisual>(true)) _meshRenderers.emplace_back(visual);
}

void GoGimmickBase::Initialize(const GimmickCreatorBase& creator, glm::ivec3 cell) {
  StateRawData->Position = cell;
  Object* model = nullptr;
  for (auto& child : Host().Children())
    if (child->Name() == "CharacterRoot") model = child.Get();
  InitializeFieldObject(&Host(), model, 30);
  _moveSpeed = 1;
  // The path of the tree must be set before this. One set later is still loaded at the start, but
  // finds no owner to run it.
  if (HasTree()) {
    _collisionEventHandler = GetOrAdd<Korvane::CollisionEventHandler>();
    _treeOwner = GetOrAdd<BehaviourTreeOwner>();
  }
  // The creator is gone by then.
  BattleManager::Instance()
      ->OnGameStart
      .Subscribe([this, start = creator.StartActivate, end = creator.DeactivateStageComplete] {
        OnGameStart(start, end);
      })
      .AddTo(*this);
}

// A tree takes precedence: with one, startActivate is ignored. A gimmick that ends with the stage
// is not started at all outside battle mode.
void GoGimmickBase::OnGameStart(bool startActivate, bool deactivateStageComplete) {
  auto battle = BattleManager::Instance();
  if (deactivateStageComplete) {
    if (!battle->IsBattleMode()) return;
    battle->Stage->OnStageComplete()
        .First()
        .Subscribe([this] {
          LogTrace("Deactivating gimmick");
          DeActivate();
        })
        .AddTo(*this);
  }
  if (HasTree())
    StartTree().Forget();
  else if (startActivate)
    Activate();
}

Task<> GoGimmickBase::StartTree() {
  auto tree = co_await AssetServices::Loader->LoadAsync<BehaviourTree>(_behaviourTree);
  if (tree && _treeOwner) _treeOwner->StartBehaviour(tree);
}

void GoGimmickBase::DeActivate() {
  if (_treeOwner) _treeOwner->StopBehaviour();
}

// Neutral accepts players and enemies, Player refuses enemies, Enemy refuses players. An object
// with another tag is refused whatever the team.
bool GoGimmickBase::IsApply(E_Team applyTeam, const Object& object) {
  if (object.Tag() == Tag::Player) return applyTeam != E_Team::Enemy;
  return object.Tag() == Tag::Enemy && applyTeam != E_Team::Player;
}

const GimmickDamageTableMaster& GoGimmickBase::DamageTable() {
  return *BattleManager::Instance()->DataMap->GimmickDamageTable;
}

// ── How it is seen ──

Object* GoGimmickBase::HeadTransformForUI() {
  if (_headTransformForUI) return _headTransformForUI.Get();
  auto* root = &Host();
  if (root->ChildCount() > 0 && root->Child(0).Name().find("Root") != std::string::npos)
    root = &root->Child(0);
  for (auto& child : root->Children())
    if (child->Name() == "AUTO_HEAD") return (_headTransformForUI = child).Get();
  // The tallest visual counts, held between 1 and 3.5. Dividing by the scale keeps that height in
  // the world: 5 high under a root scaled by 2 becomes 3.5 / 2 = 1.75 locally. Without visuals it
  // is 1.
  float height = 0;
  for (auto& visual : _meshRenderers)
    if (visual) height = std::max(height, visual->WorldBounds().Size().y);
  auto& head = Object::Create("AUTO_HEAD", root);
  head.SetLocalPosition({0, std::clamp(height, 1.0f, 3.5f) / root->Scale().x, 0});
  _headTransformForUI = head;
  return &head;
}

glm::vec3 GoGimmickBase::GetPosition(E_CharacterPosition position) {
  auto own = Position();
  if (position == E_CharacterPosition::Bottom) return own;
  auto head = HeadTransformForUI()->Position();
  // The middle is half way up, straight above the foot: with the foot at 0 and the head at 3 it
  // lies at 1.5.
  return position == E_CharacterPosition::Top ? head : own + glm::vec3(0, (head.y - own.y) * 0.5f, 0);
}

void GoGimmickBase::SetRimLight(bool on) {
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    visual->overrides.Set("_RimLight", on ? 1 : 0);
    if (!on) continue;
    visual->overrides.Set("_RimLight_FeatherOff", 1);
    visual->overrides.Set("_RimLight_Power", 1);
    visual->overrides.Set("_RimLight_InsideMask", 0.0001f);
  }
}

GaugeBarBase* GoGimmickBase::CreateHpBar(bool isShield) {
  auto battle = BattleManager::Instance();
  return battle && battle->UI ? battle->UI->SpawnBoxHp(*HeadTransformForUI(), isShield) : nullptr;
}

}  // namespace Korvane
