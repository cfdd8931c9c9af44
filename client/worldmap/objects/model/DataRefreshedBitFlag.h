/*
 * Names the bits by which changes to a map object are passed on. An IMapObjDataComponent raises
 * them in _dirty when a stored value differs, its OnRefreshEvent merges them into the object's
 * mask and forgets them, and EventHandler::Notify_DataRefreshed takes such a mask to the
 * listeners. CheckDataDirtyMask tests a mask for the bits of interest. The second struct is a
 * separate set for server actions, and its values overlap with those of the first.
 */
#pragma once
#include <cstdint>

namespace SlgGame {

// What has changed about a map object.
struct DataRefreshedBitFlag {
  static constexpr uint64_t PlayerNameChanged = 1ull << 0;
  static constexpr uint64_t IconChanged = 1ull << 1;
  static constexpr uint64_t AllianceChanged = 1ull << 2;
  static constexpr uint64_t AllianceBannerChanged = 1ull << 3;
  static constexpr uint64_t MapMonsterFullHpStateChanged = 1ull << 4;
  static constexpr uint64_t LevelChanged = 1ull << 5;
  static constexpr uint64_t ProtectTimeChange = 1ull << 6;
  static constexpr uint64_t MarchLineDataChange = 1ull << 7;
  static constexpr uint64_t PlayerChanged = 1ull << 8;
  static constexpr uint64_t ResourceNum = 1ull << 9;
  static constexpr uint64_t BuildMarchId = 1ull << 10;
  static constexpr uint64_t StateChanged = 1ull << 11;
  static constexpr uint64_t PositionChanged = 1ull << 12;
  static constexpr uint64_t RoutePathChanged = 1ull << 13;
  static constexpr uint64_t TargetChanged = 1ull << 14;
  static constexpr uint64_t CollectionChanged = 1ull << 15;
  static constexpr uint64_t GoingAtkCountChanged = 1ull << 16;
  static constexpr uint64_t InOutBuildingStateChanged = 1ull << 17;
  static constexpr uint64_t FamousCitySubStateChanged = 1ull << 18;
  static constexpr uint64_t BusinessStateChanged = 1ull << 19;
  static constexpr uint64_t RelationChanged = 1ull << 20;
  static constexpr uint64_t ArmySoldierChanged = 1ull << 21;
  static constexpr uint64_t BattleStateChanged = 1ull << 22;
  static constexpr uint64_t BattleHeroChanged = 1ull << 23;
  static constexpr uint64_t TreasureStateChange = 1ull << 24;
  static constexpr uint64_t HPChanged = 1ull << 25;
  static constexpr uint64_t RoyalPowerTowerFireTimeChange = 1ull << 26;
  static constexpr uint64_t AllianceNameChanged = 1ull << 27;
  // Bits 28 and 34 have no name here. A new flag needs a bit that no other has, or the two changes
  // can't be told apart.
  static constexpr uint64_t FamousCityFlagInfoChanged = 1ull << 29;
  static constexpr uint64_t SelectedChanged = 1ull << 30;
  static constexpr uint64_t ModelInfoChanged = 1ull << 31;
  // From here on a flag no longer fits into 32 bits: a mask kept in a uint32_t would lose it, and
  // shifting a plain int 1 this far is undefined, hence 1ull.
  static constexpr uint64_t FamousCityInfoChanged = 1ull << 32;
  static constexpr uint64_t AllianceLeaderChange = 1ull << 33;
  static constexpr uint64_t LeagueDuelBuildInfoChange = 1ull << 35;
  static constexpr uint64_t LeagueDuelBuildStateChange = 1ull << 36;
  static constexpr uint64_t CastleSkinChange = 1ull << 37;
  static constexpr uint64_t NameBoardChange = 1ull << 38;
  static constexpr uint64_t RewardChange = 1ull << 39;
  static constexpr uint64_t KingdomTitleIdChanged = 1ull << 40;
  static constexpr uint64_t BattleArmyInfoChanged = 1ull << 41;
  static constexpr uint64_t BattleArmyUnitCountChanged = 1ull << 42;
  static constexpr uint64_t MapMonsterHpCountChanged = 1ull << 43;
  static constexpr uint64_t MapMonsterStateChanged = 1ull << 44;
  static constexpr uint64_t MapBattleObjMarchInfoChanged = 1ull << 45;
  static constexpr uint64_t MapBattleObjBattleStateChanged = 1ull << 46;
  static constexpr uint64_t MapBattleArmyMechaChanged = 1ull << 47;
  static constexpr uint64_t MapAllianceTrapChanged = 1ull << 48;
  static constexpr uint64_t MapBattleCannonChanged = 1ull << 49;
  static constexpr uint64_t MapAllianceTrapPlaySkill = 1ull << 50;
  static constexpr uint64_t MapCastleGunLevelChanged = 1ull << 51;
  static constexpr uint64_t MapWormInfoInfoChanged = 1ull << 52;
  static constexpr uint64_t PlayerServerChanged = 1ull << 53;
  static constexpr uint64_t MapCastleIbRankChanged = 1ull << 54;
  static constexpr uint64_t MapMarchEscortChanged = 1ull << 55;
  static constexpr uint64_t MapConfIdChanged = 1ull << 56;
  // DebugChanged has the value of PlayerNameChanged, so a mask can't tell them apart. All also
  // sets the bits that have no name.
  static constexpr uint64_t DebugChanged = 1, All = ~0ull;

  // One shared bit is enough: PositionChanged | LevelChanged is 4096 + 32 = 4128, and 4128 &
  // LevelChanged leaves 32, so true. An empty mask matches nothing, not even All.
  static constexpr bool CheckDataDirtyMask(uint64_t mask1, uint64_t mask2) { return mask1 & mask2; }
};

// What the server has told an object to do: one bit for each type of action.
struct SCDoActionBitFlag {
  // Talk has the value of IconChanged, and both are plain uint64_t, so the compiler won't notice
  // when masks of the two sets are mixed up.
  static constexpr uint64_t Talk = 2, Skill = 4, Emoji = 8, Story = 16;
  static constexpr uint64_t MapMonsterGVECallPlayBirth = Talk;
};

}  // namespace SlgGame
