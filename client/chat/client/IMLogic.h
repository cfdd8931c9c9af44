#pragma once
// One user's chat and mail. Operations copy their arguments and return at once; handlers and events run on the main
// thread, through the IMHandler. Every handler may be left out; one without results that several operations share runs
// once for all that end in the same frame. Connection and IMHandler must outlive this.
//
//   IMLogic chat(net, 0, handler, folder, userId);
//   chat.Login();
//   chat.SendMessage({Proto::Single, friendId}, Msg::TextMessageContent("Hello"), false, prepared, sent, failed);
//
// The store opens with the first login. Until then reads find nothing, local changes do nothing, and whatever needs the
// service fails with CCError_Net_Invalid, as it does whenever the client isn't logged in.
#include <atomic>
#include <condition_variable>
#include <thread>
#include <unordered_map>

#include "chat/client/IMHandler.h"
#include "chat/contents/Mail.h"
#include "chat/proto/ConversationFilter.h"
#include "net/side/Link.h"
#include "util/Loans.h"

namespace Tessaly::Net {
class NetLogic;
enum class NetResponseErrorType : int32_t;
enum class NetState : int32_t;
}  // namespace Tessaly::Net

namespace Tessaly::IM::DB {
class DBLogic;
}

namespace Tessaly::IM::Proto {
class MsgUpDownInfo;
class SCLogin;
class SCNMessageReceived;
class SCPullMessage;
class SCMailPull;
class SCTranslateMsg;
}  // namespace Tessaly::IM::Proto

namespace Tessaly::IM {

class IMLogic {
 public:
  using Status = IMStatus;
  // Where a lookup asks the service: never, when what is stored is out of date, always.
  enum class RemoteType : int32_t { Local, Expired, Remote };
  static constexpr int32_t LoggingInTStep = 8;

  using Conv = Proto::ConversationKey;  // made of a Conversation wherever one is given
  using Info = Proto::ConversationInfo;
  using Message = Msg::Message;
  using Messages = std::vector<Message>;
  using Ids = std::vector<std::string>;
  template <class... Results>
  using Handler = Func<void, const Results&...>;
  using Done = Func<void>;
  // The error's id, and its message where the service sent one.
  using FailedHandler = Func<void, Proto::MsgDef, const Held<Proto::MessageBase>&>;
  using SentHandler = Func<void, int64_t, int64_t>;  // the message's id, the service's time

  IMLogic(Net::NetLogic& net, int32_t netType, IMHandler& handler, const std::string& writable, const std::string& userId);
  ~IMLogic();
  // Logs out and closes the store; from then on every operation does nothing. Not from the chat's own thread.
  void Dispose();

  // Lasts over every reconnect until Logout.
  void Login();
  void Logout();

  // Conversations. A filter is a type, a line, or a set of either.
  void GetJoinedConversations(Handler<HeldVector<Proto::Conversation>> handler);
  void GetJoinedConversations(const Proto::ConversationFilter& filter, Handler<HeldVector<Proto::Conversation>> handler);
  void GetJoinedConversations(Proto::ConversationType convType, int32_t convLine, Handler<HeldVector<Proto::Conversation>> handler);
  void GetJoinedConversations(const std::set<Proto::ConversationType>& convTypes, const std::set<int32_t>& convLines,
                              Handler<HeldVector<Proto::Conversation>> handler);
  void GetConversationInfos(const Proto::ConversationFilter& filter, Handler<std::vector<Info>> handler);
  void GetConversationInfos(Proto::ConversationType convType, int32_t convLine, Handler<std::vector<Info>> handler);
  void GetConversationInfos(const std::set<Proto::ConversationType>& convTypes, const std::set<int32_t>& convLines,
                            Handler<std::vector<Info>> handler);
  // Makes its row where there is none.
  void GetConversationInfo(const Conv& conv, Handler<std::optional<Info>> handler);
  void ConversationInfoUnreadClear(const Conv& conv, Done successHandler = {}, FailedHandler failedHandler = {});
  void ConversaionInfoRemove(const Conv& conv, Done successHandler = {}, FailedHandler failedHandler = {});
  // None after an error.
  void SyncConversation(const Conv& conv, Handler<Held<Proto::ConversationData>> handler = {});
  void ConversationInfoSetTop(const Conv& conv, bool top, Done handler = {});
  void ConversationInfoSetSilent(const Conv& conv, bool silent, Done handler = {});

