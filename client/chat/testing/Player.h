#pragma once
// For tests: a chat client with its connection, and what it tells as short lines.
#include <gmock/gmock.h>

#include "chat/client/IMLogic.h"
#include "chat/contents/MessageKinds.h"
#include "host/base/Format.h"
#include "net/side/NetLogic.h"
#include "util/EnumValues.h"

namespace Tessaly::IM {

// Its text, or the name of its type.
inline std::string Words(const Msg::Message& msg) {
  auto* text = dynamic_cast<const Msg::TextMessageContent*>(msg.Content.get());
  return text ? text->Content : Format("<{0}>", NameOf(msg.Content->Type()));
}
inline std::string Words(const std::vector<Msg::Message>& msgs) {
  std::string all;
  for (const Msg::Message& msg : msgs) all += (all.empty() ? "" : " ") + Words(msg);
  return all;
}

class Player {
 public:
  using Lines = std::vector<std::string>;

  Player(std::string id, std::string folder, const Net::NetLogicConfig& config)
      : id(std::move(id)), folder(std::move(folder)), net(nullptr, config) {
    Listen();
    Restart();
  }

  // A new client on the same connection and files.
  void Restart() {
    chat.reset();
    chat.emplace(net, 0, hub, folder, id);
  }
  IMLogic* operator->() { return &*chat; }

