/*
 * Sorts an effect's renderers around an order set from outside and, if maskable, swaps their
 * materials for stencil copies. InitRender collects the renderers once, and the other methods work
 * on that list. Offsets come from RecordEffectOrder or RefreshEffectOrder, whichever fills
 * effectOrderDic first, and SetSortingOrder adds them to the given order. A change of scale or
 * maskability marks the effect dirty, and the next Update applies order and materials through
 * ForceUpdate. OnDisable and OnDestroyed give the original materials back.
 */
#include "ui/widgets/effects/UIEffectScale.h"

#include <map>

#include "host/canvas/Mask.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "host/particles/EffectRenderer.h"
#include "host/particles/ParticleSystem.h"

using host::Material;

REGISTER(UIEffectScale);

namespace {

// A copy that draws only inside so many masks. It goes with its last user.
std::shared_ptr<Ref<Material>> StencilMaterial(const Ref<Material>& original, int depth) {
  // Weak entries let a material go with its last user. The map itself is not freed, so a material
  // released during shutdown can still erase its entry.
  static auto& shared = *new std::map<std::pair<uint64_t, int>, std::weak_ptr<Ref<Material>>>;
  std::pair key(original.Id(), depth);
  if (auto known = shared[key].lock()) return known;
  Material* copy = original ? original->Clone() : new Material("effect");
  // One bit for a mask: depth 2 gives 3, binary 11, so a pixel passes the equal test only where
  // both bits are set. The write mask 0 leaves the stencil as the masks drew it.
  int inside = (1 << depth) - 1;
  constexpr int kEqual = 3, kKeep = 0, kAllColors = 15;
  copy->SetInt("_Stencil", inside);
  copy->SetInt("_StencilReadMask", inside);
  copy->SetInt("_StencilWriteMask", 0);
  copy->SetInt("_StencilComp", kEqual);
  copy->SetInt("_StencilOp", kKeep);
  copy->SetInt("_ColorMask", kAllColors);
  std::shared_ptr<Ref<Material>> made(new Ref<Material>(copy), [key](Ref<Material>* last) {
    host::DestroyNow(*last);
    shared.erase(key);
    delete last;
  });
  shared[key] = made;
  return made;
}

}  // namespace

void UIEffectScale::InitRender() {
  if (std::exchange(found_, true)) return;
  for (auto* renderer : gameObject()->GetComponentsInChildren<host::Renderer>(true))
    mScaleInfoArray.push_back(
        {renderer->GetComponent<host::ParticleSystem>(), renderer, renderer->SharedMaterial(), renderer->SortingOrder()});
}

void UIEffectScale::RecordEffectOrder() {
  if (effectOrderDic) return;
  InitRender();
  // The offset is the remainder by 100: an order of 203 gives 3. The map exists from here on even
  // if it stays empty, so a later call changes nothing.
  effectOrderDic.emplace();
  for (const ScaleInfo& info : mScaleInfoArray)
    if (info.renderer) (*effectOrderDic)[info.renderer] = info.renderer->SortingOrder() % 100;
}
void UIEffectScale::RefreshEffectOrder() {
  auto marks = gameObject()->GetComponentsInChildren<EffectOrder>(true);
  // A single mark on the effect's own node replaces the offsets; SetSortingOrder then doesn't look
  // at them.
  useNormal = marks.size() == 1 && marks[0]->gameObject() == gameObject();
  if (useNormal) normalCustomOrder = marks[0]->CustomOrder;
  // One that loads into a hidden screen has no active parts to go by.
  else if (!marks.empty() && !effectOrderDic)
    effectOrderDic = EffectOrder::OffsetsBelow(*gameObject(), !gameObject()->ActiveInHierarchy());
}

