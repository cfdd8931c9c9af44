/*
 * Builds a march and its line as server records, and reads back the army commands that are left
 * waiting. March and Line lay the same path from kStart to 20 units east, and Line refers to the
 * march by kMarch, so the two fit together in one view. The tables and prefabs go through the
 * constructor, since they must be there before the map loads. Posted and Last read one shared
 * queue and Posted empties it, so Last has to be called first.
 */
#pragma once
// For tests of what moves: records of marches, and the commands that they post. Nothing runs those.
#include "army/commands/CommandCenter.h"
#include "army/systems/CreateUnitsJob.h"
#include "battle/FightConst.h"
#include "battle/FightShared.h"
#include "facade/March.h"
#include "host/entities/CommandBuffer.h"
#include "messages/game/marches.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {

class MarchesTest : public KindsTest {
 public:
  static constexpr int64_t kMarch = 200'001, kLine = 2'800'001, kStranger = 100'009;
  // March gives soldier id 1 and rare 1, the ids that Unit_General and Escort_Rare have here, and
  // BoxModel names a prefab from MarchFiles: change them together.
  static constexpr const char* kMarchRows = R"({
    "Unit_General": [{"id": 1, "PosType": 1, "NewMarch": 1, "NewMarchCount": 1, "BattleModel": 1, "BattleModelNum": 4},
                     {"id": 6, "PosType": 6, "UnitType": 6, "BattleModel": 1, "BattleModelNum": 1}],
    "Model_Base": [{"id": 1, "ModelScale": 1}], "Giants_Main": [{"id": "cannon", "unit": 6}], "March_StatusNew": [{"id": 0}],
    "Battle_Skill": [{"id": 11, "SkillAction": "fire", "SkillPoseAction": "aim"}],
    "Escort_Rare": [{"id": 1, "Model": 1, "BoxModel": "Box.prefab", "BoxModelScale": 1}]})";
  static Files MarchFiles() {
    Files files;
    for (std::string name :
         {"Box", "eff_sence_shipsmoke01", "eff_sence_shipsmoke02", "eff_sence_shipsmoke01_low", "Eff_dashijie_bingzhong_chuchang"})
      files.push_back({"marches/" + name + ".prefab", "{}"});
    std::string bone = R"({"name": "P_guazai"})";
    // Wraps from the inside out: P_guazai goes into Bone008, that into Bone007, and so on until
    // root is outermost. The names thus run from the deepest bone up.
    for (std::string name : {"Bone008", "Bone007", "Bone006", "Bone009", "Bone004", "Bone003", "Bone001", "root"})
      bone = R"({"name": ")" + name + R"(", "children": [)" + bone + "]}";
    files.push_back({"marches/YS_Tadiao_01.prefab", R"({"children": [)" + bone + "]}"});
    return files;
  }

  // It sets off from kStart for 20 units to the east, at one a second.
  static Held<Message::MapObject> March(Message::HMarchType type, int64_t id = kMarch, int64_t owner = kStranger) {
    auto record = Record(id);
    record->HMarch(Message::MapObjectHMarch::New());
    auto& march = *record->HMarch();
    march.PlayerId(owner);
    march.PlayerName("Tom");
    march.MarchType(type);
    march.MarchState(Message::HS_MOVING);
    march.SoliderList({Message::ArmyInfo::New()});
    march.SoliderList()[0]->SoldierId(1);
    if (type == Message::HM_ESCORT) {
      march.Escort(Message::DHMarchEscort::New());
      march.Escort()->Rare(1);
    }
    march.Path(Message::HMarchPathInfo::New());
    march.Path()->RoutePosList({East(0), East(20)});
    march.Path()->Pos(East(0));
    march.Path()->Speed(10'000);
    return record;
  }
  static Held<Message::MapObject> Line(int64_t id = kLine) {
    auto record = Record(id);
    record->MarchLine(Message::MapObjectMarchLine::New());
    auto& line = *record->MarchLine();
    line.TargetObjId(kPlayer);  // a device of no quality keeps no others
    line.MarchObjId(kMarch);
    line.PlayerId(kStranger);
    line.PathPointList({East(0), East(20)});
    // Cells of 10 units, 140 to a row: x 25 and z 31 would give 3 * 140 + 2 = 422.
    line.ViewIdList({int32_t(kStart.z / 10) * 140 + int32_t(kStart.x / 10)});
    return record;
  }
  static Held<Message::Vector2Msg> East(float units) { return MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(units, 0, 0)); }

 protected:
  MarchesTest() : KindsTest(MarchFiles(), kMarchRows) {
    FightShared::Clear();
    Facade::MapSetting::ShowMarchLine = true;
  }
  // The flag is static and would otherwise stay on for the tests that follow.
  ~MarchesTest() override { Facade::MapSetting::ShowMarchLine = false; }

  static auto& Center() { return ::ECS::Zarn::CommandCenter::Inst(); }
  // Those for that object since the last call, without their "CmdArmy": "Create Move".
  static std::string Posted(int64_t id = kMarch) {
    std::string names;
    for (const auto& cmd : Center().WaitingCommands()) {
      const auto& command = *cmd;
      std::string name = host::ShortName(typeid(command));
      if (cmd->ObjectID == id) names += (names.empty() ? "" : " ") + name.substr(name.starts_with("CmdArmy") ? 7 : 3);
    }
    // This drops the commands of other objects too, so a second call for another id finds none of
    // them.
    Center().Clear();
    return names;
  }
  template <class Cmd>
  static Cmd Last() {
    // Stays default-constructed if no such command waits; otherwise the latest match wins. The
    // queue is left as it was.
    Cmd last;
    for (const auto& cmd : Center().WaitingCommands())
      if (auto* found = dynamic_cast<Cmd*>(cmd.get())) last = *found;
    return last;
  }
  // Steps of 0.05 seconds: 1.5 gives 30 frames, and less than 0.025 rounds to none.
  void Wait(float seconds) { Frames(int(std::lround(seconds * 20)), 0.05f); }
};

}  // namespace SlgGame
