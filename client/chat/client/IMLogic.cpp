#include "chat/client/IMLogic.h"

#include <pthread.h>

#include "chat/client/IMDebugUtil.h"
#include "chat/client/Operations.h"
#include "data/chat/SqliteException.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "net/side/NetLogic.h"
#include "util/Logger.h"
#include "util/codecs/BitConverterEx.h"

namespace Tessaly::IM {

using namespace Proto;
using Utils::BitConverterEx;
using Utils::Logger;

namespace {

constexpr int32_t LoggingInMErrCnt = 3;
constexpr std::chrono::milliseconds ReloginSleepInterval{10};
constexpr size_t IdSize = 4;

// What came from the service; no message where its id is unknown or it is damaged, and the log has said so.
struct Arrival {
  explicit Arrival(Net::Bytes body) {
    try {
      if (body.size() < IdSize) throw CodecError("no room for an id");
      int32_t number;
      BitConverterEx::ToInt32InBigEndianOrder(number, body);
      id = MsgDef(number);
      message = MsgParser::Parse(id, body.subspan(IdSize));
    } catch (const CodecError& error) {
      LogBadInput(Format("message {0}: {1}", id, error.what()));
      damaged = true;
    }
  }

  MsgDef id{};
  Held<MessageBase> message;
  bool damaged = false;
};

// The notification where it is of that class and whole.
template <class Class>
const Class* As(const MessageBase& notify) {
  auto* fitting = dynamic_cast<const Class*>(&notify);
  if (!fitting || Whole(*fitting)) return fitting;
  LogBadInput(Format("{0} lacks a record", notify.ClassName()));
  return nullptr;
}

}  // namespace

struct IMLogic::Request {
  const char* name;
  Handler<Held<MessageBase>> onResp;
  FailedHandler onErr;
  Usable usable;                // none where the reply isn't read
  std::optional<uint32_t> run;  // of those that end with their login
};

IMLogic::IMLogic(Net::NetLogic& net, int32_t netType, IMHandler& handler, const std::string& writable, const std::string& userId)
    : net_(net), netType_(netType), handler_(handler), db_(std::make_unique<DB::DBLogic>(writable, userId)) {
  net_.Register(netType_, link_.Tie([this](Net::NetState state) { OnNetStateChanged(state); }),
                link_.Tie([this](Net::Bytes body) { OnNetNotify(body); }));
  taskThread_ = std::thread([this] { Loop(); });
}

IMLogic::~IMLogic() { Dispose(); }

void IMLogic::Dispose() {
  {
    std::lock_guard hold(lock_);
    if (std::exchange(disposed_, true)) return;
  }
  taskEvent_.notify_one();
  taskThread_.join();
  link_.Cut();
  net_.Unregister(netType_);
  db_->Dispose();
}

void IMLogic::EnqueueTask(Func<void> task) {
  {
    std::lock_guard hold(lock_);
    if (disposed_) return;
    tasks_.Add(std::move(task));
    signalled_ = true;
  }
  taskEvent_.notify_one();
}

void IMLogic::Loop() {
  pthread_setname_np(pthread_self(), "chat tasks");
  for (bool quit = false; !quit;) {
    {
      std::unique_lock hold(lock_);
      taskEvent_.wait(hold, [&] { return signalled_ || disposed_; });
      signalled_ = false, quit = disposed_;
    }
    RunTasks();
    if (std::exchange(relogin_, false) && !quit) {
      std::this_thread::sleep_for(ReloginSleepInterval);
      LoginStart();
    }
  }
  DoLogout();
}

void IMLogic::RunTasks() {
  constexpr char Failure[] = "{0} - {1}: {2} occured when invoking tasks:\n{3}";
  for (;;) try {
      return tasks_.Invoke();
    } catch (const Sqlite::SqliteException&) {
      Logger::Error(Format(Failure, LogTag, "Loop", "SqliteException", host::ExceptionText()));
      db_->SetBroken();
      return handler_.OnDatabaseBroken();
    } catch (...) {
      Logger::Error(Format(Failure, LogTag, "Loop", "Exception", host::ExceptionText()));
    }
}

void IMLogic::NetRequest(const MessageBase& msg, Handler<Held<MessageBase>> onResp, FailedHandler onErr, bool logout,
                         Usable usable) {
  if (!logout && status_ != Status::LoggedIn) return Call(onErr, MsgDef::CCError_Net_Invalid, nullptr);
  std::vector<uint8_t> frame = msg.Bytes();
  frame.insert(frame.begin(), IdSize, 0);
  BitConverterEx::CopyInt32InBigEndianOrder(int32_t(msg.MessageID()), frame);
  IMDebugUtil::LogMsg(true, &msg);

  Request request{msg.ClassName(), std::move(onResp), std::move(onErr), usable, logout ? std::optional(run_.load()) : std::nullopt};
  auto onError = [this, request](Net::NetResponseErrorType why, Net::Bytes body) {
    if (Abandoned(request)) return false;
    bool givenUp = CountFailure();
    if (why != Net::NetResponseErrorType::DataError) {
      bool lost = why == Net::NetResponseErrorType::NetInvalid;
      return Fail(request, givenUp, lost ? MsgDef::CCError_Net_Invalid : MsgDef::CCError_Net_Request_Size_Overflow, nullptr), false;
    }
    Arrival error(body);
    // The service is in trouble, not the request: the connection sends it again.
    if (!givenUp && (error.id == MsgDef::SCError_Server_Error || error.id == MsgDef::SCError_Login_Data)) return true;
    IMDebugUtil::LogMsg(false, error.message.get());
    return Fail(request, givenUp, error.id, error.message), false;
  };
  net_.Request(netType_, std::move(frame), link_.Tie([this, request](Net::Bytes body) { OnReply(request, body); }),
               link_.Tie<bool>(onError));
}

bool IMLogic::Abandoned(const Request& request) const { return request.run && *request.run != run_; }

void IMLogic::OnReply(const Request& request, Net::Bytes body) {
  if (Abandoned(request)) return;
  Arrival reply(body);
  IMDebugUtil::LogMsg(false, reply.message.get());
  if (reply.damaged || (request.usable && !(reply.message && request.usable(*reply.message)))) {
    if (reply.message) LogBadInput(Format("this {0} is no answer to {1}", reply.message->ClassName(), request.name));
    return Fail(request, CountFailure(), reply.id, reply.message);
  }
  loggingInErrCnt_ = 0;
  if (!request.onResp) return;
  EnqueueTask([this, request, message = std::move(reply.message)] {
    if (status_ != Status::LoggedOut && !Abandoned(request)) request.onResp(message);
  });
}

// True where the login gives up.
bool IMLogic::CountFailure() {
  if (loggingInStep_ < LoggingInTStep) return ++loggingInErrCnt_ >= LoggingInMErrCnt;
  loggingInErrCnt_ = 0;
  return false;
}

void IMLogic::Fail(const Request& request, bool givenUp, MsgDef errId, const Held<MessageBase>& errMsg) {
  EnqueueTask([=, this] {
    if (Abandoned(request)) return;
    if (givenUp) return handler_.OnLoggingErrNotify();
    Call(request.onErr, errId, errMsg);
    if (errId != MsgDef::SCError_Database_Data_Mismatch) return;
    db_->SetBroken();
    handler_.OnDatabaseBroken();
  });
}

// An operation whose reply isn't read. `change` follows it in the store.
void IMLogic::Tell(Held<MessageBase> request, Done successHandler, FailedHandler failedHandler, Func<void> change) {
  auto onResp = [=, this](const Held<MessageBase>&) {
    Call(change);
    Post(successHandler);
  };
  EnqueueTask([=, this] { NetRequest(*request, onResp, Posting(failedHandler), false); });
}

// An operation that only changes the store.
void IMLogic::Change(Func<void> change, Done handler) {
  EnqueueTask([=, this] {
    if (db_->IsOpen()) change();
    Post(handler);
  });
}

void IMLogic::OnNetStateChanged(Net::NetState state) {
  if (state == Net::NetState::Connected) EnqueueTask({this, &IMLogic::Relogin});
}

void IMLogic::OnNetNotify(Net::Bytes body) {
  if (Arrival notify(body); notify.message) EnqueueTask([this, message = std::move(notify.message)] { OnNetNotify(message); });
}

void IMLogic::OnNetNotify(const Held<MessageBase>& notify) {
  if (status_ == Status::LoggingIn) holdNotifies_.push_back(notify);
  if (status_ == Status::LoggedIn) DoNetNotify(*notify);
}

void IMLogic::FireHoldNetNotifies() {
  for (const Held<MessageBase>& notify : std::exchange(holdNotifies_, {})) OnNetNotify(notify);
}

void IMLogic::DoNetNotify(const MessageBase& message) {
  IMDebugUtil::LogMsg(false, &message);
  DB::DBLogic& db = *db_;
  auto requestChanged = [&](std::string_view id) { handler_.OnFriendRequestUpdated(db.TFriendRequest->Item(id), false); };
  if (auto* notify = As<SCNMessageReceived>(message)) {
    OnMessageReceived(*notify);
  } else if (auto* notify = As<SCNMyInfoUpdated>(message)) {
    db.TUser->Expire(db.TUser->MyId(), notify->Version());
    PullUser(db.TUser->MyId(), nullptr);
  } else if (auto* notify = As<SCNFriendListUpdated>(message)) {
    std::string id(notify->Id());
    notify->Add() ? db.TFriend->Insert(id) : db.TFriend->Delete(id);
    handler_.OnFriendListUpdated(id, notify->Add());
  } else if (auto* notify = As<SCNFriendRequestReceived>(message)) {
    db.TFriendRequest->Insert(*notify->Request());
    requestChanged(notify->Request()->Id());
  } else if (auto* notify = As<SCNFriendRequestAccepted>(message)) {
    std::string id(notify->Id());
    db.TFriendRequest->Accepted(id, notify->Timestamp());
    db.TFriend->Insert(id);
    requestChanged(id);
    handler_.OnFriendListUpdated(id, true);
  } else if (auto* notify = As<SCNFriendRequestRejected>(message)) {
    db.TFriendRequest->Rejected(notify->Id(), notify->Reason(), notify->Timestamp());
    requestChanged(notify->Id());
  } else if (auto* notify = As<SCNMailNotify>(message)) {
    handler_.OnMailNotify(notify->BoxType());
  } else if (auto* notify = As<SCNoticeChg>(message)) {
    db.TGroupNotices->Update(notify->GroupId(), *notify->ChgNotice());
    handler_.OnGroupNoticesUpdated(std::string(notify->GroupId()), notify->ChgNotice());
  } else if (auto* notify = As<SCMsgDownUpChg>(message)) {
    CheckMessageLinkeState(*notify->Conversation(), notify->ChgInfoList());
  }
}

}  // namespace Tessaly::IM
