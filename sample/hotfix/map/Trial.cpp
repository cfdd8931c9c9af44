#include "sample/hotfix/map/Trial.h"

#include "army/StrategyCenter.h"
#include "battle/combat/CDead.h"
#include "config/tables/TableMapPos_InstanceDeploy.h"
#include "engine/core/TimerMod.h"
#include "facade/Wiring.h"
#include "host/objects/GameObject.h"
#include "messages/game/MsgDef.h"
#include "messages/game/map_objects.h"
#include "messages/game/map_sync.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/map/Pick.h"
#include "sample/hotfix/map/SiteSearch.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/client/MapSceneMonster.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec2;
using host::Vec3;
using VlkGame::TimerMod;

namespace SlgGame::Hotfix {
namespace {

constexpr int64_t kRow = 1, kRun = 77, kClearing = 2;
constexpr int32_t kTroopModel = 950;

// A kind of this half's own, with a layer of its own.
class Troop : public MapObjBase, public IInsObj {
 public:
  static constexpr KindInfo Kind{
      .type = eMapObjType::Hero, .clickType = MapConst::ClickType_MyHero, .states = KindInfo::ModelAt(1, 3)};

  eMapObjType ObjType() const override { return Kind.type; }
  Vec3 Position() const override { return place_->Position; }
  MapObjBase* MapObj() override { return this; }
  SlgGame::InsObjComponent* InsObjComponent() const override { return place_; }
  void CreateNode() override { Kind.CreateNode(*this); }
  void RemoveNode(bool destroyed) override {
    Kind.RemoveNode(*this);
    MapObjBase::RemoveNode(destroyed);
  }

  bool FakeInit(const std::any& deployId) override {
    model_->SetModel(kTroopModel);
    place_->DeployCfgId(std::any_cast<int64_t>(deployId));
    if (node) Map::NodeHelper::SetPosition(node, Position().x, Position().y, Position().z, false);
    Carry(Position());
    return place_->IsLoadSucceed;
  }
  void Carry(const Vec3& to) {
    if (host::GameObject* root = baseContent ? static_cast<CommonContent*>(baseContent)->MainGO() : nullptr)
      root->transform()->Position(to);
  }

 private:
  SlgGame::InsObjComponent* const place_ = AddComponent<SlgGame::InsObjComponent>();
  MapObjModelInfoComponent* const model_ = AddComponent<MapObjModelInfoComponent>();
};

class TroopContent : public CommonObjectContent<Troop> {
 public:
  TroopContent() {
    MakeResProxy<CommonContentResProxy>(this);
    MakeFSM<ObjectViewFSM<TroopContent, Troop>>(this)->RegisterState(EObjectViewStateType::Model, std::make_shared<Shown>());
  }

