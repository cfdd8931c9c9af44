#pragma once
#include <array>
#include <cstdint>

#include "host/base/Type.h"

namespace Velkin::BigSceneFx::View {

class IGameObjectArchetype;

// The components that a visual can be made of, one bit each. They stand in a visual in the order of their bits.
struct ATUtils {
  static constexpr uint32_t COM_MapLodFSM = 1, COM_GameObjectRender = 2, COM_ClickInfo = 4, COM_Animation = 8, COM_Particle = 16,
                            COM_Line = 32, COM_BatchingObjectRender = 64, COM_TweenAlpha = 128, COM_GameObjectMaterialEffect = 256;
  static const std::array<const Type*, 9>& ComponentTypeArray();

  // One for each mask, for the whole run; none for a mask without any of the bits.
  static const IGameObjectArchetype* GetArchetype(uint32_t componentsMask);
};

}  // namespace Velkin::BigSceneFx::View
