// The life of an object of each kind. A new kind adds a row.
#include "engine/core/TimerMod.h"
#include "facade/Player.h"
#include "game/OpStateMain.h"
#include "game/TimerModPasueBack.h"
#include "host/draw/PropertyBlock.h"
#include "host/draw/Renderer.h"
#include "render/effects/EffectMgr.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/building/MapBuild.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/AllianceRecords.h"
#include "worldmap/objects/testing/EventKinds.h"
#include "worldmap/objects/testing/MarchesTest.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {
namespace {

using namespace Message;
using Velkin::BigSceneFx::NodeHelper;
using Velkin::BigSceneFx::View::VF;

// One row of kKinds, which both tests below run through. The record function has to build a fresh
// record on each call, because change edits it in place. The first test calls it for id and for id
// + 1, the second for id alone.
struct Kind {
  const char* name;
  int64_t id;                             // and the next one is of the same kind
  Held<MapObject> (*record)(int64_t id);  // at kStart
  void (*change)(MapObject&);             // as much as it can: what starts effects, timers and widgets
  // One letter for each distance the first test zooms to, in that order: "MMI-" is a model at 1
  // and at 30, an icon at 200 and neither at 405. The second letter is also what the object must
  // show when it first appears.
  const char* states;                     // at map levels 1 to 4: Model, Icon, or '-' for Hide and none
  KindsRig::Files files = {};             // beside those of KindsRig
  const char* rows = "{}";
};

// Edits the header alone, which is why kinds as different as mines, castles and bosses can share
// it. The record must have a header, since it is dereferenced here.
void Besiege(MapObject& record) {
  MapObjectHead& head = *record.ObjHeader();
  head.GoingPlayerIdList({KindsRig::kPlayer});
  head.GoingAttackMarhcNum(1);
  head.ExpandBatGround(true);
  head.BatState(true);
}

using Alliance = AllianceRecords;

// The least that a building needs.
class Plain : public MapBuild {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::Drop,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_Drop,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 3)};
  Plain() : MapBuild(Kind) {}
  float BoundRadius() const override { return HalfModelWidth(); }
  // Takes the model id from the record's Bounty part before the base class loads the rest. A
  // record of this kind must therefore carry that part, as those of PlainRecord do.
  bool LoadData(const MapObject& record) override {
    _modelInfoData->SetModel(record.Bounty()->ModelId());
    return MapBuild::LoadData(record);
  }
};
using PlainProxy = CommonContentResProxyWithLodAndEffect;
struct PlainContent : BuildingContent<Plain, PlainProxy> {
  PlainContent()
      : BuildingContent(
            std::make_shared<BuildingModelState<Plain, PlainProxy>>(EHeadUIType::MapSimpleObjName, EHeadUIType::SelectMapBuild)) {}
};
MAP_KIND(Drop, Plain, MapObjectLayerHandler<Plain, PlainContent>);

// The part has to be set before a model id can be written through it. The row's change later turns
// 101 into 201, so the model is exchanged while the object is shown.
Held<MapObject> PlainRecord(int64_t id) {
  auto record = KindsRig::Record(id);
  record->Bounty(MapObjectBounty::New());
  record->Bounty()->ModelId(101);
  return record;
}

// Sets everything at once because flag, fortress and field share it and react to different things:
// the kernel gives a fortress its dome, while the number of players starts the effect of a field
// at work.
void Stir(MapObject& record) {
  MapObjectAllianceBuilding& building = *record.AllianceBuilding();
  building.State(BUILD_STATE_BUILD);
  building.Fire(true);
  building.Battle(true);
  building.MapCityKernel(true);
  building.PlayerNum(1);
}

