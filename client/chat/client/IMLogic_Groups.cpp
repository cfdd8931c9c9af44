// Groups with their members and notices, and channels.
#include "chat/client/Operations.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {

// Shared by the pulls of groups, members and channels. The public getters pass checkJoin as false,
// the refreshes and MultiChatExpire as true.
template <class T>
Held<T> PullOf(std::string_view id, int32_t line, bool checkJoin) {
  Held<T> request = About<T>(id, line);
  request->CheckJoin(checkJoin);
  return request;
}

// Notices are addressed by group id and notice id alone; unlike the other group requests these
// carry no line.
template <class T>
Held<T> AboutNotice(std::string_view groupId, std::string_view noticeId) {
  Held<T> request = T::New();
  request->GroupId(groupId);
  request->NoticeId(noticeId);
  return request;
}

}  // namespace

void IMLogic::GetGroupInfo(const std::string& groupId, int32_t groupLine, RemoteType remote, Handler<Held<GroupInfo>> handler) {
  LoadGroup(groupId, groupLine, remote, false, handler, {});
}

void IMLogic::GetGroupMembers(const std::string& groupId, int32_t groupLine, RemoteType remote,
                              Handler<HeldVector<GroupMember>> handler) {
  LoadGroupMembers(groupId, groupLine, remote, false, handler, {});
}

void IMLogic::GetGroupMember(const std::string& groupId, int32_t groupLine, const std::string& memberId, RemoteType remote,
                             Handler<Held<GroupMember>> handler) {
  // There is no request for a single member: the whole list is fetched by the rules of remote and
  // searched. The handler gets null if the id isn't in it, which includes the empty list that a
  // failed pull gives.
  GetGroupMembers(groupId, groupLine, remote, [=](const HeldVector<GroupMember>& members) {
    auto found = std::ranges::find_if(members, [&](const auto& member) { return member->Id() == memberId; });
    Call(handler, found == members.end() ? nullptr : *found);
  });
}

void IMLogic::GetChannelInfo(const std::string& channelId, int32_t channelLine, RemoteType remote,
                             Handler<Held<ChannelInfo>> handler) {
  LoadChannel(channelId, channelLine, remote, false, handler);
}

void IMLogic::LoadGroup(const std::string& id, int32_t line, RemoteType remote, bool checkJoin, Handler<Held<GroupInfo>> handler,
                        FollowUps followUps) {
  // LookUp gets three parts to work with: the test whether the stored record is out of date, the
  // pull that answers from the service, and the read that answers from the store.
  LookUp(
      remote, handler, [=, this] { return db_->TGroup->Expired(id, line); },
      [=, this](auto answer) { PullGroup(id, line, checkJoin, answer, followUps); },
      [=, this] {
        // Reading the stored record also checks the members, so a mere query can start a pull of
        // them.
        RefreshMembers(id, line, followUps);
        return db_->TGroup->Item(id, line);
      });
}

void IMLogic::LoadGroupMembers(const std::string& id, int32_t line, RemoteType remote, bool checkJoin,
                               Handler<HeldVector<GroupMember>> handler, FollowUps followUps) {
  // The mirror of LoadGroup. The age of the member list is asked of TGroup, not of TGroupMember,
  // because the group's record is what tells it.
  LookUp(
      remote, handler, [=, this] { return db_->TGroup->MemberExpired(id, line); },
      [=, this](auto answer) { PullGroupMember(id, line, checkJoin, answer, followUps); },
      [=, this] {
        // Here the members are what is read, so it is the record that gets checked.
        RefreshGroup(id, line, followUps);
        return db_->TGroupMember->Item(id, line);
      });
}

void IMLogic::LoadChannel(const std::string& id, int32_t line, RemoteType remote, bool checkJoin,
                          Handler<Held<ChannelInfo>> handler) {
  // A channel has no member list here, hence no FollowUps and no second pull.
  LookUp(
      remote, handler, [=, this] { return db_->TChannel->Expired(id, line); },
      [=, this](auto answer) { PullChannel(id, line, checkJoin, answer); }, [=, this] { return db_->TChannel->Item(id, line); });
}

