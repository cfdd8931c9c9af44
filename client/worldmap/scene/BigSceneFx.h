#pragma once
#include "engine/core/EngineModule.h"
#include "engine/core/VlkRoot.h"

namespace Velkin::BigSceneFx {

class IHeightQuery {
 public:
  virtual ~IHeightQuery() = default;
  // The ground at this place in the world.
  virtual bool GetHeight(float x, float z, float& y) = 0;
};

// The world map that is shown.
class Scene {
 public:
  IHeightQuery* HeightInterface = nullptr;
};

// The engine's module for the world map.
class BigSceneFx : public EngineModule {
  DESCRIBE_AS("Velkin.BigSceneFx.BigSceneFx", BigSceneFx, EngineModule)

 public:
  Scene* Active = nullptr;  // none while no map is loaded

 protected:
  void OnInitialize() override { initialized = true; }
};

inline BigSceneFx* GetBigSceneFx(VlkRoot* root) { return root ? root->GetComponent<BigSceneFx>() : nullptr; }

}  // namespace Velkin::BigSceneFx
