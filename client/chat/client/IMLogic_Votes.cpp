// Votes on messages: the user's own, and the totals that a login pulls and the service announces.
#include "chat/client/Operations.h"

namespace Tessaly::IM {

using namespace Proto;

// The store changes only in onResp, once the service has answered, so a request that fails leaves
// the user's stored vote as it was.
void IMLogic::MessageUpDownOp(int64_t msgid, const Conv& conv, int32_t upOp, int32_t downOp, Done successHandler,
                              FailedHandler failedHandler) {
  auto request = About<CSMsgUpDownOp>(conv);
  request->MsgId(msgid);
  request->UpOp(upOp);
  request->DownOp(downOp);
  auto onResp = [=, this](const Held<MessageBase>&) {
    // A message without a row first gets one with zero totals, so that there is a row to carry the
    // vote.
    if (!db_->TMessageState->Item(msgid, conv)) db_->TMessageState->Insert(msgid, conv, 0, 0);
    // Up wins over down: upOp 1 with downOp 1 gives 1, upOp 0 with downOp 1 gives 2, and 0 with 0
    // gives 0, no vote.
    db_->TMessageState->LikeOp(msgid, conv, upOp >= 1 ? 1 : downOp >= 1 ? 2 : 0);
    Post(successHandler);
  };
  NetRequest(*request, onResp, Posting(failedHandler), OnlyLoggedIn);
}

void IMLogic::GetMessageLinkeState(int64_t msgId, const Conv& conv, Handler<int32_t> handler) {
  // Without a row the default state answers 0, no vote; Read gives the same 0 while the store is
  // closed.
  Read(handler, [=, this] { return db_->TMessageState->Item(msgId, conv).value_or(Msg::MessageLikeState()).LikeMyState; });
}

// Each attempt either posts login or hands it on to the next attempt, so a failed pull doesn't
// leave the login waiting for its callback.
void IMLogic::PullMessageLinkeState(const Info& info, Done login, bool logout) {
  Conv conv(info.Conversation);
  auto onReply = [=, this](const SCPullUpDownUpInfo& reply) {
    if (reply.ChgInfoList()) CheckMessageLinkeState(*reply.Conversation(), reply.ChgInfoList());
    Post(login);
  };
  auto onError = [=, this](MsgDef, const Held<MessageBase>& errMsg) {
    RecordFailure(Step::LikeStates);
    ConversationState state;
    // An error that tells the conversation's state is final: the state is stored, the
    // conversation's like states are cleared, and no retry follows.
    if (ConvStateUpdate(errMsg.get(), conv, state)) {
      db_->TConversation->UpdateState(conv, state);
      db_->TMessageState->Clear(conv);
      Joined(conv, false, true);
    } else if (logout && status_ == Status::LoggingIn) {  // until the login gives up
      // The return keeps this attempt from posting login too, which the next one will do.
      return PullMessageLinkeState(info, login, logout);
    }
    Post(login);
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
  // Committed before the handler is told, so that a listener that reads the store finds these
  // totals there.
  transaction.Commit();
  handler_.OnMessageDownUpChgUpdated(conv.Record(), states);
}

}  // namespace Tessaly::IM
