/*
 * Plays a video that comes as a text asset by writing its bytes to a file first. A new VideoName
 * requests the asset, Loaded unpacks it into the persistent data folder and gives the player the
 * path, and OnVideoLoadFinish tells the owner, who starts it with Play. The player's own events
 * reach the owner through PlayPrepare and PlayEnd, which OnInit connects.
 */
#include "ui/framework/media/GameVideo.h"

#include <filesystem>

#include "engine/core/D.h"
#include "host/assets/TextAsset.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/canvas/Image.h"
#include "host/video/VideoPlayer.h"
#include "resources/IResourceManager.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/images/VideoClipToRImage.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VlkGame {
namespace {

// The player needs a file. It is written once; one of another size is of an older version, or was never finished.
bool Unpack(const std::string& bytes, const std::string& path) {
  // With an error code a missing file doesn't throw but leads on to the write. A leftover of 4
  // bytes for an asset of 1000 is written anew.
  std::error_code error;
  if (std::filesystem::file_size(path, error) == bytes.size() && !error) return true;
  try {
    host::WriteFile(path, bytes);
    return true;
  } catch (const std::exception& e) {
    D::Error("[GameVideo] {0}", e.what());
    return false;
  }
}

}  // namespace

void GameVideo::OnInit() {
  VideoControl::OnInit();
  rimage_ = gameObject->GetComponent<host::RawImage>();
  if (!rimage_) {
    rimage_ = gameObject->AddComponent<host::RawImage>();
    rimage_->RaycastTarget(false);
  }
  rimage_->Color({1, 1, 1, 0});  // until there is a picture
  videlutil_ = gameObject->GetOrAddComponent<VideoClipToRImage>();
  audioSource_ = gameObject->GetOrAddComponent<host::AudioSource>();
  video_->AudioTarget(audioSource_);
  video_->PlayOnAwake(false);
  video_->Ended += {this, &GameVideo::PlayEnd};
  video_->Prepared += {this, &GameVideo::PlayPrepare};
}

void GameVideo::VideoName(const std::string& name) {
  // The same name doesn't load again; LoadVideo does that.
  if (name.empty() || name == videoName_) return;
  videoName_ = name;
  LoadVideo();
}
void GameVideo::LoadVideo() {
  if (!videoName_.empty() && Externals::GetAssetAction)
    Externals::GetAssetAction(videoName_, {this, &GameVideo::Loaded}, Velkin::Resources::LoadPriority::Default);
}

void GameVideo::Loaded(const std::string& name, host::Object* asset) {
  auto* content = dynamic_cast<host::TextAsset*>(asset);
  if (!content) D::Error("[GameVideo] text asset is null: {0}", name);
  // Folder and extension are dropped, so "intro.mp4" becomes the file "intro".
  std::string path = host::Folders::PersistentData() + "/" + std::filesystem::path(name).stem().string();
  // Another name may have been chosen while this one loaded. Then the late asset is released
  // without touching the player.
  bool there = content && video_ && name == videoName_ && Unpack(content->Bytes(), path);
  // Only after Unpack, which reads the asset's bytes, and also for an asset of the wrong type.
  if (asset) Externals::ReleaseAssetAction(name);
  if (!there) return;
  if (videlutil_) videlutil_->IsUpdateStartTexture = true;
  video_->Stop();
  video_->Source(path);
  // Takes back a PlayOnAwake(true) set before the load, so the start is left to the owner.
  video_->PlayOnAwake(false);
  video_->Looping(VideoLoop);
  if (OnVideoLoadFinish) OnVideoLoadFinish();
  else D::Error("Not Play Video Call! Set onVideoLoadFinish or PlayOnAwake!");
}

void GameVideo::Play() {
  if (!video_) return;
  // Rewinds first, as the player may stand in the middle or at the end.
  video_->Time(0);
  video_->Play();
}
void GameVideo::Stop() {
  if (video_) video_->Stop();
}
bool GameVideo::SoundEnable() const { return video_ && video_->Volume() > 0; }
void GameVideo::SoundEnable(bool enable) {
  if (video_) video_->Volume(enable ? 1.0f : 0.0f);
  // The source is switched as well as the volume, since OnInit sends the player's sound through
  // it.
  if (audioSource_) audioSource_->Enabled(enable);
}
bool GameVideo::PlayOnAwake() const { return video_ && video_->PlayOnAwake(); }
void GameVideo::PlayOnAwake(bool play) {
  if (video_) video_->PlayOnAwake(play);
}

}  // namespace VlkGame
