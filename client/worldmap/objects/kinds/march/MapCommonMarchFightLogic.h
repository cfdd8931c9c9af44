#pragma once
// Moves a march's army, and stages the fight of one that attacks without a battle ground. With two mechas and a cannon:
//
//   0 s   the first drops        2 s      it casts, and the monster answers
//   D     the second drops       D + 2    it casts, with the soldiers; the cannon follows
//                                D + 5    the end: the march moves on, and who has died meanwhile goes
//
// All its steps end with the fight, also where that ends early.
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"

namespace ECS::Zarn {
enum class EMarchSkillCastType : int32_t;
}

namespace SlgGame {

class MapMonster;

class MapCommonMarchFightLogic : public MapObjContentFightLogicBase<MapCommonMarch> {
 public:
  static bool CheckPlayEffectState;  // only the player's own marches enter a battle ground with an effect

  explicit MapCommonMarchFightLogic(MapCommonMarchContent* content) : _content(content) {}
  MapCommonMarch* OBJ() const override;
  CommonContentResProxy* ResProxyBase() const override;

  void OnRefresh(uint64_t dataDirtyMask) override;
  void OnRelease() override;

  void ComeIntoSight();  // a skill that was cast from afar, or before its target showed, is cast again
  void PlayMarchSkill();
  void PlayMarchSkill_First();
  void PlayMarchSkill_Second();
  void TargetMonsterPlayMarchSkill();
  void PlayMarchSkillEnd();

  void TryShowCannon();
  void PlayMarchSkillCastType();
  void TryHideCannon();

  void PlayMarchMeachDropEnd();
  void PlayMarchMeach_FirstDropEnd();
  void PlayMarchMeach_SecondDropEnd();
  void PlaySecondMechaMove();
  void MechSecondMoveEndPlayMarchSkill();
  void MechMoveEndPlayMarchSkill_First();
  void MechMoveEndPlayMarchSkill_Second();

  // A member of a rally that is over goes its own way again.
  static void ClearRallyInfo(int64_t memberId);

 private:
  using Step = void (MapCommonMarchFightLogic::*)();
  void After(float seconds, Step step);
  void NextFrame(Step step);
  void Cast(::ECS::Zarn::EMarchSkillCastType who);
  void CastLast(::ECS::Zarn::EMarchSkillCastType who);
  void StartFight();
  void DropMechas();
  void LeaveFight();
  void Unfold();
  bool IsUnseen() const;
  bool IsDisbanded() const;  // a rally that the server has ended
  MapMonster* TargetMonster() const;

  MapCommonMarchContent* const _content;
  DelayedSteps steps_;
  int64_t foe_ = 0;  // of the fight that is on
  bool castUnseen_ = false;
};

}  // namespace SlgGame
