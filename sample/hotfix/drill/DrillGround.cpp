/*
 * Stages armies, marches, fights and buildings on the map by posting commands to the army system.
 * Whatever a drill creates registers its own undo through OnClear, and Clear runs these, so a
 * drill needs no cleanup of its own. Delayed steps wait in steps_ until Update finds them due on
 * the ground's own clock.
 */
#include "sample/hotfix/drill/DrillGround.h"

#include "army/commands/FightCommands.h"
#include "army/commands/LookCommands.h"
#include "army/managers/ArmyManager.h"
#include "battle/FightShared.h"
#include "ecs/world/Math.h"
#include "facade/Assets.h"
#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/map/MapMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/SlgCamera.h"

using namespace ECS::Zarn;
using host::Vec2, host::Vec3;

namespace SlgGame::Hotfix {

DrillGround::DrillGround() {
  if (MapMod::Inst().Load({kMiddle.x, kMiddle.z - 0.3f}))
    MapMod::Engine().Camera->GetComponent<Velkin::BigSceneFx::CameraControlComponent>()->ResetDist(22);
}

DrillGround::~DrillGround() {
  // The undos run while the map is still loaded.
  Clear();
  MapMod::Inst().Unload();
}

std::shared_ptr<UnitInfo> DrillGround::Unit(int32_t id) {
  return FightShared::AddOrGetUnitInfo(id, FightShared::EUnitType::Soldier, -1);
}

std::vector<UnitInfoEx> DrillGround::Listed(Troops troops) {
  std::vector<UnitInfoEx> list;
  for (const Troop& troop : troops)
    list.push_back({.unitInfo = Unit(troop.unit), .num = troop.count, .formationPosition = troop.position});
  return list;
}

Vec3 DrillGround::CenterOf(int64_t army) {
  // The fallback for an army whose centre GetArmyCenter doesn't fill in.
  Vec3 center = kMiddle;
  ArmyManager::Inst().GetArmyCenter(army, center);
  return center;
}

void DrillGround::Raise(int64_t id, const host::Color& color, Vec2 place, float degrees, Troops troops,
                        const std::function<void(CmdArmyCreate&)>& more) {
  Post<CmdArmyCreate>(id, [&](CmdArmyCreate& cmd) {
    cmd.mArmyType = EArmy::Other;
    cmd.unitInfos = Listed(troops);
    cmd.position = cmd.birthPos = At(place);
    cmd.rotate = Facing(degrees);
    cmd.color = cmd.CampColor = color;
    cmd.radius = 8;
    cmd.MoveSpeed = kSpeed;
    cmd.EnableFakeShadow = true;
    cmd.SingleEffectScale = 0.65f;
    // Runs last, so the caller may override each of the values above.
    if (more) more(cmd);
  });
  OnClear([id] { ArmyManager::Inst().DestroyArmy(id); });
}

// Gives each place the server time at which it is reached. With a speed of 2, places 10 apart and
// secondsAgo 3, the first is dated 3000 ms back and the second 5000 ms after that, so 2000 ms
// ahead: the army is already on its way.
std::vector<BPVector3> DrillGround::Route(std::initializer_list<Vec2> places, float secondsAgo) {
  std::vector<BPVector3> route;
  int64_t time = TimeMod::Inst().GetServerTimeMS() - int64_t(secondsAgo * 1000);
  for (Vec2 place : places) {
    float duration = route.empty() ? 0 : glm::distance(route.back().pos, At(place)) / kSpeed;
    time += int64_t(duration * 1000);
    route.push_back({.pos = At(place), .speed = kSpeed, .reachTime = time, .duration = duration});
  }
  return route;
}

void DrillGround::March(int64_t id, std::vector<BPVector3> route, bool catchUp) {
  Post<CmdArmyMove>(id, [&](CmdArmyMove& cmd) {
    cmd.routePosList = std::move(route);
    cmd.moveSpeed = kSpeed;
    // Each order gets a higher number than the one before, whichever army it is for.
    cmd.version = ++version_;
    cmd.DontFixPos = !catchUp;
  });
}

void DrillGround::Fight(int64_t id, int64_t target) {
  Post<CmdArmyFight>(id, [&](CmdArmyFight& cmd) {
    cmd.targetId = target;
    cmd.position = CenterOf(id);
    cmd.rotation = ECS::Math::CalcRotationXZ(cmd.position, CenterOf(target), ECS::kNoRotation);
  });
}

void DrillGround::Build(int64_t id, Vec2 place) {
  constexpr int64_t kCastleOutline = 2;
  Post<CmdBuildCreate>(id, [&](CmdBuildCreate& cmd) {
    cmd.CfgId = kCastleOutline;
    cmd.Position = At(place);
  });
  Put("DrillFort.prefab")->transform()->Position(At(place));
  OnClear([id] { ArmyManager::Inst().DestroyBuild(id); });
}

host::GameObject* DrillGround::Put(const std::string& name, host::Transform* parent) {
  auto* original = dynamic_cast<host::GameObject*>(Facade::Assets::GetAssetSync(name));
  // The cast gives null both for a missing asset and for one that isn't a game object.
  if (!original) throw std::runtime_error("The drill can't do without " + name);
  Ref object = host::GameObject::Instantiate(original, parent);
  // Pairs each fetched asset with one release, after the copy made from it is destroyed.
  OnClear([name, object] {
    host::Destroy(object);
    Facade::Assets::ReleaseAsset(name);
  });
  return object;
}

void DrillGround::Update() {
  time_ += host::Clock::DeltaTime();
  auto due = std::ranges::min_element(steps_, {}, &Step::time);
  // Runs one step at most for each call, the earliest. Two steps due at the same time run in
  // successive updates, in the order in which they stand in the list.
  if (due == steps_.end() || due->time > time_) return;
  // Taken out of the list before it runs, because the step may itself add steps or call Clear,
  // after which due would no longer be valid.
  Func<void> run = std::move(due->run);
  steps_.erase(due);
  run();
}

void DrillGround::Clear() {
  // Waiting steps and commands go first, so nothing new appears once the undos have run. The undos
  // run in the order of their registration, from a list already detached, so a second Clear finds
  // none.
  steps_.clear();
  CommandCenter::Inst().Clear();
  for (const auto& undo : std::exchange(undos_, {})) undo();
}

}  // namespace SlgGame::Hotfix
