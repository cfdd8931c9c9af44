#pragma once
// For a module that lists its subscriptions once, for its start and its end:
//
//   void Wire(Wiring wire) { wire(Facade::Touch::OnSingleTouchBegin, {this, &Mod::OnTouchBegin}), wire(1052, {this, &Mod::OnReply}); }
#include "facade/Message.h"

namespace SlgGame {

struct Wiring {
  bool on;

  template <class... Args>
  void operator()(Action<Args...>& slot, std::type_identity_t<Func<void, Args...>> handler) const {
    on ? slot += std::move(handler) : slot -= handler;
  }
  template <class R, class... Args>
  void operator()(Func<R, Args...>& slot, std::type_identity_t<Func<R, Args...>> handler) const {
    if (on) slot = std::move(handler);
    else if (slot == handler) slot = nullptr;
  }
  void operator()(int32_t messageId, const Facade::Message::Handler& handler) const {
    on ? Facade::Message::Reg(messageId, handler) : Facade::Message::UnReg(messageId, handler);
  }
};

// None for a message of another class.
template <class T>
T* MessageAs(const Facade::Message::Object& message) {
  return dynamic_cast<T*>(message.get());
}

}  // namespace SlgGame
