#pragma once
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace VkGUI {

// A callback in the list of something that finishes. Templates name a component and one of its methods; that has to be
// offered beside the class:
//
//   OFFER_METHOD(Door, Open);              "onFinished": [{ "target": "Gate", "method": "Open" }]
class EventDelegate {
 public:
  using Callback = Func<void>;
  using List = std::vector<EventDelegate>;

  EventDelegate() = default;
  EventDelegate(Callback callback, bool oneShot = false) : oneShot(oneShot), callback_(std::move(callback)) {}
  EventDelegate(host::Component* target, std::string_view methodName) : target_(target), method_(methodName) {}

  bool oneShot = false;  // gone once it has run

  // What there is to call; an unknown method is an error in the log.
  const Callback& Resolved() const;
  bool isValid() const { return bool(Resolved()); }
  // False where there was nothing to call. An exception is logged.
  bool Execute() const;
  bool operator==(const EventDelegate& other) const { return Resolved() == other.Resolved(); }

  // In order. The callbacks may change the list meanwhile.
  static void Execute(List& list);
  static void Set(List& list, EventDelegate entry) { list.assign(1, std::move(entry)); }
  // Does nothing where an equal one is there.
  static void Add(List& list, EventDelegate entry);
  static bool Remove(List& list, const EventDelegate& entry);

  void Fields(host::FieldList& f);

  using Binder = Callback (*)(host::Component* target);  // none where the target is of another class
  static bool Offer(std::string name, Binder binder);

 private:
  Ref<host::Component> target_;
  mutable std::string method_;  // until it is resolved, or turns out to be unknown
  mutable Callback callback_;
};

}  // namespace VkGUI

// At namespace scope in a .cpp.
#define OFFER_METHOD(Class, Method)                                                       \
  [[maybe_unused]] static const bool REGISTER_JOIN(offered_, __COUNTER__) =               \
      VkGUI::EventDelegate::Offer(#Method, [](host::Component* target) -> Func<void> {    \
        if (auto* object = dynamic_cast<Class*>(target)) return {object, &Class::Method}; \
        return {};                                                                        \
      })
