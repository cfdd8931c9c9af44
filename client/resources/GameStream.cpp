/*
 * Decrypts a file in memory piece by piece as it is read. Initialize makes the cipher and then
 * calls back; before that, and after Close, reading throws. Read and the std::streambuf methods
 * all end in Decode, which works from the one position pos_ that Seek moves.
 */
#include "resources/GameStream.h"

#include <openssl/evp.h>

#include <array>
#include <stdexcept>

#include "host/base/Md5.h"

namespace SlgGame {

std::string GameStream::AES_KEY;
int64_t GameStream::KeyFactor = 0;

namespace {
constexpr int64_t kBlock = 16;
}

// ECB decrypts each block on its own, so reading can start at any of them. Padding is off, as
// OpenSSL would otherwise hold back the last block and expect padding in it.
struct GameStream::Cipher {
  explicit Cipher(const host::Md5Digest& key) {
    if (!context || !EVP_DecryptInit_ex(context.get(), EVP_aes_128_ecb(), nullptr, key.data(), nullptr)) throw std::bad_alloc();
    EVP_CIPHER_CTX_set_padding(context.get(), 0);
  }
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context{EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
  std::array<uint8_t, DECODE_BUFFER_SIZE> plain;
};

GameStream::GameStream(std::vector<uint8_t> buffer, Func<void, GameStream&> onReady)
    : buffer_(std::move(buffer)), onReady_(std::move(onReady)) {}
void GameStream::Refuse(const std::string& operation) { throw std::logic_error("GameStream." + operation + ": not supported"); }

// Stands here because Cipher is incomplete in the header.
GameStream::~GameStream() = default;

host::Routine GameStream::Initialize() {
  co_await host::Frames(4);  // who opens a file has enough to do in that frame
  if (closed_) co_return;
  // Every file has a key of its own, by its length.
  cipher_ = std::make_unique<Cipher>(host::Md5(AES_KEY + std::to_string(int64_t(uint64_t(Length()) * uint64_t(KeyFactor)))));
  if (onReady_) std::exchange(onReady_, nullptr)(*this);  // which may read all and destroy the stream
}

void GameStream::Close() {
  closed_ = true;
  cipher_.reset();
  buffer_ = std::vector<uint8_t>();
}

// Both limits are checked without adding first, so nothing can overflow. In a file of 100 bytes,
// -100 from the end gives 0 and -101 throws.
int64_t GameStream::Seek(int64_t offset, SeekOrigin origin) {
  int64_t from = origin == SeekOrigin::Begin ? 0 : origin == SeekOrigin::Current ? pos_ : Length();
  if (offset < -from || offset > INT64_MAX - from) throw std::out_of_range("GameStream: no such place");
  return pos_ = from + offset;
}

GameStream::pos_type GameStream::seekoff(off_type offset, std::ios::seekdir from, std::ios::openmode) {
  try {
    return Seek(offset, from == std::ios::beg ? SeekOrigin::Begin : from == std::ios::cur ? SeekOrigin::Current : SeekOrigin::End);
  } catch (const std::out_of_range&) {
    return -1;
  }
}

GameStream::int_type GameStream::uflow() {
  uint8_t byte;
  return Decode(&byte, 1) ? byte : traits_type::eof();
}

// Reads a byte and steps back, since no buffer is set up for the base class. At the end nothing
// was read, so there is no step back.
GameStream::int_type GameStream::underflow() {
  int_type next = uflow();
  if (next != traits_type::eof()) --pos_;
  return next;
}

int GameStream::Read(std::span<uint8_t> buffer, int offset, int count) {
  if (offset < 0 || count < 0 || size_t(offset) + size_t(count) > buffer.size()) throw std::out_of_range("GameStream: no room");
  return int(Decode(buffer.data() + offset, count));
}

int64_t GameStream::Decode(uint8_t* to, int64_t count) {
  if (!cipher_) throw std::logic_error("GameStream: not ready");
  // Behind the end the difference is negative, so `end` falls below `start` and 0 is returned.
  int64_t end = pos_ + std::min<int64_t>(Length() - pos_, count), start = pos_;
  if (end <= start) return 0;
  int64_t encrypted = Length() / kBlock * kBlock;
  while (pos_ < std::min(end, encrypted)) {
    // Example: 40 bytes, place 20, 20 wanted. The encrypted part ends at 32, so the block from 16
    // is decrypted, its last 12 bytes are copied, and the 8 plain ones follow after the loop.
    int64_t from = pos_ / kBlock * kBlock;
    int64_t size =
        std::min<int64_t>({(end - from + kBlock - 1) / kBlock * kBlock, int64_t(cipher_->plain.size()), encrypted - from});
    int done = 0;
    EVP_DecryptUpdate(cipher_->context.get(), cipher_->plain.data(), &done, buffer_.data() + from, int(size));
    int64_t until = std::min(end, from + size);
    to = std::copy(cipher_->plain.begin() + (pos_ - from), cipher_->plain.begin() + (until - from), to);
    pos_ = until;
  }
  std::copy(buffer_.begin() + pos_, buffer_.begin() + end, to);
  pos_ = end;
  return end - start;
}

}  // namespace SlgGame
