/*
 * Binds message types to classes at compile time: type, persist flag and record are template
 * arguments, so most kinds need a single line. ContentOf answers Type and Flag, RecordContent and
 * FileContent add data that goes both ways, and ServiceContent and ServiceRecord can be read but
 * throw on Encode. Records travel in the payload's data, while a text or a file name sits in a
 * field of the payload itself. UnknownMessageContent stands outside this scheme and keeps the
 * whole payload.
 */
#pragma once
// The contents of messages, one class a type. Players write texts, images and voice; the rest comes from the service.
//
//   if (auto* text = dynamic_cast<const TextMessageContent*>(message.Content.get())) Show(text->Content);
#include "chat/contents/MessageContent.h"

namespace Tessaly::IM::Msg {

template <Proto::MessageContentType type, Proto::MessagePersistFlag flag>
struct ContentOf : MessageContent {
  // MessageContentCreator compares this with the wanted type. A new kind must also be added to the
  // list in Create, or its messages come out as UnknownMessageContent.
  static constexpr Proto::MessageContentType Kind = type;
  Proto::MessageContentType Type() const override { return type; }
  Proto::MessagePersistFlag Flag() const override { return flag; }
};

// The text lies in the payload's Searchable field; neither method here reads or writes the data
// bytes for it.
struct TextMessageContent : ContentOf<Proto::Text, Proto::PersistCount> {
  explicit TextMessageContent(std::string content = {}) : Content(std::move(content)) {}
  void Decode(MessagePayloadAdaptor& adaptor) override;
  void Encode(MessagePayloadAdaptor& adaptor) const override;

  std::string Content;
};

// What players say with a record of its own.
template <Proto::MessageContentType type, class Record>
struct RecordContent : ContentOf<type, Proto::PersistCount> {
  void Decode(MessagePayloadAdaptor& adaptor) override {
    MessageContent::Decode(adaptor);
    Payload = adaptor.Read<Record>();
  }
  void Encode(MessagePayloadAdaptor& adaptor) const override {
    // Without a record the adaptor's Output isn't asked for here, so an empty content can be
    // encoded without a null access.
    if (Payload) adaptor.Write(*Payload);
    MessageContent::Encode(adaptor);
  }

  // Null until Decode has run or a caller has set it, so check it before use.
  Proto::Held<Record> Payload;
};

// Adds a file name, kept in the payload's Content field beside the record in its data. Both
// overrides must call the RecordContent ones, or the record would be lost.
template <Proto::MessageContentType type, class Record>
struct FileContent : RecordContent<type, Record> {
  void Decode(MessagePayloadAdaptor& adaptor) override {
    RecordContent<type, Record>::Decode(adaptor);
    FileName = adaptor.Payload->Content();
  }
  void Encode(MessagePayloadAdaptor& adaptor) const override {
    adaptor.Payload->Content(FileName);
    RecordContent<type, Record>::Encode(adaptor);
  }

  std::string FileName;
};
struct ImageMessageContent : FileContent<Proto::Image, Proto::ImageMessagePayload> {};
struct VoiceMessageContent : FileContent<Proto::Voice, Proto::VoiceMessagePayload> {};

// What a message becomes when it is recalled; `Content` is what it was.
struct RecalledMessageContent : ContentOf<Proto::Recalled, Proto::Persist> {
  // Depth counts from 0, so eight recalled messages in one another (depths 0 to 7) decode and a
  // ninth throws CodecError.
  static constexpr int Deepest = 8;
  void Decode(MessagePayloadAdaptor& adaptor) override;
  // A content that only the service writes goes out as the payload that `Payload` holds of it.
  void Encode(MessagePayloadAdaptor& adaptor) const override;

