#pragma once
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"

// The publisher's spinner: in the middle of the screen and over everything, while it is enabled.
class BrevonLoading : public host::Component {
  DESCRIBE(BrevonLoading, host::Component)

 public:
  enum class EaseType { linear, easeInQuad, easeInOutQuad, easeInOutCirc };

  Ref<host::Texture> texture;
  float duration = 3;   // of a turn, in seconds
  float mDuration = 0;  // what is left of this one
  EaseType easeType = EaseType::easeInOutCirc;

  static float EasingFromType(float start, float end, float value, EaseType type);
  static float linear(float start, float end, float value);
  static float easeInQuad(float start, float end, float value);
  static float easeInOutQuad(float start, float end, float value);
  static float easeInOutCirc(float start, float end, float value);

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kFixedUpdate | host::kLateUpdate; }
  void Start() override;
  void FixedUpdate() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  Ref<host::GameObject> overlay_;
};
