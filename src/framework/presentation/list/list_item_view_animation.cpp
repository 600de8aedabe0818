/*
 * Makes a row appear after a delay that grows with its distance from the top: either one object is
 * switched on, or a copied clip player takes in the row's children, plays over them and hands them
 * back. A run that a refill cuts short is undone first.
 */
#include "framework/presentation/list/list_item_view_animation.h"

#include "engine/anim/tween.h"
#include "engine/templates/template.h"

namespace Tarsel {
namespace {

constexpr std::string_view playerName = "ShowAnimation";

// Skips the child that holds `to`, which can't become its own descendant; in PlayShowClip that is
// the player's copy.
void MoveChildren(Object& from, Object& to) {
  for (auto& child : from.Children())
    if (!to.IsWithin(*child)) child->SetParent(&to);
}

// The content goes back into the row.
void EndShowClip(Object& row, Object& player) {
  if (player.ChildCount() > 0) MoveChildren(player.Child(0), row);
  player.Destroy();
}

}  // namespace

Task<> ShowTweenObject(Ptr<Object> tweenObject, ListShowDelay delay) {
  co_await Delay(delay.start);
  co_await Delay(delay.perItem * static_cast<float>(delay.items));
  if (tweenObject) tweenObject->SetActive(true);
}

Task<> PlayShowClip(Ptr<ListItemView> item, Ptr<AnimationClipPlayer> original, ListShowDelay delay) {
  auto& row = item->Host();
  // The list was filled again before the last run had ended.
  for (auto& child : row.Children())
    if (child->Name() == playerName) EndShowClip(row, *child);

  Ptr<AnimationClipPlayer> player = Instantiate(*original, &row);
  auto& copy = player->Host();
  copy.SetName(std::string(playerName));
  copy.SetLocalPosition({0, 0, 0});
  copy.SetLocalScale(1);
  copy.SetActive(true);
  if (copy.ChildCount() == 0) {
    copy.Destroy();
    co_return;
  }
  Ptr<Object> animateRoot = copy.Child(0);
  auto rest = animateRoot->LocalPosition();
  MoveChildren(row, *animateRoot);
  player->SetNormalizedTime(0);
  // Keeps the clip from running by itself; the tween below sets its time.
  player->SetSpeed(0);
  animateRoot->SetActive(false);
  co_await Delay(delay.start);
  // The first pose shows from here on, while the row waits its turn: 3 rows down at 0.1 each, 0.3
  // seconds.
  if (animateRoot) animateRoot->SetActive(true);
  co_await Delay(delay.perItem * static_cast<float>(delay.items));
  if (!player) co_return;
  auto show = [player](float time) { player->SetNormalizedTime(time); };
  co_await Tween::Value(*player, 0.0f, 1.0f, player->Length(), show);
  if (!animateRoot || !item) co_return;
  animateRoot->SetLocalPosition(rest);
  EndShowClip(item->Host(), player->Host());
}

}  // namespace Tarsel
