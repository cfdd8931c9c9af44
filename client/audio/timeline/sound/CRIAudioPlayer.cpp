/*
 * Passes each call for a clip on to the controller for its way of playing: by sound id, on a scene
 * source or on the previewer. Use creates a controller at its first play and makes it the current
 * one, from which the playing state and cue length are read. Controllers are kept afterwards, so a
 * switch to another way leaves the earlier one in place, with its playback.
 */
#include "audio/timeline/sound/CRIAudioPlayer.h"

#include "host/base/Log.h"

namespace CRIAudio::Zarn {
namespace {

void Unsupported(const std::string& what) { host::Console::Write(host::LogType::Warning, "暂未支持 " + what); }

}  // namespace

template <class Controller>
Controller& CRIAudioPlayer::Use(std::unique_ptr<Controller>& controller) {
  // Made once and then reused, so the raw pointer in _currentPlayer stays valid for as long as
  // this object lives.
  if (!controller) controller = std::make_unique<Controller>();
  _currentPlayer = controller.get();
  return *controller;
}

void CRIAudioPlayer::Stop(bool noReleaseTime) {
  // All three are stopped, not just the current one, since starting one way doesn't end a sound
  // begun in another.
  if (_previewPlayer) _previewPlayer->Stop(noReleaseTime);
  if (_criAtomPlayer) _criAtomPlayer->Stop(noReleaseTime);
  if (_zarnPlayer) _zarnPlayer->Stop(noReleaseTime);
}

void CRIAudioPlayer::PlayRuntime(int32_t audioId, const CriAudioClipPlayConfig&) { Use(_zarnPlayer).Play(audioId); }
void CRIAudioPlayer::RuntimeSetVolume(float) { Unsupported("RuntimeSetVolume"); }
void CRIAudioPlayer::RuntimeSetPitch(float) { Unsupported("RuntimeSetPitch"); }
void CRIAudioPlayer::RuntimeSetAisac(const std::string&, float) { Unsupported("RuntimeSetAisac"); }
void CRIAudioPlayer::RuntimeUpdate(host::Playback) { Unsupported("RuntimeUpdate"); }

host::Playback CRIAudioPlayer::CriAtomPlay(host::CueSource* atomSource, const CriAudioClipPlayConfig& config) {
  Use(_criAtomPlayer).Play(atomSource, config);
  // Where nothing could be started this is still the earlier playback, so the handle alone doesn't
  // tell success.
  return _criAtomPlayer->playback;
}

void CRIAudioPlayer::CriAtomSetVolume(float valume) {
  if (AtomPlayer()) AtomPlayer()->volume = valume;
}

void CRIAudioPlayer::CriAtomSetPitch(float pitch) {
  if (AtomPlayer()) AtomPlayer()->pitch = pitch;
}

void CRIAudioPlayer::CriAtomSetAisac(const std::string& aisacControls, float aisacValue) {
  // An empty name is skipped, so no control is stored under an empty key.
  if (AtomPlayer() && !aisacControls.empty()) AtomPlayer()->controls[aisacControls] = aisacValue;
}

void CRIAudioPlayer::CriAtomUpdate(host::Playback playback) {
  if (AtomPlayer()) AtomPlayer()->Update(playback);
}

host::Playback CRIAudioPlayer::PreviewPlay(const TrackId& trackId, bool instantStop, const CriAudioClipPlayConfig& config) {
  Use(_previewPlayer).Play(trackId, instantStop, config);
  return _previewPlayer->playback;
}

void CRIAudioPlayer::PreviewSetVolume(const TrackId& trackId, float valume) {
  // Without this check, Instance() could create the previewer merely to store a value.
  if (_previewPlayer) CRIAudioPreviewer::Instance().SetVolume(trackId, valume);
}

void CRIAudioPlayer::PreviewSetPitch(const TrackId& trackId, float pitch) {
  if (_previewPlayer) CRIAudioPreviewer::Instance().SetPitch(trackId, pitch);
}

void CRIAudioPlayer::PreviewSetAisac(const TrackId& trackId, const std::string& aisacControls, float aisacValue) {
  if (_previewPlayer && !aisacControls.empty()) CRIAudioPreviewer::Instance().SetAisacControl(trackId, aisacControls, aisacValue);
}

void CRIAudioPlayer::PreviewUpdate(const TrackId& trackId, host::Playback playback) {
  if (_previewPlayer) CRIAudioPreviewer::Instance().PlayerUpdateParameter(trackId, playback);
}

// Reaches the tracks of other clips too, and creates the previewer if there is none yet.
void CRIAudioPlayer::PreviewAllTracks() { CRIAudioPreviewer::Instance().StopAllTracks(true); }

}  // namespace CRIAudio::Zarn
