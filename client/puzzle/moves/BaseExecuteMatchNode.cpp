/*
 * Runs a tree of nodes frame by frame. The first Tick of a node executes it, and later ones reach
 * its children too. A child leaves once it and its own children are finished.
 */
#include "puzzle/moves/BaseExecuteMatchNode.h"

#include "puzzle/basics/LinkGlobalConfig.h"

namespace Assets::AOTAssembly::Game::Link {

void BaseExecuteMatchNode::AddChlid(MatchNode node) {
  if (!node) return;
  // Cleared, so a node that ran before starts afresh.
  node->_finish = node->_executed = node->leaving_ = false;
  node->parent = this;
  _nodes.emplace_back(std::move(node))->OnAdd();
}

void BaseExecuteMatchNode::Execute() {
  _executed = true;
  OnExecute();
}

void BaseExecuteMatchNode::Finish(bool finish) {
  _finish = finish;
  if (finish) OnFinish();
}

// Here and below by index: a child may add others.
void BaseExecuteMatchNode::Tick() {
  // The first tick does nothing else: OnTick and the children wait for the next.
  if (!_executed) return Execute();
  OnTick();
  for (size_t i = 0; i < _nodes.size(); ++i) {
    BaseExecuteMatchNode& node = *_nodes[i];
    node.Tick();
    // Only marked here, so that the indices hold until the loop is over.
    node.leaving_ = node._finish && node.ChildrenFinish();
  }
  RemoveLeavers();
}

void BaseExecuteMatchNode::OnExecuteImmediatelyChild() {
  for (size_t i = 0; i < _nodes.size(); ++i) {
    BaseExecuteMatchNode& node = *_nodes[i];
    node.OnExecuteImmediately();
    node.leaving_ = node._finish && node.ChildrenFinish();
    // No later tick is counted on here, so an unfinished child is reported. It stays in the list.
    if (!node.leaving_ && LinkGlobalConfig::OnErrorHandler)
      LinkGlobalConfig::OnErrorHandler("OnExecuteImmediately Error ! Not Finish!");
  }
  RemoveLeavers();
}

void BaseExecuteMatchNode::RemoveLeavers() {
  // From the back, so erasing doesn't shift those still to be checked.
  for (size_t i = _nodes.size(); i-- > 0;) {
    if (!_nodes[i]->leaving_) continue;
    // Held here, so the node outlives its place in the list until OnRemove is done.
    MatchNode node = std::move(_nodes[i]);
    _nodes.erase(_nodes.begin() + std::ptrdiff_t(i));
    node->parent = nullptr;
    node->OnRemove();
  }
}

bool BaseExecuteMatchNode::ReachesBomb() const { return std::ranges::any_of(_nodes, &BaseExecuteMatchNode::ReachesBomb); }

void BaseExecuteMatchNode::SetFlag(Cell::FlagSource source, eCellFlag flag, std::span<Cell* const> cells) {
  for (Cell* cell : cells)
    if (cell) cell->SetFlag(source, flag);
}

void BaseExecuteMatchNode::RemoveFlag(Cell::FlagSource source, eCellFlag flag, std::span<Cell* const> cells) {
  for (Cell* cell : cells)
    if (cell) cell->RemoveFlag(source, flag);
}

}  // namespace Assets::AOTAssembly::Game::Link
