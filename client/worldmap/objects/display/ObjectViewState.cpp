/*
 * Holds what the view states need from the map, the log and the click hook, so that the header
 * with their template need not include those.
 */
#include "worldmap/objects/display/ObjectViewState.h"

#include "engine/core/D.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/ObjectContentBase.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {

void ViewStateBase::ReportFailedRelease() { VlkGame::D::Error("[ObjectViewFSM:::OnRelease] Error! {0}", host::ExceptionText()); }

int32_t ViewStateBase::MapLod() { return MapModMain::Inst().MapLod; }
float ViewStateBase::ViewDist() { return MapModMain::Inst().ViewDist; }
void ViewStateBase::ReportClick(ObjectContent* owner) { MapMainFix::OnClick(owner->Data(), owner); }

}  // namespace SlgGame
