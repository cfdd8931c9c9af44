#pragma once
// Every call that drawing makes on the graphics processor, listed once. The window brings the real one (OpenGL ES 3),
// tests use a RecordingGpu; without one nothing is drawn and everything else works. Main thread only.
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "host/base/Math.h"

namespace host {

using GpuId = uint32_t;  // 0 is none

// Depth is for targets that shaders read as numbers from 0 to 1, Shadow for those that they compare with.
enum class TextureFormat : uint8_t { Rgba8, R8, R11G11B10, RgbaHalf, RgbaFloat, Depth, Shadow };
constexpr bool HoldsFloats(TextureFormat format) {
  return format >= TextureFormat::R11G11B10 && format <= TextureFormat::RgbaFloat;
}
constexpr bool HoldsDepth(TextureFormat format) { return format >= TextureFormat::Depth; }
enum class Filter : uint8_t { Point, Bilinear, Trilinear };
enum class Wrap : uint8_t { Repeat, Clamp, Mirror };
enum class Topology : uint8_t { Triangles, Lines, LineStrip, Points };
enum class BufferUse : uint8_t { Vertices, Indices };

// How pixels are mixed and tested. The numbers are those that materials hold.
struct RenderState {
  // 0 zero, 1 one, 2 target colour, 3 source colour, 4 one minus target colour, 5 source alpha, 6 one minus source
  // colour, 7 target alpha, 8 one minus target alpha, 10 one minus source alpha
  uint8_t srcBlend = 1, dstBlend = 0;
  uint8_t srcBlendAlpha = 1, dstBlendAlpha = 0;
  uint8_t cull = 2;  // 0 none, 1 front, 2 back; front faces are wound clockwise
  // 0 off, 1 never, 2 less, 3 equal, 4 less or equal, 5 greater, 6 not equal, 7 greater or equal, 8 always
  uint8_t zTest = 4;
  uint8_t zWrite = 1;
  uint8_t colorMask = 15;                       // 8 red, 4 green, 2 blue, 1 alpha
  uint8_t stencilCompare = 8, stencilPass = 0;  // on passing: 0 keep, 1 zero, 2 replace, 3 increase, 4 decrease, 5 invert
  uint8_t stencil = 0, stencilReadMask = 255, stencilWriteMask = 255;
  float offsetFactor = 0, offsetUnits = 0;
  bool operator==(const RenderState&) const = default;
};

struct Sampling {
  Filter filter = Filter::Bilinear;
  Wrap wrap = Wrap::Repeat;
  bool mips = false;
  uint8_t firstMip = 0, anisotropy = 1;
  bool operator==(const Sampling&) const = default;
};

// Part of a vertex or of the data of an instance: `floats` floats, or four bytes (read as 0 to 1) for 0.
struct GpuAttribute {
  uint8_t location, floats;
  uint16_t offset;
};

struct GpuUniform {
  enum Kind : uint8_t { Floats, Matrices, Ints };
  int location;
  Kind kind;
  uint8_t floats;  // of one item
};

class Gpu {
 public:
  static constexpr int kMostTextures = 15;  // that one shader reads

  virtual ~Gpu() = default;

  static Gpu* Current();
  // Owned by the caller, who calls this with none before it goes. What was uploaded to another one is uploaded anew.
  static void Use(Gpu* gpu);
  // Grows by one with each Use.
  static int Age();
  // While this is off the real one leaves all pixels as they are, and does everything else: for frames that nobody sees.
  static bool Paints;

  virtual GpuId MakeBuffer() = 0;
  // Replaces all its content.
  virtual void FillBuffer(GpuId buffer, BufferUse use, const void* data, size_t bytes) = 0;
  virtual void DropBuffer(GpuId buffer) = 0;
  // Ties buffers and layout together.
  virtual GpuId MakeVertices(GpuId buffer, GpuId indices, std::span<const GpuAttribute> layout, int stride) = 0;
  virtual void DropVertices(GpuId vertices) = 0;

  virtual bool CanDrawInto(TextureFormat format) = 0;
  // `faces` is 1, or 6 for a cube. Pixels of the float formats come as four floats.
  virtual GpuId MakeTexture(TextureFormat format, int width, int height, int faces) = 0;
  virtual void FillTexture(GpuId texture, TextureFormat format, int face, int x, int y, int width, int height,
                           const void* pixels) = 0;
  // One that can be drawn into: all its pixels become 0.
  virtual void EmptyTexture(GpuId texture) = 0;
  virtual void MakeMips(GpuId texture) = 0;
  virtual void SampleTexture(GpuId texture, const Sampling& sampling) = 0;
  virtual void DropTexture(GpuId texture) = 0;
  // A texture to draw into, with a depth and stencil buffer where asked. With several samples (as many as the device
  // has, at most) it draws into buffers of its own, which Resolve brings into a plain target.
  virtual GpuId MakeTarget(GpuId texture, TextureFormat format, int width, int height, bool depth, int samples) = 0;
  virtual void DropTarget(GpuId target) = 0;

  // 0 where it doesn't compile, with the reason in `error`. Attributes get the locations of their place in the list.
  virtual GpuId MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string> attributes,
                            std::string& error) = 0;
  virtual void DropProgram(GpuId program) = 0;
  // -1 where the program doesn't use it.
  virtual int UniformLocation(GpuId program, const std::string& name) = 0;

  // Target 0 is the screen. The rectangle in pixels from the lower left; nothing outside it is touched.
  virtual void UseTarget(GpuId target, int x, int y, int width, int height) = 0;
  virtual void Clear(const Color* color, bool depth) = 0;
  virtual void UseState(const RenderState& state) = 0;
  // For a mirrored view: front faces are wound the other way round.
  virtual void Mirror(bool mirrored) = 0;
  virtual void UseProgram(GpuId program) = 0;
  virtual void SetUniform(const GpuUniform& uniform, const float* values, int count) = 0;
  virtual void UseTexture(int unit, GpuId texture) = 0;
  virtual void UseVertices(GpuId vertices) = 0;
  // What each instance brings to the vertices in use, from `offset` on.
  virtual void UseInstances(GpuId buffer, size_t offset, std::span<const GpuAttribute> layout, int stride) = 0;
  // The same for a single instance: the attributes from `location` on.
  virtual void UseInstance(int location, std::span<const Vec4> values) = 0;
  // `first` and `count` in indices, which are 4 bytes when `wide`, else 2.
  virtual void Draw(Topology topology, bool wide, size_t first, size_t count, int instances) = 0;

  // Leave the target in use as it is.
  virtual void Read(GpuId target, int x, int y, int width, int height, Color32* pixels) = 0;
  virtual void Copy(GpuId target, int x, int y, int width, int height, GpuId toTexture) = 0;
  // The colours or the depth, to a target of the same size and format.
  virtual void Resolve(GpuId target, GpuId toTarget, int width, int height, bool depth) = 0;
};

// For the context that is current on this thread.
std::unique_ptr<Gpu> MakeGles();

}  // namespace host
