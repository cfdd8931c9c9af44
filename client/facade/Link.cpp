/*
 * Gives the puzzle's slots their one definition, so the puzzle and the battle around it meet here
 * without including each other's code.
 */
#include "facade/Link.h"

namespace SlgGame::Facade {

Action<int32_t> Link::OnSelectMoreChip;
Action<> Link::OnCancelSelectMoreChip;
Action<> Link::OnAddChip;
Action<int32_t> Link::OnSelectNumChange;
Action<bool> Link::OnPressUp;
Func<bool, Link::Color> Link::GetEColorEquipIsUnlock, Link::IsColorFirstUnLock;
Func<bool> Link::ShowChipSpineTip;
Action<> Link::StopChipTip;
Action<Link::Effect, host::GameObject*> Link::OnAddUIEffect;
Action<Link::Effect, int32_t, const host::Vec3&> Link::OnChipFlyEffect;
// The callback comes by reference, so a handler that calls it after a flight must keep its own
// copy.
Action<Link::Effect, const host::Vec3&, Link::Arrived> Link::OnFlyEffectToBrokenChip;
Action<Link::Effect, int32_t, const host::Vec3&, Link::Arrived> Link::OnChipFlyEffectToChip;

}  // namespace SlgGame::Facade
