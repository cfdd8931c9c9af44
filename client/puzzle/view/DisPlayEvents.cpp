/*
 * Holds the one definition of each event that DisPlayEvents declares. They are static, so all
 * views share them.
 */
#include "puzzle/view/DisPlayEvents.h"

#include "puzzle/view/ChipData.h"

namespace Assets::AOTAssembly::Game::Link {

// Needs the complete class, which DisPlayEvents.h only declares.
REGISTER(ChipData);

Action<const host::Vec3&> DisPlayEvents::OnPressDown, DisPlayEvents::OnMove, DisPlayEvents::OnPressUp;
Action<Position, uint32_t, const Func<void>&> DisPlayEvents::FlyEffect;
Action<int32_t> DisPlayEvents::ChipFlyEnd;
Action<ChipData*> DisPlayEvents::OnPointerEnter;
Action<> DisPlayEvents::OnReshuffle, DisPlayEvents::DisplayClearData;
Action<DisplayChipBase*, DisplayChipScaleType> DisPlayEvents::OnDisplayChipScaleTypeChgAct;

}  // namespace Assets::AOTAssembly::Game::Link
