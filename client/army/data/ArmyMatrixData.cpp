/*
 * Builds the matrix blob from its asset and lists the fields of both the asset and BoundingSphere.
 */
#include "army/data/ArmyMatrixData.h"

#include "host/objects/Fields.h"

namespace ECS::Zarn {

REGISTER(ArmyMatrixData);

void ArmyMatrixData::BuildBlob(BlobArmyMatrix& blob) {
  if (SubMatrixs.size() != size_t(EFormationPosition::Num)) return;
  // Raised to 1 at least, so that an unset count of 0 gives an inverse of 1 and not a division by
  // zero; 4 gives 0.25.
  int32_t perPoint = std::max(RealArmyCountPerPoint, 1);
  blob = {perPoint, 1 / float(perPoint), SubMatrixs, Points};
}

void BoundingSphere::Fields(host::FieldList& f) {
  f("Center", Center);
  f("Radius", Radius);
}
void BlobArmyMatrixPoint::Fields(host::FieldList& f) { f("Position", Position); }
void BlobArmySubMatrix::Fields(host::FieldList& f) {
  f("FormationPosition", FormationPosition);
  f("Bounds", Bounds);
  f("Points", Points);
}

void ArmyMatrixData::Fields(host::FieldList& f) {
  f("RealArmyCountPerPoint", RealArmyCountPerPoint);
  f("SubMatrixs", SubMatrixs);
  f("Points", Points);
}

}  // namespace ECS::Zarn
