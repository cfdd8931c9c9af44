// Do players who talk see the same words? Two devices and three players; connections are cut in mid-word, games end and start again,
// another player takes a device, or a player his tablet; people read back, send pictures and stickers, write letters, vote, are
// blocked, make friends, rename themselves and their group, and empty their conversations. Once all is calm, each store must hold
// what the service holds: in order, and once. fuzz/play starts it.
#include <asio.hpp>

#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Player.h"
#include "fuzz/Seeds.h"
#include "host/testing/TempFolder.h"
#include "sample/server/chat/ChatServerProcess.h"

namespace {

using namespace Tessaly::IM;
using asio::ip::tcp;
using Conv = IMLogic::Conv;
using Msg::MessageState;

constexpr int kLength = 40;

// Its words, or what stands for them in a picture or a sticker.
std::string Said(const Msg::Message& msg) { return std::string(msg.Payload->Content()) + Words(msg); }

// Between the clients and the service. After that many bytes, what comes next is lost, and the connection with it.
class Wire {
 public:
  // Accept comes before the thread, for run() returns at once when it has nothing to wait for. The
  // destructor stops it and joins the thread before the acceptor and the sockets go.
  explicit Wire(int server) : server_(server) {
    Accept();
    thread_ = std::thread([this] { io_.run(); });
  }
  ~Wire() {
    io_.stop();
    thread_.join();
  }
  int Port() const { return acceptor_.local_endpoint().port(); }

  // Means that no cut is due. Pass doesn't count down from it, so a long history can't wear it
  // out.
  static constexpr int kNever = INT_MAX;
  // Set by the history's thread and read by the wire's own, hence atomic. One budget serves both
  // devices and both directions, so whoever's bytes exceed it loses the connection.
  std::atomic<int> bytesLeft = kNever;
  // While it is set, new connections are shut down on arrival, and an open one ends after the next
  // bytes that pass through it.
  std::atomic<bool> dead = false;

 private:
  struct Pair {
    tcp::socket client, server;
    std::array<char, 4096> up, down;
  };

  // Takes one client and then waits for the next; a failed accept ends the chain. The connection
  // to the service is made on the wire's thread, and holds up the other traffic until it stands or
  // fails.
  void Accept() {
    acceptor_.async_accept([this](asio::error_code error, tcp::socket client) {
      if (error) return;
      auto pair = std::make_shared<Pair>(std::move(client), tcp::socket(io_));
      pair->server.connect({asio::ip::address_v4::loopback(), uint16_t(server_)}, error);
      // Only closed, it would live on in a server that begins at this moment.
      if (dead || error) {
        pair->client.shutdown(tcp::socket::shutdown_both, error);
      } else {
        Pass(pair, pair->client, pair->server, pair->up);
        Pass(pair, pair->server, pair->client, pair->down);
      }
      Accept();
    });
  }
  // Moves bytes one way and calls itself for the next ones. The references point into the pair, so
  // each handler must carry the shared pointer, or the sockets and the buffer would be gone when
  // the read completes.
  void Pass(std::shared_ptr<Pair> pair, tcp::socket& from, tcp::socket& to, std::array<char, 4096>& bytes) {
    from.async_read_some(asio::buffer(bytes), [=, this, &from, &to, &bytes](asio::error_code error, size_t size) {
      // With 100 bytes left and 300 read, 100 are passed on and the budget falls to -200, so the
      // connection breaks in mid-word. If exactly 300 are left, all pass, and the next bytes find
      // a budget of 0.
      size_t passed = std::min(size, size_t(std::max(bytesLeft.load(), 0)));
      if (bytesLeft != kNever) bytesLeft -= int(size);
      asio::error_code broken;
      asio::write(to, asio::buffer(bytes, passed), broken);
      if (!error && !broken && !dead && passed == size) return Pass(pair, from, to, bytes);
      // The cut is used up, so that the client can come back. Without this, each later connection
      // would break at its first bytes.
      if (passed < size) bytesLeft = kNever;
      // Shutting both ends also ends the read that waits in the other direction. Its handler comes
      // here too, and what then fails on closed sockets goes into an error code that nobody reads.
      for (tcp::socket* end : {&from, &to}) {
        end->shutdown(tcp::socket::shutdown_both, broken);
        end->close(broken);
      }
    });
  }

  const int server_;
  asio::io_context io_;
  tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread_;
};

// What a screen shows that reads the store once it is logged in, and then only follows the events.
struct Screen {
  // Set at the first login and cleared with the rest at a logout. A login after a mere loss of
  // connection reads nothing again, so what came meanwhile must arrive as events.
  bool open = false;
  std::map<std::string, int> badges;
  std::map<std::string, int64_t> heads;  // when it opened
  std::map<int64_t, std::string> lines;  // those that came since, by index
  std::set<std::string> friends, rooms;
  std::map<int64_t, std::string> votes;  // for and against a line

