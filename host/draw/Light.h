#pragma once
#include "host/objects/Component.h"

namespace host {

// A sun: shines everywhere along its object's forward axis. The brightest one lights the scene.
class Light : public Component {
  DESCRIBE(Light, Component)

 public:
  const host::Color& Color() const { return color_; }
  void Color(const host::Color& color) { color_ = color; }
  float Intensity() const { return intensity_; }
  void Intensity(float intensity) { intensity_ = intensity; }
  void Fields(FieldList& f) override;

  // Reaches every side of everything.
  static const host::Color& Ambient();
  static void Ambient(const host::Color& color);
  // None where no light is on.
  static Light* Main();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  host::Color color_;
  float intensity_ = 1;
};

}  // namespace host
