#pragma once
// One battle that the map shows: the armies of its two sides, and what its widget and the watch page tell of them.
// HBattleMod owns and pools the groups: after the battle a pointer soon stands for another, or for nothing.
#include <tsl/ordered_map.h>

#include <set>

#include "host/base/Numbers.h"
#include "host/objects/GameObject.h"
#include "messages/game/hero_battle.h"
#include "worldmap/objects/components/troops/MapObjBattleUnitInfoComponent.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/client/EmptyClientObject.h"

namespace SlgGame {

class MapBattleArmy;

enum class EMechaCalculateHpType : int32_t { Normal, MechaPVP };
enum class EBattleType : int32_t { Normal, Sequence };

// How far a tower's skill has charged.
struct SkillInfo {
  SkillInfo(const Message::HTowerSkills& towerSkill, int32_t round) { SynData(towerSkill, round); }

  int32_t skillId = 0;
  const TableMain::TableBattle_Skill* tableSkill = nullptr;
  int32_t totalCd = 0, CurCd = 0;
  int32_t StartFrame = 0;      // the round in which it had CurCd
  bool RefreshUIDirty = true;  // whoever draws it clears this

  void SynData(const Message::HTowerSkills& towerSkill, int32_t round);
  // True where it has only run on with the rounds, and so nothing is to be drawn anew.
  bool CompareAndSyn(const Message::HTowerSkills& towerSkill, int32_t round);
};

// A battle that is to go, or one of its armies.
struct RemoveItem {
  bool IsUnit = false;
  float WaitTime = 0, Time = 0;  // seconds of real time: how long, and from when on
  int64_t RemoveId = 0;
  bool operator==(const RemoveItem& other) const { return RemoveId == other.RemoveId; }
};

// What a battle's widget hangs on.
struct MapUIParameter {
  EmptyClientObject BattleObject;  // its Parameter is the ArmyGroup*
  Ref<host::GameObject> MainGo;
  MapMainFix::HeadUI UIProxyHotfix;
};

class ArmyGroup {
 public:
  using Armies = std::vector<MapBattleArmy*>;
  using ArmiesByUnit = tsl::ordered_map<int64_t, MapBattleArmy*>;
  using CannonSkills = std::vector<CannonSkillItem*>;
  // It outlasts the army, which leaves the field with its last soldier.
  struct Detail : DetailedUnitInfo {
    int64_t armyId = 0;
    int32_t key = 0;
  };
  static constexpr int64_t kArmiesPerBattle = 1000;
  static constexpr int32_t kOwnerAttacks = 1, kOwnerDefends = 2;

  std::unique_ptr<MapUIParameter> Parameter;  // none in a replay
  int64_t BattleId = 0;
  host::Vec3 ScenePos{0};
  EMechaCalculateHpType MechaCalculateHpType = EMechaCalculateHpType::Normal;
  EBattleType BattleType = EBattleType::Normal;
  bool IsSelfSequenceAttack = false;
  bool IsMyCare = false;  // the player takes part, or it is a replay
  int32_t Round = 0;      // the last that was shown
  // While its armies and pages hear of a round, nobody can take the battle away: whoever ends it has it go right after the round.
  bool InRound = false, EndsWithRound = false;
  float FetchLastMsgTime = 0;  // real time
  float EnterWatchTime = 0;    // for the hot-update half

  // These lie in the last frame.
  Message::List<Message::HBatRefPlayer*> AtkArmyPlayerInfo, DefArmyPlayerInfo;
  Message::List<Message::HBatRefMapObj*> AtkArmyMapObjInfo, DefArmyMapObjInfo;
  Message::List<Message::HMechaDuel*> AtkHMechaDuel, DefHMechaDuel;
  int32_t AtkArmyType = 0, DefArmyType = 0;
  void TakeSide(Message::HBattleArmy& side, bool isAtk);

