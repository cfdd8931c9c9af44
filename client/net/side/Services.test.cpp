/*
 * Runs the moderator and translator clients against a server in the same process and checks both
 * the bytes they send and what their handlers report. The listeners append a word per event to
 * `said`; `Hears` waits until the collected words equal the expected text, then clears them for
 * the next step. While the server waits it updates both handlers, so posted events are delivered
 * on the test's own thread. Message bodies are written by hand as a big-endian id followed by
 * tagged fields.
 */
#include "host/base/Clock.h"
#include "localization/LocalizationMod.h"
#include "net/side/ModLogic.h"
#include "net/side/SideServer.h"
#include "net/side/TranslatorLogic.h"

using namespace Tessaly;
using Request = Net::SideServer::Request;

namespace {

constexpr int32_t Moderator = 5, Translator = 6;

// Both services on one connection, with a frame loop in place of the main thread's.
struct ServicesTest : testing::Test {
  ServicesTest() {
    host::Clock::DriveByHand();
    modHandler.OnStatusChangedHandler.Add({[this](bool ready) { said += ready ? "ready " : "away "; }});
    modHandler.OnSCModInfoHandler.Add({[this](Mod::Proto::MsgModLevel level) { said += "level" + ToText(level) + " "; }});
    modHandler.OnSCModPageHandler.Add({[this](Mod::Proto::MsgModLevel, std::optional<std::vector<int32_t>> questions) {
      said += "questions" + (questions ? ToText(questions->size()) : "?") + " ";
    }});
    modHandler.OnSCModFindHandler.Add({[this](std::string pid, int32_t serverId) { said += pid + "@" + ToText(serverId) + " "; }});
    translatorHandler.OnSCTranslatorHandler.Add({[this](std::string id, std::string text) { said += id + "=" + text + " "; }});
    // The clients posted their readiness before the listeners were added, but nothing is delivered
    // until the first update, so it is still heard. The translator's status has no listener, hence
    // one "ready" for two clients.
    EXPECT_TRUE(Hears("ready "));
    logic.Connect("127.0.0.1", server.Port(), true, "me", "secret", "phone");
    server.Greet();
    // It counted as ready from the start.
    EXPECT_TRUE(Hears("away ready "));
  }

  ~ServicesTest() override { host::Clock::DriveByItself(); }

  // The match is exact, in order and with the trailing space, so an unexpected extra word fails
  // the step too. `said` is cleared even after a failure, to keep one bad step from spoiling the
  // next.
  bool Hears(const std::string& text) {
    bool heard = server.Until([&] { return said == text; });
    if (!heard) ADD_FAILURE() << "heard " << said;
    said.clear();
    return heard;
  }
  template <class MsgDef, class Message>
  Func<void, MsgDef, const Message&> Fails() {
    // The question mark shows that the failure came without a message, only with an id.
    return [this](MsgDef id, const Message& message) { said += "failed" + ToText(id) + (message ? "" : "?") + " "; };
  }
  Mod::ModLogic::FailedHandler ModFails() { return Fails<Mod::Proto::MsgDef, Mod::ModLogic::Message>(); }

