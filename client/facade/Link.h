#pragma once
#include <cstdint>
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace SlgGame::LinkConfig {
enum EColor : int32_t;
}
namespace host {
class GameObject;
}

namespace SlgGame::Facade {

// What the puzzle tells the battle around it.
struct Link {
  using Color = LinkConfig::EColor;
  using Effect = const std::string&;
  using Arrived = const Func<void>&;  // to be called exactly once

  // A chain got its colour: the kind of equipment it feeds.
  static Action<int32_t> OnSelectMoreChip;
  static Action<> OnCancelSelectMoreChip;
  static Action<> OnAddChip;
  static Action<int32_t> OnSelectNumChange;
  static Action<bool> OnPressUp;  // too short a chain was let go; whether a guide runs

  static Func<bool, Color> GetEColorEquipIsUnlock, IsColorFirstUnLock;
  static Func<bool> ShowChipSpineTip;  // whether a hint may play now
  static Action<> StopChipTip;

  // Effects on a chip, and from or to its place in the world.
  static Action<Effect, host::GameObject*> OnAddUIEffect;
  static Action<Effect, int32_t, const host::Vec3&> OnChipFlyEffect;
  static Action<Effect, const host::Vec3&, Arrived> OnFlyEffectToBrokenChip;
  static Action<Effect, int32_t, const host::Vec3&, Arrived> OnChipFlyEffectToChip;  // from that kind of equipment
};

}  // namespace SlgGame::Facade
