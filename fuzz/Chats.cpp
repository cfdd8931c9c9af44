// Does a chat's screen show what there is to read? One player has a small screen that only follows the client's events and lists;
// others talk with him, in floods and in groups that come, change and go. In every frame it must show what his store holds, in
// order and once, with the right badges, and what he reads may not jump. At the end it must look as if opened anew.
// fuzz/play starts it.
#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Player.h"
#include "fuzz/ScreenHistory.h"
#include "host/testing/TempFolder.h"
#include "sample/server/chat/ChatServerProcess.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameUIContainer.h"

namespace {

using namespace VlkGame;
using host::Format, std::string;
using Tessaly::IM::IMLogic, Tessaly::IM::IMStatus, Tessaly::IM::Player, Tessaly::IM::HeldVector;
using Conv = IMLogic::Conv;
using Info = IMLogic::Info;
using Message = IMLogic::Message;
using Messages = IMLogic::Messages;
using Tessaly::IM::Msg::MessageState;
namespace Msg = Tessaly::IM::Msg;
namespace Proto = Tessaly::IM::Proto;

// kLength counts the steps of one history. kPage is how many lines ReadBack asks for at a time, so
// the floods of 40 or 500 lines in Say take several pages to read back.
constexpr int kLength = 60, kPage = 12;
constexpr const char* kScreen = "Talks.prefab";

// The screen's handlers hang on this player's hub, so every screen has to be hidden before he is
// reset or replaced, as ~History and LendDevice do.
std::optional<Player> me;

string Line(const Message& msg) {
  const char* state = msg.State == MessageState::Sending ? " ..." : msg.State == MessageState::SendFailed ? " !" : "";
  return Format("{0}{1} {2}: {3}", msg.Index, state, msg.Sender, Tessaly::IM::Words(msg));
}
// The order of lines: by time, and by index where times are equal. Lines at (100, 5) and (100, 4)
// therefore stand as 4, 5.
auto Place(const Message& msg) { return std::pair(msg.Timestamp, msg.Index); }

// ---- The screen, as a studio would write it.

struct LineItem : GameTextComponent {};

// Holds its own copies of rooms and lines and changes them only through events and answers. Room
// infos all enter through Know; lines enter through Put, by way of Follow or ReadBack, and leave
// through Empty, Removed or Put itself. History reads the public fields to compare them with the
// store and with what is drawn.
class TalksUI : public UILogicBase {
 public:
  struct Room {
    Info info;
    string name;
  };
  // The key is the conversation's target without its type, so a user, a group and a channel must
  // not share an id.
  std::map<string, Room> rooms;
  std::map<string, string> names;   // of those who have spoken
  // Sorted by Place, with each index at most once. Position i here is position i in list, so
  // whatever inserts, removes or replaces in one must do the same in the other.
  std::vector<Ptr<Message>> lines;  // of the open one
  std::optional<Conv> open;
  // Play and LendDevice show the screen only after "LoggedIn" was heard. That event won't come
  // again for a new screen, so it has to start from this value.
  IMStatus status = IMStatus::LoggedIn;  // as it opens
  bool reading = false;                  // what is further back
  // Raised before such a question and lowered first thing in its answer. While it is above 0 the
  // screen may rightly lag behind the store, and the comparisons in History pass over it.
  int asked = 0;                         // answers to come that change a room
  // Set wherever lines may move for a good reason. Watch then forgives one drawn frame and clears
  // it.
  bool jumped = false;                   // since the last frame
  std::set<string> moved;

  // Set by Compare until CompareRooms gets its answer. Were it a field of History, a screen that
  // closes before the answer would leave it set, and nothing would be compared any more.
  bool comparing = false;  // with the store, whose answer goes with the screen
  Ptr<GameTileLoop2> list;
  Ptr<GameUIContainer> side;
  Ptr<GameInputField> field;
  Ptr<GameButton> send;

