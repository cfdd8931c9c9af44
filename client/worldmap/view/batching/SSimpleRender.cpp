/*
 * Draws the entities that have a mesh and a running effect, and destroys them when the effect
 * ends. OnUpdate picks a camera, then takes falling, burning and blowing in turn through the same
 * Draw: work out the progress, then either end the entity or, if it is in view, write the progress
 * into its material and submit the mesh.
 */
#include "worldmap/view/batching/SSimpleRender.h"

#include "ecs/rendering/SceneHelper.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "worldmap/scene/geometry/Frustum.h"
#include "worldmap/view/batching/NodeViewport.h"
#include "worldmap/view/batching/RenderMesh.h"
#include "worldmap/view/batching/TreeEffects.h"

namespace Velkin::BigSceneFx {

using namespace host::entities;
using host::Clock;
using host::PropertyId;

REGISTER_SYSTEM(SSimpleRender, .world = kNodeWorld, .group = "PresentationSystemGroup");

namespace {

// None once it is over.
std::optional<float> Progress(const CRenderFalling& effect) {
  // 3.5 seconds into a fall of 7 give 0.5. A progress that is not a number fails the test below
  // and ends the effect too.
  float progress = float(Clock::RealTime() - effect.StartFallingTime) / SSimpleRender::FALLING_DURATION;
  return progress <= 1 ? std::optional(progress) : std::nullopt;
}
template <class Effect>
std::optional<float> Progress(const SpreadingEffect<Effect>& effect) {
  float progress = Effect::GetCurrentPercent(float(Clock::RealTime() - effect.StartTime), effect.TotalTime);
  // Over from just above 0.999, without waiting for a full 1.
  return progress <= 0.999f ? std::optional(progress) : std::nullopt;
}

bool IsSeen(const CRenderFalling& effect, const Frustum& frustum) {
  return frustum.Inside(effect.WorldBounds) != Frustum::kOutside;
}
template <class Effect>
bool IsSeen(const SpreadingEffect<Effect>& effect, const Frustum& frustum) {
  // Tests a sphere round the whole effect area, with 1 to spare, and not the tree's own box.
  return frustum.Inside(effect.CenterPos, effect.Radius + 1) != Frustum::kOutside;
}

void Dress(host::Material& material, const CRenderFalling&, float progress) {
  static const PropertyId keyword("TREE_FALL"), percent("_FallPercent");
  material.EnableKeyword(keyword);
  material.SetFloat(percent, progress);
}
void Dress(host::Material& material, const CRenderBurning& effect, float progress) {
  static const PropertyId keyword("_BURN_EFFECT"), params("_BurnParams"), edge("_RongjieBian");
  material.EnableKeyword(keyword);
  // One vector holds the area's centre on the ground, its radius and how far the effect has got.
  material.SetVector(params, {effect.CenterPos.x, effect.CenterPos.z, effect.Radius, progress});
  material.SetFloat(edge, CRenderBurning::BURN_EDGE);
}
void Dress(host::Material& material, const CRenderBlowing& effect, float progress) {
  static const PropertyId keyword("_BLOW_EFFECT"), params("_BlowParams");
  material.EnableKeyword(keyword);
  material.SetVector(params, {effect.CenterPos.x, effect.CenterPos.z, effect.Radius, progress});
}

}  // namespace

void SSimpleRender::OnCreate() {
  _renderQuery = WakeFor(QueryDesc().All<SCDRenderMesh>().Any<CRenderFalling, CRenderBurning, CRenderBlowing>());
  _falling = GetEntityQuery(QueryDesc().All<SCDRenderMesh, CRenderFalling>());
  _burning = GetEntityQuery(QueryDesc().All<SCDRenderMesh, CRenderBurning>());
  _blowing = GetEntityQuery(QueryDesc().All<SCDRenderMesh, CRenderBlowing>());
}

template <class Effect>
void SSimpleRender::Draw(const Query& query, const Frustum& frustum) {
  // Works on a copy of the list, since the loop destroys entities of this query.
  query.ToEntityArray(_entities);
  for (Entity entity : _entities) {
    const Effect& effect = Entities().Read<Effect>(entity);
    // Held by value, as it is still needed after its entity is gone.
    SCDRenderMesh mesh = Entities().GetSharedComponentData<SCDRenderMesh>(entity);
    std::optional<float> progress = Progress(effect);
    // Checked before visibility, so that an effect out of view ends as well.
    if (!progress || !mesh.mesh || !mesh.material) {
      Entities().DestroyEntity(entity);
      // Asked after the entity is destroyed, or it would count itself. _renderQuery covers the
      // three effects, so a material that another kind of effect still uses stays.
      if (_renderQuery.Where(mesh).IsEmpty()) mesh.Destroy();
    } else if (IsSeen(effect, frustum)) {
      Dress(*mesh.material, effect, *progress);
      auto shadows = std::is_same_v<Effect, CRenderFalling> ? mesh.shadowCasting : host::ShadowCastingMode::Off;
      host::Graphics::DrawMesh(mesh.mesh, mesh.subMeshIndex, mesh.material, effect.LocalToWorld, nullptr, mesh.layer, nullptr,
                               {shadows, mesh.receiveShadows});
    }
  }
}

void SSimpleRender::OnUpdate() {
  const host::Camera* camera = ECS::SceneHelper::Camera;
  if (!camera) camera = host::Camera::Main();
  if (!camera || !EnabledViewport(Entities())) return;
  Frustum frustum;
  Frustum::GetCameraFrustum(*camera, frustum);
  Draw<CRenderFalling>(_falling, frustum);
  Draw<CRenderBurning>(_burning, frustum);
  Draw<CRenderBlowing>(_blowing, frustum);
}

void SSimpleRender::Clear() {
  // Materials go first: they are reached through the chunks, which the query no longer finds once
  // the entities are destroyed.
  _renderQuery.ForEachChunk([](Chunk& chunk, int) { chunk.Shared<SCDRenderMesh>()->Destroy(); });
  Entities().DestroyEntity(_renderQuery);
}

void SSimpleRender::OnDestroy() { Clear(); }

}  // namespace Velkin::BigSceneFx
