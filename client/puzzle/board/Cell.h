#pragma once
// One square of the board: a stack of chips, what follows from them, the cells that chips flow through, and a state.
// Requests that don't apply are ignored. Lists of chips are copies; their chips last while they stay in a cell.
#include <array>
#include <memory>
#include <span>
#include <unordered_set>
#include <vector>

#include "host/base/Ref.h"
#include "puzzle/board/CellDestroyParam.h"
#include "puzzle/board/CellGroupChips.h"
#include "puzzle/board/CellKinds.h"
#include "puzzle/board/ICellChip.h"
#include "puzzle/refill/BirthPatternKey.h"

namespace Assets::AOTAssembly::Game::Link {

class ChipWall;
class ICellStateAction;
class ICellStateParam;

class Cell final : public host::Tracked {
 public:
  // Who set a flag. Nobody takes away another's.
  enum class FlagSource : int32_t {
    Kite,
    BombKiteCombine,
    KiteKiteCombine,
    RainbowRainbowCombine,
    BonusRainbowCombine,
    RocketKiteCombine,
    RainbowTrigger,
    KiteTrigger,
    KiteBomb_Trigger,
    DeepBomb_Trigger,
    KiteHRocket_Trigger,
    KiteVRocket_Trigger,
    CheckUseBooster,
    ChessboardFalling,
    ChessboardInitialize,
    JudgeFalling,
    CheckSwap,
    SpawnBonus,
    ExecuteMatchState,
    ExecuteBoosterState,
    MatchNode,
    ColorChipNode,
    BombNode,
    Other = 31,
  };

  Cell(PBCell* data, ChessBoard* container, Position pos);
  ~Cell();
  void Setup();
  void SetupChipsGroup();
  void SetupStateActions();
  // Places the chips and markers of all layers of the level file.
  void SetupChips();
  void Dispose();

  // Not while it has another cell.
  void AddChip(ChipPtr chip, std::shared_ptr<ICellFallingParam> param = nullptr);
  // Gives the chip, where this cell owned it. A match (`param`) damages the neighbours.
  ChipPtr RemoveChip(ICellChip* chip, ICellDestroyParam* param = nullptr);
  ChipPtr RemoveChip(EChipType chipType) { return RemoveChip(GetChip(chipType)); }
  ChipPtr RemoveChip(uint32_t chipId) { return RemoveChip(GetChipById(chipId)); }
  // For chips of other cells that reach over this one.
  void AddOccupiedChip(ChipPtr chip);
  void RemoveOccupiedChip(ICellChip* chip);
  ChipPtr SpawnChip(TableLink_Chip* data, int32_t grade, EColor color);

  // The action may remove the chip it is given.
  template <class Visit>
  void ForeachChip(Visit action) const {
    for (auto* node = _chips.First(); node;) {
      auto* next = node->Next;
      action(node->Value.get());
      node = next;
    }
  }
  ICellChip* FirstChip() const { return _chips.First() ? _chips.First()->Value.get() : nullptr; }
  LinkedListNode<ChipPtr>* FirstChipNode() const { return _chips.First(); }
  ChipList Chips() const { return ChipsWith(kAny); }
  bool HasChipId(uint32_t id) const { return GetChipById(id); }
  bool HasChipType(EChipType type) const { return GetChip(type); }
  ICellChip* GetChip(EChipType type) const { return GetChip({&type, 1}); }
  ICellChip* GetChip(std::span<const EChipType> types) const;
  ICellChip* GetColorChip() const;
  ICellChip* GetChipById(uint32_t id) const;
  ICellChip* GetChipByLayer(int32_t /*layer*/) const { return FirstChip(); }
  EBonusType GetChipBonusType() const;
  EColor GetColor() const;
  bool HasDefaultLayerChips() const;  // any of its own
  bool HasBlockMatchChips() const { return abilities_ & kBlockMatch; }
  bool HasEmptyBlock() const { return false; }
  bool HasBlock() const { return false; }

  // Nothing in it blocks, and nothing could fall.
  bool IsEmpty() const { return !(abilities_ & (kBlockMove | kFalling)); }
  bool CouldBlockMove() const { return abilities_ & kBlockMove; }
  CellFallingChips& FallingChips() { return _fallingChips; }

