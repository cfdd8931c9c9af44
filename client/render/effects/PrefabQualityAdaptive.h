#pragma once
#include <vector>

#include "host/objects/GameObject.h"

// Hides parts of a model on low tiers.
class PrefabQualityAdaptive : public host::Component {
  DESCRIBE(PrefabQualityAdaptive, host::Component)

 public:
  struct QualityLevelConfig {
    int QualityLevelIndex = 0;  // 0: hidden on Low; 1: on Medium too
    std::vector<Ref<host::GameObject>> HideObjects;

    void ApplyHideObjects(bool isHide) const;
    void Fields(host::FieldList& f) {
      f("QualityLevelIndex", QualityLevelIndex);
      f("HideObjects", HideObjects);
    }
  };

  std::vector<QualityLevelConfig> QualityLevels;

  void Refresh(int qualityLevel);
  void Fields(host::FieldList& f) override { f("QualityLevels", QualityLevels); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void FollowTier();
};

// Caps the particles of its object by what the device is good for; 0 leaves them.
class SetParticleMaxSize : public host::Component {
  DESCRIBE(SetParticleMaxSize, host::Component)

 public:
  int Low = 0, Middle = 0, Height = 0;

  void Fields(host::FieldList& f) override {
    f("Low", Low);
    f("Middle", Middle);
    f("Height", Height);
  }

 protected:
  void Awake() override;
};
