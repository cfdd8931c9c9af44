// The one member of game/MapObjRule.h that needs a kind.
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame {

int32_t MapObjRule::ToMarch_TargetSelectDisPlayType(const ObjectDataBase* obj) {
  const auto* monster = dynamic_cast<const MapMonster*>(obj);
  return obj ? int32_t(obj->ObjType()) + (monster ? int32_t(monster->MonsterType()) : 0) : 0;
}

}  // namespace SlgGame
