/*
 * Times frames of particles, skinned animation and ray casts, and counts their draws and heap
 * allocations. Scenes come from types built on World, which takes over the clock when constructed
 * and tears down the scene at the end, so a world has to outlive the pointers it gave out.
 * Emitters and Figures each have a Frame that runs one stage of the host's loop and then collects
 * the results. PlainParticles::Frame and Figures::PlainFrame do comparable work over arrays, as
 * the yardstick for the ratios.
 */
#include <algorithm>

#include "benchmarks/Bench.h"
#include "host/animation/Animator.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/RecordingGpu.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "host/physics/Collider.h"
#include "scene/animation/VlkAnimator.h"

using namespace host;

namespace {

constexpr int kMany = 200, kBones = 30, kKeys = 25, kParticles = 100;
constexpr float kStep = 1.0f / 50;

// Ends what a measurement has made.
struct World {
  World() {
    Clock::DriveByHand();
    Loop::Run(1, kStep);
  }
  // The scene goes first, so the components are unloaded before the materials, meshes and clips
  // they point to. The clock is handed back last.
  ~World() {
    Scene::UnloadAll();
    for (auto& thing : things) DestroyNow(thing);
    RunDestroys();
    Clock::DriveByItself();
  }
  // The object belongs to things; the caller gets a plain pointer that is good until the world
  // ends. Growth of the vector moves the references, not the objects.
  template <class T, class... Args>
  T* Make(Args... args) {
    return static_cast<T*>(things.emplace_back(new T(args...)).get());
  }
  std::vector<Ref<Object>> things;
};

struct Emitters : World {
  Emitters() {
    Material* materials[] = {Make<Material>("effect"), Make<Material>("effect"), Make<Material>("effect"),
                             Make<Material>("effect")};
    for (int i = 0; i < kMany; ++i) {
      GameObject* object = GameObject::Create("");
      object->transform()->Position({0, 0, 20 + i});
      auto* system = object->AddComponent<ParticleSystem>();
      system->Main() = {.startLifetime = 2, .startSpeed = {1, 2}, .force = {0, -1, 0}, .worldSpace = true};
      // 50 particles a second that live 2 seconds keep kParticles = 100 alive at once.
      system->Emission().rateOverTime = kParticles / 2;
      system->Shape().kind = ParticleShape::Kind::Cone;
      system->ColorOverLife({{0, {1, 1, 1, 1}}, {1, {1, 0, 0, 0}}});
      system->SizeOverLife(AnimationCurve::Line());
      // 3 seconds is longer than the lifetime of 2, so births and deaths are in balance before the
      // first measured frame.
      system->Simulate(3);
      system->Play();
      renderers.push_back(object->AddComponent<ParticleSystemRenderer>());
      // Emitters stand one behind another, and neighbours in depth never share a material.
      renderers.back()->SharedMaterial(materials[i % 4]);
    }
  }
  void Frame() {
    Loop::Simulate()();
    // The list is used again each frame, so the last frame's content has to go before the
    // renderers add theirs.
    list.Clear({}, nullptr);
    for (Renderer* renderer : renderers) renderer->Collect(list);
  }
  std::vector<Renderer*> renderers;
  DrawList list;
};

struct PlainParticles {
  struct Particle {
    Vec3 position, velocity;
    float age, life, size;
    Vec4 color;
  };
  // corners takes its size from particles, so particles must stay declared before it: 20,000
  // particles make 80,000 corners.
  PlainParticles() : particles(kMany * kParticles), corners(particles.size() * 4) {
    for (size_t i = 0; i < particles.size(); ++i) {
      Start(particles[i]);
      // Set after Start, which puts the age to 0. Ages are spread from 0 to 1.98 of a life of 2,
      // so about one particle in a hundred starts again in each frame instead of all at once.
      particles[i].age = float(i % kParticles) * kStep;
    }
  }
  void Start(Particle& one) {
    // A linear congruential generator: the upper 24 bits, which a float holds exactly, are scaled
    // to the range from 0 up to but not including 1.
    auto draw = [&] { return float((seed = seed * 1664525 + 1013904223) >> 8) * 0x1p-24f; };
    // The square root spreads the points evenly over the disc; without it they would crowd at the
    // centre.
    float turn = draw() * 6.2832f, out = std::sqrt(draw());
    Vec3 outwards(std::cos(turn), 0, std::sin(turn));
    // The direction has length 1 and leans outwards by up to 0.4 radians at the rim; the speed is
    // between 1 and 2. The colour is already in the range of a byte, so Frame needs no scaling.
    one = {outwards * out, (Vec3(0, std::cos(out * 0.4f), 0) + outwards * std::sin(out * 0.4f)) * (1 + draw()), 0, 2, 1, Vec4(255)};
  }
  void Frame() {
    SpriteVertex* corner = corners.data();
    // The two half diagonals of the quad: adding and subtracting them gives all four corners.
    Vec3 rising = right + up, falling = right - up;
    for (Particle& one : particles) {
      // A particle that reaches its life starts again at age 0, so the fraction of life below
      // stays under 1 and the tint stays within a byte.
      if ((one.age += kStep) >= one.life) Start(one);
      one.velocity += force * kStep;
      one.position += one.velocity * kStep;
      float life = one.age / one.life, size = one.size * life;
      // Halfway through life the factor is (1, 0.5, 0.5, 0.5), and 255 times that is cut to the
      // bytes 255, 127, 127, 127.
      Vec4 tint = one.color * (first + (last - first) * life);
      Color32 color{uint8_t(tint.r), uint8_t(tint.g), uint8_t(tint.b), uint8_t(tint.a)};
      *corner++ = {one.position - rising * size, color, {0, 0}};
      *corner++ = {one.position - falling * size, color, {0, 1}};
      *corner++ = {one.position + rising * size, color, {1, 1}};
      *corner++ = {one.position + falling * size, color, {1, 0}};
    }
    bench::Keep(corners[0]);
  }
  std::vector<Particle> particles;
  std::vector<SpriteVertex> corners;
  Vec3 right{0.5f, 0, 0}, up{0, 0.5f, 0}, force{0, -1, 0};
  Vec4 first{1}, last{1, 0, 0, 0};
  uint32_t seed = 1;
};

// Five limbs of six bones.
int ParentOf(int bone) { return bone % 6 ? bone - 1 : -1; }

// One controller, two clips and one mesh are shared by 200 figures, each with bones of its own.
// The clips address bones by path, so the names given to the objects must match the paths of the
// tracks. With byGraph a VlkAnimator plays the same clips on each figure too.
struct Figures : World {
  explicit Figures(AnimatorCullingMode culling, bool byGraph = false) {
    auto* controller = Make<AnimatorController>();
    for (const char* name : {"a", "b"}) {
      AnimationClip* clip = clips.emplace_back(Make<AnimationClip>());
      clip->wrap = WrapMode::Loop;
      std::string path;
      for (int bone = 0; bone < kBones; ++bone) {
        // The path grows along a limb and starts afresh at the next: bone 2 is "0/1/2", bone 6 is
        // "6".
        path = (ParentOf(bone) < 0 ? "" : path + "/") + std::to_string(bone);
        AnimationTrack moves{path, AnimationTrack::Kind::Position}, turns{path, AnimationTrack::Kind::Quaternion};
        for (int key = 0; key < kKeys; ++key) {
          // The letter's code shifts the phase, so clip b is clip a moved on by one key.
          float swing = std::sin(float(key + bone + *name));
          moves.keys.emplace_back(float(key) / (kKeys - 1), Vec3(0, 1, swing));
          // A turn about x with w last, not of unit length; PlainFrame normalizes after blending.
          turns.keys.emplace_back(float(key) / (kKeys - 1), Vec4(swing, 0, 0, 3));
        }
        // PlainFrame counts on this order: the position of a bone is track bone * 2, its rotation
        // the one after.
        clip->AddTrack(moves);
        clip->AddTrack(turns);
      }
      controller->states.push_back({name, clip});
    }
    controller->Loaded();
    auto* mesh = Make<Mesh>();
    mesh->BindPoses(std::vector(kBones, Mat4(1)));
    for (int i = 0; i < kMany; ++i) {
      GameObject* figure = GameObject::Create("");
      std::vector<Ref<Transform>> bones;
      // Bones are made in order, so the parent of a bone inside a limb is the last one made.
      for (int bone = 0; bone < kBones; ++bone)
        bones.emplace_back(
            GameObject::Create(std::to_string(bone), ParentOf(bone) < 0 ? figure->transform() : bones.back().get())->transform());
      SkinnedMeshRenderer* skin = skins.emplace_back(figure->AddComponent<SkinnedMeshRenderer>());
      skin->SharedMesh(mesh);
      skin->Bones(bones);
      auto* animator = figure->AddComponent<Animator>();
      animator->Controller(controller);
      animator->CullingMode(culling);
      // Each figure starts 1/200 further into the clip, as in PlainFrame.
      animator->Play("a", float(i) / kMany);
      // So long a fade doesn't end while measuring, so both clips keep being needed.
      animator->CrossFade("b", 1e5f);
      if (!byGraph) continue;
      animator->Play("a");
      auto* graph = figure->AddComponent<Velkin::Entities::Animation::Mechanim::VlkAnimator>();
      graph->cullingMode(culling);
      graph->AddClip(clips[0], "a");
      graph->AddClip(clips[1], "b");
      graph->Play("a");
      graph->GetState("a")->normalizedTime(float(i) / kMany);
      graph->CrossFade("b", 1e5f);
    }
    Loop::Run(3, kStep);
  }
  void Frame() {
    Loop::Animate()();
    for (SkinnedMeshRenderer* skin : skins) bench::Keep(skin->Skin()[0]);
  }
  // The same keys, with nothing but arrays.
  void PlainFrame() {
    time += kStep;
    for (int i = 0; i < kMany; ++i) {
      float times[] = {glm::fract(time + float(i) / kMany), glm::fract(time)};
      auto sample = [&](size_t clip, int track) {
        auto& keys = clips[clip]->Tracks()[size_t(track)].keys;
        float at = times[clip] * (kKeys - 1);
        // At time 0.51, at is 12.24: key 12, and 0.24 of the way to key 13. The limit of 23 keeps
        // key + 1 inside the 25 keys.
        size_t key = std::min<size_t>(size_t(at), kKeys - 2);
        return glm::mix(keys[key].value, keys[key + 1].value, at - float(key));
      };
      Mat4 worlds[kBones];
      for (int bone = 0; bone < kBones; ++bone) {
        // A quaternion and its negative are the same rotation; the sign is chosen so that the
        // blend takes the shorter way.
        Vec4 a = sample(0, bone * 2 + 1), b = sample(1, bone * 2 + 1),
             turn = glm::normalize(glm::mix(a, glm::dot(a, b) < 0 ? -b : b, 0.3f));
        // The quaternion takes w first, while the keys hold it last.
        Mat4 own = Compose(glm::mix(sample(0, bone * 2), sample(1, bone * 2), 0.3f), {turn.w, turn.x, turn.y, turn.z}, Vec3(1));
        // Parents come before their children, so worlds[bone - 1] is already done.
        worlds[bone] = (ParentOf(bone) < 0 ? root : worlds[bone - 1]) * own;
        matrices[size_t(i * kBones + bone)] = worlds[bone] * bindPoses[size_t(bone)];
      }
    }
    bench::Keep(matrices[0]);
  }
  std::vector<AnimationClip*> clips;
  std::vector<SkinnedMeshRenderer*> skins;
  std::vector<Mat4> matrices{kMany * kBones}, bindPoses{kBones, Mat4(1)};
  Mat4 root{1};
  float time = 0;
};

// Hills of 2 * side * side triangles, 100 across.
Collider* Hills(World& world, int side) {
  std::vector<Vec3> corners;
  std::vector<int> indices;
  for (int z = 0; z <= side; ++z)
    for (int x = 0; x <= side; ++x) {
      Vec2 at = Vec2(x, z) * 100.0f / float(side);
      // Rows hold side + 1 corners, in the order in which they are pushed: with side 30, x = 2 and
      // z = 1 give 33.
      int here = z * (side + 1) + x;
      corners.emplace_back(at.x, 3 * std::sin(at.x / 7) * std::cos(at.y / 9), at.y);
      // The last row and column only close the cells before them. Both triangles of a cell wind
      // the same way.
      if (x < side && z < side)
        indices.insert(indices.end(), {here, here + side + 1, here + side + 2, here, here + side + 2, here + 1});
    }
  auto* mesh = world.Make<Mesh>();
  mesh->Vertices(corners);
  mesh->Triangles(indices);
  auto* collider = GameObject::Create("")->AddComponent<MeshCollider>();
  collider->SharedMesh(mesh);
  return collider;
}

void CastRays(Collider* collider) {
  RaycastHit hit;
  // Rays start at height 20 and drift at most 4.6 in x and 13.8 in z on their way down to -3, so
  // they meet the hills before the edge at 100.
  for (int i = 0; i < 100; ++i)
    bench::Keep(collider->Raycast({{float(i * 37 % 90) + 0.3f, 20, float(i) * 0.7f}, {0.2f, -1, 0.6f}}, hit));
}

}  // namespace

