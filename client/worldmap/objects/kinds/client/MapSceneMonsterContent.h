/*
 * Ties a scene monster on the world map to what is drawn of it. The content holds a resource proxy
 * and a view state machine, and the model state turns the machine's calls (enable, refresh, skill,
 * hurt) into calls on that proxy. The proxy in turn passes hiding and release on to its fight
 * logic, which reaches the monster back through the content pointer. A model is shown before its
 * first refresh, and the fight logic is released before the rest of the proxy.
 */
#pragma once
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"

namespace SlgGame {

class MapSceneMonsterContent;

class MapSceneMonsterContentFightLogic : public MapObjContentFightLogicBase<MapSceneMonster> {
 public:
  explicit MapSceneMonsterContentFightLogic(MapSceneMonsterContent* content) : _content(content) {}
  MapSceneMonster* OBJ() const override;
  CommonContentResProxy* ResProxyBase() const override;

 private:
  // Points back to the content whose proxy holds this logic; OBJ and ResProxyBase take no
  // argument, so this is their way to the monster and its proxy.
  MapSceneMonsterContent* _content;
};

class MapSceneMonsterContentResProxy : public BattleResProxy<CommonContentResProxyWithEffect, MapSceneMonster> {
 public:
  explicit MapSceneMonsterContentResProxy(MapSceneMonsterContent* content);
  // Held by value, so it lives exactly as long as the proxy and needs no null check.
  MapSceneMonsterContentFightLogic fightLogic;

  void ShowModel() override;
  // Tells the fight logic alone and does not call the base, so what the base would hide stays;
  // HideAllModel is the call that does both.
  void HideModel() override { fightLogic.OnHide(); }
  void HideAllModel() {
    BattleResProxy::HideModel();
    fightLogic.OnHide();
  }
  void ShowOrHideLod3Icon() {}
  // The fight logic goes first, while the base's resources are still there for it to let go of.
  void OnRelease() override {
    fightLogic.OnRelease();
    BattleResProxy::OnRelease();
  }
};

using MapSceneMonsterViewFSM = ObjectViewFSM<MapSceneMonsterContent, MapSceneMonster>;

class MapSceneMonsterContent : public CommonObjectContent<MapSceneMonster> {
 public:
  MapSceneMonsterContent();
  MapSceneMonsterContentResProxy* ResProxy;
  MapSceneMonsterViewFSM* ViewFSM;

  // A content without an object answers no, so this can be asked before one is bound or after it
  // is gone.
  bool EnableMoveCityCollider() const override { return OBJ && OBJ->CareMoveCityCollider; }
  bool EnableAllianceBuildCollider() const override { return OBJ && OBJ->CareAllianceBuildCollider; }
  void OnOperationStateChanged() override;
};

class MapSceneMonsterViewState_Model : public ObjectViewState<MapSceneMonsterContent, MapSceneMonster> {
 public:
  using Owner = MapSceneMonsterContent;

  // Shows the model first and then refreshes with all flags, so that a monster coming into view
  // gets its whole state and not just the next change.
  void OnEnable(Owner* owner) override {
    owner->ResProxy->ShowModel();
    OnRefresh(owner, DataRefreshedBitFlag::All);
  }
  void OnDisable(Owner* owner) override { owner->ResProxy->HideModel(); }
  void OnRefresh(Owner* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  // Takes the same path as a plain refresh, as the state has no separate step for the 3D widgets.
  void OnRefresh3DUI(Owner* owner, uint64_t mask) override { OnRefresh(owner, mask); }
  void OnSelect(Owner* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(Owner* owner, int64_t childObjId) override;
  void OnSkill(Owner* owner, int32_t skillId, int32_t unitId, int64_t targetArmyId, const Ids& targetArmyIds) override {
    owner->ResProxy->OnPlaySkill(skillId, unitId, targetArmyId, targetArmyIds);
  }
  // The unit id is not used: the hurt is shown on the monster as a whole. The object is
  // dereferenced unchecked, so the owner must still have one.
  void OnPlaySkillHurt(Owner* owner, int32_t, int32_t buffId, int32_t hurt, int32_t frequency) override {
    BattleReactions::SkillHurt(*owner->OBJ, buffId, hurt, frequency);
  }
};

}  // namespace SlgGame
