// Requests and their answers; the login, users and friends.
#include "sample/server/chat/Service.h"

#include "sample/server/ServerLife.h"

namespace sample::chat {

// Highest byte first: bytes is already lowered when the shift uses it, so for four bytes the
// shifts are 24, 16, 8 and 0. Big(258) gives the bytes 0, 0, 1, 2.
std::string Big(int64_t number, int bytes) {
  std::string text;
  while (bytes-- > 0) text += char(number >> (8 * bytes));
  return text;
}

// The reverse of Big for four bytes: 0, 0, 1, 2 gives 1 * 256 + 2 = 258. Fewer bytes give a number
// too, so a caller has to check the length himself.
int32_t Number(std::string_view bytes) {
  uint32_t number = 0;
  // Without the cast a byte above 127 could be sign-extended and overwrite the bits already
  // gathered.
  for (char byte : bytes.substr(0, 4)) number = number << 8 | uint8_t(byte);
  return int32_t(number);
}

// The id comes from the option on the message's descriptor, so there is no table to keep up. It
// takes four bytes, which Handle cuts off again. Partial serializing lets a message through even
// if required fields are unset.
std::string Body(const google::protobuf::Message& message) {
  return Big(message.GetDescriptor()->options().GetExtension(wire::msg).id()) + message.SerializePartialAsString();
}

Service::Service(const std::vector<std::string>& userIds, std::string cluster) : cluster_(std::move(cluster)) {
  constexpr const char* names[] = {"Rowan", "Brenna", "Cedric", "Dara"};
  // Users beyond the list of names are called by their id.
  for (size_t i = 0; i < userIds.size(); ++i) {
    UserInfo& info = users_[userIds[i]].info;
    info.set_id(userIds[i]);
    info.set_name(i < std::size(names) ? names[i] : userIds[i]);
    info.set_version(Stamp());
  }
  // Each of these fills handlers_ for its own kind of request. OpenWorld comes after the users
  // exist, because it makes them members and lets two of them speak.
  OfferLogin();
  OfferUsers();
  OfferFriends();
  OfferMessages();
  OfferVotes();
  OfferGroups();
  OfferNotices();
  OfferMail();
  OpenWorld();
}

// Looks up the handler by the leading id and gives it the remaining bytes. Only a Refusal becomes
// an answer; other exceptions, such as the one from at() for an unknown userId, go on to the
// caller.
Service::Answer Service::Handle(const std::string& userId, std::string_view body) {
  try {
    auto handler = handlers_.find(Number(body));
    // A body under four bytes may still yield a number with a handler, so the length is checked as
    // well, and before substr(4) needs it.
    Require<SCError_Request_Error>(body.size() >= 4 && handler != handlers_.end());
    return {false, handler->second(users_.at(userId), body.substr(4))};
  } catch (const Refusal& refusal) {
    return {true, refusal.body};
  }
}

// Takes the clock, or one more than the last stamp if the clock hasn't passed it. Two calls within
// millisecond 5000 give 5000 and 5001.
int64_t Service::Stamp() { return lastStamp_ = std::max(lastStamp_ + 1, int64_t(ServerLife::Now() * 1000)); }

// For ids that come out of a request: an unknown one turns into a refusal instead of an exception
// that Handle doesn't catch.
User& Service::Other(const std::string& id) {
  Require<SCError_Player_Empty>(users_.contains(id));
  return users_.at(id);
}

// Dropped, not kept, for a user who is offline. The message is serialized here, so later changes
// to it don't reach the queue.
void Service::Notify(const std::string& user, const google::protobuf::Message& message) {
  if (users_.at(user).online) notifications_.emplace_back(user, Body(message));
}

void Service::OfferLogin() {
  On<CSLogin>([this](User& user, const CSLogin&) {
    // Set before the loop below, since Notify queues nothing for a user who is offline.
    user.online = true;
    SCLogin reply;
    *reply.mutable_self() = user.info;
    reply.set_cluster(cluster_);
    reply.set_dbversion(1);
    for (auto& [key, talk] : talks_) {
      // What he was told and never pulled may be older than all that his login asks for.
      if (std::exchange(talk.readers[user.Id()].notified, false)) NotifyOf(talk, user.Id());
      // Single conversations aren't joined, and a dismissed group keeps its members, so both have
      // to be left out here.
      if (talk.name.type() != Single && !talk.dismissed && talk.members.contains(user.Id())) *reply.add_joins() = talk.name;
    }
    return reply;
  });
  On<CSLogout>([](User& user, const CSLogout&) { user.online = false; });
  On<CSServerTimestamp>([this](User&, const CSServerTimestamp&) {
    SCServerTimestamp reply;
    // Uses up a stamp, so the answer is later than those given out before.
    reply.set_timestamp(Stamp());
    return reply;
  });
}

void Service::OfferUsers() {
  On<CSPullUser>([this](User&, const CSPullUser& request) {
    SCPullUser reply;
    *reply.mutable_info() = Other(request.id()).info;
    return reply;
  });
  On<CSUserSearch>([this](User&, const CSUserSearch& request) {
    SCUserSearch reply;
    // By name a part is enough, and case matters: "a" finds Rowan, Brenna and Dara but not Cedric.
    // An empty key finds everybody. Any other type needs the exact id.
    for (auto& [id, other] : users_)
      if (request.type() == Name ? other.info.name().find(request.key()) != std::string::npos : id == request.key())
        *reply.add_infos() = other.info;
    return reply;
  });
  // Changes only what the request carries. Extras are replaced as a whole, and an empty set of
  // them means no change, so they can't be cleared this way. The user himself is told the new
  // version.
  On<CSMyInfoModify>([this](User& user, const CSMyInfoModify& request) {
    const UserInfo& changed = request.info();
    if (changed.has_name()) user.info.set_name(changed.name());
    if (changed.has_msgextra()) user.info.set_msgextra(changed.msgextra());
    if (changed.extras_size() > 0) *user.info.mutable_extras() = changed.extras();
    user.info.set_version(Stamp());
    SCNMyInfoUpdated news;
    news.set_version(user.info.version());
    Notify(user.Id(), news);
  });

  On<CSPullCollections>([](User& user, const CSPullCollections&) {
    SCPullCollections reply;
    reply.mutable_colmsgs()->Add(user.collections.begin(), user.collections.end());
    return reply;
  });
  On<CSCollectMsg>([this](User& user, const CSCollectMsg& request) {
    // A second message under the same collectid is refused, which keeps ids unique for the
    // cancelling below.
    Require<SCError_Request_Error>(std::ranges::count(user.collections, request.collectid(), &CollectionMsg::id) == 0);
    CollectionMsg& kept = user.collections.emplace_back();
    kept.set_id(request.collectid());
    kept.set_timestamp(Stamp());
    kept.set_msg(request.collectionmsg());
    SCCollectMsg reply;
    *reply.mutable_colmsgs() = kept;
    return reply;
  });
  On<CSCancelCollectMsg>([](User& user, const CSCancelCollectMsg& request) {
    // An id that isn't there is no error; the answer is the same.
    std::erase_if(user.collections, [&](const CollectionMsg& kept) { return kept.id() == request.cancelcolid(); });
    SCCancelCollectMsg reply;
    reply.set_cancelcolid(request.cancelcolid());
    return reply;
  });
}

void Service::OfferFriends() {
  On<CSPullFriendList>([](User& user, const CSPullFriendList&) {
    SCPullFriendList reply;
    for (auto& [id, remark] : user.friends) {
      reply.add_ids(id);
      // Each friend is in ids, but only those with a remark are in remarknames.
      if (remark.empty()) continue;
      FriendRemarkName& named = *reply.add_remarknames();
      named.set_id(id);
      named.set_remarkname(remark);
    }
    return reply;
  });
  On<CSFriendRemove>([this](User& user, const CSFriendRemove& request) {
    // erase returns 0 for somebody who is no friend, and that is refused before the other side is
    // touched.
    Require<SCError_Player_Empty>(user.friends.erase(request.id()));
    Other(request.id()).friends.erase(user.Id());
    SCNFriendListUpdated news;
    news.set_id(user.Id());
    news.set_add(false);
    Notify(request.id(), news);
  });
  On<CSRemarkFriendName>([](User& user, const CSRemarkFriendName& request) {
    // Has to come first, as the brackets below would otherwise make a friend of any id.
    Require<SCError_Player_Empty>(user.friends.contains(request.id()));
    SCRemarkFriendName reply;
    reply.set_id(request.id());
    reply.set_remarkname(user.friends[request.id()] = request.remarkname());
    return reply;
  });

  On<CSPullFriendRequest>([](User& user, const CSPullFriendRequest&) {
    SCPullFriendRequest reply;
    for (auto& [id, request] : user.requests) *reply.add_requests() = request;
    return reply;
  });
  // A rejected record stays in the map for pulling but no longer counts as waiting, so a new
  // request may follow it. Directions are compared as bits, which lets one record count both ways.
  auto waiting = [](User& user, const std::string& id, FriendRequestDirection direction) {
    auto found = user.requests.find(id);
    return found != user.requests.end() && !found->second.reject() && (found->second.direction() & direction);
  };
  auto response = [](int64_t timestamp) {
    SCFriendRequestResponse reply;
    reply.set_timestamp(timestamp);
    return reply;
  };
  // Both users keep a record under the other's id. If A asks B, A holds Outgoing and B holds
  // Incoming; if B then asks A as well, both records become Both, and either of them can accept.
  On<CSFriendRequestSend>([=, this](User& user, const CSFriendRequestSend& request) {
    User& other = Other(request.id());
    Require<SCError_Request_Error>(&other != &user && !user.friends.contains(other.Id()));
    Require<SCError_Black_In>(!other.blocked.contains(user.Id()));
    Require<SCError_Friend_Request_Had>(!waiting(user, other.Id(), Outgoing));
    bool both = waiting(user, other.Id(), Incoming);
    FriendRequest record;
    record.set_reason(request.reason());
    record.set_timestamp(Stamp());
    record.set_id(other.Id());
    record.set_direction(both ? Both : Outgoing);
    user.requests[other.Id()] = record;
    // The same record is turned round for the other side, keeping its reason and timestamp.
    record.set_id(user.Id());
    record.set_direction(both ? Both : Incoming);
    SCNFriendRequestReceived news;
    *news.mutable_request() = other.requests[user.Id()] = record;
    Notify(other.Id(), news);
    return response(record.timestamp());
  });
  On<CSFriendRequestAccept>([=, this](User& user, const CSFriendRequestAccept& request) {
    // The only check needed: requests hold just ids that Other has let through, so nothing after
    // this line refuses because of the id.
    Require<SCError_Friend_Request_Empty>(waiting(user, request.id(), Incoming));
    User& other = Other(request.id());
    user.requests.erase(other.Id());
    other.requests.erase(user.Id());
    // The brackets alone create the entry, with an empty remark name.
    user.friends[other.Id()];
    other.friends[user.Id()];
    SCNFriendRequestAccepted news;
    news.set_id(user.Id());
    news.set_timestamp(Stamp());
    Notify(other.Id(), news);
    // The new friendship also leaves a message in the conversation of the two, with the accepting
    // user as its sender.
    Conversation name;
    name.set_target(other.Id());
    MessagePayload payload;
    payload.set_type(FriendAdd);
    payload.set_flag(PersistCount);
    Append(TalkOf(user, name), user, payload);
    return response(news.timestamp());
  });
  On<CSFriendRequestReject>([=, this](User& user, const CSFriendRequestReject& request) {
    Require<SCError_Friend_Request_Empty>(waiting(user, request.id(), Incoming));
    SCNFriendRequestRejected news;
    news.set_id(user.Id());
    news.set_reason(request.reason());
    news.set_timestamp(Stamp());
    // Both records are kept and marked, and the reason and time of the rejection replace those of
    // the request. After this, waiting finds neither.
    for (FriendRequest* record : {&user.requests[request.id()], &Other(request.id()).requests[user.Id()]}) {
      record->set_reject(true);
      record->set_reason(news.reason());
      record->set_timestamp(news.timestamp());
    }
    Notify(request.id(), news);
    return response(news.timestamp());
  });

  On<CSPullBlackList>([](User& user, const CSPullBlackList&) {
    SCPullBlackList reply;
    for (const std::string& id : user.blocked) reply.add_ids(id);
    return reply;
  });
  On<CSBlackListModify>([this](User& user, const CSBlackListModify& request) {
    // Adding needs a known user, while removing an id that isn't blocked does nothing. Friendships
    // and waiting requests stay as they are; the list is consulted when the blocked user sends a
    // friend request.
    if (request.add()) user.blocked.insert(Other(request.id()).Id());
    else user.blocked.erase(request.id());
  });
}

}  // namespace sample::chat
