#pragma once
#include <span>

#include "host/base/Math.h"

// What it takes to place one head widget.
struct SceneUICalculationData {
  bool UIBasesSmooth = false;  // for the module, like UICanScales and UseY
  host::Vec3 UIWorldPositions{0}, UIFollowOffset{0};
  bool UICanScales = false;
  // It scales with the camera's height above BaseYs: evenly between the two distances, or without them as InitDistances
  // to that height.
  float MinDistances = 0, MaxDistances = 0, InitDistances = 0, BaseYs = 0;
  bool UseY = false;
  float MinScales = 0, MaxScales = 0;
  bool AutoCloses = false;  // at either limit it vanishes
  // With ChangeRadiusOffsets these count instead: offset and scale go with the view distance.
  float MaxDises = 0, MinDises = 0, MaxOffsetYs = 0, MinOffsetYs = 0, Radiuses = 0, MaxScaleSizes = 0, MinScaleSizes = 0;
  float OffsetXs = 0, OffsetZs = 0;
  bool ChangeRadiusOffsets = false;
  host::Vec3 FollowForward{0};
};
static_assert(sizeof(SceneUICalculationData) == 116);

// Works out where head widgets stand before the screens' camera, and how large they are. The arrays are the caller's.
struct UI3DRefreshJob {
  host::Mat4 WorldToViewMatrix{1};  // to the world camera's clip space
  float PixelWidth = 0, PixelHeight = 0;
  host::Mat4 UICamToWorldMatrix{1}, UICamProjInverseMatrix{1};
  float UIPixelWidth = 0, UIPixelHeight = 0;
  float CamPosY = 0, ViewDist = 0;
  bool InHomeState = false;  // for the module
  std::span<const SceneUICalculationData> CalculationDatas;
  std::span<host::Vec3> TargetPoses, TargetScales;

  // All records, on the job pool where they are enough to pay for waking it. Throws where the outputs are too short.
  void Run() const;
  void Execute(int index) const;

  float CaclOffsetAndScale(const SceneUICalculationData& data, host::Vec3& offset) const;
  float CaclUIScales(const SceneUICalculationData& data) const;
  host::Vec3 WorldToScreenPoint(const host::Vec3& world) const;
  host::Vec3 ScreenPointToWorldPointInRectangle(const host::Vec3& screen) const;
};
