/*
 * Takes the player from the live camera picture to a stored photo and back. OnShow starts a
 * routine that waits for the permission and then opens the camera, while Update keeps the picture
 * upright. OnTakePhoto cuts the photo out of the captured screen, and Save hands the stored
 * texture to ShowPhoto, which changes to the buttons for keeping or retrying. canTakePic holds
 * back the buttons until a camera plays, and hidden_ keeps StartCamera from opening one behind a
 * closed screen.
 */
#include "platform/media/CameraControl.h"

#include "engine/core/D.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/draw/Graphics.h"
#include "host/phone/Permissions.h"
#include "platform/media/CameraUtils.h"
#include "platform/media/CloudObjectStore.h"

namespace ZarnThird {
namespace {

using host::Permissions;

constexpr char kPermission[] = "android.permission.CAMERA";
constexpr int kLeastWidth = 100;  // some cameras give a tiny picture before their first real one

}  // namespace

REGISTER(CameraControl);

void CameraControl::Fields(host::FieldList& f) {
  f("webCamImg", webCamImg);
  f("showImg", showImg);
  f("posSign", posSign);
  f("takeGroup", takeGroup);
  f("useGroup", useGroup);
  f("maxMb", maxMb);
}

void CameraControl::OnShow() {
  // Must come before StartCamera, which opens nothing while this is set.
  hidden_ = false;
  webCamFilePath = CameraUtils::WebCamFilePath();
  takeGroup->SetActive(true);
  useGroup->SetActive(false);
  Reset();
  StartCamera();
}

void CameraControl::OnHide() {
  hidden_ = true;
  Reset();
}

void CameraControl::Reset() {
  // Comes first: an OpenCamera still waiting for the player's answer would otherwise open the
  // camera after the screen is gone.
  StopAllRoutines();
  if (webCamTex) webCamTex->Stop();
  host::Destroy(webCamTex);
  webCamTex = nullptr;
  // Only let go, not destroyed: a photo that was kept belongs to the caller.
  nowTex = nullptr;
  curIdx = 0;
  canTakePic = false;
  webCamImg->gameObject()->SetActive(true);
  posSign->SetActive(false);
}

void CameraControl::StartCamera() {
  // At most one opening is under way, so two quick switches can't each make a camera texture.
  StopRoutine(opening_);
  if (!hidden_) opening_ = StartRoutine(OpenCamera());
}

host::Routine CameraControl::OpenCamera() {
  if (!Permissions::Granted(kPermission)) Permissions::Request(kPermission);
  co_await host::Until([] { return !Permissions::Asking(kPermission); });
  // Asked again, because the wait ends with a refusal too. canTakePic then stays as Reset left it.
  if (!Permissions::Granted(kPermission)) co_return;
  const auto& devices = host::WebCamTexture::Devices();
  // Only the first two devices take turns: with three, 0 goes to 1, and 2 goes back to 0. With a
  // single one, 1 goes back to 0.
  if (curIdx >= std::ssize(devices) || curIdx > 1) curIdx = 0;
  if (devices.empty()) co_return;
  host::Destroy(webCamTex);
  curDevice = devices.at(size_t(curIdx));
  webCamTex = new host::WebCamTexture(curDevice.name, host::Screen::Width(), host::Screen::Height(), 60);
  webCamImg->Texture(webCamTex);
  webCamImg->SetAllDirty();
  webCamTex->Play();
  canTakePic = true;
}

void CameraControl::Update() {
  if (!webCamTex || !webCamTex->Frame() || webCamTex->Frame()->Width() < kLeastWidth) return;
  isFront = curDevice.isFrontFacing;
  isMirrored = webCamTex->Device().verticallyMirrored;
  // Turns the picture against the sensor's angle: at 90 it is turned by -90, or by 90 if it is
  // mirrored.
  webCamImg->transform()->LocalEulerAngles({0, 0, (isMirrored ? 180 : 0) - webCamTex->Device().rotationAngle});
  // A start of 1 and a width of -1 read the picture from right to left. Together with the half
  // turn above, that amounts to a flip from top to bottom, which undoes vertical mirroring.
  webCamImg->UvRect(isFront || isMirrored ? host::Rect{1, 0, -1, 1} : host::Rect{0, 0, 1, 1});
}

void CameraControl::OnTransCamera() {
  if (!canTakePic) return;
  // May run past the last device here; OpenCamera brings it back into range.
  ++curIdx;
  if (webCamTex) webCamTex->Stop();
  StartCamera();
}

void CameraControl::OnTakePhoto() {
  if (!canTakePic) return;
  // The photo is a capture of the screen, so these buttons must be gone before the frame is drawn.
  // It also prevents a second press.
  takeGroup->SetActive(false);
  StartRoutine(TakePhoto());
}

host::Routine CameraControl::TakePhoto() {
  co_await host::EndOfFrame();
  const auto* live = webCamImg->rectTransform();
  // From canvas units to screen pixels: 360 x 640 at a scale of 3 is 1080 x 1920.
  const glm::ivec2 size = glm::max(glm::ivec2(glm::round(live->Size() * live->Canvas()->ScaleFactor())), 1);
  const host::Picture screen = host::Graphics::Capture();
  // Black to begin with, for the part of a live picture that reaches beyond the screen.
  host::Picture photo(size.x, size.y, {0, 0, 0, 255});
  for (int y = 0; y < std::min(photo.height, screen.height); ++y)
    for (int x = 0; x < std::min(photo.width, screen.width); ++x) photo.At(x, y) = screen.At(x, y);
  Ref taken = new host::Texture(std::move(photo));
  try {
    Save(taken, {this, &CameraControl::ShowPhoto});
  } catch (const std::exception& error) {
    // A failure in storing comes before ShowPhoto, so the camera still runs and only the buttons
    // have to return.
    VlkGame::D::Error("[CameraControl] the photo can't be stored: {0}", error.what());
    host::Destroy(taken);
    takeGroup->SetActive(true);
  }
}

void CameraControl::ShowPhoto(host::Texture* stored) {
  if (webCamTex) webCamTex->Stop();
  useGroup->SetActive(true);
  webCamImg->gameObject()->SetActive(false);
  posSign->SetActive(true);
  showImg->Texture(stored);
  // Not always the texture that TakePhoto made: a photo over the limit has been replaced by a
  // smaller one.
  nowTex = stored;
}

void CameraControl::OnCancel() {
  takeGroup->SetActive(true);
  useGroup->SetActive(false);
  webCamImg->gameObject()->SetActive(true);
  posSign->SetActive(false);
  host::Destroy(std::exchange(nowTex, nullptr));
  // curIdx is unchanged, so the same camera opens again, with a new texture.
  StartCamera();
}

void CameraControl::Save(host::Texture* t2d, const Saved& callback) {
  host::Texture* stored = CameraUtils::SaveAs(t2d, webCamFilePath, maxMb);
  if (callback) callback(stored);
}

void CameraControl::SaveCameraImage(host::WebCamTexture* webTex, const std::string& fileName, int maxMB, const Saved& callback) {
  auto& store = CloudObjectStore::Inst();
  const std::string path = store.GetRealPathByRealName(fileName);
  if (path.empty() || maxMB < 1) throw std::invalid_argument("A camera's picture needs a name in the media folder, and room");
  host::Picture frame = webTex->Read();
  // Counts 4 bytes a pixel, as if nothing were compressed; the root is there because the factor
  // applies to both sides. With 4 MiB, 2048 x 2048 gets 0.5 and becomes 1024 x 1024.
  const double limit = maxMB * 1048576.0, factor = std::min(std::sqrt(limit / 4 / double(frame.pixels.size())), 1.0);
  // The PNG and the size are taken before the frame is moved into the texture below.
  const std::vector<uint8_t> png = frame.Png();
  const glm::ivec2 size = glm::max(glm::ivec2(frame.width * factor, frame.height * factor), 1);
  auto* stored = new host::Texture(std::move(frame), true);
  if (double(png.size()) <= limit) store.SaveFile(png, path);
  else store.CreateThumbnail(stored, path, size.x, size.y, stored);
  // The callback becomes the owner of the texture; without one it has to go here.
  if (callback) callback(stored);
  else host::Destroy(stored);
}

}  // namespace ZarnThird