  // Messages. `index` is a stored message's Index; lists come oldest first.
  void GetMessage(int64_t index, Handler<std::optional<Message>> handler);
  void GetMessage(int64_t idOrVersion, const Conv& conv, bool id, Handler<std::optional<Message>> handler);
  // From the store only. A count of 0 takes all on that side.
  void GetMessages(int64_t index, bool before, int32_t count, Handler<Messages> handler);
  // From the service: those before that version and id. After an error, what has come until then.
  void LoadMessages(int64_t msgVer, int64_t msgId, const Conv& conv, int32_t count, Handler<Messages> handler = {});
  // Those before a stored one: from the store as far as it has no gap, the rest from the service.
  void SyncMessages(int64_t index, int64_t version, int64_t id, int32_t count, Handler<Messages> handler);
  // Newest first, over all conversations of that type and line.
  void LastMessages(int64_t convType, int32_t convLine, int32_t count, Handler<Messages> successHandler);
  // Stores it without sending it.
  void InsertMessage(const Conv& conv, const Msg::MessageContent& content, Handler<Message> handler);
  void SendMessage(const Conv& conv, const Msg::MessageContent& content, bool ingnoreCheckSenstive,
                   Handler<Message> preparedHandler = {}, SentHandler successHandler = {}, FailedHandler failedHandler = {});
  void SendSavedMessage(int64_t msgIndex, SentHandler successHandler = {}, FailedHandler failedHandler = {});
  void MessageDelete(int64_t index, Done handler = {});
  void MessageClear(const Conv& conv, Done handler = {});
  void MessageClear(const Conv& conv, int64_t timestamp, Done handler = {});
  void MessageMarkFailed(int64_t index, Done handler = {});
  void MessageMarkPlayed(int64_t index, Done handler = {});
  // Takes effect when the service's command comes, with OnRecallMessage.
  void MessageRecall(const Conv& conv, int64_t id, Done successHandler = {}, FailedHandler failedHandler = {});

  // Into the game's language; the text comes with OnSCTranslateMsg.
  void DoCSTranslator(const std::string& msgId, const std::string& txt, Done successHandler = {}, FailedHandler failedHandler = {});
  void MessageUpDownOp(int64_t msgid, const Conv& conv, int32_t upOp, int32_t downOp, Done successHandler = {},
                       FailedHandler failedHandler = {});
  // The user's own vote: 0 none, 1 up, 2 down.
  void GetMessageLinkeState(int64_t msgId, const Conv& conv, Handler<int32_t> handler);
  void GetCollectMessageList(Handler<HeldVector<Proto::CollectionMsg>> handler);
  void CollectMessageAdd(int64_t colId, const std::string& collectionMsg, Handler<Held<Proto::CollectionMsg>> successHandler = {},
                         FailedHandler failedHandler = {});
  void CollectMessageRemove(int64_t cancelColId, Done successHandler = {}, FailedHandler failedHandler = {});

