/*
 * Plays a small skeleton of two bones and checks where its quads end up, what its handlers hear,
 * and how it shows on a canvas and in a scene. The fixture reads kArm into `data` and gives that
 * to a bare player. Tests move time on with After, or with Loop::Run where a component owns the
 * player, so the expected places follow from the key times.
 */
#include "host/assets/JsonFields.h"
#include "host/canvas/CanvasTest.h"
#include "host/canvas/CanvasTree.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Texture.h"
#include "host/skeleton/SkeletonGraphic.h"
#include "host/skeleton/SkeletonRenderer.h"
#include "host/window/Window.h"

namespace host {
namespace {

// An arm of 10 units with a hand at its end. The left half of the texture is white, the right half blue.
constexpr char kArm[] = R"({"texture": "any", "mix": 0.5,
  "bones": [{"name": "arm"}, {"name": "hand", "parent": "arm", "position": [10, 0]}],
  "slots": [{"name": "hand", "bone": "hand", "picture": "open"}],
  "skins": [{"name": "default", "pictures": [{"name": "open", "rect": [0, 0, 2, 2]}, {"name": "fist", "rect": [0, 0, 2, 2], "size": [1, 1]}]},
            {"name": "glove", "pictures": [{"name": "open", "rect": [2, 0, 2, 2]}]}],
  "animations": [
    {"name": "raise", "events": [{"time": 0, "name": "go"}, {"time": 0.5, "name": "half"}],
     "tracks": [{"target": "arm", "kind": "Turn", "keys": [{"time": 0, "value": [0]}, {"time": 1, "value": [90]}]}]},
    {"name": "reach", "tracks": [{"target": "hand", "kind": "Position", "keys": [{"time": 0, "value": [0, 0], "way": "Step"},
        {"time": 1, "value": [10, 0], "way": "Curve"}, {"time": 2, "value": [42, 0]}]}]},
    {"name": "clench", "tracks": [{"target": "hand", "kind": "Picture", "keys": [{"time": 0, "picture": "fist"}, {"time": 1}]},
                                  {"target": "hand", "kind": "Color", "keys": [{"time": 0, "value": [1, 0, 0, 1]}]}]},
    {"name": "still"}]})";

struct Skeleton : CanvasTest {
  Skeleton() {
    Picture picture(4, 2, {});
    for (int i = 0; i < 4; ++i) picture.At(2 + i % 2, i / 2) = {0, 0, 255, 255};
    texture = new Texture(picture);
    EXPECT_EQ(Read(*data, kArm), "");
    player.Reset(data);
  }
  ~Skeleton() override {
    DestroyNow(data);
    DestroyNow(texture);
    RunDestroys();
  }

  std::string Read(SkeletonData& into, const std::string& text) {
    Json json = Json::parse(text);
    // Whatever name the JSON gives, the texture is the one made here.
    JsonFields(json, "arm", [&](auto&, auto&) { return texture; }).Read(into);
    return into.Loaded();
  }
  const SkeletonAnimation* Named(const char* name) { return data->FindAnimation(name); }
  // Handlers belong to one entry, so each new entry that is to be heard needs its own call.
  SkeletonPlayer::Entry Heard(SkeletonPlayer::Entry entry) {
    entry->Complete += [this](SkeletonEntry* done) { heard += done->Animation().name + " "; };
    entry->Event += [this](SkeletonEntry*, const std::string& name) { heard += name + " "; };
    return entry;
  }
  std::string After(float seconds) {
    player.Advance(seconds);
    // Empties what was heard, so that each call tells only of its own step.
    return std::exchange(heard, "");
  }
  // Halfway between opposite corners is the middle of the picture, which sits on the hand bone.
  // Rounding takes out the small errors of turning and blending.
  Vec2 Hand() { return glm::round((player.Quads().at(0).corners[0] + player.Quads()[0].corners[2]) / 2.0f); }

  Texture* texture;
  SkeletonData* data = new SkeletonData;
  SkeletonPlayer player;
  std::string heard;
};

