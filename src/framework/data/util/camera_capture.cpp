/*
 * Draws the scene into a texture with a set of cameras that are switched on just for that.
 * CaptureAsync starts a routine that hides the interface, waits for the frame's end and draws,
 * then hands over the texture it left in the member. A later capture replaces that member.
 */
#include "framework/data/util/camera_capture.h"

#include "engine/core/loop.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"
#include "framework/data/util/mathf_ext.h"

namespace Tarsel {

REGISTER_COMPONENT(CameraCapture);

Task<std::shared_ptr<Texture>> CameraCapture::CaptureAsync(float downScale, int size) {
  auto screen = Screen::Size() * downScale;
  auto shot =
      Start(TakeScreenShot(MathfExt::RoundToEvenInt(screen.x), MathfExt::RoundToEvenInt(screen.y), size));
  co_await shot.GetTask();
  co_return _capturedTexture;
}

Routine CameraCapture::TakeScreenShot(int width, int height, int size) {
  // Shows the interface again however the routine ends, also by the exception below.
  ScopedSubscription interface = Subscription::FromAction([canvas = _uiCanvas] {
    if (canvas) canvas->SetEnabled(true);
  });
  if (_uiCanvas) _uiCanvas->SetEnabled(false);
  co_await EndOfFrame();
  std::vector<Camera*> cameras;
  for (auto& camera : _renderCameras) {
    if (!camera) continue;
    camera->size = static_cast<float>(size);
    bool isBase = !camera->overlay;
    // The first base camera goes to the front and further ones are skipped, while overlays keep
    // their order: overlay A, base B, overlay C, base D gives B, A, C.
    if (isBase && !cameras.empty() && !cameras.front()->overlay) continue;
    cameras.insert(isBase ? cameras.begin() : cameras.end(), camera.Get());
  }
  // An overlay in front means that no base camera was found.
  if (cameras.empty() || cameras.front()->overlay) throw std::logic_error("no camera to capture with");
  auto picture = std::make_shared<Texture>(width, height);
  for (auto& camera : _renderCameras)
    if (camera) camera->Host().SetActive(true);
  DrawCameras(cameras, *picture);
  for (auto& camera : _renderCameras)
    if (camera) camera->Host().SetActive(false);
  _capturedTexture = std::move(picture);
}

}  // namespace Tarsel
