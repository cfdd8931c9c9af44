/*
 * Wrappers that let handlers be called without first asking whether there are any. SafeAction
 * builds on Action and SafeFuncOf on a vector of functions; in both, += first removes an equal
 * handler and then appends, which keeps the order of the latest additions. SafeFunc only
 * rearranges template arguments to name a SafeFuncOf.
 */
#pragma once
#include <vector>

#include "host/base/Action.h"

namespace Utils {

// Calls what is set. An empty function gives the empty value of its result.
class EventsExtension {
 public:
  // There is no check here: this counts on an Action without handlers being callable.
  template <class... Params, class... Args>
  static void SafeInvoke(const Action<Params...>& event, Args&&... args) {
    event(std::forward<Args>(args)...);
  }
  // R must be default constructible; an empty function returning int gives 0, one returning a
  // pointer gives null.
  template <class R, class... Params, class... Args>
  static R SafeInvoke(const Func<R, Params...>& function, Args&&... args) {
    return function ? function(std::forward<Args>(args)...) : R();
  }
};

// An action that holds each handler once: adding one again moves it to the end. Copies are things of their own.
template <class... Args>
class SafeAction {
 public:
  SafeAction() = default;
  // Takes the action as it is: handlers it already holds twice are not sorted out.
  SafeAction(Action<Args...> act) : act_(std::move(act)) {}
  SafeAction(Func<void, Args...> handler) : act_(std::move(handler)) {}
  operator const Action<Args...>&() const { return act_; }

  SafeAction& operator+=(const Func<void, Args...>& handler) {
    act_ -= handler;
    act_ += handler;
    return *this;
  }
  SafeAction& operator-=(const Func<void, Args...>& handler) {
    act_ -= handler;
    return *this;
  }
  friend SafeAction operator+(SafeAction action, const Func<void, Args...>& handler) { return action += handler; }
  friend SafeAction operator-(SafeAction action, const Func<void, Args...>& handler) { return action -= handler; }

  void SafeInvoke(Args... args) const { act_(std::forward<Args>(args)...); }
  bool IsNull() const { return act_.Count() == 0; }
  void Dispose() { act_ = nullptr; }

 private:
  Action<Args...> act_;
};

// The same for functions; the last handler gives the result.
template <class R, class... Args>
class SafeFuncOf {
 public:
  using Handler = Func<R, Args...>;

  SafeFuncOf() = default;
  SafeFuncOf(Handler handler) { *this += handler; }
  // A single handler is handed out without a wrapper. From two on, the lambda owns a copy of the
  // list, so later changes to this object don't reach it.
  operator Handler() const {
    if (act_.size() < 2) return act_.empty() ? Handler() : act_[0];
    return [all = *this](Args... args) { return all.SafeInvoke(std::forward<Args>(args)...); };
  }

  SafeFuncOf& operator+=(const Handler& handler) {
    *this -= handler;
    // Empty handlers aren't stored, so IsNull() is true exactly when there is nothing to call.
    if (handler) act_.push_back(handler);
    return *this;
  }
  SafeFuncOf& operator-=(const Handler& handler) {
    auto found = std::find(act_.rbegin(), act_.rend(), handler);
    // A reverse iterator's base() lies one past its element, so the step by next() is needed: with
    // [f, g] and g found, base() is the end and next(found).base() is g.
    if (found != act_.rend()) act_.erase(std::next(found).base());
    return *this;
  }
  friend SafeFuncOf operator+(SafeFuncOf function, const Handler& handler) { return function += handler; }
  friend SafeFuncOf operator-(SafeFuncOf function, const Handler& handler) { return function -= handler; }

  R SafeInvoke(Args... args) const {
    R result{};
    // Iterates over a copy, so a handler may add or remove handlers here; that counts from the
    // next call. The arguments are passed on without forwarding, since a moved-from value would
    // reach the second handler.
    for (const Handler& handler : std::vector<Handler>(act_))
      if (handler) result = handler(args...);
    return result;
  }
  bool IsNull() const { return act_.empty(); }
  void Dispose() { act_.clear(); }

 private:
  std::vector<Handler> act_;
};

// SafeFunc<Args..., R>: the result comes last.
template <class... T>
struct SafeFuncNamed;
// A pack can't be deduced in front of a last type, so each number of arguments up to four is
// spelled out. With five the type stays incomplete and doesn't compile.
template <class R>
struct SafeFuncNamed<R> {
  using Type = SafeFuncOf<R>;
};
template <class A, class R>
struct SafeFuncNamed<A, R> {
  using Type = SafeFuncOf<R, A>;
};
template <class A, class B, class R>
struct SafeFuncNamed<A, B, R> {
  using Type = SafeFuncOf<R, A, B>;
};
template <class A, class B, class C, class R>
struct SafeFuncNamed<A, B, C, R> {
  using Type = SafeFuncOf<R, A, B, C>;
};
template <class A, class B, class C, class D, class R>
struct SafeFuncNamed<A, B, C, D, R> {
  using Type = SafeFuncOf<R, A, B, C, D>;
};
// SafeFunc<int, std::string, bool> is SafeFuncOf<bool, int, std::string>.
template <class... T>
using SafeFunc = typename SafeFuncNamed<T...>::Type;

}  // namespace Utils

namespace VlkGame::Utils {
using ::Utils::EventsExtension;
using ::Utils::SafeAction;
using ::Utils::SafeFunc;
}  // namespace VlkGame::Utils
