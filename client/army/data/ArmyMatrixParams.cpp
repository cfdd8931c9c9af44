/*
 * Carries the order for a matrix, whose unit infos are borrowed from ReferencePool. AddUnit takes
 * one out, and ClearUnits hands all of them back, whether called directly, by Clear or by the
 * destructor.
 */
#include "army/data/ArmyMatrixParams.h"

#include "host/base/Format.h"

namespace ECS::Zarn {

void ArmyMatrixUnitCreateInfo::Clear() {
  UnitId = Count = FormationPositionId = 0;
  ResName.clear();
  UnitOffsetY = 0;
}

void ArmyMatrixUnitCreateInfo::ToDebug(std::string& sb) const {
  sb += host::Format("UnitId: {0}, Count: {1}, FormationPositionId: {2}, ResName: {3}, Scale: {4}", UnitId, Count,
                     FormationPositionId, ResName, Scale);
}

// The order keeps the info: the pointer is good until the next ClearUnits or Clear, and the caller
// must not release it. Set Scale and Layer each time, as the info's Clear doesn't reset them.
ArmyMatrixUnitCreateInfo* CreateArmyMatrixParams::AddUnit() {
  return mUnitInfos.emplace_back(ReferencePool::Acquire<ArmyMatrixUnitCreateInfo>());
}

// Emptying the list after the release keeps a second call, as from the destructor after Clear,
// from giving an info back twice.
void CreateArmyMatrixParams::ClearUnits() {
  for (ArmyMatrixUnitCreateInfo* info : mUnitInfos) ReferencePool::Release(info);
  mUnitInfos.clear();
}

void CreateArmyMatrixParams::Clear() {
  ClearUnits();
  Color = {0, 0, 0, 1};
  Position = Vec3(0);
  Rotation = kNoRotation;
}

std::string CreateArmyMatrixParams::ToDebug() const {
  std::string position = Format("({0:F2}, {1:F2}, {2:F2})", Position.x, Position.y, Position.z);
  std::string rotation = Format("({0:F2}, {1:F2}, {2:F2}, {3:F2})", Rotation.x, Rotation.y, Rotation.z, Rotation.w);
  std::string color = Format("RGBA({0:F3}, {1:F3}, {2:F3}, {3:F3})", Color.r, Color.g, Color.b, Color.a);
  std::string text =
      Format("CmdCreateArmyMatrix\nPosition: {0}, Rotation: {1}, Color: {2}\nUnitInfos\n", position, rotation, color);
  for (size_t i = 0; i < mUnitInfos.size(); ++i) {
    text += host::Format("\t[{0}]: ", i);
    mUnitInfos[i]->ToDebug(text);
    text += '\n';
  }
  return text;
}

}  // namespace ECS::Zarn
