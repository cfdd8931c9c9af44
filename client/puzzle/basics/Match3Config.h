/*
 * Holds the numbers, scores and effect names that the match board and its view are tuned by, in
 * one object that all callers share through Instance(). Simple values get their defaults here,
 * while the constructor fills effect tables by chip id. The fields are public and can change while
 * the game runs, so read them when they are needed instead of keeping copies. Nothing checks a new
 * value or adjusts the fields related to it.
 */
#pragma once
// The board's tuning values. The hot-update half may change any of them, and many are read by it alone.
#include <map>
#include <string>
#include <vector>

#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

struct Match3Config {
  // Returns a reference: take it as one, because a plain auto would copy the whole object and
  // changes would miss the shared one. There is no lock, so values must not be changed while
  // another thread reads them.
  static Match3Config& Instance();
  // The only constant here; it is fixed when compiling and cannot be tuned like the fields.
  static constexpr float EPSINON = 0.000001f;

  // Board, view and hints; times in seconds.
  int32_t MaxShowLayer = 50;
  int32_t INITIALIZE_FILL_TRY_TIMES = 1000;
  float LevelCellSize = 1.5f;
  float ChangeCameraOffset = 1.5f;
  bool WhetherGenerateBonus = false;
  bool FillAvatarByOrder = false;
  float showTime = 0.2f;
  float hideTime = 0.2f;
  float showDuration = 0.5f;
  float startAlpha = 0.0f;
  float endAlpha = 1.0f;
  float CellSelectTime = 2.0f;
  float SwapTipWaitTimeAfterStable = 5.0f;
  float SwapTipDuration = 5.0f;
  float SwapTipIntervalTime = 10.0f;
  // In seconds, while the two fields below count frames. 0.24 seconds match the 12 frames of a
  // successful swap at 50 frames a second; nothing ties them, so change them together.
  float SwapTime = 0.24f;
  int32_t SuccessSwapFrame = 12;
  int32_t FailSwapFrame = 20;
  int32_t UIMyRoundAnimTimeFrame = 200;
  int32_t UIOppRoundAnimTimeFrame = 200;
  int32_t AI_FRAME_COUNT = 100;
  int32_t Battle_End_Eff_ANIM_DelayFrame = 10;
  int32_t Battle_End_Eff_DelayFrame = 10;
  int32_t MinSelectChipCount = 2;
  // Text, not a number, although it holds digits.
  std::string cell_default_skin = "15";
  int32_t MaxSequenceMatchTimes = 4;
  bool OpenScore = false;

  // Falling. One straight step is FallingStraightLen long; speeds are such units a frame.
  int32_t ChipFallingSpeed = 100;
  int32_t ChipSpawnAccelerationAdditive = 160;
  // Added to a speed for each frame: going from 100 to the maximum of 400 takes 10 frames.
  float ChipFallingAccelerationPerFrame = 30.0f;
  int32_t ChipSpawnAccelerationMinAdditive = -2500;
  int32_t ChipSpawnAccelerationMaxAdditive = 2500;
  // Must stay below the maximum, and above 0 or a chip at this speed would never arrive. At 30 a
  // straight step of 2000 takes 67 frames, at 400 only 5.
  int32_t ChipFallingMinSpeed = 30;
  int32_t ChipFallingMaxSpeed = 400;
  float ChipFallingSpeedDistFactor = 1.0f;
  // At the plain falling speed of 100 this is 20 frames a cell. Changing the length changes the
  // time of every fall unless the speeds follow.
  int32_t FallingStraightLen = 2000;
  // 1.35 times the straight step, so at a speed of 100 a diagonal one takes 27 frames instead of
  // 20.
  int32_t FallingDiagonalLen = 2700;
  int32_t CellFallingIntervalFrame = 5;
  int32_t ChipSpawnDeltaFrame = 1;
  int32_t CellStateFilledToWaitLockFrame = 5;
  float ChipLandPunchDistance = 0.15f;
  int32_t ChipLandPunchVibrato = 4;
  float ChipLandPunchTime = 0.87f;
  float ChipDiagonalAngle = 5.0f;
  float ChipDiagonalTime = 0.17f;
  float ChipDiagonalLandPunchTime = 0.3f;
  float ChipDiagonalLandPunchAngle = 8.0f;
  int32_t ChipDiagonalLandVibrato = 3;
  float ChipLandKickBackSpeed = 100.0f;
  float ChipKickBackGravity = 9.8f;

