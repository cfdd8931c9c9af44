/*
 * Visits two showcases. In the village it switches tiers and debug views and checks which parts
 * stand and whether shadows were cast; over the map it checks how a drag, zooming out and a long
 * idle time change the render scale, the frame rate and the map's parts. Values read near by,
 * before any input, are the measure for the later ones.
 */
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawStats.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/particles/LineRenderer.h"
#include "render/quality/GraphicsSettingMod.h"
#include "sample/tour/frame/Tour.h"

using host::DrawStats;
using host::GameObject;
using host::TouchPhase;
using host::Vec2;

namespace {

void InTheVillage(sample::Tour& tour) {
  // The tap must come before the picture, because the checks on shadow casters read the numbers of
  // the last picture taken.
  auto show = [&](const std::string& button, const std::string& picture) {
    tour.TapText(button);
    return tour.Picture(picture);
  };
  auto stands = [](const std::string& part) { return GameObject::Find("/Village(Clone)/" + part) != nullptr; };
  tour.OpenShowcase("Quality");
  show("Low", "low");
  tour.Check(!stands("MoreWoods") && DrawStats::LastPicture().shadowCasters == 0, "the lowest tier has few trees and no shadows");
  show("Medium", "medium");
  show("VeryHigh", "very-high");
  tour.Check(stands("Spires") && DrawStats::LastPicture().shadowCasters > 0, "the highest has spires and shadows");
  show("High", "high");

  tour.paintsEveryFrame = true;  // the fog's picture is kept
  show("Unlock", "locked");
  tour.TapText("Unlock");
  tour.Wait(0.8f);
  tour.Picture("unlocking");
  tour.TapText("Unlock");
  tour.paintsEveryFrame = false;
  GameObject::Find("/Village(Clone)/Fog")->SetActive(false);

  tour.TapText("House");
  tour.TapText("Role light");
  show("Dusk fog", "dusk");
  tour.TapText("Dusk fog");
  show("Overdraw", "overdraw");
  tour.TapText("Overdraw");
  tour.TapText("Regions");
  // Rows lie 70 pixels apart, and row 0 is 110 below the window's height: at 720 that is y = 610,
  // and row 1 is at 540.
  for (int row : {1, 1, 1, 0, 1, 1}) tour.Tap(Vec2(100, host::Screen::Height() - 110 - 70 * row));
  tour.Check(stands("Regions/RegionGroup_2"), "the tool's buttons make groups");
  tour.Picture("regions");
  tour.LeaveShowcase();
}

void OverTheMap(sample::Tour& tour) {
  SlgGame::GraphicsSettingMod& graphics = SlgGame::GraphicsSettingMod::Inst();
  auto part = [](const std::string& path) { return GameObject::Find("/MapLooks(Clone)/" + path); };
  tour.OpenShowcase("Distance");
  tour.UntilShown("Shaders compiled");
  tour.Picture("warm-up");
  tour.Until("the loading screen goes", [] { return !GameObject::Find("/WarmUpScreen(Clone)"); });
  // Read once the loading screen is gone, so a shader compiled during the next three seconds
  // raises the count and fails the check.
  int compiled = DrawStats::ShadersCompiled();
  tour.Wait(3);
  tour.Picture("near");
  tour.Check(DrawStats::ShadersCompiled() == compiled,
             "the map compiles no shader (else add it to sample/assets/map/MapVariants.asset)");
  auto* waves = part("Waves")->GetComponent<host::Renderer>();
  auto* line = part("Camp/March")->GetComponent<host::LineRenderer>();
  // Taken before the drag, which lowers the render scale, and before zooming out, which changes
  // the line and the shadows.
  float scale = graphics.RenderScale(), shadows = graphics.ShadowDistance(), width = line->StartWidth();
  tour.Check(part("Camp/Near") && waves->Enabled() && !part("Clouds/Cloud"), "from near by there are the model and the waves");

  tour.Finger(TouchPhase::Began, tour.Middle());
  // Five moves of 15 pixels end at 75, where the finger is lifted later. The checks in between
  // need it to be still down.
  for (int step = 1; step < 6; ++step) tour.Finger(TouchPhase::Moved, tour.Middle() + Vec2(15 * step, 0));
  tour.Check(host::Loop::TargetFrameRate() == 60 && graphics.RenderScale() < scale, "a drag trades sharpness for frames");
  tour.Picture("dragging");
  tour.Wait(0.3f);
  tour.Finger(TouchPhase::Ended, tour.Middle() + Vec2(75, 0));
  tour.Check(graphics.RenderScale() == scale, "at rest the scene is sharp again");

  tour.Until("clouds come", [&] {
    // Turns the wheel again on each try, so the camera moves until the first cloud exists.
    tour.Wheel(tour.Middle(), -1);
    return part("Clouds/Cloud");
  });
  tour.Wait(2);
  tour.Check(part("Camp/Far") && !waves->Enabled() && line->StartWidth() > 2 * width && graphics.ShadowDistance() > shadows,
             "from afar there are the marker, a wide line and far shadows");
  tour.Picture("far");
  // No input is sent for these 75 seconds, and that is what brings the target down to 20 frames.
  tour.Wait(75);
  tour.Check(host::Loop::TargetFrameRate() == 20, "a game that nobody plays runs slowly");
  tour.LeaveShowcase();
}

}  // namespace

STOP(quality, "four tiers, fog, water and baked light, the debug views; shader warm-up, and what follows the map's camera") {
  tour.ToServerList();
  InTheVillage(tour);
  OverTheMap(tour);
}
