#pragma once
// The content of a building whose only state is its model, and what such a state does unless its kind says otherwise.
#include "engine/core/D.h"
#include "worldmap/objects/constants/ResDef.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/building/BuildingSteps.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

template <class MAPOBJ, class Proxy>
class BuildingContent : public CommonObjectContent<MAPOBJ> {
 public:
  using FSM = ObjectViewFSM<BuildingContent, MAPOBJ>;

  Proxy* ResProxy;
  FSM* ViewFSM;

  host::Color RelationColor() const override {
    return this->OBJ->PlayerId() >= 1 && !this->OBJ->IsMy() ? ResDef::EnemyColor : ResDef::OwnColor;
  }
  // True after a line in the log.
  bool LacksProxy() const {
    if (!ResProxy)
      VlkGame::D::Error("[{0}ViewState_Model:::OnEnable] {0}ContentResProxy is null!", host::ShortName(typeid(MAPOBJ)));
    return !ResProxy;
  }

 protected:
  explicit BuildingContent(std::shared_ptr<typename FSM::State> model)
      : ResProxy(this->template MakeResProxy<Proxy>(this)), ViewFSM(this->template MakeFSM<FSM>(this)) {
    ViewFSM->RegisterState(EObjectViewStateType::Model, std::move(model));
  }
};

// The model with its name plate, and a pop-up where the kind has one. A tap opens the kind's own menu, or else the usual one.
template <class MAPOBJ, class Proxy>
class BuildingModelState : public ObjectViewState<BuildingContent<MAPOBJ, Proxy>, MAPOBJ> {
 public:
  using Content = BuildingContent<MAPOBJ, Proxy>;
  explicit BuildingModelState(EHeadUIType plate, std::optional<EHeadUIType> menu = {}, std::optional<EHeadUIType> popUp = {})
      : plate_(plate), popUp_(popUp) {
    if (menu) menu_.emplace(*menu);
  }

  void OnEnable(Content* owner) override {
    if (owner->LacksProxy()) return;
    owner->ResProxy->ShowModel();
    owner->ResProxy->ShowOrHideLod3Icon();
    owner->ResProxy->Show3DUI(plate_);
    if (popUp_) owner->ResProxy->Show3DUI(*popUp_);
    this->OnRefresh(owner, DataRefreshedBitFlag::All);
  }
  void OnDisable(Content* owner) override {
    Proxy& proxy = *owner->ResProxy;
    if (menu_) menu_->Hide(proxy);
    proxy.HideModel();
    proxy.Hide3DUI({plate_, EHeadUIType::MapBattleBuildInfo});
    if (popUp_) proxy.Hide3DUI({*popUp_});
  }
  void OnRefresh(Content* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  void OnRefresh3DUI(Content* owner, uint64_t mask) override { owner->ResProxy->UIProxy->OnRefresh(mask); }
  void OnSelect(Content* owner, bool isSelect, bool) override {
    BuildingSteps::MarkSelected(*owner, isSelect);
    if (menu_) menu_->OnSelect(*owner->ResProxy, isSelect);
  }
  void OnClick(Content* owner, int64_t) override {
    if (menu_) menu_->Show(*owner->ResProxy);
    else UI3DInteractionMod::Inst().Show(owner->OBJ, false);
  }
  void OnLodChanged(Content* owner, int32_t lod) override { owner->ResProxy->OnLodChanged(lod); }
  void OnViewLodChanged(Content* owner, int32_t viewLod) override {
    if (viewLod != 2 && viewLod != 3) return;
    owner->ResProxy->OnBattleLayerViewLodChange(viewLod == 2);
    owner->ResProxy->ShowOrHideLod3Icon();  // a jump may have passed this level on its way further out
  }
  void OnHomeStateChange(Content* owner, EHomeState state) override { BuildingSteps::FollowHomeState(*owner, state); }
  void OnLOD3UIToggle(Content* owner) override { owner->ResProxy->ShowOrHideLod3Icon(); }

 private:
  const EHeadUIType plate_;
  const std::optional<EHeadUIType> popUp_;
  std::optional<SelectWidget> menu_;
};

}  // namespace SlgGame
