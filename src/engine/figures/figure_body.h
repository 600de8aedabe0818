#pragma once

#include "engine/draw/solids.h"
#include "engine/figures/figure_look.h"
#include "engine/object/object.h"

namespace engine {

// How a figure holds itself now.
struct FigurePose {
  float time = 0;   // seconds, for breathing and floating
  float step = 0;   // of its walk, in turns
  float pace = 0;   // 0 stands, 1 runs
  float swing = 0;  // of its arm: -1 drawn back, 1 struck
  float fall = 0;   // 1 lies on the ground
  float cheer = 0;  // arms up
  float hurt = 0;   // bent back
  bool armed = false;
};

enum class FigureAct { Stand, Run, Strike, Hurt, Die, Cheer };
// What the name of an animation says: "Attack_01", "Dead", "LobbySpecial1".
FigureAct ActNamed(std::string_view animation);
// Takes that part of the act, from 0 to 1.
void PoseFor(FigureAct act, float part, FigurePose& pose);

// It covers the head, as flowers or horns don't.
bool IsHat(Headwear headwear);

// Adds the parts of a figure 1.8 units high, which stands at the origin and looks along z.
void AddFigure(Solids& solids, const FigureLook& look, const FigurePose& pose);

// The turn that shows the faces of things to a viewer who looks down steeply: none from the side.
glm::quat LeanBack(Layer layer);

// Where its right hand is.
glm::vec3 HandOf(const FigureLook& look, const FigurePose& pose);

}  // namespace engine
