/*
 * Paints small signs by computing the ink at one point at a time, and finds such a painting by its
 * name. A painting starts with a new Pen, measures how far the point is from some shapes, and lays
 * them on with Add, later layers over earlier ones. Distances are below zero inside a shape, so
 * min joins shapes, max keeps their overlap and Cut takes one out of another. Subtracting a number
 * swells a shape, adding one shrinks it, and abs(distance) - 5 turns an outline into a band 10
 * wide. No state is kept between calls.
 */
#include "engine/draw/builtin_signs.h"

namespace engine {
namespace {

using namespace shapes;

// Signs are described in a square from -48 to 48.
constexpr float unit = signSize / 96;
// The scale goes into the ink here, since the paintings work in the 96-wide square: for a signSize
// of 192, one step of the square is 2.
Ink Pen() { return {.sharpness = unit}; }

// Joins shapes as std::min does, without the braces. For distances 5, -2 and 7 the result is -2:
// the point is inside the second shape and so inside the whole.
template <class... More>
float Any(float first, More... more) {
  // The casts bring the distances to one type, which std::min needs for a braced list.
  return std::min({first, static_cast<float>(more)...});
}
// Folds the left half onto the right, so one shape at x = 17 also shows at x = -17. Shapes must be
// described on the right, as no point with a negative x comes out of here.
vec2 Mirrored(vec2 p) { return {std::abs(p.x), p.y}; }
// Turns a shape counterclockwise.
vec2 Turned(vec2 p, float degrees) {
  // The point is turned clockwise, which makes the shape appear turned the other way. With 90
  // degrees the point (-1, 0) becomes (0, 1), so what is described at the top shows on the left.
  float angle = glm::radians(degrees);
  return {p.x * std::cos(angle) + p.y * std::sin(angle), p.y * std::cos(angle) - p.x * std::sin(angle)};
}

// The painting is a plain function pointer, so a lambda in the table must not capture anything.
// That also lets the whole table be constexpr.
struct Sign {
  std::string_view name;
  Ink (*paint)(vec2);
};

// In these coordinates y grows upward: the tip of "Up" is at y = 18 and its ends are at -14. Names
// should stay unique, because FindSign stops at the first match.
constexpr Sign signs[] = {
    {"Circle", [](vec2 p) { return Pen().Add(Circle(p, {0, 0}, 47), 1); }},
    {"Ring", [](vec2 p) { return Pen().Add(std::abs(Circle(p, {0, 0}, 42)) - 5, 1); }},
    {"Star",
     [](vec2 p) {
       // The first star is larger and sits a little lower, so it stays visible as a rim around the
       // second. The numbers subtracted round the points as well as swelling the star.
       return Pen()
           .Add(Star(p - vec2(0, -2), 5, 40, 19) - 6, 0.78f)
           .Add(Star(p - vec2(0, -1), 5, 37, 18) - 3, 1);
     }},
    {"Heart",
     [](vec2 p) {
       // Just the right half is described. The polygon reaches over to x = -1, so that points on
       // the fold line lie inside it and not on an edge, which would show as a seam.
       p.x = std::abs(p.x);
       return Pen().Add(
           std::min(Circle(p, {20, 14}, 24), Polygon(p, {{0, 24}, {37, -3}, {0, -42}, {-1, -42}})), 1);
     }},
    {"Coin",
     [](vec2 p) {
       // Each disc covers the middle of the one before and leaves a ring of it. Small shifts make
       // the rings uneven: the disc of radius 42 sits 1 higher than the one of 45, so the outer
       // rim is 2 wide at the top and 4 at the bottom.
       return Pen()
           .Add(Circle(p, {0, 0}, 45), 0.72f)
           .Add(Circle(p, {0, 1}, 42), 1)
           .Add(Circle(p, {0, 0}, 32), 0.78f)
           .Add(Circle(p, {0, -1.5f}, 30), 0.90f)
           .Add(Star(p, 4, 22, 8) - 2, 1);
     }},
    {"Gem",
     [](vec2 p) {
       return Pen()
           .Add(Polygon(p, {{-24, 34}, {24, 34}, {42, 10}, {0, -40}, {-42, 10}}) - 4, 0.70f)
           .Add(Polygon(p, {{-24, 34}, {0, 34}, {-15, 10}, {-42, 10}}) + 0.5f, 1)
           .Add(Polygon(p, {{0, 34}, {24, 34}, {42, 10}, {15, 10}}) + 0.5f, 0.84f)
           .Add(Polygon(p, {{0, 34}, {15, 10}, {-15, 10}}) + 0.5f, 0.93f)
           .Add(Polygon(p, {{-42, 10}, {-15, 10}, {0, -40}}) + 0.5f, 0.88f)
           .Add(Polygon(p, {{-15, 10}, {15, 10}, {0, -40}}) + 0.5f, 0.97f)
           .Add(Polygon(p, {{15, 10}, {42, 10}, {0, -40}}) + 0.5f, 0.78f);
     }},
    {"Lock",
     [](vec2 p) {
       // The second term is below zero above y = 12, so max keeps the upper half of the ring. The
       // ring is 10 thick, as are the two lines that lead its ends straight down into the body.
       float shackle = std::max(std::abs(Circle(p, {0, 12}, 20)) - 5, -(p.y - 12));
       shackle =
           std::min(shackle, std::min(Line(p, {-20, 12}, {-20, 0}, 10), Line(p, {20, 12}, {20, 0}, 10)));
       float hole = std::min(Circle(p, {0, -14}, 7), Line(p, {0, -14}, {0, -26}, 6));
       // The keyhole is cut from the body before the shackle is joined to it, so it can't bite
       // into the shackle.
       return Pen().Add(std::min(shackle, Cut(Slab(p, {0, -18}, {33, 24}, 8), hole)), 1);
     }},
    {"Gear",
     [](vec2 p) {
       // Folds the circle into one of eight sectors of 45 degrees around angle 0: a point at 100
       // degrees is nearest to sector 2 and moves to 100 - 90 = 10. The one tooth described on the
       // right thus appears eight times.
       float angle = std::atan2(p.y, p.x), sector = glm::two_pi<float>() / 8;
       angle -= sector * std::round(angle / sector);
       vec2 folded = vec2(std::cos(angle), std::sin(angle)) * glm::length(p);
       float body = std::min(Circle(p, {0, 0}, 33), Slab(folded, {34, 0}, {10, 8}, 3));
       return Pen().Add(Cut(body, Circle(p, {0, 0}, 14)), 1);
     }},
    {"Check",
     [](vec2 p) {
       return Pen().Add(std::min(Line(p, {-32, 0}, {-10, -24}, 14), Line(p, {-10, -24}, {34, 26}, 14)), 1);
     }},
    {"Cross",
     [](vec2 p) {
       return Pen().Add(std::min(Line(p, {-28, -28}, {28, 28}, 14), Line(p, {-28, 28}, {28, -28}, 14)), 1);
     }},
    {"Plus",
     [](vec2 p) {
       return Pen().Add(std::min(Line(p, {-32, 0}, {32, 0}, 15), Line(p, {0, -32}, {0, 32}, 15)), 1);
     }},
    {"Minus", [](vec2 p) { return Pen().Add(Line(p, {-32, 0}, {32, 0}, 15), 1); }},
    {"Arrow",
     [](vec2 p) {
       return Pen().Add(std::min(Line(p, {-14, 32}, {18, 0}, 15), Line(p, {18, 0}, {-14, -32}, 15)), 1);
     }},
    {"Menu",
     [](vec2 p) {
       return Pen().Add(std::min({Line(p, {-30, 24}, {30, 24}, 12), Line(p, {-30, 0}, {30, 0}, 12),
                                  Line(p, {-30, -24}, {30, -24}, 12)}),
                        1);
     }},
    {"Bell",
     [](vec2 p) {
       float bell =
           std::min(Circle(p, {0, 12}, 24), Polygon(p, {{-24, 12}, {24, 12}, {32, -20}, {-32, -20}}) - 3);
       // The clapper is a disc without its part above y = -26. The bell ends at -20 - 3 = -23,
       // which leaves a gap of 3 between them.
       return Pen().Add(std::min({bell, Circle(p, {0, 38}, 6), Cut(Circle(p, {0, -28}, 11), -26 - p.y)}), 1);
     }},
    {"Mail",
     [](vec2 p) {
       // The flap lies within the envelope, so joining the two by min would hide it. It has to be
       // a layer of its own.
       float flap = std::min(Line(p, {-38, 24}, {0, -4}, 5), Line(p, {38, 24}, {0, -4}, 5));
       return Pen().Add(Slab(p, {0, 0}, {42, 30}, 7), 1).Add(flap, 0.55f);
     }},
    {"Bag",
     [](vec2 p) {
       // Keeps the part of the ring above y = 18. The bag's swollen top edge reaches y = 22 and so
       // covers the cut ends.
       float handle = std::max(std::abs(Circle(p, {0, 20}, 16)) - 4, -(p.y - 18));
       return Pen()
           .Add(std::min(handle, Polygon(p, {{-32, 18}, {32, 18}, {38, -36}, {-38, -36}}) - 4), 1)
           .Add(std::min(Circle(p, {-16, 8}, 4), Circle(p, {16, 8}, 4)), 0.55f);
     }},
    {"Sword",
     [](vec2 p) {
       // The same turn as Turned(p, -45), with 0.7071 for the sine and cosine: the blade's tip
       // points to the upper right. Turning also makes room, as the tip at (0, 54) lands near (38,
       // 38), inside the square.
       vec2 turned{(p.x - p.y) * 0.7071f, (p.x + p.y) * 0.7071f};
       float blade = Polygon(turned, {{-7, -18}, {7, -18}, {7, 42}, {0, 54}, {-7, 42}}) - 1;
       return Pen()
           .Add(blade, 1)
           .Add(Polygon(turned, {{0, -18}, {7, -18}, {7, 42}, {0, 54}}), 0.78f)
           .Add(std::min(Slab(turned, {0, -22}, {20, 5}, 3), Line(turned, {0, -24}, {0, -46}, 9)), 0.68f);
     }},
    {"Shield",
     [](vec2 p) {
       // Two wide circles overlap in a pointed shape, and the last term cuts it flat at y = 34.
       // Adding 6 to the result shrinks it, which leaves a rim, and -p.x then limits the last
       // layer to the right half.
       auto shape = [](vec2 at) {
         return std::max(Circle(at, {-24, 10}, 62), std::max(Circle(at, {24, 10}, 62), at.y - 34));
       };
       return Pen().Add(shape(p), 0.72f).Add(shape(p) + 6, 1).Add(std::max(shape(p) + 6, -p.x), 0.86f);
     }},
    {"Home",
     [](vec2 p) {
       float house = std::min(Polygon(p, {{0, 36}, {40, 2}, {-40, 2}}) - 4, Slab(p, {0, -16}, {28, 22}, 4));
       return Pen().Add(Cut(house, Slab(p, {0, -26}, {9, 14}, 2)), 1);
     }},
    {"Person",
     [](vec2 p) {
       // The shoulders are the upper half of a disc: -42 - p.y is above zero below the disc's
       // middle, and max drops that part.
       return Pen().Add(std::min(Circle(p, {0, 20}, 19), std::max(Circle(p, {0, -42}, 38), -42 - p.y)), 1);
     }},
    {"Clock",
     [](vec2 p) {
       float hands = std::min(Line(p, {0, 0}, {0, 24}, 8), Line(p, {0, 0}, {16, -10}, 8));
       return Pen().Add(std::min(std::abs(Circle(p, {0, 0}, 38)) - 5, hands), 1);
     }},
    {"Search",
     [](vec2 p) {
       return Pen().Add(std::min(std::abs(Circle(p, {-8, 8}, 25)) - 5, Line(p, {12, -12}, {34, -34}, 13)), 1);
     }},
    // ── Commands ──
    {"Back",
     [](vec2 p) {
       return Pen().Add(Any(Line(p, {14, 32}, {-18, 0}, 15), Line(p, {-18, 0}, {14, -32}, 15)), 1);
     }},
    {"Up",
     [](vec2 p) {
       return Pen().Add(Any(Line(p, {-32, -14}, {0, 18}, 15), Line(p, {0, 18}, {32, -14}, 15)), 1);
     }},
    {"Down",
     [](vec2 p) {
       return Pen().Add(Any(Line(p, {-32, 14}, {0, -18}, 15), Line(p, {0, -18}, {32, 14}, 15)), 1);
     }},
    {"Play", [](vec2 p) { return Pen().Add(Polygon(p, {{-20, 30}, {30, 0}, {-20, -30}}) - 6, 1); }},
    {"Pause", [](vec2 p) { return Pen().Add(Slab(Mirrored(p), {17, 0}, {9, 34}, 5), 1); }},
    {"Skip",
     [](vec2 p) {
       return Pen().Add(
           Any(Polygon(p, {{-36, 26}, {0, 0}, {-36, -26}}) - 4, Polygon(p, {{2, 26}, {38, 0}, {2, -26}}) - 4),
           1);
     }},
    {"Refresh",
     [](vec2 p) {
       // The wedge opens the ring between about 4 and 45 degrees, where the arrowhead goes. Its
       // far corners must lie well outside the ring's outer radius of 36, or a piece of the ring
       // would remain.
       float arc = Cut(std::abs(Circle(p, {0, 0}, 30)) - 6, Polygon(p, {{0, 0}, {60, 60}, {60, 4}}));
       return Pen().Add(Any(arc, Polygon(p, {{10, 8}, {44, 8}, {34, 40}}) - 2), 1);
     }},
    {"Swap",
     [](vec2 p) {
       // A half turn moves lower points to the upper half. The arrow to the right at y = 15 so
       // returns at y = -15 pointing left, which a mirrored y alone would not do.
       if (p.y < 0) p = -p;
       return Pen().Add(Any(Line(p, {-34, 15}, {20, 15}, 11), Polygon(p, {{16, 34}, {40, 15}, {16, 2}}) - 2),
                        1);
     }},
    {"Sort",
     [](vec2 p) {
       return Pen().Add(Any(Line(p, {-32, 24}, {32, 24}, 12), Line(p, {-32, 0}, {12, 0}, 12),
                            Line(p, {-32, -24}, {-8, -24}, 12)),
                        1);
     }},
    {"Filter",
     [](vec2 p) {
       return Pen().Add(Polygon(p, {{-36, 34}, {36, 34}, {8, -2}, {8, -28}, {-8, -38}, {-8, -2}}) - 4, 1);
     }},
    {"Trash",
     [](vec2 p) {
       float can = Any(Polygon(p, {{-28, 18}, {28, 18}, {22, -38}, {-22, -38}}) - 4,
                       Line(p, {-36, 30}, {36, 30}, 8), Line(p, {-10, 38}, {10, 38}, 8));
       // One slanted line on the folded point cuts two slots, which lean towards each other at the
       // bottom.
       return Pen().Add(Cut(can, Line(Mirrored(p), {9, 8}, {8, -28}, 6)), 1);
     }},
    {"Pencil",
     [](vec2 p) {
       // From here on p is the turned point, so the pencil is described upright with its tip at
       // the bottom, and the tip shows at the lower left.
       p = Turned(p, -45);
       return Pen()
           .Add(Any(Slab(p, {0, 8}, {10, 26}), Polygon(p, {{-10, -22}, {10, -22}, {0, -44}})), 1)
           .Add(Slab(p, {0, 38}, {10, 6}, 3), 0.72f);
     }},
    {"Grid", [](vec2 p) { return Pen().Add(Slab(glm::abs(p), {20, 20}, {14, 14}, 5), 1); }},
    {"Eye",
     [](vec2 p) {
       // The overlap of two circles of radius 50, moved 26 up and down, is a lens from y = -24 to
       // 24.
       float lid = std::max(Circle(p, {0, -26}, 50), Circle(p, {0, 26}, 50));
       // The inner Cut makes a ring from radius 9 to 17. Taking that ring out of the lens leaves
       // the pupil standing in the middle.
       return Pen().Add(Cut(lid, Cut(Circle(p, {0, 0}, 17), Circle(p, {0, 0}, 9))), 1);
     }},
    {"Hand",
     [](vec2 p) {
       float fingers =
           Any(Line(p, {-8, 0}, {-8, 36}, 13), Line(p, {7, 0}, {7, 14}, 13), Line(p, {21, -4}, {21, 8}, 12));
       return Pen().Add(Any(fingers, Slab(p, {7, -20}, {22, 20}, 12), Line(p, {-28, -6}, {-8, -26}, 13)), 1);
     }},
    {"Exit",
     [](vec2 p) {
       // The first slab hollows the frame, the second opens its right side between y = -18 and 18
       // so that the arrow can pass through.
       float frame = Cut(Slab(p, {-12, 0}, {26, 40}, 7),
                         Any(Slab(p, {-10, 0}, {17, 31}, 3), Slab(p, {16, 0}, {12, 18})));
       return Pen().Add(
           Any(frame, Line(p, {-4, 0}, {28, 0}, 10), Polygon(p, {{24, 16}, {42, 0}, {24, -16}}) - 2), 1);
     }},
    {"Sound",
     [](vec2 p) {
       // The last term keeps points where |y| is less than x - 4, a wedge that opens to the right
       // and makes arcs of the rings. The point (20, 10) gives 10 - 16 = -6 and stays, (20, 20)
       // gives 4 and goes.
       float waves = std::max(Any(std::abs(Circle(p, {2, 0}, 20)) - 4, std::abs(Circle(p, {2, 0}, 35)) - 4),
                              std::abs(p.y) - (p.x - 4));
       return Pen().Add(
           Any(Polygon(p, {{-38, 11}, {-24, 11}, {-6, 28}, {-6, -28}, {-24, -11}, {-38, -11}}) - 3, waves),
           1);
     }},
    {"Mute",
     [](vec2 p) {
       // The loudspeaker below has the same corners as the one in "Sound". Change both together,
       // or it will jump when one sign takes the other's place.
       float cross = Any(Line(p, {12, 12}, {36, -12}, 9), Line(p, {12, -12}, {36, 12}, 9));
       return Pen().Add(
           Any(Polygon(p, {{-38, 11}, {-24, 11}, {-6, 28}, {-6, -28}, {-24, -11}, {-38, -11}}) - 3, cross),
           1);
     }},
    {"Music",
     [](vec2 p) {
       return Pen().Add(
           Any(Circle(p, {-20, -26}, 12), Circle(p, {22, -18}, 12), Line(p, {-11, -26}, {-11, 28}, 7),
               Line(p, {31, -18}, {31, 36}, 7), Line(p, {-11, 26}, {31, 34}, 14)),
           1);
     }},

    // ── Notes ──
    {"Question",
     [](vec2 p) {
       // The slab covers x from -80 to 0 and y from -62 to 18, and so removes the lower left
       // quarter of the ring. The ring's open end is at (0, 0), where the stem begins.
       float bow = Cut(std::abs(Circle(p, {0, 18}, 18)) - 6, Slab(p, {-40, -22}, {40, 40}));
       return Pen().Add(Any(bow, Line(p, {0, 0}, {0, -12}, 12), Circle(p, {0, -32}, 8)), 1);
     }},
    {"Info", [](vec2 p) { return Pen().Add(Any(Circle(p, {0, 30}, 9), Line(p, {0, 8}, {0, -32}, 15)), 1); }},
    {"Warning",
     [](vec2 p) {
       float mark = Any(Line(p, {0, 14}, {0, -6}, 9), Circle(p, {0, -21}, 5.5f));
       return Pen().Add(Polygon(p, {{0, 32}, {36, -30}, {-36, -30}}) - 8, 1).Add(mark, 0.3f);
     }},
    {"New", [](vec2 p) { return Pen().Add(Any(Line(p, {0, 34}, {0, -4}, 15), Circle(p, {0, -28}, 9)), 1); }},
    {"Chat",
     [](vec2 p) {
       float bubble = Any(Slab(p, {0, 6}, {42, 30}, 18), Polygon(p, {{-24, -16}, {-2, -20}, {-26, -40}}) - 2);
       return Pen().Add(bubble, 1).Add(
           Any(Circle(p, {-18, 6}, 5), Circle(p, {0, 6}, 5), Circle(p, {18, 6}, 5)), 0.5f);
     }},
    {"Calendar",
     [](vec2 p) {
       // Folds around x = 0 and y = -12, so that one slab makes four days, at x = -12 and 12 and
       // at y = -3 and -21.
       float days = Slab(vec2(std::abs(p.x), std::abs(p.y + 12)), {12, 9}, {6, 5}, 2);
       return Pen()
           .Add(Any(Slab(p, {0, -2}, {38, 36}, 8), Line(Mirrored(p), {18, 40}, {18, 28}, 8)), 1)
           .Add(Line(p, {-30, 16}, {30, 16}, 5), 0.6f)
           .Add(days, 0.6f);
     }},
    {"Map",
     [](vec2 p) {
       // The corners at x = -14 and 14 are the folds of the paper. The second layer limits the
       // sheet to |x| below 14, so that number has to follow the corners.
       float sheet =
           Polygon(p,
                   {{-40, 30}, {-14, 36}, {14, 28}, {40, 36}, {40, -30}, {14, -36}, {-14, -28}, {-40, -36}}) -
           2;
       return Pen()
           .Add(sheet, 1)
           .Add(std::max(sheet, std::abs(p.x) - 14), 0.8f)
           .Add(Any(Line(p, {-22, -8}, {-4, 4}, 5), Line(p, {-4, 4}, {16, -6}, 5)), 0.5f)
           .Add(Circle(p, {20, 8}, 7), 0.45f);
     }},
    {"Flag",
     [](vec2 p) {
       return Pen()
           .Add(Line(p, {-24, 38}, {-24, -40}, 8), 0.75f)
           .Add(Polygon(p, {{-20, 36}, {34, 32}, {18, 14}, {34, -4}, {-20, -2}}) - 2, 1);
     }},
    {"Target",
     [](vec2 p) {
       // The distance from the middle serves both rings and the dot. The marks outside are
       // measured on a point folded in x and y, so two lines make four marks.
       float far = glm::length(p);
       return Pen().Add(Any(std::abs(far - 34) - 5, std::abs(far - 17) - 4, far - 6,
                            Line(glm::abs(p), {0, 34}, {0, 43}, 8), Line(glm::abs(p), {34, 0}, {43, 0}, 8)),
                        1);
     }},
    {"Hourglass",
     [](vec2 p) {
       float glass = Polygon(vec2(p.x, std::abs(p.y)), {{-24, 36}, {24, 36}, {4, 0}, {-4, 0}}) - 2;
       // The second layer is the sand, within the glass shrunk by 5. Above y = 0 the -99 drops out
       // of the max and p.y - 16 decides, which fills up to 16. Below, p.y + 14 decides and fills
       // from -14 down.
       return Pen()
           .Add(glass, 0.78f)
           .Add(std::max(glass + 5, std::max(p.y - 16, p.y > 0 ? -99.0f : p.y + 14)), 1)
           .Add(Line(vec2(p.x, std::abs(p.y)), {-28, 38}, {28, 38}, 10), 1);
     }},

    // ── Goods ──
    {"Gift",
     [](vec2 p) {
       // The loops reach down to y = 21.5 and the lid up to 24. As the box is painted after them,
       // it hides their lower ends.
       float bow = std::abs(Circle(Mirrored(p), {12, 34}, 9)) - 3.5f;
       return Pen()
           .Add(bow, 0.8f)
           .Add(Any(Slab(p, {0, -18}, {32, 24}, 5), Slab(p, {0, 14}, {38, 10}, 4)), 1)
           .Add(Line(p, {0, 24}, {0, -42}, 10), 0.7f)
           .Add(Line(p, {-32, 4}, {32, 4}, 2), 0.75f);
     }},
    {"Chest",
     [](vec2 p) {
       // The lid is a slab with very round corners. 6 - p.y keeps what is above y = 6, so its
       // lower corners don't show beside the body.
       float body = Any(Slab(p, {0, -16}, {40, 22}, 5), std::max(Slab(p, {0, 10}, {40, 26}, 22), 6 - p.y));
       return Pen()
           .Add(body, 0.85f)
           .Add(Slab(vec2(std::abs(p.x), p.y), {24, 0}, {4, 36}), 1)
           .Add(Line(p, {-40, 6}, {40, 6}, 4), 0.5f)
           .Add(Slab(p, {0, 2}, {9, 11}, 4), 1)
           .Add(Circle(p, {0, 1}, 4), 0.4f);
     }},
    {"Key",
     [](vec2 p) {
       p = Turned(p, 45);
       float grip = Cut(Circle(p, {0, 24}, 19), Circle(p, {0, 26}, 8));
       return Pen().Add(Any(grip, Line(p, {0, 8}, {0, -42}, 9), Line(p, {0, -40}, {14, -40}, 8),
                            Line(p, {0, -25}, {12, -25}, 8)),
                        1);
     }},
    {"Potion",
     [](vec2 p) {
       // The liquid is a smaller disc in the flask, cut level at y = -6. The 5 between the radii
       // 30 and 25 remains as glass.
       float flask = Any(Circle(p, {0, -12}, 30), Slab(p, {0, 22}, {10, 16}));
       return Pen()
           .Add(Any(flask, Slab(p, {0, 38}, {15, 5}, 3)), 0.8f)
           .Add(std::max(Circle(p, {0, -12}, 25), p.y + 6), 1)
           .Add(Circle(p, {-10, -20}, 4), 0.8f)
           .Add(Circle(p, {8, -14}, 3), 0.8f);
     }},
    {"Ticket",
     [](vec2 p) {
       p = Turned(p, -18);
       // The fold gives a notch at both ends of the card. It works on the turned point, so the
       // notches turn with the card.
       float card = Cut(Slab(p, {0, 0}, {42, 25}, 5), Circle(Mirrored(p), {42, 0}, 8));
       return Pen()
           .Add(card, 1)
           .Add(Line(p, {-18, 19}, {-18, -19}, 3), 0.6f)
           .Add(Star(p - vec2(10, 0), 5, 14, 6), 0.66f);
     }},
    {"Scroll",
     [](vec2 p) {
       return Pen()
           .Add(Slab(p, {0, 0}, {26, 34}), 1)
           .Add(Line(vec2(p.x, std::abs(p.y)), {-30, 34}, {30, 34}, 15), 0.76f)
           .Add(Any(Line(p, {-15, 14}, {15, 14}, 5), Line(p, {-15, 0}, {15, 0}, 5),
                    Line(p, {-15, -14}, {4, -14}, 5)),
                0.55f);
     }},
    {"Crown",
     [](vec2 p) {
       float crown = Polygon(p, {{-36, 20}, {-18, 2}, {0, 32}, {18, 2}, {36, 20}, {30, -22}, {-30, -22}}) - 3;
       return Pen()
           .Add(Any(crown, Circle(Mirrored(p), {36, 22}, 6), Circle(p, {0, 35}, 6)), 1)
           .Add(Line(p, {-29, -18}, {29, -18}, 9), 0.74f)
           .Add(Circle(p, {0, -2}, 6), 0.7f);
     }},
    {"Trophy",
     [](vec2 p) {
       // The cup is a disc cut flat at y = 34. The handles are whole rings, painted first so that
       // the cup covers their inner sides.
       float cup = std::max(Circle(p, {0, 22}, 30), p.y - 34);
       float handles = std::abs(Circle(Mirrored(p), {30, 18}, 12)) - 3.5f;
       return Pen()
           .Add(handles, 0.75f)
           .Add(Any(cup, Line(p, {0, -8}, {0, -30}, 10), Slab(p, {0, -36}, {22, 6}, 3)), 1)
           .Add(Star(p - vec2(0, 14), 5, 14, 6), 0.72f);
     }},
    {"Medal",
     [](vec2 p) {
       float ribbon = Polygon(Mirrored(p), {{4, 10}, {22, 42}, {34, 34}, {16, 4}});
       return Pen()
           .Add(ribbon, 0.65f)
           .Add(Circle(p, {0, -12}, 28), 1)
           .Add(Circle(p, {0, -12}, 20), 0.84f)
           .Add(Star(p - vec2(0, -12), 5, 16, 7), 1);
     }},
    {"Dice",
     [](vec2 p) {
       p = Turned(p, 12);
       // The fold in x and y makes four pips of one, and the circle in the middle is the fifth.
       return Pen()
           .Add(Slab(p, {0, 0}, {34, 34}, 10), 1)
           .Add(Any(Circle(glm::abs(p), {17, 17}, 6.5f), Circle(p, {0, 0}, 6.5f)), 0.35f);
     }},
    {"Puzzle",
     [](vec2 p) {
       // Two knobs stick out at the top and right, and two holes are cut at the bottom and left.
       // The holes have radius 9 and the knobs 10.
       float piece = Any(Slab(p, {-4, -4}, {28, 28}, 3), Circle(p, {-4, 30}, 10), Circle(p, {30, -4}, 10));
       return Pen().Add(Cut(piece, Any(Circle(p, {-4, -26}, 9), Circle(p, {-26, -4}, 9))), 1);
     }},
    {"Shard",
     [](vec2 p) {
       // The first layer is the whole shard, swollen by 2. The two facets cover its left part, so
       // its own tone stays as the right face and a thin edge.
       return Pen()
           .Add(Polygon(p, {{6, 42}, {22, 6}, {2, -42}, {-20, -4}}) - 2, 0.74f)
           .Add(Polygon(p, {{6, 42}, {-20, -4}, {2, -8}}), 1)
           .Add(Polygon(p, {{-20, -4}, {2, -8}, {2, -42}}), 0.86f);
     }},
    {"Cart",
     [](vec2 p) {
       float basket = Polygon(p, {{-22, 20}, {40, 20}, {32, -10}, {-16, -10}}) - 3;
       return Pen().Add(
           Any(basket, Line(p, {-42, 32}, {-28, 32}, 7), Line(p, {-28, 32}, {-14, -20}, 7),
               Line(p, {-14, -20}, {32, -20}, 7), Circle(p, {-8, -34}, 7), Circle(p, {26, -34}, 7)),
           1);
     }},
    {"Food",
     [](vec2 p) {
       p = Turned(p, 45);
       return Pen()
           .Add(Any(Line(p, {0, -10}, {0, -34}, 9), Circle(Mirrored(p), {6, -38}, 7)), 0.82f)
           .Add(Any(Circle(p, {0, 16}, 24), Polygon(p, {{-20, 4}, {20, 4}, {5, -18}, {-5, -18}}) - 2), 1)
           .Add(Circle(p, {-8, 22}, 5), 0.85f);
     }},

    // ── Arms and what heroes wear ──
    {"Staff",
     [](vec2 p) {
       // The foot at y = -52 is outside the upright square, but the turn brings it to about (-37,
       // -37).
       p = Turned(p, -45);
       return Pen()
           .Add(Line(p, {0, 16}, {0, -52}, 8), 0.72f)
           .Add(std::abs(Circle(p, {0, 30}, 17)) - 4, 0.85f)
           .Add(Circle(p, {0, 30}, 10), 1);
     }},
    {"Book",
     [](vec2 p) {
       return Pen()
           .Add(Slab(p, {0, 0}, {32, 40}, 6), 0.8f)
           .Add(Slab(p, {4, -34}, {27, 4}), 1)
           .Add(Slab(p, {-25, 2}, {4, 38}), 0.62f)
           .Add(Star(p - vec2(5, 6), 4, 18, 7), 1);
     }},
    {"Gun",
     [](vec2 p) {
       // The trigger guard is a full ring. The barrel, painted later and beginning at y = 3, hides
       // the ring's upper part.
       float grip = Polygon(p, {{-34, 4}, {-14, 4}, {-20, -34}, {-38, -34}}) - 3;
       return Pen()
           .Add(Any(grip, std::abs(Circle(p, {-6, -2}, 10)) - 3), 0.72f)
           .Add(Any(Slab(p, {0, 14}, {40, 11}, 4), Slab(p, {34, 26}, {4, 4})), 1)
           .Add(Line(p, {-10, 14}, {36, 14}, 4), 0.7f);
     }},
    {"Hammer",
     [](vec2 p) {
       p = Turned(p, -45);
       return Pen()
           .Add(Line(p, {0, 20}, {0, -50}, 9), 0.72f)
           .Add(Slab(p, {0, 26}, {27, 16}, 4), 1)
           .Add(Slab(Mirrored(p), {23, 26}, {4, 18}, 2), 0.84f);
     }},
    {"Bow",
     [](vec2 p) {
       p = Turned(p, -45);
       // Keeps the ring above y = -4, where it is about 39 from the middle on both sides. The
       // string at y = -6 runs from -40 to 40 and so meets both ends.
       float arc = std::max(std::abs(Circle(p, {0, -14}, 40)) - 4, -p.y - 4);
       return Pen()
           .Add(Line(p, {-40, -6}, {40, -6}, 2.5f), 0.7f)
           .Add(arc, 1)
           .Add(Any(Line(p, {0, -36}, {0, 36}, 5), Polygon(p, {{-8, 32}, {8, 32}, {0, 48}})), 0.85f);
     }},
    {"Armor",
     [](vec2 p) {
       // Folding p itself mirrors every later layer: the line rising to the right becomes a V
       // across the chest. The plate crosses the fold to x = -1, as the heart does, to avoid a
       // seam.
       p = Mirrored(p);
       float plate = Polygon(p, {{-1, 26}, {12, 36}, {34, 28}, {38, 6}, {26, 4}, {26, -34}, {-1, -40}}) - 2;
       return Pen()
           .Add(Cut(plate, Circle(p, {0, 42}, 14)), 1)
           .Add(Line(p, {0, 24}, {0, -38}, 4), 0.75f)
           .Add(Line(p, {0, -10}, {26, -4}, 4), 0.75f);
     }},
    {"Hat",
     [](vec2 p) {
       // Squeezing x by 0.36 stretches the brim's circle into an ellipse that reaches 16 / 0.36,
       // about 44, to each side. The max then limits its height to 9 above and below y = -24.
       return Pen()
           .Add(Polygon(p, {{-24, -16}, {24, -16}, {10, 22}, {26, 38}, {-4, 32}}) - 3, 1)
           .Add(std::max(Circle(vec2(p.x * 0.36f, p.y), {0, -24}, 16), std::abs(p.y + 24) - 9), 0.86f)
           .Add(Line(p, {-23, -9}, {22, -9}, 9), 0.6f);
     }},
    {"Necklace",
     [](vec2 p) {
       // p.y - 32 opens the chain at the top, and the pendant is painted over its lowest point.
       float chain = std::max(std::abs(Circle(p, {0, 14}, 30)) - 3.5f, p.y - 32);
       return Pen()
           .Add(chain, 0.8f)
           .Add(Polygon(p, {{0, -8}, {14, -24}, {0, -44}, {-14, -24}}) - 1, 1)
           .Add(Polygon(p, {{0, -8}, {14, -24}, {0, -44}}), 0.8f);
     }},
    {"Jewel",
     [](vec2 p) {
       return Pen()
           .Add(std::abs(Circle(p, {0, -12}, 25)) - 5, 0.8f)
           .Add(Polygon(p, {{-12, 38}, {12, 38}, {20, 26}, {0, 8}, {-20, 26}}) - 1, 1)
           .Add(Polygon(p, {{0, 26}, {20, 26}, {0, 8}}), 0.78f);
     }},
    {"Boot",
     [](vec2 p) {
       return Pen()
           .Add(Polygon(p, {{-20, 36}, {8, 36}, {8, -4}, {34, -14}, {36, -28}, {-20, -28}}) - 4, 1)
           .Add(Line(p, {-21, -32}, {37, -32}, 9), 0.65f)
           .Add(Line(p, {-21, 34}, {9, 34}, 9), 0.78f);
     }},
    {"Paw",
     [](vec2 p) {
       // The fold makes four toes of two. Scaling y by 0.8 stretches a toe to a height of 12.5
       // each way and also moves it: the middle given as 21 shows at 21 / 0.8, about 26.
       p = Mirrored(p);
       return Pen().Add(
           Any(Any(Circle(p, {0, -14}, 18), Circle(p, {12, -22}, 12)),
               Circle(vec2(p.x, p.y * 0.8f), {13, 21}, 10), Circle(vec2(p.x, p.y * 0.85f), {33, 4}, 9)),
           1);
     }},
    {"Wing",
     [](vec2 p) {
       float feathers = Any(Line(p, {-30, -22}, {36, 30}, 20), Line(p, {-26, -24}, {36, 6}, 16),
                            Line(p, {-24, -28}, {26, -16}, 13));
       // The feathers flow into one shape, so the two thin lines on top are what sets them apart.
       return Pen()
           .Add(feathers, 1)
           .Add(Any(Line(p, {-8, -8}, {34, 18}, 2.5f), Line(p, {-8, -20}, {30, -6}, 2.5f)), 0.7f);
     }},

    // ── Powers ──
    {"Flame",
     [](vec2 p) {
       // Paints one flame of any size around the point (0, -16). The point is divided by the size
       // and the distance multiplied by it, so edges are measured in the sign's own steps at both
       // sizes used below.
       auto tongue = [](vec2 at, float size) {
         at = (at - vec2(0, -16)) / size;
         // Bends the tip to the left, by more the higher it is: at a height of 40 the lean is 1600
         // * 0.006 = 9.6, less the 2 taken off below. The round bottom gets no lean.
         float lean = at.y > 0 ? at.y * at.y * 0.006f : 0;
         return (Any(Circle(at, {0, 0}, 26), Polygon(at + vec2(lean - 2, 0), {{-24, 8}, {24, 8}, {0, 58}})) -
                 1) *
                size;
       };
       return Pen().Add(tongue(p, 1), 0.8f).Add(tongue(p + vec2(0, 5), 0.58f), 1);
     }},
    {"Drop",
     [](vec2 p) {
       float drop = Any(Circle(p, {0, -14}, 27), Polygon(p, {{-24, -2}, {24, -2}, {0, 42}}) - 1);
       // The highlight is a ring inside the drop, of which the max keeps the part left of x = 0
       // and below y = -12.
       return Pen()
           .Add(drop, 0.9f)
           .Add(std::max(std::abs(Circle(p, {0, -14}, 18)) - 3, std::max(p.x, p.y + 12)), 1);
     }},
    {"Bolt",
     [](vec2 p) {
       return Pen().Add(Polygon(p, {{8, 42}, {-24, -4}, {-2, -4}, {-10, -42}, {24, 8}, {2, 8}}) - 3, 1);
     }},
    {"Leaf",
     [](vec2 p) {
       p = Turned(p, 45);
       // Two overlapping circles of radius 44 make a leaf with points about 37 above and below the
       // middle. The vein runs on to -46 and so sticks out as the stem.
       return Pen()
           .Add(std::max(Circle(p, {-24, 0}, 44), Circle(p, {24, 0}, 44)), 1)
           .Add(Line(p, {0, 24}, {0, -46}, 5), 0.68f);
     }},
    {"Sun",
     [](vec2 p) {
       // The fold of "Gear" again, which makes eight rays of the one described on the right.
       float angle = std::atan2(p.y, p.x), sector = glm::two_pi<float>() / 8;
       angle -= sector * std::round(angle / sector);
       vec2 folded = vec2(std::cos(angle), std::sin(angle)) * glm::length(p);
       return Pen().Add(Any(Circle(p, {0, 0}, 20), Line(folded, {31, 0}, {40, 0}, 8)), 1);
     }},
    {"Moon", [](vec2 p) { return Pen().Add(Cut(Circle(p, {0, 0}, 38), Circle(p, {18, 12}, 32)), 1); }},
    {"Skull",
     [](vec2 p) {
       float head = Any(Circle(p, {0, 10}, 32), Slab(p, {0, -24}, {18, 14}, 5));
       // Eyes and tooth gaps are measured on the folded point and come in pairs, while the nose
       // sits in the middle and needs no fold.
       float holes = Any(Circle(Mirrored(p), {13, 4}, 9), Polygon(p, {{0, -6}, {5, -15}, {-5, -15}}),
                         Line(Mirrored(p), {6, -28}, {6, -40}, 3));
       return Pen().Add(Cut(head, holes), 1);
     }},
    {"Spiral",
     [](vec2 p) {
       float far = glm::length(p), turn = std::atan2(p.y, p.x) / glm::two_pi<float>();
       // Measures how far the point is from the nearest winding; they lie 13 apart. At distance 30
       // and a quarter turn, 30 / 13 - 0.25 rounds to 2, the winding is at 13 * 2.25 = 29.25 and
       // the point is 0.75 off. Where the angle jumps by a full turn, the rounding jumps by one
       // the other way, so the arm goes on unbroken.
       float arm = far - 13 * (turn + std::round(far / 13 - turn));
       return Pen().Add(std::max(std::abs(arm) - 3.6f, far - 42), 1);
     }},
    {"Burst", [](vec2 p) { return Pen().Add(Star(p, 9, 44, 24) - 2, 0.82f).Add(Star(p, 9, 26, 14) - 1, 1); }},
    {"Slash", [](vec2 p) { return Pen().Add(Cut(Circle(p, {-6, 6}, 42), Circle(p, {-16, 16}, 42)), 1); }},
    {"Fight",
     [](vec2 p) {
       // Takes the ink painted so far and returns it with one more sword on it, so that calls can
       // be nested.
       auto sword = [](Ink ink, vec2 at) {
         return ink.Add(Polygon(at, {{-5, -18}, {5, -18}, {5, 40}, {0, 50}, {-5, 40}}), 1)
             .Add(Polygon(at, {{0, -18}, {5, -18}, {5, 40}, {0, 50}}), 0.8f)
             .Add(Any(Slab(at, {0, -21}, {14, 4}, 2), Line(at, {0, -22}, {0, -42}, 7)), 0.66f);
       };
       // The inner call paints first: the sword pointing to the upper right lies under the one
       // pointing to the upper left.
       return sword(sword(Pen(), Turned(p, -45)), Turned(p, 45));
     }},
};

}  // namespace

// Compares names exactly, including upper and lower case, from the top of the table. An unknown
// name gives nullptr, so callers have to check before they paint.
SignPainting FindSign(std::string_view name) {
  for (auto& sign : signs)
    if (sign.name == name) return sign.paint;
  return nullptr;
}

}  // namespace engine
