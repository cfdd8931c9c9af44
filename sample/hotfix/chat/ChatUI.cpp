/*
 * Draws the chat's screen from the client's local store: the conversations on one side, the open
 * one's messages on the other. Whatever changes calls Refresh, which leads in the next frame
 * through ReadStore and ShowConversations to ShowOpen and ShowMessages; Fetch also has the service
 * fill gaps in the store. Names arrive later by way of NameOf and Learn, and each new one
 * refreshes again. OnShow must have been given the user before any of this runs. Answers can come
 * after the player has turned to another conversation, so callbacks carry the one they were asked
 * for.
 */
#include "sample/hotfix/chat/ChatUI.h"

#include "chat/contents/MessageKinds.h"
#include "engine/core/facade/Common.h"
#include "facade/UI.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Text.h"
#include "host/canvas/Layout.h"
#include "host/canvas/ScrollRect.h"
#include "localization/Lang.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/facade/UI.h"

using namespace VlkGame;
using namespace Tessaly::IM;
using Msg::MessageState;

namespace SlgGame::Hotfix {
namespace {

constexpr char Unknown[] = "…";  // a name that hasn't come yet
constexpr float WidestText = 760, LeastText = 200, BubbleSide = 28, BubbleAround = 66;

// The letters' sum picks the colour, so an id keeps its own without anything being stored: "ab" is
// 97 + 98 = 195, and 195 % 5 = 0 takes the first.
host::Color ColorOf(std::string_view id) {
  constexpr host::Color colors[] = {{0.78f, 0.55f, 0.22f, 1},
                                    {0.25f, 0.56f, 0.36f, 1},
                                    {0.72f, 0.34f, 0.40f, 1},
                                    {0.29f, 0.50f, 0.76f, 1},
                                    {0.55f, 0.42f, 0.74f, 1}};
  return colors[std::accumulate(id.begin(), id.end(), 0u) % std::size(colors)];
}

// Of other days the day, too, or only that.
std::string TimeOf(int64_t timestamp, bool brief = false) {
  // The time is moved by the local offset first, so that the UTC fields read as local ones: an
  // offset of 120 minutes adds 7,200,000 ms. The offset is the one for that time and not for now.
  const host::Date date = host::Date::Utc(timestamp + host::Clock::LocalOffsetMinutes(timestamp) * int64_t(60'000)),
                   now = host::Date::Now();
  const bool today = std::tie(date.year, date.month, date.day) == std::tie(now.year, now.month, now.day);
  return Format(today   ? "{2:D2}:{3:D2}"
                : brief ? "{0:D2}-{1:D2}"
                        : "{0:D2}-{1:D2} {2:D2}:{3:D2}",
                date.month, date.day, date.hour, date.minute);
}

// On one line, as much of it as there is room for.
void ShowStart(GameLabel& label, const std::string& text) {
  label.Text(text);
  // A text that fits stays whole. Otherwise it tries 30 UTF-16 units with dots, then one fewer
  // each time, measuring the label anew, and stops at a single one even if that is still too wide.
  for (size_t left = 30; left > 0 && label.Shown()->PreferredWidth() > label.Widget()->Size().x; --left)
    label.Text(std::string(host::Utf16Left(text, left)) + "…");
}

// Stands in for a portrait: the colour comes from the id and the letter from the name, so a face
// keeps its colour when the name is learned or changed.
struct Face : GameImage {
  void Controllers(UIControllerList& ui) override { ui("Letter", letter); }
  void Show(std::string_view id, std::string_view name) {
    Color(ColorOf(id));
    letter->Text(host::Utf16Left(name, 1));
  }
  Ptr<GameLabel> letter;
};

}  // namespace

struct ChatUI::ConversationItem : GameUIComponent {
  void Controllers(UIControllerList& ui) override {
    ui("Selected", selected);
    ui("Face", face);
    ui("Name", name);
    ui("Last", last);
    ui("Time", time);
    ui("Badge", badge);
    ui("Badge:Count", count);
  }
  Ptr<GameUIComponent> selected, badge;
  Ptr<Face> face;
  Ptr<GameLabel> name, last, time, count;
  // The conversation that the row shows at present. Empty only until the row is first filled.
  std::optional<IMLogic::Conv> conv;
};

// It has a side for the user's own messages and one for the others'.
struct ChatUI::MessageItem : GameUIComponent {
  struct Side : GameUIComponent {
    void Controllers(UIControllerList& ui) override {
      ui("Face", face);
      ui("Bubble", bubble);
      ui("Bubble:Text", text);
      ui("Bubble:Note", note);
    }
    Ptr<Face> face;
    Ptr<GameUIComponent> bubble;
    Ptr<GameLabel> text, note;
  };
  void Controllers(UIControllerList& ui) override {
    ui("Own", own);
    ui("Other", other);
  }
  Ptr<Side> own, other;
  // Lets HeightOf find the row of a message again after the list has changed.
  int64_t index = 0;
  std::optional<int64_t> failed;  // its index, where a tap sends it again
  // Whether the bubble has its tap handler; rows are used again for other messages, and a second
  // handler must not be added.
  bool hears = false;
};

REGISTER_UI(ChatUI::Name, ChatUI);

void ChatUI::Controllers(UIControllerList& ui) {
  ui("Side:View", side_);
  ui("Side:View:Conversations", conversations_);
  ui("Side:Steps", steps_);
  ui("Side:Status", status_);
  ui("Side:Found", found_, {this, [this](GameObject*) { Found(); }});
  ui("Talk:Title", title_);
  ui("Talk:View:Messages", messages_);
  ui("Talk:News", news_, {this, [this](GameObject*) {
                            // ShowMessages jumps to the end when it finds this set, and clears it.
                            turnsTo_ = true;
                            Refresh();
                            TakeKeys();
                          }});
  ui("Talk:Input", input_);
  ui("Talk:Input:Count", count_);
  ui("Talk:Leave", leave_, {this, [this](GameObject*) { Leave(); }});
  ui("Talk:Send", send_, {this, [this](GameObject*) { Send(); }});
}

void ChatUI::OnInit() {
  UILogicBase::OnInit();
  conversations_->onUpdateItem = {this, &ChatUI::ShowConversation};
  // Another window has other widths, once its canvas has followed.
  SlgGame::Facade::UI::OnScrrenInfoChange += {this, [this](int, int, host::ScreenOrientation) { Refresh(); }};
  title_->AddEditorEndCallBack({this, &ChatUI::Rename});
  title_->PlainInputField()->OnSubmit += {this, [this](const std::string&) { TakeKeys(); }};
  input_->PlainInputField()->OnSubmit += {this, [this](const std::string&) { Send(); }};
  input_->AddChangeCallBack({this, [this](const std::string&) { CountLetters(); }});
  // The list holds up to shown_ earlier messages and the last one, so more rows than shown_ means
  // that the store gave all it was asked for and may have more: 21 rows for 20. Raising shown_ at
  // once keeps further scrolling from asking again before the new rows are there.
  messages_->gameObject->GetComponentInParent<host::ScrollRect>()->OnValueChanged +=
      {this, [this](const host::Vec2& place) {
         if (!ReadsBack()) news_->Visible(false);
         if (place.y > 0.99f && messages_->ChildCount() > shown_) {
           shown_ += Page;
           Fetch();
         }
       }};
  // One lamp for each step from 0 on, which is also how ShowStatus counts them.
  steps_->EnsureSize<GameImage>(IMLogic::LoggingInTStep + 1);
  leave_->Visible(false);  // until a group is open
  news_->Visible(false);
  CountLetters();
}

// The parameter must hold a ChatUser*, or the cast throws.
void ChatUI::OnShow(const std::any& param) {
  UILogicBase::OnShow(param);
  auto* user = std::any_cast<ChatUser*>(param);
  // The handlers are added only for a user who is new to the screen; showing it again with the
  // same one must not double them.
  if (std::exchange(user_, user) != user) Listen();
  TakeKeys();
  ShowStatus();
}

void ChatUI::Listen() {
  IMHandler& events = user_->events;
  auto refresh = [this](auto&&...) { Refresh(); };
  user_->OnStatus += {this, &ChatUI::ShowStatus};
  events.OnReceiveMessageHandler.Add({this, [this](const IMLogic::Info& info, const IMLogic::Messages& msgs, bool) {
                                        if (open_ == info.Conversation && ReadsBack()) {
                                          // Makes room for the new lines, or as many old ones
                                          // would drop out at the top, perhaps those being read.
                                          shown_ += int32_t(msgs.size());
                                          if (!msgs.empty()) news_->Visible(true);
                                        }
                                        for (const IMLogic::Message& msg : msgs)
                                          asked_.erase({Proto::Single, msg.Sender});  // who may have a new name since
                                        Refresh();
                                      }});
  events.OnRecallMessageHandler.Add({this, refresh});
  events.OnConversationInfoUnreadUpdatedHandler.Add({this, refresh});
  events.OnConversationInfoRemovedHandler.Add({this, refresh});
  events.OnUserInfoUpdatedHandler.Add({this, [this](const auto& user) { Learn({Proto::Single, user->Id()}, user->Name()); }});
  events.OnGroupInfoUpdatedHandler.Add({this, [this](const auto& group) {
                                          if (group) Learn({Proto::Group, group->Id(), group->Line()}, group->Name());
                                        }});
  events.OnSendMessagePreparedHandler.Add({this, refresh});
  events.OnSendMessageSuccessHandler.Add({this, refresh});
  events.OnSendMessageFailedHandler.Add({this, refresh});
}

// Runs on each showing and each change of the connection. The questions and the two guards start
// afresh here, as a lost answer would otherwise block them for good.
void ChatUI::ShowStatus() {
  for (int i = 0; i <= IMLogic::LoggingInTStep; ++i)
    steps_->GetChild<GameImage>(i)->Color(i <= user_->Step() ? host::Color(0.36f, 0.76f, 0.5f, 1) : host::Color(1, 1, 1, 0.15f));
  status_->SetLanguageKey(user_->Status());
  // Groups are the service's own. Lines wait in the store until they can be sent.
  found_->GrayEnable(user_->IsOnline());
  leave_->GrayEnable(user_->IsOnline());
  // Some of what was asked before gets no answer.
  asked_.clear();
  founding_ = clearing_ = false;
  NameOf({Proto::Single, user_->id});  // in time for his first message
  // Offline there is only the store to read from.
  user_->IsOnline() ? Fetch() : Refresh();
}

void ChatUI::Open(const IMLogic::Conv& conv) {
  if (open_ != conv) {
    title_->PlainInputField()->DeactivateInputField();  // the name is that of the one before
    // The text in the field belongs to the conversation being left, so it is put away before the
    // other's draft replaces it. One without a draft yet gets an empty field.
    drafts_[open_] = input_->Text();
    input_->Text(drafts_[conv]);
    open_ = conv;
    shown_ = Page;
    turnsTo_ = true;
  }
  // Also for the conversation that is already open, whose draft and place then stay as they are.
  Fetch();
}

// With everybody whom the player has met so far.
void ChatUI::Found() {
  // Until the service has answered, either way, further taps do nothing; otherwise two quick ones
  // would found two groups.
  if (std::exchange(founding_, true)) return;
  IMLogic::Ids members;
  // names_ has an entry for each conversation and sender that the screen has come across, which
  // makes it the list of acquaintances.
  for (const auto& [conv, name] : names_)
    if (conv.Type == Proto::Single && conv.Target != user_->id) members.push_back(conv.Target);
  (*user_)->GroupCreate(0, Lang::Get("chat_group"), members,
                        {this,
                         [this, from = open_](const std::string& id) {
                           founding_ = false;
                           // If the player has opened something else in the meantime, the new
                           // group doesn't pull him away.
                           if (open_ == from) {
                             Open({Proto::Group, id});
                             TakeKeys();
                           }
                         }},
                        {this, [this](auto&&...) { founding_ = false; }});
}

void ChatUI::Rename(const std::string& name) {
  if (open_.Type != Proto::Group || name == NameOf(open_)) return;
  // Refresh puts the old name back into the title.
  if (host::Trim(name).empty()) return Refresh();  // it keeps the one it has
  // For a refusal: it forgets that the name was asked for, so that NameOf asks again and the
  // answer can replace the one shown too early.
  auto askAgain = [this, group = open_](auto&&...) {
    asked_.erase(group);
    NameOf(group);
  };
  (*user_)->GroupChangeName(open_.Target, open_.Line, name, {}, {this, askAgain});
  // Shows the new name at once, without waiting for the service.
  Learn(open_, name);
}

void ChatUI::Leave() {
  // The group is copied, because Open below changes open_ before the answer comes.
  auto forget = [this, group = open_](auto&&...) { (*user_)->ConversaionInfoRemove(group); };
  (*user_)->GroupQuit(open_.Target, open_.Line, {this, forget}, {this, forget});  // others may have thrown him out
  Open({Proto::Channel, "world"});
  TakeKeys();
}

// Shows what the store has right away, and again once the service has filled it up. A conversation
// without a last message has nothing to sync from.
void ChatUI::Fetch() {
  Refresh();
  // What the store lacks of them comes from the service.
  (*user_)->GetConversationInfo(open_, {this, [this](const std::optional<IMLogic::Info>& info) {
                                          if (!info || !info->LastMessage) return;
                                          const IMLogic::Message& last = *info->LastMessage;
                                          (*user_)->SyncMessages(last.Index, last.Version, last.Id, shown_,
                                                                 {this, [this](const IMLogic::Messages&) { Refresh(); }});
                                        }});
}

// Once in the next frame, whatever has changed until then.
void ChatUI::Refresh() { VlkGame::Facade::Common::External::NextFrameOnce({this, &ChatUI::ReadStore}); }

void ChatUI::ReadStore() {
  // A hidden screen reads nothing and misses nothing, as OnShow refreshes it through ShowStatus.
  if (VlkGame::Facade::UI::IsVisible(Name)) (*user_)->GetConversationInfos({}, {this, &ChatUI::ShowConversations});
}

void ChatUI::ShowConversations(std::vector<IMLogic::Info> infos) {
  // The rows and ShowOpen read the last message without asking, so a conversation that has none
  // must not get through.
  std::erase_if(infos, [](const IMLogic::Info& info) { return !info.LastMessage; });
  send_->GrayEnable(user_->IsOnline() || !infos.empty());  // the store is shut until a login has begun, and would lose a line
  // Pinned ones come first and the newest first within each part: a pinned one of time 100 stands
  // above an unpinned one of 900.
  std::ranges::sort(infos, std::greater(), [](const IMLogic::Info& info) { return std::pair(info.IsTop, info.Timestamp); });
  infos_ = std::move(infos);
  // A name that is already known stays, as emplace doesn't overwrite.
  for (const IMLogic::Info& info : infos_) names_.emplace(info.Conversation, Unknown);
  const bool opens = conversations_->dataCount == 0;  // closing has taken the list back to its start
  // This can call ShowConversation, which reads infos_ by index, so the list must be in place
  // before.
  conversations_->EnsureSize<ConversationItem>(int(infos_.size()));

  auto open = std::ranges::find_if(infos_, [this](const IMLogic::Info& info) { return open_ == info.Conversation; });
  // Without an entry for the open conversation, the messages stay as they are.
  if (open == infos_.end()) return;
  const int index = int(open - infos_.begin());
  auto item = conversations_->GetChild<ConversationItem>(conversations_->GetViewIndexByDataIndex(index));
  // Scrolls only after a turn to another place or when the list was empty, and only to a row out
  // of view. Ordinary refreshes leave the list where the player has scrolled it.
  if ((turnsTo_ || opens) && !(item && side_->CheckInView(*item))) conversations_->ScrollTo(index);
  ShowOpen(*open);
}

void ChatUI::ShowConversation(GameObject* node, int index) {
  auto item = conversations_->GetComponentByObjectRecursion<ConversationItem>(node);
  const IMLogic::Info& info = infos_[size_t(index)];
  IMLogic::Conv conv(info.Conversation);
  // The handler is added at the first filling only. It refers to the row's conv and not to a copy,
  // so it opens whatever the row shows when tapped.
  if (!std::exchange(item->conv, conv))
    item->AddClickCallBack({this, [this, &shown = item->conv](GameObject*) {
                              Open(*shown);
                              TakeKeys();
                            }});
  std::string name = NameOf(conv), words = WordsOf(*info.LastMessage);
  item->selected->Visible(conv == open_);
  item->face->Show(conv.Target, name);
  item->time->Text(TimeOf(info.LastMessage->Timestamp, true));
  ShowStart(*item->name, name);
  ShowStart(*item->last, words);
  // The open one has no badge, since ShowOpen is about to clear its unread count.
  item->badge->Visible(info.Unread.Total() > 0 && conv != open_);
  item->count->Text(ToText(info.Unread.Total()));
}

void ChatUI::ShowOpen(const IMLogic::Info& info) {
  IMLogic::Conv conv(info.Conversation);
  leave_->Visible(conv.Type == Proto::Group);
  // While the name is unknown the title holds only dots, which an edit could turn into the group's
  // name.
  title_->Editable(conv.Type == Proto::Group && info.State == Proto::ConversationState::Valid && NameOf(conv) != Unknown);
  // A name that is just being typed is not overwritten, and setting it here must not count as an
  // edit.
  if (!title_->PlainInputField()->IsFocused()) title_->SetTextWithoutNotify(NameOf(conv));
  (*user_)->GetMessages(info.LastMessage->Index, true, shown_,
                        {this, [this, conv, last = *info.LastMessage](const IMLogic::Messages& before) {
                           IMLogic::Messages msgs = before;
                           // The store is asked for those before the last one, which is therefore
                           // added here. Being sent or not then decides the order: 1, 9, 4, 7 with
                           // 9 and 7 on their way becomes 1, 4, 7, 9.
                           msgs.push_back(last);
                           // Each gets a later time as it arrives, and would hop over those that haven't.
                           std::ranges::sort(
                               std::ranges::stable_partition(msgs, [this](auto& msg) { return !user_->IsSending(msg.Index); }), {},
                               &IMLogic::Message::Index);
                           // An answer for a conversation that has been left since is dropped.
                           if (conv == open_) ShowMessages(msgs);
                         }});
  // One request at a time: each refresh until the answer would otherwise send another.
  if (info.Unread.Total() == 0 || std::exchange(clearing_, true)) return;
  auto ended = [this](auto&&...) { clearing_ = false; };
  (*user_)->ConversationInfoUnreadClear(conv, {this, ended}, {this, ended});
}

// The list rests at 0 with its end in view and sinks below that as one scrolls back. One unit of
// slack keeps small drifts from counting.
bool ChatUI::ReadsBack() const { return messages_->Widget()->AnchoredPosition().y < -1; }

// Above the end of the list.
float ChatUI::HeightOf(int64_t index) {
  for (int i = messages_->ChildCount(); i > 0;)
    if (auto item = messages_->GetChild<MessageItem>(--i); item->index == index) return item->Widget()->LocalPosition().y;
  // ShowMessages takes 0 as not found and then moves nothing.
  return 0;
}

void ChatUI::ShowMessages(const IMLogic::Messages& msgs) {
  // At its end, however far back one has read in the last one.
  if (std::exchange(turnsTo_, false)) {
    // The swing of the last scroll would otherwise carry the list away from its end again.
    messages_->gameObject->GetComponentInParent<host::ScrollRect>()->StopMovement();
    messages_->Widget()->AnchoredPosition({0, 0});
    news_->Visible(false);
  }
  // Measured before the rows get other messages, for the comparison at the end.
  const float before = HeightOf(last_);
  messages_->EnsureSize<MessageItem>(int(msgs.size()));
  for (int i = 0; const IMLogic::Message& msg : msgs) {
    auto item = messages_->GetChild<MessageItem>(i++);
    item->index = msg.Index;
    bool sending = user_->IsSending(msg.Index);
    // The game ended over it, or the player logged out.
    if (msg.State == MessageState::Sending && !sending) (*user_)->MessageMarkFailed(msg.Index, {this, [this] { Refresh(); }});
    // A message whose second try is under way still has the failed state in the store perhaps, but
    // must not be sent by another tap.
    item->failed = msg.State == MessageState::SendFailed && !sending ? std::optional(msg.Index) : std::nullopt;
    if (!std::exchange(item->hears, true))
      item->own->bubble->AddClickCallBack({this, [this, &failed = item->failed](GameObject*) {
                                             if (!failed) return;
                                             // The index is taken out as it is used, so a second
                                             // tap before the next refresh sends nothing.
                                             user_->Send(*std::exchange(failed, {}));
                                             Refresh();
                                           }});
    bool own = msg.Direction == Msg::MessageDirection::Send;
    item->own->Visible(own);
    item->other->Visible(!own);
    MessageItem::Side& side = own ? *item->own : *item->other;
    std::string sender = NameOf({Proto::Single, msg.Sender});
    const char* state = sending ? "chat_sending" : item->failed ? "chat_failed" : "chat_sent";
    side.face->Show(msg.Sender, sender);
    side.note->Text(Format("{0} · {1}", own ? Lang::Get(state) : sender, TimeOf(msg.Timestamp)));
    side.text->Text(WordsOf(msg));

    // The wider of text and note counts, within 200 and 760, and the margins come on top: 300 and
    // 180 give 302 + 56 = 358, while a mere 40 gives 200 + 56 = 256.
    float width =
        std::clamp(std::max(side.text->Shown()->PreferredWidth(), side.note->Shown()->PreferredWidth()) + 2, LeastText, WidestText);
    side.bubble->Widget()->SetSize(0, width + 2 * BubbleSide);
    // Comes after the width, as the height of a wrapped text depends on it.
    item->Widget()->SetSize(1, side.text->Shown()->PreferredHeight() + BubbleAround);
  }
  // New lines at the end don't move those that one reads further back.
  if (ReadsBack()) {
    // The new heights must be laid out now, or HeightOf below would still read the old ones.
    host::Layout::RebuildNow(messages_->Widget());
    host::Vec2 place = messages_->Widget()->AnchoredPosition();
    // The list moves by as much as the former last line has risen: from 500 to 560, a place of
    // -300 becomes -360, and the lines in view stand still.
    if (before > 0) messages_->Widget()->AnchoredPosition({place.x, place.y + before - HeightOf(last_)});
  }
  // There is at least one message, as ShowOpen adds the last one itself.
  last_ = msgs.back().Index;
}

// Shortly before the field is full.
void ChatUI::CountLetters() {
  constexpr int kTellsFrom = 20;
  // Counted in UTF-16 units. With room for 100 and 85 written, 15 are left and it shows 85/100; at
  // 0 left the colour turns to red.
  const int most = input_->MaxCharNum(), left = most - int(host::Utf16Length(input_->Text()));
  count_->Visible(left <= kTellsFrom);
  count_->Text(Format("{0}/{1}", most - left, most));
  count_->Color(left > 0 ? host::Color(0.62f, 0.69f, 0.78f, 1) : host::Color(1, 0.5f, 0.4f, 1));
}

// A frame later: the return key, and a tap on the button, take them from the field.
void ChatUI::TakeKeys() {
  VlkGame::Facade::Common::External::NextFrameOnce({this, [this] { input_->PlainInputField()->ActivateInputField(); }});
}

void ChatUI::Send() {
  std::string text(host::Trim(input_->Text()));
  TakeKeys();
  // Where sending is shut, the text stays in the field for later.
  if (text.empty() || !send_->Enable()) return;
  input_->Text("");
  turnsTo_ = true;  // he may have scrolled back
  user_->Send(open_, text);
}

// Answers at once with what is known, if only dots, and asks for the name the first time. Since
// asked_ remembers the question, drawing a row again costs no further request until ShowStatus or
// a new message from that sender clears it.
std::string ChatUI::NameOf(const IMLogic::Conv& conv) {
  const std::string& known = names_.emplace(conv, Unknown).first->second;
  if (!asked_.insert(conv).second) return known;
  auto learn = [this, conv](const auto& info) {
    if (info) Learn(conv, info->Name());
  };
  // Online, the service may be asked for what has gone stale; offline, the store's own entry has
  // to do.
  const auto remote = user_->IsOnline() ? IMLogic::RemoteType::Expired : IMLogic::RemoteType::Local;
  if (conv.Type == Proto::Single) (*user_)->GetUserInfo(conv.Target, remote, {this, learn});
  if (conv.Type == Proto::Group) (*user_)->GetGroupInfo(conv.Target, conv.Line, remote, {this, learn});
  if (conv.Type == Proto::Channel) (*user_)->GetChannelInfo(conv.Target, conv.Line, remote, {this, learn});
  // Read again, as Learn has already put the name there if the answer came within the call.
  return names_[conv];
}

void ChatUI::Learn(const IMLogic::Conv& conv, std::string_view name) {
  // Only a changed name refreshes. Otherwise answers that bring nothing new would have the whole
  // screen drawn again.
  if (std::exchange(names_[conv], name) != name) Refresh();
}

// Serves the list and the bubbles alike. Content that isn't text becomes a fixed phrase by its
// kind: four changes to a group share one, and kinds not named here get a general one.
std::string ChatUI::WordsOf(const IMLogic::Message& msg) {
  if (auto* text = dynamic_cast<const Msg::TextMessageContent*>(msg.Content.get())) return text->Content;
  switch (msg.Content->Type()) {
    case Proto::ChannelCreate: return Lang::Get("chat_opened");
    case Proto::Recalled: return Lang::Get("chat_recalled");
    case Proto::GroupCreate: return Lang::Get("chat_founded");
    case Proto::GroupJoin: return Lang::Get("chat_joined");
    case Proto::GroupQuit: return Lang::Get("chat_left");
    case Proto::GroupAddMember:
    case Proto::GroupKickMember:
    case Proto::GroupTransfer:
    case Proto::GroupChangeName: return Lang::Get("chat_changed");
    default: return Lang::Get("chat_other");
  }
}

}  // namespace SlgGame::Hotfix
