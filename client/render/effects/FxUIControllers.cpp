/*
 * Carries alpha and colour from components to what is drawn, in LateUpdate and only when the value
 * differs from the one last written. Two of the controllers write to property blocks and leave the
 * materials alone, and they may share a renderer, so each changes just its own property in the
 * block. The third writes into the materials of graphics, which it looks for again in each frame
 * until it finds some.
 */
#include "render/effects/FxUIControllers.h"

#include "engine/core/D.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Graphic.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using host::PropertyBlock;
using host::Renderer;

REGISTER(FxUIAlphaController);
REGISTER(FxUIColorController);
REGISTER(FxUIColorControllerUI);

namespace {

const char kTint[] = "_TintColor";

// Starts from the renderer's present block, since setting a block replaces the whole of it and
// would lose another controller's property. The static block is shared by all calls, so change
// must not call this again.
template <class Change>
void ChangeBlocks(const std::vector<Ref<Renderer>>& renderers, Change change) {
  static PropertyBlock block;  // keeps its memory
  for (Renderer* renderer : renderers) {
    if (!renderer) continue;
    if (const PropertyBlock* own = renderer->GetPropertyBlock()) block = *own;
    else block.Clear();
    change(block);
    renderer->SetPropertyBlock(&block);
  }
}

}  // namespace

void FxUIAlphaController::Awake() {
  if (PropertyName.empty()) return Enabled(false);
  GetRenderers();
}

void FxUIAlphaController::GetRenderers() {
  PropertyID = PropertyName;
  renderers.clear();
  for (auto* renderer : gameObject()->GetComponentsInChildren<Renderer>(true)) {
    if (!renderer->SharedMaterial() || !renderer->SharedMaterial()->HasProperty(PropertyID)) continue;
    renderer->SetPropertyBlock(nullptr);
    renderers.emplace_back(renderer);
  }
  // With the blocks cleared the materials' own values show, and 1 counts as written: an alpha of
  // 0.5 is written in the next LateUpdate, an alpha of 1 isn't.
  mLastAlpha = 1;
}

void FxUIAlphaController::LateUpdate() {
  if (!ignoreCanvasGroup) {
    // The list is built once and again after a change of parent. Disabled groups are kept in it,
    // as they may be enabled later.
    if (!std::exchange(groupsKnown_, true)) {
      canvasGroupList.clear();
      for (host::Transform* at = transform(); at; at = at->Parent())
        for (auto* group : at->gameObject()->GetComponents<host::CanvasGroup>()) canvasGroupList.emplace_back(group);
      // The screen before may have faded out, and this one may have no group.
      if (own_) Alpha(*own_);
    }
    float faintest = INFINITY;
    for (host::CanvasGroup* group : canvasGroupList)
      if (group && group->Enabled()) faintest = std::min(faintest, group->Alpha());
    if (faintest < INFINITY) {
      // Only the first time, or else a group's alpha would be taken for the controller's own in
      // the next frame.
      if (!own_) own_ = alpha;
      alpha = faintest;
    }
  }
  if (std::exchange(mLastAlpha, alpha) != alpha)
    ChangeBlocks(renderers, [&](PropertyBlock& block) { block.SetFloat(PropertyID, alpha); });
}

// The copy may come where there is no group.
void FxUIAlphaController::OnCopied(const host::Copies& copies) {
  if (own_) copies.Of(this)->Alpha(*own_);
}

void FxUIColorController::Awake() {
  if (PropertyName.empty()) return Enabled(false);
  PropertyID = PropertyName;
  for (auto* renderer :
       IncludeChildren ? gameObject()->GetComponentsInChildren<Renderer>(true) : gameObject()->GetComponents<Renderer>())
    if (renderer->SharedMaterial()) renderers.emplace_back(renderer);
  // Writes at once, so that the colour is there before the first LateUpdate.
  LateUpdate();
  mLastColor.reset();  // an alpha controller that wakes after it clears what stands there
}

void FxUIColorController::LateUpdate() {
  const host::Color& shown = UseHDRColor ? hdrColor : color;
  if (std::exchange(mLastColor, shown) != shown)
    ChangeBlocks(renderers, [&](PropertyBlock& block) { block.SetColor(PropertyID, shown); });
}

void FxUIColorController::Fields(host::FieldList& f) {
  f("color", color);
  f("hdrColor", hdrColor);
  f("UseHDRColor", UseHDRColor);
  f("PropertyName", PropertyName);
  f("IncludeChildren", IncludeChildren);
}

void FxUIColorControllerUI::Awake() {
  // Counts the material's colour as written, so nothing is set until somebody changes it.
  if (Find()) mLastColor = color = mMaterials[0]->GetColor(kTint);
}

bool FxUIColorControllerUI::Find() {
  if (!mMaterials.empty()) return true;
  for (auto* graphic :
       IncludeChildren ? gameObject()->GetComponentsInChildren<host::Graphic>(true) : gameObject()->GetComponents<host::Graphic>())
    if (host::Material* material = graphic->Material(); material && material->HasProperty(kTint)) mMaterials.emplace_back(material);
  return !mMaterials.empty();
}

void FxUIColorControllerUI::LateUpdate() {
  if (!Find()) {
    // Calls 1 to 100 only wait; the 101st reports and switches off. Enabling it again starts the
    // count at 0.
    if (++FindCount <= 100) return;
    VlkGame::D::Error("FxUIColorControllerUI Find _TintColor Property Error!!!!");
    return Enabled(false);
  }
  if (std::exchange(mLastColor, color) == color) return;
  for (host::Material* material : mMaterials)
    if (material) material->SetColor(kTint, color);
}
