#pragma once
// A client of a bucket service that speaks S3: requests go to ENDPOINT/BUCKET/NAME, signed with the key pair. Every call
// blocks its thread, which may be any, until the service has answered.
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace host {

struct StorageError : std::runtime_error {
  StorageError(std::string code, const std::string& text, std::string requestId = "", std::string hostId = "")
      : runtime_error(code + ": " + text), code(std::move(code)), requestId(std::move(requestId)), hostId(std::move(hostId)) {}
  std::string code, requestId, hostId;
};

class ObjectStorage {
 public:
  struct Config {
    bool checkMd5 = false;    // the service refuses what arrives changed
    int32_t timeout = 0;      // milliseconds without progress; 0 or less takes a minute
    int64_t customEpoch = 0;  // the time to sign with, in seconds; 0 takes the device's
  };
  struct PutResult {
    std::string state;  // the caller's
    std::optional<StorageError> error;
    void End() const {
      if (error) throw *error;
    }
  };

  // An endpoint without a scheme is spoken to over TLS. Changes to `config` hold from the next request on.
  ObjectStorage(std::string endpoint, std::string keyId, std::string secret, std::shared_ptr<const Config> config);

  // Both throw StorageError for a name that no bucket or object can have. This one also where the service doesn't tell.
  bool DoesBucketExist(const std::string& bucket) const;
  PutResult Put(const std::string& bucket, const std::string& name, std::string_view content, const std::string& contentType,
                std::string state) const;

  // The "Authorization" header that signs all these headers. Their names are in lower case; "x-amz-date" and
  // "x-amz-content-sha256" are among them.
  using Headers = std::map<std::string, std::string>;
  std::string Authorization(const std::string& method, const std::string& path, const Headers& headers) const;

 private:
  struct Reply;
  std::string Address(const std::string& bucket) const;
  Reply Ask(const std::string& url, std::optional<std::string_view> content, const std::string& contentType) const;

  std::string endpoint_, keyId_, secret_;
  std::shared_ptr<const Config> config_;
};

}  // namespace host
