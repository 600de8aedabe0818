/*
 * Turns missile data into pooled objects that carry the component for their logic type. A request
 * first maps the type to a component class, then loads the template, rents an object made from it
 * and checks which missile component that object has. Preloading fills the same pool, but adds no
 * components.
 */
#include "battle/missiles/missile_factory.h"

#include "battle/missiles/go_missile_direct.h"
#include "battle/missiles/go_missile_laser.h"
#include "battle/missiles/go_missile_linear.h"
#include "battle/missiles/go_missile_parabola.h"
#include "battle/room/battle_prefab_cache.h"

namespace Korvane {

namespace {

struct Kind {
  // For lasers the two differ: whatever derives from GoMissileLaserBase is kept, and
  // GoMissileLaserAlt is added otherwise.
  const ComponentClass* needed;  // or one derived from it
  const ComponentClass* added;   // where the template has none
};

std::optional<Kind> KindOf(E_MissileLogicType type) {
  auto same = [](const ComponentClass& componentClass) { return Kind{&componentClass, &componentClass}; };
  switch (type) {
    case E_MissileLogicType::Linear:
      return same(GoMissileLinear::Class());
    case E_MissileLogicType::Parabola:
      return same(GoMissileParabola::Class());
    case E_MissileLogicType::DirectSelf:
    case E_MissileLogicType::DirectTarget:
      return same(GoMissileDirect::Class());
    case E_MissileLogicType::Lazer:
      return Kind{&GoMissileLaserBase::Class(), &GoMissileLaserAlt::Class()};
  }
  return std::nullopt;
}

}  // namespace

MissileFactory::MissileFactory(std::shared_ptr<BattlePrefabCache> prefabCache)
    : _prefabCache(std::move(prefabCache)) {}
MissileFactory::~MissileFactory() = default;

Task<> MissileFactory::PreLoadAsync(PathCounts list) {
  for (auto& [path, count] : list)
    if (auto original = co_await _prefabCache->GetOrLoadAsync(path))
      co_await _pool.PreloadAsync(original->Original(), count, 10);
}

Task<Ptr<GoMissileBase>> MissileFactory::GetAsync(Shared<DataMissile> dataMissile) {
  // Settled before the load, so a type without a class costs neither a template nor a pooled
  // object.
  auto kind = KindOf(dataMissile->MissileType);
  if (!kind) {
    LogError("Invalid missile type : {}", static_cast<int>(dataMissile->MissileType));
    co_return nullptr;
  }
  auto original = co_await _prefabCache->GetOrLoadAsync(dataMissile->GetPrefabPath());
  if (!original) {
    LogError("Missile not found : {}", dataMissile->GetPrefabPath());
    co_return nullptr;
  }
  auto* object = _pool.Rent(original->Original());
  if (!object) co_return nullptr;
  auto* missile = object->Get<GoMissileBase>();
  // The check is made at each rent, because the template decides what the object carries while the
  // data decides what it must be. A fitting component is reused as it is.
  if (missile && missile->GetClass().Is(*kind->needed)) co_return missile;
  if (missile) missile->Destroy();
  co_return static_cast<GoMissileBase&>(object->Add(*kind->added));
}

}  // namespace Korvane