  // Users, groups and channels. A lookup that fails answers none, or an empty list.
  void GetMyUserId(Handler<std::string> handler);
  void GetUserInfo(const std::string& userId, RemoteType remote, Handler<Held<Proto::UserInfo>> handler = {});
  // Those that were found, in the order in which they were.
  void GetUserInfos(const Ids& userIds, RemoteType remote, Handler<HeldVector<Proto::UserInfo>> handler = {});
  void UserSearch(Proto::UserSearchType type, const std::string& key, Handler<HeldVector<Proto::UserInfo>> successHandler = {},
                  FailedHandler failedHandler = {});
  void MyInfoModify(const Proto::UserInfo& info, Done successHandler = {}, FailedHandler failedHandler = {});
  void GetGroupInfo(const std::string& groupId, int32_t groupLine, RemoteType remote, Handler<Held<Proto::GroupInfo>> handler = {});
  void GetGroupMembers(const std::string& groupId, int32_t groupLine, RemoteType remote,
                       Handler<HeldVector<Proto::GroupMember>> handler = {});
  void GetGroupMember(const std::string& groupId, int32_t groupLine, const std::string& memberId, RemoteType remote,
                      Handler<Held<Proto::GroupMember>> handler = {});
  void GetChannelInfo(const std::string& channelId, int32_t channelLine, RemoteType remote,
                      Handler<Held<Proto::ChannelInfo>> handler = {});

  // What these change comes back as a message in the group.
  void GroupCreate(int32_t line, const std::string& name, const Ids& members, Handler<std::string> successHandler = {},
                   FailedHandler failedHandler = {});
  void GroupJoin(const std::string& groupId, int32_t groupLine, Done successHandler = {}, FailedHandler failedHandler = {});
  void GroupAddMember(const std::string& groupId, int32_t groupLine, const Ids& memberIds, Done successHandler = {},
                      FailedHandler failedHandler = {});
  void GroupDismiss(const std::string& groupId, int32_t groupLine, Done successHandler = {}, FailedHandler failedHandler = {});
  void GroupQuit(const std::string& groupId, int32_t groupLine, Done successHandler = {}, FailedHandler failedHandler = {});
  void GroupKickMember(const std::string& groupId, int32_t groupLine, const Ids& memberIds, Done successHandler = {},
                       FailedHandler failedHandler = {});
  void GroupTransfer(const std::string& groupId, int32_t groupLine, const std::string& newOwner, Done successHandler = {},
                     FailedHandler failedHandler = {});
  void GroupUpdateMember(const std::string& groupId, int32_t groupLine, const HeldVector<Proto::GroupMemberUpdate>& updates,
                         Done successHandler = {}, FailedHandler failedHandler = {});
  void GroupChangeName(const std::string& groupId, int32_t groupLine, const std::string& name, Done successHandler = {},
                       FailedHandler failedHandler = {});
  void GroupUpdateExtra(const std::string& groupId, int32_t groupLine, int32_t updateType, std::span<const uint8_t> extra,
                        Done successHandler = {}, FailedHandler failedHandler = {});

  // The notices of the group that was pulled last. Changes come with OnGroupNoticesUpdated.
  void GetGroupNoticeList(Handler<HeldVector<Proto::GroupNotice>> handler);
  // Its handler runs on the chat's own thread, and not at all after an error.
  void PullGroupNotice(const std::string& groupId, const std::string& noticeId,
                       Handler<HeldVector<Proto::GroupNotice>> handler = {});
  // Gives the SCSendNotice, whatever its ErrCode.
  void GroupNoticeAdd(const std::string& groupId, const std::string& noticeMsg,
                      Handler<Held<Proto::MessageBase>> successHandler = {}, FailedHandler failedHandler = {});
  void GroupNoticeRemove(const std::string& groupId, const std::string& noticeId, Done successHandler = {},
                         FailedHandler failedHandler = {});
  void GroupNoticeOp(const std::string& groupId, const std::string& noticeId, int32_t like, Done successHandler = {},
                     FailedHandler failedHandler = {});

