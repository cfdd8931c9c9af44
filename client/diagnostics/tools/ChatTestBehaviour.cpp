/*
 * Drives a chat client by hand, from connection to single operations. Awake opens the connection,
 * and the first Connected state makes OnStateChanged bind the buttons, create the client and log
 * in. A click builds an Actions object from references to the component and its client and runs
 * one method of the kAll table. Answers arrive later in callbacks, which print them or replace a
 * list in the component. Actions on groups, channels, friends, blocked users or requests pick from
 * those lists, so the matching ...Get action has to run first.
 */
#include "diagnostics/tools/ChatTestBehaviour.h"

#include "chat/contents/MessageKinds.h"
#include "host/base/Base64.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "messages/chat/MsgDef.h"
#include "protocol/worldmap/FieldVisitor.h"
#include "util/EnumValues.h"
#include "util/Logger.h"
#include "util/threads/MainThreadBehaviour.h"

namespace Tessaly::IM::Host {

REGISTER(ChatTestBehaviour);

namespace {

using Utils::Host::MainThreadBehaviour;
using Info = std::optional<Proto::ConversationInfo>;
using Infos = std::vector<Proto::ConversationInfo>;
// Shared by the lookups of groups, members, channels and users, so a change here alters them all.
constexpr auto kExpired = IMLogic::RemoteType::Expired;

template <class... Args>
void Log(std::string_view format, const Args&... args) {
  host::Console::Write(host::LogType::Log, Format(format, args...));
}

// A value without a name is shown by ToText instead, so an unknown code still reaches the log.
template <class Enum>
std::string Named(Enum value) {
  return NameOf(value) ? NameOf(value) : ToText(value);
}

// The closure holds its own copies of both strings, because it runs after the caller has returned.
// An empty detail picks the format without the colon.
IMLogic::Done Success(std::string title, std::string detail = {}) {
  return [=] { Log(detail.empty() ? "{0} SUCCESS" : "{0} SUCCESS: {1}", title, detail); };
}

// Prints the error code only; the message that comes with it is ignored.
IMLogic::FailedHandler Failure(std::string title) {
  return [=](Proto::MsgDef error, const Held<Proto::MessageBase>&) { Log("{0} FAILED: {1}", title, Named(error)); };
}

// The cast turns a negative index into a huge one, so -1 fails the same check as an index past the
// end, and an empty list fails for any index. The exception names the setting's list. The
// reference points into that list and is good only until the list is replaced.
template <class Item>
const Item& Chosen(const std::vector<Item>& list, int32_t index, const char* name) {
  if (size_t(index) >= list.size()) throw std::out_of_range(Format("[ChatTestBehaviour] {0} has no entry {1}", name, index));
  return list[size_t(index)];
}

// Puts "|" in front of an id once there is text before it: "a", "b" becomes "a|b", and an empty
// list gives an empty string.
template <class Ids>
std::string Joined(const Ids& ids) {
  std::string text;
  for (std::string_view id : ids) text.append(text.empty() ? "" : "|").append(id);
  return text;
}

// Null means either another kind of content or a payload that isn't set, so callers need one test
// for both. The pointer belongs to the message and must not outlive it.
template <class Content>
auto PayloadOf(const Msg::Message& message) {
  auto* content = dynamic_cast<const Content*>(message.Content.get());
  return content ? content->Payload.get() : nullptr;
}

// Writes one general line for each message, then a further line if its content is of a kind
// handled below. Conversation and Content must be set; only the payload may be absent. A new kind
// of notification needs its own test here, or just its general line appears.
void Print(const IMLogic::Messages& messages) {
  using namespace Msg::GroupNotification;
  for (const Msg::Message& message : messages) {
    const Proto::Conversation& conv = *message.Conversation;
    Log("CONV: {0} {1} {2} SENDER: {3} PAYLOAD: {4} {5}", conv.Target(), Named(conv.Type()), conv.Line(), message.Sender,
        Named(message.Content->Type()), message.Payload ? DumpText(*message.Payload) : "");
    if (auto* text = dynamic_cast<const Msg::TextMessageContent*>(message.Content.get())) Log("{0}", text->Content);
    if (auto* made = PayloadOf<GroupCreateNotificationMessageContent>(message))
      Log("GROUP_NAME: {0} GROUP_MEMBERS: {1}", made->Name(), Joined(made->MemberIdsList()));
    if (auto* added = PayloadOf<GroupAddMemberNotificationMessageContent>(message))
      Log("GROUP_MEMBERS: {0}", Joined(added->MemberIdsList()));
    if (auto* kicked = PayloadOf<GroupKickMemberNotificationMessageContent>(message))
      Log("GROUP_MEMBERS: {0}", Joined(kicked->MemberIdsList()));
    if (auto* moved = PayloadOf<GroupTransferNotificationMessageContent>(message)) Log("GROUP_NEW_OWNER: {0}", moved->NewOwner());
    if (auto* updated = PayloadOf<GroupUpdateMemberNotificationMessageContent>(message))
      Log("GROUP_UPDATE_MEMBER_COUNT: {0}", updated->UpdatesList().size());
  }
}

// Without a conversation or a last message this is 0, which MessagesGet and MessageDelete then
// pass on as the index.
int64_t LastIndex(const Info& info) { return info && info->LastMessage ? info->LastMessage->Index : 0; }

// Copies the target and line out of each answer, so the kept entries don't depend on the answer's
// objects.
std::vector<ChatTestBehaviour::ConvInfo> Listed(const Infos& infos) {
  std::vector<ChatTestBehaviour::ConvInfo> list;
  for (const auto& info : infos) list.push_back({std::string(info.Conversation->Target()), info.Conversation->Line()});
  return list;
}

}  // namespace

// Only two references: an answer that needs them takes a copy.
struct ChatTestBehaviour::Actions {
  // The methods are const, yet they can fill the component's lists, since const doesn't reach
  // through a reference. A copied Actions still refers to the same component and client, so both
  // must be alive when an answer uses them.
  ChatTestBehaviour& test;
  IMLogic& chat;

