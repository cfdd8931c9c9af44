/*
 * Cuts a microphone clip down to what was really recorded and writes that as an MP3, by way of a
 * temporary WAV file. GetRealAudio comes first and replaces the caller's clip; SaveAudioClipToMp3
 * needs that new clip together with its bytes, because WriteHeader takes the data length from the
 * clip and the file length from the stream. Both files have fixed names in the media folder, so
 * each voice overwrites the last.
 */
#include "platform/media/AudioUtils.h"

#include <filesystem>

#include "host/base/Numbers.h"
#include "host/sound/Microphone.h"
#include "host/sound/Mp3.h"
#include "host/sound/SoundSource.h"
#include "platform/media/CloudObjectStore.h"

namespace ZarnThird {
namespace {

constexpr int kHeaderSize = 44, kVoiceBitRate = 128;

}  // namespace

std::vector<uint8_t> AudioUtils::GetRealAudio(host::AudioClip*& recordedClip) {
  const host::AudioClip& whole = *recordedClip;
  int64_t count = host::Microphone::GetPosition();
  // A position of 0, or one past the end, gives no usable length: the whole clip is taken.
  if (count < 1 || count > whole.Samples()) count = whole.Samples();
  const auto samples = whole.Data().first(size_t(count * whole.Channels()));
  // This overwrites the caller's pointer, so the caller must have kept the old one to destroy that
  // clip later.
  recordedClip = new host::AudioClip({samples.begin(), samples.end()}, whole.Channels(), whole.Frequency());
  recordedClip->Name(whole.Name());

  std::vector<uint8_t> bytes;
  bytes.reserve(samples.size() * 2);
  for (float sample : samples) {
    // Clamped first, since 1.5 would become 49150 and not fit 16 bits. 0.5 gives 16383, stored as
    // FF 3F, the low byte first.
    const int32_t value = host::Truncate(std::clamp(sample, -1.0f, 1.0f) * 32767);
    bytes.push_back(uint8_t(value));
    bytes.push_back(uint8_t(value >> 8));
  }
  return bytes;
}

void AudioUtils::SaveAudioClipToMp3(const host::AudioClip* clip, std::span<const uint8_t> data,
                                    const Func<void, const std::string&>& callback) {
  auto& store = CloudObjectStore::Inst();
  const std::string wave = store.GetRealPathByRealName(store.RECORDED_WAVE),
                    mp3 = store.GetRealPathByRealName(store.RECORDED_VOICE);
  std::ofstream stream = CreateEmpty(wave);
  stream.write(reinterpret_cast<const char*>(data.data()), std::ssize(data));
  WriteHeader(stream, clip);
  stream.close();
  // Looked at after close, so that a failure in writing out the last buffered bytes counts too.
  if (!stream) throw std::runtime_error("Cannot write " + wave);
  WaveToMP3(wave, mp3, kVoiceBitRate);
  std::filesystem::remove(wave);
  if (callback) callback(mp3);
}

void AudioUtils::WaveToMP3(const std::string& waveFileName, const std::string& mp3FileName, int bitRate) {
  host::WaveFileToMp3(waveFileName, mp3FileName, bitRate);
}

std::ofstream AudioUtils::CreateEmpty(const std::string& filepath) {
  std::ofstream stream(filepath, std::ios::binary);
  if (!(stream << std::string(kHeaderSize, 0))) throw std::runtime_error("Cannot write " + filepath);
  return stream;
}

void AudioUtils::WriteHeader(std::ostream& stream, const host::AudioClip* clip) {
  auto put = [&](int64_t number, int bytes) {
    // Lowest byte first, as WAV wants it: 44100 in four bytes is 44 AC 00 00.
    for (int i = 0; i < bytes; ++i) stream.put(char(number >> 8 * i));
  };
  // The length includes the header. One second of mono at 44100 Hz is 88244 bytes: RIFF gets
  // 88236, without its own first 8, and the data part 88200.
  const int64_t length = stream.seekp(0, std::ios::end).tellp(), block = clip->Channels() * 2;
  stream.seekp(0) << "RIFF";
  put(length - 8, 4);
  stream << "WAVEfmt ";
  put(16, 4);  // the bytes of the format
  put(1, 2);   // PCM
  put(clip->Channels(), 2);
  put(clip->Frequency(), 4);
  put(clip->Frequency() * block, 4);
  put(block, 2);
  put(16, 2);  // bits a sample
  stream << "data";
  put(clip->Samples() * block, 4);
}

}  // namespace ZarnThird
