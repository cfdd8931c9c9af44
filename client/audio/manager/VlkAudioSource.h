#pragma once
#include "engine/core/facade/IAudioManager.h"
#include "host/objects/Component.h"

namespace Velkin::Criware {

// A sound of a scene. A flat one plays when its object starts, and each time its screen opens; a 3-D one each time the listener
// comes within the radius of where that was, and stops when he leaves.
class VlkAudioSource : public host::Component {
  DESCRIBE_AS("Velkin.Criware.VlkAudioSource", VlkAudioSource, host::Component)

 public:
  std::string groupName, cueName;
  bool use3DSound = false;
  float radius = 10;

  void Play();
  void Stop();
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnScreenShown(bool shown) override { shown && !use3DSound ? Play() : Stop(); }
  void OnDisable() override { Stop(); }
  void OnDestroyed() override {
    Component::OnDestroyed();
    Stop();
  }

 private:
  host::Vec3 start_{0};
  AudioHandle handle_;
};

}  // namespace Velkin::Criware
