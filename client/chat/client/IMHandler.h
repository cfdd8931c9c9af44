#pragma once
// The chat client's events, and its way to the main thread. Register it with a MainThreadBehaviour, or nothing arrives
// and no login ends.
//
//   handler.OnReceiveMessageHandler.Add({this, &ChatUI::Show});
#include "chat/proto/ConversationInfo.h"
#include "chat/proto/FriendRequestInfo.h"
#include "util/threads/ThreadHandler.h"

namespace Tessaly::IM {

using Proto::Held;
template <class T>
using HeldVector = std::vector<Held<T>>;

enum class IMStatus : int32_t { LoggedOut, LoggingIn, LoggedIn };

class IMHandler : public Utils::ThreadHandler {
  using Conv = Held<Proto::Conversation>;
  using Info = Proto::ConversationInfo;
  template <class... Args>
  using Event = Utils::ThreadAction::PersistAction<Args...>;

 public:
  Event<> OnDatabaseBrokenHandler;        // this client is of no more use: make a new one
  Event<int32_t> OnLoggingInStepHandler;  // 0 to 8
  Event<> OnLoggingErrNotifyHandler;      // the login rests until the next connection
  Event<IMStatus> OnStatusChangedHandler;
  Event<const Conv&, bool> OnJoinConversationChangedHandler;
  Event<const std::optional<Info>&> OnConversationInfoStateChangedHandler;  // none where it has no row
  Event<const Info&> OnConversationInfoUnreadUpdatedHandler;
  Event<const Info&> OnConversationInfoRemovedHandler;
  Event<const Info&> OnConversationInfoTopUpdatedHandler;
  Event<const Info&> OnConversationInfoSilentUpdatedHandler;
  Event<const Msg::Message&> OnSendMessageSuccessHandler;
  Event<const Msg::Message&, Proto::MsgDef, const Held<Proto::MessageBase>&> OnSendMessageFailedHandler;
  Event<const Msg::Message&> OnSendMessagePreparedHandler;                             // the game's own: no operation raises it
  Event<const Info&, const std::vector<Msg::Message>&, bool> OnReceiveMessageHandler;  // a page; maybe an empty one
  Event<const Msg::Message&> OnRecallMessageHandler;                                   // the placeholder
  Event<const Held<Proto::UserInfo>&> OnUserInfoUpdatedHandler;
  Event<const Held<Proto::GroupInfo>&> OnGroupInfoUpdatedHandler;  // none where it is gone
  Event<const std::string&, int32_t, const HeldVector<Proto::GroupMember>&> OnGroupMemberUpdatedHandler;
  Event<const Held<Proto::ChannelInfo>&> OnChannelInfoUpdatedHandler;  // none where it is gone
  Event<const std::string&, bool> OnFriendListUpdatedHandler;
  Event<const std::optional<Proto::FriendRequestInfo>&, bool>
      OnFriendRequestUpdatedHandler;  // none for an answer to a request that isn't stored
  Event<const std::string&, bool> OnBlackListUpdatedHandler;
  Event<int64_t, Proto::MailBoxType> OnMailRecalledHandler;
  Event<const std::string&, const std::string&> OnSCTranslateMsgHandler;
  Event<Proto::MailBoxType> OnMailNotifyHandler;
  Event<const std::string&, const Held<Proto::GroupNotice>&> OnGroupNoticesUpdatedHandler;
  Event<const Conv&, const std::vector<Msg::MessageLikeState>&> OnMessageDownUpChgUpdatedHandler;

  // From any thread; the subscribers hear of them in the same order. Records go as they are: the caller lets go of them.
  void OnDatabaseBroken();
  void OnLoggingInStep(int32_t step);
  void OnLoggingErrNotify();
  void OnStatusChanged(IMStatus status);
  void OnJoinConversationChanged(const Conv& conv, bool join);
  void OnConversationInfoStateChanged(const std::optional<Info>& info);
  void OnConversationInfoUnreadUpdated(const Info& info);
  void OnConversationInfoRemoved(const Info& info);
  void OnConversationInfoTopUpdated(const Info& info);
  void OnConversationInfoSilentUpdated(const Info& info);
  void OnSendMessageSuccess(const Msg::Message& msg);
  void OnSendMessageFailed(const Msg::Message& msg, Proto::MsgDef errId, const Held<Proto::MessageBase>& errMsg);
  void OnSendMessagePrepared(const Msg::Message& msg);
  void OnReceiveMessage(const Info& info, const std::vector<Msg::Message>& msgs, bool more);
  void OnRecallMessage(const Msg::Message& msg);
  void OnUserInfoUpdated(const Held<Proto::UserInfo>& info);
  void OnGroupInfoUpdated(const Held<Proto::GroupInfo>& info);
  void OnGroupMemberUpdated(const std::string& groupId, int32_t groupLine, const HeldVector<Proto::GroupMember>& members);
  void OnChannelInfoUpdated(const Held<Proto::ChannelInfo>& info);
  void OnFriendListUpdated(const std::string& id, bool add);
  void OnFriendRequestUpdated(const std::optional<Proto::FriendRequestInfo>& info, bool remove);
  void OnBlackListUpdated(const std::string& id, bool add);
  void OnMailRecalled(int64_t id, Proto::MailBoxType boxType);
  void OnSCTranslateMsg(const std::string& msgId, const std::string& transTxt);
  void OnMailNotify(Proto::MailBoxType boxType);
  void OnGroupNoticesUpdated(const std::string& groupId, const Held<Proto::GroupNotice>& notice);
  void OnMessageDownUpChgUpdated(const Conv& conv, const std::vector<Msg::MessageLikeState>& states);

 private:
  template <class Event, class... Args>
  void Raise(Event& event, const Args&... args) {
    Post([&event, args...] { event.Invoke(args...); });
  }
};

}  // namespace Tessaly::IM
