#include "chat/contents/MessageKinds.h"
#include "chat/store/Tables.h"
#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Written.h"
#include "data/chat/SqliteException.h"
#include "host/base/Files.h"
#include "host/base/Format.h"
#include "host/testing/TempFolder.h"
#include "messages/chat/people.h"

namespace Tessaly::IM::DB {
namespace {

using namespace Proto;
using Msg::MessageState;
using testing::ElementsAre;
using testing::UnorderedElementsAre;
using Ids = std::vector<std::string>;

const ConversationKey you{Single, "you"}, group{Group, "g", 1};

TEST(DBLogic, KeepsItsFileWhileTheMetaFileFits) {
  const std::pair<const char*, bool> cases[] = {
      {"cluster=a=b\nserverVersion=5\nclientVersion=20220815103700", true},
      {"cluster=x\nnoise\ncluster=a=b\nserverVersion= +6 \nclientVersion=20220815103700\n", true},
      {"cluster=a=b\nserverVersion=4\nclientVersion=20220815103700", false},
      {"cluster=A=b\nserverVersion=5\nclientVersion=20220815103700", false},
      {"cluster=a=b\r\nserverVersion=5\r\nclientVersion=20220815103700", false},
      {"cluster=a=b\nserverVersion=5\nclientVersion=20220815103701", false},
      {"", false},
  };
  for (auto [meta, kept] : cases) {
    host::TempFolder folder;
    DBLogic first(folder / "chat", "me"), second(folder / "chat", "me");
    ASSERT_TRUE(first.Check("a=b", 5));
    first.TConversation->Insert(you, 0);
    host::WriteFile(folder / "chat/im-me.db.meta", meta);
    EXPECT_EQ(first.Check("a=b", 5), kept) << meta;
    first.Dispose();

    ASSERT_TRUE(second.Check("a=b", 5));
    EXPECT_EQ(second.TConversation->Cached(you).has_value(), kept) << meta;
    EXPECT_EQ(host::ReadFile(folder / "chat/im-me.db.meta"), kept ? meta : cases[0].first);
  }
}

TEST(DBLogic, IsMadeAnewOnceAfterItBroke) {
  host::TempFolder folder;
  DBLogic(folder / "", "me").Check("c", 1);
  host::WriteFile(folder / "im-me.db", std::string(5000, 'x'));
  {
    DBLogic damaged(folder / "", "me");
    EXPECT_THROW(damaged.Check("c", 1), Sqlite::SqliteException);
    EXPECT_FALSE(damaged.IsOpen());
    damaged.SetBroken();
    EXPECT_FALSE(damaged.Check("c", 1));
  }
  DBLogic fresh(folder / "", "me");
  EXPECT_TRUE(fresh.Check("c", 1));
  EXPECT_TRUE(fresh.Check("c", 1));
}

TEST(DBLogic, StaysInMemoryWhereItCantBeWritten) {
  host::TempFolder folder;
  host::WriteFile(folder / "file", "");
  LoggedErrors errors;
  DBLogic db(folder / "file", "me");
  ASSERT_TRUE(db.Check("c", 1));
  db.TConversation->Insert(you, 0);
  EXPECT_TRUE(db.TConversation->Cached(you));
  EXPECT_TRUE(db.Check("c", 1)) << "he logs in again";
  EXPECT_FALSE(db.Check("other", 1));

  // The login fills up the disk each time.
  for (bool written : {true, true, false, false}) {
    DBLogic full(folder / "", "me");
    ASSERT_TRUE(full.Check("c", 1));
    EXPECT_EQ(std::filesystem::exists(folder / "im-me.db"), written);
    full.SetBroken();
  }
  EXPECT_EQ(errors.Take().size(), 3u);
}

TEST(DBLogic, HasOneOpenerAtATime) {
  host::TempFolder folder;
  DBLogic first(folder / "", "me"), second(folder / "", "me"), third(folder / "", "me");
  first.Check("c", 1);
  EXPECT_THAT([&] { DBLogic(folder / "", "me").Check("other", 1); },
              testing::ThrowsMessage<std::runtime_error>(testing::EndsWith("im-me.db is already opened")));
  EXPECT_THROW(second.Check("other", 1), std::runtime_error);
  EXPECT_TRUE(first.Check("c", 1));
  first.Dispose();
  EXPECT_TRUE(second.Check("c", 1));
  first.Dispose();
  EXPECT_THROW(third.Check("c", 1), std::runtime_error);
}

TEST(DBLogic, RefusesAUserIdThatLeadsElsewhere) {
  for (std::string id : {std::string("/../x"), std::string("a\\b"), std::string("a\0b", 3)}) {
    host::TempFolder folder;
    LoggedErrors errors;
    EXPECT_FALSE(DBLogic(folder / "", id).Check("c", 1));
    EXPECT_EQ(errors.Take().size(), 1u);
    EXPECT_TRUE(std::filesystem::is_empty(folder / ""));
  }
}

struct Store : testing::Test {
  Store() { Reopen(); }
  void Reopen() {
    db.reset();
    db.emplace(folder / "", "me").Check("c", 1);
  }