RATIO("200 emitters of 100 particles, to vertices / plain loop over arrays", 1.5) {
  Emitters emitters;
  PlainParticles plain;
  bench.Ours([&] { emitters.Frame(); });
  bench.Theirs([&] { plain.Frame(); });
}

FACT("200 emitters with 4 materials, draws") {
  // Declared before the emitters, so it is there for all they draw and goes after them.
  RecordingGpu gpu;
  Emitters emitters;
  GameObject::Create("")->AddComponent<Camera>()->Render();
  return std::to_string(gpu.draws.size());
}

RATIO("200 cross-fading figures of 30 bones / plain sample-blend-multiply loop", 1.5) {
  Figures figures(AnimatorCullingMode::AlwaysAnimate);
  bench.Ours([&] { figures.Frame(); });
  bench.Theirs([&] { figures.PlainFrame(); });
}

RATIO("200 cross-fading figures that nobody sees / plain sample-blend-multiply loop", 0.1) {
  Figures figures(AnimatorCullingMode::CullUpdateTransforms);
  // Only the animation stage is timed; reading the skins, as Frame does, is left out.
  bench.Ours([&] { Loop::Animate()(); });
  bench.Theirs([&] { figures.PlainFrame(); });
}

RATIO("200 figures cross-fading through VlkAnimator / plain sample-blend-multiply loop", 1.5) {
  Figures figures(AnimatorCullingMode::AlwaysAnimate, true);
  bench.Ours([&] { figures.Frame(); });
  bench.Theirs([&] { figures.PlainFrame(); });
}

