#pragma once
#include "host/canvas/LayoutGroup.h"

// Puts its children on an arc around its middle. An angle of 0 degrees lies straight below that, 180 above.
class CurveLayoutGroup : public host::LayoutGroup {
  DESCRIBE(CurveLayoutGroup, host::LayoutGroup)

 public:
  enum class Corner { UpperToDown, DownToUpper, CenterToBorder };  // angles rise, fall, or spread to both sides

  Corner startCorner() const { return startCorner_; }
  void startCorner(Corner corner) { Set(startCorner_, corner); }
  const host::Vec2& cellSize() const { return cellSize_; }
  void cellSize(const host::Vec2& size) { Set(cellSize_, size); }
  float RadiusValue() const { return radius_; }
  void RadiusValue(float radius) { Set(radius_, radius); }
  float StartAngle() const { return startAngle_; }
  void StartAngle(float degrees) { Set(startAngle_, degrees); }
  float AngleStep() const { return angleStep_; }
  void AngleStep(float degrees) { Set(angleStep_, degrees); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override { SetLayoutInput(0, 0, -1, 1); }
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;
  void Fields(host::FieldList& f) override;

 private:
  float StepsOf(int child) const;

  Corner startCorner_ = Corner::CenterToBorder;
  host::Vec2 cellSize_{100};
  float radius_ = 200, startAngle_ = 180, angleStep_ = 200;
};
