#pragma once
#include <span>
#include <vector>

#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class MapObjectHead;
}

// The marches on their way to an object. They are counted only where the player or his alliance is concerned.
class MapObjBattleMarchInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool CanShowBoomEffect = true;  // once in each battle

  // Who is marching.
  void SynAllianceId(std::span<const int64_t> ids);
  void SynPlayerId(std::span<const int64_t> ids);
  bool IsCare() const;

  int32_t AtkCount() const { return IsCare() ? atkCount_ : 0; }
  void AtkCount(int32_t count) { atkCount_ = count; }
  int32_t DefCount() const { return IsCare() ? defCount_ : 0; }
  void DefCount(int32_t count) { defCount_ = count; }
  int32_t GoingAtkCount() const { return goingAtkCount_; }
  void GoingAtkCount(int32_t count) { Store(goingAtkCount_, count, Bit::GoingAtkCountChanged); }
  bool InBattle() const { return inBattle_; }
  void InBattle(bool inBattle) { Store(inBattle_, inBattle, Bit::MapBattleObjBattleStateChanged); }
  bool ExpandBattle() const { return expandBattle_; }
  void ExpandBattle(bool expanded) { Store(expandBattle_, expanded, Bit::MapBattleObjBattleStateChanged); }
  bool IsDirty() const { return told_ != std::pair(AtkCount(), DefCount()); }
  bool IsBattleStateDirty() const { return Pending(Bit::MapBattleObjBattleStateChanged); }

  // All that a record's head has for it, but GoingAtkCount.
  void LoadData(const Message::MapObjectHead& head);

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  int32_t atkCount_ = 0, defCount_ = 0, goingAtkCount_ = 0;
  std::pair<int32_t, int32_t> told_;  // the counts at the last refresh
  bool inBattle_ = false, expandBattle_ = false, inPlayerList_ = false;
  std::vector<int64_t> alliances_;
};

}  // namespace SlgGame
