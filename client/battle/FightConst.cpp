/*
 * Gives the constants of marches and battles their storage and the values they hold until the
 * tables are loaded. Those written without a value are static and so start at zero, as empty text
 * or as null.
 */
#include "battle/FightConst.h"

#include "messages/game/basics.h"

namespace SlgGame {

float FightConst::TEAM_MOVE_ANGLE_DETERMINE, FightConst::TEAM_TURN_ROTATE_SPEED, FightConst::TEAM_TURN_ROTATE_DELAY_TIME,
    FightConst::TEAM_RADIUS_VARY, FightConst::TEAM_RADIUS_KEY;
std::vector<host::Vec2> FightConst::FIGHT_SITE_SPACES;
float FightConst::CHANGE_EMBATTLE_DISTANCE, FightConst::MIN_BATTLE_DAMAGE_RANDOM_OFFSET,
    FightConst::MAX_BATTLE_DAMAGE_RANDOM_OFFSET, FightConst::MAX_POWER;
std::vector<std::array<float, 2>> FightConst::BLOODSTRIPCOLOURS;
float FightConst::SCOUT_MARCH_SPEED = 1, FightConst::ASSEMBLE_SPEED = 1, FightConst::REWARD_MARCH_SPEED = 1;
// The parameter RoundTime is in milliseconds and this is in seconds: 2500 is loaded as 2.5.
float FightConst::ROUNDTIME = 2;
// With alpha at 0 too, these are fully transparent until a colour is loaded: ff0000 becomes {1, 0,
// 0, 1}. A text that is no colour leaves the one before it in place.
host::Color FightConst::TroopsWorldShowColorRZ{0, 0, 0, 0}, FightConst::TroopsWorldShowColorJL{0, 0, 0, 0},
    FightConst::TroopsWorldShowColorSZ{0, 0, 0, 0}, FightConst::TroopsWorldShowColorXL{0, 0, 0, 0};
std::array<std::shared_ptr<ECS::Zarn::UnitInfo>, 6> FightConst::ArmyFlagerDic;
std::string FightConst::MyArmyFarViewResName, FightConst::OtherArmyFarViewResName, FightConst::MonsterFarViewResName,
    FightConst::GatherMonsterFarViewResName, FightConst::NPCFarViewResName;
int32_t FightConst::MarchModel_AttackCar, FightConst::MarchModel_CollectCar, FightConst::MarchModel_SpyCar,
    FightConst::MarchModel_RescueShip;
std::string FightConst::MarchPlaySkill;
// A load without a width of its own sets BattleFieldWidth to 10 again, whatever it was changed to
// in between.
float FightConst::BattleFieldMappingScale = 0.6f, FightConst::BattleFieldWidth = 10, FightConst::BattleFieldLength = 15;
host::Vec3 FightConst::BattleWorldPosition = {500, 105, 500}, FightConst::BloodBattleWorldPosition = {900, 105, 900},
           FightConst::LeagueDuelBattleWorldPosition = {120, 105, 120};
int32_t FightConst::ReportRotateAngle = 65, FightConst::MechaPVPRotateAngle = 65;
float FightConst::MapBattleInfoZOffset = 3, FightConst::BattleModelMappingScale = 0.6f;
host::Color FightConst::BattleAtkColor{0, 0, 0, 0}, FightConst::BattleDefColor{0, 0, 0, 0}, FightConst::MapAllyColor{0, 0, 0, 0};
float FightConst::BattleArmyMoveSpeed, FightConst::RemoveArmyDelay = 3;
// Both numbers start at 0, so there is no unit and none to show. The parameter "7#4" means four of
// unit 7.
FightConst::RowInfo FightConst::SoldierMarchModelTopInfo, FightConst::SoldierMarchModelMiddleInfo,
    FightConst::SoldierMarchModelBottomInfo;
// Plain pointers that own nothing: they are null at first, and afterwards hold only as long as the
// tables keep the rows they point to.
FightConst::UnitRow FightConst::TopTableUnit_General, FightConst::MiddleTableUnit_General, FightConst::BottomTableUnit_General;
std::string FightConst::SoldierMarchModelTopSkillId, FightConst::SoldierMarchModelMiddleSkillId,
    FightConst::SoldierMarchModelBottomSkillId;
std::string FightConst::SoldierMarchModelCannonSkillId;
FightConst::RowInfo FightConst::BossInvadeSoldierMarchModelTopInfo, FightConst::BossInvadeSoldierMarchModelMiddleInfo,
    FightConst::BossInvadeSoldierMarchModelBottomInfo;
FightConst::UnitRow FightConst::BossInvadeTopTableUnit_General, FightConst::BossInvadeMiddleTableUnit_General,
    FightConst::BossInvadeBottomTableUnit_General;
std::string FightConst::BossInvadeSoldierMarchModelTopSkillId, FightConst::BossInvadeSoldierMarchModelMiddleSkillId,
    FightConst::BossInvadeSoldierMarchModelBottomSkillId;
float FightConst::BattleCannonOffset = 7, FightConst::BattleCannonUnitType = 6, FightConst::PlayMarchSkillShowCannon = 0.8f,
      FightConst::PlayMarchSkillHideCannon = 2.3f;
// Made while the program starts, so both messages exist before any load. New needs the complete
// type, hence the include of the messages above; the header gets by with a declaration.
Message::Held<Message::Vector2Msg> FightConst::CannonMsgPosAtk = Message::Vector2Msg::New(),
                                   FightConst::CannonMsgPosDef = Message::Vector2Msg::New();
float FightConst::PVEFakeBattleTime = 4.5f;
int32_t FightConst::BigGunRotationAtk = -20, FightConst::BigGunRotationDef = -20;
std::string FightConst::BigSceneDefaultMonsterRes;
float FightConst::SecondTitanDownDelay = 0.3f;

}  // namespace SlgGame
