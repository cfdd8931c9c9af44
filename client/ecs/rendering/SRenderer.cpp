/*
 * Draws entities in instanced batches, grouped by their shared CMeshRenderer value. OnUpdate lists
 * the distinct values, Stage copies the visible entities of each into flat arrays, and
 * RenderStaged cuts these into batches for each submesh, which reach Draw as slices. Staging can
 * run in parallel, since each job writes to its own Staged; drawing goes one renderer at a time,
 * because it shares the property block and the place kept in atHand_ and batch_. The two systems
 * at the top differ in query, property names, limits and `full`, which also chooses between the
 * current and the shared mesh and materials.
 */
#include "ecs/rendering/SRenderer.h"

#include "ecs/animation/CAnimationState.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/rendering/SceneHelper.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/Graphics.h"
#include "host/entities/Jobs.h"
#include "host/entities/Transforms.h"

namespace ECS {

using host::ShadowCastingMode;

REGISTER_SYSTEM(SRenderer, .group = "RenderSystemGroup", .after = {"SSynSkinAnimation"});
REGISTER_SYSTEM(SSkinnedMeshRender, .group = "PresentationSystemGroup", .after = {"SSkeletonAnimation"}, .automatic = false);

bool SRenderer::IsDisableRenderer = false;

SRenderer::SRenderer()
    : InstanceRenderer(
          {MAX_INST_PER_BATCH, MAX_INST_PER_RENDERER, "_FrameIndex", "_PreFrameIndex", "_TransitionProgress", "_Color", true}) {}

void SRenderer::OnCreate() { mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CCullingState, LocalToWorld>()); }

void SRenderer::OnUpdate() {
  mEnableInstancing = host::Graphics::SupportsInstancing();
  if (!IsDisableRenderer) InstanceRenderer::OnUpdate();
}

SSkinnedMeshRender::SSkinnedMeshRender()
    : InstanceRenderer({MAX_INST_PER_BATCH, MAX_INST_PER_RENDERER, "frameIndex", "preFrameIndex", "transitionProgress",
                        "changeColors", false}) {}

void SSkinnedMeshRender::OnCreate() {
  mQuery = WakeFor(QueryDesc().All<CMeshRenderer, CAnimationState, CCullingState, LocalToWorld, CColor>());
}

void InstanceRenderer::OnUpdate() {
  if (!SceneHelper::RenderCamera()) return;
  Entities().GetAllUniqueSharedComponentData(mRenderers);
  // With few entities, each renderer is staged and drawn in turn, and all of them reuse the first
  // slot. Otherwise everything is staged before the first draw, so each renderer needs a slot of
  // its own.
  if (mQuery.Count() < 2 * Query::kParallelFrom) {
    for (const CMeshRenderer* renderer : mRenderers) Render(*renderer);
    return;
  }
  // This must come before the jobs, which hold references into the vector. It never shrinks, so
  // the arrays of earlier frames keep their room.
  staged_.resize(std::max(staged_.size(), mRenderers.size()));
  host::entities::Jobs::ParallelFor(int(mRenderers.size()), [this](int i) { Stage(*mRenderers[i], staged_[i]); });
  for (size_t i = 0; i < mRenderers.size(); ++i) RenderStaged(*mRenderers[i], i);
}

void InstanceRenderer::Render(const CMeshRenderer& renderer) {
  Stage(renderer, staged_[0]);
  RenderStaged(renderer, 0);
}

void InstanceRenderer::RenderStaged(const CMeshRenderer& renderer, size_t place) {
  const MaterialArray& materials = style_.full ? renderer.CurrentMaterials : renderer.SharedMaterials;
  if (!materials || !(style_.full ? renderer.CurrentMesh : renderer.SharedMesh)) return;
  atHand_ = place;
  // With 2048 staged and 1023 to a batch, a submesh is drawn in batches of 1023, 1023 and 2. A
  // submesh whose material is null is skipped.
  const int all = staged_[place].count;
  for (int submesh = 0; submesh < std::ssize(*materials); ++submesh) {
    for (int first = 0; (*materials)[submesh] && first < all; first += style_.perBatch) {
      batch_ = first;
      int count = std::min(all - first, style_.perBatch);
      if (mEnableInstancing) RenderInstanced(renderer, renderer.Layer, submesh, count);
      else RenderOneByOne(renderer, renderer.Layer, submesh, count);
    }
  }
}