 private:
  struct Shown : ObjectViewState<TroopContent, Troop> {
    void OnEnable(TroopContent* owner) override { owner->BaseResProxy->ShowModel(); }
    void OnDisable(TroopContent* owner) override { owner->BaseResProxy->HideModel(); }
  };
};

InstanceObjMod& Instance() { return InstanceObjMod::Inst(); }

void MakeTroopLayer() {
  auto& layers = Map::LayerSystem::Inst();
  if (layers.GetLayer(Troop::Kind.type)) return;
  auto handler = std::make_unique<MapObjectLayerHandler<Troop, TroopContent>>();
  layers.CreateMapObjLayer(std::move(handler), MapModMain::Inst().LayerMapObject, {Troop::Kind.type})
      ->Init({.scene = Map::ActiveScene()});
}

Vec3 Centre() {
  const CreateSeat& first = *Instance().SeatMgr->GetObjectByIndex(0);
  const auto& offset = first.DeployCfg()->LocalPosition;
  return first.Position() - Vec3(offset[0], offset[1], offset[2]);
}

void GoThere(Func<void> arrived = {}) { MapPlay::Inst().GoTo({Centre().x, Centre().z}, 42, Lang::Get("name_trial"), arrived); }

void PlaceMonsters(const Vec3& centre) {
  const auto rows = InstanceObjMod::GetInstanceDeployByType(kRow, std::array{eInstanceDeployType::Monster});
  for (const auto* row : rows.value()) {
    const auto& aside = row->LocalPosition;
    MapSceneMonsterMgr::GetInstance().UpdateOrCreateObj(0, {.MonsterDeployID = row->Param1,
                                                            .Position = centre + Vec3(aside[0], aside[1], aside[2]),
                                                            .Rotation = host::FromEuler({0, row->Rotation[1], 0}),
                                                            .Size = {3, 3},
                                                            .CareMoveCityCollider = true});
  }
}

}  // namespace

Trial& Trial::Inst() {
  static Trial inst;
  return inst;
}

bool Trial::Runs() const { return Instance().IsInInstance; }

void Trial::Enter() {
  if (Runs() && Instance().InstanceId == 0) return GoThere();
  Leave();  // one that has begun
  SiteSearch::Inst().End();
  MakeTroopLayer();
  Facade::Message::Reg(Message::MsgDef::SCFakeMapObj, {this, &Trial::OnRecords});
  Instance().Start();
  Instance().EnterInstance(0, kRow, InstanceTypeDefine::IPT_Prairie);
  Instance().SeatMgr->LoadCreateSeat();
  Instance().SeatMgr->RefreshVisible(true);
  Map::ActiveScene()->CreateBreakingArea(kClearing, Centre(), 10, 0,
                                         MapConst::SceneResType_Filter_Tree | MapConst::SceneResType_Filter_Grass);
  PlaceMonsters(Centre());
  Instance().AddInsObj(MapObjMgrMod::Inst().CreateFakeObj<Troop>(seat_ = Instance().SeatMgr->GetObjectByIndex(0)->id));

  MapOrders::Inst().Select(nullptr);
  MapOrders::Inst().Menu({{"order_begin", {this, &Trial::Begin}}, {"order_leave", [this] {
                                                                     Leave();
                                                                     MapPlay::Inst().GoHome();
                                                                   }}});
  News::Task("news_seats");
  GoThere();
}

void Trial::Leave() {
  if (!Runs()) return;
  Facade::Message::UnReg(Message::MsgDef::SCFakeMapObj, {this, &Trial::OnRecords});
  MapSceneMonsterMgr::GetInstance().RemoveAllObj();
  Instance().ExitInstance();
  Instance().Dispose();
  if (MapModMain::Inst().IsLoaded) Map::ActiveScene()->RemoveBreakingTreeArea(kClearing);
  MapOrders::Inst().Menu({});
  News::Task(nullptr);
  TimerMod::RemoveTimeaction({this, &Trial::Strike});
}

void Trial::Seat(int64_t deployId) {
  if (Instance().InstanceId != 0) return;
  Instance().SwapFakeInsMyArmy(std::exchange(seat_, deployId), deployId);
  News::Say("news_seat", Instance().SeatMgr->GetObject(deployId)->Seat + 1);
}

bool Trial::BeginDragging(Vec2 point) {
  auto* troop = Instance().GetInsObjByDeployId<Troop>(seat_);
  return Instance().InstanceId == 0 && troop && Pick(point) == troop;
}

void Trial::Drag(Vec2 point, bool letGo) {
  auto* troop = Instance().GetInsObjByDeployId<Troop>(seat_);
  if (!troop) return;
  Vec3 ground = troop->Position();
  Map::ActiveScene()->GetScreenGroundPos(Vec3(point, 0), ground);
  troop->Carry(letGo ? troop->Position() : ground);
  if (!letGo) return;
  if (const CreateSeat* seat = Instance().SeatMgr->GetNearestObj(ground, 2); seat && seat->id != seat_) Seat(seat->id);
}

void Trial::PutBack() {
  if (auto* troop = Instance().GetInsObjByDeployId<Troop>(seat_)) troop->Carry(troop->Position());
}

// Not before he sees it.
void Trial::Begin() {
  constexpr float kNear = 60;
  const auto& view = Map::ActiveScene()->currentKnow;
  view.ViewDist + glm::distance(view.ViewPos, Centre()) < kNear ? Start() : GoThere({this, &Trial::Start});
}

void Trial::Start() {
  if (!Runs() || Instance().InstanceId != 0) return;
  Instance().StartInstance(kRun);
  Instance().SeatMgr->RefreshVisible(false);
  News::Task(nullptr);
  MapOrders::Inst().Menu({MapOrders::Inst().Menu().back()});  // he can only leave now
  auto request = Message::CSDoActionCallBack::New();
  request->ParamsList({"trial.begin"});
  Facade::Message::PushMsg(request);
}

// The server names a troop for each seat.
void Trial::OnRecords(const Facade::Message::Object& message) {
  auto* records = MessageAs<Message::SCFakeMapObj>(message);
  if (!records) return;
  for (const auto* entry : records->FakeMarchList()) {
    const auto* head = entry->FakeObj() ? entry->FakeObj()->ObjHeader() : nullptr;
    if (!head || !head->InstanceData() || head->InstanceData()->InstanceDeployId() != seat_) continue;
    if (!Instance().UpdateOrCreateInsObj(*entry->FakeObj())) continue;
    News::Say("news_trial");
    blows_ = 0;
    TimerMod::SetTimeout({this, &Trial::Strike}, 1);
  }
}

void Trial::Strike() {
  const auto& monsters = MapSceneMonsterMgr::GetInstance().MapSceneMonsterDic;
  if (monsters.empty()) return;  // as after a lost connection
  MapSceneMonster* ogre = monsters.begin()->second;
  EffectSlot::PlayAt("Eff_hit.prefab", ogre->Position());
  if (++blows_ < 4) return TimerMod::SetTimeout({this, &Trial::Strike}, 0.8f);
  StrategyCenter::Death(ogre, true, false, ECS::Zarn::EDeadAction::EffectAndAnimation);
  News::Say("news_trial_won");
}

}  // namespace SlgGame::Hotfix
