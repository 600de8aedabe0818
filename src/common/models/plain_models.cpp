/*
 * Builds objects in code from the path that is asked for. The registrations at the end tie each
 * folder to a maker, and words in the file's name then choose kind, size and colour. Characters
 * all come from MakeCharacter, weapons and hats from MakeProp, and the makers for heroes, pets and
 * monsters only adjust what they get. Each top object is created asleep and gets its parts before
 * it is returned.
 */
#include "common/models/hero_mark.h"
#include "common/models/missile_body.h"
#include "core/effects/outline_color_changer.h"
#include "engine/anim/animator.h"
#include "engine/core/text.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/particle_system.h"
#include "engine/figures/block.h"
#include "engine/figures/figure.h"
#include "engine/figures/prop.h"
#include "engine/figures/skeleton_graphic.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/templates/plain.h"

// Characters, arms, missiles and effects for which there are no models: plain ones with the parts that code
// looks for by name.
namespace Korvane {
namespace {

using namespace engine;

// Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path is the name.
std::string_view NameOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }
// A fraction from 0 to below 1 in steps of 1/of, taken from the path and not from a random
// generator: the number 30 with 12 steps gives 6/12 = 0.5.
float Chance(std::string_view path, int of) {
  return static_cast<float>(NumberOfName(path) % static_cast<uint32_t>(of)) / static_cast<float>(of);
}

Object& AddPoint(Object& parent, std::string name, glm::vec3 place) {
  auto& point = Object::Create(std::move(name), &parent);
  point.SetLocalPosition(place);
  return point;
}

// A ring on the ground below the hero that the player controls.
void AddControlMark(Object& top) {
  auto& mark = AddPoint(top, "ControlMark", {});
  mark.SetActive(false);
  mark.SetLocalAngles({-90, 0, 0});  // flat, with -y ahead: the mark of the weapon's range lies there
  // After the turn, local z points up, so the ring floats 0.02 above the ground.
  AddPoint(mark, "Ring", {0, 0, 0.02f}).Add<HeroMark>();
}

// The animator belongs to a hero's model, but to the top of all others.
Keep<Object> MakeCharacter(const std::string& path, Layer layer, Tag tag) {
  bool isHero = tag == Tag::Player;
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->SetTag(tag);
  auto& collider = top->Add<CapsuleCollider>();
  // Half the height, so that the capsule stands on the object's origin.
  collider.center = {0, 0.9f, 0};
  collider.radius = 0.4f;
  collider.height = 1.8f;
  top->Add<RigidBody>();
  if (isHero) AddControlMark(*top);
  AddPoint(*top, "ShieldRoot", {0, 0.9f, 0});
  auto& root = AddPoint(*top, "CharacterRoot", {});
  auto& model = AddPoint(root, "Model", {});
  AddPoint(root, "Shadow", {}).Add<BlobShadow>();
  (isHero ? model : *top).Add<Animator>();
  // The two heights add up to 1.8, the top of the capsule.
  AddPoint(AddPoint(model, "Bip001", {0, 0.8f, 0}), "Bip001 HeadNub", {0, 1, 0});
  AddPoint(model, "ShootPoint", {0, 0.7f, 0.5f});

  // The figure has an object of its own below the model, so it can be scaled without moving
  // ShootPoint or the bones' points.
  auto& body = AddPoint(model, "Body", {});
  auto& figure = body.Add<Figure>();
  figure.look = path;
  auto& hand = AddPoint(body, "fc_weapon_root", {0.4f, 0.6f, 0.2f});
  // The figure keeps plain pointers to its hand and head; both are children of its own object.
  figure.hand = &hand;
  figure.head = &AddPoint(body, "HatRoot", {0, 1.7f, 0});
  for (auto* weapon : {"sword", "staff", "gun", "blunt"}) AddPoint(hand, weapon, {});
  // Comes after the parts above, so that it reaches them too.
  top->SetLayerOfAll(layer);
  return top;
}

Keep<Object> MakeHero(const std::string& path) {
  auto hero = MakeCharacter(path, Layer::Player, Tag::Player);
  hero->Add<OutlineColorChanger>()._renderers.emplace_back(hero->GetInChildren<Figure>(true));
  return hero;
}
// Smaller than any enemy.
Keep<Object> MakePet(const std::string& path) {
  auto pet = MakeCharacter(path, Layer::Pet, Tag::Pet);
  // Scales only what is seen: the collider and the other points keep their size. The shadow isn't
  // below the figure, so it has to be shrunk by itself.
  pet->GetInChildren<Figure>(true)->Host().SetLocalScale(0.6f);
  pet->GetInChildren<BlobShadow>(true)->radius *= 0.6f;
  return pet;
}
// A boss is taller than bars hang by themselves, so its model names a place above the crown.
Keep<Object> MakeMonster(const std::string& path) {
  auto monster = MakeCharacter(path, Layer::Enemy, Tag::Enemy);
  // The figure's look is this same path, so the crown asked for here is the one it has.
  if (FigureLook::Of(path).Head == Headwear::Crown)
    AddPoint(*monster->Find("CharacterRoot"), "AUTO_HEAD", {0, 2.7f, 0});
  return monster;
}

Keep<Object> MakeProp(const std::string& path, PropKind kind, glm::vec3 place) {
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  auto& prop = AddPoint(*top, "Model", place).Add<Prop>();
  prop.kind = kind;
  // One of twelve hues, chosen by the whole path: the same name in another folder may get another
  // colour.
  prop.color = ColorOfHue(Chance(path, 12), 0.35f, 0.95f);
  return top;
}

Keep<Object> MakeWeapon(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  constexpr std::pair<std::string_view, PropKind> kinds[] = {
      {"staff", PropKind::Staff},  {"book", PropKind::Book},     {"gun", PropKind::Gun},
      {"blunt", PropKind::Hammer}, {"hammer", PropKind::Hammer}, {"sword", PropKind::Sword}};
  auto kind = PropKind::Sword;
  // There is no break, so the last matching entry wins, unlike with missiles: "hammer_gun" matches
  // Gun and then Hammer, and is a Hammer. A name without any of the words stays a Sword.
  for (auto& [word, its] : kinds)
    if (name.find(word) != name.npos) kind = its;
  // Books float beside their owner.
  auto weapon = MakeProp(path, kind, kind == PropKind::Book ? glm::vec3(0.55f, 0.95f, 0.3f) : glm::vec3(0));
  // Hangs on the top object and not on the model, so a book's offset doesn't move it.
  AddPoint(*weapon, "ShootPoint", {0, 0.1f, 0.8f});
  return weapon;
}

Keep<Object> MakeHat(const std::string& path) { return MakeProp(path, PropKind::Hat, {}); }

// How a missile looks, and how far it reaches. The first word that its name has counts.
struct MissileLook {
  // In lower case, since it is searched for in the lowered name.
  std::string_view word;
  MissileKind kind;
  float radius;
};
// The order decides: "meteor_blast" is a Blast of 0.8, because "blast" stands before "meteor". The
// empty word at the end is found in every name, so the search in MakeMissile has a result it can
// use unchecked; it must stay there and stay last.
constexpr MissileLook missileLooks[] = {
    {"slash", MissileKind::Swipe, 0.8f}, {"wave", MissileKind::Swipe, 0.7f},
    {"blow", MissileKind::Swipe, 0.8f},  {"bite", MissileKind::Swipe, 0.5f},
    {"quake", MissileKind::Blast, 1.6f}, {"circle", MissileKind::Blast, 1.5f},
    {"flare", MissileKind::Blast, 2},    {"search", MissileKind::Blast, 5},
    {"slam", MissileKind::Blast, 1.5f},  {"burst", MissileKind::Blast, 1.2f},
    {"blast", MissileKind::Blast, 0.8f}, {"splash", MissileKind::Blast, 0.7f},
    {"comet", MissileKind::Shot, 0.7f},  {"rain", MissileKind::Shot, 0.9f},
    {"meteor", MissileKind::Shot, 0.9f}, {"relicbolt", MissileKind::Shot, 0.6f},
    {"", MissileKind::Shot, 0.3f}};

// The signs by which the great blasts of tag skills are told apart.
constexpr std::pair<std::string_view, std::string_view> missileEmblems[] = {
    {"bell", "Bell"},      {"oven", "Food"}, {"camp", "Map"},  {"web", "Spiral"},
    {"spotlight", "Star"}, {"snow", "Drop"}, {"flag", "Flag"}, {"flare", "Flame"}};

Keep<Object> MakeMissile(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  auto& look =
      *std::ranges::find_if(missileLooks, [&](auto& each) { return name.find(each.word) != name.npos; });
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->SetLayer(Layer::Missile);
  top->SetTag(Tag::Missile);
  auto& collider = top->Add<SphereCollider>();
  collider.isTrigger = true;
  // Collider and body get the same radius, so that the picture grows with the reach.
  collider.radius = look.radius;
  auto& body = AddPoint(*top, "Root", {}).Add<MissileBody>();
  body.kind = look.kind;
  body.radius = look.radius;
  // The first matching sign stays: "spotlight_flare" gets the Star. Any kind of missile may
  // receive one, but MissileBody draws it only for a hero's blast.
  for (auto& [word, sign] : missileEmblems)
    if (!body.emblem && name.find(word) != name.npos) body.emblem = FindBuiltinSprite(sign);
  return top;
}

// Finds the words anywhere and minds upper and lower case: "hit" is also found in "white", but not
// in "Hit".
bool Says(const std::string& name, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](auto word) { return name.find(word) != name.npos; });
}

