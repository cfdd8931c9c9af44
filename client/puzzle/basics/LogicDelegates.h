/*
 * Carries news from the puzzle's logic to its listeners through three singletons: one for the
 * level, one for cells and their chips, one for bonuses. Listeners attach to the public event
 * fields. Each Raise method passes its arguments to one field in the same order; a field without
 * such a method has to be called directly. The Raise methods check nothing and keep no order
 * between events, so both are up to the caller. Levels, cells and chips travel as plain pointers,
 * which keep nothing alive.
 */
#pragma once
// The logic never calls the view: it tells these three hubs what happens. They last as long as the process, and so do
// their handlers unless they are taken out or their object is gone. For the main thread only.
#include <optional>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "puzzle/basics/SingletonBase.h"
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

// Declared without its values. The fixed int32_t lets events pass it by value all the same, and
// the full definition must name the same underlying type.
enum class eGameStateType : int32_t;
enum class eSwapType : int32_t {};  // its values are the hot-update half's

using CellList = std::vector<Cell*>;
using ChipList = std::vector<ICellChip*>;

using LevelEvent = Action<Level*>;
using NormalEvent = Action<>;
using StateEvent = Action<>;
using LevelGoalCollect = Action<ICellChip*, uint32_t /*chipId*/, uint32_t /*num*/>;

using CellChipSpawn = Action<Cell*, ICellChip*, int32_t /*skillEffectId*/>;
using CellChipSpawnFromBirthPoint = Action<Cell*, Position /*generatePos*/, ICellChip*, ICellFallingProcess*>;
using CellChipDrop =
    Action<const CellList& /*source first*/, const ChipList&, int32_t /*beginFrame*/, int32_t /*animFrame*/, ICellFallingProcess*>;
using CellChipDropEnd = Action<Cell*, const ChipList&, int32_t /*endFrame*/>;
using CellChipMinusGrade = Action<Cell*, ICellChip*, ICellDestroyParam*>;
using CellChipDestroy = Action<Cell*, ICellChip*, ICellDestroyParam*>;
using CellChipDestroyWithScore = Action<Cell*, ICellChip*, ICellDestroyParam*, int32_t>;
using CellStateChange = Action<Cell*>;
using CellChipSwap =
    Action<Cell*, Cell*, bool /*isSuccess*/, int32_t /*beginFrame*/, int32_t /*animFrame*/, bool /*isSwapBlocked*/>;

using BonusBombFire = Action<Position, ICellChip*, const CellList& /*affectCells*/, bool /*isBigExplode*/>;
using BonusBombFireEffect = Action<Position, const CellList& /*affectCells*/, bool /*isBigExplode*/>;
using BonusRainbowFire = Action<Position, ICellChip*>;
using BonusRainbowFireWithBonus = BonusRainbowFire;
using BonusKiteFire = BonusRainbowFire;
using BonusKiteFireWithBonus = BonusRainbowFire;
using BonusKiteFireEnd = BonusRainbowFire;
using BonusHRoketFire = BonusRainbowFire;
using BonusVRoketFire = BonusRainbowFire;
using BonusRainbowLightning = Action<Position, ICellChip*, Cell* /*target*/, int32_t /*animFrame*/>;
using RainbowLightningWithBonus = Action<Position, ICellChip*, Cell* /*target*/, int32_t /*animFrame*/, EBonusType>;
using BonusRainbowEndEffect = Action<Position, ICellChip*, const CellList& /*affectCells*/, int32_t /*animFrame*/>;
using BonusRainbowEndEffectWithBonus = BonusRainbowEndEffect;
using BonusRainbowEffectWithRainbow =
    Action<Position /*trigger*/, Position /*from*/, Position /*to*/, EColor /*from*/, EColor /*to*/>;
using BonusKiteFly = Action<int32_t /*kite*/, Position, Cell* /*target*/, int32_t /*frames*/>;
using BonusKiteEndEffect = Action<int32_t /*kite*/, Position, Cell* /*target*/>;
using BonusKiteEndEffectWithBonus = Action<int32_t /*kite*/, Position, Cell* /*target*/, EBonusType>;
using BonusHRoketEffect = Action<Position>;
using BonusVRoketEffect = Action<Position>;
using BonusCombineEffect = Action<Cell* /*from*/, Cell* /*to*/, ICellChip* /*from*/, ICellChip* /*to*/, const std::string&>;

// Asks every handler, and gives the last answer; 0 without any.
class ChessboardEffectQuestion {
 public:
  using Handler = Func<int32_t, const std::string&, float, Position, const std::string&, bool>;