  void Controllers(UIControllerList& ui) override {
    ui("Lines", list);
    ui("Side", side);
    ui("Field", field);
    ui("Send", send, {this, [this](GameObject*) { Send(); }});
  }
  void OnInit() override {
    UILogicBase::OnInit();
    // An item shows what Line gives and nothing else, because Watch matches the drawn text with
    // Line word for word.
    list->AddListener<Message, LineItem>({list, [](const Ptr<Message>& msg, const Ptr<LineItem>& item, int) {
                                            item->Text(Line(*msg));
                                            return -1.0f;
                                          }});
    list->AddListenerUpdateToTopOrBottom({list, [this](float end) {
                                            if (end == 0) ReadBack();
                                          }});
    auto& on = me->hub;
    // Runs again after each later login, such as the one that follows GoOffline. The rooms are
    // asked for only if there are none yet, but the names of groups are asked for each time.
    on.OnStatusChangedHandler.Add({this, [this](IMStatus now) {
                                     status = now;
                                     if (status != IMStatus::LoggedIn) return;
                                     if (rooms.empty()) Begin();
                                     for (auto& [id, room] : rooms) AskName(room.info.Conversation);
                                   }});
    // Messages of all conversations come this way. Know updates the room's row, and Follow drops
    // the lines that don't belong to the open conversation.
    on.OnReceiveMessageHandler.Add({this, [this](const Info& info, const Messages& msgs, bool) {
                                      Know(info);
                                      for (const Message& msg : msgs) {
                                        Follow(msg);
                                        Meet(msg.Sender);
                                      }
                                    }});
    on.OnUserInfoUpdatedHandler.Add(
        {this, [this](const Held<Proto::UserInfo>& user) { names[string(user->Id())] = user->Name(); }});
    for (auto* event : {&on.OnConversationInfoUnreadUpdatedHandler, &on.OnConversationInfoTopUpdatedHandler,
                        &on.OnConversationInfoSilentUpdatedHandler})
      event->Add({this, [this](const Info& info) { Know(info); }});
    on.OnConversationInfoStateChangedHandler.Add({this, [this](const std::optional<Info>& info) {
                                                    if (info) Know(*info);
                                                  }});
    // The conversation stays the open one though its lines go. If somebody writes there again,
    // Follow finds an empty list and starts it anew.
    on.OnConversationInfoRemovedHandler.Add({this, [this](const Info& info) {
                                               rooms.erase(string(info.Conversation->Target()));
                                               if (open == Conv(info.Conversation)) Empty();
                                               ShowRooms();
                                             }});
    on.OnSendMessageSuccessHandler.Add({this, [this](const Message& msg) { Change(msg); }});
    on.OnSendMessageFailedHandler.Add({this, [this](const Message& msg, auto&&...) { Change(msg); }});
    on.OnRecallMessageHandler.Add({this, [this](const Message& msg) { Change(msg); }});
    on.OnGroupInfoUpdatedHandler.Add({this, [this](const Held<Proto::GroupInfo>& group) {
                                        if (group) Rename(string(group->Id()), string(group->Name()));
                                      }});
    // Begin raises the count again within the same callback that lowers it, so it doesn't rest at
    // 0 before the rooms have been asked for.
    ++asked;
    (*me)->GetMyUserId({this, [this](const string&) {
                          --asked;
                          Begin();
                        }});
  }

  // What came while the screen was hidden has stayed unread, since Know clears the count only
  // while the frame is open. Asking once more leads through Know again, which now clears it.
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    if (open) Ask(*open);  // it is read from now on
  }

  template <class T>
  using Held = Proto::Held<T>;

  void Begin() {
    ++asked;
    (*me)->GetConversationInfos({}, {this, [this](const std::vector<Info>& infos) {
                                       --asked;
                                       for (const Info& info : infos) Know(info);
                                     }});
  }
  void Ask(const Conv& conv) {
    ++asked;
    (*me)->GetConversationInfo(conv, {this, [this](const std::optional<Info>& info) {
                                        --asked;
                                        if (info) Know(*info);
                                      }});
  }
  // Takes in a room's info, whether it is new or known. The first sight of a room also asks for
  // its name. The info is kept as it came, unread count included, until an event or an answer
  // brings the next one.
  void Know(const Info& info) {
    const Conv conv(info.Conversation);
    auto [room, first] = rooms.try_emplace(conv.Target);
    room->second.info = info;
    if (first) AskName(conv);
    // With nothing open, the empty optional equals no conversation. The check of the count keeps
    // an update without anything unread from asking for yet another clearing.
    if (conv == open && info.Unread.Total() > 0 && Frame->IsOpen()) (*me)->ConversationInfoUnreadClear(conv);
    ShowRooms();
  }
  void AskName(const Conv& conv) {
    if (conv.Type != Proto::Group) return;
    ++asked;
    (*me)->GetGroupInfo(conv.Target, 0, IMLogic::RemoteType::Expired, {this, [this](const Held<Proto::GroupInfo>& group) {
                                                                         --asked;
                                                                         if (group)
                                                                           Rename(string(group->Id()), string(group->Name()));
                                                                       }});
  }
  // Not counted in asked, because a user's name changes no room. These names are checked only in
  // End, once all is calm.
  void Meet(const string& id) {
    (*me)->GetUserInfo(id, IMLogic::RemoteType::Expired, {this, [this](const Held<Proto::UserInfo>& user) {
                                                            if (user) names[string(user->Id())] = user->Name();
                                                          }});
  }
  // A name for a room that isn't there is dropped. Nothing is lost by that, as Know asks for the
  // name when the room first appears.
  void Rename(const string& id, const string& name) {
    if (auto room = rooms.find(id); room != rooms.end()) {
      room->second.name = name;
      ShowRooms();
    }
  }
  static string Row(const Room& room) {
    return Format("{0} {1} [{2}] {3}", room.info.Conversation->Target(), room.name, room.info.Unread.Total(),
                  room.info.LastMessage ? room.info.LastMessage->Index : 0);
  }
  void ShowRooms() {
    side->EnsureSize<LineItem>(int(rooms.size()));
    for (int i = 0; const auto& [id, room] : rooms) side->GetChild<LineItem>(i++)->Text(Row(room));
  }

