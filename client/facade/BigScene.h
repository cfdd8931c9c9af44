#pragma once
#include <cstdint>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace Velkin::BigSceneFx::Facade {

// What the world map tells the rest of the game, and asks of it.
struct Common {
  static Action<> OnBigSceneLoaded, OnBigSceneUnload;
  static Action<> OnSceneQualityRefreshd;
  static Action<int32_t, int64_t, bool> OnCentralRaycastHit;  // layer, object, whether it is under the screen's centre now

  // The view of this frame. Empty until a map was loaded.
  static Func<host::Vec3> GetViewPos, GetTargetViewPos, GetScreenCenterGroundPos;
  static Func<float> GetViewDist;
  static Func<int32_t> CurrentMapLod, CurrentViewLod;

  static Action<const host::Vec3&> OnViewPosChanged, OnViewPosChangedEnd;
  static Action<float> OnViewDistChanged;
  static Action<int32_t> OnMapLodChangd, OnViewLodChanged;

  static Action<> OnBigMapAmbientProfilesRevert, OnTimeOfDayChanged;

  static Action<bool> EnterHomeScene;  // for the first time
  static Action<> ExitHomeScene;
  static Action<Func<void>> ExitHomeSceneEx;  // what to do once outside
  static Action<int32_t> OnHomeFogStepChanged;
  static Func<int32_t> GetHomeFogStep;  // below 0: no fog
  static Func<int32_t> GetPlayerRace;   // from 1
  static Func<host::Color> GetPlayerColor;

  // The ground of the loaded map; false without one, and y stays.
  static bool GetHeight(float x, float z, float& y);
  // Puts it on the flat ground, with or without a map.
  static void GetHeight(host::Vec3& position) { position.y = 105; }
  static bool IsMovingToTarget();
};

}  // namespace Velkin::BigSceneFx::Facade
