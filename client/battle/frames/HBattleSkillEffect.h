#pragma once
// The particle effects that the table Battle_ExtraEffect adds to skills and buffs. They run on real time, and each row pools
// its own with their objects. Rounds reach it through three slots of Facade::HBattle.
#include <map>
#include <memory>

#include "battle/frames/BattleCodes.h"
#include "engine/core/MemoryPool.h"
#include "engine/core/VlkModule.h"
#include "host/objects/Transform.h"

namespace host {
class ParticleSystem;
}
namespace Velkin::Resources {
enum class ResStatus : int32_t;
}

namespace SlgGame {

class ArmyGroup;
class MapBattleArmy;
namespace TableMain {
struct TableBattle_ExtraEffect;
struct TableBattle_Skill;
}  // namespace TableMain

// There is one: clear it, fill it and hand it in.
class PlaySkillArmyEffectParam {
 public:
  static PlaySkillArmyEffectParam& Inst();

  host::Vec3 fromPos{0}, endPos{0};  // of the caster, and of the first target
  const TableMain::TableBattle_Skill* ConfSkill = nullptr;
  const TableMain::TableBattle_ExtraEffect* ConfExtraEffect = nullptr;  // of a buff
  MapBattleArmy *followTarget = nullptr, *castArmy = nullptr;
  SlgGame::ArmyGroup* ArmyGroup = nullptr;
  std::vector<int32_t> TargetIds;  // within the group
  Ref<host::Transform> EffectParent;

  void Clear();
};

struct SkillEffectInfo : std::enable_shared_from_this<SkillEffectInfo> {
  enum Type : int32_t { Beam = 1, OnTarget, OverTargets, Attached };

  std::string EffectName;
  float startTime = 0, endTime = 0, currentTime = 0;  // seconds; without an end it lasts until it is released
  std::vector<Ref<host::ParticleSystem>> Ps;
  bool isShow = false;
  MapBattleArmy* followTarget = nullptr;
  host::Vec3 offset{0}, tempArmyPos{0};
  Ref<host::Transform> EffectParent;
  host::Vec3 StartPosition{0}, EndPosition{0}, CenterPosition{0};

  int32_t TableId() const { return tableId_; }
  const TableMain::TableBattle_ExtraEffect* ConfExtraEffect() const { return _ConfExtraEffect; }
  host::GameObject* Prefab() const { return _prefab.get(); }

  void SetData(const PlaySkillArmyEffectParam& param, const TableMain::TableBattle_ExtraEffect* extraEffect);
  void LoadEffect();
  void Show();  // nothing until it has loaded
  void Hide();
  void Update();
  void InLod2();
  void OutLod2();

 private:
  friend class HBattleSkillEffect;
  void OnLoaded(const std::string& name, host::Object* asset);
  void Aim(const host::Vec3& target);
  void GiveBack();

  const TableMain::TableBattle_ExtraEffect* _ConfExtraEffect = nullptr;
  Velkin::Resources::ResStatus _resState{};
  Ref<host::GameObject> _prefab;
  int32_t tableId_ = 0, type_ = 0;
  int64_t followId_ = 0;  // the army itself is pooled when it falls
  int64_t battleId_ = 0;  // of a skill
  bool isBuff_ = false;
};

class HBattleSkillEffect : public VlkGame::VlkModule {
 public:
  using SkillEffectInfo = SlgGame::SkillEffectInfo;
  static HBattleSkillEffect& Inst();

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

  EPlaySkillEffectCode PlaySkillEffect(const PlaySkillArmyEffectParam& param);
  // It is the caller's until he releases it, even where its time runs out before.
  SkillEffectInfo* PlayBuffArmyEffect(const PlaySkillArmyEffectParam& param);
  void ReleaseSkillEffectInfo(SkillEffectInfo* item);
  void EndSkillEffects(int64_t battleId);  // also those that don't show yet
  void ViewLod2Change(int state, float threshold, bool isInit);

  using Record = std::shared_ptr<SkillEffectInfo>;
  const std::vector<Record>& Running() const { return ActiveSet; }

 private:
  HBattleSkillEffect() = default;
  void Wire(bool on);
  void WatchViewDist();  // again for each map
  SkillEffectInfo& Play(const PlaySkillArmyEffectParam& param, const TableMain::TableBattle_ExtraEffect& row, bool isBuff);
  void Pool(const Record& record);

  std::map<int32_t, Velkin::Common::MemoryPool<Record>> _effectPoolDic;
  std::vector<Record> ActiveSet;
  std::vector<Record> ranOut_;  // buffs, until they are released
  double lastUpdateTime = 0;
};

}  // namespace SlgGame
