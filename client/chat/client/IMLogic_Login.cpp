// The login: one request after the other until the store is up to date, at first and after every reconnect.
#include "chat/client/Operations.h"
#include "host/base/Format.h"
#include "platform/AnalyticsUtils.h"
#include "util/EnumValues.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {

template <int32_t step>
void Trace() {
  std::string key(::Utils::EnumName(Analytics::LogEventKey::chat_error_log));
  Analytics::AnalyticsUtils::DoTraceRecordWithString(key, {{Format("login_{0}", step), false}});
}

}  // namespace

// The same action each time, so that failures of a step within one frame are recorded once.
void IMLogic::RecordFailure(Step step) {
  constexpr void (*traces[])() = {Trace<1>, Trace<2>, Trace<3>, Trace<4>, Trace<5>, Trace<6>};
  handler_.Post(Func<void>(traces[int32_t(step) - 1]));
}

struct IMLogic::LoginResp {
  Held<UserInfo> Self;
  uint32_t Run;
  int64_t ConvLastTS;                       // up to there the store was complete before this login
  int64_t ConvNewTS;                        // and will be after it
  DB::ListedSet<Conv, Conv::Hash> Changed;  // what the service listed as active since then
  std::vector<Info> ConvInfos;              // whose messages are pulled
  std::vector<Info> LinkConvInfos;          // whose votes are
};

// Each time a task of its own, so that the last call decides also while the thread is busy.
void IMLogic::Login() {
  EnqueueTask([this] { DoLogin(); });
}
void IMLogic::Logout() {
  EnqueueTask([this] { DoLogout(); });
}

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
  holdNotifies_.clear();
  NetRequest(*CSLogout::New(), nullptr, nullptr, InAnyStatus);
}

void IMLogic::Relogin() {
  if (relogin_ || status_ == Status::LoggedOut) return;
  relogin_ = true;
  ResetToLoggingInState();
}

void IMLogic::ResetToLoggingInState() {
  ++run_;
  loggingInStep_ = 0;
  loggingInErrCnt_ = 0;
  handler_.OnLoggingInStep(0);
  status_ = Status::LoggingIn;
  handler_.OnStatusChanged(Status::LoggingIn);
}

void IMLogic::LoginStart() {
  pullingDataConvs_.clear();
  pullingMsgConvs_.clear();
  holdNotifies_.clear();
  Send<SCLogin>(
      *CSLogin::New(), [this](const SCLogin& reply) { OnLogin(reply); }, [this](auto&&...) { LoginStart(); }, InAnyStatus);
}

void IMLogic::OnLogin(const SCLogin& reply) {
  if (!db_->Check(reply.Cluster(), reply.DbVersion())) return handler_.OnDatabaseBroken();
  int64_t synced = db_->TConversation->SyncedTimestamp();
  auto login = std::make_shared<LoginResp>(reply.Self(), run_, synced, synced);
  std::vector<Conv> removed, inserted;
  db_->TConversation->Init(HeldList(reply.JoinsList()), loggedIn_, removed, inserted);
  for (const Conv& conv : removed) handler_.OnJoinConversationChanged(conv.Record(), false);
  for (const Conv& conv : inserted) handler_.OnJoinConversationChanged(conv.Record(), true);
  GoOnLoginStep(login, Step::Conversations);
}

void IMLogic::GoOnLoginStep(const LoginRun& login, Step step) {
  if (loggingInStep_.exchange(int32_t(step)) == int32_t(step)) return;
  handler_.OnLoggingInStep(int32_t(step));
  switch (step) {
    // The service also tells what has been read elsewhere of what is unread here.
    case Step::Conversations: return LoginPullConversation(login, db_->TConversation->UnreadSince(login->ConvLastTS), true);
    case Step::Friends: return LoginPullFriendList(login);
    case Step::FriendRequests: return LoginPullFriendRequest(login);
    case Step::BlackList: return LoginPullBlackList(login);
    case Step::LikeStates: return LoginPullMessageLikeState(login, 0);
    case Step::Collections: return LoginPullColl(login);
    case Step::NewMessages: return LoginPullMessage(login, 0);
    case Step::Finish: return LoginFinish(login);
  }
}

// After an error it goes out again; the third in a row doesn't come here.
template <class Reply, class OnReply>
void IMLogic::LoginPull(Step step, Held<MessageBase> request, OnReply onReply) {
  auto again = [=, this](auto&&...) {
    RecordFailure(step);
    LoginPull<Reply>(step, request, onReply);
  };
  Send<Reply>(*request, onReply, again, InAnyStatus);
}

