/*
 * Plays the service against a running IMLogic, for pulls and history and for lookups of users,
 * groups and mail. The tests let the client act, check the request that goes out, give a scripted
 * reply and compare what the client's handlers heard. Order matters: Asked takes a request and
 * leaves it open, so that a notification or another call can come in before Answer, where Serve
 * does both in one step. Plain messages have one number as id, version and text, so "you: 4 5"
 * names them.
 */
#include "chat/testing/ScriptedChat.h"

namespace Tessaly::IM {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Remote = IMLogic::RemoteType;
using Pulls = ScriptedChat;

TEST_F(Pulls, AreOneAtATimeAndCatchUpWithNotifications) {
  LogIn();
  News(1);
  // The data of the conversation is still being fetched, so this only raises the version noted in
  // pullingDataConvs_; a second CSPullConversation would upset the script.
  News(2);
  // The service has 1 as read. The pull still starts at 0 and shows 1, but the badge counts only 2
  // and then 3.
  Serve("CSPullConversation ", Format("SCPullConversation data {{ {0} headSequenceId: 1 }}", You));
  Serve(Format("CSPullMessage {0} current: 0 num: 0", You), "SCPullMessage more: true" + One(1));
  EXPECT_THAT(Asked(), HasSubstr("current: 1"));
  News(3);
  // An older notification must not lower what is noted: 3 stays, and as the page ends at head 2,
  // PullEnded pulls once more from there.
  News(2);
  Answer("SCPullMessage" + One(2));
  EXPECT_THAT(Asked(), HasSubstr("current: 2"));
  // Announced while it is on its way. The page brings the head to 3, which is not below the 3
  // announced, so the pull ends without another request.
  News(3);
  Answer("SCPullMessage" + One(3));
  EXPECT_THAT(me.Hear("unread you: 2 0 0"), ElementsAre("you: 1...", "you: 2", "unread you: 1 0 0", "you: 3", "unread you: 2 0 0"));
  EXPECT_TRUE(server.Quiet());

  News(4);
  // Outside a login a refused pull is dropped, not repeated. Its entry in pullingMsgConvs_ goes
  // too, or News(5) would only be noted and 4 and 5 would not come.
  Serve("CSPullMessage", "SCError_Server_General");
  EXPECT_TRUE(server.Quiet(100));
  News(5);
  Serve("CSPullMessage", "SCPullMessage" + Page(4, 5));
  me.Hear("you: 4 5");
}

TEST_F(Pulls, OutsideALoginAreRefusedOnce) {
  LogIn();
  const IMLogic::Info info{.Conversation = you.Record()};
  // The logout flag alone must not bring a repeat: PullPage asks again only while the status is
  // LoggingIn, and here the login is over.
  for (bool logout : {false, true}) {
    me->EnqueueTask([&, logout] {
      me->PullMessageLinkeState(info, me.Tells("went on"), logout);
      me->PullMessage(info, true, nullptr, logout, 0);
      // A refused page is not the end of a pull, so the login's continuation must stay uncalled.
      // The link state above does go on after its refusal.
      me->PullMessage(info, true, [] { ADD_FAILURE(); }, logout, 0);
    });
    for (const char* asked : {"CSPullUpDownInfo", "CSPullMessage", "CSPullMessage"}) Serve(asked, "SCError_Server_General");
    me.Hear("went on");
    EXPECT_TRUE(server.Quiet(100));
  }
}

TEST_F(Pulls, DontRepeatAFirstPageThatCameWhileTheDataWasFetchedAgain) {
  LogIn();
  News(1);
  Serve("CSPullConversation ", "SCPullConversation");
  Asked();
  // The head is still 0, so this fetches the data a second time, while the first page is open.
  News(2);
  Answer("SCPullMessage" + One(1));
  Serve("CSPullConversation ", "SCPullConversation");
  // The page has moved the head to 1 by now. The conversation is read anew once the data is there;
  // with the info from before the request this would ask from 0 and bring 1 again.
  EXPECT_THAT(Asked(), HasSubstr("current: 1"));
}

TEST_F(Pulls, CountWhatIsUnreadAndGetPastWhatIsWrong) {
  LogIn({{"CSPullBlackList", "ids: 'pest'"}});
  me->InsertMessage(you, Msg::TextMessageContent("draft"), nullptr);
  News(1);
  Serve("CSPullConversation ", "SCError_Server_General");
  // Shown but not counted are 2, from a blacklisted sender, and 3, which is Persist only. 4 is
  // neither shown nor stored. 1 and 6 make the first number of the badge, and 5, which mentions
  // all, the last.
  Serve("CSPullMessage", "SCPullMessage more: true" + One(1) + One(2, "", "pest") + One(3, "flag: Persist type: GroupJoin") +
                             One(4, "flag: NoPersist") +
                             One(5, "flag: PersistCount mentionedType: All searchable: 'all' kvDatas { key: 'place' val: '1,2' }") +
                             One(6, "flag: PersistCount type: Image data: '\\377'") +
                             " messages { version: 7 data { payload {} } } messages { id: 8 version: 8 }");
  // 7 has no id and 8 no data, yet the head goes past them to 8; otherwise the same page would be
  // asked for again and again. 9 recalls 5, and 10 a message that isn't there, which nobody hears
  // of.
  Serve(Format("CSPullMessage {0} current: 8", You), "SCPullMessage" + One(9, RecallOf(5)) + One(10, RecallOf(77)));
  EXPECT_THAT(me.Hear("unread you: 2 0 0"),
              ElementsAre("you: 1 2 <GroupJoin> all <Image>...", "unread you: 2 0 1", "you: ", "recalled 5", "unread you: 2 0 0"));
  EXPECT_EQ(errors.Take().size(), 3u);
  const IMLogic::Messages stored = me.Stored(you);
  EXPECT_EQ(Words(stored), "1 2 <GroupJoin> <Recalled> <Image> draft");
  // The fourth is the recalled 5: its extra values must go along with its text.
  EXPECT_TRUE(stored[3].Content->KvDatasList.empty());
}

TEST_F(Pulls, OfALoginGoOnWithShorterPagesWhereOneCannotBeRead) {
  Receive(One(1));
  Reconnect();
  ServeLogin({{"CSPullConversations", Format("datas {{ {0} timestamp: 600 }}", You)}});
  std::string page = Body("SCPullMessage") + std::string(17 << 20, 'x');
  // All new ones first, then the newest 20, then half each time: 10, 5 and, after the loop, 5 / 2
  // = 2. Four failures would end a login that gives up at three, but PullPage sets the count back
  // after each unreadable page.
  for (int num : {0, 20, 10, 5}) {
    EXPECT_EQ(Asked(), Format("CSPullMessage {0} current: 1 num: {1}", You, num));
    server.Reply(request, std::exchange(page, Body("SCPullMessage") + "\x0a\x05"));
  }
  Serve(Format("CSPullMessage {0} current: 1 num: 2", You), "SCPullMessage" + Page(29, 30));
  EXPECT_THAT(me.Hear("LoggedIn"), testing::Contains("you: 29 30"));

  me->LoadMessages(29, 29, you, 8, [&](auto& msgs) { me.heard.push_back(Words(msgs)); });
  EXPECT_THAT(Asked(), HasSubstr("count: 8"));
  server.Reply(request, Body("SCLoadMessage") + "\x0a\x05");
  EXPECT_THAT(Asked(), HasSubstr("count: 4"));
  // The halved count also ends the load: 4 of 4 have come, so nothing more is asked for in spite
  // of more: true.
  Answer("SCLoadMessage more: true" + Page(25, 28));
  me.Hear("25 26 27 28");
}

TEST_F(Pulls, AndClearsLeaveEachOtherAlone) {
  Receive(Page(1, 2));
  me->ConversationInfoUnreadClear(you);
  EXPECT_EQ(Asked(), Format("CSConversationSyncHead {0} head: 2 headId: 2", You));
  // Comes while the clear is open. The clear reaches only to head 2, so 3 must still count as
  // unread afterwards.
  News(3);
  Answer("SCEmpty");
  Serve("CSPullMessage", "SCPullMessage" + One(3));
  EXPECT_THAT(me.Hear("unread you: 1 0 0"), ElementsAre("unread you: 0 0 0", "you: 3", "unread you: 1 0 0"));

  News(4);
  Asked();
  me->ConversationInfoUnreadClear(you);
  me.Rest();
  Answer("SCPullMessage" + One(4));
  // The clear keeps the head of the time it was called, 3, though 4 has come in before its request
  // is answered. 3 and 4 make a badge of 2, and then 4 alone is left.
  Serve(Format("CSConversationSyncHead {0} head: 3", You), "SCEmpty");
  EXPECT_THAT(me.Hear("unread you: 1 0 0"), ElementsAre("you: 4", "unread you: 2 0 0", "unread you: 1 0 0"));
}

TEST_F(Pulls, OfWhatIsGoneLeaveNoBadgeThatStays) {
  Receive(Page(1, 2));
  me->ConversationInfoUnreadClear(you, me.Tells("read"));
  // A conversation that the service no longer has counts as read, and the success handler is
  // called; the removal below treats the same error as done, but passes a general one on.
  Serve("CSConversationSyncHead", "SCError_Player_Empty");
  EXPECT_THAT(me.Hear("read"), ElementsAre("unread you: 0 0 0", "read"));
  me->ConversaionInfoRemove(you, nullptr, me.TellsError());
  Serve("CSConversationRemove", "SCError_Server_General");
  me.Hear("error 9899 with message");
  me->ConversaionInfoRemove(you);
  Serve("CSConversationRemove", "SCError_Player_Empty");
  me.Hear("removed you");

  me->ConversationInfoSetTop(group, true);
  me->ConversationInfoUnreadClear(group);
  Serve("CSConversationSyncHead", "SCError_Group_Member_Quit");
  EXPECT_THAT(me.Hear("unread g: 0 0 0"), ElementsAre("top g True", "g is NotJoin", "unread g: 0 0 0"));
  // No request is served for this one: once g is NotJoin, the clear is answered without the
  // service.
  me->ConversationInfoUnreadClear(group, me.Tells("read"));
  me.Hear("read");
}

TEST_F(Pulls, OfHistoryGoBackPageByPage) {
  Receive(One(10));
  IMLogic::Messages got;
  me->LoadMessages(11, 11, you, 5, [&](auto& msgs) {
    got = msgs;
    me.heard.push_back("loaded");
  });
  // In its history the service keeps a recalled message as a placeholder. The store still has 10
  // as unread text, so loading it must replace that and take the badge from 1 to 0.
  const std::string placeholder = "type: Recalled flag: Persist data: " + Proto::Inside("RecalledMessagePayload", "payload {}");
  Serve(Format("CSLoadMessage {0} count: 5 currentSequenceId: 11 currentMessageId: 11", You),
        "SCLoadMessage more: true" + Page(8, 9) + One(10, placeholder));
  // Three of five have come, so the next page is asked for from the oldest, 8. That makes six, of
  // which the newest five stay and 5 falls out.
  Serve(Format("CSLoadMessage {0} count: 5 currentSequenceId: 8 currentMessageId: 8", You),
        "SCLoadMessage more: true" + Page(5, 7));
  EXPECT_THAT(me.Hear("loaded"), ElementsAre("unread you: 0 0 0", "loaded"));
  EXPECT_EQ(Words(got), "6 7 8 9 <Recalled>");
  EXPECT_EQ(me.Info(you).Unread.Total(), 0);

  me->LoadMessages(5, 5, group, 5, [&](auto& msgs) { me.heard.push_back("loaded " + Words(msgs)); });
  Serve("CSLoadMessage", "SCLoadMessage more: true" + One(4));
  // A refusal in the middle ends the load, but what came before it, here 4, is still handed over.
  Serve("CSLoadMessage", "SCError_Group_Member_Quit");
  EXPECT_THAT(me.Hear("loaded 4"), ElementsAre("joined g", "g is NotJoin", "left g", "loaded 4"));
}

TEST_F(Pulls, FillOnlyWhatTheStoreLacks) {
  // 39 is missing. Below 42 the unbroken run is 41 and 40, which is enough for two; for four the
  // service is asked from 40 down, and the 38 in the store waits for that page.
  Receive(Page(37, 38) + Page(40, 42));
  int64_t anchor = me.Info(you).LastMessage->Index;
  auto sync = [&](int count) { me->SyncMessages(anchor, 42, 42, count, [&](auto& msgs) { me.heard.push_back(Words(msgs)); }); };
  sync(2);
  me.Hear("40 41");
  sync(4);
  Serve(Format("CSLoadMessage {0} count: 4 currentSequenceId: 40 currentMessageId: 40", You), "SCLoadMessage" + Page(36, 39));
  me.Hear("38 39 40 41");
  // Above a line that never went out.
  auto unsent = me.Get<Msg::Message>([&](auto answer) { me->InsertMessage(you, Msg::TextMessageContent("unsent"), answer); });
  // An unsent message has no version to start from, so KnownFrom finds the place in the store.
  me->SyncMessages(unsent.Index, 0, 0, 2, [&](auto& msgs) { me.heard.push_back(Words(msgs)); });
  me.Hear("41 42");
  // Above one that has gone out since the caller saw it.
  me->SendSavedMessage(unsent.Index);
  Serve("CSSendMessage", "SCSendMessage id: 43 timestamp: 143");
  News(44);
  Serve("CSPullMessage", "SCPullMessage" + One(43, "flag: PersistCount searchable: 'unsent'", "me") + One(44));
  me.Hear("you: unsent 44");
  // The caller still passes 0 although the message is now 43 for the service. The answer must be
  // the same as before.
  me->SyncMessages(unsent.Index, 0, 0, 2, [&](auto& msgs) { me.heard.push_back(Words(msgs)); });
  me.Hear("41 42");

  // One is deleted while older ones are on their way.
  sync(8);
  Asked();
  // Takes away 41 while the page is open. The caller's list was read before that, so Renew has to
  // drop it: 33 to 35 and 36 to 40 make the eight.
  me->MessageDelete(anchor - 1);
  me.Rest();
  Answer("SCLoadMessage" + Page(33, 35));
  me.Hear("33 34 35 36 37 38 39 40");
  // The deleted 41 leaves no gap: removed messages are taken out only after KeepUnbrokenRun has
  // looked at the versions, so no request is needed.
  sync(3);
  me.Hear("38 39 40");
  EXPECT_TRUE(server.Quiet());
}

using Lookups = ScriptedChat;

TEST_F(Lookups, AskTheServiceAsTheyAreTold) {
  Receive(One(1));
  auto look = [&](Remote remote) {
    me->GetUserInfo("you", remote, [&](auto& info) { me.heard.push_back(Format("got {0}", info ? info->Name() : "none")); });
  };
  look(Remote::Local);
  me.Hear("got none");
  look(Remote::Expired);
  Serve("CSPullUser id: 'you'", "SCPullUser info { id: 'you' version: 5 name: 'You' }");
  EXPECT_THAT(me.Hear("got You"), ElementsAre("user You", "user You", "got You"));
  look(Remote::Expired);
  me.Hear("got You");
  // Remote asks though the user is stored, and a refusal gives none rather than the stored one.
  look(Remote::Remote);
  Serve("CSPullUser", "SCError_Player_Empty");
  me.Hear("got none");

  News(2);
  // The sender's version 6 is above the stored 5, which makes the user out of date, so the lookup
  // below asks again.
  Serve("CSPullMessage", "SCPullMessage messages { id: 2 version: 2 data { sender: 'you' senderVersion: 6 payload {} } }");
  me.Hear("you: ");
  me->GetUserInfos({"you", "nobody", "me"}, Remote::Expired, [&](auto& infos) {
    for (auto& info : infos) me.heard.push_back(Format("got {0}", info->Name()));
  });
  Serve("CSPullUser id: 'you'", "SCPullUser info { id: 'you' version: 6 name: 'New' }");
  Serve("CSPullUser id: 'nobody'", "SCPullUser");
  // The answers stand in the order they came, not as asked: me needs no request. The user nobody
  // is left out but still counted, or the handler would wait forever.
  EXPECT_THAT(me.Hear("got New"), ElementsAre("user New", "user New", "got Me", "got New"));
}

TEST_F(Lookups, OfAGroupEndThoughTheRepliesLeaveItOutOfDate) {
  LogIn();
  me->GetGroupInfo("g", 0, Remote::Remote);
  Serve("CSPullGroup id: 'g' line: 0 checkJoin: false", "SCPullGroup");
  Serve("CSPullGroupMember id: 'g' line: 0 checkJoin: true", "SCPullGroupMember");
  Serve("CSPullGroup id: 'g' line: 0 checkJoin: true", "SCPullGroup");
  me.Until([&] { return me.heard.size() >= 3; });
  // The empty replies leave the group as out of date as before. That must not start another round
  // after these three requests.
  EXPECT_TRUE(server.Quiet(150));
  EXPECT_THAT(me.Rest(), ElementsAre("group gone", "0 members", "group gone"));
}

TEST_F(Lookups, OfMailForgetWhatIsGone) {
  LogIn();
  auto pull = [&](std::vector<int> ids) {
    std::string page = "SCMailPull more: true";
    for (int id : ids)
      page += Format(" mails {{ id: {0} {1} }}", id, id == 6 ? "" : id == 11 ? "data { type: MailRecall }" : "data {}");
    me->MailPull(0, 0, Proto::RECEIVE, 9, true, [&](auto& mails, bool more) {
      std::string line = more ? "more" : "all";
      for (auto& mail : mails) line += " " + ToText(mail.Id);
      me.heard.push_back(line);
    });
    Serve("CSMailPull", page);
  };
  auto open = [&](int id, bool asks) {
    me->MailContent(id, 0, Proto::RECEIVE,
                    [&](auto& content) { me.heard.push_back(dynamic_cast<Mail::TextMailContent&>(*content).Content); });
    if (asks) Serve(Format("CSMailPayload mid: {0}", id), "SCMailPayload payload { searchable: 'text' }");
    me.Hear("text");
  };
  pull({5, 7});
  me.Hear("more 5 7");
  open(5, true);
  open(7, true);
  open(7, false);
  // The page reaches from 5 to 9 without 7, so 7 is forgotten and its content has to be fetched
  // again below, while that of 5 is kept. 6 has no data and is left out.
  pull({9, 5, 6});
  me.Hear("more 5 9");
  open(5, false);
  open(7, true);

  pull({10, 11});
  // A recall is itself a mail, and only its payload tells which one it takes back. The second pull
  // lists both again, yet shows neither and asks nothing.
  Serve("CSMailPayload mid: 11",
        "SCMailPayload payload { type: MailRecall data: " + Proto::Inside("RecallMailPayload", "id: 10") + " }");
  EXPECT_THAT(me.Hear("mail 10 recalled from RECEIVE"), ElementsAre("more 10", "mail 10 recalled from RECEIVE"));
  pull({10, 11});
  me.Hear("more");
  EXPECT_TRUE(server.Quiet());
}

}  // namespace
}  // namespace Tessaly::IM
