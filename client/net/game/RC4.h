#pragma once
// The stream cipher of the game connection: one object a connection, its key stream runs on from frame to frame.
#include <cstdint>
#include <memory>
#include <span>

struct rc4_key_st;

namespace VlkGame::Utils {

class RC4 {
 public:
  // At least one byte of key.
  explicit RC4(std::span<const uint8_t> key);
  ~RC4();
  // In place, from `start` up to `end`; an end below 0 is that of the data.
  void Crypt(std::span<uint8_t> data, int start = 0, int end = -1);

 private:
  std::unique_ptr<rc4_key_st> state_;
};

}  // namespace VlkGame::Utils
