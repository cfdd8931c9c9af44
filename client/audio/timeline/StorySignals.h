/*
 * Plain enumerations shared by story clips and signals, without logic of their own.
 */
#pragma once
// The words of the hot-update half's story scripts. Their numbers stand in authored files.
#include <cstdint>

namespace TimelineExt {

enum class eEntityControlObjType : int32_t { Invalid, CopyHero, CopyNpc, NPC = 20, Army = 30, Build = 40 };
// Each value is one bit, so states combine: Move and Fight together are 6.
enum class eEntityControlObjStatus : int32_t { Normal = 1, Move = 2, Fight = 4, Assemble = 8, Dead = 16 };  // flags
// Numbered by position from 0 to 15; a name put in between would shift all after it and change
// what authored files mean.
enum class eEntityControlSignalEmitterType : int32_t {
  PlayAnimation,
  PlaySkill,
  Fight,
  Normal,
  MoveTo,
  MoveToTarget,
  HeadUIControl,
  SubArmyJoinControl,
  HeadBubbleControl,
  Hurt,
  SaveSuccessControl,
  DeadProtection,
  Head3DProgressControl,
  IgnoreHurt,
  HomeBuildingVisibleControl,
  HomeDragonGrassBurn
};
enum class eEntityControlDamageType : int32_t { Normal, Skill };
enum class eArmyOperationType : int32_t {
  None,
  Guide,
  Free,
  FreeTo,
  AssembleArmyForce,
  AssembleArmyFree,
  KillArmyForce,
  KillArmyFree
};
enum class eStoryUIEventType : int32_t { None, ShowTip };

}  // namespace TimelineExt