  bool ShowMarchInfo = false;  // the battle concerns the player or his alliance
  Message::Held<Message::SCHBatHeadInfoMsg> BatHeadInfoMsg;
  bool RefreshBattleOwnerInfo = false;  // the next frame looks for the owner again
  int32_t BattleOwnerAtk = 0;           // kOwnerAttacks or kOwnerDefends, once he is found
  std::string AtkName, DefName;
  void SetAtkName(int32_t type, std::string_view name);
  void SetDefName(int32_t type, std::string_view name);
  void FindNames();                   // again in another language
  std::vector<SkillInfo> SkillInfos;  // of the towers, while it is watched

  // Within a battle an army goes by the number of its unit; on the map by the id that this gives. With `check`, one
  // that is such an id already stays as it is.
  int64_t GenerateArmyID(int64_t objId, bool check) const {
    return check && objId / kArmiesPerBattle == BattleId ? objId : host::WrapAdd(objId, BattleId * kArmiesPerBattle);
  }
  int64_t UnitIdOf(int64_t armyId) const { return host::WrapSub(armyId, BattleId * kArmiesPerBattle); }
  MapBattleArmy* GetArmy(int64_t unitId) const;
  const ArmiesByUnit& MapBattleArmyDic() const { return byUnit_; }
  const ArmiesByUnit& GetAllArmys() const { return byUnit_; }
  const Armies& AtkArmys() const { return atk_.armys; }
  const Armies& DefArmys() const { return def_.armys; }
  void AddArmy(int64_t unitId, MapBattleArmy* army, bool isAtk);
  void RemoveArmy(int64_t unitId);

  const GiantInfo* AtkBatGiant() const { return atk_.giant ? &*atk_.giant : nullptr; }
  const GiantInfo* DefBatGiant() const { return def_.giant ? &*def_.giant : nullptr; }
  const CannonSkills& AtkCannonSkillItemList() const { return atk_.cannonSkills; }
  const CannonSkills& DefCannonSkillItemList() const { return def_.cannonSkills; }
  void RefreshCannonSkillInfo(MapBattleArmy* army, bool isAtk);

  int32_t AtkHp() const { return atk_.hp; }
  int32_t DefHp() const { return def_.hp; }
  int32_t AtkTotalHp() const { return atk_.totalHp; }
  int32_t DefTotalHp() const { return def_.totalHp; }
  void RefreshHpInfo() {
    CountHp(atk_);
    CountHp(def_);
  }

  // The owner's own soldiers, as they were when first asked for.
  std::vector<Detail> AllDetailedUnitInfo;
  int32_t MyArmyAliveCount() const { return myArmyAliveCount; }
  int32_t MyArmyTotalCount() const { return myArmyTotalCount; }
  void FollowDetails(const MapBattleArmy& army);
  void RefreshDetailedUnitInfo();
  static int SortDetailedUnitInfo(const DetailedUnitInfo& a, const DetailedUnitInfo& b) {
    return (a.SortKey > b.SortKey) - (a.SortKey < b.SortKey);
  }

  // True the first time for that army and effect.
  bool CheckPlayOnceEffectState(const MapBattleArmy* castArmy, int32_t effectID);
  const std::set<std::pair<int64_t, int32_t>>& PlayOnceEffectSet() const { return playedOnce_; }  // unit and effect
  // It frees the widget; the anchor is left to the module.
  void Clear();

 private:
  struct Side {
    Armies armys;
    int32_t hp = 0, totalHp = 0;
    std::optional<GiantInfo> giant;
    CannonSkills cannonSkills;
    Message::Held<Message::HBattleArmy> record;
  };
  static void AddCannon(Side& side, const MapBattleArmy& cannon);
  void CountHp(Side& side) const;

  ArmiesByUnit byUnit_;
  Side atk_, def_;
  int32_t myArmyAliveCount = 0, myArmyTotalCount = 0;
  std::set<std::pair<int64_t, int32_t>> playedOnce_;
};

// In a side's list of players.
bool HasPlayer(Message::List<Message::HBatRefPlayer*> players, int64_t playerId);

}  // namespace SlgGame

template <>
struct std::hash<SlgGame::RemoveItem> {
  size_t operator()(const SlgGame::RemoveItem& item) const { return uint32_t(item.RemoveId); }
};
