#pragma once
#include <string>

#include "host/base/Math.h"
#include "host/base/Ref.h"
#include "host/draw/Material.h"
#include "host/objects/Component.h"

// Moves one value of a material, on this object's renderer alone. Plays whenever it is enabled.
class MaterialAnim : public host::Component {
  DESCRIBE(MaterialAnim, host::Component)

 public:
  virtual void Play() { timer = 0; }
  virtual void Operate(float t) {}  // from 0 to 1
  void Fields(host::FieldList& f) override;

  host::Ref<host::Material> mtl;
  std::string materialName, propertyName;
  float delay = 1, time = 1;  // seconds
  bool loop = false;
  float timer = 0;  // below 0: stopped

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void OnEnable() override {
    Play();
    Operate(0);  // or it shows for a frame as it ended last time
  }
  void Update() override;
};

class MaterialAnimColor : public MaterialAnim {
  DESCRIBE(MaterialAnimColor, MaterialAnim)

 public:
  void Operate(float t) override;
  void Fields(host::FieldList& f) override;

  host::Color startColor{1, 1, 1, 1}, endColor{1, 1, 1, 1};
};

class MaterialAnimValue : public MaterialAnim {
  DESCRIBE(MaterialAnimValue, MaterialAnim)

 public:
  void Operate(float t) override;
  void Fields(host::FieldList& f) override;

  float startValue = 1, endValue = 1;
};
