#pragma once
// The samples of one sound, and how they are read in turn.
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// It never changes. A short one is held decoded; of a long one only the beginning is, and the rest streams.
class Wave {
 public:
  Wave(std::vector<float> samples, int channels, int rate);
  // Of an Ogg, WAV or MP3 file. `whole`: all of it is decoded, unless that takes more than 64 MB. Any thread. Throws
  // std::runtime_error where that is no sound of one or two channels.
  Wave(std::string_view file, bool whole);
  ~Wave();
  static bool IsMp3(std::string_view file);

  int Channels() const { return channels_; }
  int Rate() const { return rate_; }
  int64_t Frames() const { return frames_; }
  double Seconds() const { return double(frames_) / rate_; }
  bool Streams() const { return !file_.empty(); }
  std::span<const float> Decoded() const { return samples_; }  // the channels of a frame side by side

 private:
  friend class WaveReader;
  friend class Voice;
  std::vector<float> samples_;
  std::string file_;
  int channels_ = 1, rate_ = 1;
  int64_t frames_ = 0;
  mutable unsigned buffer_ = 0;  // the mixer's copy, from the first play on
};

class WaveReader {
 public:
  WaveReader(const Wave& wave, int64_t frame);
  ~WaveReader();
  // Says how many frames it has filled: fewer than there is room for at the end.
  size_t Read(std::span<float> samples);
  void Rewind() { frame_ = 0; }

 private:
  friend class Wave;
  class Decoder;
  const Wave& wave_;
  int64_t frame_;
  std::unique_ptr<Decoder> decoder_;
};

}  // namespace host
