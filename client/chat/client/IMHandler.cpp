/*
 * Carries what happens in the chat client from the thread that notices it to the subscribers. Each
 * method passes its event and arguments to Raise, which copies the arguments into a closure and
 * posts it; the event is invoked only when that closure runs. Who is subscribed therefore counts
 * at that later moment, not at the call. The closure holds the event by reference, so this object
 * has to stay alive as long as a posted closure may still run.
 */
#include "chat/client/IMHandler.h"

namespace Tessaly::IM {

void IMHandler::OnDatabaseBroken() { Raise(OnDatabaseBrokenHandler); }
// Matches IMLogic's Step: 4, the blacklist, is halfway to LoggingInTStep, which is 8.
void IMHandler::OnLoggingInStep(int32_t step) { Raise(OnLoggingInStepHandler, step); }
void IMHandler::OnLoggingErrNotify() { Raise(OnLoggingErrNotifyHandler); }
// Subscribers get the status as it was at the call; when they run, the client's own may have moved
// on.
void IMHandler::OnStatusChanged(IMStatus status) { Raise(OnStatusChangedHandler, status); }
void IMHandler::OnJoinConversationChanged(const Conv& conv, bool join) { Raise(OnJoinConversationChangedHandler, conv, join); }
// An empty optional travels as one, so subscribers must test it before they read it.
void IMHandler::OnConversationInfoStateChanged(const std::optional<Info>& info) {
  Raise(OnConversationInfoStateChangedHandler, info);
}
void IMHandler::OnConversationInfoUnreadUpdated(const Info& info) { Raise(OnConversationInfoUnreadUpdatedHandler, info); }
void IMHandler::OnConversationInfoRemoved(const Info& info) { Raise(OnConversationInfoRemovedHandler, info); }
void IMHandler::OnConversationInfoTopUpdated(const Info& info) { Raise(OnConversationInfoTopUpdatedHandler, info); }
void IMHandler::OnConversationInfoSilentUpdated(const Info& info) { Raise(OnConversationInfoSilentUpdatedHandler, info); }
void IMHandler::OnSendMessageSuccess(const Msg::Message& msg) { Raise(OnSendMessageSuccessHandler, msg); }
// An error that didn't come from the service has only errId, so errMsg needs a test too.
void IMHandler::OnSendMessageFailed(const Msg::Message& msg, Proto::MsgDef errId, const Held<Proto::MessageBase>& errMsg) {
  Raise(OnSendMessageFailedHandler, msg, errId, errMsg);
}
void IMHandler::OnSendMessagePrepared(const Msg::Message& msg) { Raise(OnSendMessagePreparedHandler, msg); }
void IMHandler::OnReceiveMessage(const Info& info, const std::vector<Msg::Message>& msgs, bool more) {
  Raise(OnReceiveMessageHandler, info, msgs, more);
}
void IMHandler::OnRecallMessage(const Msg::Message& msg) { Raise(OnRecallMessageHandler, msg); }
void IMHandler::OnUserInfoUpdated(const Held<Proto::UserInfo>& info) { Raise(OnUserInfoUpdatedHandler, info); }
void IMHandler::OnGroupInfoUpdated(const Held<Proto::GroupInfo>& info) { Raise(OnGroupInfoUpdatedHandler, info); }
// Copying the vector copies its Held elements, not the records behind them: the caller may reuse
// its list, but must not change a member afterwards.
void IMHandler::OnGroupMemberUpdated(const std::string& groupId, int32_t groupLine, const HeldVector<Proto::GroupMember>& members) {
  Raise(OnGroupMemberUpdatedHandler, groupId, groupLine, members);
}
void IMHandler::OnChannelInfoUpdated(const Held<Proto::ChannelInfo>& info) { Raise(OnChannelInfoUpdatedHandler, info); }
void IMHandler::OnFriendListUpdated(const std::string& id, bool add) { Raise(OnFriendListUpdatedHandler, id, add); }
void IMHandler::OnFriendRequestUpdated(const std::optional<Proto::FriendRequestInfo>& info, bool remove) {
  Raise(OnFriendRequestUpdatedHandler, info, remove);
}
void IMHandler::OnBlackListUpdated(const std::string& id, bool add) { Raise(OnBlackListUpdatedHandler, id, add); }
void IMHandler::OnMailRecalled(int64_t id, Proto::MailBoxType boxType) { Raise(OnMailRecalledHandler, id, boxType); }
void IMHandler::OnSCTranslateMsg(const std::string& msgId, const std::string& transTxt) {
  Raise(OnSCTranslateMsgHandler, msgId, transTxt);
}
void IMHandler::OnMailNotify(Proto::MailBoxType boxType) { Raise(OnMailNotifyHandler, boxType); }
void IMHandler::OnGroupNoticesUpdated(const std::string& groupId, const Held<Proto::GroupNotice>& notice) {
  Raise(OnGroupNoticesUpdatedHandler, groupId, notice);
}
void IMHandler::OnMessageDownUpChgUpdated(const Conv& conv, const std::vector<Msg::MessageLikeState>& states) {
  Raise(OnMessageDownUpChgUpdatedHandler, conv, states);
}

}  // namespace Tessaly::IM
