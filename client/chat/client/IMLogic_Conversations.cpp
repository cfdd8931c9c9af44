/*
 * Answers queries about conversations from the local store and carries their changes between store
 * and service. Queries hand Read a lambda that asks the conversation table. Clearing the unread
 * count and removing a conversation tell the service first where the conversation is Valid, and
 * touch the store once it agrees or says that the conversation is gone. The top and silent flags
 * are changed in the store, with no request sent from here. In the other direction a pulled
 * ConversationData goes through Confirm, which the login uses too. Events go out after the store
 * has changed.
 */
#include "chat/client/Operations.h"

namespace Tessaly::IM {

using namespace Proto;

// The overloads below build a filter and end here. The lambda holds its own copy of it, so the
// caller's object may go once this returns.
void IMLogic::GetJoinedConversations(const ConversationFilter& filter, Handler<HeldVector<Conversation>> handler) {
  Read(handler, [=, this] { return db_->TConversation->GetJoins(filter); });
}

void IMLogic::GetJoinedConversations(Handler<HeldVector<Conversation>> handler) {
  GetJoinedConversations(ConversationFilter(), handler);
}

void IMLogic::GetJoinedConversations(ConversationType convType, int32_t convLine, Handler<HeldVector<Conversation>> handler) {
  GetJoinedConversations(ConversationFilter(convType, convLine), handler);
}

void IMLogic::GetJoinedConversations(const std::set<ConversationType>& convTypes, const std::set<int32_t>& convLines,
                                     Handler<HeldVector<Conversation>> handler) {
  GetJoinedConversations(ConversationFilter(convTypes, convLines), handler);
}

void IMLogic::GetConversationInfos(const ConversationFilter& filter, Handler<std::vector<Info>> handler) {
  Read(handler, [=, this] { return db_->TConversation->Item(filter); });
}

void IMLogic::GetConversationInfos(ConversationType convType, int32_t convLine, Handler<std::vector<Info>> handler) {
  GetConversationInfos(ConversationFilter(convType, convLine), handler);
}

void IMLogic::GetConversationInfos(const std::set<ConversationType>& convTypes, const std::set<int32_t>& convLines,
                                   Handler<std::vector<Info>> handler) {
  GetConversationInfos(ConversationFilter(convTypes, convLines), handler);
}

void IMLogic::GetConversationInfo(const Conv& conv, Handler<std::optional<Info>> handler) {
  Read(handler, [=, this] { return db_->TConversation->Item(conv); });
}

// What the service no longer has can still be read and removed here.
IMLogic::FailedHandler IMLogic::UnlessGone(const Conv& conv, Done change, FailedHandler failedHandler) {
  // If the conversation is gone, change runs in place of failedHandler, so the caller hears of a
  // success.
  return [=, this](MsgDef errId, const Held<MessageBase>& errMsg) {
    if (IsGone(conv, errId, errMsg, true)) change();
    else Post(failedHandler, errId, errMsg);
  };
}

// The service knows it. What the user has read on another device is read here too.
void IMLogic::Confirm(const ConversationData& data, bool tell) {
  Conv conv(*data.Conversation());
  DB::TConversation& table = *db_->TConversation;
  // Before the early return, so that the conversation is recorded even when nothing in it is
  // unread.
  table.Insert(conv, data.HeadSequenceId());
  UnreadCount before = table.Item(conv).Unread;
  if (before.Total() == 0) return;
  // During a login this runs inside the transaction that LoginPullConversation holds open, so
  // Transaction has to bear nesting.
  Sqlite::Handle::Transaction transaction(*db_->DataBase);
  UnreadCount left = db_->TMessage->Read(conv, data.HeadSequenceId());
  table.UpdateUnread(conv, left);
  transaction.Commit();
  // With 5 unread before and 2 left the event goes out; with 5 left it doesn't. The first login
  // passes tell as false and stays silent.
  if (tell && left != before) handler_.OnConversationInfoUnreadUpdated(table.Item(conv));
}

void IMLogic::ConversationInfoUnreadClear(const Conv& conv, Done successHandler, FailedHandler failedHandler) {
  EnqueueTask([=, this] {
    // Taken once, before the request, so that service and store get the same head: if it is 40
    // here and 41 arrives meanwhile, both are read up to 40.
    Info info = db_->IsOpen() ? db_->TConversation->Item(conv) : Info();
    auto clear = [=, this] {
      Sqlite::Handle::Transaction transaction(*db_->DataBase);
      // What has come while the service was told stays unread.
      db_->TConversation->Read(conv, info.HeadMessageVersion);
      db_->TConversation->UpdateUnread(conv, db_->TMessage->Read(conv, info.HeadMessageVersion));
      transaction.Commit();
      // Without a cached entry the event still names the conversation, with the other fields at
      // their defaults.
      handler_.OnConversationInfoUnreadUpdated(db_->TConversation->Cached(conv).value_or(Info{.Conversation = conv.Record()}));
      Post(successHandler);
    };
    if (info.State != ConversationState::Valid) return clear();
    ConversationSyncHead(conv, info.HeadMessageVersion, info.HeadMessageId, clear, UnlessGone(conv, clear, failedHandler));
  });
}

void IMLogic::ConversationSyncHead(const Conv& conv, int64_t head, int64_t headId, Done successHandler,
                                   FailedHandler failedHandler) {
  auto request = About<CSConversationSyncHead>(conv);
  request->Head(head);
  request->HeadId(headId);
  NetRequest(*request, [=](const Held<MessageBase>&) { Call(successHandler); }, failedHandler, OnlyLoggedIn);
}

void IMLogic::ConversaionInfoRemove(const Conv& conv, Done successHandler, FailedHandler failedHandler) {
  EnqueueTask([=, this] {
    Info info = db_->IsOpen() ? db_->TConversation->Item(conv) : Info();
    // Takes any arguments, because it serves as the reply handler, as the change for UnlessGone
    // and as a plain call.
    auto remove = [=, this](auto&&...) {
      // One transaction for the three tables, so that no messages or states stay behind without
      // their conversation.
      Sqlite::Handle::Transaction transaction(*db_->DataBase);
      db_->TConversation->Delete(conv);
      db_->TMessage->Clear(conv);
      db_->TMessageState->Clear(conv);
      transaction.Commit();
      // Read before the deletion, since the table can't supply it any more.
      handler_.OnConversationInfoRemoved(info);
      Post(successHandler);
    };
    if (info.State != ConversationState::Valid) return remove();
    NetRequest(*About<CSConversationRemove>(conv), remove, UnlessGone(conv, remove, failedHandler), OnlyLoggedIn);
  });
}

void IMLogic::SyncConversation(const Conv& conv, Handler<Held<ConversationData>> handler) {
  // A failed pull gives null: nothing is confirmed then, but the handler is still answered.
  PullConversation(conv, [=, this](const Held<ConversationData>& data) {
    if (data) Confirm(*data, true);
    Post(handler, data);
  });
}

void IMLogic::ConversationInfoSetTop(const Conv& conv, bool top, Done handler) {
  auto change = [=, this] {
    db_->TConversation->Get(conv, true);
    db_->TConversation->UpdateTop(conv, top);
    // Read back after the update, so that the event carries the new flag.
    handler_.OnConversationInfoTopUpdated(db_->TConversation->Item(conv));
  };
  Change(change, handler);
}

void IMLogic::ConversationInfoSetSilent(const Conv& conv, bool silent, Done handler) {
  auto change = [=, this] {
    db_->TConversation->Get(conv, true);
    db_->TConversation->UpdateSilent(conv, silent);
    handler_.OnConversationInfoSilentUpdated(db_->TConversation->Item(conv));
  };
  Change(change, handler);
}

}  // namespace Tessaly::IM
