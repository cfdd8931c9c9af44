#include "net/game/FrameReader.h"

#include <stdexcept>

#include "host/base/Format.h"

namespace VlkGame {

int32_t FrameReader::Payload(std::span<const uint8_t> frame) {
  int64_t length = int32_t(uint32_t(frame[0]) << 24 | uint32_t(frame[1]) << 16 | uint32_t(frame[2]) << 8 | frame[3]);
  int64_t payload = length - 4;
  if (payload <= 0) throw std::runtime_error(Format("Too Short package length! lastMsgLength={0}", payload));
  if (payload > MaxPayload) {
    // The id says whose frame it is, where it has come along already.
    int id = frame.size() < 6 ? -1 : frame[4] << 8 | frame[5];
    throw std::runtime_error(Format("Too long package length! lastMsgLength={0} msgid = {1}", payload, id));
  }
  return int32_t(payload);
}

}  // namespace VlkGame
