// What the user does with messages: reads, writes, removes, collects and translates them.
#include "chat/client/Operations.h"
#include "localization/LocalizationMod.h"
#include "net/side/NetLogic.h"

namespace Tessaly::IM {

using namespace Proto;
using Msg::MessageState;

void IMLogic::GetMessage(int64_t index, Handler<std::optional<Message>> handler) {
  Read(handler, [=, this] { return db_->TMessage->Item(index, false); });
}

void IMLogic::GetMessage(int64_t idOrVersion, const Conv& conv, bool id, Handler<std::optional<Message>> handler) {
  Read(handler, [=, this] { return db_->TMessage->Item(idOrVersion, conv, id, false); });
}

// The index alone is enough: the conversation to stay in is looked up from that message.
void IMLogic::GetMessages(int64_t index, bool before, int32_t count, Handler<Messages> handler) {
  Read(handler, [=, this] { return db_->TMessage->Item(index, db_->TMessage->Conversation(index), before, count, false); });
}

void IMLogic::LastMessages(int64_t convType, int32_t convLine, int32_t count, Handler<Messages> successHandler) {
  Read(successHandler, [=, this] { return db_->TMessage->LastMessages(convType, convLine, count); });
}

void IMLogic::InsertMessage(const Conv& conv, const Msg::MessageContent& content, Handler<Message> handler) {
  // Cloned at the call, because the task runs later, when the caller's content may be changed or
  // gone.
  EnqueueTask([=, this, content = content.Clone()] { Post(handler, InsertMessage(conv, content)); });
}

IMLogic::Message IMLogic::InsertMessage(const Conv& conv, std::shared_ptr<Msg::MessageContent> content) {
  Message msg(db_->UserId(), net_.CurrentTimestamp(), conv.Record(), std::move(content));
  // While the store is closed the message goes back without a row. Its Index is then 0, by which
  // SendMessage knows that there is nothing to update.
  if (!db_->IsOpen()) return msg;
  Sqlite::Handle::Transaction transaction(*db_->DataBase);
  // The conversation has to be there before its message, and UpdateLastMsg, which is given no
  // message, comes last so as to find the new one in the table. One transaction keeps the three
  // together.
  db_->TConversation->Get(conv, true);
  db_->TMessage->Insert(msg, false);
  db_->TConversation->UpdateLastMsg(conv);
  transaction.Commit();
  return msg;
}

void IMLogic::SendMessage(const Conv& conv, const Msg::MessageContent& content, bool ingnoreCheckSenstive,
                          Handler<Message> preparedHandler, SentHandler successHandler, FailedHandler failedHandler) {
  EnqueueTask([=, this, content = content.Clone()] {
    Message prepared = InsertMessage(conv, content), msg = prepared;
    // This thread goes on reading these two.
    msg.Conversation = conv.Record();
    msg.Payload = prepared.Payload->Clone();
    // Posted ahead of sending, so that the caller has the message before hearing what became of
    // it.
    Post(preparedHandler, prepared);
    SendMessage(std::move(msg), ingnoreCheckSenstive, Posting(successHandler), Posting(failedHandler));
  });
}

// Runs as part of a queued task, for a new message as well as a saved one. Both callers have
// wrapped the handlers with Posting, which is why they are invoked by Call here and not posted
// again.
void IMLogic::SendMessage(Message msg, bool ingnoreCheckSenstive, SentHandler successHandler, FailedHandler failedHandler) {
  Conv conv(msg.Conversation);
  auto request = About<CSSendMessage>(conv);
  request->Payload(msg.Payload->Clone());
  request->IngnoreCheckSenstive(ingnoreCheckSenstive);
  auto onReply = [=, this](const SCSendMessage& reply) mutable {
    msg.Id = reply.Id();
    msg.Timestamp = reply.Timestamp();
    msg.State = MessageState::Sent;
    // Index 0 stands for a message that was not stored; then only the event and the handler
    // follow. Otherwise the row and the conversation take over what the service replied before
    // anyone is told.
    if (msg.Index != 0) {
      Sqlite::Handle::Transaction transaction(*db_->DataBase);
      db_->TMessage->SendSuccess(msg);
      db_->TConversation->UpdateTimestamp(conv, msg.Timestamp);
      db_->TConversation->UpdateLastMsg(conv);
      transaction.Commit();
    }
    handler_.OnSendMessageSuccess(msg);
    Call(successHandler, msg.Id, msg.Timestamp);
  };
  auto onError = [=, this](MsgDef errId, const Held<MessageBase>& errMsg) mutable {
    msg.State = MessageState::SendFailed;
    // A failure can also come while the store is closed, for instance for a message sent before
    // the first login.
    if (msg.Index != 0 && db_->IsOpen()) db_->TMessage->SendFailed(msg);
    handler_.OnSendMessageFailed(msg, errId, errMsg);
    Call(failedHandler, errId, errMsg);
  };
  Send<SCSendMessage>(*request, onReply, onError);
}

void IMLogic::SendSavedMessage(int64_t msgIndex, SentHandler successHandler, FailedHandler failedHandler) {
  EnqueueTask([=, this] {
    if (!db_->IsOpen()) return Post(failedHandler, MsgDef::CCError_Net_Invalid, nullptr);
    // The message keeps its Index, so the outcome is written to the row it already has and no
    // second one is made. An unknown index fails with CCError_Param_Error, a closed store with
    // CCError_Net_Invalid.
    std::optional<Message> msg = db_->TMessage->Item(msgIndex, false);
    if (!msg) return Post(failedHandler, MsgDef::CCError_Param_Error, nullptr);
    SendMessage(std::move(*msg), false, Posting(successHandler), Posting(failedHandler));
  });
}

void IMLogic::MessageDelete(int64_t index, Done handler) {
  auto change = [=, this] {
    if (std::optional<Info> info = db_->TMessage->Delete(index)) handler_.OnConversationInfoUnreadUpdated(*info);
  };
  Change(change, handler);
}

void IMLogic::MessageClear(const Conv& conv, Done handler) {
  auto change = [=, this] {
    db_->TMessage->Clear(conv);
    db_->TMessageState->Clear(conv);
    Info info = db_->TConversation->Item(conv);
    if (info.Unread.Total() == 0) return;
    // The assignment empties info as well, so that the event below carries the same zeros as the
    // store.
    db_->TConversation->UpdateUnread(conv, info.Unread = {});
    handler_.OnConversationInfoUnreadUpdated(info);
  };
  Change(change, handler);
}

void IMLogic::MessageClear(const Conv& conv, int64_t timestamp, Done handler) {
  auto change = [=, this] {
    UnreadCount cleared;
    db_->TMessage->Clear(conv, timestamp, cleared);
    if (cleared.Total() == 0) return;
    Info info = db_->TConversation->Item(conv);
    // Nothing is taken off a total that is already 0, or the counts would turn negative. Otherwise
    // just the removed messages are subtracted, each kind by itself: 5 unread with 2 of them
    // cleared leaves 3.
    if (info.Unread.Total() == 0) return;
    info.Unread.Add(MessageState::Unread, -cleared.Unread);
    info.Unread.Add(MessageState::Mentioned, -cleared.Mentioned);
    info.Unread.Add(MessageState::MentionedAll, -cleared.MentionedAll);
    db_->TConversation->UpdateUnread(conv, info.Unread);
    handler_.OnConversationInfoUnreadUpdated(info);
  };
  Change(change, handler);
}

void IMLogic::MessageMarkFailed(int64_t index, Done handler) {
  Change([=, this] { db_->TMessage->MarkFailed(index); }, handler);
}

void IMLogic::MessageMarkPlayed(int64_t index, Done handler) {
  Change([=, this] { db_->TMessage->MarkPlayed(index); }, handler);
}

void IMLogic::MessageRecall(const Conv& conv, int64_t id, Done successHandler, FailedHandler failedHandler) {
  // Only asks the service; the stored message isn't touched here.
  auto request = About<CSMessageRecall>(conv);
  request->Id(id);
  Tell(request, successHandler, failedHandler);
}

void IMLogic::DoCSTranslator(const std::string& msgId, const std::string& txt, Done successHandler, FailedHandler failedHandler) {
  auto request = CSTranslateMsg::New();
  request->MsgId(msgId);
  request->SourceLanguageText(txt);
  request->TargetLanguageCode(int32_t(SlgGame::LocalizationMod::Inst().CurrentLanguage()));
  // The success handler just learns that a reply came. The text itself goes out through
  // OnSCTranslateMsg, together with the msgId that tells which message it belongs to.
  auto onReply = [=, this](const SCTranslateMsg& reply) {
    Post(successHandler);
    OnSCTranslator(reply);
  };
  Ask<SCTranslateMsg>(request, onReply, failedHandler);
}

void IMLogic::OnSCTranslator(const SCTranslateMsg& notify) {
  handler_.OnSCTranslateMsg(std::string(notify.MsgId()), std::string(notify.TargetLanguageText()));
}

void IMLogic::GetCollectMessageList(Handler<HeldVector<CollectionMsg>> handler) {
  Read(handler, [this] { return db_->TCollect->All(); });
}

void IMLogic::CollectMessageAdd(int64_t colId, const std::string& collectionMsg, Handler<Held<CollectionMsg>> successHandler,
                                FailedHandler failedHandler) {
  auto request = CSCollectMsg::New();
  request->CollectId(colId);
  request->CollectionMsg(collectionMsg);
  auto onReply = [=, this](const SCCollectMsg& reply) {
    // A reply without the entry changes nothing in the store, but the success handler is still
    // told.
    if (reply.ColMsgs()) db_->TCollect->Add(*reply.ColMsgs());
    Post(successHandler, Held(reply.ColMsgs()));
  };
  Ask<SCCollectMsg>(request, onReply, failedHandler);
}

void IMLogic::CollectMessageRemove(int64_t cancelColId, Done successHandler, FailedHandler failedHandler) {
  auto request = CSCancelCollectMsg::New();
  request->CancelColId(cancelColId);
  Tell(request, successHandler, failedHandler, [=, this] { db_->TCollect->Remove(cancelColId); });
}

}  // namespace Tessaly::IM
