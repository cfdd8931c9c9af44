#pragma once
#include "host/draw/Texture.h"
#include "host/objects/Component.h"

namespace host {

// Gives a cube of its own to reflect to the renderers whose probe anchor, or else whose middle, lies in its box.
class ReflectionProbe : public Component {
  DESCRIBE(ReflectionProbe, Component)

 public:
  Texture* CustomTexture() const { return cube_; }
  void CustomTexture(Texture* cube) { cube_ = cube; }
  float Intensity() const { return intensity_; }
  void Intensity(float intensity) { intensity_ = intensity; }
  const Vec3& Size() const { return size_; }
  void Size(const Vec3& size) { size_ = size; }

  // The nearest that has a cube and holds the point; or none.
  static ReflectionProbe* At(const Vec3& point);
  static bool Any();

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Texture> cube_;
  float intensity_ = 1;
  Vec3 size_{10};
};

}  // namespace host
