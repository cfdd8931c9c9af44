#pragma once
// How most kinds answer the events of a battle: numbers pop up at the object, and its army casts or is buffed.
#include <vector>

#include "worldmap/objects/display/ObjectViewState.h"

namespace SlgGame {

class MapObjBase;

struct BattleReactions {
  // `own`: in the player's colours, as for what is his.
  static void Hurt(MapObjBase& obj, int32_t hurt, bool own = false);
  static void Pinch(MapObjBase& obj, int32_t num);
  static void Skill(MapObjBase& obj, int32_t skillId, int32_t unitId, int64_t targetArmyId,
                    const std::vector<int64_t>& targetArmyIds);
  static void SkillHurt(MapObjBase& obj, int32_t buffId, int32_t hurt, int32_t frequency, bool own = false);
  static void Buff(MapObjBase& obj, ECmdBuffStatus status, const std::vector<int32_t>& param);
  static void ClearBuff(MapObjBase& obj);
};

// Adds them to one of the four proxies.
template <class Base, class MAPOBJ>
class BattleResProxy : public Base {
 public:
  using Base::Base;
  MAPOBJ* Obj() const { return static_cast<MAPOBJ*>(this->_baseData); }  // none while it is unbound

  void OnPlaySkill(int32_t skillId, int32_t unitId, int64_t targetArmyId, const std::vector<int64_t>& targetArmyIds) {
    if (Obj()) BattleReactions::Skill(*Obj(), skillId, unitId, targetArmyId, targetArmyIds);
  }
  void OnPlayHit() {}
  void OnPlayHurt(int32_t hurt) {
    if (Obj()) BattleReactions::Hurt(*Obj(), hurt);
  }
  void OnConvergNum(int32_t num) {
    if (Obj()) BattleReactions::Pinch(*Obj(), num);
  }
};

// For a content whose ResProxy has them.
template <class CONTENT, class MAPOBJ, class Base = ObjectViewState<CONTENT, MAPOBJ>>
class BattleViewState : public Base {
 public:
  using Base::Base;

  void OnRefresh3DUI(CONTENT* owner, uint64_t dataDirtyMask) override { owner->ResProxy->UIProxy->OnRefresh(dataDirtyMask); }
  void OnSkill(CONTENT* owner, int32_t skillId, int32_t unitId, int64_t targetArmyId,
               const std::vector<int64_t>& targetArmyIds) override {
    owner->ResProxy->OnPlaySkill(skillId, unitId, targetArmyId, targetArmyIds);
  }
  void OnHurt(CONTENT* owner, int32_t hurt) override { owner->ResProxy->OnPlayHurt(hurt); }
  void OnConvergNum(CONTENT* owner, int32_t num) override { owner->ResProxy->OnConvergNum(num); }
  void OnPlaySkillHurt(CONTENT* owner, int32_t, int32_t buffId, int32_t hurt, int32_t frequency) override {
    BattleReactions::SkillHurt(*owner->OBJ, buffId, hurt, frequency);
  }
  void OnBuff(CONTENT* owner, ECmdBuffStatus status, const std::vector<int32_t>& param) override {
    BattleReactions::Buff(*owner->OBJ, status, param);
  }
  void OnClearBuff(CONTENT* owner) override { BattleReactions::ClearBuff(*owner->OBJ); }
};

}  // namespace SlgGame
