#pragma once
#include <string>
#include <vector>

#include "host/objects/Component.h"

// Remembers how the skinned mesh of its object sits on a figure, so that it can move to another with the same bones.
class DecalSkinnedAssetData : public host::Component {
  DESCRIBE(DecalSkinnedAssetData, host::Component)

 public:
  host::Vec3 localPos{0}, localEuler{0}, localScale{1};
  std::vector<std::string> boneNames;
  std::string rootBoneName;

  void SaveDecalAssetData();
  void ApplyDecalAssetData(host::Transform* target);
  // `root` itself, or the first of that name at any depth.
  static host::Transform* FindChild(host::Transform* root, std::string_view name);

  void Fields(host::FieldList& f) override;
};
