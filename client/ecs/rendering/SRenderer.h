#pragma once
#include "ecs/rendering/CMeshRenderer.h"
#include "host/draw/PropertyBlock.h"
#include "host/draw/Shading.h"
#include "host/entities/System.h"

namespace ECS {

// Gathers the visible entities of each CMeshRenderer value, and draws them batch by batch.
class InstanceRenderer : public System {
 public:
  void Render(const CMeshRenderer& renderer);
  // The first `count` of the batch at hand.
  void RenderInstanced(const CMeshRenderer& renderer, int layer, int submeshIndex, int count);
  void RenderOneByOne(const CMeshRenderer& renderer, int layer, int submeshIndex, int count);
  void LogMaterialProperties(int count) const;

 protected:
  struct Style {
    int perBatch, perRenderer;
    host::PropertyId frame, preFrame, transition, color;
    // With levels, material effects, texture offsets, shadows, and colours made linear; else without all of these.
    bool full;
  };
  explicit InstanceRenderer(Style style) : style_(style) {}
  void OnUpdate() override;

  Query mQuery;
  bool mEnableInstancing = true;

 private:
  // The visible entities of one renderer. The arrays only grow.
  struct Staged {
    std::vector<Mat4> transforms;
    std::vector<float> frames, preFrames, transitions;
    std::vector<Vec4> colors, effectColors, effectParams, textureSTs;
    int count = 0;
    bool hasEffects = false, hasOffsets = false;  // else those arrays aren't filled
  };

  void Stage(const CMeshRenderer& renderer, Staged& staged) const;
  void Stage(const Chunk& chunk, Staged& staged) const;
  void RenderStaged(const CMeshRenderer& renderer, size_t place);
  void Draw(const CMeshRenderer& renderer, int layer, int submesh, int first, int count, host::Shading shading);

  Style style_;
  std::vector<const CMeshRenderer*> mRenderers;
  host::PropertyBlock mMaterialPropertyBlock;
  std::vector<Staged> staged_{1};
  size_t atHand_ = 0;  // of those
  int batch_ = 0;      // where the batch at hand starts
};

// Draws every entity that has a mesh, for all cameras. Its shaders get "_FrameIndex", "_PreFrameIndex" (-1 outside a
// cross-fade), "_TransitionProgress", "_Color" and "_MatEffectColor" (both linear), "_MatEffectParam" and "_TextureST".
class SRenderer : public InstanceRenderer {
 public:
  static constexpr int MAX_INST_PER_BATCH = 1023, MAX_INST_PER_RENDERER = 2048;
  static bool IsDisableRenderer;

  SRenderer();

 protected:
  void OnCreate() override;
  void OnUpdate() override;
};

// For animated entities alone, at their finest level. Its shaders get "frameIndex", "preFrameIndex",
// "transitionProgress" and "changeColors". It runs only where somebody creates it.
class SSkinnedMeshRender : public InstanceRenderer {
 public:
  static constexpr int MAX_INST_PER_BATCH = 256, MAX_INST_PER_RENDERER = 262144;

  SSkinnedMeshRender();

 protected:
  void OnCreate() override;
};

}  // namespace ECS
