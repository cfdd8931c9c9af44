#include "chat/contents/MessageKinds.h"
#include "host/base/Text.h"
#include "localization/Lang.h"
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
    if (accounts.size() < 2) return Say("There is no chat server: start the game with ./run");
    Say(Lang::Get("play_chat"));
    UI::ShowUI(ChatUI::Name, &player_.emplace(accounts[0]), {}, false);
    IMHandler& events = brenna_.emplace(accounts[1]).events;
    events.OnStatusChangedHandler.Add({this, [this](IMStatus status) {
                                         online_ = status == IMStatus::LoggedIn;
                                         Say(Lang::Get(online_ ? "chat_brenna_online" : "play_chat"));
                                       }});
    brenna_->connection.OnStateChangedHandler.Add({this, [this](Tessaly::Net::NetState state) {
                                                     if (state <= Tessaly::Net::NetState::Unconnected) online_ = false;
                                                   }});
    events.OnReceiveMessageHandler.Add({this, &ChatShow::BrennaReads});
    Button(Lang::Get("chat_brenna_writes"), {this, &ChatShow::BrennaWrites});
  }

  void Close() override {
    if (player_) UI::HideUIAndDestroy(ChatUI::Name);
  }

 private:
  void BrennaWrites() {
    if (!online_) return Say(Lang::Get("chat_connecting"));
    constexpr const char* lines[] = {"Rowan! Bandits are camped by the north road. Will you ride with me?",
                                     "Good. I bring two hundred archers; meet me at the old mill.", "And don't forget the cider."};
    (*brenna_)->SendMessage({Proto::Single, player_->id}, Msg::TextMessageContent(lines[written_++ % std::size(lines)]), false);
  }

  void BrennaReads(const IMLogic::Info&, const IMLogic::Messages& msgs, bool) {
    for (const IMLogic::Message& msg : msgs)
      if (auto* text = dynamic_cast<const Msg::TextMessageContent*>(msg.Content.get()); text && msg.Sender == player_->id) {
        const std::string start(host::Utf16Left(text->Content, 40));
        Say(Lang::Get("chat_brenna_has", start == text->Content ? start : start + "…"));
      }
  }

  std::optional<ChatUser> player_, brenna_;
  bool online_ = false;  // Brenna
  size_t written_ = 0;
};
SHOWCASE("Chat", ChatShow);

}  // namespace
}  // namespace SlgGame::Hotfix
