/*
 * Records the mix that the mixer hands out and measures it, so that a test can check what is
 * heard. An Ear listens from its construction to its destruction and keeps all samples, left and
 * right in turn; Level and Loudness look at the latest of them. Tone makes a WAV file of a quiet
 * sine to play, and Level can then look for its frequency in the mix.
 */
#pragma once
// For tests and the tour: listens to the mix, and makes sounds to listen to.
#include <cmath>
#include <complex>
#include <numbers>
#include <string>
#include <vector>

#include "host/sound/Mixer.h"

namespace host {

class Ear : public Tracked {
 public:
  enum Side { kLeft, kRight, kBoth };

  Ear() { Mixer::Heard() += {this, &Ear::Hear}; }
  ~Ear() { Mixer::Heard() -= {this, &Ear::Hear}; }

  // How strong that tone was in the last so many seconds.
  float Level(float hertz, float seconds = 0.1f, Side side = kBoth) const {
    if (side == kBoth) return (Level(hertz, seconds, kLeft) + Level(hertz, seconds, kRight)) / 2;
    size_t frames = std::min(size_t(seconds * Mixer::kRate), samples_.size() / 2);
    // Goes back whole frames from the end; the side, 0 or 1, then picks the channel.
    const float* at = samples_.data() + samples_.size() - frames * 2 + side;
    // Turns against the samples at the tone's frequency, so that this tone adds up while others
    // largely cancel out. Twice the mean length is its amplitude: a sine of 0.2 gives about 0.2.
    std::complex<double> sum, phase = 1, turn = std::polar(1.0, 2 * std::numbers::pi * hertz / Mixer::kRate);
    for (size_t i = 0; i < frames; ++i, phase *= turn) sum += phase * double(at[i * 2]);
    return frames ? float(2 * std::abs(sum) / double(frames)) : 0;
  }
  // Of everything.
  float Loudness(float seconds = 0.1f, Side side = kBoth) const {
    size_t count = std::min(size_t(seconds * Mixer::kRate) * 2, samples_.size());
    double sum = 0;
    for (size_t i = samples_.size() - count; i < samples_.size(); ++i)
      if (side == kBoth || i % 2 == side) sum += samples_[i] * samples_[i];
    return count ? float(std::sqrt(sum / double(count))) : 0;
  }
  std::string AllAsWav() const { return Wav(samples_, 2, Mixer::kRate); }

  static std::string Tone(float hertz, float seconds) {
    constexpr int kRate = 24'000;
    std::vector<float> samples(size_t(seconds * kRate));
    for (size_t i = 0; i < samples.size(); ++i)
      samples[i] = float(0.2 * std::sin(2 * std::numbers::pi * hertz * double(i) / kRate));
    return Wav(samples, 1, kRate);
  }

 private:
  void Hear(std::span<const float> samples) { samples_.insert(samples_.end(), samples.begin(), samples.end()); }

  static std::string Wav(std::span<const float> samples, uint32_t channels, uint32_t rate) {
    auto words = [](std::initializer_list<uint32_t> all) {
      return std::string(reinterpret_cast<const char*>(all.begin()), all.size() * 4);
    };
    auto bytes = uint32_t(samples.size_bytes());
    constexpr uint32_t kFloats = 3;
    // The size counts what follows it: 4 bytes for WAVE, 24 for the format block, 8 for the head
    // of the data, which makes 36, and the samples. Fields of 16 bits share a word, the first in
    // the lower half.
    return "RIFF" + words({36 + bytes}) + "WAVEfmt " +
           words({16, kFloats | channels << 16, rate, rate * channels * 4, channels * 4 | 32 << 16}) + "data" + words({bytes}) +
           std::string(reinterpret_cast<const char*>(samples.data()), bytes);
  }

  std::vector<float> samples_;
};

}  // namespace host
