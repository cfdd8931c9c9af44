#pragma once
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"
#include "worldmap/objects/kinds/march/MapCommonMarchFightLogic.h"
#include "worldmap/objects/kinds/moving/MarchSteps.h"

namespace SlgGame {

// A march's army is all there is to see, but for an escort: that carries a box, smokes when it was plundered, and is unloaded
// by a crane.
class MapCommonMarchContentResProxy
    : public ArmyOwningResProxy<OwnClickResProxy<CommonContentResProxyWithEffect, MapConst::ClickType_MyScout>, MapCommonMarch> {
 public:
  static constexpr const char *EscortPlunderedCnt1 = "eff_sence_shipsmoke01.prefab",
                              *EscortPlunderedCnt2 = "eff_sence_shipsmoke02.prefab",
                              *EscortPlunderedCnt1_low = "eff_sence_shipsmoke01_low.prefab",
                              *EscortPlunderedCnt2_low = "eff_sence_shipsmoke02_low.prefab";
  static std::string EscortPlunderedCnt1_Use, EscortPlunderedCnt2_Use;  // the last choice of any escort
  static int32_t HightEffectShowCount;                                  // smokes of all escorts

  explicit MapCommonMarchContentResProxy(MapCommonMarchContent* content);
  MapCommonMarchFightLogic fightLogic;
  void OnRelease() override;
  void LoadLineEnd(int32_t handle) override;  // has the march's line object hide, which has shown its way so far
  bool IsLineLoading() const { return !VF::IsInvalid(_lineHandle) && !VF::IsLoaded(_lineHandle); }

  // Box and smoke show up to view level 2.
  void ShowCommonMarchModel();
  void PartModelShow();
  void PartModelHide();
  void SetEscortResourceInfo();  // seats the box
  // The thin ones where the device is weak or the map full of smoke, but never for the player's own.
  const char* GetEscortPlundered1Effect() const { return MayBillow() ? EscortPlunderedCnt1 : EscortPlunderedCnt1_low; }
  const char* GetEscortPlundered2Effect() const { return MayBillow() ? EscortPlunderedCnt2 : EscortPlunderedCnt2_low; }
  void PlayScortArriveAnimation();
  void PlayScortArriveAnimation2();  // the crane takes the box

  std::string EscortResourceName;
  int32_t EscortResourceHandle = 0, EscortPlunderedCnt1Handle = 0, EscortPlunderedCnt2Handle = 0, EscortTaDiao = 0;

 private:
  bool MayBillow() const;
  bool Serves(int64_t marchId) const { return Obj() && Obj()->id == marchId; }
  void ShowBox();
  void ShowSmoke(int32_t plunders);
  void DropSmoke(int32_t& handle, const std::string& name);
  void OnCraneLoaded(int32_t handle);

  std::string smoke1_, smoke2_;
};

}  // namespace SlgGame