  // A handler added twice is asked twice and needs two removals. An empty one is accepted, but
  // skipped when the question is asked.
  void operator+=(Handler handler) { handlers_.push_back(std::move(handler)); }
  // Takes out a single entry, the newest that equals the handler, and does nothing where there is
  // none.
  void operator-=(const Handler& handler);
  // False for an empty list and also for one that holds only empty handlers.
  explicit operator bool() const;
  // Later answers overwrite earlier ones, even with 0: handlers that answer 3 and then 0 give 0.
  int32_t operator()(const std::string& effect, float number, Position pos, const std::string& text, bool flag) const;

 private:
  // In the order of adding, which decides whose answer comes last and so counts.
  std::vector<Handler> handlers_;
};

// News about the level as a whole: its start, the states it passes through, swaps, goals and
// avatars.
struct LevelLogicDelegate : SingletonBase<LevelLogicDelegate> {
  static LevelLogicDelegate& Inst();

  // Two separate events with nothing to tie them: RaiseLevelStart does not check that the setup
  // was told before.
  LevelEvent OnLevelSetup, OnLevelStart;
  NormalEvent OnInputStart;
  StateEvent OnWaitStateEnter, OnWaitStateExit, OnExcuteStateExit, OnHeroPowerStateEnter;
  StateEvent OnCheckObstaclesEnter, OnCheckObstaclesExit, OnSwapSuccess, OnBeforeCellChipSwap;
  // Both parameters have the same type, so the compiler won't notice when the state left and the
  // state entered are exchanged.
  Action<eGameStateType /*exit*/, eGameStateType /*enter*/> OnStateWillChange;
  Action<EColor> OnAvatarActive, OnAvatarSelect;
  Action<int32_t> OnSynergyActive, OnSynergySelect;
  Action<EColor, int32_t> OnAvatarCoolDown;
  // The chip id and the amount are both uint32_t; mixing them up compiles as well.
  LevelGoalCollect OnLevelGoalCollect, OnLevelGoalIncrease;
  // The list arrives by reference and holds plain pointers. A handler that needs it later must
  // copy it, and even the copy does not keep the cells alive.
  Action<const CellList&> OnReshuffle;
  // The one event here that returns something. An answer of 0 may come from a handler or mean that
  // there is none; test the field as a bool first where the difference matters.
  ChessboardEffectQuestion OnCommonChessboardEffect;
  Action<int32_t> OnDestroyCommonChessboardEffect;

  void RaiseLevelSetup(Level* level) { OnLevelSetup(level); }
  void RaiseLevelStart(Level* level) { OnLevelStart(level); }
  void RaiseInputStart() { OnInputStart(); }
  void RaiseWaitStateEnter() { OnWaitStateEnter(); }
  void RaiseWaitStateExit() { OnWaitStateExit(); }
  void RaiseCheckObstaclesStateEnter() { OnCheckObstaclesEnter(); }
  void RaiseCheckObstaclesStateExit() { OnCheckObstaclesExit(); }
  void RaiseSwapSuccess() { OnSwapSuccess(); }
  void RaiseOnBeforeCellChipSwap() { OnBeforeCellChipSwap(); }
  void RaiseStateWillChange(eGameStateType exitState, eGameStateType enterState) { OnStateWillChange(exitState, enterState); }
  void RaiseAvatarSelect(EColor color) { OnAvatarSelect(color); }
  void RaiseSynergySelect(int32_t synegyCount) { OnSynergySelect(synegyCount); }
  void RaiseLevelGoalCollect(ICellChip* chip, uint32_t chipId, uint32_t num) { OnLevelGoalCollect(chip, chipId, num); }
  void RaiseLevelGoalIncrease(ICellChip* chip, uint32_t chipId, uint32_t num) { OnLevelGoalIncrease(chip, chipId, num); }
  void RaiseReshuffle(const CellList& cells) { OnReshuffle(cells); }
};

// News about single cells and the chips on them: spawning, falling, damage, destruction, swaps and
// touches.
struct CellLogicDelegate : SingletonBase<CellLogicDelegate> {
  static CellLogicDelegate& Inst();

  // Both have the same signature, but RaiseCellChipSpawn fires only the first. A listener of
  // OnCellChipSpawnWithRes hears nothing of it.
  CellChipSpawn OnCellChipSpawn, OnCellChipSpawnWithRes;
  CellChipSpawnFromBirthPoint OnCellChipSpawnFromBirthPoint;
  CellChipDrop OnCellChipDrop;
  CellChipDropEnd OnCellChipDropEnd;
  CellChipMinusGrade OnCellChipMinusGrade;
  // These two and OnCellChipDestroy_WithScore are independent. Each Raise method fires just its
  // own, so a listener that must hear of every destruction has to attach to all three.
  CellChipDestroy OnCellChipDestroy, OnCellChipDestroy_OnlyView;
  CellChipDestroyWithScore OnCellChipDestroy_WithScore;
  CellStateChange OnCellStateChange;
  CellChipSwap OnCellChipSwap;
  Action<Cell*, Cell*> OnCellChipPrepareSwap;
  // The position may be absent, so a handler must test it before reading it.
  Action<std::optional<Position>, bool /*selected*/> onCellSelect;
  Action<Position> onCellTouch;
  // Tells that a touch happened, but not where, unlike onCellTouch.
  Action<> onOpponentTurnCellTouch;
  Action<Cell*, ICellChip*, int32_t /*grade*/, ICellDestroyParam*> OnChipDamage;

