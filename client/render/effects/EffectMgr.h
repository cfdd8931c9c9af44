#pragma once
#include "engine/core/VlkModule.h"
#include "render/effects/EffectObject.h"

namespace Zarn::Effect {

// Plays effects by the name of their template, and frees them when they are over. What loops goes on until its handle is
// stopped, whoever holds that; without one it ends at once. A handle does nothing once its effect is over.
class EffectMgr : public VlkGame::VlkModule {
 public:
  using Handle = std::shared_ptr<Utils::SafeHandler>;

  static EffectMgr& Inst();

  // The place is that below the parent, or in the world. A layer or order of 0 leaves the template's. See EffectObject::lifeTime.
  EffectObject* PlayEffect(const std::string& name, host::Transform* parent, int layer, EffectObject::Loaded loadEndCallBack,
                           int sortingOrder, const host::Vec3& position, const host::Quat& rotation, float scale, float lifeTime);
  Handle PlayEffectEx(const std::string& name, host::Transform* parent, EffectObject::Loaded loadEndCallBack, int sortingOrder,
                      const host::Vec3& position, const host::Quat& rotation, float scale, float lifeTime);
  // Wherever the pool left it.
  Handle PlayEffectEx(const std::string& name, float lifeTime);

  void StopEffect(const Handle& handle);
  // Its time goes on.
  void PauseHideEffect(const Handle& handle);
  void ResumeShowEffect(const Handle& handle);

  size_t PlayingCount() const { return mAllEffects.size(); }

  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  EffectObject* _CreateEffect(const std::string& name, host::Transform* parent, float lifeTime);
  void _FreeEffect(EffectObject* effect);

  std::vector<EffectObject*> mAllEffects;
};

}  // namespace Zarn::Effect
