#pragma once
#include <cstdint>

namespace SlgGame {

// The server's numbers for what things on the map are doing.
struct MapObjConst {
  // A march's state is a set of these.
  static constexpr int32_t MSB_Stay = 1 << 0, MSB_Going = 1 << 1, MSB_Collecting = 1 << 2, MSB_Fighting = 1 << 3,
                           MSB_Rallying = 1 << 4, MSB_Waiting = 1 << 5, MSB_Fishing = 1 << 6, MSB_LoadingGoods = 1 << 7,
                           MSB_Archeologying = 1 << 8, MSB_Garrison = 1 << 9, MSB_Gluing = 1 << 10, MSB_Flying = 1 << 11,
                           MSB_PickupDrop = 1 << 12, MSB_TransportStay = 1 << 13, MSB_TurnFighting = 1 << 14,
                           MSB_AnlcBuilding = 1 << 15, MSB_DiggingTreasure = 1 << 16, MSB_RecoverHp = 1 << 17,
                           MSB_FightPrepare = 1 << 18, MSB_Del = 0;

  // What it set out for.
  static constexpr int32_t MOT_GOHOME = 0, MOT_COLLECT = 1, MOT_CITY = 2, MOT_BATTLE = 3, MOT_MONSTER = 4, MOT_SEARCH = 5,
                           MOT_SCOUT = 6, MOT_STAY = 7, MOT_SPACE = 8, MOT_ATTCOLLECT = 9, MOT_DEAD = 10, MOT_REMOVE = 11,
                           MOT_RALLY = 12, MOT_ASSEMBLE = 13, MOT_FISHING = 14, MOT_GOTOGOODS = 15, MOT_TRANSPORT = 16,
                           MOT_ARCHEOLOGY = 17, MOT_GARRISON = 18, MOT_NPC = 19, MOT_ATTBUILD = 20, MOT_BUSINESS = 21,
                           MOT_PICKUPDROP = 22, MOT_GOTOSTRONGHOLD = 23, MOT_TASK = 24, MOT_ATTNPC = 26, MOT_VEHICLE = 28,
                           MOT_RELIVE = 29, MOT_TELEPORT = 30, MOT_BUILD_ALLIANCE_BUILDING = 31, MOT_ATTALNCBUILD = 32,
                           MOT_BOUNTY_RESCUE = 33, MOT_ATTACK_BOUNTY_KC = 34;

  // A monster is in one of these.
  static constexpr int32_t MonsterStat_None = 0, MonsterStat_Stay = 1, MonsterStat_Finding = 2, MonsterStat_Walking = 3,
                           MonsterStat_Fighting = 4, MonsterStat_Dead = 5, MonsterStat_MoveFighting = 6,
                           MonsterStat_TurnFighting = 7, MonsterStat_Alert = 8, MonsterStat_PatrolIdle = 9,
                           MonsterStat_FightingPursued = 10, MonsterStat_GoHome = 11, MonsterStat_Rest = 12;

  // So is a figure of the story.
  static constexpr int32_t NpcStat_Stay = 1, NpcStat_Walking = 2, NpcStat_Remove = 3, NpcStat_Talking = 4, NpcStat_Fighting = 5,
                           NpcStat_Alert = 6, NpcStat_Pursued = 7, NpcStat_Rest = 8;

  // Monsters on the home grid.
  static constexpr int32_t RTSMonsterStat_Stay = 1, RTSMonsterStat_Walking = 2, RTSMonsterStat_Alert = 3,
                           RTSMonsterStat_Fighting = 4, RTSMonsterStat_Dead = 5;

  // Armies there.
  static constexpr int32_t RTSArmy_Going = 1, RTSArmy_Fighting = 2, RTSArmy_Win = 3, RTSArmy_Lose = 4;
};

}  // namespace SlgGame
