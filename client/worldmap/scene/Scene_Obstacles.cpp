/*
 * Puts up and takes down the overlays of obstacles to moving a city, one for the scene's own map
 * and one for an instance map. Both show calls check their two names before anything else. The
 * instance one then loads its navigation data on first use and keeps it until the configured mesh
 * name changes, while hiding an overlay leaves that data in place.
 */
#include "config/tables/TableMap_Main.h"
#include "config/tables/TableMap_NavMesh.h"
#include "engine/core/D.h"
#include "game/GameState.h"
#include "worldmap/scene/MapObjectHooks.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/navmesh/ObstacleDisplay.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/scene/systems/ResUtils.h"

namespace Velkin::BigSceneFx {
namespace {

using VlkGame::D;

bool AreGiven(const std::string& templateName, const std::string& materialName) {
  // The logged number tells which name is missing: 1 for the template, also when both are empty,
  // and 2 for the material alone.
  if (templateName.empty() || materialName.empty())
    D::Error("ShowMoveCityObstacle Invalid Param {0}", templateName.empty() ? 1 : 2);
  return !templateName.empty() && !materialName.empty();
}

std::string NameOf(SlgGame::ESceneState state) {
  using enum SlgGame::ESceneState;
  switch (state) {
    case None: return "None";
    case Noraml: return "Noraml";
    case KillSoldier: return "KillSoldier";
    case BloodBattle: return "BloodBattle";
    case LeagueDuel: return "LeagueDuel";
    case CSRoyalCity: return "CSRoyalCity";
  }
  // Reached by a value that has no case above, such as a number cast to the enum.
  return ToText(state);
}

}  // namespace

IDetour* Scene::MovecityDetour() const { return _movecityDetour.get(); }
IDetour* Scene::BloodMovecityDetour() const { return _bloodMovecityDetour.get(); }

void Scene::ShowMoveCityObstacle(const std::string& templateName, const std::string& materialName) {
  if (!AreGiven(templateName, materialName)) return;
  // Without a detour the mesh isn't rebuilt, but the display is still told to show.
  if (_movecityDetour) _obstacles->BuildMesh(_movecityDetour.get());
  _obstacles->Show(templateName, materialName);
}

void Scene::ShowInstanceMoveCityObstacle(const std::string& templateName, const std::string& materialName) {
  if (!AreGiven(templateName, materialName) || !LoadInstanceNavigation()) return;
  _instanceObstacles->BuildMesh(_bloodMovecityDetour.get());
  _instanceObstacles->Show(templateName, materialName);
}

// That of the map that the player is on, unless it is there.
bool Scene::LoadInstanceNavigation() {
  auto* map = SlgGame::TableMain::TableMap_Main::Get(MapObjectHooks::Ask(MapObjectHooks::MapConfID), false);
  if (!map) return D::Error("Find  {0} TableScene_Type Config Error!", NameOf(SlgGame::GameState::SceneState())), false;
  auto* row = SlgGame::TableMain::TableMap_NavMesh::Get(map->MoveCityDataid);
  std::string name(row ? row->NavigateMesh : "");
  // The new name is stored while the old one is compared. Going from "a" to "b" drops both the
  // display's state and the detour, and asking for "b" again keeps them.
  if (std::exchange(_editInstanceMoveCityMeshName, name) != name) {
    _instanceObstacles->Reset();
    _bloodMovecityDetour.reset();
  }
  // No configured mesh counts as success and leaves the detour null. A detour that is still here
  // belongs to this very name, since a change has just dropped it.
  if (name.empty() || _bloodMovecityDetour) return true;

  HeldAsset<host::TextAsset> data(name);
  // The name is stored by now but the detour is still null, so the next call tries the asset
  // again.
  if (!data) return D::Error("{0}  Res null", name), false;
  data->Name(name);
  _bloodMovecityDetour = std::make_unique<RecastDetour>();
  _bloodMovecityDetour->Load(name, {data->Bytes(), kSearchNodes});
  return true;
}

void Scene::HideMoveCityObstacle() { _obstacles->Hide(); }
void Scene::HideInstanceMoveCityObstacle() { _instanceObstacles->Hide(); }

}  // namespace Velkin::BigSceneFx
