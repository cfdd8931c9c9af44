/*
 * Compares the map by day, at dusk and at night through the mean brightness of its pictures. The
 * stop takes the day's value first, waits until the game's own clock leaves the day, and then
 * expects each later picture to be darker, but not black.
 */
#include "host/draw/light/Environment.h"
#include "sample/tour/frame/OnTheMap.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

using Velkin::BigSceneFx::ETimeOfDay;

namespace {

float Brightness(const host::Picture& picture) {
  double sum = 0;
  for (host::Color32 pixel : picture.pixels) sum += pixel.r + pixel.g + pixel.b;
  // 765 is three channels of 255, so a white picture gives 1 and a black one 0. A pixel of 51, 51,
  // 51 adds 153, which is 0.2.
  return float(sum / 765 / double(picture.pixels.size()));
}

}  // namespace

STOP(night, "dusk falls on the map by the server's clock, and lamps come on") {
  sample::OnTheMap map(tour);
  map.Enter();
  float day = Brightness(tour.Look());
  tour.Check(map.Seen("Windows").empty(), "no window shines by day");

  auto& time = Velkin::BigSceneFx::TimeOfDayMgr::Inst();
  // Four frames of a quarter second make each round one second, so the counter holds the seconds
  // waited.
  for (int seconds = 0; time.CurrentTime() == ETimeOfDay::Day; ++seconds) {
    tour.Check(seconds < 240, "the day ends after four minutes");
    for (int i = 0; i < 4; ++i) tour.Frame(0.25f);
  }
  tour.Wait(5);
  float dusk = Brightness(tour.Picture("dusk"));
  tour.Wait(9);
  float night = Brightness(tour.Picture("night"));
  tour.Check(day > dusk && dusk > night && night > 0.14f, "it darkens by and by, and stays readable");
  tour.Check(!map.Seen("Windows").empty(), "the castle's windows shine");

  float fog = host::Environment::Current().fogEndDistance;
  map.WheelTo(76);
  tour.Check(host::Environment::Current().fogEndDistance > fog, "the fog still follows the view");
  tour.Picture("night-80");
}
