// Do the entities that a studio makes by itself look as it wants them now, whatever came before? They go through a random history
// of calls, as skill scripts and scenes make them; what is seen then is compared with fresh ones that are told only its end.
// fuzz/play starts it.
#include <deque>

#include "army/commands/LookCommands.h"
#include "army/data/BattleData.h"
#include "army/home/HomeAIMod.h"
#include "army/managers/BattleSystem.h"
#include "army/managers/EntityGroupManager.h"
#include "army/managers/GameEntityManager.h"
#include "ecs/EcsTest.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/motion/SMoveCallback.h"
#include "ecs/particles/BlobParticleSystem.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/rendering/ScenePrefabInfo.h"
#include "ecs/world/EntitySettings.h"
#include "engine/core/AtRestart.h"
#include "facade/Audio.h"
#include "fuzz/Seeds.h"
#include "fuzz/Speakers.h"
#include "game/GameState.h"
#include "host/base/Strings.h"
#include "host/device/Screen.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/RecordingGpu.h"
#include "host/draw/Renderer.h"
#include "host/draw/Shader.h"
#include "host/objects/Transform.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/TrailRenderer.h"
#include "resources/ResourcesTest.h"

namespace {

using namespace ECS;
using ECS::Zarn::BattleSystem, ECS::Zarn::EntityGroupManager, ECS::Zarn::GameEntityManager;
using host::Format, host::GameObject;
using SlgGame::QualityMod;

constexpr int kLength = 40, kMost = 6;
constexpr const char *kClips[] = {"idle", "run", "attack"}, *kModels[] = {"Man.asset", "Stone.asset"};
constexpr float kGround = 105, kWest = 1000;
constexpr int64_t kPond = 77;
constexpr const char *kFigures[] = {"Man.asset", "Bearer.asset", "Stone.asset", "Lancer.asset", "Mecha.asset"},
                     *kEffects[] = {"Smoke.prefab", "Glow.prefab", "Sparks.asset", "Flames.asset", "Absent.prefab"};

using Files = Velkin::Resources::ResourcesTest::Files;

// So many triangles without an extent: draws tell meshes apart by them.
std::string Triangles(int count) {
  return Format(R"({{"asset": {{"version": "2.0"}}, "scenes": [{{"nodes": [0]}}], "nodes": [{{"mesh": 0}}],
      "meshes": [{{"primitives": [{{"attributes": {{"POSITION": 0}}}}]}}],
      "accessors": [{{"bufferView": 0, "componentType": 5126, "count": {0}, "type": "VEC3"}}],
      "bufferViews": [{{"buffer": 0, "byteLength": {1}}}],
      "buffers": [{{"byteLength": {1}, "uri": "data:application/octet-stream;base64,{2}"}}]}})",
                3 * count, 36 * count, std::string(size_t(48 * count), 'A'));
}
std::string Mesh(const char* kind, const char* mesh, const std::string& more = "") {
  return Format(R"({{"{0}": {{"Renderer": {{"SharedMesh": "{1}.gltf", "SharedMaterials": ["Paint.mat"],
      "MaterialGroup": {{}}, "LodGroup": {{"Items": [{{"SharedMesh": "{1}Far.gltf"}}]}}}}{2}}}}})",
                kind, mesh, more);
}
// Five frames a clip, in which the hand wanders up. The content's second edition holds it higher.
std::string Clips(int edition) {
  std::string frames;
  for (int frame = 0; frame < 15; ++frame)
    frames += Format(R"({0}{{"Position": [0.5, {1}, 0], "Rotation": [0, 0, 0], "Scale": [1, 1, 1]}})", frame ? ", " : "",
                     1 + 2 * edition + frame * 0.05f);
  return R"({"SkeletonAnimationData": {"Clips": [
      {"Name": "idle", "FirstFrameIndex": 0, "TotalFrame": 5, "FPS": 8, "WrapMode": "Loop"},
      {"Name": "run", "FirstFrameIndex": 5, "TotalFrame": 5, "FPS": 8, "WrapMode": "Loop"},
      {"Name": "attack", "FirstFrameIndex": 10, "TotalFrame": 5, "FPS": 8, "WrapMode": "Once"}],
      "ExtraBone": {"BoneNames": ["Hand"], "Frames": [)" +
         frames + "]}}}";
}
std::string Particles(bool loop, float stopDelay, const char* space) {
  return Format(R"({{"Main": {{"Duration": 1, "Loop": {0}, "MaxParticles": 20, "SimulationSpace": "{2}",
      "StartLifeTime": {{"Min": {{"Frames": [0.5]}}}}, "StartSpeed": {{"Min": {{"Frames": [1]}}}},
      "StartSizeX": {{"Min": {{"Frames": [1]}}}}}}, "Emission": {{"RateOverTime": {{"Min": {{"Frames": [20]}}}}}}, "Shape": {{}},
      "VelocityOverLifeTime": {{}}, "LimitVelocityOverLifeTime": {{}}, "ColorOverLifeTime": {{}}, "SizeOverLifeTime": {{}},
      "RotationOverLifeTime": {{}}, "TextureSheetAnimation": {{}}, "Custom": {{}}, "StopDelay": {1},
      "Trail": {{"Enabled": true, "Ratio": 1, "MinVertexDistance": 0.1}},
      "Renderer": {{"Material": "Spark.mat", "TrailMaterial": "Spark.mat"}}}})",
                loop ? "true" : "false", stopDelay, space);
}
Files AllFiles(int edition) {
  const std::string smoke = Format(
      R"("components": {{"ParticleSystem": {{"main": {{"duration": 1, "startLifetime": 0.5, "startSpeed": 0.2, "loop": true, "worldSpace": true,
      "startColor": [{0}, 1, 1, 1]}}, "emission": {{"rateOverTime": 20}}}}, "MeshRenderer": {{}}, "TrailRenderer": {{"time": 0.5}}}})",
      edition);
  return {
      {"zoo/Paint.mat", R"({"shader": "figure"})"},
      {"zoo/Spark.mat", R"({"shader": "spark"})"},
      {"zoo/One.gltf", Triangles(11)},
      {"zoo/OneFar.gltf", Triangles(1)},
      {"zoo/Two.gltf", Triangles(12)},
      {"zoo/TwoFar.gltf", Triangles(2)},
      {"zoo/Three.gltf", Triangles(13)},
      {"zoo/ThreeFar.gltf", Triangles(3)},
      {"zoo/Four.gltf", Triangles(14)},
      {"zoo/FourFar.gltf", Triangles(4)},
      {"zoo/Clips.asset", Clips(edition)},
      {"zoo/Lancer.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Mecha.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Five.gltf", Triangles(15)},
      {"zoo/FiveFar.gltf", Triangles(5)},
      {"zoo/Six.gltf", Triangles(16)},
      {"zoo/SixFar.gltf", Triangles(6)},
      {"zoo/Fish.asset", Mesh("SimpleMeshEntityData", "Five")},
      {"zoo/Round.asset", R"({"AnimationClipData": {"FPS": 2, "Length": 2, "Loop": true, "Frames": [
          {"Pos": [2, 0, 0], "Rot": [0, 0, 0]}, {"Pos": [0, 0, 2], "Rot": [0, 0, 0]}, {"Pos": [-2, 0, 0], "Rot": [0, 0, 0]},
          {"Pos": [2, 0, 0], "Rot": [0, 0, 0]}]}})"},
      {"zoo/Lily.asset", Mesh("MeshEntityData", "Six", R"(, "Animation": {"Clips": ["Round.asset"]})")},
      {"zoo/Pond.asset", R"({"FishSchoolData": {"FollowTargets": ["Lily.asset"], "Fishes": [{"Prefab": "Fish.asset", "Count": 10}],
          "InitialSize": [4, 0.2, 4], "SeparationWeight": [0.7, 1.2], "AlignmentWeight": [0.2, 0.5], "FollowWeight": [1.3, 1.7],
          "MoveSpeed": [1.3, 2.1], "Radius": 9}})"},
      {"zoo/Pale.gltf", Triangles(21)},
      {"zoo/Fence.prefab",
       R"({"components": {"ScenePrefabInfo": {"BatchGroups": [{"SharedMesh": "Pale.gltf", "SharedMaterials": ["Paint.mat"],
          "Bounds": {"center": [0, 0, 0], "extents": [4, 0, 0]}, "DisableQualityMask": 4, "Instances": [{"LocalToRoot": [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -4, 0, 0, 1]}, {},
          {"LocalToRoot": [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 4, 0, 0, 1]}]}]}}})"},
      {"zoo/Horse.asset", Mesh("MeshEntityData", "Four", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Torch.asset", Mesh("SimpleMeshEntityData", "Two")},
      {"zoo/Stone.asset", Mesh("SimpleMeshEntityData", "Three")},
      {"zoo/Man.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Bearer.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset", "Attachment": {"Attachments": [
          {"ResName": {"ResType": "Mesh", "ResName": "Torch.asset"}, "BindPointName": "Hand", "LocalPosition": [0, 0.5, 0]},
          {"ResName": {"ResType": "Effect", "ResName": "Smoke.prefab"}, "BindPointName": "Hand"}]})")},
      {"zoo/Smoke.prefab", "{" + smoke + "}"},
      {"zoo/Glow.prefab", R"({"children": [{"name": "fine", )" + smoke + R"(}], "components": {"EffectInfo": {"Duration": 2,
          "ScaleTransform": "fine", "LodLevelCount": 2, "ChildrenConfig": [{"Renderer": "fine", "Lod": 1}]}}})"},
      {"zoo/Sparks.asset", R"({"EffectEntityData": {"Duration": 1.5, "ParticleSystem": )" + Particles(false, 0, "Local") + "}}"},
      {"zoo/Flames.asset", R"({"EffectEntityData": {"Duration": 1.5, "Loop": true, "Children": [0], "ChildrenData": [
          {"ParticleSystem": )" +
                               Particles(true, 1, "World") + "}]}}"},
  };
}

