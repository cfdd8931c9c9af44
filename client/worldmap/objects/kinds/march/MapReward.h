/*
 * Holds the state of a march to a bounty's rescue and tells its progress. While it waits at the
 * bounty, progress and remaining time are those of the wait; otherwise the base class gives those
 * of the march.
 */
#pragma once
#include "worldmap/objects/components/moving/MapRewardBasicesComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

class MapRewardContent;

// The march to a bounty's rescue. Only the hot-update half makes one.
class MapReward : public MapSingle {
 public:
  using enum EObjectViewStateType;
  static constexpr KindInfo Kind = RouteKind(eMapObjType::Reward, MapConst::ClickType_OtherScout, {Null, Model, Icon, Icon});

  MapReward();
  MapRewardContent* Content() const;
  // The state is kept as a plain number and cast unchecked, so a value outside the enum comes
  // through as it is.
  Message::DBountyRescueMarchState BountyRescueMarchState() const {
    return Message::DBountyRescueMarchState(_rewardBasicesData->RewardState());
  }
  Message::DBountyResuceType BountyResuceType() const { return Message::DBountyResuceType(_rewardBasicesData->RewardType()); }
  int64_t StopStayTime() const { return _rewardBasicesData->StopStayTime(); }
  int32_t RemainTime() const { return MillisLeft(); }
  float Progress() const override { return Rescues() ? WaitProgress() : MapSingle::Progress(); }
  // Milliseconds become seconds: 4500 left gives 4.5.
  float ProgressReachTime() const override { return Rescues() ? float(RemainTime()) * 0.001f : MapSingle::ProgressReachTime(); }

  eMapObjType ObjType() const override { return Kind.type; }
  using MapSingle::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  bool LoadData(const Message::MarchBountyResuceInfoMsg& info);
  bool LoadData(const Message::MarchBaseInfoMsg& info) override;
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;
  std::string GetDebugString(bool isDetail) const override;

 private:
  // Both must hold, the waiting state and the rescue purpose; a rescue that is still on its way
  // counts as an ordinary march.
  bool Rescues() const { return IsStateAndMarchType(MapObjConst::MSB_Waiting, MapObjConst::MOT_BOUNTY_RESCUE); }

  // Declared before the relation component, which the constructor builds from it.
  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjRelationComponent* const _relationData;
  MapRewardBasicesComponent* const _rewardBasicesData;
};

}  // namespace SlgGame
