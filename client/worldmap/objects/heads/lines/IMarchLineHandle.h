#pragma once
#include <span>
#include <string>

#include "host/base/Math.h"

namespace SlgGame {

// A line on the map. Points, width, colour and name can be set while its template loads; the rest counts only afterwards.
class IMarchLineHandle {
 public:
  using Vec3 = host::Vec3;
  virtual ~IMarchLineHandle() = default;

  static constexpr float kHeightOffset = 0.1f;

  std::string ResName;
  bool UpdateHeight = true;  // its points lie on the ground
  float HeightOffset = kHeightOffset;
  bool GenerateHeightPoint = true;  // and it gets more wherever the ground rises or falls

  virtual void UpdateStartPos(Vec3 pos, bool updateHeight) {}
  virtual void UpdateEndPos(Vec3 pos, bool updateHeight) {}
  virtual void SetPositions(const Vec3& start, const Vec3& end) {}
  virtual void SetPositions(std::span<const Vec3> points) {}
  virtual void SetTextureScale(float scale, bool clamp) {}
  virtual void SetWidth(float width) {}
  virtual void SetColor(const host::Color& clr) {}
  virtual void Release() {}  // to the pool
  virtual void Destroy() {}
  virtual void SetActive(bool active) {}
  virtual void SetName(const std::string& name) {}
  virtual void SetUSpeed(float uSpeed) {}  // at which its texture runs along it
};

}  // namespace SlgGame