// What somebody bears: an effect, or a mark on the ground.
struct Rider {
  const char* asset = nullptr;
  bool follows = true, onHand = false, turns = false, grows = false, onGround = false, links = false;
  bool visible = true;
  std::optional<host::Color> color;
  float size = 1;
  double until = 0;  // in the world's time: 0 for no end, or a negative number where its asset tells

  Entity entity;
  int overdue = 0;
};

// What flies at somebody.
struct Shot {
  Entity entity;
  int target = 0;
  Vec3 at{0};
  float speed = 0;  // at most
};

// One of them, as the studio wants it.
struct Being {
  int number = 0, bearer = 0;
  const char* figure = nullptr;
  Vec3 place{0};
  float turn = 0, size = 1;
  host::Color color;
  bool visible = true, onHand = false;
  const char* clip = kClips[0];  // that goes on
  std::vector<Rider> riders;
  int arms = 0;   // torches in his hand
  int songs = 0;  // that he sings without end

  Entity entity, horse;
  float speed = 0;  // while it walks
  bool patrols = false;
  int moved = 0;                              // the frame in which it last was put elsewhere
  int paired = 0;                             // for how many frames his horse has been there, too
  int fate = 0;                               // what comes of its arrival
  double swells = 0, flashes = 0;             // until when
  std::deque<std::pair<double, Vec3>> track;  // where it was lately
};

// One who walks through the home base.
struct Resident {
  int number = 0;
  const char* model = nullptr;
  Vec3 place{0};
  host::Color color;
  bool visible = true;

  HomeAIMod::Agent agent;
};

// An effect that burns alone.
struct Beacon {
  int number = 0;
  const char* asset = nullptr;
  Vec3 place{0};
  float size = 1;
  bool visible = true;
};

// Scenery of three pieces, some of which stand in a clearing.
struct Fence {
  bool stands = false, shows = true;
  Vec3 place{0}, clearing{0};
  float size = 1, cleared = 0;
};

// Does something at the end of a frame, when all entities have moved.
struct Afterthought : host::Component {
  unsigned Passes() const override { return host::kLateUpdate; }
  void LateUpdate() override {
    if (auto deed = std::exchange(what, nullptr)) deed();
  }
  std::function<void()> what;
};

// Everything that the studio wants.
struct Wanted {
  std::vector<Being> beings;
  std::vector<Resident> residents;
  std::vector<Beacon> beacons;
  float fishes = 0;  // their share; 0 without a pond
  bool pondShows = true;
  Fence fence;
  int quality = 3, edition = 0;
};

class Zoo : public EcsTest, public RandomHistory, Wanted {
 public:
  explicit Zoo(int seed) : seed_(seed) {
    host::Screen::Resize(1000, 1000);
    things.emplace_back(
        host::Shader::Add("figure", "keywords FLASH\n#vertex\nin vec4 _Color;\nin float _FrameIndex;\n#fragment\n"));
    things.emplace_back(host::Shader::Add("spark", "#vertex\n#fragment\n"));
    EntitySettings::MatEffectKeywords = {"FLASH"}, Tune();
    auto& tiers = QualityMod::Inst().qualityConfig->qualityInfos;
    tiers.resize(4), tiers[1].battleLodBias = 1, Choose(quality);
    SlgGame::Facade::Audio::GetAudioAssetName = [](int32_t) { return SlgGame::Facade::Audio::AssetName{true, "zoo", "song"}; };
    Speakers::Inst().Reset();
    camera->FieldOfView(90);
    Look({kWest + 50, kGround, kWest + 50}, 95), camera->transform()->Rotation(host::FromEuler({90, 0, 0}));
  }
  ~Zoo() override {
    log.Take(), HomeAIMod::Inst().Dispose(), world.reset();
    EntitySettings::MatEffectKeywords = {}, QualityMod::Inst() = QualityMod();
    SlgGame::Facade::Audio::GetAudioAssetName = nullptr;
  }
  void TestBody() override {}

  void Play(const std::vector<bool>& steps) {
    for (size_t step = 0; step < steps.size(); ++step)
      if (random_.seed(unsigned(seed_ * kLength + int(step))); steps[step])
        Act(), Pass(Below(8), Any({0.008f, 0.016f, 0.033f, 0.1f, 0.2f}));
    Calm();
  }
  void Arrange(const Wanted& wanted) {
    static_cast<Wanted&>(*this) = wanted;
    Choose(quality), Publish();
    if (fence.stands) Build();
    for (Resident& resident : residents) Settle(resident);
    for (const Beacon& beacon : beacons) Kindle(beacon);
    if (fishes) Dig();
    for (Being& being : beings) being.clip = kClips[0], Enter(being);
    for (Being& being : beings) {
      for (Rider& rider : being.riders) Adorn(being, rider);
      if (being.bearer) Mount(being);
    }
    Calm();
  }
  Wanted Told() const { return *this; }
  std::multiset<std::string> Picture() const {
    std::multiset<std::string> seen;
    for (const Drawn& one : drawn_)
      if (one.triangles % 10 < 5 || one.triangles > 20)  // fishes and lilies are anywhere
        seen.insert(Format("{0} triangles at {1}, facing {2}, {3} large, in {4}, frame {5}{6}", one.triangles, Round(one.at[3]),
                           Round(glm::normalize(Vec3(one.at[2]))), Round(glm::length(Vec3(one.at[2]))), Round(one.color),
                           Round(one.frame), one.flashes ? ", flashing" : ""));
    for (const GameObject* object : Objects()) seen.insert(Look(*object));
    for (const Vec3& place : Speakers::Inst().Places()) seen.insert(Format("a song from {0}", Round(place)));
    return seen;
  }
  // All go. What remains of them?
  std::string Clear() {
    while (!beings.empty()) Leave(beings.front().number);
    for (const Resident& resident : residents) HomeAIMod::Inst().RemoveAgent(resident.agent);
    for (const Beacon& beacon : beacons) GameEntityManager::Inst().Release(beacon.number);
    beacons.clear(), residents.clear(), GameEntityManager::Inst().Release(kPond), fishes = 0, TearDown();
    Pass(30, 0.1f);
    std::string left;
    for (const GameObject* object : Objects()) left += "  left: " + Look(*object) + "\n";
    for (uint32_t id = 1; id < 1000; ++id)
      if (const EntityAsset* asset = SAssetManage::Inst()->GetAssetById(id, false); asset && asset->RefCount())
        left += Format("  left: {0} references on {1}\n", asset->RefCount(), std::string(asset->Request().ResName.View()));
    BattleSystem::Inst()->Release(), Pass(5);
    if (const int count = entities.Count() - before_) left += Format("  left: {0} entities\n", count);
    if (const auto songs = Speakers::Inst().Playing()) left += Format("  left: {0} songs\n", songs);
    return left;
  }

