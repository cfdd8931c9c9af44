/*
 * Plays small clips in frames of a quarter second and compares where things stand, what plays and
 * which events were heard with values worked out by hand. Slide makes clips along x, and Run
 * returns the x seen in LateUpdate. The last test loads broken files instead and checks the one
 * line logged for each.
 */
#include "host/animation/Animation.h"

#include "host/animation/AnimationTest.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/Pack.h"
#include "host/base/LogLines.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"

namespace host {
namespace {

using Kind = AnimationTrack::Kind;

// Seven frames are 1.75 seconds of a one-second slide from 0 to 4: Loop is at 0.75, so 3; PingPong
// is on its way back at 0.25, so 1, and has passed b twice. Backwards, Once begins at its end and
// tells c first.
TEST_F(AnimationTest, AClipWrapsAndTellsItsEventsInOrder) {
  const struct {
    WrapMode wrap;
    float speed, place;
    bool playing;
    const char* heard;
  } cases[] = {
      {WrapMode::Once, 1, 4, false, "abc"},  {WrapMode::ClampForever, 1, 4, true, "abc"},
      {WrapMode::Loop, 1, 3, true, "abcab"}, {WrapMode::PingPong, 1, 1, true, "abcb"},
      {WrapMode::Once, -1, 0, false, "cba"}, {WrapMode::Loop, 0.5f, 3.5f, true, "ab"},
  };
  auto* player = figure->AddComponent<Animation>();
  for (auto [wrap, speed, place, playing, heard] : cases) {
    AnimationClip* clip = Slide(0, 4, 1, wrap);
    clip->events = {{0, "a"}, {0.6f, "b"}, {1, "c"}};
    // The clip is a new one in each case, so it replaces the state of the last case together with
    // its speed.
    player->AddClip(clip, "slide");
    player->FindState("slide")->speed = speed;
    player->Play("slide");
    EXPECT_FLOAT_EQ(Run(7), place) << int(wrap);
    EXPECT_EQ(player->IsPlaying(), playing) << int(wrap);
    EXPECT_EQ(std::exchange(watcher->heard, ""), heard) << int(wrap);
  }
}

TEST_F(AnimationTest, ClipsFadeBlendAndQueue) {
  auto* player = figure->AddComponent<Animation>();
  player->AddClip(Slide(0, 0, 1, WrapMode::Loop), "stand");
  player->AddClip(Slide(8, 8, 2), "jump");
  player->Play("stand");
  // Each frame moves a quarter of the weight from 0 to 8. Asking again must neither restart jump
  // nor slow the fade.
  for (float place : {2, 4, 6, 8}) {
    player->CrossFade("jump", 1);
    EXPECT_FLOAT_EQ(Run(1), place);
  }
  EXPECT_FALSE(player->IsPlaying("stand"));
  EXPECT_FLOAT_EQ(player->FindState("jump")->NormalizedTime(), 0.5f);

  // jump is at 1 of 2 seconds. After two frames 0.5 is left, the length of the fade, so stand
  // starts then and first counts in the third frame.
  player->CrossFadeQueued("stand", 0.5f);
  EXPECT_FLOAT_EQ(Run(2), 8);
  EXPECT_FLOAT_EQ(Run(1), 4);
  EXPECT_FLOAT_EQ(Run(1), 0);

  // Weights are divided by their sum: (1 * 0 + 3 * 8) / 4 is 6.
  player->Blend("jump", 3, 0);
  EXPECT_FLOAT_EQ(Run(1), 6);
  player->Stop("stand");
  EXPECT_FLOAT_EQ(Run(1), 8);
  EXPECT_FALSE(player->Play("fly"));
  EXPECT_TRUE(player->IsPlaying("jump"));
}

TEST_F(AnimationTest, TracksReachTurnsColoursAndAnchors) {
  GameObject* icon = GameObject::CreateWith<RectTransform>("Icon", figure->transform());
  auto* image = icon->AddComponent<Image>();
  auto* group = icon->AddComponent<CanvasGroup>();
  auto* clip = Make<AnimationClip>();
  clip->AddTrack({"", Kind::Rotation, {{0, Vec3(0)}, {1, Vec3(0, 360, 0)}}});
  clip->AddTrack({"Icon", Kind::Alpha, {{0, Vec4(0)}, {0.1f, Vec4(1)}, {0.2f, Vec4(1)}, {0.3f, Vec4(0)}, {1, Vec4(0)}}});
  clip->AddTrack({"Nobody", Kind::Position, {{0, Vec3(0)}, {1, Vec3(0)}}});  // the next has its times
  clip->AddTrack({"Icon", Kind::Color, {{0, Vec4(0)}, {1, Vec4(1, 2, 3, 4)}}});
  clip->AddTrack({"Icon", Kind::AnchoredPosition, {{0, Vec3(0)}, {1, Vec3(40, 80, 0)}}});
  clip->AddTrack({"Nobody", Kind::Scale, {{0, Vec3(0)}}});
  auto* player = figure->AddComponent<Animation>();
  player->Clip(clip);
  player->Play();
  // At 0.25 the turn is a quarter of 360, and the alpha is halfway between its keys at 0.2 and
  // 0.3.
  Run(1);
  EXPECT_NEAR(figure->transform()->EulerAngles().y, 90, 0.01f);
  EXPECT_NEAR(group->Alpha(), 0.5f, 1e-5f);
  EXPECT_EQ(image->Color(), (Color{0.25f, 0.5f, 0.75f, 1}));
  EXPECT_EQ(icon->transform()->rectTransform()->AnchoredPosition(), Vec2(10, 20));
  // Tracks whose object is gone must not stop the turn of the figure.
  DestroyNow(icon);
  Run(1);
  EXPECT_NEAR(figure->transform()->EulerAngles().y, 180, 0.01f);
}

TEST_F(AnimationTest, ABrokenClipOrControllerIsRefusedWithOneLine) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"AnimationClip": {"tracks": [{"keys": [{"time": 1}, {"time": 0}]}]}})", "the track of \"\" has keys out of order"},
      {R"({"AnimationClip": {"tracks": [{"keys": [{"value": [1e99]}, {"time": "x"}]}]}})", "value: must be 4 numbers"},
      {R"({"AnimationClip": {"tracks": [{"path": "a", "kind": "Quaternion", "keys": [{}]}]}})",
       "the track of \"a\" has a turn of no length"},
      {R"({"AnimationClip": {"events": [{"time": 1}, {"time": 0}]}})", "its events are out of order"},
      {R"({"AnimatorController": {"states": [{"name": "a", "transitions": [{"to": "b"}]}]}})", "there is no state \"b\""},
      {R"({"AnimatorController": {"states": [{"name": "a", "blendBy": "x", "blend": [{}]}]}})", "there is no parameter \"x\""},
  };
  for (auto [file, problem] : cases) {
    LogLines log;
    EXPECT_FALSE(AssetBundle::OpenMemory(PackBundle({{"x.asset", file}}))->Load<DataAsset>("x.asset"));
    EXPECT_EQ(log.Take(), std::string("Cannot load x.asset: ") + problem + "\n");
    // Every case packs its file under the same name, so the bundle goes before the next.
    AssetBundle::UnloadAll();
  }
}

}  // namespace
}  // namespace host