  void RaiseCellChipSpawn(Cell* cell, ICellChip* chip, int32_t skillEffectId) { OnCellChipSpawn(cell, chip, skillEffectId); }
  void RaiseCellChipSpawnFromBirthPoint(Cell* cell, Position generatePos, ICellChip* chip, ICellFallingProcess* moveProgress) {
    OnCellChipSpawnFromBirthPoint(cell, generatePos, chip, moveProgress);
  }
  // beginFrame and animFrame are neighbours of the same type here and in RaiseCellChipSwap: first
  // the frame at which the movement begins, then the frames for its animation.
  void RaiseCellChipDrop(const CellList& cells, const ChipList& chips, int32_t beginFrame, int32_t animFrame,
                         ICellFallingProcess* moveProgress) {
    OnCellChipDrop(cells, chips, beginFrame, animFrame, moveProgress);
  }
  void RaiseCellChipDropEnd(Cell* cell, const ChipList& chips, int32_t endFrame) { OnCellChipDropEnd(cell, chips, endFrame); }
  void RaiseCellChipMinusGrade(Cell* cell, ICellChip* chip, ICellDestroyParam* param) { OnCellChipMinusGrade(cell, chip, param); }
  void RaiseCellChipDestroy(Cell* cell, ICellChip* chip, ICellDestroyParam* param) { OnCellChipDestroy(cell, chip, param); }
  // The score is handed in ready-made and goes last, after the destroy parameter; nothing is
  // counted here.
  void RaiseCellChipDestroy_WithScore(Cell* cell, ICellChip* chip, ICellDestroyParam* param, int32_t score) {
    OnCellChipDestroy_WithScore(cell, chip, param, score);
  }
  void RaiseCellChipDestroy_OnlyView(Cell* cell, ICellChip* chip, ICellDestroyParam* param) {
    OnCellChipDestroy_OnlyView(cell, chip, param);
  }
  void RaiseCellStateChange(Cell* cell) { OnCellStateChange(cell); }
  // The two flags are passed on separately and not checked against each other, so a handler should
  // read both. They stand apart, with the frames between them.
  void RaiseCellChipSwap(Cell* fromCell, Cell* toCell, bool isSuccess, int32_t beginFrame, int32_t animFrame, bool isSwapBlocked) {
    OnCellChipSwap(fromCell, toCell, isSuccess, beginFrame, animFrame, isSwapBlocked);
  }
  void RaiseCellSelect(std::optional<Position> position, bool isSelected) { onCellSelect(position, isSelected); }
  void RaiseCellTouch(Position position) { onCellTouch(position); }
  void RaiseCellOpponentTurnTouch() { onOpponentTurnCellTouch(); }
};

// News about bonuses: how they come from matches, fire, combine and play their effects.
struct BonusLogicDelegate : SingletonBase<BonusLogicDelegate> {
  static BonusLogicDelegate& Inst();

