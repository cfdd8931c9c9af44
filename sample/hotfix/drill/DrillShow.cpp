// What armies can do that the server never asks for.
#include "army/commands/FightCommands.h"
#include "army/commands/LookCommands.h"
#include "army/data/ArmyMatrixParams.h"
#include "army/data/BattleConst.h"
#include "army/data/CityConfig.h"
#include "army/data/UnitConfig.h"
#include "army/managers/ArmyManager.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/managers/GameEntityManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "army/queries/BattleHelper.h"
#include "battle/FightShared.h"
#include "facade/Game.h"
#include "facade/Touch.h"
#include "game/TimeMod.h"
#include "host/base/Format.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/drill/DrillGround.h"
#include "sample/hotfix/showcase/Showcase.h"

using namespace ECS;
using namespace ECS::Zarn;

namespace SlgGame::Hotfix {
namespace {

using enum EFormationPosition;
using Ground = DrillGround;

// One set of ids serves armies, the castle and the pond, running from 1 for kRed to 6 for
// kFirstTag. From kFirstTag on the numbers are open: Escort counts its tags up from there, and
// Muster its armies, so a new fixed id belongs before it. In this class plain kRed is an id, while
// Ground::kRed is a colour.
enum : int64_t { kRed = 1, kBlue, kYellow, kCastle, kPond, kFirstTag };
// The last two count on from kWolf, so kBandit is 902 and kOgre 903.
enum : int32_t {
  kSpearman = 101,
  kArcher = 201,
  kCatapult = 301,
  kCavalry = 401,
  kHero = 501,
  kCannon = 702,
  kWolf = 901,
  kBandit,
  kOgre
};

// Delayed steps look the entity up by id when they run, instead of holding one from the time the
// drill began.
Entity Find(int64_t id) { return ArmyManager::Inst().FindEntity(id); }

// Each button runs one drill. A drill posts its first commands at once and leaves the rest to
// After, so its later steps depend on Update being passed on to the ground.
class DrillShow : public Showcase {
 public:
  // The ground has to exist before a button can be pressed, since every press goes through
  // ground_.
  void Open() override {
    ground_.emplace();
    for (auto [title, act] : {std::pair("Duel", &DrillShow::Duel),
                              {"Join", &DrillShow::Join},
                              {"Glue", &DrillShow::Glue},
                              {"Retreat", &DrillShow::Retreat},
                              {"Routes", &DrillShow::Routes},
                              {"Escort", &DrillShow::Escort},
                              {"Siege", &DrillShow::Siege},
                              {"Parade", &DrillShow::Parade},
                              {"Muster", &DrillShow::Muster}})
      Button(title, {this, [this, act] {
                       // Drills share their ids, so the ground is cleared before the next one
                       // raises its own armies under them.
                       ground_->Clear();
                       (this->*act)();
                     }});
    Facade::Touch::OnSceneClicked += {this, &DrillShow::Pick};
    Facade::Game::PathMoveComplete += {this, &DrillShow::Returned};
    Say("Choose a drill, and tap an army to pick it");
  }

  void Update() override { ground_->Update(); }

  // Removes the same pairs of object and method that Open added, so no event reaches this object
  // once its ground is gone.
  void Close() override {
    Facade::Touch::OnSceneClicked -= {this, &DrillShow::Pick};
    Facade::Game::PathMoveComplete -= {this, &DrillShow::Returned};
    ground_.reset();
  }

 private:
  // Seconds count from this call, not from the step before: in Duel the steps at 1.5 and 5 both
  // count from the press of the button, which puts 3.5 seconds between them.
  void After(float seconds, std::function<void()> step) { ground_->After(seconds, {this, std::move(step)}); }

