/*
 * Clicks the buttons of ChatTestBehaviour against a chat server started for each test, and checks
 * what comes back in the log. The fixture logs in two testers, each with the other as the user to
 * act on. Press clicks once and runs frames until the expected text is logged, while Fetch clicks
 * until a list has filled, since later buttons work on what those lists hold. The steps of a test
 * build on one another, so their order matters.
 */
#include "diagnostics/tools/ChatTestBehaviour.h"

#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace Tessaly::IM::Host {
namespace {

struct ChatButtons : testing::Test {
  // Runs before the members are destroyed, so the objects go while the server and the log are
  // still there.
  ~ChatButtons() override { host::Scene::UnloadAll(); }

  ChatTestBehaviour* Tester(int user, int other) {
    host::Folders::TemporaryCache(folder / ToText(user));
    auto* object = host::GameObject::Create("tester");
    // Kept inactive until the fields, tokens and buttons are in place; only then is it switched on
    // and the login awaited.
    object->SetActive(false);
    auto* tester = object->AddComponent<ChatTestBehaviour>();
    tester->Host = "127.0.0.1";
    tester->Port = server.Port();
    tester->DeviceId = "test";
    tester->UserIndex = user;
    tester->UserForTestIndex = other;
    // The server makes up a new secret for each run, so tokens have to be asked for and can't be
    // constants.
    for (auto& account : tester->_UserInfos) account.Token = server.TokenOf(account.UserId);
    for (auto& name : tester->ActionNames()) tester->Buttons[name] = host::GameObject::Create(name)->AddComponent<host::Button>();
    object->SetActive(true);
    EXPECT_TRUE(Until([&] { return tester->Status == IMStatus::LoggedIn; }));
    return tester;
  }
  template <class Ready>
  bool Until(Ready ready) {
    return host::WaitFor([&] {
      // Waiting has to turn the loop itself, and the log is gathered over all these frames, so a
      // text may arrive in pieces.
      host::Loop::Frame();
      heard += log.Take();
      return ready();
    });
  }
  void Press(ChatTestBehaviour* tester, const char* button, const char* line) {
    // Otherwise a line from an earlier click could pass for the answer to this one.
    heard.clear();
    tester->Buttons[button]->OnClick();
    EXPECT_TRUE(Until([&] { return heard.find(line) != heard.npos; })) << button << " logged: " << heard;
  }
  // Again and again, since the entry may still be under way.
  template <class List>
  void Fetch(ChatTestBehaviour* tester, const char* button, List& list) {
    list.clear();
    // The list is looked at first; only while it is empty does the comma expression click again
    // and yield false.
    EXPECT_TRUE(Until([&] { return !list.empty() || (tester->Buttons[button]->OnClick(), false); })) << button;
  }

  host::TempFolder folder;
  host::LogLines log;
  std::string heard;
  sample::ChatServer server;
  // Members are built in the order they are declared, so these two stay last: Tester uses the
  // folder, the log and the server.
  ChatTestBehaviour *a = Tester(0, 1), *b = Tester(1, 0);
};

TEST_F(ChatButtons, Groups) {
  // No group has been fetched yet, so there is none to quit.
  EXPECT_THROW(a->Buttons["GroupQuit"]->OnClick(), std::out_of_range);
  Press(a, "GroupCreate", "MEMBER: 12314 <NULL>");
  Fetch(a, "GroupsGet", a->Groups);
  Fetch(b, "GroupsGet", b->Groups);
  Press(a, "GroupUpdateMember", "GROUP UPDATE MEMBER SUCCESS: 12314  => 0");
  Press(a, "GroupKickMember", "GROUP KICK MEMBER SUCCESS: 12314");
  Press(a, "GroupAddMember", "GROUP ADD MEMBER SUCCESS: 12314");
  // Fails while a owns the group. Once b has quit, joined again and been made owner, the same
  // button succeeds.
  Press(b, "GroupDismiss", "GROUP DISMISS FAILED: ");
  Press(b, "GroupQuit", "GROUP QUIT SUCCESS");
  Press(b, "GroupJoin", "GROUP JOIN SUCCESS");
  Press(a, "GroupTransfer", "GROUP_NEW_OWNER: 12314");
  Press(b, "GroupDismiss", "GROUP DISMISS SUCCESS");
  Press(a, "ChannelsGet", "CHANNEL: ");
}

TEST_F(ChatButtons, People) {
  Press(a, "UserGet", "USER: 12314 ");
  Press(a, "FriendRequestSend", "FRIEND REQUEST SEND SUCCESS");
  Fetch(b, "FriendRequestsGet", b->FriendRequests);
  Press(b, "FriendRequestAccept", "FRIEND REQUEST ACCEPT SUCCESS");
  // Accepting removed the request on both sides, so there is nothing left to reject.
  Press(b, "FriendRequestReject", "FRIEND REQUEST REJECT FAILED: ");
  Fetch(a, "FriendsGet", a->FriendList);
  Press(a, "FriendRemove", "FRIEND REMOVE SUCCESS");
  Press(a, "BlackListAdd", "BLACK LIST ADD SUCCESS");
  Fetch(a, "BlackListGet", a->BlackList);
  Press(a, "BlackListRemove", "BLACK LIST REMOVE SUCCESS");
}

TEST_F(ChatButtons, Messages) {
  // Two messages, which b then finds as unread=2.
  for (int twice = 0; twice < 2; ++twice)
    Press(a, "MessageSend", "ON RECV MSG: 1 False\nCONV: 12313 Single 0 SENDER: 12313 PAYLOAD: Text");
  Press(b, "ConversationInfoGet", "state=Valid unread=2 mentioned=0 mentionedAll=0");
  Press(b, "MessagesGet", "\nTEST Single\n");
  Press(b, "MessagesLoad", "MSG LOAD COUNT=1\n");
  Press(b, "ConversationInfoUnreadClear", "CONV UNREAD CLEAR SUCCESS");
  Press(b, "MessageDelete", "MSG DELETED");
  Press(b, "ConversationInfoRemove", "CONV REMOVE SUCCESS");
}

}  // namespace
}  // namespace Tessaly::IM::Host
