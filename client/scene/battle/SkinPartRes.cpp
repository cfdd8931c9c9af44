/*
 * Stores a skinned mesh part as data, with bones recorded by name and local transform so that they
 * can be described without the live hierarchy.
 */
#include "scene/battle/SkinPartRes.h"

#include "host/objects/Fields.h"
#include "host/objects/Transform.h"

namespace Calvane {

REGISTER(SkinPartRes);

void SkinPartRes::DataTransform::Bake(const host::Transform& transform) {
  *this = {transform.Name(), transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()};
}

void SkinPartRes::DataTransform::Fields(host::FieldList& f) {
  f("name", name);
  f("localPosition", localPosition);
  f("localRotation", localRotation);
  f("localScale", localScale);
}

SkinPartRes::DataBone::DataBone(const host::Transform* transform) {
  if (!transform) return;
  bone.Bake(*transform);
  // The bone itself goes in first, whatever its name, then its parents upwards. For root, hip,
  // spine, hand, baking hand gives hand, spine, hip. A null transform leaves both members at their
  // defaults.
  do parentNodes.emplace_back().Bake(*transform);
  while ((transform = transform->Parent()) && transform->Name() != "root");
}

void SkinPartRes::DataBone::Fields(host::FieldList& f) {
  f("bone", bone);
  f("parentNodes", parentNodes);
}

void SkinPartRes::Fields(host::FieldList& f) {
  f("mesh", mesh);
  f("material", material);
  f("materials", materials);
  f("bones", bones);
  f("rootBone", rootBone);
  f("dataBones", dataBones);
  f("hasBounds", hasBounds);
  f("localBounds", localBounds);
  f("bounds", bounds);
}

}  // namespace Calvane