  // Locks and protection, in frames.
  int32_t CellDestroyLockFrame = 15;
  int32_t UnlockCellDelayFrameAfterTriggerRocket = 40;
  // A single bomb has the shortest protection of these four; the combinations below have 50 or 70
  // frames.
  int32_t CellDestroyByBombProtectFrame = 30;
  int32_t CellDestroyByRocketBombProtectFrame = 70;
  int32_t CellDestroyByBombBombProtectFrame = 50;
  int32_t CellDestroyByRocketRocketProtectFrame = 50;
  int32_t ChipGenerateProtectFrame = 35;
  int32_t ChipDamageProtectFrame = 35;
  int32_t WallDestroyProtectFrame = 30;

  // Destruction and bonus effects, in frames where they are no speeds.
  int32_t ChipColorDestroyAnimBetweenDestroyPartialEffInterval = 5;
  int32_t DesChip_Frame = 10;
  int32_t DesChipBy_Rt_Frame = 20;
  int32_t DesChipBy_Bm_Frame = 20;
  int32_t DesChipBy_Rt_Rt_CombineFrame = 20;
  int32_t DesChipBy_Rt_Rt_ShootFrame = 20;
  int32_t DesChipBy_Rt_Bm_CombineFrame = 20;
  int32_t DesChipBy_Rt_Bm_ShootFrame = 20;
  int32_t DesChipBy_Bm_Bm_Frame = 20;
  int32_t Bs_Extra_Show_Delay = 30;
  // The three values with an extra move and the three without are equal now, 10, 4 and 5. They are
  // separate fields, so changing one set makes the two cases run differently.
  int32_t Bs_ExtraMove_ChipBig_Frame = 10;
  int32_t Bs_ExtraMove_Absorb_Frame = 4;
  int32_t Bs_ExtraMove_Spawn_Frame = 5;
  int32_t Bs_NoExtraMove_ChipBig_Frame = 10;
  int32_t Bs_NoExtraMove_Absorb_Frame = 4;
  int32_t Bs_NoExtraMove_Spawn_Frame = 5;
  int32_t RainbowRainbowAnimFrame = 30;
  // A speed, not a number of frames: a larger value makes the effect shorter. The same goes for
  // the other fields with Speed in their names.
  int32_t RainbowRainbowExplosionSpreadSpeed = 400;
  int32_t RainbowLightningIntervalFrame = 5;
  int32_t RainbowLightningSpeed = 4000;
  int32_t RainbowLightningMinNeedFrame = 10;
  int32_t RainbowWaitAfterLightningFrame = 15;
  int32_t RainbowDestroyColorChipFrame = 15;
  int32_t RainbowFireBonusDeltaFrame = 5;
  int32_t add_score_delay_frame = 4;
  int32_t BombAnimFrame = 25;
  int32_t BombExplosionSpreadSpeed = 400;
  int32_t BombWaveDelayFrame = 0;
  int32_t RocketHitIntervalFrame = 0;
  int32_t BonusLinkEndDelayFrame = 25;
  int32_t RocketEffectExplodeDelayFrame = 3;
  int32_t BombWaveSpringbackFrame = 3;
  int32_t BombBombSecondExplodeDelayFrame = 25;
  int32_t BombWaveFrame = 8;
  int32_t BombBombAnimFrame = 30;
  int32_t KiteFlySpeed = 160;
  int32_t KiteFlyMinNeedFrame = 50;
  int32_t KiteFireEffectFrame = 15;
  int32_t KiteFlyDelayFrame = 10;
  int32_t KiteLaunchFrame = 15;
  int32_t KiteLandFrame = 20;
  int32_t KiteFlyEndTriggerDelayFrame = 10;
  int32_t BombRocketHVIntervalFrame = 30;
  int32_t KiteRocketRocketEffectDelayFrame = 10;
  int32_t CollectFlyFrame = 50;
  int32_t ConveyorBeltMoveFrame = 30;
  int32_t HenhouseSpawnFrame = 30;
  int32_t UseFrontBoosterFrame = 60;
  int32_t SettlementStepsIntervalFrame = 20;