void UIEffectScale::SetSortingOrder(int order) {
  InitRender();
  // Kept so that ForceUpdate can apply it again. For order 500, an offset of 3 gives 503, and a
  // normal mark of 2 gives 502 for all renderers.
  order_ = order;
  for (const ScaleInfo& info : mScaleInfoArray) {
    if (!info.renderer) continue;
    if (useNormal || !effectOrderDic) info.renderer->SortingOrder(order + (useNormal ? normalCustomOrder : 0));
    else if (auto offset = effectOrderDic->find(info.renderer); offset != effectOrderDic->end())
      info.renderer->SortingOrder(order + offset->second);
  }
}
void UIEffectScale::SetSortingOrderForce(int order) {
  InitRender();
  order_ = -1;  // or the next update would bring the old one back
  for (const ScaleInfo& info : mScaleInfoArray)
    if (info.renderer) info.renderer->SortingOrder(order + normalCustomOrder);
}

void UIEffectScale::ScaleInfo::Unmask() {
  // If the renderer has been given another material in the meantime, that one stays.
  if (stencil && renderer && renderer->SharedMaterial() == stencil->get()) renderer->SharedMaterial(original);
  stencil = nullptr;
}

void UIEffectScale::SetModifiedMaterial() {
  InitRender();
  int depth = maskable_ ? std::min(host::Mask::StencilDepth(transform()), host::Mask::kMostMasks) : 0;
  for (ScaleInfo& info : mScaleInfoArray) {
    // Without this hold, Unmask could release the last share, and the same copy would be destroyed
    // and cloned again at once.
    auto kept = info.stencil;  // it may serve again
    info.Unmask();
    if (!info.renderer || depth == 0) continue;
    // Read after Unmask, or the masked copy would be taken for the original.
    info.original = info.renderer->SharedMaterial();
    // An EffectRenderer without a material gets a new one to carry the stencil; other renderers
    // without one are skipped.
    if (!info.original && !dynamic_cast<host::EffectRenderer*>(info.renderer.get())) continue;
    info.stencil = StencilMaterial(info.original, depth);
    info.renderer->SharedMaterial(*info.stencil);
  }
}

void UIEffectScale::ForceUpdate() {
  mDirty = false;
  // Below 0 no order has been set, and the renderers keep their own.
  if (order_ >= 0) SetSortingOrder(order_);
  SetModifiedMaterial();
}
void UIEffectScale::Update() {
  if (mDirty) ForceUpdate();
}
// A list may make it or show it again after this frame's updates.
void UIEffectScale::OnEnable() {
  mDirty = true;
  if (maskable_) SetModifiedMaterial();
}
void UIEffectScale::OnDisable() {
  for (ScaleInfo& info : mScaleInfoArray) info.Unmask();
}
// What it loaded into a hidden screen was masked though it never woke.
void UIEffectScale::OnDestroyed() {
  for (ScaleInfo& info : mScaleInfoArray) {
    info.Unmask();
    if (info.renderer) info.renderer->SortingOrder(info.order);
  }
  Component::OnDestroyed();
}

// The copy masks its renderers itself, and can't tell their offsets any more from the orders of now.
void UIEffectScale::OnCopied(const host::Copies& copies) {
  UIEffectScale& copy = *copies.Of(this);
  copy.strayed = ofControl || strayed;
  // The keys are renderers, so the offsets must be entered again under the copied ones.
  if (effectOrderDic) copy.effectOrderDic.emplace();
  for (const ScaleInfo& info : mScaleInfoArray) {
    host::Renderer* renderer = info.renderer ? copies.Of(info.renderer.get()) : nullptr;
    if (!renderer) continue;
    // The copy has no share in the stencil material and would otherwise record it as its original.
    if (info.stencil && renderer->SharedMaterial() == info.stencil->get()) renderer->SharedMaterial(info.original);
    if (effectOrderDic && effectOrderDic->contains(info.renderer))
      (*copy.effectOrderDic)[renderer] = effectOrderDic->at(info.renderer);
  }
}

void UIEffectScale::ResetToBegin() {
  InitRender();
  for (const ScaleInfo& info : mScaleInfoArray) {
    if (!info.system) continue;
    info.system->Stop(true, host::ParticleSystem::StopBehavior::StopEmittingAndClear);
    info.system->Time(0);
    info.system->Play();
  }
}
