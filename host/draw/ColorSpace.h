#pragma once
// Pictures, targets and every colour that the host is given are in gamma space, as a screen shows them. What the game
// hands to a shader as linear, that shader turns back with ToGamma.
#include "host/base/Math.h"

namespace host {

float GammaToLinear(float value);
float LinearToGamma(float value);
// Alpha stays.
inline Color GammaToLinear(const Color& c) { return {GammaToLinear(c.r), GammaToLinear(c.g), GammaToLinear(c.b), c.a}; }

}  // namespace host