  // Zero stands for no army, both before the first tap and after a tap that hits none.
  void Pick(int x, int y) {
    host::Ray ray = host::Camera::Main()->ScreenPointToRay(Vec2(x, y));
    // Follows the ray to the height of the ground, 105. From a height of 125 with a direction
    // whose y is -0.8, the factor is -20 / -0.8 = 25, and 125 - 25 * 0.8 gives 105 again.
    Vec3 onGround = ray.origin + ray.direction * ((Ground::kMiddle.y - ray.origin.y) / ray.direction.y);
    // Without a fill the command goes out just as GetCommand gives it. It is posted for the old
    // army before the new one gets its flag, so that a second tap on the same army ends with the
    // flag set.
    Ground::Post<CmdArmyRimColor>(picked_);
    picked_ = ArmyManager::Inst().RaycastArmy(ray.origin, ray.direction, onGround);
    Ground::Post<CmdArmyRimColor>(picked_, [](auto& cmd) { cmd.IsShowRimColor = true; });
    if (!picked_) return Say("Tap an army to pick it");
    const int32_t soldiers = ArmyManager::Inst().GetArmyUnitCount(picked_);
    Say(soldiers > 0 ? Format("An army of {0}", soldiers) : "It leads no soldiers");
  }

  // The armies start at 150 and 210 degrees. Facing each other would be 90 and 270, so both have
  // 60 degrees to turn when the fight begins.
  void Duel() {
    Say("Two armies turn to each other and fight; whom they lose, falls");
    ground_->Raise(kRed, Ground::kRed, {-2, 0}, 150, {{kHero, 1, MainHero}, {kSpearman, 500, Near1}, {kArcher, 400, Middle1}});
    ground_->Raise(kBlue, Ground::kBlue, {2, 0}, 210,
                   {{kHero, 1, MainHero}, {kSpearman, 500, Near1}, {kCavalry, 120, Flank1}, {kCatapult, 120, Far1}});
    // A fight has one side only: each army needs its own order with the other as its target.
    After(1.5f, [] {
      Ground::Fight(kRed, kBlue);
      Ground::Fight(kBlue, kRed);
    });
    After(5, [] {
      for (int64_t army : {kRed, kBlue})
        Ground::Post<CmdArmyUnitNumChange>(army, [](auto& cmd) {
          // Spearmen are the soldiers that both armies have, so the same command fits either.
          cmd.AddUnit(kSpearman, 120, nullptr);
          cmd.EnableDeadAction = true;
        });
    });
  }

  void Join() {
    Say("The soldiers of one army join the other");
    ground_->Raise(kRed, Ground::kRed, {-2, 0}, 180, {{kHero, 1, MainHero}, {kSpearman, 200, Near1}});
    ground_->Raise(kYellow, Ground::kYellow, {2.5f, 0.5f}, 180, {{kHero, 1, MainHero}, {kArcher, 200, Middle1}});
    // The command goes to the army that gives its soldiers up, and JoinedId names the one that
    // takes them in. That is why the next step changes yellow.
    After(1, [] { Ground::Post<CmdArmyJoin>(kRed, [](auto& cmd) { cmd.JoinedId = kYellow; }); });
    After(5, [this] {
      Say("Its hero gets riders in their place");
      Ground::Post<CmdArmyChange>(kYellow, [](auto& cmd) {
        cmd.mArmyType = EArmy::Other;
        // The list describes the whole army after the change, so the hero has to be named again
        // beside the riders.
        cmd.unitInfos = Ground::Listed({{kHero, 1, MainHero}, {kCavalry, 120, Flank1}});
      });
    });
  }

  // The route is about 5.6 long, which takes 3.5 seconds at kSpeed. Blue sets out at 0.5 and would
  // arrive near 4, so the riders are let go at 4.5, after the ride.
  void Glue() {
    Say("Riders stick to a march, and fight it on the way");
    ground_->Raise(kBlue, Ground::kBlue, {-2, 0}, 90, {{kHero, 1, MainHero}, {kSpearman, 200, Near1}});
    ground_->Raise(kRed, Ground::kRed, {-4, -1.8f}, 90, {{kCavalry, 30, Flank1}});
    After(0.5f, [this] {
      ground_->March(kBlue, Ground::Route({{-1, 0}, {2.5f, 0}, {4, 1.5f}}));
      Ground::Post<CmdArmyGluing>(kRed, [](auto& cmd) {
        cmd.targetId = kBlue;
        // Post fills the command before it returns, so this is where the riders stand as the step
        // runs. The later CmdArmyNormal reads the place anew for the same reason: by then they
        // have moved.
        cmd.position = Ground::CenterOf(kRed);
        cmd.rotation = Ground::Facing(90);
      });
    });
    After(4.5f, [] {
      Ground::Post<CmdArmyNormal>(kRed, [](auto& cmd) {
        cmd.position = Ground::CenterOf(kRed);
        cmd.rotation = Ground::Facing(45);
      });
    });
  }

