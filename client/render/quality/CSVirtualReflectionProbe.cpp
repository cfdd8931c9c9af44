/*
 * Keeps a reflection probe with a fixed cube below its own object and makes chosen models use it
 * as their probe anchor. GetProbe finds or makes the probe and RefreshProbe places and fills it;
 * ApplyTo fetches it first if need be.
 */
#include "render/quality/CSVirtualReflectionProbe.h"

#include "host/base/Log.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"

REGISTER(CSVirtualReflectionProbe);

Ref<CSVirtualReflectionProbe> CSVirtualReflectionProbe::Inst;

void CSVirtualReflectionProbe::OnEnable() {
  if (Inst) host::Console::Write(host::LogType::Warning, "发现多个 CSVirtualReflectionProbe 实例同时启用!!!");
  Inst = this;
}

void CSVirtualReflectionProbe::OnDisable() {
  // If B was enabled after A, disabling A must leave B as Inst.
  if (Inst.Raw() == this) Inst = nullptr;
  modelTarget = nullptr;
}

host::ReflectionProbe* CSVirtualReflectionProbe::GetProbe() {
  host::Transform* child = transform()->Find(s_probeObjName);
  // A child of that name is used again, so repeated calls don't pile up probes.
  probe = (child ? child->gameObject() : host::GameObject::Create(s_probeObjName))->GetOrAddComponent<host::ReflectionProbe>();
  RefreshProbe();
  return probe;
}

void CSVirtualReflectionProbe::RefreshProbe() {
  if (!probe) return;
  probe->transform()->Parent(transform());
  // With the default of 10, an object at height 2 has its probe at -8.
  probe->transform()->Position(transform()->Position() - host::Vec3(0, farAwayFromScene, 0));
  probe->CustomTexture(virtualRefectionCube);
  probe->Intensity(virtualProbeIntensity);
}

void CSVirtualReflectionProbe::ApplyTo(host::GameObject* target) {
  if (!target) return;
  if (!probe) GetProbe();
  modelTarget = target;
  // Covers the renderers present now; those added later need another call.
  for (auto* renderer : target->GetComponentsInChildren<host::Renderer>()) renderer->ProbeAnchor(probe->transform());
}

void CSVirtualReflectionProbe::Fields(host::FieldList& f) {
  f("virtualRefectionCube", virtualRefectionCube);
  f("virtualProbeIntensity", virtualProbeIntensity);
  f("farAwayFromScene", farAwayFromScene);
}
