#pragma once
// For tests: one client, and a service that says exactly what the test wants. Time stands, so nothing is sent twice unasked.
#include "chat/testing/LoggedErrors.h"
#include "chat/testing/Player.h"
#include "chat/testing/Written.h"
#include "net/side/SideServer.h"
#include "platform/PlatformTest.h"

namespace Tessaly::IM {

struct ScriptedChat : PlatformTest {
  using Lines = Player::Lines;
  static constexpr uint32_t Never = 1'000'000'000;
  const IMLogic::Conv you{Proto::Single, "you"}, group{Proto::Group, "g"};
  static constexpr const char *You = "conversation { type: Single target: 'you' line: 0 }",
                              *G = "conversation { type: Group target: 'g' line: 0 }";

  ScriptedChat() { Connect(); }

  void Connect() {
    me.net.Connect("127.0.0.1", server.Port(), true, "me", "token", "device");
    server.Greet();
    // It is known to be connected once a request has come through.
    me.net.Register(1, nullptr, nullptr);
    auto through = std::make_shared<std::atomic<bool>>();
    me.net.Request(1, {}, [through](Net::Bytes) { *through = true; });
    request = server.ReadRequest();
    server.Reply(request, "");
    me.Until([&] { return through->load(); });
    me.net.Unregister(1);
    me.Rest();
  }

  // "Class fields" as it travels.
  static std::string Body(const std::string& message) {
    std::string type = message.substr(0, message.find(' '));
    int32_t id = 0;
    while (!NameOf(Proto::MsgDef(id)) || NameOf(Proto::MsgDef(id)) != type) ++id;
    return net::Big(id) + Proto::Encoded(type, message.substr(type.size()));
  }
  // The next request, in the same form.
  std::string Asked() {
    int32_t before = request.id;
    do request = server.ReadRequest();
    while (request.id == before && before != 0);
    auto message = Proto::MsgParser::Parse(Proto::MsgDef(server.Number(request.body)), Proto::BytesOf(request.body).subspan(4));
    std::string fields = Shown(*message);
    return message->ClassName() + (fields.empty() ? "" : " " + fields);
  }
  void Answer(const std::string& message) { server.Reply(request, Body(message), message.starts_with("SCError")); }
  // The request must begin so.
  void Serve(const std::string& asked, const std::string& answer) {
    std::string is = Asked();
    if (!is.starts_with(asked)) throw std::runtime_error("asked for " + is + " in place of " + asked);
    Answer(answer);
  }
  void Notify(const std::string& message) { server.Notify(0, Body(message)); }

  // Answers a login's requests as a service that has nothing, or what `has` lists by request. Stops before the request `upTo`.
  void ServeLogin(std::map<std::string, std::string> has = {}, const std::string& upTo = "") {
    has["CSLogin"] += " self { id: 'me' name: 'Me' } cluster: 'c'";
    for (auto [asked, reply] : {std::pair("CSLogin", "SCLogin"),
                                {"CSPullConversations", "SCPullConversations"},
                                {"CSPullFriendList", "SCPullFriendList"},
                                {"CSPullFriendRequest", "SCPullFriendRequest"},
                                {"CSPullBlackList", "SCPullBlackList"},
                                {"CSPullCollections", "SCPullCollections"},
                                {"CSPullMessage", "SCPullMessage"}}) {
      if (asked == upTo) return;
      Serve(asked, reply + (" " + has[asked]));
    }
  }
  void LogIn(std::map<std::string, std::string> has = {}) {
    me->Login();
    ServeLogin(has);
    me.Hear("LoggedIn");
  }
  void Reconnect() {
    server.Close();
    server.Greet();
    request = {};
  }

  // One of a page. Its id is its version, and so is its text unless `payload` says otherwise.
  static std::string One(int version, const std::string& payload = "", const std::string& sender = "you") {
    return Format(" messages {{ id: {0} version: {0} data {{ sender: '{1}' timestamp: {2} payload {{ {3} }} }} }}", version, sender,
                  100 + version, payload.empty() ? Format("flag: PersistCount searchable: '{0}'", version) : payload);
  }
  static std::string Page(int from, int to) { return from > to ? "" : One(from) + Page(from + 1, to); }
  static std::string RecallOf(int id) {
    return "type: Recall flag: NoPersist data: " + Proto::Inside("RecallMessagePayload", Format("messageId: {0}", id));
  }
  void News(int current) { Notify(Format("SCNMessageReceived {0} current: {1}", You, current)); }
  // Logs in and gets these first messages from `you`.
  void Receive(const std::string& page) {
    LogIn();
    News(1);
    Serve("CSPullConversation ", "SCPullConversation");
    Serve("CSPullMessage", "SCPullMessage" + page);
    me.Until([&] { return !me.heard.empty(); });
    me.Rest();
  }

  LoggedErrors errors;
  Net::SideServer server{[this] { me.hub.Update(); }};
  Net::SideServer::Request request;
  Player me{
      "me", folder / "chat",
      Net::NetLogicConfig::Create(Net::NetBaseConfig::Create(Net::TcpConfig::Create(), 3, 0, 0, 0, Never, Never, Never), 1000, 0)};
};

}  // namespace Tessaly::IM
