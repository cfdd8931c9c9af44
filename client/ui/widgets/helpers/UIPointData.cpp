/*
 * Copies one entry of parallel lists, picked by index, onto a rect transform.
 */
#include "ui/widgets/helpers/UIPointData.h"

REGISTER(UIPointData);
REGISTER(UILineData);

void UIPointData::CopyToRectTransform(int idx, host::RectTransform* rt) const {
  // A negative index turns into a huge one here, so at() throws for it too.
  auto i = size_t(idx);
  rt->LocalPose(localPoints.at(i), host::FromEuler(localEulerAngles.at(i)), localScales.at(i));
}
void UIPointData::Fields(host::FieldList& f) {
  f("Name", Name);
  f("isEditor", isEditor);
  f("localPoints", localPoints);
  f("worldPoints", worldPoints);
  f("localEulerAngles", localEulerAngles);
  f("localScales", localScales);
}

void UILineData::CopyToRectTransform(int idx, host::RectTransform* rt) const {
  // The base goes first, since the line's own angles and scale replace the ones it sets; its lists
  // need an entry at this index as well.
  UIPointData::CopyToRectTransform(idx, rt);
  auto i = size_t(idx);
  rt->LocalEulerAngles(localEulerAnglesList.at(i));
  rt->LocalScale(localScaleList.at(i));
  for (int axis : {0, 1}) rt->SetSize(axis, sizeList.at(i)[axis]);
}
void UILineData::Fields(host::FieldList& f) {
  UIPointData::Fields(f);
  f("localScaleList", localScaleList);
  f("localEulerAnglesList", localEulerAnglesList);
  f("sizeList", sizeList);
}
