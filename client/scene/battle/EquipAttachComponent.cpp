/*
 * Hangs separate entities on a unit's bind points, one for each equipment slot, and lets an act
 * step animate them. ChangeEquip fills a slot by dropping the old attachment, creating the new one
 * and starting its load. The slot's entry outlives its attachment, so an offset once set carries
 * over to the next piece. SetBinding moves a piece without touching the stored BindingPoint, which
 * is what PlayStandyAnimation hangs it on again. The act step moves and animates a piece when
 * triggered and can send it back when the act is destroyed.
 */
#include "scene/battle/EquipAttachComponent.h"

#include "host/base/Format.h"
#include "host/objects/Fields.h"
#include "scene/acts/VlkEntityActComponent.h"
#include "scene/animation/SimpleAnimationController.h"
#include "scene/animation/VlkAnimatorComponent.h"
#include "scene/base/Services.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"

using Velkin::Entities::Animation::Mechanim::VlkAnimatorComponent;

namespace Velkin::Entities {

void EquipAttachComponent::Equip::SetParent(IEntity* parent, const std::string& bingdingPoint) {
  // While the unit is not loaded this does nothing and logs nothing; a bind point that is missing
  // afterwards is logged, and the piece stays where it hangs.
  if (!Attach || !parent->IsLoaded()) return;
  auto point = BindingPointOf(*parent, bingdingPoint);
  if (!point) return Scenes::Base::LogError(parent->Name() + "无法找到绑定点:" + bingdingPoint);
  VlkEntityAttachmentExtensions::SetParent(Attach.get(), parent, point);
  // Must follow the change of parent, since a local position counts from whatever the piece hangs
  // on.
  Attach->LocalPosition(AttachOffset);
}

void EquipAttachComponent::Equip::SetOffset(const Vec3& pos) {
  // Kept even when the slot holds no attachment, because SetParent applies it whenever it hangs a
  // piece on a point.
  AttachOffset = pos;
  if (Attach) Attach->LocalPosition(pos);
}

void EquipAttachComponent::Equip::SetRot(const Vec3& rot) {
  // Unlike the offset, the rotation is not stored: with no attachment it is lost, and a later
  // piece does not get it.
  if (Attach) Attach->LocalRotation(host::FromEuler(rot));
}

void EquipAttachComponent::Equip::PlayAnimation(const std::string& name) {
  if (auto* anim = ComponentOf<VlkAnimatorComponent>(Attach.get())) anim->PlayAnimation(name);
}

host::GameObject* EquipAttachComponent::Equip::GetGameObject() const { return VlkEntityGameObject::Of(Attach.get()); }

EntityPtr EquipAttachComponent::AddAttach(IEntity* parent, const std::string& attachRes, const std::string& bg) {
  static const Archetype* archetype =
      Archetype::Create({&TypeOf<VlkEntityGameObject>(), &TypeOf<VlkAnimatorComponent>(), &TypeOf<Act::VlkEntityActComponent>(),
                         &TypeOf<Animation::SimpleAnimationController>(), &TypeOf<Materials::VlkEntityGameObjectMaterialEffect>(),
                         &TypeOf<VlkEntityAttachment>()});
  return VlkEntityAttachmentExtensions::AddAttach(parent, attachRes, bg, archetype);
}

void EquipAttachComponent::RemoveAttach(IEntity* parent, IEntity* attach, bool noDelete) {
  VlkEntityAttachmentExtensions::RemoveAttach(parent, attach, noDelete);
}

STTask<> EquipAttachComponent::ChangeEquip(EquipSolt solt, const std::string& res, const std::string& bingdingPos) {
  // An existing entry is reused, which keeps its AttachOffset. The reference stays valid through
  // RemoveEquip, which empties Attach but leaves the entry in place.
  Equip& equip = GetEquip(solt) ? *GetEquip(solt) : equipSolts[size_t(solt)].emplace(Equip());
  RemoveEquip(solt);
  if (res.empty()) return {};
  equip.BindingPoint = bingdingPos;
  EntityPtr piece = equip.Attach = AddAttach(Entity(), res, bingdingPos);
  // By now the old piece has been taken off and the new BindingPoint stored, so a throw leaves the
  // slot without an attachment.
  if (!piece) throw std::logic_error(Entity()->Name() + " takes no attachments: " + res);
  piece->Layer(Entity()->Layer());
  // The layer is set a second time once the resource has loaded, with the unit's layer at that
  // moment. The handler holds a plain pointer, as an EntityPtr kept inside the piece's own event
  // would make the piece own itself.
  piece->OnLoadResource() += {this, [this, loaded = piece.get()] { loaded->Layer(Entity()->Layer()); }};
  Animation::VlkAnimationExtensions::SetDefaultStandClipName(piece.get(), StandAnimation);
  return piece->Load(false);
}

void EquipAttachComponent::RemoveEquip(EquipSolt solt) {
  // The exchange empties the slot before RemoveAttach runs, while the returned temporary keeps its
  // hold on the piece until that call is over.
  if (Equip* equip = GetEquip(solt)) RemoveAttach(Entity(), std::exchange(equip->Attach, nullptr).get(), false);
}

void EquipAttachComponent::Clean() {
  for (size_t i = 0; i < equipSolts.size(); ++i) RemoveEquip(EquipSolt(i));
}

void EquipAttachComponent::PlayStandyAnimation(EquipSolt solt) {
  Equip* equip = GetEquip(solt);
  if (!equip) return;
  equip->SetParent(Entity(), equip->BindingPoint);
  equip->PlayAnimation(StandAnimation);
}

void EquipAttachComponent::PlayAllStandyAnimation() {
  for (size_t i = 0; i < equipSolts.size(); ++i) PlayStandyAnimation(EquipSolt(i));
}

void EquipAttachComponent::PlayAnimation(EquipSolt solt, const std::string& animationName) {
  if (Equip* equip = GetEquip(solt)) equip->PlayAnimation(animationName);
}

void EquipAttachComponent::SetPlaySpeed(EquipSolt solt, float playSpeed) {
  if (auto* anim = ComponentOf<VlkAnimatorComponent>(Worn(solt))) anim->PlaySpeed(playSpeed);
}

void EquipAttachComponent::SetEquipPos(EquipSolt solt, const Vec3& pos) {
  if (Equip* equip = GetEquip(solt)) equip->SetOffset(pos);
}

void EquipAttachComponent::SetEquipRot(EquipSolt solt, const Vec3& rot) {
  if (Equip* equip = GetEquip(solt)) equip->SetRot(rot);
}

void EquipAttachComponent::SetBinding(EquipSolt solt, const std::string& bingding) {
  if (Equip* equip = GetEquip(solt)) equip->SetParent(Entity(), bingding);
}

Act::ActPtr EquipAttachComponent::PlayAct(EquipSolt solt, const std::string& act) {
  return Act::VlkEntityActExtensions::PlayAct(Worn(solt), act);
}

void EquipAttachComponent::StopAct(EquipSolt solt, const std::string& act) {
  Act::VlkEntityActExtensions::StopAct(Worn(solt), act);
}

}  // namespace Velkin::Entities

