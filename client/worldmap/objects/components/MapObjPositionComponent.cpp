/*
 * Keeps an object's position, birth position and rotation, given in server or in world
 * coordinates. Moves just set moved_; OnRefreshEvent turns that into PositionChanged, so several
 * moves between two refreshes cost one height lookup.
 */
#include "worldmap/objects/components/MapObjPositionComponent.h"

#include "facade/BigScene.h"
#include "host/base/Vectors.h"
#include "util/math/MathUtil.h"
#include "worldmap/scene/BigSceneUtils.h"

using Utils::MathUtil;

namespace SlgGame {

void MapObjPositionComponent::SetPos(ServerPos pos) {
  if (Store(lastPos_, pos)) {
    position_ = WorldPosition(pos);
    moved_ = true;
  }
}

void MapObjPositionComponent::SetPos(const host::Vec3& position) {
  // The limit is on the squared distance: a shift of 0.003 gives 0.000009 and is dropped, one of
  // 0.004 gives 0.000016 and is kept.
  if (double(MathUtil::SqrDistanceTo(position, position_)) > 0.00001) {
    position_ = position;
    moved_ = true;
  }
}

void MapObjPositionComponent::SetBirthPos(ServerPos pos) {
  if (Store(lastBirthPos_, pos, Bit::InOutBuildingStateChanged)) birthPosition_ = WorldPosition(pos);
}

void MapObjPositionComponent::SetBirthPos(const host::Vec3& position) {
  if (host::Same(position, birthPosition_)) return;
  Store(birthPosition_, position, Bit::InOutBuildingStateChanged);
  // Keeps the server form in step, since the other overload compares against it.
  Velkin::BigSceneFx::BigSceneUtils::ClientPosToMsgMapPos(position, lastBirthPos_.x, lastBirthPos_.y);
}

void MapObjPositionComponent::Rotation(const host::Quat& rotation) {
  // For unit quaternions the dot product is the cosine of half the angle between them, so turns
  // below about 0.16 degrees are dropped.
  if (glm::dot(rotation, rotation_) <= 0.999999f) Store(rotation_, rotation, Bit::PositionChanged);
}

void MapObjPositionComponent::Clear() {
  lastPos_ = lastBirthPos_ = {-1, -1};
  rotation_ = {1, 0, 0, 0};
  birthPosition_ = host::Vec3(0);
  moved_ = false;
  _dirty = 0;
}

void MapObjPositionComponent::OnRefreshEvent(uint64_t& mask) {
  if (std::exchange(moved_, false)) {
    if (!IgnoreHeightCheck) Velkin::BigSceneFx::Facade::Common::GetHeight(position_);
    mask |= Bit::PositionChanged;
  }
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
