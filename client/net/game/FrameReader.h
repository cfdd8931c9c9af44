#pragma once
// Cuts what the game server sends into frames: a big-endian length that counts its own four bytes, then the payload.
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>

namespace VlkGame {

class FrameReader {
 public:
  static constexpr int32_t MaxPayload = 1'048'576;

  // Where the next bytes from the server go. Never empty: the largest frame fits.
  std::span<uint8_t> Free() { return {buffer_.get() + end_, Size - end_}; }

  // `count` bytes have arrived there: hands every payload that is now whole to `frame`, as a span that holds good
  // during the call. A length that no frame can have throws.
  template <class Frame>
  void Arrived(size_t count, Frame&& frame) {
    end_ += count;
    size_t at = 0;
    while (end_ - at >= 4) {
      size_t payload = size_t(Payload({buffer_.get() + at, end_ - at}));
      if (end_ - at - 4 < payload) break;
      frame(std::span<const uint8_t>(buffer_.get() + at + 4, payload));
      at += 4 + payload;
    }
    if (!at) return;
    std::memmove(buffer_.get(), buffer_.get() + at, end_ - at);
    end_ -= at;
  }

 private:
  static constexpr size_t Size = 4 + size_t(MaxPayload);

  static int32_t Payload(std::span<const uint8_t> frame);

  std::unique_ptr<uint8_t[]> buffer_{new uint8_t[Size]};
  size_t end_ = 0;
};

}  // namespace VlkGame
