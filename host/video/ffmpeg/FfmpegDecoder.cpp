/*
 * Decodes video files with FFmpeg, behind the exported function OpenVideo. Open picks the best
 * video stream and its codec; Next draws frames from the codec, feeds it packets whenever it asks
 * for more, and converts each picture to RGBA. ReadSound runs through the same file first and then
 * rewinds it, so a call between pictures would send them back to the start. Everything shares one
 * read position, one packet and one frame, so a decoder serves one thread at a time.
 */
#include "host/video/VideoDecoder.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

namespace host {
namespace {

std::string Reason(int code) {
  char text[AV_ERROR_MAX_STRING_SIZE] = "";
  av_strerror(code, text, sizeof text);
  return text;
}

// Turns the packets of a sound stream into floats of one or two channels.
class SoundReader {
 public:
  static constexpr int kRate = 48'000;
  // Ten minutes: 48,000 times 600 is 28.8 million frames, about 230 MB as stereo floats.
  static constexpr size_t kMostFrames = size_t(kRate) * 600;

  SoundReader(const AVCodec* codec, const AVStream& stream) : codec_(avcodec_alloc_context3(codec)) {
    avcodec_parameters_to_context(codec_, stream.codecpar);
    codec_->thread_count = 1;
    codec_->pkt_timebase = stream.time_base;
    open_ = avcodec_open2(codec_, codec, nullptr) >= 0;
    // Mono stays mono; any other number of channels is mixed to two.
    sound.channels = codec_->ch_layout.nb_channels == 1 ? 1 : 2;
    sound.rate = kRate;
  }
  ~SoundReader() {
    swr_free(&resampler_);
    av_frame_free(&frame_);
    av_frame_free(&floats_);
    avcodec_free_context(&codec_);
  }

  // None for the end. False once it wants no more.
  bool Feed(const AVPacket* packet) {
    if (!open_) return false;
    avcodec_send_packet(codec_, packet);  // damaged packets are left out
    while (avcodec_receive_frame(codec_, frame_) >= 0) {
      // Some streams give only a number of channels. The resampler needs a layout to mix from, so
      // the usual one for that number is filled in.
      if (frame_->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
        av_channel_layout_default(&frame_->ch_layout, frame_->ch_layout.nb_channels);
      // Unref clears the whole frame, so layout, format and rate are set again each time;
      // swr_convert_frame allocates the samples by them.
      av_frame_unref(floats_);
      av_channel_layout_default(&floats_->ch_layout, sound.channels);
      floats_->format = AV_SAMPLE_FMT_FLT;
      floats_->sample_rate = kRate;
      // The first call sets the resampler up from the two frames. If the stream changes its format
      // later, the call fails, and the sound ends with what has been read so far.
      if (swr_convert_frame(resampler_, floats_, frame_) < 0) return false;
      auto* first = reinterpret_cast<const float*>(floats_->data[0]);
      sound.samples.insert(sound.samples.end(), first, first + floats_->nb_samples * sound.channels);
    }
    return sound.samples.size() < kMostFrames * size_t(sound.channels);
  }

  VideoDecoder::Sound sound;

 private:
  AVCodecContext* codec_;
  AVFrame *frame_ = av_frame_alloc(), *floats_ = av_frame_alloc();
  SwrContext* resampler_ = swr_alloc();
  bool open_ = false;
};

class FfmpegDecoder : public VideoDecoder {
 public:
  // Larger than any screen that the game runs on. Some pictures are kept ahead, and a small file may claim anything.
  static constexpr int64_t kMostPixels = 1 << 24;
  static constexpr size_t kMostMemory = 128 << 20;  // in one piece

  ~FfmpegDecoder() override {
    sws_freeContext(scaler_);
    av_frame_free(&frame_);
    av_packet_free(&packet_);
    avcodec_free_context(&codec_);
    avformat_close_input(&file_);
  }

  bool Open(const std::string& path, const std::atomic<bool>& ending, std::string& error) {
    AVDictionary* options = nullptr;
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    // A playlist would reach for other files, or wait for more of them for ever.
    av_dict_set(&options, "format_whitelist", "mov,matroska,ogg,avi,mpeg,mpegts", 0);
    file_ = avformat_alloc_context();
    // FFmpeg asks this while it waits for data, and gives up on anything but 0. The flag is kept
    // by address, so it must outlive the decoder.
    file_->interrupt_callback = {[](void* flag) { return int(*static_cast<std::atomic<bool>*>(flag)); },
                                 const_cast<std::atomic<bool>*>(&ending)};
    // The prefix keeps a name with a colon, such as "a:b.mp4", from being read as a protocol. On
    // failure this call frees file_ and sets it to null, which the destructor accepts.
    int code = avformat_open_input(&file_, ("file:" + path).c_str(), nullptr, &options);
    av_dict_free(&options);
    if (code >= 0) code = avformat_find_stream_info(file_, nullptr);
    const AVCodec* codec = nullptr;
    if (code >= 0) code = stream_ = av_find_best_stream(file_, AVMEDIA_TYPE_VIDEO, -1, -1, &codec, 0);
    if (code >= 0) {
      codec_ = avcodec_alloc_context3(codec);
      avcodec_parameters_to_context(codec_, Stream().codecpar);
      codec_->thread_count = 1;
      codec_->max_pixels = kMostPixels;
      code = avcodec_open2(codec_, codec, nullptr);
    }
    if (code < 0) {
      error = Reason(code);
      return false;
    }
    frame_ = av_frame_alloc();
    packet_ = av_packet_alloc();
    width_ = codec_->width;
    height_ = codec_->height;
    // Multiplied in 64 bits: 65,536 times 65,536 would wrap to 0 in 32 bits and pass.
    if (width_ > 0 && height_ > 0 && int64_t(width_) * height_ <= kMostPixels) return true;
    error = "its pictures have no fit size";
    return false;
  }