// Rows may share an id, as the three monsters and the three alliance buildings do, because a test
// shows objects of one row only. The monsters differ in the first argument of Monster.
const Kind kKinds[] = {
    {"Mine", 300'001, [](int64_t id) { return KindsRig::Mine(401, id); },
     [](MapObject& record) {
       Besiege(record);
       record.Mine()->MarchObjId(200'001);
     },
     "MM--"},
    {"Plain", 600'001, PlainRecord, [](MapObject& record) { record.Bounty()->ModelId(201); }, "MMM-"},
    {"Castle", 100'002, [](int64_t id) { return KindsRig::Castle(id); },
     [](MapObject& record) {
       Besiege(record);
       record.Castle()->Lv(2);
       // CastleSt_Fire is used as the position of a bit and not as a mask, hence the shift.
       record.Castle()->BitState(1 << CastleSt_Fire);
     },
     "MMMM"},
    {"Flag", Alliance::kBuilding, [](int64_t id) { return Alliance::Building(Alliance::kFlag, id); }, Stir, "MM--",
     Alliance::Files(), Alliance::kRows},
    {"Fortress", Alliance::kBuilding, [](int64_t id) { return Alliance::Building(Alliance::kFortress, id); }, Stir, "MMMM",
     Alliance::Files(), Alliance::kRows},
    {"Field", Alliance::kBuilding, [](int64_t id) { return Alliance::Building(Alliance::kWood, id); }, Stir, "MMM-",
     Alliance::Files(), Alliance::kRows},
    {"Trap", Alliance::kTrap, [](int64_t id) { return Alliance::Trap(1, id); },
     [](MapObject& record) { record.AllianceTrap()->State(2); }, "-M--", Alliance::Files(), Alliance::kRows},
    {"WorldBoss", 400'001, [](int64_t id) { return KindsRig::Monster(5, id); },
     [](MapObject& record) { record.Monster()->Status(MonsterStat_Fighting); }, "-M--"},
    {"CityBoss", 400'001, [](int64_t id) { return KindsRig::Monster(10, id); }, Besiege, "-M--"},
    {"SummonedMonster", 400'001, [](int64_t id) { return KindsRig::Monster(8, id); }, Besiege, "-M--"},
    {"Bounty", EventKinds::kBounty, EventKinds::Bounty, EventKinds::Dig, "MM--", EventKinds::Files(), EventKinds::kRows},
    {"CityFlag", EventKinds::kFlag, EventKinds::Flag, Besiege, "MM--", EventKinds::Files(), EventKinds::kRows},
    {"WormTower", EventKinds::kTower, EventKinds::Tower, [](MapObject& record) { record.WormTower()->ActId(2); }, "MM--",
     EventKinds::Files(), EventKinds::kRows},
    {"WormVortex", EventKinds::kVortex, EventKinds::Vortex, Besiege, "MM--", EventKinds::Files(), EventKinds::kRows},
    {"Arsenal", EventKinds::kArsenal, EventKinds::Arsenal, Besiege, "MMMM", EventKinds::Files(), EventKinds::kRows},
    {"Drop", EventKinds::kDrop, EventKinds::Drop, Besiege, "MM--", EventKinds::Files(), EventKinds::kRows},
    {"March",
     200'001,
     [](int64_t id) { return MarchesTest::March(HM_BATTLE, id); },
     [](MapObject& record) { record.HMarch()->MarchState(HS_BATTLE_WORKING); },
     "MMI-",
     {},
     MarchesTest::kMarchRows},
    {"Escort", 200'001, [](int64_t id) { return MarchesTest::March(HM_ESCORT, id); },
     [](MapObject& record) { record.HMarch()->Escort()->PlunderedCnt(2); }, "MMI-", MarchesTest::MarchFiles(),
     MarchesTest::kMarchRows},
    {"MarchLine", 2'800'001, MarchesTest::Line, [](MapObject& record) { record.MarchLine()->AllianceId(7); }, "-MM-"},
};

class KindLife : public KindsTest, public testing::WithParamInterface<Kind> {
 protected:
  // GoogleTest sets the parameter before it constructs the fixture, so the kind's files and rows
  // can already go to the base class here.
  KindLife() : KindsTest(GetParam().files, GetParam().rows) {}

  // Uses the number of the state as an index: 1 gives M, 2 gives I, 0 and 3 give a dash. An object
  // without content gives a dash too, so hidden and released look alike here. A further state
  // would need a further letter.
  static char StateOf(const MapObjBase* obj) {
    return obj->baseContent ? "-MI-"[size_t(ContentOf(obj).BaseFSM->CurrentStateType())] : '-';
  }
  // A tally to compare before and after a life: whatever is left over fails the test, and the text
  // tells which sort it was. Handles are found by asking for each number from 1 to 199, and timers
  // are the sum of both timer modules.
  std::string InUse() {
    int handles = 0;
    for (int handle = 1; handle < 200; ++handle) handles += VF::GetSafeObj(handle) != nullptr;
    return Format("{0} nodes, {1} handles, {2} widgets, {3} effects, {4} timers", NodeHelper::NodeCount(), handles, widgets.size(),
                  Zarn::Effect::EffectMgr::Inst().PlayingCount(),
                  VlkGame::TimerMod::Functions().size() + TimerModPasueBack::Functions().size());
  }
  // Tells whether the object still looks selected, by its ring or by a part whose colour factor is
  // other than 1. A part without a property block, or whose block lacks that property, counts as
  // unmarked.
  static bool IsMarked(const MapObjBase* obj) {
    CommonContentResProxy& proxy = *ContentOf(obj).BaseResProxy;
    auto pulses = [](const host::Renderer* part) {
      const host::PropertyBlock* look = part->GetPropertyBlock();
      return look && look->HasProperty("_BaseColorIndensity") && look->GetFloat("_BaseColorIndensity") != 1;
    };
    return proxy.ColliderRingVisiable() ||
           std::ranges::any_of(proxy.MainGo()->GetComponentsInChildren<host::Renderer>(true), pulses);
  }
  // What is seen of it.
  std::string Sight(const MapObjBase* obj) {
    std::string sight;
    // Widgets and effects are counted for the whole test, not for obj alone, so the answer
    // describes one object only while no other is shown.
    for (auto [id, type] : widgets) sight += Format("widget {0} ", int(type));
    const host::GameObject* root = obj->baseContent ? ContentOf(obj).MainGO() : nullptr;
    if (root)
      for (auto* part : root->GetComponentsInChildren<host::Renderer>(false))
        if (part->Enabled()) sight += part->gameObject()->Name() + " ";
    const int effects = Zarn::Effect::EffectMgr::Inst().PlayingCount();
    return effects ? sight + Format("{0} effects", effects) : sight;
  }
  auto WidgetTypes() {
    std::vector<EHeadUIType> types;
    // The order of widgets is kept, so comparing two such lists checks order and repeats as well
    // as types.
    for (auto [id, type] : widgets) types.push_back(type);
    return types;
  }
};

TEST_P(KindLife, AppearsChangesZoomsVanishesAndServesAgain) {
  const Kind& kind = GetParam();
  const std::string before = InUse();
  std::optional<std::vector<EHeadUIType>> firstWidgets;
  Velkin::BigSceneFx::Content* firstContent = nullptr;

  for (int64_t id : {kind.id, kind.id + 1}) {
    SCOPED_TRACE(id);
    auto record = kind.record(id);
    MapObjBase* obj = ShowAs<MapObjBase>(record);
    ASSERT_TRUE(obj);
    Until([&] { return obj->IsLoadedAndVisible(); });
    FinishLoads();
    EXPECT_EQ(StateOf(obj), kind.states[1]);
    // The second gets the content of the first, and nothing of its past.
    if (!firstContent) {
      firstContent = obj->baseContent;
      firstWidgets = WidgetTypes();
    }
    // In the first round these two compare with what was just stored and hold by themselves. They
    // matter in the second, where reused content must bring the same widgets.
    EXPECT_EQ(obj->baseContent, firstContent);
    EXPECT_EQ(WidgetTypes(), *firstWidgets);
    EXPECT_FALSE(IsMarked(obj));

    // It is selected, and no longer once the player is far away.
    obj->EventHandler().Notify_Select(true, true);
    std::string states;
    for (float distance : {1.0f, 30.0f, 200.0f, 405.0f}) {
      Zoom(distance);
      states += StateOf(obj);
    }
    EXPECT_EQ(states, kind.states);
    // The selection ends while the camera is at 405, where many kinds have no model. Coming back
    // to 30 must not revive the pulse or the ring.
    obj->EventHandler().Notify_Select(false, true);
    Zoom(30);
    EXPECT_FALSE(IsMarked(obj));
    Show(record);
    FinishLoads();
    EXPECT_EQ(WidgetTypes(), *firstWidgets);

    obj->EventHandler().Notify_Select(id == kind.id, true);  // the first changes its looks while it pulses
    kind.change(*record);
    Change(record);
    // Hidden, the second leaves nothing behind, though its content waits for it to come back.
    if (id != kind.id) {
      FinishLoads();
      Seconds(3);
      // Set before hiding so that the content stays: Sight then has a root whose renderers it can
      // look through, and does not pass merely because the content is gone.
      obj->baseContent->ReleaseMode = Velkin::BigSceneFx::EContentReleaseMode::DelayReleaseByTimeAndPos;
      for (eOpState state : {eOpState::MoveCity, eOpState::AllianceTrap, eOpState::Normal}) {
        OpStateMain::CurrentState = state;
        obj->EventHandler().Notify_OpStateChanged();
        obj->ForceInVisible(true);
        Settle();
        FinishLoads();
        EXPECT_EQ(Sight(obj), "");
      }
      obj->ForceInVisible(false);
      Settle();
      FinishLoads();
    }

    // It goes in the midst of everything.
    obj->EventHandler().Notify_Select(true, true);
    obj->EventHandler().Notify_MarchTargetEnter(0, 1);
    registry.RemoveMapObj(id);
    // The object is still read after it has left the registry, to see that its content was let go
    // at once, before a frame has passed.
    EXPECT_EQ(obj->baseContent, nullptr);
    FinishLoads();
    // Loads under way end and two frames pass before the count, so that a late callback which
    // builds something for the vanished object is noticed.
    Frames(2);
    EXPECT_EQ(InUse(), before);
  }
}

// Removes the object from inside the hook that draws its widget, so whatever called the hook finds
// the object gone when the call returns.
TEST_P(KindLife, MayBeRemovedByWhoeverDrawsItsWidgets) {
  const int64_t id = GetParam().id;
  const std::string before = InUse();
  bool asked = false;
  // The capture named show copies the hook before it is replaced, so the new one calls the old and
  // not itself.
  MapMainFix::ShowOrRefreshHeadUI = [this, &asked, show = MapMainFix::ShowOrRefreshHeadUI](int32_t type, host::GameObject* follow,
                                                                                           ObjectDataBase* obj,
                                                                                           const MapMainFix::HeadUI& held) {
    asked = true;
    registry.RemoveMapObj(obj->id);
    return show(type, follow, obj, held);
  };
  Show(GetParam().record(id));
  EXPECT_EQ(registry.GetMapObj(id) == nullptr, asked) << "a few kinds have none at first";
  // Needed for kinds that asked for no widget. For the others the id is already gone, and removing
  // it again must do no harm.
  registry.RemoveMapObj(id);
  FinishLoads();
  Frames(2);
  EXPECT_EQ(InUse(), before);
}

// The name of a row becomes part of a test's name, so it must be unique and made of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(EachKind, KindLife, testing::ValuesIn(kKinds), [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace SlgGame
