#pragma once
// What moves in the town.
#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace SlgGame::Hotfix {

// Of the camera: it sways slowly about the town, and makes room for the server list.
class TownLife : public host::Component {
  DESCRIBE(TownLife, host::Component)

 public:
  bool atGate = false;  // it comes down to the guard

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  Ref<host::Transform> sails_;
  host::Vec3 place_{0};
  float time_ = 0, aside_ = 1, near_ = 0;
};

}  // namespace SlgGame::Hotfix
