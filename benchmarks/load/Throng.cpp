// The whole game in the sample's crowded world. Its lines for the table go to throng-figures.txt.
#include <fstream>

#include "battle/frames/HBattleMod.h"
#include "benchmarks/load/Field.h"
#include "benchmarks/load/FrameTimes.h"
#include "host/base/Format.h"
#include "host/draw/DrawStats.h"
#include "sample/tour/frame/CountingGpu.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/view/camera/CameraControlCommandQueueComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

namespace Map = Velkin::BigSceneFx;
using bench::FrameTimes;
using bench::kDistance;
using bench::kField;
using host::Format;
using host::TouchPhase;
using host::Vec2;
using host::Vec3;
using namespace SlgGame;

namespace {

// Three whole circles of the dragging finger, at 50 frames each.
constexpr int kFrames = 150;

// Plays the crowded world in stages and writes lines of figures for them. Order matters: the tenth
// is measured before the full throng, as the ratio needs both, and the flights come last, as they
// leave the field. Rest, Allocations and Worst each make their own FrameTimes, which sets the
// thread count for as long as it lives.
class Run {
 public:
  explicit Run(sample::Tour& tour) : tour_(tour), map_(tour), figures_(tour.File("figures.txt")) {}

  void Play() {
    tour_.ToServerList();
    Line("from the list of worlds onto the map, worst frame", Worst([&] { map_.Enter(); }));
    Allocations("the usual map");

    bench::Gather(tour_, "throng.tenth");
    Counts("a tenth");
    // Once by the wall clock with all threads, once by the main thread's own time with jobs on one
    // thread.
    const double tenth = Rest(FrameTimes::All).first, tenthOnOne = Rest(FrameTimes::One).first;

    bench::Gather(tour_, "throng.full");
    Counts("throng");
    const auto [full, shares] = Rest(FrameTimes::All);
    const double fullOnOne = Rest(FrameTimes::One).first;
    Line("throng, own work a frame (aim 4 ms)", Format("{0:F2} ms; on one core {1:F2} ms", full, fullOnOne));
    for (const auto& share : shares) Line("  " + share.name, Text(share));
    // Ten times the things at a cost that grows in step would give 10.
    Line("throng / a tenth (aim 11)", Format("{0:F1}; on one core {1:F1}", full / tenth, fullOnOne / tenthOnOne));
    Allocations("throng");
    // The aim is a frame at rest where the flight ends, and the map's budget for loading.
    map_.Camera().ResetPos({30, kField.y, 30}, kDistance);
    map_.Settle();
    // About 1,895 units in 20 seconds, so some 95 a second.
    Fly("across the whole map", {1370, kField.y, 1370}, 20);
    Fly("back to the field", kField, 10);
    Counts("throng again");
  }

 private:
  // endl flushes, so the lines so far are kept if a later stage fails.
  void Line(const std::string& what, const std::string& figure) { figures_ << what << '\t' << figure << std::endl; }

  static std::string Text(const FrameTimes::Share& share) {
    std::string text = Format("{0:F2} ms", share.milliseconds);
    // The parts come sorted, so these are the three dearest, as in "1.20 ms: A 0.70, B 0.30".
    for (size_t i = 0; i < std::min<size_t>(share.parts.size(), 3); ++i)
      text += Format("{0} {1} {2:F2}", i ? "," : ":", share.parts[i].name, share.parts[i].milliseconds);
    return text;
  }

  void Counts(const std::string& world) {
    // Cleared first, so that the figures are those of a single frame.
    gpu_.Figures().clear();
    tour_.Frame();
    int soldiers = 0, models = 0;
    for (auto [mesh, count] : gpu_.Figures()) {
      soldiers += count;
      models += count >= 100;
    }
    Line(world + ", what there is",
         Format("{0} objects, {1} marches in view, {2} battles, {3} figures drawn ({4} models of 100 or more), {5} draws",
                MapObjMgrMod::Inst().AllMapObjs().Count(), map_.InView(eMapObjType::March).size(),
                HBattleMod::Inst().GetTotalArmyCount(), soldiers, models, host::DrawStats::LastPicture().draws));
  }

  std::pair<double, std::vector<FrameTimes::Share>> Rest(FrameTimes::Cores cores) {
    FrameTimes times(cores);
    for (int i = 0; i < kFrames; ++i) tour_.Frame();
    return {times.Mean(), times.Subsystems()};
  }

  // On one core, where none escapes the count.
  void Allocations(const std::string& world) {
    // Here just for its one thread; its times are not read.
    FrameTimes times(FrameTimes::One);
    auto count = [&](const std::function<void(int)>& frame) {
      int64_t all = 0, frames = 0;
      for (int i = 0; i < kFrames; ++i) {
        frame(i);
        all += tour_.Allocations();
        // Counts the frames that allocate at all, to tell a steady trickle from a single burst.
        frames += tour_.Allocations() > 0;
      }
      return Format("{0} in {1} frames, of which {2} have none", all, kFrames, kFrames - frames);
    };
    auto circle = [&](int i) {
      // Starts at the middle, where the finger went down, and closes after 50 frames. Since 150
      // frames end a third circle, the second count goes on without a jump.
      const float angle = float(i) * 2 * std::numbers::pi_v<float> / 50;
      tour_.Finger(TouchPhase::Moved, tour_.Middle() + Vec2(std::cos(angle) - 1, std::sin(angle)) * 120.0f);
    };
    tour_.Wait(8);
    Line(world + ", heap allocations at rest (aim 0)", count([&](int) { tour_.Frame(); }));
    tour_.Finger(TouchPhase::Began, tour_.Middle());
    count(circle);  // loads the ground
    Line(world + ", heap allocations while dragging (aim 0)", count(circle));
    tour_.Finger(TouchPhase::Ended, tour_.Middle());
    map_.Settle();
  }

  static std::string Worst(const std::function<void()>& play) {
    FrameTimes times(FrameTimes::One);
    play();
    // `play` must have played at least one frame, or there is no front to take.
    const auto dearest = times.SubsystemsOfWorst().front();
    return Format("{0:F2} ms on one core; {1} {2}", times.Worst(), dearest.name, Text(dearest));
  }

  void Fly(const std::string& what, Vec3 to, float seconds) {
    auto& camera = *Map::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root())->Camera;
    auto& orders = *camera.GetComponent<Map::CameraControlCommandQueueComponent>();
    orders.Push_MoveView(to, seconds, -1, Map::Interpolation::Method::Linear);
    orders.Execute(Map::CameraActionPlayMode::StopOthers, nullptr, nullptr, true);
    const std::string worst = Worst([&] { tour_.Wait(seconds + 10); });  // until all has loaded there
    // The aim below is measured where the camera stands, so it must have arrived.
    tour_.Check(glm::distance(map_.Camera().ViewPos(), to) < 1, "the flight arrives");
    // Rest at the goal plus the loading budget, turned from seconds into milliseconds: 3 ms and
    // 0.004 s would make 7 ms.
    const double aim = Rest(FrameTimes::One).first + 1000 * map_.Scene().MaxContentLoadingTimePerframe();
    Line(Format("throng, worst frame {0} (aim {1:F1} ms)", what, aim), worst);
  }

  sample::Tour& tour_;
  sample::OnTheMap map_;
  std::ofstream figures_;
  sample::CountingGpu gpu_;
};

}  // namespace

STOP(throng, "the crowded world, timed") {
  tour.endsWithRestart = false;
  Run(tour).Play();
}
