#pragma once
#include "host/draw/PropertyBlock.h"
#include "ui/widgets/tween/TweenTo.h"

namespace host {
class Renderer;
}

namespace VkGUI {

// Moves a value that the materials of the object's renderers read, for these renderers alone.
template <class Value>
class TweenShaderProperty : public UITweener {
 public:
  Value StartValue{}, EndValue{};
  std::string PropertyName;
  bool IncludeChildren = false;
  int MaterialIndex = 0;  // which material of each renderer it moves; the others keep the start value
  Value currentValue{};

  void Init();  // also at the first step
  void Fields(host::FieldList& f) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  void Show(const Value& value, int materialIndex);  // below 0: on all
  std::vector<Ref<host::Renderer>> renderers_;
  host::PropertyBlock block_;
  bool isInit_ = false;
};

// Shows its start value as soon as its object wakes.
class TweenShaderFloatProperty : public TweenShaderProperty<float> {
  DESCRIBE(TweenShaderFloatProperty, UITweener)

 protected:
  void Awake() override { Init(); }
};
class TweenShaderColorProperty : public TweenShaderProperty<host::Color> {
  DESCRIBE(TweenShaderColorProperty, UITweener)
};

}  // namespace VkGUI
