/*
 * Drives a shader property between two values on the renderers that Init collects. Init puts the
 * start value on them, then a step mixes the two values and Show writes the result: through one
 * shared property block where a renderer has fewer than two materials, into the materials
 * themselves where it has more.
 */
#include "ui/widgets/tween/TweenShader.h"

#include "engine/core/D.h"
#include "host/draw/Renderer.h"

namespace VkGUI {

REGISTER(TweenShaderFloatProperty);
REGISTER(TweenShaderColorProperty);

template <class Value>
void TweenShaderProperty<Value>::Init() {
  if (isInit_) return;
  // Without a name this stays false, the tween is switched off below, and the next Init tries
  // again.
  isInit_ = !PropertyName.empty();  // one that was added by code gets its name later
  if (!isInit_) {
    VlkGame::D::Error("TweenShaderFloatProperty  PropertyName == null ");
  } else if (IncludeChildren) {
    for (host::Renderer* renderer : gameObject()->template GetComponentsInChildren<host::Renderer>(true))
      renderers_.push_back(renderer);
  } else if (auto* renderer = gameObject()->template GetComponent<host::Renderer>()) {
    renderers_.push_back(renderer);
  }
  if (renderers_.empty()) Enabled(false);
  else Show(StartValue, -1);
}

template <class Value>
void TweenShaderProperty<Value>::Show(const Value& value, int materialIndex) {
  currentValue = value;
  auto write = [&](auto& values) {
    if constexpr (std::is_same_v<Value, float>) values.SetFloat(PropertyName, value);
    else values.SetColor(PropertyName, value);
  };
  write(block_);
  for (const auto& renderer : renderers_) {
    if (!renderer) continue;
    if (renderer->SharedMaterials().size() < 2) {
      // An index of 1 leaves a renderer with a single material at the start value; 0 means the
      // first material, below 0 all of them.
      if (materialIndex <= 0) renderer->SetPropertyBlock(&block_);
      continue;
    }
    // A block would count for all of its materials.
    const auto& own = renderer->Materials();
    for (size_t i = 0; i < own.size(); ++i)
      if (own[i] && (materialIndex < 0 || size_t(materialIndex) == i)) write(*own[i]);
  }
}

template <class Value>
void TweenShaderProperty<Value>::OnUpdate(float factor, bool) {
  Init();
  if (!renderers_.empty()) Show(Between(StartValue, EndValue, factor), MaterialIndex);
}

template <class Value>
void TweenShaderProperty<Value>::Fields(host::FieldList& f) {
  UITweener::Fields(f);
  f("startValue", StartValue);
  f("endValue", EndValue);
  f("propertyName", PropertyName);
  f("includeChildren", IncludeChildren);
  f("materialIndex", MaterialIndex);
}

// The member bodies are in this file, so a further value type needs its own line here to link.
template class TweenShaderProperty<float>;
template class TweenShaderProperty<host::Color>;

}  // namespace VkGUI
