#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace host {
class Renderer;
}

// Marks a part of an effect: its renderers are drawn so much later than the rest.
class EffectOrder : public host::Component {
  DESCRIBE(EffectOrder, host::Component)

 public:
  int CustomOrder = -1;
  void Fields(host::FieldList& f) override { f("CustomOrder", CustomOrder); }
};

// Keeps an effect's renderers in order between the canvases of the screens. Each has an offset: its own order as the
// artist set it, or what the marks above it say.
class UIEffectScale : public host::Component {
  DESCRIBE(UIEffectScale, host::Component)

 public:
  void RecordEffectOrder();   // takes the artist's
  void RefreshEffectOrder();  // takes the marks
  void SetSortingOrder(int order);
  void SetSortingOrderForce(int order);  // one for all; a single mark on the effect itself still counts

 private:
  struct Shown {
    host::Ref<host::Renderer> renderer;
    int offset = 0;
  };
  void InitRender();
  std::vector<Shown> shown_;
  int common_ = 0;
};
