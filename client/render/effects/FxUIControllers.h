#pragma once
// Let effects inside screens fade and change colour with them. They write only what changed, after all updates.
#include <string>
#include <vector>

#include "host/draw/Renderer.h"

namespace host {
class CanvasGroup;
}

// The alpha of the faintest canvas group above it, or else its own, for the renderers below it whose material has the property.
class FxUIAlphaController : public host::Component {
  DESCRIBE(FxUIAlphaController, host::Component)

 public:
  std::string PropertyName;  // without one it switches itself off
  bool ignoreCanvasGroup = false;

  float Alpha() const { return alpha; }
  void Alpha(float value) {
    alpha = value;
    own_.reset();
  }
  void ForceAlpha() { mLastAlpha = -1; }
  void GetRenderers();
  void ResetGetRenderers() { GetRenderers(); }

  void Fields(host::FieldList& f) override {
    f("alpha", alpha);
    f("PropertyName", PropertyName);
    f("ignoreCanvasGroup", ignoreCanvasGroup);
  }

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }
  void Awake() override;
  void LateUpdate() override;
  void OnParentChanged() override { groupsKnown_ = false; }
  void OnCopied(const host::Copies& copies) override;

 private:
  float alpha = 1, mLastAlpha = 1;
  std::optional<float> own_;  // what the groups replaced
  host::PropertyId PropertyID = 0;
  std::vector<Ref<host::Renderer>> renderers;
  std::vector<Ref<host::CanvasGroup>> canvasGroupList;
  bool groupsKnown_ = false;
};

class FxUIColorController : public host::Component {
  DESCRIBE(FxUIColorController, host::Component)

 public:
  host::Color color, hdrColor;
  bool UseHDRColor = false, IncludeChildren = false;
  std::string PropertyName;  // without one it switches itself off

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }
  void Awake() override;
  void LateUpdate() override;

 private:
  std::optional<host::Color> mLastColor;
  host::PropertyId PropertyID = 0;
  std::vector<Ref<host::Renderer>> renderers;
};

// "_TintColor" of the materials of graphics, for all who share them. It gives up after a hundred frames without any.
class FxUIColorControllerUI : public host::Component {
  DESCRIBE(FxUIColorControllerUI, host::Component)

 public:
  bool IncludeChildren = false;
  host::Color color;  // that of the first material, when it wakes

  void Fields(host::FieldList& f) override {
    f("IncludeChildren", IncludeChildren);
    f("color", color);
  }

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }
  void Awake() override;
  void OnEnable() override {
    FindCount = 0;
    Find();
  }
  void LateUpdate() override;

 private:
  bool Find();

  host::Color mLastColor;
  std::vector<Ref<host::Material>> mMaterials;
  int FindCount = 0;
};
