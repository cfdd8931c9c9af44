#pragma once
#include "host/canvas/Selectable.h"

namespace host {

class RectTransform;

enum class BarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A value between two bounds, set by dragging or by code. The fill grows with it and the handle moves along, both by
// their anchors.
class Slider : public Selectable, public IDragHandler, public IInitializePotentialDragHandler {
  DESCRIBE(Slider, Selectable)

 public:
  // The new value; also when code changed it.
  Action<float> OnValueChanged;

  float Value() const { return wholeNumbers_ ? std::nearbyint(value_) : value_; }
  void Value(float value) { Set(value, true); }
  void SetValueWithoutNotify(float value) { Set(value, false); }
  float NormalizedValue() const;  // from 0 to 1
  void NormalizedValue(float part) { Value(min_ + (max_ - min_) * part); }
  float MinValue() const { return min_; }
  void MinValue(float value);
  float MaxValue() const { return max_; }
  void MaxValue(float value);
  bool WholeNumbers() const { return wholeNumbers_; }
  void WholeNumbers(bool whole);
  BarDirection Direction() const { return direction_; }
  void Direction(BarDirection direction);

  RectTransform* FillRect() const { return fill_; }
  void FillRect(RectTransform* rect);
  RectTransform* HandleRect() const { return handle_; }
  void HandleRect(RectTransform* rect);

  void OnPointerDown(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;
  void OnInitializePotentialDrag(PointerEventData& data) override {
    data.useDragThreshold = false;
    pointer_ = data.pointerId;
  }
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnRectChanged() override;

 private:
  void Set(float value, bool notify);
  void Show();
  void Follow(const PointerEventData& data);

  Ref<RectTransform> fill_, handle_;
  float value_ = 0, min_ = 0, max_ = 1;
  bool wholeNumbers_ = false, showing_ = false;
  BarDirection direction_ = BarDirection::LeftToRight;
  Vec2 grip_{0};
  int pointer_ = 0;  // that moves it: of several fingers the last one to press
};

// The place of a view in a longer content, and how much of it is seen.
class Scrollbar : public Selectable, public IBeginDragHandler, public IDragHandler, public IInitializePotentialDragHandler {
  DESCRIBE(Scrollbar, Selectable)

 public:
  Action<float> OnValueChanged;

  float Value() const { return value_; }  // from 0 to 1
  void Value(float value) { Set(value, true); }
  void SetValueWithoutNotify(float value) { Set(value, false); }
  float Size() const { return size_; }  // of the handle, from 0 to 1
  void Size(float size);
  BarDirection Direction() const { return direction_; }
  void Direction(BarDirection direction);
  RectTransform* HandleRect() const { return handle_; }
  void HandleRect(RectTransform* rect);

  void OnPointerDown(PointerEventData& data) override;
  void OnBeginDrag(PointerEventData& data) override;
  void OnDrag(PointerEventData& data) override;
  void OnInitializePotentialDrag(PointerEventData& data) override {
    data.useDragThreshold = false;
    pointer_ = data.pointerId;
  }
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;

 private:
  void Set(float value, bool notify);
  void Show();

  Ref<RectTransform> handle_;
  float value_ = 0, size_ = 0.2f;
  BarDirection direction_ = BarDirection::LeftToRight;
  Vec2 grip_{0};
  int pointer_ = 0;  // that moves it: of several fingers the last one to press
};

}  // namespace host
