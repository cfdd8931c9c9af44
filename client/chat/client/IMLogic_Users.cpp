// Users, friends and the blacklist.
#include "chat/client/Operations.h"

namespace Tessaly::IM {

using namespace Proto;

void IMLogic::GetMyUserId(Handler<std::string> handler) {
  if (handler) EnqueueTask([=, this] { Post(handler, db_->UserId()); });
}

void IMLogic::PullUser(const std::string& userId, Handler<Held<UserInfo>> handler) {
  auto onReply = [=, this](const SCPullUser& reply) {
    if (reply.Info()) {
      db_->TUser->Item(userId, *reply.Info());
      handler_.OnUserInfoUpdated(reply.Info());
    }
    // Answers with the stored user, not with the reply's record. A reply without one changes
    // nothing, and the handler gets what the table has.
    if (handler) handler(db_->TUser->Item(userId));
  };
  // A failure of whatever kind gives null, so that a caller who counts answers, such as
  // GetUserInfos, still gets one.
  Send<SCPullUser>(*About<CSPullUser>(userId), onReply, [=](auto&&...) { Call(handler, nullptr); });
}

void IMLogic::GetUserInfo(const std::string& userId, RemoteType remote, Handler<Held<UserInfo>> handler) {
  auto pull = [=, this](Handler<Held<UserInfo>> answer) {
    // Around PullUser, which has already reported the reply's record: here a copy of the stored
    // one is reported as well, and null is passed on without a report.
    PullUser(userId, [=, this](const Held<UserInfo>& stored) {
      if (stored) handler_.OnUserInfoUpdated(stored->Clone());
      Call(answer, stored);
    });
  };
  LookUp(remote, handler, [=, this] { return db_->TUser->Expired(userId); }, pull, [=, this] { return db_->TUser->Item(userId); });
}

void IMLogic::GetUserInfos(const Ids& userIds, RemoteType remote, Handler<HeldVector<UserInfo>> handler) {
  EnqueueTask([=, this] {
    // Has to be answered here: with no ids, collect would not be called even once and the handler
    // would hear nothing.
    if (userIds.empty()) return Post(handler, HeldVector<UserInfo>());
    // All answers go to copies of this one handler, on the main thread, and maybe after this client is gone.
    Handler<Held<UserInfo>> collect = [&hub = handler_, handler, left = userIds.size(),
                                       found = HeldVector<UserInfo>()](const Held<UserInfo>& info) mutable {
      // Null isn't kept but counts down like the others. For three ids of which one is unknown,
      // left goes 3, 2, 1, 0 and two users are handed over, in the order of their answers rather
      // than of the ids.
      if (info) found.push_back(info);
      // Posts through the captured hub instead of this client's own Post, since the lambda must
      // not need the client any more.
      if (--left == 0) hub.Post([handler, all = std::move(found)] { Call(handler, all); });
    };
    for (const std::string& id : userIds) GetUserInfo(id, remote, collect);
  });
}

void IMLogic::UserSearch(UserSearchType type, const std::string& key, Handler<HeldVector<UserInfo>> successHandler,
                         FailedHandler failedHandler) {
  auto request = CSUserSearch::New();
  request->Type(type);
  request->Key(key);
  auto onReply = [=, this](const SCUserSearch& reply) {
    for (const UserInfo* info : reply.InfosList()) {
      db_->TUser->Item(info->Id(), *info);
      // Listeners get the user as read back from the table, while the one who searched gets the
      // reply's own records, in the reply's order.
      handler_.OnUserInfoUpdated(db_->TUser->Item(info->Id()));
    }
    Post(successHandler, HeldList(reply.InfosList()));
  };
  Ask<SCUserSearch>(request, onReply, failedHandler);
}

void IMLogic::MyInfoModify(const UserInfo& info, Done successHandler, FailedHandler failedHandler) {
  auto request = CSMyInfoModify::New();
  // The request takes a copy, as the record belongs to the caller. Nothing is stored here; the own
  // user is pulled when an SCNMyInfoUpdated comes.
  request->Info(info.Clone());
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GetFriendList(Handler<Ids> handler) {
  // From here to InBlackList the answers are read from the tables, with no request to the service.
  // What changes those tables is DoNetNotify and the requests further down.
  Read(handler, [this] { return db_->TFriend->All(); });
}

void IMLogic::HasFriend(const std::string& id, Handler<bool> handler) {
  Read(handler, [=, this] { return db_->TFriend->Has(id); });
}

void IMLogic::GetFriendRemarkNameList(Handler<HeldVector<FriendRemarkName>> handler) {
  Read(handler, [this] { return db_->TFriend->AllRemarks(); });
}

void IMLogic::GetFriendRequests(bool incoming, Handler<std::vector<FriendRequestInfo>> handler) {
  Read(handler, [=, this] { return db_->TFriendRequest->Item(incoming); });
}

void IMLogic::GetBlackList(Handler<Ids> handler) {
  Read(handler, [this] { return db_->TBlackList->All(); });
}

void IMLogic::InBlackList(const std::string& id, Handler<bool> handler) {
  Read(handler, [=, this] { return db_->TBlackList->Has(id); });
}

void IMLogic::FriendRemove(const std::string& id, Done successHandler, FailedHandler failedHandler) {
  Tell(About<CSFriendRemove>(id), successHandler, failedHandler, [=, this] {
    db_->TFriend->Delete(id);
    handler_.OnFriendListUpdated(id, false);
  });
}

void IMLogic::RemarkFriendName(const std::string& id, const std::string& remarkName, Done successHandler,
                               FailedHandler failedHandler) {
  auto request = About<CSRemarkFriendName>(id);
  request->RemarkName(remarkName);
  auto onReply = [=, this](const SCRemarkFriendName& reply) {
    // Stores the id and name that the service gave back, not those asked for, so the table holds
    // what the service accepted.
    db_->TFriend->SetRemarkName(reply.Id(), reply.RemarkName());
    Post(successHandler);
  };
  Ask<SCRemarkFriendName>(request, onReply, failedHandler);
}

void IMLogic::FriendRequestSend(const std::string& id, const std::string& reason, Done successHandler,
                                FailedHandler failedHandler) {
  auto request = About<CSFriendRequestSend>(id);
  request->Reason(reason);
  auto onReply = [=, this](const SCFriendRequestResponse& reply) {
    DB::TFriendRequest& table = *db_->TFriendRequest;
    // The reply brings only a time for the request, so the record is put together here from that,
    // the id and the reason as sent.
    auto sent = About<FriendRequest>(id);
    // Outgoing is added to the direction of a request still unhandled. Where the other side has
    // asked too, the row then stands for both directions, instead of losing the incoming one.
    sent->Direction(FriendRequestDirection(table.Direction(id, FriendRequestState::Unhandled) | Outgoing));
    sent->Timestamp(reply.Timestamp());
    sent->Reason(reason);
    table.Insert(*sent);
    handler_.OnFriendRequestUpdated(table.Item(id), false);
    Post(successHandler);
  };
  Ask<SCFriendRequestResponse>(request, onReply, failedHandler);
}

void IMLogic::FriendRequestAccept(const std::string& id, Done successHandler, FailedHandler failedHandler) {
  auto onReply = [=, this](const SCFriendRequestResponse& reply) {
    // The same table changes as for an SCNFriendRequestAccepted, with the friend stored before
    // either event goes out.
    db_->TFriendRequest->Accepted(id, reply.Timestamp());
    db_->TFriend->Insert(id);
    // Without a stored request there is nothing to report about it, but the new friend is reported
    // all the same.
    if (auto info = db_->TFriendRequest->Item(id)) handler_.OnFriendRequestUpdated(info, false);
    handler_.OnFriendListUpdated(id, true);
    Post(successHandler);
  };
  Ask<SCFriendRequestResponse>(About<CSFriendRequestAccept>(id), onReply, failedHandler);
}

void IMLogic::FriendRequestReject(const std::string& id, const std::string& reason, Done successHandler,
                                  FailedHandler failedHandler) {
  auto request = About<CSFriendRequestReject>(id);
  request->Reason(reason);
  auto onReply = [=, this](const SCFriendRequestResponse& reply) {
    // The reason is the one given by the caller, and only the time comes from the service. The
    // friend table isn't touched.
    db_->TFriendRequest->Rejected(id, reason, reply.Timestamp());
    if (auto info = db_->TFriendRequest->Item(id)) handler_.OnFriendRequestUpdated(info, false);
    Post(successHandler);
  };
  Ask<SCFriendRequestResponse>(request, onReply, failedHandler);
}

void IMLogic::FriendRequestClearUnread(Done handler) {
  Change([this] { db_->TFriendRequest->Read(); }, handler);
}

void IMLogic::BlackListModify(const std::string& id, bool add, Done successHandler, FailedHandler failedHandler) {
  auto request = About<CSBlackListModify>(id);
  request->Add(add);
  Tell(request, successHandler, failedHandler, [=, this] {
    // One flag chooses both the table change and the event, so listeners hear of the same
    // direction that was stored.
    add ? db_->TBlackList->Insert(id) : db_->TBlackList->Delete(id);
    handler_.OnBlackListUpdated(id, add);
  });
}

}  // namespace Tessaly::IM
