#pragma once
// Where the player looks on the map of his world, and what his finger does there.
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace SlgGame {
enum class eMapMarkType : int32_t;
}

namespace SlgGame::Hotfix {

class MapPlay : public host::Tracked {
 public:
  static MapPlay& Inst();
  // A dashed line on the ground, in the visual of that handle or in a new one.
  static void DrawWay(int& handle, std::vector<host::Vec3> corners);

  // After the map is loaded, and before it is unloaded. Orders do nothing outside.
  void Begin();
  void End();

  void GoTo(host::Vec2 place, float distance, const std::string& name, Func<void> arrived = {});
  void GoHome();
  void GoToCastle(const char* name, Func<void> arrived);  // also where it has moved meanwhile
  // Back from a sight, his town or the trial, where his taps are about something else. Anywhere else he stays, and has arrived.
  void GoOutside(Func<void> arrived);
  void GoToMark();  // one after the other

 private:
  void Wire(bool on);
  void Tapped(int x, int y);
  bool TakesFinger(int x, int y);
  void FingerMoved(int x, int y, bool letGo);
  void FingerLost();
  void Centred(int32_t layer, int64_t id, bool hit);

  std::pair<eMapMarkType, int64_t> lastMark_{};  // that he has gone to
  int64_t newestMark_ = 0;                       // the time of the newest then
};

}  // namespace SlgGame::Hotfix
