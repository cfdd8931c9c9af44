// Conversations and their messages, votes and translations.
#include "sample/server/chat/Service.h"

namespace sample::chat {
namespace {

// The most messages or conversations that one reply carries.
constexpr int64_t Page = 50;

ConversationData DataOf(Talk& talk, const std::string& user) {
  ConversationData data;
  *data.mutable_conversation() = talk.NameFor(user);
  data.set_timestamp(talk.timestamp);
  // Clients take this head for their read mark.
  int64_t read = talk.readers[user].read;
  data.set_headsequenceid(read);
  // Sequence ids count from 1, so a read mark of 3 names messages[2]. A mark of 0 means nothing
  // read and has no message.
  data.set_headmessageid(read > 0 ? talk.messages[size_t(read - 1)].id() : 0);
  return data;
}

MsgUpDownInfo Totals(int64_t id, const std::map<std::string, int>& votes) {
  MsgUpDownInfo totals;
  totals.set_msgid(id);
  totals.set_totalup(0);
  totals.set_totaldown(0);
  for (auto& [user, vote] : votes)
    vote > 0 ? totals.set_totalup(totals.totalup() + 1) : totals.set_totaldown(totals.totaldown() + 1);
  return totals;
}

// What stands in for machine translation. Other texts come back as they are, other languages get English.
std::string Translated(const std::string& text, int32_t language) {
  static const std::map<int32_t, size_t> columns{{6, 1}, {40, 1}, {14, 2}, {15, 3}};  // Chinese, French, German
  static const std::vector<std::string> phrases[] = {
      {"Hello", "你好", "Bonjour", "Hallo"},
      {"Thank you", "谢谢", "Merci", "Danke"},
      {"We attack at dawn", "我们黎明进攻", "Nous attaquons à l'aube", "Wir greifen im Morgengrauen an"},
      {"I need help", "我需要帮助", "J'ai besoin d'aide", "Ich brauche Hilfe"},
  };
  // The text must equal a whole phrase but may be in any of its languages: "Merci" with code 6
  // finds the second row and gives its column 1, "谢谢". An unlisted code gives column 0.
  for (const auto& phrase : phrases)
    if (std::ranges::count(phrase, text) > 0) return phrase[columns.contains(language) ? columns.at(language) : 0];
  return text;
}

}  // namespace

Conversation Talk::NameFor(const std::string& user) const {
  Conversation named = name;
  // Either side sees the other as the target: with members a and b, a gets b and b gets a. TalkOf
  // has entered both before.
  if (name.type() == Single) named.set_target(members.begin()->first == user ? members.rbegin()->first : members.begin()->first);
  return named;
}

// Append adds at the end with a rising id, which keeps messages sorted for the binary search. The
// ids have gaps, as lastId_ is shared by all talks, so they can't serve as an index.
Message* Talk::Find(int64_t id) {
  auto found = std::ranges::lower_bound(messages, id, {}, &Message::id);
  return found != messages.end() && found->id() == id ? &*found : nullptr;
}

Talk& Service::TalkOf(const User& user, const Conversation& name) {
  if (name.type() == Single) {
    // Sorting the ids leads both sides to the same talk: a writing to b and b writing to a both
    // get the key "a\nb".
    auto [first, second] = std::minmax(user.Id(), Other(name.target()).Id());
    Talk& talk = talks_[{Single, name.line(), first + '\n' + second}];
    talk.name.set_line(name.line());
    talk.members[first];
    talk.members[second];
    return talk;
  }
  if (name.type() == Group) return GroupOf(user, name.target(), name.line());
  return Room(Channel, name.target(), name.line());
}

const Message& Service::Append(Talk& talk, const User& sender, MessagePayload payload) {
  Message& message = talk.messages.emplace_back();
  message.set_id(++lastId_);
  // The version is the place within this talk, so Head() is read after the message has been added;
  // the id above counts across talks.
  message.set_version(talk.Head());
  MessageData& data = *message.mutable_data();
  data.set_sender(sender.Id());
  data.set_senderversion(sender.info.version());
  data.set_senderextra(sender.info.msgextra());
  data.set_timestamp(talk.timestamp = Stamp());
  *data.mutable_payload() = std::move(payload);
  for (auto& [member, record] : talk.members) NotifyOf(talk, member);
  return message;
}

void Service::Append(Talk& talk, const User& sender, MessageContentType type, const google::protobuf::Message& record) {
  MessagePayload payload;
  payload.set_type(type);
  payload.set_flag(type == Recall ? NoPersist : Persist);
  payload.set_data(record.SerializeAsString());
  Append(talk, sender, payload);
}

// Once until he pulls: a client reads only so many frames a second.
void Service::NotifyOf(Talk& talk, const std::string& user) {
  // The order matters: someone offline returns before the exchange and so isn't marked as notified
  // without having got anything. For someone online, three messages in a row cause one notice,
  // until CSPullMessage clears the mark.
  if (!users_.at(user).online || std::exchange(talk.readers[user].notified, true)) return;
  SCNMessageReceived news;
  *news.mutable_conversation() = talk.NameFor(user);
  // Who is out learns it from the refusal of his next pull; where one is under way, only something newer has him pull again.
  news.set_current(talk.Head() + (talk.dismissed || !talk.members.contains(user)));
  Notify(user, news);
}

void Service::OfferMessages() {
  On<CSSendMessage>([this](User& user, const CSSendMessage& request) {
    const Conversation& name = request.conversation();
    MessageContentType type = request.payload().type();
    // The other types, such as Recall, are for the server itself to append.
    Require<SCError_Request_Error>(request.payload().has_type() &&
                                   (type == Text || type == Image || type == Voice || type == CustomStart));
    // Checked before TalkOf, which would create the talk even for a message that is then refused.
    Require<SCError_Black_In>(name.type() != Single || !Other(name.target()).blocked.contains(user.Id()));
    const Message& message = Append(TalkOf(user, name), user, request.payload());
    SCSendMessage reply;
    reply.set_id(message.id());
    reply.set_timestamp(message.data().timestamp());
    return reply;
  });
  On<CSPullMessage>([this](User& user, const CSPullMessage& request) {
    const Conversation& name = request.conversation();
    // Also for one who is refused: he may be let in again.
    if (auto room = talks_.find({name.type(), name.line(), name.target()}); room != talks_.end())
      room->second.readers[user.Id()].notified = false;
    Talk& talk = TalkOf(user, name);
    Talk::Reader& reader = talk.readers[user.Id()];
    // Keeps from at or below to in the range copied further down.
    Require<SCError_Database_Data_Mismatch>(request.current() <= talk.Head());
    // A single talk's key holds both ids, so the lookup by target above misses it and its mark is
    // cleared here.
    reader.notified = false;
    // With a head of 120, current 10, num 100 and nothing removed, from is 20 and to is 70:
    // messages 21 to 70 go out and more is set.
    int64_t from = std::max({request.current(), reader.removed, request.num() > 0 ? talk.Head() - request.num() : 0});
    int64_t to = std::min(from + Page, talk.Head());
    SCPullMessage reply;
    reply.mutable_messages()->Add(talk.messages.begin() + from, talk.messages.begin() + to);
    reply.set_more(to < talk.Head());
    return reply;
  });
  On<CSLoadMessage>([this](User& user, const CSLoadMessage& request) {
    Talk& talk = TalkOf(user, request.conversation());
    int64_t floor = talk.readers[user.Id()].removed;
    // Loads backwards from just before currentsequenceid. With a head of 100, 10 removed,
    // currentsequenceid 31 and count 5, to is 30 and from is 25, which gives messages 26 to 30.
    // The clamp needs floor to be no higher than the head, which holds because removed is only set
    // to a head.
    int64_t to = std::clamp(request.currentsequenceid(), floor + 1, talk.Head() + 1) - 1;
    int64_t from = std::max(to - std::clamp<int64_t>(request.count(), 0, Page), floor);
    SCLoadMessage reply;
    reply.mutable_messages()->Add(talk.messages.begin() + from, talk.messages.begin() + to);
    reply.set_more(from > floor);
    return reply;
  });
  On<CSMessageRecall>([this](User& user, const CSMessageRecall& request) {
    Talk& talk = TalkOf(user, request.conversation());
    Message* message = talk.Find(request.id());
    // A recalled message gets the flag Persist below, so a second recall of it is refused here.
    Require<SCError_Request_Error>(message && message->data().sender() == user.Id() &&
                                   message->data().payload().flag() == PersistCount);
    MessagePayload& payload = *message->mutable_data()->mutable_payload();
    RecalledMessagePayload was;
    was.set_operatorid(user.Id());
    // Swap moves the original payload into the record and leaves an empty one in the message to be
    // filled anew.
    was.mutable_payload()->Swap(&payload);
    payload.set_type(Recalled);
    payload.set_flag(Persist);
    payload.set_data(was.SerializeAsString());
    RecallMessagePayload command;
    command.set_operatorid(user.Id());
    command.set_messageid(request.id());
    // The message was changed in its old place, which those who have pulled past it don't load
    // again; the appended command tells them.
    Append(talk, user, Recall, command);
  });

  On<CSPullConversations>([this](User& user, const CSPullConversations& request) {
    // Sorts the talks by time, so a page holds the oldest of those asked for and a client can go
    // on from the last timestamp it got. A talk that the user removed stays out until it has a
    // newer message.
    std::map<int64_t, Talk*> byTime;
    for (auto& [key, talk] : talks_)
      if (talk.members.contains(user.Id()) && !talk.dismissed && talk.timestamp >= request.current() &&
          talk.Head() > talk.readers[user.Id()].removed)
        byTime[talk.timestamp] = &talk;
    SCPullConversations reply;
    for (auto& [timestamp, talk] : byTime)
      if (reply.datas_size() < Page) *reply.add_datas() = DataOf(*talk, user.Id());
    reply.set_more(std::ssize(byTime) > Page);
    return reply;
  });
  On<CSPullConversation>([this](User& user, const CSPullConversation& request) {
    SCPullConversation reply;
    *reply.mutable_data() = DataOf(TalkOf(user, request.conversation()), user.Id());
    return reply;
  });
  On<CSConversationSyncHead>([this](User& user, const CSConversationSyncHead& request) {
    Talk& talk = TalkOf(user, request.conversation());
    int64_t& read = talk.readers[user.Id()].read;
    // The mark moves forward only and stops at the head: from 5 with a head of 9, a request for 3
    // leaves 5 and one for 20 gives 9.
    read = std::clamp(request.head(), read, talk.Head());
  });
  On<CSConversationRemove>([this](User& user, const CSConversationRemove& request) {
    Talk& talk = TalkOf(user, request.conversation());
    Talk::Reader& reader = talk.readers[user.Id()];
    // Hides the messages from this reader alone: after a removal at head 12, his pulls start with
    // message 13 and his loads stop there.
    reader.read = reader.removed = talk.Head();
  });

  On<CSTranslateMsg>([](User&, const CSTranslateMsg& request) {
    SCTranslateMsg reply;
    reply.set_msgid(request.msgid());
    reply.set_targetlanguagetext(Translated(request.sourcelanguagetext(), request.targetlanguagecode()));
    return reply;
  });
}

void Service::OfferVotes() {
  On<CSMsgUpDownOp>([this](User& user, const CSMsgUpDownOp& request) {
    Talk& talk = TalkOf(user, request.conversation());
    // Comes before votes[], which would make an entry for an unknown message.
    Require<SCError_Request_Error>(talk.Find(request.msgid()));
    auto& votes = talk.votes[request.msgid()];
    // A user has one vote per message, and a new one replaces it. Up wins if both are set; neither
    // withdraws the vote.
    if (request.upop() > 0 || request.downop() > 0) votes[user.Id()] = request.upop() > 0 ? 1 : -1;
    else votes.erase(user.Id());
    SCMsgDownUpChg news;
    *news.add_chginfo() = Totals(request.msgid(), votes);
    for (auto& [member, record] : talk.members) {
      *news.mutable_conversation() = talk.NameFor(member);
      Notify(member, news);
    }
    return SCMsgUpDownOp();
  });
  On<CSPullUpDownInfo>([this](User& user, const CSPullUpDownInfo& request) {
    Talk& talk = TalkOf(user, request.conversation());
    SCPullUpDownUpInfo reply;
    *reply.mutable_conversation() = talk.NameFor(user.Id());
    // A message whose votes were all withdrawn keeps its entry and is reported with 0 and 0.
    for (auto& [id, votes] : talk.votes) *reply.add_chginfo() = Totals(id, votes);
    return reply;
  });
}

}  // namespace sample::chat
