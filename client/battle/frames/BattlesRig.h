/*
 * Builds battle rounds by hand, sends them to the battle modules as server messages and looks up
 * what came of them. Round makes a frame, Hurt and Cast fill in one of its units, Live sends a
 * copy, and Group and Army find the results for kBattle. Begin starts a battle and clears the
 * commands that this posted, so that later counts start from none. The modules are singletons, so
 * the constructor sets the constants they share and the destructor ends what they still show.
 */
#pragma once
// For tests and benchmarks of rounds: a map with the battles' modules on it, and frames at kStart. Commands are posted, and
// nothing runs them.
#include "army/commands/CommandCenter.h"
#include "battle/FightConst.h"
#include "battle/frames/BattleReplaceAotMod.h"
#include "battle/frames/HBattleMod.h"
#include "battle/frames/HBattleSkillEffect.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsRig.h"

namespace SlgGame {

class BattlesRig : public KindsRig {
 public:
  using Frame = Held<Message::HBattleFrame>;
  static constexpr int64_t kBattle = 9000, kFoe = 100'009;
  // These are ids of Unit_General rows in kBattleRows, as the skills below are of Battle_Skill
  // rows; change both together.
  enum Unit { kSoldiers = 1, kMecha, kCannon = 6 };
  enum Skill { kPlain = 11, kSpecial, kPassive };

  explicit BattlesRig(Files files = {}) : KindsRig(WithSpark(std::move(files)), kBattleRows) {
    FightShared::Clear();
    // Unit positions are in hundredths, so a field of 10 by 16 has its middle at (500, 800). With
    // the scale of 0.5, a unit at y = 600 stands 200 / 100 * 0.5 = 1 from the middle.
    FightConst::BattleFieldWidth = 10;
    FightConst::BattleFieldLength = 16;
    FightConst::BattleFieldMappingScale = 0.5f;
    Run(battles);
    Run(effects);
    Run(replay);
  }
  ~BattlesRig() override {
    replay.ExitReplaceScene();
    // A watched battle does not end through silence, so both watches go before the closing frames.
    battles.SetBigMapBattleWatchID(0, 0);
    battles.SetBattleWatchID(-1, -1, -1, false, EBattleReportType::None);
    BattleUIMod::Inst().HideAllUI();
    // The modules outlive the map: what they still wait for must be over.
    Frames(2, 20);
  }

  // The player attacks with units 1 and up, the foe defends with 501 and up; each has 100 soldiers.
  static Frame Round(int32_t round, int units = 1, int64_t battle = kBattle) {
    std::vector<Held<Message::HBattleArmy>> sides;
    for (int defends : {0, 1}) {
      std::vector<Held<Message::HBattleUnit>> blocks;
      for (int i = 1; i <= units; ++i) {
        auto& unit = *blocks.emplace_back(Message::HBattleUnit::New());
        // The two ranges stay apart while units is below 500.
        unit.ObjId(defends * 500 + i);
        unit.UnitId(kSoldiers);
        unit.Alive(100);
        unit.Total(100);
        unit.Pos(At(500, defends ? 1000 : 600));
      }
      auto& side = *sides.emplace_back(Message::HBattleArmy::New());
      // Atk is 0 for the attackers and 1 for the defenders. The attackers must stay first, since
      // Attacker and Defender go by index.
      side.Atk(defends);
      side.ArmyName(defends ? "Tom" : "Ada");
      side.UnitsList(blocks);
      side.PlayersList({Message::HBatRefPlayer::New()});
      side.PlayersList()[0]->PlayerId(defends ? kFoe : kPlayer);
    }
    auto frame = Message::HBattleFrame::New();
    frame->Battleid(battle);
    frame->RounId(round);
    frame->BatPos(MapUtils::ClientPosToMsgMapPos(kStart));
    frame->ArmysList(sides);
    return frame;
  }
  static Held<Message::Vector2Msg> At(int32_t x, int32_t y) {
    auto pos = Message::Vector2Msg::New();
    pos->X(x);
    pos->Y(y);
    return pos;
  }
  static Message::HBattleUnit& Attacker(const Frame& frame, size_t i = 0) { return *frame->ArmysList()[0]->UnitsList()[i]; }
  static Message::HBattleUnit& Defender(const Frame& frame, size_t i = 0) { return *frame->ArmysList()[1]->UnitsList()[i]; }
  // Replaces the unit's blows with one of 7 per source, in order. A source may be named more than
  // once.
  static void Hurt(Message::HBattleUnit& unit, std::initializer_list<int32_t> sources) {
    std::vector<Held<Message::HDamages>> blows;
    for (int32_t source : sources) {
      auto& blow = *blows.emplace_back(Message::HDamages::New());
      blow.ObjId(source);
      blow.SkillId(kSpecial);
      blow.Damage(7);
    }
    unit.DamagesList(blows);
  }
  // Replaces the unit's casts. The default target is the first defender, so a defender that casts
  // needs another.
  static void Cast(Message::HBattleUnit& unit, std::initializer_list<int32_t> skills, int32_t target = 501) {
    std::vector<Held<Message::HBattleSkill>> casts;
    for (int32_t skill : skills) {
      casts.emplace_back(Message::HBattleSkill::New())->SkillId(skill);
      casts.back()->TargetIdsList({target});
    }
    unit.SkillsList(casts);
  }

