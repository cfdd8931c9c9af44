#pragma once
// The content and the model state that flags, fortresses and fields build on.
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/kinds/alliance/shared/AllianceBuildingResProxy.h"
#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

template <class MAPOBJ, class PROXY>
class AllianceBuildingContent : public CommonObjectContent<MAPOBJ> {
 public:
  PROXY* ResProxy = nullptr;

  void ShowOrRefreshContent(bool isRefresh, uint64_t dataDirtyMask) override {
    CommonContent::ShowOrRefreshContent(isRefresh, dataDirtyMask);
    if (dataDirtyMask & DataRefreshedBitFlag::AllianceBannerChanged) ResProxy->SetAllianceInfo();
  }
  // The bar of its durability shows while it is fought over.
  void RefreshBattleWidget() {
    const EHeadUIType type = this->OBJ->BuildingInfoComponent()->IsBattle() ? EHeadUIType::CityBuildingHp : EHeadUIType::Null;
    if (EHeadUIType old = std::exchange(battleWidget_, type); old != type && old != EHeadUIType::Null) ResProxy->HideUI(old);
    ResProxy->ShowOrRefreshUI(type);
  }
  void ReleaseContent() override {
    CommonContent::ReleaseContent();
    battleWidget_ = EHeadUIType::Null;
  }

 private:
  EHeadUIType battleWidget_ = EHeadUIType::Null;
};

// It keeps nothing, so one STATE serves all contents of its kind.
template <class STATE, class CONTENT, class MAPOBJ>
class AllianceBuildingViewState : public BattleViewState<CONTENT, MAPOBJ> {
 public:
  static const std::shared_ptr<STATE>& Inst() {
    static const auto inst = std::make_shared<STATE>();
    return inst;
  }

  void OnDisable(CONTENT* owner) override {
    owner->ResProxy->HideModel();
    owner->ResProxy->HideUI();
  }
  void OnClick(CONTENT* owner, int64_t) override {
    UI3DInteractionMod::Inst().Show(owner->OBJ, false);
    owner->ResProxy->UpdateBuildingAnimation();
  }
  void OnSelect(CONTENT* owner, bool isSelect, bool) override {
    isSelect ? owner->ResProxy->ShowMatColorTweening() : owner->ResProxy->HideMatColorTweening();
    owner->ResProxy->ShowOrHide3DUI(EHeadUIType::SelectMapBuild, isSelect);
  }
  // What the player's alliance suffers counts as his own.
  void OnHurt(CONTENT* owner, int32_t hurt) override { BattleReactions::Hurt(*owner->OBJ, hurt, owner->OBJ->IsMyAlliance()); }
  void OnPlaySkillHurt(CONTENT* owner, int32_t, int32_t buffId, int32_t hurt, int32_t frequency) override {
    BattleReactions::SkillHurt(*owner->OBJ, buffId, hurt, frequency, owner->OBJ->IsMyAlliance());
  }
};

}  // namespace SlgGame
