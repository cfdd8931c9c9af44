/*
 * Builds a mail either from the service's listing, which gives the header alone, or from a table
 * row, which may also hold the fetched content. For a row, the payload is rebuilt from its columns
 * first and then decoded by MailContentCreator. Payload and Content are set together or both stay
 * null.
 */
#include "chat/contents/Mail.h"

#include "chat/proto/CloneableEx.h"
#include "chat/proto/ConversationText.h"
#include "data/chat/Statement.h"
#include "host/base/Text.h"

namespace Tessaly::IM::Mail {

Mail::Mail(const Proto::Mail& mail, Proto::MailBoxType boxType)
    : Id(mail.Id()), SeqId(mail.SeqId()), Unread(mail.Unread()), BoxType(boxType) {
  const Proto::MailData& data = *mail.Data();
  Sender = data.Sender();
  SenderVersion = data.SenderVersion();
  for (std::string_view extra : data.SenderExtraList()) SenderExtra.emplace_back(extra);
  Timestamp = data.Timestamp();
  Targets = HeldList(data.TargetsList());
  Title = data.Title();
  Type = data.Type();
}

// Columns 0 to 8 are the header, 9 tells whether the content was fetched, and 10 to 12 hold it.
// Unread has no column and keeps its default.
Mail::Mail(const Sqlite::Handle::Statement& stmt, Proto::MailBoxType boxType)
    : Id(stmt.Long(0)),
      SeqId(stmt.Long(1)),
      Sender(stmt.Text(2)),
      SenderVersion(stmt.Long(3)),
      Timestamp(stmt.Long(5)),
      Title(stmt.Text(7)),
      Type(Proto::MailContentType(stmt.Long(8))),
      BoxType(boxType) {
  const std::string extras = stmt.Text(4), targets = stmt.Text(6);
  for (std::string_view extra : host::Split(extras, ";")) SenderExtra.emplace_back(extra);
  for (size_t at = 0; at < targets.size(); ++at) Targets.push_back(Proto::Conversation::Mail::FromString(targets, at));
  int pulled = 9;
  // A mail whose content wasn't fetched ends here, with null Payload and Content.
  if (stmt.Long(pulled) != 1) return;
  Payload = Proto::MailPayload::Convert(stmt, pulled, Type);
  Content = MailContentCreator::Read(Payload);
}

}  // namespace Tessaly::IM::Mail

namespace Tessaly::IM {

// The column is stepped before each read, so the caller passes the one before the text: 9 reads
// 10, 11 and 12, and leaves the column at 12.
Proto::Held<Proto::MailPayload> Proto::MailPayload::Convert(const Sqlite::Handle::Statement& row, int& column,
                                                            MailContentType type) {
  Held<MailPayload> payload = New();
  payload->Type(type);
  payload->Searchable(row.Text(++column));
  payload->Content(row.Text(++column));
  payload->Data(ByteStringUtility::CopyFrom(row.Blob(++column)));
  return payload;
}

}  // namespace Tessaly::IM