  ICellChip* SwapChip() const { return FirstWith(kSwap); }
  ChipList SwapChips() const { return ChipsWith(kSwap); }
  bool HasSwapChip() const { return abilities_ & kSwap; }
  bool HasSwapChips() const { return HasSwapChip() && !HasFlag(eCellFlag::BlockSwap); }
  ChipList CouldSwapChips() const { return HasSwapChips() ? SwapChips() : ChipList(); }
  ICellChip* MatchChip() const { return FirstWith(kMatch); }
  bool HasMatchChip() const { return abilities_ & kMatch; }
  bool HasMatchChips() const { return HasMatchChip() && !HasFlag(eCellFlag::BlockMatch); }
  ChipList MatchChips() const { return HasMatchChips() ? ChipsWith(kMatch) : ChipList(); }
  // The lowest DestroyPriority first.
  bool HasDestroyableChips() const { return _destroyableChips.HasChips(); }
  ICellChip* FirstDestroyableChip() const { return _destroyableChips.First(); }
  LinkedListNode<ICellChip*>* FirstDestroyableChipNode() const { return _destroyableChips.FirstNode(); }
  ChipList DestroyableChips() const { return _destroyableChips.Chips(); }
  bool HasDestroyByMatchChips() const { return abilities_ & kByMatch; }
  ChipList DestroyByMatchChips() const { return ChipsWith(kByMatch); }
  bool HasDestroyByBonusSpreadChips() const { return abilities_ & kByBonusSpread; }
  ChipList DestroyByBonusSpreadChips() const { return ChipsWith(kByBonusSpread); }
  bool HasDestroyByBonusChips() const { return abilities_ & kByBonus; }
  ChipList DestroyByBonusChips() const { return ChipsWith(kByBonus); }
  bool HasReshulffleChip() const { return abilities_ & kReshuffle; }
  bool HasReshulffleChips() const;
  ChipList ReshulffleChips() const { return HasReshulffleChips() ? ChipsWith(kReshuffle) : ChipList(); }
  // Its first destroyable chip suffers from a match beside it.
  bool TakesMatchDamage() const;

  // DestroyProtect by itself is not taken.
  void SetFlag(FlagSource source, eCellFlag flag);
  void RemoveFlag(FlagSource source, eCellFlag flag);
  // Any of them, from whomever.
  bool HasFlag(eCellFlag flag) const { return allFlags_ & uint32_t(flag); }
  std::string GetFlagSources(eCellFlag flag) const;

  // Sides: 0 up, 1 right, 2 down, 3 left.
  bool HasWall() const { return wallUp || wallRight || wallDown || wallLeft; }
  ChipWall* GetWall(int side) const;
  void DestoryWalls(eWallMask wallMask, ICellDestroyParam& param);
  void OnWallDestroyed(ICellChip* chip, int side);

  // They give the score.
  int32_t Destroy(ICellDestroyParam& param) { return InnerDestroy(param, false); }
  int32_t InnerDestroy(ICellDestroyParam& param, bool ignoreDestroyProtect);
  int32_t OnCellChipDestoryed(ICellDestroyParam& param, ICellChip* chip);
  void DemageNeiborChips(ICellDestroyParam& param);

  void LockMatchBy(Cell* srcCell);
  void UnLockMatchBy(Cell* srcCell) { std::erase(_matchLocks, srcCell); }
  bool LockMatch() const { return !_matchLocks.empty(); }
  bool LockSwap() const { return !_swapLocks.empty(); }
  bool LockFalling() const { return !_fallingLocks.empty(); }
  static bool IsMatch(const Cell* cell1, const Cell* cell2);
  static bool IsMatch(const Level& level, Position pos1, Position pos2);

  bool CouldBeSwap() const { return HasSwapChip() && !HasFlag(eCellFlag::BlockMove); }
  bool CouldBeSwapSource() const { return CouldBeSwap() && state_ == eCellState::Filled; }
  bool CouldBeSwapTarget() const;
  static void Swap(Cell* cell1, Cell* cell2);
  static void MoveTo(Cell* fromCell, Cell* toCell);

  // Requests for Wait and JudgeFalling are ignored; a parameter of another state counts as none.
  void EnterState(eCellState state, std::shared_ptr<ICellStateParam> param = nullptr);
  eCellState State() const { return state_; }
  ICellStateAction* CurrentStateAction() const { return _currentStateAction; }
  bool IsStable() const {
    return state_ == eCellState::Filled || state_ == eCellState::JudgeFalling || state_ == eCellState::SpawnBonus;
  }

