#pragma once
#include <memory>

#include "host/draw/Material.h"
#include "host/draw/RenderPass.h"
#include "host/draw/pipeline/RendererData.h"

namespace SlgGame {

// A pass that draws with materials out of assets. One that lacks its material says so once, and draws nothing.
class MaterialPass : public host::RenderPass {
 public:
  using RenderPass::RenderPass;

 protected:
  bool Has(const host::Material* material);
  // Replaces the camera's picture by what the material makes of it.
  void Filter(host::PassContext& context, host::Material* material);

 private:
  bool complained_ = false;
};

// The whole picture through one material.
class FullScreenPass : public MaterialPass {
 public:
  FullScreenPass(std::string_view name, host::PassEvent event, host::Material* material)
      : MaterialPass(name, event), material(material) {}
  void Run(host::PassContext& context) override { Filter(context, material); }

  Ref<host::Material> material;
};

enum class RenderQueueType { Opaque, Transparent };

// A pass that comes right before the camera's own drawing of opaque or transparent things.
class QueuePass : public MaterialPass {
 public:
  QueuePass(RenderQueueType renderQueueType, host::Material* overrideMaterial, uint32_t layerMask);

  const RenderQueueType renderQueueType;
  Ref<host::Material> overrideMaterial;

 protected:
  const uint32_t layerMask_;
};

// A feature whose file says when its one pass runs.
class PassFeature : public host::RenderFeature {
  DESCRIBE(PassFeature, host::RenderFeature)

 public:
  struct Settings {
    host::PassEvent renderPassEvent = host::PassEvent::BeforePost;

    void Fields(host::FieldList& f) { f("renderPassEvent", renderPassEvent); }
  };

  Settings settings;

  void AddRenderPasses(host::PassQueue& queue, host::Camera&) override {
    if (renderPass && IsWanted()) queue.Enqueue(*renderPass);
  }
  void Fields(host::FieldList& f) override {
    RenderFeature::Fields(f);
    f("settings", settings);
  }

 protected:
  virtual bool IsWanted() const { return true; }

  std::unique_ptr<host::RenderPass> renderPass;
};

// The same with one material.
class MaterialFeature : public PassFeature {
  DESCRIBE(MaterialFeature, PassFeature)

 public:
  Ref<host::Material> material;

  void Fields(host::FieldList& f) override {
    PassFeature::Fields(f);
    f("material", material);
  }
};

}  // namespace SlgGame
