#pragma once
// For tests: chat messages in protobuf's text form.
//
//   Made<Conversation>("type: Group target: 'g'")        Shown(*conv) == "type: Group target: 'g'"
#include <google/protobuf/text_format.h>

#include "chat/proto/ByteStringUtility.h"
#include "messages/chat/MsgDef.h"
#include "protocol/worldmap/Peers.h"

namespace Tessaly::IM::Proto {

inline std::unique_ptr<google::protobuf::Message> PeerOf(const std::string& type) {
  static SlgGame::Message::Peers peers;
  return peers.New("Tessaly::IM::Proto::" + type);
}

inline std::string Encoded(const std::string& type, const std::string& fields) {
  auto peer = PeerOf(type);
  EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, peer.get())) << fields;
  return peer->SerializePartialAsString();
}

template <class T>
Held<T> Made(const std::string& fields) {
  Held<T> message = T::New();
  message->MergeFrom(BytesOf(Encoded(message->ClassName(), fields)));
  return message;
}

inline std::string Shown(const MessageBase& message) {
  auto peer = PeerOf(message.ClassName());
  std::vector<uint8_t> bytes = message.Bytes();
  peer->ParseFromArray(bytes.data(), int(bytes.size()));
  std::string text = peer->ShortDebugString();
  std::ranges::replace(text, '"', '\'');
  return text;
}

// The value of a bytes field that holds such a record.
inline std::string Inside(const std::string& type, const std::string& fields) {
  std::string text = "'";
  for (uint8_t byte : Encoded(type, fields)) text += {'\\', char('0' + byte / 64), char('0' + byte / 8 % 8), char('0' + byte % 8)};
  return text + "'";
}

}  // namespace Tessaly::IM::Proto