  static Msg::Message Wire(int64_t id, int64_t time, const std::string& payload = "", const ConversationKey& conv = you) {
    std::string flag = payload.find("flag") == payload.npos ? " flag: PersistCount" : "";
    std::string data = Format("sender: 'you' timestamp: {0} payload {{ {1}{2} }}", time, payload, flag);
    return {*Made<Proto::Message>(Format("id: {0} version: {0} data {{ {1} }}", id, data)), conv.Record(), "me", false};
  }
  // Ids are given in order, and so are the indexes too.
  void Add(int64_t id, int64_t time, const std::string& payload = "", const ConversationKey& conv = you) {
    Msg::Message msg = Wire(id, time, payload, conv);
    db->TMessage->Insert(msg, true);
  }
  static std::string IdsOf(const std::vector<Msg::Message>& msgs) {
    std::string ids;
    for (auto& msg : msgs) ids += ToText(msg.Id);
    return ids;
  }
  static Ids Targets(const std::vector<ConversationInfo>& infos) {
    Ids targets;
    for (auto& info : infos) targets.emplace_back(info.Conversation->Target());
    return targets;
  }

  host::TempFolder folder;
  std::optional<DBLogic> db;
};

TEST_F(Store, ConversationsOnlyMoveForward) {
  TConversation& table = *db->TConversation;
  table.Insert(you, 5);
  table.SyncHead(you, 8, 80);
  table.UpdateTimestamp(you, 100);
  table.UpdateState(you, ConversationState::NotJoin);
  EXPECT_EQ(table.LastTimestamp(), 0);
  table.Insert(you, 4);
  table.SyncHead(you, 8, 81);
  table.SyncHead(you, 7, 70);
  table.UpdateTimestamp(you, 99);
  ConversationInfo info = table.Item(you);
  EXPECT_EQ(std::tie(info.ReadedMessageVersion, info.HeadMessageVersion, info.HeadMessageId), std::tuple(5, 8, 80));
  EXPECT_EQ(table.LastTimestamp(), 100);
  table.Read(you);
  EXPECT_EQ(table.Item(you).ReadedMessageVersion, 8);
}

TEST_F(Store, AConversationThatNothingConfirmsIsDropped) {
  const ConversationKey made{Single, "made"};
  for (auto& conv : {you, group, made}) db->TConversation->Insert(conv, 0);
  db->TConversation->UpdateState(group, ConversationState::NotExist);
  Reopen();
  db->TConversation->Get(made, true);
  for (auto& conv : {you, group, made}) db->TConversation->Get(conv, false);
  EXPECT_THAT(Targets(db->TConversation->Item(ConversationFilter())), UnorderedElementsAre("g", "made"));
}

TEST_F(Store, ListsConversationsAndJoinsByTheSameFilter) {
  TConversation& table = *db->TConversation;
  for (auto& conv : {you, group, {Group, "h", 2}, {Channel, "c", 1}}) {
    table.Insert(conv, 0);
    table.Join(conv);
  }
  const std::pair<ConversationFilter, Ids> cases[] = {
      {Group, {"g", "h"}},
      {1, {"g", "c"}},
      {{Group, 1}, {"g"}},
      {std::set{Single, Channel}, {"you", "c"}},
      {std::set{0, 2}, {"you", "h"}},
      {{std::set{Single, Group}, std::set{1, 2}}, {"g", "h"}},
      {std::set<ConversationType>(), {}},
  };
  for (auto& [filter, targets] : cases) {
    EXPECT_THAT(Targets(table.Item(filter)), testing::UnorderedElementsAreArray(targets));
    Ids joins;
    for (auto& conv : table.GetJoins(filter)) joins.emplace_back(conv->Target());
    EXPECT_EQ(joins, targets);
  }
  table.UpdateTimestamp(you, 10);
  table.UpdateTimestamp(group, 9);
  EXPECT_THAT(Targets(table.NeedSync(10, {Channel})), UnorderedElementsAre("you", "h"));
}

TEST_F(Store, AMessageComesBackAsItWent) {
  const std::string payload =
      "type: Image flag: PersistCount content: 'a.png' searchable: 's' data: '\\020\\144' mentionedType: Part mentionedTargets: 'me' "
      "mentionedTargets: 'b' kvDatas { key: 'k' val: 'v' } kvDatas { key: 'l' }";
  Msg::Message msg = Wire(9, 50, payload, group);
  msg.Sender = "12314";
  msg.SenderVersion = 3;
  msg.SenderExtra = {0, 1};
  db->TMessage->Insert(msg, true);
  Add(10, 51, "type: Image data: '\\377'");
  Reopen();

  Msg::Message read = db->TMessage->Item(9, group, true, false).value();
  EXPECT_EQ(Shown(*read.Payload), Shown(*msg.Payload));
  EXPECT_EQ(
      std::tie(read.Index, read.Version, read.Sender, read.SenderVersion, read.SenderExtra, read.Timestamp, read.State,
               read.Direction),
      std::tie(msg.Index, msg.Version, msg.Sender, msg.SenderVersion, msg.SenderExtra, msg.Timestamp, msg.State, msg.Direction));
  EXPECT_EQ(ConversationKey(read.Conversation), group);
  EXPECT_EQ(dynamic_cast<Msg::ImageMessageContent&>(*read.Content).Payload->Width(), 100);
  EXPECT_TRUE(std::dynamic_pointer_cast<Msg::UnknownMessageContent>(db->TMessage->Item(10, you, false, false)->Content));
}

TEST_F(Store, AnOlderMessageTableGainsItsLastColumn) {
  Add(1, 10);
  db->DataBase->Exec("ALTER TABLE tMsg DROP COLUMN KvDatas");
  Reopen();
  Add(2, 11, "kvDatas { key: 'k' }");
  EXPECT_EQ(db->TMessage->Item(1, true)->Content->KvDatasList.size(), 0u);
  EXPECT_EQ(db->TMessage->Item(2, true)->Content->KvDatasList.size(), 1u);
}

TEST_F(Store, PagesLieBesideTheirAnchor) {
  Add(1, 10);
  Add(2, 20);
  Add(3, 20);
  Add(4, 30);
  Add(5, 40);
  Add(6, 5);
  Add(7, 25, "", group);
  Add(8, 50, "flag: NoPersist");
  db->TMessage->Delete(3);
  const struct {
    int64_t anchor;
    bool before;
    int32_t count;
    bool all;
    const char* ids;
  } cases[] = {
      {5, true, 2, false, "24"}, {5, true, 2, true, "234"}, {5, true, 0, false, "6124"}, {2, false, 1, true, "34"},
      {3, true, 1, true, "2"},   {4, false, 9, false, "5"}, {4, false, 9, true, "58"},   {3, true, 1, false, ""},
      {7, true, 1, true, ""},    {99, true, 1, true, ""},
  };
  for (auto [anchor, before, count, all, ids] : cases)
    EXPECT_EQ(IdsOf(db->TMessage->Item(anchor, you, before, count, all)), ids) << anchor;
  EXPECT_THROW(db->TMessage->Item(5, you, true, -1, true), std::invalid_argument);
  EXPECT_EQ(db->TMessage->Last(you)->Id, 5);
  EXPECT_EQ(IdsOf(db->TMessage->LastMessages(Single, 0, 3)), "542");
}

TEST_F(Store, DeletingAndClearingCountWhatWasUnread) {
  Add(1, 10);
  Add(2, 20, "mentionedType: All");
  Add(3, 30);
  Add(4, 40, "mentionedType: Part mentionedTargets: 'me'");
  db->TConversation->Insert(you, 0);
  db->TConversation->UpdateUnread(you, {2, 1, 1});
  db->TConversation->UpdateLastMsg(you);
  ConversationInfo left = db->TMessage->Delete(4).value();
  EXPECT_EQ(left.Unread, (UnreadCount{2, 0, 1}));
  EXPECT_EQ(left.LastMessage.value().Id, 3);
  EXPECT_FALSE(db->TMessage->Delete(4));
  EXPECT_EQ(db->TMessage->Item(4, true)->State, MessageState::Readed);

  UnreadCount cleared;
  db->TMessage->Clear(you, 20, cleared);
  EXPECT_EQ(cleared, (UnreadCount{1, 0, 1}));
  EXPECT_EQ(IdsOf(db->TMessage->Item(4, you, true, 0, true)), "3");

  auto state = [&] { return db->TMessage->Item(3, true)->State; };
  db->TMessage->MarkPlayed(3);
  db->TMessage->MarkFailed(3);
  EXPECT_EQ(state(), MessageState::Unread);
  db->TMessage->Read(you);
  db->TMessage->MarkPlayed(3);
  EXPECT_EQ(state(), MessageState::Played);
}

TEST_F(Store, ALineThatWasSentTwiceStandsForTheFirst) {
  Msg::Message line("me", 50, you.Record(), std::make_shared<Msg::TextMessageContent>("hi"));
  db->TMessage->Insert(line, false);
  line.State = MessageState::Sent;
  for (line.Id = 5; line.Id < 7; ++line.Id) db->TMessage->SendSuccess(line);
  line.State = MessageState::SendFailed;
  db->TMessage->SendFailed(line);
  Msg::Message stored = db->TMessage->Item(line.Index, true).value();
  EXPECT_EQ(std::pair(stored.Id, stored.State), std::pair(int64_t(5), MessageState::Sent));
}

TEST_F(Store, AMessageIsRecalledOnce) {
  Add(1, 10, "searchable: 'oops' mentionedType: Part mentionedTargets: 'me'");
  Add(2, 20, "searchable: 'oops'");
  std::optional<Msg::Message> recalled;
  MessageState was;
  db->TMessage->Recall(you, "you", 1, recalled, was);
  EXPECT_EQ(was, MessageState::Mentioned);
  Msg::Message placeholder = recalled.value();
  db->TMessage->Recall(you, "you", 1, recalled, was);
  EXPECT_FALSE(recalled);

  placeholder.Index = 2;
  EXPECT_TRUE(db->TMessage->Received(placeholder, Text));
  EXPECT_FALSE(db->TMessage->Received(placeholder, Recalled));
  Msg::Message stale = Wire(2, 20, "searchable: 'oops'");
  stale.Index = 2;
  EXPECT_FALSE(db->TMessage->Received(stale, Recalled));
  for (int64_t index : {1, 2}) {
    Msg::Message read = db->TMessage->Item(index, false).value();
    EXPECT_TRUE(std::dynamic_pointer_cast<Msg::RecalledMessageContent>(read.Content));
    EXPECT_EQ(read.Payload->MentionedTargetsList().size() + read.Payload->Searchable().size(), 0u);
    EXPECT_EQ(read.State, MessageState::Readed);
  }
}

TEST_F(Store, VotesBelongToOneConversation) {
  TMessageLikeState& table = *db->TMessageState;
  table.Insert(7, you, 1, 2);
  table.LikeOp(7, you, 2);
  table.Received(7, you, 3, 4);
  EXPECT_EQ(table.Item(7, you), (Msg::MessageLikeState{7, 3, 4, 2}));
  table.Insert(7, group, 5, 0);
  EXPECT_FALSE(table.Item(7, you));
  EXPECT_EQ(table.Item(7, group), (Msg::MessageLikeState{7, 5, 0, 0}));
}

TEST_F(Store, UsersExpireAndAreForgottenAfterAWeek) {
  TUser& table = *db->TUser;
  const std::string full = "id: 'a' version: 100 name: 'A' extras { key: 'k' iVal: 1 } extras { sVal: 's' } msgExtra: 'x'";
  for (std::string user : {full, std::string("id: 'old' version: 99"), std::string("id: 'me' version: 1")})
    table.Item("", *Made<UserInfo>(user));
  EXPECT_EQ(Shown(*table.Item("a")), full);
  EXPECT_FALSE(table.Expired("a"));
  table.Expire("a", 604800100);
  table.Expire("a", INT64_MIN);
  EXPECT_TRUE(table.Expired("a"));
  EXPECT_TRUE(table.Item("a") && table.MyInfo());
  EXPECT_FALSE(table.Item("old"));
}

TEST_F(Store, GroupsAndTheirMembersExpireApart) {
  auto stale = [&] { return std::pair(db->TGroup->Expired("g", 1), db->TGroup->MemberExpired("g", 1)); };
  auto members = [&](const std::string& list) {
    db->TGroupMember->Update("g", 1, 5, Made<SCPullGroupMember>(list)->MembersList());
  };
  EXPECT_EQ(stale(), std::pair(true, true));
  db->TGroup->Item("g", 1, Made<GroupInfo>("timestamp: 150 memberVersion: 5").get());
  db->TGroup->Item("g", 1, Made<GroupInfo>("timestamp: 100 name: 'N' owner: 'o' extra: 'e' memberVersion: 4 memberCount: 2").get());
  EXPECT_EQ(Shown(*db->TGroup->Item("g", 1)),
            "id: 'g' line: 1 timestamp: 150 name: 'N' owner: 'o' extra: 'e' memberVersion: 5 memberCount: 2");
  members("");
  EXPECT_EQ(stale(), std::pair(false, true));

  const std::string last = "id: 'a' groupId: 'g' groupLine: 1 name: 'second' type: 2 extra: 'x'";
  members("members { id: 'a' groupId: 'g' groupLine: 1 name: 'first' } members {" + last + "}");
  EXPECT_EQ(db->TGroupMember->Item("g", 1).size(), 1u);
  EXPECT_EQ(Shown(*db->TGroupMember->Item("a", "g", 1)), last);
  db->TGroup->Expire("g", 1, 151);
  db->TGroup->Expire("g", 1, 3);
  EXPECT_EQ(stale(), std::pair(true, false));
}

TEST_F(Store, NoticesAreThoseOfOneGroup) {
  TGroupNotices& table = *db->TGroupNotices;
  table.Init("g", Made<SCPullGroupNotice>("notices { id: 'a' } notices { id: 'b' } notices { id: 'c' }")->NoticesList());
  table.Update("g", *Made<GroupNotice>("id: 'a'"));
  table.Update("g", *Made<GroupNotice>("id: 'b' isDel: 1"));
  table.Update("other", *Made<GroupNotice>("id: 'x'"));
  Ids ids;
  for (auto& notice : table.All()) ids.emplace_back(notice->Id());
  EXPECT_THAT(ids, ElementsAre("c", "a"));
}

TEST_F(Store, MailKeepsHeaderAndContentInItsBox) {
  TMailBase &received = *db->TMail(RECEIVE), &sent = *db->TMail(SEND);
  const std::string header =
      "sender: 'you' senderExtra: 'a' senderExtra: 'b' targets { target: 'me' } targets { type: Group target: 'g' line: 1 }";
  auto add = [&](TMailBase& box, int id) {
    box.Insert({*Made<Proto::Mail>(Format("id: {0} data {{ {1} title: 'T' }}", id, header)), RECEIVE});
  };
  auto content = Made<MailPayload>("type: MailText searchable: 'text' content: 'c' data: 'd'");
  for (int id : {10, 11, 13}) {
    add(received, id);
    received.Item(id, *content);
  }
  add(received, 10);
  add(sent, 10);
  EXPECT_FALSE(sent.Item(10));
  sent.Delete(10);
  received.Delete(10, 13);
  EXPECT_EQ(Shown(*received.Item(10)), Shown(*content));
  EXPECT_TRUE(!received.Item(11) && received.Item(13));

  Sqlite::Handle::Query row(
      *db->DataBase,
      "SELECT id, seqId, sender, senderVersion, senderExtra, timestamp, targets, title, type, pulled, searchable, "
      "content, data FROM tMailRecved");
  ASSERT_TRUE(row.Next());
  IM::Mail::Mail mail(*row, RECEIVE);
  EXPECT_EQ(std::tie(mail.Sender, mail.Title, mail.SenderExtra), std::tuple("you", "T", Ids{"a", "b"}));
  EXPECT_THAT(std::vector<ConversationKey>(mail.Targets.begin(), mail.Targets.end()),
              ElementsAre(ConversationKey(Single, "me"), group));
  EXPECT_EQ(dynamic_cast<IM::Mail::TextMailContent&>(*mail.Content).Content, "text");
}

TEST_F(Store, ALoginTellsWhichFriendRequestsChanged) {
  TFriendRequest& table = *db->TFriendRequest;
  auto login = [&](const std::string& requests, bool again) {
    std::vector<FriendRequestInfo> gone, come;
    table.Init(Made<SCPullFriendRequest>(requests)->RequestsList(), again, gone, come);
    std::string changes;
    for (auto& info : gone) changes += " -" + info.Id;
    for (auto& info : come) changes += " +" + info.Id;
    return changes;
  };
  EXPECT_EQ(login("requests { id: 'same' direction: Both } requests { id: 'renewed' direction: Outgoing } "
                  "requests { id: 'dropped' } requests { id: 'accepted' direction: Incoming }",
                  false),
            "");
  table.Read();
  table.Accepted("accepted", 9);
  const std::string list =
      "requests { id: 'new' } requests { id: 'same' direction: Both } requests { id: 'renewed' direction: Outgoing timestamp: 2 } "
      "requests { id: 'no' reject: true }";
  EXPECT_EQ(login(list, true), " -dropped +renewed +new +no");
  EXPECT_EQ(login(list, true), "");

  for (auto [id, unread] : {std::pair("same", false), {"renewed", true}, {"new", true}, {"no", false}})
    EXPECT_EQ(table.Item(id)->Unread, unread) << id;
  EXPECT_EQ(table.State("no"), FriendRequestState::Rejected);
  EXPECT_EQ(table.Direction("accepted", FriendRequestState::Zero), Incoming);
  EXPECT_EQ(table.Direction("accepted", FriendRequestState::Unhandled), Zero);
  EXPECT_THAT(table.Item(false), UnorderedElementsAre(testing::Field(&FriendRequestInfo::Id, "same"),
                                                      testing::Field(&FriendRequestInfo::Id, "renewed")));
}

}  // namespace
}  // namespace Tessaly::IM::DB
