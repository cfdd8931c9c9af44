/*
 * Tries the debugging tools in three places: over the game's map, on a map loaded alone, and in a
 * meadow with fire and wind. Debug mode and a made-up battery reading are set up first, because
 * the GM screen and the power panel are used right from the first part. Several tools are
 * switches, so a name or place tapped again turns the tool off, and a tap added or removed changes
 * the state for all later steps.
 */
#include "diagnostics/debug/PowerPanel.h"
#include "diagnostics/map/BigSceneTest.h"
#include "diagnostics/map/OverdrawUtils.h"
#include "diagnostics/messages/MsgLogMod.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/Gpu.h"
#include "sample/tour/frame/OnTheMap.h"

using host::TouchPhase;
using host::Vec2;
using namespace Velkin::BigSceneFx::Test;

namespace {

constexpr char kGm[] = "UI-Debug.prefab";

// Tools place their buttons from the upper left.
void TapTool(sample::Tour& tour, float x, float y) { tour.Tap({x, float(host::Screen::Height()) - y}); }

// Three touches, 60 apart and below the middle, are held down while frames pass until the screen
// opens. They are then canceled and not ended, so that lifting them doesn't count as a tap on what
// has just opened.
void OpenGm(sample::Tour& tour) {
  auto fingers = [&](TouchPhase phase) {
    for (int id = 0; id < 3; ++id) host::Input::SendTouch(id, phase, tour.Middle() + Vec2(60 * id, -200));
    tour.Frame();
  };
  fingers(TouchPhase::Began);
  tour.Until("three fingers open the GM screen", [&] { return tour.Node(kGm, "Box"); }, 5);
  fingers(TouchPhase::Canceled);
}

void Use(sample::Tour& tour, std::initializer_list<const char*> tools) {
  OpenGm(tour);
  for (const char* tool : tools) tour.TapText(tool);
  tour.Tap(kGm, "Box/Close");
}

// Gives the share of pixels, from 0 to 1, whose green differs by more than 40: 100 against 140
// counts as alike, 100 against 141 doesn't. Both pictures need the same size and at least one
// pixel, since b is read at the indices of a.
float Unlike(const host::Picture& a, const host::Picture& b) {
  size_t unlike = 0;
  for (size_t i = 0; i < a.pixels.size(); ++i) unlike += std::abs(a.pixels[i].g - b.pixels[i].g) > 40;
  return float(unlike) / float(a.pixels.size());
}

void OnTheMap(sample::Tour& tour, const std::string& data) {
  sample::OnTheMap map(tour);
  tour.ToServerList();
  // Switched on before the map is entered, so that its messages and loads are caught from the
  // start.
  Use(tour, {"Message log", "Record loads"});
  tour.OpenShowcase("GM");
  // The movie is played while loads are recorded, as the record is searched for an .mp4 further
  // down.
  tour.TapText("Movie");
  tour.Wait(2);
  tour.LeaveShowcase();
  map.Enter();

  OpenGm(tour);
  // The second tap on "Record loads" ends the recording, whose file is read below. "Message log"
  // comes twice and is thus as it was.
  for (const char* tool : {"Message log", "Message log", "Handlers", "Record loads", "Full speed"}) tour.TapText(tool);
  tour.Tap(kGm, "Box/Filter");
  tour.Type("^.GM");
  tour.Wait(0.5f);
  tour.Check(tour.Shows("SCRetFullMapData") && tour.Shows("cmd:timescale value=1,"),
             "the log shows the handlers' report and the batch");
  tour.Check(!tour.Shows("HandleMsg:"), "the filter keeps other lines out");
  tour.Picture("gm");
  tour.Check(host::ReadFile(SlgGame::MsgLogMod::Inst().msgLogFilePath()).find("{\n    \"reqX\"") != std::string::npos,
             "the map's messages stand indented in today's file");
  // Takes whatever entry the folder lists first, and that order isn't fixed, so the record of this
  // run has to be the only one there.
  std::string loads = host::ReadFile(std::filesystem::directory_iterator(data + "/DumpSimpleInfo")->path());
  for (const char* load : {"land", ".acb", "front_camera.mp4"})
    tour.Check(loads.find(load) != loads.npos, std::string("the record holds ") + load);

  for (const char* tool : {"Message log", "FPS", "Power", "Sounds"}) tour.TapText(tool);
  tour.Tap(kGm, "Box/Close");
  TapTool(tour, 100, 20);
  tour.Wait(1.5f);
  tour.Check(tour.Shows("ViewDist:") && tour.Shows("实时电流420毫安"), "the overlay and the power panel show");
  tour.Picture("panels");

  tour.Tap("UI-DebugFPS.prefab", "GMTool");
  for (const char* tool : {"FPS", "Power", "Sounds", "Shapes"}) tour.TapText(tool);
  tour.Tap(kGm, "Box/Close");
  map.WheelTo(30);
  tour.Until("an army shows its radius and facing", [&] { return !map.Seen("Debug_ServerDirection").empty(); }, 3);
  tour.Picture("shapes");

  OverdrawUtils::Stats overdraw;
  // Painting is switched on before the test, which counts how often pixels are drawn; more than 1
  // means that some pixel was drawn at least twice.
  host::Gpu::Paints = true;
  tour.Check(OverdrawUtils::Test(map.Scene().Camera(), overdraw) && overdraw.RealDrawRate > 99 && overdraw.PixelMaxDrawTimes > 1,
             "overdraw is counted");
  OpenGm(tour);
  for (const char* tool : {"Shapes", "Sweep the map", "Hide screens"}) tour.TapText(tool);
  tour.Wait(1);
  tour.Check(!tour.Node(kGm, "Box"), "the screens are hidden");
  tour.Picture("sweep");
  // The GM screen is hidden along with the others, so only a tool's button in the corner can bring
  // it back. The sweep is then switched off in the screen that has returned.
  TapTool(tour, 70, 25);
  tour.TapText("Sweep the map");
  tour.Tap(kGm, "Box/Close");
  tour.Tap(map.kScreen, "Top/Back");
}

void MapAlone(sample::Tour& tour) {
  tour.ToServerList();
  tour.Tap("UI-ServerList.prefab", "Menu");
  tour.TapText("Map alone");
  // The instance may not exist yet at the first polls, so it is tested before it is asked.
  tour.Until("the map has loaded by itself", [] { return BigSceneTest::Inst && BigSceneTest::Inst->IsLoaded(); });
  auto& camera = sample::OnTheMap::Camera();
  tour.Drag(tour.Middle(), tour.Middle() + Vec2(300, 0));
  // Dragging to the right pulls the map along, so the camera itself goes left and its x falls.
  tour.Check(camera.ViewPos().x < 899, "a drag moves its camera");
  tour.Wait(2);
  camera.ResetPos(sample::OnTheMap::kHome, 70);
  tour.Wait(3);
  TapTool(tour, 500, 140);
  tour.Check(BigSceneTest::Inst->ShowContentLog, "the panel lists the layers");
  tour.Check(tour.Node("UI-Showcase.prefab", "Back"), "there is a way back");
  host::Picture plain = tour.Picture("alone");
  // This closes the list of layers, and the next tap turns on the overdraw view. More than 30
  // percent of the pixels must then differ from the plain picture.
  TapTool(tour, 500, 140);
  TapTool(tour, 500, 40);
  tour.Check(Unlike(plain, tour.Picture("overdraw")) > 0.3f, "the overdraw view shows");
  TapTool(tour, 500, 40);
  TapTool(tour, 100, 40);
  tour.UntilShown("The map's test has ended");
  tour.LeaveShowcase();

  // The second visit is broken off while the map still loads; getting back to the server list
  // shows that the half-loaded map doesn't stand in the way.
  tour.Tap("UI-ServerList.prefab", "Menu");
  tour.TapText("Map alone");
  tour.Press(host::Key::Escape);  // before it has loaded
  tour.Tap("UI-Menu.prefab", "Box/Close");
  tour.ToServerList();
}

void Meadow(sample::Tour& tour) {
  // The button event carries no position, so the pointer is moved first. Press and release get a
  // frame each, or both would fall into the same one.
  auto rightClick = [&](Vec2 point) {
    host::Input::SendMouseMove(point);
    for (bool down : {true, false}) {
      host::Input::SendMouseButton(1, down);
      tour.Frame();
    }
  };
  tour.OpenShowcase("Meadow");
  tour.Wait(1.5f);
  // The look before the fire is the measure: more than 2 percent of it must have changed 1.1
  // seconds after the click.
  host::Picture green = tour.Look();
  rightClick(tour.Middle() - Vec2(250, 0));
  tour.Wait(1.1f);
  tour.Check(Unlike(green, tour.Picture("fire")) > 0.02f, "trees fall and grass burns");
  tour.Wait(14);
  tour.TapText("Wind");
  rightClick(tour.Middle() + Vec2(250, 0));
  tour.Wait(0.6f);
  tour.TapText("Replay tweens");
  // Read right after the tap, before the tween has had time to grow beyond 0.6.
  tour.Check(tour.Node("UI-Tweens.prefab", "Once")->transform()->LocalScale().x < 0.6f, "the tween starts anew");
  tour.Picture("wind");
  tour.LeaveShowcase();
}

}  // namespace

STOP(debug, "the GM screen and its tools, the map alone, the meadow") {
  std::string data = host::Folders::PersistentData();
  std::filesystem::create_directories(data + "/sys/class/power_supply/battery");
  tour.ForceDebugMode();
  // The folder for this file must exist already, and Root then makes Power read below it. The
  // panel shows the reading divided by 1000, so 420000 appears as 420 milliamperes.
  host::WriteFile(data + "/sys/class/power_supply/battery/current_now", "420000\n");
  SlgGame::Power::Root(data + "/sys");
  OnTheMap(tour, data);
  MapAlone(tour);
  Meadow(tour);
}