  // Goes in two steps: first the last message alone, then a page back from it, since ReadBack
  // needs a line to start from. Until the first answer comes, opening_ makes Follow turn away all
  // lines. Opening the conversation that is already open loads it afresh.
  void Open(const Conv& conv) {
    open = conv;
    opening_ = true;
    Empty();
    (*me)->GetConversationInfo(conv, {this, [this, conv](const std::optional<Info>& info) {
                                        // After Open(A) and then Open(B), A's answer ends here and
                                        // leaves opening_ set, so that B's own answer clears it.
                                        if (open != conv) return;
                                        // Has to come before Follow below, which returns at once
                                        // while this is set.
                                        opening_ = false;
                                        if (!info) return;
                                        Know(*info);
                                        if (info->LastMessage) {
                                          Follow(*info->LastMessage);
                                          ReadBack();
                                        }
                                      }});
  }
  // Clears the lines but leaves open as it is. Raising turn_ makes the answer to a ReadBack under
  // way worthless, and that is why reading can be reset here: the old answer won't touch it any
  // more.
  void Empty() {
    lines.clear();
    list->RemoveAll();
    jumped = true;
    reading = false;
    ++turn_;
  }
  // Ask this before putting lines in. Afterwards the last line may be a new one that isn't shown
  // yet, and the answer would be no even for one who was reading at the end. An empty list counts
  // as being at its end.
  bool AtEnd() const { return lines.empty() || list->IsShowIndex(int(lines.size()) - 1); }
  // Searches line by line, because a message keeps its index while its time, and with it its place
  // in the order, may change.
  auto Find(int64_t index) {
    return std::ranges::find(lines, index, [](auto& line) { return line->Index; });
  }
  // A line that comes or changes; at the end of the list one goes on reading at its end.
  void Follow(const Message& msg) {
    // Messages without an index of their own can't be kept, for Find would take them all for one
    // line.
    if (open != Conv(msg.Conversation) || opening_ || msg.Index == 0) return;
    const bool atEnd = AtEnd();
    Put(msg);
    if (atEnd) {
      jumped = true;
      list->JumpTo(int(lines.size()) - 1);
    }
  }
  // Replaces a line that keeps its place, moves one whose place has changed, or inserts a new one.
  // With lines at (100, 4), (105, 6) and (110, 5), a message 4 that now has time 120 no longer
  // stands before (105, 6): it is taken out at 0 and put in again at 2, behind (110, 5).
  void Put(const Message& msg) {
    auto now = std::make_shared<Message>(msg);
    if (auto old = Find(msg.Index); old != lines.end()) {
      const auto at = int(old - lines.begin());
      // The line may stay if it still fits between its neighbours. The tests for the first and the
      // last line come first in each half, as there is no neighbour to look at beyond them.
      if ((at == 0 || Place(*old[-1]) < Place(msg)) && (old + 1 == lines.end() || Place(msg) < Place(*old[1]))) {
        // An equal text takes the same room, so only a changed one excuses other lines for moving.
        jumped |= Line(**old) != Line(msg);
        *old = now;
        return list->SetData(at, now);  // it may be shorter now
      }
      // From here on old is no longer valid, which is why its position was taken beforehand.
      lines.erase(old);
      list->RemoveAt(at);
      jumped = true;
    }
    // The position for the list has to be worked out before lines.insert, which makes next
    // invalid.
    auto next = std::ranges::lower_bound(lines, Place(msg), {}, [](auto& line) { return Place(*line); });
    list->Insert(int(next - lines.begin()), now);
    lines.insert(next, now);
  }
  // For a message that was sent, failed or was recalled. Suppose one from before the first line is
  // sent again while a page is being read: its new time may put it behind that page, and it is in
  // neither the page nor the lines. Hence the search by index. The room is asked for because these
  // events bring no info, though its last line may have changed.
  void Change(const Message& msg) {
    if (Find(msg.Index) != lines.end()) Follow(msg);
    else if (reading) LookFor(msg.Index);  // it may just have moved behind those that are read
    Ask(msg.Conversation);
  }
  // Counted in asked so that the lines aren't compared before the answer. If another conversation
  // is open by then, Follow drops the message.
  void LookFor(int64_t index) {
    ++asked;
    (*me)->GetMessage(index, {this, [this](const std::optional<Message>& msg) {
                                --asked;
                                if (msg) Follow(*msg);
                              }});
  }
  void ReadBack() {
    // The order matters: with no lines, reading must not be set, since no question would go out
    // whose answer could reset it. With lines, a second call while a page is on its way ends here.
    if (lines.empty() || std::exchange(reading, true)) return;
    // Keeps the conversation and the turn of the question. If the question was asked in turn 3 and
    // Open has since raised turn_ to 4, the lines are dropped and reading is left to the newer
    // question; only the room's info is still asked for.
    auto came = [this, conv = *open, turn = turn_](const Messages& msgs) {
      Ask(conv);
      if (turn != turn_) return;
      reading = false;
      const bool atEnd = AtEnd();
      for (const Message& msg : msgs) Put(msg);
      // Keeps the end in view when lines come in above it. Just after Open there is one line,
      // which is shown; with a full page of 12 put before it, the list has to go to position 12 to
      // show it still.
      if (atEnd) {
        jumped = true;
        list->JumpTo(int(lines.size()) - 1);
      }
    };
    (*me)->SyncMessages(lines[0]->Index, lines[0]->Version, lines[0]->Id, kPage, {this, came});
  }
  // Called when the store has answered a deletion. By then another conversation may be open, so an
  // index that isn't found is passed over.
  void Removed(int64_t index) {
    auto old = Find(index);
    if (old == lines.end()) return;
    list->RemoveAt(int(old - lines.begin()));
    lines.erase(old);
    jumped = true;
  }
  // The words are copied before the field is emptied. The line is put in by the answer, because
  // Change alone adds a line it doesn't find only while a page is being read.
  void Send() {
    const string words = field->Text();
    if (words.empty() || !open) return;
    field->Text("");
    (*me)->SendMessage(*open, Msg::TextMessageContent(words), false, {this, [this](const Message& msg) {
                                                                        Follow(msg);
                                                                        Ask(msg.Conversation);
                                                                      }});
  }