  // Scores.
  std::map<EBonusType, int32_t> MatchBaseScore = {{BonusNone, 60},  {BonusHrocket, 100}, {BonusVrocket, 100},
                                                  {BonusKite, 100}, {BonusBomb, 150},    {BonusRainbow, 300}};
  // Read it by its actual size, as the list can be replaced by one with more or fewer than four
  // steps.
  std::vector<int32_t> SettlementStepScores = {2500, 5000, 7500, 10000};
  // Has no entry for BonusNone, unlike MatchBaseScore. Look it up with find, since operator[]
  // would add a 0 to the shared table.
  std::map<EBonusType, int32_t> Dic_Coin = {
      {BonusBomb, 2}, {BonusHrocket, 1}, {BonusKite, 1}, {BonusVrocket, 1}, {BonusRainbow, 3}};
  // Empty at first, and the constructor does not fill it, so a reader must cope with an id that is
  // absent.
  std::map<uint32_t, int32_t> DestroyChipScores;  // by chip id
  // Equal to the BonusNone entry of MatchBaseScore, but a value of its own that does not follow
  // it.
  int32_t BonusScore = 60;
  uint32_t ColorChipGroupIndex = 11;

  // Effects by name.
  std::string BombEffect = "match/Bomb/fx_m3_bomb_fire";
  std::string BombSpark = "match/Bomb/fx_m3_bomb_spark";
  std::string BombBombEffect = "match/Bomb/fx_m3_bomb_fire_big";
  std::string HRocketEffect = "match/Rocket/fx_m3_rocket_h";
  std::string VRocketEffect = "match/Rocket/fx_m3_rocket_v";
  std::string RocketExplodeEffect = "match/Rocket/fx_m3_rocket_explode";
  std::string RocketBigExplodeEffect = "match/Rocket/fx_m3_rocket_big_explode";
  std::string ChipBackLightEffect = "match/fx_chip_back_linght";
  std::string AttackChipFlyEffect_Appear = "match/missile/vfx_m3_small_missile_appear";
  std::string AttackChipFlyEffect_Blow = "match/missile/vfx_m3_small_missile_blow";
  std::string RainbowEffect = "match/Lightning/fx_m3_lightning_fire";
  std::string RainbowLightPathEffect = "match/Lightning/fx_m3_lightning_path";
  std::string RainbowEndEffect = "match/Lightning/fx_m3_lightning_end";
  std::string RainbowTargetEndEffect = "match/Lightning/fx_m3_lightning_hit_color_end";
  std::string RainbowHitChipEffect = "match/Lightning/fx_m3_lightning_hit_color";
  std::string RainbowEffectWithRainbow = "match/Lightning/fx_m3_lightning_combine";
  // From here on the names carry no folder, unlike the paths above.
  std::string SwapEffect = "fx_swap_effect";
  std::string KiteEffect = "kite_fire";
  std::string KiteTrailEffect = "kite_trail";
  std::string KiteFlyingPrefab = "kite_fly";

  // Effects by chip id.
  std::map<uint32_t, std::string> DestroyChipEffect, DestroyChipDefaultEffect;
  // Several names for each chip id, picked by index. The lists differ in length from id to id, so
  // check the size first.
  std::map<uint32_t, std::vector<std::string>> BlockIdleAnimName, DestroyBlockEffect, PressChipEffect;

  // Public, so a second object can be made; it starts with the defaults and knows nothing of
  // changes to the shared one.
  Match3Config();
};

}  // namespace Assets::AOTAssembly::Game::Link
