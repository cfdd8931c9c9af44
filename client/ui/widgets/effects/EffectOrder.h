#pragma once
// Components that say when the renderers below a node of a screen are drawn.
#include <unordered_map>

#include "host/objects/Component.h"

namespace host {
class Canvas;
class Renderer;
}  // namespace host

// Marks a part of an effect: its renderers are drawn so much later than the rest. Marks in one another add up.
class EffectOrder : public host::Component {
  DESCRIBE(EffectOrder, host::Component)

 public:
  using Offsets = std::unordered_map<Ref<host::Renderer>, int, host::RefHash, host::RefSame>;

  int CustomOrder = -1;
  Ref<host::Canvas> UICanvas;
  int UICanvasOrderInLayer = 0;
  bool Is2DAnim = false;  // made of sprites, which keep their own orders
  int StandardOrder = 0;

  // Of the renderers that lie below a mark, at or below `root`.
  static Offsets OffsetsBelow(const host::GameObject& root, bool inactiveToo);
  void RefreshSortingOrder();  // of all but sprites
  void RefreshUICanvas();
  void RefreshSpriteRenderer(int lastOrder);  // shifts the sprites from that standard order to the one of now
  void Fields(host::FieldList& f) override;
};

namespace VkGUI {

class RendererDepth : public host::Component {
  DESCRIBE(RendererDepth, host::Component)

 public:
  int Order() const { return order_; }
  void Order(int order);  // a new one goes to the active renderers
  void Fields(host::FieldList& f) override { f("order", order_); }

 private:
  int order_ = 0;
};

}  // namespace VkGUI

// Holds the renderers that it finds at its start at one order, in the default layer.
class UIEffectRenderqueue : public host::Component {
  DESCRIBE(UIEffectRenderqueue, host::Component)

 public:
  int RenderSortQueue = 0;
  void Fields(host::FieldList& f) override { f("RenderSortQueue", RenderSortQueue); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  std::vector<Ref<host::Renderer>> m_effectRenders;
};

// Takes the place of a canvas that the artist used only for its order.
class UIEffectCanvas : public host::Component {
  DESCRIBE(UIEffectCanvas, host::Component)

 public:
  int CustomSortOrder = 0;
  void Fields(host::FieldList& f) override { f("CustomSortOrder", CustomSortOrder); }

 protected:
  void OnEnable() override;
};
