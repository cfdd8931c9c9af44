#include "army/StrategyCenter.h"
#include "battle/events/CDead.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "render/effects/EffectMgr.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapObjMgrMod.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/parts/ArcFlight.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using host::Vec3;
using Velkin::BigSceneFx::NodeHelper;

void MapMonster::SetFakeBattleDeadInfo(float time, Message::SyncMapObjReasonType deadType) {
  InFakeBattleDeadType = deadType, InFakeBattleDead = true;
  Steps.Cancel({this, &MapMonster::DeadPlayAndRemove});
  Steps.After(time, {this, &MapMonster::DeadPlayAndRemove});
}

void MapMonster::Remove() { MapObjMgrMod::Inst().RemoveMapObj(id); }

void MapMonster::DeadPlayAndRemove() {
  if (InFakeBattleDeadType != Message::eSMORT_PVEDie && InFakeBattleDeadType != Message::eSMORT_None) return Remove();
  StrategyCenter::Death(this, true, false, ::ECS::Zarn::EDeadAction::EffectAndAnimation);
  if (MapMonsterContent* content = Content())
    content->ResProxy->Hide3DUI({EHeadUIType::BountyBubbleItemMonster, EHeadUIType::MonsterBossInvadeName});
//+City   Steps.After(0.5f, {this, &MapMonster::PlayCityKeeperAddScore});
  Steps.After(3, {this, &MapMonster::Remove});
}

}  // namespace SlgGame
