#pragma once
#include <optional>

#include "ui/widgets/tween/TweenPlace.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VkGUI {

// Along a smooth way through at least two points.
class TweenPath : public UITweener {
  DESCRIBE(TweenPath, UITweener)

 public:
  std::vector<host::Vec3> movePath;
  TweenedPlace place;
  bool Orientation = false;  // objects outside a canvas face the way they go

  static TweenPath* Begin(host::GameObject* go, float duration, std::vector<host::Vec3> points);
  void ForceRestPath() { spline_.reset(); }  // after movePath changed
  void Fields(host::FieldList& f) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  void Face(host::Vec3 way);
  std::optional<VkGUITools::CRSpline> spline_;
};

}  // namespace VkGUI
