/*
 * Starts and stops a clip's cue on a scene source, on the previewer, or by sound id. The first two
 * share one path: UseSheet picks the sheet, then Start measures the cue, ends the last playback
 * and starts the new one. Play sets the playing flag before anything can fail. The previewer's
 * short plays are queued and ended by a loop callback.
 */
#include "audio/timeline/sound/CRIAudioPlayController.h"

#include "facade/Audio.h"
#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/objects/Loop.h"

using host::Clock;
using host::Console;
using host::LogType;

namespace CRIAudio::Zarn {

double CRIAudioPlayController::GetCueLengthSec(const host::SoundBank* acb, std::string_view cueName) {
  const host::Cue* cue = acb ? acb->Find(cueName) : nullptr;
  return cue ? cue->FirstWave().Seconds() : 0;
}

void NativeCRIAudioPlayController::Stop(bool noReleaseTime) {
  playback.Stop(noReleaseTime);
  _IsClipPlaying = false;
}

bool NativeCRIAudioPlayController::UseSheet(const std::string& name, Acb (*find)(const std::string&)) {
  // An empty m_acb is looked up again even for the same name, so a sheet that loads later is
  // found; one already held is kept until the name changes.
  if (!m_acb || name != m_lastCueSheetName) {
    m_acb = find(name);
    m_lastCueSheetName = name;
  }
  return m_acb != nullptr;
}

bool NativeCRIAudioPlayController::Start(host::SoundPlayer& player, const CriAudioClipPlayConfig& config) {
  _CueLength = GetCueLengthSec(m_acb.get(), config.cueName);
  // Comes before the length check, so the old sound ends even where the new cue can't start.
  playback.Stop();
  if (_CueLength <= 0) {
    Console::Write(LogType::Error, "There is no cue " + config.cueName + " in " + config.cueSheetName);
    return false;
  }
  player.SetCue(m_acb, config.cueName);
  // Whoever plays there next must not begin in the middle.
  int64_t before = std::exchange(player.startTimeMs, config.startTimeMs);
  playback = player.Start();
  player.startTimeMs = before;
  return true;
}

void CRIAudioCriAtomPlayController::Play(host::CueSource* atomSource, const CriAudioClipPlayConfig& config) {
  _IsClipPlaying = true;
  if (!atomSource) return;
  _atomSource = atomSource;
  if (UseSheet(config.cueSheetName, &host::CueSheet::FindBank)) Start(atomSource->Player(), config);
  else Console::Write(LogType::Error, "The cue sheet " + config.cueSheetName + " isn't loaded");
}

CRIAudioPreviewerPlayController::~CRIAudioPreviewerPlayController() {
  // Whatever is still queued would otherwise lose its timed stop.
  for (const Glimpse& glimpse : glimpses_) glimpse.playback.Stop(true);
}

void CRIAudioPreviewerPlayController::Play(const TrackId& trackId, bool instantStop, const CriAudioClipPlayConfig& config) {
  _IsClipPlaying = true;
  if (!UseSheet(config.cueSheetName, [](const std::string& name) { return CRIAudioPreviewer::Instance().GetAcb(name); })) return;
  CRIAudioPreviewer& previewer = CRIAudioPreviewer::Instance();
  previewer.SetCue(trackId, m_acb, config.cueName);
  if (!Start(previewer.GetPlayer(trackId), config) || !instantStop) return;
  // One subscription serves the whole queue: added with the first entry, taken off once the last
  // has gone.
  if (glimpses_.empty()) host::Loop::Early() += {this, &CRIAudioPreviewerPlayController::EndGlimpses};
  glimpses_.push_back({playback, Clock::RealTime() + cPreviewStopTimeMs / 1000.0});
}

void CRIAudioPreviewerPlayController::EndGlimpses() {
  // Each entry gets the same 500 ms, so the front one is due first: started at 10.0 s, it ends at
  // the first call from 10.5 s on.
  while (!glimpses_.empty() && glimpses_.front().until <= Clock::RealTime()) {
    // The current playback goes through Stop so that the clip's flag drops too; an older one must
    // not reset the flag of a newer play.
    if (glimpses_.front().playback == playback) Stop(true);
    else glimpses_.front().playback.Stop(true);
    glimpses_.erase(glimpses_.begin());
  }
  if (glimpses_.empty()) host::Loop::Early() -= {this, &CRIAudioPreviewerPlayController::EndGlimpses};
}

void CRIAudioZarnRuntimePlayController::Play(int32_t audioId) {
  using SlgGame::Facade::Audio;
  _IsClipPlaying = true;
  m_zarnHandle = Audio::PlayAudio ? Audio::PlayAudio(audioId) : nullptr;
}

void CRIAudioZarnRuntimePlayController::Stop(bool) {
  if (m_zarnHandle) m_zarnHandle->Stop();
  _IsClipPlaying = false;
}

}  // namespace CRIAudio::Zarn
