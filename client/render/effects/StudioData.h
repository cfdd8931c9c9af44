/*
 * Most of these components are public members plus a Fields method that hands each member to a
 * host::FieldList under a string key, by which stored data finds it again. CalculateTransition
 * stands apart: it looks up its group when it starts and offers two static calculations that need
 * no instance. The two structs at the end are plain data.
 */
#pragma once
// Components that only hold values, for the studio's tools and the hot-update half.
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "host/objects/GameObject.h"

namespace host {
// The names are enough for Ref members and reference parameters; the .cpp includes the full types
// for the bodies that use them.
class AnimationClip;
class Camera;
class LodGroup;
}  // namespace host
namespace Velkin::BigSceneFx {
class AmbientProfiles;
}

class AmbientEditorSetting : public host::Component {
  DESCRIBE(AmbientEditorSetting, host::Component)

 public:
  Ref<Velkin::BigSceneFx::AmbientProfiles> ambientProfile;
  bool addTerrainHeight = false;

  void Fields(host::FieldList& f) override;
};

class SkinnedMeshRenderView : public host::Component {
  DESCRIBE(SkinnedMeshRenderView, host::Component)

 public:
  Ref<host::GameObject> fbx;

  void Fields(host::FieldList& f) override { f("fbx", fbx); }
};

// Has no values of its own, so it tells no more than that it is present on an object.
class HeibaiRenderFeature : public host::Component {
  DESCRIBE(HeibaiRenderFeature, host::Component)
};

// The two measures by which a level of detail is chosen.
class CalculateTransition : public host::Component {
  DESCRIBE(CalculateTransition, host::Component)

 public:
  // Set by Start from the same object and not listed as a field, so it isn't stored; the static
  // functions take their group as an argument instead.
  Ref<host::LodGroup> group;

  static float GetWorldSpaceSize(const host::LodGroup& lodGroup);
  // `size` is a world size, as GetWorldSpaceSize returns it, and `distance` is in the same unit.
  static float DistanceToRelativeHeight(const host::Camera& camera, float distance, float size);

 protected:
  void Start() override;
};

class HeroPosDebug : public host::Component {
  DESCRIBE(HeroPosDebug, host::Component)

 public:
  // All of these stay 0 until stored data or a tool sets them; nothing here checks that a minimum
  // lies below its maximum.
  float CameraCtrlXSensitivity = 0, CameraCtrlYSensitivity = 0, CameraCtrlZoomSensitivity = 0;
  float CameraCtrlDistanceMin = 0, CameraCtrlDistanceMax = 0, CameraCtrlYOffsetMin = 0, CameraCtrlYOffsetMax = 0;
  float CameraCtrlDamper = 0;

  void Fields(host::FieldList& f) override;
};

class BindAnimationClip : public host::Component {
  DESCRIBE(BindAnimationClip, host::Component)

 public:
  Ref<host::AnimationClip> ClipAnimation;

  void Fields(host::FieldList& f) override;
};

class TimelinePlayableAsset : public host::Component {
  DESCRIBE(TimelinePlayableAsset, host::Component)

 public:
  std::vector<Ref<host::DataAsset>> InGroupPlayAsset;

  void Fields(host::FieldList& f) override { f("InGroupPlayAsset", InGroupPlayAsset); }
};

class FightDemo : public host::Component {
  DESCRIBE(FightDemo, host::Component)

 public:
  int teamCount = 1;

  void Fields(host::FieldList& f) override { f("teamCount", teamCount); }
};

class HomeCityWallBatchConfig : public host::Component {
  DESCRIBE(HomeCityWallBatchConfig, host::Component)

 public:
  enum class EBatchMethod { StaticBatching };
  // Not a component but a plain value inside processItems, hence its Fields is neither virtual nor
  // an override.
  struct BatchItem {
    Ref<host::Transform> processParent;
    bool isGrass = false;
    EBatchMethod method = EBatchMethod::StaticBatching;

    void Fields(host::FieldList& f) {
      f("processParent", processParent);
      f("isGrass", isGrass);
      f("method", method);
    }
  };

  Ref<host::Transform> terrain;
  std::vector<BatchItem> processItems;

  void Fields(host::FieldList& f) override {
    f("terrain", terrain);
    f("processItems", processItems);
  }
};

// The labels under which a tool shows a field.
struct CustomLabelAttribute {
  std::string name;
};
// With the defaults the range is empty, so whoever fills this in has to set both ends.
struct CustomRangeLabelAttribute {
  std::string name;
  float min = 0, max = 0;
};