  // Runs the main thread's side until it is so.
  bool Until(const std::function<bool()>& so) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    for (hub.Update(); !so(); hub.Update()) {
      if (std::chrono::steady_clock::now() > end) {
        ADD_FAILURE() << id << " waited in vain, after " << testing::PrintToString(heard);
        return false;
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
  }
  // Waits for that line; takes and gives all up to it.
  Lines Hear(const std::string& line) {
    SCOPED_TRACE(line);
    if (!Until([&] { return std::ranges::count(heard, line) > 0; })) return {};
    Lines taken(heard.begin(), std::ranges::find(heard, line) + 1);
    heard.erase(heard.begin(), heard.begin() + std::ssize(taken));
    return taken;
  }
  // All that the operations so far tell without the service.
  Lines Rest() {
    chat->GetMyUserId([this](const std::string&) { heard.push_back("."); });
    Lines lines = Hear(".");
    if (!lines.empty()) lines.pop_back();
    return lines;
  }

  // Calls an operation with a handler, and gives what that gets.
  template <class Result, class Operation>
  Result Get(Operation operation) {
    auto result = std::make_shared<std::optional<Result>>();
    operation([result](const Result& answer, auto...) { *result = answer; });
    if (!Until([&] { return result->has_value(); })) throw std::runtime_error("no answer");
    return **result;
  }
  // The same for one that succeeds or fails: the error's id, or 0.
  template <class Operation>
  uint32_t Try(Operation operation) {
    return Get<uint32_t>([&](auto answer) {
      operation([=](auto&&...) { answer(0); }, [=](Proto::MsgDef error, auto&&) { answer(uint32_t(error)); });
    });
  }
  IMLogic::Done Tells(std::string line) {
    return [=, this] { heard.push_back(line); };
  }
  IMLogic::FailedHandler TellsError() {
    return [this](Proto::MsgDef error, const Held<Proto::MessageBase>& message) {
      Say("error {0}{1}", error, message ? " with message" : "");
    };
  }

  IMLogic::Info Info(const IMLogic::Conv& conv) {
    return Get<std::optional<IMLogic::Info>>([&](auto answer) { chat->GetConversationInfo(conv, answer); }).value();
  }
  // All that it shows of a conversation.
  IMLogic::Messages Stored(const IMLogic::Conv& conv) {
    std::optional<Msg::Message> last = Info(conv).LastMessage;
    if (!last) return {};
    auto msgs = Get<IMLogic::Messages>([&](auto answer) { chat->GetMessages(last->Index, true, 0, answer); });
    msgs.push_back(*last);
    return msgs;
  }

  const std::string id, folder;
  Lines heard;
  IMHandler hub;
  Net::NetLogic net;
  std::optional<IMLogic> chat;

 private:
  template <class... Args>
  void Say(std::string_view format, const Args&... args) {
    heard.push_back(Format(format, args...));
  }

  void Listen() {
    using ::Utils::EnumName;
    using Info = IMLogic::Info;
    auto target = [](const Info& info) { return info.Conversation->Target(); };
    hub.OnDatabaseBrokenHandler.Add(Tells("broken"));
    hub.OnLoggingErrNotifyHandler.Add(Tells("login failed"));
    hub.OnLoggingInStepHandler.Add([this](int32_t step) { Say("step {0}", step); });
    hub.OnStatusChangedHandler.Add([this](IMStatus status) { Say(EnumName(status)); });
    hub.OnJoinConversationChangedHandler.Add(
        [this](auto& conv, bool join) { Say("{0} {1}", join ? "joined" : "left", conv->Target()); });
    hub.OnConversationInfoStateChangedHandler.Add(
        [=, this](auto& info) { Say("{0} is {1}", target(*info), EnumName(info->State)); });
    hub.OnConversationInfoUnreadUpdatedHandler.Add([=, this](const Info& info) {
      Say("unread {0}: {1} {2} {3}", target(info), info.Unread.Unread, info.Unread.Mentioned, info.Unread.MentionedAll);
    });
    hub.OnConversationInfoRemovedHandler.Add([=, this](const Info& info) { Say("removed {0}", target(info)); });
    hub.OnConversationInfoTopUpdatedHandler.Add([=, this](const Info& info) { Say("top {0} {1}", target(info), info.IsTop); });
    hub.OnConversationInfoSilentUpdatedHandler.Add(
        [=, this](const Info& info) { Say("silent {0} {1}", target(info), info.IsSilent); });
    hub.OnSendMessageSuccessHandler.Add([this](auto& msg) { Say("sent {0}", Words(msg)); });
    hub.OnSendMessageFailedHandler.Add(
        [this](auto& msg, Proto::MsgDef error, auto&) { Say("not sent {0}: {1}", Words(msg), error); });
    hub.OnReceiveMessageHandler.Add(
        [=, this](const Info& info, auto& msgs, bool more) { Say("{0}: {1}{2}", target(info), Words(msgs), more ? "..." : ""); });
    hub.OnRecallMessageHandler.Add([this](auto& msg) { Say("recalled {0}", msg.Id); });
    hub.OnUserInfoUpdatedHandler.Add([this](auto& info) { Say("user {0}", info->Name()); });
    hub.OnGroupInfoUpdatedHandler.Add([this](auto& info) { Say("group {0}", info ? info->Name() : "gone"); });
    hub.OnGroupMemberUpdatedHandler.Add([this](auto& id, int32_t, auto& members) { Say("{0} members", members.size()); });
    hub.OnChannelInfoUpdatedHandler.Add([this](auto& info) { Say("channel {0}", info ? info->Name() : "gone"); });
    hub.OnFriendListUpdatedHandler.Add([this](auto& id, bool add) { Say("friend {0}{1}", add ? "+" : "-", id); });
    hub.OnFriendRequestUpdatedHandler.Add([this](auto& info, bool remove) {
      if (!info) return Say("request gone");
      Say("request {0}{1} {2} {3}", remove ? "-" : "", info->Id, NameOf(info->Direction), EnumName(info->State));
    });
    hub.OnBlackListUpdatedHandler.Add([this](auto& id, bool add) { Say("blocked {0}{1}", add ? "+" : "-", id); });
    hub.OnMailRecalledHandler.Add(
        [this](int64_t id, Proto::MailBoxType box) { Say("mail {0} recalled from {1}", id, NameOf(box)); });
    hub.OnSCTranslateMsgHandler.Add([this](auto& id, auto& text) { Say("{0} means {1}", id, text); });
    hub.OnMailNotifyHandler.Add([this](Proto::MailBoxType box) { Say("mail in {0}", NameOf(box)); });
    hub.OnGroupNoticesUpdatedHandler.Add([this](auto& id, auto& notice) {
      Say("notice {0}{1}, {2} likes", notice->IsDel() ? "-" : "", notice->Msg(), notice->LikeRolesList().size());
    });
    hub.OnMessageDownUpChgUpdatedHandler.Add([this](auto&, auto& states) {
      for (auto& state : states)
        Say("votes {0}: +{1} -{2}, mine {3}", state.Id, state.LikeTotalUp, state.LikeTotalDown, state.LikeMyState);
    });
  }
};

}  // namespace Tessaly::IM
