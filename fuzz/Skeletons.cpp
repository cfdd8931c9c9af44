/*
 * Mutated JSON is read as a skeleton and, where the reader accepts it, each of its animations is
 * played on one player, with quads asked for after each step of time.
 */
#include "fuzz/Fuzzing.h"
#include "host/draw/Texture.h"
#include "host/skeleton/SkeletonPlayer.h"

using namespace host;

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  return fuzz::ChangeJson(data, size, room, seed);
}

// Each animation is played, over and after the others, in each skin.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // The comma has Begin run before the texture is made, and the static keeps both to the first
  // input.
  static auto* sheet = (fuzz::Begin(), new Texture(Picture(1024, 1024, {})));
  auto* skeleton = new SkeletonData;
  if (fuzz::Read(*skeleton, fuzz::Text(data, size), sheet)) {
    SkeletonPlayer player;
    player.Reset(skeleton);
    for (size_t i = 0; i < skeleton->animations.size(); ++i) {
      player.Skin(skeleton->skins[i % skeleton->skins.size()].name);
      for (bool loop : {false, true}) {
        player.SetAnimation(int(i % 2), &skeleton->animations[i], loop);
        player.AddAnimation(int(i % 2), &skeleton->animations[i / 2], !loop, 0.1f);
        for (float seconds : {0.0f, 0.03f, 0.2f, 5.0f}) {
          player.Advance(seconds);
          player.Quads();
        }
      }
    }
  }
  DestroyNow(skeleton);
  RunDestroys();
  return 0;
}
