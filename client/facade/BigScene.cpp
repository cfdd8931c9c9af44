/*
 * Holds the world map's slots: questions about the current view, news when it changes, and the way
 * into and out of the home scene. A listener can wait for a change event and need not ask in each
 * frame.
 */
#include "facade/BigScene.h"

// The operations that ask the map are in worldmap/scene/BigSceneFx.cpp.
namespace Velkin::BigSceneFx::Facade {

Action<> Common::OnBigSceneLoaded, Common::OnBigSceneUnload, Common::OnSceneQualityRefreshd;
Action<int32_t, int64_t, bool> Common::OnCentralRaycastHit;

Func<host::Vec3> Common::GetViewPos, Common::GetTargetViewPos, Common::GetScreenCenterGroundPos;
Func<float> Common::GetViewDist;
// Map and view have separate levels of detail, each with its own change event below.
Func<int32_t> Common::CurrentMapLod, Common::CurrentViewLod;

Action<const host::Vec3&> Common::OnViewPosChanged, Common::OnViewPosChangedEnd;
Action<float> Common::OnViewDistChanged;
Action<int32_t> Common::OnMapLodChangd, Common::OnViewLodChanged;

Action<> Common::OnBigMapAmbientProfilesRevert, Common::OnTimeOfDayChanged;

Action<bool> Common::EnterHomeScene;
Action<> Common::ExitHomeScene;
// Unlike ExitHomeScene it carries a callback, for work that must wait until the player is outside.
Action<Func<void>> Common::ExitHomeSceneEx;
Action<int32_t> Common::OnHomeFogStepChanged;
Func<int32_t> Common::GetHomeFogStep, Common::GetPlayerRace;
Func<host::Color> Common::GetPlayerColor;

}  // namespace Velkin::BigSceneFx::Facade