  std::string wrong;

 private:
  struct Drawn {
    size_t triangles;
    Mat4 at;
    Vec4 color;
    float frame;
    bool flashes;
  };

  // Some do so late in a frame.
  void Act() {
    if (Below(3)) return Take();
    late_->what = [this] {
      last_ = Count(0.033f);
      for (Being& being : beings) being.track.emplace_back(seen_, Position(being.entity));
      isLate_ = true, Take(), isLate_ = false;
    };
    Run(1, 0.033f), HomeAIMod::Inst().Update();
  }
  void Take() {
    settled_ = 0;
    if (const int whom = Below(14); whom < 2) return Order(7 + whom);
    else if (whom == 2) return Fish();
    else if (whom == 3) return Light(10 + Below(2));
    else if (whom == 4) return Rebuild();
    else if (whom == 5) return quality = Any({2, 3}), Tell("quality {0}", quality), Choose(quality);
    const int number = 1 + Below(kMost);
    const auto found = std::ranges::find(beings, number, &Being::number);
    if (found == beings.end()) {
      if (Below(4) == 0) return;
      Being& being = beings.emplace_back();
      being.number = number, being.figure = Any(kFigures), being.place = Somewhere(), being.color = AnyColor(number);
      Tell("{0} comes, a {1}", number, being.figure);
      return Enter(being);
    }
    Being& being = *found;
    const Entity entity = being.entity;
    switch (Below(54)) {
      case 0: return Tell("{0} goes", number), Leave(number);
      case 1:
      case 2:
      case 3:
        being.visible = !being.visible;
        return Tell(being.visible ? "{0} shows" : "{0} hides", number), (void)EntityHelper::SetEntityVisible(entity, being.visible);
      case 4:
        if (being.figure == kFigures[1] || being.figure == kFigures[4])
          return;  // what he bears keeps the colour with which it came
        return being.color = AnyColor(number), Tell("{0} is painted", number),
               EntityGroupManager::Inst().FindGroup(number)->SetColor(being.color);
      case 5:
        if (being.bearer) return;
        Halt(being), being.place = Somewhere(), being.moved = host::Clock::FrameCount();
        return Tell("{0} jumps", number), (void)EntityHelper::SetEntityPosition(entity, being.place);
      case 6: return being.turn = float(Below(360)), Tell("{0} turns", number), Turn(being);
      case 7:
        if (time_ < being.swells) return;
        being.size = float(1 + Below(3));
        return Tell("{0} is {1} large", number, being.size), (void)EntityHelper::SetEntityScale(entity, being.size);
      case 8: return loads_ = !loads_, Tell(loads_ ? "loads are fast" : "loads are slow");
      case 9: {
        const char* clip = Any(kClips);
        const auto loop = Any({ELoopType::None, ELoopType::Clamp, ELoopType::Loop});
        being.clip = loop == ELoopType::Loop || (loop == ELoopType::None && clip != kClips[2]) ? clip : kClips[0];
        Tell("{0} plays {1}, and goes on with {2}", number, clip, being.clip);
        return (void)EntityHelper::PlayEntityAnimation(entity, clip, true, loop, kClips[0]);
      }
      case 10:
      case 11: {
        if (being.riders.empty()) return;
        const size_t index = size_t(Below(int(being.riders.size())));
        Tell("{0} loses {1}", number, being.riders[index].asset);
        EntityHelper::StopEffect(being.riders[index].entity);
        return (void)being.riders.erase(being.riders.begin() + int(index));
      }
      case 12:
      case 13:
      case 14: {
        if (being.bearer) return;
        being.fate = Below(8);
        return Walk(being);
      }
      case 15: return Patrol(being);
      case 16:
      case 17: {
        if (being.bearer && Maybe()) return Tell("{0} is put down", number), PutDown(being);
        Being& bearer = beings[size_t(Below(int(beings.size())))];
        for (const Being* above = &bearer; above; above = Numbered(above->bearer))
          if (above == &being) return;
        if (being.bearer) EntityHelper::RemoveChildEntity(Numbered(being.bearer)->entity, entity, true);
        else Halt(being);
        being.bearer = bearer.number, being.onHand = Maybe();
        return Tell("{0} is carried by {1}{2}", number, bearer.number, being.onHand ? " on his hand" : ""), Mount(being);
      }
      case 18: {
        if (isLate_) return;
        if (Maybe()) return Tell("a long frame"), Pass(1, 5);
        return Tell("half a minute passes"), Pass(320, 0.1f);
      }
      case 19: return isLate_ ? void() : (Tell("restart"), Restart());
      case 20:
      case 21: {
        Rider& mark = being.riders.emplace_back();
        mark.asset = "Paint.mat", mark.turns = Maybe(), mark.onGround = Maybe(), mark.follows = Below(4);
        if (!mark.follows || Maybe()) mark.until = Until();
        Tell("{0} gets a mark{1}{2}{3}", number, mark.turns ? ", turning" : "", mark.onGround ? " on the ground" : "",
             mark.until ? " for a time" : "");
        return Adorn(being, mark);
      }
      case 22:
      case 23:
      case 24: return Shoot(being, beings[size_t(Below(int(beings.size())))]);
      case 25: {
        if (being.bearer) return;
        being.size = float(1 + Below(3)), being.swells = time_ + 0.5;
        static const auto curve = std::make_shared<BlobCurve>(std::vector{1.0f, 1.5f, 1.0f});
        Tell("{0} swells and is {1} large", number, being.size);
        return (void)entities.AddComponentData(entity, CScaleByCurve::Create(curve, 0.4f, being.size));
      }
      case 26: {
        static const auto curve = std::make_shared<BlobFloat4Curve>(std::vector{Vec4(0), Vec4(2)});
        if (!entities.HasComponent<CMeshRenderer>(entity)) return;
        Tell("{0} flashes", number), being.flashes = time_ + 0.8;
        return (void)WorldSystem::Inst()->AddComponentDataIfNotExist(entity, CMaterialEffect::Create(0.3f, 1, {}, curve, false));
      }
      case 27:
      case 28: {
        const Being& other = beings[size_t(Below(int(beings.size())))];
        Tell("a beam from {0} to {1}", number, other.number);
        CConnectTo connect{ConnectPoint::Create(entity, "Hand", {}), ConnectPoint::Create(other.entity, "", {0, 1, 0}), 0.1f};
        connect.SetMoveDuration(0.3f);
        const Entity beam = EntityHelper::CreateMesh({.MeshParams = {0.35f, 1, 0, 0}, .ResName = "Paint.mat", .Duration = 1});
        return (void)entities.AddComponentData(beam, connect);
      }
      case 29: {
        const bool inTime = Maybe();
        Tell("{0} gets a mark that fades", number);
        EntityHelper::CreateMesh(WorldSystem::Inst()->MeshArchetype(), WorldSystem::Inst()->CreateCommandBuffer(), 0,
                                 {.Entity = entity,
                                  .MeshType = CCreateMesh::EMeshType::Ring,
                                  .MeshParams = {2, 360, 1, 0},
                                  .ResName = "Paint.mat",
                                  .Color = {1, 1, float(number) / 10},
                                  .Duration = 1,
                                  .Follow = Maybe(),
                                  .FollowOnGround = Maybe(),
                                  .FadeInTime = inTime ? 0.2f : 0,
                                  .FadeOutTime = 0.3f});
        return;
      }
      case 30: {
        if (being.riders.empty()) return;
        Rider& rider = being.riders[size_t(Below(int(being.riders.size())))];
        if (!rider.color) return;  // it came without one
        rider.color = AnyColor(number);
        return Tell("{0}'s {1} is painted", number, rider.asset), (void)EntityHelper::SetEntityColor(rider.entity, *rider.color);
      }
      case 31:
      case 32: {
        if (being.riders.empty()) return;
        Rider& rider = being.riders[size_t(Below(int(being.riders.size())))];
        rider.visible = !rider.visible;
        Tell(rider.visible ? "{0}'s {1} shows" : "{0}'s {1} hides", number, rider.asset);
        return (void)EntityHelper::SetEntityVisible(rider.entity, rider.visible);
      }
      case 33: return ++being.arms, Tell("{0} takes a torch", number), Arm(being);
      case 34:
      case 35: {
        Tell("the camera looks at {0}", number);
        return Look(Position(entity), 25);
      }
      case 39: {
        const float pace = SWorldTime::Inst()->TimeScale = Any({0.0f, 0.5f, 1.0f, 3.0f});
        return Tell("time runs at {0}", pace);
      }
      case 40:
      case 41: {
        const bool forEver = Maybe();
        being.songs += forEver;
        return Tell("{0} sings{1}", number, forEver ? " without end" : ""), Sing(being, forEver);
      }
      case 36: return Tell("the camera looks at all"), Look({kWest + 50, kGround, kWest + 50}, 95);
      case 37: return camera->Enabled(!camera->Enabled()), Tell("the camera is on: {0}", camera->Enabled());
      case 38: {
        CAnimationState* state = entities.FindWritable<CAnimationState>(entity);
        if (state) Tell("{0} is fast", number), state->SetPlaySpeed(Any({0.8f, 1.0f, 1.2f, 1.5f}));
        return;
      }
      default: {
        Rider& rider = being.riders.emplace_back();
        rider.asset = Any(kEffects), rider.onHand = Maybe(), rider.turns = Maybe(), rider.grows = Maybe(),
        rider.size = float(1 + Below(2));
        rider.follows = Below(4), rider.links = Below(6) == 0;
        if (Below(3) == 0) rider.color = AnyColor(number);
        if (!rider.follows || Maybe()) rider.until = Maybe() ? Until() : -1;
        if (rider.asset == kEffects[2]) rider.until = -1;  // it burns out
        Tell("{0} gets {1}{2}{3}{4}{5}{6}{7}", number, rider.asset, rider.links ? " as a beam" : "",
             rider.follows ? "" : " that stays behind", rider.onHand ? " on his hand" : "", rider.turns ? ", turning" : "",
             rider.grows ? ", growing" : "", rider.until ? rider.until > 0 ? " for a time" : " once" : "");
        return Adorn(being, rider);
      }
    }
  }

