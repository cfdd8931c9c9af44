/*
 * Reads the input as a timeline, binds its outputs to two objects and plays it, aborting if time
 * or the actor's x is no longer finite or the clock reaches 1e4. An input that can't be read skips
 * the scene, but both ways end in the same clearing up, so that the next run in this process
 * starts afresh.
 */
#include "fuzz/Fuzzing.h"
#include "host/animation/Animator.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/particles/ParticleSystem.h"
#include "host/rig/VirtualCamera.h"
#include "host/sound/SoundSource.h"
#include "host/timeline/PlayableDirector.h"

using namespace host;

namespace {

AnimationClip* NewWalk() {
  auto* walk = new AnimationClip;
  walk->AddTrack({"", AnimationTrack::Kind::Position, {{0, Vec3(0)}, {1, Vec3(1)}}});
  walk->wrap = WrapMode::Loop;
  walk->events = {{0.5f, "Step"}};
  return walk;
}

template <class... Components>
GameObject* With() {
  GameObject* object = GameObject::Create("");
  (object->AddComponent<Components>(), ...);
  return object;
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  return fuzz::ChangeJson(data, size, room, seed);
}

// It is played and then jumped about in, with every track bound to something of its kind.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // The comma runs Begin once, before the first clip is made. All later inputs share this clip.
  static AnimationClip* walk = (fuzz::Begin(), NewWalk());
  auto* timeline = new TimelineAsset;
  if (fuzz::Read(*timeline, fuzz::Text(data, size), walk)) {
    With<Camera, RigBrain>();
    With<VirtualCamera>();
    GameObject *actor = With<Animator, Light, MeshRenderer, CueSource>(), *effect = With<ParticleSystem>();
    auto* director = With<PlayableDirector>()->GetComponent<PlayableDirector>();
    director->Asset(timeline);
    // The input's length picks the mode: 7 bytes give mode 1.
    director->wrap = DirectorWrapMode(size % 3);
    for (const PlayableBinding& output : timeline->Outputs()) {
      const Type* type = output.sourceObject->BindingType();
      director->SetGenericBinding(output.sourceObject,
                                  type == &TypeOf<Transform>() || type == &TypeOf<GameObject>() ? effect : actor);
    }
    director->Play();
    Loop::Run(24, 0.33f);
    // For a timeline of 10 seconds these are 9.99, just before the end, then 0 and 5.
    for (double part : {0.999, 0.0, 0.5}) {
      director->Time(timeline->Duration() * part);
      director->Play();
      Loop::Run(2, 0.02f);
    }
    // The game goes on afterwards, by the same clock.
    if (!std::isfinite(director->Time() + actor->transform()->Position().x) || !(Clock::Time() < 1e4f)) std::abort();
  }
  // The scene with its director goes before the timeline that the director plays.
  Scene::UnloadAll();
  DestroyNow(timeline);
  RunDestroys();
  Clock::DriveByHand();
  return 0;
}
