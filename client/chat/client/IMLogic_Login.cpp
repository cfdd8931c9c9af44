// The login: one request after the other until the store is up to date, at first and after every reconnect.
#include "chat/client/Operations.h"
#include "host/base/Format.h"
#include "platform/AnalyticsUtils.h"
#include "util/EnumValues.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {

enum Step : int32_t { Conversations = 1, Friends, FriendRequests, BlackList, LikeStates, Collections, NewMessages, Finish };
static_assert(Finish == IMLogic::LoggingInTStep);

template <int32_t step>
void RecordFailure() {
  std::string key(::Utils::EnumName(Analytics::LogEventKey::chat_error_log));
  Analytics::AnalyticsUtils::DoTraceRecordWithString(key, {{Format("login_{0}", step), false}});
}

// The same action each time, so that failures of a step within one frame are recorded once.
Func<void> FailureRecord(int32_t step) {
  constexpr void (*records[])() = {RecordFailure<1>, RecordFailure<2>, RecordFailure<3>,
                                   RecordFailure<4>, RecordFailure<5>, RecordFailure<6>};
  return records[step - 1];
}

}  // namespace

struct IMLogic::LoginResp {
  Held<UserInfo> Self;
  uint32_t Run;
  int64_t ConvLastTS;                       // the newest time in the store before this login
  DB::ListedSet<Conv, Conv::Hash> Changed;  // what the service listed as active since then
  std::vector<Info> ConvInfos;              // whose messages are pulled
  std::vector<Info> LinkConvInfos;          // whose votes are
};

void IMLogic::Login() { EnqueueTask({this, &IMLogic::DoLogin}); }
void IMLogic::Logout() { EnqueueTask({this, &IMLogic::DoLogout}); }

void IMLogic::DoLogin() {
  if (status_ != Status::LoggedOut) return;
  ResetToLoggingInState();
  LoginStart();
}

void IMLogic::DoLogout() {
  if (status_ == Status::LoggedOut) return;
  ++run_;
  status_ = Status::LoggedOut;
  handler_.OnStatusChanged(Status::LoggedOut);
  loggedIn_ = relogin_ = false;
  NetRequest(*CSLogout::New(), nullptr, nullptr, true);
}

void IMLogic::Relogin() {
  if (relogin_ || status_ == Status::LoggedOut) return;
  relogin_ = true;
  ResetToLoggingInState();
}

void IMLogic::ResetToLoggingInState() {
  ++run_;
  loggingInStep_ = 0, loggingInErrCnt_ = 0;
  handler_.OnLoggingInStep(0);
  status_ = Status::LoggingIn;
  handler_.OnStatusChanged(Status::LoggingIn);
}

void IMLogic::LoginStart() {
  pullingDataConvs_.clear(), pullingMsgConvs_.clear(), holdNotifies_.clear();
  Send<SCLogin>(*CSLogin::New(), [this](const SCLogin& reply) { OnLogin(reply); }, [this](auto&&...) { LoginStart(); }, true);
}

void IMLogic::OnLogin(const SCLogin& reply) {
  if (!db_->Check(reply.Cluster(), reply.DbVersion())) return handler_.OnDatabaseBroken();
  auto login = std::make_shared<LoginResp>(reply.Self(), run_, db_->TConversation->LastTimestamp());
  std::vector<Conv> removed, inserted;
  db_->TConversation->Init(HeldList(reply.JoinsList()), loggedIn_, removed, inserted);
  for (const Conv& conv : removed) handler_.OnJoinConversationChanged(conv.Record(), false);
  for (const Conv& conv : inserted) handler_.OnJoinConversationChanged(conv.Record(), true);
  GoOnLoginStep(login, Conversations);
}

