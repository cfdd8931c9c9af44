/*
 * Pauses and resumes story timelines by their root's speed, and ties the audio listener and the
 * shadow distance to the story's camera. SetStoryData starts this with a camera and ends it with
 * null; in between, Update moves the listener at intervals and recomputes the shadows whenever the
 * camera has moved. The distance others had set is kept aside and given back at the end.
 */
#include "audio/timeline/TimelineEntityControlMgr.h"

#include "audio/game/GameAudioMod.h"
#include "facade/Story.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Vectors.h"
#include "host/draw/Camera.h"
#include "render/quality/GraphicsSettingMod.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/view/camera/MapLodProfiles.h"

using namespace SlgGame;
using host::Vec3;
using Velkin::BigSceneFx::MapLodProfiles;

namespace TimelineExt {

REGISTER(PlayableDirectorAssetBindings);

TimelineEntityControlMgr& TimelineEntityControlMgr::Inst() {
  static auto* inst = new TimelineEntityControlMgr;
  return *inst;
}

void TimelineEntityControlMgr::Run(host::PlayableDirector* director, bool run) {
  if (!director || !director->Root()) return;
  director->Root()->Speed(run ? 1 : 0);
  SlgGame::Facade::Story::OnTutorialVideoRecordDot(director, run);
}

void TimelineEntityControlMgr::SetStoryData(host::PlayableDirector* director, host::Transform* cameraTransform, const Vec3&,
                                            float) {
  _cameraTransform = cameraTransform;
  _storyPlayableDirector = director;
  if (!cameraTransform) return GiveShadowsBack();
  _cameraTransformPos = cameraTransform->Position();
  _cameraPosUpdateTime = host::Clock::RealTime();
  // Without this, a story that begins where the last one ended would look unmoved and keep the old
  // shadows.
  _cameraShadowDistancePos.reset();
  UpdateShadowDistance();
}

void TimelineEntityControlMgr::Update() {
  UpdateAudioListenerPos();
  UpdateShadowDistance();
}

void TimelineEntityControlMgr::UpdateAudioListenerPos() {
  if (!_cameraTransform || host::Same(_cameraTransform->Position(), _cameraTransformPos)) return;
  // A move that comes too early isn't lost: _cameraTransformPos still holds the last place sent,
  // so a later call sees the difference.
  if (host::Clock::RealTime() - _cameraPosUpdateTime <= CameraPosUpdateInterval) return;
  _cameraPosUpdateTime = host::Clock::RealTime();
  _cameraTransformPos = _cameraTransform->Position();
  GameAudioMod::Inst().SetListenerPosition(_cameraTransformPos, 0);
}

// They follow the map's view again, or reach as far as an ambient has them.
void TimelineEntityControlMgr::GiveShadowsBack() {
  auto& settings = GraphicsSettingMod::Inst();
  // Restores the old distance only if the current one is still the story's; a value that someone
  // else has set since stays.
  if (!settings.DynamicShadowDistance() && storyShadows_ == settings.ShadowDistance()) settings.ShadowDistance(ownShadows_);
  storyShadows_.reset();
  settings.UpdateShadowDistanceNextFrame();
}

// As far as the ground at the top of the screen.
void TimelineEntityControlMgr::UpdateShadowDistance() {
  auto* scene = _cameraTransform ? Velkin::BigSceneFx::ActiveScene() : nullptr;
  if (!scene || (_cameraShadowDistancePos && host::Same(_cameraTransform->Position(), *_cameraShadowDistancePos))) return;
  _cameraShadowDistancePos = _cameraTransform->Position();
  const MapLodProfiles* limits = MapLodProfiles::Default;
  if (GameState::HomeState() != EHomeState::OutHome || !scene->Camera() || !limits) return;
  // The plane's distance is the negated height: ground at y = 2 gives -2.
  host::Plane ground{.distance = -scene->currentKnow.ScreenCenterGroundPos.y};
  host::Ray ray = scene->Camera()->ViewportPointToRay({0.5f, 1});
  float enter = 0;
  if (!ground.Raycast(ray, enter)) return;
  float distance = glm::distance(scene->CameraTransform()->Position(), ray.origin + ray.direction * enter);
  auto& settings = GraphicsSettingMod::Inst();
  // A current value that isn't the story's own was set by someone else and is the one to give
  // back. The first time storyShadows_ is empty, which differs from any number.
  if (storyShadows_ != settings.ShadowDistance()) ownShadows_ = settings.ShadowDistance();
  // With limits of 50 and 200, say, 30 becomes 50, 120 stays and 500 becomes 200.
  storyShadows_ =
      distance < limits->HomeMaxShadowDistance ? limits->HomeMaxShadowDistance : std::min(distance, limits->MaxShadowDistance);
  settings.ShadowDistance(*storyShadows_);
}

}  // namespace TimelineExt
