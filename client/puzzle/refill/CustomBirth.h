#pragma once
// Closes the gaps after a move: chips drop, sliding sideways where the way straight up is blocked, and new ones come in
// above the top row. The chips change their cells at once; what is left is to show, or just to report, their ways.
#include <optional>
#include <vector>

#include "puzzle/basics/LogicDelegates.h"
#include "puzzle/geometry/Grid.h"

namespace Assets::AOTAssembly::Game::Link {

class CustomBirth {
 public:
  // For each fall: its cells from the source on, its length, and the frames before it starts.
  using Chains = std::vector<CellList>;
  using Numbers = std::vector<int32_t>;
  // The board as a pass found it.
  enum Content : uint8_t { kFree = 0, kFalling = 1, kBlocker = 2 };
  using Snapshot = Grid<uint8_t>;

  explicit CustomBirth(Level* owner) : Owner(owner) {}
  void Dispose() { Owner = nullptr; }

  // Begins a pass.
  void EmptyStatus();
  void PreDrop(Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board) {
    DoPreDrop(cells, lengths, delayFrame, board);
  }
  void DoPreDrop(Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board);
  void PreBirth(Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board);
  void PrepareFalling(const Chains& cells, const Numbers& dropLengths, const Numbers& delayFallingFrame);
  // Empties the lists; their memory serves the next pass.
  void Recycle(Chains& cells, Numbers& lengths, Numbers& delayFrame);

  // Fills an empty cell from above where it can. True where the chip came from the left.
  bool CheckCellDrop(Cell* cell, Chains& cells, Numbers& lengths, Numbers& delayFrame, const Snapshot& board);
  // The way from a chip, or for a birth from the top row, down to the cell; empty for none. It lasts until the next search.
  const std::vector<Position>& GetCrossCell(const Cell* cell, const Snapshot& board, bool isBirth);
  // The same from the cell upwards.
  bool MoveChessPiece(int32_t row, int32_t col, const Snapshot& board, std::vector<Position>& path, bool isBirth);
  bool IsValidMove(int32_t row, int32_t col, const Snapshot& board, bool isBirth) const;
  bool IsArrive(int32_t row, int32_t col, const Snapshot& board, bool isBirth) const;
  void AddDropCell(Chains& cells, Numbers& lengths, Numbers& delayFrame, CellList crossCells);
  // Chips that fall into one column start one after the other.
  int32_t GetDelayFallingFrame(Position start, std::optional<Position> end);

  std::vector<int32_t> ColumDropCounts;
  Level* Owner;

 private:
  bool MoveRecursive(int32_t row, int32_t col, const Snapshot& board, std::vector<Position>& path, bool isBirth);
  CellList CellsOf(const std::vector<Position>& path);

  std::vector<Position> path_;
  // The last search that failed there. Without it a search under a roof would triple with every row.
  Grid<uint64_t> failedIn_;
  uint64_t search_ = 0;
  std::vector<int32_t> births_;  // by column
  Chains spare_;
};

}  // namespace Assets::AOTAssembly::Game::Link
