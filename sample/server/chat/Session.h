#pragma once
// The side services' transport: frames of a length, a type and a payload; a greeting, then requests.
#include <asio.hpp>
#include <deque>
#include <memory>

#include "sample/server/chat/Service.h"

namespace sample::chat {

class Session;

struct Account {
  std::string token;
  std::string session;  // with which he may come back
  std::weak_ptr<Session> connection;
};
using Accounts = std::map<std::string, Account>;

// Twice as many hexadecimal digits that nobody can guess.
std::string RandomText(size_t bytes);

class Session : public std::enable_shared_from_this<Session> {
 public:
  Session(asio::ip::tcp::socket socket, Accounts& accounts, Service& service);
  void Read();

 private:
  enum class Type : char { Connect = 1, Reconnect, Disconnect, Establish, Heartbeat, Error, Data = 100, DataError };
  enum class Error : char { TokenMismatch, SessionError, Kickout = 3 };

  void OnFrame(Type type, std::string_view payload);
  void Greet(bool again, std::string_view payload);
  void Answer(std::string_view request);
  void Write(Type type, std::string_view payload);
  void Flush();
  void Refuse(Error error);
  void Leave();

  asio::ip::tcp::socket socket_;
  Accounts& accounts_;
  Service& service_;
  std::string user_;  // from the greeting until he leaves or is refused
  bool refused_ = false;
  std::string head_, payload_;
  std::deque<std::string> writes_;
  // A client that waited too long asks again under the same id.
  std::string lastRequest_, lastReply_;
  Type lastType_ = Type::Data;
};

}  // namespace sample::chat
