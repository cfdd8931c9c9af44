#pragma once
// For tests and benchmarks: a loaded map with MapModMain running on it, an empty config database, and in place of the
// connection a list of what was sent. The player is kPlayer on server 1, map "1"; the camera looks at kStart from 50.
//
//   auto mine = Record(300001, 2, 0);  mine->Mine(...);      the header is done; the place is counted from kStart
//   MapObjBase* obj = Show(mine);                           through a real view, until its content shows
//   Change(mine, eSMOCT_Del);
#include <deque>
#include <map>

#include "config/CommonParam.h"
#include "config/TableManager.h"
#include "config/TableWriter.h"
#include "data/SQLiteHelper.h"
#include "engine/core/ClearMode.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "facade/Localize.h"
#include "host/base/Text.h"
#include "localization/LangMainMod.h"
#include "localization/LocalizationMod.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/view/testing/ViewRig.h"

namespace SlgGame {

class ObjectsRig : public Velkin::BigSceneFx::ViewRig {
 public:
  template <class T>
  using Held = Message::Held<T>;
  using Records = std::vector<Held<Message::MapObject>>;
  static constexpr int64_t kPlayer = 100'001;

  // `rows` as for Rows: they are there before the map loads.
  explicit ObjectsRig(Files files = {}, std::string_view rows = "{}") : ViewRig(std::move(files)) {
    // It has no cities and no texts but a test's own, of which the modules would complain as they start.
    host::Console::Filter(host::LogType::Exception);
    TableMain::TableUtil::TableManager::Clear(), CommonParamUtil::Clear();
    ZSqlite::SQLiteHelper::Initialize(":memory:", nullptr, [this](const std::string& text) { tableErrors.push_back(text); }, false);
    Rows(rows);
    AddBattleParameters();
    Facade::Message::DoRegister = [this](int32_t id, const Facade::Message::Handler& handler) { handlers_[id] += handler; };
    Facade::Message::DoUnregister = [this](int32_t id, const Facade::Message::Handler& handler) { handlers_[id] -= handler; };
    Facade::Message::CallMsg = [this](uint32_t, const Facade::Message::Object& message) { Recv(message); };
    Facade::Message::DoPushMsg = Facade::Message::DoSendMsgDirectly = [this](const Facade::Message::Object& message) {
      if (keepSent) sent.push_back({message->MessageID(), message->Bytes()});
    };
    Velkin::BigSceneFx::LayerProfiles::Inst->ConfigList.push_back({.name = "LayerDynamic", .needCreateContentQueue = true});

    map->UnloadBigScene();
    GameState::EnterState(GameState::NORMAL), GameState::HomeState(EHomeState::OutHome);
    VlkGame::Facade::Common::External::NextFrameExecute = nullptr;
    Run(LangMainMod::Inst());
    LocalizationMod::Inst().InitializeOnLaunch(), Facade::Localize::OnLangInited();
    Run(VlkGame::TimerMod::Inst()), Run(module);
    player.PlayerId = kPlayer, player.DestServerId = 1, player.MapConfID = "1";
    module.MapLod = module.ViewLod = 2, module.ViewPos = kStart;
    host::GameObject::Create("modules")->AddComponent<Driver>()->rig = this;
    Enter();
    host::Console::Filter(host::LogType::Log);
    log.Take();
  }
  ~ObjectsRig() override {
    registry.RemoveAllFakeObj();
    registry.RemoveAllMapObj();
    map->UnloadBigScene();
    module.Clear(ClearMode::ForLogin);
    for (auto running = modules_.rbegin(); running != modules_.rend(); ++running) (*running)->Dispose();
    modules_.clear();
    registry.EnableViewportRequest = false;
    player.MyCastle = nullptr;
    VlkGame::Facade::Common::External::NextFrameExecute = nullptr;
    Facade::Message::DoRegister = Facade::Message::DoUnregister = nullptr;
    Facade::Message::DoPushMsg = Facade::Message::DoSendMsgDirectly = nullptr, Facade::Message::CallMsg = nullptr;
    ZSqlite::SQLiteHelper::OnError = nullptr;
    ZSqlite::SQLiteHelper::Instance()->CloseSql();
    TableMain::TableUtil::TableManager::Clear(), CommonParamUtil::Clear();
  }

  // Starts another module, which then takes part in the frames.
  void Run(VlkGame::AbstractModule& other) { modules_.emplace_back(&other)->Start(); }
  // R"({"Map_Mark": [{"id": 1, "MarkType": 2}]})"
  static void Rows(std::string_view json) { TableMain::TableUtil::TableWriter::Write(*ZSqlite::SQLiteHelper::sqlConnection, json); }