// Record and members each tell when the other is out of date. Once each: replies may leave both so for good.
void IMLogic::RefreshGroup(const std::string& id, int32_t line, FollowUps followUps) {
  // The exchange clears the flag in this call's own copy, which then travels on with the load.
  // With both flags set, a pulled group refreshes its members, their reply refreshes the group
  // once more, and that reply finds the members flag cleared and stops. The flag is cleared before
  // the test of age, so keep this order. No handler is passed: the result shows in the store and
  // in the update events.
  if (std::exchange(followUps.group, false) && db_->TGroup->Expired(id, line))
    LoadGroup(id, line, RemoteType::Expired, true, {}, followUps);
}

void IMLogic::RefreshMembers(const std::string& id, int32_t line, FollowUps followUps) {
  // The counterpart of RefreshGroup, with the other flag. Both have to pass followUps on as
  // changed here; a fresh one would start the round again.
  if (std::exchange(followUps.members, false) && db_->TGroup->MemberExpired(id, line))
    LoadGroupMembers(id, line, RemoteType::Expired, true, {}, followUps);
}

void IMLogic::PullGroup(const std::string& id, int32_t line, bool checkJoin, Handler<Held<GroupInfo>> handler,
                        FollowUps followUps) {
  auto onReply = [=, this](const SCPullGroup& reply) {
    // Stored first, because RefreshMembers judges the members' age by TGroup and the event below
    // reads the record back from there.
    db_->TGroup->Item(id, line, reply.Info());
    RefreshMembers(id, line, followUps);
    // The event carries the record as stored, while the handler gets the one from the reply.
    handler_.OnGroupInfoUpdated(db_->TGroup->Item(id, line));
    Call(handler, reply.Info());
  };
  // A failure reaches the handler as null, without the error. The stored record isn't touched
  // here.
  Send<SCPullGroup>(*PullOf<CSPullGroup>(id, line, checkJoin), onReply, [=](auto&&...) { Call(handler, nullptr); });
}

void IMLogic::PullGroupMember(const std::string& id, int32_t line, bool checkJoin, Handler<HeldVector<GroupMember>> handler,
                              FollowUps followUps) {
  auto onReply = [=, this](const SCPullGroupMember& reply) {
    // The version goes in with the list. This comes before the refresh and the event, since the
    // event reads the members back from the table.
    db_->TGroupMember->Update(id, line, reply.Version(), reply.MembersList());
    RefreshGroup(id, line, followUps);
    handler_.OnGroupMemberUpdated(id, line, db_->TGroupMember->Item(id, line));
    // The caller gets the list of this reply; the event above carries the one that is stored after
    // the update.
    Call(handler, HeldList(reply.MembersList()));
  };
  // A failure is answered with an empty list, from which GetGroupMember makes null.
  Send<SCPullGroupMember>(*PullOf<CSPullGroupMember>(id, line, checkJoin), onReply,
                          [=](auto&&...) { Call(handler, HeldVector<GroupMember>()); });
}

void IMLogic::PullChannel(const std::string& id, int32_t line, bool checkJoin, Handler<Held<ChannelInfo>> handler) {
  // The same order as for a group: store, event from the store, then the answer from the reply.
  auto onReply = [=, this](const SCPullChannel& reply) {
    db_->TChannel->Item(id, line, reply.Info());
    handler_.OnChannelInfoUpdated(db_->TChannel->Item(id, line));
    Call(handler, reply.Info());
  };
  Send<SCPullChannel>(*PullOf<CSPullChannel>(id, line, checkJoin), onReply, [=](auto&&...) { Call(handler, nullptr); });
}

// A record that is older than its conversation's newest message is pulled again.
void IMLogic::MultiChatExpire(const Conv& conv, int64_t timestamp) {
  // Other types of conversation have no such record and pass through without effect.
  if (conv.Type == Channel) {
    // Expire has to come before the load, which looks at the age of the record to decide on a
    // pull.
    db_->TChannel->Expire(conv.Target, conv.Line, timestamp);
    LoadChannel(conv.Target, conv.Line, RemoteType::Expired, true, {});
  } else if (conv.Type == Group) {
    // The members need no call of their own: loading the group checks them through RefreshMembers.
    db_->TGroup->Expire(conv.Target, conv.Line, timestamp);
    LoadGroup(conv.Target, conv.Line, RemoteType::Expired, true, {}, {});
  }
}

