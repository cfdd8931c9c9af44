#pragma once
#include "ui/widgets/tween/UITweener.h"

namespace VkGUI {

// Moves nothing: for developers who want a curve that was drawn as numbers in their code.
class TweenCurveExport : public UITweener {
  DESCRIBE(TweenCurveExport, UITweener)

 public:
  void ExportCurve() const;  // to the clipboard and the log

 protected:
  void OnUpdate(float, bool) override {}
};

}  // namespace VkGUI
