#pragma once
#include <memory>
#include <string>

#include "host/base/Math.h"

namespace Utils {
class SafeHandler;
}
namespace host {
class GameObject;
}

namespace SlgGame {

// One effect below an object that plays until it is stopped, such as a fire.
class EffectSlot {
 public:
  static constexpr float kUntilStopped = -1;  // a life time; 0 is as long as its emitters take

  // Once, unturned and unscaled, at a place of the world.
  static void PlayAt(const std::string& name, const host::Vec3& position, float lifeTime = 0);

  explicit operator bool() const { return handle_ != nullptr; }
  // Nothing while it plays, and without a parent or a name. One with a life time still counts as playing until it is stopped.
  void Play(const std::string& name, host::GameObject* parent, float scale = 1, float lifeTime = 0);
  void Stop();
  void Pause();
  void Resume();

 private:
  std::shared_ptr<Utils::SafeHandler> handle_;
};

}  // namespace SlgGame
