#pragma once

#include "engine/ui/toggle.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "popups/inventory/inventory_types.h"
#include "ui/status/ability_view_items.h"

namespace Korvane {

// How many options the piece can have: as many as its rarity allows, and never fewer than it has.
int OptionSlotCount(const DataEquip& equip);

struct ConversionSubSkillListContext {
  Subject<uint8_t> SubjectClickSubSkill;  // the place in `Options` of the one whose lock was flipped
};

// The slot of one option, with its lock.
class ScConversionSubSkillView final : public Component {
  COMPONENT(ScConversionSubSkillView, Component)
  SETTINGS((Ptr<Toggle>, _toggleRoot),  // on while the option is not locked
           (Ptr<AbilityViewItemAbility>, _ability), (Ptr<AnimationClipPlayerBase>, _anim))
 public:
  struct Slot {
    E_SubSkillStatus Status = E_SubSkillStatus::NotOpen;
    const DataCharacterAbility* Option = nullptr;
    uint8_t OptionIndex = 0;
    bool IsLock = false;
  };
  void Initialize(int slotIndex, const Slot& slot, const ConversionSubSkillListContext& context);
  E_SubSkillStatus Status() const { return _status; }
  // Where a roll changes something.
  void PlayEffect();

 protected:
  void OnCreated() override;

 private:
  E_SubSkillStatus _status = E_SubSkillStatus::NotOpen;
  bool _isLock = false;
  uint8_t _optionIndex = 0;
  ConversionSubSkillListContext _context;
};

// The option slots of a piece. It only tells of flipped locks; its owner fills it again with the outcome.
class ScConversionSubSkillListView final : public Component {
  COMPONENT(ScConversionSubSkillListView, Component)
  SETTINGS((std::vector<Ptr<ScConversionSubSkillView>>, _subskillPanels))
 public:
  void SetSubSkillInfo(const UserEquipModel& equip);
  Stream<uint8_t> OnClickSubSkill() const { return _context.SubjectClickSubSkill; }
  void PlayEffect();

 private:
  ConversionSubSkillListContext _context;
};

}  // namespace Korvane
