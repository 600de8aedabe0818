#pragma once

#include <memory>
#include <string>

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class DamageParameter;

// A component that hurts characters that touch its object: a missile, a body, a trap.
class ICollisionAttacker {
 public:
  // Whether it is out for objects with that tag.
  virtual bool IsTargetTag(engine::Tag tag) const = 0;
  // Null for one that hurts nobody just now.
  virtual std::shared_ptr<DamageParameter> DamageParam() const = 0;

  virtual int KnockBackPower() const { return 0; }   // in hundredths of a unit
  virtual float KnockBackTime() const { return 0; }  // in seconds
  // Hits with the same key don't follow each other at once; empty for no such limit.
  virtual const std::string& KeyForDamageTimeCheck() const;
  virtual bool IsCheckEvasion() const { return true; }

  // The object that it is a component of.
  Object& AttackerObject() const;

 protected:
  ~ICollisionAttacker() = default;
};

}  // namespace Korvane
