#include "engine/anim/animator.h"
#include "engine/core/text.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite_renderer.h"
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

std::string_view NameOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }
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
  auto& ring = AddPoint(mark, "Ring", {0, 0, 0.02f});
  ring.SetLocalAngles({180, 0, 0});
  auto& sprite = ring.Add<SpriteRenderer>();
  sprite.sprite = FindBuiltinSprite("Ring");
  sprite.color = {0.55f, 0.95f, 1, 0.8f};
  sprite.sortingOrder = -90;
}

// The animator belongs to a hero's model, but to the top of all others.
Keep<Object> MakeCharacter(const std::string& path, Layer layer, Tag tag) {
  bool isHero = tag == Tag::Player;
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->SetTag(tag);
  auto& collider = top->Add<CapsuleCollider>();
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
  AddPoint(AddPoint(model, "Bip001", {0, 0.8f, 0}), "Bip001 HeadNub", {0, 1, 0});
  AddPoint(model, "ShootPoint", {0, 0.7f, 0.5f});

  auto& body = AddPoint(model, "Body", {});
  auto& figure = body.Add<Figure>();
  figure.look = path;
  auto& hand = AddPoint(body, "fc_weapon_root", {0.4f, 0.6f, 0.2f});
  figure.hand = &hand;
  figure.head = &AddPoint(body, "HatRoot", {0, 1.7f, 0});
  for (auto* weapon : {"sword", "staff", "gun", "blunt"}) AddPoint(hand, weapon, {});
  top->SetLayerOfAll(layer);
  return top;
}

Keep<Object> MakeHero(const std::string& path) { return MakeCharacter(path, Layer::Player, Tag::Player); }
Keep<Object> MakePet(const std::string& path) { return MakeCharacter(path, Layer::Pet, Tag::Pet); }
Keep<Object> MakeMonster(const std::string& path) { return MakeCharacter(path, Layer::Enemy, Tag::Enemy); }

Keep<Object> MakeProp(const std::string& path, PropKind kind, glm::vec3 place) {
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  auto& prop = AddPoint(*top, "Model", place).Add<Prop>();
  prop.kind = kind;
  prop.color = ColorOfHue(Chance(path, 12), 0.35f, 0.95f);
  return top;
}

Keep<Object> MakeWeapon(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  constexpr std::pair<std::string_view, PropKind> kinds[] = {
      {"staff", PropKind::Staff},  {"book", PropKind::Book},     {"gun", PropKind::Gun},
      {"blunt", PropKind::Hammer}, {"hammer", PropKind::Hammer}, {"sword", PropKind::Sword}};
  auto kind = PropKind::Sword;
  for (auto& [word, its] : kinds)
    if (name.find(word) != name.npos) kind = its;
  // Books float beside their owner.
  auto weapon = MakeProp(path, kind, kind == PropKind::Book ? glm::vec3(0.55f, 0.95f, 0.3f) : glm::vec3(0));
  AddPoint(*weapon, "ShootPoint", {0, 0.1f, 0.8f});
  return weapon;
}

Keep<Object> MakeHat(const std::string& path) { return MakeProp(path, PropKind::Hat, {}); }

// How a missile looks, and how far it reaches. The first word that its name has counts.
enum class MissileKind { Shot, Swipe, Blast };
struct MissileLook {
  std::string_view word;
  MissileKind kind;
  float radius;
};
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

// A sign of the engine's, so many units across, flat on the ground.
void AddGroundSign(Object& parent, std::string_view sign, float size, Color color) {
  auto& picture = AddPoint(parent, "Sign", {}).Add<SpriteRenderer>();
  picture.sprite = FindBuiltinSprite(sign);
  picture.color = color;
  picture.Host().SetLocalAngles({90, 0, 0});
  picture.Host().SetLocalScale(size * 100 / picture.sprite->Size.x);
}

Keep<Object> MakeMissile(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  auto& look =
      *std::ranges::find_if(missileLooks, [&](auto& each) { return name.find(each.word) != name.npos; });
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->SetLayer(Layer::Missile);
  top->SetTag(Tag::Missile);
  auto& collider = top->Add<SphereCollider>();
  collider.isTrigger = true;
  collider.radius = look.radius;
  auto& root = AddPoint(*top, "Root", {});
  auto color = ColorOfHue(Chance(path, 12), 0.5f, 1);
  if (look.kind == MissileKind::Swipe) {
    AddGroundSign(root, "Slash", look.radius * 2.6f, color);
    return top;
  }
  if (look.kind == MissileKind::Blast) {
    AddGroundSign(root, "Ring", look.radius * 2.4f, color.WithAlpha(0.8f));
    AddGroundSign(root, "Glow", look.radius * 2.8f, color.WithAlpha(0.5f));
    return top;
  }
  auto& trail = root.Add<TrailRenderer>();
  trail.width = look.radius;
  trail.time = 0.18f;
  trail.color = color.WithAlpha(0.7f);
  trail.endColor = color.WithAlpha(0);
  auto& orb = root.Add<Prop>();
  orb.kind = PropKind::Orb;
  orb.color = color;
  root.SetLocalScale(std::max(1.0f, look.radius / 0.4f));
  return top;
}

bool Says(const std::string& name, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [&](auto word) { return name.find(word) != name.npos; });
}

Keep<Object> MakeEffect(const std::string& path) {
  auto name = ToLower(std::string(NameOf(path)));
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  auto& sparks = top->Add<ParticleSystem>();
  sparks.startColor = ColorOfHue(Chance(name, 12), 0.55f, 1);
  sparks.otherColor = Color::white;
  sparks.onlyAdds = true;
  if (Says(name, {"buff", "aura", "loop", "shield", "fire", "charge"})) {  // lasts
    sparks.loops = true;
    sparks.shape = ParticleShape::Ground;
    sparks.radius = 0.6f;
    sparks.startSpeed = {0, 0.1f};
    sparks.force = {0, 2, 0};
    sparks.startSize = {0.12f, 0.24f};
    return top;
  }
  if (Says(name, {"dust", "smoke", "run"})) {
    sparks.onlyAdds = false;
    sparks.startColor = sparks.otherColor = {0.95f, 0.92f, 0.85f, 0.6f};
  }
  sparks.duration = 0.3f;
  sparks.rate = 0;
  sparks.burst = 14;
  sparks.shape = ParticleShape::Ball;
  sparks.startLifetime = {0.25f, 0.55f};
  sparks.startSpeed = {1.5f, 4};
  sparks.startSize = {0.15f, 0.45f};
  sparks.drag = 3;
  return top;
}

// The component that plays it belongs to a layer above.
Keep<Object> MakePortraitFigure(const std::string& path) {
  auto top = Object::CreateAsleep(std::string(NameOf(path)));
  top->Add<Rectangle>().SetSize({900, 1500});
  auto& figure = Object::Create("Skeleton", top.Get()).Add<SkeletonGraphic>();
  figure.GetOrAdd<Rectangle>().Stretch();
  figure.skeleton = path;
  figure.raycastTarget = false;
  if (auto* view = ComponentClass::Find("UICharacterSpineView")) top->Add(*view);
  return top;
}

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
