#pragma once
// The constants of marches and battles. FightShared::LoadFightConstConfig writes over most of them at each entry of the map.
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "protocol/worldmap/MessageBase.h"

namespace ECS::Zarn {
struct UnitInfo;
}

namespace SlgGame {

namespace Message {
class Vector2Msg;
}
namespace TableMain {
struct TableUnit_General;
}

struct FightConst {
  using RowInfo = std::array<int32_t, 2>;  // a unit id, and how many of them a march shows
  using UnitRow = const TableMain::TableUnit_General*;

  static float TEAM_MOVE_ANGLE_DETERMINE, TEAM_TURN_ROTATE_SPEED, TEAM_TURN_ROTATE_DELAY_TIME, TEAM_RADIUS_VARY, TEAM_RADIUS_KEY;
  static std::vector<host::Vec2> FIGHT_SITE_SPACES;
  static float CHANGE_EMBATTLE_DISTANCE, MIN_BATTLE_DAMAGE_RANDOM_OFFSET, MAX_BATTLE_DAMAGE_RANDOM_OFFSET, MAX_POWER;
  static std::vector<std::array<float, 2>> BLOODSTRIPCOLOURS;
  static float SCOUT_MARCH_SPEED, ASSEMBLE_SPEED, REWARD_MARCH_SPEED;
  static float ROUNDTIME;  // seconds, as all times here
  // Behind the flags of humans, elves, orcs and the undead.
  static host::Color TroopsWorldShowColorRZ, TroopsWorldShowColorJL, TroopsWorldShowColorSZ, TroopsWorldShowColorXL;
  static std::array<std::shared_ptr<ECS::Zarn::UnitInfo>, 6> ArmyFlagerDic;
  static std::string MyArmyFarViewResName, OtherArmyFarViewResName, MonsterFarViewResName, GatherMonsterFarViewResName,
      NPCFarViewResName;
  static int32_t MarchModel_AttackCar, MarchModel_CollectCar, MarchModel_SpyCar, MarchModel_RescueShip;
  static std::string MarchPlaySkill;  // of a march without mechas

  static float BattleFieldMappingScale, BattleFieldWidth, BattleFieldLength;
  // Where reports are played.
  static host::Vec3 BattleWorldPosition, BloodBattleWorldPosition, LeagueDuelBattleWorldPosition;
  static int32_t ReportRotateAngle, MechaPVPRotateAngle;  // degrees, as all angles here
  static float MapBattleInfoZOffset, BattleModelMappingScale;
  static host::Color BattleAtkColor, BattleDefColor, MapAllyColor;
  static float BattleArmyMoveSpeed, RemoveArmyDelay;

  // The three rows of a march, and their attacks.
  static RowInfo SoldierMarchModelTopInfo, SoldierMarchModelMiddleInfo, SoldierMarchModelBottomInfo;
  static UnitRow TopTableUnit_General, MiddleTableUnit_General, BottomTableUnit_General;
  static std::string SoldierMarchModelTopSkillId, SoldierMarchModelMiddleSkillId, SoldierMarchModelBottomSkillId;
  static std::string SoldierMarchModelCannonSkillId;
  static RowInfo BossInvadeSoldierMarchModelTopInfo, BossInvadeSoldierMarchModelMiddleInfo, BossInvadeSoldierMarchModelBottomInfo;
  static UnitRow BossInvadeTopTableUnit_General, BossInvadeMiddleTableUnit_General, BossInvadeBottomTableUnit_General;
  static std::string BossInvadeSoldierMarchModelTopSkillId, BossInvadeSoldierMarchModelMiddleSkillId,
      BossInvadeSoldierMarchModelBottomSkillId;

  static float BattleCannonOffset, BattleCannonUnitType, PlayMarchSkillShowCannon, PlayMarchSkillHideCannon;
  static Message::Held<Message::Vector2Msg> CannonMsgPosAtk, CannonMsgPosDef;
  static float PVEFakeBattleTime;
  static int32_t BigGunRotationAtk, BigGunRotationDef;
  static std::string BigSceneDefaultMonsterRes;  // for a monster whose own model is missing
  static float SecondTitanDownDelay;
};

}  // namespace SlgGame
