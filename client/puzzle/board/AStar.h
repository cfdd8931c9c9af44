#pragma once
#include "puzzle/basics/LogicDelegates.h"

namespace Assets::AOTAssembly::Game::Link {

struct AStarNode {
  // None without a cell.
  static std::shared_ptr<AStarNode> Create(Cell* cell, std::shared_ptr<AStarNode> previous, int32_t costG, int32_t costH);
  int32_t CostF() const { return costG + costH; }
  std::string ToString() const;

  Cell* _cell = nullptr;
  std::shared_ptr<AStarNode> previousNode;
  int32_t costG = 0, costH = 0;  // from the start, and the guess for the rest
};

// A way from cell to cell as chips flow: 10 a straight step, 14 a slanting one. One search at a time.
class AStar {
 public:
  using Node = std::shared_ptr<AStarNode>;

  // Without the start. Where there is no way it is empty, at the highest cost.
  static CellList LookforPath(Level* level, Cell* startCell, Cell* endCell, int32_t& cost);

  static Node DoLookfor();
  static bool addOpenNode(const Node& node);
  static bool ContainNode(const std::vector<Node>& list, const Cell* cell, int32_t& index);
  static int32_t GetCostH(const Cell* cell);

 private:
  static std::vector<Node> openList, closeList;
  static Cell* targetCell;
};

}  // namespace Assets::AOTAssembly::Game::Link
