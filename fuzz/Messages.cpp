#include "messages/all.h"

using SlgGame::Message::CodecError;
using SlgGame::Message::Held;
using SlgGame::Message::MessageBase;

namespace {
template <class T>
Held<MessageBase> New() {
  return T::New();
}
Held<MessageBase> (*const kinds[])() = {
#define KIND(space, name) &New<::space::name>,
    EVERY_MESSAGE(KIND)
#undef KIND
};
}  // namespace

// Two bytes choose the class, the rest is its body. What was read, damaged or not, is written in the same way for ever.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 2) return 0;
  auto make = kinds[(data[0] | data[1] << 8) % std::size(kinds)];
  Held<MessageBase> message = make(), again = make();
  try {
    message->MergeFrom({data + 2, size - 2});
  } catch (const CodecError&) {
  }
  if (!message->IsInitialized()) return 0;
  std::vector<uint8_t> written = message->Bytes();
  again->MergeFrom(written);
  if (again->Bytes() != written) std::abort();
  return 0;
}
