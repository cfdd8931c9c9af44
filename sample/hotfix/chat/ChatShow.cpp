/*
 * Shows the chat with a partner to try it on. Open shows the screen with the player's shared
 * client and logs in Brenna as a second one; a button makes her write, and what she receives from
 * the player is told through Say. Her messages thus go by the chat server like anybody else's.
 */
#include "chat/contents/MessageKinds.h"
#include "host/base/Clock.h"
#include "host/base/Text.h"
#include "localization/Lang.h"
#include "sample/hotfix/chat/ChatMod.h"
#include "sample/hotfix/chat/ChatUI.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/facade/UI.h"

using namespace Tessaly::IM;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

// The player's chat, and somebody to talk to: a second client with an account and files of its own, and no screen.
class ChatShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    auto accounts = ChatUser::Accounts();
    // The first account is the player's and the second is hers, so one alone isn't enough.
    if (accounts.size() < 2) return Say("There is no chat server: start the game with ./run");
    Say(Lang::Get("play_chat"));
    player_ = ChatMod::Inst().Player();
    UI::ShowUI(ChatUI::Name, player_, {}, false);
    brenna_.emplace(accounts[1]);
    brenna_->OnStatus += {this, &ChatShow::BrennaComes};
    brenna_->events.OnReceiveMessageHandler.Add({this, &ChatShow::BrennaReads});
    Button(Lang::Get("chat_brenna_writes"), {this, &ChatShow::BrennaWrites});
  }

  void Close() override {
    // player_ is null where Open gave up early, and then there is no screen to hide.
    if (player_) UI::HideUIAndDestroy(ChatUI::Name);
  }

 private:
  void BrennaWrites() {
    // A tap before her login uses up no line, as written_ moves only with a message sent.
    if (!brenna_->IsOnline()) return Say(Lang::Get("chat_connecting"));
    constexpr const char* lines[] = {"Rowan! Bandits are camped by the north road. Will you ride with me?",
                                     "Good. I bring two hundred archers; meet me at the old mill.", "And don't forget the cider."};
    (*brenna_)->SendMessage({Proto::Single, player_->id}, Msg::TextMessageContent(lines[written_++ % std::size(lines)]), false);
  }

  void BrennaComes() {
    Say(Lang::Get(brenna_->IsOnline() ? "chat_brenna_online" : "play_chat"));
    // A first login doesn't tell of what it finds, and the player may have written by then.
    if (brenna_->IsOnline())
      (*brenna_)->GetConversationInfos({}, {this, [this](const std::vector<IMLogic::Info>& infos) {
                                              for (const IMLogic::Info& info : infos)
                                                if (info.LastMessage && info.LastMessage->Timestamp >= opened_)
                                                  BrennaReads(info, {*info.LastMessage}, false);
                                            }});
  }

  // Tells only of texts from the player; other kinds of content and other senders are passed over.
  void BrennaReads(const IMLogic::Info&, const IMLogic::Messages& msgs, bool) {
    for (const IMLogic::Message& msg : msgs)
      if (auto* text = dynamic_cast<const Msg::TextMessageContent*>(msg.Content.get()); text && msg.Sender == player_->id) {
        // At most 40 UTF-16 units are quoted, and the dots follow only if something was cut off.
        const std::string start(host::Utf16Left(text->Content, 40));
        Say(Lang::Get("chat_brenna_has", start == text->Content ? start : start + "…"));
      }
  }

  ChatUser* player_ = nullptr;
  std::optional<ChatUser> brenna_;
  // Lets BrennaComes leave out a last message from before this showcase began.
  const int64_t opened_ = host::Clock::UtcMilliseconds();
  size_t written_ = 0;
};
SHOWCASE("Chat", ChatShow);

}  // namespace
}  // namespace SlgGame::Hotfix
