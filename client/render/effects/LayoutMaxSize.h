#pragma once
#include "host/canvas/Text.h"

// Cuts the text of its object to so many lines, and ends it with three dots.
class LayoutMaxSize : public host::Component {
  DESCRIBE(LayoutMaxSize, host::Component)

 public:
  int maxLine = 2;  // 0: any number

  void Fields(host::FieldList& f) override { f("maxLine", maxLine); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  int LinesOf(std::string_view words);

  Ref<host::Text> _cacheText;
  host::TextGenerator layout_;  // does nothing while text and rectangle stay the same
};

struct UIRectTransformEx {
  // Its own or the nearest above it, as far as rectangles reach.
  static host::Canvas* GetCanvas(host::RectTransform* rect);
};
