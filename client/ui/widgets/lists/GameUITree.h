#pragma once
// Shows a tree as a GameListLoop on the same node: a row for each visible node. Rows follow the nodes at RefreshAll.
// Where an operation takes a parent, none means the root, which has no row.
#include "ui/widgets/lists/GameListLoop.h"
#include "ui/widgets/lists/GameTreeNode.h"

namespace SlgGame {

class GameUITree;

// Base of the controls of rows.
class GameUITreeComponent : public VlkGame::GameUIComponent {
 public:
  Ref<GameUITree> Tree;
  GameTreeNode::Ptr Node;

  void Dispose() override;
  using GameUIComponent::Dispose;
};

class GameUITree : public VlkGame::GameUIComponent {
 public:
  using Node = GameTreeNode::Ptr;
  using CallBack = Func<void, GameUITreeComponent*, int, int>;  // the control, its row and its template type
  using Filter = Func<bool, GameTreeNode&>;

  void SetNodeUICallBack(std::vector<GameListLoop::ControlType> createTypes, std::vector<CallBack> updateCallBackList);
  void SetNodeUIDisableCallBack(std::vector<CallBack> disableCallBacks) { disableCallBacks_ = std::move(disableCallBacks); }
  void SetIsSingleExpand(bool isSingleExpand) { isSingleExpand_ = isSingleExpand; }  // expanding collapses the siblings
  void SetInstantiateCountPerFrame(int count) { listLoop_->SetInstantiateCountPerFrame(count); }

  Node AddNode(const Node& parentNode, int templateType, std::any userData = {});
  Node InsertNode(const Node& parentNode, int index, int templateType, std::any userData = {});
  void RemoveNode(Node node);
  // These two also take the row of a leaf away.
  void RemoveLeafNodeAndRefresh(Node node);
  void RemoveItemWithTween(Node node, Func<void> callBack = {});
  void SetNodeExpand(const Node& node, bool expand);
  void SetNodeExpandAndRefresh(const Node& node, bool expand) {
    SetNodeExpand(node, expand);
    RefreshAll();
  }
  void SetNodeIndex(Node node, int index);
  void SortNodeChildren(const Node& node, const Func<int, GameTreeNode&, GameTreeNode&>& comparison);  // negative: before
  void Clear();

  Node GetFirst(const Node& node = {}) const { return OrRoot(node).GetFirst(); }
  Node GetLast(const Node& node = {}) const { return OrRoot(node).GetLast(); }
  std::vector<Node>& FindNodes(const Filter& filter);  // adds to what it found before, until the caller empties that
  Node FindNode(const Filter& filter);
  void Iterator(const Func<void, GameTreeNode&>& callBack) { treeRoot_->Iterator(callBack); }

  void RefreshAll();
  void RefreshVisible() { listLoop_->RefreshNow(); }
  void ScrollToBegin() { listLoop_->ScrollToBegin(); }
  void ScrollToEnd() { listLoop_->ScrollToEnd(); }
  GameListLoop::ItemUI* ScrollToNode(const Node& node) { return listLoop_->ScrollToItem(RowOf(node)); }
  GameListLoop::ItemUI* ScrollToNodeMin(const Node& node) { return listLoop_->ScrollToItemMin(RowOf(node)); }

  void OnInit() override;
  void Dispose() override;
  using GameUIComponent::Dispose;

 private:
  GameTreeNode& OrRoot(const Node& node) const { return node ? *node : *treeRoot_; }
  int RowOf(const Node& node) const;  // -1 without one
  void OnItemUICreate(GameListLoop::ItemUI& itemUI, GameUIComponent* control);
  void OnItemRefresh(GameUIComponent* control, int index, int typeId);
  void OnItemDisable(GameUIComponent* control, int index, int typeId);

  Ptr<GameListLoop> listLoop_;
  Node treeRoot_ = std::make_shared<GameTreeNode>();
  bool isSingleExpand_ = true;
  std::vector<CallBack> updateCallBacks_, disableCallBacks_;
  std::vector<Node> visibleNodeList_, findResultList_;
};

}  // namespace SlgGame
