// Which screen lies over which, and the black background between them.
#include "host/canvas/Image.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"
#include "ui/widgets/tween/TweenLook.h"

namespace VlkGame {

// The black background fades in to that; without a tween, or while it is there already, it has it at once.
static void Darken(const Frame& back, float alpha) {
  auto tweens = back.gameObject()->GetComponentsInChildren<VkGUI::TweenAlpha>(true);
  for (VkGUI::TweenAlpha* tween : tweens) {
    if (tween->style != VkGUI::UITweener::Style::OnShow) continue;
    tween->from = 0;
    tween->to = alpha;
    if (back.IsOpen() && !back.IsOnShwTweenPlaying()) tween->value(alpha);
  }
  if (!tweens.empty()) return;
  for (host::Image* image : back.gameObject()->GetComponentsInChildren<host::Image>(true)) {
    host::Color color = image->Color();
    color.a = alpha;
    image->Color(color);
  }
}

// Two screens can't lie at the same height. An opener leaves by itself, and comes back.
void FrameMgr::HideSameOrder(Frame& frame) {
  host::Canvas* canvas = frame.Canvas();
  if (!canvas) return;
  for (const std::string& name : std::vector(visible_)) {
    Frame* other = GetFrame(name);
    if (!other || other == &frame || name == frame.GetOpenByFrameName() || !other->Canvas() ||
        other->Canvas()->SortingOrder() != canvas->SortingOrder())
      continue;
    if (frame.ResName == BLACK_BACKGROUND) {
      canvas->PlaneDistance(other->Canvas()->PlaneDistance() - 100);
    } else {
      other->ClearUIContext();
      Hide(name, {});
      return;
    }
  }
}

void FrameMgr::PlaceOverOpener(Frame& frame) {
  Frame* opener = GetFrame(frame.GetOpenByFrameName());
  if (opener && opener->Canvas() && frame.Canvas() && opener->GetBottomPanel())
    frame.SetSupplementOrder(opener->GetBottomPanel()->SortingOrder());
}

Frame* FrameMgr::TopmostOverBlack() const {
  Frame* topmost = nullptr;
  auto order = [](Frame& frame) { return frame.GetBottomPanel()->SortingOrder(); };
  for (const std::string& name : visible_) {
    Frame* frame = GetFrame(name);
    const bool wants = frame && frame->HasBlackBg && frame->CanvasEnable() && frame->GetBottomPanel();
    if (wants && (!topmost || order(*frame) > order(*topmost))) topmost = frame;
  }
  return topmost;
}

// Under the topmost screen that wants it, as dark as that one asks.
void FrameMgr::SetBlackBack() {
  if (IsHideBlackBack) return;
  Frame* over = TopmostOverBlack();
  if (!over) return Hide(BLACK_BACKGROUND, {});
  const host::Canvas& bottom = *over->GetBottomPanel();
  if (bottom.SortingOrder() < 1) return;

  Frame* back = GetFrame(BLACK_BACKGROUND);
  if (back && !back->IsResOK()) return;  // it comes here again once it has loaded
  if (back) Darken(*back, float(over->BlackAlpha) / 255);
  back = Show(BLACK_BACKGROUND, {{}, {}, false, over->BlackAlpha});
  if (!back || !back->Canvas()) return;
  const auto hidden = float(over->PlaneDistanceOffset());
  const float distance = bottom.PlaneDistance();
  back->Canvas()->PlaneDistance((distance >= hidden ? distance - hidden : distance) + 1);
  back->Canvas()->SortingOrder(bottom.SortingOrder() - 5);
}

}  // namespace VlkGame