  void Order(int number) {
    const auto found = std::ranges::find(residents, number, &Resident::number);
    if (found == residents.end()) {
      Resident& resident = residents.emplace_back();
      resident.number = number, resident.model = Any(kModels), resident.place = Somewhere(), resident.color = AnyColor(number);
      return Tell("{0} settles as {1}", number, resident.model), Settle(resident);
    }
    Resident& resident = *found;
    HomeAIAgent& agent = *resident.agent;
    HomeAIMod& town = HomeAIMod::Inst();
    switch (Below(10)) {
      case 0: return Tell("{0} moves away", number), town.RemoveAgent(resident.agent), (void)residents.erase(found);
      case 1:
      case 2:
        resident.model = Any(kModels);
        return Tell("{0} turns into {1}", number, resident.model), town.SwitchEntity(resident.agent, resident.model);
      case 3:
        resident.model = Any(kModels);
        Tell("{0} becomes {1} for good", number, resident.model);
        town.ChangeEntity(resident.agent, resident.model, agent.Position(), agent.Rotation(), 1, resident.color, 0);
        return agent.SetEntityActive(resident.visible);
      case 4:
      case 5:
        resident.visible = !resident.visible;
        return Tell(resident.visible ? "{0} comes out" : "{0} goes in", number), agent.SetActive(resident.visible);
      case 6: return agent.ClearMoveComp(), agent.Position(resident.place = Somewhere()), Tell("{0} is put elsewhere", number);
      default: {
        MoveComponent& errand = agent.MoveComp;
        errand.Clear(), errand.Speed = 40, errand.Paths = {Somewhere(), resident.place = Somewhere()};
        return Tell("{0} goes on an errand", number), agent.PlayAnim("run", false, ELoopType::Loop);
      }
    }
  }
  static void Settle(Resident& resident) {
    resident.agent =
        HomeAIMod::Inst().AddAgent(100 + resident.number, resident.model, resident.place, kNoRotation, 1, resident.color, 0);
    if (!resident.visible) resident.agent->SetActive(false);
  }
  void Light(int number) {
    auto& manager = GameEntityManager::Inst();
    const auto found = std::ranges::find(beacons, number, &Beacon::number);
    if (found == beacons.end()) {
      beacons.push_back({number, Any(kEffects), Somewhere(), float(1 + Below(3))});
      return Tell("beacon {0}: {1}, {2} large", number, beacons.back().asset, beacons.back().size), Kindle(beacons.back());
    }
    Beacon& beacon = *found;
    const Entity entity = manager.Find(number);
    switch (Below(5)) {
      case 0: return Tell("no beacon {0}", number), manager.Release(number), (void)beacons.erase(found);
      case 1: return Tell("beacon {0} is moved", number), (void)manager.SetPosition(number, beacon.place = Somewhere());
      case 2:
        beacon.size = float(1 + Below(3));
        return Tell("beacon {0} is {1} large", number, beacon.size), (void)EntityHelper::SetEntityScale(entity, beacon.size);
      default:
        beacon.visible = !beacon.visible;
        return Tell(beacon.visible ? "beacon {0} shows" : "beacon {0} hides", number),
               (void)EntityHelper::SetEntityVisible(entity, beacon.visible);
    }
  }
  static void Kindle(const Beacon& beacon) {
    ECS::Zarn::CmdGameEntityCreate order;
    order.Id = beacon.number, order.ResName = beacon.asset, order.IsEffect = true, order.Position = beacon.place,
    order.Scale = beacon.size;
    order.ResType = order.ResName.ends_with(".prefab") ? EAssetType::Effect : EAssetType::NormalComponent;
    const Entity entity = GameEntityManager::Inst().Create(order);
    if (!beacon.visible) EntityHelper::SetEntityVisible(entity, false);
  }
  void Rebuild() {
    if (!fence.stands) {
      fence = {.stands = true, .place = Somewhere()};
      return Tell("a fence at {0}", Round(fence.place)), Build();
    }
    switch (Below(6)) {
      case 0: return Tell("no fence"), TearDown();
      case 1:
        fence.shows = !fence.shows;
        return Tell(fence.shows ? "the fence shows" : "the fence hides"), fence_->gameObject()->SetActive(fence.shows);
      case 2: fence.size = float(1 + Below(2)); break;
      case 3: fence.place = Somewhere(); break;
      default: fence.clearing = fence.place + Vec3(Below(9) - 4, 0, 0), fence.cleared = float(Below(3));
    }
    Tell("the fence is {0} large at {1}, but for {2} m around {3}", fence.size, Round(fence.place), fence.cleared,
         Round(fence.clearing));
    Place();
  }
  void Build() {
    fence_ = GameObject::Instantiate(resources->GetAssetSync<GameObject>("Fence.prefab"))->GetComponent<ScenePrefabInfo>();
    Place(), fence_->gameObject()->SetActive(fence.shows);
  }
  void Place() {
    fence_->transform()->Position(fence.place), fence_->transform()->LocalScale(Vec3(fence.size));
    fence_->SetHideArea(fence.clearing, fence.cleared), fence_->OnTransformChanged();
  }
  void TearDown() {
    if (!std::exchange(fence.stands, false)) return;
    host::DestroyNow(fence_->gameObject()), resources->ReleaseAsset("Fence.prefab");
  }
  static void Choose(int quality) { QualityMod::Inst().Level(SlgGame::QualityLevel(quality)); }
  // What the next start finds.
  void Publish() {
    if (edition) resources.Pack(AllFiles(edition), "packed"), resources.BeginAnew();
  }
  void Sing(const Being& being, bool forEver) {
    const WorldSystem& system = *WorldSystem::Inst();
    EntityHelper::PlaySound(system.CreateCommandBuffer(), 0, being.entity, Position(being.entity), system.SoundArchetype(), 7,
                            forEver);
  }
  void WatchSongs() {
    const std::vector<Vec3> places = Speakers::Inst().Places();
    for (const Vec3& place : places)
      if (!IsInZoo(place)) Complain(Format("a song from {0}", Round(place)));
    int endless = 0;
    for (const Being& being : beings) endless += being.songs;
    if (int(places.size()) < endless && settled_ > 4) Complain(Format("{0} songs instead of {1}", places.size(), endless));
  }

