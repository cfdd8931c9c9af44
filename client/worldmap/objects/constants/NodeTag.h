#pragma once
#include "worldmap/objects/model/eRelationType.h"

namespace SlgGame {

// What searches of the map pick nodes by.
struct NodeTag {
  static constexpr uint32_t Ignore = 0, My = 1, Ally = 4, Other = 8, NPC = 16, EXPLORE_ICON_FISHING = 32, EXPLORE_ICON_SUBAREA = 64,
                            EXPLORE_ICON_TREASURE = 128, Monster = 256;

  static constexpr uint32_t GetTag(eRelationType relation) {
    return relation == eRelationType::My ? My : relation == eRelationType::Ally ? Ally : Other;
  }
};

}  // namespace SlgGame
