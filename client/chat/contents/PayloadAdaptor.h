#pragma once
#include <optional>
#include <vector>

#include "chat/proto/ByteStringUtility.h"
#include "messages/chat/records.h"

namespace Tessaly::IM {

// Stands between a message's or a mail's payload and its content, which reads or writes the payload's `Data` here.
template <class Record>
class PayloadAdaptor {
 public:
  // For writing a new payload.
  PayloadAdaptor() : Payload(Record::New()) {}
  // For reading. `depth` counts the payloads that this one lies in.
  explicit PayloadAdaptor(Proto::Held<Record> payload, int depth = 0) : Payload(std::move(payload)), Depth(depth) {}

  std::span<const uint8_t> Input() const { return Proto::BytesOf(Payload->Data()); }
  std::vector<uint8_t>& Output() { return output_ ? *output_ : output_.emplace(); }
  // What was written becomes the payload's data; where Output was never asked for, that stays.
  void Flush() {
    if (output_) Payload->Data(Proto::ByteStringUtility::CopyFrom(*output_));
  }

  // The whole input as one record; CodecError where it is none.
  template <class Kind>
  Proto::Held<Kind> Read() const {
    Proto::Held<Kind> record = Kind::New();
    record->MergeFrom(Input());
    return record;
  }
  void Write(const Proto::MessageBase& record) { std::ranges::copy(record.Bytes(), std::back_inserter(Output())); }

  Proto::Held<Record> Payload;
  const int Depth = 0;

 private:
  std::optional<std::vector<uint8_t>> output_;
};

}  // namespace Tessaly::IM
