#pragma once
#include "audio/timeline/sound/CRIAudioPlayController.h"

namespace CRIAudio::Zarn {

// The sound of one clip of a timeline. What is set for a way of playing does nothing before its first play, and reaches a
// playback only through that way's Update.
class CRIAudioPlayer {
 public:
  // Both of the last play.
  bool IsClipPlaying() const { return _currentPlayer && _currentPlayer->IsClipPlaying(); }
  double CueLength() const { return _currentPlayer ? _currentPlayer->CueLength() : 0; }
  void Stop(bool noReleaseTime);

  void PlayRuntime(int32_t audioId, const CriAudioClipPlayConfig& config);
  // A sound id can't be bent: these only warn.
  void RuntimeSetVolume(float valume);
  void RuntimeSetPitch(float pitch);
  void RuntimeSetAisac(const std::string& aisacControls, float aisacValue);
  void RuntimeUpdate(host::Playback playback);

  host::Playback CriAtomPlay(host::CueSource* atomSource, const CriAudioClipPlayConfig& config);
  void CriAtomSetVolume(float valume);
  void CriAtomSetPitch(float pitch);
  void CriAtomSetAisac(const std::string& aisacControls, float aisacValue);
  void CriAtomUpdate(host::Playback playback);

  // With `instantStop` it is heard for half a second.
  host::Playback PreviewPlay(const TrackId& trackId, bool instantStop, const CriAudioClipPlayConfig& config);
  void PreviewSetVolume(const TrackId& trackId, float valume);
  void PreviewSetPitch(const TrackId& trackId, float pitch);
  void PreviewSetAisac(const TrackId& trackId, const std::string& aisacControls, float aisacValue);
  void PreviewUpdate(const TrackId& trackId, host::Playback playback);
  void PreviewAllTracks();  // stops them

 private:
  template <class Controller>
  Controller& Use(std::unique_ptr<Controller>& controller);
  host::SoundPlayer* AtomPlayer() const { return _criAtomPlayer ? _criAtomPlayer->Player() : nullptr; }

  std::unique_ptr<CRIAudioZarnRuntimePlayController> _zarnPlayer;
  std::unique_ptr<CRIAudioCriAtomPlayController> _criAtomPlayer;
  std::unique_ptr<CRIAudioPreviewerPlayController> _previewPlayer;
  CRIAudioPlayController* _currentPlayer = nullptr;
};

}  // namespace CRIAudio::Zarn
