/*
 * Runs web requests against local servers and files and checks result, status and text, and what
 * ends up on the disk. Each test has its own server and its own temporary folder, and sends
 * through Answered, which waits until the request is done. Certificates, the place of packaged
 * files and the silent name service are settings of the whole process, so a test that changes them
 * puts them back.
 */
#include "host/web/WebRequest.h"

#include <dlfcn.h>
#include <netdb.h>
#include <sys/stat.h>
#include <unistd.h>

#include "host/base/Folders.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"

using namespace host;

// Atomic, because the lookup that reads it runs on another thread than the test.
static std::atomic<bool> silentNameService;

// Nobody tells where "lost.example" is, while that is on.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found) noexcept(false) {
  while (silentNameService && host && std::string_view(host) == "lost.example") usleep(1000);
  // This definition hides the C library's; RTLD_NEXT finds the one behind it, so all other names
  // are looked up as usual.
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(host, service, hints, found);
}

namespace {

class Web : public testing::Test {
 protected:
  void SetUp() override {
    // An array and not a pointer to a literal, since mkdtemp writes the real name over the X's.
    char name[] = "/tmp/web-XXXXXX";
    folder = mkdtemp(name);
    // The folder "below" isn't made here, so that a download has to create it.
    file = folder + "/below/file";
  }
  void TearDown() override { std::filesystem::remove_all(folder); }

