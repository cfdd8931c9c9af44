#pragma once
#include "puzzle/basics/FrameSchedule.h"
#include "puzzle/moves/BaseExecuteMatchNode.h"

namespace Assets::AOTAssembly::Game::Link {

// Holds the steps of the running move, makes them, and does for them what several have in common.
class MatchExecuter {
 public:
  explicit MatchExecuter(Level* owner);
  virtual ~MatchExecuter() { Clear(); }
  virtual void Dispose();
  Level* Owner() const { return owner; }

  void AddChlid(MatchNode node) { _executer.AddChlid(std::move(node)); }
  bool IsEmpty() const { return _executer.ChildrenFinish(); }
  void Tick() { _executer.Tick(); }
  void OnExecuteImmediately();
  // For steps: once, after so many frames.
  void Later(int32_t frames, Func<void> action);
  // Cancels what waits so.
  void Clear();

  // None where there is nothing to do for that chip, or no such effect.
  static MatchNode GetNode(Cell* cell);
  static MatchNode GetNode(std::shared_ptr<MatchResult> matchResult, bool isSwapMatch);
  static MatchNode GetNode(eBoosterType boosterType, ChessBoard* chessBoard);
  static void DestroyCellsSameTime(const CellList& cells, BaseExecuteMatchNode& parentNode);
  static void DestroyCellsSameTimeBySpwanBonus(const CellList& cells, BaseExecuteMatchNode& parentNode);
  // Adds steps for the neighbours that suffer from a match.
  void OnCellChipDestroy(Cell* cell, ICellChip* chip, ICellDestroyParam* param);

  // In place of the cell's first chip.
  static ChipPtr SpawnBonus(Cell* cell, EBonusType bonusType, EColor color, int32_t grade, ChipPtr& oldChip);
  static ChipPtr SpawnChip(Cell* cell, TableLink_Chip* data, EColor color, int32_t grade, ChipPtr& oldChip);

  // Without those that a step has claimed.
  CellList GetCellsByPostion(std::span<const Position> relativePoses, Position originPos,
                             std::span<const Position> excludePositions = {}) const;
  // Outwards, to radius - 1 but at least one step, with none for what is missing. Only a row leaves out claimed cells.
  CellList GetHLineCells(Position centerPos, int32_t radius, bool includeSelf) const;
  CellList GetVLineCells(Position centerPos, int32_t radius, bool includeSelf) const;

  // Mixes all chips that can move until a chain can start, 101 times at most. Gives their cells.
  CellList Shuffle();
  void ShuffleArray(CellList& newCells, const CellList& originCells);

 private:
  void TickToTheEnd();
  CellList LineCells(Position center, Position step, int32_t radius, bool includeSelf, eCellFlag leftOut) const;

  BaseExecuteMatchNode _executer;
  Level* owner;
  std::vector<std::weak_ptr<IFrameActionIndex>> scheduled_;
  std::unique_ptr<FrameSchedule> ownSchedule_;  // while a bomb goes off outside the client
};

}  // namespace Assets::AOTAssembly::Game::Link
