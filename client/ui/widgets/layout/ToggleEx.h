#pragma once
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Selectable.h"

// A toggle with a look for each of its states.
class ToggleEx : public host::Toggle {
  DESCRIBE(ToggleEx, host::Toggle)

 public:
  Ref<host::RectTransform> nodeShow;  // while it is on
  Ref<host::RectTransform> nodeHide;  // these two while it is off
  Ref<host::Graphic> hideGraphic;

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override {
    Toggle::Start();
    ShowMark(true);
  }
  void ShowMark(bool instant) override;
};
