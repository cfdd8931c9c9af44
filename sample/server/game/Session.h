#pragma once
// One connection: reads the client's frames and hands them to the world. Everything runs on the server's one thread.
#include <array>
#include <asio.hpp>
#include <memory>
#include <string>

#include "sample/server/game/World.h"

namespace sample {

// RC4, with which clients encipher what they send.
class Cipher {
 public:
  explicit Cipher(const std::string& key);
  void Run(uint8_t* bytes, size_t count);

 private:
  std::array<uint8_t, 256> state_;
  uint8_t i_ = 0, j_ = 0;
};

class Session : public Viewer, public std::enable_shared_from_this<Session> {
 public:
  Session(asio::ip::tcp::socket socket, World& world);

  void Start();
  bool Open() const override { return socket_.is_open(); }
  void Close() override;
  void Send(const google::protobuf::Message& message) override;

 private:
  void ReadLength();
  void ReadRest(size_t length);
  void Write(std::string frame);
  void WriteNext();

  asio::ip::tcp::socket socket_;
  World& world_;
  const std::string key_;
  Cipher cipher_;
  std::array<uint8_t, 65'535> frame_;
  std::string waiting_, writing_;
};

}  // namespace sample