  void Retreat() {
    Say("One army enters the fort; the other falls");
    ground_->Build(kCastle, {-2, 1.3f});
    ground_->Raise(kBlue, Ground::kBlue, {-2, -2.3f}, 0, {{kHero, 1, MainHero}, {kSpearman, 200, Near1}});
    ground_->Raise(kRed, Ground::kRed, {3, 0}, 200, {{kHero, 1, MainHero}, {kSpearman, 200, Near1}});
    After(1, [] {
      Ground::Post<CmdArmyEnterCity>(kBlue, [](auto& cmd) { cmd.CityId = kCastle; });
      Ground::Post<CmdArmyDeath>(kRed, [](auto& cmd) {
        cmd.position = Ground::CenterOf(kRed);
        cmd.Action = EDeadAction::Animation;
        cmd.HeroPlayDie = true;
        // The army has to outlast its death, because the step at 3.5 seconds posts CmdArmyRelive
        // to the same id.
        cmd.DropAndDestroy = false;
      });
    });
    After(3.5f, [this] {
      Say("Its hero comes back");
      Ground::Post<CmdArmyRelive>(kRed, [](auto& cmd) { cmd.unitInfo = Ground::Unit(kHero); });
    });
  }

  void Routes() {
    Say("Red was seen late and catches up with its route; blue follows a curved road");
    ground_->Raise(kRed, Ground::kRed, {-5, 3.5f}, 90, {{kHero, 1, MainHero}, {kSpearman, 200, Near1}});
    ground_->Raise(kBlue, Ground::kBlue, {5, -1.5f}, 300, {{kHero, 1, MainHero}, {kArcher, 200, Middle1}});
    After(0.5f, [this] {
      // One second at kSpeed is 1.6 on the map, so a march that began at x = -5 should already be
      // at -3.4 when red is told to go.
      ground_->March(kRed, Ground::Route({{-5, 2}, {5, 2}}, 1), true);
      auto road = std::make_shared<Utils::BezierPath>();
      road->InitPath(std::array{Ground::At({4, -1}), Ground::At({1.5f, 0}), Ground::At({-1, -1.6f}), Ground::At({-4, -0.5f})});
      const float seconds = road->GetTotalDist() / Ground::kSpeed;
      // The duration is in seconds and the reach time in milliseconds of the server's clock. The
      // product is cut to a whole number only after the multiplication: 5.2 seconds become 5200,
      // not 5000.
      const int64_t end = TimeMod::Inst().GetServerTimeMS() + int64_t(seconds * 1000);
      // The first point carries the curve and the second its end. Both have the same reach time,
      // since the whole march is this one curve.
      ground_->March(kBlue, {{.reachTime = end, .duration = seconds, .bezier = road}, {.pos = road->EndPoint(), .reachTime = end}});
    });
  }

