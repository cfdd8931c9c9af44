// What entities can do, act by act.
#include "ecs/ambient/Fish.h"
#include "ecs/motion/PathPoint.h"
#include "ecs/motion/SMoveCallback.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/SRenderer.h"
#include "ecs/rendering/ScenePrefabInfo.h"
#include "host/base/Format.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/crowd/Stage.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/sound/SoundMod.h"

using namespace ECS;

namespace SlgGame::Hotfix {
namespace {

using enum CCreateMesh::EMeshType;
constexpr auto At = [](float x, float z, float up = 0) { return Stage::At(x, z, up); };
constexpr auto Entities = Stage::Entities;

// Each act sets its caption and camera, puts its figures on the stage and leaves repeating steps
// there, which Update then drives. An act may also set stop_, to give the Stop button a meaning of
// its own.
class CrowdShow : public Showcase {
 public:
  void Open() override {
    stage_.emplace();
    const std::pair<const char*, void (CrowdShow::*)()> acts[] = {
        {"Armies", &CrowdShow::Armies},   {"Paths", &CrowdShow::Paths},     {"Shots", &CrowdShow::Shots},
        {"Marks", &CrowdShow::Marks},     {"Flashes", &CrowdShow::Flashes}, {"Particles", &CrowdShow::Particles},
        {"Effects", &CrowdShow::Effects}, {"Wall", &CrowdShow::Wall},       {"Fish", &CrowdShow::Fish}};
    for (auto [title, act] : acts)
      Button(title, {this, [this, act] {
                       // The old act has to go first: its steps would otherwise run on among the
                       // new figures, and its stop_ would still refer to entities that are gone.
                       stage_->Clear();
                       stop_ = {};
                       (this->*act)();
                     }});
    Button("Zoom", {this, [this] { stage_->Zoom(); }});
    Button("Hide", {this, [this] { stage_->ToggleHidden(); }});
    // Turns over whatever is set now. Clear puts it back to off, so each act starts without it.
    Button("Lean", {this, [] { Stage::Lean(!SRenderer::IsDisableRenderer); }});
    Button("Stop", {this, [this] { stop_ ? stop_() : stage_->StopEffects(); }});
    // The first act needs no Clear, since the stage has just been made.
    Armies();
  }
  // Needs the stage, so it may run only between Open and Close.
  void Update() override { stage_->Update(); }
  // Destroying the stage also gives back the light and the shadow distance it found.
  void Close() override { stage_.reset(); }

 private:
  // The callers pass as the first point the place where they put the figure, so the way begins
  // where it stands.
  void Patrol(Entity figure, std::initializer_list<Vec3> way, float speed) {
    Stage::Play(figure, "run");
    EntityHelper::MoveEntity(figure, way, speed, {}, true, true);
  }

  void Armies() {
    Say("Two armies of a thousand charge, strike and stand");
    stage_->Look(At(0, -9), 21, 24);
    // A fixed seed, so the armies look the same each time.
    Xorshift random(7);
    for (float side : {-1.0f, 1.0f}) {
      host::Color color = side < 0 ? Stage::Blue : Stage::Red;
      for (int i = 0; i < 1000; ++i) {
        // Twenty ranks of fifty: number 137 stands in rank 2, file 37.
        int rank = i / 50, file = i % 50;
        // Whole divisions leave gaps in the block: one extra step after every fifth rank, and two
        // extra places after every tenth file. For number 137 that gives 11 + 2 + 0 = 13 to the
        // side and (37 + 6) * 0.8 - 14 = 20.4 along the front, before the small random shift.
        Vec3 at = At(side * float(11 + rank + rank / 5), float(file + file / 10 * 2) * 0.8f - 14) +
                  random.NextFloat3({}, {0.25f, 0, 0.15f});
        // Files 0, 10, 20, 30 and 40 in ranks 0, 2, 4, 6 and 8 ride, which makes 25 riders a side.
        // They take the place of spearmen, so the army stays at a thousand.
        bool rides = file % 10 == 0 && rank % 2 == 0 && rank < 10;
        // Moves the rider into the gap beside his file, to make room for the horse.
        at.z -= rides ? 1 : 0;
        Entity figure = rides ? stage_->Rider(at, -90 * side, color) : stage_->Put("Spearman.asset", at, -90 * side, color);
        // A random start within the clip keeps the army from running in step.
        Stage::Play(figure, "run", random.NextFloat());
        // The front rank starts 11 from the middle and goes 9.9, so the two fronts stop just short
        // of each other. Speeds differ slightly, so at about 2.5 each man arrives after some 4
        // seconds, but not all at once.
        EntityHelper::MoveEntity(figure, at - Vec3(side * 9.9f, 0, 0), random.NextFloat(2.45f, 2.55f),
                                 [](Entity one) { Stage::Play(one, "attack"); });
      }
    }
  }

