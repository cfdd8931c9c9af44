#pragma once
#include <optional>

#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VkGUI {

// Along a smooth way through at least two points.
class TweenPath : public UITweener, public TweenedPlace {
  DESCRIBE(TweenPath, UITweener)

 public:
  std::vector<host::Vec3> movePath;
  bool Orientation = false;  // objects outside a canvas face the way they go

  static TweenPath* Begin(host::GameObject* go, float duration, std::vector<host::Vec3> points);
  void RestPath();       // makes the way, where there is none yet
  void ForceRestPath();  // after movePath changed
  // The side that something faces which goes that way: 0 left, 1 up, 2 right, 3 down.
  static int FromMoveDirGetOrientation(const host::Vec3& way);
  void Fields(host::FieldList& f) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  void Face(host::Vec3 way);
  std::optional<VkGUITools::CRSpline> spline_;
};

}  // namespace VkGUI
