#pragma once
// Components that do one small thing for their node.
#include "host/canvas/Image.h"
#include "host/canvas/PointerEvents.h"
#include "host/draw/Camera.h"

// Follows the finger that drags it. Its button doesn't react meanwhile.
class UIDragFree : public host::Component, public host::IBeginDragHandler, public host::IDragHandler, public host::IEndDragHandler {
  DESCRIBE(UIDragFree, host::Component)

 public:
  void OnBeginDrag(host::PointerEventData& data) override;
  void OnDrag(host::PointerEventData& data) override;
  void OnEndDrag(host::PointerEventData& data) override {
    if (data.pointerId == pointer_) LetGo();
  }

 protected:
  void OnDisable() override { LetGo(); }
  void OnCopied(const host::Copies& copies) override;

 private:
  void LetGo() {
    pointer_.reset();
    HoldButton(false);
  }
  bool PointOf(const host::PointerEventData& data, host::Vec3& world) const;
  void HoldButton(bool hold);
  host::Vec3 offset{0};         // from the finger
  std::optional<int> pointer_;  // that drags it: of several fingers the last one to begin
  bool held_ = false;
};

// Hides the placeholder of an empty input field while that is selected.
class InputFieldPlace : public host::Component, public host::ISelectHandler, public host::IDeselectHandler {
  DESCRIBE(InputFieldPlace, host::Component)

 public:
  void OnSelect(host::BaseEventData&) override;
  void OnDeselect(host::BaseEventData&) override { ShowPlaceholder(); }

 protected:
  void OnDisable() override { ShowPlaceholder(); }  // nobody tells a hidden field that it is deselected
  void OnCopied(const host::Copies& copies) override;

 private:
  void ShowPlaceholder();
};

namespace SlgGame {

// Turns its forward axis to a camera: the main one, unless another is set.
class LookAtCamera : public host::Component {
  DESCRIBE_AS("SlgGame.LookAtCamera", LookAtCamera, host::Component)

 public:
  Ref<host::Camera> lookAtCamera;
  bool lookOnlyOnAwake = false;
  bool lookInit = false;  // keeps how it was turned at its start in intiRotate
  host::Quat intiRotate{1, 0, 0, 0};
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  void Look();
};

}  // namespace SlgGame

namespace VkGUI {

// Colours an image by the slider on its object: the colours lie evenly from 0 to 1.
class UISliderColors : public host::Component {
  DESCRIBE(UISliderColors, host::Component)

 public:
  Ref<host::Image> target;  // or the first on or below the object
  std::vector<host::Color> colors;

  void OnValueChanged(float value);
  void Fields(host::FieldList& f) override {
    f("target", target);
    f("colors", colors);
  }

 protected:
  void Start() override;
};

}  // namespace VkGUI
