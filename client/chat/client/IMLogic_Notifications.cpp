// What the service sends unasked: read on the connection's thread, held back during a login, and handled as a task.
#include "chat/client/IMDebugUtil.h"
#include "chat/client/Operations.h"
#include "host/base/Format.h"
#include "net/side/NetLogic.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {

// The notification where it is of that class and whole.
template <class Class>
const Class* As(const MessageBase& notify) {
  // Null comes both for another class, silently, and for a message of this class that lacks a
  // record, which is logged. DoNetNotify then falls through its other branches and does nothing.
  auto* fitting = dynamic_cast<const Class*>(&notify);
  if (!fitting || Whole(*fitting)) return fitting;
  LogBadInput(Format("{0} lacks a record", notify.ClassName()));
  return nullptr;
}

}  // namespace

void IMLogic::OnNetNotify(Net::Bytes body) {
  Envelope notify = Envelope::Open(body, LogBadInput);
  if (!notify.message) return;
  // Taken before the move in the next line: the braces are filled from left to right, so by the
  // time Take runs the message has left notify.
  const size_t size = notify.message->MemoryUsed();
  EnqueueTask([this, one = Notify{std::move(notify.message), notifies_.Take(size)}] { OnNetNotify(one); });
}

// The status counts as it is when the task runs, not when the bytes came. In a status other than
// these two the notification is dropped.
void IMLogic::OnNetNotify(const Notify& notify) {
  if (status_ == Status::LoggingIn) holdNotifies_.push_back(notify);
  if (status_ == Status::LoggedIn) DoNetNotify(*notify.message);
}

void IMLogic::FireHoldNetNotifies() {
  // The list is emptied before the loop. A notification that finds the login still going is held
  // again in the new list, not in the one being walked.
  for (const Notify& notify : std::exchange(holdNotifies_, {})) OnNetNotify(notify);
}

void IMLogic::DoNetNotify(const MessageBase& message) {
  IMDebugUtil::LogMsg(false, &message);
  DB::DBLogic& db = *db_;
  auto requestChanged = [&](std::string_view id) { handler_.OnFriendRequestUpdated(db.TFriendRequest->Item(id), false); };
  if (auto* notify = As<SCNMessageReceived>(message)) {
    OnMessageReceived(*notify);
  } else if (auto* notify = As<SCNMyInfoUpdated>(message)) {
    // Only the version is used here: the own record is marked as out of date and then pulled. No
    // handler is needed, as PullUser stores the reply and reports it itself.
    db.TUser->Expire(db.TUser->MyId(), notify->Version());
    PullUser(db.TUser->MyId(), nullptr);
  } else if (auto* notify = As<SCNFriendListUpdated>(message)) {
    std::string id(notify->Id());
    notify->Add() ? db.TFriend->Insert(id) : db.TFriend->Delete(id);
    handler_.OnFriendListUpdated(id, notify->Add());
  } else if (auto* notify = As<SCNFriendRequestReceived>(message)) {
    db.TFriendRequest->Insert(*notify->Request());
    requestChanged(notify->Request()->Id());
  } else if (auto* notify = As<SCNFriendRequestAccepted>(message)) {
    std::string id(notify->Id());
    db.TFriendRequest->Accepted(id, notify->Timestamp());
    db.TFriend->Insert(id);
    // Both tables are changed before the first handler is called, so one that looks up the friend
    // on hearing of the request finds it.
    requestChanged(id);
    handler_.OnFriendListUpdated(id, true);
  } else if (auto* notify = As<SCNFriendRequestRejected>(message)) {
    db.TFriendRequest->Rejected(notify->Id(), notify->Reason(), notify->Timestamp());
    requestChanged(notify->Id());
  } else if (auto* notify = As<SCNMailNotify>(message)) {
    handler_.OnMailNotify(notify->BoxType());
  } else if (auto* notify = As<SCNoticeChg>(message)) {
    db.TGroupNotices->Update(notify->GroupId(), *notify->ChgNotice());
    handler_.OnGroupNoticesUpdated(std::string(notify->GroupId()), notify->ChgNotice());
  } else if (auto* notify = As<SCMsgDownUpChg>(message)) {
    CheckMessageLinkeState(*notify->Conversation(), notify->ChgInfoList());
  }
}

}  // namespace Tessaly::IM
