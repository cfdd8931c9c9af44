#include "host/phone/NativeCamera.h"

#include <stb_image_resize.h>

#include "host/base/Files.h"
#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/base/Strings.h"
#include "host/draw/Texture.h"
#include "host/phone/Java.h"

namespace host {
namespace {

struct Receiver : JavaProxy, std::enable_shared_from_this<Receiver> {
  std::string_view Interface() const override { return "host.NativeCameraReceiver"; }
  void Call(const std::string& method, const std::vector<std::string>& args) override {
    if (method != "OnMediaReceived") return;
    MainThread::Post([self = shared_from_this(), path = args.empty() ? "" : args[0]] {
      if (auto once = std::exchange(self->taken, nullptr)) once(path);
    });
  }
  Func<void, const std::string&> taken;
};

Picture Fitted(Picture picture, int maxSize) {
  const int longer = std::max(picture.width, picture.height);
  if (maxSize <= 0 || longer <= maxSize) return picture;
  Picture small(std::max(picture.width * maxSize / longer, 1), std::max(picture.height * maxSize / longer, 1));
  stbir_resize_uint8(&picture.pixels[0].r, picture.width, picture.height, 0, &small.pixels[0].r, small.width, small.height, 0, 4);
  return small;
}

}  // namespace

void NativeCamera::TakePicture(Func<void, const std::string&> taken, int maxSize, bool saveAsJpeg, Preferred camera) {
  auto receiver = std::make_shared<Receiver>();
  receiver->taken = std::move(taken);
  Java::Call("host.NativeCamera", "TakePicture", {receiver, maxSize, int32_t(saveAsJpeg), int32_t(camera)});
}

Texture* NativeCamera::LoadImageAtPath(const std::string& path, int maxSize, bool mips) {
  std::string error;
  try {
    const std::string file = ReadFile(path);
    if (auto picture = Picture::Decode(BytesOf(file), &error)) return new Texture(Fitted(std::move(*picture), maxSize), mips);
  } catch (const std::runtime_error& failure) {
    error = failure.what();
  }
  Console::Write(LogType::Error, "The photo " + path + " is no picture: " + error);
  return nullptr;
}

}  // namespace host
