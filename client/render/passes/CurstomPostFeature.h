#pragma once
#include "host/objects/Component.h"
#include "render/passes/MaterialPass.h"

namespace RadialBurPost {

// Black and white.
struct HeibaiDef {
  bool IsActive = false;
  Ref<host::Material> material;

  void Fields(host::FieldList& f) {
    f("IsActive", IsActive);
    f("material", material);
  }
};

// A blur outwards from the middle.
struct RadiaBurDef : HeibaiDef {
  int RadiusIteration = 1;  // counts from the feature's next creation on

  void Fields(host::FieldList& f) {
    HeibaiDef::Fields(f);
    f("RadiusIteration", RadiusIteration);
  }
};

// Black closes in on the picture.
struct HeipingguoduDef : HeibaiDef {
  float RadiusRange = 0;

  void Fields(host::FieldList& f) {
    HeibaiDef::Fields(f);
    f("RadiusRange", RadiusRange);
  }
};

class CurstomPostFeature;

class CustomPostPass : public SlgGame::MaterialPass {
 public:
  explicit CustomPostPass(const CurstomPostFeature& feature)
      : MaterialPass("CustomPostPass", host::PassEvent::BeforePost), feature_(feature) {}
  void Run(host::PassContext& context) override;

 private:
  const CurstomPostFeature& feature_;
};

// Three effects over the whole picture, in this order.
class CurstomPostFeature : public host::RenderFeature {
  DESCRIBE(CurstomPostFeature, host::RenderFeature)

 public:
  HeibaiDef heibai;
  RadiaBurDef radiaBur;
  HeipingguoduDef Heipingguodu;

  // Of the feature that was created last; none before that.
  static HeipingguoduDef* QHeipingguodu();
  static void ChangeEffectValue(bool isActive, float raiusRange);

  void Create() override;
  void AddRenderPasses(host::PassQueue& queue, host::Camera& camera) override;
  void Fields(host::FieldList& f) override;

 private:
  CustomPostPass customPass{*this};
};

}  // namespace RadialBurPost

// Lets a scene switch the first two effects. They end with it, since nobody could reach them any more.
class CurstomPostFeatureController : public host::Component {
  DESCRIBE(CurstomPostFeatureController, host::Component)

 public:
  static Ref<CurstomPostFeatureController> controller;  // that was enabled last

  Ref<RadialBurPost::CurstomPostFeature> curstomPostFeature;

  void ActiveHeiBai(bool active);
  void ActiveRadiaBur(bool active);
  void SetRadiaBur(int radiusIteration);
  void Fields(host::FieldList& f) override { f("curstomPostFeature", curstomPostFeature); }

 protected:
  void OnEnable() override { controller = this; }
  void OnDestroy() override {
    if (controller.Raw() == this) {
      ActiveHeiBai(false);
      ActiveRadiaBur(false);
    }
  }
};

// Plays the black screen for one second whenever `isActive` is set. Otherwise it switches it off in every frame.
class CurstomPostFeatureControlleguodu : public host::Component {
  DESCRIBE(CurstomPostFeatureControlleguodu, host::Component)

 public:
  host::AnimationCurve animationCurve;  // the radius
  float raiusRang = 0;
  bool isActive = false;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override { RadialBurPost::CurstomPostFeature::ChangeEffectValue(isActive, raiusRang); }
  void Update() override;
  void OnDisable() override {
    if (isActive) RadialBurPost::CurstomPostFeature::ChangeEffectValue(false, raiusRang);
  }

 private:
  float time = 0;
};
