/*
 * Moves a story's camera step by step on a faked clock and checks the listener's place and the
 * shadow distance after each step. The steps build on each other: the time since the listener last
 * moved and the distances set earlier carry over.
 */
#include "audio/timeline/TimelineEntityControlMgr.h"

#include "audio/game/GameAudioMod.h"
#include "game/GameState.h"
#include "host/objects/GameObject.h"
#include "render/quality/GraphicsSettingMod.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/camera/MapLodProfiles.h"

using namespace SlgGame;
using host::Vec3;

namespace {

using StoryCamera = Velkin::BigSceneFx::SceneTest;

TEST_F(StoryCamera, TakesTheListenerAlongNowAndThenAndTheShadowsOutsideTheHome) {
  auto& manager = TimelineExt::TimelineEntityControlMgr::Inst();
  auto& settings = GraphicsSettingMod::Inst();
  auto& limits = *Velkin::BigSceneFx::MapLodProfiles::Default;
  host::Transform *camera = host::GameObject::Create("Story")->transform(),
                  *listener = GameAudioMod::Inst().ObjAudioListenerBind()->transform();
  LookAt(kStart);
  manager.SetStoryData(nullptr, camera, {}, 0);
  auto move = [&](float x, double seconds) {
    camera->Position({x, 0, 0});
    host::Clock::Advance(seconds);
    host::Clock::NextFrame();
    manager.Update();
  };

  settings.ShadowDistance(7);
  GameState::HomeState(EHomeState::InHome);
  // Only 4 of the 5 seconds have passed, so the listener stays at 0, and at home the shadows keep
  // their 7.
  move(1, 4);
  EXPECT_EQ(std::pair(listener->Position().x, settings.ShadowDistance()), std::pair(0.0f, 7.0f));
  GameState::HomeState(EHomeState::OutHome);
  limits.MaxShadowDistance = 1000;
  // 4 + 2 seconds exceed the interval, so the listener follows; the step after this one comes only
  // 2 seconds later and leaves it at 2.
  move(2, 2);
  EXPECT_EQ(listener->Position().x, 2);
  EXPECT_GT(settings.ShadowDistance(), glm::distance(scene.CameraTransform()->Position(), kStart));
  EXPECT_LT(settings.ShadowDistance(), 1000);
  limits.MaxShadowDistance = 20;
  move(3, 2);
  EXPECT_EQ(std::pair(listener->Position().x, settings.ShadowDistance()), std::pair(2.0f, 20.0f));

  settings.Update();
  limits.MaxShadowDistance = 30;
  manager.SetStoryData(nullptr, nullptr, {}, 0);
  settings.Update();
  EXPECT_EQ(settings.ShadowDistance(), 30) << "the map's own again";
  limits.MaxShadowDistance = 20;
  // The camera hasn't moved since the last story, yet the new limit of 20 must apply at once.
  manager.SetStoryData(nullptr, camera, {}, 0);
  EXPECT_EQ(settings.ShadowDistance(), 20) << "the next story may begin where the last one ended";
  settings.DynamicShadowDistance(false);
  // Set from outside during the story, so the next move notes 33 as the value to give back before
  // it sets its own.
  settings.ShadowDistance(33);
  move(4, 2);
  manager.SetStoryData(nullptr, nullptr, {}, 0);
  settings.Update();
  EXPECT_EQ(settings.ShadowDistance(), 33) << "an ambient's wish";
  settings.DynamicShadowDistance(true);
}

}  // namespace