  void Escort() {
    Say("Two guards step out when their hero fights, each under a tag that follows him");
    ground_->Raise(kRed, Ground::kRed, {-3, 0}, 90, {{kHero, 1, MainHero}}, [](auto& cmd) { cmd.radius = 0.6f; });
    ground_->Raise(kBlue, Ground::kBlue, {2, 0}, 270, {{kSpearman, 100, Near1}}, [](auto& cmd) { cmd.radius = 0.6f; });
    // No command makes sub-units.
    After(0.3f, [] {
      // Each guard gets its own index, 1 or 2, in the army's buffer. Both are appended before the
      // one call to RequestUnits.
      for (auto [index, unit] : {std::pair(1, kSpearman), {2, kArcher}})
        MainEntities().AppendToBuffer(Find(kRed),
                                      ArmyUnitInfo::Create(*Ground::Unit(unit), Near1, 1, false, true, true, index, false, 1.2f));
      RequestUnits(Find(kRed), {.DisableTransArmyOrigin = true});
    });
    // Runs after the step at 0.3 seconds, because it looks for the guards among red's children.
    After(1, [this] {
      Ground::Fight(kRed, kBlue);
      Ground::Fight(kBlue, kRed);
      int64_t id = kFirstTag;
      for (Entity guard : BattleHelper::GetChildrenWithComponent<CSubUnit>(Find(kRed))) {
        // The id still equals kFirstTag only in the first turn, so the first guard aims at blue's
        // unit 3 and the second at unit 0. Blue must therefore have at least four units.
        MainEntities().Write<CBattleUnit>(guard).TargetUnit = ArmyHelper::GetArmyUnits(Find(kBlue)).at(id == kFirstTag ? 3 : 0);
        MainEntities().AddComponentData(guard, CSubUnitMoveTarget::Create());
        Ground::Post<Cmd3DUICreate>(id, [&](auto& cmd) {
          cmd.transform = ground_->Put("DrillTag.prefab", Frame())->transform();
          cmd.TargetEntity = guard;
          cmd.FollowOffset = {0, 1.5f, 0};
          cmd.AutoClose = false;
          cmd.InitDistance = 22;
        });
        // The id moves on as the undo is made, so this one keeps 6 and the next turn works with 7.
        // With AutoClose off, the tag stays until Clear runs the undo.
        ground_->OnClear([tag = id++] { ArmyManager::Inst().Destroy3DUI(tag, 0, nullptr); });
      }
    });
  }

  void Siege() {
    Say("Besiegers spread along the wall, the garrison shoots, and a messenger runs out");
    constexpr Vec2 kPlace{0, 1};
    ground_->Build(kCastle, kPlace);
    ground_->Raise(kRed, Ground::kRed, {0, -1.9f}, 0, {{kHero, 1, MainHero}, {kSpearman, 100, Near1}});
    // The messenger belongs to the garrison, so he has yellow's id but the castle's blue. A single
    // unit comes from unitInfo, and the list of troops stays empty.
    ground_->Raise(kYellow, Ground::kBlue, kPlace + Vec2(2, 0), 90, {}, [](auto& cmd) {
      cmd.mArmyType = EArmy::SingleUnit;
      cmd.unitInfo = Ground::Unit(kCavalry);
    });
    // The cache outlives the drill, so a second siege finds the config of the first and makes no
    // other. CmdArmyPathMove refers back to it by the castle's id and by path 1.
    if (!CityConfigCache::GetCitySiege(kCastle))
      CityConfigCache::CreateSiegeConfig(std::make_shared<CitySiegeData>(CitySiegeData{
          .ModelId = kCastle, .NPCRunSpeed = 2, .PathSiegeDataList = {{1, {{5, 0, -2.5f}, {4.5f, 0, 0}, {3, 0, 0.5f}}}}}));
    After(0.5f, [kPlace] {
      // No command makes a garrison, or keeps a siege.
      const Entity castle = Find(kCastle), besiegers = Find(kRed);
      CBuild& build = MainEntities().Write<CBuild>(castle);
      build.SiegeId = kCastle;
      build.SiegeBasePos = Ground::At(kPlace);
      // Four guards stand half a unit apart, from x = -0.75 to 0.75. Their z is 1 - 1.45 = -0.45,
      // on the side where the besiegers wait at -1.9.
      for (float x : {-0.75f, -0.25f, 0.25f, 0.75f}) PostGuard(castle, Ground::At(kPlace + Vec2(x, -1.45f), 0.9f));
      // This is a copy, so the target that SetArmyTarget puts into it counts only once it is
      // written back.
      CArmy army = MainEntities().Read<CArmy>(besiegers);
      BattleHelper::SetArmyTarget(besiegers, army, castle);
      MainEntities().SetComponentData(besiegers, army);
      // The besiegers aim at the id of the city's army, while the garrison's own order goes to the
      // castle's id.
      Ground::Post<CmdArmyFight>(kRed, [](auto& cmd) { cmd.targetId = ArmyHelper::GetCityArmyId(kCastle); });
      Ground::Post<CmdArmyFight>(kCastle, [](auto& cmd) { cmd.targetId = kRed; });
      Ground::Post<CmdArmyPathMove>(kYellow, [](auto& cmd) {
        cmd.BuildId = kCastle;
        cmd.PathId = 1;
        // The path is listed from the field inwards. In reverse the messenger starts at its last
        // point, {3, 0, 0.5}, and leaves by the first, {5, 0, -2.5}.
        cmd.IsReverse = true;
      });
    });
  }

