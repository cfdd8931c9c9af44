#pragma once
// What the scenes with marches look at.
#include "sample/tour/objects/Scene.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

namespace sample {

// Follows the first hero march that appears after its making.
class MarchWatch {
 public:
  explicit MarchWatch(Tour& tour);
  MarchWatch(Tour& tour, OnTheMap& map, const std::string& cue) : MarchWatch(tour) {
    map.Cue(cue);
    Find();
  }
  void Find();

  SlgGame::MapCommonMarch* March() const;  // none once it is gone
  SlgGame::MapCommonMarch* operator->() const { return March(); }
  int Models() const;  // of its army, while that shows
  void UntilIn(SlgGame::Message::HMarchState state);
  void UntilGone();
  int64_t id = 0;

 private:
  Tour& tour_;
  int64_t known_ = 0;
};

int LinesOf(const std::string& color);  // that are drawn
// Four pictures of the march, side by side as one.
void Strip(Tour& tour, const std::string& name, const MarchWatch& march, float secondsApart);

}  // namespace sample