void InstanceRenderer::Stage(const CMeshRenderer& renderer, Staged& staged) const {
  // The count of an earlier use stays in place here. RenderStaged makes the same test and returns
  // before it would read it.
  if (!(style_.full ? renderer.CurrentMaterials : renderer.SharedMaterials)) return;
  const Query own = mQuery.Where(renderer);
  int most = staged.count = 0;
  staged.hasEffects = staged.hasOffsets = false;
  // The first walk finds an upper bound, hidden entities included, and whether any chunk has
  // effects or offsets. The second needs to know that from its first chunk on: chunks without the
  // component then write defaults, so that index i means the same entity in every array.
  own.ForEachChunk([&](Chunk& chunk, int) {
    most += chunk.Count();
    staged.hasEffects |= chunk.Has<CMaterialEffect>();
    staged.hasOffsets |= chunk.Has<CTextureST>();
  });
  // The size of `transforms` stands for that of all arrays, so they must grow together. In
  // SRenderer, 700 entities make room for 1400, and 1500 make room for 2048, the limit.
  if (std::min(most, style_.perRenderer) > std::ssize(staged.transforms)) {
    auto grow = [size = size_t(std::min(most * 2, style_.perRenderer))](auto&... arrays) { (arrays.resize(size), ...); };
    grow(staged.transforms, staged.frames, staged.preFrames, staged.transitions, staged.colors, staged.effectColors,
         staged.effectParams, staged.textureSTs);
  }
  own.ForEachChunk([&](Chunk& chunk, int) { Stage(chunk, staged); });
}

// Adds one chunk's visible entities behind those already staged. SRenderer's query doesn't ask for
// colours or animation states, and neither query asks for effects or offsets, so these pointers
// are tested before use. Once perRenderer is reached, the rest are left out for this frame.
void InstanceRenderer::Stage(const Chunk& chunk, Staged& staged) const {
  const auto* culling = chunk.Read<CCullingState>();
  const auto* matrices = chunk.Read<LocalToWorld>();
  const auto* tints = chunk.Read<CColor>();
  const auto* effects = chunk.Read<CMaterialEffect>();
  const auto* states = chunk.Read<CAnimationState>();
  const auto* offsets = chunk.Read<CTextureST>();
  // Neighbours mostly have one colour, and making it linear is dear.
  host::Color tint;
  // What entities without a CColor get.
  Vec4 color(1);
  int at = staged.count;
  for (int i = 0, rows = chunk.Count(); i < rows && at < style_.perRenderer; ++i) {
    if (!culling[i].Visible) continue;
    if (tints && tints[i].Value != tint) {
      tint = tints[i].Value;
      color = (style_.full ? host::GammaToLinear(tint) : tint).Vector();
    }
    staged.transforms[at] = matrices[i].Value;
    staged.colors[at] = color;
    staged.frames[at] = states ? states[i].CurrentAnimation.GlobalFrame() : 0;
    // Frame 0 is a valid frame, so -1 says that there is no previous animation to blend from.
    staged.preFrames[at] = states && states[i].InTransition == 1 ? states[i].PreviousAnimation.GlobalFrame() : -1;
    staged.transitions[at] = states ? states[i].TransitionProgress : 0;
    if (staged.hasEffects) {
      staged.effectColors[at] = effects ? effects[i].Color.Vector() : Vec4(0);
      staged.effectParams[at] = effects ? effects[i].Param : Vec4(0);
    }
    if (staged.hasOffsets) staged.textureSTs[at] = offsets ? offsets[i].Value : CTextureST().Value;
    ++at;
  }
  staged.count = at;
}

