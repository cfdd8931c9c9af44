#pragma once
// Small records of which data assets are made.
#include <string>
#include <vector>

#include "ecs/assets/AssetRequest.h"

namespace ECS {

// Marks a whole number as a render layer, for those who edit the files.
using LayerAttribute = int32_t;

struct TransformData {
  Vec3 Position{0};
  Quat Rotation = kNoRotation;
  float Scale = 1;
  void Fields(host::FieldList& f);
};

struct TransformDataNonUniformScale {
  Vec3 Position{0};
  Quat Rotation = kNoRotation;
  Vec3 Scale{1};
  void Fields(host::FieldList& f);
};

struct ResDesc {
  EAssetType ResType{};
  std::string ResName;
  void BuildBlob(BlobResDesc& blob) const { blob = CreateBlob(); }
  BlobResDesc CreateBlob() const { return {ResType, ResName}; }
  void Fields(host::FieldList& f);
};

struct ResDescAndBindings {
  EAssetType ResType{};
  std::string ResName, Bindings;
  void Fields(host::FieldList& f);
};

struct BlobResDescArray {
  std::vector<FixedString32> BlobResDescBindingrray;
  std::vector<BlobResDesc> BlobResDescDataArray;
};

struct BlobMesh {
  struct Vertex {
    Vec3 Pos;
    Vec2 TexCoord;
    Vec4 Color;
  };
  bool Valid() const { return !Vertices.empty(); }

  std::vector<Vertex> Vertices;
  std::vector<uint16_t> Indices;
  Vec3 BoundsExtent{0};
};

// Data that is baked to one blob.
template <class TBlob>
class ICreateBlobAsset {
 public:
  virtual void BuildBlobImp(TBlob& root) = 0;
  virtual Blob<TBlob> CreatBlobAsset() {
    auto blob = std::make_shared<TBlob>();
    BuildBlobImp(*blob);
    return blob;
  }

 protected:
  ~ICreateBlobAsset() = default;
};

}  // namespace ECS
