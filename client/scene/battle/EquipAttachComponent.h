#pragma once
#include <optional>

#include "scene/acts/EntityActInstance.h"

namespace host {
class GameObject;
}

namespace Velkin::Entities {

// A unit's equipment: one attachment a slot. Put it on after the unit has loaded; it goes when that loads anew. Slots outside the
// table throw std::out_of_range; on an empty one nothing happens.
class EquipAttachComponent : public VlkEntityComponent {
  DESCRIBE(EquipAttachComponent, VlkEntityComponent)

 public:
  enum class EquipSolt : int32_t { None, RHand, Body, Leg, LHand, Shoulder, Max };
  static constexpr const char* StandAnimation = "standy";

  struct Equip {
    std::string BindingPoint;  // where it rests
    EntityPtr Attach;
    Vec3 AttachOffset{0};

    void SetParent(IEntity* parent, const std::string& bingdingPoint);
    void SetOffset(const Vec3& pos);
    void SetRot(const Vec3& rot);  // until it is next put on a bind point
    void PlayAnimation(const std::string& name);
    host::GameObject* GetGameObject() const;
  };

  // None for a slot that was never used.
  Equip* GetEquip(EquipSolt solt) { return equipSolts.at(size_t(solt)) ? &*equipSolts[size_t(solt)] : nullptr; }
  // Without a name it only empties the slot. Throws where there is no such bind point.
  STTask<> ChangeEquip(EquipSolt solt, const std::string& res, const std::string& bingdingPos);
  void RemoveEquip(EquipSolt solt);
  virtual void Clean();

  // Back to where it rests.
  void PlayStandyAnimation(EquipSolt solt);
  void PlayAllStandyAnimation();
  void PlayAnimation(EquipSolt solt, const std::string& animationName);
  void SetPlaySpeed(EquipSolt solt, float playSpeed);
  void SetEquipPos(EquipSolt solt, const Vec3& pos);
  void SetEquipRot(EquipSolt solt, const Vec3& rot);
  void SetBinding(EquipSolt solt, const std::string& bingding);
  Act::ActPtr PlayAct(EquipSolt solt, const std::string& act);
  void StopAct(EquipSolt solt, const std::string& act);

  EntityPtr AddAttach(IEntity* parent, const std::string& attachRes, const std::string& bg);
  void RemoveAttach(IEntity* parent, IEntity* attach, bool noDelete);

  bool HighRes = false;

  void OnLoadRes() override { Clean(); }
  void OnDestroy() override { Clean(); }

 private:
  IEntity* Worn(EquipSolt solt) { return GetEquip(solt) ? GetEquip(solt)->Attach.get() : nullptr; }

  std::array<std::optional<Equip>, size_t(EquipSolt::Max)> equipSolts;
};

struct HeroEquipComponentExtensions {
  using EquipSolt = EquipAttachComponent::EquipSolt;

  static STTask<> ChangeEquip(IEntity* entity, EquipSolt solt, const std::string& res, const std::string& bindingPoint) {
    auto* own = ComponentOf<EquipAttachComponent>(entity);
    return own ? own->ChangeEquip(solt, res, bindingPoint) : STTask<>();
  }
  static void RemoveEquip(IEntity* entity, EquipSolt solt) {
    if (auto* own = ComponentOf<EquipAttachComponent>(entity)) own->RemoveEquip(solt);
  }
  static void SetEquipPos(IEntity* entity, EquipSolt solt, const Vec3& pos) {
    if (auto* own = ComponentOf<EquipAttachComponent>(entity)) own->SetEquipPos(solt, pos);
  }
};

}  // namespace Velkin::Entities

namespace SlgGame::Entities::Act {

// Animates one slot's equipment, elsewhere if need be, and lets it rest again when the act stops.
class EntityActCardBattleEquipAnimator : public Velkin::Entities::Act::EntityActComponent {
  ACT_STEP(EntityActCardBattleEquipAnimator, EntityActComponent, "装备动作", "装备动作")

 public:
  using Equipment = Velkin::Entities::EquipAttachComponent;

  void SetEquipSolt(Equipment::EquipSolt slot) { solt = slot; }
  void SetAnimatorName(std::string name) { animatorName = std::move(name); }
  void SetUseCutomBinding(bool use) { useCutomBinding = use; }
  void SetBindingPoint(std::string name) { bindingPoint = std::move(name); }
  void SetUseCutomPosAndRot(bool use) { useCutomPosAndRot = use; }
  void SetPos(const host::Vec3& offset) { pos = offset; }
  void SetRot(const host::Vec3& degrees) { rot = degrees; }
  void SetIsRevetToDefault(bool revert) { isRevetToDefault = revert; }

  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void DestroyAct(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  // None also where the slot is none of the table's.
  Equipment* Of(const Run& run) const;

  std::string animatorName, bindingPoint = "self";
  Equipment::EquipSolt solt = Equipment::EquipSolt::None;
  bool useCutomBinding = false, useCutomPosAndRot = false, isRevetToDefault = true;
  host::Vec3 pos{0}, rot{0};
};

}  // namespace SlgGame::Entities::Act
