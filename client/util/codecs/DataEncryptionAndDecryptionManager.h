#pragma once
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace SlgGame {

// Texts encrypted with AES, as Base64. The same text and key always give the same result: those who read it expect that.
// Any thread.
class DataEncryptionAndDecryptionManager {
 public:
  static DataEncryptionAndDecryptionManager& Inst();

  // Taken where a call names no key. None is built in: start-up sets the one of this deployment. 16, 24 or 32 bytes.
  std::string KeyValue() const;
  void KeyValue(std::string key);

  // None, and an error in the log, where that fails.
  std::optional<std::string> ConductEncryption(std::string_view content, std::string_view keyValue = {}) const;
  // "" where that fails.
  std::string ConductDecryption(std::string_view content, std::string_view keyValue = {}) const;

 private:
  mutable std::mutex lock_;
  std::string keyValue_;
};

}  // namespace SlgGame
