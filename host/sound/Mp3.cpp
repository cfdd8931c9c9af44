/*
 * Encodes 16-bit samples with LAME into an MP3 in memory, and does the same for a WAV file on
 * disk. WaveFileToMp3 reads everything through libsndfile, hands it to EncodeMp3 and writes only
 * once that has succeeded. Failures are thrown, and the owning pointers close LAME and the sound
 * file on every path.
 */
#include "host/sound/Mp3.h"

#include <lame/lame.h>
#include <sndfile.h>

#include <memory>
#include <stdexcept>
#include <vector>

#include "host/base/Files.h"

namespace host {
namespace {

constexpr int kRates[] = {8000, 11025, 12000, 16000, 22050, 24000, 32000, 44100, 48000};
constexpr size_t kLastFrames = 7200;  // bytes; LAME asks for this much room beyond 1.25 a sample

}  // namespace

std::string EncodeMp3(std::span<const int16_t> samples, int channels, int rate, int preset) {
  std::unique_ptr<lame_global_flags, decltype(&lame_close)> owned(lame_init(), lame_close);
  lame_t lame = owned.get();
  if (!lame || channels < 1 || channels > 2 || rate < 1) throw std::runtime_error("An MP3 has one or two channels, and a rate");
  lame_set_num_channels(lame, channels);
  lame_set_in_samplerate(lame, rate);
  // LAME resamples to the nearest of these: 30000 becomes 32000, 96000 becomes 48000. Between two
  // equally near ones the lower wins, as min keeps the first.
  lame_set_out_samplerate(lame, std::ranges::min(kRates, {}, [&](int known) { return std::abs(known - rate); }));
  lame_set_preset(lame, preset);
  lame_set_write_id3tag_automatic(lame, 0);
  if (lame_init_params(lame) < 0) throw std::runtime_error("LAME refuses the sound's format");

  const size_t frames = samples.size() / size_t(channels);
  // Sized by the rate after resampling: 96000 frames at 96 kHz count as 48000.
  const size_t encodedFrames = size_t(double(frames) * lame_get_out_samplerate(lame) / rate);
  // At 8 kHz the highest bit rate takes more than LAME's own estimate.
  std::string file(encodedFrames * 3 + 2 * kLastFrames, 0);
  auto* bytes = reinterpret_cast<unsigned char*>(file.data());
  int size = channels == 1
                 ? lame_encode_buffer(lame, samples.data(), samples.data(), int(frames), bytes, int(file.size()))
                 : lame_encode_buffer_interleaved(lame, const_cast<short*>(samples.data()), int(frames), bytes, int(file.size()));
  // The flush brings out what LAME still holds back, right behind the first part. A negative size
  // passes through, so one check covers both calls.
  int rest = size < 0 ? size : lame_encode_flush(lame, bytes + size, int(file.size()) - size);
  if (rest < 0) throw std::runtime_error("LAME can't encode the sound");
  file.resize(size_t(size + rest));
  // The first frame was left free for the length, which players can't tell from a bit rate that varies.
  lame_get_lametag_frame(lame, bytes, file.size());
  return file;
}

void WaveFileToMp3(const std::string& wavePath, const std::string& mp3Path, int preset) {
  SF_INFO info{};
  std::unique_ptr<SNDFILE, decltype(&sf_close)> wave(sf_open(wavePath.c_str(), SFM_READ, &info), sf_close);
  if (!wave || (info.format & SF_FORMAT_TYPEMASK) != SF_FORMAT_WAV) throw std::runtime_error(wavePath + " is no WAV file");
  std::vector<int16_t> samples(size_t(info.frames * info.channels));
  // The header may promise more frames than the file holds; the vector shrinks to what was read.
  samples.resize(size_t(sf_read_short(wave.get(), samples.data(), std::ssize(samples))));
  WriteFile(mp3Path, EncodeMp3(samples, info.channels, info.samplerate, preset));
}

}  // namespace host