  // Shown again under the same index, as after a recall, a line replaces its old words.
  void Show(const Msg::Message& msg) { lines[msg.Index] = Said(msg); }
  void Count(const IMLogic::Info& info) { badges[std::string(info.Conversation->Target())] = info.Unread.Total(); }
};

// One history on its own service, wire and folder. Everything happens in the constructor: it
// starts the devices, makes the group, takes the steps and compares at the end, and afterwards
// sound and told hold the outcome. Live drives both players, so whoever waits for an answer does
// so through Get or Until, which call it.
class Talk : public RandomHistory {
 public:
  explicit Talk(int seed) : RandomHistory(seed) {
    for (int device : {0, 1}) Start(device, kUsers[device]);
    try {
      Until([&](auto done, auto failed) {
        auto made = [this, done](const std::string& id) {
          group_ = Conv(Proto::Group, id);
          done();
        };
        (*players_[0])->GroupCreate(0, "Riders", {kUsers[1], kUsers[2], "12316"}, made, failed);
      });
      for (int step = 0; step < kLength; ++step) {
        Step();
        // A short pause lets the next move overtake answers still on their way; a long one, of up
        // to 799 ms, gives them time to come.
        Live(Below(3) ? Below(50) : Below(800));
      }
      End();
    } catch (const std::runtime_error& error) {
      Fail("{0}", error.what());
    }
    for (const std::string& error : errors_.Take()) Fail("{0}", error);
  }
  bool sound = true;

 private:
  static constexpr const char* kUsers[] = {"12313", "12314", "12315"};
  const Conv kWorld{Proto::Channel, "world"};

  template <class... Args>
  void Tell(std::string_view format, const Args&... args) {
    told += Format("  {0:F2} ", host::Clock::RealTimeNow()) + Format(format, args...) + "\n";
  }
  template <class... Args>
  void Fail(std::string_view format, const Args&... args) {
    sound = false;
    told += "  FAULT: " + Format(format, args...) + "\n";
  }

