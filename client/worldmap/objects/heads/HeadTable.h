#pragma once
#include "worldmap/objects/heads/GameSceneUIMod.h"

namespace SlgGame {

class ObjectDataBase;

// How the map itself shows one type of head widget.
struct HeadRow {
  EHeadUIType type;
  std::string resName;
  GameSceneUIMod::WidgetClass of;
  eUI3DType root = eUI3DType::LowDynamic;
  host::Vec3 (*offset)(const ObjectDataBase&) = nullptr;
};

// None for the types of the hot-update half.
const HeadRow* HeadRowOf(EHeadUIType type);

}  // namespace SlgGame