  int Width() const override { return width_; }
  int Height() const override { return height_; }
  double Duration() const override { return file_->duration > 0 ? double(file_->duration) / AV_TIME_BASE : 0; }

  bool Next(std::vector<Color32>& pixels, double& time, std::string& error) override {
    for (;;) {
      int code = avcodec_receive_frame(codec_, frame_);
      // The codec wants more input. At the end of the file Feed sends it null; it then gives the
      // frames it still holds, and after them AVERROR_EOF.
      if (code == AVERROR(EAGAIN)) {
        Feed();
        continue;
      }
      if (code == AVERROR_EOF) return false;
      if (code < 0) {
        error = Reason(code);
        return false;
      }
      int64_t shown = frame_->best_effort_timestamp;
      // Counted from the stream's start: with a time base of 1/90,000 and a start of 126,000, a
      // timestamp of 135,000 is 0.1 s.
      if (shown != AV_NOPTS_VALUE) time_ = double(shown - Start()) * av_q2d(Stream().time_base);
      time = time_;
      double rate = av_q2d(Stream().avg_frame_rate);
      time_ += rate > 0 ? 1 / rate : 0.04;  // for the next one, should it not say
      // A seek lands on a key frame at or before its target. For 0.25, the pictures of 0.0, 0.1
      // and 0.2 are decoded, as later ones build on them, but the one of 0.3 is the first given
      // out.
      if (time + 1e-4 < from_) continue;
      from_ = 0;
      return Convert(pixels, error);
    }
  }

  void Seek(double seconds) override {
    auto at = int64_t(seconds / av_q2d(Stream().time_base)) + Start();
    av_seek_frame(file_, stream_, at, AVSEEK_FLAG_BACKWARD);
    // Drops frames of the old place, and lets a codec that has reached its end take packets again.
    avcodec_flush_buffers(codec_);
    from_ = seconds;
  }

  Sound ReadSound() override {
    const AVCodec* codec = nullptr;
    int stream = av_find_best_stream(file_, AVMEDIA_TYPE_AUDIO, -1, stream_, &codec, 0);
    if (stream < 0) return {};
    SoundReader reader(codec, *file_->streams[stream]);
    bool wanted = true;
    // The unref runs before the condition is tested again, so the packet that ends the loop is
    // released too.
    for (; wanted && av_read_frame(file_, packet_) >= 0; av_packet_unref(packet_))
      if (packet_->stream_index == stream) wanted = reader.Feed(packet_);
    // Null draws out the last frames that the codec holds back.
    if (wanted) reader.Feed(nullptr);
    Seek(0);
    return std::move(reader.sound);
  }

 private:
  const AVStream& Stream() const { return *file_->streams[stream_]; }
  int64_t Start() const { return Stream().start_time == AV_NOPTS_VALUE ? 0 : Stream().start_time; }

  // Gives the codec one more packet of the video, or the end.
  void Feed() {
    int code = av_read_frame(file_, packet_);
    while (code >= 0 && packet_->stream_index != stream_) {
      av_packet_unref(packet_);
      code = av_read_frame(file_, packet_);
    }
    avcodec_send_packet(codec_, code >= 0 ? packet_ : nullptr);  // damaged packets are left out
    av_packet_unref(packet_);
  }

  bool Convert(std::vector<Color32>& pixels, std::string& error) {
    pixels.resize(size_t(width_) * size_t(height_));
    // The scaler is kept while size and format stay the same, and replaced when a stream changes
    // them midway.
    scaler_ = sws_getCachedContext(scaler_, frame_->width, frame_->height, AVPixelFormat(frame_->format), width_, height_,
                                   AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler_) {
      error = "its pictures are of an unknown kind";
      return false;
    }
    // From the last row up.
    uint8_t* rows[4] = {reinterpret_cast<uint8_t*>(&pixels[size_t(width_) * size_t(height_ - 1)])};
    // A negative stride walks upwards: at 64 by 32, the first row goes to pixel 1984, and each
    // further one 256 bytes before the last.
    int strides[4] = {-width_ * 4};
    sws_scale(scaler_, frame_->data, frame_->linesize, 0, frame_->height, rows, strides);
    return true;
  }

  AVFormatContext* file_ = nullptr;
  AVCodecContext* codec_ = nullptr;
  AVFrame* frame_ = nullptr;
  AVPacket* packet_ = nullptr;
  SwsContext* scaler_ = nullptr;
  int stream_ = -1;
  int width_ = 0, height_ = 0;  // of the first picture; others are scaled to it
  double time_ = 0, from_ = 0;
};

}  // namespace
}  // namespace host

extern "C" host::VideoDecoder* OpenVideo(const std::string& path, const std::atomic<bool>& ending, std::string& error) {
  av_log_set_level(AV_LOG_FATAL);
  av_max_alloc(host::FfmpegDecoder::kMostMemory);
  auto decoder = std::make_unique<host::FfmpegDecoder>();
  // The caller owns what is released; after a failure the half-open decoder is freed here.
  return decoder->Open(path, ending, error) ? decoder.release() : nullptr;
}
