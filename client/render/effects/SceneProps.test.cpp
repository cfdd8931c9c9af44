// Small components that artists put on the objects of a scene.
#include "engine/core/facade/IAudioManager.h"
#include "host/animation/SkinnedMeshRenderer.h"
#include "host/draw/Camera.h"
#include "host/draw/LodGroup.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/post/PostEffects.h"
#include "host/draw/post/Volume.h"
#include "render/camera/CharacterBoneInfo.h"
#include "render/effects/LoginEffect.h"
#include "render/effects/MaterialAnimators.h"
#include "render/effects/StudioData.h"
#include "render/testing/RenderTest.h"

using namespace host;
using namespace SlgGame;

namespace {

using SceneProps = RenderTest;

// Writes down each start and stop as text, so that the order of the calls can be compared as well
// as their number.
TEST_F(SceneProps, TheLoginSwitchesItsBlurAndLeavesNoSoundPlaying) {
  using Audio = SlgGame::Facade::Audio;
  // A handle that does nothing but carry its id, which the stop hook below reads.
  struct Sound : Velkin::Criware::IAudioPlaybackHandle {
    explicit Sound(int id) : id(id) {}
    void Pause(bool) override {}
    void Stop() override {}
    bool IsValid() const override { return true; }
    Velkin::Criware::IVlkAudioSource* Source() const override { return nullptr; }
    Velkin::Criware::eAudioStatus GetAudioStatus() const override { return Velkin::Criware::eAudioStatus::Playing; }
    int id;
  };
  std::string heard;
  Audio::AddSound = [&](int32_t id, bool loop) -> Audio::Handle {
    heard += Format(loop ? "loop{0} " : "play{0} ", id);
    return std::make_shared<Sound>(id);
  };
  // The cast holds because every handle in this test comes from the AddSound above.
  Audio::StopSound += [&](const Audio::Handle& sound) { heard += Format("stop{0} ", static_cast<Sound&>(*sound).id); };
  auto* login = New()->AddComponent<LoginEffect>();
  auto& blur = login->gameObject()->AddComponent<Volume>()->Profile().Add<DepthOfField>();
  login->ShowActionSoundId = 1;
  login->IdleSoundId = 2;
  login->CloseDOF();
  EXPECT_FALSE(blur.active);
  login->OpenDOF();
  EXPECT_TRUE(blur.active);

  login->PlayIdleSound();
  login->PlayShowSound();
  login->PlayIdleSound();
  // Hiding stops sound 1 and then the loop, in the order of StopSounds; showing adds nothing. The
  // voice has the id -1 and so never appears in the text.
  for (bool shown : {false, true}) login->gameObject()->TellScreenShown(shown);
  EXPECT_EQ(std::exchange(heard, ""), "loop2 stop2 play1 loop2 stop1 stop2 ");
  login->PlayIdleSound();
  DestroyNow(login);
  EXPECT_EQ(heard, "loop2 stop2 ");
  // Both hooks are static and refer to `heard`, which ends with this test.
  Audio::AddSound = nullptr;
  Audio::StopSound = nullptr;
}

TEST_F(SceneProps, ADissolveWaitsOutItsDelayEachTimeItIsEnabled) {
  auto* renderer = New()->AddComponent<MeshRenderer>();
  renderer->SharedMaterial(Make<Material>());
  auto* dissolve = Add<CSPlayDissolveBlend>(
      [](auto& it) {
        it.delay = 1;
        it.speed = 0.5f;
      },
      renderer->gameObject());
  // The second round shows that enabling resets both the wait and the amount.
  for (int use = 0; use < 2; ++use) {
    // The delay takes the first second, then the amount grows by 0.5 a second: 0, 0.5, 1, and it
    // stays at 1.
    for (float expected : {0.f, 0.5f, 1.f, 1.f}) {
      Pass(1, 8);
      EXPECT_NEAR(renderer->Material()->GetFloat("_DissolveAmount"), expected, 0.01) << use;
    }
    dissolve->Enabled(false);
    dissolve->Enabled(true);
  }
}

// During skinning the figure is expected at its local place, 1, and afterwards at 9000 + 1 = 9001
// in the world.
TEST_F(SceneProps, AFigureIsSkinnedWithoutItsParentAndGetsItsPlaceBack) {
  Transform* parent = New()->transform();
  parent->Position({9000, 0, 0});
  Transform* figure = New(parent)->AddComponent<SkinnedMeshJitterResolver>()->transform();
  figure->LocalPosition({1, 0, 0});
  Transform* another = New(parent)->AddComponent<SkinnedMeshJitterResolver>()->transform();
  // A third child without the component. If the other two came back at the end of the list, this
  // one would be first and the last check would fail.
  New(parent);
  SkinnedMeshRenderer::BeforeSkinning()();
  EXPECT_THAT(figure->Position(), Near(Vec3(1, 0, 0)));
  SkinnedMeshRenderer::AfterSkinning()();
  EXPECT_THAT(figure->Position(), Near(Vec3(9001, 0, 0)));
  EXPECT_EQ(std::pair(parent->Child(0), parent->Child(1)), std::pair(figure, another));
}

TEST_F(SceneProps, ALevelOfDetailGoesByTheLargestScale) {
  auto* group = New()->AddComponent<LodGroup>();
  // The sign must not count: -3 is the largest scale by size, so 3 is expected.
  group->transform()->LocalScale({1, -3, 2});
  EXPECT_FLOAT_EQ(CalculateTransition::GetWorldSpaceSize(*group), 3 * group->Size());
  auto* camera = New()->AddComponent<Camera>();
  camera->FieldOfView(90);
  // Half of 90 degrees has the tangent 1, so at distance 10 the view is 20 high, and a size of 5
  // fills 5 / 20 = 0.25 of it.
  EXPECT_NEAR(CalculateTransition::DistanceToRelativeHeight(*camera, 10, 5), 0.25, 1e-5);
}

}  // namespace
