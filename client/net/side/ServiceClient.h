#pragma once
#include "net/side/Envelope.h"
#include "net/side/Link.h"
#include "net/side/NetLogic.h"
#include "util/Logger.h"

namespace Tessaly::Net {

// What the clients of the moderator and the translator have in common; the chat has a thread and a login of its own.
// Requests come from any thread; what comes of them is read on the connection's thread and told on the main thread,
// through the service's handler. `MsgParser`, `MsgDef` and `MessageBase` are those of the service's own messages.
template <class MsgParser, class MsgDef, class MessageBase>
class ServiceClient {
 public:
  using Message = SlgGame::Message::Held<MessageBase>;
  // The id of the error, and its message where there is one.
  using FailedHandler = Func<void, MsgDef, const Message&>;

  // Nothing is heard of the service any more once this returns.
  void Dispose() {
    disposed_ = true;
    if (link_.Cut()) net_.Unregister(type_);
  }

 protected:
  ServiceClient(NetLogic& net, int32_t type, Utils::ThreadHandler& handler) : net_(net), type_(type), handler_(handler) {}
  ~ServiceClient() { Dispose(); }

  // Tells the handler of a message that came, as a reply or by itself, or whether the service can be reached.
  virtual void Deliver(const MessageBase& message) = 0;
  virtual void DeliverReady(bool ready) = 0;

  // At the end of the constructor. The service counts as ready until the connection says otherwise.
  void Start() {
    DeliverReady(true);
    net_.Register(type_, link_.Tie([this, was = true](NetState state) mutable {
      bool ready = state == NetState::Connected;
      if (std::exchange(was, ready) != ready) DeliverReady(ready);
    }),
                  link_.Tie([this](Bytes body) {
                    if (Wrapped notify = Read(body); notify.message) Deliver(*notify.message);
                  }));
  }

  // `reply` is what a success looks like; anything else that comes back is a failure with its own id.
  void Request(const MessageBase& request, MsgDef reply, Func<void> success, FailedHandler failed) {
    if (disposed_) return;  // the number may be another client's by now
    auto fail = [this, failed](MsgDef id, const Message& message) {
      if (failed) handler_.Post([=] { failed(id, message); });
    };
    net_.Request(type_, Wrapped::Wrap(request), link_.Tie([=, this](Bytes answer) {
      auto [id, message, damaged] = Read(answer);
      if (!message || id != reply) return fail(id, message);
      if (success) handler_.Post(success);
      Deliver(*message);
    }),
                 link_.Tie<bool>([=](NetResponseErrorType why, Bytes answer) {
                   if (why == NetResponseErrorType::NetInvalid) {
                     fail(MsgDef::CCError_Net_Invalid, {});
                     return false;
                   }
                   if (why == NetResponseErrorType::RequestSizeOverflow) {
                     fail(MsgDef::CCError_Net_Request_Size_Overflow, {});
                     return false;
                   }
                   auto [id, message, damaged] = Read(answer);
                   // The server is in trouble, not the request: send it again.
                   if (id == MsgDef::SCErrorServer) return true;
                   fail(id, message);
                   return false;
                 }));
  }

 private:
  using Wrapped = Envelope<MsgParser, MsgDef, MessageBase>;
  static Wrapped Read(Bytes body) {
    return Wrapped::Open(body, [](const std::string& what) { Utils::Logger::Error(what); });
  }

  NetLogic& net_;
  const int32_t type_;
  Utils::ThreadHandler& handler_;
  Link link_;
  std::atomic<bool> disposed_{false};
};

}  // namespace Tessaly::Net
