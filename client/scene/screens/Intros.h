#pragma once
// What a node plays each time it is enabled, in real time. They load no particles by themselves.
#include "host/animation/Ease.h"
#include "scene/screens/UIEffect.h"

namespace host {
class CanvasGroup;
}

class UIEffectCrossFadeAlpha : public VlkGame::UIEffect {
  DESCRIBE(UIEffectCrossFadeAlpha, VlkGame::UIEffect)

 public:
  static float duration;  // of all fades
  bool play = true;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }
  void Awake() override;
  void OnEnable() override;
  void LateUpdate() override;

 private:
  Ref<host::CanvasGroup> canvasGroup;
  float mDuration = 0;  // left
};

// Grows from nothing to the scale that it woke with: that of its canvas, where it has one of its own.
class UIEffectCrossFadeScale : public VlkGame::UIEffect {
  DESCRIBE(UIEffectCrossFadeScale, VlkGame::UIEffect)

 public:
  float duration = 0.3f;
  host::EaseType type = host::EaseType::easeOutBack;
  bool play = false;

  void Play();
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }
  void Awake() override;
  void OnEnable() override { Play(); }
  void LateUpdate() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void PutBack(host::Transform& node, host::Canvas* itsCanvas) const;

  Ref<host::Canvas> canvas;
  float mDuration = 0, scaleFactor = 1;
  host::Vec3 scaleFactorV3{1};
  bool canvasDealy = false;  // the canvas shrinks with the first step, when its scaler has had its say
};
