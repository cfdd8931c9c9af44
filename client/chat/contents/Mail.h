#pragma once
#include "chat/contents/MailContent.h"

namespace Tessaly::IM::Mail {

// A mail's header, and its content where that has been fetched.
struct Mail {
  Mail() = default;
  // As the service listed it; it must have its data.
  Mail(const Proto::Mail& mail, Proto::MailBoxType boxType);
  // From a row of a mail table with every column but the box.
  Mail(const Sqlite::Handle::Statement& stmt, Proto::MailBoxType boxType);

  int64_t Id = 0, SeqId = 0;
  std::string Sender;
  int64_t SenderVersion = 0;
  std::vector<std::string> SenderExtra;
  int64_t Timestamp = 0;
  std::vector<Proto::Held<Proto::Conversation>> Targets;
  bool Unread = false;  // not stored
  std::string Title;
  Proto::MailContentType Type = Proto::MailText;
  Proto::Held<Proto::MailPayload> Payload;
  std::shared_ptr<MailContent> Content;
  Proto::MailBoxType BoxType = Proto::RECEIVE;
};

}  // namespace Tessaly::IM::Mail