  std::string said;
  Mod::ModHandler modHandler;
  Translator::TranslatorHandler translatorHandler;
  // The order of these members matters: the clients unregister from `logic` when destroyed, and
  // their handlers must outlive them, so both are declared earlier.
  Net::SideServer server{[this] {
    modHandler.Update();
    translatorHandler.Update();
  }};
  Net::NetLogic logic{nullptr, Net::NetLogicConfig::Create(Net::NetBaseConfig::Create(Net::TcpConfig::Create()), 1000, 0)};
  Mod::ModLogic mod{logic, Moderator, modHandler, 12345, 7};
  Translator::TranslatorLogic translator{logic, Translator, translatorHandler, "12345", 7};
  Func<void> success = [this] { said += "success "; };
};

TEST_F(ServicesTest, TheModeratorServiceAnswersAndSpeaksUp) {
  mod.DoCSModInfo(success, ModFails());
  auto request = server.ReadRequest();
  // The id is 4 * 256 + 76 = 1100, then come the player and the server number. The length 13 is
  // given because the text starts with zero bytes, and the literal is split because "\51" would
  // read as one octal escape.
  EXPECT_EQ(request.body, std::string("\0\0\4\x4C\x0A\5"
                                      "12345\x10\7",
                                      13));
  server.Reply(request, net::Big(1101) + "\x08\2");
  // Success is posted before the message is delivered, so it comes first.
  Hears("success level2 ");

  auto option = Mod::Proto::MsgModApplyExamOption::New();
  option->Id(3);
  option->Answer(1);
  mod.DoCSModApply({option}, success);
  request = server.ReadRequest();
  // The first 13 bytes are id, player and server as above. The option follows as a nested field of
  // four bytes.
  EXPECT_EQ(request.body.substr(13), "\x1A\4\x08\3\x10\1");
  server.Reply(request, net::Big(1105));
  Hears("success ");

  server.Notify(Moderator, net::Big(9000));           // means nothing by itself
  server.Notify(Moderator, net::Big(4242) + "x");     // unknown
  server.Notify(Moderator, net::Big(1101) + "\x08");  // broken off
  server.Notify(Moderator, net::Big(1103) + "\x10\1\x10\2");
  server.Notify(Moderator, net::Big(1103));
  server.Notify(Moderator, net::Big(1107) + "\x0A\2ab\x10\4");
  // Frames arrive in the order sent, so hearing just these three shows that the three
  // notifications before them were dropped silently.
  Hears("questions2 questions? ab@4 ");
}

TEST_F(ServicesTest, FailuresComeWithTheirId) {
  auto answer = [&](const std::string& body, bool error) {
    mod.DoCSModFind(success, ModFails());
    server.Reply(server.ReadRequest(), body, error);
  };
  answer(net::Big(9103), true);
  Hears("failed9103 ");
  answer(net::Big(4242), true);
  Hears("failed4242? ");
  answer(net::Big(9000), false);  // a reply, but not to this question
  Hears("failed9000 ");
  // The field announces 127 bytes and none follow. The id was still readable, so the failure
  // carries it, without a message.
  answer(net::Big(1107) + "\x0A\x7F", false);
  Hears("failed1107? ");

  answer(net::Big(9101), true);  // goes out again, once its time has come
  // Hearing only this level shows that the server error was not reported as a failure.
  server.Notify(Moderator, net::Big(1101));
  Hears("level0 ");
  host::Clock::Advance(2.1);
  server.Reply(server.ReadRequest(), net::Big(1107) + "\x0A\1z");
  Hears("success z@0 ");

  mod.DoCSModApply(std::vector(300, Mod::Proto::MsgModApplyExamOption::New()), success, ModFails());
  // Even an empty option takes a tag and a length byte, so these 600 add 1200 bytes. This request
  // fails without being sent, while the smaller one before it reaches the server.
  mod.DoCSModApply(std::vector(600, Mod::Proto::MsgModApplyExamOption::New()), success, ModFails());
  server.ReadRequest();
  Hears("failed9901? ");
  server.Close();
  // The smaller request was never answered, so losing the connection fails it.
  Hears("away failed9900? ");
  mod.Dispose();
  mod.DoCSModInfo(success, ModFails());
  // Waiting here keeps updating the handlers, so a late callback would show up in `said`.
  EXPECT_TRUE(server.Quiet());
  EXPECT_EQ(said, "");
}

TEST_F(ServicesTest, TheTranslatorAnswersInThePlayersLanguage) {
  auto& languages = SlgGame::LocalizationMod::Inst();
  languages.AddLocalizationInfo({.language = SlgGame::GameLanguage::French});
  // Must come before the request, which reads the current language when it is built; its code is
  // the 14 in the last field.
  languages.SetLang(SlgGame::GameLanguage::French, true);
  translator.DoCSTranslator("m1", "hello", success);
  auto request = server.ReadRequest();
  EXPECT_EQ(request.body, net::Big(11000) + "\x0A\2m1\x12\5hello\x18\x0E");
  server.Reply(request, net::Big(11001) + "\x0A\2m1\x12\5salut");
  Hears("success m1=salut ");
}

}  // namespace