// Red is for what hurts the heroes.
Color ColorOfEffect(const std::string& name) {
  // The first test that matches decides, so the order matters: "fx_mon_fire" is orange like fire,
  // not violet like other monster effects.
  if (Says(name, {"bite", "spit", "warning"})) return {1, 0.3f, 0.25f};
  if (Says(name, {"fire", "burn", "blast"})) return {1, 0.6f, 0.2f};
  if (Says(name, {"poison", "heal"})) return {0.5f, 0.95f, 0.4f};
  if (Says(name, {"_mon_"})) return {0.7f, 0.4f, 0.95f};
  if (Says(name, {"slash", "blunt", "bullet", "spark", "lightning", "hit"})) return {1, 0.88f, 0.45f};
  // Six hues from 0.45 to 0.45 + 0.3 * 5/6 = 0.7, which keeps unknown effects between green and
  // blue and away from red.
  return ColorOfHue(0.45f + 0.3f * Chance(name, 6), 0.6f, 1);
}

// Few and small, and mostly behind the figures, which must stay in sight.
Keep<Object> MakeEffect(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  auto& sparks = top->Add<ParticleSystem>();
  sparks.startColor = ColorOfEffect(name);
  sparks.otherColor = Lerp(sparks.startColor, Color::white, 0.5f);
  sparks.sprite = FindBuiltinSprite("Star");
  sparks.startRotation = {0, 1.2f};
  // Asks the path in its own case, because the name has lost its folders and is in lower case.
  bool isState = Says(path, {"/State/"});
  sparks.sortingOrder = isState || Says(ToLower(path), {"hit"}) ? 0 : -10;
  // Tested before the short effects, so a name with both "buff" and "hit" lasts. This branch
  // returns early and leaves duration, lifetime and drag as the particle system has them.
  if (isState || Says(name, {"buff", "aura", "loop", "shield", "fire", "charge"})) {  // lasts
    sparks.loops = true;
    sparks.rate = 10;
    if (isState) sparks.burst = 3;  // seen at once: each shot may renew it
    sparks.shape = ParticleShape::Ground;
    sparks.radius = 0.6f;
    sparks.startSpeed = {0, 0.1f};
    sparks.force = {0, 2, 0};
    sparks.startSize = {0.14f, 0.26f};
    return top;
  }
  sparks.duration = 0.3f;
  // No steady stream: the six sparks of the burst are all there is.
  sparks.rate = 0;
  sparks.burst = 6;
  sparks.shape = ParticleShape::Ball;
  sparks.startLifetime = {0.18f, 0.34f};
  sparks.startSpeed = {3, 5};
  sparks.startSize = {0.18f, 0.34f};
  sparks.drag = 4;
  // Dust replaces some of the settings for sparks above; duration, rate and drag stay as set
  // there.
  if (Says(name, {"dust", "smoke", "run", "walk", "dash", "_die", "spawn"})) {
    bool isStep = Says(name, {"run", "walk"});
    // Monsters' dust keeps the colour of its effect; all other dust is pale and mostly
    // transparent.
    if (!Says(name, {"_mon_"})) sparks.startColor = sparks.otherColor = {0.95f, 0.92f, 0.85f, 0.35f};
    sparks.sprite = FindBuiltinSprite("Circle");
    sparks.shape = ParticleShape::Ground;
    sparks.burst = isStep ? 2 : 7;
    sparks.startLifetime = {0.3f, 0.45f};
    sparks.startSpeed = isStep ? glm::vec2(0.3f, 0.8f) : glm::vec2(2, 3.5f);
    sparks.startSize = isStep ? glm::vec2(0.2f, 0.3f) : glm::vec2(0.3f, 0.55f);
  }
  return top;
}

