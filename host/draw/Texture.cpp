/*
 * Keeps pixels in memory until a texture is first drawn, then moves them to the graphics
 * processor. The setters check their input and end in Store, which writes straight to the
 * processor if it has the texture and into waiting_ otherwise. Ready makes the texture if needed,
 * then its mips, then its sampling, in that order. An id counts only while age_ equals Gpu::Age(),
 * so that is compared before id_ is used.
 */
#include "host/draw/Texture.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "host/base/Log.h"
#include "host/draw/RenderQuality.h"

namespace host {

REGISTER(Texture);

// Mips are dropped without an error for RgbaFloat and for formats that hold depth, whatever the
// caller asks.
Texture::Texture(int width, int height, TextureFormat format, bool mips, bool cube)
    : format_(format),
      mips_(mips && format != TextureFormat::RgbaFloat && !HoldsDepth(format)),
      width_(width),
      height_(height),
      faces_(cube ? 6 : 1) {
  if (width < 1 || height < 1 || width > 16384 || height > 16384)
    throw std::invalid_argument("a texture has 1 to 16384 pixels a side");
}

Texture::Texture(Picture picture, bool mips) : Texture(picture.width, picture.height, TextureFormat::Rgba8, mips) {
  // The constructor called first has checked both sides, so this product can't come from negative
  // numbers.
  if (picture.pixels.size() < size_t(width_) * size_t(height_)) throw std::invalid_argument("a picture without all its pixels");
  waiting_ = std::move(picture.pixels);
  loan_ = std::move(picture.loan);
}

Texture* Texture::Decode(std::span<const uint8_t> data, std::string_view name, bool mips) {
  std::string error;
  std::optional<Picture> picture = Picture::Decode(data, &error);
  if (!picture) {
    Console::Write(LogType::Error, "Picture \"" + std::string(name) + "\" can't be read: " + error);
    return nullptr;
  }
  auto* texture = new Texture(std::move(*picture), mips);
  texture->Name(name);
  return texture;
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const Color32> pixels, int face) {
  if (format_ != TextureFormat::Rgba8 || pixels.size() < size_t(width) * size_t(height))
    throw std::invalid_argument("not the pixels that this texture holds");
  Store(x, y, width, height, reinterpret_cast<const uint8_t*>(pixels.data()), face);
}
void Texture::SetBytes(int x, int y, int width, int height, std::span<const uint8_t> bytes, int face) {
  if (bytes.size() < size_t(width) * size_t(height) * PixelSize())
    throw std::invalid_argument("not the pixels that this texture holds");
  Store(x, y, width, height, bytes.data(), face);
}

void Texture::SetFloats(std::span<const Vec4> pixels, int face) {
  if (!HoldsFloats(format_) || pixels.size() < size_t(width_) * size_t(height_))
    throw std::invalid_argument("not the pixels that this texture holds");
  Store(0, 0, width_, height_, reinterpret_cast<const uint8_t*>(pixels.data()), face);
}

size_t Texture::PixelSize() const { return format_ == TextureFormat::R8 ? 1 : HoldsFloats(format_) ? sizeof(Vec4) : 4; }

void Texture::Store(int x, int y, int width, int height, const uint8_t* bytes, int face) {
  // Subtracts because x + width could overflow an int; the tests for negative numbers have to come
  // first. The cast turns a face of -1 into a huge number, which fails as well.
  if (x < 0 || y < 0 || width < 0 || height < 0 || x > width_ - width || y > height_ - height || unsigned(face) >= unsigned(faces_))
    throw std::out_of_range("outside the texture");
  Gpu* gpu = Gpu::Current();
  if (gpu && id_ && age_ == Gpu::Age()) {
    gpu->FillTexture(id_, format_, face, x, y, width, height, bytes);
    // Just marks the mips, so that many writes between two draws cost one rebuild, in Ready.
    stale_ = mips_;
    return;
  }
  const size_t pixel = PixelSize(), row = size_t(width_) * pixel;
  // A face begins after the height_ rows of the one before. In an Rgba8 cube of 4 by 4, pixel (1,
  // 2) of face 1 starts at byte (1 * 4 + 2) * 16 + 4 = 100.
  uint8_t* to = Waiting() + (size_t(face) * size_t(height_) + size_t(y)) * row + size_t(x) * pixel;
  for (int i = 0; i < height; ++i) std::memcpy(to + size_t(i) * row, bytes + size_t(i * width) * pixel, size_t(width) * pixel);
}

uint8_t* Texture::Waiting() {
  // Rounds up to whole Color32s: 5 bytes of R8 take 2 of them. Pixels written earlier stay, and
  // new room is filled with zeros.
  waiting_.resize((Bytes() + 3) / 4, {0, 0, 0, 0});
  return reinterpret_cast<uint8_t*>(waiting_.data());
}

void Texture::MakeOnGpu(Gpu& gpu) {
  // Steps down until the device can draw into the format: RgbaFloat to RgbaHalf, then to Rgba8.
  // The waiting bytes are laid out for the old format, so they are thrown away.
  while (drawnInto_ && !gpu.CanDrawInto(format_)) {
    format_ =
        format_ == TextureFormat::R11G11B10 || format_ == TextureFormat::RgbaFloat ? TextureFormat::RgbaHalf : TextureFormat::Rgba8;
    waiting_.clear();
  }
  if (!gpu.CanDrawInto(format_)) mips_ = false;  // making them is drawing
  id_ = gpu.MakeTexture(format_, width_, height_, faces_);
  age_ = Gpu::Age();
  // Forgets the old sampling, so that Ready sends it for the new texture even if the settings are
  // unchanged.
  sampling_.reset();
  stale_ = mips_;
  if (HoldsDepth(format_)) return;
  if (drawnInto_ && waiting_.empty()) return gpu.EmptyTexture(id_);
  const uint8_t* bytes = Waiting();
  for (int i = 0; i < faces_; ++i, bytes += Bytes() / size_t(faces_))
    gpu.FillTexture(id_, format_, i, 0, 0, width_, height_, bytes);
  // Swapping gives the memory back, which clear() would not. An empty waiting_ also tells Read to
  // ask the graphics processor.
  std::vector<Color32>().swap(waiting_);
}

Sampling Texture::WantedSampling() const {
  bool byPoint = format_ == TextureFormat::RgbaFloat || format_ == TextureFormat::Depth;
  Sampling sampling{byPoint ? Filter::Point : filter_, wrap_, mips_};
  if (!mips_) return sampling;
  const RenderQuality& quality = RenderQuality::Current();
  // 14 is the last mip of a texture of 16384 pixels a side, the largest allowed.
  if (!drawnInto_) sampling.firstMip = uint8_t(std::clamp(quality.masterTextureLimit, 0, 14));
  // ForceEnable lifts a level of 1 to 8 and leaves 12 as it is; 20 becomes 16 in either mode. A
  // level of 0 stays without, even when forced.
  if (quality.anisotropicFiltering != AnisotropicFiltering::Disable && anisoLevel_ > 0)
    sampling.anisotropy =
        uint8_t(std::clamp(anisoLevel_, quality.anisotropicFiltering == AnisotropicFiltering::ForceEnable ? 8 : 1, 16));
  return sampling;
}

GpuId Texture::Ready() {
  Gpu* gpu = Gpu::Current();
  if (!gpu) return 0;
  if (!id_ || age_ != Gpu::Age()) MakeOnGpu(*gpu);
  if (stale_) {
    gpu->MakeMips(id_);
    stale_ = false;
  }
  if (Sampling wanted = WantedSampling(); sampling_ != wanted) gpu->SampleTexture(id_, sampling_.emplace(wanted));
  return id_;
}

Picture Texture::Read() {
  Picture picture(width_, height_);
  // While pixels wait, the graphics processor doesn't have them yet, so they are converted from
  // here. Of a cube, this reads face 0.
  if (!waiting_.empty()) {
    const uint8_t* bytes = Waiting();
    const size_t count = picture.pixels.size();
    if (format_ == TextureFormat::Rgba8) std::memcpy(picture.pixels.data(), bytes, count * 4);
    else if (HoldsFloats(format_))
      std::transform(reinterpret_cast<const Color*>(bytes), reinterpret_cast<const Color*>(bytes) + count, picture.pixels.begin(),
                     ToColor32);
    else
      for (size_t i = 0; i < count; ++i) picture.pixels[i] = {bytes[i], 0, 0, 255};
    return picture;
  }
  Gpu* gpu = Gpu::Current();
  if (!gpu || !id_ || age_ != Gpu::Age()) return picture;
  GpuId target = gpu->MakeTarget(Ready(), format_, width_, height_, false, 1);
  gpu->Read(target, 0, 0, width_, height_, picture.pixels.data());
  gpu->DropTarget(target);
  return picture;
}

void Texture::OnDestroyed() {
  Gpu* gpu = Gpu::Current();
  // An id from an earlier age is not dropped: the present device may use the same number for
  // another texture.
  if (gpu && id_ && age_ == Gpu::Age()) gpu->DropTexture(id_);
  id_ = 0;
}

}  // namespace host