void IMLogic::GoOnLoginStep(const LoginRun& login, int32_t step) {
  if (loggingInStep_.exchange(step) == step) return;
  handler_.OnLoggingInStep(step);
  switch (step) {
    case Conversations: return LoginPullConversation(login, login->ConvLastTS, true);
    case Friends: return LoginPullFriendList(login);
    case FriendRequests: return LoginPullFriendRequest(login);
    case BlackList: return LoginPullBlackList(login);
    case LikeStates: return LoginPullMessageLikeState(login, 0);
    case Collections: return LoginPullColl(login);
    case NewMessages: return LoginPullMessage(login, 0);
    case Finish: return LoginFinish();
  }
}

// After an error it goes out again; the third in a row doesn't come here.
template <class Reply, class OnReply>
void IMLogic::LoginPull(int32_t step, Held<MessageBase> request, OnReply onReply) {
  auto again = [=, this](auto&&...) {
    handler_.Post(FailureRecord(step));
    LoginPull<Reply>(step, request, onReply);
  };
  Send<Reply>(*request, onReply, again, true);
}

void IMLogic::LoginPullConversation(const LoginRun& login, int64_t current, bool more) {
  if (!more) {
    LoginListConversations(*login);
    return GoOnLoginStep(login, Friends);
  }
  auto request = CSPullConversations::New();
  request->Current(current);
  LoginPull<SCPullConversations>(Conversations, request, [=, this](const SCPullConversations& reply) {
    int64_t newest = 0;
    Sqlite::Handle::Transaction transaction(*db_->DataBase);
    for (const ConversationData* data : reply.DatasList()) {
      newest = std::max(newest, data->Timestamp());
      if (!data->Conversation()) {
        LogBadInput("SCPullConversations: an entry without its conversation");
        continue;
      }
      db_->TConversation->Insert(*data->Conversation(), data->HeadSequenceId());
      login->Changed.Insert(*data->Conversation());
    }
    transaction.Commit();
    LoginPullConversation(login, newest, reply.More());
  });
}

void IMLogic::LoginListConversations(LoginResp& login) {
  const std::set multiChats{Group, Channel};
  DB::TConversation& table = *db_->TConversation;
  db_->TUser->Item(login.Self->Id(), *login.Self);
  table.Get({Single, db_->TUser->MyId()}, true);
  for (const auto& conv : table.GetJoins(multiChats)) login.LinkConvInfos.push_back(table.Item(conv));
  login.ConvInfos = login.LinkConvInfos;
  for (Info& info : table.NeedSync(login.ConvLastTS, multiChats)) {
    login.Changed.Delete(info.Conversation);
    login.ConvInfos.push_back(std::move(info));
  }
  // The stored time of one that was quiet for long and has news now is still the old one.
  for (const Conv& conv : login.Changed.All())
    if (!multiChats.contains(conv.Type)) login.ConvInfos.push_back(table.Item(conv));
}

void IMLogic::LoginPullFriendList(const LoginRun& login) {
  LoginPull<SCPullFriendList>(Friends, CSPullFriendList::New(), [=, this](const SCPullFriendList& reply) {
    Ids removed, inserted;
    db_->TFriend->Init(reply.IdsList(), loggedIn_, removed, inserted);
    db_->TFriend->InitRemark(reply.RemarkNamesList());
    for (const std::string& id : removed) handler_.OnFriendListUpdated(id, false);
    for (const std::string& id : inserted) handler_.OnFriendListUpdated(id, true);
    GoOnLoginStep(login, FriendRequests);
  });
}

void IMLogic::LoginPullFriendRequest(const LoginRun& login) {
  LoginPull<SCPullFriendRequest>(FriendRequests, CSPullFriendRequest::New(), [=, this](const SCPullFriendRequest& reply) {
    std::vector<FriendRequestInfo> removed, inserted;
    db_->TFriendRequest->Init(reply.RequestsList(), loggedIn_, removed, inserted);
    for (const FriendRequestInfo& info : removed) handler_.OnFriendRequestUpdated(info, true);
    for (const FriendRequestInfo& info : inserted) handler_.OnFriendRequestUpdated(info, false);
    GoOnLoginStep(login, BlackList);
  });
}

