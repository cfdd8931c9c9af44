#pragma once
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"
#include "worldmap/objects/kinds/monster/MapMonster.h"

namespace SlgGame {

// Turns what the server says of a monster into commands for its army.
class MapMonsterContentFightLogic : public MapObjContentFightLogicBase<MapMonster> {
 public:
  explicit MapMonsterContentFightLogic(MapMonsterContent* content) : _content(content) {}
  MapMonster* OBJ() const override;
  CommonContentResProxy* ResProxyBase() const override;

  void OnRefresh(uint64_t mask) override;
  // Its answer in a fight that only this client shows. With `resetFlag` it stops watching the march two seconds later.
  void PlayMarchSkill(bool resetFlag);
  void ResetInFakeWatchMecha() { OBJ()->StopWatchingMecha(); }

 private:
  void OnBattleState();
  void OnStatus(bool full);
  void PlayFakeBattleAnim(bool careLod);

  MapMonsterContent* const _content;
};

class MapMonsterContentResProxy : public BattleResProxy<CommonContentResProxyWithEffect, MapMonster> {
 public:
  static constexpr int32_t LineCount = 5;
  static constexpr float LineDistance = 50;
  static const std::string GoingMarchEffectRes;

  explicit MapMonsterContentResProxy(MapMonsterContent* content);
  MapMonsterContentFightLogic fightLogic;
  int32_t GoingMarchEffectHandle = 0;

  void OnRelease() override;
  // Shows its army or hides it, as it is due now.
  void ShowMonsterModel();
  // From beyond view level 2 no army shows, nor while a battle's own armies stand in its place.
  bool ShowsArmy() const;
  void HideMonsterModel() { BaseHide(); }
  void BaseShow();
  void BaseHide() { fightLogic.OnHide(); }
  // The widgets that name a monster of its type.
  void ShowName(bool show);

  // Over a city boss that marches are sent against.
  void RefreshGoingAtkEffect();
  void ShowGoingAtkEffect(bool show) { VF::SetVisible(GoingMarchEffectHandle, show); }
  // Lines that run to a world boss from all sides.
  void RefreshWorldBossLine();
  void ReleaseWorldBossLine();  // hides them
  void DestoryWorldBossLine();

 protected:
  bool HasBoxCollider() const override;
  bool BountyIsMine() const override { return Obj()->BountyIsMy(); }

 private:
  std::array<int32_t, LineCount> _lineHandleArray{};
};

using MapMonsterViewFSM = ObjectViewFSM<MapMonsterContent, MapMonster>;

class MapMonsterContent : public CommonObjectContent<MapMonster> {
 public:
  MapMonsterContent();
  MapMonsterContentResProxy* ResProxy;
  MapMonsterViewFSM* ViewFSM;

  void InitContent() override;
  void ShowOrRefreshContent(bool isRefresh, uint64_t mask) override;
};

}  // namespace SlgGame
