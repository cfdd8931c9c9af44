#pragma once
// The older way to play sounds, which entities still ask for. The application doesn't add this module, so they find none and
// stay silent.
#include <memory>
#include <string>

#include "engine/core/EngineModule.h"
#include "host/base/Ref.h"

namespace host {
class GameObject;
}

namespace Velkin {
class VlkRoot;
namespace Common {
class Archetype;
}
namespace Scenes {
class IEntity;
}
}  // namespace Velkin

namespace Velkin::Audio {

enum class AudioType : int32_t { AUDIO_TYPE_EFFECT = 10, AUDIO_TYPE_BGM = 20 };

struct PlayAudioInfo {
  Ref<host::GameObject> target;
  Scenes::IEntity* Entity = nullptr;
  AudioType Type = AudioType::AUDIO_TYPE_EFFECT;
  std::string Name;
  bool Loop = false, RemoveAtEnd = false, NotFade = false;
  std::string MixerGroup;
  float SpatialBlend = 0, MinDistance = 0, MaxDistance = 0, ReverbZoneMix = 0;
  int32_t Priority = 0;
  float Volume = 0, Pitch = 0;
  bool NeedTimeScale = false;
};

class IAudioPlaybackHandle {
 public:
  virtual ~IAudioPlaybackHandle() = default;
  virtual void Pause(bool pause) = 0;
};

class IAudioManager {
  DESCRIBE_AS("Velkin.Audio.IAudioManager", IAudioManager)

 public:
  using Handle = std::shared_ptr<IAudioPlaybackHandle>;
  virtual ~IAudioManager() = default;
  virtual Handle AddAudio(const PlayAudioInfo& info) = 0;
  virtual void StopAudio(const Handle& handle) = 0;
  virtual void PreloadAudio(const std::string& name) = 0;
  virtual const Common::Archetype* GetAudioEntityArchetype() = 0;
  virtual void ReciveLowMemoryWaring() = 0;
};

struct AudioManagerExtensions {
  static IAudioManager* GetAudioManager(VlkRoot* root);
};

// It never gets ready, says so now and then, and refuses every operation with std::logic_error.
class EngineAudioManager : public EngineModule, public IAudioManager {
  DESCRIBE_AS("Velkin.Audio.EngineAudioManager", EngineAudioManager, EngineModule, IAudioManager)

 public:
  Handle AddAudio(const PlayAudioInfo&) override { Refuse(); }
  void StopAudio(const Handle&) override { Refuse(); }
  void PreloadAudio(const std::string&) override { Refuse(); }
  const Common::Archetype* GetAudioEntityArchetype() override { Refuse(); }
  void ReciveLowMemoryWaring() override { Refuse(); }
  void Update() override;

 protected:
  void OnInitialize() override { cycles_ = 0; }

 private:
  [[noreturn]] static void Refuse();
  int cycles_ = 0;
};

}  // namespace Velkin::Audio
