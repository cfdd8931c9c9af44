/*
 * Sends signed requests to an S3 service, each over a curl handle of its own on the caller's
 * thread. A public call checks and escapes the names into an address and passes it to Ask, which
 * signs the headers, sends them and returns a Reply. Reply::Error then turns curl's result, the
 * status and the XML body into one StorageError or none. Nothing is kept from one request to the
 * next; the configuration is read afresh in each.
 */
#include "host/web/ObjectStorage.h"

#include <curl/curl.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/sha.h>

#include <chrono>

#include "host/base/Base64.h"
#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Format.h"
#include "host/base/Md5.h"
#include "host/base/Text.h"
#include "host/web/Transfer.h"
#include "host/web/UrlEscape.h"

namespace host {
namespace {

using Steady = std::chrono::steady_clock;
// 65,536 bytes: enough for an error's XML, and a bound on what a server can make us hold.
constexpr size_t kLongestReply = 1 << 16;

// Watches for a standstill instead of limiting the whole time, so that a large upload over a slow
// line may take as long as it needs.
struct Progress {
  std::chrono::milliseconds patience;
  Steady::time_point last = Steady::now();
  curl_off_t bytes = 0;

  static int Stalled(void* data, curl_off_t, curl_off_t down, curl_off_t, curl_off_t up) {
    auto& self = *static_cast<Progress*>(data);
    // Both directions count together: while the content goes up nothing comes down, and that is
    // progress too.
    const curl_off_t before = std::exchange(self.bytes, down + up);
    if (self.bytes != before) self.last = Steady::now();
    // Anything but 0 makes curl stop with CURLE_ABORTED_BY_CALLBACK, which Error() reports as
    // "Timeout". With a patience of 200 ms and the last byte at 1000 ms, 1200 still passes and
    // 1201 stops.
    return Steady::now() - self.last > self.patience;
  }
};

// curl takes a count other than `size` for a write error and ends the transfer, so a reply that is
// too long becomes a "ConnectionError". The piece that crosses the limit has been appended by
// then.
size_t Keep(char* data, size_t, size_t size, void* body) {
  auto& reply = *static_cast<std::string*>(body);
  reply.append(data, size);
  return reply.size() <= kLongestReply ? size : 0;
}

// The header wants the 16 raw bytes in Base64, not their hex text.
std::string ContentMd5(std::string_view content) {
  Md5Digest digest = Md5(content);
  return ToBase64(std::string(digest.begin(), digest.end()));
}

std::string Sha256Text(std::string_view content) {
  std::string digest(SHA256_DIGEST_LENGTH, 0);
  SHA256(reinterpret_cast<const uint8_t*>(content.data()), content.size(), reinterpret_cast<uint8_t*>(digest.data()));
  return HexText(digest);
}

// Returns 32 raw bytes, since each result serves as the key of the next round. They may hold
// zeros, so the length must come from the string and not from a terminator.
std::string Hmac(const std::string& key, std::string_view text) {
  std::string digest(SHA256_DIGEST_LENGTH, 0);
  HMAC(EVP_sha256(), key.data(), int(key.size()), reinterpret_cast<const uint8_t*>(text.data()), text.size(),
       reinterpret_cast<uint8_t*>(digest.data()), nullptr);
  return digest;
}

// No XML parser: it takes the text between the first plain "<name>" and the next "<", without
// decoding entities. In "<Code>Denied</Code>" `from` becomes 6, the next "<" is at 12, and 6
// characters are taken. Where no "<" follows, the rest of the text is returned.
std::string Element(const std::string& xml, const std::string& name) {
  size_t from = xml.find("<" + name + ">");
  if (from == xml.npos) return "";
  from += name.size() + 2;
  return xml.substr(from, xml.find('<', from) - from);
}

// UrlEscape leaves dots alone, and curl would resolve "." and ".." before sending: the request
// would go to another path than the signed one, perhaps into another bucket.
bool IsName(std::string_view part) { return !part.empty() && part != "." && part != ".."; }

}  // namespace

struct ObjectStorage::Reply {
  CURLcode result = CURLE_OK;
  long status = 0;
  std::string body;

