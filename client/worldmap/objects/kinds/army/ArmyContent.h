#pragma once
// The view that armies on the map and armies in a battle share. Each of the two adds its differences.
#include "facade/Audio.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"
#include "worldmap/objects/display/parts/BattleReactions.h"
#include "worldmap/objects/kinds/moving/MapTeam.h"
#include "worldmap/objects/kinds/moving/MarchSteps.h"

namespace SlgGame {

class ArmyContent;

class ArmyFightLogic : public MapObjContentFightLogicBase<MapTeam> {
 public:
  explicit ArmyFightLogic(ArmyContent* content) : _content(content) {}
  MapTeam* OBJ() const override;
  CommonContentResProxy* ResProxyBase() const override;

 protected:
  // It stands, works or begins to fight, as its state says.
  void RefreshState(uint64_t mask);

  ArmyContent* const _content;
};

class ArmyResProxy : public OwnClickResProxy<CommonContentResProxy, MapConst::ClickType_MyArmy> {
 public:
  using OwnClickResProxy::OwnClickResProxy;
  std::unique_ptr<ArmyFightLogic> fightLogic;
  MapTeam* Obj() const { return static_cast<MapTeam*>(_baseData); }  // none while it is unbound

  void OnRelease() override;
  virtual void ShowOrHide3DUI(EHeadUIType type, bool isShow) { CommonContentResProxy::ShowOrHide3DUI(type, isShow); }
  void OnCtrlClickCallBack(MapSingle* mapSingle) {
    if (mapSingle == Obj()) ShowOrHide3DUI(EHeadUIType::Ctrl, false);
  }
  void ShowOrHideArmySelected(bool isShow);  // the handle to drag it by
  void PlayMarchingSound();                  // or ends it, where it has halted

  virtual void OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const std::vector<int64_t>& targets) {}
  void OnPlayHit() {}
  void OnPlayHurt(int32_t hurt) { BattleReactions::Hurt(*Obj(), hurt); }
  void OnConvergNum(int32_t num) { BattleReactions::Pinch(*Obj(), num); }

 private:
  void StopMarchingSound();
  Facade::Audio::Handle _marchAudio;
};

// The player's own is a model at every level; others are icons at map level 3, and gone beyond.
class ArmyViewFSM : public ObjectViewFSM<ArmyContent, MapTeam> {
 public:
  explicit ArmyViewFSM(ArmyContent* owner);
  void SetViewStateByMapLod(int32_t mapLod) override;
};

class ArmyContent : public CommonObjectContent<MapTeam> {
 public:
  ArmyResProxy* ResProxy = nullptr;
  ArmyViewFSM* ViewFSM = nullptr;

  void ShowOrRefreshContent(bool isRefresh, uint64_t dataDirtyMask) override;
  void HideContent() override;
  void ReleaseContent() override;
  void OnLogicVisibleChanged() override;
  host::Color RelationColor() const override;
  using CommonObjectContent::IsCollideWith;
  bool IsCollideWith(const host::Vec3& targetCenter, int targetWidth, int targetHeight) const override;
  // Its soldiers walk into its target, where it has come to stay there.
  void CmdEnterCity();
  virtual bool JoinsRally() const { return false; }

 protected:
  using CommonObjectContent::CommonObjectContent;
  template <class Proxy, class Logic, class Model, class Icon, class Hide>
  void Compose() {
    ResProxy = MakeResProxy<Proxy>(this);
    ResProxy->fightLogic = std::make_unique<Logic>(this);
    ViewFSM = MakeFSM<ArmyViewFSM>(this);
    ViewFSM->RegisterState(EObjectViewStateType::Model, std::make_shared<Model>());
    ViewFSM->RegisterState(EObjectViewStateType::Icon, std::make_shared<Icon>());
    ViewFSM->RegisterState(EObjectViewStateType::Hide, std::make_shared<Hide>());
  }
};

}  // namespace SlgGame