// Each case spoils the first place where the good text occurs, in a fresh copy of kArm. The
// fourth, for instance, moves a rect to reach from 3 to 5 in a texture 4 wide.
TEST_F(Skeleton, ABrokenOneIsRefusedWithItsFault) {
  for (auto [good, bad, fault] : {std::tuple(R"("parent": "arm")", R"("parent": "hand")", "doesn't follow its parent"),
                                  {R"("bone": "hand")", R"("bone": "foot")", "no bone \"foot\""},
                                  {R"("picture": "fist")", R"("picture": "claw")", "no skin has the picture"},
                                  {"[2, 0, 2, 2]", "[3, 0, 2, 2]", "outside the texture"},
                                  {R"("time": 2)", R"("time": 0.5)", "out of order"},
                                  {R"({"name": "still"})", R"({"tracks": [{"target": "arm"}]})", "does nothing"}}) {
    std::string text = kArm;
    SkeletonData broken;
    EXPECT_THAT(Read(broken, text.replace(text.find(good), strlen(good), bad)), testing::HasSubstr(fault));
  }
}

TEST_F(Skeleton, KeysPoseBonesAndSlotsAndTracksLieOverEachOther) {
  player.SetAnimation(0, Named("reach"), false);
  // The step holds 0 until second 1. At 1.25 the curve has gone 5/32 of the way from 10 to 42,
  // which is 15, where a straight line would give 18. At 1.5 it is halfway, and past 2 the last
  // key stays.
  for (auto [seconds, x] : {std::pair(0.9f, 0), {0.35f, 15}, {0.25f, 26}, {5, 42}}) {
    After(seconds);
    EXPECT_EQ(Hand(), Vec2(x, 0));
  }
  EXPECT_TRUE(player.Rests());
  // Turns only the arm, so the 42 along x that track 0 left on the hand now points up.
  player.SetAnimation(1, Named("raise"), false);
  After(1);
  EXPECT_EQ(Hand(), Vec2(0, 42));

  player.ClearTracks();
  player.SetToSetupPose();
  EXPECT_TRUE(player.Skin("glove") && !player.Skin("mitten"));
  EXPECT_EQ(player.Quads().at(0).uvMin, Vec2(0.5f, 0));
  player.Color({1, 1, 1, 0.2f});
  player.SetAnimation(0, Named("clench"), false);
  After(0);
  // The glove has no fist, so the default skin's is taken: 1 wide around the hand at 10, with a
  // corner at 10.5. The player's alpha of 0.2 gives 51 of 255.
  SkeletonPlayer::Quad fist = player.Quads().at(0);
  EXPECT_TRUE(fist.uvMin == Vec2(0) && fist.corners[2] == Vec2(10.5f, 0.5f) && fist.color == (Color32{255, 0, 0, 51}));
  After(1);
  // The second key names no picture, which leaves the slot without a quad.
  EXPECT_TRUE(player.Quads().empty());
}

TEST_F(Skeleton, ANewAnimationFadesInUnlessItsMixIsZero) {
  // After 0.25 of the 0.5 seconds of mixing, the hand is halfway from 42 to its setup place at 10,
  // so at 26.
  for (auto [mixes, x] : {std::pair(true, 26), {false, 10}}) {
    player.SetAnimation(0, Named("reach"), false);
    After(9);
    auto entry = player.SetAnimation(0, Named("still"), false);
    if (!mixes) entry->MixDuration = 0;
    After(0.25f);
    EXPECT_EQ(Hand(), Vec2(x, 0));
  }
}

