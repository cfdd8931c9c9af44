#pragma once
// What the player does on the map of his world, and the news that come of it.
#include <memory>
#include <string>

#include "host/base/Math.h"
#include "sample/hotfix/map/MapThings.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"

namespace SlgGame::Hotfix {

class MapPlay : public host::Tracked {
 public:
  static MapPlay& Inst();

  // After the map is loaded, and before it is unloaded. Orders do nothing outside.
  void Begin();
  void End();
  const std::string& News() const { return news_; }

  void GoTo(host::Vec2 place, float distance, const std::string& name, Func<void> arrived = {});
  void GoHome();
  // Shows where a castle can't stand; a tap then asks for the way there.
  void ToggleMoving();
  // Each takes the camera for a few seconds.
  void FlyOver();
  void LookFromTower();
  void Orbit();

 private:
  void Wire(bool on);
  void Tapped(int x, int y);
  void TrySite(const host::Vec3& point);
  void Follow(const WorldObject& march);
  void StopFollowing();
  void Changed(const WorldObject& object);
  void Near(int32_t, int64_t, int32_t, int64_t mine);
  void Far(int32_t, int64_t, int32_t, int64_t mine);
  void Centred(int32_t layer, int64_t id, bool hit);
  bool TakeCamera(const std::string& news);
  void GiveCameraBack();

  std::unique_ptr<MapThings> things_;
  MapCastle castle_;
  std::string news_;
  bool moving_ = false;
  int way_ = 0;           // the visual of the way to a site
  int64_t followed_ = 0;  // a march's node
  int arrivals_ = 0;

  struct {
    host::Vec3 place;
    float distance;
    host::Quat rotation;
  } view_{};                    // that the camera comes back to
  Ref<host::GameObject> prop_;  // what has taken the camera
};

}  // namespace SlgGame::Hotfix
