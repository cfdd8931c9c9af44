#include "host/phone/Phone.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <nlohmann/json.hpp>

#include "host/base/Folders.h"
#include "host/phone/CrashReporter.h"
#include "host/phone/Permissions.h"
#include "host/testing/TempFolder.h"

namespace host {
namespace {

const std::string kEntry = "brevon.android.pay.Brevon_GameEntry";

struct Listener : JavaProxy {
  std::string_view Interface() const override { return kEntry; }
  void Call(const std::string& method, const std::vector<std::string>& args) override {
    EXPECT_EQ(method, "SendMessageToGameEngine");
    thread = std::this_thread::get_id();
    heard.push_back(args.at(0) + args.at(1));
    if (heard.size() == 1) throw std::runtime_error("a bad listener");
  }
  std::thread::id thread;
  std::vector<std::string> heard;
};

TEST(Phone, AnswersOnAThreadOfItsOwnAsTheScriptSays) {
  Phone phone;
  auto listener = std::make_shared<Listener>();
  Java::Call(kEntry, "SetGameEngineMessageListener", {listener});
  phone.On("Brevon_Logout", [&](const JavaArgs&) -> std::string { throw JavaException("out of order"); });
  phone.Send("Early", "{}");
  Java::Call(kEntry, "Brevon_Login");
  EXPECT_THROW(Java::Call(kEntry, "Brevon_Logout"), JavaException);
  phone.Settle();
  ASSERT_EQ(listener->heard.size(), 2u);
  EXPECT_EQ(listener->heard[0], "Early{}");
  EXPECT_TRUE(listener->heard[1].starts_with(R"(Callback_Brevon_Login{"success":"1")"));
  EXPECT_NE(listener->thread, std::this_thread::get_id());
}

TEST(Phone, JavaFindsOnlyWhatIsThere) {
  EXPECT_THROW(Java::Call(kEntry, "Brevon_GetServiceId"), JavaException);
  EXPECT_EQ(Java::Object(kEntry, "currentActivity"), "");
  Phone phone;
  EXPECT_NE(Java::Call(kEntry, "Brevon_GetServiceId"), "");
  EXPECT_NE(Java::Object(kEntry, "currentActivity"), "");
  EXPECT_THROW(Java::Call("zarnlibs.tessaly.bridge.SDKUtils", "Brevon_GetServiceId"), JavaException);
  EXPECT_THROW(phone.On("Brevon_LogIn", {}), std::out_of_range);
}

TEST(Phone, ThePlayerIsAskedOnceUntilTheAnswer) {
  Phone phone;
  int questions = 0;
  phone.On("requestPermissions", [&](const JavaArgs&) {
    ++questions;
    return "";
  });
  Permissions::Request("camera");
  Permissions::Request("camera");
  EXPECT_TRUE(questions == 1 && Permissions::Asking("camera") && !Permissions::Granted("camera"));
  phone.Permit("camera", true);
  EXPECT_TRUE(!Permissions::Asking("camera") && Permissions::Granted("camera"));
}

TEST(CrashReporter, WritesErrorsWithWhatTheGameAdds) {
  TempFolder folder;
  Folders::PersistentData(folder / "");
  CrashReporter::Report("early", "", "");
  CrashReporter::Start({.appId = "app", .extras = [] {
                          Console::Write(LogType::Error, "no report of its own");
                          return std::map<std::string, std::string>{{"level", "7"}};
                        }});
  CrashReporter::Data("army", "12");
  Console::Write(LogType::Warning, "harmless");
  Console::Write(LogType::Error, "bad \xff text" + std::string(100'000, '.'), "stack");
  CrashReporter::Stop();
  Console::Write(LogType::Error, "late");
  std::ifstream file(folder / "crashes.jsonl");
  std::string line, more;
  std::getline(file, line);
  EXPECT_FALSE(std::getline(file, more)) << more;
  EXPECT_LT(line.size(), 10'000u);
  for (const char* part : {R"("name":"Error")", "bad ", R"("stack":"stack")", R"("app":"app")", R"("army":"12")", R"("level":"7")"})
    EXPECT_NE(line.find(part), line.npos) << part << " in " << line;
}

TEST(CrashReporter, ACrashLeavesOneReport) {
  for (auto [signal, message] : {std::pair(SIGSEGV, "Segmentation fault"), std::pair(SIGABRT, "Aborted")}) {
    TempFolder folder;
    Folders::PersistentData(folder / "");
    const pid_t child = fork();
    if (child == 0) {
      CrashReporter::Start({.appId = "app"});
      CrashReporter::Data("army", "12");
      std::raise(signal);
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_NE(status, 0);
    std::ifstream file(folder / "crashes.jsonl");
    const auto report = nlohmann::json::parse(file);  // which throws where there is more than one
    EXPECT_EQ(report["name"], "Crash");
    EXPECT_EQ(report["message"], message);
    EXPECT_EQ(report["data"]["army"], "12");
    EXPECT_NE(report["stack"], "");
  }
}

}  // namespace
}  // namespace host
