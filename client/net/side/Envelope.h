#pragma once
// How every side service wraps what it sends and gets: the message's id in four big-endian bytes, then the message.
// `MsgParser`, `MsgDef` and `MessageBase` are those of the service's own messages.
#include "host/base/Format.h"
#include "protocol/worldmap/MessageBase.h"
#include "util/codecs/BitConverterEx.h"

namespace Tessaly::Net {

template <class MsgParser, class MsgDef, class MessageBase>
struct Envelope {
  static constexpr size_t IdSize = 4;

  static std::vector<uint8_t> Wrap(const MessageBase& message) {
    std::vector<uint8_t> body = message.Bytes();
    body.insert(body.begin(), IdSize, 0);
    Utils::BitConverterEx::CopyInt32InBigEndianOrder(int32_t(message.MessageID()), body);
    return body;
  }

  // `complain` gets one line where the bytes are damaged.
  static Envelope Open(std::span<const uint8_t> body, void (*complain)(const std::string&)) {
    int32_t id = 0;
    try {
      if (body.size() < IdSize) throw SlgGame::Message::CodecError("no room for an id");
      Utils::BitConverterEx::ToInt32InBigEndianOrder(id, body);
      return {MsgDef(id), MsgParser::Parse(MsgDef(id), body.subspan(IdSize))};
    } catch (const SlgGame::Message::CodecError& error) {
      complain(Format("message {0}: {1}", MsgDef(id), error.what()));
      return {.id = MsgDef(id), .damaged = true};
    }
  }

  MsgDef id{};
  SlgGame::Message::Held<MessageBase> message;  // none where it is damaged, or the id is unknown
  bool damaged = false;
};

}  // namespace Tessaly::Net
