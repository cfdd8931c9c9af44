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
  Filter FilterMode() const { return filter_; }  // RgbaFloat and Depth are always read by the point
  void FilterMode(Filter filter) { filter_ = filter; }
  Wrap WrapMode() const { return wrap_; }
  void WrapMode(Wrap wrap) { wrap_ = wrap; }
  int AnisoLevel() const { return anisoLevel_; }  // 0 to 16; see AnisotropicFiltering
  void AnisoLevel(int level) { anisoLevel_ = level; }

  // All of it, or a part; pixels in rows, four bytes each or one (R8). What lies outside the texture throws.
  void SetPixels(std::span<const Color32> pixels) { SetPixels(0, 0, width_, height_, pixels); }
  void SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels, int face = 0);
  void SetBytes(int x, int y, int width, int height, std::span<const uint8_t> bytes, int face = 0);
  // All of a texture of one of the three float formats.
  void SetFloats(std::span<const Vec4> pixels, int face = 0);
  // Reads back what the graphics processor holds.
  virtual Picture Read();

  // For drawing: its id there, brought up to date.
  virtual GpuId Ready();

 protected:
  void OnDestroyed() override;

  GpuId id_ = 0;
  int age_ = 0;  // of the graphics processor that has it
  TextureFormat format_;
  bool mips_, stale_ = true;  // stale: its mips are
  bool drawnInto_ = false;

 private:
  size_t PixelSize() const;
  Sampling WantedSampling() const;
  size_t Bytes() const { return size_t(width_) * size_t(height_) * size_t(faces_) * PixelSize(); }
  uint8_t* Waiting();  // room for all of them
  void Store(int x, int y, int width, int height, const uint8_t* bytes, int face);
  void MakeOnGpu(Gpu& gpu);

  int width_, height_, faces_, anisoLevel_ = 1;
  Filter filter_ = Filter::Bilinear;
  Wrap wrap_ = Wrap::Repeat;
  std::optional<Sampling> sampling_;  // as the graphics processor knows it
  // Until the first use; from then on the graphics processor has the only copy. Bytes, whatever the format is: a picture
  // moves in as it is.
  std::vector<Color32> waiting_;
  std::shared_ptr<void> loan_;  // of the picture
};

struct TargetDescription {
  int width = 1, height = 1;
  // One that the device can't draw into falls back to a plainer one.
  TextureFormat format = TextureFormat::Rgba8;
  bool depth = false;  // with a depth and stencil buffer
  int samples = 1;
  bool mips = false;  // made anew after each drawing, when the texture is next read
  bool operator==(const TargetDescription&) const = default;
};

// A texture that cameras and passes draw into.
class RenderTexture : public Texture {
  DESCRIBE(RenderTexture, Texture)

 public:
  RenderTexture() : RenderTexture(1, 1) {}
  RenderTexture(int width, int height, bool depth = true) : RenderTexture({width, height, TextureFormat::Rgba8, depth}) {}
  explicit RenderTexture(const TargetDescription& description);
  const TargetDescription& Description() const { return description_; }  // as it was asked for

  // True for all without a graphics processor.
  static bool Supports(TextureFormat format);
  static constexpr TextureFormat kHdr = TextureFormat::R11G11B10;  // the usual one for light above white

  // Pixels of the lower left (x, y) on.
  Picture Read() override { return Read(0, 0, Width(), Height()); }
  Picture Read(int x, int y, int width, int height);

  // From a pool: give it back with Release, within the frame or later. Its content is undefined.
  static RenderTexture* Temporary(const TargetDescription& description);
  static RenderTexture* Temporary(int width, int height, bool depth = false) {
    return Temporary({width, height, TextureFormat::Rgba8, depth});
  }
  static void Release(RenderTexture* texture);

  // For drawing: what to draw into.
  GpuId Target();
  GpuId Ready() override;
  GpuId Resolved();  // what to read from

 protected:
  void OnDestroyed() override;

 private:
  bool MakeTargets();

  TargetDescription description_;
  GpuId target_ = 0, sampled_ = 0;  // the second where it has several samples
  bool unresolved_ = false;
  int targetAge_ = 0;
};

}  // namespace host
