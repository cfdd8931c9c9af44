/*
 * Names the states, flags, walls and locks that describe a cell. State values serve as indexes
 * into the cell's table of actions, while flags and wall sides are single bits, to be combined
 * with the operators here.
 */
#pragma once
#include <cstdint>

namespace Assets::AOTAssembly::Game::Link {

enum class eCellState : int32_t {
  // Before the first EnterState; it has no action, and asking for it throws.
  None = -1,
  Pause,
  Wait,
  InFilling,
  InFillEnd,
  Filled,
  JudgeFalling,
  Swap,
  Lock,
  FixedLock,
  SpawnBonus,
  // Sizes the table of actions, so it has to stay last.
  COUNT,
};

enum class eCellFlag : uint32_t {
  UnReachableByGravity = 1 << 0,
  UnReachable = 1 << 2,          // its own chip blocks movement
  UnReachableDirectly = 1 << 3,  // all that feed it are blocked
  MarkAsEndOfChain = 1 << 4,
  BlockSwap = 1 << 5,
  BlockMove = 1 << 6,
  BlockMatch = 1 << 7,
  BlockHammer = 1 << 8,
  DestroyProtect = 1 << 9,
  NoReshuffe = 1 << 10,
  NoMatch = 1 << 11,
  NoBoosters = 1 << 12,
  Area = 1 << 13,
  UpWall = 1 << 15,
  RightWall = 1 << 16,
  DownWall = 1 << 17,
  LeftWall = 1 << 18,
  KiteFlyTargetCandidate = 1 << 19,
  KiteFlyTarget = 1 << 20,
  BlockRainbowSelect = 1 << 21,
  HaveInitFixedChip = 1 << 22,
  GroupChip = 1 << 23,
  HasInitRandomChip = 1 << 24,
  HasInitGroupChip = 1 << 25,
  InitFromDropPoint = 1 << 26,
  MatchDirty = 1 << 27,  // a step of the running move has claimed it
};
constexpr eCellFlag operator|(eCellFlag a, eCellFlag b) { return eCellFlag(uint32_t(a) | uint32_t(b)); }

// Hor is Right and Left, 2 + 8; Vel is Top and Bottom, 1 + 4.
enum class eWallMask : int32_t { Top = 1, Right = 2, Bottom = 4, Left = 8, Hor = 10, Vel = 5, All = 15 };
constexpr eWallMask operator|(eWallMask a, eWallMask b) { return eWallMask(int32_t(a) | int32_t(b)); }

enum class eCellLockType : int32_t { Swap, Matching, Bonus };
enum class eChipLayer : int32_t { Normal, Swap0, Swap1, FlyKite };

}  // namespace Assets::AOTAssembly::Game::Link
