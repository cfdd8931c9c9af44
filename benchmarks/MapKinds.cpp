// What the map's objects cost once they are on the picture.
#include "benchmarks/Bench.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/mine/MapResMine.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsRig.h"

using namespace SlgGame;

namespace {

// So many mines of three models, all in view.
struct MineField : KindsRig {
  MineField() {
    keepSent = false;
    // Each prefab gets a mesh of its own, a single triangle, so the mines differ by model but cost
    // next to nothing to draw. It is set on the loaded asset, before any mine is cloned from it.
    for (const char* name : {"Farm.prefab", "Sawmill.prefab", "Quarry.prefab"}) {
      auto* mesh = Make<host::Mesh>();
      mesh->Vertices(std::vector<host::Vec3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
      mesh->Triangles(std::vector{0, 1, 2});
      resources->GetAssetSync<host::GameObject>(name)->GetComponent<host::MeshFilter>()->SharedMesh(mesh);
    }
    MapMainFix::ShowOrRefreshHeadUI = nullptr;
  }
  // Replaces the whole map by this many mines and returns once all of them are shown and at rest.
  // The camera is switched on first because a measurement may have left it off, and the wait below
  // needs mines in view.
  void Fill(int count) {
    Eye().Enabled(true);
    registry.RemoveAllMapObj();
    Records records;
    for (int i = 0; i < count; ++i)
      records.push_back(Mine(101 + i % 3 * 100, kMine + i, float(i % 50) / 10 - 2, float(i / 50) / 10 - 2));
    View(records);
    auto shows = [&](const auto& record) { return registry.GetMapObj(MapObjMgrMod::IdOf(record.get()))->IsLoadedAndVisible(); };
    // The patience grows with the count: 200 mines get up to 201 calls of Settle before this gives
    // up.
    for (int tries = 0; !std::ranges::all_of(records, shows); ++tries) {
      if (tries > count) throw std::runtime_error("the mines do not come into view");
      Settle();
    }
    // Loads still under way, and what follows them, would otherwise fall into the measurement.
    FinishLoads();
    Seconds(2);
  }
};

// The two sides need the same map, one after the other.
template <class Run>
std::string LargeBesideSmall(double aim, Run run) {
  // Both sizes run in the same field, since each Fill clears the one before. The empty other side
  // is there only because Ratio times pairs; just oursSeconds is used. A quotient of 1.148 with an
  // aim of 1.2 reads "1.15 (aim 1.2)".
  MineField field;
  auto seconds = [&](int count) {
    field.Fill(count);
    bench::Ratio timed;
    timed.Ours([&] { run(field); });
    timed.Theirs([] {});
    return timed.oursSeconds;
  };
  // Measured in a statement of its own, as C++ doesn't fix which operand of the division below
  // would run first.
  const double small = seconds(200);
  return Format("{0:F2} (aim {1})", seconds(2000) / small, aim);
}

// A content with nothing but a model state, which merely takes the mask. What remains to be
// measured is the way there, through the event handler and the state machine.
struct Listening : CommonObjectContent<MapResMine> {
  struct State : ObjectViewState<Listening, MapResMine> {
    void OnRefresh(Listening*, uint64_t mask) override { bench::Keep(mask); }
  };
  Listening() {
    MakeResProxy<CommonContentResProxy>(this);
    MakeFSM<ObjectViewFSM<Listening, MapResMine>>(this)->RegisterState(EObjectViewStateType::Model, std::make_shared<State>());
  }
};

// The end of the chain that the refresh is compared with; Relay passes the mask on to the next
// link.
struct Link {
  virtual ~Link() = default;
  virtual void Pass(uint64_t mask) { bench::Keep(mask); }
};
// Keep comes after the inner call, so that call can't be turned into a jump and each link costs a
// real call and return.
struct Relay : Link {
  void Pass(uint64_t mask) override {
    next->Pass(mask);
    bench::Keep(mask);
  }
  Link* next = nullptr;
};

// Runs it with a mine whose content is in its model state.
template <class Run>
auto WithListener(Run run) {
  // The content is registered, initialised and shown before the first refresh, and that one runs
  // before the measurement, so its first-time costs stay out. Everything lives on this stack: the
  // refresh handed to run must not outlive the call.
  KindsRig rig;
  MapResMine mine;
  Listening content;
  content.OBJ = &mine;
  mine.EventHandler().AddEventListener(&content);
  content.OnInit();
  content.OnShow();
  auto refresh = [&] { mine.EventHandler().Notify_DataRefreshed(DataRefreshedBitFlag::ResourceNum); };
  refresh();
  return run(refresh);
}

}  // namespace

RATIO("objects: a refresh, from the bus to the current state / a chain of eight virtual calls", 3) {
  Link last;
  std::array<Relay, 7> relays;
  // Seven relays and the last link make eight calls.
  for (size_t i = 0; i < relays.size(); ++i) relays[i].next = i + 1 < relays.size() ? &relays[i + 1] : &last;
  Link* first = relays.data();
  WithListener([&](auto refresh) {
    bench.Ours([&] {
      for (int i = 0; i < 100; ++i) refresh();
    });
    bench.Theirs([&] {
      for (int i = 0; i < 100; ++i) {
        bench::Keep(first);
        first->Pass(1);
      }
    });
  });
}

FACT("objects: such a refresh, heap allocations") {
  return WithListener([](auto refresh) { return std::to_string(bench::AllocationsOf(refresh)); });
}

// The camera is off, so only the upkeep of the map is timed. The short step of a millisecond lets
// little map time pass: 1,000 runs make one second.
FACT("objects: a frame at rest with 2,000 shown buildings / with 200, drawing aside") {
  return LargeBesideSmall(1.2, [](MineField& field) {
    field.Eye().Enabled(false);
    field.Frames(1, 0.001f);
  });
}

FACT("objects: such a frame, heap allocations") {
  MineField field;
  field.Fill(200);
  field.Eye().Enabled(false);
  // The first frames after the camera goes off may still do work that a frame at rest doesn't.
  field.Frames(5);
  return std::to_string(bench::AllocationsOf([&] { field.Frames(); }));
}

// Each run goes to level 3 and back to 2, so every event is a change, also from one run to the
// next. With ten times the contents, a cost that is strictly proportional gives 10.
FACT("objects: a change of the map's level over 2,000 contents / over 200") {
  return LargeBesideSmall(11, [](MineField& field) {
    LodChangeEvent event;
    for (int lod : {3, 2}) {
      event.Lod = lod;
      field.module.NotifyShowingContent(event, field.module.LayerIDDynamic, ContentFlags::FocusLod);
    }
  });
}

FACT("objects: draw calls for 1,000 mines of three models, and for 100") {
  MineField field;
  auto draws = [&](int count) {
    field.Fill(count);
    field.Frames();
    return field.gpu.draws.size();
  };
  // A variable of its own, because the order in which a call's arguments are evaluated is open and
  // both fill the same field.
  const size_t few = draws(100);
  return Format("{0}, {1}", draws(1000), few);
}

RATIO("objects: a mine appears and vanishes, with warm pools / cloning and destroying its root and template", 0.5) {
  MineField field;
  field.Fill(1);
  CommonContent& content = KindsRig::ContentOf(field.registry.GetMapObj(KindsRig::kMine));
  auto* model = field.resources->GetAssetSync<host::GameObject>("Farm.prefab");
  // The mine is already shown, so a round starts with its end: hide and release, then init and
  // show. The wait for the model leaves it in the same state for the next round.
  bench.Ours([&] {
    content.OnHide();
    content.OnRelease();
    content.OnInit();
    content.OnShow();
    while (!Velkin::BigSceneFx::View::VF::IsLoaded(content.BaseResProxy->ModelHandle())) field.resources->Update();
  });
  bench.Theirs([&] {
    host::GameObject* root = host::GameObject::Create("root");
    host::GameObject::Instantiate(model, root->transform());
    host::DestroyNow(root);
    host::RunDestroys();
  });
}

// The first 200 rounds fill the pools, and only the growth over the next 1,000 is reported: equal
// counts before and after give 0. The minute that passes before each count leaves time for delayed
// releases.
FACT("objects: what 1,000 more such rounds leave behind, scene objects") {
  MineField field;
  auto rounds = [&](int count) {
    for (int round = 0; round < count; ++round) {
      field.Change(KindsRig::Mine(101, KindsRig::kMine + round), Message::eSMOCT_Add);
      field.Settle();
      field.registry.RemoveMapObj(KindsRig::kMine + round);
    }
    field.FinishLoads();
    field.Seconds(60);
    return host::Object::Count();
  };
  const int warm = rounds(200);
  return std::to_string(rounds(1000) - warm);
}
