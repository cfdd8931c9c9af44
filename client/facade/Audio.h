#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace Velkin::Criware {
class IAudioPlaybackHandle;
}
namespace host {
class GameObject;
}

namespace SlgGame::Facade {

// Sounds by their id in the config, or (Manual) by the names of cue sheet and cue. The audio module fills all but
// GetAudioAssetName.
struct Audio {
  using Name = const std::string&;
  using Handle = std::shared_ptr<Velkin::Criware::IAudioPlaybackHandle>;
  struct AssetName {
    bool found = false;
    std::string cueSheet, cue;
  };

  static Action<> Init;
  static Func<AssetName, int32_t> GetAudioAssetName;
  static Action<const host::Vec3&, float> SetListenerPosition;  // and how far the camera is from there

  // The last flag: whether it goes on until it is stopped.
  static Func<Handle, int32_t> PlayAudio;
  static Func<Handle, int32_t, bool> AddSound;
  static Func<Handle, int32_t, host::GameObject*, bool> PlayAudioWithGameObject;
  static Func<Handle, int32_t, float, float, float, bool> PlayAudioInPosition;
  static Func<Handle, Name, Name> PlayAudioManual;
  static Func<Handle, Name, Name, host::GameObject*, bool> PlayAudioWithGameObjectManual;
  static Func<Handle, Name, Name, float, float, float, bool> PlayAudioInPositionManual;
  static Action<const Handle&> StopSound;

  // Of a group of sounds.
  static Action<Name, float> SetVolume;
  static Func<float, Name> GetVolume;
  static Action<Name, int32_t> SetDspSnapshot;  // reached after so many milliseconds
};

}  // namespace SlgGame::Facade
