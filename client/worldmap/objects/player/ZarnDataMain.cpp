/*
 * Passes each call of the map's life on to three stores, in the order in which Start lists them.
 * Before Start the list is empty, and the other calls do nothing.
 */
#include "worldmap/objects/player/ZarnDataMain.h"

#include "worldmap/objects/marks/MapAssistData.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"

namespace SlgGame {

ZarnDataMain& ZarnDataMain::Inst() {
  static auto* inst = new ZarnDataMain;
  return *inst;
}

void ZarnDataMain::Start() {
  // PlayerBaseDataMain comes ahead of PlayerMarchData, which compares the records it replays on
  // entering with that store's server id.
  _allDataObjList = {&PlayerBaseDataMain::Inst(), &PlayerMarchData::Inst(), &MapAssistData::Inst()};
  for (auto* store : _allDataObjList) store->Init();
}

void ZarnDataMain::Dispose() {
  for (auto* store : _allDataObjList) store->Dispose();
}

void ZarnDataMain::Clear(int clearMode) {
  for (auto* store : _allDataObjList) store->Clear(clearMode);
}

void ZarnDataMain::OnEnterBigScene() {
  for (auto* store : _allDataObjList) store->OnEnterBigScene();
}

void ZarnDataMain::OnExitBigScene() {
  for (auto* store : _allDataObjList) store->OnExitBigScene();
}

}  // namespace SlgGame
