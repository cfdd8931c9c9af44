#include <filesystem>

#include "game/launch/AlertLogic.h"
#include "host/base/Base64.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/device/Device.h"
#include "host/draw/Texture.h"
#include "host/objects/Loop.h"
#include "host/phone/Phone.h"
#include "host/sound/Mp3.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/web/WebRequest.h"
#include "net/http/DownloadUtils.h"
#include "net/http/HostUtils.h"
#include "net/http/HttpUtil.h"
#include "net/http/JsonUtil.h"
#include "platform/HttpDnsHelper.h"
#include "resources/InBackground.h"

using namespace SlgGame;
using host::Device;
using host::TestServer;
using host::WaitFor;

namespace {

struct HttpTest : testing::Test {
  ~HttpTest() override {
    HttpUtil::Inst().LastIndex = -1;
    HttpDns::Android::AndroidHttpDnsHelper::wrapper.reset();
    Device::Current().reachability = host::Reachability::LocalNetwork;
  }
  HttpReqInfo Describe(const std::string& urls) {
    HttpReqInfo info;
    info.UrlsStr = urls;
    info.SuccResult = {[this](host::WebRequest& request) { said += "got " + request.Text() + " "; }};
    info.FailResult = {[this](const std::string& error, const std::string& url, int32_t attempt, bool viaDns) {
      said += (url.empty() ? error : url.substr(url.rfind('/') + 1)) + ToText(attempt) + (viaDns ? "dns " : " ");
    }};
    return info;
  }
  std::string Do(const HttpReqInfo& info, const std::string& end) {
    HttpUtil::Inst().DoRequest(info);
    WaitFor([&] { return said.ends_with(end + " "); });
    return std::exchange(said, "");
  }
  AlertLogic& alert = AlertLogic::Inst();
  std::string said;
  TestServer server;
};

TEST_F(HttpTest, TriesEveryAddressBothWaysTwice) {
  std::string a = server.Url("/a"), b = server.Url("/b"), c = server.Url("/c");
  EXPECT_EQ(Do(Describe(a + ";" + b), "End8dns"), "a1 b2 a3dns b4dns a5 b6 a7dns b8dns [HttpUtil] FaildRetryRoundEnd8dns ");

  server.Serve("/b", "B");
  auto info = Describe(a + ";" + b + ";" + c);
  info.SignIndexFlag = true;
  EXPECT_EQ(Do(info, "B"), "a1 got B ");
  EXPECT_EQ(HttpUtil::Inst().LastIndex, 1);
  // From now on the list starts there, for everybody, and goes all the way round.
  server.Serve("/b", {.status = 500});
  server.Serve("/a", "A");
  EXPECT_EQ(Do(info, "A"), "b1 b2dns c3 c4dns got A ");
}

TEST_F(HttpTest, AnAddressFromElsewhereStillHasToProveItsName) {
  TestServer secure("game.example"), other("evil.example");
  host::WebRequest::CertificateAuthority(secure.CertificateFile());
  host::Phone phone;
  phone.On("getIPV4ByHost", [](auto& args) { return std::get<std::string>(args.at(0)) == "game.example" ? "127.0.0.1" : "0"; });
  secure.Serve("/x/y", "safe");
  other.Serve("/x/y", "unsafe");
  auto info = Describe("https://game.example:" + ToText(secure.Port()) + "/x");
  info.UrlParams = "y";
  EXPECT_EQ(Do(info, "safe"), "y1 got safe ");
  info.UrlsStr = "https://game.example:" + ToText(other.Port()) + "/x/";
  EXPECT_EQ(Do(info, "End4dns"), "y1 y2dns y3 y4dns [HttpUtil] FaildRetryRoundEnd4dns ");
  host::WebRequest::CertificateAuthority("");

  EXPECT_EQ(HttpUtil::Inst().GetRealIpUrl("game.example"), "127.0.0.1");
  EXPECT_EQ(HttpUtil::Inst().GetRealIpUrl("http://game.example/game.example"), "http://127.0.0.1/127.0.0.1");
  EXPECT_EQ(HttpUtil::Inst().GetRealIpUrl("http://other.example"), "http://other.example");
}

TEST_F(HttpTest, PostsAndReadsFiles) {
  server.Serve("/p", "ok");
  auto info = Describe(server.Url("/p"));
  info.MReqType = EReqType::Post;
  info.JsonStr = "{}";
  Do(info, "ok");
  auto asked = server.Requests("/p");
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_EQ(asked[0].method + asked[0].body + asked[0].Header("Content-Type") + asked[0].Header("Accept"),
            "POST{}application/jsonapplication/json");

  host::TempFolder folder;
  std::string path = folder / "local.txt";
  std::ofstream(path) << "file";
  EXPECT_EQ(Do(Describe(path), "file"), "got file ");
}

TEST_F(HttpTest, AnAnswerOfAnotherKindIsAFailure) {
  const std::string sound = host::EncodeMp3(std::vector<int16_t>(4000), 1, 8000, 128);
  server.Serve("/page", "ID3<html>");
  server.Serve("/sound", sound);
  auto info = Describe(server.Url("/page") + ";" + server.Url("/sound"));
  info.MReqType = EReqType::Audio;
  EXPECT_EQ(Do(info, sound), "page1 got " + sound + " ");
  info.MReqType = EReqType::Texture;
  EXPECT_EQ(Do(info, "End8dns").substr(0, 12), "page1 sound2");

  // Whoever reads sounds of all kinds never gets past this one.
  server.Serve(
      "/loop",
      host::FromBase64(
          "UklGRmAAAABXQVZFZm10IBAAAAABAAEAQB8AAIA+AAACABAASU5GT0lORk8MAAAABAAAAHNtcGxJTkZPYWZzcPj///9hZnNwY2xtIBAAAABQRUFLSlVOSwYAAABjbG0gEwAAAGRhdGFMiLlIAAAAAA=="));
  info = Describe(server.Url("/loop") + ";" + server.Url("/sound"));
  info.MReqType = EReqType::Audio;
  EXPECT_EQ(Do(info, sound), "loop1 got " + sound + " ");
}

TEST_F(HttpTest, ThePlayerIsAskedWhenNothingWorks) {
  auto asked = [&](const std::string& key) {
    bool shown = WaitFor([&] { return alert.Shown(); });
    return shown && alert.Text().find(key) != std::string::npos;
  };
  size_t before = 0;
  for (const std::string& urls : {server.Url("/a"), server.Url("/a") + ";" + server.Url("/b")}) {
    auto info = Describe(urls);
    info.ShowTips = info.NeedQuit = true;
    HttpUtil::Inst().DoRequest(info);
    for (size_t failures : {4, 6}) {
      EXPECT_TRUE(asked("tips_connect_unstable") && !asked("_quit"));
      EXPECT_EQ(server.Requests().size() - before, failures);
      alert.PressOk();
    }
    EXPECT_TRUE(asked("tips_connect_unstable_quit"));
    EXPECT_EQ(server.Requests().size() - std::exchange(before, server.Requests().size()), 8u);
    alert.PressOk();
  }
  EXPECT_TRUE(host::Application::QuitAsked());

  auto info = Describe(server.Url("/c"));
  info.CheckNet = true;
  Device::Current().reachability = host::Reachability::None;
  HttpUtil::Inst().DoRequest(info);
  HttpUtil::Inst().DoRequest(info);
  EXPECT_TRUE(WaitFor([&] { return said.ends_with("c1 c1 "); }) && asked("tips_neterror"));
  Device::Current().reachability = host::Reachability::LocalNetwork;
  server.Serve("/c", "back");
  said.clear();
  host::Clock::DriveByHand();
  alert.PressOk();
  host::Loop::Run(3, 0.3f);
  EXPECT_TRUE(WaitFor([&] { return said == "got back got back "; })) << "one answer serves both";
  host::Clock::DriveByItself();
}

TEST_F(HttpTest, OneRequestThatFailsToGoOnHoldsUpNoOther) {
  host::LogLines log;
  auto bad = Describe(server.Url("/bad")), good = Describe(server.Url("/good"));
  bad.ShowTips = good.ShowTips = true;
  bad.FailShow = {[](int32_t retries) {
    if (retries == 4) throw std::runtime_error("no such window");
  }};
  HttpUtil::Inst().DoRequest(bad);
  HttpUtil::Inst().DoRequest(good);
  EXPECT_TRUE(
      WaitFor([&] { return server.Requests().size() == 8 && said.find("bad4") != said.npos && said.find("good4") != said.npos; }));
  server.Serve("/good", "back");
  alert.PressOk();
  EXPECT_TRUE(WaitFor([&] { return said.ends_with("got back "); }));
  EXPECT_THAT(log.Take(), testing::HasSubstr("no such window"));
}

struct DownloadTest : HttpTest {
  DownloadTest() { host::Folders::PersistentData(folder / "data"); }
  ~DownloadTest() override { host::Folders::PersistentData(before); }
  // The width of the picture that came; 0 for none, -1 without an answer.
  int Width(const std::string& path, bool cache = true) {
    int width = -1;
    DownloadUtils::DownloadTextureAsync(server.Url(path), {[&](host::Texture* texture) {
                                          width = texture ? texture->Width() : 0;
                                          if (texture) host::DestroyNow(texture);
                                        }},
                                        cache);
    WaitFor([&] { return width >= 0; });
    return width;
  }
  static std::string Png(int width) {
    auto bytes = host::Picture(width, 1).Png();
    return {bytes.begin(), bytes.end()};
  }

