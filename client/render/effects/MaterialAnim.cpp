/*
 * Turns passed time into a color or a number on one material. Awake finds the material, Update
 * works out how far the move has come, and the subclass writes the value in Operate. The timer
 * carries the state between frames, and without a material Operate writes nothing.
 */
#include "render/effects/MaterialAnim.h"

#include <algorithm>
#include <cmath>

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"

REGISTER(MaterialAnim);
REGISTER(MaterialAnimColor);
REGISTER(MaterialAnimValue);

void MaterialAnim::Fields(host::FieldList& f) {
  f("materialName", materialName);
  f("propertyName", propertyName);
  f("delay", delay);
  f("time", time);
  f("loop", loop);
}

void MaterialAnim::Awake() {
  if (auto* renderer = GetComponent<host::Renderer>()) {
    for (host::Material* material : renderer->Materials()) {
      // The renderer's own copies bear this suffix, so `materialName` is the name of the shared
      // material.
      if (!material || material->Name() != materialName + " (Instance)") continue;
      mtl = material;
      return;
    }
  }
  host::Console::Write(host::LogType::Log, host::Format("Material -{0}- not found!", materialName));
}

void MaterialAnim::Update() {
  if (timer < 0) return;
  float end = time + delay;
  timer = std::min(timer + host::Clock::DeltaTime(), end);
  // With a delay of 0.25 and a time of 0.5, a timer of 0.5 gives 0.25 / 0.5 = 0.5. A time of 0
  // can't be divided by, so the part jumps from 0 to 1 once the delay is over.
  float part = timer >= end ? 1 : 0;
  if (time > 0) part = std::max(timer - delay, 0.0f) / time;
  Operate(part);
  if (timer >= end) timer = loop ? 0 : -1;
}

void MaterialAnimColor::Fields(host::FieldList& f) {
  MaterialAnim::Fields(f);
  f("startColor", startColor);
  f("endColor", endColor);
}

void MaterialAnimColor::Operate(float t) {
  const host::Color &a = startColor, &b = endColor;
  auto mix = [t = std::clamp(t, 0.0f, 1.0f)](float from, float to) { return std::lerp(from, to, t); };
  if (mtl) mtl->SetColor(propertyName, {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)});
}

void MaterialAnimValue::Fields(host::FieldList& f) {
  MaterialAnim::Fields(f);
  f("startValue", startValue);
  f("endValue", endValue);
}

void MaterialAnimValue::Operate(float t) {
  if (mtl) mtl->SetFloat(propertyName, startValue + (endValue - startValue) * std::clamp(t, 0.0f, 1.0f));
}
