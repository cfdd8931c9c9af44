// Groups with their notices, and the world's channel.
#include "sample/server/chat/Service.h"

namespace sample::chat {
namespace {

// Turns the repeated field of a request into the vector that Admit takes.
template <class Texts>
std::vector<std::string> Ids(const Texts& texts) {
  return {texts.begin(), texts.end()};
}

}  // namespace

void Service::OpenWorld() {
  Talk& world = talks_[{Channel, 0, "world"}];
  world.name.set_type(Channel);
  world.name.set_target("world");
  world.info.set_name("World");
  // Creates bare member entries without Admit, so nobody's read position is moved to the head.
  for (auto& [id, user] : users_) world.members[id];

  // The last two users have been here for a while.
  const User &last = users_.rbegin()->second, &other = users_.size() > 1 ? std::next(users_.rbegin())->second : last;
  Append(world, other, ChannelCreate);
  for (auto [sender, text] : {std::pair(&other, "Who took the gold mine by the lake?"),
                              {&last, "That was me. There is another one north of the pass."},
                              {&other, "Guarded by wolves, thank you very much."},
                              {&last, "The harvest feast begins at sundown. Everybody is welcome!"}}) {
    MessagePayload payload;
    payload.set_type(Text);
    payload.set_flag(PersistCount);
    payload.set_searchable(text);
    Append(world, *sender, payload);
  }
}

// The one way to look up a group or channel by its full key. A missing one and a dismissed one are
// refused alike, with the error that belongs to the type, so callers get a live conversation or
// don't go on.
Talk& Service::Room(ConversationType type, const std::string& id, int32_t line) {
  auto found = talks_.find({type, line, id});
  bool there = found != talks_.end() && !found->second.dismissed;
  type == Group ? Require<SCError_Group_Dismiss>(there) : Require<SCError_Channel_Dismiss>(there);
  return found->second;
}

// Checks in this order: the group is live, the user is in it, and, if asked for, he owns it.
// Somebody who was kicked therefore gets SCError_Group_Member_Quit, even for a request that needs
// the owner.
Talk& Service::GroupOf(const User& user, const std::string& id, int32_t line, bool asOwner) {
  Talk& group = Room(Group, id, line);
  Require<SCError_Group_Member_Quit>(group.members.contains(user.Id()));
  Require<SCError_Request_Error>(!asOwner || group.info.owner() == user.Id());
  return group;
}

void Service::Admit(Talk& group, const std::vector<std::string>& ids) {
  // Only for the refusal: one unknown id has to stop the whole request before anybody is added.
  for (const std::string& id : ids) Other(id);
  for (const std::string& id : ids) {
    // Whoever is already in keeps his entry, with any changes made to it, and his read position.
    if (group.members.contains(id)) continue;
    GroupMember& member = group.members[id];
    member.set_id(id);
    member.set_groupid(group.name.target());
    member.set_groupline(group.name.line());
    member.set_name(Other(id).info.name());
    // What was said before he came counts as read: in a group with 7 messages he starts at 7.
    group.readers[id].read = group.Head();
  }
  group.info.set_memberversion(Stamp());
}

// He is notified once more, and learns it from the refusal of his pull.
void Service::Dismiss(Talk& group, const std::string& id) {
  // For somebody who isn't a member nothing happens: no new member version and no notification.
  if (!group.members.erase(id)) return;
  group.info.set_memberversion(Stamp());
  NotifyOf(group, id);
}

void Service::OfferGroups() {
  // With checkjoin only members may look; without it any user can see a live group.
  auto seen = [this](User& user, const auto& request) -> Talk& {
    return request.checkjoin() ? GroupOf(user, request.id(), request.line()) : Room(Group, request.id(), request.line());
  };
  On<CSPullGroup>([=](User& user, const CSPullGroup& request) {
    Talk& group = seen(user, request);
    SCPullGroup reply;
    // Works on the copy in the reply: the timestamp and the number of members are worked out for
    // each pull and not stored in the group's info.
    GroupInfo& info = *reply.mutable_info() = group.info;
    info.set_timestamp(group.timestamp);
    info.set_membercount(int32_t(group.members.size()));
    return reply;
  });
  On<CSPullGroupMember>([=](User& user, const CSPullGroupMember& request) {
    Talk& group = seen(user, request);
    SCPullGroupMember reply;
    reply.set_version(group.info.memberversion());
    for (auto& [id, member] : group.members) *reply.add_members() = member;
    return reply;
  });
  On<CSPullChannel>([this](User&, const CSPullChannel& request) {
    Talk& channel = Room(Channel, request.id(), request.line());
    SCPullChannel reply;
    ChannelInfo& info = *reply.mutable_info();
    // The id and line come from the request, since OpenWorld puts only a name into the channel's
    // info. Membership isn't asked for.
    info.set_id(request.id());
    info.set_line(request.line());
    info.set_name(channel.info.name());
    info.set_timestamp(channel.timestamp);
    return reply;
  });

  // Puts the group together in a local Talk and stores it only when all members are admitted. An
  // unknown member thus leaves no half-made group behind; only the number is used up.
  On<CSGroupCreate>([this](User& user, const CSGroupCreate& request) {
    Require<SCError_Group_Forbid_Name>(!request.name().empty());
    Talk made;
    // Notices draw from the same counter, so the numbers of groups may have gaps: after 41 come
    // g42 and then n43.
    std::string id = "g" + std::to_string(++lastId_);
    // The name has to be set before Admit, which copies its target and line into each member.
    made.name.set_type(Group);
    made.name.set_target(id);
    made.name.set_line(request.line());
    made.info.set_id(id);
    made.info.set_line(request.line());
    made.info.set_name(request.name());
    made.info.set_owner(user.Id());
    Admit(made, {user.Id()});
    // A creator who also lists himself is skipped here, as he is in already.
    Admit(made, Ids(request.members()));
    GroupCreateNotificationMessagePayload news;
    news.set_name(request.name());
    *news.mutable_memberids() = request.members();
    // The assignment yields the Talk inside the map, so the first message goes to the stored group
    // and not to the emptied local one.
    Append(talks_[{Group, request.line(), id}] = std::move(made), user, GroupCreate, news);
    SCGroupCreate reply;
    reply.set_id(id);
    return reply;
  });
  On<CSGroupJoin>([this](User& user, const CSGroupJoin& request) {
    Talk& group = Room(Group, request.id(), request.line());
    // Joining twice succeeds quietly, without a second GroupJoin message.
    if (group.members.contains(user.Id())) return;
    Admit(group, {user.Id()});
    Append(group, user, GroupJoin);
  });
  On<CSGroupAddMember>([this](User& user, const CSGroupAddMember& request) {
    // Any member may add others, not only the owner. The message below repeats the ids as
    // requested, including those who were in before.
    Talk& group = GroupOf(user, request.id(), request.line());
    Admit(group, Ids(request.members()));
    GroupAddMemberNotificationMessagePayload news;
    *news.mutable_memberids() = request.members();
    Append(group, user, GroupAddMember, news);
  });
  On<CSGroupKickMember>([this](User& user, const CSGroupKickMember& request) {
    Talk& group = GroupOf(user, request.id(), request.line(), true);
    // The owner can't kick himself, which would leave the group owned by somebody outside it.
    // Checked before the loop, so that a refusal removes nobody.
    Require<SCError_Request_Error>(std::ranges::count(request.members(), user.Id()) == 0);
    for (const std::string& id : request.members()) Dismiss(group, id);
    GroupKickMemberNotificationMessagePayload news;
    *news.mutable_memberids() = request.members();
    Append(group, user, GroupKickMember, news);
  });
  On<CSGroupQuit>([this](User& user, const CSGroupQuit& request) {
    Talk& group = GroupOf(user, request.id(), request.line());
    Dismiss(group, user.Id());
    // The last one to leave closes the group, and from then on Room refuses it.
    group.dismissed = group.members.empty();
    // An owner who leaves is followed by the first member in the order of ids: if 12313 quits and
    // 12314 and 12315 remain, it is 12314.
    if (!group.dismissed && group.info.owner() == user.Id()) group.info.set_owner(group.members.begin()->first);
    Append(group, user, GroupQuit);
  });
  On<CSGroupDismiss>([this](User& user, const CSGroupDismiss& request) {
    Talk& group = GroupOf(user, request.id(), request.line(), true);
    // Only marked: the members and the history stay in talks_, and the members are still needed
    // for the notifications below. Later requests fail in Room.
    group.dismissed = true;
    for (auto& [id, member] : group.members) NotifyOf(group, id);
  });
  On<CSGroupTransfer>([this](User& user, const CSGroupTransfer& request) {
    Talk& group = GroupOf(user, request.id(), request.line(), true);
    // The new owner must be a member already. The old one stays in as an ordinary member.
    Require<SCError_Player_Empty>(group.members.contains(request.owner()));
    group.info.set_owner(request.owner());
    GroupTransferNotificationMessagePayload news;
    news.set_newowner(request.owner());
    Append(group, user, GroupTransfer, news);
  });
  On<CSGroupUpdateMember>([this](User& user, const CSGroupUpdateMember& request) {
    Talk& group = GroupOf(user, request.id(), request.line());
    // All updates are checked before the first is applied, so one bad entry changes nothing. The
    // owner may update anybody, other members only themselves.
    for (const GroupMemberUpdate& update : request.updates()) {
      Require<SCError_Player_Empty>(group.members.contains(update.member().id()));
      Require<SCError_Request_Error>(update.member().id() == user.Id() || group.info.owner() == user.Id());
    }
    for (const GroupMemberUpdate& update : request.updates()) {
      GroupMember& member = group.members[update.member().id()];
      // Only fields set in the update overwrite what is there. The group's id and line are written
      // afterwards, so that an update can't move the entry to another group.
      member.MergeFrom(update.member());
      member.set_groupid(request.id());
      member.set_groupline(request.line());
    }
    group.info.set_memberversion(Stamp());
    GroupUpdateMemberNotificationMessagePayload news;
    *news.mutable_updates() = request.updates();
    Append(group, user, GroupUpdateMember, news);
  });
  On<CSGroupChangeName>([this](User& user, const CSGroupChangeName& request) {
    Talk& group = GroupOf(user, request.id(), request.line());
    // The same rule as for creating: a group can't be without a name.
    Require<SCError_Group_Forbid_Name>(!request.name().empty());
    group.info.set_name(request.name());
    GroupChangeNameNotificationMessagePayload news;
    news.set_name(request.name());
    Append(group, user, GroupChangeName, news);
  });
  On<CSGroupUpdateExtra>([this](User& user, const CSGroupUpdateExtra& request) {
    Talk& group = GroupOf(user, request.id(), request.line());
    group.info.set_extra(request.extra());
    GroupUpdateExtraNotificationMessagePayload news;
    // The type of the update is only passed on in the message; the group keeps just the new extra.
    news.set_updatetype(request.updatetype());
    news.set_extra(request.extra());
    Append(group, user, GroupUpdateExtra, news);
  });
}

void Service::OfferNotices() {
  // These requests name no line; no two groups have the same id.
  auto groupOf = [this](User& user, const std::string& id) -> Talk& {
    auto found = std::ranges::find_if(
        talks_, [&](auto& entry) { return entry.second.name.type() == Group && entry.second.name.target() == id; });
    return GroupOf(user, id, found == talks_.end() ? 0 : found->second.name.line());
  };
  // Returns an iterator so that the caller can change or erase the notice; it holds only until the
  // list changes.
  auto noticeOf = [](Talk& group, const std::string& id) {
    auto found = std::ranges::find(group.notices, id, &GroupNotice::id);
    Require<SCError_Request_Error>(found != group.notices.end());
    return found;
  };
  // Goes to all members, including the one who made the change, but Notify leaves out those who
  // are offline.
  auto tell = [this](Talk& group, const GroupNotice& notice) {
    SCNoticeChg news;
    news.set_groupid(group.name.target());
    *news.mutable_chgnotice() = notice;
    for (auto& [id, member] : group.members) Notify(id, news);
  };

  // An empty noticeid asks for all notices. An unknown one gives an empty list, not a refusal.
  On<CSPullGroupNotice>([=](User& user, const CSPullGroupNotice& request) {
    SCPullGroupNotice reply;
    reply.set_groupid(request.groupid());
    for (const GroupNotice& notice : groupOf(user, request.groupid()).notices)
      if (request.noticeid().empty() || notice.id() == request.noticeid()) *reply.add_notices() = notice;
    return reply;
  });
  On<CSSendNotice>([=, this](User& user, const CSSendNotice& request) {
    Talk& group = groupOf(user, request.groupid());
    // Already part of the group while it is filled in; the reference stays good because nothing
    // else is added before the answer.
    GroupNotice& notice = group.notices.emplace_back();
    notice.set_id("n" + std::to_string(++lastId_));
    notice.set_timestamp(Stamp());
    notice.set_msg(request.noticemsg());
    tell(group, notice);
    SCSendNotice reply;
    reply.set_noticeid(notice.id());
    return reply;
  });
  On<CSLikeOp>([=](User& user, const CSLikeOp& request) {
    Talk& group = groupOf(user, request.groupid());
    GroupNotice& notice = *noticeOf(group, request.noticeid());
    auto& roles = *notice.mutable_likeroles();
    // Taken out first, so a second like doesn't count twice: A liking again turns A, B into B, A.
    // A like of 0 or less just takes the old one back.
    roles.erase(std::remove(roles.begin(), roles.end(), user.Id()), roles.end());
    if (request.like() > 0) notice.add_likeroles(user.Id());
    tell(group, notice);
    return SCLikeOp();
  });
  On<CSDelGroupNotice>([=](User& user, const CSDelGroupNotice& request) {
    Talk& group = groupOf(user, request.groupid());
    auto notice = noticeOf(group, request.noticeid());
    // The members learn of the removal from this mark, so it is set before they are told. The
    // notice is erased last, because tell still reads it and the iterator is invalid afterwards.
    notice->set_isdel(1);
    tell(group, *notice);
    group.notices.erase(notice);
    SCDelGroupNotice reply;
    reply.set_groupid(request.groupid());
    reply.set_noticeid(request.noticeid());
    return reply;
  });
}

}  // namespace sample::chat