 private:
  int turn_ = 0;          // rises as another conversation opens
  bool opening_ = false;  // lines that come before its last one would hide those that never went out
};
REGISTER_UI(kScreen, TalksUI);

// clang-format off
const ScreenHistory::Files kScreens{{"ui/Talks.prefab", Thing("", kCanvas, {
    Thing("Safe", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]})", {
        Node("Side", 0, 0, 300, 400, R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false})", {
            Node("Template", 0, 0, 300, 20, R"(, "Text": {"font": "Main.ttf", "fontSize": 12})")}),
        Node("View", 310, 0, 400, 300, R"(, "RectMask2D": {}, "EmptyGraphic": {}, "UIScrollRect": {"content": "Safe/View/Lines", "horizontal": false})", {
            Thing("Lines", R"("RectTransform": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1], "size": [0, 0]},
                              "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false})", {
                Node("Template", 0, 0, 400, 20, R"(, "Text": {"font": "Main.ttf", "fontSize": 14}, "ContentSizeFitter": {"verticalFit": "PreferredSize"})")})}),
        Node("Field", 310, 320, 300, 30, R"(, "EmptyGraphic": {}, "InputField": {"textComponent": "Safe/Field/Typed"})", {
            Node("Typed", 0, 0, 300, 30, R"(, "Text": {"font": "Main.ttf", "fontSize": 14})")}),
        Node("Send", 620, 320, 80, 30, R"(, "EmptyGraphic": {}, "Button": {})")})})}};
// clang-format on

// ---- What happens.

class History : public ScreenHistory {
 public:
  // players_ is built from folder_ and server_, so these two must stay declared before it. Each
  // player has a folder of his own.
  explicit History(int seed)
      : ScreenHistory(kScreens), players_{{"12314", folder_ / "a", server_.Eager()}, {"12315", folder_ / "b", server_.Eager()}} {
    random_.seed(unsigned(seed));
  }
  // The screens go while their player is still there, and the player, who is global, goes before
  // the folder and the service that he uses, which are members and end after this body.
  ~History() override {
    UI::HideAllFrames(true);
    Settle();
    me.reset();
  }

  // Returns all that went wrong, as text; it is empty if nothing did. The first fault stops the
  // steps, and an exception, such as the one from Until, is added to what was found before it.
  string Play() try {
    for (int i : {0, 1}) {
      server_.Connect(players_[i].net, players_[i].id);
      players_[i]->Login();
      players_[i].hub.OnSendMessageSuccessHandler.Add([this, i](const Message& msg) { sent_[i] = msg; });
    }
    Login("12313");
    Until([&] { return std::ranges::count(me->heard, "LoggedIn") > 0; });
    UI::ShowUI(kScreen);
    Settle();
    Screen()->Open(kWorld);
    for (int step = 0; step < kLength && wrong_.empty(); ++step) {
      Step();
      Frames(Below(3) ? Below(10) : Below(60));
    }
    End();
    if (wrong_.empty()) return Errors();
    // Adds the last 25 events at most. The smaller of the two numbers is taken off so that the
    // unsigned size can't fall below 0: 40 events start at 15, and 10 start at 0.
    for (size_t i = me->heard.size() - std::min<size_t>(me->heard.size(), 25); i < me->heard.size(); ++i)
      wrong_ += "  heard " + me->heard[i] + "\n";
    return wrong_ + Errors();
  } catch (const std::exception& error) {
    return wrong_ + Format("  {0}\n", error.what());
  }

 private:
  static constexpr const char* kUsers[] = {"12313", "12314", "12315", "12316"};
  const Conv kWorld{Proto::Channel, "world"};

