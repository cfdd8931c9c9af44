/*
 * Plays the chat service against a client, to pin down the order in which a login pulls its data
 * and what becomes of replies, errors and broken connections. A test calls the client, names the
 * next request it expects together with the reply, and then compares the lines that the client's
 * events left behind. The order of these steps matters, since a request that was read stays open
 * until it is answered. Both suites use the same fixture under two names; the last test needs none
 * and looks at the log.
 */
#include <future>

#include "chat/client/IMDebugUtil.h"
#include "chat/testing/ScriptedChat.h"
#include "data/chat/SqliteException.h"

namespace Tessaly::IM {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using Login = ScriptedChat;

TEST_F(Login, GoesThroughItsStepsAndHoldsNotificationsUntilTheEnd) {
  me->Login();
  // Two calls, but one CSLogin is served: a login that is under way isn't begun a second time.
  me->Login();
  Serve("CSLogin", "SCLogin self { id: 'me' } joins { type: Group target: 'g' }");
  // Both arrive before the friend list does, but are expected behind LoggedIn, in the order of
  // arrival. Applied at once, 'b' would be taken away again by the pulled list, which has only
  // 'a'.
  Notify("SCNMailNotify boxType: RECEIVE");
  Notify("SCNFriendListUpdated id: 'b' add: true");
  // Because of more: true the next request goes on from the timestamp of this page, 70. The empty
  // second entry names no conversation; it costs one line in the error log and doesn't stop the
  // login.
  Serve("CSPullConversations current: 0",
        Format("SCPullConversations datas {{ {0} timestamp: 70 headSequenceId: 1 }} datas {{}} more: true", You));
  Serve("CSPullConversations current: 70", "SCPullConversations");
  Serve("CSPullFriendList", "SCPullFriendList ids: 'a'");
  Serve("CSPullFriendRequest", "SCPullFriendRequest requests { id: 'r' }");
  Serve("CSPullBlackList", "SCPullBlackList ids: 'x'");
  Serve(Format("CSPullUpDownInfo {0}", G), Format("SCPullUpDownUpInfo {0} chgInfo {{ msgId: 5 totalUp: 2 }}", G));
  Serve("CSPullCollections", "SCPullCollections");
  Serve(Format("CSPullMessage {0} current: 0 num: 1", G), "SCPullMessage");
  for (int i = 0; i < 2; ++i)
    Answer(Asked() == Format("CSPullMessage {0} current: 0 num: 1", You) ? "SCPullMessage" + Page(1, 2) : "SCPullMessage");

  EXPECT_THAT(me.Hear("friend +b"),
              ElementsAre("step 0", "LoggingIn", "step 1", "step 2", "step 3", "step 4", "step 5", "votes 5: +2 -0, mine 0",
                          "step 6", "step 7", "step 8", "LoggedIn", "mail in RECEIVE", "friend +b"));
  // Messages 1 and 2 are stored, and headSequenceId 1 says that the first has been read, which
  // leaves 1 unread.
  EXPECT_EQ(me.Info(you).Unread.Total(), 1);
  EXPECT_THAT(errors.Take(), ElementsAre(HasSubstr("without its conversation")));

  me->Logout();
  Serve("CSLogout", "SCEmpty");
  Notify("SCNMailNotify");
  EXPECT_TRUE(server.Quiet());
  EXPECT_THAT(me.Rest(), ElementsAre("LoggedOut"));
}

TEST_F(Login, HoldsOnlySoManyNotifications) {
  std::atomic<int> offered{0};
  std::atomic<bool> heard{false};
  // The second handler says no from the first call on, as offered is raised from 0 before it is
  // compared. It serves to count how often it is asked.
  me.net.Register(1, nullptr, {[&](Net::Bytes) { heard = true; }}, {[&] { return ++offered < 0; }});
  me.Restart();  // so that the other service is asked first
  me->Login();
  EXPECT_EQ(Asked(), "CSLogin");
  std::string votes = net::Big(int64_t(Proto::MsgDef::SCMsgDownUpChg));
  // Two bytes a round make a body of 2,400,000 bytes behind the id, enough to use up the room for
  // held notifications by itself.
  for (int i = 0; i < 1'200'000; ++i) votes += {10, 0};
  server.Notify(0, votes);
  server.Notify(1, "");
  me.Until([&] { return heard || offered > 100; });
  EXPECT_FALSE(heard) << "what comes next waits until there is room, or the connection times out";
  me->Logout();
  me.Until([&] { return heard.load(); });
  // The handlers refer to the two locals above, so the connection has to end before these go out
  // of scope.
  me.net.Dispose();
}

TEST_F(Login, AfterAReconnectTellsWhatChanged) {
  Receive(One(1));
  Notify("SCNFriendListUpdated id: 'a' add: true");
  Notify("SCNFriendListUpdated id: 'b' add: true");
  Notify("SCNFriendRequestReceived request { id: 'r' direction: Incoming }");
  // Another conversation is newer than all that is stored of this one.
  me->SendMessage({Proto::Single, "me"}, Msg::TextMessageContent("note"), false);
  Serve("CSSendMessage", "SCSendMessage id: 9 timestamp: 500");
  me.Hear("sent note");

  Reconnect();
  // Set against the store, this gives the lines below: 'a' is gone, 'b' was known and stays
  // silent, 'c' is new and told once although listed twice, and request 'r' is no longer there.
  ServeLogin({{"CSPullConversations", Format("datas {{ {0} timestamp: 600 }}", You)},
              {"CSPullFriendList", "ids: 'b' ids: 'c' ids: 'c'"},
              {"CSPullBlackList", "ids: 'x'"}});
  Serve(Format("CSPullMessage {0} current: 1 num: 0", You), "SCPullMessage" + One(2));
  Lines lines = me.Hear("LoggedIn");
  std::erase_if(lines, [](auto& line) { return line.starts_with("step"); });
  EXPECT_THAT(lines, ElementsAre("LoggingIn", "friend -a", "friend +c", "request -r Incoming Unhandled", "blocked +x",
                                 "me: ", "you: 2", "unread you: 2 0 0", "LoggedIn"));
}

TEST_F(Login, TakesOverWhatWasReadOnAnotherDevice) {
  Receive(Page(1, 3));
  Reconnect();
  ServeLogin({{"CSPullConversations", "datas { conversation { target: 'newer' } timestamp: 500 }"}});
  for (int i = 0; i < 2; ++i) Serve("CSPullMessage", "SCPullMessage");
  me.Hear("LoggedIn");

  Reconnect();
  ServeLogin({}, "CSPullConversations");
  // The conversation comes with the very timestamp that was asked from; what counts is how far it
  // was read. Of three messages headSequenceId 2 covers two, so stored[1] becomes Readed and
  // stored[2] is the 1 left unread.
  Serve("CSPullConversations current: 103", Format("SCPullConversations datas {{ {0} timestamp: 103 headSequenceId: 2 }}", You));
  EXPECT_THAT(me.Hear("step 2"), Contains("unread you: 1 0 0"));
  IMLogic::Messages stored = me.Stored(you);
  EXPECT_EQ(std::pair(stored[1].State, stored[2].State), std::pair(Msg::MessageState::Readed, Msg::MessageState::Unread));
}

TEST_F(Login, OnANewDeviceShowsEachConversationAlsoBelowACommand) {
  me->Login();
  ServeLogin({{"CSPullConversations", Format("datas {{ {0} }}", You)}}, "CSPullMessage");
  for (int i = 0; i < 3; ++i) {
    // The newest line is message 3, which recalls message 1 and shows nothing itself. With num: 1
    // the client gets only that and has to ask again; the wider request brings 1, 2 and the
    // command.
    std::string asked = Asked(), command = One(3, RecallOf(1));
    Answer("SCPullMessage" + (!asked.starts_with(std::string("CSPullMessage ") + You) ? ""
                              : asked.ends_with("num: 1")                             ? command
                                                                                      : Page(1, 2) + command));
  }
  me.Hear("LoggedIn");
  EXPECT_EQ(Words(me.Stored(you)), "<Recalled> 2");
}

TEST_F(Login, BringsAllThatWasSaidSinceTheLastOneAlsoWhereTheStoreHasNoLines) {
  LogIn();
  auto again = [&] {
    Reconnect();
    ServeLogin({{"CSLogin", "joins { type: Group target: 'g' }"}, {"CSPullConversations", Format("datas {{ {0} }}", You)}},
               "CSPullCollections");
    Serve("CSPullUpDownInfo", "SCPullUpDownUpInfo");
    Serve("CSPullCollections", "SCPullCollections");
    Lines asked;
    for (int i = 0; i < 3; ++i) {
      asked.push_back(Asked());
      Answer("SCPullMessage" + Page(1, 2));
    }
    me.Hear("LoggedIn");
    return asked;
  };
  // Nobody had written to this new player before.
  EXPECT_THAT(again(), IsSupersetOf({Format("CSPullMessage {0} current: 0 num: 0", You),
                                     Format("CSPullMessage {0} current: 0 num: 20", G)}));
  // Clearing removes the messages but not the memory of how far they had come: the next login asks
  // from 2, the last that Page(1, 2) brought. The group's conversation goes as a whole, so it
  // begins at 0 again.
  me->MessageClear(you);
  me->ConversaionInfoRemove(group);
  Serve("CSConversationRemove", "SCEmpty");
  EXPECT_THAT(again(), IsSupersetOf({Format("CSPullMessage {0} current: 2 num: 0", You),
                                     Format("CSPullMessage {0} current: 0 num: 20", G)}));
}

TEST_F(Login, FindsOutWhatBecameOfAGroupMeanwhile) {
  auto serve = [&](const std::string& page) {
    ServeLogin({{"CSLogin", "joins { type: Group target: 'g' }"}}, "CSPullCollections");
    Serve("CSPullUpDownInfo", "SCPullUpDownUpInfo");
    Serve("CSPullCollections", "SCPullCollections");
    for (int i = 0; i < 2; ++i) Answer(Asked().find("'g'") == std::string::npos ? "SCPullMessage" : page);
    me.Hear("LoggedIn");
  };
  me->Login();
  serve("SCPullMessage" + One(1));
  me->GetGroupInfo("g", 0, IMLogic::RemoteType::Expired);
  Serve("CSPullGroup ", "SCPullGroup info { id: 'g' name: 'Scouts' timestamp: 101 }");
  me.Hear("group Scouts");
  Reconnect();
  serve("SCPullMessage" + One(2));
  Serve("CSPullGroup ", "SCPullGroup info { id: 'g' name: 'Rangers' timestamp: 102 }");
  me.Hear("group Rangers");

  // Who is no longer in it doesn't ask for its messages: the service may give them to everybody, or refuse for whatever reason.
  me->Logout();
  Serve("CSLogout", "SCEmpty");
  me.Restart();
  LogIn({{"CSPullConversations", Format("datas {{ {0} timestamp: 102 }}", G)}});
  EXPECT_EQ(me.Info(group).State, Proto::ConversationState::NotJoin);
  EXPECT_THAT(me.Get<HeldVector<Proto::Conversation>>([&](auto answer) { me->GetJoinedConversations(answer); }), IsEmpty());
}

TEST_F(Login, LeavesWhatIsGoneAndGoesOn) {
  me->Login();
  ServeLogin(
      {{"CSLogin", "joins { type: Group target: 'g' } joins { type: Group target: 'h' } joins { type: Channel target: 'c' }"}},
      "CSPullCollections");
  // A general error says nothing about the target, so it is asked for again, which makes four
  // requests for three targets. The errors after it say that the target is gone, and each settles
  // its request.
  Serve("CSPullUpDownInfo", "SCError_Server_General");
  for (const char* error : {"SCError_Group_Dismiss", "SCError_Group_Member_Quit", "SCError_Channel_Dismiss"})
    Serve("CSPullUpDownInfo", error);
  Serve("CSPullCollections", "SCPullCollections");
  for (const char* error : {"SCError_Group_Dismiss", "SCError_Group_Member_Quit", "SCError_Channel_Dismiss"})
    Serve("CSPullMessage", error);
  Serve("CSPullMessage", "SCError_Player_Empty");
  // 'g' is refused twice, once for its votes and once for its messages, but leaving it is told
  // once.
  EXPECT_THAT(me.Hear("LoggedIn"), Contains("left g").Times(1));
  EXPECT_EQ(me.Info(group).State, Proto::ConversationState::NotExist);
}

TEST_F(Login, GivesUpAtTheThirdFailureInARow) {
  Watch("Brevon_SendGameInfoLog");
  const std::pair<const char*, const char*> cases[] = {
      {"CSLogin", nullptr}, {"CSPullFriendList", "login_2"}, {"CSPullMessage", nullptr}};
  for (auto [step, recorded] : cases) {
    me->Login();
    ServeLogin({}, step);
    Serve(step, "SCError_Server_General");
    // A reply of the wrong type counts as a failure just like an error, so this is the second of
    // three.
    Serve(step, "SCEmpty");
    Serve(step, "SCError_Server_Error");
    me.Hear("login failed");
    EXPECT_TRUE(server.Quiet());
    Hear();
    if (recorded) EXPECT_THAT(std::exchange(calls, ""), AllOf(HasSubstr("chat_error_log"), HasSubstr(recorded)));
    else EXPECT_EQ(calls, "");
    me->Logout();
    Serve("CSLogout", "SCEmpty");
    EXPECT_TRUE(server.Quiet());
  }
}

TEST_F(Login, ThatWasAbandonedGoesNoFurther) {
  me->Login();
  ServeLogin({}, "CSPullFriendList");
  Asked();
  std::promise<void> idle;
  // Holds up the client's queue, so that the four calls behind it pile up and run one after
  // another once idle is set.
  me->EnqueueTask([busy = idle.get_future().share()] { busy.wait(); });
  me->Logout();
  me->Login();
  me->Logout();
  me->Login();
  idle.set_value();
  me.Rest();
  Answer("SCPullFriendList");
  // The calls are carried out in turn: out, in, out and in again. The late friend list moves none
  // of them on, and only the last login goes through all its steps.
  Serve("CSLogout", "SCEmpty");
  Serve("CSLogin", "SCLogin");
  Serve("CSLogout", "SCEmpty");
  ServeLogin();
  me.Hear("LoggedIn");
  EXPECT_TRUE(server.Quiet());
}

TEST_F(Login, ThatWasBrokenOffLeavesNothingOutOfTheNextOne) {
  me->Login();
  ServeLogin({{"CSPullConversations", Format("datas {{ {0} timestamp: 90 }}", You)}}, "CSPullMessage");
  for (int i = 0; i < 2; ++i) Answer(Asked().find("'you'") == std::string::npos ? "SCPullMessage" : "SCPullMessage" + One(5));
  me.Hear("LoggedIn");
  Reconnect();
  const std::string another =
      "datas { conversation { target: 'a' } timestamp: 110 } datas { conversation { target: 'b' } timestamp: 120 }";
  ServeLogin({{"CSPullConversations", another}}, "CSPullMessage");
  for (std::string asked; asked.find("'a'") == std::string::npos;) {
    asked = Asked();
    Answer("SCPullMessage" + One(20));
  }
  EXPECT_THAT(Asked(), AllOf(HasSubstr("'b'"), HasSubstr("num: 0")));

  Reconnect();
  while (Asked() != "CSLogin") Answer("SCPullMessage");  // it hasn't noticed yet
  Answer("SCLogin self { id: 'me' } cluster: 'c'");
  // Still 90, from the login that was finished. Had the broken one moved it on to 120, 'b' might
  // not be listed again, and its messages, which never came, would be left out.
  Serve("CSPullConversations current: 90", "SCPullConversations");
}

TEST_F(Login, LeavesNothingForTheMainThreadThatNeedsADisposedClient) {
  me->Login();
  ServeLogin({{"CSLogin", "joins { type: Group target: 'g' }"}}, "CSPullCollections");
  Asked();
  // This reply completes the votes, after which 'step 6' would be told. The main thread sleeps, so
  // that event is still waiting when the client is disposed.
  Answer("SCPullUpDownUpInfo");
  std::this_thread::sleep_for(std::chrono::milliseconds(150));  // with the main thread standing still
  me->Dispose();
  me->Dispose();
  me->GetMyUserId([](auto&) { ADD_FAILURE(); });
  me.chat.reset();
  EXPECT_THAT(me.Hear("LoggedOut"), testing::Not(Contains("step 6")));
}

using Requests = ScriptedChat;

TEST_F(Requests, BeforeTheFirstLoginFindNothingAndFail) {
  using Remote = IMLogic::RemoteType;
  EXPECT_THAT(me.Get<IMLogic::Ids>([&](auto answer) { me->GetFriendList(answer); }), IsEmpty());
  EXPECT_FALSE(me.Get<std::optional<IMLogic::Info>>([&](auto answer) { me->GetConversationInfo(you, answer); }));
  EXPECT_FALSE(me.Get<Held<Proto::GroupInfo>>([&](auto answer) { me->GetGroupInfo("g", 0, Remote::Expired, answer); }));
  EXPECT_THAT(me.Get<HeldVector<Proto::UserInfo>>([&](auto answer) { me->GetUserInfos({}, Remote::Local, answer); }), IsEmpty());
  EXPECT_THAT(me.Get<IMLogic::Messages>([&](auto answer) { me->SyncMessages(1, 1, 1, 5, answer); }), IsEmpty());
  // Without a store, reads give an empty answer, clearing still reports that it is done, and what
  // needs the service fails with 9900. SendMessage is heard twice, as the event 'not sent' and by
  // its own handler.
  me->MessageClear(you, me.Tells("cleared"));
  me->SendMessage(you, Msg::TextMessageContent("hi"), false, nullptr, nullptr, me.TellsError());
  me->SendSavedMessage(1, nullptr, me.TellsError());
  me->ConversationInfoUnreadClear(you, nullptr, me.TellsError());
  me->ConversaionInfoRemove(you, nullptr, me.TellsError());
  me->MailContent(1, 1, Proto::SEND, nullptr, me.TellsError());
  EXPECT_THAT(me.Rest(),
              ElementsAre("cleared", "not sent hi: 9900", "error 9900", "error 9900", "error 9900", "error 9900", "error 9900"));
  EXPECT_THAT(errors.Take(), IsEmpty());
  EXPECT_TRUE(server.Quiet());
  EXPECT_THROW(me->MailRead(1, 1, Proto::MailBoxType(3)), std::invalid_argument);
}

TEST_F(Requests, FailOnceForWhatIsNoAnswer) {
  LogIn();
  // Whether flagged as an error or as a reply, each body must end in one failure and no success.
  // 'with message' says that a message could be made of the body; otherwise the id alone is passed
  // on, or 0 where two bytes hold no id. Only the first case, a proper error, isn't logged.
  const struct {
    std::string body;
    bool error;
    const char* heard;
    size_t logged;
  } cases[] = {
      {Body("SCError_Player_Mute time: 6"), true, "error 9104 with message", 0},
      {net::Big(9104) + "\x08", true, "error 9104", 1},
      {Body("SCEmpty"), false, "error 108 with message", 1},
      {Body("SCMailPayload"), false, "error 809 with message", 1},
      {net::Big(809) + "\x0a\x05", false, "error 809", 1},
      {net::Big(9503), false, "error 9503", 1},
      {"ab", false, "error 0", 1},
  };
  for (auto& [body, error, heard, logged] : cases) {
    me->MailContent(1, 1, Proto::SEND, [](auto&) { ADD_FAILURE(); }, me.TellsError());
    Asked();
    server.Reply(request, body, error);
    EXPECT_THAT(me.Hear(heard), ElementsAre(heard));
    EXPECT_EQ(errors.Take().size(), logged) << heard;
  }

  me->GroupJoin("g", 0, me.Tells("any reply will do"));
  Serve("CSGroupJoin", "SCLogin");
  me.Hear("any reply will do");
  me->GroupChangeName("g", 0, std::string(1000, 'x'), nullptr, me.TellsError());
  me.Hear("error 9901");

  // None of these four can be used. Each is logged and skipped, and the proper notification behind
  // them is still heard; without a boxType it counts as SEND.
  for (std::string body : {Body("SCNMessageReceived"), Body("SCNoticeChg"), net::Big(107) + "\x0a", net::Big(5)})
    server.Notify(0, body);
  Notify("SCNMailNotify");
  EXPECT_THAT(me.Hear("mail in SEND"), ElementsAre("mail in SEND"));
  EXPECT_EQ(errors.Take().size(), 4u);
}

TEST_F(Requests, GoOutAgainWhileTheServiceIsInTrouble) {
  LogIn();
  me->GroupQuit("g", 0, me.Tells("quit"), me.TellsError());
  // The caller hears 'quit' once and nothing of the three errors before it. The clock is pushed on
  // while no request arrives, so that the pause before a new try costs little real time.
  for (const char* answer : {"SCError_Server_Error", "SCError_Login_Data", "SCError_Server_Error", "SCEmpty"}) {
    // Until the answer is read, it is sent again under its old id.
    for (int32_t answered = request.id; request.id == answered; request = server.ReadRequest())
      while (me.heard.empty() && server.Quiet(20)) host::Clock::Advance(2);
    Answer(answer);
  }
  EXPECT_THAT(me.Hear("quit"), ElementsAre("quit"));
}

TEST_F(Requests, AfterALogoutHearOfErrorsButNotOfReplies) {
  LogIn();
  // One call listens for success, the other for failure. Both replies come after the logout, and
  // only the failure still reaches its handler.
  me->GroupQuit("g", 0, me.Tells("quit"));
  me->GroupJoin("g", 0, nullptr, me.TellsError());
  me->Logout();
  me.Hear("LoggedOut");
  Serve("CSGroupQuit", "SCEmpty");
  Serve("CSGroupJoin", "SCError_Group_Max");
  EXPECT_THAT(me.Hear("error 9203 with message"), testing::SizeIs(1));
}

TEST_F(Requests, ThatShowTheStoreToBeWrongHaveItMadeAnew) {
  Receive(One(1));
  me->GroupJoin("g", 0, nullptr, me.TellsError());
  Serve("CSGroupJoin", "SCError_Database_Data_Mismatch");
  EXPECT_THAT(me.Hear("broken"), ElementsAre("error 9105 with message", "broken"));
  me->Logout();
  Serve("CSLogout", "SCEmpty");
  // The store was reported broken while in use. After the restart the message received at the top
  // is gone, and the logins bring nothing back.
  me.Restart();
  LogIn();
  Reconnect();
  ServeLogin();
  me.Hear("LoggedIn");
  EXPECT_THAT(me.Stored(you), IsEmpty());
}

TEST_F(Requests, GoOnBehindATaskThatThrows) {
  me->EnqueueTask([] { throw std::runtime_error("odd"); });
  EXPECT_THAT(me.Rest(), IsEmpty());
  me->EnqueueTask([] { throw Sqlite::SqliteException("path", "Step", 11); });
  me.Hear("broken");
  EXPECT_THAT(me.Rest(), IsEmpty());
  EXPECT_THAT(errors.Take(), ElementsAre(HasSubstr("odd"), HasSubstr("Tessaly.IM.Logic - Loop: SqliteException occured")));
}

TEST(IMDebugUtil, LogsNoTextOfAMessage) {
  using Utils::Logger;
  // Static, because the listener is a plain function pointer and can't capture; as a pointer it
  // can also be found again by the -= below.
  static std::string logged;
  auto listen = +[](const std::string& line) { logged += line; };
  auto message = Proto::MsgParser::Parse(Proto::MsgDef::CSSendNotice, Proto::BytesOf("\x12\x06secret"));
  Logger::InfoHandler += listen;
  Logger::LogLevel = Logger::Level::Info;
  IMDebugUtil::LogMsg(true, message.get());
  Logger::LogLevel = Logger::Level::Warn;
  Logger::InfoHandler -= listen;
  EXPECT_THAT(logged, AllOf(HasSubstr("send 217 CSSendNotice"), Not(HasSubstr("secret"))));
}

}  // namespace
}  // namespace Tessaly::IM
