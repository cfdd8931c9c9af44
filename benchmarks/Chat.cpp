/*
 * Times the chat client at three depths: storing pulled pages, reading the newest page back, and
 * sending a message between two clients through a server run here. PageAfter makes the pages for
 * the first two, and Store keeps a database in a temporary folder. In the last one both clients
 * are pumped by hand until their counts show that the message has arrived.
 */
#include <sqlite3.h>

#include "benchmarks/Bench.h"
#include "chat/client/IMLogic.h"
#include "chat/contents/MessageKinds.h"
#include "chat/store/MessagePage.h"
#include "chat/store/Tables.h"
#include "host/testing/TempFolder.h"
#include "messages/chat/messages.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace {

using namespace Tessaly;
using namespace Tessaly::IM;
using Proto::ConversationKey;

const ConversationKey group{Proto::Group, "g1"};
constexpr char Words[] = "Bandits are camped by the north road. Will you ride with me?";
constexpr int PageSize = 50;

// The messages behind that version, from five senders.
Held<Proto::SCPullMessage> PageAfter(int64_t version) {
  HeldVector<Proto::Message> messages;
  // Versions follow on from the argument, so PageAfter(50) holds 51 to 100. Ids, versions and
  // timestamps are all the same number.
  while (std::ssize(messages) < PageSize) {
    auto data = Proto::MessageData::New();
    // The increment comes first and % binds tighter than +, so version 7 gets sender 12313 + 2 =
    // 12315. The lines below use the raised version.
    data->Sender(ToText(12313 + ++version % 5));
    data->SenderVersion(1);
    data->Timestamp(version);
    data->Payload(Msg::TextMessageContent(Words).Encoded());
    auto& message = *messages.emplace_back(Proto::Message::New());
    message.Id(version);
    message.Version(version);
    message.Data(data);
  }
  auto page = Proto::SCPullMessage::New();
  page->MessagesList(messages);
  return Copy(*page);
}

struct Store {
  explicit Store(int messages = 0) {
    db.Check("cluster", 1);
    // Whole pages only: a count that isn't a multiple of 50 is rounded up to the next page.
    for (int at = 0; at < messages; at += PageSize) MessagePage::Pulled(db, group, PageAfter(at)->MessagesList(), 0);
  }
  host::TempFolder folder;
  // Declared after folder, so the folder exists when the database opens and goes only after it is
  // destroyed.
  DB::DBLogic db{folder / "", "me"};
};

RATIO("chat: apply 2,000 pulled messages in pages of 50 / one prepared insert, a transaction a page", 2) {
  HeldVector<Proto::SCPullMessage> pages;
  // All 40 pages are made beforehand, so neither side's time includes building them.
  for (int at = 0; at < 2000; at += PageSize) pages.push_back(PageAfter(at));
  Store ours, theirs;
  int32_t line = 0;  // a conversation of its own for each run
  bench.Ours([&] {
    ConversationKey conv(Proto::Group, "g1", ++line);
    for (auto& page : pages) bench::Keep(MessagePage::Pulled(ours.db, conv, page->MessagesList(), 0));
  });
  auto insert = theirs.db.DataBase->Prepare(
      "INSERT INTO tMsg VALUES (NULL, ?1, ?1, 'g1', 1, ?2, ?3, 1, x'', ?1, 1, 2, ?4, '', x'', 1, x'', 1, 3, 0, x'')");
  bench.Theirs([&] {
    sqlite3_stmt* statement = insert.Prepared::Statement();
    // Stays bound for the whole run, because resetting a statement keeps its bindings.
    sqlite3_bind_int(statement, 2, ++line);
    for (auto& page : pages) {
      theirs.db.DataBase->Exec("BEGIN");
      for (const Proto::Message* message : page->MessagesList()) {
        std::string_view sender = message->Data()->Sender(), text = message->Data()->Payload()->Searchable();
        sqlite3_bind_int64(statement, 1, message->Id());
        // SQLITE_STATIC makes SQLite read the bytes in place, so they must stay valid and
        // unchanged until Step has run.
        sqlite3_bind_text(statement, 3, sender.data(), int(sender.size()), SQLITE_STATIC);
        sqlite3_bind_text(statement, 4, text.data(), int(text.size()), SQLITE_STATIC);
        insert.Step();
        // A statement that has been stepped must be reset before its parameters can be bound
        // again.
        insert.Reset();
      }
      theirs.db.DataBase->Exec("COMMIT");
    }
  });
}

RATIO("chat: the last message and a page of 20, of 100,000 stored / of 1,000", 1.5) {
  // Both sides do the same reads; the ratio shows how far their cost grows when the conversation
  // is a hundred times as long.
  Store many(100'000), few(1'000);
  auto open = [](Store& store) {
    bench::Keep(store.db.TMessage->Item(store.db.TMessage->Last(group)->Index, group, true, 20, false));
  };
  bench.Ours([&] { open(many); });
  bench.Theirs([&] { open(few); });
}

struct Client {
  Client(const sample::ChatServer& server, const std::string& id)
      : net(nullptr, server.Eager()), chat(net, 0, hub, folder / "", id) {
    // Both handlers capture this, so a Client must not be copied or moved. They are added before
    // Connect and Login so that no early status or message is missed.
    hub.OnStatusChangedHandler.Add([this](IMStatus status) { online = status == IMStatus::LoggedIn; });
    hub.OnReceiveMessageHandler.Add([this](auto&, auto& msgs, bool) { received += msgs.size(); });
    server.Connect(net, id);
    chat.Login();
  }
  host::TempFolder folder;
  IMHandler hub;
  Net::NetLogic net;
  // chat is built from net, hub and folder, so it has to be declared after them; it is then also
  // destroyed before them.
  IMLogic chat;
  bool online = false;
  size_t received = 0;
};

RATIO("chat: from SendMessage to the other's OnReceiveMessage / a bare request round trip", 3) {
  sample::ChatServer server;
  Client a(server, "12313"), b(server, "12314");
  // Tests first, then updates both hubs and sleeps 100 us. That step limits the resolution of both
  // sides of the ratio alike.
  auto until = [&](auto so) {
    for (; !so(); std::this_thread::sleep_for(std::chrono::microseconds(100))) {
      a.hub.Update();
      b.hub.Update();
    }
  };
  // The sender pulls its message too; the next one waits for that here, not behind it in the connection.
  auto send = [&, sent = size_t(0)]() mutable {
    a.chat.SendMessage({Proto::Single, "12314"}, Msg::TextMessageContent(Words), false);
    ++sent;
    // Compares running totals, so every send has to go through this one lambda and its count.
    until([&] { return b.received == sent && a.received == sent; });
  };
  until([&] { return a.online && b.online; });
  // The first message goes untimed, so that what only a new conversation needs is not measured.
  send();
  // Passed by reference, so the count goes on from the send above instead of living in a copy.
  bench.Ours(std::ref(send));
  bench.Theirs([&] {
    std::atomic<bool> answered = false;
    a.net.Request(0, {0, 0, 0, uint8_t(Proto::MsgDef::CSServerTimestamp)}, [&](Net::Bytes) { answered = true; });
    // The callback writes to a local of this run, so the run must not end before the answer is in.
    until([&] { return answered.load(); });
  });
}

}  // namespace
