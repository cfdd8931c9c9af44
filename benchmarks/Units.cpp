/*
 * Times the army systems on worlds full of marches, and counts their heap allocations and draw
 * calls. Marches creates the armies in its constructor and plays the first frames, so that a case
 * then runs just the systems it names, or whole frames. PlainMarch lets soldiers follow over plain
 * arrays, with the same paths and constants, as the yardstick for the entity version. Settings go
 * through global singletons, so the worlds live one after another, not side by side.
 */
#include "army/commands/LifeCommands.h"
#include "army/data/BattleData.h"
#include "army/managers/ArmyManager.h"
#include "army/queries/ArmyEntities.h"
#include "benchmarks/Bench.h"
#include "benchmarks/EntityWorld.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/motion/PathSegment.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/world/BattleSettings.h"
#include "host/base/Format.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/RecordingGpu.h"
#include "host/objects/Loop.h"
#include "host/window/Window.h"
#include "render/quality/QualityMod.h"

using namespace ECS;
using namespace ECS::Zarn;
using host::entities::Jobs;

namespace {

// Must stay a multiple of three: an army gets three rows of kSoldiers / 3, while PlainMarch holds
// kSoldiers.
constexpr int kSoldiers = 12;
constexpr float kFollow = 7, kStep = 1.0f / 30;

// A way of a hundred hours, at a speed of 1.
std::array<PathPoint, 2> WayOf(int march) {
  // Thirty marches to a line, one unit apart, by whole-number division: march 65 starts at x = 5,
  // z = 2.
  Vec3 start(march % 30, 105, march / 30);
  return {{{.Pos = start}, {.Time = 3.6e5f, .Pos = start + Vec3(0, 0, 3.6e5f)}}};
}

// Of three rows each. Their models are asked for, but never loaded.
struct Marches : bench::EntityWorld {
  explicit Marches(int count) {
    // One thread, as the plain loop it is compared with has.
    Jobs::ThreadCount(1);
    SAssetManage::Inst()->Enabled(false);
    SlgGame::QualityMod::Inst().qualityConfig = quality;
    auto tuning = std::make_shared<BlobBattleData>();
    tuning->FollowArmySpeed = tuning->FollowArmyRotationSpeed = kFollow;
    BattleData::Ref = tuning;

    CmdArmyCreate cmd;
    cmd.mArmyType = EArmy::March;
    cmd.State = EArmyState::Move;
    cmd.MoveSpeed = 1;
    for (int64_t id = 1; id <= 3; ++id)
      cmd.unitInfos.push_back({std::make_shared<UnitInfo>(UnitInfo{.unitId = id,
                                                                   .prefabName = "Unit.asset",
                                                                   .scale = 1,
                                                                   .marchScale = 1,
                                                                   .unitMarchLayoutWidth = 1,
                                                                   .unitMarchLayoutHeight = 1}),
                               kSoldiers / 3});
    for (int i = 0; i < count; ++i) {
      cmd.ObjectID = i + 1;
      cmd.position = WayOf(i)[0].Pos;
      Entity army = ArmyManager::Inst().CreateArmy(cmd);
      entities.AddBuffer<PathPoint>(army).AddRange(WayOf(i));
      entities.AddComponent<CArmyMove>(army);
    }
    // The draw call case asks for the units right after this, so they must exist by now.
    Frames(3);
  }
  ~Marches() {
    BattleData::Ref = nullptr;
    host::DestroyNow(quality);
  }

  void Update(std::initializer_list<const char*> systems) {
    for (const char* name : systems) Named(name).Update();
  }

  SlgGame::QualityConfig* quality = new SlgGame::QualityConfig;
  Query units = entities.CreateEntityQuery(QueryDesc().All<CArmyUnit>());
};

// `way` must stay the first member, as marches are made from a path alone by aggregate
// initialisation.
struct PlainMarch {
  struct Soldier {
    Vec3 offset{0}, position{0};
    Quat rotation = kNoRotation;
  };

