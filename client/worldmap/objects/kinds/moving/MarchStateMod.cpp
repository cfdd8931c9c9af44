/*
 * Finds the table row that words a march's state, and tells whether the followed object moves
 * quickly. A march is reduced to four numbers (troop, type, state and destination), which are
 * looked up from the exact to the general, and the answer is cached until a restart. The speed
 * check keeps its own last position and time, which are reset when another object is followed.
 */
#include "worldmap/objects/kinds/moving/MarchStateMod.h"

#include "config/IntToStrUtil.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableMarch_StatusNew.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/AtRestart.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

using namespace SlgGame::TableMain;
using enum SlgGame::Message::HMarchType;

namespace SlgGame {

float MarchStateMod::ZoruvMoveSpeedSqrt = 0.1f;

MarchStateMod& MarchStateMod::Inst() {
  static MarchStateMod inst;
  return inst;
}

static const VlkGame::AtRestart renew([] { MarchStateMod::Inst().ClearStateCache(); });

void MarchStateMod::SetFollowSceneObject(host::GameObject* object) {
  // Null does not end the following; that takes ClearFollowSceneObject. Setting the same object
  // again keeps its last position and time, so the next speed check still has its baseline.
  if (!object || followed_.get() == object->transform()) return;
  ClearFollowSceneObject();
  followed_ = object->transform();
}

void MarchStateMod::ClearFollowSceneObject() {
  followed_ = nullptr;
  lastPosition_ = host::Vec3(0);
  lastCheckTime_ = 0;
}

bool MarchStateMod::InFollowMapObject() const { return bool(followed_); }

bool MarchStateMod::InZoruvMove() {
  if (!followed_) return false;
  // Each call moves the baseline to here and now, so a second caller in the same instant measures
  // next to nothing. At a limit of 0.1 and half a second between calls, the squared distance must
  // exceed 0.05: a move of 0.3 (0.09) is quick, one of 0.2 (0.04) is not.
  const host::Vec3 here = followed_->Position(), way = here - std::exchange(lastPosition_, here);
  const double now = host::Clock::RealTime();
  return glm::dot(way, way) > ZoruvMoveSpeedSqrt * (now - std::exchange(lastCheckTime_, now));
}

MarchStateMod::StatusRow MarchStateMod::GetStatusNewTable(const MapSingle* march) {
  if (!march) return nullptr;
  const int32_t troop = march->ObjType() == eMapObjType::March && march->HMarchType() != HM_EXPLORE ? 1 : 2;
  return GetTable(troop, int32_t(march->HMarchType()), int32_t(march->HMarchState()), GetHMarchDestination(march));
}

MarchStateMod::StatusRow MarchStateMod::GetTable(int32_t troopType, int32_t marchType, int32_t status, int32_t destination) {
  // Must come before the key is built, so that both rally types share table rows and cache
  // entries.
  if (marchType == int32_t(HM_RALLY)) marchType = int32_t(HM_JOIN_RALLY);
  const std::array march{troopType, marchType, status, destination};
  if (auto known = rows_.find(march); known != rows_.end()) return known->second;
  auto query = [&] {
    return TableMarch_StatusNew::Query().Key_MarchTroop(troopType).Key_MarchType(marchType).Key_MarchStatus(status);
  };
  StatusRow row = query().Key_MarchDestination(destination).ReadOne(false);
  // For destination 403 the tries are 403, 400, any destination, and last the row with id 0. The
  // result is cached under 403 whichever try gave it.
  if (!row) row = query().Key_MarchDestination(destination / 100 * 100).ReadOne(false);
  if (!row) row = query().ReadOne(false);
  if (!row) row = TableMarch_StatusNew::Get(0);
  return rows_[march] = row;
}

int32_t MarchStateMod::GetHMarchDestination(const MapSingle* march) const {
  constexpr int32_t Mine = 300, Monster = 400, Bounty = 2100;
  if (!march) return 0;
  const int32_t kind = MapObjRule::ToServerObjTypeDefine(march->TargetObjectId()) * 100;
  switch (march->HMarchType()) {
    case HM_BATTLE:
    case HM_SEQUENCE: {
      // The template id is the tab id without its last two digits: 1205 asks for template 12, and
      // a Type of 3 there turns 400 into 403.
      auto* monster = kind == Monster ? TableMonster_Template::Get(march->TargetTabId() / 100, false) : nullptr;
      return kind + (monster ? monster->Type : 0);
    }
    case HM_MINE: {
      auto* mine = TableMap_Resource::Get(march->TargetTabId(), false);
      return mine ? kind + IntToStrUtil::ConvertToMapResourceType(mine->ResourceType) : Mine;
    }
    case HM_EXPLORE: {
      // A march on its way back looks up no target and gets the plain 2100. So does one whose
      // target isn't found or is no MapBounty, as the cast then gives null.
      auto* target = march->HMarchState() == Message::HMarchState::HS_BACKING
                         ? nullptr
                         : MapObjMgrMod::Inst().GetMapObj(march->TargetObjectId());
      auto* bounty = dynamic_cast<MapBounty*>(target);
      return Bounty + (bounty ? bounty->BountyType() : 0);
    }
    default: return kind;
  }
}

host::Color MarchStateMod::GetColorByRing(int32_t ring) const {
  const char* color = ring == 1 ? "#d62230" : ring == 2 ? "#018fd4" : ring == 3 ? "#06cc00" : "#dddddd";
  return host::ToColor(host::ParseColor(color).value_or(host::Color32{}));
}

}  // namespace SlgGame