  static Held<Message::MapObject> Record(int64_t id, float east = 0, float north = 0) {
    auto simple = Message::SimpleMapObject::New();
    simple->ObjId(id), simple->Version(1);
    auto header = Message::MapObjectHead::New();
    header->SimpleMapObj(simple), header->ObjType(MapObjRule::ToServerObjTypeDefine(id));
    header->ServerId(1), header->MapConfId("1");
    header->Pos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(east, 0, north)));
    auto record = Message::MapObject::New();
    record->ObjHeader(header);
    return record;
  }

  void Recv(const Facade::Message::Object& message) { handlers_[int32_t(message->MessageID())](message); }
  // Sends a request for the view, and answers its serial.
  int32_t Ask() { return registry.ReqSimpleObjData(kStart.x, kStart.z, 2, 2), registry.RequestingSerialNum(); }
  static Held<Message::SCRetSimpleMapData> SimpleReply(int32_t serial, const Records& records, int32_t messages = 1) {
    std::vector<Message::SimpleMapObject*> listed;
    for (const auto& record : records) listed.push_back(record->ObjHeader()->SimpleMapObj());
    auto reply = Message::SCRetSimpleMapData::New();
    reply->SerNum(serial), reply->TotalMsgCnt(messages), reply->SimpleMapObjsList(listed);
    return Message::Copy(*reply);
  }
  static Held<Message::SCRetFullMapData> FullReply(int32_t serial, const Records& records, int32_t messages = 1) {
    auto reply = Message::SCRetFullMapData::New();
    reply->SerNum(serial), reply->TotalMsgCnt(messages), reply->MapObjsList(records);
    return Message::Copy(*reply);
  }
  // A whole view that holds these. No frame passes.
  void View(const Records& records) {
    const int32_t serial = Ask();
    Recv(SimpleReply(serial, records)), Recv(FullReply(serial, records));
  }
  // Those of earlier views go out of sight: show several together.
  void Show(const Records& records) { View(records), Settle(); }
  MapObjBase* Show(const Held<Message::MapObject>& record) {
    return Show(Records{record}), registry.GetMapObj(MapObjMgrMod::IdOf(record.get()));
  }
  // Under the next version. One frame passes.
  void Change(const Held<Message::MapObject>& record, Message::SyncMapObjChangeType type = Message::eSMOCT_Update,
              Message::SyncMapObjReasonType reason = Message::eSMORT_None) {
    auto* simple = record->ObjHeader()->SimpleMapObj();
    simple->Version(simple->Version() + 1);
    auto change = Message::SCMapObjChanged::New();
    change->ChangeType(type), change->Reason(reason), change->MapObj(Message::Copy(*record));
    Recv(change);
    Frames();
  }
  // Until new nodes are culled and their contents shown. Models load later: wait with Until.
  void Settle() {
    Frames(2);
    map->Active->ForceCullingNextFrame(true);
    Frames(4);
  }
  // 1 is map level 1, 30 and 50 level 2 (view levels 2 and 3), 200 level 3, 405 level 4.
  void Zoom(float distance) { Control().ResetPos(kStart, distance), Settle(); }

  // Takes those of that class out of `sent`.
  template <class T>
  std::vector<Held<T>> Sent() {
    std::vector<Held<T>> found;
    std::erase_if(sent, [&](const auto& message) {
      auto copy = T::New();
      return copy->MessageID() == message.first && (found.emplace_back(copy)->MergeFrom(message.second), true);
    });
    return found;
  }

  MapModMain& module = MapModMain::Inst();
  MapObjMgrMod& registry = MapObjMgrMod::Inst();
  PlayerBaseDataMain& player = PlayerBaseDataMain::Inst();
  std::vector<std::pair<uint32_t, std::vector<uint8_t>>> sent;
  bool keepSent = true;
  std::vector<std::string> tableErrors;  // rows that were missed

 protected:
  std::vector<VlkGame::AbstractModule*> modules_;

 private:
  struct Driver : host::Component {
    ObjectsRig* rig = nullptr;
    unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
    void Update() override {
      std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)();
      for (auto* running : rig->modules_) running->Update();
    }
    void LateUpdate() override {
      for (auto* running : rig->modules_) running->LateUpdate();
    }
  };

  // No map is entered without these. They come after the test's own, which thus win.
  static void AddBattleParameters() {
    int id = 9000;
    for (std::string_view key : host::Split(
             "team_move_angle_determine team_turn_rotate_speed team_turn_rotate_delay_time team_radius_vary team_radius_key "
             "fight_site_space change_embattle_distance Min_Battle_Damage_Random_Offset Max_Battle_Damage_Random_Offset "
             "PowerMax RoundTime BloodStripColour TroopsWorldShowColorRZ TroopsWorldShowColorJL TroopsWorldShowColorSZ "
             "TroopsWorldShowColorXL TroopsShadowTranslucent TroopsShadowHeight TroopsWorldShowRandom RetreatSuccessDistance "
             "MyArmyFarViewResName OtherArmyFarViewResName MonsterFarViewResName GatherMonsterFarViewResName NPCFarViewResName"
             " MarchModel_Attack MarchModel_Collect MarchModel_Spy MarchModel_Discovery MarchModel_AttackPerform "
             "BattleFieldMappingScale BattleModelMappingScale AttackColor DefenceColor AllyColor MoveSpeedInBattleField",
             " "))
      Rows(Format(R"({{"Battle_GameParams": [{{"id": {0}, "key": "{1}", "value": "{2}"}}]}})", ++id, key,
                  key == "fight_site_space" ? "1_1" : "1"));
    Rows(
        R"({"Common_Params": [{"id": 9000, "ParameterName": "FuncResPackage_BigMapMonster", "ParameterValue": "Monster.prefab"}]})");
  }

  std::map<int32_t, Action<const Facade::Message::Object&>> handlers_;
};

}  // namespace SlgGame
