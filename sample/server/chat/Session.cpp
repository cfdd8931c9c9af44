/*
 * Carries one client's frames between its socket and the Service. Read takes a head and then a
 * payload, passes them to OnFrame and starts again; until a greeting has named the user, nothing
 * else is accepted. Answer writes the reply first and then hands the waiting notifications to the
 * sessions of their users, found through the shared accounts. Pending handlers hold the session by
 * shared_from_this, so it must be owned by a shared_ptr before Read is called.
 */
#include "sample/server/chat/Session.h"

#include <random>

#include "sample/server/Mischief.h"
#include "sample/server/ServerLife.h"

namespace sample::chat {
namespace {

constexpr int32_t ChatService = 0, MaxPayload = 2 << 20;

std::string Time() { return Big(int64_t(ServerLife::Now() * 1000), 8); }

// Takes a text behind its length from the front; an empty one where there is none.
std::string TakeText(std::string_view& bytes) {
  // The cast turns a negative length into a huge one, which the next check rejects. That check
  // tests for 4 bytes first, or the subtraction would wrap around.
  size_t size = uint32_t(Number(bytes));
  if (bytes.size() < 4 || size > bytes.size() - 4) {
    bytes = {};
    return "";
  }
  std::string text(bytes.substr(4, size));
  bytes.remove_prefix(4 + size);
  return text;
}

// With a seed in CHAT_MISCHIEF the server's messages go wrong.
Mischief* TheMischief() {
  static const char* seed = std::getenv("CHAT_MISCHIEF");
  if (!seed) return nullptr;
  static Mischief mischief(unsigned(std::atoi(seed)), {SCLogin::descriptor(), SCPullMessage::descriptor(), SCMailPull::descriptor(),
                                                       SCPullUser::descriptor(), SCError_Server_Error::descriptor()});
  return &mischief;
}

std::vector<std::string> AsSent(const std::string& body) {
  const auto message = TheMischief() ? TheMischief()->New(uint32_t(Number(body))) : nullptr;
  if (!message || !message->ParseFromString(body.substr(4))) return {body};
  std::vector<std::string> bodies;
  for (const auto& wrong : TheMischief()->Pass(*message)) bodies.push_back(Body(*wrong));
  return bodies;
}

}  // namespace

std::string RandomText(size_t bytes) {
  std::random_device source;
  std::string text(2 * bytes, 0);
  for (char& digit : text) digit = "0123456789abcdef"[source() % 16];
  return text;
}

// The head is 4 bytes of length and 1 of type; async_read fills exactly the size of head_, so it
// must stay 5.
Session::Session(asio::ip::tcp::socket socket, Accounts& accounts, Service& service)
    : socket_(std::move(socket)), accounts_(accounts), service_(service), head_(5, 0) {
  asio::error_code unseen;
  socket_.set_option(asio::ip::tcp::no_delay(true), unseen);
}

void Session::Read() {
  asio::async_read(socket_, asio::buffer(head_), [this, self = shared_from_this()](asio::error_code error, size_t) {
    int32_t size = Number(head_);
    if (error || size < 0 || size > MaxPayload || Type(head_[4]) == Type::Disconnect) return Leave();
    payload_.resize(size_t(size));
    asio::async_read(socket_, asio::buffer(payload_), [this, self](asio::error_code error, size_t) {
      if (error) return Leave();
      // After a refusal, frames are still read but dropped, which keeps the session until the
      // client closes.
      if (!refused_) OnFrame(Type(head_[4]), payload_);
      Read();
    });
  });
}

void Session::OnFrame(Type type, std::string_view payload) {
  if (user_.empty() && (type == Type::Connect || type == Type::Reconnect)) return Greet(type == Type::Reconnect, payload);
  if (user_.empty()) return Refuse(Error::SessionError);
  if (type == Type::Heartbeat) Write(Type::Heartbeat, Time());
  if (type == Type::Data && payload.size() >= 8) Answer(payload);
}

void Session::Greet(bool again, std::string_view payload) {
  auto found = accounts_.find(TakeText(payload));
  std::string proof = again ? std::string(payload) : TakeText(payload);
  // An account that hasn't connected yet has an empty session, which an empty proof would match.
  if (found == accounts_.end() || proof.empty() || proof != (again ? found->second.session : found->second.token))
    return Refuse(again ? Error::SessionError : Error::TokenMismatch);

  auto& [user, account] = *found;
  // The older session goes first, because its Leave resets account.connection and would otherwise
  // wipe out the new one.
  if (auto older = account.connection.lock()) older->Refuse(Error::Kickout);
  user_ = user;
  account.connection = weak_from_this();
  if (!again) account.session = RandomText(16);
  Write(Type::Establish, account.session);
}

void Session::Answer(std::string_view request) {
  std::string_view idAndService = request.substr(0, 8);
  // A repeated id skips Handle and gets the stored reply again, with a fresh time.
  if (idAndService != lastRequest_) {
    bool ours = Number(request.substr(4)) == ChatService;
    auto [refused, body] = service_.Handle(user_, ours ? request.substr(8) : "");
    lastRequest_ = idAndService;
    lastReply_ = body;
    lastType_ = refused ? Type::DataError : Type::Data;
  }
  for (const std::string& body : AsSent(lastReply_)) Write(lastType_, lastRequest_ + Time() + body);
  // A notification for someone without a connection is dropped. The id -1 marks a frame that
  // answers no request.
  for (auto& [user, body] : service_.TakeNotifications())
    if (auto session = accounts_.at(user).connection.lock())
      for (const std::string& news : AsSent(body)) session->Write(Type::Data, Big(-1) + Big(ChatService) + news);
  if (Mischief* mischief = TheMischief()) Write(Type::Data, Big(-1) + Big(ChatService) + Body(*mischief->MakeUp()));
}

void Session::Write(Type type, std::string_view payload) {
  writes_.push_back(Big(std::ssize(payload)) + char(type) + std::string(payload));
  // More than one entry means that a write is under way, and its handler will go on with the rest.
  if (writes_.size() == 1) Flush();
}

void Session::Flush() {
  // The buffer only refers to the text, so the entry stays in the queue until it is written;
  // push_back on a deque doesn't move it.
  asio::async_write(socket_, asio::buffer(writes_.front()), [this, self = shared_from_this()](asio::error_code error, size_t) {
    writes_.pop_front();
    if (error) writes_.clear();
    if (!writes_.empty()) Flush();
  });
}

// The client closes once it has read why.
void Session::Refuse(Error error) {
  Write(Type::Error, std::string(1, char(error)));
  refused_ = true;
  Leave();
}

// May run twice, on a refusal and again when the connection ends; the emptied user_ makes the
// second call do nothing.
void Session::Leave() {
  if (user_.empty()) return;
  service_.Gone(user_);
  accounts_.at(std::exchange(user_, "")).connection.reset();
}

}  // namespace sample::chat
