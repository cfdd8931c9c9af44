#pragma once
#include <vector>

#include "worldmap/objects/MapComponent.h"

namespace SlgGame {

class ZarnDataBaseMain;

// Passes the map's life on to the stores of the player's data, marches and marks.
class ZarnDataMain : public MapComponent {
 public:
  static ZarnDataMain& Inst();

  void Start() override;
  void Dispose() override;
  void Clear(int clearMode) override;
  void OnEnterBigScene() override;
  void OnExitBigScene() override;

 private:
  std::vector<ZarnDataBaseMain*> _allDataObjList;
};

}  // namespace SlgGame
