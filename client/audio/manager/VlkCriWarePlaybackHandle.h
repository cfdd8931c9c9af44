/*
 * Describes one playback by a source, a playback id and four flags, from which GetAudioStatus
 * derives Prep, Playing or Removed.
 */
#pragma once
#include "engine/core/facade/IAudioManager.h"
#include "host/sound/SoundPlayer.h"

namespace Velkin::Criware {

class CriwareAudioManager;
class RuntimeCueSheet;

// One cue on one source, from the request to the manager's pass after its end.
class VlkCriWarePlaybackHandle : public IAudioPlaybackHandle {
 public:
  // Held by m_ExPlayback until a source has started, and returned by a wrapper whose component is
  // gone.
  static constexpr host::Playback ErrorPlayback{host::Playback::kInvalid};
  static std::shared_ptr<VlkCriWarePlaybackHandle> Create(CriwareAudioManager& manager, const PlayAudioRequest& request,
                                                          RuntimeCueSheet& cueSheet);

  // Not owned: the sheet must still exist when Play asks it for its bank.
  RuntimeCueSheet* runtimeCueSheet = nullptr;

  void Initialize(RuntimeCueSheet& cueSheet);  // which has loaded
  void DoDispose();

  void Pause(bool pause) override;
  void Stop() override;
  // True also while the cue waits for its sheet, since Prep isn't Removed.
  bool IsValid() const override { return GetAudioStatus() != eAudioStatus::Removed; }
  IVlkAudioSource* Source() const override { return source.get(); }
  eAudioStatus GetAudioStatus() const override;
  bool IsPaused() const { return m_isPaused; }
  bool IsStopped() const { return m_isStopped; }

  const std::string& CueName() const { return m_CueName; }
  host::Playback ExPlayback() const { return m_ExPlayback; }
  host::SoundPlayer* AtomPlayer() const { return source ? source->exPlayer() : nullptr; }
  bool IsAtomPlayerValid() const { return AtomPlayer() && m_ExPlayback != ErrorPlayback; }
  void SetDspTimeStretchRatio(float ratio);

 private:
  // Reached from Initialize, or from Pause when a handle paused before its start is released.
  void Play();

  std::string m_CueName;
  std::shared_ptr<IVlkAudioSource> source;
  host::Playback m_ExPlayback = ErrorPlayback;
  // m_isStopped never goes back to false, so a stopped handle can't start again.
  bool m_hasInit = false, m_hasPlayed = false, m_isStopped = false, m_isPaused = false;
};

}  // namespace Velkin::Criware