  string Errors() {
    log.Take();  // there is no phone to tell of failures
    string all;
    for (const string& error : errors_.Take()) all += "  " + error + "\n";
    return all;
  }
  // Null if there is no such frame. Compare and Watch allow for that; AnyConv, Calm and Shown
  // don't, and need a screen that exists, be it hidden.
  TalksUI* Screen() const {
    Frame* frame = UI::GetFrame(kScreen);
    return frame ? static_cast<TalksUI*>(frame->LogicHandler()) : nullptr;
  }
  void Login(const string& id) {
    Tell("{0} plays", id);
    me.reset();
    // Whoever logs in here gets the same folder, so what one user has left there is there for the
    // next.
    me.emplace(id, folder_ / "me", server_.Eager());
    server_.Connect(me->net, id);
    (*me)->Login();
  }
  // Plays frames until the condition holds, and throws after some 20,000 of them. It also returns
  // as soon as something is wrong, so the condition need not hold afterwards.
  void Until(const std::function<bool()>& so) {
    for (int i = 0; !so(); ++i)
      if (Frames(1); i > 20'000) throw std::runtime_error("it never comes");
      else if (!wrong_.empty()) return;
  }
  // He sees only the groups that he has joined.
  Conv AnyConv(const string& user) {
    // The world stands here twice to be drawn more often: for a user without groups it makes up 2
    // of 5 entries.
    std::vector<Conv> all{kWorld, kWorld};
    for (const char* other : kUsers)
      if (other != user) all.emplace_back(Proto::Single, other);
    for (const string& id : groups_) {
      auto room = Screen()->rooms.find(id);
      if (user != me->id || (room != Screen()->rooms.end() && room->second.info.LastMessage)) all.emplace_back(Proto::Group, id);
    }
    return all[size_t(Below(int(all.size())))];
  }
  // The rising number makes each text unlike the others, so that a line missing or shown twice is
  // noticed. One time in three up to 59 repeats follow, which makes lines of very different
  // heights.
  string Words() {
    string words = std::to_string(++words_);
    const char* more = Any({" and so on", " 然后继续", " وهكذا", " \U0001F600", " http://a.b/c?d=e", "\n"});
    for (int i = Below(3) ? Below(4) : Below(60); i > 0; --i) words += more;
    return words;
  }

  std::shared_ptr<Msg::MessageContent> Content() {
    std::shared_ptr<Msg::MessageContent> content;
    if (Below(6)) content = std::make_shared<Msg::TextMessageContent>(Words());
    else if (Maybe()) content = std::make_shared<Msg::ImageMessageContent>();
    else content = std::make_shared<Msg::VoiceMessageContent>();
    if (!Below(6)) content->MentionedType = Proto::All;
    return content;
  }

  void Step() { UI::IsVisible(kScreen) && Maybe() ? UseScreen(Screen()) : LiveOn(); }
  void UseScreen(TalksUI* screen) {
    static constexpr Chance<History, TalksUI*> kMoves[] = {
        {3, &History::OpenAny},       {1, &History::GoToEnd},   {5, &History::Scroll},
        {4, &History::Write},         {1, &History::UseLine},   {1, &History::PutOnTop},
        {1, &History::EmptyOrRemove}, {1, &History::GoOffline}, {1, &History::ChangeOwnGroup}};
    Draw(kMoves).Take(*this, screen);
  }
  void OpenAny(TalksUI* screen) {
    const Conv conv = AnyConv(me->id);
    Tell("open {0}", conv.Target);
    screen->Open(conv);
  }
  void GoToEnd(TalksUI* screen) {
    Tell("to the end");
    if (screen->lines.empty()) return;
    // This leap is wanted, so Watch must not report it.
    screen->jumped = true;
    screen->list->JumpTo(int(screen->lines.size()) - 1);
  }
  void Scroll() { Drag(Vec2(0, (Below(5) ? -1 : 1) * (20 + Below(60))), 1 + Below(20)); }
  void Write(TalksUI* screen) {
    const string words = std::to_string(++words_);
    Tell("write {0}", words);
    Tap(screen->field->gameObject);
    host::Input::SendText(words);
    Frames(1 + Below(5));
    // Also notices words left over from the last time, as Send has to empty the field.
    if (screen->field->Text() != words) wrong_ += Format("  '{0}' is written in place of {1}\n", screen->field->Text(), words);
    Tap(screen->send->gameObject);
  }
  // A line that failed is sent again, one's own is recalled about half the time, and any other is
  // deleted.
  void UseLine(TalksUI* screen) {
    if (screen->lines.empty()) return;
    const Message& msg = *screen->lines[size_t(Below(int(screen->lines.size())))];
    if (msg.State == MessageState::SendFailed) {
      Tell("again {0}", Line(msg));
      return (*me)->SendSavedMessage(msg.Index);
    }
    if (msg.Sender == me->id && Maybe()) {
      Tell("recall {0}", Line(msg));
      return (*me)->MessageRecall(msg.Conversation, msg.Id);
    }
    // The answer comes later, when the line may have moved or gone, so it gets the index and the
    // conversation by value. The screen follows no event for deletions and has to be told here.
    Tell("delete {0}", Line(msg));
    (*me)->MessageDelete(msg.Index, {screen, [screen, index = msg.Index, conv = Conv(msg.Conversation)] {
                                       screen->Removed(index);
                                       screen->Ask(conv);
                                     }});
  }
  void PutOnTop() {
    const Conv conv = AnyConv(me->id);
    Tell("{0} on top", conv.Target);
    (*me)->ConversationInfoSetTop(conv, Maybe());
  }
  void EmptyOrRemove(TalksUI* screen) {
    const Conv conv = AnyConv(me->id);
    if (Maybe()) {
      // 0 stands for the whole conversation. Otherwise it is the time of the middle line on the
      // screen, position 4 of 9, even if conv isn't the one that is open.
      const int64_t until = screen->lines.empty() || Maybe() ? 0 : screen->lines[screen->lines.size() / 2]->Timestamp;
      Tell("empty {0} up to {1}", conv.Target, until);
      // The lines that are gone are not taken out one by one: an open conversation is opened
      // afresh, and the room is asked for in any case.
      auto emptied = [screen, conv] {
        if (screen->open == conv) screen->Open(conv);
        screen->Ask(conv);
      };
      return until ? (*me)->MessageClear(conv, until, {screen, emptied}) : (*me)->MessageClear(conv, {screen, emptied});
    }
    // Needs no answer here, since the screen hears of it through OnConversationInfoRemovedHandler.
    Tell("remove {0}", conv.Target);
    (*me)->ConversaionInfoRemove(conv);
  }
  void GoOffline() {
    Tell("offline");
    me->net.Disconnect(false);
    Frames(20);
    server_.Connect(me->net, me->id);
  }
  void ChangeOwnGroup() { ChangeGroup(*me); }
  // Others go on, too.
  void LiveOn() {
    static constexpr Chance<History> kMoves[] = {
        {1, &History::OpenOrCloseScreen},
        {1, &History::ResizeWindow},
        {1, &History::LendDevice},
        {1, &History::BlockOrForgive},
        {2, &History::RecallOthers},
        {1, &History::ChangeOthersGroup},
        {15, &History::Say},
    };
    Draw(kMoves).Take(*this);
  }
  void OpenOrCloseScreen() {
    if (UI::IsVisible(kScreen)) {
      Tell("close the screen");
      return UI::HideUI(kScreen);
    }
    Tell("open the screen");
    UI::ShowUI(kScreen);
    Settle();
  }
  void LendDevice() {
    if (Below(3)) return;
    // Switches between the two ids that none of players_ uses, so nobody is logged in twice.
    const string other = me->id == kUsers[0] ? kUsers[3] : kUsers[0];
    Tell("{0} takes the device", other);
    // The screen has to be gone before Login resets the player on whose hub its handlers are.
    UI::HideAllFrames(true);
    Settle();
    places_.clear();
    Login(other);
    Until([&] { return std::ranges::count(me->heard, "LoggedIn") > 0; });
    UI::ShowUI(kScreen);
    Settle();
    Screen()->Open(kWorld);
  }
  void ResizeWindow() {
    // texts may break elsewhere
    TurnWindow();
    // Watch compares each frame with the one before. Clearing the places ahead of both frames and
    // once more after them lets three frames pass without a complaint about lines that moved.
    for (int i = 0; i < 2; ++i) {
      places_.clear();
      Frames(1);
    }
    places_.clear();
  }
  void BlockOrForgive() {
    const string other = kUsers[1 + Below(2)];
    const bool block = Maybe();
    Tell("{0} {1}", block ? "block" : "forgive", other);
    (*me)->BlackListModify(other, block);
  }
  void RecallOthers() {
    const int one = Below(2);
    const Message& msg = sent_[one];
    if (msg.Id == 0) return;
    Tell("{0} recalls {1}", msg.Sender, Line(msg));
    players_[one]->MessageRecall(msg.Conversation, msg.Id);
  }
  void ChangeOthersGroup() { ChangeGroup(players_[Below(2)]); }
  // Two times in three it goes to the one who holds the device. Four times in five it is 1 to 3
  // lines, three times in twenty 40, and once in twenty 500.
  void Say() {
    Player& player = players_[Below(2)];
    const Conv conv = Below(3) ? Conv(Proto::Single, me->id) : AnyConv(player.id);
    int count = Below(5) ? 1 + Below(3) : Below(4) ? 40 : 500;
    Tell("{0} to {1}: {2} lines from {3}", player.id, conv.Target, count, words_ + 1);
    while (count-- > 0) player->SendMessage(conv, *Content(), false);
  }
  // Makes a group if there is none yet or, otherwise, one time in six. Ids come into groups_ only
  // with the answer. Nobody checks here whether the player belongs to the group or may change it,
  // so the service gets such requests as well.
  void ChangeGroup(Player& player) {
    if (groups_.empty() || !Below(6)) {
      Tell("{0} makes a group", player.id);
      return player->GroupCreate(0, "G" + std::to_string(++words_), {kUsers[Below(3)], kUsers[Below(3)]},
                                 [this](const string& id) { groups_.push_back(id); });
    }
    const string group = groups_[size_t(Below(int(groups_.size())))], other = kUsers[Below(3)];
    enum { kName, kBring, kThrowOut, kLeave, kJoin, kEnd, kRenameHimself };
    // What stands twice is drawn twice as often: throwing out has 2 chances in 10. Ending has 1 in
    // 10 and goes ahead only one time in three, so groups live for a while.
    switch (Any({kName, kBring, kThrowOut, kThrowOut, kLeave, kJoin, kJoin, kEnd, kRenameHimself, kRenameHimself})) {
      case kRenameHimself: {
        auto info = Proto::UserInfo::New();
        info->Name("N" + std::to_string(++words_));
        Tell("{0} is called {1}", player.id, info->Name());
        return player->MyInfoModify(*info);
      }
      case kName: {
        Tell("{0} names {1}", player.id, group);
        return player->GroupChangeName(group, 0, "G" + std::to_string(++words_));
      }
      case kBring: {
        Tell("{0} brings {1} to {2}", player.id, other, group);
        return player->GroupAddMember(group, 0, {other});
      }
      case kThrowOut: {
        Tell("{0} throws {1} out of {2}", player.id, other, group);
        return player->GroupKickMember(group, 0, {other});
      }
      case kLeave: {
        Tell("{0} leaves {1}", player.id, group);
        return player->GroupQuit(group, 0);
      }
      case kJoin: {
        Tell("{0} joins {1}", player.id, group);
        return player->GroupJoin(group, 0);
      }
      case kEnd: return Below(3) ? void() : (Tell("{0} ends {1}", player.id, group), player->GroupDismiss(group, 0));
    }
  }

  // Each touch gets a frame of its own, so that the list sees the whole way. While finger_ is set
  // Watch expects the lines to move; after that speed_ covers the gliding.
  void Drag(Vec2 by, int moves) {
    Tell("drag by {0}, {1} times", by.y, moves);
    Vec2 at(500, 150);
    finger_ = true;
    host::Input::SendTouch(0, host::TouchPhase::Began, at);
    Frames(1);
    while (moves-- > 0) {
      host::Input::SendTouch(0, host::TouchPhase::Moved, at += by);
      Frames(1);
    }
    host::Input::SendTouch(0, host::TouchPhase::Ended, at);
    Frames(1);
    finger_ = false;
  }

  void Frames(int count) {
    while (count-- > 0 && wrong_.empty()) {
      // The clients and the service go on meanwhile, now and then a good way.
      std::this_thread::sleep_for(std::chrono::milliseconds(Below(40) ? 1 : 60));
      // The order counts: the hubs bring the events, then Compare asks the store, then the frame
      // is run, and only then does Watch look at what it has drawn.
      for (Player& player : players_) player.hub.Update();
      me->hub.Update();
      if (TalksUI* screen = Screen()) Compare(*screen);
      Run(0);
      Watch();
    }
  }

  // The answers come between the events, in order: at that moment the screen has heard of all that they tell.
  void Compare(TalksUI& screen) {
    // One comparison at a time; the next waits until CompareRooms has cleared the flag.
    if (std::exchange(screen.comparing, true)) return;
    (*me)->GetConversationInfos({}, {&screen, [this, &screen](const std::vector<Info>& infos) { CompareRooms(screen, infos); }});
    if (screen.lines.empty()) return;
    (*me)->GetMessages(screen.lines[0]->Index, false, 0,
                       {&screen, [this, &screen, first = screen.lines[0]->Index](const Messages& msgs) {
                          // Lines may have come or gone since the question, so its first line is
                          // looked up again. The store's answer is held against those behind it:
                          // with 4, 5 and 6 on the screen, 5 and 6 are compared.
                          auto from = std::ranges::find(screen.lines, first, [](auto& line) { return line->Index; });
                          if (from == screen.lines.end() || screen.asked > 0) return;
                          string shown, stored;
                          for (++from; from != screen.lines.end(); ++from) shown += "\n    " + Line(**from);
                          for (const Message& msg : msgs) stored += "\n    " + Line(msg);
                          if (shown != stored)
                            wrong_ += Format("  {0} shows{1}\n  in place of{2}\n", screen.open->Target, shown, stored);
                        }});
  }
  void CompareRooms(TalksUI& screen, const std::vector<Info>& infos) {
    // Cleared before any return, or a skipped comparison would be the last one.
    screen.comparing = false;
    if (screen.asked > 0 || screen.status != IMStatus::LoggedIn) return;
    std::map<string, string> shown, stored;
    auto look = [](const Info& info) {
      return Format("{0} unread, last {1}, top {2}, {3}", info.Unread.Total(), info.LastMessage ? Line(*info.LastMessage) : "none",
                    info.IsTop, int(info.State));
    };
    // One without a line doesn't show.
    for (const auto& [id, room] : screen.rooms)
      if (room.info.LastMessage) shown[id] = look(room.info);
    for (const Info& info : infos)
      if (info.LastMessage) stored[string(info.Conversation->Target())] = look(info);
    // Looking up a missing id in shown adds an empty text, which is reported here. The loop below
    // doesn't report it again, as stored contains it.
    for (const auto& [id, text] : stored)
      if (shown[id] != text) wrong_ += Format("  {0} is shown as '{1}' in place of '{2}'\n", id, shown[id], text);
    for (const auto& [id, text] : shown)
      if (!stored.contains(id)) wrong_ += Format("  {0} is shown as '{1}', and isn't there\n", id, text);
  }

  // What is drawn.
  void Watch() {
    TalksUI* screen = Screen();
    // Forgets the places, so that a screen shown again isn't measured against the frame before it
    // was hidden.
    if (!screen || !UI::IsVisible(kScreen)) return void(places_.clear());
    const host::RectTransform& view = *screen->list->gameObject->transform()->Parent()->rectTransform();
    std::map<int64_t, float> places;
    std::vector<std::pair<float, string>> seen;
    for (auto* text : screen->list->gameObject->GetComponentsInChildren<host::Text>()) {
      const host::Rect box = text->transform()->rectTransform()->RectIn(view);
      const float from = view.Rect().yMax() - box.yMax();
      if (from + box.height <= 0 || from >= view.Rect().height) continue;
      seen.emplace_back(from, text->text());
      // Reading stops at the first character that is no digit, which leaves the index in front.
      places[std::atoll(text->text().c_str())] = from;
    }
    std::ranges::sort(seen);
    // The topmost drawn line is looked up, and from there each one must be the next in lines. If 4
    // and 6 are drawn while 5 is held between them, 6 is reported in place of 5.
    auto line = seen.empty() ? screen->lines.end()
                             : std::ranges::find(screen->lines, seen[0].second, [](auto& line) { return Line(*line); });
    for (const auto& [from, text] : seen) {
      if (line == screen->lines.end() || Line(**line) != text) {
        wrong_ += Format("  drawn is '{0}' in place of '{1}'\n", text, line == screen->lines.end() ? "nothing" : Line(**line));
        break;
      }
      ++line;
    }
    if (seen.empty() && !screen->lines.empty()) wrong_ += "  no line is drawn\n";
    // speed_ is still that of the frame before: a list that was gliding then has moved in this
    // one.
    const bool still = !finger_ && !screen->jumped && std::abs(speed_) < 0.1f;
    // Only lines drawn in both frames are compared, and a shift of up to 1 passes. So lines that
    // come in above what is being read must not push it away.
    for (const auto& [index, from] : places)
      if (auto was = places_.find(index); still && was != places_.end() && std::abs(from - was->second) > 1)
        wrong_ += Format("  {0} jumps by {1}\n", index, from - was->second);
    places_ = places;
    screen->jumped = false;
    speed_ = view.gameObject()->GetComponent<host::ScrollRect>()->Velocity().y;
  }

  // Nothing is under way any more.
  void Calm() {
    // Wants 60 frames in a row without an event, an open question or a page on its way; any of
    // these starts the count again.
    for (int quiet = 0; quiet < 60 && wrong_.empty();) {
      const size_t heard = me->heard.size();
      Frames(1);
      quiet = heard == me->heard.size() && Screen()->asked == 0 && !Screen()->reading ? quiet + 1 : 0;
    }
  }
  // Takes only the last two lines, because a screen that was scrolled back holds more of them than
  // one just opened.
  string Shown() {
    string all;
    for (const auto& [id, room] : Screen()->rooms)
      if (room.info.State == Proto::ConversationState::Valid && room.info.LastMessage) all += "\n    " + TalksUI::Row(room);
    const auto& lines = Screen()->lines;
    for (size_t i = lines.size() - std::min<size_t>(lines.size(), 2); i < lines.size(); ++i) all += "\n    " + Line(*lines[i]);
    return all;
  }
  // First waits until all has arrived, then checks badge and names, then compares the screen with
  // a new one, and last asks for the names of the groups.
  void End() {
    Tell("all is calm");
    if (!UI::IsVisible(kScreen)) {
      UI::ShowUI(kScreen);
      Settle();
    }
    Until([&] { return Screen()->status == IMStatus::LoggedIn; });
    for (Player& player : players_) {
      // Shared with the callbacks, which may outlive this round of the loop. Success and failure
      // both set it, so a refusal doesn't hold up the end.
      auto heard = std::make_shared<bool>();
      (*me)->BlackListModify(player.id, false, [heard] { *heard = true; }, [heard](auto&&...) { *heard = true; });
      Until([&] { return *heard; });
      // Sent only after the block is lifted. It is a mark to wait for: the room's last line must
      // become this one.
      player->SendMessage(Conv(Proto::Single, me->id), Msg::TextMessageContent("end"), false);
      Until([&] {
        auto room = Screen()->rooms.find(player.id);
        return room != Screen()->rooms.end() && room->second.info.LastMessage &&
               Tessaly::IM::Words(*room->second.info.LastMessage) == "end";
      });
    }
    Calm();
    if (!wrong_.empty()) return;
    // A copy, since the screen it comes from is hidden for good before it is used again.
    const std::optional<Conv> open = Screen()->open;
    if (auto room = Screen()->rooms.find(open ? open->Target : ""); room != Screen()->rooms.end() &&
                                                                    room->second.info.Unread.Total() > 0 &&
                                                                    room->second.info.State == Proto::ConversationState::Valid)
      wrong_ += Format("  {0} is open, yet unread\n", open->Target);
    for (Player& player : players_) {
      auto name = std::make_shared<std::optional<string>>();
      player->GetUserInfo(player.id, IMLogic::RemoteType::Remote,
                          [name](const Proto::Held<Proto::UserInfo>& user) { *name = user ? string(user->Name()) : ""; });
      Until([&] { return name->has_value(); });
      if (Screen()->names[player.id] != **name)
        wrong_ += Format("  {0} is shown as '{1}' in place of '{2}'\n", player.id, Screen()->names[player.id], **name);
    }
    // The new screen will read a page back when it opens the conversation, so the old one does so
    // once more before the two are compared.
    Screen()->ReadBack();
    Calm();  // what he has emptied comes back so
    const string shown = Shown();
    UI::HideAllFrames(true);
    Settle();
    UI::ShowUI(kScreen);
    Settle();
    if (open) Screen()->Open(*open);
    Calm();
    if (const string fresh = Shown(); wrong_.empty() && shown != fresh)
      wrong_ += Format("  shown is{0}\n  but anew{1}\n", shown, fresh);
    for (const string& id : groups_) {
      auto name = std::make_shared<std::optional<string>>();
      (*me)->GetGroupInfo(id, 0, IMLogic::RemoteType::Remote,
                          [name](const Proto::Held<Proto::GroupInfo>& group) { *name = group ? string(group->Name()) : ""; });
      Until([&] { return name->has_value(); });
      // Until may have returned without an answer, and then there is no name to look at below.
      if (!wrong_.empty()) return;
      if (auto room = Screen()->rooms.find(id); room != Screen()->rooms.end() &&
                                                room->second.info.State == Proto::ConversationState::Valid && !(*name)->empty() &&
                                                room->second.name != **name)
        wrong_ += Format("  {0} is called {1}, not {2}\n", id, **name, room->second.name);
    }
  }

  Tessaly::IM::LoggedErrors errors_;
  // Members end in reverse order: the players go first, then the service, then the folder.
  host::TempFolder folder_;
  sample::ChatServer server_;
  Player players_[2];
  Message sent_[2];
  // Groups that have ended stay in here and may be drawn again.
  std::vector<string> groups_;
  int words_ = 0;
  bool finger_ = false;
  // Where each line's top was in the last drawn frame, by index. Empty means that the next frame
  // has nothing to be compared with.
  std::map<int64_t, float> places_;
  float speed_ = 0;
  // Once there is anything in here, Frames does nothing more, and the loops that wait on it come
  // to an end.
  string wrong_;
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words); }
