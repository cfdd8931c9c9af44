#pragma once
#include "worldmap/objects/kinds/alliance/shared/AllianceBuildingContent.h"

namespace SlgGame {

// Of a flag or a fortress: its land shows while it or another of its alliance is selected, and bars strangers' castles.
template <class MAPOBJ, class PROXY>
class TerritoryContent : public AllianceBuildingContent<MAPOBJ, PROXY> {
 public:
  host::Color RelationColor() const override;
  void GetColliderInfo(int& width, int& height) const override;
  using CommonContent::IsCollideWith;
  bool IsCollideWith(const host::Vec3& targetCenter, int targetWidth, int targetHeight) const override;
  // In its land, and in that of a city of the player's alliance, which it belongs to.
  bool IsInFlag(const host::Vec3& targetCenter) const;
  bool CheckInArea(const host::Vec3& pos, bool& isMyAlliance) const;

  // One that doesn't stand shows its land only where it is included: the player's alliance's, or another's.
  void RefreshFlagEffectRing(bool show, bool includeMyInvalid, bool includeArmyInvalid, bool selectedOne);
  void OnSelect(bool isSelect, bool isShowControlMenu) override;
  void OnAllianceFlagSelected(bool selected, int64_t allianceId) override;
  void OnOperationStateChanged() override;
  void ReleaseContent() override;

  // The part of a refresh that follows a battle: the fight, the marches on their way, the fading and the bar.
  void RefreshBattle(uint64_t mask);

 private:
  bool Covers(const host::Vec3& point) const;
  void Unmark();

  int64_t markedAlliance_ = 0;  // whose other land shows because this one is selected
  int64_t shownFor_ = 0;        // the alliance with whose land its own shows; it may have changed hands since
};

}  // namespace SlgGame
