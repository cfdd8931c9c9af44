// Started by hand through fuzz/play: it runs on real threads and real time.
#include <gtest/gtest.h>

#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Player.h"
#include "host/testing/TempFolder.h"
#include "messages/chat/people.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace Tessaly::IM {
namespace {

using Conv = IMLogic::Conv;

// Asks for anything at all, about whatever it has heard of.
class Chatterer : public Player {
 public:
  Chatterer(const std::string& id, const std::string& folder, unsigned seed)
      : Player(id, folder,
               Net::NetLogicConfig::Create(Net::NetBaseConfig::Create(Net::TcpConfig::Create(), 0, 20, 0), 1 << 20, 0, 10)),
        random_(seed) {
    // Remembers where something was last said, and one random message of the batch. An empty batch
    // still moves conv_ but leaves msg_ alone, so the two needn't belong together.
    hub.OnReceiveMessageHandler.Add([this](const IMLogic::Info& info, auto& msgs, bool) {
      conv_ = *info.Conversation;
      if (!msgs.empty()) msg_ = msgs[random_() % msgs.size()];
    });
    hub.OnGroupNoticesUpdatedHandler.Add([this](auto&, auto& notice) { notice_ = notice->Id(); });
  }

  // One step: takes in what has arrived, mends the connection if need be, then makes one random
  // request. Answers come in during later steps and change what those can ask about.
  void Act() {
    hub.Update();
    // Taken out and emptied at once, so that each event is acted on in one step only.
    auto told = std::exchange(heard, {});
    // A broken player is restarted before he logs in again. A failed login, or a draw of one in
    // 300, only logs out and in, which comes to about seven times in 2000 steps.
    if (std::ranges::count(told, "broken")) {
      Restart();
      chat->Login();
    } else if (std::ranges::count(told, "login failed") || random_() % 300 == 0) {
      chat->Logout();
      chat->Login();
    }
    // One of 12313, 12314 and 12315: it may be the player himself, the other player, or a user for
    // whom this test starts no client.
    const std::string other = std::to_string(12313 + random_() % 3);
    // One of four with equal chance: the last one heard of, a single one, the group he made, or
    // the world. The group's id is empty until a GroupCreate has been answered.
    const Conv conv =
        std::array{conv_, Conv(Proto::Single, other), Conv(Proto::Group, group_), Conv(Proto::Channel, "world")}[random_() % 4];
    const auto remote = IMLogic::RemoteType(random_() % 3);
    const auto box = random_() % 2 ? Proto::SEND : Proto::RECEIVE;
    const bool yes = random_() % 2;
    auto ignore = [](const auto&...) {};
    IMLogic& im = *chat;
    // Cases 0 to 36 are named, so the 11 draws from 37 to 47 all send a message, close to a
    // quarter of the steps. That keeps the other requests supplied with something to refer to.
    switch (random_() % 48) {
      case 0: return im.GetConversationInfos(conv.Type, 0, ignore);
      case 1: return im.ConversationInfoUnreadClear(conv);
      case 2: return im.ConversaionInfoRemove(conv);
      case 3: return im.SyncConversation(conv);
      case 4: return im.GetMessages(msg_.Index, yes, 20, ignore);
      case 5: return im.LoadMessages(msg_.Version, msg_.Id, conv_, 20);
      case 6: return im.SyncMessages(msg_.Index, msg_.Version, msg_.Id, 20, ignore);
      case 7: return im.LastMessages(conv.Type, 0, 20, ignore);
      case 8: return im.MessageRecall(conv_, msg_.Id);
      // Exactly one of the two flags is set.
      case 9: return im.MessageUpDownOp(msg_.Id, conv_, yes, !yes);
      case 10: return im.DoCSTranslator("1", "Hello");
      case 11: return yes ? im.CollectMessageAdd(msg_.Id, "kept") : im.CollectMessageRemove(msg_.Id);
      case 12: return im.GetUserInfos({other, msg_.Sender}, remote);
      case 13: return im.UserSearch(Proto::Name, "a");
      case 14: return im.GetGroupInfo(group_, 0, remote);
      case 15: return im.GetGroupMembers(group_, 0, remote);
      case 16: return im.GetChannelInfo("world", 0, remote);
      case 17: return im.GroupCreate(0, "Riders", {other}, [this](const std::string& id) { group_ = id; });
      case 18: return yes ? im.GroupAddMember(group_, 0, {other}) : im.GroupKickMember(group_, 0, {other});
      // The target is taken from any kind of conversation, so it is often no group at all.
      case 19: return yes ? im.GroupJoin(conv.Target, 0) : im.GroupQuit(conv.Target, 0);
      case 20: return yes ? im.GroupTransfer(group_, 0, other) : im.GroupDismiss(group_, 0);
      case 21: return im.GroupChangeName(group_, 0, "Walkers");
      case 22: return yes ? im.GroupNoticeAdd(group_, "Hear") : im.PullGroupNotice(group_, "");
      case 23: return yes ? im.GroupNoticeOp(group_, notice_, 1) : im.GroupNoticeRemove(group_, notice_);
      case 24: return yes ? im.FriendRequestSend(other, "Please") : im.FriendRemove(other);
      case 25: return yes ? im.FriendRequestAccept(other) : im.FriendRequestReject(other, "No");
      case 26: im.GetFriendRequests(yes, ignore); return im.RemarkFriendName(other, "Pal");
      // Blocks in one of four draws and unblocks in the other three, so that a block seldom stays
      // for long.
      case 27: return im.BlackListModify(other, random_() % 4 == 0);
      case 28: return im.MailSend({conv.Record()}, {"News", std::make_shared<Mail::TextMailContent>("Dear"), {"x"}}, yes);
      // Shares the next case, which makes pulling mail twice as likely as the other named
      // requests; the mail requests below need a mail_ to work on.
      case 29:
      case 30:
        return im.MailPull(0, 0, box, 10, yes, [this](const auto& mails, bool) {
          if (!mails.empty()) mail_ = mails[random_() % mails.size()];
        });
      case 31: return im.MailContent(mail_.Id, mail_.SeqId, mail_.BoxType);
      case 32: return yes ? im.MailRead(mail_.Id, mail_.SeqId, box) : im.MailDelete(mail_.Id, mail_.SeqId, box);
      case 33: return im.MailRecall(mail_.Id, mail_.SeqId, Proto::SEND);
      case 34: im.MailContact(0); return im.MailUnreadCount();
      case 35: return yes ? im.MailReadAll(box) : im.MailDeleteReadAll(box);
      case 36: return im.MessageClear(conv);
      default: return im.SendMessage(conv, Msg::TextMessageContent("Hello"), false);
    }
  }

