/*
 * Turns a tree of nodes into a flat list of rows. AddNode, SetNodeExpand and the like change nodes
 * only; RefreshAll then walks the tree, adds a list item for each visible node and records the
 * node in visibleNodeList_ at the same index. When the list shows a row, OnItemRefresh finds the
 * node by that index, gives it to the row's control and calls the callback of its template type.
 * OnInit has to run before the methods that use listLoop_, apart from Clear, which checks for it.
 */
#include "ui/widgets/lists/GameUITree.h"

#include "engine/core/D.h"

namespace SlgGame {
namespace {

// Hands visibility down the branch but leaves the Expand of deeper nodes as it was, so a branch
// opened inside a collapsed one shows again when the outer one reopens.
void SetExpand(GameTreeNode& node, bool expand) {
  node.Expand = expand;
  for (const GameTreeNode::Ptr& child : node.Children) {
    child->Visible = node.Visible && expand;
    SetExpand(*child, child->Expand);
  }
}

}  // namespace

void GameUITreeComponent::Dispose() {
  GameUIComponent::Dispose();
  Tree = nullptr;
  if (auto node = std::move(Node)) node->Dispose();
}

void GameUITree::OnInit() {
  GameUIComponent::OnInit();
  listLoop_ = Make<GameListLoop>(gameObject.get(), LogicHandler, this);
  listLoop_->SetUICreateListener({this, &GameUITree::OnItemUICreate});
  // The root counts as open; otherwise InsertChild would make first-level nodes hidden and
  // RefreshAll would give them no row.
  treeRoot_->Visible = treeRoot_->Expand = true;
}

void GameUITree::Dispose() {
  GameUIComponent::Dispose();
  Clear();
  updateCallBacks_.clear();
  disableCallBacks_.clear();
}

void GameUITree::SetNodeUICallBack(std::vector<GameListLoop::ControlType> createTypes, std::vector<CallBack> updateCallBackList) {
  updateCallBacks_ = std::move(updateCallBackList);
  listLoop_->SetUICallBack(std::move(createTypes), {});
}

void GameUITree::OnItemUICreate(GameListLoop::ItemUI& itemUI, GameUIComponent* control) {
  if (!control) return;
  if (auto* row = dynamic_cast<GameUITreeComponent*>(control)) row->Tree = this;
  itemUI.OnItemRefresh = {this, &GameUITree::OnItemRefresh};
  itemUI.OnItemDisable = {this, &GameUITree::OnItemDisable};
}

void GameUITree::OnItemRefresh(GameUIComponent* control, int index, int typeId) {
  auto* row = dynamic_cast<GameUITreeComponent*>(control);
  if (!row || size_t(typeId) >= updateCallBacks_.size() || size_t(index) >= visibleNodeList_.size()) return;
  row->Node = visibleNodeList_[size_t(index)];
  // Calls a copy, which stays alive even if the callback replaces the list it came from.
  if (CallBack tell = updateCallBacks_[size_t(typeId)]) tell(row, index, typeId);
}

void GameUITree::OnItemDisable(GameUIComponent* control, int index, int typeId) {
  auto* row = dynamic_cast<GameUITreeComponent*>(control);
  if (!row || size_t(typeId) >= disableCallBacks_.size()) return;
  if (CallBack tell = disableCallBacks_[size_t(typeId)]) tell(row, index, typeId);
}

GameUITree::Node GameUITree::AddNode(const Node& parentNode, int templateType, std::any userData) {
  return InsertNode(parentNode, int(OrRoot(parentNode).Children.size()), templateType, std::move(userData));
}

GameUITree::Node GameUITree::InsertNode(const Node& parentNode, int index, int templateType, std::any userData) {
  return OrRoot(parentNode).InsertChild(index, templateType, std::move(userData));
}

// Takes the node by value, since a reference into Children would change under the erase.
void GameUITree::RemoveNode(Node node) {
  if (node && node->Parent) std::erase(node->Parent->Children, node);
}

void GameUITree::RemoveLeafNodeAndRefresh(Node node) {
  if (!node || node->IsRoot() || !node->IsLeaf()) return;
  RemoveNode(node);
  // The row is read while the node is still listed; after the erase RowOf gives -1. The node goes
  // before the row because OnItemRefresh looks nodes up by index: of A, B and C without B, C must
  // be found at 1.
  int row = RowOf(node);
  std::erase(visibleNodeList_, node);
  listLoop_->RemoveItem(row);
}

void GameUITree::RemoveItemWithTween(Node node, Func<void> callBack) {
  if (!node || node->IsRoot()) return;
  RemoveNode(node);
  // A leaf's row stays in the list while the tween plays, so its place in visibleNodeList_ is kept
  // until then.
  auto removed = [this, node, callBack] {
    std::erase(visibleNodeList_, node);
    if (callBack) callBack();
  };
  if (node->IsLeaf()) return listLoop_->RemoveItemWithTween(RowOf(node), {this, removed});
  if (callBack) callBack();
  VlkGame::D::Error("[GameUITree] RemoveItemWithTween only leaf node supported now !");
}

void GameUITree::SetNodeExpand(const Node& node, bool expand) {
  if (!node || node->IsRoot()) return;
  if (expand && isSingleExpand_ && node->Parent)
    for (const Node& sibling : node->Parent->Children)
      if (sibling != node) SetExpand(*sibling, false);
  SetExpand(*node, expand);
}

void GameUITree::SetNodeIndex(Node node, int index) {
  if (!node || !node->Parent) return;
  auto& siblings = node->Parent->Children;
  // The index is tested before the erase: of three siblings, index 2 puts the node behind the
  // remaining two.
  if (size_t(index) < siblings.size() && std::erase(siblings, node)) siblings.insert(siblings.begin() + index, node);
}

void GameUITree::SortNodeChildren(const Node& node, const Func<int, GameTreeNode&, GameTreeNode&>& comparison) {
  std::ranges::stable_sort(OrRoot(node).Children, [&](const Node& a, const Node& b) { return comparison(*a, *b) < 0; });
}

void GameUITree::Clear() {
  visibleNodeList_.clear();
  findResultList_.clear();
  treeRoot_->ClearChildren();
  if (listLoop_) listLoop_->Clear();
}

std::vector<GameUITree::Node>& GameUITree::FindNodes(const Filter& filter) {
  Iterator([&](GameTreeNode& node) {
    if (filter(node)) findResultList_.push_back(node.shared_from_this());
  });
  return findResultList_;
}

GameUITree::Node GameUITree::FindNode(const Filter& filter) {
  Node found;
  Iterator([&](GameTreeNode& node) {
    // Iterator has no early exit, so testing found first keeps the first match and spares the
    // filter further calls.
    if (!found && filter(node)) found = node.shared_from_this();
  });
  return found;
}

// A node without a template gets no row, so that rows and nodes stay in step.
void GameUITree::RefreshAll() {
  visibleNodeList_.clear();
  listLoop_->Clear();
  Iterator([&](GameTreeNode& node) {
    if (node.Visible && listLoop_->AddItem(node.TemplateType) >= 0) visibleNodeList_.push_back(node.shared_from_this());
  });
}

int GameUITree::RowOf(const Node& node) const {
  auto found = std::ranges::find(visibleNodeList_, node);
  return found != visibleNodeList_.end() ? int(found - visibleNodeList_.begin()) : -1;
}

}  // namespace SlgGame
