#pragma once
#include <cstdint>

namespace SlgGame::Collapsiable {

enum class eCollapsibleState : int32_t { None, Init, Collapsed, BeforeExpanding, Expanding, Expanded };

// The parts of a home, each a node under the castle's root.
struct CollapseModelTag {
  static constexpr uint32_t None = 0;               // the root itself
  static constexpr uint32_t OuterMainBuilding = 1;  // the castle as the map shows it
  static constexpr uint32_t InnerMainBuilding = 2;  // the hall
  static constexpr uint32_t Wall = 3, Floor = 4, FloorTile = 5, OtherChildBuilding = 6, AvatarBuilding = 7, Pipeline = 8;
};

}  // namespace SlgGame::Collapsiable
