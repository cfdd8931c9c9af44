#pragma once
// The player's fingers and his wheel on the map. They move the camera, unless somebody takes the finger, or a screen covers the map.
#include "host/base/Action.h"

namespace SlgGame::Hotfix {

class MapTouch : public host::Tracked {
 public:
  static MapTouch& Inst();

  // Asked when a finger comes down. Whoever takes it hears where it goes, and whether it lets go.
  Func<bool, int, int> Takes;
  Action<int, int, bool> Moved;
  Action<> Lost;    // to a pinch, to the phone or to the back key: what it was about is off
  bool TakeBack();  // it drags the map from here on
  // Asked when one drags the map: whether the camera was following something until now.
  Func<bool> StopsFollowing;

  void Wire(bool on);
  void WireWheel(bool on);  // by itself, for who has fingers already

 private:
  void Down(int x, int y);
  void Moves(int x, int y);
  void Up(int x, int y, bool moved);
  void Gone(int x, int y, bool moved);
  void Pinched(int x, int y, float share, float step);
  void Turned(float angle);
  void Wheeled(int x, int y, float value, float notches);
  void ZoomBegins(int x, int y);

  bool taken_ = false;
};

}  // namespace SlgGame::Hotfix
