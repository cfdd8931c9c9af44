#pragma once
#include <functional>

#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace VkGUI {
class TweenPosition;
}
namespace host {
class GameObject;
class Material;
}  // namespace host

namespace SlgGame {

class MapModelSetting;

// Sinks a building and makes it transparent, so that the armies on its ground can be seen.
class BattleTransparency {
 public:
  // `subRenderer`: the model's second renderer fades too.
  explicit BattleTransparency(float depth, bool subRenderer = false) : depth_(depth), subRenderer_(subRenderer) {}

  bool IsOn() const { return modelInTransparent; }
  void Begin(host::GameObject& root, MapModelSetting& setting);
  // `paint` gives the model other materials, or colours.
  void Repaint(const std::function<void()>& paint);
  void Revert();
  // It rises at another place.
  void RevertAt(const host::Vec3& position);
  // The building has been put there: what sinks or rises goes on at that place.
  void MoveTo(const host::Vec3& position);
  // The model is left as it came, and the root where it is.
  void Release();

 private:
  struct Surface {
    Ref<host::Material> original, transparent;
  };
  void ShowSurfaces(bool transparent);
  void SwapMaterials(bool transparent);
  void DropCopies();
  void Slide(const host::Vec3& to);

  const float depth_;
  const bool subRenderer_;
  bool modelInTransparent = false;
  Ref<host::GameObject> root_;
  Ref<MapModelSetting> setting_;
  Surface surfaces_[2];
  host::Vec3 oriPoistion{0};
  Ref<VkGUI::TweenPosition> tweenPosition;
};

}  // namespace SlgGame