  static Frame Stop(int32_t round) {
    auto frame = Round(round);
    frame->Stop(true);
    return frame;
  }

  // As from the server: the message dies after it.
  void Live(const Frame& frame, int32_t server = 1) {
    auto message = Message::SCHRoundFrameMsg::New();
    message->BatFrame(Message::Copy(*frame));
    message->ServerId(server);
    Recv(message);
  }
  void Begin(const Frame& frame = Round(1)) {
    Live(frame);
    Settle();
    ::ECS::Zarn::CommandCenter::Inst().Clear();
  }

  ArmyGroup* Group() const { return battles.GetGroup(kBattle); }
  // An army's id is battle * 1000 + unit: unit 501 of battle 9000 is 9000501. The result is null
  // while there is no such army.
  MapBattleArmy* Army(int64_t unit) const { return registry.GetFakeObj<MapBattleArmy>(kBattle * 1000 + unit); }

  HBattleMod& battles = HBattleMod::Inst();
  HBattleSkillEffect& effects = HBattleSkillEffect::Inst();
  BattleReplaceAotMod& replay = BattleReplaceAotMod::Inst();

 private:
  // Static, because it runs before the base class is built.
  static Files WithSpark(Files files) {
    files.push_back({"battles/Spark.prefab", "{}"});
    return files;
  }
  // Skill 12 has a delay of 2 and starts effect 1; skill 13 starts effect 2, which plays once.
  // Effects 3 and 4 belong to buffs through Param: "1_2_4" shows buff 1 at counts 2 and 3, but not
  // at 4.
  static constexpr std::string_view kBattleRows = R"({
    "Unit_General": [{"id": 1, "Unit": 10, "BattleModel": 1, "BattleModelNum": 4},
                     {"id": 2, "Unit": 10, "UnitSubType": 97, "BattleModel": 1, "BattleModelNum": 1},
                     {"id": 6, "Unit": 10, "UnitType": 6, "BattleModel": 1, "BattleModelNum": 1}],
    "Model_Base": [{"id": 1, "ModelScale": 1}], "March_StatusNew": [{"id": 0}],
    "Battle_Skill": [{"id": 11, "SkillAction": "plain", "SkillPoseAction": "aim"},
                     {"id": 12, "SkillAction": "special", "SkillType": 1, "DelayTime": 2, "ExtraEffectGroup": [1]},
                     {"id": 13, "SkillAction": "passive", "SkillType": 1, "EffectSynchronize": 1, "ExtraEffectGroup": [2]}],
    "Battle_ExtraEffect": [{"id": 1, "Type": 2, "Prefab": "Spark.prefab", "StartTime": 0.5, "EndTime": 1, "Offset": [0, 2, 0]},
                           {"id": 2, "Type": 3, "Prefab": "Spark.prefab", "EndTime": 1, "OnlyPlayOnce": 1},
                           {"id": 3, "Type": 4, "Prefab": "Spark.prefab", "Param": "1_2_4"},
                           {"id": 4, "Type": 4, "Prefab": "Spark.prefab", "Param": "2_1_9", "EndTime": 1}]})";
};

}  // namespace SlgGame
