/*
 * Measures two jobs of the chat's media, storing a voice message as MP3 and uploading a picture,
 * against the same work done directly with libmp3lame and libcurl. Both sides get the same input,
 * and the upload goes to a test server in this process. DataFolder redirects the persistent data
 * folder for as long as a measurement lasts.
 */
#include <curl/curl.h>
#include <lame/lame.h>

#include "benchmarks/Bench.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/sound/SoundSource.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "platform/media/AudioUtils.h"
#include "platform/media/CloudObjectStore.h"

using ZarnThird::AudioUtils;
using ZarnThird::CloudObjectStore;

namespace {

// The media folder stays out of the player's own data.
struct DataFolder : host::TempFolder {
  DataFolder() { host::Folders::PersistentData(*this / ""); }
  ~DataFolder() { host::Folders::PersistentData(before); }
  // Initialised before the constructor's body, so it holds the folder from before the change.
  const std::string before = host::Folders::PersistentData();
};

}  // namespace

RATIO("a voice message of 60 seconds into its file / bare libmp3lame", 1.1) {
  constexpr int kRate = 16'000;
  DataFolder folder;
  CloudObjectStore::Inst().InitDownloadUrl("");
  std::vector<float> samples(60 * kRate);
  for (size_t i = 0; i < samples.size(); ++i) samples[i] = 0.4f * std::sin(float(i) * 0.1f) * std::sin(float(i) * 0.0007f);
  // The second pointer keeps hold of the first clip, whichever one clip refers to after
  // GetRealAudio.
  host::AudioClip *whole = new host::AudioClip(samples, 1, kRate), *clip = whole;
  const auto bytes = AudioUtils::GetRealAudio(clip);
  // LAME asks for 1.25 times the samples plus 7,200 bytes at worst, 1,207,200 for 960,000 samples;
  // as 16-bit sound these take 1,920,000.
  std::vector<unsigned char> mp3(bytes.size());
  bench.Ours([&] { AudioUtils::SaveAudioClipToMp3(clip, bytes, {}); });
  bench.Theirs([&] {
    lame_t lame = lame_init();
    lame_set_num_channels(lame, 1);
    lame_set_in_samplerate(lame, kRate);
    lame_set_preset(lame, 128);
    lame_init_params(lame);
    auto* pcm = reinterpret_cast<const short*>(bytes.data());
    // With one channel only the left input is read, so the same pointer serves for both. The flush
    // then appends what the encoder still holds.
    int size = lame_encode_buffer(lame, pcm, pcm, int(samples.size()), mp3.data(), int(mp3.size()));
    lame_encode_flush(lame, mp3.data() + size, int(mp3.size()) - size);
    lame_close(lame);
  });
  host::DestroyNow(whole);
  host::DestroyNow(clip);
}

RATIO("a put of 4 MiB, signed and with its MD5 / bare libcurl, signed", 1.1) {
  DataFolder folder;
  host::TestServer server;
  server.Serve("/chat/a.png", "");
  host::WriteFile(folder / "a.png", std::string(4 << 20, 'x'));
  CloudObjectStore store;
  store.InitClient(server.Url(), "chat", "", "key", "secret", 5000);
  bench.Ours([&] { store.AsyncPutObjectProgress(folder / "a.png", "a.png", 1, "image/png"); });
  bench.Theirs([&] {
    // Read inside the timed part, because the other side starts from the file too.
    const std::string file = host::ReadFile(folder / "a.png");
    CURL* curl = curl_easy_init();
    curl_easy_setopt(curl, CURLOPT_URL, server.Url("/chat/a.png").c_str());
    curl_easy_setopt(curl, CURLOPT_AWS_SIGV4, "aws:amz:us-east-1:s3");
    curl_easy_setopt(curl, CURLOPT_USERPWD, "key:secret");
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, "PUT");
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, long(file.size()));
    // libcurl doesn't copy this data: the string must live until the transfer ends. The size is
    // given above, so no terminator is looked for.
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, file.data());
    curl_slist* headers = curl_slist_append(nullptr, "Content-Type: image/png");
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_perform(curl);
    curl_easy_cleanup(curl);
    // The list may be freed only once the transfer no longer uses it.
    curl_slist_free_all(headers);
  });
}