// Nothing of theirs can be pulled while a login runs, which may have brought messages newer than the stored records.
void IMLogic::RenewMultiChats() {
  // Called at the end of a login that isn't the first of this client.
  for (const Conv conv : db_->TConversation->GetJoins()) {
    // What has no stored record is left out, so nothing is pulled that wasn't kept before. Any
    // type but Group is looked up among the channels; MultiChatExpire then sorts out what is
    // neither.
    const bool stored =
        conv.Type == Group ? bool(db_->TGroup->Item(conv.Target, conv.Line)) : bool(db_->TChannel->Item(conv.Target, conv.Line));
    if (stored) MultiChatExpire(conv, 0);
  }
}

// True where the error says that the group or channel is gone or left; what was stored of it goes then.
bool IMLogic::ConvStateUpdate(const MessageBase* err, const Conv& conv, ConversationState& convState) {
  using enum MsgDef;
  // Set before anything else, so that the caller finds a defined state also when this returns
  // false.
  convState = ConversationState::Valid;
  // A null err counts as id 0 and isn't read through.
  auto id = MsgDef(err ? err->MessageID() : 0);
  if (id == SCError_Group_Dismiss || id == SCError_Group_Member_Quit) {
    // Storing null takes the record away. The members lie in a table of their own and need a
    // separate deletion, which a channel doesn't.
    db_->TGroup->Item(conv.Target, conv.Line, nullptr);
    db_->TGroupMember->Delete(conv.Target, conv.Line);
  } else if (id == SCError_Channel_Dismiss || id == SCError_Channel_Member_Quit) {
    db_->TChannel->Item(conv.Target, conv.Line, nullptr);
  } else {
    return false;
  }
  // Dismissed means that it exists for nobody, quit that only this user is out:
  // SCError_Group_Dismiss gives NotExist, SCError_Channel_Member_Quit gives NotJoin.
  convState =
      id == SCError_Group_Dismiss || id == SCError_Channel_Dismiss ? ConversationState::NotExist : ConversationState::NotJoin;
  loggingInErrCnt_ = 0;  // an answer like any other: a login may meet many groups that are gone
  return true;
}

void IMLogic::GroupCreate(int32_t line, const std::string& name, const Ids& members, Handler<std::string> successHandler,
                          FailedHandler failedHandler) {
  // Made with New and not with About, since there is no group id yet; the service assigns it and
  // the reply brings it.
  auto request = CSGroupCreate::New();
  request->Line(line);
  request->Name(name);
  request->MembersList(members);
  // The id becomes a string of its own before it is posted, so that it doesn't depend on the
  // reply.
  Ask<SCGroupCreate>(
      request, [=, this](const SCGroupCreate& reply) { Post(successHandler, std::string(reply.Id())); }, failedHandler);
}

void IMLogic::GroupJoin(const std::string& groupId, int32_t groupLine, Done successHandler, FailedHandler failedHandler) {
  // As with the other changes sent by Tell below, nothing is written to the store here, so success
  // means that the service has accepted it, not that the stored group shows it.
  Tell(About<CSGroupJoin>(groupId, groupLine), successHandler, failedHandler);
}

