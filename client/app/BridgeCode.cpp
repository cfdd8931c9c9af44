/*
 * Registers the game object manager of the map's view with the engine's module manager.
 */
#include "app/BridgeCode.h"

#include "engine/core/ModuleMgr.h"
#include "worldmap/view/visuals/IGameObjMgr.h"

void BridgeCode::AddAOTInternalModule() { VlkGame::ModuleMgr::Inst().AddModule(&Velkin::BigSceneFx::View::IGameObjMgr::Inst()); }
