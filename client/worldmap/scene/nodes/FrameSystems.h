#pragma once
#include "host/entities/System.h"

namespace Velkin::BigSceneFx {

// Gives new chunks the clocks by which they are culled and moved.
class SFrameBegin : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  host::entities::Query moving_, nodes_, marchLines_;
};

// Writes CViewport from what the scene knows of this frame.
class SViewportRefresh : public host::entities::System {
 protected:
  void OnCreate() override;
  void OnUpdate() override;
};

}  // namespace Velkin::BigSceneFx
