#pragma once
#include <cstdint>

namespace ECS {

// Starts a sound that moves with the entity. The entity ends with its sound, and the sound with its entity.
struct CPlaySound {
  static CPlaySound Create(int32_t resId, bool loop = false) { return {resId, loop}; }

  int32_t ResId = 0;
  bool Loop = false;
};

// The sound's key in SSound.
struct CSound {
  static constexpr bool kCleanUp = true;
  static CSound Create(uint32_t id) { return {id}; }

  uint32_t Id = 0;
};

}  // namespace ECS