  void Paths() {
    Say("Three walk to their marks; the drummer and the rider go to and fro");
    stage_->Look(At(0, -0.5f), 15, 33);
    // The count outlives the act, so a second visit would otherwise go on from 3.
    arrived_ = 0;
    for (float x : {-2.5f, 0.0f, 2.5f}) {
      Entity walker = stage_->Put("Spearman.asset", At(x * 2, 5), 180, Stage::Blue);
      stage_->Mark({.LocalPosition = At(x, -1), .MeshType = Circle, .MeshParams = {0.7f, 360, 0, 0}, .ResName = "disc.mat"});
      Stage::Play(walker, "run");
      EntityHelper::MoveEntity(walker, At(x, -1), 2, {this, [this](Entity one) {
                                                        Stage::Play(one, "idle");
                                                        Say(Format("Arrived: {0} of 3", ++arrived_));
                                                      }});
    }
    Patrol(stage_->Rider(At(-7, 0), 0, Stage::Red), {At(-7, 0), At(-5, 4), At(5, 4), At(7, 0)}, 4);
    Entity drummer = stage_->Put("Spearman.asset", At(-7, -3), 90, Stage::Gold);
    Patrol(drummer, {At(-7, -3), At(7, -3)}, 2);
    EntityHelper::PlaySound(Stage::Later(), 0, drummer, At(-7, -3), WorldSystem::Inst()->SoundArchetype(), SoundMod::March, true);
    // Here Stop takes away the drummer, the entity that the march sound was started on.
    stop_ = [drummer] { Entities().DestroyEntity(drummer); };
  }

  void Shots() {
    Say("Straight, lobbed and swerving shots find the rider; a fourth man dashes along a curve");
    stage_->Look(At(0, 0, 1), 17, 26);
    Entity target = stage_->Rider(At(6, -3), 0, Stage::Red);
    Patrol(target, {At(6, -3), At(6, 5)}, 2.5f);
    for (int kind = 0; kind < 3; ++kind) {
      Entity shooter = stage_->Put("Spearman.asset", At(-7, float(kind) * 2.5f - 1), 90, Stage::Blue);
      // The step runs long after this loop has ended, so it holds copies of the shooter, the
      // target and the kind.
      stage_->Every(1.5f, [=, this] { Shoot(shooter, target, kind); });
    }
    Entity dasher = stage_->Put("Spearman.asset", At(-5, -4), 90, Stage::Gold);
    Stage::Play(dasher, "run");
    // The step keeps its own side from run to run. It is turned over before use, so the first dash
    // goes from -5 to 5, starting where the dasher was put, and the next one comes back. A dash
    // takes 2.8 seconds and so ends before the next begins at 3.
    stage_->Every(3, [=, this, side = -1.0f]() mutable {
      side = -side;
      auto curve = WorldSystem::Inst()->AddBuffer<BezierControlPoint>(dasher);
      for (Vec3 point : {At(-3 * side, 4), At(0, -12), At(3 * side, 4)}) curve.Add(point);
      Entities().AddComponentData(dasher,
                                  CMoveTo::Create(At(-5 * side, -4), At(5 * side, -4), 2.8f, ELerpFunction::Linear, stage_->dash));
    });
  }

