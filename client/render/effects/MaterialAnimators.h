#pragma once
// Small components that move one value of a material.
#include <string>
#include <vector>

#include "host/draw/Material.h"
#include "host/objects/GameObject.h"

// Along a curve: on `resMat` for all who share it, or else on a copy for the graphic of its object.
class MaterialPropAnimator : public host::Component {
  DESCRIBE(MaterialPropAnimator, host::Component)

 public:
  host::AnimationCurve curve;
  std::string animProp;
  Ref<host::Material> resMat;

  void SetTime(float time) { pastedTime = time; }
  void Fields(host::FieldList& f) override {
    f("curve", curve);
    f("animProp", animProp);
    f("resMat", resMat);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Update() override;
  void OnDisable() override { Show(0); }
  void OnDestroy() override { host::DestroyNow(instMat); }
  void OnCopied(const host::Copies& copies) override;

 private:
  void Show(float time);

  Ref<host::Material> instMat, given_;  // the copy, and what it was made of
  float pastedTime = 0;
};

// Lets the picture of its renderer run.
class AnimatedUVs : public host::Component {
  DESCRIBE(AnimatedUVs, host::Component)

 public:
  float speedY = 0.5f, speedx = 0;

  void Fields(host::FieldList& f) override {
    f("speedY", speedY);
    f("speedx", speedx);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  Ref<host::Material> material_;
  host::Vec2 offset_{0};
};

// "_DissolveAmount" from 0 to 1, each time it is enabled.
class CSPlayDissolveBlend : public host::Component {
  DESCRIBE(CSPlayDissolveBlend, host::Component)

 public:
  float delay = 0, speed = 1;

  void Fields(host::FieldList& f) override {
    f("delay", delay);
    f("speed", speed);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void OnEnable() override;
  void Update() override;

 private:
  void Show(float value);

  Ref<host::Material> effectMat;
  float waitTime = 0, amount = 0;
};

// Tells materials how much their object is scaled, so that their pattern keeps its size.
class InteractEffect : public host::Component {
  DESCRIBE(InteractEffect, host::Component)

 public:
  std::vector<Ref<host::GameObject>> needSetScaleObj;
  float scale = 0;  // for the owner

  void SetScale(float s);
  void Fields(host::FieldList& f) override {
    f("needSetScaleObj", needSetScaleObj);
    f("scale", scale);
  }

 protected:
  void Awake() override;

 private:
  std::vector<Ref<host::Material>> m_material;
};