void InstanceRenderer::Draw(const CMeshRenderer& renderer, int layer, int submesh, int first, int count, host::Shading shading) {
  static const host::PropertyId effectColor = "_MatEffectColor", effectParam = "_MatEffectParam", textureST = "_TextureST";
  const Staged& staged = staged_[atHand_];
  // RenderInstanced and RenderOneByOne are public and take any count, while subspan doesn't check
  // its range. With 10 staged and the batch at 0, a count of 12 ends here.
  if (count < 0 || first + count > staged.count) throw std::out_of_range("More instances than are staged");
  auto slice = [&](const auto& array) { return std::span(array).subspan(first, count); };
  host::PropertyBlock& block = mMaterialPropertyBlock;
  // Else it keeps the room of every count that it has outgrown, and each draw copies that.
  block.Clear();
  block.SetFloatArray(style_.frame, slice(staged.frames));
  block.SetFloatArray(style_.preFrame, slice(staged.preFrames));
  block.SetFloatArray(style_.transition, slice(staged.transitions));
  block.SetVectorArray(style_.color, slice(staged.colors));
  if (style_.full) {
    // Where no chunk had the component, Stage left the array unfilled or with values of an earlier
    // use, so the batch gets one default for all instead.
    auto eachOrAll = [&](host::PropertyId id, bool each, const std::vector<Vec4>& values, const Vec4& all) {
      each ? block.SetVectorArray(id, slice(values)) : block.SetVector(id, all);
    };
    eachOrAll(effectColor, staged.hasEffects, staged.effectColors, Vec4(0));
    eachOrAll(effectParam, staged.hasEffects, staged.effectParams, Vec4(0));
    eachOrAll(textureST, staged.hasOffsets, staged.textureSTs, CTextureST().Value);
  }
  host::Graphics::DrawInstanced(style_.full ? renderer.CurrentMesh : renderer.SharedMesh, submesh,
                                (style_.full ? renderer.CurrentMaterials : renderer.SharedMaterials)->at(submesh),
                                slice(staged.transforms), &block, layer, nullptr, shading);
}

void InstanceRenderer::RenderInstanced(const CMeshRenderer& renderer, int layer, int submeshIndex, int count) {
  // Instanced draws cast shadows up to Lod 1; RenderOneByOne doesn't look at the level.
  bool casts = style_.full && renderer.EnableShadowCast && renderer.Lod <= 1;
  Draw(renderer, layer, submeshIndex, batch_, count, {casts ? ShadowCastingMode::On : ShadowCastingMode::Off, false});
}

void InstanceRenderer::RenderOneByOne(const CMeshRenderer& renderer, int layer, int submeshIndex, int count) {
  bool casts = style_.full && renderer.EnableShadowCast;
  // Each draw is a batch of one, so the shaders get the same properties as with instancing.
  for (int i = 0; i < count; ++i)
    Draw(renderer, layer, submeshIndex, batch_ + i, 1, {casts ? ShadowCastingMode::On : ShadowCastingMode::Off});
}

// Between updates, the batch at hand is the last one that was drawn. A count beyond the staged
// entities is cut short here, whereas Draw throws.
void InstanceRenderer::LogMaterialProperties(int count) const {
  const Staged& staged = staged_[atHand_];
  std::string text;
  for (int i = 0, at = batch_; i < count && at < staged.count; ++i, ++at) {
    text += Format("{0}[{1}]InstanceFrameIndex: {2}, InstancePreFrameIndex: {3}, ", i ? "\n" : "", i, staged.frames[at],
                   staged.preFrames[at]);
    if (!style_.full) text += Format("InstanceTransition: {0}, ", staged.transitions[at]);
    text += Format("InstanceSkinColors: ({0}, {1}, {2}, {3})", staged.colors[at].r, staged.colors[at].g, staged.colors[at].b,
                   staged.colors[at].a);
  }
  host::Console::Write(host::LogType::Log, text);
}

}  // namespace ECS
