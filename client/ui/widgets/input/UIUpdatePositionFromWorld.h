#pragma once
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace host {
class Canvas;
}

namespace VkGUI {

// Keeps a widget over a thing of the world that carries it:
//
//   castle          the widget stays over this one's place
//     root          is put back to 0 each frame, so that the screen doesn't move with the castle
//       canvas
//         widget    has this component
//
// With ManualUpdate it stays over the WorldPosition that somebody sets, and the root is left alone.
class UIUpdatePositionFromWorld : public host::Component {
  DESCRIBE(UIUpdatePositionFromWorld, host::Component)

 public:
  bool ManualUpdate = false;
  const host::Vec3& WorldPosition() const { return worldPosition_; }
  void WorldPosition(const host::Vec3& position) { worldPosition_ = position; }
  void Fields(host::FieldList& f) override { f("manualUpdate", ManualUpdate); }

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }  // behind the camera
  void Start() override;
  void LateUpdate() override;

 private:
  host::Vec3 worldPosition_{0};
  Ref<host::Transform> root_;  // holds the canvas
  Ref<host::Canvas> canvas_;
  bool seen_ = false;
};

}  // namespace VkGUI
