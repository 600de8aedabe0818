/*
 * Runs the window's part of each frame: TakeEvents, in the input phase, passes SDL's events on as
 * the game's signals and takes over the window's size, and DrawWindow, in the draw phase, shows
 * the picture. OpenWindow settles how that is done: with a chip the frame goes through
 * SdlRenderer, without one a Repainter makes it in memory and CopyToWindow brings it over. Both
 * ways share one state, where a null window means that neither phase does anything and pictures
 * come only from Capture.
 */
#include "engine/draw/screen.h"

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/frame.h"
#include "engine/draw/painter.h"
#include "engine/draw/repainter.h"
#include "engine/draw/sdl_renderer.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace engine {
namespace {

// Renderer owns both renderers once Use has them; the pointers here hold only until the next Use,
// so CloseWindow clears them.
struct ScreenState {
  glm::ivec2 size{1080, 1920};
  bool ownSize = false;
  float renderScale = 1;
  SDL_Window* window = nullptr;
  SdlRenderer* renderer = nullptr;  // null where there is no graphics chip
  Repainter* repainter = nullptr;   // in its place
  bool isWindowStale = true;        // it may have lost what it showed
  std::vector<std::function<void(const SDL_Event&)>> listeners;
};
ScreenState& State() {
  static auto& state = *new ScreenState();
  return state;
}

// In the window's own units, which can be fewer than its pixels on a dense display. At least 1, as
// FromWindow divides by it.
glm::ivec2 WindowSize() {
  glm::ivec2 size{1};
  SDL_GetWindowSize(State().window, &size.x, &size.y);
  return glm::max(size, glm::ivec2(1));
}

// In memory each pixel costs time, so that picture stays small and is stretched over the window.
glm::ivec2 Affordable(glm::ivec2 size) {
  constexpr int longestSide = 1000;  // pixels
  int side = std::max(size.x, size.y);
  if (!State().window || State().renderer || side <= longestSide) return size;
  // 1080 × 1920 becomes 562 × 1000; the 1 keeps a very narrow window from ending with no width.
  return glm::max(size * longestSide / side, glm::ivec2(1));
}

void FollowWindow() {
  auto& state = State();
  if (!state.ownSize) state.size = Affordable(Screen::DisplaySize());
}

// A phone halts what is in the background; a computer leaves that to the program. Downloads go on to their end
// first, and replies still arrive in time.
void RestWhileMinimized(SDL_Window* window) {
  auto isAway = [=] {
    return (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) && !SDL_HasEvent(SDL_QUIT) && !IsDownloading();
  };
  if (!isAway()) return;
  Device::Pauses().Publish(true);
  // Pumping refreshes the window's flags and lets a quit into the queue, without which the loop
  // couldn't end. The events stay there for TakeEvents.
  for (; isAway(); SDL_PumpEvents()) {
    WaitForHttp(0.05);
    SDL_Delay(50);
  }
  Device::Pauses().Publish(false);
}

void TakeEvents() {
  auto& state = State();
  if (!state.window) return;
  SDL_PumpEvents();
  RestWhileMinimized(state.window);
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) Device::Quits().Publish();
    if (event.type == SDL_WINDOWEVENT) state.isWindowStale = true;
    if (event.type == SDL_APP_LOWMEMORY) Device::LowMemory().Publish();
    if (event.type == SDL_APP_WILLENTERBACKGROUND) Device::Pauses().Publish(true);
    if (event.type == SDL_APP_DIDENTERFOREGROUND) Device::Pauses().Publish(false);
    for (auto& listener : state.listeners) listener(event);
  }
  // After the events, so that the coming frame is drawn in the new size.
  FollowWindow();
}

void ConnectDevice() {
  Device::TheActions().setClipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
  Device::TheActions().openAddress = [](const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) LogWarning("can't open {}: {}", address, SDL_GetError());
  };
}

// In the screen's size, which need not be the window's.
Texture& ScreenPicture() {
  static auto& picture = *new std::shared_ptr<Texture>();
  auto size = State().size;
  // A new size needs a new texture, whose pixels count as changed, so the Repainter paints all of
  // it.
  if (!picture || glm::ivec2(picture->Width(), picture->Height()) != size)
    picture = std::make_shared<Texture>(size.x, size.y);
  return *picture;
}

void DrawInto(Texture& picture) { DrawFrame(&picture, State().size, State().renderScale); }

void CopyToWindow(Texture& picture, PixelBox part) {
  auto* window = State().window;
  // Asked for each time, since SDL drops the surface when the window is resized.
  auto* surface = SDL_GetWindowSurface(window);
  if (!surface) return;
  // Only wraps the picture's memory; freeing it later leaves the pixels alone.
  auto* from = SDL_CreateRGBSurfaceWithFormatFrom(picture.Row(0), picture.Width(), picture.Height(), 32,
                                                  picture.Width() * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_NONE);
  if (surface->w == from->w && surface->h == from->h) {
    SDL_Rect area{part.left, part.top, part.Width(), part.Height()};
    // Does no clipping of its own, so the area must lie within both surfaces, as it does at equal
    // sizes.
    SDL_LowerBlit(from, &area, surface, &area);
    SDL_UpdateWindowSurfaceRects(window, &area, 1);
  } else {
    // Only between pictures of one format is the result smooth; to convert it first costs no more.
    auto* same = SDL_ConvertSurface(from, surface->format, 0);
    // The whole picture is stretched, whatever part changed. If that fails, the plain scaling
    // converts the format itself but isn't smooth.
    if (!same || SDL_SoftStretchLinear(same, nullptr, surface, nullptr) != 0)
      SDL_BlitScaled(from, nullptr, surface, nullptr);
    SDL_FreeSurface(same);
    SDL_UpdateWindowSurface(window);
  }
  SDL_FreeSurface(from);
}

