/*
 * Turns the tween's curve into the source text of a float array, its numbers marked "f" and joined
 * by ", ", and sends the same text to the clipboard and the log.
 */
#include "ui/widgets/tween/TweenCurveExport.h"

#include "engine/core/D.h"
#include "host/window/Clipboard.h"
#include "ui/widgets/tween/VkGUITools.h"

namespace VkGUI {

REGISTER(TweenCurveExport);

void TweenCurveExport::ExportCurve() const {
  std::string numbers;
  for (float number : VkGUITools::AnimationCurveUtil::CurveToFloatArray(animationCurve))
    numbers += (numbers.empty() ? "" : ", ") + host::ToText(number) + "f";
  std::string text = "float[] dataArray = new float[] { " + numbers + "};";
  host::Clipboard::Text(text);
  VlkGame::D::Log(text);
}

}  // namespace VkGUI
