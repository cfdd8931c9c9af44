#pragma once
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

// Plays acts on its entity, any number at a time.
//
//   ActPtr act = VlkEntityActExtensions::PlayAct(hero, "Fireball.asset");
//   act->TargetList.push_back(enemy);
class VlkEntityActComponent : public VlkEntityComponent {
  DESCRIBE(VlkEntityActComponent, VlkEntityComponent)

 public:
  // An act that can't be loaded is logged, and stands still until it is stopped. One that starts while its entity ends is over.
  ActPtr PlayAct(const std::string& actName, const Common::LongBitSet* ignoreMask = nullptr, int qualityIgnoreMask = 0);
  // Without a name: all of them.
  void StopAct(const std::string& actName = {});
  void UpdateActIgnoreMask(const Common::LongBitSet* ignoreMask);
  void SetLayer(int layer);
  void ResetLayer();

  void OnLoad() override { ended_ = false; }
  void OnLoadRes() override { ended_ = false; }  // may come first
  void OnDestroy() override;
  void Update() override;
  void LateUpdate() override;
  void Pause() override;
  void Resume() override;
  void OnResumed() override;

 private:
  template <class Each>
  void ForEachRun(Each each);

  std::vector<ActPtr> instances;
  bool ended_ = false;  // until its entity loads anew
};

struct VlkEntityActExtensions {
  static ActPtr PlayAct(IEntity* entity, const std::string& actName, const Common::LongBitSet* ignoreMask = nullptr,
                        int qualityIgnoreMask = 0) {
    return Of(entity) ? Of(entity)->PlayAct(actName, ignoreMask, qualityIgnoreMask) : nullptr;
  }
  static void StopAct(IEntity* entity, const std::string& actName = {}) {
    if (auto* own = Of(entity)) own->StopAct(actName);
  }
  static void UpdateIgnoreMask(IEntity* entity, const Common::LongBitSet* ignoreMask) {
    if (auto* own = Of(entity)) own->UpdateActIgnoreMask(ignoreMask);
  }
  static void SetActLayer(IEntity* entity, int layer) {
    if (auto* own = Of(entity)) own->SetLayer(layer);
  }
  static void ResetActLayer(IEntity* entity) {
    if (auto* own = Of(entity)) own->ResetLayer();
  }

 private:
  static VlkEntityActComponent* Of(const IEntity* entity) { return ComponentOf<VlkEntityActComponent>(entity); }
};

}  // namespace Velkin::Entities::Act
