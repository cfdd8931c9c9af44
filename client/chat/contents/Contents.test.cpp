/*
 * Checks how message and mail payloads become content objects and go back into payloads, and how a
 * message's state follows from its sender, its mentions and its read flag. The payloads are
 * written as text, made into records, read through the constructors or creators, and compared as
 * text again. Damaged data must end as unknown content that still holds the whole payload. Kinds
 * that only the service writes must refuse to be cloned, since cloning encodes.
 */
#include "chat/contents/Mail.h"
#include "chat/contents/Message.h"
#include "chat/contents/MessageKinds.h"
#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Written.h"

namespace Tessaly::IM::Msg {
namespace {

using namespace GroupNotification;
using Proto::Inside;
using Proto::Made;
using Proto::Shown;

// The reader is 'me' throughout, so a sender of 'me' makes the message the user's own. The id 7 is
// what the test of the log looks for.
Message From(const std::string& sender, const std::string& payload, bool read = false) {
  return {*Made<Proto::Message>("id: 7 data { sender: '" + sender + "' payload {" + payload + "} }"), nullptr, "me", read};
}

// The cast is to a reference, so content of another class throws std::bad_cast and fails the test
// instead of giving a null pointer.
template <class Kind>
const Kind& As(const std::shared_ptr<MessageContent>& content) {
  return dynamic_cast<const Kind&>(*content);
}

// Wraps a payload in one more level of recall. The result is a payload text itself, so it can be
// wrapped again or have fields added to its end.
std::string RecalledOf(const std::string& payload) {
  return "type: Recalled data: " + Inside("RecalledMessagePayload", "payload {" + payload + "}");
}

TEST(MessageContent, OfEachTypeHasItsFlagAndItsAuthor) {
  const struct {
    std::vector<int> types;
    Proto::MessagePersistFlag flag;
    bool players;
  } cases[] = {
      {{1, 2, 3}, Proto::PersistCount, true},
      {{4}, Proto::NoPersist, false},
      {{100, 101, 102, 103, 104, 105, 106, 107, 108, 109, 120, 200, 400}, Proto::Persist, false},
      {{301}, Proto::PersistCount, false},
  };
  // Create gives empty content, so the types and flags checked here come from the classes and not
  // from a payload.
  for (auto& [types, flag, players] : cases)
    for (int type : types) {
      auto content = MessageContentCreator::Create(Proto::MessageContentType(type));
      EXPECT_EQ(content->Type(), type);
      EXPECT_EQ(content->Flag(), flag) << type;
      // Clone encodes and reads back, so it works just for the kinds that a user may write; for
      // the others Encode throws std::logic_error.
      if (players) EXPECT_EQ(content->Clone()->Type(), type);
      else EXPECT_THROW(content->Clone(), std::logic_error) << type;
    }
}

// Each payload is decoded and encoded twice, once by Clone and once by Encoded, so a field that
// either direction drops shows up as a difference. Known kinds write their own flag, not the one
// they read, which is why the texts must name the flag that belongs to the kind.
TEST(MessageContent, IsWrittenAsItWasRead) {
  for (std::string payload : std::initializer_list<std::string>{
           "type: Text flag: PersistCount searchable: 'hi' mentionedType: Part mentionedTargets: 'a' kvDatas { key: 'k' val: 'v' }",
           "type: Image flag: PersistCount content: 'a.png' mentionedType: None data: " +
               Inside("ImageMessagePayload", "width: 100"),
           "type: Voice flag: PersistCount content: 'a.mp3' mentionedType: All data: " +
               Inside("VoiceMessagePayload", "duration: 3"),
           "type: GroupAlncLabel flag: Persist data: 'any'",
           "type: CustomStart flag: NoPersist searchable: 'x' mentionedTargets: 'a'",
           RecalledOf("type: GroupJoin flag: Persist") + " flag: Persist mentionedType: None",
       })
    EXPECT_EQ(Shown(*From("you", payload).Content->Clone()->Encoded()), Shown(*Made<Proto::MessagePayload>(payload)));

  // A notification is only read here and not cloned, so its decoded payload is checked directly.
  Message kicked =
      From("you", "type: GroupKickMember data: " + Inside("GroupKickMemberNotificationMessagePayload", "memberIds: 'b'"));
  EXPECT_EQ(As<GroupKickMemberNotificationMessageContent>(kicked.Content).Payload->MemberIdsList()[0], "b");
  // Content that was never decoded must have a payload record after cloning too.
  EXPECT_TRUE(As<ImageMessageContent>(ImageMessageContent().Clone()).Payload);
}

// The cases set the order of the rules: an own message is Sent whatever it mentions, a read one is
// Readed, and only then do mentions count. Targets matter for Part alone, so None with 'me' stays
// Unread. The CustomStart case stays Unread because the state comes from the decoded content, not
// from the raw payload.
TEST(Message, IsUnreadByWhomItMentions) {
  using enum MessageState;
  const struct {
    const char *sender, *payload;
    bool read;
    MessageState state;
  } cases[] = {
      {"you", "mentionedType: Part mentionedTargets: 'other'", false, Unread},
      {"you", "mentionedType: Part mentionedTargets: 'me'", false, Mentioned},
      {"you", "mentionedType: None mentionedTargets: 'me'", false, Unread},
      {"you", "mentionedType: All", false, MentionedAll},
      {"you", "mentionedType: All type: CustomStart", false, Unread},
      {"you", "mentionedType: All", true, Readed},
      {"me", "mentionedType: All", false, Sent},
  };
  for (auto [sender, payload, read, state] : cases) {
    Message msg = From(sender, payload, read);
    EXPECT_EQ(msg.State, state) << payload;
    EXPECT_EQ(msg.Direction == MessageDirection::Send, state == Sent);
  }
}

TEST(Message, KeepsWhatItWasWhenRecalled) {
  // The message mentions 'me' and was not read, yet its placeholder must be Readed, so that a
  // recalled message no longer calls for attention.
  Message text(From("you", "searchable: 'oops' mentionedType: Part mentionedTargets: 'me'"), "admin");
  EXPECT_EQ(text.State, MessageState::Readed);
  // Reading the payload anew, instead of using text.Content, proves that operator and original
  // text survive encoding.
  auto read = MessageContentCreator::Read(text.Payload);
  EXPECT_EQ(As<RecalledMessageContent>(read).Payload->OperatorId(), "admin");
  EXPECT_EQ(As<TextMessageContent>(As<RecalledMessageContent>(read).Content).Content, "oops");
  // The mention belongs to the inner content; the placeholder itself mentions nobody.
  EXPECT_THAT(read->MentionedTargets, testing::IsEmpty());

  Message notice(From("me", "type: GroupChangeName data: " + Inside("GroupChangeNameNotificationMessagePayload", "name: 'N'")),
                 "admin");
  EXPECT_EQ(notice.State, MessageState::Sent);
  read = MessageContentCreator::Read(notice.Payload);
  // The recall copies the original's payload and doesn't encode its content, so a notification can
  // be wrapped as well.
  EXPECT_EQ(As<GroupChangeNameNotificationMessageContent>(As<RecalledMessageContent>(read).Content).Payload->Name(), "N");
}

TEST(Message, WithADamagedPayloadIsUnknown) {
  std::string eight = "searchable: 'secret'";
  // Eight levels of recall are the most that can be read: this text must pass, and the same text
  // wrapped once more is among the damaged ones below.
  for (int i = 0; i < 8; ++i) eight = RecalledOf(eight);
  // Had the reading failed, the content would be unknown and the cast in As would throw.
  EXPECT_NO_THROW(As<RecalledMessageContent>(From("you", eight).Content));

  for (std::string payload :
       std::initializer_list<std::string>{"type: Image searchable: 'secret' data: '\\377'", "type: Recalled", RecalledOf(eight)}) {
    // Made anew for each payload, so that exactly one logged line is expected each time. It must
    // name the message but not quote its text.
    LoggedErrors errors;
    EXPECT_EQ(Shown(*As<UnknownMessageContent>(From("you", payload).Content->Clone()).payload),
              Shown(*Made<Proto::MessagePayload>(payload)));
    EXPECT_THAT(errors.Take(), ElementsAre(AllOf(testing::HasSubstr("message 7"), Not(testing::HasSubstr("secret")))));
  }
}

TEST(MailContent, IsOfItsType) {
  auto read = [](const std::string& payload) { return Mail::MailContentCreator::Read(Made<Proto::MailPayload>(payload)); };
  // The second type has no class of its own and so passes through UnknownMailContent, which must
  // keep content and data untouched.
  for (const char* payload : {"type: MailText searchable: 'hi'", "type: MailCustomStart content: 'c' data: 'd'"})
    EXPECT_EQ(Shown(*Mail::MailSendStruct{"title", read(payload)}.Clone().Content->Encoded()), payload);

  auto recall = read("type: MailRecall data: " + Inside("RecallMailPayload", "id: 42"));
  EXPECT_EQ(dynamic_cast<RecallMailContent&>(*recall).Payload->Id(), 42);
  EXPECT_THROW(recall->Clone(), std::logic_error);
  // Unlike a message payload, a damaged mail payload is caught within Read, so the caller gets
  // unknown content and no exception.
  EXPECT_TRUE(std::dynamic_pointer_cast<Mail::UnknownMailContent>(read("type: MailRecall data: '\\377'")));
}

}  // namespace
}  // namespace Tessaly::IM::Msg
