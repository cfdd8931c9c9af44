/*
 * Starts effects through EffectMgr and, for a slot, keeps the handle by which the effect is
 * stopped, paused or resumed. While that handle is set Play does nothing, so Stop must come before
 * another effect.
 */
#include "worldmap/objects/display/parts/EffectSlot.h"

#include "host/objects/GameObject.h"
#include "render/effects/EffectMgr.h"

namespace SlgGame {

using Zarn::Effect::EffectMgr;

constexpr host::Quat kUnturned{1, 0, 0, 0};

// No handle is kept, so the slot's Stop cannot reach this effect.
void EffectSlot::PlayAt(const std::string& name, const host::Vec3& position, float lifeTime) {
  if (!name.empty()) EffectMgr::Inst().PlayEffect(name, nullptr, 0, {}, 0, position, kUnturned, 1, lifeTime);
}

void EffectSlot::Play(const std::string& name, host::GameObject* parent, float scale, float lifeTime) {
  if (handle_ || !parent || name.empty()) return;
  handle_ = EffectMgr::Inst().PlayEffectEx(name, parent->transform(), {}, 0, host::Vec3(0), kUnturned, scale, lifeTime);
}

void EffectSlot::Stop() {
  if (handle_) EffectMgr::Inst().StopEffect(std::exchange(handle_, nullptr));
}

void EffectSlot::Pause() {
  if (handle_) EffectMgr::Inst().PauseHideEffect(handle_);
}

void EffectSlot::Resume() {
  if (handle_) EffectMgr::Inst().ResumeShowEffect(handle_);
}

}  // namespace SlgGame
