#pragma once
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// Where an object is, where it set out, and which way it faces.
class MapObjPositionComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  const host::Vec3& Position() const { return position_; }
  void SetPos(ServerPos pos);
  void SetPos(int32_t serverX, int32_t serverY) { SetPos(ServerPos(serverX, serverY)); }
  void SetPos(const host::Vec3& position);
  bool IsPosDirty() const { return moved_; }
  bool IgnoreHeightCheck = false;  // a refresh doesn't put it on the ground

  const host::Vec3& BirthPosition() const { return birthPosition_; }
  void SetBirthPos(ServerPos pos);
  void SetBirthPos(const host::Vec3& position);

  const host::Quat& Rotation() const { return rotation_; }
  void Rotation(const host::Quat& rotation);
  void Direction(int32_t degrees) { Rotation(AboutUp(float(degrees))); }

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  host::Vec3 position_{0}, birthPosition_{0};
  host::Quat rotation_{0, 0, 0, 0};
  ServerPos lastPos_, lastBirthPos_;
  bool moved_ = false;
};

}  // namespace SlgGame
