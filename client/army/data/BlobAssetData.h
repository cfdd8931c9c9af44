#pragma once
// A data asset of which there is one, and the blob that jobs read in its place. Main thread only.
#include <string>

#include "ecs/Ecs.h"
#include "host/objects/DataAsset.h"

namespace ECS::Zarn {

// None, with a line in the log, where it is missing or of another type. What it gives must go back.
host::Object* LoadDataAsset(const std::string& resName, const host::Type& type);
void ReleaseDataAsset(const std::string& resName);

template <class TData, class TBlob>
class BlobAssetData : public host::DataAsset {
 public:
  static host::Ref<TData> Data;
  static Blob<TBlob> Ref;

  // Once, until Destroy.
  static void Init(const std::string& resName);
  static void CreatBlobAsset();
  static void Destroy();
  // The asset that it had is not given back.
  static void SetData(TData* data);
  // Without a blob, one in which nothing is set.
  static const TBlob& Value() { return Ref ? *Ref : kEmpty; }

  virtual void BuildBlob(TBlob& blob) = 0;

 private:
  static const TBlob kEmpty;
  static std::string sResName;
  static bool sInited, sBorrowed;
};

}  // namespace ECS::Zarn