  // Fires one shot from the shooter's spear at the target's chest. The kind, from 0 to 2, picks
  // both the effect and the way it flies: straight, lobbed or swerving. Only the straight one
  // reports its arrival, and so only it calls Hit.
  void Shoot(Entity shooter, Entity target, int kind) {
    constexpr float kFlight = 1.2f;
    Vec3 from, to;
    Quat turn;
    // Models come some time after Put, so the first beats may find no animation or bone yet. Such
    // a shot is dropped, and the next beat tries again. The turn has to be passed but isn't used.
    if (!EntityHelper::HasAnimation(shooter) || !EntityHelper::GetBoneTransform(target, "Chest", to, turn)) return;
    EntityHelper::GetBoneTransform(shooter, "Tip", from, turn);
    Stage::Play(shooter, "attack");
    Entity shot = stage_->Effect(std::array{"Bolt.asset", "Fireball.asset", "Wisp.asset"}[kind],
                                 {.LocalPosition = from, .Duration = kFlight});
    if (kind == 1) Entities().AddComponentData(shot, CParabolaMoveTo::Create(from, to, target, "Chest", 16, kFlight));
    if (kind == 2)
      Entities().AddComponentData(shot, CAnimationCurveMoveTo::Create(from, to, target, "Chest", kFlight, ELerpFunction::Linear,
                                                                      false, stage_->sideways, stage_->upwards, {}, {}, 0));
    if (kind != 0) return;
    // The flight takes 1.1 seconds and the effect lasts 1.2, so the shot is still there when it
    // arrives. Keep the flight the shorter of the two.
    Entities().AddComponentData(shot, CMoveTo::Create(from, to, target, "Chest", kFlight - 0.1f, ELerpFunction::Linear, false));
    SMoveCallback::Inst()->AddCallback(shot, {this, [=, this](Entity) { Hit(target); }});
  }

  // Shared by Shots and Flashes: an impact on the chest, a clash at the place where the figure now
  // stands, and a flash over its material.
  void Hit(Entity figure) {
    // Flashes calls this from its first beat, when the figure may not have its model yet.
    if (!EntityHelper::HasAnimation(figure)) return;
    stage_->Effect("Impact.asset", {.TargetEntity = figure, .UseEffectDuration = true, .BoneName = "Chest"});
    EntityHelper::PlaySound(Stage::Later(), 0, figure, Entities().Read<Translation>(figure).Value,
                            WorldSystem::Inst()->SoundArchetype(), SoundMod::Clash, false);
    WorldSystem::Inst()->AddComponentDataIfNotExist(figure, CMaterialEffect::Create(stage_->flash));
  }

