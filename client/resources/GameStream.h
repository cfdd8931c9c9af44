#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "host/base/Action.h"

namespace SlgGame {

// Reads an encrypted file as if it were plain, without a plain copy of it. Its whole blocks of 16 bytes are encrypted with
// AES, the rest at the end is as it was. One reader at a time.
class GameStream {
 public:
  enum class SeekOrigin { Begin, Current, End };

  // Shared with whoever makes such files; settings of the deployment.
  static std::string AES_KEY;
  static int64_t KeyFactor;

  explicit GameStream(std::vector<uint8_t> buffer, Func<void, GameStream&> onReady = {});
  ~GameStream();
  // Before the first read.
  void Initialize();

  int64_t Length() const { return int64_t(buffer_.size()); }
  int64_t Position() const { return pos_; }
  void Position(int64_t position) { Seek(position, SeekOrigin::Begin); }
  // Throws for a place before the start. Behind the end there is nothing to read.
  int64_t Seek(int64_t offset, SeekOrigin origin);
  // Returns how many bytes came; 0 at the end.
  int Read(uint8_t* to, int count);

 private:
  struct Cipher;
  std::vector<uint8_t> buffer_;
  Func<void, GameStream&> onReady_;
  std::unique_ptr<Cipher> cipher_;
  int64_t pos_ = 0;
};

}  // namespace SlgGame
