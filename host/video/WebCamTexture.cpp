/*
 * Takes a camera's pictures from a looping, silent VideoPlayer, which the first Play puts on an
 * object of its own. Frame hands out that player's texture, so no picture is copied here.
 */
#include "host/video/WebCamTexture.h"

#include "host/base/Log.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/video/VideoPlayer.h"

namespace host {
namespace {
constexpr int kLargestSide = 4096;
}

std::vector<WebCamDevice>& WebCamTexture::Devices() {
  static std::vector<WebCamDevice> devices;
  return devices;
}

WebCamTexture::WebCamTexture(std::string_view deviceName, int width, int height, int)
    : Texture(std::clamp(width, 1, kLargestSide), std::clamp(height, 1, kLargestSide)) {
  Name(deviceName);
  // An unknown name leaves device_ empty, and Play then logs an error.
  if (auto found = std::ranges::find(Devices(), deviceName, &WebCamDevice::name); found != Devices().end()) device_ = *found;
}

void WebCamTexture::Play() {
  if (device_.source.empty()) return Console::Write(LogType::Error, "There is no camera \"" + Name() + "\"");
  if (!player_) {
    GameObject* holder = GameObject::Create("Camera " + Name());
    // The texture belongs to no scene, so its player must outlast a change of scene.
    Scene::DontDestroyOnLoad(holder);
    player_ = holder->AddComponent<VideoPlayer>();
    player_->Source(device_.source);
    player_->Looping(true);
    player_->Volume(0);
    player_->Failed += {this, [this](VideoPlayer*, const std::string&) { playing_ = false; }};
  }
  playing_ = true;
  player_->Play();
}

void WebCamTexture::Stop() {
  playing_ = false;
  if (player_) player_->Stop();
}

Texture* WebCamTexture::Frame() const { return player_ ? player_->Texture() : nullptr; }

void WebCamTexture::OnDestroyed() {
  // The holder was made for this texture alone and takes the player with it.
  if (player_) DestroyNow(player_->gameObject());
  Texture::OnDestroyed();
}

}  // namespace host
