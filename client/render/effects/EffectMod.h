#pragma once
#include <memory>

#include "host/base/Math.h"

namespace host {
class Transform;
}
namespace Utils {
class SafeHandler;
}

namespace SlgGame {

// Plays effects by their row of Model_Effect; for an unknown one nothing, and there is no handle. A size of 0 or less takes
// the row's, except where it says otherwise.
class EffectMod {
 public:
  using Handle = std::shared_ptr<Utils::SafeHandler>;
  using Vec3 = host::Vec3;
  using Quat = host::Quat;

  static EffectMod& Inst();
  static float GetLifeTime(int existTime) { return existTime < 1 ? float(existTime) : float(existTime) / 1000; }

  // These two never take the row's size.
  Handle PlayEffectHandler(int effectId, host::Transform* parent) { return PlayEffectHandler(effectId, parent, Vec3(0), 1); }
  Handle PlayEffectHandler(int effectId, host::Transform* parent, const Vec3& offset, float size);

  Handle PlayEffectHandler(int effectId, host::Transform* parent, const Vec3& offset, const Quat& rotation, float size);
  Handle PlayEffectHandler(int effectId, host::Transform* parent, float size) {
    return PlayEffectHandler(effectId, parent, Vec3(0), kUnturned, size);
  }
  Handle PlayEffectHandler(int effectId, const Vec3& position, float size) {
    return PlayEffectHandler(effectId, nullptr, position, kUnturned, size);
  }
  void PlayEffect(int effectId, const Vec3& position, float size) { PlayEffect(effectId, position, kUnturned, size); }
  void PlayEffect(int effectId, const Vec3& position, const Quat& rotation, float size);

  void UnPlayEffectHandler(const Handle& handle);
  void PauseHideEffect(const Handle& handle);
  void ResumeShowEffect(const Handle& handle);

 private:
  static constexpr Quat kUnturned{1, 0, 0, 0};
};

}  // namespace SlgGame
