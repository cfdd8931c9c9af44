/*
 * Takes records from a shared pool and empties each before giving it back, so the next taker
 * starts without commands.
 */
#include "worldmap/view/visuals/MapLodFSMParam.h"

#include "worldmap/scene/pools/ObjectPool.h"

namespace Velkin::BigSceneFx::View {

MapLodFSMParam* MapLodFSMParam::Get() { return ObjectPool<MapLodFSMParam>::Inst().CreateObject(); }

void MapLodFSMParam::Release(MapLodFSMParam* p) {
  p->Clear();
  ObjectPool<MapLodFSMParam>::Inst().Release(p);
}

}  // namespace Velkin::BigSceneFx::View