void IMLogic::GroupAddMember(const std::string& groupId, int32_t groupLine, const Ids& memberIds, Done successHandler,
                             FailedHandler failedHandler) {
  auto request = About<CSGroupAddMember>(groupId, groupLine);
  request->MembersList(memberIds);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GroupDismiss(const std::string& groupId, int32_t groupLine, Done successHandler, FailedHandler failedHandler) {
  Tell(About<CSGroupDismiss>(groupId, groupLine), successHandler, failedHandler);
}

void IMLogic::GroupQuit(const std::string& groupId, int32_t groupLine, Done successHandler, FailedHandler failedHandler) {
  // The stored record and members stay for now. ConvStateUpdate drops them when an error reports
  // that the user has quit.
  Tell(About<CSGroupQuit>(groupId, groupLine), successHandler, failedHandler);
}

void IMLogic::GroupKickMember(const std::string& groupId, int32_t groupLine, const Ids& memberIds, Done successHandler,
                              FailedHandler failedHandler) {
  auto request = About<CSGroupKickMember>(groupId, groupLine);
  request->MembersList(memberIds);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GroupTransfer(const std::string& groupId, int32_t groupLine, const std::string& newOwner, Done successHandler,
                            FailedHandler failedHandler) {
  auto request = About<CSGroupTransfer>(groupId, groupLine);
  request->Owner(newOwner);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GroupUpdateMember(const std::string& groupId, int32_t groupLine, const HeldVector<GroupMemberUpdate>& updates,
                                Done successHandler, FailedHandler failedHandler) {
  auto request = About<CSGroupUpdateMember>(groupId, groupLine);
  // The request gets clones, so that it shares no update objects with the caller.
  request->UpdatesList(CloneableEx::Clone(updates));
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GroupChangeName(const std::string& groupId, int32_t groupLine, const std::string& name, Done successHandler,
                              FailedHandler failedHandler) {
  auto request = About<CSGroupChangeName>(groupId, groupLine);
  request->Name(name);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GroupUpdateExtra(const std::string& groupId, int32_t groupLine, int32_t updateType, std::span<const uint8_t> extra,
                               Done successHandler, FailedHandler failedHandler) {
  auto request = About<CSGroupUpdateExtra>(groupId, groupLine);
  request->UpdateType(updateType);
  // A span owns nothing. The bytes are copied into the request, and the caller may reuse the
  // buffer after this returns.
  request->Extra(ByteStringUtility::CopyFrom(extra));
  Tell(request, successHandler, failedHandler);
}

void IMLogic::GetGroupNoticeList(Handler<HeldVector<GroupNotice>> handler) {
  // Copies are handed out, so that the receiver doesn't work on the table's own notices.
  Read(handler, [this] { return Copies(db_->TGroupNotices->All()); });
}

void IMLogic::PullGroupNotice(const std::string& groupId, const std::string& noticeId, Handler<HeldVector<GroupNotice>> handler) {
  auto onReply = [=, this](const SCPullGroupNotice& reply) {
    // Filed under the group id that the reply names, and before the handler runs, so that a
    // GetGroupNoticeList made from there can find them.
    db_->TGroupNotices->Init(reply.GroupId(), reply.NoticesList());
    Call(handler, HeldList(reply.NoticesList()));
  };
  Send<SCPullGroupNotice>(*AboutNotice<CSPullGroupNotice>(groupId, noticeId), onReply, nullptr);
}

void IMLogic::GroupNoticeAdd(const std::string& groupId, const std::string& noticeMsg, Handler<Held<MessageBase>> successHandler,
                             FailedHandler failedHandler) {
  auto request = CSSendNotice::New();
  request->GroupId(groupId);
  request->NoticeMsg(noticeMsg);
  // Takes the reply by non-const reference because the reply itself is handed on, held as a
  // MessageBase, and not a value drawn from it.
  Ask<SCSendNotice>(request, [=, this](SCSendNotice& reply) { Post(successHandler, Held<MessageBase>(&reply)); }, failedHandler);
}

void IMLogic::GroupNoticeRemove(const std::string& groupId, const std::string& noticeId, Done successHandler,
                                FailedHandler failedHandler) {
  Tell(AboutNotice<CSDelGroupNotice>(groupId, noticeId), successHandler, failedHandler);
}

void IMLogic::GroupNoticeOp(const std::string& groupId, const std::string& noticeId, int32_t like, Done successHandler,
                            FailedHandler failedHandler) {
  // The like value goes to the service as given; no range is checked here.
  auto request = AboutNotice<CSLikeOp>(groupId, noticeId);
  request->Like(like);
  Tell(request, successHandler, failedHandler);
}

}  // namespace Tessaly::IM
