/*
 * Defines which components the common kinds of entity are made of, each kind as a base and what it
 * adds. Asking for one builds its bases first, through the function given to With, so no order of
 * static initialisation matters. From StandardEntity the chain runs over the actor without
 * animation to the two animated ones, and StandardActorEntity extends the legacy one.
 */
#include "scene/entities/DefaultEntityArchetypes.h"

#include "scene/acts/VlkEntityActComponent.h"
#include "scene/animation/SimpleAnimationController.h"
#include "scene/animation/VlkAnimatorComponent.h"
#include "scene/animation/VlkLegacyAnimationComponent.h"
#include "scene/entities/VlkEntityAttachment.h"
#include "scene/entities/VlkEntityAutoDestroy.h"
#include "scene/entities/VlkEntityDummyRenderer.h"
#include "scene/entities/VlkEntityGameObject.h"
#include "scene/entities/VlkEntityGameObjectMaterialEffect.h"
#include "scene/entities/VlkEntityParticleEffect.h"
#include "scene/moving/VlkEntityMoveTo.h"
#include "scene/moving/VlkEntityMoveToDirect.h"
#include "scene/moving/VlkEntitySmoothRotate.h"

namespace Velkin::Entities {

namespace {

// Looked up once.
template <const Archetype* (*Base)(), class... Added>
const Archetype* With() {
  // There is one static for each combination of arguments: the two kinds that add only
  // VlkEntityAutoDestroy differ in their base and so do not share it. Base is called just the
  // first time, and the components are appended in the order in which they are written.
  static const Archetype* archetype = Base()->Append({&TypeOf<Added>()...});
  return archetype;
}

}  // namespace

const Archetype* DefaultEntityArchetypes::BasicEntity() { return Archetype::Create({}); }
const Archetype* DefaultEntityArchetypes::StandardEntity() { return With<BasicEntity, VlkEntityGameObject, VlkEntityAttachment>(); }
const Archetype* DefaultEntityArchetypes::EffectEntity() { return With<StandardEntity, VlkEntityParticleEffect>(); }
const Archetype* DefaultEntityArchetypes::StandardEntityAutoDestroy() { return With<StandardEntity, VlkEntityAutoDestroy>(); }

// Built on BasicEntity, not StandardEntity, so that VlkEntityDummyRenderer stands in for
// VlkEntityGameObject; the attachment therefore has to be named again.
const Archetype* DefaultEntityArchetypes::DummyActorEntity() {
  return With<BasicEntity, VlkEntityDummyRenderer, VlkEntityAttachment, VlkEntityMoveTo, VlkEntityMoveToDirect,
              VlkEntitySmoothRotate, Act::VlkEntityActComponent>();
}

const Archetype* DefaultEntityArchetypes::DummyActorEntityAutoDestroy() { return With<DummyActorEntity, VlkEntityAutoDestroy>(); }

const Archetype* DefaultEntityArchetypes::StandardActorEntityNoAnimation() {
  return With<StandardEntity, VlkEntityMoveTo, Materials::VlkEntityGameObjectMaterialEffect, VlkEntityMoveToDirect,
              VlkEntitySmoothRotate, Act::VlkEntityActComponent>();
}

// An alternative to the legacy kind, not a step towards it: both extend the same base by one
// animation component.
const Archetype* DefaultEntityArchetypes::StandardActorEntityMechanim() {
  return With<StandardActorEntityNoAnimation, Animation::Mechanim::VlkAnimatorComponent>();
}

const Archetype* DefaultEntityArchetypes::StandardActorEntityLegacy() {
  return With<StandardActorEntityNoAnimation, Animation::Legacy::VlkLegacyAnimationComponent>();
}

// Adds up to nine components: two of StandardEntity, five of the actor, the legacy animation and
// this controller.
const Archetype* DefaultEntityArchetypes::StandardActorEntity() {
  return With<StandardActorEntityLegacy, Animation::SimpleAnimationController>();
}

}  // namespace Velkin::Entities