void IMLogic::LoginPullBlackList(const LoginRun& login) {
  LoginPull<SCPullBlackList>(BlackList, CSPullBlackList::New(), [=, this](const SCPullBlackList& reply) {
    Ids removed, inserted;
    db_->TBlackList->Init(reply.IdsList(), loggedIn_, removed, inserted);
    for (const std::string& id : removed) handler_.OnBlackListUpdated(id, false);
    for (const std::string& id : inserted) handler_.OnBlackListUpdated(id, true);
    GoOnLoginStep(login, LikeStates);
  });
}

void IMLogic::LoginPullMessageLikeState(const LoginRun& login, size_t index) {
  if (index == login->LinkConvInfos.size()) return GoOnLoginStep(login, Collections);
  auto next = [=, this] {
    if (login->Run == run_) LoginPullMessageLikeState(login, index + 1);
  };
  // The main thread may come to it after this client is gone.
  PullMessageLinkeState(login->LinkConvInfos[index], link_.Tie([=, this] { EnqueueTask(next); }), true);
}

void IMLogic::PullMessageLinkeState(const Info& info, Done login, bool logout) {
  Conv conv(info.Conversation);
  auto onReply = [=, this](const SCPullUpDownUpInfo& reply) {
    if (reply.ChgInfoList()) CheckMessageLinkeState(*reply.Conversation(), reply.ChgInfoList());
    Post(login);
  };
  auto onError = [=, this](MsgDef errId, const Held<MessageBase>& errMsg) {
    handler_.Post(FailureRecord(LikeStates));
    ConversationState state;
    if (ConvStateUpdate(errMsg.get(), conv, state)) {
      db_->TConversation->UpdateState(conv, state);
      db_->TMessageState->Clear(conv);
      Joined(conv, false, true);
      Post(login);
    } else if (logout || errId != MsgDef::CCError_Net_Invalid) {  // or it would be refused again at once, without end
      PullMessageLinkeState(info, login, logout);
    }
  };
  Send<SCPullUpDownUpInfo>(*About<CSPullUpDownInfo>(conv), onReply, onError, logout);
}

void IMLogic::CheckMessageLinkeState(const Conv& conv, const List<MsgUpDownInfo*>& list) {
  DB::TMessageLikeState& table = *db_->TMessageState;
  std::vector<Msg::MessageLikeState> states;
  Sqlite::Handle::Transaction transaction(*db_->DataBase);
  for (const MsgUpDownInfo* totals : list) {
    int32_t myLike;
    if (table.Has(totals->MsgId(), conv, myLike)) table.Received(totals->MsgId(), conv, totals->TotalUp(), totals->TotalDown());
    else table.Insert(totals->MsgId(), conv, totals->TotalUp(), totals->TotalDown());
    states.push_back({totals->MsgId(), totals->TotalUp(), totals->TotalDown(), myLike});
  }
  transaction.Commit();
  handler_.OnMessageDownUpChgUpdated(conv.Record(), states);
}

void IMLogic::LoginPullColl(const LoginRun& login) {
  LoginPull<SCPullCollections>(Collections, CSPullCollections::New(), [=, this](const SCPullCollections& reply) {
    db_->TCollect->Init(reply.ColMsgsList());
    GoOnLoginStep(login, NewMessages);
  });
}

void IMLogic::LoginPullMessage(const LoginRun& login, size_t index) {
  if (index == login->ConvInfos.size()) return GoOnLoginStep(login, Finish);
  const Info& info = login->ConvInfos[index];
  PullMessage(info, true, [=, this] { LoginPullMessage(login, index + 1); }, true, info.LastMessage ? 0 : 1);
}

void IMLogic::LoginFinish() {
  loggedIn_ = true;
  status_ = Status::LoggedIn;
  handler_.OnStatusChanged(Status::LoggedIn);
  FireHoldNetNotifies();
}

}  // namespace Tessaly::IM
