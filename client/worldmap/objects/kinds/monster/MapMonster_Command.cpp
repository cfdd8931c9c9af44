/*
 * Builds the command from which the army of a map monster is made. CreateArmyCmd refuses a monster
 * without units, lets CreateCmd make the base and then fills in models, colour, decoration and
 * rotation by the monster's kind. It returns null when either of the first two steps fails, so the
 * caller has to check.
 */
#include "army/builders/CmdArmyCreateCenter.h"
#include "army/commands/LifeCommands.h"
#include "battle/FightConst.h"
#include "config/tables/TableMonster_Template.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame {

using namespace ::ECS::Zarn;
using host::Quat;
using host::Vec3;
using enum eMonsterType;

namespace {
// A model that isn't on the device is replaced.
void ChooseModel(UnitInfo* unit) {
  // The choice starts from oriPrefabName, which stays untouched, so it can be made again with
  // another result once the model is there.
  if (unit)
    unit->prefabName =
        Facade::Assets::AssetIsExist(unit->oriPrefabName) ? unit->oriPrefabName : FightConst::BigSceneDefaultMonsterRes;
}

// None where either is zero.
Quat FromToRotation(const Vec3& from, const Vec3& to) {
  // A zero vector has no direction, and normalizing it would give NaN.
  return from == Vec3(0) || to == Vec3(0) ? Quat(1, 0, 0, 0) : Quat(glm::normalize(from), glm::normalize(to));
}
}  // namespace

CmdArmyCreate* CmdArmyCreateCenter::CreateArmyCmd(MapMonster* mapMonster, host::Transform* transform, float scaleRatio) {
  const MapMonster& monster = *mapMonster;
  if (monster.unitInfos().empty()) {
    VlkGame::D::Error(" CreateArmyCmd mapMonster error! unitInfos is null. objId={0} MonsterDeployId={1}", monster.id,
                      monster.MonsterDeployId());
    return nullptr;
  }
  Cmd* cmd = CreateCmd(mapMonster, transform, scaleRatio);
  if (!cmd) return nullptr;
  ChooseModel(cmd->unitInfo.get());
  cmd->CampColor = monster.RelationColor();
  cmd->mArmyType = EArmy::Monster;
  cmd->unitInfos = monster.unitInfos();
  for (UnitInfoEx& unit : cmd->unitInfos) ChooseModel(unit.unitInfo.get());
  // Only monsters that can't march stroll by themselves, and of these not the two kinds named
  // here.
  cmd->AutoPatrol = !monster.CanMove() && !monster.Is(Type_GVERefresh, Type_WorldBoss);
  cmd->EnableFakeShadow = monster.Is(Type_CityKeeper, Type_CityBoss);
  cmd->UseMonsterRot = monster.Is(Type_BossInvade, Type_BossInvadeOnlyShow);

  // An invader of type 1 stands without a base, one of type 2 has it. The line for low quality
  // below reads this result.
  cmd->BaseDecoration = !monster.Is(Type_BossInvadeOnlyShow) && !(monster.Is(Type_BossInvade) && monster.BossInvadeType == 1);
  cmd->BaseDecorationRotation = 0;
  cmd->GridWidth = monster.ModelWidth(), cmd->GridHeight = monster.ModelHeight();
  cmd->IgnoreLowQualityDecoration = monster.Is(Type_BossInvade) && cmd->BaseDecoration;

  cmd->IgnoreRotation = monster.MonsterTemplateCfg()->moveSpeed == 0;
  if (!monster.Is(Type_GVERefresh)) cmd->rotate = FromToRotation(monster.Position(), monster.GveData().OwnerPlayerPos);
  // Comes last because it replaces the rotation set above. Both assignments belong to the
  // condition.
  if (monster.Is(Type_WormP2Monster))
    cmd->rotate = monster.Rotation(), cmd->LogicFlags = FlagMask(EArmyLogicFlags::UnitFollowArmyRotaion);
  return cmd;
}

}  // namespace SlgGame
