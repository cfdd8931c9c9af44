/*
 * Hides an object on enabling and leaves it to timers to show it and, where TotalTime is above 0,
 * to hide it again. Enabling and destruction both cancel the timers first, so there is one pair at
 * most.
 */
#include "render/effects/EffectDelay.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"

using VlkGame::D;
using VlkGame::TimerMod;

namespace SlgGame {

REGISTER(EffectDelay);

void EffectDelay::OnEnable() {
  // Being disabled doesn't stop the timers, so those of the last enabling may still be due and
  // would cut this one short.
  Cancel();
  if (DelayShowObj && transform()->IsChildOf(DelayShowObj->transform())) {
    // Showing it would enable this anew, and so on for ever.
    D::Error("[EffectDelay] {0} can't show {1} later, which it is a part of", Name(), DelayShowObj->Name());
  } else {
    if (DelayShowObj) DelayShowObj->SetActive(false);
    TimerMod::SetTimeout({this, &EffectDelay::Show}, DelayTime);
  }
  // Counts from the enabling, not from the showing: DelayTime 1 and TotalTime 3 leave the object
  // visible for 2 seconds.
  if (TotalTime > 0) TimerMod::SetTimeout({this, &EffectDelay::Hide}, TotalTime);
}

void EffectDelay::Show() {
  if (DelayShowObj) DelayShowObj->SetActive(true);
}

void EffectDelay::Hide() {
  if (DelayShowObj) DelayShowObj->SetActive(false);
  if (DestroyObj) host::Destroy(DelayShowObj);
}

void EffectDelay::Cancel() {
  TimerMod::RemoveTimeaction(Func<void>(this, &EffectDelay::Show));
  TimerMod::RemoveTimeaction(Func<void>(this, &EffectDelay::Hide));
}

void EffectDelay::Fields(host::FieldList& f) {
  f("DelayTime", DelayTime);
  f("TotalTime", TotalTime);
  f("DelayShowObj", DelayShowObj);
  f("DestroyObj", DestroyObj);
}

}  // namespace SlgGame
