#pragma once
// The cells of one level, and the door through which moves come. A move is taken only while the game waits for one;
// the client then plays it over the next frames, any other mode before the call returns. A refusal gives false and one
// error line, and leaves no booster of its own selected.
#include <optional>
#include <unordered_set>

#include "puzzle/board/Cell.h"
#include "puzzle/board/SkillParam.h"
#include "puzzle/geometry/Grid.h"
#include "puzzle/geometry/RectInt.h"
#include "puzzle/level/LevelListener.h"

namespace Assets::AOTAssembly::Game::Link {

class INeedClear {
 public:
  virtual ~INeedClear() = default;
  virtual void Clear() = 0;
};

class ChessBoard : public LevelListenerBindPBData<PBChessBoard>, public host::Tracked {
 public:
  ChessBoard(Level* owner, PBChessBoard* data, std::vector<EBonusType> bounsTypes);

  void Setup() override;
  void Start() override { InitializeCellFalling(); }
  void Clear();
  void Dispose();

  // The steps of Setup.
  void PrepareInit();
  void InitializeCellRelationship();
  int32_t Fill();
  void FillFromChipPool();
  void FallingInit();
  void InitializeCellFalling();
  bool IsInitializeFalling() const { return _initializeFalling; }
  // Takes UnReachableByGravity from all that chips can flow to from there.
  void InitializeCellGravityReachable(Cell* cell, std::unordered_set<Cell*>& visited);

  Level* Owner() const { return owner; }
  int32_t Width() const { return width_; }
  int32_t Height() const { return height_; }
  // From the level file's coordinates.
  Position RuntimePos(const PBCellPos& pos) const;
  const RectInt& ActiveRect() const { return activeRect; }
  void ActiveRect(const RectInt& rect);
  bool IsInActiveRect(Position pos) const { return IsInActiveRect(pos.X(), pos.Y()); }
  bool IsInActiveRect(int32_t x, int32_t y) const { return activeRect.Contains({x, y}); }
  bool IsValidXY(int32_t x, int32_t y) const { return x >= 0 && x < width_ && y >= 0 && y < height_; }

  Cell* GetCell(Position pos, bool inActiveRect = true) const { return (inActiveRect ? activeCells_ : _allCells).Get(pos); }
  Cell* GetCell(int32_t x, int32_t y, bool inActiveRect = true) const { return GetCell({x, y}, inActiveRect); }
  // With none where there is no cell.
  CellList GetCells(std::span<const Position> posList) const;
  // Those in the active rectangle, row by row from the bottom.
  const CellList& Cells() const { return _runtimeCells; }
  const Grid<Cell*>& AllCells() const { return _allCells; }
  const Grid<Cell*>& GetAllCell() const { return _allCells; }
  int32_t GetChipCount(EChipType chipType) const;
  int32_t GetChipCount(uint32_t chipId) const;
  CellList GetCellByColor(EColor color) const;

  // It holds a chip and lets it move.
  static bool IsNormalCell(const Cell* cell) { return cell && !cell->CouldBlockMove() && cell->FirstChip(); }
  // One draw; none, and no draw, where there is no normal cell.
  Cell* GetRandomNormalCell(bool checkCell = true);
  CellList GetFrontBoosterVaildCells(int32_t num);

  // Worked out once a frame.
  bool IsChessboardStable();
  // No chain can start.
  bool NeedReshuffle() const;
  // Its chips could lie so that one can.
  bool CanReshuffleHelp() const;
  static bool CheckChipMatch(const Cell* c1, const Cell* c2);
  bool GetGlobalMatchList(std::vector<std::shared_ptr<MatchResult>>& matchResultList) const;
  void ClearCells();

  void SetSelectedBooster(eBoosterType booster) { SelectedBooster = booster; }
  void ClearSelectedPos(bool fromUserInput) { SelectedBooster = accepted_ = std::nullopt; }
  // At least two chips of one colour and one free kick at most. Nobody asks whether they touch.
  bool SetSelectedPos(std::span<const Position> posList, EColor& color, int32_t& count, EBonusType& bonusType);
  // Spreads `num` points of damage over the stones, from the top.
  bool AttackBrokenChip(int32_t num, int32_t skillEffect, int32_t& realNum, Func<void> skillEnd);
  // Clears up to `num` chips of the rarest colour.
  bool ClearColorChip(int32_t num, int32_t skillEffect, EColor& color, int32_t& realNum, Func<void> skillEnd);
  bool CommonEffect(int32_t id, Func<void> skillEnd);
  void PrintErrorSelectPosData(std::span<const Position> posList) const;

  // For those who take the input; the board itself doesn't look.
  void AddOnlyEnableInputCell(Cell* cell) { _onlyEnableInputCells.insert(cell); }
  void ClearOnlyEnableInputCell() { _onlyEnableInputCells.clear(); }
  const std::unordered_set<Cell*>& OnlyEnableInputCells() const { return _onlyEnableInputCells; }
  bool UseOnlyEnableInputCell = false;

  std::vector<std::shared_ptr<INeedClear>> NeedClears;
  // What a chain may leave behind.
  std::vector<EBonusType> BounsTypes;
  std::optional<std::vector<Position>> SelectedPosList;
  std::optional<eBoosterType> SelectedBooster;
  Link::SkillParam SkillParam;

 private:
  ChipPtr FirstChipOf(const PBCell& cell);
  template <class Test>
  CellList CellOfEachChip(Test test) const;
  bool IsPreview() const { return SelectedBooster == PreGetOperateInfo; }
  bool TakesMove(std::string_view stateError);
  bool ReadChain(std::span<const Position> posList, EColor& color, int32_t& count, EBonusType& bonusType) const;
  bool Accept();
  bool Refuse();

  Level* owner;
  int32_t width_, height_;
  std::vector<std::unique_ptr<Cell>> _totalUnNullCells;  // in the order of the file
  Grid<Cell*> _allCells, activeCells_;
  CellList _runtimeCells, normalCellList;
  CellList _cells;  // column by column, as they are first filled
  RectInt activeRect;
  int32_t _checkStableFrame = 0;
  bool _isStable = false, _initializeFalling = false;
  std::optional<eBoosterType> accepted_;  // a move that waits for the next frame
  std::unordered_set<Cell*> _onlyEnableInputCells;
};

}  // namespace Assets::AOTAssembly::Game::Link