  // Encode needs both this and Content, and throws std::logic_error if either is null.
  Proto::Held<Proto::RecalledMessagePayload> Payload;
  std::shared_ptr<MessageContent> Content;
};

// Of a type without a class, or with data that can't be read: it is kept and written as it came.
class UnknownMessageContent : public MessageContent {
 public:
  // Taken from the kept payload, not from a template argument, so it can differ from object to
  // object.
  Proto::MessageContentType Type() const override { return payload->Type(); }
  Proto::MessagePersistFlag Flag() const override { return payload->Flag(); }
  std::shared_ptr<MessageContent> Clone() const override;
  // Leaves MentionedType and the two lists of the base as they are; whatever the payload says of
  // them stays inside the copy.
  void Decode(MessagePayloadAdaptor& adaptor) override { payload = adaptor.Payload->Clone(); }
  // Puts another payload in the adaptor instead of filling the one there. Fields set on the old
  // one before this call are lost, and a caller must fetch adaptor.Payload afterwards.
  void Encode(MessagePayloadAdaptor& adaptor) const override { adaptor.Payload = payload->Clone(); }

  // Starts as an empty payload, not null, so Type, Flag and Clone work before Decode.
  Proto::Held<Proto::MessagePayload> payload = Proto::MessagePayload::New();
};

template <Proto::MessageContentType type, Proto::MessagePersistFlag flag = Proto::Persist>
struct ServiceContent : ContentOf<type, flag> {
  void Encode(MessagePayloadAdaptor&) const override {
    throw std::logic_error(std::string("only the service writes ") + NameOf(type));
  }
  // RecalledMessageContent asks this before it encodes its inner content, so it has to agree with
  // the throwing Encode above.
  bool Writable() const override { return false; }
};

// Overrides only Decode; the throwing Encode of ServiceContent stays in force.
template <Proto::MessageContentType type, class Record, Proto::MessagePersistFlag flag = Proto::Persist>
struct ServiceRecord : ServiceContent<type, flag> {
  void Decode(MessagePayloadAdaptor& adaptor) override {
    MessageContent::Decode(adaptor);
    Payload = adaptor.Read<Record>();
  }

  Proto::Held<Record> Payload;
};

// The command that recalls another message.
struct RecallMessageContent : ServiceRecord<Proto::Recall, Proto::RecallMessagePayload, Proto::NoPersist> {};

namespace GroupNotification {
struct GroupCreateNotificationMessageContent : ServiceRecord<Proto::GroupCreate, Proto::GroupCreateNotificationMessagePayload> {};
// Has no record of its own, so Decode is the plain one of MessageContent. The same goes for the
// other kinds built directly on ServiceContent.
struct GroupJoinNotificationMessageContent : ServiceContent<Proto::GroupJoin> {};
struct GroupAddMemberNotificationMessageContent
    : ServiceRecord<Proto::GroupAddMember, Proto::GroupAddMemberNotificationMessagePayload> {};
struct GroupQuitNotificationMessageContent : ServiceContent<Proto::GroupQuit> {};
struct GroupKickMemberNotificationMessageContent
    : ServiceRecord<Proto::GroupKickMember, Proto::GroupKickMemberNotificationMessagePayload> {};
struct GroupTransferNotificationMessageContent
    : ServiceRecord<Proto::GroupTransfer, Proto::GroupTransferNotificationMessagePayload> {};
struct GroupUpdateMemberNotificationMessageContent
    : ServiceRecord<Proto::GroupUpdateMember, Proto::GroupUpdateMemberNotificationMessagePayload> {};
struct GroupChangeNameNotificationMessageContent
    : ServiceRecord<Proto::GroupChangeName, Proto::GroupChangeNameNotificationMessagePayload> {};
struct GroupUpdateExtraNotificationMessageContent
    : ServiceRecord<Proto::GroupUpdateExtra, Proto::GroupUpdateExtraNotificationMessagePayload> {};
struct GroupRankChgMessageContent : ServiceRecord<Proto::GroupRankChg, Proto::GroupGroupRankChgNotificationMessagePayload> {};
struct CommonContentMessageContent : ServiceRecord<Proto::CommonContent, Proto::CommonContentMessagePayload> {};
struct ChatReportMessageContent : ServiceRecord<Proto::ChatReport, Proto::ChatReportNotificationMessagePayload> {};
}  // namespace GroupNotification

namespace ChannelNotification {
struct ChannelCreateNotificationMessageContent : ServiceContent<Proto::ChannelCreate> {};
}  // namespace ChannelNotification

namespace FriendNotification {
struct FriendAddNotificationMessageContent : ServiceContent<Proto::FriendAdd, Proto::PersistCount> {};
}  // namespace FriendNotification

}  // namespace Tessaly::IM::Msg
