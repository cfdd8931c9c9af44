#pragma once
// What the chat service knows and does, all in memory and without the network. A handler answers one request of one user,
// or throws a Refusal before it changes anything.
#include <chat/errors.pb.h>
#include <chat/mail.pb.h>
#include <chat/messages.pb.h>
#include <chat/people.pb.h>
#include <options.pb.h>

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace sample::chat {

using namespace wire::Tessaly::IM::Proto;

std::string Big(int64_t number, int bytes = 4);
int32_t Number(std::string_view bytes);  // of the first four

// A message as it travels: its id, then its fields.
std::string Body(const google::protobuf::Message& message);

struct Refusal {
  std::string body;
};
template <class Error>
void Require(bool holds) {
  if (!holds) throw Refusal{Body(Error())};
}

// A conversation with its history. Of a single one there is one for both sides.
struct Talk {
  struct Reader {
    int64_t read = 0;
    int64_t removed = 0;    // he wants nothing up to this version
    bool notified = false;  // and hasn't pulled since
  };

  // As that member names it.
  Conversation NameFor(const std::string& user) const;
  int64_t Head() const { return int64_t(messages.size()); }
  Message* Find(int64_t id);

  Conversation name;
  std::map<std::string, GroupMember> members;
  std::map<std::string, Reader> readers;
  std::vector<Message> messages;  // the version is the position + 1
  int64_t timestamp = 0;
  std::map<int64_t, std::map<std::string, int>> votes;  // by message and user: 1 or -1

  GroupInfo info;  // of groups and channels
  bool dismissed = false;
  std::vector<GroupNotice> notices;
};

struct Letter {
  Mail header;
  MailPayload payload;
  std::vector<std::pair<std::string, int64_t>> copies;  // of a sent one: who got it under which id
};

struct MailBox {
  int64_t lastId = 0;
  std::map<int64_t, Letter> letters;
};

struct User {
  const std::string& Id() const { return info.id(); }

  UserInfo info;
  bool online = false;
  std::map<std::string, std::string> friends;  // with their remark names
  std::map<std::string, FriendRequest> requests;
  std::set<std::string> blocked;
  std::vector<CollectionMsg> collections;
  std::map<MailBoxType, MailBox> boxes;
  std::map<std::string, int64_t> contacts;  // whom he last mailed when
};

class Service {
 public:
  struct Answer {
    bool refused;
    std::string body;
  };
  using Notifications = std::vector<std::pair<std::string, std::string>>;  // user, body

  // `cluster` tells clients whether their stores are of this run.
  Service(const std::vector<std::string>& userIds, std::string cluster);

  Answer Handle(const std::string& userId, std::string_view body);
  // What the requests since the last call have for those who are logged in.
  Notifications TakeNotifications() { return std::exchange(notifications_, {}); }
  void Gone(const std::string& userId) { users_.at(userId).online = false; }

 private:
  template <class Request, class Handler>
  void On(Handler handler) {
    handlers_[int32_t(Request::descriptor()->options().GetExtension(wire::msg).id())] = [handler](User& user,
                                                                                                  std::string_view fields) {
      Request request;
      Require<SCError_Request_Error>(request.ParseFromArray(fields.data(), int(fields.size())));
      if constexpr (std::is_void_v<decltype(handler(user, request))>) {
        handler(user, request);
        return Body(SCEmpty());
      } else {
        return Body(handler(user, request));
      }
    };
  }
  void OfferLogin();
  void OfferUsers();
  void OfferFriends();
  void OfferMessages();
  void OfferVotes();
  void OfferGroups();
  void OfferNotices();
  void OfferMail();
  void OpenWorld();

  // Milliseconds, never the same twice: clients sort by them.
  int64_t Stamp();
  User& Other(const std::string& id);
  void Notify(const std::string& user, const google::protobuf::Message& message);

  // A conversation that the user is a member of.
  Talk& TalkOf(const User& user, const Conversation& name);
  Talk& Room(ConversationType type, const std::string& id, int32_t line);
  Talk& GroupOf(const User& user, const std::string& id, int32_t line, bool asOwner = false);
  const Message& Append(Talk& talk, const User& sender, MessagePayload payload);
  void Append(Talk& talk, const User& sender, MessageContentType type, const google::protobuf::Message& record = SCEmpty());
  void NotifyOf(Talk& talk, const std::string& user);

  void Admit(Talk& group, const std::vector<std::string>& ids);
  void Dismiss(Talk& group, const std::string& id);
  int64_t Deliver(User& to, MailBoxType box, Letter letter);

  const std::string cluster_;
  std::map<int32_t, std::function<std::string(User&, std::string_view)>> handlers_;
  std::map<std::string, User> users_;
  std::map<std::tuple<ConversationType, int32_t, std::string>, Talk> talks_;
  Notifications notifications_;
  int64_t lastStamp_ = 0, lastId_ = 0;
};

}  // namespace sample::chat
