/*
 * Defines the slots for map data, the map toggle and scene resources; the toggle is set, read and
 * announced through three separate slots.
 */
#include "facade/World.h"

namespace SlgGame::Facade {

Action<int64_t> World::OnMapObjDataBatchAllRecved;
Action<int32_t> World::OnLOD3MapToggleChanged, World::SetLOD3MapToggleType;
Func<int32_t> World::GetLOD3MapToggleType;

Func<GameObjectRes*> BigScene::BigSceneOuterResObj;
Func<host::Material*> BigScene::GetBigSceneWaterMaterial;

Action<int32_t, const std::string&, int32_t> CrossServer::OnCrossServerOrSceneStateChg;

}  // namespace SlgGame::Facade
