#include "ui/widgets/tween/EventDelegate.h"

#include <map>

#include "engine/core/D.h"

namespace VkGUI {
namespace {

std::multimap<std::string, EventDelegate::Binder, std::less<>>& Methods() {
  static auto* methods = new std::multimap<std::string, EventDelegate::Binder, std::less<>>;
  return *methods;
}

}  // namespace

bool EventDelegate::Offer(std::string name, Binder binder) {
  Methods().emplace(std::move(name), binder);
  return true;
}

const EventDelegate::Callback& EventDelegate::Resolved() const {
  if (callback_ || method_.empty() || !target_) return callback_;
  auto [begin, end] = Methods().equal_range(method_);
  for (auto at = begin; at != end && !callback_; ++at) callback_ = at->second(target_);
  if (!callback_) {
    VlkGame::D::Error("Could not find method '{0}' on {1}", method_, target_->GetType().Name());
    method_.clear();
  }
  return callback_;
}

bool EventDelegate::Execute() const {
  Callback callback = Resolved();
  if (!callback) return false;
  try {
    callback();
  } catch (...) {
    VlkGame::D::Error(host::ExceptionText());
  }
  return true;
}

void EventDelegate::Execute(List& list) {
  for (size_t i = 0; i < list.size();) {
    EventDelegate entry = list[i];
    entry.Execute();
    if (i >= list.size()) break;
    if (!(list[i] == entry)) continue;  // it took itself out, or others before it
    if (entry.oneShot) list.erase(list.begin() + long(i));
    else ++i;
  }
}

void EventDelegate::Add(List& list, EventDelegate entry) {
  if (std::ranges::find(list, entry) == list.end()) list.push_back(std::move(entry));
}

bool EventDelegate::Remove(List& list, const EventDelegate& entry) {
  auto found = std::ranges::find(list, entry);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

void EventDelegate::Fields(host::FieldList& f) {
  f("target", target_);
  f("method", method_);
  f("oneShot", oneShot);
}

}  // namespace VkGUI
