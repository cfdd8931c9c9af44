#pragma once
#include "engine/core/facade/IAudioManager.h"
#include "host/objects/Component.h"

// A column of buttons that try out one sound.
class AudioTester : public host::Component {
  DESCRIBE(AudioTester, host::Component)

 public:
  static constexpr float kRowHeight = 40;

  float bgmVolume = 1;
  int32_t audioId = 0;
  std::string snapShotName;
  Velkin::Criware::AudioHandle handle;

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnGUI();
};