  // Puts a player on a device, in place of the one before. The folder's name joins the device and
  // the store, so that device 0 with the tablet has 0tablet.
  void Start(int device, const std::string& user, const std::string& store = "") {
    Tell("{0} plays on device {1}{2}", user, device, store);
    // Their Index belongs to the store that is left, and would point at other lines in the new
    // one.
    if (std::exchange(stores_[device], store) != store) sent_[device] = failed_[device] = {};
    firstLine_ = lines_ + 1;
    auto& player = players_[device];
    player.reset();
    player.emplace(user, folder_ / (std::to_string(device) + store), server_.Eager());
    player->net.Register(1, [this, device](Tessaly::Net::NetState state) { connections_[device] = state; }, nullptr);
    // The screen must listen before the login, or it would miss the event that opens it.
    Follow(device);
    Connect(device);
    (*player)->Login();
    // A line that several taps sent again has the id of its first success.
    player->hub.OnSendMessageSuccessHandler.Add([this, device](const Msg::Message& msg) {
      if (msg.Index != sent_[device].Index) sent_[device] = msg;
    });
    player->hub.OnSendMessageFailedHandler.Add([this, device](const Msg::Message& msg, auto&&...) { failed_[device] = msg; });
  }
  static std::set<std::string> Targets(const HeldVector<Proto::Conversation>& convs) {
    std::set<std::string> targets;
    for (auto& conv : convs) targets.emplace(conv->Target());
    return targets;
  }
  void Follow(int device) {
    Screen& screen = screens_[device] = {};
    Player& player = *players_[device];
    player.hub.OnStatusChangedHandler.Add([&](IMStatus status) {
      if (status == IMStatus::LoggedOut) screen = {};
      if (status != IMStatus::LoggedIn || std::exchange(screen.open, true)) return;
      player->GetConversationInfos({}, [&](const std::vector<IMLogic::Info>& infos) {
        for (const IMLogic::Info& info : infos) {
          screen.Count(info);
          // Lines with a higher version came after the opening, and Scroll demands that they were
          // shown.
          screen.heads[std::string(info.Conversation->Target())] = info.HeadMessageVersion;
        }
      });
      player->GetFriendList([&](const IMLogic::Ids& ids) { screen.friends = {ids.begin(), ids.end()}; });
      player->GetJoinedConversations([&](const HeldVector<Proto::Conversation>& joins) { screen.rooms = Targets(joins); });
    });
    player.hub.OnReceiveMessageHandler.Add([&](const IMLogic::Info& info, const IMLogic::Messages& msgs, bool) {
      screen.Count(info);
      for (const Msg::Message& msg : msgs) screen.Show(msg);
    });
    player.hub.OnConversationInfoUnreadUpdatedHandler.Add([&](const IMLogic::Info& info) { screen.Count(info); });
    player.hub.OnConversationInfoRemovedHandler.Add(
        [&](const IMLogic::Info& info) { screen.badges.erase(std::string(info.Conversation->Target())); });
    player.hub.OnSendMessageSuccessHandler.Add([&](const Msg::Message& msg) { screen.Show(msg); });
    player.hub.OnRecallMessageHandler.Add([&](const Msg::Message& msg) { screen.Show(msg); });
    player.hub.OnMessageDownUpChgUpdatedHandler.Add([&](const auto&, const std::vector<Msg::MessageLikeState>& states) {
      for (auto& state : states) screen.votes[state.Id] = Format("+{0}-{1}", state.LikeTotalUp, state.LikeTotalDown);
    });
    auto change = [](std::set<std::string>& set, const std::string& id, bool add) {
      if (add) set.insert(id);
      else set.erase(id);
    };
    player.hub.OnFriendListUpdatedHandler.Add([&, change](const std::string& id, bool add) { change(screen.friends, id, add); });
    player.hub.OnJoinConversationChangedHandler.Add(
        [&, change](const Held<Proto::Conversation>& conv, bool join) { change(screen.rooms, std::string(conv->Target()), join); });
  }
  void Connect(int device) {
    Player& player = *players_[device];
    // Comes before the call, so that Live doesn't see the old state and connect twice, and so that
    // a newer state from the callback isn't overwritten.
    connections_[device] = Tessaly::Net::NetState::Connecting;
    player.net.Connect("127.0.0.1", wire_.Port(), true, player.id, server_.TokenOf(player.id), "test");
  }
  // What a game does by itself.
  void Live(int milliseconds) {
    auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    do {
      for (int device : {0, 1}) {
        auto& player = players_[device];
        player->hub.Update();
        if (auto state = connections_[device].load(); state < Tessaly::Net::NetState::Unconnected) {
          Tell("{0} is offline: {1}", player->id, int(state));
          Connect(device);
        }
        for (const std::string& line : std::exchange(player->heard, {})) {
          Tell("  {0} hears {1}", player->id, line);
          if (line == "broken") {
            player->Restart();
            (*player)->Login();
            sent_[device] = failed_[device] = {};
          }
          if (line == "login failed") Relogin(*player);
        }
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } while (std::chrono::steady_clock::now() < end);
  }

  // What is under way meanwhile gets no answer.
  void Relogin(Player& player) {
    player->Logout();
    player->Login();
    firstLine_ = lines_ + 1;
  }

  void Step() {
    int device = Below(2);
    Player& player = *players_[device];
    // Either a conversation with one of the two others, or else the world or the group. It is a
    // copy, so a move that changes group_ leaves it as it was.
    const Conv conv = Below(2) ? Conv(Proto::Single, Others(player.id)[Below(2)]) : Below(2) ? kWorld : group_;
    using Move = Chance<Talk, int, Player&, const Conv&>;
    // The numbers weigh the moves against each other: they add up to 52, and Say has 14 of them.
    // CutConnection, LoseConnection and RestartService take no arguments, the rest take all three.
    static constexpr Move kMoves[] = {
        {1, &Talk::CutConnection},
        {1, &Talk::LoseConnection},
        {1, &Talk::StartAgain},
        {1, &Talk::StartAsAnother},
        {1, &Talk::LogOutAndIn},
        {1, &Talk::ReadAll},
        {1, &Talk::Block},
        {1, &Talk::Recall},
        {2, &Talk::TryAgain},
        {1, &Talk::Delete},
        {1, &Talk::RestartService},
        {1, &Talk::LeaveGroup},
        {2, &Talk::JoinGroup},
        {2, &Talk::Empty},
        {1, &Talk::RemoveConversation},
        {5, &Talk::BefriendAny},
        {2, &Talk::ChangeDevice},
        {3, &Talk::ReadBackInAny},
        {1, &Talk::ChangeGroupWithAny},
        {1, &Talk::Rename},
        {2, &Talk::Vote},
        {5, &Talk::WriteLetter},
        {1, &Talk::KeepLine},
        {14, &Talk::Say},
    };
    Draw(kMoves).Take(*this, device, player, conv);
  }
  void CutConnection() {
    Tell("the connection is cut");
    // Up to 1999 more bytes get through, so the break falls anywhere in what is being sent. It
    // hits the connection whose bytes exceed the budget, not necessarily that of the device in
    // this step.
    wire_.bytesLeft = Below(2000);
  }
  void LoseConnection() {
    Tell("there is no connection");
    wire_.dead = true;
    Live(Below(200));
    wire_.dead = false;
  }
  void StartAgain(int device, Player& player, const Conv& conv) { Start(device, player.id, stores_[device]); }
  // Device 1 gets kUsers[1], device 0 one of the outer two, so the same player is never on both
  // devices at once. End relies on this to find who is absent.
  void StartAsAnother(int device, Player& player, const Conv& conv) { Start(device, device ? kUsers[1] : kUsers[2 * Below(2)]); }
  void LogOutAndIn(int device, Player& player, const Conv& conv) {
    Tell("{0} logs out and in", player.id);
    Relogin(player);
  }
  void ReadAll(int device, Player& player, const Conv& conv) {
    Tell("{0} reads {1}", player.id, conv.Target);
    player->ConversationInfoUnreadClear(conv);
  }
  void Block(int device, Player& player, const Conv& conv) {
    // Only a single person can be blocked, so for the world or the group the step passes without a
    // move. Check lifts the player's blocks again before it compares.
    if (conv.Type == Proto::Single) {
      Tell("{0} blocks {1}", player.id, conv.Target);
      player->BlackListModify(conv.Target, true);
    }
  }
  void Recall(int device, Player& player, const Conv& conv) {
    // The last line may be that of another player who had this device before, for a change of
    // player can leave the store as it is; it may also be empty.
    if (sent_[device].Sender != player.id) return;
    Tell("{0} recalls {1}", player.id, Said(sent_[device]));
    player->MessageRecall(sent_[device].Conversation, sent_[device].Id);
  }
  void TryAgain(int device, Player& player, const Conv& conv) {
    const Msg::Message& failed = failed_[device];
    if (failed.Sender != player.id) return;
    Tell("{0} tries {1} again", player.id, Said(failed));
    // Below(3) gives 0 to 2, and the loop runs down to 0, so the line is sent one to three times
    // in a row.
    for (int taps = Below(3); taps >= 0; --taps) player->SendSavedMessage(failed.Index);
  }
  void Delete(int device, Player& player, const Conv& conv) {
    if (sent_[device].Sender != player.id) return;
    Tell("{0} deletes {1}", player.id, Said(sent_[device]));
    // Scroll leaves these lines out for this player, whichever store he reads.
    deleted_[player.id].insert(sent_[device].Id);
    player->MessageDelete(sent_[device].Index);
  }
  void RestartService() {
    if (Below(4)) return;
    Tell("the service begins anew");
    server_.Restart();
    // From now on equality with kWorld means that there is no group; Names and Check test for it.
    // Ids from the old service would name other lines or none in the new one, so the records of
    // them go too.
    group_ = kWorld;
    deleted_.clear();
    sent_[0] = sent_[1] = failed_[0] = failed_[1] = {};
  }
  void LeaveGroup(int device, Player& player, const Conv& conv) {
    Tell("{0} leaves the group", player.id);
    player->GroupQuit(group_.Target, 0);
  }
  void JoinGroup(int device, Player& player, const Conv& conv) {
    Tell("{0} joins the group", player.id);
    player->GroupJoin(group_.Target, 0);
  }
  void Empty(int device, Player& player, const Conv& conv) {
    Tell("{0} empties {1}", player.id, conv.Target);
    // Set even if only a part may go, since what is left of the conversation then isn't predicted.
    // Scroll leaves its lines out of the comparison, but still checks the count of unread ones.
    emptied_[player.id].insert(conv.Target);
    Below(2) ? player->MessageClear(conv) : player->MessageClear(conv, sent_[device].Timestamp);
  }
  void RemoveConversation(int device, Player& player, const Conv& conv) {
    Tell("{0} removes {1}", player.id, conv.Target);
    emptied_[player.id].insert(conv.Target);
    removed_[player.id].insert(conv.Target);
    player->ConversaionInfoRemove(conv);
  }
  void BefriendAny(int device, Player& player, const Conv& conv) { Befriend(player, Others(player.id)[Below(2)]); }
  void ChangeDevice(int device, Player& player, const Conv& conv) {
    // Goes back and forth between two stores of the same device, so each falls behind while the
    // other is in use.
    Start(device, player.id, stores_[device].empty() ? "tablet" : "");
  }
  void ReadBackInAny(int device, Player& player, const Conv& conv) { ReadBack(device, conv); }
  void ChangeGroupWithAny(int device, Player& player, const Conv& conv) { ChangeGroup(player, Others(player.id)[Below(2)]); }
  void Rename(int device, Player& player, const Conv& conv) {
    auto renamed = Proto::UserInfo::New();
    renamed->Name("N" + std::to_string(++names_));
    Tell("{0} is called {1}", player.id, renamed->Name());
    player->MyInfoModify(*renamed);
  }
  void Vote(int device, Player& player, const Conv& conv) {
    const Msg::Message& line = sent_[Below(2)];
    if (line.Id == 0 || Conv(line.Conversation) != kWorld) return;  // of others he hears only while he is in them
    Tell("{0} votes on {1}", player.id, Said(line));
    player->MessageUpDownOp(line.Id, line.Conversation, Below(2), Below(2));
  }
  void WriteLetter(int device, Player& player, const Conv& conv) { Write(player, conv); }
  void KeepLine(int device, Player& player, const Conv& conv) {
    const Msg::Message& line = sent_[Below(2)];
    Tell("{0} keeps {1}", player.id, line.Id);
    Below(3) ? player->CollectMessageAdd(line.Id, "line " + std::to_string(line.Id)) : player->CollectMessageRemove(line.Id);
  }
  void Say(int device, Player& player, const Conv& conv) {
    // Writes one to four lines, or 121 when Below(12) gives 0. With lines_ at 10 and Below(4) at
    // 2, last is 13, and 11, 12 and 13 are written. Tell counts up before the line is sent, so
    // both use the same number.
    for (int last = lines_ + 1 + (Below(12) ? Below(4) : 120); lines_ < last;) {
      Tell("{0} to {1}: {2}", player.id, conv.Target, ++lines_);
      player->SendMessage(conv, *Content(std::to_string(lines_)), false);
    }
  }
  // The words are a number in each kind, and Said must find it again in all of them, since Scroll
  // compares lines and reads their number through it.
  std::shared_ptr<Msg::MessageContent> Content(const std::string& words) {
    std::shared_ptr<Msg::MessageContent> content;
    if (int kind = Below(6); kind == 0) {
      auto picture = std::make_shared<Msg::ImageMessageContent>();
      picture->FileName = words;
      content = picture;
    } else if (kind == 1) {
      auto sticker = std::make_shared<Msg::UnknownMessageContent>();
      sticker->payload->Type(Proto::CustomStart);
      sticker->payload->Flag(Proto::PersistCount);
      sticker->payload->Content(words);
      content = sticker;
    } else {
      content = std::make_shared<Msg::TextMessageContent>(words);
    }
    if (Below(6) == 0) content->MentionedType = Proto::All;
    if (Below(6) == 0) {
      content->MentionedType = Proto::Part;
      content->MentionedTargets = {kUsers[Below(3)]};
    }
    return content;
  }
  void ReadBack(int device, const Conv& conv) {
    Player& player = *players_[device];
    Tell("{0} reads back in {1}", player.id, conv.Target);
    // Asks first for the newest line, and then for 1 to 70 lines counted from it. The answers may
    // come in a later Live, when this method is done, so the handlers refer to the player and the
    // screen themselves.
    player->GetConversationInfo(
        conv, [&player, &screen = screens_[device], count = 1 + Below(70)](const std::optional<IMLogic::Info>& info) {
          if (info && info->LastMessage)
            player->SyncMessages(info->LastMessage->Index, info->LastMessage->Version, info->LastMessage->Id, count,
                                 [&screen](const IMLogic::Messages& msgs) {
                                   for (const Msg::Message& msg : msgs) screen.Show(msg);
                                 });
        });
  }
  void ChangeGroup(Player& player, const std::string& other) {
    enum { kName, kBring, kThrowOut, kGiveAway };
    switch (Any({kName, kBring, kThrowOut, kGiveAway})) {
      case kName:
        Tell("{0} names the group", player.id);
        return player->GroupChangeName(group_.Target, 0, "G" + std::to_string(++names_));
      case kBring: {
        Tell("{0} brings {1}", player.id, other);
        return player->GroupAddMember(group_.Target, 0, {other});
      }
      case kThrowOut: {
        Tell("{0} throws {1} out", player.id, other);
        return player->GroupKickMember(group_.Target, 0, {other});
      }
      case kGiveAway: {
        Tell("{0} makes {1} the owner", player.id, other);
        return player->GroupTransfer(group_.Target, 0, other);
      }
    }
  }
  // Letters, and what becomes of one that he has or has sent.
  void Write(Player& player, const Conv& conv) {
    const Proto::MailBoxType box = Below(2) ? Proto::RECEIVE : Proto::SEND;
    // Drawn blindly, so letter 5 may not exist, or may be gone already.
    const int64_t id = 1 + Below(8);
    enum { kRecall, kDelete, kDeleteRead, kRead, kOpen, kLookThrough, kSend };
    switch (Any({kRecall, kDelete, kDeleteRead, kRead, kOpen, kLookThrough, kSend, kSend, kSend})) {
      case kRecall: {
        Tell("{0} recalls letter {1}", player.id, id);
        return player->MailRecall(id, id, Proto::SEND);
      }
      case kDelete: {
        Tell("{0} throws letter {1} of {2} away", player.id, id, box);
        return player->MailDelete(id, id, box);
      }
      case kDeleteRead: {
        Tell("{0} throws all that he has read of {1} away", player.id, box);
        return player->MailDeleteReadAll(box);
      }
      case kRead: {
        Tell("{0} has read letter {1} of {2}", player.id, id, box);
        return player->MailRead(id, id, box);
      }
      case kOpen: {
        Tell("{0} opens letter {1} of {2}", player.id, id, box);
        return player->MailContent(id, id, box);
      }
      case kLookThrough: {
        Tell("{0} looks through {1}", player.id, box);
        return player->MailPull(0, 0, box, 1 + Below(5), true);
      }
      case kSend: {
        const std::string words = std::to_string(++names_);
        Tell("{0} writes letter {1} to {2}", player.id, words, conv.Target);
        // Title and text carry the same number, and Letters checks that they still belong
        // together.
        Tessaly::IM::Mail::MailSendStruct letter{"about " + words, std::make_shared<Tessaly::IM::Mail::TextMailContent>(words), {}};
        return player->MailSend({conv.Record()}, letter, false);
      }
    }
  }
  void Befriend(Player& player, const std::string& other) {
    enum { kAsk, kAccept, kReject, kRemove };
    switch (Any({kAsk, kAsk, kAccept, kReject, kRemove})) {
      case kAsk: {
        Tell("{0} wants to be a friend of {1}", player.id, other);
        return player->FriendRequestSend(other, "hi");
      }
      case kAccept: {
        Tell("{0} takes {1} for a friend", player.id, other);
        return player->FriendRequestAccept(other);
      }
      case kReject: {
        Tell("{0} doesn't want {1}", player.id, other);
        return player->FriendRequestReject(other, "no");
      }
      case kRemove: {
        Tell("{0} is no friend of {1} any more", player.id, other);
        return player->FriendRemove(other);
      }
    }
  }
  static std::vector<std::string> Others(const std::string& user) {
    std::vector<std::string> others(std::begin(kUsers), std::end(kUsers));
    std::erase(others, user);
    return others;
  }

  // Calls an operation, and gives what its handler gets.
  template <class Result, class Operation>
  Result Get(Operation operation) {
    // Shared with the handler, for an answer may come after Get has given up, and must then still
    // have somewhere to go. The outer optional tells whether there was an answer, even if this is
    // itself an empty optional.
    auto result = std::make_shared<std::optional<Result>>();
    operation([result](const Result& answer, auto&&...) { *result = answer; });
    // Each round sleeps for at least 1 ms, so it waits 10 seconds or more before it throws; the
    // constructor turns that into a fault.
    for (int i = 0; i < 10'000 && !*result; ++i) Live(1);
    if (!*result) throw std::runtime_error("no answer");
    return **result;
  }

  // A conversation from its first line to its newest.
  std::string Scroll(int device, const Conv& conv, bool readElsewhere) {
    Player& player = *players_[device];
    auto info = Get<std::optional<IMLogic::Info>>([&](auto answer) { player->GetConversationInfo(conv, answer); });
    IMLogic::Messages all, page;
    if (info->LastMessage) page = {*info->LastMessage};
    while (!page.empty()) {
      all.insert(all.begin(), page.begin(), page.end());
      // Reads 7 lines at a time from the oldest one known, and puts them in front. For 16 lines
      // that gives 1, 7, 7 and 1, and an empty page ends the loop.
      page = Get<IMLogic::Messages>([&](auto answer) { player->SyncMessages(all[0].Index, all[0].Version, all[0].Id, 7, answer); });
    }
    // A single conversation that wasn't there at the opening gets 0 from heads, so each line with
    // a version above 0 must have been shown. A group or channel without a head is passed over.
    Screen& screen = screens_[device];
    int unread = 0;
    std::string lines;
    for (const Msg::Message& msg : all) {
      bool isUnread = msg.State >= MessageState::Unread && msg.State <= MessageState::MentionedAll;
      unread += isUnread;
      if (isUnread && msg.Version <= info->ReadedMessageVersion) Fail("{0} has read {1}, yet it is unread", player.id, Said(msg));
      // A line with id 0 has none from the service, so no new device could show it.
      if (msg.Id != 0 && !deleted_[player.id].contains(msg.Id) && !emptied_[player.id].contains(conv.Target))
        lines += Format("\n    {0} {1}: {2}", msg.Id, msg.Sender, Said(msg));
      // Of a group that others have brought him to, he is told the last line.
      if ((conv.Type == Proto::Single || screen.heads.contains(conv.Target)) && msg.Version > screen.heads[conv.Target] &&
          screen.lines[msg.Index] != Said(msg) && !emptied_[player.id].contains(conv.Target))
        Fail("{0} is shown '{1}' in place of {2}", player.id, screen.lines[msg.Index], Said(msg));
      // The number of the line comes out of its words; the closing word "end" gives 0, below any
      // firstLine_, and so isn't checked here.
      if (msg.State == MessageState::Sending && std::atoi(Said(msg).c_str()) >= firstLine_)
        Fail("{0} sends {1} for ever", player.id, Said(msg));
    }
    if (unread != info->Unread.Total() && !removed_[player.id].contains(conv.Target))
      Fail("{0} has {1} unread lines, but is told of {2}", player.id, unread, info->Unread.Total());
    if (info->Unread.Total() != screen.badges[conv.Target])
      Fail("{0} has {1} unread lines, but a badge of {2}", player.id, info->Unread.Total(), screen.badges[conv.Target]);
    if (readElsewhere && unread > 0 && !emptied_[player.id].contains(conv.Target))
      Fail("{0} has read elsewhere what {1} says, but not all of it here", player.id, conv.Target);
    return "\n    with " + conv.Target + lines;
  }

  // Friends, and who waits for an answer.
  std::string People(int device) {
    Player& player = *players_[device];
    auto friends = Get<IMLogic::Ids>([&](auto answer) { player->GetFriendList(answer); });
    std::set<std::string> people(friends.begin(), friends.end());
    // Compared before the open requests join the same set. These are kept there by id and
    // direction, and the set sorts them, so the order of the answers doesn't matter.
    if (people != screens_[device].friends) Fail("{0} is shown other friends than he has", player.id);
    auto joins = Get<HeldVector<Proto::Conversation>>([&](auto answer) { player->GetJoinedConversations(answer); });
    if (Targets(joins) != screens_[device].rooms) Fail("{0} is shown other rooms than he has joined", player.id);
    for (bool incoming : {false, true})
      for (auto& request :
           Get<std::vector<Proto::FriendRequestInfo>>([&](auto answer) { player->GetFriendRequests(incoming, answer); }))
        if (request.State == Proto::FriendRequestState::Unhandled) people.insert(Format("{0} {1}", request.Id, request.Direction));
    std::string text;
    for (auto& one : people) text += "\n    " + one;
    return text + Names(device) + Letters(device);
  }
  // With the lines that he keeps, and the votes on those of his rooms.
  std::string Letters(int device) {
    Player& player = *players_[device];
    std::string text;
    for (Proto::MailBoxType box : {Proto::SEND, Proto::RECEIVE}) {
      text += Format("\n    {0}:", box);
      int64_t before = 0;
      for (bool more = true; more;) {
        std::vector<Tessaly::IM::Mail::Mail> page;
        Until([&](auto done, auto failed) {
          auto came = [&, done](const auto& mails, bool others) {
            page = mails;
            more = others;
            done();
          };
          player->MailPull(before, before, box, 3, true, came, failed);
        });
        // The next page starts from the first id of this one, so an empty page must end the loop
        // even if more are promised.
        if (page.empty()) break;
        before = page[0].Id;
        for (auto& mail : page) {
          std::string words;
          Until([&](auto done, auto failed) {
            auto came = [&, done](const std::shared_ptr<Tessaly::IM::Mail::MailContent>& content) {
              // A letter of another kind gives a question mark, which fits no title written here
              // and so is a fault.
              auto* written = dynamic_cast<const Tessaly::IM::Mail::TextMailContent*>(content.get());
              words = written ? written->Content : "?";
              done();
            };
            player->MailContent(mail.Id, mail.SeqId, box, came, failed);
          });
          if (mail.Title != "about " + words) Fail("{0} reads {1} in a letter {2}", player.id, words, mail.Title);
          text += Format(" {0} {1}{2}", mail.Id, words, mail.Unread ? "!" : "");
        }
      }
    }
    text += "\n    kept:";
    for (auto& line : Get<HeldVector<Proto::CollectionMsg>>([&](auto answer) { player->GetCollectMessageList(answer); }))
      text += " " + std::string(line->Msg());
    text += "\n    votes:";
    // A vote taken back leaves +0-0 here, while another device may have no entry at all; both must
    // read the same.
    for (auto& [id, votes] : screens_[device].votes)
      if (votes != "+0-0") text += Format(" {0}{1}", id, votes);
    return text;
  }
  // What the other one is called, who has just spoken, and the group with its members.
  std::string Names(int device) {
    Player& player = *players_[device];
    constexpr auto stale = IMLogic::RemoteType::Expired;
    auto user = Get<Held<Proto::UserInfo>>([&](auto answer) { player->GetUserInfo(players_[1 - device]->id, stale, answer); });
    std::string text = Format("\n    {0}", user ? user->Name() : "nobody");
    if (group_ == kWorld) return text;
    auto group = Get<Held<Proto::GroupInfo>>([&](auto answer) { player->GetGroupInfo(group_.Target, 0, stale, answer); });
    if (group) text += Format("\n    {0} of {1}:", group->Name(), group->Owner());
    std::set<std::string> members;
    for (auto& member :
         Get<HeldVector<Proto::GroupMember>>([&](auto answer) { player->GetGroupMembers(group_.Target, 0, stale, answer); }))
      members.emplace(member->Id());
    for (auto& member : members) text += " " + member;
    return text;
  }

  void End() {
    Tell("all is calm");
    wire_.bytesLeft = Wire::kNever;
    // Device 1 has had kUsers[1] all along, device 0 now has one of the outer two. After both
    // checks the third player takes device 0, so each of the three is compared.
    std::string absent = players_[0]->id == kUsers[0] ? kUsers[2] : kUsers[0];
    Check(1);
    Check(0);
    Start(0, absent);
    Check(0);
  }
  // Once he has heard from the other one, his store must be that of a new device.
  void Check(int device) {
    // A copy, since Start replaces the player that it comes from.
    const std::string user = players_[device]->id;
    Player& other = *players_[1 - device];
    for (const std::string& blocked : Others(user))
      Until([&](auto done, auto failed) { (*players_[device])->BlackListModify(blocked, false, done, failed); });
    // Either may have left or been thrown out, and both must be members when the closing line is
    // sent.
    if (group_ != kWorld)
      for (auto& player : players_) Until([&](auto done, auto failed) { (*player)->GroupJoin(group_.Target, 0, done, failed); });
    for (const Conv& conv : {kWorld, group_, Conv(Proto::Single, user)})
      Until([&](auto done, auto failed) {
        other->SendMessage(conv, Msg::TextMessageContent("end"), false, nullptr, [done](auto...) { done(); }, failed);
      });
    Live(300);

    // As he has it before him, on his other device, and on a new one.
    const std::string here = stores_[device], there = here.empty() ? "tablet" : "";
    const std::vector<Conv> convs{kWorld, group_, {Proto::Single, Others(user)[0]}, {Proto::Single, Others(user)[1]}};
    std::map<std::string, std::string> shown;
    for (const std::string& store : {here, there, std::string("fresh")}) {
      if (store != here) {
        Start(device, user, store);
        // Waits until the service answers this device, so that Scroll doesn't read before the
        // login is through.
        Until([&](auto done, auto failed) { (*players_[device])->MailUnreadCount([done](auto...) { done(); }, failed); });
      }
      for (const Conv& conv : convs) shown[store] += Scroll(device, conv, store != here);
      shown[store] += People(device);
      // What is read here must be read in the next store too, and Scroll demands it there by
      // readElsewhere.
      for (const Conv& conv : convs)
        Until([&](auto done, auto failed) { (*players_[device])->ConversationInfoUnreadClear(conv, done, failed); });
    }
    for (const std::string& store : {here, there})
      if (shown[store] != shown["fresh"])
        Fail("{0} has on device {1}{2}{3}\n    but the service{4}", user, device, store, shown[store], shown["fresh"]);
    Start(device, user);
  }
  // Tries until it works.
  template <class Operation>
  void Until(Operation operation) {
    // A failure is tried again after 20 ms, up to 500 times. If neither handler is called, Get
    // throws, and there is no second try.
    for (int i = 0; i < 500; ++i, Live(20))
      if (Get<bool>([&](auto answer) { operation([=] { answer(true); }, [=](auto&&...) { answer(false); }); })) return;
    throw std::runtime_error("it doesn't work again");
  }

  LoggedErrors errors_;
  host::TempFolder folder_;
  // The order matters: the wire asks the service for its port, and the players, declared later,
  // are gone before the wire, the service and the folder.
  sample::ChatServer server_;
  Wire wire_{server_.Port()};
  std::atomic<Tessaly::Net::NetState> connections_[2];
  std::optional<Player> players_[2];
  std::string stores_[2];
  Screen screens_[2];
  Msg::Message sent_[2], failed_[2];
  std::map<std::string, std::set<int64_t>> deleted_;
  std::map<std::string, std::set<std::string>> emptied_;  // these may hold anything
  std::map<std::string, std::set<std::string>> removed_;  // his other device may count lines that nobody can reach any more
  Conv group_;
  int lines_ = 0, firstLine_ = 0;  // those before it may be sending for ever
  int names_ = 0;
};

}  // namespace

int main(int count, char** words) {
  // Each seed gets its own Talk, and the story is handed on only when something is wrong.
  return PlaySeeds(count, words, [](int seed) {
    Talk talk(seed);
    return talk.sound ? std::string() : talk.told;
  });
}
