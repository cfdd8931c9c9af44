#pragma once
#include "host/base/Type.h"

namespace Velkin {

// A part of the engine that the root drives. It says itself when it is ready.
class EngineModule {
  DESCRIBE_AS("Velkin.EngineModule", EngineModule)

 public:
  virtual ~EngineModule() = default;
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void FixedUpdate() {}
  virtual void OnDestroy() {}
  bool Initialized() const { return initialized; }

 protected:
  virtual void OnInitialize() = 0;
  bool initialized = false;

 private:
  friend class VlkRoot;
};

}  // namespace Velkin
