#pragma once
// One player: reads the client's frames and answers them. Everything runs on the server's one thread.
#include <array>
#include <asio.hpp>
#include <memory>
#include <string>

#include "sample/server/ServerLife.h"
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

class Session : public std::enable_shared_from_this<Session> {
 public:
  Session(asio::ip::tcp::socket socket, const World& world);

  void Start();
  bool Open() const { return socket_.is_open(); }
  // Tells of a change, if the player sees it.
  void Changed(const Thing& thing);

 private:
  void ReadLength();
  void ReadRest(size_t length);
  void Handle(int id, const uint8_t* body, size_t size);
  void AnswerView(const wire::SlgGame::Message::CSReqSimpleMapData& request);
  void AnswerObjects(const wire::SlgGame::Message::CSReqFullMapData& request);
  void Send(int id, const google::protobuf::Message& message);
  void Write(std::string frame);
  void WriteNext();
  void Close();

  asio::ip::tcp::socket socket_;
  const World& world_;
  const std::string key_;
  Cipher cipher_;
  View view_;
  std::array<uint8_t, 65'535> frame_;
  std::string waiting_, writing_;
};

inline double Now() { return ServerLife::Now(); }

}  // namespace sample
