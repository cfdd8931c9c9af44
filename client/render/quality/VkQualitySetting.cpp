/*
 * Shows and hides objects according to the quality tier. A setting reports to the manager as it
 * wakes and leaves the list when it is destroyed. When a tier is applied, the manager reads it
 * from QualityMod and switches the listed objects. RegiestEvent has to come before all this,
 * because it fetches the device's rating, and that decides whether a setting is listed at all.
 */
#include "render/quality/VkQualitySetting.h"

#include "facade/Quality.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "render/quality/QualityMod.h"

namespace SlgGame {

using Mgr = VkQualitySettingMgr;

REGISTER(VkQualitySetting);

void VkQualitySetting::Awake() { Mgr::AddVkQualitySetting(this); }
void VkQualitySetting::OnDestroy() { Mgr::RemoveVkQualitySetting(this); }

// What this hides has to wake as a copy, or that would never hear when it may show.
void VkQualitySetting::OnCopied(const host::Copies& copies) {
  // An unlisted setting is above the device's rating. Its copy could not show either, so it
  // needn't be woken.
  const bool hides = ShowInQualityLevel > Mgr::SettingQualityLevel &&
                     std::ranges::count(Mgr::TotalVkQualitySettingSet, this, &Ref<VkQualitySetting>::get);
  if (hides) copies.Of(gameObject())->SetActive(true);
}

QualityLevel Mgr::AutoQualityLevel = QualityLevel::None, Mgr::SettingQualityLevel = QualityLevel::None;
std::vector<Ref<VkQualitySetting>> Mgr::TotalVkQualitySettingSet;

void Mgr::RegiestEvent() {
  // Removing the handler first keeps a second call from registering it twice.
  Facade::Quality::OnQualitySettingChanged -= &OnQualitySettingChanged;
  Facade::Quality::OnQualitySettingChanged += &OnQualitySettingChanged;
  // The rating is read here alone; later events refresh just the player's tier.
  AutoQualityLevel = QualityMod::Inst().AutoLevel();
  SettingQualityLevel = QualityMod::Inst().Level();
}

void Mgr::OnQualitySettingChanged() {
  SettingQualityLevel = QualityMod::Inst().Level();
  // A copy: what is shown may wake others.
  for (VkQualitySetting* setting : std::vector(TotalVkQualitySettingSet))
    if (setting && AutoQualityLevel >= setting->ShowInQualityLevel)
      setting->gameObject()->SetActive(SettingQualityLevel >= setting->ShowInQualityLevel);
}

void Mgr::AddVkQualitySetting(VkQualitySetting* setting) {
  if (!setting) return;
  bool possible = AutoQualityLevel >= setting->ShowInQualityLevel;
  setting->gameObject()->SetActive(possible && SettingQualityLevel >= setting->ShowInQualityLevel);
  // A setting above the rating isn't listed, since no choice of the player can show it. The count
  // keeps one that is added again from being listed twice.
  if (possible && !std::ranges::count(TotalVkQualitySettingSet, setting, &Ref<VkQualitySetting>::get))
    TotalVkQualitySettingSet.emplace_back(setting);
}

void Mgr::RemoveVkQualitySetting(VkQualitySetting* setting) {
  std::erase_if(TotalVkQualitySettingSet, [&](const auto& listed) { return listed.Raw() == setting; });
}

}  // namespace SlgGame
