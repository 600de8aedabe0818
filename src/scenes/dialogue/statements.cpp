/*
 * Derives texts and tween ids from the fields of statements. The tween ids are put together from
 * enum values and must match the ids set on the view's tweens. Spans in square brackets within a
 * line's key are looked up on blackboards, first the script's own and then that of a named object.
 */
#include "scenes/dialogue/statements.h"

#include "battle/room/behaviour_tree_owner.h"
#include "common/localization/localize.h"

namespace Korvane {
namespace {

// Tries one type after the other and goes on while the value is empty, null or 0; the last line
// takes what remains. Only a missing board or name gives nullopt, which lets the caller tell "no
// variable" from an empty value.
std::optional<std::string> VariableText(const Blackboard* board, const std::string& name) {
  if (!board || !board->Has(name)) return std::nullopt;
  if (auto text = board->Get<std::string>(name); !text.empty()) return text;
  if (auto object = board->Get<Ptr<Object>>(name)) return object->Name();
  if (auto number = board->Get<float>(name); number != 0) return fmt::format("{}", number);
  return board->Get<bool>(name) ? "True" : std::to_string(board->Get<int>(name));
}

// For "Door/state" the own board is asked for that whole name, then the object "Door" for "state",
// whose value wins if both exist. Where neither knows it, the span itself comes back without its
// brackets.
std::string SpanText(const Blackboard* own, const std::string& span) {
  auto text = VariableText(own, span);
  auto slash = span.find('/');
  if (auto* owner = slash == span.npos ? nullptr : Object::FindAnywhere(span.substr(0, slash)))
    if (auto shared = VariableText(owner->Get<Blackboard>(), span.substr(span.rfind('/') + 1))) text = shared;
  return text.value_or(span);
}

}  // namespace

std::string SayStatement::SpeakerName() const {
  // A player without a name yet falls through to the lookup of the key itself.
  auto player = RevenantNameKey == "[name]" ? DialogueLocalize::PlayerName() : "";
  return player.empty() ? Localize::Get(RevenantNameKey) : player;
}

std::string SayStatement::TweenId() const {
  // Indexed by E_DIALOGUE_TARGET_DESCRIPTION, so the order must follow that enum:
  // Desc_Sub_Location is 2 and gives "Location".
  constexpr const char* boxes[] = {"Main", "Sub", "Location", "Center", "Narration"};
  return fmt::format("Dialogue_{}_{}", boxes[static_cast<size_t>(DialogueTargetDescription)],
                     IsHiding() ? "Hide" : "Show");
}

SayStatement SayStatement::BlackboardReplace(const Blackboard* blackboard) const {
  auto copy = *this;
  auto& key = copy.DialogueKey;
  // A "[" without a "]" behind it ends the loop and stays in the text.
  for (size_t open = key.find('['), close; (close = key.find(']', open)) != key.npos;) {
    auto text = SpanText(blackboard, key.substr(open + 1, close - open - 1));
    key.replace(open, close - open + 1, text);
    // Goes on behind the inserted text, so brackets inside a value aren't expanded again and can't
    // loop forever. In "Hi [x]!" with "Bo" for x, the span starts at 3 and the search resumes at
    // 5.
    open = key.find('[', open + text.size());
  }
  return copy;
}

std::string ActorStatement::TweenId() const {
  using enum E_DIALOGUE_TARGET_SPINE;
  // These ids name no side; below, whatever isn't left must be right.
  if (IsImmediate || DialogueTargetSpine == Spine_Center) return EnumName(DialogueActorType);
  return fmt::format("Character_{}_{}", DialogueTargetSpine == Spine_Left ? "Left" : "Right",
                     DialogueActorType == E_DIALOGUE_ACTOR_TYPE::Character_Show ? "Show" : "Hide");
}

}  // namespace Korvane
