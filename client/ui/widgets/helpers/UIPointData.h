#pragma once
#include "host/canvas/RectTransform.h"

// Places that a template keeps for widgets which are made later. An index beyond a list throws std::out_of_range.
class UIPointData : public host::Component {
  DESCRIBE(UIPointData, host::Component)

 public:
  std::string Name = "1";  // of these places; hides the object's
  std::vector<host::Vec3> localPoints, worldPoints, localEulerAngles, localScales;
  bool isEditor = false;

  virtual void CopyToRectTransform(int idx, host::RectTransform* rt) const;
  void Fields(host::FieldList& f) override;
};

// The same for the lines between them, which also have a size.
class UILineData : public UIPointData {
  DESCRIBE(UILineData, UIPointData)

 public:
  std::vector<host::Vec3> localScaleList, localEulerAnglesList;
  std::vector<host::Vec2> sizeList;

  void CopyToRectTransform(int idx, host::RectTransform* rt) const override;
  void Fields(host::FieldList& f) override;
};
