#pragma once
#include <map>

#include "audio/timeline/sound/CRIAudioFileLoader.h"
#include "host/sound/SoundPlayer.h"

namespace CRIAudio::Zarn {

using TrackId = std::string;  // a GUID
using Acb = std::shared_ptr<const host::SoundBank>;

struct CRIAudioConst {
  // Where the authors' tool has built the sounds.
  static std::string ACFFileAssertRoot();
  static void ACFFileAssertRoot(std::string folder);  // empty: the usual one
};

class CriwareData {};

// Lets an author hear a timeline's sounds, straight from that folder: a player for each track. The first sheet that it is
// asked for puts the folder's project in place of the game's.
class CRIAudioPreviewer {
 public:
  static CRIAudioPreviewer& Instance();
  static bool IsInitialized();
  static void InstanceDispose();
  ~CRIAudioPreviewer() { Dispose(); }

  Acb GetAcb(const std::string& cueSheetName);  // none, with a line in the log, where it can't be had
  host::SoundPlayer& GetPlayer(const TrackId& trackId) { return playerTable[trackId]; }

  void SetCue(const TrackId& trackId, Acb acb, const std::string& cueName);
  void SetStartTime(const TrackId& trackId, int64_t startTimeMs) { GetPlayer(trackId).startTimeMs = startTimeMs; }
  host::Playback Play(const TrackId& trackId) { return GetPlayer(trackId).Start(); }
  void SetVolume(const TrackId& trackId, float volume) { GetPlayer(trackId).volume = volume; }
  void SetPitch(const TrackId& trackId, float pitch) { GetPlayer(trackId).pitch = pitch; }
  void SetAisacControl(const TrackId& trackId, const std::string& controlName, float value) {
    GetPlayer(trackId).controls[controlName] = value;
  }
  void PlayerUpdateParameter(const TrackId& trackId, host::Playback playback) { GetPlayer(trackId).Update(playback); }
  void StopTrack(const TrackId& trackId, bool stopWithoutRelease) { GetPlayer(trackId).Stop(stopWithoutRelease); }
  void StopAllTracks(bool stopWithoutRelease);
  void Dispose();

 private:
  bool Scan();

  std::string lastAcfFile;
  std::vector<CRIAudioFileLoader::AcbInfoBase> acbInfoList;
  std::map<std::string, Acb> acbTable;
  std::map<TrackId, host::SoundPlayer> playerTable;  // none is placed: each is heard as from where the listener is
};

}  // namespace CRIAudio::Zarn
