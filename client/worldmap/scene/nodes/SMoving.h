#pragma once
#include "host/entities/System.h"

namespace Velkin::BigSceneFx {

// Moves nodes along their paths, a few times a second: enough for culling, since what is drawn moves by itself.
class SMoving : public host::entities::System {
 public:
  static constexpr float UpdateMovingInterval = 0.2f;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query moving_;
  host::entities::CommandBuffer arrivals_;
};

}  // namespace Velkin::BigSceneFx
