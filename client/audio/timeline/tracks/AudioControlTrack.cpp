/*
 * Starts, bends and stops the cues of a track's clips from its mixer's frame. Begin hands the
 * mixer its source and control name, and Prepare needs that source to label clips. ProcessFrame
 * then walks the clips: leaving one stops its sound, entering one starts it, and with a source the
 * volume, pitch and control are renewed each frame. GiveBack undoes this when the play or the
 * target ends.
 */
#include "audio/timeline/tracks/AudioControlTrack.h"

#include "host/base/Format.h"
#include "host/base/Numbers.h"

namespace TimelineExt {

REGISTER(AudioControlClip);
REGISTER(AudioControlTrack);

void AudioControlClip::Fields(FieldList& f) {
  f("zarnAudioId", zarnAudioId);
  f("cueSheet", cueSheet);
  f("cueName", cueName);
  f("stopWithoutRelease", stopWithoutRelease);
  f("muted", muted);
  f("ignoreBlend", ignoreBlend);
  f("clipDuration", clipDuration);
  CustomClip::Fields(f);
}

namespace {

// Where a clip names none it is the source's, which may be another one in the next play.
const std::string& Named(const std::string& own, const host::CueSource* source, std::string host::CueSource::* name) {
  // Without a source an empty name stays empty.
  return own.empty() && source ? source->*name : own;
}

}  // namespace

void AudioControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object* target) {
  m_Bind = dynamic_cast<host::CueSource*>(target);
  // Borrowed before the first clip bends the player, and once per source: taken again later, the
  // saved settings would be a clip's.
  if (m_Bind && (!loan_ || loan_->thing.get() != m_Bind.get())) loan_ = Loan::Of(*m_Bind, m_Bind->Player());
  ForClips([&](int i, AudioControlBehaviour& sound) {
    const TimelineClip& span = m_Clips[size_t(i)];
    auto& clip = static_cast<AudioControlClip&>(*span.asset);
    float weight = clip.ignoreBlend ? 1 : InputWeight(i);
    if (!IsInside(i)) {
      if (sound.IsClipPlaying()) sound.Stop(clip.stopWithoutRelease);
    } else if (!clip.muted && !sound.IsClipPlaying()) {
      // A clip at 1 that is entered at 1.5 starts 500 ms into its cue.
      AudioControlBehaviour::Config config(Named(clip.cueSheet, m_Bind, &host::CueSource::cueSheet),
                                           Named(clip.cueName, m_Bind, &host::CueSource::cueName),
                                           host::Truncate<int64_t>((Now() - span.start) * 1000), span.timeScale);
      if (m_Bind) sound.CriAtomPlay(m_Bind, config);
      else if (weight > 0) sound.PlayRuntime(clip.zarnAudioId, config);
      // A length of 0 puts the clip back to its fallback duration.
      clip.SetClipDuration(sound.CueLength());
    }
    if (!m_Bind) return;
    sound.CriAtomSetVolume(weight * sound.volume);
    sound.CriAtomSetPitch(sound.pitch);
    sound.CriAtomSetAisac(m_AisacControls, sound.AISACValue);
    sound.CriAtomUpdate(sound.m_PlaybackCriAtom);
  });
}

// What it plays next isn't bent as its last clip was, and is left to whoever has it then.
void AudioControlMixerBehaviour::GiveBack() {
  ForClips([](int, AudioControlBehaviour& sound) { sound.Stop(false); });
  // Emptied here, m_Bind keeps a second call from stopping what the source has begun to play
  // since.
  if (Ref source = std::exchange(m_Bind, nullptr)) source->Stop();
  Loan::End(loan_, [](host::CueSource& source, const host::SoundSettings& own) {
    host::SoundPlayer& player = source.Player();
    player.volume = own.volume;
    player.pitch = own.pitch;
    player.controls = own.controls;
  });
}

void AudioControlTrack::Begin(AudioControlMixerBehaviour& mixer) {
  mixer.m_AisacControls = m_AisacControls;
  mixer.m_Bind = dynamic_cast<host::CueSource*>(mixer.m_Director->GetGenericBinding(this));
}

void AudioControlTrack::Prepare(TimelineClip& clip, AudioControlClip& asset, AudioControlMixerBehaviour& mixer) {
  // With id 7 and the cue Horn the label is [7]Horn.
  clip.displayName = Format("[{0}]{1}", asset.zarnAudioId, Named(asset.cueName, mixer.m_Bind, &host::CueSource::cueName));
}

}  // namespace TimelineExt