RATIO("200 figures through VlkAnimator, unseen / seen", 0.1) {
  Figures figures(AnimatorCullingMode::CullCompletely, true);
  auto cull = [&](AnimatorCullingMode mode) {
    for (SkinnedMeshRenderer* skin : figures.skins) skin->GetComponent<Animator>()->CullingMode(mode);
  };
  bench.Ours([&] { Loop::Animate()(); });
  bench.Theirs([&] {
    // Both sides share the figures, so the mode is put back for the next run of the other side.
    // The 400 changes of mode count towards this side's time.
    cull(AnimatorCullingMode::AlwaysAnimate);
    figures.Frame();
    cull(AnimatorCullingMode::CullCompletely);
  });
}

RATIO("a ray on 180,000 triangles / on 1,800", 3) {
  World world;
  Collider *fine = Hills(world, 300), *coarse = Hills(world, 30);
  // The first rays are cast before timing, so that one-time work of a collider stays out of the
  // ratio.
  CastRays(fine);
  CastRays(coarse);
  bench.Ours([&] { CastRays(fine); });
  bench.Theirs([&] { CastRays(coarse); });
}

FACT("steady frame of 200 emitters, 200 figures and 100 rays, heap allocations") {
  Emitters emitters;
  Figures figures(AnimatorCullingMode::AlwaysAnimate);
  Collider* hills = Hills(figures, 30);
  auto frame = [&] {
    emitters.Frame();
    figures.Frame();
    CastRays(hills);
  };
  // Ten frames let buffers reach their size, so that the count is that of a steady frame.
  for (int i = 0; i < 10; ++i) frame();
  return std::to_string(bench::AllocationsOf(frame));
}