  // This and the pickers below read the index at the moment of the call and throw out_of_range
  // through Chosen if the entry isn't there.
  const std::string& UserForTest() const { return Chosen(test._UserInfos, test.UserForTestIndex, "_UserInfos").UserId; }
  const ConvInfo& Group() const { return Chosen(test.Groups, test.GroupIndex, "Groups"); }
  const ConvInfo& Channel() const { return Chosen(test.Channels, test.ChannelIndex, "Channels"); }
  const std::string& Friend() const { return Chosen(test.FriendList, test.FriendIndex, "FriendList"); }
  const std::string& Black() const { return Chosen(test.BlackList, test.BlackListIndex, "BlackList"); }
  const std::string& Requester() const { return Chosen(test.FriendRequests, test.FriendRequestIndex, "FriendRequests").Id; }
  // The order matters: SendMeMsg wins over ConvType. Types other than Channel and Group end up as
  // a single chat with the test user. With the default settings that is entry 1 of _UserInfos, and
  // with SendMeMsg the logged-in user.
  IMLogic::Conv GetConv() const {
    if (test.SendMeMsg) return {Proto::Single, test.userId_};
    if (test.ConvType == Proto::Channel) return {Proto::Channel, Channel().Id, Channel().Line};
    if (test.ConvType == Proto::Group) return {Proto::Group, Group().Id, Group().Line};
    return {Proto::Single, UserForTest()};
  }

