#pragma once
// A web server on loopback, for tests and for the sample world. Its pages can misbehave on demand:
//
//   TestServer server;
//   server.Serve("/map.txt", "text");                      as long as the server lives
//   server.Once("/map.txt", {.status = 503});              the next request for it gets this instead
//   server.Once("/map.txt", {.body = "te", .cutAfter = 1});
//   WebRequest::Get(server.Url("/map.txt"))
//
// Every call is safe from any thread.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace host {

class TestServer {
 public:
  using Headers = std::vector<std::pair<std::string, std::string>>;

  struct Page {
    std::string body;
    int status = 200;
    Headers headers = {};
    bool ranges = true;          // answers a wanted part with that part; otherwise always with the whole
    size_t cutAfter = SIZE_MAX;  // drops the connection after so many bytes of the body
    int64_t speed = 0;           // bytes a second; 0 as fast as it goes
    bool silent = false;         // takes the request and never answers
  };
  struct Request {
    std::string method, path, body;
    Headers headers;
    std::string Header(std::string_view name) const;
  };

  // With a host name the server speaks TLS, with a certificate of its own for that name.
  explicit TestServer(const std::string& secureHost = {}, int port = 0);
  ~TestServer();

  // "http://127.0.0.1:PORT" + path, or https.
  std::string Url(std::string_view path = {}) const;
  int Port() const;
  // What a client has to trust.
  std::string CertificateFile() const;

  void Serve(const std::string& path, Page page);
  void Serve(const std::string& path, std::string body) { Serve(path, Page{std::move(body)}); }
  // All files of a folder, as they are when asked for. The speed is that of a Page.
  void ServeFolder(const std::string& path, const std::string& folder, int64_t speed = 0);
  void Redirect(const std::string& path, const std::string& url);
  // One request each, in order, before anything else that the path serves.
  void Once(const std::string& path, Page page);

  // What was asked so far; all paths or one.
  std::vector<Request> Requests(std::string_view path = {}) const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace host
