#pragma once
#include "diagnostics/SceneTools.h"
#include "engine/core/facade/IAudioManager.h"

// A column of buttons that try out one sound.
class AudioTester : public SceneTool {
  DESCRIBE(AudioTester, SceneTool)

 public:
  static constexpr float kRowHeight = 40;

  float bgmVolume = 1;
  int32_t audioId = 0;
  std::string snapShotName;
  Velkin::Criware::AudioHandle handle;

  void Fields(host::FieldList& f) override;

 protected:
  void OnGUI() override;
};
