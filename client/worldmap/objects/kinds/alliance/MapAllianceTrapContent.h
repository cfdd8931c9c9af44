/*
 * Ties an alliance trap's map object to its display. The content holds a resource proxy and a view
 * state machine, and the proxy carries the fight logic as a member. Events reach the view state,
 * which declares no fields of its own and works through the owner's ResProxy, so one trap's
 * display data stays with its content and proxy.
 */
#pragma once
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"
#include "worldmap/objects/kinds/alliance/MapAllianceTrap.h"

namespace SlgGame {

using MapAllianceTrapViewFSM = ObjectViewFSM<MapAllianceTrapContent, MapAllianceTrap>;

class MapAllianceTrapContentFightLogic : public MapObjContentFightLogicBase<MapAllianceTrap> {
 public:
  explicit MapAllianceTrapContentFightLogic(MapAllianceTrapContent* content) : _content(content) {}

  MapAllianceTrap* OBJ() const override;
  CommonContentResProxy* ResProxyBase() const override;
  void OnRefresh(uint64_t mask) override;
  void PlaySwitchAni();

 private:
  // Set once and never reseated; the object is looked up through it on each call, so the content
  // has to outlive this logic.
  MapAllianceTrapContent* const _content;
};

class MapAllianceTrapContentResProxy : public CommonContentResProxyWithEffect {
 public:
  explicit MapAllianceTrapContentResProxy(MapAllianceTrapContent* content);
  MapAllianceTrapContentFightLogic fightLogic;

  void OnRelease() override;
  // The model or the army, whichever its state has.
  void ShowModel() override;
  void HideModel() override;
  // Needs no more than HideModel, which already hides the plain model and the army alike.
  void HideAllModel() { HideModel(); }
  void OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const std::vector<int64_t>& targetArmyIds);

 private:
  MapAllianceTrap* Trap() const;  // none while it is unbound, or has no row
  // Pass only what Trap() returned, since the config row is dereferenced without another check.
  void ShowArmy(MapAllianceTrap& trap);
};

class MapAllianceTrapContent : public CommonObjectContent<MapAllianceTrap> {
 public:
  MapAllianceTrapContent();
  // The constructor fills both pointers, and the view state's handlers use ResProxy without
  // testing it.
  MapAllianceTrapContentResProxy* ResProxy;
  MapAllianceTrapViewFSM* ViewFSM;

  void OnOperationStateChanged() override;
};

class MapAllianceTrapViewState_Model : public ObjectViewState<MapAllianceTrapContent, MapAllianceTrap> {
 public:
  void OnEnable(MapAllianceTrapContent* owner) override;
  void OnDisable(MapAllianceTrapContent* owner) override;
  void OnRefresh(MapAllianceTrapContent* owner, uint64_t mask) override;
  // Touches the head UI alone; the fight logic and the model are left as they are.
  void OnRefresh3DUI(MapAllianceTrapContent* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  void OnSelect(MapAllianceTrapContent* owner, bool isSelect, bool isShowControlMenu) override;
  void OnClick(MapAllianceTrapContent* owner, int64_t childObjId) override;
  void OnViewLodChanged(MapAllianceTrapContent* owner, int32_t viewLod) override;
  void OnLOD3UIToggle(MapAllianceTrapContent* owner) override { owner->ResProxy->ShowOrHideLod3Icon(); }
  void OnSkill(MapAllianceTrapContent* owner, int32_t skillId, int32_t unitId, int64_t targetArmyId,
               const Ids& targetArmyIds) override {
    owner->ResProxy->OnPlaySkill(skillId, unitId, targetArmyId, targetArmyIds);
  }
  void OnPlaySkillHurt(MapAllianceTrapContent* owner, int32_t skillId, int32_t buffId, int32_t hurt, int32_t frequency) override;
};

}  // namespace SlgGame
