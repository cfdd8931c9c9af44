/*
 * Looks up the older sound interface on a root, giving null without one, and counts updates for
 * the warning of a module that isn't ready.
 */
#include "audio/manager/EngineAudioManager.h"

#include "engine/core/VlkRoot.h"

namespace Velkin::Audio {

IAudioManager* AudioManagerExtensions::GetAudioManager(VlkRoot* root) {
  return root ? root->GetComponent<IAudioManager>() : nullptr;
}

void EngineAudioManager::Update() {
  // The warning comes on the 101st call, then the count starts over.
  if (initialized || ++cycles_ <= 100) return;
  Vlk::Root()->LogWarning("SceneManager初始化时间过长，是否忘记调用SceneManager.SetSceneArchetype?");
  cycles_ = 0;
}

void EngineAudioManager::Refuse() { throw std::logic_error("Sounds are played by Velkin::Criware::IAudioManager"); }

}  // namespace Velkin::Audio
