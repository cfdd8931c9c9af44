#pragma once
#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace host {

// Lets the player swing the virtual camera of its object around what that follows.
class RigFreeLook : public Component {
  DESCRIBE(RigFreeLook, Component)

 public:
  // Where all of them get "Mouse X" and "Mouse Y" from; at first Input::GetAxis.
  static Func<float, std::string_view> GetInputAxis;

  Vec2 speed{1, 1};            // degrees for each unit of the axes
  Vec2 heightAngles{-10, 80};  // the least and the most

  void Fields(FieldList& f) override {
    f("speed", speed);
    f("heightAngles", heightAngles);
  }

 protected:
  unsigned Passes() const override { return kUpdate; }
  void Update() override;
};

}  // namespace host
