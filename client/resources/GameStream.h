#pragma once
#include <cstdint>
#include <ios>
#include <memory>
#include <span>
#include <streambuf>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/objects/Routine.h"

namespace SlgGame {

// Reads an encrypted file as if it were plain, without a plain copy of it. Its whole blocks of 16 bytes are encrypted with
// AES, the rest at the end is as it was. One reader at a time: through Read, or `std::istream in(&stream)`.
class GameStream : public std::streambuf {
 public:
  enum class SeekOrigin { Begin, Current, End };

  // Shared with whoever makes such files; settings of the deployment.
  static std::string AES_KEY;
  static int64_t KeyFactor;

  explicit GameStream(std::vector<uint8_t> buffer, Func<void, GameStream&> onReady = {});
  ~GameStream() override;
  // To be started as a routine, which the stream must outlive; it calls back when there is something to read.
  host::Routine Initialize();
  void Close();  // lets go of the file; who still waits for it isn't called any more

  static constexpr int DECODE_BUFFER_SIZE = 1024;
  bool CanRead() const { return true; }
  bool CanSeek() const { return true; }
  bool CanWrite() const { return false; }

  int64_t Length() const { return int64_t(buffer_.size()); }
  int64_t Position() const { return pos_; }
  void Position(int64_t position) { Seek(position, SeekOrigin::Begin); }
  // Throws for a place before the start. Behind the end there is nothing to read.
  int64_t Seek(int64_t offset, SeekOrigin origin);
  // Returns how many bytes came; 0 at the end.
  int Read(std::span<uint8_t> buffer, int offset, int count);
  // It can only be read: these throw std::logic_error.
  void Write(std::span<const uint8_t>, int offset, int count) { Refuse("Write"); }
  void SetLength(int64_t) { Refuse("SetLength"); }
  void Flush() { Refuse("Flush"); }

 protected:
  int_type underflow() override;
  int_type uflow() override;
  std::streamsize xsgetn(char* to, std::streamsize count) override { return Decode(reinterpret_cast<uint8_t*>(to), count); }
  pos_type seekoff(off_type offset, std::ios::seekdir from, std::ios::openmode) override;
  pos_type seekpos(pos_type position, std::ios::openmode mode) override { return seekoff(position, std::ios::beg, mode); }

 private:
  struct Cipher;
  [[noreturn]] static void Refuse(const std::string& operation);
  int64_t Decode(uint8_t* to, int64_t count);
  std::vector<uint8_t> buffer_;
  Func<void, GameStream&> onReady_;
  std::unique_ptr<Cipher> cipher_;
  int64_t pos_ = 0;
  bool closed_ = false;
};

}  // namespace SlgGame