TEST_F(Skeleton, HandlersHearEachEventAndEachEndOnce) {
  auto entry = Heard(player.SetAnimation(0, Named("raise"), true));
  EXPECT_EQ(After(0.25f), "go ");
  // From 0.25 to 2.25 the loop passes two ends, and each end is told before the next round's event
  // at 0.
  EXPECT_EQ(After(2), "half raise go half raise go ");
  player.TimeScale = 2;
  // Both scales multiply: 0.5 * 2 * 0.25 moves the entry from 2.25 to 2.5.
  entry->TimeScale = 0.25f;
  EXPECT_EQ(After(0.5f), "half ");
  EXPECT_EQ(entry->AnimationTime(), 0.5f);

  player.TimeScale = 1;
  Heard(player.SetAnimation(0, Named("still"), false));
  // Waits 1 second: nothing is heard by 0.9, and at 1.1 it has begun.
  Heard(player.AddAnimation(0, Named("raise"), false, 1));
  EXPECT_EQ(After(0), "still ");
  EXPECT_EQ(After(0.9f), "");
  EXPECT_EQ(After(0.2f), "go ");
  EXPECT_EQ(After(5), "half raise ");
  EXPECT_EQ(After(5), "");

  // The handler replaces the entry at its first event, so the rest of the 5 seconds must bring
  // neither "half" nor "raise".
  Heard(player.SetAnimation(0, Named("raise"), false))->Event +=
      [&](auto, auto&) { Heard(player.SetAnimation(0, Named("still"), false)); };
  EXPECT_EQ(After(5), "go ") << "it was replaced";
  EXPECT_EQ(After(0), "still ");
}

TEST_F(Skeleton, OnACanvasAFrozenOneStandsStillButTakesColourAndSkin) {
  auto* graphic = Add<SkeletonGraphic>(root);
  graphic->InitialSkin = "glove";
  graphic->Data(data);
  // A handler may destroy the very object whose player is calling it; `watch` shows at the end
  // that it did.
  graphic->Player().SetAnimation(0, Named("raise"), false)->Complete += [&](auto) { DestroyNow(graphic->gameObject()); };
  Loop::Run(1, 0.25f);
  UIVertex corner = graphic->Mesh().vertices.at(0);
  EXPECT_TRUE(corner.position.y > 0 && corner.uv.x == 0.5f);

  graphic->Freeze(true);
  Loop::Run(1);
  auto writes = canvas->Tree().Writes();
  Loop::Run(60);
  EXPECT_EQ(canvas->Tree().Writes(), writes);
  graphic->Color({0, 1, 0, 1});
  graphic->Player().Skin("default");
  Loop::Run(1);
  UIVertex now = graphic->Mesh().vertices.at(0);
  EXPECT_TRUE(now.position == corner.position && now.uv.x == 0 && now.color.r == 0);

  Ref<SkeletonGraphic> watch = graphic;
  graphic->Freeze(false);
  Loop::Run(30);
  EXPECT_FALSE(watch);
}

TEST_F(Skeleton, InASceneItIsPaintedOverAndCut) {
  Window::Open({.width = 40, .height = 40, .offScreen = true});
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->Orthographic(true);
  camera->OrthographicSize(2);
  camera->BackgroundColor({0, 0, 0, 1});
  camera->transform()->Position({0, 10, -10});
  auto* arm = GameObject::Create("arm")->AddComponent<SkeletonRenderer>();
  arm->Data(data);
  arm->AnimationName("raise");
  // 1.2 seconds is past the end of the raise, so the hand stands at height 10, where the camera
  // looks.
  Loop::Run(12, 0.1f);
  PropertyBlock block;
  block.SetFloat("_FillPhase", 1);
  block.SetColor("_FillColor", {0, 1, 0, 1});
  arm->SetPropertyBlock(&block);
  arm->Material()->SetVector("_Mask", {0, 0, 20, 20});
  Window::Frame();
  Picture picture = Graphics::Capture();
  // The mask begins at x 0, the middle of the picture: the pixel to the right shows the fill, the
  // one to the left is cut.
  EXPECT_EQ(picture.At(25, 20), (Color32{0, 255, 0, 255}));
  EXPECT_EQ(picture.At(15, 20), (Color32{0, 0, 0, 255}));

  const auto given = arm->Player().SetAnimation(0, Named("reach"), true);
  arm->gameObject()->SetActive(false);
  arm->gameObject()->SetActive(true);
  EXPECT_EQ(arm->Player().Current(0), given) << "hidden and shown again it goes on with that";
  Scene::UnloadAll();
  Window::Close();
}

}  // namespace
}  // namespace host
