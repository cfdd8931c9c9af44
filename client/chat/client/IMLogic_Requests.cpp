// A request's way out, and its answer's way back: read on the connection's thread, and handled as a task.
#include "chat/client/IMDebugUtil.h"
#include "chat/client/Operations.h"
#include "host/base/Format.h"
#include "net/side/NetLogic.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {
// CountFailure counts 1, 2, 3 and gives up at 3, unless the count is set back to 0 in between.
constexpr int32_t LoggingInMErrCnt = 3;
}

struct IMLogic::Request {
  const char* name;
  Handler<Held<MessageBase>> onResp;
  FailedHandler onErr;
  Usable usable;                // none where the reply isn't read
  std::optional<uint32_t> run;  // of those that end with their login
};

void IMLogic::NetRequest(const MessageBase& msg, Handler<Held<MessageBase>> onResp, FailedHandler onErr, bool logout,
                         Usable usable) {
  // Refused on the spot: onErr is called from here, not through Fail, and no failure is counted.
  if (!logout && status_ != Status::LoggedIn) return Call(onErr, MsgDef::CCError_Net_Invalid, nullptr);
  IMDebugUtil::LogMsg(true, &msg);

  Request request{msg.ClassName(), std::move(onResp), std::move(onErr), usable, logout ? std::optional(run_.load()) : std::nullopt};
  auto onReply = [this, request](Net::Bytes body) { OnReply(request, body); };
  auto onError = [this, request](Net::NetResponseErrorType why, Net::Bytes body) { return OnError(request, why, body); };
  net_.Request(netType_, Envelope::Wrap(msg), link_.Tie(onReply), link_.Tie<bool>(onError));
}

// A request sent in run 4 is abandoned once run_ is 5. One sent without logout has no run and
// outlives the change.
bool IMLogic::Abandoned(const Request& request) const { return request.run && *request.run != run_; }

void IMLogic::OnReply(const Request& request, Net::Bytes body) {
  if (Abandoned(request)) return;
  Envelope reply = Envelope::Open(body, LogBadInput);
  IMDebugUtil::LogMsg(false, reply.message.get());
  const bool isAnswer = !request.usable || (reply.message && request.usable(*reply.message));
  if (reply.damaged || !isAnswer) {
    if (reply.message) LogBadInput(Format("this {0} is no answer to {1}", reply.message->ClassName(), request.name));
    // The error id is that of the reply itself. An onErr that gets the very id it waited for knows
    // that the reply was unusable; PullPage and LoadMessages then ask for less.
    return Fail(request, CountFailure(), reply.id, reply.message);
  }
  loggingInErrCnt_ = 0;
  if (!request.onResp) return;
  EnqueueTask([this, request, message = std::move(reply.message)] {
    // Checked again, as a logout or a new login may come between the reading and the task.
    if (status_ != Status::LoggedOut && !Abandoned(request)) request.onResp(message);
  });
}

// True has the connection send it again.
bool IMLogic::OnError(const Request& request, Net::NetResponseErrorType why, Net::Bytes body) {
  if (Abandoned(request)) return false;
  // Counted before the choice to resend, so resends use up the login's tries: from a count of 0, a
  // service in trouble gets true twice, and the third failure goes to Fail.
  bool givenUp = CountFailure();
  if (why != Net::NetResponseErrorType::DataError) {
    bool lost = why == Net::NetResponseErrorType::NetInvalid;
    Fail(request, givenUp, lost ? MsgDef::CCError_Net_Invalid : MsgDef::CCError_Net_Request_Size_Overflow, nullptr);
    return false;
  }
  Envelope error = Envelope::Open(body, LogBadInput);
  bool serviceInTrouble = error.id == MsgDef::SCError_Server_Error || error.id == MsgDef::SCError_Login_Data;
  if (serviceInTrouble && !givenUp) return true;
  IMDebugUtil::LogMsg(false, error.message.get());
  Fail(request, givenUp, error.id, error.message);
  return false;
}

// True where the login gives up.
bool IMLogic::CountFailure() {
  // Failures count only below this step; later ones put the count back to 0 and can't end the
  // login.
  if (loggingInStep_ < LoggingInTStep) return ++loggingInErrCnt_ >= LoggingInMErrCnt;
  loggingInErrCnt_ = 0;
  return false;
}

void IMLogic::Fail(const Request& request, bool givenUp, MsgDef errId, const Held<MessageBase>& errMsg) {
  EnqueueTask([=, this] {
    if (Abandoned(request)) return;
    // A login that gives up is reported as a whole; the request's own onErr isn't called then.
    if (givenUp) return handler_.OnLoggingErrNotify();
    Call(request.onErr, errId, errMsg);
    if (errId != MsgDef::SCError_Database_Data_Mismatch) return;
    db_->SetBroken();
    handler_.OnDatabaseBroken();
  });
}

}  // namespace Tessaly::IM
