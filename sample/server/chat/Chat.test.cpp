// Two real clients, each with its own files, talk through the real server program.
#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Player.h"
#include "host/testing/TempFolder.h"
#include "messages/chat/people.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace Tessaly::IM {
namespace {

using Msg::MessageState;
using Msg::TextMessageContent;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Remote = IMLogic::RemoteType;
using Conv = IMLogic::Conv;
using Ids = IMLogic::Ids;

// The operation's result, or its error's id where it has none.
#define GET(Result, player, operation, ...) \
  player.Get<Result>([&](auto answer) { player->operation(__VA_ARGS__ __VA_OPT__(, ) answer); })
// Supplies the two callbacks and yields the error's id, or 0 on success, as DO expects. Unlike GET
// it needs at least one argument, since the comma before `success` is always there.
#define TRY(player, operation, ...) player.Try([&](auto success, auto failed) { player->operation(__VA_ARGS__, success, failed); })
// ASSERT returns from the function around it, so this fits test bodies but not a lambda or helper
// that returns a value.
#define DO(player, operation, ...) ASSERT_EQ(TRY(player, operation, __VA_ARGS__), 0u)

// Both players are logged in before a test begins. The order of the members matters: the players
// need the folder and what the server gives them, the conversations need the players' ids, and on
// the way out the players go before the server and the folder.
struct Chat : testing::Test {
  Chat() {
    LogIn(a);
    LogIn(b);
    Ready(a);
    Ready(b);
  }
  // Runs while players and server still exist; a logged error that no one has taken by then fails
  // the test.
  ~Chat() override { EXPECT_THAT(errors.Take(), IsEmpty()); }

  // Once it is connected, or the connection would begin the login anew.
  void LogIn(Player& player) {
    // The handler holds its own share of the flag, so a late call would still find it. It is
    // registered before connecting, so that the change of state isn't missed.
    auto connected = std::make_shared<std::atomic<bool>>();
    player.net.Register(1, [connected](Net::NetState state) { *connected = state == Net::NetState::Connected; }, nullptr);
    server.Connect(player.net, player.id);
    player.Until([&] { return connected->load(); });
    player.net.Unregister(1);
    player->Login();
  }
  void Ready(Player& player) { player.Hear("LoggedIn"); }
  int64_t Say(Player& player, const Conv& conv, const TextMessageContent& text) {
    return player.Get<int64_t>([&](auto answer) { player->SendMessage(conv, text, false, nullptr, answer); });
  }
  int64_t Say(Player& player, const Conv& conv, const std::string& text) { return Say(player, conv, TextMessageContent(text)); }

