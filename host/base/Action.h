#pragma once
// Handlers that can be compared and taken out again.
//
//   Func<R, Args...>   one function, or none: test it, then call
//   Action<Args...>    an ordered list of them: += appends, -= takes out the last equal one
//
// What a handler holds on to:
//   {object, &Class::Method}   object is a Tracked thing or a shared_ptr: the handler is skipped once that is gone;
//                              any other pointer is taken for a singleton and never checked
//   {owner, lambda}            the same, for a lambda
//   Function, lambda           nothing
// Two handlers are equal when object and method are the same; a lambda that captures equals only its own copies.
// Both belong to one thread at a time.
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/base/Ref.h"

namespace host {

template <class R, class... Args>
class Func {
 public:
  Func() = default;
  Func(std::nullptr_t) {}

  template <class C, class Method>
    requires std::is_member_function_pointer_v<Method>
  Func(C* object, Method method) {
    BindMethod(object, method);
    if constexpr (std::is_base_of_v<Tracked, C>) {
      life_ = object->Life();
      watch_ = Watch::Life;
      if constexpr (requires { static_cast<Direct>(method); }) {
        Tracked* tracked = object;
        Direct direct = static_cast<Direct>(method);
        object_ = tracked;
        std::memcpy(method_, &direct, sizeof direct);
        watch_ = Watch::Direct;
      }
    }
  }
  template <class C, class Method>
    requires std::is_member_function_pointer_v<Method>
  Func(const Ref<C>& object, Method method) : Func(object.get(), method) {}
  template <class C, class Method>
    requires std::is_member_function_pointer_v<Method>
  Func(const std::shared_ptr<C>& object, Method method) {
    BindMethod(object.get(), method);
    owner_ = object;
    watch_ = Watch::Owner;
  }

  Func(R (*function)(Args...)) {
    if (!function) return;
    std::memcpy(method_, &function, sizeof function);
    invoke_ = [](const Func& self, Args&&... args) -> R {
      R (*function)(Args...);
      std::memcpy(&function, self.method_, sizeof function);
      return function(std::forward<Args>(args)...);
    };
  }

  template <class F>
    requires(std::is_class_v<F> && !std::is_same_v<F, Func> && std::is_invocable_r_v<R, F&, Args...>)
  Func(F lambda) {
    BindLambda(std::move(lambda));
  }
  template <class C, class F>
    requires(std::is_base_of_v<Tracked, C> && std::is_class_v<F> && std::is_invocable_r_v<R, F&, Args...>)
  Func(C* owner, F lambda) {
    BindLambda(std::move(lambda));
    object_ = owner;
    life_ = owner->Life();
    watch_ = Watch::Life;
  }
  template <class C, class F>
    requires(std::is_class_v<F> && std::is_invocable_r_v<R, F&, Args...>)
  Func(const std::shared_ptr<C>& owner, F lambda) {
    BindLambda(std::move(lambda));
    object_ = owner.get();
    owner_ = owner;
    watch_ = Watch::Owner;
  }

  // False when there is nothing to call, or when what it was bound to is gone.
  explicit operator bool() const { return invoke_ && Alive(); }

  // Calling an empty one throws; one whose object is gone does nothing where nothing is returned.
  R operator()(Args... args) const { return Call(std::forward<Args>(args)...); }

  R Call(Args&&... args) const {
    if (watch_ != Watch::Direct) return CallOther(std::forward<Args>(args)...);
    if (life_.Alive()) {
      Direct direct;
      std::memcpy(&direct, method_, sizeof direct);
      return (static_cast<Tracked*>(object_)->*direct)(std::forward<Args>(args)...);
    }
    if constexpr (!std::is_void_v<R>) throw std::bad_function_call();
  }

  bool Alive() const { return watch_ == Watch::None || (watch_ == Watch::Owner ? !owner_.expired() : life_.Alive()); }

  bool operator==(const Func& other) const {
    return invoke_ == other.invoke_ && object_ == other.object_ && std::memcmp(method_, other.method_, sizeof method_) == 0 &&
           closure_ == other.closure_ && life_ == other.life_ && !owner_.owner_before(other.owner_) &&
           !other.owner_.owner_before(owner_);
  }
  bool operator==(std::nullptr_t) const { return !*this; }
  size_t Hash() const {
    uint64_t method[2];
    std::memcpy(method, method_, sizeof method);
    return std::hash<const void*>()(object_) * 31 + std::hash<const void*>()(closure_.get()) + size_t(method[0] ^ method[1]);
  }

 private:
  [[gnu::noinline]] R CallOther(Args&&... args) const {
    if (!invoke_) throw std::bad_function_call();
    if (watch_ == Watch::None) return invoke_(*this, std::forward<Args>(args)...);
    if (watch_ == Watch::Life) {
      if (life_.Alive()) return invoke_(*this, std::forward<Args>(args)...);
    } else if (auto hold = owner_.lock()) {
      return invoke_(*this, std::forward<Args>(args)...);
    }
    if constexpr (!std::is_void_v<R>) throw std::bad_function_call();
  }

  enum class Watch : uint8_t { None, Life, Direct, Owner };
  using Direct = R (Tracked::*)(Args...);
  using Invoke = R (*)(const Func&, Args&&...);

