#pragma once
// What libvideo.so gives: it brings FFmpeg along and is loaded with the first video. Used by host/video alone.
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "host/base/Math.h"

namespace host {

class VideoDecoder {
 public:
  virtual ~VideoDecoder() = default;
  virtual int Width() const = 0;
  virtual int Height() const = 0;
  virtual double Duration() const = 0;  // seconds
  // The next picture, the lowest row first, and when it is shown. False at the end, with an error where it broke off.
  virtual bool Next(std::vector<Color32>& pixels, double& time, std::string& error) = 0;
  // The next picture will be the first at this time or after it.
  virtual void Seek(double seconds) = 0;

  struct Sound {
    std::vector<float> samples;  // the channels of a frame side by side
    int channels = 0, rate = 0;
  };
  // All of it, up to ten minutes; no samples where it has none. Once, before the first picture.
  virtual Sound ReadSound() = 0;

  // None with the reason in `error`. Once `ending` is true, all reading fails.
  static std::unique_ptr<VideoDecoder> Open(const std::string& path, const std::atomic<bool>& ending, std::string& error);
  // The one function of libvideo.so, "OpenVideo".
  using Opener = VideoDecoder* (*)(const std::string& path, const std::atomic<bool>& ending, std::string& error);
};

}  // namespace host