  // Friends and the blacklist.
  void GetFriendList(Handler<Ids> handler);
  void HasFriend(const std::string& id, Handler<bool> handler);
  void GetFriendRemarkNameList(Handler<HeldVector<Proto::FriendRemarkName>> handler);
  void GetFriendRequests(bool incoming, Handler<std::vector<Proto::FriendRequestInfo>> handler);
  void GetBlackList(Handler<Ids> handler);
  void InBlackList(const std::string& id, Handler<bool> handler);
  void FriendRemove(const std::string& id, Done successHandler = {}, FailedHandler failedHandler = {});
  void RemarkFriendName(const std::string& id, const std::string& remarkName, Done successHandler = {},
                        FailedHandler failedHandler = {});
  void FriendRequestSend(const std::string& id, const std::string& reason, Done successHandler = {},
                         FailedHandler failedHandler = {});
  void FriendRequestAccept(const std::string& id, Done successHandler = {}, FailedHandler failedHandler = {});
  void FriendRequestReject(const std::string& id, const std::string& reason, Done successHandler = {},
                           FailedHandler failedHandler = {});
  void FriendRequestClearUnread(Done handler = {});
  void BlackListModify(const std::string& id, bool add, Done successHandler = {}, FailedHandler failedHandler = {});

  // Mail. A box other than SEND and RECEIVE throws std::invalid_argument.
  void MailUnreadCount(Handler<int32_t> successHandler = {}, FailedHandler failedHandler = {});
  // Headers by rising id, and whether there are more.
  void MailPull(int64_t id, int64_t seqId, Proto::MailBoxType boxType, int32_t count, bool before,
                Handler<std::vector<Mail::Mail>, bool> successHandler = {}, FailedHandler failedHandler = {});
  void MailSend(const HeldVector<Proto::Conversation>& targets, const Mail::MailSendStruct& msStruct, bool isReply,
                Done successHandler = {}, FailedHandler failedHandler = {});
  void MailRead(int64_t id, int64_t seqId, Proto::MailBoxType boxType, Done successHandler = {}, FailedHandler failedHandler = {});
  void MailDelete(int64_t id, int64_t seqId, Proto::MailBoxType boxType, Done successHandler = {},
                  FailedHandler failedHandler = {});
  void MailRecall(int64_t id, int64_t seqId, Proto::MailBoxType boxType, Done successHandler = {},
                  FailedHandler failedHandler = {});
  // Asks the service only once.
  void MailContent(int64_t id, int64_t seqId, Proto::MailBoxType boxType,
                   Handler<std::shared_ptr<Mail::MailContent>> successHandler = {}, FailedHandler failedHandler = {});
  void MailContact(int64_t maxVersion, Handler<HeldVector<Proto::MailContact>> successHandler = {},
                   FailedHandler failedHandler = {});
  void MailReadAll(Proto::MailBoxType boxType, Done successHandler = {}, FailedHandler failedHandler = {});
  void MailDeleteReadAll(Proto::MailBoxType boxType, Done successHandler = {}, FailedHandler failedHandler = {});

  // Runs it on the chat's own thread, behind what waits there.
  void EnqueueTask(Func<void> task);

  // Building blocks, for such tasks: they send at once, and their handlers run on that thread. With `logout` a request
  // goes out also while the client isn't logged in, and nothing is heard of it after the next relogin or logout.
  Message InsertMessage(const Conv& conv, std::shared_ptr<Msg::MessageContent> content);
  void SendMessage(Message msg, bool ingnoreCheckSenstive, SentHandler successHandler, FailedHandler failedHandler);
  // This one from any thread.
  void ConversationSyncHead(const Conv& conv, int64_t head, int64_t headId, Done successHandler, FailedHandler failedHandler);
  void PullConversation(const Conv& conv, Handler<Held<Proto::ConversationData>> handler);
  void PullUser(const std::string& userId, Handler<Held<Proto::UserInfo>> handler);
  // Page by page up to the head, then `login`.
  static constexpr int32_t AllNew = 0, OnlyNewest = 1, SomeNewest = 20;  // for `num`
  void PullMessage(Info info, bool more, Done login, bool logout, int32_t num);
  // `login` runs on the main thread.
  void PullMessageLinkeState(const Info& info, Done login, bool logout);
  void LoadMessages(const Conv& conv, int32_t count, int64_t curVer, int64_t curId, std::shared_ptr<Messages> msgs, Done handler);

