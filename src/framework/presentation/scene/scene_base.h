#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {

// The component at the root of every screen. The scene manager drives a screen only through these
// operations; each does nothing here.
class SceneBase : public Component {
  COMPONENT(SceneBase, Component)
 public:
  Object& sceneObject() const { return Host(); }
  // Once it has been opened.
  bool IsInitialized() const { return _isInitialized; }
  void SetInitialized(bool initialized) { _isInitialized = initialized; }
  // Keeps the scene off the stack of scenes to return to.
  virtual bool DontAddStack() const { return _dontAddStack; }
  virtual void SetDontAddStack(bool dontAdd) { _dontAddStack = dontAdd; }

  // The freshly loaded scene prepares itself.
  virtual Task<> InitializeAsync() { return Task<>::FromResult(); }
  // The scene is about to be left. Going back calls it twice.
  virtual Task<> StartSceneOutLoadAsync() { return Task<>::FromResult(); }
  // The new scene shows itself while the old one closes.
  virtual Task<> OpenAsync() { return Task<>::FromResult(); }
  virtual Task<> CloseAsync() { return Task<>::FromResult(); }
  // The scene has become the current one.
  virtual Task<> FinishOpenAsync() { return Task<>::FromResult(); }
  // A load is over, also a failed one that left this scene where it was.
  virtual Task<> FinishSceneInLoadAsync() { return Task<>::FromResult(); }

 private:
  bool _isInitialized = false;
  bool _dontAddStack = false;
};

using ISceneBase = SceneBase;

}  // namespace Tarsel
