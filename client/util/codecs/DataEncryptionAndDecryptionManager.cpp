/*
 * Encrypts text with AES to Base64 and turns it back. Both public calls pick the key, either the
 * given or the stored one, and run Crypt, which throws on failure; they catch that, log it and
 * return an empty result. The lock guards only the stored key, which is copied out, so the
 * encryption itself runs without it.
 */
#include "util/codecs/DataEncryptionAndDecryptionManager.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/core/D.h"
#include "host/base/Base64.h"

namespace SlgGame {
namespace {

std::string Crypt(std::string_view input, std::string_view key, bool encrypt) {
  // The length of the key alone chooses the AES variant.
  const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_ecb()
                             : key.size() == 24 ? EVP_aes_192_ecb()
                             : key.size() == 32 ? EVP_aes_256_ecb()
                                                : nullptr;
  if (!cipher) throw std::invalid_argument("the key has " + std::to_string(key.size()) + " bytes");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
  auto bytes = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
  // Padding adds 1 to 16 bytes: 3 bytes become 16, and 16 become 32.
  std::string output(input.size() + 16, 0);
  auto* out = reinterpret_cast<unsigned char*>(output.data());
  int size = 0, rest = 0;
  // ECB takes no IV, hence the second nullptr. When decrypting, the last step checks the padding:
  // input that isn't made of whole blocks fails there, and so, as a rule, does a wrong key.
  if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, bytes(key), nullptr, encrypt) ||
      !EVP_CipherUpdate(context.get(), out, &size, bytes(input), int(input.size())) ||
      !EVP_CipherFinal_ex(context.get(), out + size, &rest))
    throw std::runtime_error("wrong length or key");
  // Cuts off the room that the two steps didn't fill.
  output.resize(size_t(size + rest));
  return output;
}

}  // namespace

DataEncryptionAndDecryptionManager& DataEncryptionAndDecryptionManager::Inst() {
  static DataEncryptionAndDecryptionManager manager;
  return manager;
}

std::string DataEncryptionAndDecryptionManager::KeyValue() const {
  std::lock_guard hold(lock_);
  return keyValue_;
}

void DataEncryptionAndDecryptionManager::KeyValue(std::string key) {
  std::lock_guard hold(lock_);
  keyValue_ = std::move(key);
}

std::optional<std::string> DataEncryptionAndDecryptionManager::ConductEncryption(std::string_view content,
                                                                                 std::string_view keyValue) const {
  try {
    // Both branches make a string that lives until Crypt has returned, so its view of the key
    // stays valid.
    return host::ToBase64(Crypt(content, keyValue.empty() ? KeyValue() : std::string(keyValue), true));
  } catch (const std::exception& error) {
    VlkGame::D::Error("[DataEncryptionAndDecryptionManager] ConductEncryption error : {0}", error.what());
    return {};
  }
}

std::string DataEncryptionAndDecryptionManager::ConductDecryption(std::string_view content, std::string_view keyValue) const {
  try {
    return Crypt(host::FromBase64(content), keyValue.empty() ? KeyValue() : std::string(keyValue), false);
  } catch (const std::exception& error) {
    VlkGame::D::Error("[DataEncryptionAndDecryptionManager] ConductDecryption error : {0}", error.what());
    // A text that was empty when encrypted gives the same result; only the log tells the two
    // apart.
    return "";
  }
}

}  // namespace SlgGame
