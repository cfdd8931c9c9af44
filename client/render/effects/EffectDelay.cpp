#include "render/effects/EffectDelay.h"

#include "engine/core/TimerMod.h"

using VlkGame::TimerMod;

namespace SlgGame {

REGISTER(EffectDelay);

void EffectDelay::OnEnable() {
  if (DelayShowObj) DelayShowObj->SetActive(false);
  Cancel();
  TimerMod::SetTimeout({this, &EffectDelay::Show}, DelayTime);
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
