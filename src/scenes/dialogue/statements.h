#pragma once

#include <string>
#include <variant>

#include <glm/vec2.hpp>

#include "engine/core/color.h"
#include "engine/reflect/enums.h"
#include "framework/framework.h"

// What a script asks of the view that plays it, one thing at a time.
namespace Korvane {

class Blackboard;

ENUM(E_SOUND, None, BGM, Effect, Voice);
ENUM(E_DIALOGUE_SAY_TYPE, Dialogue_Show, Dialogue_Hide);
ENUM(E_DIALOGUE_TARGET_DESCRIPTION, Desc_Main, Desc_Sub, Desc_Sub_Location, Desc_Center, Desc_Narration);
ENUM(E_DIALOGUE_TARGET_DESCRIPTION_DIRECTION, Left, Right);
ENUM(E_DIALOGUE_ACTOR_TYPE, Character_Show, Character_Hide, Character_Animation, Character_Face_Animation);
ENUM(E_DIALOGUE_TARGET_SPINE, Spine_Left, Spine_Center, Spine_Right);
ENUM(E_DIALOGUE_TARGET_SPINE_ANIMATION, Story_1, Story_2, Story_3, Idle_1, Idle_2, Touch);
ENUM(E_DIALOGUE_TARGET_SPINE_FACE_ANIMATION, Face_Idle, Face_Cry, Face_Smile, Face_Blush, Face_Frown,
     Face_Unique, Face_Close);
ENUM(E_DIALOGUE_EFFECT_TYPE, Etc_Dim_FadeOut, Etc_Dim_FadeIn, Etc_Dim_Show, Etc_Dim_Hide);
ENUM(E_DIALOGUE_TARGET_EFFECT, Back, Middle, Front, Center_Image);
ENUM(E_DIALOGUE_COMMON_TYPE, Common_Color, Common_Move, Common_Scale, Common_Shake_Small, Common_Shake_Big,
     Common_Image);
// The values of these five are places in one list of the story's view.
ENUM(E_DIALOGUE_TARGET_COLOR, Background, Spine, Center_Image = 5);
ENUM(E_DIALOGUE_TARGET_MOVE, Background, Spine_Left, Spine_Center, Spine_Right, Center_Text, Center_Image);
using E_DIALOGUE_TARGET_SCALE = E_DIALOGUE_TARGET_MOVE;
ENUM(E_DIALOGUE_TARGET_SHAKE, Background, Spine_Left, Spine_Center, Spine_Right);
ENUM(E_DIALOGUE_TARGET_IMAGE, Background, Center_Image = 5);
ENUM(E_FOCUS_TYPE, Focus_Show, Focus_Hide, Focus_Wait);

// By itself only a sound.
struct Statement {
  std::string audioName;
  E_SOUND SoundType{};
};

struct AutoPlayStatement : Statement {
  float AutoPlayTime = 5;  // seconds for which auto-play leaves a line or a choice standing
};

// A line of text, or the end of its box.
struct SayStatement : AutoPlayStatement {
  std::string DialogueKey;
  E_DIALOGUE_SAY_TYPE DialogueSayType{};
  E_DIALOGUE_TARGET_DESCRIPTION DialogueTargetDescription{};
  E_DIALOGUE_TARGET_DESCRIPTION_DIRECTION DescriptionDirection{};
  std::string RevenantNameKey;  // a text's key, "[name]" for the player, or empty for nobody

  bool IsHiding() const { return DialogueSayType == E_DIALOGUE_SAY_TYPE::Dialogue_Hide; }
  std::string SpeakerName() const;
  // "Dialogue_Main_Show".
  std::string TweenId() const;
  // A copy whose key has values in the place of "[variable]" and "[Object/variable]".
  SayStatement BlackboardReplace(const Blackboard* blackboard) const;
};

struct TutorialDialogueStatement : SayStatement {
  static constexpr const char* CommonNaviId = "TutorialCommon_Narration";
  std::string PortraitCharacterName;
  std::string TutorialNaviId = CommonNaviId;  // places the speech box
};

// A figure on the stage.
struct ActorStatement : AutoPlayStatement {
  E_DIALOGUE_ACTOR_TYPE DialogueActorType{};
  E_DIALOGUE_TARGET_SPINE DialogueTargetSpine{};
  std::string ActorName;
  bool IsImmediate = false;
  E_DIALOGUE_TARGET_SPINE_ANIMATION Animation = E_DIALOGUE_TARGET_SPINE_ANIMATION::Idle_1;
  E_DIALOGUE_TARGET_SPINE_FACE_ANIMATION FaceAnimation{};

  // "Character_Left_Show".
  std::string TweenId() const;
};

// Something on the stage changes. Each type reads its own target.
struct CommonStatement : AutoPlayStatement {
  E_DIALOGUE_COMMON_TYPE DialogueCommonType{};
  E_DIALOGUE_TARGET_COLOR DialogueTargetColor{};
  E_DIALOGUE_TARGET_MOVE DialogueTargetMove{};
  E_DIALOGUE_TARGET_SCALE DialogueTargetScale{};
  E_DIALOGUE_TARGET_SHAKE DialogueTargetShake{};
  E_DIALOGUE_TARGET_IMAGE DialogueTargetImage{};
  Color TargetColor;
  glm::vec2 TargetPosition{0}, TargetScale{1};
  float Duration = 0;  // seconds; up to 0.01 the tween keeps its own
  std::string TargetAtlas, TargetImage;
  int Vibrato = 36;
};

// A dark layer comes or goes.
struct EffectStatement : Statement {
  E_DIALOGUE_EFFECT_TYPE DialogueEffectType{};
  E_DIALOGUE_TARGET_EFFECT DialogueTargetEffect{};
};

// Asks a new player for his name, and logs him in.
struct NickNameStatement : Statement {};

// The spotlight of a lesson.
struct FocusStatement : Statement {
  E_FOCUS_TYPE FocusType{};
  std::string TutorialNaviId;
  bool ShowPress = false;
};

using AnyStatement = std::variant<Statement, SayStatement, TutorialDialogueStatement, ActorStatement,
                                  CommonStatement, EffectStatement, NickNameStatement, FocusStatement>;

}  // namespace Korvane
