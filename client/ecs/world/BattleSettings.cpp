#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {

bool BattleSettings::MapLodChanged = false;
int32_t BattleSettings::sMapLod = 2, BattleSettings::sViewLod = 2;

}  // namespace ECS::Zarn
