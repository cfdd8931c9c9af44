#pragma once
#include <cstdint>

namespace SlgGame {

// Why a battle is watched.
enum class EBattleReportType : int32_t { None, MailReport, BigMapWatch, MechaPvp, FamousCity_Ready, FamousCity, EscortPlunder };

// These play on a stage, turned the same way whatever way the battle was fought.
constexpr bool IsStaged(EBattleReportType type) {
  using enum EBattleReportType;
  return type == MailReport || type == FamousCity || type == EscortPlunder;
}

enum class EPlaySkillEffectCode : int32_t { Error, Normal, OnceEffect_Play, OnceEffect_Skip };

// Numbers of bits.
enum class ERefreshReportPageInfoFlags : int32_t { AtkCannonSkillChg = 1, DefCannonSkillChg };

}  // namespace SlgGame