  // Replaces the whole list but leaves GroupIndex alone, so the same index may mean another group
  // afterwards, or none.
  void GroupsGet() const {
    chat.GetConversationInfos(Proto::Group, [*this](const Infos& infos) { test.Groups = Listed(infos); });
  }
  // Success prints no SUCCESS line; the new group's id goes to ShowGroup, which prints the group
  // itself.
  void GroupCreate() const {
    chat.GroupCreate(
        0, "GROUP TEST 001", {UserForTest()}, [*this](const std::string& id) { ShowGroup(id); }, Failure("GROUP CREATE"));
  }
  // The kept list doesn't hold a newly created group yet, so it is fetched again first. The
  // members are asked for inside the group's answer, which puts their lines after the group's. The
  // id is captured by copy, as the parameter is only a reference and may be gone by then.
  void ShowGroup(const std::string& id) const {
    GroupsGet();
    chat.GetGroupInfo(id, 0, kExpired, [*this, id](const Held<Proto::GroupInfo>& group) {
      // No group means no output and no request for members.
      if (!group) return;
      Log("GROUP: {0} {1}{2} {3} {4}", group->Name(), id, group->Owner(),
          group->HasExtra() ? host::ToBase64(group->Extra()) : "<NULL>", group->MemberVersion());
      chat.GetGroupMembers(id, 0, kExpired, [](const HeldVector<Proto::GroupMember>& members) {
        for (const auto& member : members) Log("MEMBER: {0} {1}", member->Id(), member->HasExtra() ? member->Extra() : "<NULL>");
      });
    });
  }
  // Works on a group of the fetched list, so it can't join one that GroupsGet hasn't returned.
  void GroupJoin() const { chat.GroupJoin(Group().Id, Group().Line, Success("GROUP JOIN"), Failure("GROUP JOIN")); }
  void GroupDismiss() const { chat.GroupDismiss(Group().Id, Group().Line, Success("GROUP DISMISS"), Failure("GROUP DISMISS")); }
  void GroupQuit() const { chat.GroupQuit(Group().Id, Group().Line, Success("GROUP QUIT"), Failure("GROUP QUIT")); }
  // The user's id is copied into the success text at the click, so the log names the right user
  // even if UserForTestIndex changes before the answer.
  void GroupAddMember() const {
    chat.GroupAddMember(Group().Id, Group().Line, {UserForTest()}, Success("GROUP ADD MEMBER", UserForTest()),
                        Failure("GROUP ADD MEMBER"));
  }
  void GroupKickMember() const {
    chat.GroupKickMember(Group().Id, Group().Line, {UserForTest()}, Success("GROUP KICK MEMBER", UserForTest()),
                         Failure("GROUP KICK MEMBER"));
  }
  void GroupTransfer() const {
    chat.GroupTransfer(Group().Id, Group().Line, UserForTest(), Success("GROUP TRANSFER", UserForTest()),
                       Failure("GROUP TRANSFER"));
  }
  // Counts up in the member's extra data.
  void GroupUpdateMember() const {
    // Reads the member first and writes it back in the answer. The group is copied at the click,
    // because the list or GroupIndex may change in between and the update must go to the group
    // that was read.
    chat.GetGroupMember(
        Group().Id, Group().Line, UserForTest(), kExpired, [*this, group = Group()](const Held<Proto::GroupMember>& found) {
          if (!found) return Log("GROUP UPDATE MEMBER FAILED: no such member");
          std::string before(found->Extra());
          // Empty becomes "0", "4" becomes "5", and text that is no number becomes -1 + 1 = "0".
          // Adding in 64 bits keeps 2147483647 + 1 from overflowing.
          std::string after = before.empty() ? "0" : ToText(int64_t(host::ParseNumber<int32_t>(before).value_or(-1)) + 1);
          // The change is made to a clone, so the member that was found keeps its old data.
          auto member = found->Clone();
          auto update = Proto::GroupMemberUpdate::New();
          member->Extra(after);
          update->UpdateType(0);
          update->Member(member);
          chat.GroupUpdateMember(group.Id, group.Line, {update},
                                 Success("GROUP UPDATE MEMBER", Format("{0} {1} => {2}", found->Id(), before, after)),
                                 Failure("GROUP UPDATE MEMBER"));
        });
  }
  void ChannelsGet() const {
    // The assignment yields test.Channels itself, so the loop walks the stored list and sends one
    // request for each channel in it. Channels that come back null are left out of the log.
    chat.GetConversationInfos(Proto::Channel, [*this](const Infos& infos) {
      for (const ConvInfo& listed : test.Channels = Listed(infos))
        chat.GetChannelInfo(listed.Id, listed.Line, kExpired, [](const Held<Proto::ChannelInfo>& channel) {
          if (channel) Log("CHANNEL: {0} {1}", channel->Name(), channel->Id());
        });
    });
  }

