#include "host/draw/Light.h"

#include <algorithm>
#include <vector>

namespace host {

REGISTER(Light);

namespace {
std::vector<Light*> lights;
Color ambient{0.3f, 0.3f, 0.35f, 1};
}  // namespace

const Color& Light::Ambient() { return ambient; }
void Light::Ambient(const host::Color& color) { ambient = color; }
Light* Light::Main() {
  auto brightest = std::ranges::max_element(lights, {}, &Light::intensity_);
  return brightest == lights.end() ? nullptr : *brightest;
}

void Light::OnEnable() { lights.push_back(this); }
void Light::OnDisable() { std::erase(lights, this); }

void Light::Fields(FieldList& f) {
  f("color", color_);
  f("intensity", intensity_);
}

}  // namespace host
