/*
 * Searches for a way down the board by following each cell's links to the next cells, straight,
 * left and right. LookforPath resets the shared lists and the target, DoLookfor expands the open
 * node with the lowest cost until a successor is the target, and the path is then read backwards
 * through the previous nodes. The lists are static, so a search must end before the next begins.
 */
#include "puzzle/board/AStar.h"

#include "puzzle/board/Cell.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr int32_t kStraight = 10, kSlanting = 14;

}  // namespace

std::vector<AStar::Node> AStar::openList, AStar::closeList;
Cell* AStar::targetCell = nullptr;

AStar::Node AStarNode::Create(Cell* cell, AStar::Node previous, int32_t costG, int32_t costH) {
  return cell ? std::make_shared<AStarNode>(AStarNode{cell, std::move(previous), costG, costH}) : nullptr;
}

std::string AStarNode::ToString() const { return _cell->Pos.ToString(); }

CellList AStar::LookforPath(Level*, Cell* startCell, Cell* endCell, int32_t& cost) {
  targetCell = endCell;
  openList.clear();
  closeList.clear();
  if (startCell && endCell) openList.push_back(AStarNode::Create(startCell, nullptr, 0, 0));
  Node found = DoLookfor();
  cost = found ? found->CostF() : INT32_MAX;
  CellList path;
  // The start has no previous node, which ends the walk and leaves the start out.
  for (; found && found->previousNode; found = found->previousNode) path.push_back(found->_cell);
  std::ranges::reverse(path);
  return path;
}

AStar::Node AStar::DoLookfor() {
  while (!openList.empty()) {
    Node currentNode = openList.front();
    auto step = [&](Cell* cell, int32_t cost) {
      return AStarNode::Create(cell, currentNode, currentNode->costG + cost, GetCostH(cell));
    };
    const Cell& cell = *currentNode->_cell;
    Node successors[] = {step(cell.NextStraightCell, kStraight), step(cell.NextLeftCell, kSlanting),
                         step(cell.NextRightCell, kSlanting)};
    // The guess at the target is 0, so the cost of the node returned is the true cost of its way.
    for (const Node& next : successors)
      if (next && next->_cell == targetCell) return next;
    openList.erase(openList.begin());
    // Closed before its successors are added, so that no link can bring the cell back.
    closeList.push_back(currentNode);
    for (const Node& next : successors) addOpenNode(next);
  }
  return nullptr;
}

bool AStar::addOpenNode(const Node& node) {
  int32_t index;
  if (!node || ContainNode(closeList, node->_cell, index)) return false;
  // The guess depends on the cell alone, so comparing whole costs compares the ways so far.
  if (ContainNode(openList, node->_cell, index)) {
    // A second node for the cell could lead nowhere sooner, and without a way their number would double with each row.
    if (node->CostF() >= openList[size_t(index)]->CostF()) return false;
    openList.erase(openList.begin() + index);
  }
  // Keeps the list sorted, with the older node first among equals.
  openList.insert(std::ranges::upper_bound(openList, node->CostF(), {}, &AStarNode::CostF), node);
  return true;
}

bool AStar::ContainNode(const std::vector<Node>& list, const Cell* cell, int32_t& index) {
  auto found = std::ranges::find(list, cell, &AStarNode::_cell);
  index = found == list.end() ? -1 : int32_t(found - list.begin());
  return index >= 0;
}

int32_t AStar::GetCostH(const Cell* cell) {
  if (!cell || !targetCell) return 0;
  Position way = targetCell->Pos - cell->Pos;
  return (std::abs(way.X()) + std::abs(way.Y())) * kStraight;
}

}  // namespace Assets::AOTAssembly::Game::Link
