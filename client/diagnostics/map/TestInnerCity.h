#pragma once
#include "host/base/Math.h"
#include "host/objects/Component.h"

// Reveals one or two rectangles of the fog whose controller is on the same object.
class TestInnerCity : public host::Component {
  DESCRIBE(TestInnerCity, host::Component)

 public:
  int32_t Width = 45, Height = 25;  // in blocks
  host::Vec2 pos{0}, size{1};
  bool playAni = true, usePos2 = false;
  host::Vec2 pos2{0}, size2{1};

  void TestAdd();
  void Fields(host::FieldList& f) override;
};