// The component that plays it belongs to a layer above.
Keep<Object> MakePortraitFigure(const std::string& path) {
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->Add<Rectangle>().SetSize({900, 1500});
  auto& figure = Object::Create("Skeleton", top.Get()).Add<SkeletonGraphic>();
  // GetOrAdd, since the graphic may already have brought a rectangle along.
  figure.GetOrAdd<Rectangle>().Stretch();
  figure.skeleton = path;
  figure.raycastTarget = false;
  // Found by name at run time, as this layer can't include its header. Without such a class the
  // figure is made without it.
  if (auto* view = ComponentClass::Find("UICharacterSpineView")) top->Add(*view);
  return top;
}

// The value is never read: initialising it runs the registrations. They go in order, and && stops
// at the first that returns false. Folders within folders have entries of their own, since what
// lies in them needs another maker.
[[maybe_unused]] const bool plainModelsRegistered =
    RegisterPlainFolder("Spine/Character/Prefab/", &MakePortraitFigure) &&
    RegisterPlainFolder("SingleAssets/Character/", &MakeHero) &&
    RegisterPlainFolder("SingleAssets/Pet/", &MakePet) && RegisterPlainFolder("Monster/", &MakeMonster) &&
    RegisterPlainFolder("SingleAssets/EquipWeapon/", &MakeWeapon) &&
    RegisterPlainFolder("EquipHat/", &MakeHat) && RegisterPlainFolder("Effect/", &MakeEffect) &&
    RegisterPlainFolder("Effect/Missile/", &MakeMissile) &&
    RegisterPlainFolder("Effect/Missile/PC/", &MakeEffect);  // what goes with the heroes' missiles

}  // namespace
}  // namespace Korvane
