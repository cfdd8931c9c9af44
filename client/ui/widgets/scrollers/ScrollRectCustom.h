#pragma once
#include "host/canvas/ScrollRect.h"

// A scroll area that code can send gliding. A finger stops that.
class ScrollRectCustom : public host::ScrollRect {
  DESCRIBE(ScrollRectCustom, host::ScrollRect)

 public:
  float smonthSpeed = 10;  // parts of the rest of the way, a second

  // The content's local position stays between 0 and as far below as the content is larger than the area.
  void Scroll(float offset, float speed);
  void OnBeginDrag(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void LateUpdate() override;

 private:
  int Axis() const { return Horizontal() ? 0 : 1; }
  float target_ = 0;
  bool scrolling_ = false;
};
