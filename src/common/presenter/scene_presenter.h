#pragma once

#include "common/navigation/scene_request.h"
#include "common/presenter/scene_presenter_base.h"

namespace Korvane {

// The presenter of one scene. It sets itself up in an InitializeAsync that takes the scene's SceneArguments:
//
//   class ScCharacterPresenter final : public ScenePresenter<E_Scene::ScCharacter> {
//     COMPONENT(ScCharacterPresenter, ScenePresenterBase)
//    public:
//     Task<> InitializeAsync(int64_t heroId) override;
//   };
//
// One without arguments begins with `co_await ScenePresenterBase::InitializeAsync();`.
template <E_Scene Own, class = typename SceneArguments<Own>::Opened>
class ScenePresenter;

template <E_Scene Own, class... Args>
class ScenePresenter<Own, OpenedWith<Args...>> : public ScenePresenterBase, public OpenedWith<Args...> {
 public:
  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(Args... args) override = 0;

 protected:
  E_Scene _scene() const override { return Own; }
};

// In the presenter's source.
#define REGISTER_SCENE(Self)                                                                          \
  static_assert(!std::is_abstract_v<Self>, #Self " lacks the InitializeAsync of its SceneArguments"); \
  REGISTER_COMPONENT(Self)

}  // namespace Korvane
