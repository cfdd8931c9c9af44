#pragma once
#include "host/base/AnimationCurve.h"
#include "host/objects/Component.h"

namespace VkGUI {

enum class TweenGroupType { Single, RowCol };  // which items come together
enum class TweenLoopType { Always, Once };     // after each change of a list, or once while its screen shows

// How the items of a list come. Seconds.
struct LayoutTweenData {
  static const host::AnimationCurve Curve;
  bool bAlpha = true;
  float alphaStart = 0, alphaDuration = 0.2f;
  host::AnimationCurve alphaCurve = Curve;
  bool bScale = true;
  host::Vec3 scaleStart{1};
  float scaleDuration = 0.1f;
  host::AnimationCurve scaleCurve = Curve;
  bool bPosition = false;
  host::Vec3 positionStart{1};
  float positionDuration = 0.1f;
  host::AnimationCurve positionCurve = Curve;
  TweenGroupType groupType = TweenGroupType::Single;
  float spaceTime = 0.03f;  // from one group to the next
  TweenLoopType loopType = TweenLoopType::Once;
  float allDelayTime = 0;
  void Fields(host::FieldList& f);
};

// How an item goes.
struct LayoutItemRemoveTweenData {
  bool bAlpha = false;
  float alphaStart = 1, alphaEnd = 0, alphaDuration = 0.5f;
  host::AnimationCurve alphaCurve = host::AnimationCurve::Line();
  float alphaDelay = 0;
  bool bScale = true;
  host::Vec3 scaleStart{1}, scaleEnd{0};
  float scaleDuration = 0.5f;
  host::AnimationCurve scaleCurve = host::AnimationCurve::Line();
  float scaleDelay = 0, delayTime = 0;
  void Fields(host::FieldList& f);
};

// Stand on the node of the list.
class LayoutTweenConfig : public host::Component {
  DESCRIBE(LayoutTweenConfig, host::Component)
 public:
  LayoutTweenData TweenData;
  void Fields(host::FieldList& f) override { f("TweenData", TweenData); }
};
class LayoutItemRemoveTweenConfig : public host::Component {
  DESCRIBE(LayoutItemRemoveTweenConfig, host::Component)
 public:
  LayoutItemRemoveTweenData TweenData;
  void Fields(host::FieldList& f) override { f("TweenData", TweenData); }
};

}  // namespace VkGUI