void IMLogic::LoginPullConversation(const LoginRun& login, int64_t current, bool more) {
  if (!more) {
    LoginListConversations(*login);
    return GoOnLoginStep(login, Step::Friends);
  }
  auto request = CSPullConversations::New();
  request->Current(current);
  LoginPull<SCPullConversations>(Step::Conversations, request, [=, this](const SCPullConversations& reply) {
    int64_t newest = 0;
    Sqlite::Handle::Transaction transaction(*db_->DataBase);
    for (const ConversationData* data : reply.DatasList()) {
      newest = std::max(newest, data->Timestamp());
      if (!data->Conversation()) {
        LogBadInput("SCPullConversations: an entry without its conversation");
        continue;
      }
      Confirm(*data, loggedIn_);
      if (data->Timestamp() >= login->ConvLastTS) login->Changed.Insert(*data->Conversation());
    }
    transaction.Commit();
    login->ConvNewTS = std::max(login->ConvNewTS, newest);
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
  // He was thrown out meanwhile, or left on another device. The service may have listed it as active all the same.
  for (const Info& info : table.Item(multiChats))
    if (info.State == ConversationState::Valid && !table.Joined(info.Conversation))
      UpdateState(info.Conversation, ConversationState::NotJoin, loggedIn_);
  for (Info& info : table.NeedSync(login.ConvLastTS, multiChats)) {
    login.Changed.Delete(info.Conversation);
    login.ConvInfos.push_back(std::move(info));
  }
  // The stored time of one that was quiet for long and has news now is still the old one.
  for (const Conv& conv : login.Changed.All())
    if (!multiChats.contains(conv.Type)) login.ConvInfos.push_back(table.Item(conv));
}

void IMLogic::LoginPullFriendList(const LoginRun& login) {
  LoginPull<SCPullFriendList>(Step::Friends, CSPullFriendList::New(), [=, this](const SCPullFriendList& reply) {
    Ids removed, inserted;
    db_->TFriend->Init(reply.IdsList(), loggedIn_, removed, inserted);
    db_->TFriend->InitRemark(reply.RemarkNamesList());
    for (const std::string& id : removed) handler_.OnFriendListUpdated(id, false);
    for (const std::string& id : inserted) handler_.OnFriendListUpdated(id, true);
    GoOnLoginStep(login, Step::FriendRequests);
  });
}

void IMLogic::LoginPullFriendRequest(const LoginRun& login) {
  LoginPull<SCPullFriendRequest>(Step::FriendRequests, CSPullFriendRequest::New(), [=, this](const SCPullFriendRequest& reply) {
    std::vector<FriendRequestInfo> removed, inserted;
    db_->TFriendRequest->Init(reply.RequestsList(), loggedIn_, removed, inserted);
    for (const FriendRequestInfo& info : removed) handler_.OnFriendRequestUpdated(info, true);
    for (const FriendRequestInfo& info : inserted) handler_.OnFriendRequestUpdated(info, false);
    GoOnLoginStep(login, Step::BlackList);
  });
}

void IMLogic::LoginPullBlackList(const LoginRun& login) {
  LoginPull<SCPullBlackList>(Step::BlackList, CSPullBlackList::New(), [=, this](const SCPullBlackList& reply) {
    Ids removed, inserted;
    db_->TBlackList->Init(reply.IdsList(), loggedIn_, removed, inserted);
    for (const std::string& id : removed) handler_.OnBlackListUpdated(id, false);
    for (const std::string& id : inserted) handler_.OnBlackListUpdated(id, true);
    GoOnLoginStep(login, Step::LikeStates);
  });
}

void IMLogic::LoginPullMessageLikeState(const LoginRun& login, size_t index) {
  if (index == login->LinkConvInfos.size()) return GoOnLoginStep(login, Step::Collections);
  auto next = [=, this] {
    if (login->Run == run_) LoginPullMessageLikeState(login, index + 1);
  };
  // The main thread may come to it after this client is gone.
  PullMessageLinkeState(login->LinkConvInfos[index], link_.Tie([=, this] { EnqueueTask(next); }), InAnyStatus);
}

void IMLogic::LoginPullColl(const LoginRun& login) {
  LoginPull<SCPullCollections>(Step::Collections, CSPullCollections::New(), [=, this](const SCPullCollections& reply) {
    db_->TCollect->Init(reply.ColMsgsList());
    GoOnLoginStep(login, Step::NewMessages);
  });
}

void IMLogic::LoginPullMessage(const LoginRun& login, size_t index) {
  if (index == login->ConvInfos.size()) return GoOnLoginStep(login, Step::Finish);
  const Info& info = login->ConvInfos[index];
  auto next = [=, this] { LoginPullMessage(login, index + 1); };
  // Without a message, but with a head, it is one that the user emptied. Somebody may also have begun one since the last login.
  bool newDevice = login->ConvLastTS == 0, begun = !newDevice && info.Conversation->Type() == Single;
  if (info.LastMessage || info.HeadMessageVersion > 0 || begun) return PullPage(info, next, InAnyStatus, AllNew);
  // The newest may be a command, which doesn't show: then one of those before it has to.
  auto showOne = [=, this, &info] {
    Info now = db_->TConversation->Item(info.Conversation);
    if (now.LastMessage || now.HeadMessageVersion == info.HeadMessageVersion) next();
    else PullPage(info, next, InAnyStatus, SomeNewest);
  };
  // Later it may be a group that the user took from his list, and what was said since is new to him.
  PullPage(info, showOne, InAnyStatus, newDevice ? OnlyNewest : SomeNewest);
}

void IMLogic::LoginFinish(const LoginRun& login) {
  db_->TConversation->SyncedTimestamp(std::max<int64_t>(login->ConvNewTS, 1));  // 0 is that of a new device
  const bool again = std::exchange(loggedIn_, true);
  status_ = Status::LoggedIn;
  handler_.OnStatusChanged(Status::LoggedIn);
  if (again) RenewMultiChats();
  FireHoldNetNotifies();
}

}  // namespace Tessaly::IM