  void Marks() {
    Say("A torch in a hand, a beam between two, a mark that follows and fades, and five shapes on the ground");
    stage_->Look(At(0, -0.5f), 17, 38);
    const EntityHelper::CreateResParams shapes[] = {
        {.MeshType = Circle, .MeshParams = {1.3f, 360, 0, 0}, .ResName = "disc.mat", .Color = Stage::Red},
        {.MeshType = Ring, .MeshParams = {1.3f, 300, 0.9f, 0}, .ResName = "plain.mat", .Color = Stage::Gold},
        {.MeshType = V3Grid, .MeshParams = {1.6f, 3, 0.1f, 0.7f}, .ResName = "arrow.mat"},
        {.MeshType = Rect, .MeshParams = {2.2f, 2.6f, 0, 0}, .ResName = "plot.mat", .Color = Stage::Blue},
        {.MeshType = CustomMesh1, .MeshParams = {0.65f, 0, 0, 0}, .ResName = "scorch.mat", .Color = {0.18f, 0.12f, 0.1f}}};
    // Takes a copy of each shape, as the table is constant and holds no places; they go to -6, -3,
    // 0, 3 and 6.
    for (int i = 0; auto shape : shapes) {
      shape.LocalPosition = At(float(i++) * 3 - 6, -2.5f);
      stage_->Mark(shape);
    }

    Entity bearer = stage_->Put("Torchbearer.asset", At(-7, 1), 90, Stage::Gold),
           mage = stage_->Put("Spearman.asset", At(5, 4), -90, Stage::Violet);
    Patrol(bearer, {At(-7, 1), At(1, 1)}, 1.5f);
    stage_->Effect(
        "TorchFlame.asset",
        {.TargetEntity = bearer, .LocalPosition = {0.08f, 0.5f, 0.1f}, .LocalScale = 0.35f, .BoneName = "Hand", .Follow = true});
    // The mark and the beam last 3 seconds and are made anew every 4, so there is a second without
    // them and they don't pile up.
    stage_->Every(4, [=, this] {
      EntityHelper::CreateMesh(WorldSystem::Inst()->MeshArchetype(), Stage::Later(), 0,
                               {.Entity = bearer,
                                .MeshType = Circle,
                                .MeshParams = {1, 360, 0, 0},
                                .ResName = "disc.mat",
                                .Color = Stage::Violet,
                                .Duration = 3,
                                .Follow = true,
                                .FollowOnGround = true,
                                .FadeInTime = 0.5f,
                                .FadeOutTime = 1});
      // The beam is given no place of its own; this component ties its ends to the mage's spear
      // and the bearer's chest.
      CConnectTo connect{ConnectPoint::Create(mage, "Tip", {}), ConnectPoint::Create(bearer, "Chest", {}), 0.3f};
      connect.SetMoveDuration(1);
      Entities().AddComponentData(
          stage_->Mark({.MeshParams = {0.35f, 1, 0, 0}, .ResName = "beam.mat", .Color = {0.85f, 0.6f, 1}, .Duration = 3}), connect);
    });
  }

  void Flashes() {
    Say("The red one is hit, and flashes; the blue one is chosen, until you stop that");
    stage_->Look(At(0, 0, 0.7f), 5.5f, 14);
    Entity striker = stage_->Put("Spearman.asset", At(-1.9f, 0), 100, Stage::Gold),
           struck = stage_->Put("Spearman.asset", At(-0.4f, 0), 230, Stage::Red);
    Entity chosen = stage_->Put("Spearman.asset", At(1.5f, 0), 200, Stage::Blue);
    const BlobMatEffect& rim = stage_->rim;
    // One beat for blow, hit and swelling, so that the three are seen together.
    stage_->Every(2, [=, this] {
      Stage::Play(striker, "attack", 0.3f);
      Hit(struck);
      Entities().AddComponentData(struck, CScaleByCurve::Create(stage_->swell, 0.4f, 1));
    });
    // The effect changes the renderer, which comes with the asset.
    stage_->Every(0, [=, done = false]() mutable {
      if (!done && EntityHelper::HasAnimation(chosen))
        done = Entities().AddComponentData(chosen,
                                           CMaterialEffect::Create(rim.Duration, rim.EffectId, rim.Color, rim.ParamCurve, true));
    });
    // Removing the component is not enough: the renderer still carries the number of the effect.
    // It is a shared component, so a copy is taken out, changed and set again. If there is no
    // effect to remove, as on a second press, nothing is touched.
    stop_ = [chosen] {
      if (!Entities().RemoveComponent<CMaterialEffect>(chosen)) return;
      CMeshRenderer renderer = Entities().GetSharedComponentData<CMeshRenderer>(chosen);
      renderer.MatEffectId = 0;
      renderer.UpdateMaterials();
      Entities().SetSharedComponentData(chosen, renderer);
    };
  }

