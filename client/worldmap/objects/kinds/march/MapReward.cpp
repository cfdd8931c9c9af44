/*
 * Loads a bounty rescue march from the server's messages and creates and removes its node. The
 * data is nested, and each LoadData takes one layer and hands the next to another overload: map
 * object, bounty info, base info. The route comes last. Layers and fields that are absent are
 * skipped, so what was loaded before stays.
 */
#include "worldmap/objects/kinds/march/MapReward.h"

#include "host/base/Format.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/march/MapRewardContent.h"

namespace SlgGame {

// The relation component needs the player info, which is therefore added first.
MapReward::MapReward()
    : _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))),
      _rewardBasicesData(AddComponent<MapRewardBasicesComponent>()) {}

MapRewardContent* MapReward::Content() const { return dynamic_cast<MapRewardContent*>(baseContent); }

bool MapReward::LoadData(const Message::MapObject& msg) {
  MapSingle::LoadData(msg);
  auto* march = msg.March() ? msg.March()->ObjInfo() : nullptr;
  // A message without march data still counts as loaded, with what the base class took from it.
  if (!march) return true;
  if (auto* kind = march->MarchKind()) {
    _marchKind = kind->MarchKind();
    if (kind->BResuceMarchInfo()) LoadData(*kind->BResuceMarchInfo());
  }
  if (march->RouteInfo()) LoadData(*march->RouteInfo(), false);
  return true;
}

bool MapReward::LoadData(const Message::MarchBountyResuceInfoMsg& info) {
  if (info.BaseInfo()) LoadData(*info.BaseInfo());
  if (info.HasResuceState()) _rewardBasicesData->RewardState(info.ResuceState());
  return true;
}

bool MapReward::LoadData(const Message::MarchBaseInfoMsg& info) {
  MapSingle::LoadData(info);
  LoadOwner(info);
  if (info.HasStopStayTime()) _rewardBasicesData->StopStayTime(info.StopStayTime());
  return true;
}

void MapReward::OnRefreshEvent(uint64_t& mask) {
  MapSingle::OnRefreshEvent(mask);
  _relationData->OnRefreshEvent(mask);
  _rewardBasicesData->OnRefreshEvent(mask);
}

void MapReward::CreateNode() {
  // Only when CreateRouteNode reports success is there a node to force. The player's own is then
  // forced to show, unless its logic hides it.
  if (CreateRouteNode(Kind) && IsMy()) ForceVisible(LogicVisible());
}

void MapReward::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapSingle::RemoveNode(destroyed);
}

std::string MapReward::GetDebugString(bool isDetail) const {
  // RemainTime is in milliseconds here, as EndMill is.
  return host::Format("MapReward {0}，PlayerName={1}  PlayerId={2}, RemainTime={3},EndMill={4}",
                      MapSingle::GetDebugString(isDetail), _playerInfoData->PlayerName(), PlayerId(), RemainTime(), EndMillMS);
}

}  // namespace SlgGame
