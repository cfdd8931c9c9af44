/*
 * Sets up the global state that the map modules read, starts them, and plays the server's part
 * towards them. Handlers that the modules register are kept by message id, and Recv calls them
 * directly, so a reply is handled before Recv returns. What the modules send is kept as bytes in
 * `sent`. A view goes through Ask, SimpleReply and FullReply under one serial, and then needs
 * frames, which the Driver passes on to the running modules. The destructor takes the same state
 * down again, because the slots and singletons outlive the rig.
 */
#include "worldmap/objects/testing/ObjectsRig.h"

#include "config/CommonParam.h"
#include "config/TableManager.h"
#include "config/TableWriter.h"
#include "data/SQLiteHelper.h"
#include "engine/core/ClearMode.h"
#include "engine/core/TimerMod.h"
#include "engine/core/facade/Common.h"
#include "facade/Localize.h"
#include "game/GameState.h"
#include "host/base/Text.h"
#include "host/objects/GameObject.h"
#include "localization/LangMainMod.h"
#include "localization/LocalizationMod.h"
#include "messages/game/basics.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/data/LayerProfiles.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/CameraControlComponent.h"

namespace SlgGame {
namespace {

// No map is entered without these. They come after the test's own, which thus win.
void AddBattleParameters() {
  // The ids count up from 9001, so the first row is id 9001 with key team_move_angle_determine and
  // value 1. The literals below join into one string: a space must stay between two of them, or
  // two keys would merge.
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
    ObjectsRig::Rows(Format(R"({{"Battle_GameParams": [{{"id": {0}, "key": "{1}", "value": "{2}"}}]}})", ++id, key,
                            key == "fight_site_space" ? "1_1" : "1"));
  ObjectsRig::Rows(
      R"({"Common_Params": [{"id": 9000, "ParameterName": "FuncResPackage_BigMapMonster", "ParameterValue": "Monster.prefab"}]})");
}

}  // namespace

// Ties the modules to the host's frames: they run in the order in which they were started. No
// module may call Run from these loops, since a growing modules_ would invalidate them.
struct ObjectsRig::Driver : host::Component {
  ObjectsRig* rig = nullptr;
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override {
    // The slot is emptied before the call, so what a callback adds to it waits for the next frame.
    std::exchange(VlkGame::Facade::Common::External::NextFrameExecute, nullptr)();
    for (auto* running : rig->modules_) running->Update();
  }
  void LateUpdate() override {
    for (auto* running : rig->modules_) running->LateUpdate();
  }
};

// The order matters: the tables are filled and the message slots set before a module starts, and
// Enter comes last, when the modules run, the player is set and the Driver is in place.
ObjectsRig::ObjectsRig(Files files, std::string_view rows)
    : ViewRig(std::move(files)), module(MapModMain::Inst()), registry(MapObjMgrMod::Inst()), player(PlayerBaseDataMain::Inst()) {
  // It has no cities and no texts but a test's own, of which the modules would complain as they start.
  host::Console::Filter(host::LogType::Exception);
  TableMain::TableUtil::TableManager::Clear();
  CommonParamUtil::Clear();
  // An in-memory database, which must be open before Rows writes through its connection.
  ZSqlite::SQLiteHelper::Initialize(":memory:", nullptr, nullptr, false);
  Rows(rows);
  AddBattleParameters();
  Facade::Message::DoRegister = [this](int32_t id, const Facade::Message::Handler& handler) { handlers_[id] += handler; };
  Facade::Message::DoUnregister = [this](int32_t id, const Facade::Message::Handler& handler) { handlers_[id] -= handler; };
  // The id passed in is ignored: Recv goes by the message's own.
  Facade::Message::CallMsg = [this](uint32_t, const Facade::Message::Object& message) { Recv(message); };
  // Stored as bytes, so later changes to the message don't alter what was sent. Sent parses them
  // again.
  Facade::Message::DoPushMsg = Facade::Message::DoSendMsgDirectly = [this](const Facade::Message::Object& message) {
    if (keepSent) sent.push_back({message->MessageID(), message->Bytes()});
  };
  Velkin::BigSceneFx::LayerProfiles::Inst->ConfigList.push_back({.name = "LayerDynamic", .needCreateContentQueue = true});

  map->UnloadBigScene();
  GameState::EnterState(GameState::NORMAL);
  GameState::HomeState(EHomeState::OutHome);
  VlkGame::Facade::Common::External::NextFrameExecute = nullptr;
  Run(LangMainMod::Inst());
  LocalizationMod::Inst().InitializeOnLaunch();
  Facade::Localize::OnLangInited();
  Run(VlkGame::TimerMod::Inst());
  Run(module);
  // Server 1 and map "1" are also what Record writes into its headers.
  player.PlayerId = kPlayer;
  player.DestServerId = 1;
  player.MapConfID = "1";
  module.MapLod = module.ViewLod = 2;
  module.ViewPos = kStart;
  host::GameObject::Create("modules")->AddComponent<Driver>()->rig = this;
  Enter();
  host::Console::Filter(host::LogType::Log);
  // Drops what was logged during the setup, so that a test's check for an empty log starts from
  // nothing.
  log.Take();
}

ObjectsRig::~ObjectsRig() {
  // The objects go first, while the modules and message slots they may use still work.
  registry.RemoveAllFakeObj();
  registry.RemoveAllMapObj();
  map->UnloadBigScene();
  module.Clear(ClearMode::ForLogin);
  // In reverse, so a module that a test added is disposed before those that were running when it
  // started.
  for (auto running = modules_.rbegin(); running != modules_.rend(); ++running) (*running)->Dispose();
  modules_.clear();
  registry.EnableViewportRequest = false;
  player.MyCastle = nullptr;
  VlkGame::Facade::Common::External::NextFrameExecute = nullptr;
  // These lambdas hold `this`, so they must not outlive the rig. They are cleared after the
  // modules are disposed, which may still unregister handlers.
  Facade::Message::DoRegister = Facade::Message::DoUnregister = nullptr;
  Facade::Message::DoPushMsg = Facade::Message::DoSendMsgDirectly = nullptr;
  Facade::Message::CallMsg = nullptr;
  ZSqlite::SQLiteHelper::Instance()->CloseSql();
  TableMain::TableUtil::TableManager::Clear();
  CommonParamUtil::Clear();
}

// The module is listed before it starts. The rig keeps a bare pointer and disposes it at the end,
// so the module must outlive the rig.
void ObjectsRig::Run(VlkGame::AbstractModule& other) { modules_.emplace_back(&other)->Start(); }

void ObjectsRig::Rows(std::string_view json) {
  TableMain::TableUtil::TableWriter::Write(*ZSqlite::SQLiteHelper::sqlConnection, json);
}

ObjectsRig::Held<Message::MapObject> ObjectsRig::Record(int64_t id, float east, float north) {
  auto simple = Message::SimpleMapObject::New();
  simple->ObjId(id);
  simple->Version(1);
  auto header = Message::MapObjectHead::New();
  header->SimpleMapObj(simple);
  // The type follows from the id, so a test picks the kind of object by the id's range.
  header->ObjType(MapObjRule::ToServerObjTypeDefine(id));
  header->ServerId(1);
  header->MapConfId("1");
  header->Pos(MapUtils::ClientPosToMsgMapPos(kStart + host::Vec3(east, 0, north)));
  auto record = Message::MapObject::New();
  record->ObjHeader(header);
  return record;
}

// The serial is read after the request, so it is the one that the replies must carry.
int32_t ObjectsRig::Ask() {
  registry.ReqSimpleObjData(kStart.x, kStart.z, 2, 2);
  return registry.RequestingSerialNum();
}

ObjectsRig::Held<Message::SCRetSimpleMapData> ObjectsRig::SimpleReply(int32_t serial, const Records& records, int32_t messages) {
  std::vector<Message::SimpleMapObject*> listed;
  // These are the records' own heads, so ids and versions agree with those in the full reply.
  for (const auto& record : records) listed.push_back(record->ObjHeader()->SimpleMapObj());
  auto reply = Message::SCRetSimpleMapData::New();
  reply->SerNum(serial);
  reply->TotalMsgCnt(messages);
  reply->SimpleMapObjsList(listed);
  return Message::Copy(*reply);
}

ObjectsRig::Held<Message::SCRetFullMapData> ObjectsRig::FullReply(int32_t serial, const Records& records, int32_t messages) {
  auto reply = Message::SCRetFullMapData::New();
  reply->SerNum(serial);
  reply->TotalMsgCnt(messages);
  reply->MapObjsList(records);
  return Message::Copy(*reply);
}

void ObjectsRig::View(const Records& records) {
  const int32_t serial = Ask();
  Recv(SimpleReply(serial, records));
  Recv(FullReply(serial, records));
}

void ObjectsRig::Show(const Records& records) {
  View(records);
  Settle();
}

MapObjBase* ObjectsRig::Show(const Held<Message::MapObject>& record) {
  // Records{} picks the overload for lists; a bare record would call this method again without
  // end.
  Show(Records{record});
  return registry.GetMapObj(MapObjMgrMod::IdOf(record.get()));
}

void ObjectsRig::Change(const Held<Message::MapObject>& record, Message::SyncMapObjChangeType type,
                        Message::SyncMapObjReasonType reason) {
  auto* simple = record->ObjHeader()->SimpleMapObj();
  // Raises the version in the caller's record as well: a record from Record starts at 1, and two
  // changes send 2 and then 3.
  simple->Version(simple->Version() + 1);
  auto change = Message::SCMapObjChanged::New();
  change->ChangeType(type);
  change->Reason(reason);
  change->MapObj(Message::Copy(*record));
  Recv(change);
  Frames();
}

void ObjectsRig::Settle() {
  Frames(2);
  // Asked for after two frames, then given four more to take effect: six in total.
  map->Active->ForceCullingNextFrame(true);
  Frames(4);
}

void ObjectsRig::Zoom(float distance) {
  Control().ResetPos(kStart, distance);
  Settle();
}

}  // namespace SlgGame