  void WatchBeacons() {
    for (const Beacon& beacon : beacons) {
      const auto* object = entities.GetComponentObject<host::Transform>(GameEntityManager::Inst().Find(beacon.number));
      if (object && object->gameObject()->ActiveSelf() != beacon.visible)
        Complain(Format("beacon {0} {1}", beacon.number, beacon.visible ? "doesn't show" : "shows"));
      if (object && glm::distance(object->Position(), beacon.place) > 0.01f)
        Complain(Format("beacon {0} is at {1} instead of {2}", beacon.number, Round(object->Position()), Round(beacon.place)));
    }
  }
  void Fish() {
    if (fishes == 0) return fishes = 1, Tell("a pond"), Dig();
    switch (Below(4)) {
      case 0: return fishes = 0, Tell("no pond"), (void)GameEntityManager::Inst().Release(kPond);
      case 1:
        pondShows = !pondShows;
        return Tell(pondShows ? "the pond shows" : "the pond hides"),
               (void)EntityHelper::SetEntityVisible(GameEntityManager::Inst().Find(kPond), pondShows);
      default:
        fishes = Any({0.3f, 0.5f, 1.0f});
        return Tell("{0} of the fishes", fishes), (void)GameEntityManager::Inst().SetCountRatio(kPond, fishes);
    }
  }
  void Dig() {
    ECS::Zarn::CmdGameEntityCreate order;
    order.Id = kPond, order.ResName = "Pond.asset", order.ResType = EAssetType::NormalComponent,
    order.Position = {kWest + 50, kGround, kWest + 50};
    const Entity pond = GameEntityManager::Inst().Create(order);
    GameEntityManager::Inst().SetCountRatio(kPond, fishes);
    if (!pondShows) EntityHelper::SetEntityVisible(pond, false);
  }

