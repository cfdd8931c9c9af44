/*
 * Wraps the current host::Gpu and takes its place for as long as it lives. Every call is passed on
 * to the wrapped one; those that draw, set state or fill buffers are also put on a tape while a
 * frame is being recorded, and those that make, drop or ask about resources are not. Data behind
 * pointers is copied for the tape, since the caller's memory may be gone by the time it is played.
 * The tape holds plain ids, so what they name must still exist at playback.
 */
#pragma once
// Stands before the real graphics processor and can keep one frame's calls. Played back, they are a bare program that makes
// the same draws with nothing left to work out.
#include <functional>
#include <vector>

#include "host/draw/Gpu.h"

namespace bench {

class TapedGpu final : public host::Gpu {
  using Id = host::GpuId;
  using Layout = std::span<const host::GpuAttribute>;
  using Format = host::TextureFormat;

 public:
  // Current() is read before Use(this), or the wrapper would find itself. A processor must be
  // current already, and it must outlive this object, which puts it back at the end.
  TapedGpu() : real_(*Current()) { Use(this); }
  ~TapedGpu() override { Use(&real_); }

  // Adds to what the tape already holds: after two recordings, Play() runs both frames in turn.
  void Record(const std::function<void()>& frame) {
    recording_ = true;
    frame();
    recording_ = false;
  }
  void Play() {
    // The calls go straight to the real processor, past the overrides below, so playing never
    // records.
    for (const auto& call : tape_) call();
  }

  // Making and dropping stay off the tape, as a replay would do them a second time under ids that
  // nothing on the tape knows. Texture contents stay off it too, so a playback samples what the
  // textures hold at that time.
  Id MakeBuffer() override { return real_.MakeBuffer(); }
  void DropBuffer(Id id) override { real_.DropBuffer(id); }
  Id MakeVertices(Id id, Id indices, Layout layout, int stride) override { return real_.MakeVertices(id, indices, layout, stride); }
  void DropVertices(Id id) override { real_.DropVertices(id); }
  bool CanDrawInto(Format format) override { return real_.CanDrawInto(format); }
  Id MakeTexture(Format format, int w, int h, int faces) override { return real_.MakeTexture(format, w, h, faces); }
  void FillTexture(Id id, Format format, int face, int x, int y, int w, int h, const void* pixels) override {
    real_.FillTexture(id, format, face, x, y, w, h, pixels);
  }
  void EmptyTexture(Id id) override { real_.EmptyTexture(id); }
  void MakeMips(Id id) override { real_.MakeMips(id); }
  void SampleTexture(Id id, const host::Sampling& sampling) override { real_.SampleTexture(id, sampling); }
  void DropTexture(Id id) override { real_.DropTexture(id); }
  Id MakeTarget(Id id, Format format, int w, int h, bool depth, int samples) override {
    return real_.MakeTarget(id, format, w, h, depth, samples);
  }
  void DropTarget(Id id) override { real_.DropTarget(id); }
  Id MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string> attributes,
                 std::string& error) override {
    return real_.MakeProgram(vertex, fragment, attributes, error);
  }
  void DropProgram(Id id) override { real_.DropProgram(id); }
  int UniformLocation(Id id, const std::string& name) override { return real_.UniformLocation(id, name); }
  void Read(Id id, int x, int y, int w, int h, host::Color32* pixels) override { real_.Read(id, x, y, w, h, pixels); }

  // From here on the calls can be taped. Whatever they take by pointer or span goes through Kept()
  // first.
  void UseTarget(Id id, int x, int y, int w, int h) override { Call(&Gpu::UseTarget, id, x, y, w, h); }
  void UseState(const host::RenderState& state) override { Call(&Gpu::UseState, state); }
  void Mirror(bool mirrored) override { Call(&Gpu::Mirror, mirrored); }
  void UseProgram(Id id) override { Call(&Gpu::UseProgram, id); }
  void UseTexture(int unit, Id id) override { Call(&Gpu::UseTexture, unit, id); }
  void UseVertices(Id id) override { Call(&Gpu::UseVertices, id); }
  void Draw(host::Topology topology, bool wide, size_t first, size_t count, int instances) override {
    Call(&Gpu::Draw, topology, wide, first, count, instances);
  }
  void Copy(Id id, int x, int y, int w, int h, Id to) override { Call(&Gpu::Copy, id, x, y, w, h, to); }
  void Resolve(Id id, Id to, int w, int h, bool depth) override { Call(&Gpu::Resolve, id, to, w, h, depth); }
  // A null colour has to stay null on the tape, so only a real one is copied.
  void Clear(const host::Color* color, bool depth) override { Call(&Gpu::Clear, color ? Kept(color, 1) : nullptr, depth); }
  void FillBuffer(Id id, host::BufferUse use, const void* data, size_t bytes) override {
    // Read as char, so that the count Kept() takes is one of bytes.
    Call(&Gpu::FillBuffer, id, use, Kept(static_cast<const char*>(data), bytes), bytes);
  }
  void SetUniform(const host::GpuUniform& uniform, const float* values, int count) override {
    // The count is of values, each of several floats: two matrices of 16 make 32 floats.
    Call(&Gpu::SetUniform, uniform, Kept(values, size_t(uniform.floats * count)), count);
  }
  void UseInstances(Id id, size_t offset, Layout layout, int stride) override {
    Call(&Gpu::UseInstances, id, offset, Layout(Kept(layout.data(), layout.size()), layout.size()), stride);
  }
  void UseInstance(int location, std::span<const host::Vec4> values) override {
    Call(&Gpu::UseInstance, location, std::span(Kept(values.data(), values.size()), values.size()));
  }

 private:
  // Args are taken by value, so a state or uniform passed by reference is copied into the closure.
  // The member pointer is called on the wrapped object, where it reaches that object's override.
  template <class Function, class... Args>
  void Call(Function function, Args... args) {
    (real_.*function)(args...);
    if (recording_) tape_.push_back([=, this] { (real_.*function)(args...); });
  }
  template <class T>
  const T* Kept(const T* values, size_t count) {
    // Outside a recording nothing is copied, so the wrapper then adds little beyond the forwarded
    // call.
    if (!recording_) return values;
    auto* bytes = reinterpret_cast<const char*>(values);
    // The pointer stays valid as more is kept: when the outer vector grows, the inner ones are
    // moved and their heap blocks stay where they are. Only bytes are copied, so T must hold no
    // pointers to data that may go away.
    return reinterpret_cast<const T*>(kept_.emplace_back(bytes, bytes + count * sizeof(T)).data());
  }

  Gpu& real_;
  bool recording_ = false;
  std::vector<std::function<void()>> tape_;
  std::vector<std::vector<char>> kept_;
};

}  // namespace bench
