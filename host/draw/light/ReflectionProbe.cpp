/*
 * Keeps a list of the enabled reflection probes and finds the nearest one whose box holds a point.
 * OnEnable and OnDisable maintain the list, so At doesn't find a disabled probe.
 */
#include "host/draw/light/ReflectionProbe.h"

#include "host/objects/Transform.h"

namespace host {

REGISTER(ReflectionProbe);

namespace {
std::vector<ReflectionProbe*> probes;
}  // namespace

bool ReflectionProbe::Any() { return !probes.empty(); }

ReflectionProbe* ReflectionProbe::At(const Vec3& point) {
  ReflectionProbe* nearest = nullptr;
  float least = INFINITY;
  for (ReflectionProbe* probe : probes) {
    // The transform gives just the position: turning or scaling the object leaves the box as it
    // is.
    Bounds box{probe->transform()->Position(), probe->size_ * 0.5f};
    float distance = glm::distance(box.center, point);
    if (probe->cube_ && box.Contains(point) && distance < least) {
      nearest = probe;
      least = distance;
    }
  }
  return nearest;
}

void ReflectionProbe::OnEnable() { probes.push_back(this); }
void ReflectionProbe::OnDisable() { std::erase(probes, this); }

void ReflectionProbe::Fields(FieldList& f) {
  f("texture", cube_);
  f("intensity", intensity_);
  f("size", size_);
}

}  // namespace host