  // Builds one archer by hand. The castle stands as his army in CArmyUnit, as his post in
  // CGarrison and as his parent, so all three must name the same entity.
  static void PostGuard(Entity castle, const Vec3& place) {
    EntityManager& entities = MainEntities();
    const UnitInfo& archer = *Ground::Unit(kArcher);
    const Entity guard = entities.CreateEntity(ArmyManager::Inst().UnitArchetype());
    entities.AppendToBuffer(guard, AssetRequest::Create(EAssetType::Renderer, archer.prefabName, true, BattleLayer::Unit, false));
    entities.SetComponentData(guard,
                              CArmyUnit{.Army = castle, .Unit = guard, .Config = UnitConfigCache::GetOrAddUnitConfig(archer)});
    entities.SetComponentData(guard,
                              CBattleUnit::Create(Find(ArmyHelper::GetCityArmyId(kCastle)), 0.65f, 1, 1, false, 0, EArmy::Other));
    // CGarrison is added, where the others are only set, because the archetype of a common unit
    // doesn't bring it. At 180 degrees he looks towards the besiegers.
    entities.AddComponentData(guard, CGarrison::Create(castle, Ground::Facing(180), false));
    entities.SetComponentData(guard, CColor{Ground::kBlue});
    entities.SetComponentData(guard, CVisible{true});
    entities.SetComponentData(guard, Scale{0.65f});
    Place(guard, place, Ground::Facing(180));
    EntityHelper::AddChildEntity(castle, guard);
  }

  // The id isn't looked at: Siege is the only drill that sends anyone along a path.
  void Returned(int64_t) { Say("The messenger has got through"); }

  // The matrix, the water and the fish are not made by the ground, so this drill has to leave an
  // undo for them.
  void Parade() {
    Say("Six thousand in a matrix, beside a school of fish");
    CreateArmyMatrixParams matrix;
    matrix.Id = kBlue;
    matrix.Position = Ground::At({-2.2f, 1});
    matrix.Rotation = Ground::Facing(180);
    matrix.Color = Ground::kBlue;
    for (auto [unit, count, position] :
         Ground::Troops{{kSpearman, 2000, Near1}, {kArcher, 2000, Middle1}, {kCavalry, 1000, Flank1}, {kCatapult, 1000, Far1}}) {
      ArmyMatrixUnitCreateInfo& info = *matrix.AddUnit();
      info.UnitId = unit;
      info.Count = count;
      info.FormationPositionId = int32_t(position);
      info.ResName = Ground::Unit(unit)->prefabName;
      info.Scale = 0.65f;
      info.Layer = BattleLayer::Unit;
    }
    ArmyMatrixManager::Inst().CreateArmy(matrix);
    After(1.5f,
          [] { ArmyMatrixManager::Inst().PlaySubMatrixUnitAnimation(ArmyMatrixManager::Inst().RandomSubMatrix(kBlue), "attack"); });

    // The water lies 0.05 above the ground so that the two don't share a plane, and the fish 0.1
    // above the water.
    const Vec3 pond = Ground::At({4.4f, 1}, 0.05f);
    Entity water = EntityHelper::CreateMesh({.LocalPosition = pond,
                                             .MeshType = CCreateMesh::EMeshType::Circle,
                                             .MeshParams = {2.4f, 360, 0, 0},
                                             .ResName = "water.mat",
                                             .Color = {0.12f, 0.42f, 0.55f, 0.92f}});
    auto* fish = CommandCenter::GetCommand<CmdGameEntityCreate>();
    fish->Id = kPond;
    fish->ResName = "DrillPond.asset";
    fish->ResType = EAssetType::NormalComponent;
    fish->Position = pond + Vec3(0, 0.1f, 0);
    CommandCenter::Inst().Post(fish);
    // The water is held by value, as the undo runs long after this method has returned.
    ground_->OnClear([water] {
      ArmyMatrixManager::Inst().DestroyArmy(kBlue);
      GameEntityManager::Inst().Release(kPond);
      MainEntities().DestroyEntity(water);
    });
  }

