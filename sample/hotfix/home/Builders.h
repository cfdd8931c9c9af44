#pragma once
// The builders of the player's town make a manor of a house, and that stays until a restart.
#include <memory>
#include <set>

#include "worldmap/objects/home/CollapsibleHomeBuildingImpl.h"

namespace SlgGame::Hotfix {

class Builders {
 public:
  static constexpr char kManor[] = "Manor.prefab";

  Builders();
  ~Builders();
  void SendTo(IHomeBuildingModel& house);  // one at a time
  void GoOn();                             // each frame
  void Leave();                            // their work is done when the player comes back
  bool Work() const { return site_ != nullptr; }
  bool HaveBuilt(int64_t house) const { return manors_.contains(house); }
  void Forget();

 private:
  struct Site;
  std::unique_ptr<Site> site_;
  std::set<int64_t> manors_;
};

}  // namespace SlgGame::Hotfix
