/*
 * Checks that an encrypted stream gives back the plain bytes from any position, through its own
 * Read and through std::istream. Encrypt makes the input; Initialize then has to run as a routine
 * under the loop before Read works, and the callback tells when it is ready. The second test
 * covers streams that are destroyed or closed around that moment.
 */
#include "resources/GameStream.h"

#include <openssl/evp.h>

#include <istream>
#include <numeric>

#include "host/base/Md5.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using SlgGame::GameStream;

namespace {

// Only whole 16-byte blocks are encrypted, and a rest stays plain: of 5003 bytes the first 4992
// are encrypted and the last 11 are not. The key is the MD5 of the text, which has just the 16
// bytes that AES-128 takes.
std::vector<uint8_t> Encrypt(std::vector<uint8_t> plain, const std::string& keyText) {
  auto key = host::Md5(keyText);
  EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
  EVP_EncryptInit_ex(context, EVP_aes_128_ecb(), nullptr, key.data(), nullptr);
  // Without this the cipher would expect to add a padding block, and the length has to stay the
  // same.
  EVP_CIPHER_CTX_set_padding(context, 0);
  int done = 0;
  EVP_EncryptUpdate(context, plain.data(), &done, std::vector(plain).data(), int(plain.size() / 16 * 16));
  EVP_CIPHER_CTX_free(context);
  return plain;
}

TEST(GameStream, ReadsAnyPartOfAnEncryptedFile) {
  GameStream::AES_KEY = "fifteen letters";
  GameStream::KeyFactor = 7;
  std::vector<uint8_t> plain(5003);
  std::iota(plain.begin(), plain.end(), uint8_t(0));
  bool ready = false;
  // The key text is AES_KEY followed by the length times KeyFactor: 5003 * 7 = 35021.
  GameStream stream(Encrypt(plain, "fifteen letters35021"), [&](GameStream&) { ready = true; });
  std::vector<uint8_t> read(6000);
  EXPECT_THROW(stream.Read(read, 0, 1), std::logic_error);
  host::GameObject::Create("reader")->AddComponent<host::Component>()->StartRoutine(stream.Initialize());
  host::Loop::Run(5);
  host::Scene::UnloadAll();
  ASSERT_TRUE(ready);
  // From 4980 on, 23 bytes are left: 12 of the last encrypted block and the 11 plain ones.
  // Positions at or after the end are allowed and read 0 bytes.
  for (auto [from, count, expected] :
       {std::tuple(0, 3000, 3000), {17, 1, 1}, {990, 1100, 1100}, {4980, 100, 23}, {5001, 1, 1}, {5003, 5, 0}, {6000, 5, 0}}) {
    stream.Position(from);
    ASSERT_EQ(stream.Read(read, 0, count), expected) << from;
    EXPECT_TRUE(std::equal(read.begin(), read.begin() + expected, plain.begin() + std::min(from, 5003))) << from;
  }
  EXPECT_EQ(stream.Seek(-16, GameStream::SeekOrigin::End), 4987);
  EXPECT_EQ(stream.Seek(3, GameStream::SeekOrigin::Current), 4990);
  EXPECT_THROW(stream.Position(-1), std::out_of_range);

  std::istream in(&stream);
  char two[2];
  in.seekg(17);
  EXPECT_EQ(in.peek(), 17);
  EXPECT_TRUE(in.read(two, 2) && two[0] == 17 && two[1] == 18);
  // The last byte is 5002 % 256 = 138, so this also fails if a byte above 127 comes out negative.
  in.seekg(-1, std::ios::end);
  EXPECT_TRUE(in.get() == plain.back() && in.get() == EOF);
  stream.Close();
  EXPECT_THROW(stream.Read(read, 0, 1), std::logic_error);
}

TEST(GameStream, ItsReaderMayEndIt) {
  auto* reader = host::GameObject::Create("reader")->AddComponent<host::Component>();
  std::unique_ptr<GameStream> read;
  std::string heard;
  // The callback destroys the stream that is calling it, then uses its own capture. Forty
  // characters are too long for the usual in-place string buffer, so a capture that died with the
  // stream would likely show.
  read = std::make_unique<GameStream>(std::vector<uint8_t>(9), [&, name = std::string(40, 'r')](GameStream&) {
    read = nullptr;
    heard += name;
  });
  GameStream closed(std::vector<uint8_t>(9), [&](GameStream&) { heard += "closed"; });
  reader->StartRoutine(read->Initialize());
  reader->StartRoutine(closed.Initialize());
  // Closed after its routine was started but before the loop runs, so its callback must stay
  // silent.
  closed.Close();
  host::Loop::Run(5);
  host::Scene::UnloadAll();
  EXPECT_EQ(heard, std::string(40, 'r'));
}

}  // namespace
