/*
 * Joins a MapBounty to its display: the content owns a proxy for model, effects and widgets, and a
 * single model state that decides when they are used. The fight logic sits inside the proxy, and
 * the state calls its OnCreate and OnRelease. What must survive between refreshes is held in the
 * state's own flags.
 */
#pragma once
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/kinds/bounty/MapBounty.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"

namespace SlgGame {

// The armies know a bounty as a building, so that they can fight it.
class MapBountyContentFightLogic {
 public:
  explicit MapBountyContentFightLogic(CommonContent* content) : content_(*content) {}
  void OnCreate();
  void OnRelease();

 private:
  CommonContent& content_;
};

class MapBountyContentResProxy : public BattleResProxy<CommonContentResProxyWithLodAndEffect, MapBounty> {
 public:
  using BattleResProxy::BattleResProxy;
  // Base classes are constructed before this member, so _owner can be used in its initialiser.
  MapBountyContentFightLogic fightLogic{_owner};

  void OnRelease() override;
  void HideModel() override;
  void OnModelLoaded(int32_t handle) override;

  void PlayBountyOpenAnimation();
  void PlayBoxOpenEnd();
  void TellModelStands();

 protected:
  bool BountyIsMine() const override { return Obj()->BountyIsMy(); }

 private:
  EffectSlot effectHandler;  // the glitter of the open box
};

class MapBountyViewState_Model : public BattleViewState<BuildingContent<MapBounty, MapBountyContentResProxy>, MapBounty> {
 public:
  using Content = BuildingContent<MapBounty, MapBountyContentResProxy>;
  // Shared by all bounties, so the setting is looked up once rather than per object.
  static float BoxOpenTime;  // seconds; below 0 until it has been read

  void OnInit(Content* owner) override;
  void OnEnable(Content* owner) override;
  void OnDisable(Content* owner) override;
  // The counterpart of the OnCreate made on first entry; OnDisable alone doesn't unregister the
  // building.
  void OnRelease(Content* owner) override { owner->ResProxy->fightLogic.OnRelease(); }
  void OnRefresh(Content* owner, uint64_t mask) override;
  void OnSelect(Content* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(Content* owner, int64_t childObjId) override;
  void OnLodChanged(Content* owner, int32_t lod) override { owner->ResProxy->OnLodChanged(lod); }
  void OnViewLodChanged(Content* owner, int32_t viewLod) override;
  void OnLOD3UIToggle(Content* owner) override { owner->ResProxy->ShowOrHideLod3Icon(); }

 private:
  void RefreshDigging(Content& content);
  void EndDigging(Content& content);

  // Starts at 0, so the first bounty with a nonzero id counts as new.
  int64_t born_ = 0;  // whose birth the next speaks of
  // playBirthEffect is true once the effect has been spent, not while it is wanted;
  // inPlayOpenAnimation is true from the arming of the opening until the digging ends.
  bool playBirthEffect = false, inPlayOpenAnimation = false;
};

class MapBountyContent : public BuildingContent<MapBounty, MapBountyContentResProxy> {
 public:
  MapBountyContent() : BuildingContent(std::make_shared<MapBountyViewState_Model>()) {}

  bool EnableAllianceBuildCollider() const override { return false; }
  // Replaces the building rule that gives other players' objects the enemy colour, so a bounty has
  // the own colour whoever owns it.
  host::Color RelationColor() const override { return ResDef::OwnColor; }
};

using MapBountyViewFSM = MapBountyContent::FSM;

}  // namespace SlgGame
