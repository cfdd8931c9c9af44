/*
 * Names clips in one place, so that requests and lookups spell them alike.
 */
#pragma once

namespace ECS::Zarn {

// The clips that figures are asked for.
struct BattleDefine {
  static constexpr const char* ClipNameNone = "";
  static constexpr const char* ClipNameRun = "run";
  static constexpr const char* ClipNameFlyRun = "fly";
  static constexpr const char* ClipNameDownFlyRun = "nfly";
  static constexpr const char* ClipNameAttack = "attack";
  static constexpr const char* ClipNameIdle = "idle";
  static constexpr const char* ClipNameDead = "die";
  // GetClipIndex compares with this string to choose its fallback, so both must change together.
  static constexpr const char* ClipNameMoveAttack = "moveattack";
};

}  // namespace ECS::Zarn
