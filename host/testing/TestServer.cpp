/*
 * Answers GET, POST and PUT for every path from tables that the tests fill, with httplib listening
 * on loopback in a thread of its own. Under one lock a request is logged and its page copied out;
 * ranges, headers, cuts and pace are then worked out on that copy. Slow and silent pages sleep on
 * a condition variable, which the destructor signals before it stops the server and joins the
 * thread.
 */
#include "host/testing/TestServer.h"

#include <httplib.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <strings.h>
#include <unistd.h>

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <mutex>
#include <thread>

#include "host/base/Files.h"

namespace host {
namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Certificate = std::unique_ptr<X509, decltype(&X509_free)>;

// Issuer and subject are the same name and the key signs itself, so a client can take this one
// certificate as its root. The caller keeps the key.
Certificate MakeCertificate(const std::string& host, EVP_PKEY* key) {
  Certificate made(X509_new(), X509_free);
  // X.509 counts versions from zero: 2 stands for version 3, the one that has extensions.
  X509_set_version(made.get(), 2);
  ASN1_INTEGER_set(X509_get_serialNumber(made.get()), 1);
  // Valid from an hour ago, so a clock that lags a little still accepts it, until a day from now.
  X509_gmtime_adj(X509_getm_notBefore(made.get()), -3600);
  X509_gmtime_adj(X509_getm_notAfter(made.get()), 86400);
  X509_set_pubkey(made.get(), key);
  X509_NAME* name = X509_get_subject_name(made.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(host.c_str()), -1, -1, 0);
  X509_set_issuer_name(made.get(), name);
  // Clients match the host against the alternative name; CA:TRUE lets the certificate act as its
  // own authority.
  for (auto& [kind, value] :
       {std::pair(NID_subject_alt_name, "DNS:" + host), std::pair(NID_basic_constraints, std::string("CA:TRUE"))}) {
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
    X509_add_ext(made.get(), extension, -1);
    // X509_add_ext stores a copy, so this one has to be freed here.
    X509_EXTENSION_free(extension);
  }
  X509_sign(made.get(), key, EVP_sha256());
  return made;
}

}  // namespace

// Compares names without regard to case, as HTTP does, and gives the first match. A missing header
// looks the same as an empty one.
std::string TestServer::Request::Header(std::string_view name) const {
  for (auto& [key, value] : headers)
    if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
  return {};
}

// The lock guards stop, the three tables and the requests. Server, scheme, certificate file and
// port are set before the thread starts and are only read afterwards.
struct TestServer::Parts {
  std::unique_ptr<httplib::Server> server;
  std::string scheme = "http", certificateFile;
  int port = 0;
  std::thread thread;

  mutable std::mutex lock;
  std::condition_variable stopping;
  bool stop = false;
  std::map<std::string, Page> pages;
  std::map<std::string, std::deque<Page>> once;
  std::map<std::string, std::pair<std::string, int64_t>> folders;
  std::vector<Request> requests;

  // The caller holds the lock. Queued pages go first, then the fixed page, then the folders in the
  // order of their prefixes; a folder without the file passes the search on to the next.
  Page Find(const std::string& path) {
    auto first = once.find(path);
    if (first != once.end() && !first->second.empty()) {
      Page page = std::move(first->second.front());
      first->second.pop_front();
      return page;
    }
    if (auto found = pages.find(path); found != pages.end()) return found->second;
    for (auto& [prefix, served] : folders) {
      auto& [folder, speed] = served;
      // With prefix "/files/" and folder "/tmp/x", the path "/files/a.txt" becomes "/tmp/x/a.txt".
      std::string file = path.starts_with(prefix) ? folder + "/" + path.substr(prefix.size()) : "";
      if (!file.empty() && file.find("/../") == std::string::npos && std::filesystem::is_regular_file(file))
        return {.body = ReadFile(file), .speed = speed};
    }
    return {"not found", 404};
  }

  // False once the server stops.
  bool Wait(double seconds) {
    // The condition is checked before sleeping too, so a stop that came earlier ends the wait at
    // once.
    std::unique_lock guard(lock);
    return !stopping.wait_for(guard, std::chrono::duration<double>(seconds), [this] { return stop; });
  }