  template <class C, class Result, class Base, class... Params>
  void BindMethod(C* object, Result (Base::*method)(Params...)) {
    BindAny<Base>(object, method);
  }
  template <class C, class Result, class Base, class... Params>
  void BindMethod(C* object, Result (Base::*method)(Params...) const) {
    BindAny<const Base>(object, method);
  }

  template <class Base, class C, class Method>
  void BindAny(C* object, Method method) {
    static_assert(sizeof method <= sizeof method_);
    Base* base = object;
    object_ = const_cast<void*>(static_cast<const void*>(base));
    std::memcpy(method_, &method, sizeof method);
    invoke_ = [](const Func& self, Args&&... args) -> R {
      Method method;
      std::memcpy(&method, self.method_, sizeof method);
      return (static_cast<Base*>(self.object_)->*method)(std::forward<Args>(args)...);
    };
  }

  template <class F>
  void BindLambda(F lambda) {
    if constexpr (std::is_empty_v<F> && std::is_default_constructible_v<F>) {
      invoke_ = [](const Func&, Args&&... args) -> R { return F()(std::forward<Args>(args)...); };
    } else {
      closure_ = std::make_shared<F>(std::move(lambda));
      invoke_ = [](const Func& self, Args&&... args) -> R {
        const auto hold = self.closure_;  // the call may clear or replace the very slot that it came from
        return (*static_cast<F*>(hold.get()))(std::forward<Args>(args)...);
      };
    }
  }

  Invoke invoke_ = nullptr;
  void* object_ = nullptr;
  char method_[16] = {};
  LifeToken life_;
  Watch watch_ = Watch::None;
  std::shared_ptr<void> closure_;
  std::weak_ptr<void> owner_;
};

template <class... Args>
class Action {
 public:
  using Handler = Func<void, Args...>;

  Action() = default;
  Action(std::nullptr_t) {}
  Action(Handler handler) { *this += std::move(handler); }
  template <class F>
    requires(!std::is_same_v<F, Action> && !std::is_same_v<F, Handler> && std::is_constructible_v<Handler, F>)
  Action(F function) : Action(Handler(std::move(function))) {}
  template <class Object, class Method>
    requires std::is_constructible_v<Handler, Object, Method>
  Action(Object object, Method method) : Action(Handler(object, method)) {}
  Action(const Action& other) : list_(other.list_ ? new List{other.list_->handlers} : nullptr) {}
  Action(Action&& other) noexcept : list_(std::exchange(other.list_, nullptr)) {}
  Action& operator=(Action other) noexcept {
    std::swap(list_, other.list_);
    return *this;
  }
  ~Action() { Drop(list_); }

  Action& operator+=(Handler handler) {
    if (handler == nullptr) return *this;
    auto& handlers = Change();
    if (handlers.size() == handlers.capacity()) std::erase_if(handlers, [](const Handler& h) { return !h.Alive(); });
    handlers.push_back(std::move(handler));
    return *this;
  }
  Action& operator-=(const Handler& handler) {
    if (!list_) return *this;
    for (size_t i = list_->handlers.size(); i-- > 0;) {
      if (!(list_->handlers[i] == handler)) continue;
      auto& handlers = Change();
      handlers.erase(handlers.begin() + std::ptrdiff_t(i));
      break;
    }
    return *this;
  }

  // True when at least one handler would run.
  explicit operator bool() const {
    if (!list_) return false;
    for (const Handler& handler : list_->handlers)
      if (handler.Alive()) return true;
    return false;
  }
  bool operator==(std::nullptr_t) const { return !*this; }

  // Runs the handlers there are now, in order. What a handler adds or takes out counts from the next call on.
  // An exception ends the call.
  void operator()(Args... args) const {
    if (!list_) return;
    Running running(list_);
    for (const Handler& handler : list_->handlers) handler.Call(Pass<Args>(args)...);
  }

  // The same for callers that guard each handler by itself: those that are gone come, too.
  template <class Visit>
  void ForEach(const Visit& visit) const {
    if (!list_) return;
    Running running(list_);
    for (const Handler& handler : list_->handlers) visit(handler);
  }
  // Takes all out, but keeps the memory for those that follow.
  void Clear() {
    if (list_ && !list_->running) list_->handlers.clear();
    else *this = nullptr;
  }
  size_t Count() const { return list_ ? list_->handlers.size() : 0; }

 private:
  // A list that is running is never changed: a change takes a copy, and the last run frees the old one.
  struct List {
    std::vector<Handler> handlers;
    int running = 0;
    bool dropped = false;
  };
  struct Running {
    explicit Running(List* list) : list(list) { ++list->running; }
    ~Running() {
      if (--list->running == 0 && list->dropped) delete list;
    }
    List* list;
  };

  template <class A>
  static A Pass(std::remove_reference_t<A>& arg) {
    return static_cast<A>(arg);
  }
  static void Drop(List* list) {
    if (!list) return;
    if (list->running) list->dropped = true;
    else delete list;
  }
  std::vector<Handler>& Change() {
    if (!list_) list_ = new List;
    if (list_->running) {
      List* copy = new List{list_->handlers};
      Drop(std::exchange(list_, copy));
    }
    return list_->handlers;
  }

  List* list_ = nullptr;
};

}  // namespace host

using host::Action;
using host::Func;
