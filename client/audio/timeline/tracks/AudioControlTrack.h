/*
 * Splits the work of a sound track between its types. The track is bound to a cue source and names
 * the control for its clips; a clip holds what to play and how; the mixer decides in each frame
 * which clips sound; and a behaviour carries out the calls on a player of its own. The mixer
 * borrows the source's settings for the play and gives them back at its end.
 */
#pragma once
// Sound in step with a timeline. Bound to a source, clips play their cues on it, from where the playhead enters them and as
// loud as they weigh; otherwise they play their sound id from its start.
#include "audio/timeline/sound/CRIAudioPlayer.h"
#include "audio/timeline/tracks/CustomTrack.h"
#include "host/timeline/Loan.h"

namespace TimelineExt {

// Passes each call to one player by three routes: runtime by sound id, CriAtom on a source, and
// preview by track. The mixer uses the first two.
class AudioControlBehaviour : public host::Playable {
 public:
  using Config = CRIAudio::Zarn::CriAudioClipPlayConfig;
  using TrackId = const CRIAudio::Zarn::TrackId&;

  // The mixer multiplies volume by the clip's weight: 0.8 at weight 0.5 gives 0.4.
  float volume = 1, pitch = 0, AISACValue = 0;  // the pitch in cents
  // What the last play returned. The mixer passes m_PlaybackCriAtom to the update in each frame.
  host::Playback m_PlaybackPreview, m_PlaybackCriAtom;

  // Has to be spelled out, since the copy constructor below suppresses the implicit one.
  AudioControlBehaviour() = default;
  // With a player of its own.
  AudioControlBehaviour(const AudioControlBehaviour& other)
      : host::Playable(), volume(other.volume), pitch(other.pitch), AISACValue(other.AISACValue) {}

  // Stays true even when the sheet was missing, so the mixer asks once per entry and not in every
  // frame.
  bool IsClipPlaying() const { return m_AudioPlayer.IsClipPlaying(); }
  double CueLength() const { return m_AudioPlayer.CueLength(); }
  void Stop(bool noReleaseTime) { m_AudioPlayer.Stop(noReleaseTime); }

  void PlayRuntime(int32_t audioId, const Config& config) { m_AudioPlayer.PlayRuntime(audioId, config); }
  void RuntimeSetVolume(float value) { m_AudioPlayer.RuntimeSetVolume(value); }
  void RuntimeSetPitch(float value) { m_AudioPlayer.RuntimeSetPitch(value); }
  void RuntimeSetAisac(const std::string& controlName, float value) { m_AudioPlayer.RuntimeSetAisac(controlName, value); }
  void RuntimeUpdate(host::Playback playback) { m_AudioPlayer.RuntimeUpdate(playback); }

  void CriAtomPlay(host::CueSource* source, const Config& config) { m_PlaybackCriAtom = m_AudioPlayer.CriAtomPlay(source, config); }
  void CriAtomSetVolume(float value) { m_AudioPlayer.CriAtomSetVolume(value); }
  void CriAtomSetPitch(float value) { m_AudioPlayer.CriAtomSetPitch(value); }
  void CriAtomSetAisac(const std::string& controlName, float value) { m_AudioPlayer.CriAtomSetAisac(controlName, value); }
  void CriAtomUpdate(host::Playback playback) { m_AudioPlayer.CriAtomUpdate(playback); }

  void PreviewPlay(TrackId track, bool instantStop, const Config& config) {
    m_PlaybackPreview = m_AudioPlayer.PreviewPlay(track, instantStop, config);
  }
  void PreviewSetVolume(TrackId track, float value) { m_AudioPlayer.PreviewSetVolume(track, value); }
  void PreviewSetPitch(TrackId track, float value) { m_AudioPlayer.PreviewSetPitch(track, value); }
  void PreviewSetAisac(TrackId track, const std::string& controlName, float value) {
    m_AudioPlayer.PreviewSetAisac(track, controlName, value);
  }
  void PreviewUpdate(TrackId track, host::Playback playback) { m_AudioPlayer.PreviewUpdate(track, playback); }

  void Fields(FieldList& f) {
    f("volume", volume);
    f("pitch", pitch);
    f("AISACValue", AISACValue);
  }

 private:
  // Ends the sound with its release.
  void OnGraphStop() override { Stop(false); }

  CRIAudio::Zarn::CRIAudioPlayer m_AudioPlayer;
};

class AudioControlClip : public CustomClip<AudioControlBehaviour, host::kLooping | host::kSpeedMultiplier | host::kBlending> {
  DESCRIBE(AudioControlClip, host::PlayableAsset)

 public:
  // Used only where the track has no source.
  int32_t zarnAudioId = 0;
  std::string cueSheet, cueName;  // where empty, the bound source's own
  // A clip muted while it sounds plays on until it is left. With ignoreBlend the weight counts as
  // 1.
  bool stopWithoutRelease = false, muted = false, ignoreBlend = true;

  void SetClipDuration(double seconds) { clipDuration = seconds; }
  // Until a cue has given its length, or where that is 0, the clip takes 2 seconds.
  double Duration() const override { return clipDuration > 0 ? clipDuration : 2; }
  bool Acts() const override { return true; }
  void Fields(FieldList& f) override;

 private:
  double clipDuration = 0;
};

class AudioControlMixerBehaviour : public TrackMixer<AudioControlBehaviour> {
 public:
  // Set by Begin for the labels, and again from the target in each frame.
  Ref<host::CueSource> m_Bind;
  std::string m_AisacControls;

 private:
  void ProcessFrame(const FrameData&, host::Object*) override;
  void OnTargetLost(host::Object&) override { GiveBack(); }
  void OnGraphStop() override { GiveBack(); }
  void GiveBack();

  using Loan = host::Loan<host::CueSource, host::SoundSettings>;
  // Holds the source's own settings from the first bound frame until GiveBack.
  std::shared_ptr<Loan> loan_;
};

class AudioControlTrack : public CustomTrack<AudioControlClip, AudioControlMixerBehaviour> {
  DESCRIBE(AudioControlTrack, host::TrackAsset)

 public:
  std::string m_AisacControls;  // the control that gets the clips' AISACValue

  const Type* BindingType() const override { return &TypeOf<host::CueSource>(); }
  void Fields(FieldList& f) override {
    TrackAsset::Fields(f);
    f("m_AisacControls", m_AisacControls);
  }

 private:
  void Begin(AudioControlMixerBehaviour& mixer) override;
  void Prepare(TimelineClip& clip, AudioControlClip& asset, AudioControlMixerBehaviour& mixer) override;
};

}  // namespace TimelineExt