  void Particles() {
    Say("Particles that are entities: every shape, way of facing and module");
    stage_->Look(At(0, 0, 1.3f), 14.5f, 15);
    // Six plinths, 2.7 apart, from -6.75 to 6.75, so the row is centred.
    for (float x = -6.75f;
         const char* name : {"Bonfire.asset", "Fountain.asset", "Debris.asset", "Vortex.asset", "Shower.asset", "Confetti.asset"}) {
      stage_->Put("Plinth.asset", At(x, 0));
      stage_->Effect(name, {.LocalPosition = At(x, 0, 0.27f)});
      x += 2.7f;
    }
  }

  void Effects() {
    Say("Two effects that are scene objects, and a fire of three levels. Zoom thins them, Stop ends them");
    stage_->Look(At(0, 0, 1.2f), 12, 16);
    for (float x : {-3.5f, 0.0f, 3.5f}) stage_->Put("Plinth.asset", At(x, 0));
    stage_->Put("Spearman.asset", At(-3.5f, 0, 0.26f), 170, Stage::Blue);
    Entity aura = stage_->Effect("Aura.prefab", {.LocalPosition = At(-3.5f, 0, 0.3f)});
    // The flag is turned over before it is read, so the first colour is gold, then violet, 2.5
    // seconds each.
    stage_->Every(
        2.5f, [aura, gold = false]() mutable { EntityHelper::SetEntityColor(aura, (gold = !gold) ? Stage::Gold : Stage::Violet); });
    stage_->Effect("Bonfire.asset", {.LocalPosition = At(0, 0, 0.3f)});
    stage_->Effect("Beacon.prefab", {.LocalPosition = At(3.5f, 0, 0.3f), .LocalScale = 1.3f});
  }

  void Wall() {
    Say("Five hundred pieces of wall make way for the rider");
    stage_->Look(At(0, -6), 38, 42);
    Ref wall = stage_->Scenery("Ramparts.prefab")->GetComponent<ScenePrefabInfo>();
    Entity rider = stage_->Rider(At(-12, -18), 0, Stage::Red);
    EntityHelper::SetEntityScale(rider, 1.6f);
    Patrol(rider, {At(-12, -18), At(0, -6), At(18, -8)}, 4);
    // The ring's outer radius of 4 is the same as the 4 given to SetHideArea below, so it shows
    // the area that is cleared. Change the two together.
    stage_->Mark({.Entity = rider,
                  .MeshType = Ring,
                  .MeshParams = {4, 360, 3.8f, 0},
                  .ResName = "plain.mat",
                  .Color = Stage::Gold,
                  .Follow = true,
                  .FollowOnGround = true});
    // The rider moves all the time, so the area has to be set again on every update.
    stage_->Every(0, [=] {
      wall->SetHideArea(Entities().Read<Translation>(rider).Value, 4);
      wall->OnTransformChanged();
    });
  }

  void Fish() {
    Say("Fish follow the lily round the pond. Stop thins them");
    stage_->Look(At(0, -0.5f, 1), 23, 58);
    stage_->Mark({.LocalPosition = At(0, 0),
                  .MeshType = Circle,
                  .MeshParams = {10, 360, 0, 0},
                  .ResName = "water.mat",
                  .Color = {0.12f, 0.42f, 0.55f, 0.92f}});
    Entity school = stage_->Put("Pond.asset", At(0, 0, 1), 0, {}, EAssetType::NormalComponent);
    // The school was made with Put and is not among the effects, so StopEffects would not reach
    // it. This sends it a new request with 0.2 instead.
    stop_ = [school] { Entities().AddComponentData(school, CCreateSchoolInstance::Create(0.2f)); };
  }

  // Empty except between Open and Close.
  std::optional<Stage> stage_;
  std::function<void()> stop_;  // in place of stopping the effects
  int arrived_ = 0;
};
SHOWCASE("Crowd", CrowdShow);

}  // namespace
}  // namespace SlgGame::Hotfix
