#pragma once
#include "host/entities/System.h"

namespace Velkin::BigSceneFx {

// Close to the ground, reports when another node is under the centre of the screen.
class SCentralRaycast : public host::entities::System {
 public:
  static constexpr float RAY_LENGTH = 20, RAY_LENGTH_SQR = 400;

  host::entities::Entity LastHitEntity;

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Report(host::entities::Entity node, bool isHit) const;

  host::entities::Query _query;
};

}  // namespace Velkin::BigSceneFx
