// What the sample world has in the cloud, for one machine: a bucket for the chat's media, and the publisher's notice and pay code.
//   cloud_server [PORT]      0, or none, takes any free port; CLOUD_KEY holds the bucket's key pair as ID:SECRET
// Objects are kept in memory. POST /refuse and /accept tell the bucket how to meet uploads.
#include <httplib.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <filesystem>
#include <thread>

#include "sample/server/ServerLife.h"

namespace {

using httplib::Request;
using httplib::Response;

// OpenSSL takes unsigned bytes where string views hold plain chars; only the pointer type changes.
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

// Gives raw bytes, as many as the kind of digest has: 16 for MD5, 32 for SHA-256.
std::string Digest(const EVP_MD* kind, std::string_view text) {
  std::string digest(size_t(EVP_MD_size(kind)), 0);
  EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, kind, nullptr);
  return digest;
}

// The 32 raw bytes are the size of a SHA-256 result. They are not hex, because `IsSigned` uses
// each result as the key for the next.
std::string Hmac(std::string_view key, std::string_view text) {
  std::string mac(32, 0);
  HMAC(EVP_sha256(), key.data(), int(key.size()), Bytes(text), text.size(), reinterpret_cast<unsigned char*>(mac.data()), nullptr);
  return mac;
}

std::string Hex(std::string_view bytes) {
  std::string text;
  // The byte has to be unsigned: a negative char would index before the digits. 0xA7 gives "a7".
  for (unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}

std::string Base64(std::string_view bytes) {
  // EVP_EncodeBlock writes four characters for each three bytes begun, and a closing zero. For the
  // 16 bytes of an MD5 that is 24 and 1, well within the 36 here. The resize then cuts the text to
  // the count returned, which leaves out the zero.
  std::string text(bytes.size() * 2 + 4, 0);
  text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Bytes(bytes), int(bytes.size()))));
  return text;
}

// An empty text gives no parts, and a separator at the very end adds none: "a:" gives one part,
// "a::b" three.
std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) parts.push_back(part);
  return parts;
}

// Signature version 4, over the content that really came.
bool IsSigned(const Request& request, const std::string& keyId, const std::string& secret) {
  static const std::regex form("AWS4-HMAC-SHA256 Credential=([^/]+)/([^,]+), SignedHeaders=([^,]+), Signature=(.{64})");
  const std::string authorization = request.get_header_value("Authorization");
  std::smatch said;
  // A match also promises that the signature has exactly 64 characters, on which the comparison at
  // the end relies.
  if (!std::regex_match(authorization, said, form) || said[1] != keyId) return false;
  // The empty line stands where the query string would go.
  std::string canonical = request.method + "\n" + request.target + "\n\n";
  // Headers are taken in the order in which the client lists them, as that order is part of what
  // it signed. One that is listed but did not come counts as empty.
  for (const std::string& name : Split(said[3], ';')) canonical += name + ":" + request.get_header_value(name.c_str()) + "\n";
  canonical += "\n" + said[3].str() + "\n" + Hex(Digest(EVP_sha256(), request.body));
  std::string key = "AWS4" + secret;
  // Each part of the credential's scope is folded into the key in turn, so a signature holds only
  // for the scope it names.
  for (const std::string& part : Split(said[2], '/')) key = Hmac(key, part);
  std::string wanted = Hex(Hmac(key, "AWS4-HMAC-SHA256\n" + request.get_header_value("x-amz-date") + "\n" + said[2].str() + "\n" +
                                         Hex(Digest(EVP_sha256(), canonical))));
  // Both sides are 64 characters long. The comparison takes the same time wherever they differ.
  return CRYPTO_memcmp(wanted.data(), said[4].str().data(), wanted.size()) == 0;
}

void Refuse(Response& reply, int status, const std::string& code) {
  reply.status = status;
  reply.set_content("<Error><Code>" + code + "</Code></Error>", "application/xml");
}

}  // namespace

int main(int count, char** words) {
  // Without the variable there are no parts, and a secret with a colon inside would make three;
  // both end in the usage message.
  auto key = Split(std::getenv("CLOUD_KEY") ? std::getenv("CLOUD_KEY") : "", ':');
  if (count > 2 || key.size() != 2) {
    std::fprintf(stderr, "CLOUD_KEY=ID:SECRET cloud_server [PORT]\n");
    return 2;
  }

  // The HTTP server answers from several threads, so the map needs the lock and the switch is
  // atomic.
  std::mutex lock;
  std::map<std::string, std::pair<std::string, std::string>> objects;  // content and its type
  std::atomic<bool> refuses = false;
  httplib::Server server;
  server.Get("/media", [&](const Request& request, Response& reply) {
    // With a good signature nothing is set, and the reply goes out as an empty success.
    if (!IsSigned(request, key[0], key[1])) Refuse(reply, 403, "SignatureDoesNotMatch");
  });
  server.Put("/media/(.+)", [&](const Request& request, Response& reply) {
    // The order decides which error is seen: a bad signature comes before a bad digest, and the
    // switch only meets uploads that are otherwise in order.
    if (!IsSigned(request, key[0], key[1])) return Refuse(reply, 403, "SignatureDoesNotMatch");
    if (request.get_header_value("Content-MD5") != Base64(Digest(EVP_md5(), request.body))) return Refuse(reply, 400, "BadDigest");
    if (refuses) return Refuse(reply, 503, "SlowDown");
    std::lock_guard hold(lock);
    objects[request.matches[1]] = {request.body, request.get_header_value("Content-Type")};
  });
  server.Get("/media/(.+)", [&](const Request& request, Response& reply) {
    // Held until the content has been copied into the reply, since an upload under the same name
    // could replace it meanwhile.
    std::lock_guard hold(lock);
    auto found = objects.find(request.matches[1]);
    if (found == objects.end()) return Refuse(reply, 404, "NoSuchKey");
    reply.set_content(found->second.first, found->second.second.c_str());
  });
  server.Post("/(refuse|accept)", [&](const Request& request, Response&) { refuses = request.matches[1] == "refuse"; });
  server.Post("/ucenter2.0/entry/pageCommon.htm", [](const Request&, Response& reply) {
    reply.set_content(R"({"status":"1","data":{"noticeSwitch":"1"}})", "application/json");
  });
  // Found from the program's own place, so the working directory doesn't matter.
  server.set_mount_point("/shop", std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../made/account/web");
  server.set_keep_alive_timeout(1);

  int port = count > 1 ? std::atoi(words[1]) : 0;
  // The port that was bound, or -1: `bind_to_any_port` returns the port itself, `bind_to_port`
  // only whether it worked.
  port = port == 0 ? server.bind_to_any_port("127.0.0.1") : server.bind_to_port("127.0.0.1", port) ? port : -1;
  if (port < 0) {
    std::fprintf(stderr, "cloud server: can't listen\n");
    return 1;
  }
  // Binding came first, so the port is known before it is announced.
  std::thread([&] { server.listen_after_bind(); }).detach();
  sample::ServerLife::Listens("cloud server", port);
  sample::ServerLife::Follow([] {});
  // Returning from `main` would destroy the server and the map while the detached thread still
  // uses them.
  std::_Exit(0);  // it holds nothing that outlasts it
}
