#pragma once
// Controls for tools, stated anew in every frame and drawn over everything else. It costs nothing while nobody listens.
//
//   Gui::Drawing() += {this, &Tool::OnGUI};
//   void Tool::OnGUI() { if (Gui::Button({10, 10, 300, 60}, "Again")) Restart(); }
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {

class Font;

class Gui {
 public:
  enum class Align { UpperLeft, MiddleLeft, Middle };

  // After LateUpdate. Handlers may call Dear ImGui themselves, too.
  static Action<>& Drawing();
  // For characters beyond Latin; each shows from the frame after the one that first used it.
  static Ref<Font>& Fallback();

  // Places are in pixels from the upper left. A text that is too large reaches beyond its place.
  static void Label(const Rect& place, const std::string& text, const Color& color = {}, float fontSize = 48,
                    Align align = Align::UpperLeft);
  static bool Button(const Rect& place, const std::string& text, float fontSize = 48);
  static void Toggle(const Rect& place, bool& on, const std::string& text, float fontSize = 48);
};

}  // namespace host
