#pragma once
#include "host/objects/Component.h"
#include "render/passes/MaterialPass.h"

namespace pingmuPost {

// Lays fog over the finished picture, by the camera's depth.
class HeightFogRenderFeature : public SlgGame::PassFeature {
  DESCRIBE(HeightFogRenderFeature, SlgGame::PassFeature)

 public:
  static bool IsActive;
  static int style;

  std::vector<Ref<host::Material>> material;  // by style; one without shows no fog

  void Create() override;
  void Fields(host::FieldList& f) override {
    PassFeature::Fields(f);
    f("material", material);
  }

 protected:
  bool IsWanted() const override { return IsActive && size_t(style) < material.size() && material[size_t(style)]; }
};

class HeightFogPass : public SlgGame::MaterialPass {
 public:
  HeightFogPass(host::PassEvent evt, const std::vector<Ref<host::Material>>& materials)
      : MaterialPass("HeightFogPass", evt), materials(materials) {}

  // Its rows lead through the corners of the picture, one unit into the view: top left, bottom left, top right, bottom right.
  static host::Mat4 CornerVector(const host::Camera& camera);
  void Run(host::PassContext& context) override;

 private:
  const std::vector<Ref<host::Material>>& materials;
};

// Switches that fog on and off with itself; of several, the last to switch decides.
class HeightFogRenderBehaviour : public host::Component {
  DESCRIBE(HeightFogRenderBehaviour, host::Component)

 public:
  enum class Style { Baitian, Huanghun, Wanshang };  // day, dusk, night

  Style style = Style::Baitian;

  void SetStyle(Style value) { HeightFogRenderFeature::style = int(style = value); }
  void Fields(host::FieldList& f) override { f("style", style); }

 protected:
  void OnEnable() override {
    HeightFogRenderFeature::IsActive = true;
    SetStyle(style);
  }
  void OnDisable() override { HeightFogRenderFeature::IsActive = false; }
};

}  // namespace pingmuPost

// Tells the scene's shaders where their fog thins out.
class CSHeightFog : public host::Component {
  DESCRIBE(CSHeightFog, host::Component)

 public:
  float heightFogStart = 104, heightFogRange = 12, heightFogExp = 0.8f;

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
};