  void Step() {
    const Vec3 origin = PathSegment(way, {}, 0).PositionAt(time += kStep), forward = way[0].Rot * Math::Forward();
    for (Soldier& one : soldiers) {
      Vec3 motion = EntityHelper::PullOnGround(origin + way[0].Rot * one.offset) - one.position;
      // The dot product lies between -1 and 1, so the factor runs from 0.2 for a soldier ahead of
      // its place to 1.2 for one behind. With 7 / 30 a step that closes about 5% to 28% of the
      // gap, and the cap at 1 keeps a longer step from overshooting.
      motion *= std::min((0.5f * glm::dot(Math::NormalizeSafe(motion), forward) + 0.7f) * kFollow * kStep, 1.0f);
      one.position += motion;
      one.rotation = Math::Slerp(one.rotation, Math::CalcRotation(motion, one.rotation), kFollow * kStep);
    }
  }

  std::array<PathPoint, 2> way;
  float time = 0;
  Soldier soldiers[kSoldiers];
};

}  // namespace

RATIO("armies: 500 marches of 12 move and follow / plain arrays", 2) {
  Marches world(500);
  std::vector<PlainMarch> plain;
  for (int i = 0; i < 500; ++i) plain.push_back({WayOf(i)});
  bench.Ours([&] { world.Update({"SArmyMove", "LocalToWorldSystem", "SFollowArmy", "BeginSimulationCommands"}); });
  bench.Theirs([&] {
    for (PlainMarch& march : plain) march.Step();
    bench::Keep(plain);
  });
}

FACT("armies: a frame of 500 marches, heap allocations") {
  Marches world(500);
  return ToText(bench::AllocationsOf([&] { world.Frames(1); }));
}

RATIO("armies: zoom out and in on 300 marches / destroy and create as many bare units", 4) {
  Marches world(300);
  std::vector<Entity> bare(300 * kSoldiers);
  bench.Ours([&] {
    // Each run ends at the level from which the next starts, so both changes happen every time.
    for (int level : {3, 2}) {
      BattleSettings::ViewLod(level);
      world.Update({"BattleSystem", "SCreateArmyUnits", "BeginSimulationCommands", "SChildLifeCycle"});
      // An AssetReference outlasts its destroyed entity. With SAssetManage off, it is taken off
      // here, or the leftovers would pile up from run to run.
      world.entities.RemoveComponent<AssetReference>(
          world.entities.CreateEntityQuery(QueryDesc().All<AssetReference>().None<Translation>()));
    }
  });
  bench.Theirs([&] {
    for (Entity& unit : bare) unit = world.entities.CreateEntity(ArmyManager::Inst().UnitArchetype());
    world.entities.DestroyEntity(bare);
    world.Update({"SChildLifeCycle"});
    world.entities.RemoveComponent<AssetReference>(bare);
  });
}

FACT("armies: draw calls for soldiers of one model (aim 1 for each 1,023)") {
  // 120, 1,020 and 6,000 soldiers: the second number just fits into one call of 1,023, the last
  // needs six.
  std::string calls;
  for (int count : {10, 85, 500}) {
    host::RecordingGpu gpu;
    Marches world(count);
    world.world.JoinLoop(World::Presents::AfterLateUpdate);
    world.camera->transform()->Position({15, 105, -100});
    auto* shader = host::Shader::Add("soldier", "#vertex\nin vec4 _Color;\n#fragment\n");
    auto* material = new host::Material("soldier");
    auto* mesh = new host::Mesh;
    mesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)});
    mesh->Triangles(std::vector{0, 1, 2});
    const auto model = CMeshRenderer::Create(mesh, std::make_shared<MaterialArray::element_type>(1, material), 0);
    // One value for all units, so that they count as one model.
    for (Entity unit : world.units.ToEntityArray()) world.entities.AddSharedComponentData(unit, model);
    host::Loop::Run(1, kStep);
    int drawn = 0;
    for (const auto& draw : gpu.draws) drawn += draw.instances;
    calls += Format("{0}{1} for {2}", calls.empty() ? "" : ", ", gpu.draws.size(), drawn);
    host::DestroyNow(mesh);
    host::DestroyNow(material);
    host::DestroyNow(shader);
  }
  return calls;
}
