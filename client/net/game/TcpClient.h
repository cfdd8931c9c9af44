#pragma once
// The socket of the game connection. One thread looks for the server, another cuts frames and hands them on;
// everything else, and every event, belongs to the main thread, where DealMessage runs each frame.
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "host/base/Action.h"

namespace VlkGame {

class PacketRecorder;

class TcpClient {
 public:
  TcpClient();
  ~TcpClient();

  // Waits until the server has accepted, `timeout` seconds at most; DealMessage then tells how it went. `isFix`: the
  // address was asked for elsewhere already, because the system's name service doesn't know the host.
  void Connect(const std::string& ip, int port, bool isFix, int timeout);
  // The same without waiting. Nothing is told of the connection while the attempt lasts.
  void BeginConnect(const std::string& ip, int port, bool isFix, int timeout);
  bool Connecting() const { return attempt_ != nullptr; }
  void StopConnecting();
  // The next DealMessage reports the loss, unless the close was the player's own wish (`isInitative`).
  void Close(bool isInitative);
  void DealMessage();
  // Enciphers the frame in place and sends it; false when there is no living connection.
  bool SendRaw(std::span<uint8_t> frame);

  // -1 while there is no connection.
  float ResponseTime() const { return connection_ && ready_ ? 0.f : -1.f; }
  VlkGame::PacketRecorder& PacketRecorder() { return *recorder_; }
  // The connection never pings by itself.
  bool CanPing() const { return false; }
  void CanPing(bool) {}

  // Big-endian, as in the head of a frame.
  static void SetBufferInt(std::span<uint8_t> buffer, int32_t value, int offset);
  static void SetBufferShort(std::span<uint8_t> buffer, int16_t value, int offset);

  Action<> OnConnect, OnConnectFailed, OnClose;

 private:
  struct Attempt;
  struct Connection;

  void EndConnect();
  void CheckConnect();

  std::unique_ptr<VlkGame::PacketRecorder> recorder_;  // outlives the connection, whose thread records
  std::unique_ptr<Attempt> attempt_;
  // Kept after a failed attempt as well: messages that wait are delivered only while there is one.
  std::unique_ptr<Connection> connection_;
  bool ready_ = false;          // the server accepted, and its loss has not been reported
  bool connectFailed_ = false;  // and not reported yet
  bool reported_ = false;       // OnConnect was raised for this connection
  std::optional<double> keyWait_;
};

}  // namespace VlkGame
