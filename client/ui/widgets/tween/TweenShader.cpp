#include "ui/widgets/tween/TweenShader.h"

#include "engine/core/D.h"
#include "host/draw/Renderer.h"

namespace VkGUI {

REGISTER(TweenShaderFloatProperty);
REGISTER(TweenShaderColorProperty);

template <class Value>
void TweenShaderProperty<Value>::Init() {
  if (std::exchange(isInit_, true)) return;
  if (PropertyName.empty()) {
    VlkGame::D::Error("[{0}] {1} names no property", GetType().Name(), Name());
  } else if (IncludeChildren) {
    for (host::Renderer* renderer : gameObject()->template GetComponentsInChildren<host::Renderer>(true))
      renderers_.push_back(renderer);
  } else if (auto* renderer = gameObject()->template GetComponent<host::Renderer>()) {
    renderers_.push_back(renderer);
  }
  if (renderers_.empty()) Enabled(false);
  else Show(StartValue);
}

template <class Value>
void TweenShaderProperty<Value>::Show(const Value& value) {
  if constexpr (std::is_same_v<Value, float>) block_.SetFloat(PropertyName, value);
  else block_.SetColor(PropertyName, value);
  for (const auto& renderer : renderers_)
    if (renderer) renderer->SetPropertyBlock(&block_);
}

template <class Value>
void TweenShaderProperty<Value>::OnUpdate(float factor, bool) {
  Init();
  if (!renderers_.empty()) Show(Between(StartValue, EndValue, factor));
}

template <class Value>
void TweenShaderProperty<Value>::Fields(host::FieldList& f) {
  UITweener::Fields(f);
  f("startValue", StartValue);
  f("endValue", EndValue);
  f("propertyName", PropertyName);
  f("includeChildren", IncludeChildren);
}

template class TweenShaderProperty<float>;
template class TweenShaderProperty<host::Color>;

}  // namespace VkGUI
