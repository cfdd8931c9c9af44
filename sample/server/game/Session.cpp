/*
 * Speaks the client's wire format on one socket. `Start` sends a fresh key, then `ReadLength` and
 * `ReadRest` take turns: each frame is deciphered and handed to the world before the next is read.
 * Outgoing frames are not enciphered; they queue in `Write`, so that one write runs at a time.
 * Each pending operation holds a shared pointer to the session, which must therefore be owned by
 * one before `Start`.
 */
#include "sample/server/game/Session.h"

#include <numeric>
#include <random>

#include "sample/server/Mischief.h"

namespace sample {

namespace {

// This is the head of what clients send. The server's own has 6 bytes: length and id.
constexpr size_t HeadSize = 14;          // length, time, resource version, id
constexpr size_t MaxWaiting = 16 << 20;  // a client that reads no more is dropped

std::string MakeKey() {
  std::random_device random;
  std::string key(16, 0);
  for (char& byte : key) byte = char(random());
  return key;
}

// Highest byte first: 300 in four bytes is 0, 0, 1, 44.
std::string Big(size_t value, int bytes) {
  std::string text;
  while (bytes-- > 0) text += char(value >> (8 * bytes));
  return text;
}

}  // namespace

// The key must not be empty, as its length is a divisor. Sums wrap at 256 through `uint8_t`.
Cipher::Cipher(const std::string& key) {
  std::iota(state_.begin(), state_.end(), uint8_t(0));
  uint8_t j = 0;
  for (size_t i = 0; i < state_.size(); ++i) {
    j = uint8_t(j + state_[i] + uint8_t(key[i % key.size()]));
    std::swap(state_[i], state_[j]);
  }
}

// The state runs on from call to call, so every enciphered byte must pass through here once and in
// order. A skipped frame would garble all later ones.
void Cipher::Run(uint8_t* bytes, size_t count) {
  for (size_t n = 0; n < count; ++n) {
    j_ = uint8_t(j_ + state_[++i_]);
    std::swap(state_[i_], state_[j_]);
    bytes[n] ^= state_[uint8_t(state_[i_] + state_[j_])];
  }
}

Session::Session(asio::ip::tcp::socket socket, World& world)
    : socket_(std::move(socket)), world_(world), key_(MakeKey()), cipher_(key_) {}

void Session::Start() {
  asio::error_code ignored;
  socket_.set_option(asio::ip::tcp::no_delay(true), ignored);
  // The length counts its own four bytes: 20 for a key of 16.
  Write(Big(4 + key_.size(), 4) + key_);
  ReadLength();
}

void Session::Close() {
  asio::error_code ignored;
  socket_.close(ignored);
}

void Session::ReadLength() {
  asio::async_read(socket_, asio::buffer(frame_, 4), [self = shared_from_this()](asio::error_code error, size_t) {
    const auto& bytes = self->frame_;
    // The length itself comes in clear and includes these four bytes. A frame that is too short
    // for the head, or too long for the buffer, ends the connection.
    size_t length = size_t(bytes[0]) << 24 | size_t(bytes[1]) << 16 | size_t(bytes[2]) << 8 | bytes[3];
    if (error || length < HeadSize || length > bytes.size()) return self->Close();
    self->ReadRest(length);
  });
}

void Session::ReadRest(size_t length) {
  asio::async_read(
      socket_, asio::buffer(frame_.data() + 4, length - 4), [self = shared_from_this(), length](asio::error_code error, size_t) {
        if (error) return self->Close();
        auto& bytes = self->frame_;
        self->cipher_.Run(bytes.data() + 4, length - 4);
        // The body is a view into `frame_`, which the next read overwrites.
        if (!self->world_.Handle(*self, uint32_t(bytes[12] << 8 | bytes[13]), {bytes.data() + HeadSize, length - HeadSize}))
          self->Close();
        // The world may have closed the session while handling the message.
        if (self->Open()) self->ReadLength();
      });
}

void Session::Send(const google::protobuf::Message& message) {
  auto write = [this](const google::protobuf::Message& one) {
    std::string body = one.SerializeAsString();
    Write(Big(6 + body.size(), 4) + Big(IdOf(*one.GetDescriptor()), 2) + body);
  };
  if (!world_.mischief) return write(message);
  for (const auto& wrong : world_.mischief->Pass(message)) write(*wrong);
}

void Session::Write(std::string frame) {
  waiting_ += frame;
  // Counts only what waits behind the write under way.
  if (waiting_.size() > MaxWaiting) return Close();
  // If a write is under way, its handler picks up what waits.
  if (writing_.empty()) WriteNext();
}

void Session::WriteNext() {
  // `writing_` is empty here, so the swap also empties the queue. The buffer must stay untouched
  // until the write ends, which is why new frames go to `waiting_`.
  std::swap(writing_, waiting_);
  asio::async_write(socket_, asio::buffer(writing_), [self = shared_from_this()](asio::error_code error, size_t) {
    self->writing_.clear();
    if (error) self->Close();
    else if (!self->waiting_.empty()) self->WriteNext();
  });
}

}  // namespace sample
