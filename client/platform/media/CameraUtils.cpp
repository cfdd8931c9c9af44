/*
 * Stores photos as PNG files and shrinks those whose PNG is over the limit. TakePicture, by way of
 * Save, and the camera screen both end in SaveAs, which asks ReducedSize whether a smaller picture
 * is needed. After a reduction the texture passed in is destroyed, so callers must go on with the
 * returned one.
 */
#include "platform/media/CameraUtils.h"

#include "host/draw/Texture.h"
#include "host/phone/NativeCamera.h"
#include "platform/media/CloudObjectStore.h"

namespace ZarnThird {

std::string CameraUtils::WebCamFilePath() { return CloudObjectStore::Inst().GetRealPathByRealName(CloudObjectStore::PHOTO); }

void CameraUtils::TakePicture(Func<void, const std::string&> callback, int maxMb, int maxSize) {
  auto taken = [=](const std::string& path) {
    host::Texture* photo = path.empty() ? nullptr : host::NativeCamera::LoadImageAtPath(path, maxSize, true);
    if (!photo) return;
    host::Destroy(photo);  // with the frame's end, also where it can't be stored
    // Only the path is handed on, so a smaller texture that took the photo's place isn't needed
    // either.
    if (host::Texture* stored = Save(photo, maxMb); stored != photo) host::Destroy(stored);
    if (callback) callback(WebCamFilePath());
  };
  host::NativeCamera::TakePicture({taken}, maxSize, true);
}

// With a limit of 4 MiB, a photo of 4000 x 3000 whose PNG has 8 MiB is multiplied by 1/8, which
// gives 500 x 375.
std::optional<glm::ivec2> CameraUtils::ReducedSize(glm::ivec2 size, size_t pngLength, int maxMb) {
  if (maxMb < 1) throw std::invalid_argument("A photo's limit is at least 1 MiB");
  const size_t limit = size_t(maxMb) << 20;
  if (pngLength <= limit) return {};
  // By the share that one MiB has of the file, whatever the limit: far smaller than it would have to be.
  host::Vec2 reduced = float(limit) / float(maxMb) / float(pngLength) * host::Vec2(size);
  if (reduced.x * reduced.y * 4 > float(limit)) reduced -= 1.0f;
  return glm::max(glm::ivec2(reduced), 1);
}

host::Texture* CameraUtils::SaveAs(host::Texture* t2d, const std::string& path, int maxMb) {
  auto& store = CloudObjectStore::Inst();
  host::Texture* stored = t2d;
  // Encoded before the decision, which depends on its length; within the limit these same bytes
  // are stored.
  const std::vector<uint8_t> png = t2d->Read().Png();
  if (auto size = ReducedSize({t2d->Width(), t2d->Height()}, png.size(), maxMb))
    store.CreateThumbnail(t2d, path, size->x, size->y, stored);
  else store.SaveFile(png, path);
  return stored;
}

}  // namespace ZarnThird
