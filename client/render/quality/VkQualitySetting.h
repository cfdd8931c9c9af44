#pragma once
#include <vector>

#include "host/objects/Component.h"
#include "render/quality/QualityConfig.h"

namespace SlgGame {

// Its object shows only from a tier on, and never on a device that is rated below that.
class VkQualitySetting : public host::Component {
  DESCRIBE(VkQualitySetting, host::Component)

 public:
  QualityLevel ShowInQualityLevel = QualityLevel::None;

  void Fields(host::FieldList& f) override { f("ShowInQualityLevel", ShowInQualityLevel); }

 protected:
  void Awake() override;
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;
};

struct VkQualitySettingMgr {
  static QualityLevel AutoQualityLevel, SettingQualityLevel;
  static std::vector<Ref<VkQualitySetting>> TotalVkQualitySettingSet;

  // Objects that wake before this stay hidden for good.
  static void RegiestEvent();
  static void OnQualitySettingChanged();
  static void AddVkQualitySetting(VkQualitySetting* setting);
  static void RemoveVkQualitySetting(VkQualitySetting* setting);
};

}  // namespace SlgGame
