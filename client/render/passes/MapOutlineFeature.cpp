/*
 * Outlines map objects in two steps: their shapes go into a temporary texture, then a second
 * material draws the line from it onto the picture. The feature hands both materials to the pass
 * in Create, so exchanging one takes another Create.
 */
#include "game/LayerConst.h"
#include "render/passes/MaterialPass.h"

namespace SlgGame {
namespace {

class MapOutlinePass : public MaterialPass {
 public:
  MapOutlinePass(host::PassEvent event, host::Material* shape, host::Material* line)
      : MaterialPass("MapOutline", event), shape_(shape), line_(line) {}

  void Run(host::PassContext& context) override {
    constexpr unsigned kLayers = 1u << LayerConst::Layer_MapObjectOutLine | 1u << LayerConst::Layer_MapDecorationOutline;
    static const host::PropertyId name = "_OutlineShapes";
    // Without anything on these layers the frame costs no texture. Both materials share one
    // complaint, so if both are missing only the first check logs.
    if (!context.Sees(kLayers) || !Has(shape_) || !Has(line_)) return;
    host::TargetDescription picture = context.Description();
    // One channel is enough, as the shapes are plain white on black.
    host::RenderTexture* shapes = context.Temporary(name, {picture.width, picture.height, host::TextureFormat::R8});
    context.Target(shapes);
    context.Clear({0, 0, 0, 1});
    // Things in queues after the opaque ones get no outline, even on these layers.
    context.DrawRenderers({.lastQueue = host::kLastOpaqueQueue, .layers = kLayers, .overrideMaterial = shape_});
    context.Blit(shapes, nullptr, line_);
    // Released only after the blit, which still reads it.
    context.ReleaseTemporary(name);
  }

 private:
  Ref<host::Material> shape_, line_;
};

}  // namespace

// A line around what stands on the two outline layers. `maskMaterial` draws their shapes in white; `material` reads those,
// and blends the line over the picture.
class MapOutlineFeature : public MaterialFeature {
  DESCRIBE(MapOutlineFeature, MaterialFeature)

 public:
  void Create() override { renderPass = std::make_unique<MapOutlinePass>(settings.renderPassEvent, maskMaterial_, material); }
  void Fields(host::FieldList& f) override {
    MaterialFeature::Fields(f);
    f("maskMaterial", maskMaterial_);
  }

 private:
  Ref<host::Material> maskMaterial_;
};

REGISTER(MapOutlineFeature);

}  // namespace SlgGame
