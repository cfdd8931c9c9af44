/*
 * Keeps a list of the lights that are on, which OnEnable and OnDisable maintain, and searches it
 * for the brightest directional one.
 */
#include "host/draw/Light.h"

namespace host {

REGISTER(Light);

namespace {
std::vector<Light*> lights;
}  // namespace

const std::vector<Light*>& Light::All() { return lights; }

Light* Light::Main() {
  Light* sun = nullptr;
  // Only a brighter light replaces the one found, so of two equals the one enabled first stays.
  for (Light* light : lights)
    if (light->kind_ == LightType::Directional && (!sun || light->intensity_ > sun->intensity_)) sun = light;
  return sun;
}

void Light::OnEnable() { lights.push_back(this); }
void Light::OnDisable() { std::erase(lights, this); }

void Light::Fields(FieldList& f) {
  f("kind", kind_);
  f("color", color_);
  f("intensity", intensity_);
  f("bounceIntensity", bounce_);
  f("range", range_);
  f("cullingMask", cullingMask_);
  f("shadows", shadows_);
  f("shadowStrength", shadowStrength_);
  f("shadowNearPlane", shadowNearPlane_);
}

}  // namespace host
