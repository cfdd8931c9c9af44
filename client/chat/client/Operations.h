#pragma once
// The few shapes that all of IMLogic's operations have; only its own files include this.
#include "chat/client/IMLogic.h"
#include "chat/proto/BadInput.h"
#include "chat/proto/CloneableEx.h"
#include "chat/store/Tables.h"
#include "messages/chat/mail.h"
#include "messages/chat/messages.h"
#include "messages/chat/people.h"
#include "net/side/Envelope.h"

namespace Tessaly::IM {

using Envelope = Net::Envelope<Proto::MsgParser, Proto::MsgDef, Proto::MessageBase>;

// The two values of a request's `logout`. One that goes out in any status belongs to the present login, and ends with it.
inline constexpr bool OnlyLoggedIn = false, InAnyStatus = true;

// Whether a reply or notification has the records that its handler reads.
inline bool Whole(const Proto::MessageBase&) { return true; }
inline bool Whole(const Proto::SCLogin& reply) { return reply.Self(); }
inline bool Whole(const Proto::SCPullConversation& reply) { return !reply.Data() || reply.Data()->Conversation(); }
inline bool Whole(const Proto::SCPullUpDownUpInfo& reply) { return !reply.ChgInfoList() || reply.Conversation(); }
inline bool Whole(const Proto::SCMailPayload& reply) { return reply.Payload(); }
inline bool Whole(const Proto::SCNMessageReceived& notify) { return notify.Conversation(); }
inline bool Whole(const Proto::SCMsgDownUpChg& notify) { return notify.Conversation(); }
inline bool Whole(const Proto::SCNFriendRequestReceived& notify) { return notify.Request(); }
inline bool Whole(const Proto::SCNoticeChg& notify) { return notify.ChgNotice(); }

// A request that names a conversation.
template <class T>
Held<T> About(const Proto::ConversationKey& conv) {
  Held<T> request = T::New();
  request->Conversation(conv.Record());
  return request;
}

// A request that names a user, or a group or channel on its line.
template <class T, class... Line>
Held<T> About(std::string_view id, Line... line) {
  Held<T> request = T::New();
  request->Id(id);
  (request->Line(line), ...);
  return request;
}

template <class... Args, class... Values>
void Call(const Func<void, Args...>& handler, const Values&... values) {
  if (handler) handler(values...);
}

// Sends at once; both handlers run on the task thread. Anything but a whole Reply is a failure.
template <class Reply, class OnReply>
void IMLogic::Send(const Proto::MessageBase& request, OnReply onReply, FailedHandler onErr, bool logout) {
  NetRequest(
      request, [onReply](const Held<Proto::MessageBase>& reply) mutable { onReply(static_cast<Reply&>(*reply)); }, std::move(onErr),
      logout,
      [](const Proto::MessageBase& reply) {
        auto* expected = dynamic_cast<const Reply*>(&reply);
        return expected && Whole(*expected);
      });
}

// An operation that reads its reply. The request is the copy of its arguments, and the task's alone from here on.
template <class Reply, class OnReply>
void IMLogic::Ask(Held<Proto::MessageBase> request, OnReply onReply, FailedHandler failedHandler) {
  EnqueueTask([=, this] { Send<Reply>(*request, onReply, Posting(failedHandler)); });
}

// An operation whose reply isn't read. `change` follows it in the store.
inline void IMLogic::Tell(Held<Proto::MessageBase> request, Done successHandler, FailedHandler failedHandler, Func<void> change) {
  auto onResp = [=, this](const Held<Proto::MessageBase>&) {
    Call(change);
    Post(successHandler);
  };
  EnqueueTask([=, this] { NetRequest(*request, onResp, Posting(failedHandler), OnlyLoggedIn); });
}

// An operation that only changes the store.
inline void IMLogic::Change(Func<void> change, Done handler) {
  EnqueueTask([=, this] {
    if (db_->IsOpen()) change();
    Post(handler);
  });
}

// An operation that only reads the store.
template <class Result, class Find>
void IMLogic::Read(Handler<Result> handler, Find find) {
  if (handler) EnqueueTask([=, this] { Post(handler, db_->IsOpen() ? Result(find()) : Result()); });
}

// An operation that answers from the store or from the service. `pull` takes a handler for the task thread.
template <class Result, class Stale, class Pull, class Stored>
void IMLogic::LookUp(RemoteType remote, Handler<Result> handler, Stale stale, Pull pull, Stored stored) {
  EnqueueTask([=, this] {
    if (!db_->IsOpen()) Post(handler, Result());
    else if (remote == RemoteType::Remote || (remote == RemoteType::Expired && stale())) pull(Posting(handler));
    else Post(handler, stored());
  });
}

template <class... Args, class... Values>
void IMLogic::Post(const Func<void, Args...>& handler, const Values&... values) {
  if constexpr (sizeof...(Args) == 0) handler_.Post(handler);
  else if (handler) handler_.Post([handler, values...] { Call(handler, values...); });
}

// For the task thread: hands what it is called with to the caller's handler on the main thread.
template <class... Args>
Func<void, Args...> IMLogic::Posting(Func<void, Args...> handler) {
  if (!handler) return nullptr;
  return [this, handler](Args... values) { Post(handler, values...); };
}

}  // namespace Tessaly::IM