  // The order matters: a transfer that broke off may have a status of 200 already, so curl's
  // result goes first. Redirects aren't followed, so a 3xx is an error too. An answer without XML,
  // as to HEAD, gets the code "HttpError".
  std::optional<StorageError> Error() const {
    if (result == CURLE_ABORTED_BY_CALLBACK) return StorageError("Timeout", "the transfer stands still");
    if (result != CURLE_OK) return StorageError("ConnectionError", curl_easy_strerror(result));
    if (status / 100 == 2) return {};
    std::string code = Element(body, "Code");
    return StorageError(code.empty() ? "HttpError" : code, Format("status {0} {1}", status, Element(body, "Message")),
                        Element(body, "RequestId"), Element(body, "HostId"));
  }
};

ObjectStorage::ObjectStorage(std::string endpoint, std::string keyId, std::string secret, std::shared_ptr<const Config> config)
    : endpoint_(std::move(endpoint)), keyId_(std::move(keyId)), secret_(std::move(secret)), config_(std::move(config)) {
  if (endpoint_.find("://") == endpoint_.npos) endpoint_.insert(0, "https://");
  if (!endpoint_.ends_with('/')) endpoint_ += '/';
}

std::string ObjectStorage::Address(const std::string& bucket) const {
  if (!IsName(bucket)) throw StorageError("InvalidBucketName", bucket);
  return endpoint_ + UrlEscape(bucket);
}

bool ObjectStorage::DoesBucketExist(const std::string& bucket) const {
  // Without content Ask sends a HEAD. A 404 is an answer here, so it is sorted out before Error()
  // would make a failure of it.
  Reply reply = Ask(Address(bucket), {}, "");
  if (reply.status == 404) return false;
  if (auto error = reply.Error()) throw *error;
  return true;
}

ObjectStorage::PutResult ObjectStorage::Put(const std::string& bucket, const std::string& name, std::string_view content,
                                            const std::string& contentType, std::string state) const {
  // Ask pastes this into a header line, where a line end would start another header.
  if (contentType.find_first_of("\r\n") != contentType.npos) throw std::invalid_argument("A content type holds a line end");
  std::string url = Address(bucket);
  // Each part is escaped by itself: "a b/c" becomes "a%20b/c", whereas escaping the whole name
  // would turn its slashes into "%2F".
  for (std::string_view part : Split(name, "/")) {
    if (!IsName(part)) throw StorageError("InvalidObjectName", name);
    url += "/" + UrlEscape(part);
  }
  return {std::move(state), Ask(url, content, contentType).Error()};
}

// Not left to libcurl: given a date of ours, 7.88 sends that header twice, and the signature fits no more.
std::string ObjectStorage::Authorization(const std::string& method, const std::string& path, const Headers& headers) const {
  // The signature wants the names sorted, which the map does by itself. Both strings list them in
  // the same order.
  std::string lines, names;
  for (auto& [name, value] : headers) {
    lines += name + ":" + value + "\n";
    names += (names.empty() ? "" : ";") + name;
  }
  // The scope starts with the day alone: "20231114T221320Z" gives
  // "20231114/us-east-1/s3/aws4_request".
  const std::string &date = headers.at("x-amz-date"), scope = date.substr(0, 8) + "/us-east-1/s3/aws4_request";
  // The empty line after the path stands for an empty query, so a path with a "?" can't be signed
  // here. The path must be escaped just as it is sent.
  const std::string request = method + "\n" + path + "\n\n" + lines + "\n" + names + "\n" + headers.at("x-amz-content-sha256");
  std::string key = "AWS4" + secret_;
  // Four rounds, for day, region, service and the closing word, each keyed with the result of the
  // one before.
  for (std::string_view part : Split(scope, "/")) key = Hmac(key, part);
  return Format("AWS4-HMAC-SHA256 Credential={0}/{1}, SignedHeaders={2}, Signature={3}", keyId_, scope, names,
                HexText(Hmac(key, "AWS4-HMAC-SHA256\n" + date + "\n" + scope + "\n" + Sha256Text(request))));
}

// No content means HEAD, any content, even an empty one, means PUT. A failed transfer doesn't
// throw; the caller finds it in the Reply.
ObjectStorage::Reply ObjectStorage::Ask(const std::string& url, std::optional<std::string_view> content,
                                        const std::string& contentType) const {
  const std::string authority = WebWorker::CertificateAuthority();  // first: the worker sets libcurl up
  // Declared before the handle and so freed after it: curl keeps only a pointer to the list.
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(nullptr, curl_slist_free_all);
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
  auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
  // The list is released first, because reset() would otherwise free the nodes that the returned
  // head still leads to.
  auto header = [&](const std::string& line) { headers.reset(curl_slist_append(headers.release(), line.c_str())); };

  Reply reply;
  Progress progress{std::chrono::milliseconds(config_->timeout > 0 ? config_->timeout : 60'000)};
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // waits for no name service that keeps silent
  if (!authority.empty()) set(CURLOPT_CAINFO, authority.c_str());
  set(CURLOPT_CONNECTTIMEOUT_MS, long(progress.patience.count()));
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, &Progress::Stalled);
  set(CURLOPT_XFERINFODATA, &progress);
  set(CURLOPT_WRITEFUNCTION, &Keep);
  set(CURLOPT_WRITEDATA, &reply.body);

  const size_t hostAt = url.find("://") + 3, pathAt = url.find('/', hostAt);
  const Date now = Date::Utc(config_->customEpoch ? config_->customEpoch * 1000 : Clock::UtcMilliseconds());
  Headers signedHeaders{{"host", url.substr(hostAt, pathAt - hostAt)},
                        {"x-amz-content-sha256", Sha256Text(content.value_or(""))},
                        {"x-amz-date", Format("{0:D4}{1:D2}{2:D2}T{3:D2}{4:D2}{5:D2}Z", now.year, now.month, now.day, now.hour,
                                              now.minute, now.second)}};
  // CUSTOMREQUEST makes a PUT of what curl would send as a POST. The size is given because the
  // content may hold zeros. curl doesn't copy the content, which must last until the transfer
  // ends, and a null pointer would make it ask a read callback instead, hence the "".
  if (content) {
    set(CURLOPT_CUSTOMREQUEST, "PUT");
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(content->size()));
    set(CURLOPT_POSTFIELDS, content->empty() ? "" : content->data());
    // Also keeps curl from adding its own type for forms.
    signedHeaders["content-type"] = contentType;
    if (config_->checkMd5) signedHeaders["content-md5"] = ContentMd5(*content);
  } else {
    set(CURLOPT_NOBODY, 1L);
  }
  // The very strings that get signed are sent, "host" included, so the two can't drift apart.
  for (auto& [name, value] : signedHeaders) header(name + ": " + value);
  header("Authorization: " + Authorization(content ? "PUT" : "HEAD", url.substr(pathAt), signedHeaders));
  set(CURLOPT_HTTPHEADER, headers.get());

  reply.result = curl_easy_perform(curl.get());
  // Stays 0 where no status line has arrived.
  curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &reply.status);
  return reply;
}

}  // namespace host
