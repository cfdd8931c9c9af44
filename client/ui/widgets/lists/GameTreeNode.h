#pragma once
#include <any>
#include <memory>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

// A node of a GameUITree.
class GameTreeNode : public host::Tracked, public std::enable_shared_from_this<GameTreeNode> {
 public:
  using Ptr = std::shared_ptr<GameTreeNode>;

  Ref<GameTreeNode> Parent;
  std::vector<Ptr> Children;
  std::any UserData;
  int TemplateType = 0;
  bool Visible = false;  // its parent is visible and expanded
  bool Expand = false;

  bool IsRoot() const { return depth_ == 0; }
  bool IsLeaf() const { return Children.empty(); }
  bool IsExpand() const { return Expand; }
  int GetDepth() const { return depth_; }
  const std::string& GetId() const { return id_; }            // "/3/1"
  const std::string& GetShortId() const { return shortId_; }  // "1"
  void SetShortId(const std::string& id);
  std::string NewChildId() { return std::to_string(++curChildId_); }

  Ptr GetChild(int index) const { return size_t(index) < Children.size() ? Children[size_t(index)] : nullptr; }
  Ptr GetFirst() const { return GetChild(0); }
  Ptr GetLast() const { return GetChild(int(Children.size()) - 1); }
  Ptr InsertChild(int index, int templateType, std::any userData);  // throws for a place outside 0 to the count
  void ClearChildren();

  // Itself, unless it is the root, then all below it, each parent before its children.
  void Iterator(const Func<void, GameTreeNode&>& callBack);
  void Dispose();

 private:
  std::string id_, shortId_;
  int depth_ = 0, curChildId_ = 0;
};

}  // namespace SlgGame
