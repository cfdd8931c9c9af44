/*
 * Gives its node a child with a SpriteMask in Start, and scales that child to the node's rectangle
 * there and again whenever the node is enabled or its rectangle changes.
 */
#include "ui/widgets/effects/UIEffectMask.h"

#include "host/canvas/RectTransform.h"
#include "host/draw/BuiltIn.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "host/particles/SpriteMask.h"
#include "ui/framework/facade/UI.h"

namespace VlkGame {

REGISTER(UIEffectMask);

// A hundredth of a unit large. Only its rectangle counts.
static host::Sprite* OnePixel() {
  static Ref<host::Sprite> sprite;
  // All masks share this sprite; it is made anew if the last one is gone.
  if (!sprite) host::EndWithWindow(sprite = new host::Sprite(nullptr, {0, 0, 1, 1}));
  return sprite;
}

void UIEffectMask::Start() {
  auto* node = host::GameObject::Create(Name() + "_EffectMask", transform());
  node->Layer(Facade::UI::Externals::LayerDefUI);
  m_SpriteMask = node->AddComponent<host::SpriteMask>();
  m_SpriteMask->sprite = OnePixel();
  m_SpriteMask->isCustomRangeActive = CustomRange;
  m_SpriteMask->frontSortingOrder = FrontSortingOrder;
  m_SpriteMask->backSortingOrder = BackSortingOrder;
  OnRectChanged();
}

void UIEffectMask::OnEnable() {
  UIBehaviour::OnEnable();
  OnRectChanged();  // nobody told it while it was hidden
}

void UIEffectMask::OnRectChanged() {
  // Both callers can come before Start has made the mask, hence the check. The sprite measures
  // 0.01 units, so times 100 it is one unit, and a rectangle of 300 by 50 needs the scale 300, 50
  // times that 100.
  if (m_SpriteMask && rectTransform()) m_SpriteMask->transform()->LocalScale({rectTransform()->Size() * 100.0f, 0});
}

// The copy makes its own.
void UIEffectMask::OnCopied(const host::Copies& copies) {
  if (m_SpriteMask) host::DestroyNow(copies.Of(m_SpriteMask->gameObject()));
}

void UIEffectMask::Fields(host::FieldList& f) {
  f("CustomRange", CustomRange);
  f("FrontSortingOrder", FrontSortingOrder);
  f("BackSortingOrder", BackSortingOrder);
}

}  // namespace VlkGame
