/*
 * Takes effects from the pool, starts them and gives them back when they finish or are stopped.
 * Each play enters mAllEffects in _CreateEffect and leaves it in _FreeEffect, and carries its own
 * index there, so that leaving needs no search. Update must run regularly, as it moves the
 * effects' time on and finds those that are over.
 */
#include "render/effects/EffectMgr.h"

#include "engine/core/D.h"

using host::Quat;
using host::Transform;
using host::Vec3;
using Utils::SafeHandler;

namespace Zarn::Effect {
namespace {

using Pool = ResourcePool<EffectObject>;

EffectObject* EffectOf(const EffectMgr::Handle& handle) { return handle ? handle->Object<EffectObject>() : nullptr; }

}  // namespace

EffectMgr& EffectMgr::Inst() {
  static auto* inst = new EffectMgr;
  return *inst;
}

EffectObject* EffectMgr::PlayEffect(const std::string& name, Transform* parent, int layer, EffectObject::Loaded loadEndCallBack,
                                    int sortingOrder, const Vec3& position, const Quat& rotation, float scale, float lifeTime) {
  // Made below the disabled root, so that nothing in a pooled instance wakes before it has its
  // layer and place. Place then moves it to where it is seen.
  EffectObject* effect = _CreateEffect(name, PoolRoot::RootDisabled(), lifeTime);
  if (layer > 0) effect->layer(layer);
  effect->Place(parent ? *parent : *PoolRoot::RootEnabled(), position, rotation, scale);
  effect->SortingOrder = sortingOrder;
  effect->Active(true);
  effect->Play(std::move(loadEndCallBack));
  return effect;
}

auto EffectMgr::PlayEffectEx(const std::string& name, Transform* parent, EffectObject::Loaded loadEndCallBack, int sortingOrder,
                             const Vec3& position, const Quat& rotation, float scale, float lifeTime) -> Handle {
  return SafeHandler::GetHandler(
      PlayEffect(name, parent, 0, std::move(loadEndCallBack), sortingOrder, position, rotation, scale, lifeTime));
}

auto EffectMgr::PlayEffectEx(const std::string& name, float lifeTime) -> Handle {
  EffectObject* effect = _CreateEffect(name, nullptr, lifeTime);
  effect->Active(true);
  effect->Play();
  return SafeHandler::GetHandler(effect);
}

void EffectMgr::StopEffect(const Handle& handle) {
  if (EffectObject* effect = EffectOf(handle)) _FreeEffect(effect);
}

void EffectMgr::PauseHideEffect(const Handle& handle) {
  if (EffectObject* effect = EffectOf(handle)) effect->Active(false);
}

void EffectMgr::ResumeShowEffect(const Handle& handle) {
  if (EffectObject* effect = EffectOf(handle)) effect->Active(true);
}

void EffectMgr::Update() {
  // The index stays after a removal, as the last effect has moved into that slot and is still to
  // be looked at.
  for (size_t i = 0; i < mAllEffects.size();) {
    EffectObject* effect = mAllEffects[i];
    // Time runs during loading, too: an effect whose lifeTime passes before it has loaded ends
    // unseen. Otherwise Play starts the count again at 0.
    effect->Update();
    if (effect->IsFinished()) _FreeEffect(effect);
    else ++i;
  }
}

void EffectMgr::Dispose() {
  while (!mAllEffects.empty()) _FreeEffect(mAllEffects.back());
  Pool::FreeAll();
}

EffectObject* EffectMgr::_CreateEffect(const std::string& name, Transform* parent, float lifeTime) {
  // This is just reported. The effect is still made, so callers needn't expect null, and the next
  // Update frees it as lost.
  if (name.empty()) VlkGame::D::Error("[EffectMgr] an effect without a name can't be played");
  EffectObject* effect = Pool::Alloc(name, parent);
  effect->lifeTime = lifeTime;
  effect->listed_ = mAllEffects.size();
  return mAllEffects.emplace_back(effect);
}

void EffectMgr::_FreeEffect(EffectObject* effect) {
  // The last one takes the freed slot: of four, freeing index 1 moves index 3 there. This comes
  // before Reset, because hiding may run code that stops other effects and changes the list.
  mAllEffects.back()->listed_ = effect->listed_;
  mAllEffects[effect->listed_] = mAllEffects.back();
  mAllEffects.pop_back();
  if (effect->handler()) effect->handler()->Dispose();  // first: what it hides may stop it, too
  effect->Reset();
  Pool::Free(effect->Name(), effect);
}

}  // namespace Zarn::Effect
