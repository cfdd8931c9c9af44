#pragma once
#include <vector>

#include "host/base/Math.h"

namespace host {

enum class ScreenOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// What the game is shown on. The window sets it; tests do it by hand. In pixels, from the lower left.
class Screen {
 public:
  static int Width();
  static int Height();
  static void Resize(int width, int height);  // the safe area becomes the whole screen, without cutouts
  static float Dpi();
  static void Dpi(float dpi);
  static float RefreshRate();
  static void RefreshRate(float hertz);
  // What no notch or rounded corner covers.
  static Rect SafeArea();
  static void SafeArea(const Rect& area);
  // The notches and camera holes themselves.
  static const std::vector<Rect>& Cutouts();
  static void Cutouts(std::vector<Rect> cutouts);
  static ScreenOrientation Orientation();
  static void Orientation(ScreenOrientation orientation);
};

}  // namespace host
