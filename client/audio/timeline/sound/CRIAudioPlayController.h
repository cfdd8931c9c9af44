#pragma once
// The three ways in which a timeline's clip plays its sound. Each counts as playing from Play until Stop, also where nothing
// could be started or the cue has ended: so a clip starts once for each entry.
#include "audio/timeline/sound/CRIAudioPreviewer.h"
#include "engine/core/facade/IAudioManager.h"
#include "host/sound/SoundSource.h"

namespace CRIAudio::Zarn {

struct CriAudioClipPlayConfig {
  std::string cueSheetName, cueName;
  int64_t startTimeMs;
  double speedRate;  // for the caller: nobody here obeys it

  CriAudioClipPlayConfig(std::string cueSheetName, std::string cueName, int64_t startTimeMs, double speedRate)
      : cueSheetName(std::move(cueSheetName)), cueName(std::move(cueName)), startTimeMs(startTimeMs), speedRate(speedRate) {}
};

class CRIAudioPlayController {
 public:
  virtual ~CRIAudioPlayController() = default;
  virtual void Stop(bool noReleaseTime) = 0;
  bool IsClipPlaying() const { return _IsClipPlaying; }
  double CueLength() const { return _CueLength; }  // seconds
  // 0 where there is no such cue.
  static double GetCueLengthSec(const host::SoundBank* acb, std::string_view cueName);

 protected:
  bool _IsClipPlaying = false;
  double _CueLength = 0;
};

class NativeCRIAudioPlayController : public CRIAudioPlayController {
 public:
  host::Playback playback;  // the last that was started

  void Stop(bool noReleaseTime) override;

 protected:
  // False where there is no such sheet.
  bool UseSheet(const std::string& name, Acb (*find)(const std::string&));
  // In place of the last playback; false where the cue has no length.
  bool Start(host::SoundPlayer& player, const CriAudioClipPlayConfig& config);

  Acb m_acb;
  std::string m_lastCueSheetName;
};

// On a source in the scene, from a sheet that is loaded.
class CRIAudioCriAtomPlayController : public NativeCRIAudioPlayController {
 public:
  void Play(host::CueSource* atomSource, const CriAudioClipPlayConfig& config);
  // Of the source that it played on last; none before that.
  host::SoundPlayer* Player() const { return _atomSource ? &_atomSource->Player() : nullptr; }

 private:
  Ref<host::CueSource> _atomSource;
};

// For authors, on the previewer.
class CRIAudioPreviewerPlayController : public NativeCRIAudioPlayController, public host::Tracked {
 public:
  static constexpr int cPreviewStopTimeMs = 500;

  ~CRIAudioPreviewerPlayController() override;
  void Play(const TrackId& trackId, bool instantStop, const CriAudioClipPlayConfig& config);

 private:
  struct Glimpse {
    host::Playback playback;
    double until;
  };
  void EndGlimpses();

  std::vector<Glimpse> glimpses_;
};

// By a sound id.
class CRIAudioZarnRuntimePlayController : public CRIAudioPlayController {
 public:
  void Play(int32_t audioId);
  void Stop(bool noReleaseTime) override;

 private:
  Velkin::Criware::AudioHandle m_zarnHandle;
};

}  // namespace CRIAudio::Zarn
