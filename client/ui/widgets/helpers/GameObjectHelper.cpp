/*
 * Converts a canvas rectangle to screen pixels, opens links, reads bit masks from text and tells
 * whether the pointer is down. The functions keep no state and don't call each other, apart from
 * the shorter GetRectInGuiSpace, which looks up the canvas and hands over to the longer.
 */
#include "ui/widgets/helpers/GameObjectHelper.h"

#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/window/Input.h"

namespace SlgGame {

host::Rect GameObjectHelper::GetRectInGuiSpace(const host::RectTransform* rectTransform, const host::Canvas* canvas) {
  auto corners = rectTransform->WorldCorners();
  host::Camera* camera = canvas ? canvas->EventCamera() : nullptr;
  host::Vec2 first = host::RectTransform::WorldToScreen(camera, corners[1]),
             last = host::RectTransform::WorldToScreen(camera, corners[3]);
  // Screen points count y from below, so the upper left corner is turned over: on a screen 600
  // high, a top edge at 420 gives 180.
  return {first.x, float(host::Screen::Height()) - first.y, last.x - first.x, first.y - last.y};
}
host::Rect GameObjectHelper::GetRectInGuiSpace(const host::RectTransform* rectTransform) {
  return GetRectInGuiSpace(rectTransform, rectTransform->gameObject()->GetComponentInParent<host::Canvas>());
}

void GameObjectHelper::OpenUrl(const std::string& url) {
  if (url.empty()) return;
  VlkGame::D::Error("url = " + url);
  host::Device::OpenUrl(url);
}

}  // namespace SlgGame

int32_t CommonUtils::GetMask(std::string_view str) {
  int32_t mask = 0;
  // The first digit ends up highest, and whatever isn't '1' counts as 0: "1x10" goes 1, 2, 5, 10.
  for (char digit : str) mask = host::ShiftLeft(mask, 1) | (digit == '1');
  return mask;
}
bool CommonUtils::IsPressed() {
  using host::Input;
  return Input::MouseButton(0) || (Input::TouchCount() > 0 && Input::GetTouch(0).phase < host::TouchPhase::Ended);
}
