/*
 * Builds small scenes of canvases, images, labels and cameras and checks them in two ways: by the
 * pixels of a captured screen and by the graphics that a canvas reports under a touch. NewCanvas
 * and Cover build the scenes, and Middle captures the screen anew on each call, so a change can be
 * checked at once. Design sizes are ten times the pixels here, except where a test sets another
 * screen. Touches count y from the bottom, pictures count rows from the top.
 */
#include "engine/ui/canvas.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/mask.h"
#include "engine/ui/raw_image.h"
#include "engine_test.h"

namespace engine {
namespace {

// A small screen on which one unit of the design is a tenth of a pixel.
class CanvasTest : public EngineTest {
 protected:
  CanvasTest() { Screen::SetSize({108, 192}); }
  // The screen size is shared by everything, so a test mustn't leave the small one behind.
  ~CanvasTest() override { Screen::SetSize({1080, 1920}); }

  Canvas& NewCanvas(int order = 0, Object* parent = nullptr) {
    auto& canvas = Object::Create("Canvas", parent).Add<Canvas>();
    canvas.order = order;
    return canvas;
  }
  // Fills its parent.
  template <class T = Image>
  T& Cover(Object& parent, Color color) {
    // A later cover in the same parent lies over the earlier ones, so the order of calls decides
    // what is seen.
    auto& graphic = Object::Create("Cover", &parent).Add<T>();
    graphic.Host().Rectangle()->Stretch();
    graphic.color = color;
    return graphic;
  }
  static Color Middle() { return Screen::Capture()->At(54, 96); }
};

TEST_F(CanvasTest, DrawnByOrderThenTree) {
  auto& front = NewCanvas(5);
  auto& back = NewCanvas(1);
  auto& alsoFront = NewCanvas(5);
  Cover(front.Host(), Color::green);
  Cover(back.Host(), Color::red);
  auto& last = Cover(alsoFront.Host(), Color::blue);
  // Two canvases share order 5, and the one made later is drawn on top. The back one was made
  // after the front one, yet its lower order puts it below.
  EXPECT_EQ(Middle(), Color::blue);
  last.Host().SetActive(false);
  EXPECT_EQ(Middle(), Color::green);

  // A canvas inside another goes with it, until it has an order of its own.
  auto& inner = NewCanvas(9, &back.Host());
  inner.Host().Rectangle()->Stretch();
  Cover(inner.Host(), Color::magenta);
  // The inner canvas has order 9, but without ownOrder it is drawn with its parent at 1, under the
  // green one at 5.
  EXPECT_EQ(Middle(), Color::green);
  inner.ownOrder = true;
  EXPECT_EQ(Middle(), Color::magenta);
}

TEST_F(CanvasTest, FitsTheDesignIntoAnyScreen) {
  auto& canvas = NewCanvas();
  // The smaller of the two ratios sets the scale, so the whole design fits and the other side gets
  // longer. For 768 by 1024 the ratios are 0.711 and 0.533; dividing by 0.533 gives 1440 by 1920.
  struct {
    glm::ivec2 screen;
    glm::vec2 size;
  } cases[] = {{{1080, 1920}, {1080, 1920}}, {{1080, 2400}, {1080, 2400}}, {{768, 1024}, {1440, 1920}}};
  for (auto& [screen, size] : cases) {
    Screen::SetSize(screen);
    Loop::Frame();
    EXPECT_NEAR(glm::distance(canvas.Host().Rectangle()->Size(), size), 0, 0.01f);
    // Corner 2 is the upper right one. That it equals the screen size shows that world units are
    // pixels on this canvas.
    auto corners = canvas.Host().Rectangle()->WorldCorners();
    EXPECT_NEAR(glm::distance(glm::vec2(corners[2]), glm::vec2(screen)), 0, 0.01f);
  }
}

TEST_F(CanvasTest, GroupsFadeAndLetTouchesThrough) {
  auto& canvas = NewCanvas();
  auto& below = Cover(canvas.Host(), Color::black);
  auto& group = Cover(canvas.Host(), Color::clear).GetOrAdd<CanvasGroup>();
  auto& shown = Cover(group.Host(), Color::red);
  group.alpha = 0.5f;
  // Red at half strength over black gives 0.5. A second group inside multiplies to 0.25, and
  // ignoring the parent groups leaves just its own 0.5.
  EXPECT_NEAR(Middle().r, 0.5f, 0.01f);
  auto& own = shown.Host().Add<CanvasGroup>();
  own.alpha = 0.5f;
  EXPECT_NEAR(Middle().r, 0.25f, 0.01f);
  own.ignoreParentGroups = true;
  EXPECT_NEAR(Middle().r, 0.5f, 0.01f);

  EXPECT_EQ(canvas.HitsAt({54, 96}).front(), &shown);
  own.ignoreParentGroups = false;
  group.blocksRaycasts = false;
  // The clear image on the group's own object lets touches through as well, so only the black one
  // below is left.
  EXPECT_THAT(canvas.HitsAt({54, 96}), testing::ElementsAre(&below));
}

TEST_F(CanvasTest, MasksCutPictureAndTouches) {
  auto& canvas = NewCanvas();
  auto& window = Cover(canvas.Host(), Color::clear);
  window.Host().Rectangle()->SetOffsetMin({540, 0});  // the right half
  window.Host().Add<RectMask>();
  auto& wide = Cover(window.Host(), Color::red);
  // Far wider than its window of 540 units, so the mask has something to cut away.
  wide.Host().Rectangle()->SetWidth(2000);
  auto picture = Screen::Capture();
  // The window begins at 540 units, which is pixel 54: column 53 is still black and column 54 is
  // red.
  EXPECT_EQ(picture->At(53, 96), Color::black);
  EXPECT_EQ(picture->At(54, 96), Color::red);
  EXPECT_THAT(canvas.HitsAt({10, 96}), testing::IsEmpty());
  EXPECT_EQ(canvas.HitsAt({90, 96}).front(), &wide);
}

TEST_F(CanvasTest, ShapeMaskCutsAlongItsGraphic) {
  auto& canvas = NewCanvas();
  Cover(canvas.Host(), Color::blue);
  auto& round = Cover(canvas.Host(), Color::white);
  round.sprite = AssetLink<Sprite>("Circle");
  // The white circle only gives the shape and isn't drawn itself. The corner lies outside it, so
  // the blue behind shows there instead of the red.
  round.Host().Add<ShapeMask>().showsGraphic = false;
  Cover(round.Host(), Color::red);
  auto picture = Screen::Capture();
  EXPECT_EQ(picture->At(54, 96), Color::red);
  EXPECT_EQ(picture->At(3, 3), Color::blue);
}

TEST_F(CanvasTest, TouchAreaReachesBeyondItsRectangle) {
  auto& canvas = NewCanvas();
  auto& area = Object::Create("Area", &canvas.Host()).Add<TouchArea>();
  // 100 units are 10 pixels, which reach 5 to each side of the middle, so a touch 8 pixels away
  // misses. A padding of -50 adds 5 pixels on each side, and the same touch hits.
  area.Host().Rectangle()->sizeDelta = {100, 100};
  EXPECT_THAT(canvas.HitsAt({54 + 8, 96}), testing::IsEmpty());
  area.raycastPadding = glm::vec4(-50);
  EXPECT_THAT(canvas.HitsAt({54 + 8, 96}), testing::ElementsAre(&area));
  // A rectangle squeezed to no height can't be hit, even at its very middle.
  area.Host().SetLocalScale({1, 0, 1});
  EXPECT_THAT(canvas.HitsAt({54, 96}), testing::IsEmpty());
}

TEST_F(CanvasTest, LabelMeasuresForLayouts) {
  auto& label = Object::Create("Label", &NewCanvas().Host()).Add<Label>();
  label.text = "one <size=50%>two</size> three";
  label.Host().Rectangle()->sizeDelta = {10000, 100};
  auto wide = label.PreferredSize();
  // At 0.7 of its width the text needs two lines. The preferred width stays that of the unbroken
  // text, while the height doubles.
  label.Host().Rectangle()->SetWidth(wide.x * 0.7f);
  EXPECT_FLOAT_EQ(label.PreferredSize().x, wide.x);
  EXPECT_FLOAT_EQ(label.PreferredSize().y, wide.y * 2);
  // Counts "one two three" with its spaces and without the tags. Hiding characters doesn't change
  // the count.
  EXPECT_EQ(label.CharacterCount(), 13);
  label.maxVisibleCharacters = 0;
  EXPECT_EQ(label.CharacterCount(), 13);
}

TEST_F(CanvasTest, CameraDrawsItsLayersIntoATexture) {
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.Host().SetPosition({100, 0, -10});
  camera.background = Color::blue;
  camera.layers = MaskOf(Layer::UICharacter);
  camera.target = std::make_shared<Texture>(64, 64);
  auto show = [](glm::vec3 position, Color color, int order) -> SpriteRenderer& {
    auto& figure = Object::Create("Figure").Add<SpriteRenderer>();
    figure.Host().SetPosition(position);
    figure.Host().SetLocalScale(100);
    figure.Host().SetLayer(Layer::UICharacter);
    figure.sprite = AssetLink<Sprite>("White");
    figure.color = color;
    figure.sortingOrder = order;
    return figure;
  };
  // With equal sorting orders the nearer figure wins: the camera is at z -10, so red at 0 covers
  // green at 5. White is nearer still but on a layer this camera leaves out.
  show({100, 0, 0}, Color::red, 0);
  auto& far = show({100, 0, 5}, Color::green, 0);
  show({100, 0, -1}, Color::white, 0).Host().SetLayer(Layer::Default);

  auto& image = Cover<RawImage>(NewCanvas().Host(), Color::white);
  image.texture = camera.target;
  EXPECT_EQ(Middle(), Color::red);
  EXPECT_EQ(Screen::Capture()->At(2, 2), Color::blue);
  // The sorting order goes before the distance, so the farther figure now comes out on top.
  far.sortingOrder = 1;
  EXPECT_EQ(Middle(), Color::green);
}

// Red, green and blue side by side, on a screen that is higher than wide.
TEST_F(CanvasTest, PicturesKeepTheirShape) {
  auto wide = std::make_shared<Texture>(30, 10);
  // x / 10 is 0, 1 or 2 and picks the colour channel to fill, which gives three bands of 10
  // columns.
  for (int y = 0; y < 10; ++y)
    for (size_t x = 0; x < 30; ++x) wide->Row(y)[x] = {0, 0, 0, 255}, wide->Row(y)[x][x / 10] = 255;
  auto& canvas = NewCanvas().Host();
  auto& covering = Cover<Image>(canvas, Color::white);
  covering.sprite = Sprite::Of(wide);
  // To cover 108 by 192 the picture grows to 576 by 192. Each band is then 192 wide, so only the
  // green middle one is on the screen, up to the corners.
  covering.coversPlace = true;
  auto seen = Screen::Capture();
  for (glm::ivec2 at : {glm::ivec2(1, 1), {106, 190}}) EXPECT_EQ(seen->At(at.x, at.y), Color::green);

  auto& whole = Cover<RawImage>(canvas, Color::white);
  whole.texture = wide;
  // Kept whole, the picture is 108 wide and 36 high, with bands of 36. Row 96 crosses red at
  // column 10 and blue at 97, while row 70 lies above the picture.
  whole.preserveAspect = true;
  covering.color = Color::white.WithAlpha(0);
  seen = Screen::Capture();
  EXPECT_EQ(seen->At(10, 96), Color::red);
  EXPECT_EQ(seen->At(97, 96), Color::blue);
  EXPECT_NE(seen->At(10, 70), Color::red);
}

TEST_F(CanvasTest, ScreenPointsReachTheWorldAndBack) {
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.Host().SetPosition({3, 40, -15});
  camera.Host().SetLocalAngles({70, 0, 0});
  camera.size = 11;
  auto screen = camera.WorldToScreen({4, 0, 2});
  // The screen point carries its distance from the camera in z, which the way back needs. The
  // point one unit straight ahead gives the middle of the screen and a z of 1.
  auto back = camera.ScreenToWorld(screen);
  EXPECT_NEAR(glm::distance(back, glm::vec3(4, 0, 2)), 0, 1e-3f);
  auto ahead = camera.WorldToScreen(camera.Host().Position() + camera.Host().Forward());
  EXPECT_NEAR(glm::distance(ahead, glm::vec3(54, 96, 1)), 0, 1e-3f);

  // A canvas before the camera takes the touches of the same places.
  auto& canvas = NewCanvas();
  canvas.space = CanvasSpace::Camera;
  canvas.camera = camera;
  auto& corner = Object::Create("Corner", &canvas.Host()).Add<Image>();
  // Both anchors at 1 put the image at the upper right corner of the canvas.
  corner.Host().Rectangle()->anchorMin = corner.Host().Rectangle()->anchorMax = {1, 1};
  corner.color = Color::red;
  Loop::Frame();
  EXPECT_THAT(canvas.HitsAt({105, 189}), testing::ElementsAre(&corner));
  EXPECT_THAT(canvas.HitsAt({95, 189}), testing::IsEmpty());
  // The same place as the touch at y 189, counted from the top: 191 - 189 = 2.
  EXPECT_EQ(Screen::Capture()->At(105, 2), Color::red);
}

}  // namespace
}  // namespace engine
