#pragma once
#include "host/objects/Transform.h"

namespace SlgGame {

// The role of a group of tracks in a skill's timeline, which the group's name begins with.
enum class EReplaceType : int32_t {
  None,
  Caster,
  Target,
  Equip_RHand,
  Equip_Body,
  Equip_Leg,
  Equip_LHand,
  Equip_Shoulder,  // the caster's
  Bind,            // clips that act on the caster's entity
  Camera,
  Num
};

struct TimelineUtil {
  static EReplaceType FromeTrackNameType(std::string_view trackName);  // whatever its case
};

struct SerializeInfo {
  Ref<host::Transform> Transform;
  host::Vec3 PostionOffset{0};
  void Fields(host::FieldList& f) {
    f("Transform", Transform);
    f("PostionOffset", PostionOffset);
  }
};

// Beside a skill's director: where its units stood when it was authored, and which roles a battle fills. Turns are degrees.
class GameTimelineConfig : public host::Component {
  DESCRIBE(GameTimelineConfig, host::Component)

 public:
  host::Vec3 CasterPosition{0}, CasterRotation{0}, TargetPosition{0}, TargetRotation{0}, EquipPosition{0}, EquipRotation{0};
  std::vector<EReplaceType> EReplaceTypes;
  std::vector<SerializeInfo> SerializeInfoList;

  void AddSerializeInfoInfo(host::Transform* transform, const host::Vec3& position) {
    SerializeInfoList.push_back({transform, position});
  }
  void Fields(host::FieldList& f) override;
};

}  // namespace SlgGame