 private:
  enum class Step : int32_t { Conversations = 1, Friends, FriendRequests, BlackList, LikeStates, Collections, NewMessages, Finish };
  static_assert(int32_t(Step::Finish) == LoggingInTStep);
  struct LoginResp;
  using LoginRun = std::shared_ptr<LoginResp>;
  struct Request;
  using Usable = bool (*)(const Proto::MessageBase& reply);
  // The refreshes that one lookup of a group may still start.
  struct FollowUps {
    bool group = true, members = true;
  };

  // IMLogic.cpp
  void Loop();
  void RunTasks();
  void OnNetStateChanged(Net::NetState state);

  // IMLogic_Requests.cpp
  void NetRequest(const Proto::MessageBase& msg, Handler<Held<Proto::MessageBase>> onResp, FailedHandler onErr, bool logout,
                  Usable usable = nullptr);
  void OnReply(const Request& request, std::span<const uint8_t> body);
  bool OnError(const Request& request, Net::NetResponseErrorType why, std::span<const uint8_t> body);
  bool CountFailure();
  void Fail(const Request& request, bool givenUp, Proto::MsgDef errId, const Held<Proto::MessageBase>& errMsg);
  bool Abandoned(const Request& request) const;

  // IMLogic_Notifications.cpp
  void OnNetNotify(std::span<const uint8_t> body);
  struct Notify {
    Held<Proto::MessageBase> message;
    std::shared_ptr<void> room;
  };
  void OnNetNotify(const Notify& notify);
  void DoNetNotify(const Proto::MessageBase& notify);
  void FireHoldNetNotifies();

  // Operations.h
  template <class Reply, class OnReply>
  void Send(const Proto::MessageBase& request, OnReply onReply, FailedHandler onErr, bool logout = false);
  template <class Reply, class OnReply>
  void Ask(Held<Proto::MessageBase> request, OnReply onReply, FailedHandler failedHandler);
  inline void Tell(Held<Proto::MessageBase> request, Done successHandler, FailedHandler failedHandler, Func<void> change = {});
  template <class Result, class Find>
  void Read(Handler<Result> handler, Find find);
  inline void Change(Func<void> change, Done handler);
  template <class Result, class Stale, class Pull, class Stored>
  void LookUp(RemoteType remote, Handler<Result> handler, Stale stale, Pull pull, Stored stored);
  template <class... Args, class... Values>
  void Post(const Func<void, Args...>& handler, const Values&... values);
  template <class... Args>
  Func<void, Args...> Posting(Func<void, Args...> handler);

  // IMLogic_Login.cpp
  void DoLogin();
  void DoLogout();
  void Relogin();
  void ResetToLoggingInState();
  void LoginStart();
  void OnLogin(const Proto::SCLogin& reply);
  void GoOnLoginStep(const LoginRun& login, Step step);
  template <class Reply, class OnReply>
  void LoginPull(Step step, Held<Proto::MessageBase> request, OnReply onReply);
  void LoginPullConversation(const LoginRun& login, int64_t current, bool more);
  void LoginListConversations(LoginResp& login);
  void LoginPullFriendList(const LoginRun& login);
  void LoginPullFriendRequest(const LoginRun& login);
  void LoginPullBlackList(const LoginRun& login);
  void LoginPullMessageLikeState(const LoginRun& login, size_t index);
  void LoginPullColl(const LoginRun& login);
  void LoginPullMessage(const LoginRun& login, size_t index);
  void LoginFinish(const LoginRun& login);
  void RecordFailure(Step step);

  // IMLogic_Votes.cpp
  void CheckMessageLinkeState(const Conv& conv, const Proto::List<Proto::MsgUpDownInfo*>& list);