  Vec3 Somewhere() { return {kWest + 20 + float(Below(60)), kGround, kWest + 20 + float(Below(60))}; }
  Vec3 Near(const Being& being) {
    return glm::clamp(Position(being.entity) + Vec3(Below(21) - 10, 0, Below(21) - 10), kWest + 20, kWest + 80) * Vec3(1, 0, 1) +
           Vec3(0, kGround, 0);
  }
  double Until() { return time_ + Below(20) / 10.0 + 0.05; }
  // Its blue tells whose it is.
  host::Color AnyColor(int number) { return {float(1 + Below(4)) / 4, float(1 + Below(4)) / 4, float(number) / 10, 1}; }
  Being* Numbered(int number) {
    const auto found = std::ranges::find(beings, number, &Being::number);
    return found == beings.end() ? nullptr : &*found;
  }
  static void Turn(const Being& being) { EntityHelper::SetEntityRotation(being.entity, host::FromEuler({0, being.turn, 0})); }
  void Enter(Being& being) {
    being.entity = EntityGroupManager::Inst().CreateEntity(being.number, being.figure, being.place,
                                                           host::FromEuler({0, being.turn, 0}), being.size, being.color, 0, true);
    EntityHelper::SetEntityVisible(being.entity, being.visible), being.moved = host::Clock::FrameCount();
    being.track = {{seen_, being.place}};
    for (int arm = 0; arm < being.arms; ++arm) Arm(being);
    for (int song = 0; song < being.songs; ++song) Sing(being, true);
    const WorldSystem& system = *WorldSystem::Inst();
    if (being.figure == kFigures[4]) {
      CommandBuffer& commands = system.CreateCommandBuffer();
      const Entity legs = EntityHelper::AddAttachmentSkinMesh(system.SkinMeshArchetype(), commands, 0,
                                                              {.Entity = being.entity,
                                                               .MeshType = CCreateMesh::EMeshType::CustomMesh1,
                                                               .MeshParams = {1, 0, 0, 0},
                                                               .ResName = "Horse.asset",
                                                               .Color = being.color,
                                                               .Follow = true,
                                                               .ApplyRotation = true},
                                                              false, true);
      commands.Writer(0).AddComponent<CSkinEntityReference>(being.entity);
      commands.Writer(0).AppendToBuffer(being.entity, CSkinEntityReference::Create(legs, true));
    }
    if (being.figure != kFigures[3]) return;
    being.horse = EntityGroupManager::Inst().CreateEntity(being.number, "Horse.asset", being.place,
                                                          host::FromEuler({0, being.turn, 0}), being.size, being.color, 0, true);
    entities.AddComponentData(
        being.horse, CAttachment{.Target = being.entity, .ApplyRotation = true, .ApplyScale = true, .SynLocalWorld = true});
    EntityHelper::AddChildEntity(being.entity, being.horse);
    EntityHelper::AppendBufferElement(being.entity, CSkinEntityReference::Create(being.horse, true));
  }
  static void Arm(const Being& being) {
    const WorldSystem& system = *WorldSystem::Inst();
    EntityHelper::AddAttachmentMesh(system.AttachmentArchetype(), system.CreateCommandBuffer(), 0,
                                    {.Entity = being.entity,
                                     .MeshType = CCreateMesh::EMeshType::CustomMesh1,
                                     .MeshParams = {1, 0, 0, 0},
                                     .ResName = "Torch.asset",
                                     .Color = {1, 1, float(being.number) / 10},
                                     .BoneName = "Hand",
                                     .Follow = true,
                                     .ApplyRotation = true});
  }
  void Look(const Vec3& at, float height) { height_ = height, camera->transform()->Position(at + Vec3(0, height, 0)); }
  // 1 where it surely is, -1 where it surely isn't.
  int InView(const Being& being) {
    for (const Being* one = &being; one; one = Numbered(one->bearer))
      if (one->moved >= host::Clock::FrameCount() - 3) return 0;
    const Vec3 at = Position(being.entity);
    const Vec3 way = glm::abs(at - camera->transform()->Position());
    const float far = std::max(way.x, way.z);
    return !camera->Enabled() ? -1 : far < height_ - 8 ? 1 : far > height_ + 15 ? -1 : 0;
  }
  void Shoot(const Being& from, const Being& at) {
    if (&from == &at) return;
    constexpr float kFlight = 1;
    const int kind = Below(3);
    const char* asset = Any({"Smoke.prefab", "Flames.asset", "Torch.asset"});
    Tell("{0} shoots {1} at {2}: {3}", from.number, asset, at.number, kind);
    Vec3 start, end;
    Quat turn;
    EntityHelper::GetBoneTransform(from.entity, "Hand", start, turn), EntityHelper::GetBoneTransform(at.entity, "Hand", end, turn);
    const bool isObject = std::string_view(asset).ends_with(".prefab");
    const Entity shot = EntityHelper::PlayEffect({.ResName = {isObject ? EAssetType::Effect : EAssetType::NormalComponent, asset},
                                                  .LocalPosition = start,
                                                  .Duration = kFlight});
    if (kind == 0)
      entities.AddComponentData(shot, CMoveTo::Create(start, end, at.entity, "Hand", kFlight - 0.1f, ELerpFunction::Linear, false));
    if (kind == 1) entities.AddComponentData(shot, CParabolaMoveTo::Create(start, end, at.entity, "Hand", 16, kFlight));
    if (kind == 2)
      entities.AddComponentData(shot, CAnimationCurveMoveTo::Create(start, end, at.entity, "Hand", kFlight, ELerpFunction::Linear,
                                                                    false, {}, {}, {}, {}, 0));
    shots_.push_back({shot, at.number, start, glm::distance(start, end) / (kFlight - 0.1f) + 80});
  }
  // With all whom he carries.
  void Leave(int number) {
    EntityGroupManager::Inst().DestroyGroup(number);
    std::erase_if(beings, [&](const Being& one) { return one.number == number; });
    for (size_t i = 0; i < beings.size(); ++i)
      if (beings[i].bearer == number) Leave(beings[i].number), i = size_t(-1);
  }
  void Adorn(const Being& being, Rider& rider) {
    Spawn(being, rider);
    if (!rider.visible) EntityHelper::SetEntityVisible(rider.entity, false);
  }
  void Spawn(const Being& being, Rider& rider) {
    const float duration = rider.until > 0 ? float(rider.until - time_) : 0;
    if (rider.asset == std::string_view("Paint.mat")) {
      rider.entity = EntityHelper::CreateMesh({.Entity = being.entity,
                                               .MeshType = CCreateMesh::EMeshType::Circle,
                                               .MeshParams = {2, 360, 0, 0},
                                               .ResName = rider.asset,
                                               .Color = {1, 1, float(being.number) / 10},
                                               .Duration = duration,
                                               .Follow = rider.follows,
                                               .ApplyRotation = rider.turns,
                                               .FollowOnGround = rider.onGround});
      return;
    }
    const bool isObject = std::string_view(rider.asset).ends_with(".prefab");
    rider.entity = EntityHelper::PlayEffect({.TargetEntity = being.entity,
                                             .ResName = {isObject ? EAssetType::Effect : EAssetType::NormalComponent, rider.asset},
                                             .LocalScale = rider.size,
                                             .Duration = duration,
                                             .UseEffectDuration = rider.until < 0,
                                             .BoneName = rider.onHand ? "Hand" : "",
                                             .Follow = rider.follows,
                                             .ApplyRotation = rider.turns,
                                             .ApplyScale = rider.grows,
                                             .LinkEffect = rider.links,
                                             .LinkEndPosition = {0, 0, 5}});
    if (rider.color) EntityHelper::SetEntityColor(rider.entity, *rider.color);
  }
  void Halt(Being& being) {
    being.speed = 0, being.patrols = false;
    entities.RemoveComponent<CMoveTo>(being.entity), entities.RemoveComponent<CPathMove>(being.entity);
    entities.RemoveComponent<CRotateTo>(being.entity), entities.RemoveComponent<CMoveCompleteCallback>(being.entity);
    EntityHelper::SetEntityPosition(being.entity, being.place), being.moved = host::Clock::FrameCount();
  }
  void Arrive(int number) {
    Being* being = Numbered(number);
    if (!being || !being->speed || being->patrols) return Complain(Format("{0} arrives unasked", number));
    being->speed = 0;
    const int fate = std::exchange(being->fate, 0);
    if (fate == 1) return Leave(number);
    if (fate == 2) return Walk(*being);
    if (glm::distance(Position(being->entity), being->place) > 0.01f)
      Complain(Format("{0} arrives at {1} instead of {2}", number, Round(Position(being->entity)), Round(being->place)));
  }
  void Walk(Being& being) {
    const float speed = float(10 + Below(20));
    const Vec3 goal = being.place = Near(being);
    Tell("{0} walks to {1} with {2} m/s{3}", being.number, Round(goal), speed,
         being.fate == 1   ? " and goes there"
         : being.fate == 2 ? " and on"
                           : "");
    being.speed = goal == Position(being.entity) ? 0 : speed, being.patrols = false;
    if (!EntityHelper::MoveEntity(being.entity, goal, speed, [this, number = being.number](Entity) { Arrive(number); }))
      Complain("doesn't go");
  }
  void Patrol(Being& being) {
    if (being.bearer) return;
    const Vec3 from = Position(being.entity);
    const std::array points{from, Near(being), Near(being)};
    being.patrols = Maybe(), being.speed = float(10 + Below(20)), being.place = being.patrols ? from : points.back();
    Tell(being.patrols ? "{0} patrols with {1} m/s by {2} and {3}" : "{0} walks with {1} m/s by {2} to {3}", being.number,
         being.speed, Round(points[1]), Round(points[2]));
    EntityHelper::MoveEntity(
        being.entity, points, being.speed, [this, number = being.number](Entity) { Arrive(number); }, Maybe(), being.patrols);
  }
  void Mount(Being& being) {
    const Entity bearer = Numbered(being.bearer)->entity;
    const Being* lowest = &being;
    while (lowest->bearer) lowest = Numbered(lowest->bearer);
    EntityHelper::SetEntityPosition(being.entity, Position(lowest->entity));
    EntityHelper::AddChildEntity(bearer, being.entity);
    entities.AddComponentData(being.entity, CAttachment{.Target = bearer,
                                                        .BoneName = being.onHand ? "Hand" : "",
                                                        .LocalPosition = {0, 1, 0},
                                                        .ApplyRotation = true,
                                                        .ApplyScale = true});
    being.moved = host::Clock::FrameCount();
  }
  void PutDown(Being& being) {
    entities.RemoveComponent<CAttachment>(being.entity);
    EntityHelper::RemoveChildEntity(Numbered(being.bearer)->entity, being.entity, false);
    being.bearer = 0, being.moved = host::Clock::FrameCount();
    EntityHelper::SetEntityPosition(being.entity, being.place), Turn(being), EntityHelper::SetEntityScale(being.entity, being.size);
  }
  // Residents have a blob of a shadow.
  static void Tune() {
    SlgGame::GameState::HomeState(SlgGame::EHomeState::InHome);
    auto tuning = std::make_shared<ECS::Zarn::BlobBattleData>();
    tuning->FakeShadowMaterialResName = "Paint.mat", tuning->FakeShadowSizeInHome = 1,
    tuning->FakeShadowColorInHome = {1, 1, 0.95f};
    ECS::Zarn::BattleData::Ref = tuning;
  }
  void Restart() {
    TearDown();
    static_cast<Wanted&>(*this) = {.quality = quality, .edition = 1};
    HomeAIMod::Inst().Dispose();
    BattleSystem::Inst()->Release(), Pass(2);
    VlkGame::AtRestart::RenewAll(), Publish();
    BattleSystem::Inst()->CreateImpl(), Tune(), Pass(2);
    if (const int count = entities.Count() - before_) Complain(Format("{0} entities outlive the restart", count));
  }

