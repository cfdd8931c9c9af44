/*
 * Runs the one shared manager through encrypting, decrypting and the failures that it logs. The
 * order matters: the first call relies on no key having been set, and later ones on key32 being
 * the stored key.
 */
#include "util/codecs/DataEncryptionAndDecryptionManager.h"

#include "engine/core/D.h"
#include "host/base/LogLines.h"

namespace {

TEST(DataEncryptionAndDecryptionManager, GivesBackTheTextOrReports) {
  auto& manager = SlgGame::DataEncryptionAndDecryptionManager::Inst();
  VlkGame::D::EnableError = true;
  host::LogLines log;
  const std::string key16 = "0123456789abcdef", key32 = key16 + key16;
  EXPECT_FALSE(manager.ConductEncryption("text"));  // no key yet
  manager.KeyValue(key32);
  // Reference value from: printf abc | openssl enc -aes-128-ecb -K 30313233343536373839616263646566 -base64
  EXPECT_EQ(manager.ConductEncryption("abc", key16), "HSWCHD4xHuotTdhjOiXBtQ==");
  // 24 characters of Base64 are 16 bytes, which is one block.
  EXPECT_EQ(manager.ConductEncryption("")->size(), 24u);
  // Removes the error that the missing key logged, so it doesn't spoil the check after the loop.
  log.Take();
  for (std::string text : {"", "城堡", "0123456789abcdef", "a longer text than one block holds"}) {
    auto packed = manager.ConductEncryption(text);
    ASSERT_TRUE(packed);
    EXPECT_EQ(manager.ConductDecryption(*packed, key32), text);
  }
  EXPECT_EQ(log.Take(), "");

  EXPECT_FALSE(manager.ConductEncryption("text", "12345678901234567890"));
  EXPECT_EQ(log.Take(), "[DataEncryptionAndDecryptionManager] ConductEncryption error : the key has 20 bytes\n");
  // YWJj is correct Base64, but its 3 bytes don't make a whole block.
  for (const char* broken : {"no text!", "YWJj", "abcde", ""}) {
    EXPECT_EQ(manager.ConductDecryption(broken), "") << broken;
    EXPECT_THAT(log.Take(), testing::HasSubstr("ConductDecryption error")) << broken;
  }
  // The manager outlives this test, so key32 mustn't stay in it.
  manager.KeyValue("");
  VlkGame::D::EnableError = false;
}

}  // namespace
