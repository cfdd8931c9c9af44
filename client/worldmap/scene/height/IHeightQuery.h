#pragma once
#include <span>
#include <string>

#include "host/base/Action.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

// How high the ground is. False where there is none.
class IHeightQuery {
 public:
  virtual ~IHeightQuery() = default;
  virtual bool GetHeight(Vec3& position) = 0;
  virtual bool GetHeight(float x, float z, float& y) = 0;
  virtual bool GetMaxHeight(std::span<const Vec3> points, float& maxHeight) = 0;
  virtual float GetHeight(float x, float z) = 0;
  virtual void Dispose() = 0;
};

// That of the world map, whose ground is flat.
class HeightQueryImpl_HeightArray : public IHeightQuery {
 public:
  // Calls back at once: with an empty text, or with what went wrong.
  void Initialize(const std::string& assetName, const Func<void, const std::string&>& complete);
  bool IsInitialized() const { return _initialized; }

  bool GetHeight(Vec3& position) override { return GetHeight(position.x, position.z, position.y); }
  bool GetHeight(float x, float z, float& y) override;
  bool GetMaxHeight(std::span<const Vec3> points, float& maxHeight) override;
  float GetHeight(float x, float z) override;
  void Dispose() override { _initialized = false; }

 private:
  bool _initialized = false;
};

}  // namespace Velkin::BigSceneFx