  void Muster() {
    Say("Who else is about on the map");
    // Counts on through the whole drill: the cars get 6 to 9, the cannon 10 and the monsters 11 to
    // 13. Blue keeps its fixed id.
    int64_t id = kFirstTag;
    auto alone = [&](std::shared_ptr<UnitInfo> unit, Vec2 place) {
      ground_->Raise(id++, Ground::kRed, place, 150, {}, [&](auto& cmd) {
        cmd.mArmyType = EArmy::SingleUnit;
        cmd.unitInfo = unit;
      });
    };
    // The cars stand 1.5 apart, at x = -4.5, -3, -1.5 and 0. Car 401 has the same number as
    // kCavalry, and the unit type passed along tells them apart.
    for (int32_t car = 401; car <= 404; ++car)
      alone(FightShared::AddOrGetUnitInfo(car, FightShared::EUnitType::Car, -1), {float(car - 404) * 1.5f, -1.3f});
    alone(Ground::Unit(kCannon), {1.6f, -1.3f});
    for (auto [unit, count, x] : {std::tuple(kWolf, 1, -4.5f), {kBandit, 3, -2.2f}, {kOgre, 1, 0.3f}})
      ground_->Raise(id++, Ground::kRed, {x, 2}, 170, {{unit, count, None}}, [](auto& cmd) {
        cmd.mArmyType = EArmy::Monster;
        cmd.AutoPatrol = cmd.BaseDecoration = true;
        cmd.LogicFlags = FlagMask(EArmyLogicFlags::UnitFollowArmyRotaion);
      });

    auto mecha = [](int64_t unitId, const char* name, std::vector<std::string> equipment) {
      return FightShared::AddOrGetUnitInfo(unitId, FightShared::EUnitType::Mecha, -1, name, equipment);
    };
    ground_->Raise(kBlue, Ground::kBlue, {4, 5}, 180, {{111, 4, Near1}, {211, 4, Middle1}, {311, 2, Far1}}, [&](auto& cmd) {
      cmd.mArmyType = EArmy::March;
      cmd.IsSelfArmy = true;
      cmd.MechaUnitsInfos = {mecha(6001, "steel", {"hammer", "steel_body", "steel_legs", "shield"}),
                             mecha(6002, "brass", {"blade", "brass_body", "brass_legs", "gun"})};
    });
    // Posted directly, because March takes only a route and the wish to catch up, with no way to
    // set the mecha's fields.
    Ground::Post<CmdArmyMove>(kBlue, [](auto& cmd) {
      cmd.routePosList = Ground::Route({{4, 5}, {4, -1}});
      cmd.moveSpeed = Ground::kSpeed;
      cmd.DontFixPos = cmd.CheckHaveMecha = true;
      cmd.MechaRunAni = "nfly";
    });
  }

  // Filled from Open to Close only; whatever runs outside that time must not touch it.
  std::optional<DrillGround> ground_;
  int64_t picked_ = 0;
};
SHOWCASE("Drill", DrillShow);

}  // namespace
}  // namespace SlgGame::Hotfix
