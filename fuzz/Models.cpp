/*
 * Puts the input into a bundle in memory as its model.glb and loads it from there. Input that
 * gives no model goes straight to the unloading. Otherwise one instance plays the takes in turn,
 * each through a clip of its own, before its mesh is skinned. The unloading at the end runs in
 * either case, so that a run leaves nothing to the next.
 */
#include "fuzz/Fuzzing.h"
#include "host/animation/Animation.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/Pack.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using namespace host;

namespace {

void Play(GameObject* figure, const ModelTakes::Take& take) {
  auto* clip = new AnimationClip;
  try {
    // A track that is refused ends the loop, and the clip plays with those added before it.
    for (const AnimationTrack& track : take.tracks) clip->AddTrack(track);
  } catch (const std::invalid_argument&) {
  }
  clip->wrap = WrapMode::PingPong;
  clip->legacy = true;
  auto* player = figure->GetOrAddComponent<Animation>();
  player->AddClip(clip, "take");
  player->Play("take");
  Loop::Run(3, 0.3f);
  DestroyNow(clip);
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  return fuzz::ChangeJson(data, size, room, seed);
}

// The figure of a glTF file goes through its takes, and is skinned.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  [[maybe_unused]] static bool begun = (fuzz::Begin(), true);
  AssetBundle* bundle = AssetBundle::OpenMemory(PackBundle({{"model.glb", std::string(fuzz::Text(data, size))}}));
  if (auto* model = bundle->Load<GameObject>("model.glb")) {
    GameObject* figure = GameObject::Instantiate(model);
    for (const ModelTakes::Take& take : bundle->Load<ModelTakes>("model.glb")->takes) Play(figure, take);
    auto* renderer = figure->GetComponent<SkinnedMeshRenderer>();
    renderer->Skin(true);
    renderer->Bounds();
  }
  Scene::UnloadAll();
  AssetBundle::UnloadAll();
  RunDestroys();
  return 0;
}
