#pragma once
#include "engine/core/Archetype.h"

namespace Velkin::Entities {

struct DefaultEntityArchetypes {
  using Archetype = Common::Archetype;

  static const Archetype* BasicEntity();                // no components at all
  static const Archetype* StandardEntity();             // a scene object that takes attachments
  static const Archetype* EffectEntity();               // whose particles follow a play speed
  static const Archetype* StandardEntityAutoDestroy();  // that goes by itself
  // These move, turn and play acts, with nothing to see.
  static const Archetype* DummyActorEntity();
  static const Archetype* DummyActorEntityAutoDestroy();
  // These are scene objects that move, turn, play acts and take material effects.
  static const Archetype* StandardActorEntityNoAnimation();
  static const Archetype* StandardActorEntityMechanim();  // with a VlkAnimator
  static const Archetype* StandardActorEntityLegacy();    // with a list of clips
  static const Archetype* StandardActorEntity();          // and the controller that acts and movers animate it through
};

}  // namespace Velkin::Entities
