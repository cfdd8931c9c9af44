#pragma once
#include "puzzle/moves/MatchResult.h"

namespace Assets::AOTAssembly::Game::Link {

// Finds lines of equal chips, for the hot-update half.
class MatchHelper {
 public:
  using Positions = std::vector<Position>;

  explicit MatchHelper(Level* owner) : owner(owner) {}
  virtual ~MatchHelper() = default;
  virtual void Dispose() { owner = nullptr; }
  Level* Owner() const { return owner; }

  // What the chip of `fromCell` would make in `toCell`, or none. Who executes a result sets its Level.
  std::shared_ptr<MatchResult> GetMatchResult(Cell* fromCell, Cell* toCell) const;
  bool CheckHasSwapMatch(Cell* fromCell, Cell* toCell) const { return GetMatchResult(fromCell, toCell) != nullptr; }
  std::vector<std::shared_ptr<MatchResult>> GetGlobalMatchList() const;

  // Spreads from the open positions over all that match the source. One that is reached from two sides comes twice.
  void GetLinkedCells(Position sourcePos, std::optional<Position> ignorePos, Positions& linkedCells, Positions& openCells,
                      Positions& closeCells) const;
  // Keeps what lies in a line of three or more, and tells what that shape earns.
  static void filterShotCell(Positions& poses, EBonusType& bonusType);
  static Position GetGeneratePos(EBonusType type, const Positions& positions, Cell* fromCell, Cell* toCell);

  // Four at most.
  int32_t GetLeftMatchCount(Position p) const { return MatchCount(p, Position::LeftDirection); }
  int32_t GetRightMatchCount(Position p) const { return MatchCount(p, Position::RightDirection); }
  int32_t GetUpMatchCount(Position p) const { return MatchCount(p, Position::UpDirection); }
  int32_t GetDownMatchCount(Position p) const { return MatchCount(p, Position::DownDirection); }

 private:
  int32_t MatchCount(Position p, Position step) const;
  std::shared_ptr<MatchResult> Search(Cell& source, Cell* toCell, Positions& closeCells) const;

  Level* owner;
};

}  // namespace Assets::AOTAssembly::Game::Link
