#pragma once

#include "engine/anim/animator.h"
#include "engine/anim/clip_graph.h"
#include "engine/templates/template.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "framework/framework.h"

// For artists: scenes of their own in which they pick something from a list and look at it.
namespace Korvane {

ENUM(fxAttribute, Water, Fire, Lightning);

struct CutinData {
  FIELDS((AssetLink<Template>, mainTemplate), (AssetLink<Template>, fxTemplate), (fxAttribute, Attribute))
};

class CutinPreview : public Component {
  COMPONENT(CutinPreview, Component)
  SETTINGS((Ptr<Dropdown>, selector), (Ptr<Button>, Play), (std::vector<CutinData>, cutinList))
 public:
  // Nothing while one still plays.
  Task<> PlayCutin();

 protected:
  void OnStarted() override;
  // Until it is over.
  virtual Task<> Show(const CutinData* data, Ptr<Object> cutin);

 private:
  bool Spawn = false;
};

// With the caption and what belongs to the cut-in's element.
class CutinPreview_Caption : public CutinPreview {
  COMPONENT(CutinPreview_Caption, CutinPreview)
  SETTINGS((Ptr<Object>, CaptionRoot), (std::vector<Ptr<Object>>, AttributeWater),
           (std::vector<Ptr<Object>>, AttributeFire), (std::vector<Ptr<Object>>, AttributeLightning))
 protected:
  Task<> Show(const CutinData* data, Ptr<Object> cutin) override;
};

ENUM(SummonRank, Ready_N, Ready_R, Ready_SR, Ready_SSR, Result_UR);

struct SummonData {
  FIELDS((SummonRank, rank), (AssetLink<Clip>, clip), (std::string, spineStateName))
};

class SummonPreview : public Component {
  COMPONENT(SummonPreview, Component)
  SETTINGS((Ptr<Dropdown>, selector), (Ptr<Button>, Play), (Ptr<Animator>, targetAnimator),
           (Ptr<Animator>, spineAnimator), (std::vector<SummonData>, summonList))
 public:
  void PlaySelected();
  void PlayMainClip(const Shared<Clip>& clip);
  void PlaySpineState(const std::string& stateName);
  void StopMainClip() { _graph.reset(); }

 protected:
  void OnStarted() override;
  void OnDestroyed() override { StopMainClip(); }

 private:
  std::optional<ClipGraph> _graph;
};

}  // namespace Korvane
