#pragma once
// What the stops on the world map share.
#include <vector>

#include "host/objects/GameObject.h"
#include "sample/tour/frame/Tour.h"
#include "worldmap/objects/model/MapObjBase.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace sample {

class OnTheMap {
 public:
  static constexpr char kScreen[] = "UI-World.prefab";
  static constexpr host::Vec3 kHome{685, 105, 432};

  explicit OnTheMap(Tour& tour) : tour_(tour) {}

  void Enter();  // the recommended world, from the start or from the list
  void UntilItStands();
  static Velkin::BigSceneFx::Scene& Scene() { return *Velkin::BigSceneFx::ActiveScene(); }
  static Velkin::BigSceneFx::CameraControlComponent& Camera();
  static host::Vec3 GroundUnder(host::Vec2 point);
  // The objects of that name whose place is on the screen, the nearest to its middle first.
  static std::vector<host::GameObject*> Seen(const std::string& name);
  // The same for the registry's objects of a type that show.
  static std::vector<SlgGame::MapObjBase*> InView(SlgGame::eMapObjType type);

  // Has the server play that cue of its scripts (sample/server/game/scripts), and gives the answer a few frames.
  void Cue(const std::string& name);
  void See(const std::string& sight);  // one of the list "Sights"
  void WheelTo(float distance);        // about there
  void Settle();                       // until the view rests and what it sees has loaded

 private:
  Tour& tour_;
};

}  // namespace sample
