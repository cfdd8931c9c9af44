#pragma once
// What a message says, made from its payload or written into one. The kinds are in MessageKinds.h.
#include <memory>
#include <string>
#include <vector>

#include "chat/contents/PayloadAdaptor.h"

namespace Tessaly::IM::Msg {

using MessagePayloadAdaptor = PayloadAdaptor<Proto::MessagePayload>;

class MessageContent {
 public:
  virtual ~MessageContent() = default;

  // Shares nothing with this one. Goes through Encode.
  virtual std::shared_ptr<MessageContent> Clone() const;
  virtual Proto::MessageContentType Type() const = 0;
  virtual Proto::MessagePersistFlag Flag() const = 0;
  // CodecError for data that isn't of the kind.
  virtual void Decode(MessagePayloadAdaptor& adaptor);
  // std::logic_error for the kinds that only the service writes.
  virtual void Encode(MessagePayloadAdaptor& adaptor) const;
  virtual bool Writable() const { return true; }

  Proto::Held<Proto::MessagePayload> Encoded() const;

  Proto::MessageMentionedType MentionedType = Proto::None;
  std::vector<std::string> MentionedTargets;
  std::vector<Proto::Held<Proto::ImEntry>> KvDatasList;
};

struct MessageContentCreator {
  // An empty one; UnknownMessageContent for a type without a class.
  static std::shared_ptr<MessageContent> Create(Proto::MessageContentType type);
  // Of the payload's type, and decoded from it.
  static std::shared_ptr<MessageContent> Read(const Proto::Held<Proto::MessagePayload>& payload, int depth = 0);
};

}  // namespace Tessaly::IM::Msg