  void Pass(int frames, float seconds = 0.033f) {
    for (int i = 0; i < frames && wrong.empty(); ++i) {
      if (loads_) resources.Run([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; });
      std::vector<Vec3> before;
      for (const Resident& resident : residents) before.push_back(resident.agent->Position());
      gpu_.draws.clear(), Run(1, seconds), HomeAIMod::Inst().Update();
      for (size_t one = 0; one < residents.size(); ++one) WatchResident(residents[one], before[one], seconds);
      const float passed = Count(seconds);
      settled_ = loads_ && loading_.IsEmpty() ? settled_ + 1 : 0;
      Watch(passed), WatchFishes(), WatchBeacons(), WatchSongs();
      for (Being& being : beings) WatchWalk(being, passed + last_);
      last_ = passed;
    }
  }
  float Count(float seconds) {
    const float passed = SWorldTime::Inst()->DeltaTime();
    // Particles of entities stand still while nobody looks; those of scene objects don't heed the world's time.
    if (camera->Enabled()) seen_ += std::min(seconds, passed);
    return time_ += passed, passed;
  }
  void Complain(const std::string& what) {
    if (wrong.empty()) wrong = "  " + what + "\n", Tell("--- {0}", what);
  }
  bool Shows(const Being& being) {
    const Being* bearer = Numbered(being.bearer);
    return being.visible && (!bearer || Shows(*bearer));
  }
  void Watch(float seconds) {
    std::string logged = log.Take();
    for (size_t at; (at = logged.find("[EntityAsset.Load] Absent.prefab")) != logged.npos;)
      logged.erase(at, logged.find('\n', at) + 1 - at);
    logged = host::ReplaceAll(logged, "FindRendererFeature: MapOutline not exist\n", "");  // there is none
    if (!logged.empty()) Complain("logged " + logged);

    drawn_.clear();
    for (const auto& draw : gpu_.draws) {
      if (!draw.instanceValues.contains("_Color")) continue;
      for (size_t i = 0; i < draw.worlds.size(); ++i)
        drawn_.push_back({draw.count / 3, draw.worlds[i], draw.instanceValues.at("_Color")[i],
                          draw.instanceValues.at("_FrameIndex")[i].x, std::ranges::count(draw.keywords, "FLASH") > 0});
    }
    for (const Drawn& one : drawn_)
      if (!IsInZoo(one.at[3]) && one.triangles % 10 != 5)  // fishes may lose their way for a while
        Complain(Format("{0} triangles are drawn at {1}", one.triangles, Round(one.at[3])));
    for (const GameObject* object : Objects())
      if (!IsInZoo(object->transform()->Position())) Complain("astray: " + Look(*object));
    WatchShots(seconds);

    for (Being& being : beings) {
      if (!EntityHelper::IsLive(being.entity)) return Complain(Format("{0} is gone", being.number));
      const bool shows = Shows(being);
      const float blue = host::GammaToLinear(float(being.number) / 10);
      int figures = 0, torches = 0, marks = 0;
      for (const Drawn& one : drawn_) {
        if (std::fabs(one.color.b - blue) > 0.001f) continue;
        if (!shows) Complain(Format("{0} triangles of {1} show", one.triangles, being.number));
        figures += one.triangles < 20 && one.triangles % 10 == (being.figure == kFigures[2] ? 3 : 1);
        torches += one.triangles == 2 || one.triangles == 12, marks += one.triangles == 72;
        if (being.moved < host::Clock::FrameCount() - 3 && !IsNear(being, one.at[3]))
          Complain(Format("{0} triangles of {1} are at {2}", one.triangles, being.number, Round(one.at[3])));
        if (one.flashes && time_ - 2 * seconds - last_ > being.flashes) Complain(Format("{0} still flashes", being.number));
      }
      if (const auto parts = entities.FindBuffer<CSkinEntityReference>(being.entity); !parts.IsEmpty())
        being.horse = parts[0].targetEntity;
      if (being.horse) WatchHorse(being, shows, blue);
      const int inView = InView(being);
      if (shows && inView && figures != int(inView > 0 && entities.HasComponent<CMeshRenderer>(being.entity)))
        Complain(Format("{0} shows {1} times", being.number, figures));
      if (shows && inView > 0 && settled_ > 8) {
        if (const int all = being.arms + (being.figure == kFigures[1]); all != torches)
          Complain(Format("{0} has {1} torches, but {2} show", being.number, all, torches));
        const auto all = std::ranges::count_if(being.riders, [](const Rider& rider) {
          return rider.visible && rider.asset == std::string_view("Paint.mat") && EntityHelper::IsLive(rider.entity);
        });
        if (all != marks) Complain(Format("{0} has {1} marks, but {2} show", being.number, all, marks));
      }
      for (Rider& rider : being.riders) WatchRider(being, rider, shows);
      std::erase_if(being.riders, [](const Rider& rider) { return rider.until && !EntityHelper::IsLive(rider.entity); });
    }
  }
  void WatchClip(const Being& being) {
    const float blue = host::GammaToLinear(float(being.number) / 10);
    for (const Drawn& one : drawn_)
      if (std::fabs(one.color.b - blue) < 0.001f && (one.triangles == 1 || one.triangles == 11) &&
          kClips[int(one.frame) / 5] != being.clip)
        Complain(Format("{0} is in frame {1}, not in clip {2}", being.number, one.frame, being.clip));
  }
  // It stands below its rider, in the same frame of the same clip.
  void WatchHorse(Being& being, bool shows, float blue) {
    const Drawn *rider = nullptr, *horse = nullptr;
    for (const Drawn& one : drawn_) {
      if (std::fabs(one.color.b - blue) > 0.001f) continue;
      if (one.triangles == 1 || one.triangles == 11) rider = &one;
      if (one.triangles == 4 || one.triangles == 14) horse = &one;
    }
    const int inView = InView(being);
    const bool loaded = entities.HasComponent<CAnimationState>(being.horse) && entities.HasComponent<CAnimationState>(being.entity);
    being.paired = loaded ? being.paired + 1 : 0;
    if (inView && (being.paired > 2 || !shows) && bool(horse) != (shows && inView > 0))
      Complain(Format("{0}'s horse {1}", being.number, horse ? "shows" : "doesn't show"));
    if (!rider || !horse || being.paired < 3) return;
    if (!being.bearer && glm::distance(Vec3(rider->at[3]), Vec3(horse->at[3])) > 0.01f)
      Complain(Format("{0} rides at {1}, but his horse is at {2}", being.number, Round(rider->at[3]), Round(horse->at[3])));
    if (std::fabs(rider->frame - horse->frame) > 0.01f)
      Complain(Format("{0} is in frame {1}, but his horse in {2}", being.number, rider->frame, horse->frame));
  }
  void WatchRider(const Being& being, Rider& rider, bool shows) {
    const bool lives = EntityHelper::IsLive(rider.entity);
    if (!lives && (rider.until == 0 || time_ < rider.until)) Complain(Format("{0}'s {1} ends early", being.number, rider.asset));
    if (lives && rider.until > 0 && time_ > rider.until + 0.001 && ++rider.overdue > 2)
      Complain(Format("{0}'s {1} doesn't end", being.number, rider.asset));
    if (!lives) return;
    if (rider.follows && !rider.links && !being.track.empty()) WatchParticles(being, rider.entity, shows && rider.visible);
    const auto* object = entities.GetComponentObject<host::Transform>(rider.entity);
    if (object && rider.follows && !being.track.empty()) WatchObject(being, *object->gameObject());
    if (object && rider.follows && object->gameObject()->ActiveInHierarchy() != (shows && rider.visible))
      Complain(Format("{0}'s {1} {2}", being.number, rider.asset, shows ? "doesn't show" : "shows"));
  }
  void WatchWalk(Being& being, float seconds) {
    const Vec3 at = Position(being.entity), before = being.track.empty() ? at : being.track.back().second;
    being.track.emplace_back(seen_, at);
    while (being.track.front().first < seen_ - 2.5 * double(beings.size())) being.track.pop_front();
    if (being.bearer || being.moved >= host::Clock::FrameCount() - 1) return;
    if (glm::distance(at, before) > being.speed * seconds * 1.01f + 0.01f && being.speed)
      Complain(Format("{0} leaps from {1} to {2}", being.number, Round(before), Round(at)));
    if (!being.speed && glm::distance(at, being.place) > 0.01f)
      Complain(Format("{0} is at {1} instead of {2}", being.number, Round(at), Round(being.place)));
  }
  void WatchResident(const Resident& resident, const Vec3& before, float seconds) {
    const Vec3 at = resident.agent->Position();
    if (glm::distance(at, before) > 40 * seconds * 1.01f + 0.01f)
      Complain(Format("{0} leaps from {1} to {2}", resident.number, Round(before), Round(at)));
  }
  // Each resident shows once, with a shadow.
  void WatchResidents() {
    int shadows = 0, out = 0;
    for (const Drawn& one : drawn_) shadows += std::fabs(one.color.b - host::GammaToLinear(0.95f)) < 0.001f;
    for (const Resident& resident : residents) {
      const float blue = host::GammaToLinear(float(resident.number) / 10);
      int figures = 0;
      for (const Drawn& one : drawn_) figures += std::fabs(one.color.b - blue) < 0.001f;
      out += resident.visible;
      if (resident.visible ? figures != 1 && settled_ > 4 : figures)
        Complain(Format("{0} shows {1} times", resident.number, figures));
    }
    if (shadows != out && settled_ > 4) Complain(Format("{0} residents are out with {1} shadows", out, shadows));
  }
  void WatchFishes() {
    if (height_ < 95 || !camera->Enabled()) return;
    WatchResidents();
    int all = 0;
    for (const Drawn& one : drawn_) all += one.triangles == 5 || one.triangles == 15;
    if (const int wanted = pondShows ? int(fishes * 10) : 0; all != wanted && (settled_ > 4 || wanted == 0) && settled_)
      Complain(Format("{0} fishes of {1}", all, wanted));
  }
  void WatchShots(float seconds) {
    for (Shot& shot : shots_) {
      if (!EntityHelper::IsLive(shot.entity)) continue;
      const Vec3 at = Position(shot.entity);
      bool excused = false;
      for (const Being* target = Numbered(shot.target); target; target = Numbered(target->bearer))
        excused |= target->moved >= host::Clock::FrameCount() - 4;
      if (!excused && glm::distance(at, shot.at) > shot.speed * (seconds + last_) + 6)
        Complain(Format("a shot leaps from {0} to {1}", Round(shot.at), Round(at)));
      shot.at = at;
    }
    std::erase_if(shots_, [](const Shot& shot) { return !EntityHelper::IsLive(shot.entity); });
  }
  // That is where it has been lately.
  bool IsNear(const Being& being, const Vec3& at) const {
    return glm::distance(Position(being.entity), at) < 20 ||
           std::ranges::any_of(being.track, [&](const auto& place) { return glm::distance(place.second, at) < 20; });
  }
  void WatchObject(const Being& being, const GameObject& object) {
    Vec3 low = Position(being.entity), high = low;
    for (const auto& [time, place] : being.track) low = glm::min(low, place), high = glm::max(high, place);
    auto isNear = [&](const Vec3& at) {
      return glm::all(glm::greaterThan(at, low - 20.0f)) && glm::all(glm::lessThan(at, high + 20.0f));
    };
    if (!isNear(object.transform()->Position())) Complain(Format("{0} is far from {1}", Look(object), being.number));
    for (const auto* particles : object.GetComponentsInChildren<host::ParticleSystem>()) {
      std::vector<host::ParticleSystem::Particle> all(size_t(particles->ParticleCount()));
      particles->GetParticles(all);
      for (const auto& one : all)
        if (!isNear(one.position)) Complain(Format("{0} has a particle at {1}", Look(object), Round(one.position)));
    }
    for (const auto* trail : object.GetComponentsInChildren<host::TrailRenderer>())
      if (const host::Bounds bounds = trail->Bounds();
          trail->PositionCount() > 1 && !(isNear(bounds.center - bounds.extents) && isNear(bounds.center + bounds.extents)))
        Complain(Format("{0} draws a trail from {1} to {2}", Look(object), Round(bounds.center - bounds.extents),
                        Round(bounds.center + bounds.extents)));
  }
  // Those of effects that go with somebody lie where he has been.
  void WatchParticles(const Being& being, Entity entity, bool shows) {
    if (!shows && camera->Enabled() && !entities.FindBuffer<ParticleVertex>(entity).IsEmpty())
      Complain(Format("particles of {0} show", being.number));
    if (const auto* system = entities.Find<CParticleSystem>(entity)) {
      const bool inWorld = system->Data->Main.SimulationSpace == ParticleSimulationSpace::World;
      for (const ParticleElement& one : entities.FindBuffer<ParticleElement>(entity)) {
        const Vec3 at = inWorld ? one.Position : entities.Read<LocalToWorld>(entity).TransformPoint(one.Position);
        if (!IsNear(being, at)) Complain(Format("a particle of {0} is at {1}", being.number, Round(at)));
      }
    }
    for (const ChildEntity& child : entities.FindBuffer<ChildEntity>(entity)) WatchParticles(being, child.Value, shows);
  }
  static bool IsInZoo(const Vec3& at) {
    return at.x > kWest && at.x < kWest + 100 && at.z > kWest && at.z < kWest + 100 && at.y > 60 && at.y < 130;
  }

