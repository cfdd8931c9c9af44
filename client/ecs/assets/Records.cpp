/*
 * Passes each record's members to a field list under fixed names; the list sees the string, not
 * the C++ name, so a member can be renamed while its string stays.
 */
#include "ecs/assets/Records.h"

#include "ecs/assets/Curves.h"
#include "host/objects/Fields.h"

namespace ECS {

void CurveData::Fields(host::FieldList& f) { f("Frames", Frames); }
void Float4CurveData::Fields(host::FieldList& f) { f("Frames", Frames); }
void MotionCurveData::Fields(host::FieldList& f) { f("Points", Points); }
void TransformData::Fields(host::FieldList& f) {
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
}
void TransformDataNonUniformScale::Fields(host::FieldList& f) {
  f("Position", Position);
  f("Rotation", Rotation);
  // Three numbers here, but one under the same name in TransformData.
  f("Scale", Scale);
}
void ResDesc::Fields(host::FieldList& f) {
  f("ResType", ResType);
  f("ResName", ResName);
}
void ResDescAndBindings::Fields(host::FieldList& f) {
  f("ResType", ResType);
  f("ResName", ResName);
  f("Bindings", Bindings);
}

}  // namespace ECS
