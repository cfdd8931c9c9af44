#pragma once
// What the map's list of sights has to offer: rides, which take the camera for a few seconds, and a crowd.
#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {
class GameObject;
}

namespace SlgGame::Hotfix {

class Sights : public host::Tracked {
 public:
  static Sights& Inst();

  void FlyOver();
  void LookFromTower();
  void Orbit();
  void End();        // the player has the camera again
  void SeeThrong();  // the server crowds its world as long as somebody looks

  bool ListOpen = false;  // until something else is chosen

 private:
  void BeginFlight();
  void BorrowTowerCamera();
  void BeginOrbit();
  void TakeCamera(const char* news);
  void TimeIsUp();

  struct {
    host::Vec3 place;
    float distance;
    host::Quat rotation;
  } view_{};                    // that the camera comes back to
  Ref<host::GameObject> prop_;  // what has taken the camera
};

}  // namespace SlgGame::Hotfix
