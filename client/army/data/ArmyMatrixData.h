#pragma once
// Where troops stand on parade: a matrix has points for its blocks, and each kind of block points for its models.
#include <vector>

#include "army/data/ArmyEnums.h"
#include "army/data/BlobAssetData.h"

namespace ECS::Zarn {

struct BlobArmyMatrixPoint {
  Vec3 Position{0};
  void Fields(host::FieldList& f);
};

struct BlobArmySubMatrix {
  EFormationPosition FormationPosition{};
  BoundingSphere Bounds;
  std::vector<BlobArmyMatrixPoint> Points;
  void Fields(host::FieldList& f);
};

// The asset holds them as jobs read them.
using ArmyMatrixPointData = BlobArmyMatrixPoint;
using ArmySubMatrixData = BlobArmySubMatrix;

struct BlobArmyMatrix {
  int32_t RealArmyCountPerPoint = 0;  // so many units one model stands for
  float InvRealArmyCountPerPoint = 0;
  std::vector<BlobArmySubMatrix> SubMatrixs;  // by EFormationPosition; all, or none
  std::vector<BlobArmyMatrixPoint> Points;
};

class ArmyMatrixData;
extern template class BlobAssetData<ArmyMatrixData, BlobArmyMatrix>;

class ArmyMatrixData : public BlobAssetData<ArmyMatrixData, BlobArmyMatrix> {
  DESCRIBE(ArmyMatrixData, host::DataAsset)

 public:
  static constexpr const char* ResName = "army_matrix.asset";

  bool Valid() const { return !Points.empty(); }
  // It stays empty unless there is one sub-matrix for each position.
  void BuildBlob(BlobArmyMatrix& blob) override;
  void Fields(host::FieldList& f) override;

  int32_t RealArmyCountPerPoint = 0;
  std::vector<ArmySubMatrixData> SubMatrixs;
  std::vector<ArmyMatrixPointData> Points;
};

}  // namespace ECS::Zarn