  BonusBombFire OnBonusBombFire;
  // Takes the same arguments as OnBonusBombFire except the chip. RaiseBonusBombFire does not fire
  // it.
  BonusBombFireEffect OnBonusBombFireEffect;
  BonusRainbowFire OnBonusRainbowFire;
  BonusRainbowFireWithBonus OnBonusRainbowFireWithBonus;
  BonusRainbowLightning OnBonusRainbowLightning;
  // Fired by RaiseBonusRainbowLightningWithBonus, although the field's own name lacks the Bonus
  // prefix. It adds the bonus type to what OnBonusRainbowLightning tells.
  RainbowLightningWithBonus OnRainbowLightningWithBonus;
  BonusRainbowEndEffect OnBonusRainbowEndEffect;
  BonusRainbowEndEffectWithBonus OnBonusRainbowEndEffectWithBonus;
  BonusRainbowEffectWithRainbow OnBonusRainbowEffectWithRainbow;
  // The kite, rocket and rainbow fire events are aliases of one type, so a handler attached to the
  // wrong one of them still compiles.
  BonusKiteFire OnBonusKiteFire;
  BonusKiteFireWithBonus OnBonusKiteFireWithBonus;
  BonusKiteFireEnd OnBonusKiteFireEnd;
  // This event and the two end effects name the kite by a number instead of a chip pointer, so a
  // handler can match the flight with its end without holding the chip.
  BonusKiteFly OnBonusKiteFly;
  BonusKiteEndEffect OnBonusKiteEndEffect;
  BonusKiteEndEffectWithBonus OnBonusKiteEndEffectWithBonus;
  BonusHRoketFire OnBonusHRoketFire;
  BonusHRoketEffect OnBonusHRoketEffect;
  BonusVRoketFire OnBonusVRoketFire;
  BonusVRoketEffect OnBonusVRoketEffect;
  // The two cells come first and then the two chips, each pair as from and to.
  BonusCombineEffect OnBonusCombineEffect;
  Action<Cell*, EColor, int32_t> OnAvatarBoosterReplaceChip;
  Action<eSwapType, Position, Position> OnBonusSwap;
  // The match events pass the result as a plain pointer. A handler that wants it after the call
  // must know for itself how long it lasts.
  Action<MatchResult*, bool /*extraMove*/, int32_t /*frame*/> OnBonusSpawnByMatch;
  Action<MatchResult*, bool /*isSwapMatch*/> OnBonusWillSpawnByMatch;
  Action<MatchResult*, int32_t /*frame*/> OnBonusAbsorb;

  // When the cells are left out, the handlers get an empty list that dies with the call, so
  // keeping a reference to it is never allowed. Leaving out the flag means no big explosion.
  void RaiseBonusBombFire(Position pos, ICellChip* chip, const CellList& affectCells = {}, bool isBigExplode = false) {
    OnBonusBombFire(pos, chip, affectCells, isBigExplode);
  }
  void RaiseBonusRainbowFire(Position pos, ICellChip* chip) { OnBonusRainbowFire(pos, chip); }
  void RaiseBonusRainbowFireWithBonus(Position pos, ICellChip* chip) { OnBonusRainbowFireWithBonus(pos, chip); }
  void RaiseBonusRainbowLightning(Position pos, ICellChip* chip, Cell* targetCell, int32_t animFrame) {
    OnBonusRainbowLightning(pos, chip, targetCell, animFrame);
  }
  void RaiseBonusRainbowLightningWithBonus(Position pos, ICellChip* chip, Cell* targetCell, int32_t animFrame,
                                           EBonusType bonusType) {
    OnRainbowLightningWithBonus(pos, chip, targetCell, animFrame, bonusType);
  }
  void RaiseBonusRainbowEndEffect(Position pos, ICellChip* chip, const CellList& affectCells, int32_t animFrame) {
    OnBonusRainbowEndEffect(pos, chip, affectCells, animFrame);
  }
  void RaiseBonusRainbowEndEffectWithBonus(Position pos, ICellChip* chip, const CellList& affectCells, int32_t animFrame) {
    OnBonusRainbowEndEffectWithBonus(pos, chip, affectCells, animFrame);
  }
  // Three positions and then two colours, each group of one type: the trigger comes before the
  // from and to positions, and the colours follow in that same from and to order.
  void RaiseBonusRainbowEffectWithRainbow(Position triggerPos, Position fromPos, Position toPos, EColor fromColor, EColor toColor) {
    OnBonusRainbowEffectWithRainbow(triggerPos, fromPos, toPos, fromColor, toColor);
  }
  void RaiseBonusHRoketFire(Position pos, ICellChip* chip) { OnBonusHRoketFire(pos, chip); }
  void RaiseBonusHRoketEffect(Position pos) { OnBonusHRoketEffect(pos); }
  void RaiseBonusVRoketFire(Position pos, ICellChip* chip) { OnBonusVRoketFire(pos, chip); }
  void RaiseBonusVRoketEffect(Position pos) { OnBonusVRoketEffect(pos); }
  // Fires OnBonusCombineEffect; search for both names when following this event, since they are
  // spelled differently.
  void RaiseBonusCombie(Cell* fromCell, Cell* toCell, ICellChip* fromChip, ICellChip* toChip, const std::string& combineInfo) {
    OnBonusCombineEffect(fromCell, toCell, fromChip, toChip, combineInfo);
  }
  void RaiseBonusSpawnByMatch(MatchResult* result, bool extraMove, int32_t frame) { OnBonusSpawnByMatch(result, extraMove, frame); }
  void RaiseBonusWillSpawnByMatch(MatchResult* result, bool isSwapMatch) { OnBonusWillSpawnByMatch(result, isSwapMatch); }
  void RaiseBonusAbsorb(MatchResult* result, int32_t frame) { OnBonusAbsorb(result, frame); }
};

}  // namespace Assets::AOTAssembly::Game::Link
