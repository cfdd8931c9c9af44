/*
 * Carries out the steps that alter layers, materials, animations and visibility. What a run must
 * remember lies in its own state, while the gray step also shares one count and one render switch
 * between the runs of every act. DestroyAct can come without a trigger or a second time, so the
 * gray and material steps look in their state before they undo anything.
 */
#include "scene/acts/steps/LookSteps.h"

#include "host/draw/MeshRenderer.h"
#include "host/objects/Fields.h"
#include "render/passes/CardBattleBlackRenderFeature.h"
#include "scene/animation/IAnimationInterface.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "ui/widgets/tween/VkGUITools.h"

using namespace Velkin::Entities;

namespace Velkin::Entities::Act {

REGISTER(EntityActCardBattleSceneSkillGray);

int EntityActCardBattleSceneSkillGray::count = 0;

// With whatever came to it meanwhile, which took its layer.
void EntityActCardBattleSceneSkillGray::Dim(IEntity& lit) {
  lit.ResetLayer();
  // Only what still stands on kLayer is reset; an attachment that has been given another layer
  // since keeps it.
  if (auto* attachments = VlkEntityAttachmentExtensions::GetAttachments(&lit))
    for (const EntityPtr& attachment : *attachments)
      if (attachment->Layer() == kLayer) attachment->ResetLayer();
}

void EntityActCardBattleSceneSkillGray::OnTrigger(Run& run) {
  TakeState<State>(run).played = true;
  // The dark is shared, so it is counted: two runs make the count 2, the end of the first leaves 1
  // and the scene dark, and the end of the second gives 0 and light.
  SlgGame::CardBattleBlackRenderFeature::isEnabled = ++count > 0;
  // Hands the layer to the steps that follow in this run, so that effects they create are drawn
  // after the dark as well. A step that made its effect before this line would not get it.
  run.Layer = kLayer;
  run.Entity()->Layer(kLayer);
  run.ForEachTarget([](IEntity& target) { target.Layer(kLayer); });
}

void EntityActCardBattleSceneSkillGray::DestroyAct(Run& run) {
  auto* state = FindState<State>(run);
  // A run stopped before its trigger never raised the count. Lowering it all the same would give
  // -1, and the next skill would bring it to 0 and stay bright. Clearing played guards in the same
  // way against a second call.
  if (!state || !state->played) return;
  state->played = false;
  Dim(*run.Entity());
  run.ForEachTarget(&Dim);
  SlgGame::CardBattleBlackRenderFeature::isEnabled = --count > 0;
}

}  // namespace Velkin::Entities::Act

namespace SlgGame::Entities::Act {

REGISTER(EntityActCardBattleMaterialEffect);
REGISTER(EntityActCardBattleTargetAnimation);
REGISTER(EntityActCardHideEntity);

struct EntityActCardBattleMaterialEffect::MaterialEffectStates : Velkin::Entities::Act::ActStepState {
  float Time = 0;
  host::AnimationCurve curve;
  host::PropertyBlock materialPropertyBlock;
  Ref<host::MeshRenderer> renderer;
  host::PropertyId PropertyID = 0;
};

void EntityActCardBattleMaterialEffect::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("Property", Property);
  f("TransformPath", TransformPath);
  f("CurveData", CurveData);
  f("DurationTime", DurationTime);
}

void EntityActCardBattleMaterialEffect::OnTrigger(Run& run) {
  auto& state = TakeState<MaterialEffectStates>(run);
  state.Time = 0;
  state.curve = VkGUI::VkGUITools::AnimationCurveUtil::GenerateCurve(CurveData);
  host::GameObject* object = VlkEntityGameObject::Of(run.Entity());
  // A missing object, node or MeshRenderer ends up as a null renderer, on which UpdateAct and
  // DestroyAct return early.
  host::Transform* node = object ? object->transform()->Find(TransformPath) : nullptr;
  state.renderer = node ? node->GetComponent<host::MeshRenderer>() : nullptr;
  if (!state.renderer) return;
  state.materialPropertyBlock.Clear();
  // The name becomes an id once here, and UpdateAct then uses the id in each frame.
  state.PropertyID = Property;
}

void EntityActCardBattleMaterialEffect::UpdateAct(Run& run) {
  auto& state = TakeState<MaterialEffectStates>(run);
  if (!state.renderer) return;
  state.Time += run.DeltaTime();
  // The share of the duration that has passed: after 0.125 of 0.5 seconds it is 0.25. The clamp
  // makes the last one exactly 1, which the next line compares with. A duration of 0 or less
  // counts as finished at once and avoids the division.
  float part = DurationTime > 0 ? std::clamp(state.Time / DurationTime, 0.0f, 1.0f) : 1;
  // The lines below still use the renderer, which DestroyAct clears, so they count on DestroyAct
  // coming only after this method has returned.
  if (part == 1) End(run);
  state.materialPropertyBlock.SetFloat(state.PropertyID, state.curve.Evaluate(part));
  state.renderer->SetPropertyBlock(&state.materialPropertyBlock);
}

void EntityActCardBattleMaterialEffect::DestroyAct(Run& run) {
  auto* state = FindState<MaterialEffectStates>(run);
  if (!state || !state->renderer) return;
  state->renderer->SetPropertyBlock(nullptr);  // the material's own value shows again
  // Makes a second DestroyAct do nothing, so it can't take away a block that somebody else has set
  // since.
  state->renderer = nullptr;
}

void EntityActCardBattleTargetAnimation::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("hitName", hitName);
  f("crossfadeTime", crossfadeTime);
}

void EntityActCardBattleTargetAnimation::OnTrigger(Run& run) {
  run.ForEachTarget([&](IEntity& target) { Animation::VlkAnimationExtensions::CrossFade(&target, hitName, crossfadeTime, false); });
}

void EntityActCardBattleTargetAnimation::ChangePlaySpeed(Run& run) {
  run.ForEachTarget([&](IEntity& target) {
    // A target without an animation interface is passed over.
    if (auto* anim = target.GetComponent<Animation::IAnimationInterface>()) anim->PlaySpeed(run.PlaySpeed());
  });
}

void EntityActCardHideEntity::Fields(host::FieldList& f) {
  EntityActComponent::Fields(f);
  f("hideTarget", hideTarget);
}

void EntityActCardHideEntity::Show(Run& run, bool visible) const {
  // With hideTarget off neither the trigger nor the end touches the targets.
  if (hideTarget) run.ForEachTarget([&](IEntity& target) { target.Visible(visible); });
}

}  // namespace SlgGame::Entities::Act
