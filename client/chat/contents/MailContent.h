#pragma once
// What a mail says, made from its payload or written into one.
#include <memory>
#include <string>
#include <vector>

#include "chat/contents/PayloadAdaptor.h"

namespace Tessaly::IM::Mail {

using MailPayloadAdaptor = PayloadAdaptor<Proto::MailPayload>;

class MailContent {
 public:
  virtual ~MailContent() = default;

  // Shares nothing with this one. Goes through Encode.
  virtual std::shared_ptr<MailContent> Clone() const;
  virtual Proto::MailContentType Type() const = 0;
  // CodecError for data that isn't of the kind.
  virtual void Decode(MailPayloadAdaptor& adaptor) {}
  virtual void Encode(MailPayloadAdaptor& adaptor) const;

  Proto::Held<Proto::MailPayload> Encoded() const;
};

struct TextMailContent : MailContent {
  explicit TextMailContent(std::string content = {}) : Content(std::move(content)) {}
  Proto::MailContentType Type() const override { return Proto::MailText; }
  void Decode(MailPayloadAdaptor& adaptor) override { Content = adaptor.Payload->Searchable(); }
  void Encode(MailPayloadAdaptor& adaptor) const override;

  std::string Content;
};

// Of a type without a class, or with data that can't be read: it is kept and written as it came.
struct UnknownMailContent : MailContent {
  Proto::MailContentType Type() const override { return payload->Type(); }
  void Decode(MailPayloadAdaptor& adaptor) override { payload = adaptor.Payload->Clone(); }
  void Encode(MailPayloadAdaptor& adaptor) const override { adaptor.Payload = payload->Clone(); }

  Proto::Held<Proto::MailPayload> payload = Proto::MailPayload::New();
};

struct MailContentCreator {
  // An empty one.
  static std::shared_ptr<MailContent> Create(Proto::MailContentType type);
  // Of the payload's type, and decoded from it; an unknown one, and a line in the log, where its data is damaged.
  static std::shared_ptr<MailContent> Read(const Proto::Held<Proto::MailPayload>& payload);
};

struct MailSendStruct {
  MailSendStruct Clone() const { return {Title, Content->Clone(), ExtraList}; }

  std::string Title;
  std::shared_ptr<MailContent> Content;
  std::vector<std::string> ExtraList;
};

}  // namespace Tessaly::IM::Mail

namespace Tessaly::IM::Msg {

// Recalls the mail that it names. Only the service writes it: Encode throws std::logic_error.
struct RecallMailContent : IM::Mail::MailContent {
  Proto::MailContentType Type() const override { return Proto::MailRecall; }
  void Decode(IM::Mail::MailPayloadAdaptor& adaptor) override { Payload = adaptor.Read<Proto::RecallMailPayload>(); }
  void Encode(IM::Mail::MailPayloadAdaptor&) const override { throw std::logic_error("only the service writes MailRecall"); }

  Proto::Held<Proto::RecallMailPayload> Payload;
};

}  // namespace Tessaly::IM::Msg
