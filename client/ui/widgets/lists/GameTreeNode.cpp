/*
 * Builds, walks and empties a tree whose parents hold their children and whose ids are paths from
 * the root.
 */
#include "ui/widgets/lists/GameTreeNode.h"

namespace SlgGame {

void GameTreeNode::SetShortId(const std::string& id) {
  shortId_ = id;
  id_ = (Parent ? Parent->id_ : "") + "/" + id;
}

GameTreeNode::Ptr GameTreeNode::InsertChild(int index, int templateType, std::any userData) {
  // A negative index becomes a huge unsigned value, so this one test rejects it too.
  if (size_t(index) > Children.size())
    throw std::out_of_range("[GameTreeNode] no place " + std::to_string(index) + " below " + id_);
  auto child = std::make_shared<GameTreeNode>();
  child->Parent = this;
  child->depth_ = depth_ + 1;
  // Needs Parent set first, as the id extends the parent's: the first child of "/3" becomes
  // "/3/1".
  child->SetShortId(NewChildId());
  child->UserData = std::move(userData);
  child->Visible = Visible && Expand;
  child->TemplateType = templateType;
  Children.insert(Children.begin() + index, child);
  return child;
}

void GameTreeNode::ClearChildren() {
  for (const Ptr& child : Children) child->ClearChildren();
  Children.clear();
  curChildId_ = 0;
}

// The callback may add and remove nodes.
void GameTreeNode::Iterator(const Func<void, GameTreeNode&>& callBack) {
  if (!IsRoot()) callBack(*this);
  // The copied pointer keeps a child alive if the callback removes it, and an index survives a
  // reallocated vector.
  for (size_t i = 0; i < Children.size(); ++i) Ptr(Children[i])->Iterator(callBack);
}

void GameTreeNode::Dispose() {
  Parent = nullptr;
  Children.clear();
  UserData.reset();
}

}  // namespace SlgGame