  host::TempFolder folder;
  const std::string before = host::Folders::PersistentData();
};

TEST_F(DownloadTest, PicturesAreKeptByTheirAddress) {
  server.Serve("/one/face.png", Png(3));
  server.Serve("/two/face.png", Png(5));
  EXPECT_EQ(Width("/one/face.png"), 3);
  EXPECT_EQ(Width("/one/face.png"), 3);
  EXPECT_EQ(server.Requests("/one/face.png").size(), 1u);
  std::ofstream(DownloadUtils::GetLocalFilePath("face.png")) << "damaged";
  EXPECT_EQ(Width("/one/face.png"), 3);
  EXPECT_EQ(Width("/two/face.png"), 5);  // the same name
  EXPECT_EQ(Width("/one/face.png"), 3);
  EXPECT_EQ(Width("/one/face.png", false), 3);
  EXPECT_EQ(server.Requests("/one/face.png").size(), 4u);

  EXPECT_EQ(Width("/none.png"), 0);
  server.Serve("/text.png", "no picture");
  EXPECT_EQ(Width("/text.png"), 0);
  EXPECT_EQ(Width("/text.png"), 0);
  server.Serve("/", Png(2));
  EXPECT_EQ(Width("/.."), 2);
  for (const char* name : {"", ".", "..", "../x", "a/b"}) EXPECT_EQ(DownloadUtils::GetLocalFilePath(name), "") << name;

  server.Serve("/late.png", Png(2));
  host::RunDestroys();
  const int things = host::Object::Count();
  DownloadUtils::DownloadTextureAsync(server.Url("/late.png"), {std::make_shared<int>(), [](host::Texture*) {}}, true);
  EXPECT_TRUE(WaitFor([] { return std::filesystem::exists(DownloadUtils::GetLocalFilePath("late.png.from")); }));
  host::RunDestroys();
  EXPECT_EQ(host::Object::Count(), things) << "whoever asked has gone";

  {
    host::LogLines log;
    DownloadUtils::DownloadTextureAsync(server.Url("/none.png"), {}, true);
    EXPECT_EQ(Width("/none.png"), 0);
    EXPECT_THAT(log.Take(), testing::Not(testing::HasSubstr("xception"))) << "nobody asked to be called back";
  }

  // Nowhere to keep it: the picture still comes.
  std::filesystem::remove_all(folder / "data/DownloadCache");
  std::ofstream(folder / "data/DownloadCache") << "in the way";
  EXPECT_EQ(Width("/one/face.png"), 3);
}

TEST_F(DownloadTest, ThePicturesThatWereSeenLongestAgoMakeRoom) {
  namespace fs = std::filesystem;
  auto path = DownloadUtils::GetLocalFilePath;
  int hours = -2;  // the first is from a time when the clock was ahead
  for (std::string name : {"ahead.png", "big.png", "old.png", "face.png", "face.png.from"}) {
    host::WriteFile(path(name), name.ends_with(".from") ? server.Url("/face.png") : Png(3));
    if (++hours < 2) fs::resize_file(path(name), 150'000'000);
    fs::last_write_time(path(name), fs::file_time_type::clock::now() - std::chrono::hours(hours));
  }
  EXPECT_EQ(Width("/face.png"), 3);  // the server doesn't have it
  EXPECT_TRUE(WaitFor([&] { return !fs::exists(path("old.png")); }));
  EXPECT_TRUE(fs::exists(path("big.png")));
  EXPECT_EQ(Width("/face.png"), 3);
}

TEST_F(DownloadTest, PicturesBecomeSmallerWhereOthersHoldTheMemory) {
  const std::vector<uint8_t> bytes = host::Picture(2800, 2800).Png();
  server.Serve("/large.png", std::string(bytes.begin(), bytes.end()));
  Ref<host::Texture> held;
  DownloadUtils::DownloadTextureAsync(server.Url("/large.png"), {[&](host::Texture* texture) { held = texture; }}, false);
  ASSERT_TRUE(WaitFor([&] { return bool(held); }));
  EXPECT_EQ(held->Width(), 2800);
  EXPECT_EQ(Width("/large.png", false), 1400);
  host::DestroyNow(held);
  host::RunDestroys();
  EXPECT_EQ(Width("/large.png", false), 2800);
}

TEST_F(DownloadTest, PicturesLeaveRoomForSounds) {
  const std::vector<uint8_t> bytes = host::Picture(2000, 2000).Png();
  server.Serve("/photo.png", std::string(bytes.begin(), bytes.end()));
  std::vector<host::Texture*> shown;
  for (size_t i = 1; i <= 9; ++i) {
    DownloadUtils::DownloadTextureAsync(server.Url("/photo.png"), {[&](host::Texture* texture) { shown.push_back(texture); }},
                                        false);
    ASSERT_TRUE(WaitFor([&] { return shown.size() == i; }));
  }
  const std::string sound = host::EncodeMp3(std::vector<int16_t>(16'000'000), 1, 48'000, 32);
  server.Serve("/sound", sound);
  auto info = Describe(server.Url("/sound"));
  info.MReqType = EReqType::Audio;
  EXPECT_TRUE(Do(info, sound).starts_with("got"));
  for (host::Texture* texture : shown) host::DestroyNow(texture);
}

TEST_F(DownloadTest, KeptPicturesAreReadWhenTheirTurnComes) {
  server.Serve("/one/face.png", Png(3));
  server.Serve("/photo", std::string(2 << 20, 'x'));
  EXPECT_EQ(Width("/one/face.png"), 3);
  const std::string kept = DownloadUtils::GetLocalFilePath("face.png");
  std::filesystem::resize_file(kept, 60 << 20);
  std::atomic<bool> isTheirTurn{false};
  Velkin::Resources::InBackgroundForeign([&] {
    while (!isTheirTurn) std::this_thread::yield();
  });
  std::vector<int> widths;
  auto show = [&](host::Texture* texture) {
    widths.push_back(texture ? texture->Width() : 0);
    host::DestroyNow(texture);
  };
  for (int row = 0; row < 5; ++row) DownloadUtils::DownloadTextureAsync(server.Url("/one/face.png"), {show}, true);
  // Local files that are asked for later come later.
  for (const std::string& url : {"file://" + kept + ".from", server.Url("/photo")}) {
    auto other = host::WebRequest::Get(url);
    other->Send();
    EXPECT_TRUE(WaitFor([&] { return other->Result() == host::WebResult::Success; })) << "a whole list must not fill the memory";
  }
  // Another picture of that name takes the place of the kept one.
  host::WriteFile(kept, Png(5));
  host::WriteFile(kept + ".from", server.Url("/two/face.png"));
  isTheirTurn = true;
  EXPECT_TRUE(WaitFor([&] { return widths == std::vector(5, 3); }));
}

TEST_F(DownloadTest, PicturesAreReadBesideTheGamesOwnAssets) {
  std::atomic<bool> shown{false};
  auto asset = Velkin::Resources::InBackground([&] {
    while (!shown) std::this_thread::yield();
  });
  server.Serve("/face.png", Png(3));
  EXPECT_EQ(Width("/face.png"), 3) << "neither keeps the other waiting";
  shown = true;
  EXPECT_TRUE(WaitFor([&] { return asset.IsCompleted(); }));
}

TEST_F(DownloadTest, TextsComeAsTasks) {
  server.Serve("/t", "text");
  auto good = DownloadUtils::DownloadTextAsync(server.Url("/t"), 60), bad = DownloadUtils::DownloadTextAsync(server.Url("/x"), 60);
  EXPECT_TRUE(WaitFor([&] { return good.IsCompleted() && bad.IsCompleted(); }));
  EXPECT_EQ(good.GetResult(), "text");
  EXPECT_EQ(bad.GetResult(), std::nullopt);
}

TEST(HostUtils, FindsHostsThatAnswer) {
  std::vector<std::string> urls{"http://no.such.host.invalid/", "http://127.0.0.1:9/x"};
  if (geteuid() != 0) GTEST_SKIP() << "pinging may take a right that we lack";
  EXPECT_EQ(HostUtils::GetValidHost(urls, 1000), urls[1]);
  EXPECT_EQ(HostUtils::GetValidHost({"http://127.0.0.1:80"}, 1000), "http://127.0.0.1/");
  EXPECT_EQ(HostUtils::GetValidHost({urls[0]}, 1000), urls[0]);
  std::atomic<bool> answered{false};
  HostUtils::GetFastHostAsync(urls, 1000, {[&](const HostUtils::PingReply& reply) { answered = reply.Url == urls[1]; }});
  EXPECT_TRUE(WaitFor([&] { return answered.load(); }));
}

TEST(JsonUtil, IndentsWhatIsJson) {
  EXPECT_EQ(JsonUtil::FormatToJson(R"({"b":[1],"a":"é"})"), "{\n    \"b\": [\n        1\n    ],\n    \"a\": \"é\"\n}");
  EXPECT_EQ(JsonUtil::FormatToJson("null"), "null");
  const std::string deep = std::string(1'000'000, '[') + std::string(1'000'000, ']');
  for (const std::string& text : {std::string("{no"), deep}) EXPECT_TRUE(JsonUtil::FormatToJson(text) == text) << text.size();
}

}  // namespace
