#include "host/base/Format.h"
#include "host/gui/Gizmos.h"
#include "sample/tour/frame/CountingGpu.h"
#include "sample/tour/frame/OnTheMap.h"

using host::TouchPhase;
using host::Vec2;

STOP(steady, "on the map, at rest and while dragging, an ordinary frame takes nothing from the heap") {
  tour.endsWithRestart = false;  // the counting GPU keeps no pictures for it
  sample::CountingGpu gpu;
  sample::OnTheMap map(tour);
  map.Enter();
  tour.Wait(10);
  const int ofDebugMode = host::Gizmos::Drawing().Count() > 0;  // the list of those who draw gizmos is copied
  tour.Until("the pools are filled", [&] { return tour.Allocations() <= ofDebugMode; });
  // A new letter, a thing that comes into view, a march that arrives or a time answer may.
  constexpr int kFrames = 60;
  auto check = [&](const char* when, const std::function<void(int)>& frame) {
    int taking = 0;
    for (int i = 0; i < kFrames; ++i) {
      frame(i);
      taking += tour.Allocations() > ofDebugMode;
    }
    tour.Check(taking <= kFrames / 6, host::Format("most frames allocate nothing {0}: {1} of {2} do", when, taking, kFrames));
  };
  auto circle = [&](int frame) {
    tour.Finger(TouchPhase::Moved, tour.Middle() + 40.0f * Vec2(std::cos(float(frame) / 5) - 1, std::sin(float(frame) / 5)));
  };

  tour.WhileServersStand([&] {
    check("at rest", [&](int) { tour.Frame(); });
    tour.Finger(TouchPhase::Began, tour.Middle());
    for (int i = -30; i < 0; ++i) circle(i);
    const host::Vec3 before = map.Camera().ViewPos();
    check("while dragging", circle);
    tour.Check(glm::distance(map.Camera().ViewPos(), before) > 0.1f && !gpu.Figures().empty(),
               "the map moves, and figures are drawn");
    tour.Finger(TouchPhase::Ended, tour.Middle());
  });
}
