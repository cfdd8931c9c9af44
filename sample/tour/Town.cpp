#include "sample/tour/frame/Tour.h"

STOP(town, "the town with the sun's shadows at noon, and with lanterns and haze at dusk") {
  tour.ToServerList();
  tour.OpenShowcase("Town");
  tour.Wait(3);
  tour.Picture("noon");

  tour.TapText("Dusk");
  tour.Wait(2.5f);
  tour.Picture("dusk");
  tour.LeaveShowcase();
}
