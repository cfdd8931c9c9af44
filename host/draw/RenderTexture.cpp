/*
 * Gives a texture the device targets needed to draw into it, made when first asked for and again
 * when the device's age has changed. With several samples, drawing goes to a second target, which
 * is resolved into the texture before anything reads it. Temporaries come from a pool of released
 * textures.
 */
#include <algorithm>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/Texture.h"

namespace host {

REGISTER(RenderTexture);

namespace {

// Sizes change with the screen and the render scale: what nobody has asked for in so many frames goes.
constexpr int kIdleFrames = 120;
constexpr size_t kMostSpare = 24;

struct Spare {
  Ref<RenderTexture> texture;
  int since;
};
std::vector<Spare> pool;  // the oldest first

}  // namespace

RenderTexture::RenderTexture(const TargetDescription& description)
    : Texture(description.width, description.height, description.format, description.mips), description_(description) {
  drawnInto_ = true;
  WrapMode(Wrap::Clamp);
}

// Without a device every format counts as supported.
bool RenderTexture::Supports(TextureFormat format) { return !Gpu::Current() || Gpu::Current()->CanDrawInto(format); }

bool RenderTexture::MakeTargets() {
  Gpu* gpu = Gpu::Current();
  if (!gpu) return false;
  if (target_ && targetAge_ == Gpu::Age()) return true;
  // The base version is called on purpose: the one of this class would try to resolve first.
  GpuId texture = Texture::Ready();
  // Depth belongs to the target that is drawn into, so with several samples the plain one goes
  // without. Depth formats get one sample.
  bool several = description_.samples > 1 && !HoldsDepth(format_);
  target_ = gpu->MakeTarget(texture, format_, Width(), Height(), description_.depth && !several, 1);
  sampled_ = several ? gpu->MakeTarget(0, format_, Width(), Height(), description_.depth, description_.samples) : 0;
  targetAge_ = Gpu::Age();
  unresolved_ = false;
  return true;
}

// Ask for it each time drawing begins: this is what marks the mips and the resolved picture as out
// of date.
GpuId RenderTexture::Target() {
  if (!MakeTargets()) return 0;
  stale_ = mips_;
  unresolved_ = sampled_ != 0;
  return sampled_ ? sampled_ : target_;
}

GpuId RenderTexture::Resolved() {
  if (!MakeTargets()) return 0;
  // Clearing the mark here means one resolve for each time Target was asked for, however many
  // readers follow.
  if (std::exchange(unresolved_, false)) Gpu::Current()->Resolve(sampled_, target_, Width(), Height(), false);
  return target_;
}

GpuId RenderTexture::Ready() {
  if (unresolved_) Resolved();
  return Texture::Ready();
}

Picture RenderTexture::Read(int x, int y, int width, int height) {
  // Subtracting on the right avoids an overflow of x + width. In a texture 100 wide, x = 90 with
  // width 20 fails, as 90 > 80.
  if (x < 0 || y < 0 || width < 0 || height < 0 || x > Width() - width || y > Height() - height)
    throw std::out_of_range("outside the texture");
  Picture picture(width, height);
  if (GpuId target = Resolved()) Gpu::Current()->Read(target, x, y, width, height, picture.pixels.data());
  return picture;
}

void RenderTexture::OnDestroyed() {
  for (GpuId* target : {&target_, &sampled_}) {
    // Targets from another age of the device are only forgotten, since their numbers no longer
    // belong to it.
    if (*target && Gpu::Current() && targetAge_ == Gpu::Age()) Gpu::Current()->DropTarget(*target);
    *target = 0;
  }
  Texture::OnDestroyed();
}

RenderTexture* RenderTexture::Temporary(const TargetDescription& description) {
  // The newest first, so that those beyond the need grow old.
  for (size_t i = pool.size(); i-- > 0;) {
    RenderTexture* texture = pool[i].texture;
    if (!texture || texture->description_ != description) continue;
    pool.erase(pool.begin() + std::ptrdiff_t(i));
    // The last user may have changed these. The picture itself is not cleared.
    texture->FilterMode(Filter::Bilinear);
    texture->WrapMode(Wrap::Clamp);
    return texture;
  }
  auto* texture = new RenderTexture(description);
  texture->Name("temporary");
  EndWithWindow(texture);
  return texture;
}

// A second release is ignored; otherwise the pool could hand the same texture to two users.
void RenderTexture::Release(RenderTexture* texture) {
  if (!texture || std::ranges::any_of(pool, [&](const Spare& spare) { return spare.texture == texture; })) return;
  pool.push_back({texture, Clock::FrameCount()});
  // The texture just added has an age of 0, so the loop ends before the pool is empty. One
  // released in frame 100 goes with the first release from frame 221 on.
  while (pool.size() > kMostSpare || Clock::FrameCount() - pool.front().since > kIdleFrames) {
    Destroy(pool.front().texture);
    pool.erase(pool.begin());
  }
}

}  // namespace host
