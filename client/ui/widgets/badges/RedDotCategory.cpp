/*
 * Keeps badge counts in a tree and tells listeners of changes. A change first marks the node and
 * those above it dirty, then tells the listeners of the id, then those of the node, then those of
 * its ancestors. Counts are worked out only when Check is asked for them.
 */
#include "ui/widgets/badges/RedDotCategory.h"

namespace SlgGame {

RedDotCategory& RedDotCategory::Category(std::string_view segment, int32_t depth) {
  auto found = categories_.find(segment);
  return (found != categories_.end() ? found : categories_.try_emplace(std::string(segment), this, depth).first)->second;
}

void RedDotCategory::AddListener(int64_t id, const Listener& listener) {
  if (!listener) return;
  if (id < 1) action_ += listener;
  else entries_[id] += listener;
  listener(Check(id));
}

void RedDotCategory::RemoveListener(int64_t id, const Listener& listener) {
  if (id < 1) action_ -= listener;
  else if (auto found = entries_.find(id); found != entries_.end() && !(found->second -= listener).Acts) entries_.erase(found);
}

int32_t RedDotCategory::Check(int64_t id) {
  if (id >= 1) return ids_.contains(id);
  if (!dirty_) return cachedCount_;
  int64_t things = int64_t(ids_.size()), marks = 0;
  for (auto& [segment, child] : categories_) {
    int32_t count = child.GetCount();
    (count > 0 ? things : marks) += count;
  }
  // Children of 3 and -1 give 3, as marks are left out once there are things; children of -1 and
  // -1 give -2.
  int64_t total = things > 0 ? things + std::max(directCount_, 0) : marks + directCount_;
  dirty_ = false;
  // The sum has 64 bits, so INT32_MAX and 5 end at the cap instead of wrapping.
  return cachedCount_ = int32_t(std::clamp<int64_t>(total, INT32_MIN, maxCount_));
}

void RedDotCategory::Set(int64_t id) {
  if (id < 1 || !ids_.insert(id).second) return;
  SetDirtyParent();
  Tell(id, 1);
  Announce();
}

void RedDotCategory::Reset(int64_t id) {
  if (!ids_.erase(id)) return;
  SetDirtyParent();
  Tell(id, 0);
  Announce();
}

void RedDotCategory::Reset() {
  // Emptied before anyone is told, so a listener that asks for one of these ids already reads 0.
  std::set<int64_t> marked = std::exchange(ids_, {});
  directCount_ = 0;
  SetDirtyParent();
  for (int64_t id : marked) Tell(id, 0);
  // Each child announces upward itself, so listeners here can hear more than once.
  for (auto& [segment, child] : categories_) child.Reset();
  Announce();
}

void RedDotCategory::SetCount(int32_t count) {
  if (count == 0) return Reset();
  if (count == directCount_) return;
  directCount_ = count;
  SetDirtyParent();
  Announce();
}

void RedDotCategory::SetMaxCount(int32_t max) {
  maxCount_ = max;
  // Cuts the stored count itself: 4 under a cap of 2 stays 2 when the cap rises to 9.
  directCount_ = std::min(directCount_, std::max(max, 0));
  SetDirtyParent();
  Announce();
}

void RedDotCategory::SetDirtyParent() {
  // Can stop at a dirty node, because Check on a parent first works out all its children.
  for (RedDotCategory* node = this; node && node->deepLevel_ >= 0 && !node->dirty_; node = node->parent_) node->dirty_ = true;
}

void RedDotCategory::TriggerParent() {
  for (RedDotCategory* node = parent_; node && node->deepLevel_ >= 0; node = node->parent_)
    if (node->action_) node->action_(node->GetCount());
}

void RedDotCategory::Announce() {
  if (action_) action_(GetCount());
  TriggerParent();
}

void RedDotCategory::Tell(int64_t id, int64_t value) {
  if (auto found = entries_.find(id); found != entries_.end()) found->second.Invoke(value);
}

}  // namespace SlgGame
