/*
 * Plays movie files one after the other and tells the owner once when playback starts and once
 * when it is over. SetMoviePath resolves a path and either hands the file to the player, queues it
 * in next_ or parks it in waiting_. Play begins, and from then on OnUpdate polls the player each
 * frame, moves on through next_ and ends in Finish. started_ ties these together: it is true from
 * Play until Stop, Finish or a failed Play.
 */
#include "ui/framework/media/GameCriVideo.h"

#include "engine/core/D.h"
#include "engine/core/VlkRoot.h"
#include "host/canvas/Image.h"
#include "resources/IResourceManager.h"

namespace VlkGame {

Func<bool, const std::unordered_set<std::string>&> GameCriVideo::ResDownloadChecker;
Action<const std::string&, int> GameCriVideo::OnPlayCriSoundFile;

namespace {

constexpr int kMovie = 2;

// The slot is emptied before the call, so a handler may set a listener for the next movie without
// losing it.
void CallOnce(Action<>& slot) { std::exchange(slot, nullptr)(); }

}  // namespace

void GameCriVideo::OnInit() {
  VideoControl::OnInit();
  image_ = gameObject->GetOrAddComponent<host::RawImage>();
  image_->Enabled(false);  // until there is a picture
  video_->FrameReady += {this, &GameCriVideo::ShowPicture};
}
void GameCriVideo::ShowPicture(host::VideoPlayer* player) {
  image_->Texture(player->Texture());
  image_->Enabled(true);
}

void GameCriVideo::SetMoviePath(const std::string& path, bool append, bool noStop) {
  if (!video_) return;
  if (ResDownloadChecker && !ResDownloadChecker({path})) {
    playFilePath_.clear();
    return;
  }
  OnPlayCriSoundFile(path, kMovie);
  auto* resources = Velkin::Vlk::Root()->GetComponent<Velkin::Resources::IResourceManager>();
  std::string file = resources ? resources->GetRawFilePath(path) : "";
  // Appending to a player without a source counts as a first choice.
  bool follows = append && !video_->Source().empty();
  if (follows && file.empty()) return;  // the others still play
  playFilePath_ = file.empty() ? "" : path;
  if (follows) return next_.push_back(file);
  next_.clear();
  waiting_.clear();
  if (noStop && started_) return void(waiting_ = file);
  Stop();
  video_->Source(file);
}
void GameCriVideo::TakeWaiting() {
  if (!waiting_.empty()) video_->Source(std::exchange(waiting_, {}));
}

void GameCriVideo::Play() {
  if (!video_ || playFilePath_.empty()) {
    // A refused file still ends the play, so an owner waiting for OnPlayEnded goes on.
    D::Error("GameCriVideo Play Error. PlayFile == null !!!");
    started_ = false;
    return CallOnce(OnPlayEnded);
  }
  TakeWaiting();
  video_->Volume(volume_);
  video_->Play();
  started_ = true;
}
void GameCriVideo::Stop() {
  if (video_) video_->Stop();
  started_ = false;
}
void GameCriVideo::Unpause() {
  if (video_ && started_) video_->Play();
}
void GameCriVideo::Loop(bool loop) {
  if (video_) video_->Looping(loop);
}
void GameCriVideo::SetSpeed(float speed) {
  if (video_) video_->Speed(speed);
}
void GameCriVideo::Volume(float volume) {
  volume_ = volume;
  if (video_) video_->Volume(volume);
}

void GameCriVideo::OnUpdate() {
  GameUIComponent::OnUpdate();
  if (!started_ || !video_) return;
  if (video_->IsPlaying()) CallOnce(OnPlayStart);  // which may close the screen
  if (Status() == host::VideoStatus::Failed) {
    D::Error("GameCriVideo Play Error. PlayFile : {0}", playFilePath_);
    Finish();
  } else if (Status() == host::VideoStatus::Ended) {
    // Files appended while another waits belong behind that one, so the queue is left for the next
    // Play.
    if (next_.empty() || !waiting_.empty()) return Finish();
    video_->Source(next_.front());
    next_.pop_front();
    video_->Play();
  }
}
void GameCriVideo::Finish() {
  // Cleared before the callback, because a handler that calls Play sets it again.
  started_ = false;
  TakeWaiting();
  CallOnce(OnPlayEnded);
}

}  // namespace VlkGame
