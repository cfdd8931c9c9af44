#pragma once
// Shapes for developers, stated anew in every frame and seen by every camera that sees layer 0.
//
//   Gizmos::Drawing() += {this, &Tool::OnDrawGizmos};
//   void Tool::OnDrawGizmos() { Gizmos::WireSphere(target, 2, {1, 0, 0, 1}); }
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {

class GameObject;

class Gizmos {
 public:
  // After LateUpdate.
  static Action<>& Drawing();
  // The object that the developer looks at: some tools draw only for it.
  static Ref<GameObject>& Selected();

  // For the handlers of Drawing.
  static void Line(const Vec3& from, const Vec3& to, const Color& color = {});
  static void WireSphere(const Vec3& center, float radius, const Color& color = {});
  static void WireCube(const Vec3& center, const Vec3& size, const Color& color = {});
  static void Cube(const Vec3& center, const Vec3& size, const Color& color = {});
  // The picture of that name in the built-in folder "Gizmos", one unit high, turned to the main camera.
  static void Icon(const Vec3& center, const std::string& name);
};

}  // namespace host