namespace SlgGame::Entities::Act {

REGISTER(EntityActCardBattleEquipAnimator);

void EntityActCardBattleEquipAnimator::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("animatorName", animatorName);
  f("solt", solt);
  f("useCutomBinding", useCutomBinding);
  f("bindingPoint", bindingPoint);
  f("useCutomPosAndRot", useCutomPosAndRot);
  f("pos", pos);
  f("rot", rot);
  f("isRevetToDefault", isRevetToDefault);
}

EntityActCardBattleEquipAnimator::Equipment* EntityActCardBattleEquipAnimator::Of(const Run& run) const {
  // The cast turns negative numbers into huge ones, so one comparison covers both ends. Max is 6:
  // slot 5 passes, while 6 and -1 (4294967295) give null. None is 0 and passes like the other
  // slots.
  return uint32_t(solt) < uint32_t(Equipment::EquipSolt::Max) ? Velkin::Entities::ComponentOf<Equipment>(run.Entity()) : nullptr;
}

void EntityActCardBattleEquipAnimator::OnTrigger(Run& run) {
  // A bad slot is logged only here. Of then gives null, so DestroyAct and ChangePlaySpeed pass
  // over it silently.
  if (uint32_t(solt) >= uint32_t(Equipment::EquipSolt::Max))
    Velkin::Scenes::Base::LogError(Format("{0}: there is no equipment slot {1}", run.ActName(), solt));
  Equipment* equipment = Of(run);
  if (!equipment) return;
  equipment->PlayAnimation(solt, animatorName);
  // The bind point comes before position and rotation, because SetParent writes the stored offset
  // over the local position.
  if (useCutomBinding) equipment->SetBinding(solt, bindingPoint);
  if (useCutomPosAndRot) {
    equipment->SetEquipPos(solt, pos);
    equipment->SetEquipRot(solt, rot);
  }
}

void EntityActCardBattleEquipAnimator::DestroyAct(Run& run) {
  if (Equipment* equipment = Of(run); equipment && isRevetToDefault) equipment->PlayStandyAnimation(solt);
}

void EntityActCardBattleEquipAnimator::ChangePlaySpeed(Run& run) {
  if (Equipment* equipment = Of(run)) equipment->SetPlaySpeed(solt, run.PlaySpeed());
}

}  // namespace SlgGame::Entities::Act
