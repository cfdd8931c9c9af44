#pragma once
#include <cstdint>

#include "messages/game/marches.h"

namespace SlgGame {

class ObjectDataBase;
class ObjectHeadUI;

// One unit that is shown under a map object.
struct SubUnitInfo {
  ObjectDataBase* Parent = nullptr;
  ObjectHeadUI *HeadHp = nullptr, *HeadName = nullptr;
  float UIOffset = 0;
  int32_t Id = 0, Hp = 0, InitHp = 0, Mp = 0, TotalMp = 0, StarLv = 0, Stage = 0, Level = 0;
  Message::MarchHeroTitle Title{};
  int32_t NpcId = 0, NpcRefreshGroupId = 0, Index = 0;
  float ModelScale = 0, DynamicScaleRatio = 0, BaseDis = 0, MaxDis = 0;
};

}  // namespace SlgGame