  // Logs a line even for a user who isn't found, with "<UNKNOWN>" and version -1.
  void UserGet() const {
    chat.GetUserInfo(UserForTest(), kExpired, [](const Held<Proto::UserInfo>& user) {
      Log("USER: {0} {1}", user ? user->Id() : "<UNKNOWN>", user ? user->Version() : -1);
    });
  }
  // Only fills the list that Friend() picks from; nothing is logged.
  void FriendsGet() const {
    chat.GetFriendList([*this](const IMLogic::Ids& ids) { test.FriendList = ids; });
  }
  // The kept FriendList isn't touched, so the removed friend stays in it until FriendsGet runs
  // again.
  void FriendRemove() const { chat.FriendRemove(Friend(), Success("FRIEND REMOVE"), Failure("FRIEND REMOVE")); }
  void BlackListGet() const {
    chat.GetBlackList([*this](const IMLogic::Ids& ids) { test.BlackList = ids; });
  }
  // Adding takes the test user, while removing takes an entry of the fetched black list. Both go
  // through one call, told apart by its flag.
  void BlackListAdd() const { chat.BlackListModify(UserForTest(), true, Success("BLACK LIST ADD"), Failure("BLACK LIST ADD")); }
  void BlackListRemove() const { chat.BlackListModify(Black(), false, Success("BLACK LIST REMOVE"), Failure("BLACK LIST REMOVE")); }
  void FriendRequestsGet() const {
    chat.GetFriendRequests(true, [*this](const std::vector<Proto::FriendRequestInfo>& requests) {
      // Entries are appended below, so the old ones must go first or a second fetch would double
      // them.
      test.FriendRequests.clear();
      // Direction is tested as a bit mask. The values are given by position and must follow the
      // order of the fields in FriendRequest.
      for (const auto& r : requests)
        test.FriendRequests.push_back({r.Id, bool(r.Direction & Proto::Incoming), r.Reason, r.State, r.Unread, r.Timestamp});
    });
  }
  void FriendRequestSend() const {
    chat.FriendRequestSend(UserForTest(), "TEST FRIEND REQUEST SEND", Success("FRIEND REQUEST SEND"),
                           Failure("FRIEND REQUEST SEND"));
  }
  void FriendRequestAccept() const {
    chat.FriendRequestAccept(Requester(), Success("FRIEND REQUEST ACCEPT"), Failure("FRIEND REQUEST ACCEPT"));
  }
  void FriendRequestReject() const {
    chat.FriendRequestReject(Requester(), "TEST FRIEND REQUEST REJECT", Success("FRIEND REQUEST REJECT"),
                             Failure("FRIEND REQUEST REJECT"));
  }

