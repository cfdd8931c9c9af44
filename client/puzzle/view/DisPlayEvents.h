#pragma once
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

class ChipData;
class DisplayChipBase;

// In the chain it is Big, dimmed it is Samll.
enum class DisplayChipScaleType : int32_t { None, Nomal, Samll, Big };

// What the parts of the puzzle's screen tell each other.
struct DisPlayEvents {
  // In pixels of the screen.
  static Action<const host::Vec3&> OnPressDown, OnMove, OnPressUp;
  // These three are the hot-update half's own.
  static Action<Position, uint32_t, const Func<void>&> FlyEffect;
  static Action<int32_t> ChipFlyEnd;
  static Action<ChipData*> OnPointerEnter;

  static Action<> OnReshuffle;
  static Action<DisplayChipBase*, DisplayChipScaleType> OnDisplayChipScaleTypeChgAct;
  static Action<> DisplayClearData;
};

}  // namespace Assets::AOTAssembly::Game::Link
