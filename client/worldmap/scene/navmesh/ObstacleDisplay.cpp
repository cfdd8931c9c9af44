/*
 * Builds a mesh from the obstacle polygons of a navigation mesh and shows it as an overlay beside
 * a template object. BuildMesh comes first, since Show loads the material only when there is a
 * mesh, and the overlay is created once that material has arrived. Hide drops the overlay,
 * material and template, while Reset drops the mesh too.
 */
#include "worldmap/scene/navmesh/ObstacleDisplay.h"

#include "engine/core/D.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "resources/handles/ObjectRes.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/view/visuals/VF.h"

namespace Velkin::BigSceneFx {

using View::VF;
using VlkGame::D;

ObstacleDisplay::ObstacleDisplay(const char* operation, const char* overlay) : operation_(operation), overlayName_(overlay) {}

ObstacleDisplay::~ObstacleDisplay() { Reset(); }

void ObstacleDisplay::BuildMesh(const RecastDetour* navigation) {
  if (mesh_) return;
  if (!navigation) return D::Error("{0} GetNavMesh Exception: the map has no navigation mesh", operation_);
  RecastDetour::NavMeshInfo info;
  if (!navigation->GetNavMesh(info, DetourConst::ObstalceAreaMask)) return D::Error("{0} GetNavMesh Failed!", operation_);
  mesh_ = new host::Mesh;
  mesh_->Name("generatedMoveCityEditMesh");
  mesh_->Vertices(info.allVerts);
  mesh_->Triangles(info.allTrangles);
  mesh_->Bounds({Vec3(0), Vec3(std::numeric_limits<float>::max())});
  mesh_->MarkNoLongerReadable();
}

void ObstacleDisplay::Show(const std::string& templateName, const std::string& materialName) {
  // A material that is already there isn't loaded again, so repeated calls only make the template
  // visible.
  if (mesh_ && !material_) {
    material_ = std::make_unique<SlgGame::ObjectRes>();
    material_->Name(materialName);
    // Subscribed before Load, so that a load that finishes at once is heard too.
    material_->OnResLoaded += {this, &ObstacleDisplay::OnMaterialLoaded};
    material_->Load();
  }
  if (VF::IsInvalid(visual_)) {
    visual_ = VF::CreateCommonlyGameObject(View::CommonlyGameObjType::NormalGameObject, -1);
    VF::SetResName(visual_, templateName);
    VF::SetPosition(visual_, Vec3{0, BigMapConst::TerrainFlat, 0}, false, 0);
    VF::Load(visual_, nullptr);
  }
  VF::SetVisible(visual_, true);
}

void ObstacleDisplay::OnMaterialLoaded() {
  auto* material = dynamic_cast<host::Material*>(material_->Object());
  // Anything but a material, or a missing mesh, leaves the map without an overlay.
  if (!material || !mesh_) return;
  if (overlay_) D::Error("[ShowMoveCityObstacle] {0} exist!", overlayName_);
  host::Destroy(overlay_);
  overlay_ = host::GameObject::Create("EditMoveCityObstalceObj");
  overlay_->transform()->Position({0, 5, 0});
  overlay_->AddComponent<host::MeshFilter>()->SharedMesh(mesh_);
  auto* renderer = overlay_->AddComponent<host::MeshRenderer>();
  renderer->SharedMaterial(material);
  renderer->CastShadows(host::ShadowCastingMode::Off);
  renderer->UseReflectionProbes(false);
}

void ObstacleDisplay::Hide() {
  if (!VF::IsInvalid(visual_)) VF::DestroyGameObject(visual_, true, false);
  visual_ = 0;
  // With the material gone, the next Show loads it again, and that creates the overlay anew.
  material_.reset();
  host::Destroy(std::exchange(overlay_, nullptr));
}

// The overlay shares the mesh, so it goes first.
void ObstacleDisplay::Reset() {
  Hide();
  host::Destroy(std::exchange(mesh_, nullptr));
}

}  // namespace Velkin::BigSceneFx
