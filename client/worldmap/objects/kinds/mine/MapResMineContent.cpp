/*
 * Shows a mine: its model, the effects on it, and widgets that depend on whether a march gathers
 * or fights there. The registration ties the object to its content. A refresh of the model state
 * reads the mine and switches widgets through the proxy, which holds what was loaded. Effects wait
 * for the model, since their bone may lie in it.
 */
#include "worldmap/objects/kinds/mine/MapResMineContent.h"

#include "army/StrategyCenter.h"
#include "engine/core/D.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"

namespace SlgGame {

using Changed = DataRefreshedBitFlag;

MAP_KIND(ResMine, MapResMine, MapObjectLayerHandler<MapResMine, MapResMineContent>);

void MapResMineContentResProxy::OnRelease() {
  // The bone belongs to the model being given up, so the next one must look for its own.
  _effectBone = nullptr;
  _beAttackedEffect.Stop();
  BattleResProxy::OnRelease();
}

void MapResMineContentResProxy::OnModelLoaded(int32_t handle) {
  // Comparing handles keeps a late load of a former model from adding effects.
  if (!ModelInSight()) SetRenderVisible(false);
  else if (_owner->IsShowing() && handle == _modelHandle) LoadMineResEffect();
}

void MapResMineContentResProxy::RefreshEffect(const std::string& name) {
  if (name.empty()) return DestroyAllEffect();
  if (!Obj() || !VF::IsLoaded(_modelHandle)) return;
  // The bone is sought under the main object, then under the model; failing both, the main object
  // serves, so the effect still shows.
  if (!_effectBone) {
    host::Transform* bone = _mainGo->transform()->Find("effect");
    host::GameObject* model = VF::TryGetGameObject(_modelHandle);
    if (!bone && model) bone = model->transform()->Find("effect");
    if (!bone) VlkGame::D::Error("[ResMine] {0} find effect bone Error !", VF::GetResName(_modelHandle));
    _effectBone = bone ? bone->gameObject() : _mainGo.get();
  }
  LoadEffect(name, _effectBone, Obj()->version);
}

void MapResMineContentResProxy::ShowBeAttackedEffect(bool show) {
  if (show) _beAttackedEffect.Play(ResDef::GetBeAttackedEffectString(), _mainGo, 1, 2);
  else _beAttackedEffect.Stop();
}

void MapResMineViewState_Model::OnDisable(Content* owner) {
  BattleViewState::OnDisable(owner);
  // These are the three that OnRefresh switches by itself.
  owner->ResProxy->Hide3DUI({EHeadUIType::CollectionState, EHeadUIType::BattleSkill, EHeadUIType::BountyBubble});
}

void MapResMineViewState_Model::OnRefresh(Content* owner, uint64_t mask) {
  MapResMineContentResProxy& proxy = *owner->ResProxy;
  MapResMine* mine = owner->OBJ;
  // Without a gatherer there is nobody to fight, whatever the battle state says.
  const bool full = mask == Changed::All, gathering = mine->IsCollectingState(), fighting = gathering && mine->IsInFightingState();
  if (!full && mask & (Changed::BuildMarchId | Changed::BattleStateChanged)) StrategyCenter::BuildUpdate(mine);

  proxy.ShowOrHide3DUI(EHeadUIType::BattleSkill, fighting);
  proxy.ShowOrHide3DUI(EHeadUIType::CollectionState, gathering);
  if (fighting) StrategyCenter::Fight(mine, 0);
  else if (!full) StrategyCenter::LeaveFight(mine);

  BuildingSteps::RefreshAttackers(proxy, *mine, mask);
  BuildingSteps::RefreshTransparency(proxy, *mine, mask);
  proxy.UIProxy->OnRefresh(mask);
  proxy.ShowOrHide3DUI(EHeadUIType::BountyBubble, !gathering && mine->BountyIsMy());
}

}  // namespace SlgGame
