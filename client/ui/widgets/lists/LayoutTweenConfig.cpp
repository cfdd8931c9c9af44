/*
 * Registers the two tween components and lists the fields of their data by name, for items that
 * come into a list and items that go.
 */
#include "ui/widgets/lists/LayoutTweenConfig.h"

namespace VkGUI {

REGISTER(LayoutTweenConfig);
REGISTER(LayoutItemRemoveTweenConfig);

// Default of the alpha, scale and position curves for arriving items; removal starts from
// AnimationCurve::Line() instead.
const host::AnimationCurve LayoutTweenData::Curve{{{0, 0, 2, 2}, {1, 1, 0, 0}}};

// Curves are handed over as their keys alone. A member added to the struct stays out of the list
// until it gets a line here.
void LayoutTweenData::Fields(host::FieldList& f) {
  f("bAlpha", bAlpha);
  f("alphaStart", alphaStart);
  f("alphaDuration", alphaDuration);
  f("alphaCurve", alphaCurve.keys);
  f("bScale", bScale);
  f("scaleStart", scaleStart);
  f("scaleDuration", scaleDuration);
  f("scaleCurve", scaleCurve.keys);
  f("bPosition", bPosition);
  f("positionStart", positionStart);
  f("positionDuration", positionDuration);
  f("positionCurve", positionCurve.keys);
  f("groupType", groupType);
  f("spaceTime", spaceTime);
  f("loopType", loopType);
  f("allDelayTime", allDelayTime);
}

void LayoutItemRemoveTweenData::Fields(host::FieldList& f) {
  f("bAlpha", bAlpha);
  f("alphaStart", alphaStart);
  f("alphaEnd", alphaEnd);
  f("alphaDuration", alphaDuration);
  f("alphaCurve", alphaCurve.keys);
  f("alphaDelay", alphaDelay);
  f("bScale", bScale);
  f("scaleStart", scaleStart);
  f("scaleEnd", scaleEnd);
  f("scaleDuration", scaleDuration);
  f("scaleCurve", scaleCurve.keys);
  f("scaleDelay", scaleDelay);
  f("delayTime", delayTime);
}

}  // namespace VkGUI
