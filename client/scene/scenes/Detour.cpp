/*
 * Puts positions onto the ground with a ray from above, and shows a search grid as markers.
 * DetourExtensions finds the ray component of the current scene and hands it the position; the
 * markers get their height the same way. The grid component draws on entering in debug mode and
 * forgets its grid on leaving, while the markers are kept in static state that all grids share.
 */
#include "scene/scenes/Detour.h"

#include "host/assets/BuiltIn.h"
#include "host/base/Format.h"
#include "host/objects/GameObject.h"
#include "host/physics/Physics.h"
#include "scene/base/Services.h"

using host::GameObject;

namespace Velkin::Scenes::Detour {

bool VlkSceneRecastDetour::CheckValidPositon(Vec3& position, float distance, int checkLayer) {
  host::RaycastHit hit;
  // The distance counts from 1000 above the position: with 2048 the ray ends 1048 below it. On a
  // miss the position stays as it was.
  host::Ray down{position + host::kUp * 1000.0f, -host::kUp};
  if (!host::Physics::Raycast(down, hit, distance, uint32_t(checkLayer)) || hit.distance >= distance) return false;
  position = hit.point;
  return true;
}

void VlkSceneAStarDetour::OnEnter() {
  if (searchGrid && OpenDebugMode) AStarDebugMgr::DrawAllGrid(*searchGrid, mapStartX, mapStartZ);
}

void VlkSceneAStarDetour::OnLeave() {
  searchGrid.reset();
  if (OpenDebugMode) AStarDebugMgr::ClearData();
}

int AStarDebugMgr::StartX = 0, AStarDebugMgr::StartZ = 0;
std::unordered_map<int, Ref<GameObject>> AStarDebugMgr::GridGoDic;
Ref<GameObject> AStarDebugMgr::walkableObject, AStarDebugMgr::unWalkableObject, AStarDebugMgr::obs_skillObject;

void AStarDebugMgr::InitGridResource() {
  if (walkableObject) return;
  walkableObject = host::BuiltIn::Load<GameObject>("AStarDebug/walkable");
  unWalkableObject = host::BuiltIn::Load<GameObject>("AStarDebug/unWalkable");
  obs_skillObject = host::BuiltIn::Load<GameObject>("AStarDebug/obs_skill");
}

void AStarDebugMgr::DrawAllGrid(const SearchGrid& grid, int startx, int startz) {
  InitGridResource();
  StartX = startx;
  StartZ = startz;
  for (int x = 0; x < grid.width; ++x)
    for (int y = 0; y < grid.height; ++y) AddGridGameobject(grid.Node(x, y));
}

void AStarDebugMgr::AddGridGameobject(const GridNode& node) {
  GameObject* root = GameObject::Find("AstarDebugRoot");
  if (!root) root = GameObject::Create("AstarDebugRoot");
  // Flag 0 takes the walkable marker and 3 the skill one, as it contains the 2; flag 1 gets none.
  GameObject* look = node.flag == GridNode::kWalkable       ? walkableObject
                     : node.flag & GridNode::kSkillObstacle ? obs_skillObject
                                                            : nullptr;
  if (!look) return;
  std::string name = Format("{0}|{1}", node.x, node.y);
  // The key tells cells apart while y is from 0 to 511: (1, 0) gives 512, and so would (0, 512).
  auto [entry, fresh] = GridGoDic.try_emplace(HashId(node.x, node.y));
  if (!fresh) throw std::invalid_argument("The cell " + name + " is drawn already");
  GameObject* marker = entry->second = GameObject::Instantiate(look, root->transform());
  marker->Name(name);
  // The half puts the marker in the middle of its cell: cell 1 of a grid that starts at 10 lies at
  // 11.5. Where no ground is found, the height stays 0.
  Vec3 place(float(node.x) + float(StartX) + 0.5f, 0, float(node.y) + float(StartZ) + 0.5f);
  DetourExtensions::CheckValidPositon(Base::TheScenes(), place);
  marker->transform()->Position(place + host::kUp * 0.2f);
  marker->transform()->LocalScale({0.9f, 0.1f, 0.9f});
}

void AStarDebugMgr::ClearData() {
  for (auto& [cell, marker] : std::exchange(GridGoDic, {})) host::DestroyNow(marker);
}

}  // namespace Velkin::Scenes::Detour

namespace Velkin::Scenes {

int DetourExtensions::WalkSurfaceLayer = -1, DetourExtensions::ColliderLayaer = 0;

Detour::VlkSceneRecastDetour* DetourExtensions::GetDetourController(const Common::IVlkContainer* scene) {
  return scene ? scene->GetComponent<Detour::VlkSceneRecastDetour>() : nullptr;
}

bool DetourExtensions::CheckValidPositon(ISceneManager* manager, Vec3& position) {
  auto* controller = GetDetourController(manager ? manager->Scene() : nullptr);
  // This only logs. The ray is cast all the same, and it is ColliderLayaer that picks what it can
  // hit.
  if (WalkSurfaceLayer < 0) Base::LogError("还未给CheckWalkSurfaceLayer 赋值！");
  return controller && controller->CheckValidPositon(position, 2048, ColliderLayaer);
}

}  // namespace Velkin::Scenes
