#pragma once
// The one door from the map's objects to the armies and buildings that show them. Each operation posts one command, or
// silently none where the object's `ecsState` or class doesn't fit. Entities change when BattleSystem next runs.
#include <span>
#include <string>

#include "host/base/Math.h"

namespace host {
class Transform;
}
namespace ECS::Zarn {
enum class ECmdBuffStatus : int32_t;
enum class EDeadAction : int32_t;
enum class EFormationPosition : int32_t;
enum class EMarchSkillCastType : int32_t;
}  // namespace ECS::Zarn

namespace SlgGame {

class GameSceneUIBase;
class MapBattleArmy;
class MapCityBuilding;
class MapCityMapObj;
class MapObjBase;
class ObjectDataBase;
namespace TableMain {
struct TableBattle_Skill;
}

class StrategyCenter {
 public:
  using Ids = std::span<const int64_t>;

  // These set `ecsState`.
  static void Create(MapObjBase* obj, host::Transform* transform, float scaleRatio);
  static void Show(MapObjBase* obj, host::Transform* transform);
  static void Hide(MapObjBase* obj, host::Transform* /*transform*/);
  // With `isDestroy` in any state, and the hot-update half hears of it.
  static void Destroy(MapObjBase* obj, bool isDestroy);
  static void Visible(MapObjBase* obj, host::Transform* transform, bool visible);
  static void BuildCreate(ObjectDataBase* obj);
  static void BuildDestroy(ObjectDataBase* obj);
  static void GameEntityDestroy(ObjectDataBase* obj);

  // For an object that is shown.
  static void PlayPatrol(MapObjBase* obj);
  static void Normal(MapObjBase* obj, const std::string& idle, bool forceStay, bool cleanCityInfo);
  static void Move(MapObjBase* obj, bool isMoveFight, const std::string& runAnim, bool haveMecha);
  static void Fight(MapObjBase* obj, int32_t cityMainHeroId);
  static void LeaveFight(MapObjBase* obj);
  static void Gluing(MapObjBase* obj);
  static void Alert(MapObjBase* obj, int64_t targetId);
  static void StopSkill(MapObjBase* obj);
  static void Death(MapObjBase* obj, bool heroPlayDie, bool deathing, ::ECS::Zarn::EDeadAction action);
  static void Color(MapObjBase* obj, const host::Color& color);
  static void CampColor(MapObjBase* obj);
  static void EnterCity(MapObjBase* obj);
  static void SetPos(MapObjBase* obj, const host::Vec3& pos, const host::Quat& rot);
  static void SetRotation(MapObjBase* obj, const host::Quat& rot, bool careCenter, float addSpeed);
  static void CityBuildingColor(MapCityBuilding* obj, const host::Color& color);
  static void CityBuildingColor(MapCityMapObj* obj, const host::Color& color);
  static void CityChangeGarrison(MapCityBuilding* obj, int32_t lastHeroId, int32_t heroId);
  static void CityChangeGarrison(MapCityMapObj* obj, int32_t lastHeroId, int32_t heroId);
  static void SetArmyDeadByLayoutIndex(MapBattleArmy* obj);
  static void SetArmyAddUnitByLayoutIndex(MapBattleArmy* obj);
  // `bindsInfo`: the bones, and last the effect that links each to its offset.
  static void ArmyUnitAddLinkEffect(MapObjBase* obj, std::span<const std::string> bindsInfo,
                                    std::span<const host::Vec3> bindOffsetInfo);

  // For one that is shown, and for a building that can be attacked in any state.
  static void Skill(MapObjBase* obj, int64_t unitId, std::string_view skillId, int64_t targetArmyId,
                    const host::Color& relationColor, bool isBreak, int32_t customId, int32_t sceneEffect, bool /*isHero*/,
                    Ids targetArmyIds, float atkRandomTime, const TableMain::TableBattle_Skill* tableBattleSkill, bool careLod,
                    bool ignoreRotation);
  static void Skill(MapObjBase* obj, int64_t unitId, int32_t skillId, int64_t targetArmyId, const host::Color& relationColor,
                    bool isBreak, int32_t customId, bool /*isHero*/, Ids targetArmyIds, bool carelod);
  static void PlaySkillAsset(MapObjBase* obj, const std::string& skillAsset, int64_t targetArmyId, bool careLod);
  static void SubSkill(MapObjBase* obj, const std::string& skillId, bool careLod);
  static void PassiveSkill(MapObjBase* obj, int64_t unitId, const TableMain::TableBattle_Skill* skillConf, Ids targetArmyIds,
                           bool careLod, bool skipSkillPlay);
  static void PassiveSkill(MapObjBase* obj, int64_t unitId, int32_t skillId, Ids targetArmyIds, bool careLod, bool skipSkillPlay);
  static void Buff(MapObjBase* obj, ::ECS::Zarn::ECmdBuffStatus status, std::span<const int32_t> param);
  static void MarchSkill(MapObjBase* obj, bool careLod, int64_t targetArmyId, ::ECS::Zarn::EMarchSkillCastType castType);
  static void MarchMeachDrop(MapObjBase* obj, ::ECS::Zarn::EFormationPosition formation, bool isHeight);
  static void MarchMeachPlaneShow(MapObjBase* obj);
  static void MarchMeachPlaneHide(MapObjBase* obj, ::ECS::Zarn::EFormationPosition eFormation);
  static void MarchSecondMeachMoveBattlePos(MapObjBase* obj, float moveTime, float firstMoveDis, float secondMoveDis);
  static void MarchCannonShow(MapObjBase* obj);
  static void MarchCannonHide(MapObjBase* obj);

  // For one that is shown or ever was.
  static void BuildUpdate(ObjectDataBase* obj);

  // In any state.
  static void ClearBuff(MapObjBase* obj);
  static void SetRemoveAttach(MapObjBase* obj);
  static void UI3DCreate(int64_t id, host::Transform* trans, int32_t targetId, GameSceneUIBase* uiBase);
  static void UI3DUpdate(int64_t id, int32_t tid, GameSceneUIBase* uiBase);
  static void UI3DDestroy(int64_t id, host::Transform* trans);
};

}  // namespace SlgGame