 private:
  // The seed fixes the sequence of draws, but not when answers arrive, so two runs with one seed
  // may still differ.
  std::mt19937 random_;
  // The world's channel is there from the start, so the first steps have a real conversation to
  // use.
  Conv conv_{Proto::Channel, "world"};
  Msg::Message msg_;
  Mail::Mail mail_;
  std::string group_, notice_;
};

// The prefix makes googletest skip it unless disabled tests are asked for. CHAT_MISCHIEF must hold
// the seed; text that isn't a number counts as 0.
TEST(ChatMischief, DISABLED_ClientsOutlastAServerWhoseMessagesAreWrong) {
  ASSERT_TRUE(std::getenv("CHAT_MISCHIEF"));
  const auto seed = unsigned(std::atoi(std::getenv("CHAT_MISCHIEF")));
  LoggedErrors errors;
  host::TempFolder folder;
  sample::ChatServer server;
  // The second player gets the inverted seed, so that the two don't make the same draws. Declared
  // after the server and the folder, both players are destroyed before them.
  Chatterer a("12313", folder / "a", seed), b("12314", folder / "b", ~seed);
  for (Chatterer* player : {&a, &b}) {
    server.Connect(player->net, player->id);
    (*player)->Login();
  }
  // With 15 ms of sleep in each of 2000 steps, this takes at least 30 seconds.
  for (int step = 0; step < 2000; ++step) {
    a.Act();
    b.Act();
    std::this_thread::sleep_for(std::chrono::milliseconds(15));
  }
  // Refusing is sound; an exception that reaches the loop has left its work half done.
  for (const std::string& error : errors.Take()) EXPECT_THAT(error, testing::Not(testing::HasSubstr("when invoking tasks")));
  a.Rest();
  b.Rest();  // their threads still answer
}

}  // namespace
}  // namespace Tessaly::IM
