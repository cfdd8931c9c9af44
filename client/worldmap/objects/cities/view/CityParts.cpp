/*
 * Handles two visual parts of a city: the area square laid under it, and the switch of its model
 * to transparent materials and back. AreaSquare borrows its object from ResUtilsMain and returns
 * it on Hide. CityTransparency clones the listed materials once per model, swaps whole material
 * lists on the renderers, and must put the originals back before the clones are destroyed.
 */
#include "worldmap/objects/cities/view/CityParts.h"

#include "engine/core/D.h"
#include "resources/handles/ModelSettings.h"
#include "resources/pools/DynamicResMod.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/display/ResUtilsMain.h"

namespace SlgGame {

void AreaSquare::Show(host::GameObject* root, float side, const std::string& material) {
  if (!root) return;
  // A square already held is reused with its place and size; a later call can only change the
  // material.
  if (!square_) {
    square_ = royal_ ? ResUtilsMain::Inst().GetRoyalFlagArea() : ResUtilsMain::Inst().GetFlagArea();
    if (!square_) return;
    square_->transform()->Parent(root->transform(), false);
    square_->transform()->LocalPose({0, 0.1f, 0}, {1, 0, 0, 0}, host::Vec3(side));
    square_->SetActive(true);
  }
  // If the resource isn't there or isn't a material, the square keeps the one it has.
  if (auto* paint = dynamic_cast<host::Material*>(DynamicResMod::Inst().GetRes(material)))
    square_->GetComponent<host::Renderer>()->SharedMaterial(paint);
}

void AreaSquare::Hide() {
  // Clearing the pointer first makes a second Hide harmless, so the square is handed back just
  // once. royal_ picks the matching release for the getter used in Show.
  host::GameObject* square = std::exchange(square_, nullptr);
  if (!square) return;
  square->SetActive(false);
  royal_ ? ResUtilsMain::Inst().ReleaseRoyalFlagArea(square) : ResUtilsMain::Inst().ReleaseFlagArea(square);
}

void CityTransparency::SetLayer(const MapModelSetting* setting, int layer) {
  if (!setting) return;
  for (const CityMeshInfo& mesh : setting->CityMeshRenderer)
    if (mesh.MeshRenderer) mesh.MeshRenderer->gameObject()->Layer(layer);
}

bool CityTransparency::MakeCopies(MapModelSetting& setting) {
  for (const CityMeshInfo& mesh : setting.CityMeshRenderer) {
    // A negative index becomes a huge number in this cast, so the range check below rejects it as
    // well.
    auto index = size_t(mesh.MeshMaterialIndex);
    auto materials = mesh.MeshRenderer ? mesh.MeshRenderer->SharedMaterials() : std::vector<Ref<host::Material>>();
    if (index >= materials.size() || !materials[index]) {
      VlkGame::D::Error("[MapCityContentResProxy] {0} lists a material that it doesn't have", setting.gameObject()->Name());
      return false;
    }
    // A renderer may be listed once for each of its materials.
    auto earlier = std::ranges::find(surfaces_.rbegin(), surfaces_.rend(), mesh.MeshRenderer.get(),
                                     [](Surface& s) { return s.renderer.get(); });
    // Starts from the renderer's latest transparent list, so copies add up. With materials A and B
    // listed for 0 and 1, the first surface holds A' and B, the second A' and B'. Apply goes
    // through them in order, so the last and complete list stays on the renderer.
    Surface surface{mesh.MeshRenderer, materials, earlier == surfaces_.rend() ? materials : earlier->transparent,
                    materials[index]->Clone()};
    MapUtils::SwitchMaterialSurfaceType_City(surface.copy, true);
    surface.transparent[index] = surface.copy;
    surfaces_.push_back(std::move(surface));
  }
  return true;
}

void CityTransparency::Begin(MapModelSetting& setting) {
  if (setting_ != &setting) {
    Release();
    // A failure partway leaves the copies made so far in surfaces_, and Release destroys them.
    if (!MakeCopies(setting)) return Release();
    setting_ = &setting;
  }
  // For the same model the copies are reused, so switching back and forth clones nothing new.
  Apply(true);
}

void CityTransparency::Apply(bool transparent) {
  modelInTransparent = transparent;
  for (const Surface& surface : surfaces_)
    if (surface.renderer) surface.renderer->SharedMaterials(transparent ? surface.transparent : surface.original);
  if (!setting_) return;
  for (const auto* list : {&setting_->AttackList, &setting_->DynamicAttackList})
    for (host::GameObject* part : *list)
      if (part) part->SetActive(!transparent);
}

void CityTransparency::Revert() {
  if (modelInTransparent) Apply(false);
}

void CityTransparency::Release() {
  // Must come first: the renderers would otherwise still point at destroyed copies, and Apply
  // needs setting_ to switch the attack parts back on.
  Revert();
  for (const Surface& surface : std::exchange(surfaces_, {})) host::DestroyNow(surface.copy);
  setting_ = nullptr;
}

}  // namespace SlgGame
