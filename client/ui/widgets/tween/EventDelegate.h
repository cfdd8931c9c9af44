#pragma once
#include <any>
#include <functional>
#include <map>
#include <span>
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

  // An argument of a named method: an object, or one of its values as it is at the call (see PropertyReference.h).
  struct Parameter {
    Ref<host::Object> obj;
    std::string field;
    const std::type_info* expectedType = nullptr;
    std::any value() const;
    const std::type_info& type() const { return value().type(); }
    void Fields(host::FieldList& f) {
      f("obj", obj);
      f("field", field);
    }
  };

  EventDelegate() = default;
  EventDelegate(Callback callback, bool oneShot = false) : oneShot(oneShot), callback_(std::move(callback)) {}
  EventDelegate(host::Component* target, std::string_view methodName) : target_(target), methodName_(methodName) {}

  bool oneShot = false;  // gone once it has run

  host::Component* target() const { return target_; }
  void target(host::Component* target) { Set(target, std::string(methodName_)); }
  const std::string& methodName() const { return methodName_; }
  void methodName(std::string_view name) { Set(target_, name); }
  std::vector<Parameter>& parameters();  // as many as the method takes
  void Set(Callback callback) { *this = {std::move(callback), oneShot}; }
  void Set(host::Component* target, std::string_view methodName);
  void Clear() { Set(Callback()); }

  // A method that is unknown, or that returns something, is an error in the log, once.
  bool isValid() const;
  bool isEnabled() const { return isValid() && (!target_ || target_->Enabled()); }
  // False where there was nothing to call. An exception is logged.
  bool Execute() const;
  bool Equals(const EventDelegate& other) const;
  bool operator==(const EventDelegate& other) const { return Equals(other); }
  std::string ToString() const;  // "Class/method"

  // In order. The callbacks may change the list meanwhile.
  static void Execute(List& list);
  static bool IsValid(const List& list) { return std::ranges::any_of(list, &EventDelegate::isValid); }
  // The entry that these give is good until the list changes. Add keeps an equal one that is there.
  static EventDelegate& Set(List& list, EventDelegate entry);
  static EventDelegate& Add(List& list, EventDelegate entry);
  static EventDelegate& Add(List& list, EventDelegate entry, bool oneShot);
  static bool Remove(List& list, const EventDelegate& entry);

  void Fields(host::FieldList& f);

  template <class Class, class Result, class Base, class... Args>
  static bool Offer(std::string name, Result (Base::*method)(Args...)) {
    Method offered{.returns = !std::is_void_v<Result>, .takes = {&typeid(Args)...}};
    offered.fits = [](host::Component* target) { return dynamic_cast<Class*>(target) != nullptr; };
    if constexpr (std::is_void_v<Result> && sizeof...(Args) == 0)
      offered.bind = [method](host::Component* target) { return Callback(static_cast<Class*>(target), method); };
    offered.call = [method](host::Component* target, std::span<const std::any> values) {
      [&]<size_t... Index>(std::index_sequence<Index...>) {
        (static_cast<Class*>(target)->*method)(As<std::decay_t<Args>>(values[Index])...);
      }(std::index_sequence_for<Args...>());
    };
    return Offer(std::move(name), std::move(offered));
  }

 private:
  struct Method {
    bool returns;
    std::vector<const std::type_info*> takes;
    bool (*fits)(host::Component*) = nullptr;
    std::function<Callback(host::Component*)> bind = {};  // of one without arguments
    std::function<void(host::Component*, std::span<const std::any>)> call = {};
  };
  struct WrongArgument {};
  template <class T>
  static T As(const std::any& value) {
    if (auto* same = std::any_cast<T>(&value)) return *same;
    if constexpr (std::is_convertible_v<T, const host::Object*>) {
      auto* object = std::any_cast<host::Object*>(&value);
      T own = object ? dynamic_cast<T>(*object) : nullptr;
      if (own || !value.has_value() || (object && !*object)) return own;
    }
    throw WrongArgument();
  }
  static std::multimap<std::string, Method, std::less<>>& Methods();
  static bool Offer(std::string name, Method method);
  void Cache() const;
  void Call() const;

  Ref<host::Component> target_;
  std::string methodName_;
  mutable std::vector<Parameter> parameters_;
  mutable Callback callback_;
  mutable const Method* method_ = nullptr;
  mutable bool cached_ = false;
};

}  // namespace VkGUI

// At namespace scope in a .cpp.
#define OFFER_METHOD(Class, Method)                                         \
  [[maybe_unused]] static const bool REGISTER_JOIN(offered_, __COUNTER__) = \
      VkGUI::EventDelegate::Offer<Class>(#Method, &Class::Method)
