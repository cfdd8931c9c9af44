#pragma once
#include "host/canvas/Graphic.h"

namespace SlgGame::Hotfix {

// A small map of what lies around the player's castle, with the marches where they are by now.
class WorldDots : public host::Graphic {
  DESCRIBE(WorldDots, host::Graphic)

 public:
  void Fields(host::FieldList& f) override;

 protected:
  void OnPopulateMesh(host::UIMesh& mesh) override;

 private:
  host::Color castles_, mines_, marches_, home_, ways_;
};

}  // namespace SlgGame::Hotfix
