/*
 * Opens the land as a showcase, waits until its tiles have loaded, takes a picture from each of
 * five views and leaves it again.
 */
#include "sample/tour/frame/Tour.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Map = Velkin::BigSceneFx;

STOP(land, "the land alone: meadows, woods, coast, river and mountains from near and far") {
  tour.OpenShowcase("Land");
  auto* engine = Map::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root());
  tour.Until("all tiles have loaded", [&] { return engine->Active->IsAllTileLoaded(); });
  // A view is a point on the ground and the camera's distance from it; the height is 105 for all
  // of them.
  struct {
    const char* name;
    float x, z, distance;
  } views[] = {
      {"meadow", 682, 435, 15}, {"home", 685, 432, 80}, {"coast", 615, 352, 80}, {"range", 690, 548, 180}, {"far", 690, 480, 400}};
  for (auto [name, x, z, distance] : views) {
    engine->Camera->GetComponent<Map::CameraControlComponent>()->ResetPos({x, 105, z}, distance);
    engine->Active->ForceCullingNextFrame(true);
    tour.Wait(5);
    tour.Picture(name);
  }
  tour.LeaveShowcase();
}
