/*
 * Finds the sound manager on the engine's root and holds the one listener position that everybody
 * shares.
 */
#include "engine/core/facade/IAudioManager.h"

#include "engine/core/VlkRoot.h"

namespace Velkin::Criware {

host::Vec3 AudioManagerExtensions::listenerPosition{0};

// A null root gives null instead of a crash, so a caller without a root must check before using
// the result.
IAudioManager* AudioManagerExtensions::GetAudioManager(VlkRoot* root) {
  return root ? root->GetComponent<IAudioManager>() : nullptr;
}

}  // namespace Velkin::Criware