  // The reference lasts only as long as somebody holds the request. For one made within the call
  // that is the end of the whole expression, so its answer must be used right there.
  static WebRequest& Answered(const std::shared_ptr<WebRequest>& request) {
    request->Send();
    EXPECT_TRUE(WaitFor([&] { return request->IsDone(); })) << request->Url();
    return *request;
  }
  // A file that doesn't exist reads as empty text.
  static std::string Read(const std::string& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  void Write(const std::string& text) {
    std::filesystem::create_directories(folder + "/below");
    std::ofstream(file, std::ios::binary) << text;
  }

  TestServer server;
  std::string folder, file;
};

TEST_F(Web, GetsPostsAndTellsErrorsApart) {
  server.Serve("/text", {.body = "hello", .headers = {{"X-Kind", "a"}}});
  server.Redirect("/moved", server.Url("/text"));
  // Leads back to itself. curl has to give up at some point, and the last status, 302, remains.
  server.Redirect("/round", server.Url("/round"));
  // A server must not be able to send us to a local file: the redirect fails and no text comes
  // back.
  server.Redirect("/inside", "file:///etc/passwd");
  // Announces 10 bytes and breaks off after 4. The text "0123" stays readable, but the result is
  // no success.
  server.Serve("/broken", {.body = "0123456789", .cutAfter = 4});
  server.Serve("/down", {.body = "later", .status = 503});
  server.Serve("/never", {.silent = true});

  const struct {
    std::string url;
    WebResult result;
    int status;
    std::string text;
  } cases[] = {
      {server.Url("/text"), WebResult::Success, 200, "hello"},
      {server.Url("/moved"), WebResult::Success, 200, "hello"},
      {server.Url("/round"), WebResult::ProtocolError, 302, ""},
      {server.Url("/inside"), WebResult::ConnectionError, 302, ""},
      {server.Url("/broken"), WebResult::ConnectionError, 200, "0123"},
      {server.Url("/down"), WebResult::ProtocolError, 503, "later"},
      {server.Url("/never"), WebResult::ConnectionError, 0, ""},
      {"http://127.0.0.1:1/", WebResult::ConnectionError, 0, ""},
      {"nonsense://x", WebResult::ConnectionError, 0, ""},
  };
  for (auto& one : cases) {
    auto request = WebRequest::Get(one.url);
    // This server accepts the request and keeps silent, so without a limit the wait would not end.
    if (one.url.ends_with("/never")) request->Timeout(0.2);
    Answered(request);
    EXPECT_EQ(request->Result(), one.result) << one.url;
    EXPECT_EQ(request->Status(), one.status) << one.url;
    EXPECT_EQ(request->Text(), one.text) << one.url;
    // An error text belongs to each failure, and to no success.
    EXPECT_EQ(request->Error().empty(), one.result == WebResult::Success) << one.url;
  }

  // Three bytes with a zero in the middle, which must not end the body. Joined with method, type
  // and header they make 4 + 3 + 16 + 1 = 24 bytes.
  auto post = WebRequest::Post(server.Url("/text"), std::string("a\0b", 3), "application/json");
  post->Header("X-Mine", "1");
  // Asks in another case than the server wrote the name.
  EXPECT_EQ(Answered(post).ReplyHeader("x-kind"), "a");
  TestServer::Request seen = server.Requests("/text").back();
  EXPECT_EQ(seen.method + seen.body + seen.Header("content-type") + seen.Header("X-Mine"),
            std::string("POSTa\0bapplication/json1", 24));

  auto head = WebRequest::Head(server.Url("/text"));
  // The length comes from the "Content-Length" header alone, as no body follows a HEAD.
  EXPECT_EQ(Answered(head).TotalBytes(), 5u);
  EXPECT_EQ(head->Text(), "");
}

TEST_F(Web, FilesTakeGoodAnswersOnly) {
  server.Serve("/file", "0123456789");
  // This server ignores the asked range and sends everything with a 200, so the old "abc" must go.
  server.Serve("/whole", {.body = "0123456789", .ranges = false});
  // The file has 3 bytes, so the part from 3 on is asked for, but this one starts at 5. Appending
  // it would leave a gap.
  server.Serve("/other", {.body = "56789", .status = 206, .headers = {{"Content-Range", "bytes 5-9/10"}}});
  server.Serve("/gone", {.body = "sorry", .status = 404});
  server.Serve("/empty", "");

  // `before` is what the file holds at the start, and null means that neither file nor folder
  // exists. "abc" differs from the served "012" on purpose: "abc3456789" proves that the old bytes
  // were kept and only the rest was fetched.
  const struct {
    const char *path, *before;
    WebResult result;
    const char* after;
  } cases[] = {
      {"/file", nullptr, WebResult::Success, "0123456789"},  // with its folder
      {"/file", "abc", WebResult::Success, "abc3456789"},
      {"/file", "", WebResult::Success, "0123456789"},
      {"/whole", "abc", WebResult::Success, "0123456789"},
      {"/other", "abc", WebResult::DataError, "abc"},
      {"/file", "0123456789", WebResult::ProtocolError, "0123456789"},  // 416
      {"/gone", "abc", WebResult::ProtocolError, "abc"},
      {"/empty", nullptr, WebResult::Success, ""},
  };
  for (auto& one : cases) {
    std::filesystem::remove_all(folder + "/below");
    if (one.before) Write(one.before);
    auto request = WebRequest::Get(server.Url(one.path));
    request->ResumeFile(file);
    EXPECT_EQ(Answered(request).Result(), one.result) << one.path << " " << request->Error();
    EXPECT_EQ(Read(file), one.after) << one.path;
  }

  auto request = WebRequest::Get(server.Url("/file"));
  // This device opens like a file but refuses every write as if the disk were full. Ten bytes fit
  // into the buffer of stdio, so the failure shows only when End closes the file.
  request->ResumeFile("/dev/full");
  EXPECT_EQ(Answered(request).Result(), WebResult::DataError);
}

TEST_F(Web, AnswersHaveALimit) {
  constexpr size_t kMost = 64 << 20;
  // One byte over the limit is announced, but only one is sent: the announced length alone must be
  // enough to refuse the answer.
  server.Serve("/endless", {.body = std::string(kMost + 1, 'x'), .cutAfter = 1});
  EXPECT_EQ(Answered(WebRequest::Get(server.Url("/endless"))).Result(), WebResult::DataError);

  server.Serve("/file", "0123456789");
  server.Serve("/photo", std::string(2 << 20, 'x'));
  Write("");
  // Grows the file to 256 MB without writing them. Read into memory, it uses up all that the
  // answers may hold together.
  std::filesystem::resize_file(file, 4 * kMost);
  // Has to be held: the bytes are given back when the request and its transfer go.
  auto held = WebRequest::Get("file://" + file);
  EXPECT_EQ(Answered(held).Result(), WebResult::Success);
  // 2 MB is more than a short answer, so it finds no room. The 10 bytes of "/file" get through,
  // since short ones aren't held to the common limit.
  EXPECT_EQ(Answered(WebRequest::Get(server.Url("/photo"))).Result(), WebResult::DataError) << "all together";
  EXPECT_EQ(Answered(WebRequest::Get(server.Url("/file"))).Result(), WebResult::Success);
  // With the large answer gone, the same photo fits.
  held.reset();
  EXPECT_EQ(Answered(WebRequest::Get(server.Url("/photo"))).Result(), WebResult::Success);
  // The whole file has 10 bytes. With "0123" there already, 6 are to come: 4 + 6 fits into 10 but
  // not into 9. A refused answer must leave the file as it was, which holds because the room is
  // checked before the file is opened.
  for (uint64_t longest : {9, 10})
    for (const char* before : {"", "0123"}) {
      Write(before);
      auto request = WebRequest::Get(server.Url("/file"));
      request->ResumeFile(file, longest);
      EXPECT_EQ(Answered(request).Result(), longest < 10 ? WebResult::DataError : WebResult::Success) << before;
      EXPECT_EQ(Read(file), longest < 10 ? before : "0123456789");
    }
}

// The lookup hangs until the flag is cleared. The first request has to end by its own time limit
// all the same, and the next one must not wait behind it.
TEST_F(Web, OneWhoGivesUpHoldsUpNobody) {
  server.Serve("/text", "hello");
  silentNameService = true;
  auto lost = WebRequest::Get("http://lost.example/");
  lost->Timeout(0.05);
  Answered(lost);
  EXPECT_EQ(Answered(WebRequest::Get(server.Url("/text"))).Text(), "hello");
  // Lets the hanging lookup go on, which would otherwise loop for ever.
  silentNameService = false;
}

TEST_F(Web, OnlyRegularFilesAreRead) {
  Write("text");
  // Nobody writes into this pipe, so simply opening it to read would block, just as "/dev/zero"
  // would never come to an end. All of these have to be refused like a missing file.
  ASSERT_EQ(mkfifo((folder + "/pipe").c_str(), 0600), 0);
  for (const std::string& path : {folder + "/pipe", std::string("/dev/ptmx"), std::string("/dev/zero"), folder})
    EXPECT_EQ(Answered(WebRequest::Get("file://" + path)).Status(), 404) << path;
  // The file exists and is readable, with and without the scheme, yet a request made for the web
  // alone must not touch it.
  for (const std::string& address : {"file://" + file, file})
    EXPECT_EQ(Answered(WebRequest::GetFromWeb(address)).Result(), WebResult::ConnectionError) << address;
}

TEST_F(Web, DisposingSilencesAndFreesTheFile) {
  // The first answer is slowed down so that Dispose comes in the middle of it; the second request
  // gets the fast one.
  server.Once("/slow", {.body = std::string(100'000, 'x'), .speed = 20'000});
  server.Serve("/slow", std::string(100'000, 'x'));
  bool answered = false;
  auto request = WebRequest::Get(server.Url("/slow"));
  request->ResumeFile(file);
  request->Send([&](WebRequest&) { answered = true; });
  // Once bytes are counted, the file is open and being written, which is the state that Dispose
  // has to deal with.
  ASSERT_TRUE(WaitFor([&] { return request->DownloadedBytes() > 0; }));
  EXPECT_EQ(request->TotalBytes(), 100'000u);
  request->Dispose();
  // Written right after Dispose: a late byte of the old transfer would spoil this text, which is
  // read again at the end.
  Write("new");
  request = WebRequest::Get(server.Url("/slow"));
  // Both limits are wide enough for this answer and must not disturb it: at 1,000,000 bytes a
  // second, 100,000 take a tenth of a second.
  request->StallTimeout(60);
  request->SpeedLimit(1'000'000);
  Answered(request);
  EXPECT_EQ(request->Text().size(), 100'000u);
  EXPECT_FALSE(answered);
  EXPECT_EQ(Read(file), "new");
}

TEST_F(Web, CertificatesAreCheckedAgainstTheHostName) {
  TestServer secure("game.example");
  secure.Serve("/", "safe");
  std::string port = ":" + std::to_string(secure.Port());
  // An empty `host` or `address` leaves that setting out. A failed request gives an empty text, so
  // "safe" means that the certificate was accepted.
  auto ask = [&](const std::string& url, const char* host, const char* address) {
    auto request = WebRequest::Get(url);
    if (*host) request->Header("Host", host);
    if (*address) request->ConnectTo(address);
    return Answered(request).Text();
  };
  EXPECT_EQ(ask("https://game.example" + port, "", "127.0.0.1"), "");  // not trusted yet
  WebRequest::CertificateAuthority(secure.CertificateFile());
  EXPECT_EQ(ask("https://game.example" + port, "", "127.0.0.1"), "safe");
  // This address names the server by number. With the "Host" header the certificate is checked
  // against "game.example" and fits; without it, or with another name, it must not.
  EXPECT_EQ(ask(secure.Url("/"), "game.example", ""), "safe");
  EXPECT_EQ(ask(secure.Url("/"), "", ""), "");
  EXPECT_EQ(ask(secure.Url("/"), "other.example", ""), "");
  // The setting holds for all requests, so the tests that follow need the system's certificates
  // back.
  WebRequest::CertificateAuthority("");
}

TEST_F(Web, AnAddressIsThatOfItsServerAlone) {
  const std::string port = ":" + std::to_string(server.Port());
  server.Serve("/text", {.body = "hello"});
  // Leads to the same host again, for which the given address still holds. No name service knows
  // that host, so the text can only come by way of ConnectTo.
  server.Redirect("/on", "http://game.example" + port + "/text");
  // Leads to another host. If the given address were used for that one too, "hello" would come
  // back instead of nothing.
  server.Redirect("/away", "http://127.0.0.2" + port + "/text");  // where nobody listens
  for (auto [path, text] : {std::pair("/on", "hello"), {"/away", ""}}) {
    auto request = WebRequest::Get("http://game.example" + port + path);
    request->ConnectTo("127.0.0.1");
    EXPECT_EQ(Answered(request).Text(), text) << path;
  }
}

TEST_F(Web, PackagedFilesAreReadThroughTheSameRequests) {
  Write("packaged text");
  Folders::PackagedAssets(folder + "/below");
  // Packaged files can be plain files or reachable by requests alone. The same requests have to
  // work in both cases, while a plain stream opens the file only in the first.
  for (bool byWebOnly : {false, true}) {
    Folders::PackagedByWebOnly(byWebOnly);
    std::string path = Folders::PackagedAssets() + "/file";
    EXPECT_EQ(std::ifstream(path).good(), !byWebOnly);
    EXPECT_EQ(Answered(WebRequest::Get(byWebOnly ? path : "file://" + path)).Text(), "packaged text");
    auto part = WebRequest::Get(path);
    // Both ends are included: bytes 2, 3 and 4 of "packaged text" are "cka".
    part->Range(2, 4);
    EXPECT_EQ(Answered(part).Text(), "cka");
    EXPECT_EQ(Answered(WebRequest::Get(path + "x")).Status(), 404);
  }
  Folders::PackagedByWebOnly(false);
}

}  // namespace
