// The usual map with every frame painted, at the tier that the sample picks. Its lines for the table go to pace-figures.txt.
#include <chrono>
#include <ctime>
#include <fstream>

#include "host/base/Format.h"
#include "host/device/Device.h"
#include "render/quality/QualityMod.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

using host::Format;

STOP(pace, "frames a second on the usual map") {
  sample::OnTheMap map(tour);
  std::ofstream figures(tour.File("figures.txt"));
  // Each picture is read back, as a window without a GPU has to.
  auto measure = [&](const char* view) {
    constexpr int kFrames = 60;
    for (int i = 0; i < 5; ++i) tour.Look();  // the driver compiles
    const auto began = std::chrono::steady_clock::now();
    const std::clock_t worked = std::clock();
    for (int i = 0; i < kFrames; ++i) tour.Look();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
    figures << Format("{0}\t{1:F0} frames a second; {2:F0} ms of all cores together a frame\n", view, kFrames / took.count(),
                      double(std::clock() - worked) * 1e3 / CLOCKS_PER_SEC / kFrames);
  };
  auto lookFrom = [&](float distance) {
    map.Camera().ResetPos(map.kHome, distance);
    map.Settle();
  };

  map.Enter();
  figures << Format("tier and rasteriser\t{0}, {1}\n", NameOf(SlgGame::QualityMod::Inst().Level()),
                    host::Device::Current().graphicsName);
  measure("around the castle");

  map.Cue("battle.own");
  tour.TapText("Watch the battle");
  tour.UntilShown("soldiers stand");
  measure("a battle");
  tour.Press(host::Key::Escape);

  lookFrom(380);
  measure("from far above");

  tour.TapText("Town");
  tour.UntilShown("Your town.");
  measure("in the town");

  lookFrom(45);
  Velkin::BigSceneFx::TimeOfDayMgr::Inst().NextTimeOfDay();
  tour.Wait(14);
  measure("around the castle at night");
}
