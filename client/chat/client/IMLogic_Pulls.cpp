// How messages come: pulled forward from a conversation's head, or loaded backward into its history. A notification holds no
// message, it only says that there are new ones:
//
//   OnMessageReceived -> CheckMessageReceived -> PullPage -> OnPulled -> PullPage again, or PullEnded
#include "chat/client/Operations.h"
#include "chat/store/MessagePage.h"

namespace Tessaly::IM {

using namespace Proto;

namespace {

constexpr int64_t NothingNewer = INT64_MIN;

void KeepNewest(IMLogic::Messages& msgs, int32_t count) {
  std::ranges::stable_sort(msgs, {}, [](const Msg::Message& msg) { return std::pair(msg.Timestamp, msg.Index); });
  msgs.erase(msgs.begin(), msgs.end() - std::clamp<ptrdiff_t>(count, 0, std::ssize(msgs)));
}

// Of those with a version, only the run that ends right below `from` stays. Gives the oldest of the run, or `from`.
MessagePage::Position KeepUnbrokenRun(IMLogic::Messages& msgs, MessagePage::Position from) {
  std::map<int64_t, int64_t, std::greater<>> ids;
  for (const Msg::Message& msg : msgs)
    if (msg.Version != 0) ids[msg.Version] = msg.Id;
  MessagePage::Position oldest = from;
  for (auto [version, id] : ids) {
    if (version != host::WrapSub<int64_t>(oldest.Version, 1)) break;
    oldest = {version, id};
  }
  std::erase_if(msgs, [&](const Msg::Message& msg) {
    return msg.Version != 0 && (msg.Version < oldest.Version || msg.Version >= from.Version);
  });
  return oldest;
}

}  // namespace

void IMLogic::OnMessageReceived(const SCNMessageReceived& notify) {
  Conv conv(*notify.Conversation());
  Info info = db_->TConversation->Item(conv);
  if (info.HeadMessageVersion > 0) return CheckMessageReceived(info, notify.Current());

  // Without the read mark that the service knows, all its messages would be unread.
  auto [entry, first] = pullingDataConvs_.emplace(conv, notify.Current());
  entry->second = std::max(entry->second, notify.Current());
  if (!first) return;
  PullConversation(conv, [this, conv, run = run_.load()](const Held<ConversationData>& data) {
    if (run != run_) return;
    if (data) db_->TConversation->Insert(conv, data->HeadSequenceId());
    // Read anew: a pull that was under way may have moved the head meanwhile.
    CheckMessageReceived(db_->TConversation->Item(conv), pullingDataConvs_.extract(conv).mapped());
  });
}

void IMLogic::CheckMessageReceived(const Info& info, int64_t current) {
  auto [entry, first] = pullingMsgConvs_.emplace(info.Conversation, NothingNewer);
  if (first) PullPage(info, nullptr, InAnyStatus, AllNew);
  else entry->second = std::max(entry->second, current);
}

void IMLogic::PullConversation(const Conv& conv, Handler<Held<ConversationData>> handler) {
  Send<SCPullConversation>(
      *About<CSPullConversation>(conv), [=](const SCPullConversation& reply) { Call(handler, reply.Data()); },
      [=](auto&&...) { Call(handler, nullptr); });
}

void IMLogic::PullMessage(Info info, bool more, Done login, bool logout, int32_t num) {
  if (more) PullPage(std::move(info), std::move(login), logout, num);
  else PullEnded(info, login);
}

void IMLogic::PullPage(Info info, Done login, bool logout, int32_t num) {
  Conv conv(info.Conversation);
  bool tell = !login || loggedIn_;  // what the first login finds is no news
  auto request = About<CSPullMessage>(conv);
  request->Current(info.HeadMessageVersion);
  request->Num(num);
  auto onReply = [=, this](const SCPullMessage& reply) mutable {
    OnPulled(info, reply, tell);
    PullMessage(info, reply.More(), login, InAnyStatus, AllNew);
  };
  auto onError = [=, this](MsgDef errId, const Held<MessageBase>& errMsg) {
    if (errId == MsgDef::SCPullMessage) {  // the page is too long or damaged: a shorter one may do without the line that is
      loggingInErrCnt_ = 0;
      if (num == OnlyNewest) PullEnded(info, login);
      else PullPage(info, login, InAnyStatus, num == AllNew ? SomeNewest : num / 2);
    } else if (IsGone(conv, errId, errMsg, tell)) {
      PullEnded(info, login);
    } else if (login && logout && status_ == Status::LoggingIn) {
      PullPage(info, login, InAnyStatus, num);  // until the login gives up
    } else {
      pullingMsgConvs_.erase(conv);  // the next notification pulls
    }
  };
  Send<SCPullMessage>(*request, onReply, onError, logout);
}

void IMLogic::OnPulled(Info& info, const SCPullMessage& reply, bool tell) {
  Conv conv(info.Conversation);
  DB::TConversation& table = *db_->TConversation;
  if (std::optional<Info> stored = table.Cached(conv); stored && stored->State != ConversationState::Valid)
    UpdateState(conv, ConversationState::Valid, tell);
  Joined(conv, true, tell);

  MessagePage page = MessagePage::Pulled(*db_, conv, reply.MessagesList(), info.ReadedMessageVersion);
  if (page.Newest.Version > info.HeadMessageVersion) {
    info.HeadMessageVersion = page.Newest.Version;
    info.HeadMessageId = page.Newest.Id;
  }
  info.Timestamp = std::max(info.Timestamp, page.Timestamp);
  if (!reply.MessagesList().empty()) MultiChatExpire(conv, info.Timestamp);

  if (!tell) return;
  Info now = table.Item(conv);
  handler_.OnReceiveMessage(now, page.Shown, reply.More());
  for (const Message& msg : page.Recalled) handler_.OnRecallMessage(msg);
  if (page.UnreadChanged) handler_.OnConversationInfoUnreadUpdated(now);
}

// A login goes on. Otherwise it pulls once more where a newer message was announced meanwhile.
void IMLogic::PullEnded(const Info& info, const Done& login) {
  if (login) return login();
  auto announced = pullingMsgConvs_.find(info.Conversation);
  if (announced == pullingMsgConvs_.end()) return;
  if (info.HeadMessageVersion >= announced->second) return void(pullingMsgConvs_.erase(announced));
  announced->second = NothingNewer;
  PullPage(info, nullptr, InAnyStatus, AllNew);
}

// Whether the service refused because it no longer has the conversation for the user; then that is stored.
bool IMLogic::IsGone(const Conv& conv, MsgDef errId, const Held<MessageBase>& errMsg, bool tell) {
  if (ConversationState state; ConvStateUpdate(errMsg.get(), conv, state)) {
    UpdateState(conv, state, tell);
    Joined(conv, false, tell);
    return true;
  }
  bool gone = errId == MsgDef::SCError_Player_Empty || errId == MsgDef::SCError_Conversation_Empty;
  if (gone) loggingInErrCnt_ = 0;  // keeps nobody out of the chat
  return gone;
}

void IMLogic::UpdateState(const Conv& conv, ConversationState state, bool tell) {
  db_->TConversation->UpdateState(conv, state);
  if (tell) handler_.OnConversationInfoStateChanged(db_->TConversation->Cached(conv));
}

void IMLogic::Joined(const Conv& conv, bool join, bool tell) {
  if (conv.Type == Single) return;
  bool changed = join ? db_->TConversation->Join(conv) : db_->TConversation->Leave(conv);
  if (changed && tell) handler_.OnJoinConversationChanged(conv.Record(), join);
}

void IMLogic::LoadMessages(int64_t msgVer, int64_t msgId, const Conv& conv, int32_t count, Handler<Messages> handler) {
  EnqueueTask([=, this] {
    auto msgs = std::make_shared<Messages>();
    LoadMessages(conv, count, msgVer, msgId, msgs, [=, this] {
      Renew(*msgs);
      KeepNewest(*msgs, count);
      Post(handler, *msgs);
    });
  });
}

// While the last of them came, the first may have been recalled, deleted or sent.
void IMLogic::Renew(Messages& msgs) {
  std::erase_if(msgs, [this](Message& msg) {
    std::optional<Message> now = db_->TMessage->Item(msg.Index, false);
    if (now) msg = std::move(*now);
    return !now;
  });
}

void IMLogic::LoadMessages(const Conv& conv, int32_t count, int64_t curVer, int64_t curId, std::shared_ptr<Messages> msgs,
                           Done handler) {
  auto request = About<CSLoadMessage>(conv);
  request->Count(count);
  request->CurrentSequenceId(curVer);
  request->CurrentMessageId(curId);
  auto onReply = [=, this](const SCLoadMessage& reply) {
    Joined(conv, true, true);
    db_->TConversation->Get(conv, true);
    MessagePage page = MessagePage::Loaded(*db_, conv, reply.MessagesList());
    if (!reply.MessagesList().empty()) MultiChatExpire(conv, page.Timestamp);
    std::ranges::move(page.Shown, std::back_inserter(*msgs));
    for (const Message& msg : page.Recalled) handler_.OnRecallMessage(msg);
    if (page.UnreadChanged) handler_.OnConversationInfoUnreadUpdated(db_->TConversation->Item(conv));

    if (std::ssize(*msgs) >= count || !reply.More()) return Call(handler);
    auto from = page.Oldest.Version < curVer ? page.Oldest : MessagePage::Position{curVer, curId};
    LoadMessages(conv, count, from.Version, from.Id, msgs, handler);
  };
  auto onError = [=, this](MsgDef errId, const Held<MessageBase>& errMsg) {
    if (errId == MsgDef::SCLoadMessage && count > 1) return LoadMessages(conv, count / 2, curVer, curId, msgs, handler);
    IsGone(conv, errId, errMsg, true);
    Call(handler);
  };
  Send<SCLoadMessage>(*request, onReply, onError);
}

void IMLogic::SyncMessages(int64_t index, int64_t version, int64_t id, int32_t count, Handler<Messages> handler) {
  if (!handler) return;
  EnqueueTask([=, this] {
    std::optional<Conv> conv = db_->IsOpen() ? db_->TMessage->Conversation(index) : std::nullopt;
    if (!conv) return Post(handler, Messages());
    Messages msgs = db_->TMessage->Item(index, conv, true, count, true);
    // One that the service doesn't know has neither, nor has the caller's copy of one just sent.
    auto [knownVersion, knownId] = version ? std::pair(version, id) : db_->TMessage->KnownFrom(index, *conv);
    MessagePage::Position from = KeepUnbrokenRun(msgs, {knownVersion, knownId});
    std::erase_if(msgs, [](const Message& msg) { return msg.Removed || msg.Content->Flag() == NoPersist; });
    if (std::ssize(msgs) == count) return Post(handler, msgs);

    auto loaded = std::make_shared<Messages>();
    LoadMessages(*conv, count, from.Version, from.Id, loaded, [=, this] {
      Messages all = *loaded;
      for (const Message& msg : msgs)
        if (std::ranges::count(*loaded, msg.Index, &Message::Index) == 0) all.push_back(msg);
      Renew(all);
      KeepNewest(all, count);
      Post(handler, all);
    });
  });
}

}  // namespace Tessaly::IM
