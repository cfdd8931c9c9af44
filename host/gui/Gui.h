#pragma once
// Controls for tools, stated anew in every frame and drawn over everything else. It costs nothing while nobody listens.
//
//   Gui::Drawing() += {this, &Tool::OnGUI};
//   void Tool::OnGUI() { if (Gui::Button({10, 10, 300, 60}, "Again")) Restart(); }
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {

class Gui {
 public:
  // After LateUpdate. Handlers may call Dear ImGui themselves, too.
  static Action<>& Drawing();

  // Places are in pixels from the upper left.
  static void Label(const Rect& place, const std::string& text, const Color& color = {}, float fontSize = 48);
  static bool Button(const Rect& place, const std::string& text, float fontSize = 48);
};

}  // namespace host
