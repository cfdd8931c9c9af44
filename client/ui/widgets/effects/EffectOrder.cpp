/*
 * Sets the sorting orders of renderers below a node. EffectOrder sums the marks above each
 * renderer and adds the canvas's order, which RefreshUICanvas must fetch before
 * RefreshSortingOrder uses it; sprites are shifted separately. The other components give their
 * renderers one common order, on change or in each update, or keep a canvas's order after removing
 * it.
 */
#include "ui/widgets/effects/EffectOrder.h"

#include "host/canvas/Canvas.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/GameObject.h"

using host::Renderer;

REGISTER(EffectOrder);
REGISTER(VkGUI::RendererDepth);
REGISTER(UIEffectRenderqueue);
REGISTER(UIEffectCanvas);

EffectOrder::Offsets EffectOrder::OffsetsBelow(const host::GameObject& root, bool inactiveToo) {
  Offsets offsets;
  for (EffectOrder* mark : root.GetComponentsInChildren<EffectOrder>(inactiveToo))
    for (Renderer* renderer : mark->gameObject()->GetComponentsInChildren<Renderer>(inactiveToo))
      offsets[renderer] += mark->CustomOrder;
  return offsets;
}

void EffectOrder::RefreshSortingOrder() {
  if (Is2DAnim) return;
  for (const auto& [renderer, offset] : OffsetsBelow(*gameObject(), true))
    if (!dynamic_cast<host::SpriteRenderer*>(renderer.get())) renderer->SortingOrder(UICanvasOrderInLayer + offset);
}
void EffectOrder::RefreshUICanvas() {
  if (UICanvas) UICanvasOrderInLayer = UICanvas->SortingOrder();
}
void EffectOrder::RefreshSpriteRenderer(int lastOrder) {
  // A hidden node has no active children to find, so inactive ones are then included.
  for (auto* sprite : gameObject()->GetComponentsInChildren<host::SpriteRenderer>(!gameObject()->ActiveInHierarchy()))
    sprite->SortingOrder(sprite->SortingOrder() + StandardOrder - lastOrder);
}
void EffectOrder::Fields(host::FieldList& f) {
  f("CustomOrder", CustomOrder);
  f("UICanvas", UICanvas);
  f("UICanvasOrderInLayer", UICanvasOrderInLayer);
  f("Is2DAnim", Is2DAnim);
  f("StandardOrder", StandardOrder);
}

void VkGUI::RendererDepth::Order(int order) {
  if (order == order_) return;
  order_ = order;
  for (Renderer* renderer : gameObject()->GetComponentsInChildren<Renderer>(!gameObject()->ActiveInHierarchy()))
    renderer->SortingOrder(order);
}

void UIEffectRenderqueue::Start() {
  for (Renderer* renderer : gameObject()->GetComponentsInChildren<Renderer>(true))
    m_effectRenders.emplace_back(renderer)->SortingLayer(0);
}
void UIEffectRenderqueue::Update() {
  for (Renderer* renderer : m_effectRenders)
    if (renderer) renderer->SortingOrder(RenderSortQueue);
}

void UIEffectCanvas::OnEnable() {
  auto* canvas = GetComponent<host::Canvas>();
  if (!canvas) return;
  CustomSortOrder = canvas->SortingOrder();
  // The order is read before this. At the next enabling no canvas is found and the saved order
  // stays.
  host::DestroyNow(canvas);
}