// Without a graphics chip the picture is made in memory and copied.
void DrawWindowInMemory() {
  auto& state = State();
  auto& picture = ScreenPicture();
  // A stale window gets all of the picture, even where nothing was painted anew.
  auto changed = std::exchange(state.isWindowStale, false) ? picture.Bounds() : PixelBox();
  for (auto& part : state.repainter->Update(picture, [&] { DrawInto(picture); }))
    changed = changed.Around(part);
  if (!changed.Empty()) CopyToWindow(picture, changed);
}

void DrawWindow() {
  auto& state = State();
  if (!state.window) return;
  if (!state.renderer) return DrawWindowInMemory();
  auto display = Screen::DisplaySize();
  // At equal sizes the frame goes straight to the window; else it is drawn into a texture and
  // stretched.
  if (state.size == display) {
    DrawFrame(nullptr, display, state.renderScale);
  } else {
    auto& picture = ScreenPicture();
    DrawInto(picture);
    Painter painter(nullptr, display, Painter::ScreenView(display));
    painter.DrawTexture(picture, {{0, 0}, {1, 1}}, {{0, 0}, display}, Color::white);
  }
  state.renderer->Present();
}

// Registers both phases as the program's statics are set up; the value only gives the calls a
// place.
[[maybe_unused]] const bool stations =
    Loop::AddStation(Phase::Input, TakeEvents) && Loop::AddStation(Phase::Draw, DrawWindow);

}  // namespace

void Screen::OpenWindow(const std::string& title, glm::ivec2 size) {
  auto& state = State();
  // So that the task bar and the volume control call it by its name, not by that of its file.
  SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);
  SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
  // Else KDE turns off the effects of the whole desktop until the window closes.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER"))
    LogWarning("There is no display: the game runs unseen");
  SDL_Rect room{0, 0, 1080, 1920};
  if (size == glm::ivec2(0)) {
    SDL_GetDisplayUsableBounds(0, &room);
    // Nine tenths of the usable height: 1080 pixels give 546 × 972. If SDL can't tell the bounds,
    // 1920 stays.
    int height = std::min(1920, room.h * 9 / 10);
    size = {height * 9 / 16, height};
  }
  state.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                                  size.y, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!state.window) throw std::runtime_error(SDL_GetError());
  auto renderer = SdlRenderer::For(state.window);
  state.renderer = renderer.get();
  if (renderer) {
    Renderer::Use(std::move(renderer));
  } else {
    auto repainter = std::make_unique<Repainter>();
    state.repainter = repainter.get();
    Renderer::Use(std::move(repainter));
  }
  Texture::comeBesideFrames = true;
  ConnectDevice();
  FollowWindow();
}

void Screen::CloseWindow() {
  auto& state = State();
  if (!state.window) return;
  Texture::comeBesideFrames = false;
  // Before the window goes, as the renderer draws to it; drawing then continues in memory.
  Renderer::Use(nullptr);
  state.renderer = nullptr;
  state.repainter = nullptr;
  SDL_DestroyWindow(std::exchange(state.window, nullptr));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

glm::vec2 Screen::Size() { return State().size; }
void Screen::SetSize(glm::ivec2 size) {
  auto& state = State();
  state.size = Affordable(glm::max(size, glm::ivec2(1)));
  // Choosing the display's own size makes the screen follow the window again. A size set before
  // the window opens gives way to the window's.
  state.ownSize = state.window && size != DisplaySize();
}

glm::ivec2 Screen::DisplaySize() {
  auto& state = State();
  if (!state.window) return state.size;
  return glm::max(state.renderer ? state.renderer->PixelSize() : WindowSize(), glm::ivec2(1));
}

float Screen::RenderScale() { return State().renderScale; }
void Screen::SetRenderScale(float scale) { State().renderScale = std::clamp(scale, 0.5f, 1.0f); }

std::shared_ptr<Texture> Screen::Capture() {
  auto picture = std::make_shared<Texture>(State().size.x, State().size.y);
  DrawFrame(picture.get(), Size(), State().renderScale);
  // Needed with a chip, where the frame isn't yet in the texture's memory.
  Renderer::Current().ReadBack(*picture);
  return picture;
}

void Screen::SavePng(const std::string& file) {
  bool before = std::exchange(Texture::comeBesideFrames, false);
  auto picture = Capture();
  Texture::comeBesideFrames = before;
  Files::Write(file, picture->EncodePng());
}

void Screen::ListenToEvents(std::function<void(const SDL_Event&)> listener) {
  State().listeners.push_back(std::move(listener));
}

glm::vec2 Screen::FromWindow(glm::vec2 windowPoint) {
  if (!State().window) return windowPoint;
  // The vertical part is turned over: with a window of 400 × 800 and a screen of 1080 × 1920,
  // (100, 200) becomes (270, 1440).
  auto part = windowPoint / glm::vec2(WindowSize());
  return glm::vec2(part.x, 1 - part.y) * Size();
}

}  // namespace engine