  // Only a failure is reported, and through the chat library's logger. The text names ConvType
  // even when SendMeMsg sends the message to the user's own single chat.
  void MessageSend() const {
    chat.SendMessage(
        GetConv(), Msg::TextMessageContent("TEST " + Named(test.ConvType)), false, {}, {},
        [](Proto::MsgDef error, const Held<Proto::MessageBase>&) { Utils::Logger::Error("MSG SEND FAILED: " + Named(error)); });
  }
  // Takes two requests: the conversation gives the index of its last message, and the messages are
  // read from there. GetBeforeMsg and MsgCount are read when the first answer arrives, not at the
  // click.
  void MessagesGet() const {
    chat.GetConversationInfo(
        GetConv(), [*this](const Info& info) { chat.GetMessages(LastIndex(info), test.GetBeforeMsg, test.MsgCount, &Print); });
  }
  // Unlike MessagesGet, this needs the version and id of a real last message, so an empty
  // conversation ends here with a log line.
  void MessagesLoad() const {
    chat.GetConversationInfo(GetConv(), [*this](const Info& info) {
      if (!info || !info->LastMessage) return Log("MSG LOAD FAILED: no last message");
      chat.LoadMessages(info->LastMessage->Version, info->LastMessage->Id, info->Conversation, test.MsgCount,
                        [](const IMLogic::Messages& messages) {
                          Log("MSG LOAD COUNT={0}", messages.size());
                          Print(messages);
                        });
    });
  }
  // Deletes the last message of the chosen conversation, whose index has to be looked up first.
  void MessageDelete() const {
    chat.GetConversationInfo(GetConv(),
                             [*this](const Info& info) { chat.MessageDelete(LastIndex(info), [] { Log("MSG DELETED"); }); });
  }
  // An unknown conversation prints nothing. The last message goes through Print as a list of one.
  void ConversationInfoGet() const {
    chat.GetConversationInfo(GetConv(), [](const Info& info) {
      if (!info) return;
      Log("CONV: head={0} timestamp={1} state={2} unread={3} mentioned={4} mentionedAll={5}", info->HeadMessageVersion,
          info->Timestamp, ::Utils::EnumName(info->State), info->Unread.Unread, info->Unread.Mentioned, info->Unread.MentionedAll);
      if (info->LastMessage) Print({*info->LastMessage});
    });
  }
  void ConversationInfoRemove() const { chat.ConversaionInfoRemove(GetConv(), Success("CONV REMOVE"), Failure("CONV REMOVE")); }
  void ConversationInfoUnreadClear() const {
    chat.ConversationInfoUnreadClear(GetConv(), Success("CONV UNREAD CLEAR"), Failure("CONV UNREAD CLEAR"));
  }

// Makes the name and the method pointer from one word, so a button's key can't differ from the
// method it runs.
#define ACTION(name) {#name, &Actions::name}
  // A new action has to be listed here to get a button. The order is the one in which ActionNames
  // and Fields go through them. The names serve as field names too, so renaming a method also
  // renames its field.
  static constexpr std::pair<const char*, void (Actions::*)() const> kAll[] = {ACTION(GroupsGet),
                                                                               ACTION(GroupCreate),
                                                                               ACTION(GroupJoin),
                                                                               ACTION(GroupAddMember),
                                                                               ACTION(GroupDismiss),
                                                                               ACTION(GroupQuit),
                                                                               ACTION(GroupKickMember),
                                                                               ACTION(GroupTransfer),
                                                                               ACTION(GroupUpdateMember),
                                                                               ACTION(ChannelsGet),
                                                                               ACTION(UserGet),
                                                                               ACTION(FriendsGet),
                                                                               ACTION(FriendRemove),
                                                                               ACTION(BlackListGet),
                                                                               ACTION(BlackListAdd),
                                                                               ACTION(BlackListRemove),
                                                                               ACTION(FriendRequestsGet),
                                                                               ACTION(FriendRequestSend),
                                                                               ACTION(FriendRequestAccept),
                                                                               ACTION(FriendRequestReject),
                                                                               ACTION(MessageSend),
                                                                               ACTION(MessagesGet),
                                                                               ACTION(MessagesLoad),
                                                                               ACTION(MessageDelete),
                                                                               ACTION(ConversationInfoGet),
                                                                               ACTION(ConversationInfoRemove),
                                                                               ACTION(ConversationInfoUnreadClear)};
#undef ACTION
};

// Actions is private, so this is how other code learns the valid keys of Buttons.
std::vector<std::string> ChatTestBehaviour::ActionNames() {
  std::vector<std::string> names;
  for (auto [name, action] : Actions::kAll) names.emplace_back(name);
  return names;
}

void ChatTestBehaviour::UserInfo::Fields(host::FieldList& f) {
  f("UserId", UserId);
  f("Token", Token);
}

// State, Status and the fetched lists are left out, as they are filled only while running.
void ChatTestBehaviour::Fields(host::FieldList& f) {
  f("Host", Host);
  f("Port", Port);
  f("PreferIPV4", PreferIPV4);
  f("DeviceId", DeviceId);
  f("_UserInfos", _UserInfos);
  f("UserIndex", UserIndex);
  f("UserForTestIndex", UserForTestIndex);
  f("GroupIndex", GroupIndex);
  f("ChannelIndex", ChannelIndex);
  f("FriendIndex", FriendIndex);
  f("BlackListIndex", BlackListIndex);
  f("FriendRequestIndex", FriendRequestIndex);
  f("ConvType", ConvType);
  f("SendMeMsg", SendMeMsg);
  f("GetBeforeMsg", GetBeforeMsg);
  f("MsgCount", MsgCount);
  // Looking up by [] creates an empty entry where there is none, so each action has a button
  // reference to hand over.
  for (auto [name, action] : Actions::kAll) f(name, Buttons[name]);
}

void ChatTestBehaviour::Awake() {
  // It also leads the chat library's log to the console.
  auto* mainThread = gameObject()->AddComponent<MainThreadBehaviour>();
  // A bad UserIndex throws here, before any connection is opened.
  const UserInfo& user = Chosen(_UserInfos, UserIndex, "_UserInfos");
  // Kept for the later login and for GetConv; changing UserIndex after this has no effect.
  userId_ = user.UserId;
  // The state handler and both registrations come before Connect, so that no early change of state
  // is missed.
  connection_.OnStateChangedHandler.Add({this, &ChatTestBehaviour::OnStateChanged});
  mainThread->Register(&connection_);
  mainThread->Register(&events_);
  // The network object is given the address of connection_, which is declared before _Net and so
  // is destroyed after it.
  _Net.emplace(&connection_, Net::NetLogicConfig::Create(Net::NetBaseConfig::Create(Net::TcpConfig::Create())));
  _Net->Connect(Host, Port, PreferIPV4, userId_, user.Token, DeviceId);
}

// Each change is stored in State, but setup happens only on the first Connected. After a reconnect
// _Logic is already there; without that test each button would run its action twice and the client
// would be replaced.
void ChatTestBehaviour::OnStateChanged(Net::NetState state) {
  State = state;
  if (state != Net::NetState::Connected || _Logic) return;
  // Actions without a button are skipped. The lambda looks up _Logic at the click, so binding
  // before the client exists is fine as long as no click comes before the end of this method.
  for (const auto& action : Actions::kAll)
    if (host::Button* button = Buttons[action.first])
      button->OnClick += {this, [this, action] { (Actions{*this, *_Logic}.*action.second)(); }};
  // The event handlers are added before Login, so the first status and messages reach them.
  events_.OnStatusChangedHandler.Add({this, [this](IMStatus status) { Status = status; }});
  events_.OnReceiveMessageHandler.Add([](const Proto::ConversationInfo&, const IMLogic::Messages& messages, bool more) {
    Log("ON RECV MSG: {0} {1}", messages.size(), more);
    Print(messages);
  });
  std::string folder = std::filesystem::absolute(host::Folders::TemporaryCache() + "/tessaly/im");
  // Creates missing parent folders too, and does nothing if the folder is there already.
  std::filesystem::create_directories(folder);
  _Logic.emplace(*_Net, 0, events_, folder, userId_).Login();
}

// The client was built on *_Net, so it has to go first. Resetting an empty optional does nothing,
// which covers a component that never connected.
void ChatTestBehaviour::OnDestroy() {
  _Logic.reset();
  _Net.reset();
}

}  // namespace Tessaly::IM::Host
