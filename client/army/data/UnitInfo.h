#pragma once
// Kinds of units, as FightShared makes them from the tables. Main thread only.
#include <string>
#include <vector>

#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

// When a unit plays a skill of its own accord. Times are seconds.
struct AIDriveData {
  int64_t id = 0;
  float firstTime = 0;
  bool isLoop = false;
  float minSpaceTime = 0, maxSpaceTime = 0;
  EArmyState state = EArmyState::Fight;
};

// How a kind of unit looks and stands, shared by all who show it.
struct UnitInfo {
  int64_t unitId = 0;
  std::string name;
  std::string prefabName, oriPrefabName;  // with its skin, and without
  // A mecha's parts, and the bones that hold them.
  std::string prefabName_SkinLeg;
  std::string prefabName_LeftHandle, prefabName_LeftHandleBind;
  std::string prefabName_RightHand, prefabName_RightHandBind;
  std::string prefabName_JianPao, prefabName_JianPaoBind;
  Vec3 jianPaoOffset{0};
  float iconScale = 0, scale = 0, AspectRatio = 0;
  float moveSpeed = 0, volumeRadius = 0;
  EFormationPosition formationPosition{};
  float positionRandom = 0;
  // It grows by this ratio from the one view distance to the other; with 0 it doesn't.
  float dynamicScaleRatio = 0, baseDistance = 0, maxDistance = 0;
  float combatPower = 0;
  EFormationType formationType{};
  float fightDistance = 0;
  int32_t unitLevel = 0;
  int32_t layer = 0;  // below 1 it is BattleLayer::Unit
  int32_t sortPriority = 0;
  float marchScale = 0;
  EUnitLayout unitLayout{};
  float unitBattleWidth = 0, unitBattleHeight = 0, unitMarchLayoutWidth = 0, unitMarchLayoutHeight = 0;
  float HeightOffset = 0, BattleHeightOffset = 0, unitMarchHeightOffset = 0;
  float deadScale = 1;
  int32_t trailResIndex = -1;  // into BattleData::TrailArray
  int32_t soldierUnit = 0;     // so many soldiers one of them stands for
  bool EnableHittedMotion = false;
  float fakeShadowSize = 0;
  std::vector<std::string> Skills;
  std::vector<std::shared_ptr<AIDriveData>> aIDriveDatas;
  std::string HMarchSkill;
  std::string MonsterSteppingOnModel;
  bool IsBigModel = false;
};

// As many of them as one object of the map shows.
struct UnitInfoEx {
  std::shared_ptr<UnitInfo> unitInfo;
  int32_t num = 0;
  float dynamicScale = 1;
  EFormationPosition formationPosition{};
};

// The first record of an id stays. Whoever holds one keeps it over a Clear.
struct UnitInfoTable {
  static bool AddUnitInfo(std::shared_ptr<UnitInfo> unitInfo);
  static std::shared_ptr<UnitInfo> GetUnitInfo(int64_t unitId);
  static bool AddUnitPerformInfo(std::shared_ptr<AIDriveData> info);
  static std::shared_ptr<AIDriveData> GetUnitPerformInfo(int32_t id);
  static void Clear();
};

}  // namespace ECS::Zarn
