/*
 * Holds what is known of the display in one static object, with defaults that serve until somebody
 * sets real values. Resize resets the safe area and the cutouts, so those have to be set after it.
 */
#include "host/device/Screen.h"

namespace host {
namespace {

struct {
  int width = 1280, height = 720;
  float dpi = 96, refreshRate = 60;
  Rect safeArea{0, 0, 1280, 720};
  std::vector<Rect> cutouts;
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
} screen;

}  // namespace

int Screen::Width() { return screen.width; }
int Screen::Height() { return screen.height; }
void Screen::Resize(int width, int height) {
  // Sizes of 0 or less become 1, which keeps divisions by them defined.
  screen.width = std::max(width, 1);
  screen.height = std::max(height, 1);
  screen.safeArea = {0, 0, float(screen.width), float(screen.height)};
  screen.cutouts.clear();
}
float Screen::Dpi() { return screen.dpi; }
void Screen::Dpi(float dpi) { screen.dpi = dpi; }
float Screen::RefreshRate() { return screen.refreshRate; }
void Screen::RefreshRate(float hertz) { screen.refreshRate = hertz; }
Rect Screen::SafeArea() { return screen.safeArea; }
void Screen::SafeArea(const Rect& area) { screen.safeArea = area; }
// The reference stays valid, but its contents change with the next Resize or new cutouts.
const std::vector<Rect>& Screen::Cutouts() { return screen.cutouts; }
void Screen::Cutouts(std::vector<Rect> cutouts) { screen.cutouts = std::move(cutouts); }
ScreenOrientation Screen::Orientation() { return screen.orientation; }
void Screen::Orientation(ScreenOrientation orientation) { screen.orientation = orientation; }

}  // namespace host
