#pragma once
// How everybody plays sounds: AudioManagerExtensions::GetAudioManager(Vlk::Root())->AddAudio(request). Main thread only.
#include <memory>
#include <string>

#include "engine/core/STTask.h"
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/base/Type.h"

namespace host {
class GameObject;
class SoundBank;
class SoundPlace;
class SoundPlayer;
struct Playback;
}  // namespace host

namespace Velkin {
class VlkRoot;
}

namespace Velkin::Criware {

// A sound to play: a cue of a cue sheet.
struct PlayAudioRequest {
  std::string GroupName, Name;
  Ref<host::GameObject> target;  // the sound follows it; where it has a CueSource, that plays
  bool Loop = false, use3dPositioning = false;
  float Pitch = 0;  // cents
  float Volume = 1;
  bool RemoveAtEnd = false;  // for the caller
};

enum class eAudioStatus : int32_t { Prep = 1, Playing, Removed };

// What one handle plays on.
class IVlkAudioSource {
 public:
  virtual ~IVlkAudioSource() = default;
  virtual host::SoundPlayer* exPlayer() = 0;
  virtual host::SoundPlace* exSource() = 0;
  virtual bool use3dPositioning() const = 0;
  virtual void use3dPositioning(bool use) = 0;
  virtual host::Playback Play(const std::shared_ptr<const host::SoundBank>& bank, const std::string& cueName) = 0;
  virtual void Stop() = 0;
  virtual bool IsPaused() const = 0;
  virtual void Pause(bool pause) = 0;
  virtual void SetPosition(float x, float y, float z) = 0;
  virtual void InternalLateUpdate() = 0;
  virtual void InternalDispose() = 0;
};

// May be kept for as long as one likes: once its sound has ended it says Removed, and does nothing.
class IAudioPlaybackHandle {
 public:
  virtual ~IAudioPlaybackHandle() = default;
  virtual void Pause(bool pause) = 0;
  virtual void Stop() = 0;
  virtual bool IsValid() const = 0;
  virtual IVlkAudioSource* Source() const = 0;  // none once it was released
  virtual eAudioStatus GetAudioStatus() const = 0;
};
using AudioHandle = std::shared_ptr<IAudioPlaybackHandle>;

class IAudioManager {
  DESCRIBE_AS("Velkin.Criware.IAudioManager", IAudioManager)

 public:
  virtual ~IAudioManager() = default;
  virtual AudioHandle AddAudio(const PlayAudioRequest& request, const Func<void>& /*onPlaying*/) { return AddAudio(request); }
  // None where the sheet isn't on the device. Throws std::invalid_argument where a name is missing.
  virtual AudioHandle AddAudio(const PlayAudioRequest& request) = 0;
  virtual void StopAudio(const AudioHandle& handle) = 0;
  virtual void PauseAudio(const AudioHandle& handle, bool pause) = 0;
  virtual void PreloadAudio(const std::string& name) = 0;
  virtual STTask<> PreloadAudio(std::string name, Func<void> onCompleted) = 0;
  virtual void SetVolume(const std::string& category, float volume) = 0;
  virtual float GetVolume(const std::string& category) = 0;
  // Loads a sheet that isn't loaded, and keeps it.
  virtual bool PreLoadAcbAwbAudioFile(const PlayAudioRequest& request) = 0;
};

struct AudioManagerExtensions {
  static host::Vec3 listenerPosition;

  static IAudioManager* GetAudioManager(VlkRoot* root);
  static AudioHandle AddAudio(IAudioManager* manager, const std::string& name) { return manager->AddAudio({.Name = name}); }
  static bool PreLoadAcbAwbAudioFile(IAudioManager* manager, const std::string& groupName) {
    return manager->PreLoadAcbAwbAudioFile({.GroupName = groupName});
  }
  static void UpdateListenerPosition(IAudioManager*, const host::Vec3& position) { listenerPosition = position; }
  static host::Vec3 GetListenerPosition(IAudioManager*) { return listenerPosition; }
};

}  // namespace Velkin::Criware
