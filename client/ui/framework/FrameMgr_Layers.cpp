// Which screen lies over which, and the black background between them.
#include "host/canvas/Image.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"
#include "ui/widgets/tween/TweenLook.h"

namespace VlkGame {

// Two screens can't lie at the same height.
void FrameMgr::HideSameOrder(Frame& frame) {
  host::Canvas* canvas = frame.Canvas();
  if (!canvas) return;
  for (const std::string& name : std::vector(visible_)) {
    Frame* other = GetFrame(name);
    if (!other || other == &frame || !other->Canvas() || other->Canvas()->SortingOrder() != canvas->SortingOrder()) continue;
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

// Under the topmost screen that wants it, as dark as that one asks.
void FrameMgr::SetBlackBack() {
  if (IsHideBlackBack) return;
  const Frame* source = nullptr;
  int order = 0;
  float planeDistance = 0;
  for (const std::string& name : visible_) {
    Frame* frame = GetFrame(name);
    host::Canvas* bottom = frame && frame->HasBlackBg ? frame->GetBottomPanel() : nullptr;
    if (!bottom || (source && bottom->SortingOrder() <= order)) continue;
    source = frame;
    order = bottom->SortingOrder();
    planeDistance = bottom->PlaneDistance();
    if (planeDistance >= float(frame->PlaneDistanceOffset())) planeDistance -= float(frame->PlaneDistanceOffset());
  }
  if (!source) {
    Hide(BLACK_BACKGROUND, {});
    return;
  }
  if (order < 1) return;
  Frame* back = GetFrame(BLACK_BACKGROUND);
  if (!back) {
    Show(BLACK_BACKGROUND, {{}, {}, false, source->BlackAlpha});
    return;
  }
  if (!back->IsResOK()) return;

  float alpha = float(source->BlackAlpha) / 255;
  auto tweens = back->gameObject()->GetComponentsInChildren<VkGUI::TweenAlpha>(true);
  for (VkGUI::TweenAlpha* tween : tweens) {
    if (tween->style != VkGUI::UITweener::Style::OnShow) continue;
    tween->from = 0;
    tween->to = alpha;
  }
  if (tweens.empty())
    for (host::Image* image : back->gameObject()->GetComponentsInChildren<host::Image>(true)) {
      host::Color color = image->Color();
      color.a = alpha;
      image->Color(color);
    }
  Show(BLACK_BACKGROUND, {{}, {}});
  if (!back->Canvas()) return;
  back->Canvas()->PlaneDistance(planeDistance + 1);
  back->Canvas()->SortingOrder(order - 5);
}

}  // namespace VlkGame