  void Answer(const httplib::Request& request, httplib::Response& reply) {
    Page page;
    {
      // The lock must be let go before the waits below: Wait takes it again, and other requests
      // need it meanwhile.
      std::lock_guard guard(lock);
      Request& seen = requests.emplace_back(Request{request.method, request.path, request.body});
      for (auto& [name, value] : request.headers) seen.headers.emplace_back(name, value);
      page = Find(request.path);
    }
    // Sleeps a minute at a time until the server stops, and only then falls through to a reply.
    while (page.silent && Wait(60)) {
    }
    std::string& body = page.body;
    auto& ranges = const_cast<httplib::Ranges&>(request.ranges);  // or the library cuts the body once more
    // Several ranges at once, or a page with a status other than 200, get the whole body.
    if (ranges.size() == 1 && page.ranges && page.status == 200) {
      auto [first, last] = ranges[0];
      ssize_t size = ssize_t(body.size());
      // httplib gives a suffix range a negative start and its length as the end: "bytes=-3" of 10
      // bytes becomes 7 to 9.
      if (first < 0) {
        first = std::max<ssize_t>(size - last, 0);
        last = size - 1;
      }
      // An open end arrives as a negative number, and an end past the body is pulled back to its
      // last byte.
      if (last < 0 || last >= size) last = size - 1;
      bool inside = first < size;
      page.status = inside ? 206 : 416;
      std::string place = inside ? std::to_string(first) + "-" + std::to_string(last) : "*";
      page.headers.emplace_back("Content-Range", "bytes " + place + "/" + std::to_string(size));
      body = inside ? body.substr(size_t(first), size_t(last - first + 1)) : "";
    }
    // Cleared even if no part was cut, so that a page without ranges really sends its whole body.
    ranges.clear();
    reply.status = page.status;
    std::string type = "application/octet-stream";
    for (auto& [name, value] : page.headers) {
      if (name == "Content-Type") type = value;
      else reply.set_header(name, value);
    }
    // By default cutAfter is SIZE_MAX and speed 0, so ordinary pages leave here.
    if (page.cutAfter >= body.size() && page.speed <= 0) return reply.set_content(body, type);
    // The provider runs after this method has returned, so it shares ownership of the page.
    auto held = std::make_shared<Page>(std::move(page));
    size_t size = held->body.size();
    reply.set_content_provider(size, type, [this, held](size_t offset, size_t left, httplib::DataSink& sink) {
      // The full size has been announced already. With 10 bytes and cutAfter 4, four are sent; at
      // offset 4 the piece is 0, and returning false makes httplib drop the connection.
      size_t end = std::min(held->body.size(), held->cutAfter);
      size_t piece = std::min(end - std::min(offset, end), left);
      if (held->speed > 0) {
        // A twentieth of the speed goes out every 0.05 seconds: 1000 bytes a second makes pieces
        // of 50. The minimum of one byte means that speeds below 20 run at about 20.
        piece = std::min<size_t>(piece, size_t(std::max<int64_t>(held->speed / 20, 1)));
        if (!Wait(0.05)) return false;
      }
      return piece > 0 && sink.write(held->body.data() + offset, piece);
    });
  }
};

TestServer::TestServer(const std::string& secureHost, int port) : parts_(std::make_unique<Parts>()) {
  Parts& parts = *parts_;
  if (secureHost.empty()) {
    parts.server = std::make_unique<httplib::Server>();
  } else {
    Key key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    Certificate certificate = MakeCertificate(secureHost, key.get());
    parts.scheme = "https";
    parts.certificateFile = std::filesystem::temp_directory_path() / ("certificate-XXXXXX");
    // mkstemp fills in the name in place, so certificateFile holds the real path from here on.
    int file = mkstemp(parts.certificateFile.data());
    std::FILE* out = fdopen(file, "w");
    PEM_write_X509(out, certificate.get());
    std::fclose(out);
    // The TLS context keeps references of its own, so key and certificate may go at the end of
    // this block.
    parts.server = std::make_unique<httplib::SSLServer>(certificate.get(), key.get());
  }
  auto answer = [&parts](const httplib::Request& request, httplib::Response& reply) { parts.Answer(request, reply); };
  parts.server->Get(".*", answer);
  parts.server->Post(".*", answer);
  parts.server->Put(".*", answer);
  parts.server->set_keep_alive_max_count(1);  // or the end waits for idle connections
  parts.server->set_tcp_nodelay(true);
  // bind_to_port gives a bool and bind_to_any_port the chosen port, hence the two forms. Binding
  // before the thread starts makes Url valid as soon as the constructor returns.
  parts.port = port ? (parts.server->bind_to_port("127.0.0.1", port) ? port : 0) : parts.server->bind_to_any_port("127.0.0.1");
  if (parts.port <= 0) throw std::runtime_error("No port for the server");
  parts.thread = std::thread([&parts] { parts.server->listen_after_bind(); });
}

// Waiting handlers are released first, because the join would otherwise last as long as their
// pages do.
TestServer::~TestServer() {
  {
    // Set under the lock, or a handler between its check and its sleep could miss the signal.
    std::lock_guard guard(parts_->lock);
    parts_->stop = true;
  }
  parts_->stopping.notify_all();
  while (!parts_->server->is_running()) std::this_thread::yield();  // stopping earlier would be forgotten
  parts_->server->stop();
  parts_->thread.join();
  if (!parts_->certificateFile.empty()) std::filesystem::remove(parts_->certificateFile);
}

std::string TestServer::Url(std::string_view path) const {
  return parts_->scheme + "://127.0.0.1:" + std::to_string(parts_->port) + std::string(path);
}
int TestServer::Port() const { return parts_->port; }
std::string TestServer::CertificateFile() const { return parts_->certificateFile; }

void TestServer::Serve(const std::string& path, Page page) {
  std::lock_guard guard(parts_->lock);
  parts_->pages[path] = std::move(page);
}
// The path is a prefix, and the files are read anew for each request.
void TestServer::ServeFolder(const std::string& path, const std::string& folder, int64_t speed) {
  std::lock_guard guard(parts_->lock);
  parts_->folders[path] = {folder, speed};
}
void TestServer::Redirect(const std::string& path, const std::string& url) {
  Serve(path, Page{.status = 302, .headers = {{"Location", url}}});
}
void TestServer::Once(const std::string& path, Page page) {
  std::lock_guard guard(parts_->lock);
  parts_->once[path].push_back(std::move(page));
}

// Gives copies. Requests to silent pages are among them, since they are logged before the wait.
std::vector<TestServer::Request> TestServer::Requests(std::string_view path) const {
  std::lock_guard guard(parts_->lock);
  std::vector<Request> found;
  for (const Request& request : parts_->requests)
    if (path.empty() || request.path == path) found.push_back(request);
  return found;
}

}  // namespace host