  LoggedErrors errors;
  host::TempFolder folder;
  sample::ChatServer server;
  Player a{"12313", folder / "a", server.Eager()}, b{"12314", folder / "b", server.Eager()};
  const Conv toA{Proto::Single, a.id}, toB{Proto::Single, b.id}, world{Proto::Channel, "world"};
};

TEST_F(Chat, HistoryOutlastsARestartAndIsPagedWithoutGaps) {
  Say(a, toB, "read");
  b.Hear("unread 12313: 1 0 0");
  DO(b, ConversationInfoUnreadClear, toA);
  Say(a, toB, "unread");
  b.Hear("12313: unread");
  b->ConversationInfoSetTop(toA, true);
  b->ConversationInfoSetSilent(toA, true);
  b.Hear("top 12313 True");
  b.Hear("silent 12313 True");
  b.chat.reset();

  // The world goes on without him; on another device he has only its last message.
  std::string all;
  for (int i = 0; i <= 200; ++i) {
    a->SendMessage(world, TextMessageContent(ToText(i)), false);
    all += (i ? " " : "") + ToText(i);
  }
  a.Hear("sent 100");
  a.Hear("sent 200");
  b.Restart();
  b->Login();
  Ready(b);
  IMLogic::Messages kept = b.Stored(toA);
  ASSERT_EQ(Words(kept), "read unread");
  EXPECT_EQ(std::pair(kept[0].State, kept[1].State), std::pair(MessageState::Readed, MessageState::Unread));
  IMLogic::Info info = b.Info(toA);
  EXPECT_EQ(std::tuple(info.ReadedMessageVersion, info.Unread.Total(), info.IsTop, info.IsSilent), std::tuple(1, 1, true, true));
  // One more than the 201 of the loop; EndsWith below likewise leaves room for something older in
  // the channel.
  EXPECT_EQ(b.Info(world).Unread.Total(), 202);

  Player elsewhere(b.id, folder / "elsewhere", server.Eager());
  LogIn(elsewhere);
  Ready(elsewhere);
  EXPECT_EQ(elsewhere.Info(toA).ReadedMessageVersion, 1);
  IMLogic::Messages shown = elsewhere.Stored(world);
  ASSERT_EQ(Words(shown), "200");
  // Each page asks for 20 before the oldest one shown. With the last message already there, ten
  // pages give 1 + 10 * 20 = 201, the texts 0 to 200, so a gap or a double would show.
  for (int page = 0; page < 10; ++page) {
    auto older = GET(IMLogic::Messages, elsewhere, SyncMessages, shown[0].Index, shown[0].Version, shown[0].Id, 20);
    shown.insert(shown.begin(), older.begin(), older.end());
  }
  EXPECT_EQ(Words(shown), all);
  EXPECT_THAT(Words(elsewhere.Stored(world)), testing::EndsWith(all));
  EXPECT_EQ(TRY(b, GroupJoin, "any", 0), 9900u) << "the older connection was kicked out";
}

TEST_F(Chat, MessagesAreRecalledVotedOnCollectedAndTranslated) {
  int64_t kept = Say(a, toB, "Merci"), oops = Say(a, toB, "oops");
  b.Hear("unread 12313: 2 0 0");
  EXPECT_EQ(TRY(b, MessageRecall, toA, oops), 9102u);
  DO(a, MessageRecall, toB, oops);
  a.Hear(Format("recalled {0}", oops));
  b.Hear(Format("recalled {0}", oops));
  // An unread message that is recalled no longer counts, though its place in the history stays.
  b.Hear("unread 12313: 1 0 0");
  EXPECT_EQ(Words(a.Stored(toB)), "Merci <Recalled>");
  EXPECT_EQ(Words(b.Stored(toA)), "Merci <Recalled>");

  DO(b, MessageUpDownOp, kept, toA, 1, 1);
  DO(a, MessageUpDownOp, kept, toB, 0, 1);
  b.Hear(Format("votes {0}: +1 -1, mine 1", kept));
  // The vote sent isn't the state read back: b's 1 shows as mine 1, a's 0 as 2.
  EXPECT_EQ(GET(int32_t, a, GetMessageLinkeState, kept, toB), 2);

  DO(b, CollectMessageAdd, kept, "Merci");
  DO(b, CollectMessageAdd, oops, "oops");
  DO(b, CollectMessageRemove, oops);
  for (bool relogin : {false, true}) {
    if (relogin) {
      b->Logout();
      b->Login();
      Ready(b);
    }
    auto collected = GET(HeldVector<Proto::CollectionMsg>, b, GetCollectMessageList);
    ASSERT_EQ(collected.size(), 1u);
    EXPECT_EQ(collected[0]->Msg(), "Merci");
  }
  DO(b, DoCSTranslator, "m1", "Merci");
  b.Hear("m1 means Thank you");
}

TEST_F(Chat, AConversationIsClearedAndRemoved) {
  int64_t first = Say(a, toB, "1");
  Say(a, toB, "2");
  Say(a, toB, "3");
  b.Hear("unread 12313: 3 0 0");
  // Clears up to and including the time of the first message, so 3 unread become 2; without a
  // time, as below, everything goes.
  b->MessageClear(toA, GET(std::optional<Msg::Message>, b, GetMessage, first, toA, true)->Timestamp);
  b.Hear("unread 12313: 2 0 0");
  EXPECT_EQ(Words(b.Stored(toA)), "2 3");
  b->MessageClear(toA);
  b.Hear("unread 12313: 0 0 0");
  EXPECT_THAT(b.Stored(toA), IsEmpty());

  DO(a, ConversaionInfoRemove, toB);
  a.Hear("removed 12314");
  EXPECT_EQ(a.Get<std::vector<IMLogic::Info>>([&](auto answer) { a->GetConversationInfos(Proto::Single, 0, answer); }).size(), 1u)
      << "his own";
  Say(b, toA, "again");
  a.Hear("12314: again");
  // Three messages had been sent when a removed the conversation, so the head stands at 3 and
  // "again" comes after it.
  EXPECT_EQ(GET(Held<Proto::ConversationData>, a, SyncConversation, toB)->HeadSequenceId(), 3);
}

TEST_F(Chat, FriendsAreFoundAskedNamedAndBlocked) {
  auto renamed = Proto::UserInfo::New();
  renamed->Name("Brenna the Bold");
  DO(b, MyInfoModify, *renamed);
  b.Hear("user Brenna the Bold");
  auto found = GET(HeldVector<Proto::UserInfo>, a, UserSearch, Proto::Name, "Bold");
  ASSERT_EQ(found.size(), 1u);
  std::string id(found[0]->Id());

  DO(a, FriendRequestSend, id, "please");
  b.Hear("request 12313 Incoming Unhandled");
  DO(b, FriendRequestReject, a.id, "not today");
  a.Hear("request 12314 Outgoing Rejected");
  DO(a, FriendRequestSend, id, "pretty please");
  EXPECT_EQ(TRY(a, FriendRequestSend, id, "now"), 9509u);
  // Heard in the order they came: b's own rejection, then a's second request. Taking the rejection
  // first keeps the two requests apart.
  b.Hear("request 12313 Incoming Rejected");
  b.Hear("request 12313 Incoming Unhandled");
  auto request = [&] { return GET(std::vector<Proto::FriendRequestInfo>, b, GetFriendRequests, true).at(0); };
  EXPECT_TRUE(request().Unread && request().Reason == "pretty please");
  b->FriendRequestClearUnread();
  EXPECT_FALSE(request().Unread);
  // While a's request is open, one from b doesn't stand beside it but turns it into a request of
  // both sides.
  DO(b, FriendRequestSend, a.id, "me too");
  b.Hear("request 12313 Both Unhandled");

  DO(b, FriendRequestAccept, a.id);
  // Hear gives back what came since the last one, so the accepted request must have come before
  // the new friend.
  EXPECT_THAT(b.Hear("friend +12313"), Contains("request 12313 Both Accepted"));
  EXPECT_THAT(a.Hear("friend +12314"), Contains("request 12314 Both Accepted"));
  a.Hear("12314: <FriendAdd>");
  DO(b, RemarkFriendName, a.id, "Al");
  EXPECT_EQ(GET(HeldVector<Proto::FriendRemarkName>, b, GetFriendRemarkNameList).at(0)->RemarkName(), "Al");
  EXPECT_TRUE(GET(bool, a, HasFriend, b.id));

  DO(b, BlackListModify, a.id, true);
  EXPECT_THAT(GET(Ids, b, GetBlackList), ElementsAre(a.id));
  // Not wrapped in DO, as the refusal is awaited as an event. The two are still friends here, so
  // the block alone stops the message.
  a->SendMessage(toB, TextMessageContent("why"), false);
  a.Hear("not sent why: 9508");
  DO(b, BlackListModify, a.id, false);
  EXPECT_FALSE(GET(bool, b, InBlackList, a.id));
  DO(b, FriendRemove, a.id);
  a.Hear("friend -12314");
  EXPECT_THAT(GET(Ids, b, GetFriendList), IsEmpty());
}

TEST_F(Chat, AGroupIsMadeRunAndLeft) {
  std::string id = GET(std::string, a, GroupCreate, 2, "Scouts", {b.id});
  const Conv group{Proto::Group, id, 2};
  // The member count is what the wait ends on; the rest may have come in whatever order, so only
  // its presence is checked.
  EXPECT_THAT(b.Hear("2 members"), testing::IsSupersetOf({"joined " + id, id + ": <GroupCreate>", std::string("group Scouts")}));
  DO(a, GroupChangeName, id, 2, "Rangers");
  b.Hear("group Rangers");

  auto notice = GET(Held<Proto::MessageBase>, a, GroupNoticeAdd, id, "At dawn");
  std::string noticeId(dynamic_cast<Proto::SCSendNotice&>(*notice).NoticeId());
  b.Hear("notice At dawn, 0 likes");
  DO(b, GroupNoticeOp, id, noticeId, 1);
  a.Hear("notice At dawn, 1 likes");
  // Posting the count as an event lets Hear wait for this callback as it does for the rest.
  b->PullGroupNotice(id, "", [&](auto& notices) { b.hub.Post(b.Tells(Format("{0} notices", notices.size()))); });
  b.Hear("1 notices");
  DO(a, GroupNoticeRemove, id, noticeId);
  b.Hear("notice -At dawn, 1 likes");
  EXPECT_THAT(GET(HeldVector<Proto::GroupNotice>, b, GetGroupNoticeList), IsEmpty());

  TextMessageContent call("Brenna?");
  call.MentionedType = Proto::Part;
  call.MentionedTargets = {b.id};
  Say(a, group, call);
  // A mention counts in the second number, where the plain messages of other tests count in the
  // first: 0 1 0 and not 1 0 0.
  b.Hear(Format("unread {0}: 0 1 0", id));

  DO(a, GroupKickMember, id, 2, {b.id});
  EXPECT_THAT(b.Hear("left " + id), Contains(id + " is NotJoin"));
  EXPECT_THAT(GET(HeldVector<Proto::Conversation>, b, GetJoinedConversations, Proto::Group), IsEmpty());
  DO(b, GroupJoin, id, 2);
  EXPECT_THAT(b.Hear("joined " + id), Contains(id + " is Valid"));

  auto update = Proto::GroupMemberUpdate::New();
  // The update carries the whole member, so it is fetched first and just its type changed.
  update->Member(GET(Held<Proto::GroupMember>, a, GetGroupMember, id, 2, b.id, Remote::Remote));
  update->Member()->Type(7);
  const uint8_t banner[] = {'r', 'e', 'd'};
  DO(a, GroupUpdateMember, id, 2, {update});
  DO(a, GroupUpdateExtra, id, 2, 1, banner);
  DO(a, GroupAddMember, id, 2, {"12315"});
  // Ownership passes to b before a quits. With 12315 added there were three members, so two are
  // left: b and 12315.
  DO(a, GroupTransfer, id, 2, b.id);
  DO(a, GroupQuit, id, 2);
  auto info = GET(Held<Proto::GroupInfo>, b, GetGroupInfo, id, 2, Remote::Remote);
  EXPECT_EQ(std::tuple(info->Owner(), info->Extra(), info->MemberCount()), std::tuple(b.id, "red", 2));
  EXPECT_EQ(GET(Held<Proto::GroupMember>, b, GetGroupMember, id, 2, b.id, Remote::Expired)->Type(), 7);

  DO(b, GroupDismiss, id, 2);
  b.Hear(id + " is NotExist");
  DO(b, ConversaionInfoRemove, group);
  EXPECT_EQ(GET(Held<Proto::ChannelInfo>, b, GetChannelInfo, "world", 0, Remote::Expired)->Name(), "World");
}

TEST_F(Chat, MailIsSentOpenedDeletedAndRecalled) {
  using Mails = std::vector<Mail::Mail>;
  auto letter = [](const char* title) {
    return Mail::MailSendStruct{title, std::make_shared<Mail::TextMailContent>("Dear Brenna"), {"x"}};
  };
  auto pull = [&](Player& player, Proto::MailBoxType box) { return GET(Mails, player, MailPull, 0, 0, box, 10, true); };
  DO(a, MailSend, {toB.Record()}, letter("First"), false);
  b.Hear("mail in RECEIVE");
  Mail::Mail first = pull(b, Proto::RECEIVE).at(0);
  EXPECT_EQ(std::tie(first.Title, first.Sender, first.Unread, first.SenderExtra), std::tuple("First", a.id, true, Ids{"x"}));
  auto content = GET(std::shared_ptr<Mail::MailContent>, b, MailContent, first.Id, first.SeqId, Proto::RECEIVE);
  EXPECT_EQ(dynamic_cast<Mail::TextMailContent&>(*content).Content, "Dear Brenna");
  // Loading the content hasn't marked the mail as read; it takes MailRead to bring the count from
  // 1 to 0.
  EXPECT_EQ(GET(int32_t, b, MailUnreadCount), 1);
  DO(b, MailRead, first.Id, first.SeqId, Proto::RECEIVE);
  EXPECT_EQ(GET(int32_t, b, MailUnreadCount), 0);
  DO(b, MailDelete, first.Id, first.SeqId, Proto::RECEIVE);
  EXPECT_EQ(TRY(b, MailContent, first.Id, first.SeqId, Proto::RECEIVE), 9102u);

  DO(a, MailSend, {toB.Record()}, letter("Second"), false);
  // b deleted the first mail, so the second is at 0 for him, while a's box still has both, the
  // older first.
  Mail::Mail second = pull(b, Proto::RECEIVE).at(0), sent = pull(a, Proto::SEND).at(1);
  // Loaded once before the recall, so the refusal below shows that content b has already seen
  // isn't handed out any more.
  DO(b, MailContent, second.Id, second.SeqId, Proto::RECEIVE);
  DO(a, MailRecall, sent.Id, sent.SeqId, Proto::SEND);
  a.Hear("mail 2 recalled from SEND");
  EXPECT_THAT(pull(b, Proto::RECEIVE), IsEmpty());
  b.Hear("mail 2 recalled from RECEIVE");
  EXPECT_EQ(TRY(b, MailContent, second.Id, second.SeqId, Proto::RECEIVE), 9102u);

  EXPECT_EQ(GET(HeldVector<Proto::MailContact>, a, MailContact, 0).at(0)->Pid(), b.id);
  DO(b, MailSend, {toA.Record()}, letter("Re"), true);
  DO(a, MailReadAll, Proto::RECEIVE);
  DO(a, MailDeleteReadAll, Proto::RECEIVE);
  EXPECT_THAT(pull(a, Proto::RECEIVE), IsEmpty());
}

TEST_F(Chat, NothingIsLostOrDoubledWhenTheConnectionDrops) {
  Say(a, toB, "1");
  b.Hear("12313: 1");
  a.net.Disconnect(false);
  b.net.Disconnect(false);
  // Without a connection the message still gets an index and stays stored as failed; by that index
  // it is sent again below.
  auto unsent = GET(Msg::Message, a, SendMessage, toB, TextMessageContent("2"), false);
  a.Hear("not sent 2: 9900");
  EXPECT_EQ(a.Stored(toB).back().State, MessageState::SendFailed);

  server.Connect(a.net, a.id);
  Ready(a);
  DO(a, SendSavedMessage, unsent.Index);
  EXPECT_EQ(TRY(a, SendSavedMessage, 999), 9902u);
  Say(a, toB, "3");
  // b is still away while 2 and 3 go out; on connecting he is logged in without a call to Login
  // and gets both at once.
  server.Connect(b.net, b.id);
  EXPECT_THAT(b.Hear("LoggedIn"), Contains("12313: 2 3"));
  Say(a, toB, "4");
  // Exactly this one event: nothing received earlier is told again.
  EXPECT_THAT(b.Hear("12313: 4"), ElementsAre("12313: 4"));
  EXPECT_EQ(Words(a.Stored(toB)), "1 2 3 4");
  EXPECT_EQ(Words(b.Stored(toA)), "1 2 3 4");
  EXPECT_EQ(b.Info(toA).Unread.Total(), 4);
}

TEST_F(Chat, BeginsAnewWithANewServer) {
  Say(a, toB, "old");
  server.Restart();
  // Each client hears that it is broken, is started again and logs in; after that a's old message
  // has to be gone.
  for (Player* player : {&a, &b}) {
    player->Hear("broken");
    player->Restart();
    (*player)->Login();
    Ready(*player);
  }
  EXPECT_THAT(a.Stored(toB), IsEmpty());
  Say(a, toB, "new");
  b.Hear("12313: new");

  // The new beginning happens once: a reconnect to the same server afterwards gets b logged in
  // again without a restart.
  b.net.Disconnect(true);
  server.Connect(b.net, b.id);
  Ready(b);
  Say(a, toB, "still");
  b.Hear("12313: still");
}

}  // namespace
}  // namespace Tessaly::IM
