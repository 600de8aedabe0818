#include "battle/driver/battle_manager.h"

#include "battle/driver/scene_param.h"
#include "battle/stage/stage_manager.h"
#include "data/packets/battle_packets.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_world.h"
#include "data/run/run_raw_data.h"

namespace Korvane {

BattleManager::BattleManager() = default;
BattleManager::~BattleManager() = default;

void BattleManager::Clear() { _instance = nullptr; }

void BattleManager::SetPoint(int point) {
  _point = point;
  OnUpdatePoint.Publish(point);
}

void BattleManager::DecrementPoint(int points) {
  SetPoint(std::max(0, _point - points));
  OnRelicBuyPoint.Publish(points);
}

void BattleManager::AddSoul(int) { throw std::logic_error("not built yet"); }

std::vector<SelectSkillBoardPacket> BattleManager::GetSkillBoards(BattleSkillGetCauseType causeType) const {
  auto boards = SelectableSkillBoards;
  std::erase_if(boards, [&](auto& board) { return board.CauseType != causeType; });
  if (boards.empty()) LogWarning("No relic skill pool available in packet response.");
  return boards;
}

Task<> BattleManager::SwapCharacterAsync(bool) { throw std::logic_error("not built yet"); }
void BattleManager::AttachFogToPlayers() { throw std::logic_error("not built yet"); }
void BattleManager::ForceRemoveTutorialComponents() { throw std::logic_error("not built yet"); }

std::shared_ptr<DataCharacterHero> BattleManager::HeroMainData() const { return _sceneParam->DataHero; }

bool BattleManager::IsBattleMode() const { return !Stage->IsBattleComplete(); }

bool BattleManager::IsWorld(E_WorldType type) const { return DataWorld && DataWorld->WorldType == type; }

bool BattleManager::IsTutorial() const { return IsWorld(E_WorldType::Tutorial); }

bool BattleManager::IsInvasion() const { return IsWorld(E_WorldType::Invasion); }

bool BattleManager::IsBattleExperience() const { return IsWorld(E_WorldType::BattleExperience); }

bool BattleManager::IsSoulAvailable() const {
  return (IsWorld(E_WorldType::Gloomrift) || IsTutorial()) && DataMap->CurrentRoom->Master->SoulMax > 0;
}

bool BattleManager::IsWorldClearMissionAvailable() const { return DataWorld->Master->ClearMissionGroup > 0; }

}  // namespace Korvane
