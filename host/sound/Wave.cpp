/*
 * Decodes sound files from memory with libsndfile and hands out their frames in turn. A Wave
 * decodes itself whole or, if it is too long, keeps its first second along with the file's bytes.
 * WaveReader copies from the decoded samples first and opens a decoder of its own once a streaming
 * wave goes beyond them. Playback can thus begin without decoding, and several readers can share
 * one wave, each with its own position.
 */
#include "host/sound/Wave.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <sndfile.h>

#include <algorithm>
#include <stdexcept>

namespace host {
namespace {

constexpr int kLongSeconds = 6;
// 64 MB: three minutes of music, a quarter of an hour of speech. Silence packs so well that a small file could hold hours.
constexpr int64_t kMostWholeSamples = 1 << 24;

// An MP3 file may begin with texts on the song, one block or several: their length stands in four bytes of seven bits.
std::string_view WithoutTags(std::string_view file) {
  while (file.starts_with("ID3") && file.size() >= 10) {
    size_t length = 0;
    // The top bit of each byte is left out: the bytes 0, 0, 2, 1 give 2 * 128 + 1 = 257, and 267
    // bytes go with the header of ten. A length beyond the file leaves it empty.
    for (const char byte : file.substr(6, 4)) length = length << 7 | (byte & 0x7f);
    file.remove_prefix(std::min(10 + length, file.size()));
  }
  return file;
}

// The library reads twenty more kinds, which the game has no use for and players could attack it with.
bool IsKnownKind(std::string_view file) { return Wave::IsMp3(file) || file.starts_with("OggS") || file.starts_with("RIFF"); }

}  // namespace

class WaveReader::Decoder {
 public:
  explicit Decoder(std::string_view file) : bytes_(WithoutTags(file)) {
    // One table serves all decoders, since each call gets its decoder through the last argument.
    // The decoder holds a view, so the file's bytes must outlive it.
    static SF_VIRTUAL_IO memory{
        [](void* self) { return sf_count_t(static_cast<Decoder*>(self)->bytes_.size()); },
        [](sf_count_t by, int from, void* self) { return static_cast<Decoder*>(self)->Move(by, from); },
        [](void* to, sf_count_t count, void* self) { return static_cast<Decoder*>(self)->Copy(static_cast<char*>(to), count); },
        nullptr, [](void* self) { return static_cast<Decoder*>(self)->at_; }};
    if (IsKnownKind(bytes_)) file_ = sf_open_virtual(&memory, SFM_READ, &info, this);
  }
  ~Decoder() {
    if (file_) sf_close(file_);
  }

  bool IsSound() const {
    return file_ && info.channels <= 2 && info.samplerate >= 1000 && info.samplerate <= 384'000 && info.frames > 0;
  }
  size_t Read(int64_t frame, std::span<float> samples) {
    // Seeking is skipped when the read goes on where the last one ended, as it does while
    // streaming.
    if (frame != frame_ && sf_seek(file_, frame, SEEK_SET) < 0) return 0;
    sf_count_t count = std::max<sf_count_t>(sf_readf_float(file_, samples.data(), std::ssize(samples) / info.channels), 0);
    frame_ = frame + count;
    return size_t(count);
  }

  SF_INFO info{};

 private:
  sf_count_t Move(sf_count_t by, int from) {
    sf_count_t size = std::ssize(bytes_), base = from == SEEK_SET ? 0 : from == SEEK_CUR ? at_ : size;
    // The position stays between 0 and the size whatever is asked for, which Copy relies on.
    return at_ = base + std::clamp(by, -base, size - base);
  }
  sf_count_t Copy(char* to, sf_count_t count) {
    count = sf_count_t(bytes_.copy(to, size_t(count), size_t(at_)));
    at_ += count;
    return count;
  }

  std::string_view bytes_;
  sf_count_t at_ = 0, frame_ = 0;
  SNDFILE* file_ = nullptr;
};

Wave::Wave(std::vector<float> samples, int channels, int rate) : samples_(std::move(samples)), channels_(channels), rate_(rate) {
  if (channels < 1 || channels > 2 || rate < 1) throw std::invalid_argument("a sound has one or two channels, and a rate");
  frames_ = std::ssize(samples_) / channels;
  // Drops an incomplete last frame: five samples in stereo become two frames, four samples.
  samples_.resize(size_t(frames_ * channels));
}

Wave::Wave(std::string_view file, bool whole) {
  WaveReader::Decoder decoder(file);
  if (!decoder.IsSound()) throw std::runtime_error("it is no sound of one or two channels");
  channels_ = decoder.info.channels;
  rate_ = decoder.info.samplerate;
  frames_ = decoder.info.frames;
  // Dividing the limit avoids an overflow from a huge frame count. In stereo it is 8388608 frames,
  // nearly three minutes at 48000 Hz.
  const bool tooLong = whole ? frames_ > kMostWholeSamples / channels_ : Seconds() > kLongSeconds;
  // Keeping the bytes is what makes Streams() true, so this has to come before the samples are
  // sized.
  if (tooLong) file_ = file;
  samples_.resize(size_t((Streams() ? rate_ : frames_) * channels_));
  size_t read = decoder.Read(0, samples_);
  if (read == 0) throw std::runtime_error("it can't be decoded");
  samples_.resize(read * size_t(channels_));
  samples_.shrink_to_fit();  // what a file says of its length may be wrong
  if (!Streams()) frames_ = int64_t(read);
}

bool Wave::IsMp3(std::string_view file) {
  file = WithoutTags(file);
  return file.size() > 2 && file[0] == '\xff' && (file[1] & 0xe0) == 0xe0;
}

Wave::~Wave() {
  // Without a current context there is nothing that the call could delete from.
  if (buffer_ && alcGetCurrentContext()) alDeleteBuffers(1, &buffer_);
}

WaveReader::WaveReader(const Wave& wave, int64_t frame) : wave_(wave), frame_(frame) {}
WaveReader::~WaveReader() = default;

size_t WaveReader::Read(std::span<float> samples) {
  size_t channels = size_t(wave_.channels_), filled = 0;
  // At 48000 Hz, a streaming wave asked for 4096 frames from frame 47000 gives 1000 from its
  // decoded second, and the decoder adds 3096 from frame 48000.
  if (size_t at = size_t(frame_) * channels; at < wave_.samples_.size()) {
    filled = std::min(samples.size(), wave_.samples_.size() - at) / channels;
    std::copy_n(&wave_.samples_[at], filled * channels, samples.data());
  }
  if (wave_.Streams() && filled * channels < samples.size()) {
    if (!decoder_) decoder_ = std::make_unique<Decoder>(wave_.file_);
    filled += decoder_->Read(frame_ + int64_t(filled), samples.subspan(filled * channels));
  }
  frame_ += int64_t(filled);
  return filled;
}

}  // namespace host
