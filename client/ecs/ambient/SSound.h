#pragma once
#include <unordered_map>

#include "ecs/Ecs.h"
#include "ecs/world/ReferencePool.h"
#include "engine/core/Blocks.h"
#include "host/entities/System.h"

namespace Velkin::Criware {
class IAudioPlaybackHandle;
}

namespace ECS {

// Plays what CPlaySound asks for. A sound that can't be played is logged, and its entity stays until it is destroyed.
class SSound : public System {
 public:
  struct EntitySound : IReference {
    // Also stops it.
    void Clear() override;

    uint32_t Id = 0;
    bool Loop = false;
    std::shared_ptr<Velkin::Criware::IAudioPlaybackHandle> AudioHandle;
  };

  void PlaySound(Entity entity);
  void ReleaseSound(uint32_t id);
  EntitySound* FindSound(uint32_t id) const;
  void HandlePlaySound();
  void HandleReleaseSound();
  void UpdateSound();

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  using Blocks = Velkin::Tasks::BlockAllocator<std::pair<const uint32_t, EntitySound*>>;
  std::unordered_map<uint32_t, EntitySound*, std::hash<uint32_t>, std::equal_to<>, Blocks> mSounds;
  uint32_t mNextId = 1;
  Query starting_, destroyed_, playing_;
  std::vector<Entity> listed_;
};

}  // namespace ECS
