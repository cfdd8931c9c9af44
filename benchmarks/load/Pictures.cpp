// TOUR=load sample/play build/release --tour FOLDER pictures
#include "benchmarks/load/Field.h"

STOP(pictures, "what the crowded world looks like") {
  sample::OnTheMap map(tour);
  map.Enter();
  map.See("Throng");
  tour.Wait(30);
  tour.Picture("field");
  map.Camera().ResetPos(bench::kField, 30);
  tour.Wait(1);
  tour.Picture("near");
  tour.TapText("Home");
  tour.Wait(40);  // nobody looks, and the battles end
  map.Camera().ResetPos(bench::kField, 84);
  tour.Wait(5);
  tour.Picture("cleared");
}
