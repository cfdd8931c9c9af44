/*
 * Runs callbacks that are either plain functions or methods named by text on a component.
 * OFFER_METHOD fills one shared table during static initialisation; Cache looks a delegate's name
 * up there and keeps what it finds. Execute then calls the bound callback, or has Call read the
 * parameters and pass them to the method. The list functions build on Equals, which decides
 * whether two entries are the same.
 */
#include "ui/widgets/tween/EventDelegate.h"

#include "engine/core/D.h"
#include "ui/widgets/tween/PropertyReference.h"

using VlkGame::D;

namespace VkGUI {
namespace {

template <class Items, class TypeOfItem>
std::string TypeNames(const Items& items, TypeOfItem type) {
  std::string names;
  for (const auto& item : items) names += (names.empty() ? "" : ", ") + host::FullName(type(item));
  return names.empty() ? "no arguments" : names;
}

}  // namespace

std::any EventDelegate::Parameter::value() const {
  // An empty field hands over the object itself as host::Object*, which As then casts down to the
  // class the method takes.
  if (!obj) return {};
  return field.empty() ? std::any(obj.get()) : PropertyReference::Read(obj, field);
}

auto EventDelegate::Methods() -> std::multimap<std::string, Method, std::less<>>& {
  // Made on first use, since offers come from static initialisers whose order across source files
  // is not fixed. It is never deleted, and its nodes never move, so the method_ pointers into it
  // stay good.
  static auto* methods = new std::multimap<std::string, Method, std::less<>>;
  return *methods;
}
bool EventDelegate::Offer(std::string name, Method method) {
  auto first = Methods().lower_bound(name);  // code that is loaded later goes first
  Methods().emplace_hint(first, std::move(name), std::move(method));
  return true;
}

void EventDelegate::Set(host::Component* target, std::string_view methodName) {
  // Starting from a new delegate drops the old callback, parameters and lookup; oneShot alone is
  // carried over.
  EventDelegate named(target, methodName);
  named.oneShot = oneShot;
  *this = std::move(named);
}

void EventDelegate::Cache() const {
  if (!target_ || methodName_.empty() || cached_) return;
  // Set before the lookup, so that a failed one is not logged again by this delegate. Copies take
  // the flag along, but a copy made earlier does its own lookup.
  cached_ = true;
  auto [begin, end] = Methods().equal_range(methodName_);
  auto found = std::find_if(begin, end, [&](const auto& offered) { return offered.second.fits(target_); });
  const std::string& type = target_->GetType().Name();
  if (found == end) return D::Error("Could not find method '{0}' on {1}", methodName_, type);
  if (found->second.returns) return D::Error("{0}.{1} must have a 'void' return type.", type, methodName_);
  method_ = &found->second;
  if (method_->bind) callback_ = method_->bind(target_);
  // Parameters that a template filled in are kept; the list is cut or padded to the number the
  // method takes.
  parameters_.resize(method_->takes.size());
  for (size_t i = 0; i < parameters_.size(); ++i) parameters_[i].expectedType = method_->takes[i];
}

std::vector<EventDelegate::Parameter>& EventDelegate::parameters() {
  Cache();
  return parameters_;
}
bool EventDelegate::isValid() const {
  Cache();
  return callback_ || (target_ && !methodName_.empty());
}

bool EventDelegate::Execute() const {
  Cache();
  if (!callback_ && !(method_ && target_)) return false;
  try {
    // Works on a copy, so the callback stays alive even if it clears or replaces this delegate
    // while it runs.
    if (Callback callback = callback_) callback();
    else EventDelegate(*this).Call();  // the method may change this entry
  } catch (...) {
    D::Error(host::ExceptionText());
  }
  return true;
}

void EventDelegate::Call() const {
  std::vector<std::any> values;
  for (const Parameter& parameter : parameters_) values.push_back(parameter.value());
  try {
    // The caller may have resized the list that parameters() gives out. As throws the same error
    // for a wrong type before the method is entered, so a method never runs with half of its
    // arguments.
    if (values.size() != method_->takes.size()) throw WrongArgument();
    method_->call(target_, values);
  } catch (WrongArgument) {
    D::Error("Error calling {0}.{1}: the arguments don't fit\n  Expected: {2}\n  Received: {3}\n", target_->GetType().Name(),
             methodName_, TypeNames(method_->takes, [](auto* type) -> auto& { return *type; }),
             TypeNames(values, [](auto& value) -> auto& { return value.type(); }));
  }
}

bool EventDelegate::Equals(const EventDelegate& other) const {
  // Two named methods are compared without a lookup, and their parameters and oneShot don't count.
  // In other cases the bound callbacks decide, so a plain function can equal a named method
  // without arguments.
  if (!methodName_.empty() && !other.methodName_.empty()) return target_ == other.target_ && methodName_ == other.methodName_;
  Cache();
  other.Cache();
  return isValid() == other.isValid() && callback_ == other.callback_;
}

std::string EventDelegate::ToString() const {
  const host::Component* component = target_;
  if (!component) return callback_ ? "[delegate]" : "";
  return host::ShortName(typeid(*component)) + "/" + (methodName_.empty() ? "[delegate]" : methodName_);
}

void EventDelegate::Execute(List& list) {
  for (size_t i = 0; i < list.size();) {
    // A copy, since the callback may remove the entry or make the list move its storage. If A in
    // A, B, C removes itself, B slides to index 0; it differs from the copy, so the index stays
    // and B runs next.
    EventDelegate entry = list[i];
    entry.Execute();
    if (i >= list.size()) break;
    if (!(list[i] == entry)) continue;  // it took itself out, or others before it
    if (entry.oneShot) list.erase(list.begin() + long(i));
    else ++i;
  }
}

EventDelegate& EventDelegate::Set(List& list, EventDelegate entry) {
  list.clear();
  return list.emplace_back(std::move(entry));
}
EventDelegate& EventDelegate::Add(List& list, EventDelegate entry) {
  auto found = std::ranges::find(list, entry);
  // An equal entry keeps its own parameters and oneShot; those of the new one are dropped.
  return found == list.end() ? list.emplace_back(std::move(entry)) : *found;
}
EventDelegate& EventDelegate::Add(List& list, EventDelegate entry, bool oneShot) {
  entry.oneShot = oneShot;
  return Add(list, std::move(entry));
}

bool EventDelegate::Remove(List& list, const EventDelegate& entry) {
  auto found = std::ranges::find(list, entry);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

// callback_ is not among them, so a plain function is not part of what a template holds.
void EventDelegate::Fields(host::FieldList& f) {
  f("target", target_);
  f("method", methodName_);
  f("parameters", parameters_);
  f("oneShot", oneShot);
}

}  // namespace VkGUI
