#pragma once
// The rings and plates that buildings show around themselves, made when the first is asked for. DynamicResMod keeps them, and
// their materials by name.
#include <string>

#include "host/base/Math.h"
#include "worldmap/objects/MapComponent.h"

namespace host {
class GameObject;
class Material;
}  // namespace host

namespace SlgGame {

enum class eColliderRingColor : int32_t { White, Green, Red };

class ResUtilsMain : public MapComponent {
 public:
  static ResUtilsMain& Inst();
  // Begins the name of the material in that colour, before "CityMat" or "RoyalCityMat".
  static std::string ColorKey(const host::Color& color);

  void Start() override { _disposed = false; }
  void Dispose() override;
  void Clear(int clearMode) override;

  // Inactive. None after Dispose, and where the material is missing.
  host::GameObject* GetBuildingColliderRing();
  host::GameObject* GetFlagArea();
  host::GameObject* GetRoyalFlagArea();
  void ReleaseBuildingColliderRing(host::GameObject* ring);
  void ReleaseFlagArea(host::GameObject* area);
  void ReleaseRoyalFlagArea(host::GameObject* area);

  // Of an alliance's land: several may show theirs at once. None before the first GetFlagArea.
  host::Material* FlagAreaMaterial(const host::Color& color);
  void SeBuildingColliderRingColor(host::GameObject* ring, eColliderRingColor color);
  void SeBuildingAreaColliderColor(host::GameObject* area, eColliderRingColor color);

 private:
  bool _disposed = false, _isInitCastleColliderRes = false, _isInitFlagAreaRes = false, _isInitRoyalFlagAreaRes = false;
};

}  // namespace SlgGame