  // Keep UnReachable and UnReachableDirectly true, down the flow.
  static void AddSelfBlock(Cell* cell);
  static void RemoveSelfBlock(Cell* cell);
  static void CheckAddDirectlyBlock(Cell* cell);
  static void CheckRemoveDirectlyBlock(Cell* cell);
  static bool IsAllPreCellBlock(const Cell* cell);
  // The same all the way up to the birth points.
  static bool IsAllPreCellBlock(const Cell* cell, std::unordered_set<const Cell*>& visited);
  static bool IsPreStraightCellBlockByWall(const Cell* pre, const Cell* cell);
  static bool IsPreDiagonalCellBlockByWall(const Cell* pre, const Cell* cell);

  ESide Gravity() const { return Data->GravitySide(); }

  PBCell* const Data;
  ChessBoard* Container;
  Position Pos;
  bool IsBirthPoint = false, IsDisableInput = false, IsEnableFalling = false;
  std::shared_ptr<ChipWall> wallLeft, wallDown, wallRight, wallUp;
  eCellState PreState = eCellState::None;
  Link::BirthPatternKey BirthPatternKey;
  // Straight feeders with another gravity, and slanting ones.
  CellList PreCells, PreDiagonalCells;
  Cell *NextStraightCell = nullptr, *PreStraightCell = nullptr, *NextLeftCell = nullptr, *NextRightCell = nullptr;
  int32_t SwapDir = 0, SwapPriority = 0;
  CellList _fallingLocks, _swapLocks;

 private:
  enum Ability : uint16_t {
    kAny = 1 << 0,
    kFalling = 1 << 1,
    kBlockSwap = 1 << 2,
    kBlockMove = 1 << 3,
    kBlockHammer = 1 << 4,
    kSwap = 1 << 5,
    kMatch = 1 << 6,
    kBlockMatch = 1 << 7,
    kByMatch = 1 << 8,
    kByBonusSpread = 1 << 9,
    kByBonus = 1 << 10,
    kReshuffle = 1 << 11,
    kBlockRainbowSelect = 1 << 12,
    kDestroyable = kByMatch | kByBonusSpread | kByBonus,
  };
  struct Flags {
    FlagSource source;
    uint32_t bits;
  };

  static uint16_t AbilitiesOf(ICellChip& chip);
  static eCellFlag BlockFlagsOf(uint16_t abilities);
  void OnAddChip(ICellChip& chip);
  void OnRemoveChip(ICellChip& chip);
  ICellChip* FirstWith(Ability ability) const;
  ChipList ChipsWith(Ability ability) const;
  template <class Test>
  ICellChip* Find(Test test) const;

  LinkedList<ChipPtr> _chips;
  uint16_t abilities_ = 0;  // of all its chips together
  uint32_t allFlags_ = 0;   // of all sources together
  eCellState state_ = eCellState::None;
  CellFallingChips _fallingChips;
  CellGroupChips _destroyableChips;
  std::vector<Flags> _flag;
  CellList _matchLocks;
  std::array<std::unique_ptr<ICellStateAction>, size_t(eCellState::COUNT)> _stateActions;
  ICellStateAction* _currentStateAction = nullptr;
};

// Neighbours inside the board's active rectangle, or none.
struct CellExtend {
  static Cell* At(const Cell* cell, Position offset);
  static Cell* Up(const Cell* cell) { return At(cell, {0, 1}); }
  static Cell* UpLeft(const Cell* cell) { return At(cell, {-1, 1}); }
  static Cell* UpRight(const Cell* cell) { return At(cell, {1, 1}); }
  static Cell* Down(const Cell* cell) { return At(cell, {0, -1}); }
  static Cell* DownLeft(const Cell* cell) { return At(cell, {-1, -1}); }
  static Cell* DownRight(const Cell* cell) { return At(cell, {1, -1}); }
  static Cell* Left(const Cell* cell) { return At(cell, {-1, 0}); }
  static Cell* Right(const Cell* cell) { return At(cell, {1, 0}); }
  // Moves the cell's chips to the end of the way, and tells how long that is.
  static void DropTo(Cell* cell, const CellList& crossCells, int32_t& dropLength);
};

}  // namespace Assets::AOTAssembly::Game::Link
