/*
 * Ties a scene object's sound to the audio manager: flat sounds begin in Start, 3-D ones are
 * started and stopped in Update by the listener's distance, and both go through Play and Stop,
 * which share one handle.
 */
#include "audio/manager/VlkAudioSource.h"

#include "engine/core/VlkRoot.h"
#include "host/objects/GameObject.h"

namespace Velkin::Criware {
namespace {

IAudioManager* Manager() { return AudioManagerExtensions::GetAudioManager(Vlk::Root()); }

}  // namespace

REGISTER(VlkAudioSource);

void VlkAudioSource::Start() {
  // Update measures from this place even after the object has moved.
  start_ = transform()->Position();
  if (!use3DSound && !handle_) Play();
}

void VlkAudioSource::Update() {
  if (!use3DSound) return;
  // Without a manager the distance counts as 0, and Play returns early.
  float distance = Manager() ? glm::distance(AudioManagerExtensions::GetListenerPosition(Manager()), start_) : 0;
  if (distance > radius) Stop();
  else if (!handle_) Play();
}

void VlkAudioSource::Play() {
  if (!Manager() || !gameObject()->IsOnShow()) return;
  handle_ = Manager()->AddAudio(
      {.GroupName = groupName, .Name = cueName, .target = use3DSound ? gameObject() : nullptr, .use3dPositioning = use3DSound});
}

void VlkAudioSource::Stop() {
  if (AudioHandle held = std::move(handle_); held && Manager()) Manager()->StopAudio(held);
}

void VlkAudioSource::Fields(host::FieldList& f) {
  f("groupName", groupName);
  f("cueName", cueName);
  f("use3DSound", use3DSound);
  f("radius", radius);
}

}  // namespace Velkin::Criware