  // IMLogic_Conversations.cpp
  void Confirm(const Proto::ConversationData& data, bool tell);
  FailedHandler UnlessGone(const Conv& conv, Done change, FailedHandler failedHandler);

  // IMLogic_Pulls.cpp
  void OnMessageReceived(const Proto::SCNMessageReceived& notify);
  void CheckMessageReceived(const Info& info, int64_t current);
  void PullPage(Info info, Done login, bool logout, int32_t num);
  void OnPulled(Info& info, const Proto::SCPullMessage& reply, bool tell);
  void PullEnded(const Info& info, const Done& login);
  void Renew(Messages& msgs);
  bool IsGone(const Conv& conv, Proto::MsgDef errId, const Held<Proto::MessageBase>& errMsg, bool tell);
  void UpdateState(const Conv& conv, Proto::ConversationState state, bool tell);
  void Joined(const Conv& conv, bool join, bool tell);

  // IMLogic_Groups.cpp
  void LoadGroup(const std::string& id, int32_t line, RemoteType remote, bool checkJoin, Handler<Held<Proto::GroupInfo>> handler,
                 FollowUps followUps);
  void LoadGroupMembers(const std::string& id, int32_t line, RemoteType remote, bool checkJoin,
                        Handler<HeldVector<Proto::GroupMember>> handler, FollowUps followUps);
  void LoadChannel(const std::string& id, int32_t line, RemoteType remote, bool checkJoin,
                   Handler<Held<Proto::ChannelInfo>> handler);
  void PullGroup(const std::string& id, int32_t line, bool checkJoin, Handler<Held<Proto::GroupInfo>> handler, FollowUps followUps);
  void PullGroupMember(const std::string& id, int32_t line, bool checkJoin, Handler<HeldVector<Proto::GroupMember>> handler,
                       FollowUps followUps);
  void PullChannel(const std::string& id, int32_t line, bool checkJoin, Handler<Held<Proto::ChannelInfo>> handler);
  void RefreshGroup(const std::string& id, int32_t line, FollowUps followUps);
  void RefreshMembers(const std::string& id, int32_t line, FollowUps followUps);
  void MultiChatExpire(const Conv& conv, int64_t timestamp);
  void RenewMultiChats();
  bool ConvStateUpdate(const Proto::MessageBase* err, const Conv& conv, Proto::ConversationState& convState);

  // IMLogic_Messages.cpp
  void OnSCTranslator(const Proto::SCTranslateMsg& notify);

  // IMLogic_Mail.cpp
  void OnMailsPulled(const Proto::SCMailPull& reply, Proto::MailBoxType boxType,
                     const Handler<std::vector<Mail::Mail>, bool>& handler);
  void FollowRecall(const Proto::Mail& recall, Proto::MailBoxType boxType);

  Net::NetLogic& net_;
  const int32_t netType_;
  IMHandler& handler_;
  Net::Link link_;

  // The connection's thread and callers look at these too.
  std::atomic<Status> status_{Status::LoggedOut};
  std::atomic<int32_t> loggingInStep_{0}, loggingInErrCnt_{0};
  std::atomic<uint32_t> run_{0};  // rises with every login and logout
  ::Utils::Loans notifies_;       // what waits to be handled

  // The task thread's own.
  const std::unique_ptr<DB::DBLogic> db_;
  bool loggedIn_ = false;  // a login has ended since the last logout: later ones tell what they find
  bool relogin_ = false;
  std::deque<Notify> holdNotifies_;
  // The conversations whose read mark, or whose messages, are being pulled; each with the newest version announced meanwhile.
  std::unordered_map<Conv, int64_t, Conv::Hash> pullingDataConvs_, pullingMsgConvs_;

  Utils::ThreadAction::OnceAction tasks_;
  std::mutex lock_;
  std::condition_variable taskEvent_;
  bool signalled_ = false, disposed_ = false;  // under the lock
  std::thread taskThread_;
};

}  // namespace Tessaly::IM
