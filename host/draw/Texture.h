#pragma once
#include <span>

#include "host/draw/Gpu.h"
#include "host/draw/Picture.h"
#include "host/objects/Object.h"

namespace host {

// A picture on the graphics processor. Made with new, ended with Destroy. Row 0 is the lowest.
class Texture : public Object {
  DESCRIBE(Texture, Object)

 public:
  Texture() : Texture(1, 1) {}
  // Transparent black. A cube has six faces: +x, -x, +y, -y, +z, -z.
  Texture(int width, int height, TextureFormat format = TextureFormat::Rgba8, bool mips = false, bool cube = false);
  explicit Texture(Picture picture, bool mips = false);
  // From a PNG or JPG file's content; none where that is broken, with one error in the log that names it.
  static Texture* Decode(std::span<const uint8_t> data, std::string_view name, bool mips = false);

  int Width() const { return width_; }
  int Height() const { return height_; }
  TextureFormat Format() const { return format_; }
  bool IsCube() const { return faces_ == 6; }
  Filter FilterMode() const { return filter_; }
  void FilterMode(Filter filter) { filter_ = filter, sampling_ = true; }
  Wrap WrapMode() const { return wrap_; }
  void WrapMode(Wrap wrap) { wrap_ = wrap, sampling_ = true; }

  // All of it, or a part; pixels in rows, four bytes each or one (R8). What lies outside the texture throws.
  void SetPixels(std::span<const Color32> pixels) { SetPixels(0, 0, width_, height_, pixels); }
  void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels, int face = 0);
  void SetBytes(int x, int y, int width, int height, std::span<const uint8_t> bytes, int face = 0);
  // Reads back what the graphics processor holds.
  virtual Picture Read();

  // For drawing: its id there, brought up to date.
  GpuId Ready();

 protected:
  void OnDestroyed() override;

  GpuId id_ = 0;
  int age_ = 0;  // of the graphics processor that has it

 private:
  size_t PixelSize() const { return format_ == TextureFormat::R8 ? 1 : 4; }
  void Store(int x, int y, int width, int height, const uint8_t* bytes, int face);
  void MakeOnGpu(Gpu& gpu);

  int width_, height_, faces_;
  TextureFormat format_;
  Filter filter_ = Filter::Bilinear;
  Wrap wrap_ = Wrap::Repeat;
  bool mips_, sampling_ = true, stale_ = true;
  // Until the first use; from then on the graphics processor has the only copy.
  std::vector<uint8_t> waiting_;
};

// A texture that cameras and passes draw into.
class RenderTexture : public Texture {
  DESCRIBE(RenderTexture, Texture)

 public:
  RenderTexture() : RenderTexture(1, 1) {}
  RenderTexture(int width, int height, bool depth = true);

  // Pixels of the lower left (x, y) on.
  Picture Read() override { return Read(0, 0, Width(), Height()); }
  Picture Read(int x, int y, int width, int height);

  // From a pool: give it back with Release, within the frame or later. Its content is undefined.
  static RenderTexture* Temporary(int width, int height, bool depth = false);
  static void Release(RenderTexture* texture);

  // For drawing: what to draw into.
  GpuId Target();

 protected:
  void OnDestroyed() override;

 private:
  GpuId target_ = 0;
  bool depth_;
};

}  // namespace host