  // Everything has come, and stands in the same pose.
  void Calm() {
    loads_ = true, camera->Enabled(true), SWorldTime::Inst()->TimeScale = 1, Look({kWest + 50, kGround, kWest + 50}, 95),
    Pass(55, 0.1f);
    for (Being& being : beings) {
      if (being.speed && !being.patrols) Complain(Format("{0} doesn't arrive", being.number));
      if (!being.bearer) Halt(being);
    }
    for (Resident& resident : residents) {
      if (!resident.visible) resident.agent->Position(resident.place);  // he rests inside
      if (resident.agent->Position() != resident.place)
        Complain(Format("{0} doesn't get to {1}", resident.number, Round(resident.place)));
      resident.agent->Rotation(kNoRotation), resident.agent->PlayAnim("idle", true, ELoopType::Loop);
    }
    Pass(10);
    for (Resident& resident : residents) resident.agent->PlayAnim("idle", true, ELoopType::Loop);
    for (Being& being : beings) {
      WatchClip(being);
      for (const Rider& rider : being.riders)
        if (rider.until) Complain(Format("{0}'s {1} stays", being.number, rider.asset));
      Turn(being), EntityHelper::PlayEntityAnimation(being.entity, "idle", true, ELoopType::Loop, "");
    }
    Pass(60);
  }
  // Those that show.
  std::vector<const GameObject*> Objects() const {
    std::vector<const GameObject*> objects;
    if (GameObject* root = GameObject::Find("ECSGameObject"))
      for (host::Transform* child : root->transform()->Children())
        if (child->gameObject()->ActiveSelf()) objects.push_back(child->gameObject());
    return objects;
  }
  static std::string Look(const GameObject& object) {
    const host::Transform& at = *object.transform();
    std::string look = Format("{0} at {1}, facing {2}, {3} large", object.Name(), Round(at.Position()), Round(at.Forward()),
                              Round(at.LossyScale().x));
    for (const auto* particles : object.GetComponentsInChildren<host::ParticleSystem>())
      look += Format(", {0}, in {1}, {2} large", particles->IsPlaying() ? "playing" : "still",
                     Round(particles->Main().startColor.Vector()), Round(particles->transform()->LossyScale().x));
    for (const auto* renderer : object.GetComponentsInChildren<host::Renderer>())
      look += renderer->Enabled() ? ", drawn" : ", not drawn";
    return look;
  }
  static float Round(float value) { return std::round(value * 50) / 50 + 0.0f; }
  static std::string Round(const Vec3& v) { return Format("{0} {1} {2}", Round(v.x), Round(v.y), Round(v.z)); }

  const int seed_;
  std::vector<Shot> shots_;
  std::vector<Drawn> drawn_;
  Afterthought* late_ = GameObject::Create("late")->AddComponent<Afterthought>();
  bool isLate_ = false;
  int settled_ = 0;  // for how many frames nothing has happened or been loaded
  Query loading_ = entities.CreateEntityQuery(QueryDesc().All<LoadingAsset>());
  double time_ = 0, seen_ = 0;
  float last_ = 0;  // how long the frame before took: a patrol stands still in the one in which it turns
  bool loads_ = true;
  float height_ = 0;
  host::RecordingGpu gpu_;
  Velkin::Resources::ResourcesTest resources{AllFiles(0)};
  Ref<ScenePrefabInfo> fence_;
  int before_ = entities.Count();
};

std::string Play(int seed, const std::vector<bool>& steps) {
  std::multiset<std::string> shown, fresh;
  Wanted wanted;
  std::string told, wrong;
  {
    Zoo zoo(seed);
    zoo.Play(steps);
    if (!zoo.wrong.empty()) return zoo.told + zoo.wrong;
    shown = zoo.Picture(), wanted = zoo.Told(), wrong = zoo.Clear(), wrong += zoo.wrong, told = zoo.told;
  }
  {
    Zoo zoo(seed);
    zoo.Arrange(wanted);
    if (!zoo.wrong.empty()) return told + "  fresh:\n" + zoo.told + wrong;
    fresh = zoo.Picture();
  }
  std::vector<std::string> more, less;
  std::ranges::set_difference(shown, fresh, std::back_inserter(more));
  std::ranges::set_difference(fresh, shown, std::back_inserter(less));
  for (const std::string& thing : more) wrong += "  shows " + thing + "\n";
  for (const std::string& thing : less) wrong += "  lacks " + thing + "\n";
  return wrong.empty() ? wrong : told + wrong;
}

}  // namespace

int main(int count, char** words) {
  return PlaySeeds(count, words, [](int seed) {
    return PlayShortest(kLength, [&](const std::vector<bool>& steps) { return Play(seed, steps); });
  });
}
