/*
 * Runs the timed effects on entities and switches their renderers to the effect's materials and
 * back. An effect's first update only reports the entity; later ones move its time and evaluate
 * its curve. Start and end go through the same list, which is worked off after the parallel walk
 * by copying EffectId into the shared renderer.
 */
#include "ecs/rendering/MaterialEffect.h"

#include "ecs/assets/EntityDataCache.h"
#include "ecs/motion/Moves.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/world/Systems.h"
#include "host/draw/ColorSpace.h"
#include "host/entities/Gathered.h"
#include "host/objects/Fields.h"

namespace ECS {

void MatEffectData::BuildBlob(BlobMatEffect& blob) const {
  blob = {EffectId, Color, EntityDataCache::BuildFloat4Curve(ParamCurve), Duration};
}

void MatEffectData::Fields(host::FieldList& f) {
  f("EffectId", EffectId);
  f("Color", Color);
  f("ParamCurve", ParamCurve);
  f("Duration", Duration);
}

CMaterialEffect CMaterialEffect::Create(float duration, int32_t effectId, const host::Color& color,
                                        Blob<BlobFloat4Curve> paramCurve, bool alwaysExist) {
  // The colour is converted here once. The inverse duration is kept so that each update only
  // multiplies to get the curve's position.
  return {.EffectId = effectId,
          .Color = host::GammaToLinear(color),
          .ParamCurve = std::move(paramCurve),
          .Duration = duration,
          .InvDuration = InverseDuration(duration),
          .AlwayExist = alwaysExist};
}

class SMaterialEffect : public System {
  void OnCreate() override { mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CMaterialEffect>()); }

  void OnUpdate() override {
    CommandBuffer& commands = NextFrameCommands();
    mQuery.ParallelForEach([&, delta = WorldDeltaTime()](Entity entity, SortKey key, CMaterialEffect& effect) {
      // The first update leaves the time at 0 and notes the entity, so that its renderer takes on
      // the effect's materials below.
      if (!std::exchange(effect.Inited, true)) return mChangedEntities.Add(key, entity);
      effect.ElapsedTime += delta * float(effect.TimeTrend);
      if (effect.ParamCurve) effect.Param = effect.ParamCurve->Evaluate(effect.ElapsedTime * effect.InvDuration);
      bool over = effect.ElapsedTime > effect.Duration;
      if (effect.AlwayExist) {
        // With a duration of 2, time runs up until it passes 2, then down until it is below 0, and
        // so on; in between the direction stays.
        if (over || effect.ElapsedTime < 0) effect.TimeTrend = over ? -1 : 1;
      } else if (over) {
        // An id of 0 sends the renderer back to its plain materials in this update, and marks the
        // component for RemoveIfEnded, which runs later.
        effect.EffectId = 0;
        commands.Writer(key).Call(entity, RemoveIfEnded);
        mChangedEntities.Add(key, entity);
      }
    });
    mChangedEntities.Drain([&](Entity entity) {
      CMeshRenderer renderer = Entities().GetSharedComponentData<CMeshRenderer>(entity);
      renderer.MatEffectId = Entities().Read<CMaterialEffect>(entity).EffectId;
      renderer.UpdateMaterials();
      Entities().SetSharedComponentData(entity, renderer);
    });
  }

  // Another may have taken its place meanwhile.
  static void RemoveIfEnded(EntityManager& entities, Entity entity) {
    // A new effect set in the meantime has an id other than 0 and is left alone.
    const auto* effect = entities.Find<CMaterialEffect>(entity);
    if (effect && effect->EffectId == 0) entities.RemoveComponent<CMaterialEffect>(entity);
  }

  Query mQuery;
  host::entities::Gathered<Entity> mChangedEntities;
};
REGISTER_SYSTEM(SMaterialEffect, .group = "PresentationSystemGroup", .after = {"SUpdateLod"});

}  // namespace ECS
