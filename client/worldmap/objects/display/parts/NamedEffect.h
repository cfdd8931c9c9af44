#pragma once
#include <string>

namespace host {
class GameObject;
}

namespace SlgGame {

class CommonContentResProxyWithEffect;

// One of a proxy's effects, however often it is asked for. The proxy may hide all its effects meanwhile.
class NamedEffect {
 public:
  bool IsShown() const;
  // Nothing without a name or a target.
  void Show(CommonContentResProxyWithEffect& proxy, std::string_view name, host::GameObject* target, float scale = 1);
  void Hide(CommonContentResProxyWithEffect& proxy);

 private:
  int32_t handle_ = 0;
  std::string name_;
};

}  // namespace SlgGame
