/*
 * Swaps a building's materials for transparent clones and slides its root down, then undoes both.
 * Begin stores the place of rest in oriPoistion and sinks from there; Revert and RevertAt bring
 * the materials back and let it rise; MoveTo shifts a slide under way. Each renderer has its own
 * pair of original and clone, which outlives Revert and goes when another model comes or at
 * Release.
 */
#include "worldmap/objects/display/parts/BattleTransparency.h"

#include "resources/handles/ModelSettings.h"
#include "ui/widgets/tween/TweenPlace.h"
#include "worldmap/objects/MapUtils.h"

namespace SlgGame {

using host::Vec3;

void BattleTransparency::ShowSurfaces(bool transparent) {
  modelInTransparent = transparent;
  if (!setting_) return;
  SwapMaterials(transparent);
  for (const auto* list : {&setting_->AttackList, &setting_->DynamicAttackList})
    for (host::GameObject* part : *list)
      if (part) part->SetActive(!transparent);
}

void BattleTransparency::SwapMaterials(bool transparent) {
  host::Renderer* renderers[] = {setting_->MeshRenderer, subRenderer_ ? setting_->SubMeshRenderer.get() : nullptr};
  // The pair advances with the renderer, also past a null one, so the second renderer keeps the
  // second pair. A renderer already in the wanted state matches neither branch.
  for (Surface* surface = surfaces_; host::Renderer * renderer : renderers) {
    host::Material* material = renderer ? renderer->SharedMaterial() : nullptr;
    if (!transparent && material && material == surface->transparent) {
      renderer->SharedMaterial(surface->original);
    } else if (transparent && material && material != surface->transparent) {
      host::DestroyNow(surface->transparent);  // of an earlier battle: the building may have changed hands since
      *surface = {material, material->Clone()};
      MapUtils::SwitchMaterialSurfaceType(surface->transparent, true);
      renderer->SharedMaterial(surface->transparent);
    }
    ++surface;
  }
}

// From the height that it has, as the last slide may still go on.
void BattleTransparency::Slide(const Vec3& to) {
  if (!root_) return;
  tweenPosition = VkGUI::UITweener::Begin<VkGUI::TweenPosition>(root_, 1);
  tweenPosition->worldSpace = true;
  // x and z are those of the goal, so the root jumps there at once and only its height slides.
  tweenPosition->from = {to.x, root_->transform()->Position().y, to.z};
  tweenPosition->to = to;
  tweenPosition->ResetAndPlayForward();
}

void BattleTransparency::Begin(host::GameObject& root, MapModelSetting& setting) {
  if (setting_ != &setting) DropCopies();
  root_ = &root;
  setting_ = &setting;
  ShowSurfaces(true);
  // During a slide the root is between two heights, so the stored place stands. With rest at 10
  // and a depth of 3, a Begin while it rises through 8 sinks to 7, not to 5.
  if (!tweenPosition || !tweenPosition->Enabled()) oriPoistion = root.transform()->Position();
  Slide(oriPoistion - Vec3(0, depth_, 0));
}

// Opaque meanwhile: coloured copies are made of what is there, and would be transparent for good.
void BattleTransparency::Repaint(const std::function<void()>& paint) {
  if (!modelInTransparent || !setting_) return paint();
  SwapMaterials(false);
  paint();
  ShowSurfaces(true);  // also of parts that are new
}

void BattleTransparency::Revert() { RevertAt(oriPoistion); }

void BattleTransparency::RevertAt(const Vec3& position) {
  if (!modelInTransparent) return;
  ShowSurfaces(false);
  oriPoistion = position;
  Slide(position);
}

void BattleTransparency::MoveTo(const Vec3& position) {
  if (!tweenPosition) return;
  // Both ends shift by the same offset, so a running slide keeps its progress: from x 10 to x 14
  // adds 4 to each.
  Vec3 way = position - std::exchange(oriPoistion, position);
  tweenPosition->from += way;
  tweenPosition->to += way;
  // A finished tween no longer moves the root, so it is put at the sunken end by hand.
  if (modelInTransparent && !tweenPosition->Enabled()) root_->transform()->Position(tweenPosition->to);
}

void BattleTransparency::DropCopies() {
  for (Surface& surface : surfaces_) host::DestroyNow(std::exchange(surface, {}).transparent);
}

void BattleTransparency::Release() {
  // The originals go back first, or the renderers would be left with destroyed clones.
  if (modelInTransparent) ShowSurfaces(false);
  DropCopies();
  if (tweenPosition) tweenPosition->Enabled(false);
  tweenPosition = nullptr;
  root_ = nullptr;
  setting_ = nullptr;
}

}  // namespace SlgGame
