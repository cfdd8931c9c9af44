#pragma once
// Which passes a camera runs. A renderer's file lists the files of its features, and a feature bears its file's name:
//
//   { "RendererData": { "features": ["MapOutline.asset"] } }
#include <memory>
#include <vector>

#include "host/draw/RenderPass.h"
#include "host/objects/DataAsset.h"

namespace host {

// The passes of one drawing of one camera. They run by their events, equal ones in the order they came.
class PassQueue {
 public:
  // The pass must live until the camera is done.
  void Enqueue(RenderPass& pass);
  const std::vector<RenderPass*>& Passes() const { return passes_; }
  void Clear() { passes_.clear(); }

 private:
  std::vector<RenderPass*> passes_;
};

class RenderFeature : public DataAsset {
  DESCRIBE(RenderFeature, DataAsset)

 public:
  bool active = true;  // an inactive feature is not asked for passes

  // Makes its passes: before it is first asked, and after its renderer data has changed. Anybody may call it again.
  virtual void Create() {}
  // For each camera, each time it draws.
  virtual void AddRenderPasses(PassQueue& queue, Camera& camera) {}

  void Fields(FieldList& f) override { f("active", active); }

 private:
  friend class RendererData;
  bool created_ = false;
};

// Adds the passes that draw the scene itself.
class CameraRenderer {
 public:
  virtual ~CameraRenderer() = default;
  virtual void Setup(PassQueue& queue, Camera& camera) = 0;
};

class RendererData : public DataAsset {
  DESCRIBE(RendererData, DataAsset)

 public:
  std::vector<Ref<RenderFeature>> rendererFeatures;
  bool shadowTransparentReceive = true;

  // The renderer and the features are created anew before the next camera draws.
  void SetDirty() { dirty_ = true; }
  // Creates what is not there yet.
  void Prepare();
  // The renderer's passes, then those of the active features.
  void CollectPasses(PassQueue& queue, Camera& camera);

  void Fields(FieldList& f) override;

 protected:
  // The usual one: opaque things, sky, the camera's textures, transparent things, post effects.
  virtual std::unique_ptr<CameraRenderer> Create();

 private:
  std::unique_ptr<CameraRenderer> renderer_;
  bool dirty_ = true;
};

}  // namespace host
