/*
 * Tests four fixed boxes of water against the main camera's view and turns the sea's renderer on
 * or off by the result. Start finds the renderer once, and Update does nothing without it.
 */
#include "render/camera/OceanVisiableController.h"

#include "engine/core/D.h"
#include "host/draw/Camera.h"
#include "host/draw/Sight.h"
#include "host/objects/GameObject.h"

using host::Bounds;

REGISTER(OceanRenderer);
REGISTER(OceanVisiableController);

void OceanVisiableController::Start() {
  cachedOceanRenderer = GetComponent<OceanRenderer>();
  if (!cachedOceanRenderer) VlkGame::D::Error("[OceanVisiableController] {0} has no sea", Name());
}

void OceanVisiableController::Update() {
  static const Bounds oceanEdge[] = {Bounds::Between({-158, 700, 0}, {-58, 850, 1}), Bounds::Between({93, 700, 0}, {193, 880, 1}),
                                     Bounds::Between({-158, 700, 0}, {193, 760, 1}),
                                     Bounds::Between({-158, 900, 0}, {193, 1000, 1})};
  host::Camera* camera = host::Camera::Main();
  // The distance counts from the place of the last test, not from the last frame, so a slow drift
  // adds up: steps of 0.04 bring a new test at the third.
  if (!camera || !cachedOceanRenderer || glm::distance(camera->transform()->Position(), lastCamPos) < 0.1f) return;
  lastCamPos = camera->transform()->Position();
  host::Sight sight(camera->View(), camera->Projection());
  cachedOceanRenderer->Enabled(std::ranges::any_of(oceanEdge, [&](const Bounds& water) { return sight.Sees(water); }));
}
