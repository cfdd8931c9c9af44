// The late pass: every widget that shows goes to where the camera sees what it follows.
#include "facade/CameraRenderTarget.h"
#include "host/canvas/Canvas.h"
#include "ui/framework/FrameMgr.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/MapLodProfiles.h"

using host::Vec2;
using Velkin::BigSceneFx::MapLodProfiles;

namespace SlgGame {
namespace {

// The view distances between which a map level lies.
Vec2 BandOf(int lod, bool inHome) {
  // Outside, levels 2 to 4 reach from the previous level's distance to their own: level 3 gives
  // Lod2_RelativeDist to Lod3_RelativeDist. Other levels, or no profile, give {0, 0}. At home the
  // level does not count.
  const MapLodProfiles* profile = MapLodProfiles::Default;
  if (!profile) return {0, 0};
  if (inHome) return {0, profile->Lod1_RelativeDist};
  switch (lod) {
    case 2: return {profile->Lod1_RelativeDist, profile->Lod2_RelativeDist};
    case 3: return {profile->Lod2_RelativeDist, profile->Lod3_RelativeDist};
    case 4: return {profile->Lod3_RelativeDist, profile->Lod4_RelativeDist};
    default: return {0, 0};
  }
}

UI3DRefreshJob JobFor(const host::Camera& camera, const host::Camera& uiCamera, bool intoPicture) {
  host::Rect pixels = uiCamera.PixelRect();
  // When the map is drawn into a picture of another shape, the height follows from the map
  // camera's aspect: 1920 pixels wide at aspect 2 gives 960, whatever the height of the UI camera.
  bool otherShape = intoPicture && std::abs(camera.Aspect() - uiCamera.Aspect()) > 0.001f;
  return {.WorldToViewMatrix = camera.Projection() * camera.View(),
          .PixelWidth = pixels.width,
          .PixelHeight = otherShape ? std::trunc(pixels.width / camera.Aspect()) : pixels.height,
          .UICamToWorldMatrix = glm::inverse(uiCamera.View()),
          .UICamProjInverseMatrix = glm::inverse(uiCamera.Projection()),
          .UIPixelWidth = pixels.width,
          .UIPixelHeight = pixels.height};
}

}  // namespace

// With ignoreHomeState the root counts as outside in both states, so with activeInHome false it
// shows at home and outside alike.
bool UI3DRootInfo::ShowsNow(bool inHome) const {
  return active && canvas && canvas->ActiveAndEnabled() && activeInHome == (inHome && !ignoreHomeState);
}

// Whether it shows something else than in the last late pass.
// The view distance may follow the camera a frame late.
bool GameSceneUIMod::HasMoved(const host::Transform& camera, int lod, float viewDist) {
  // The remembered values are all replaced before the result is decided, so no early answer leaves
  // one of them stale. The first call compares with the lowest float, which counts as a move.
  const Vec3 moved = camera.Position() - std::exchange(_lastCameraPos, camera.Position());
  const float turned = glm::dot(camera.Rotation(), std::exchange(_lastCameraQuatertion, camera.Rotation()));
  const bool zoomed = lod != _lastLod || viewDist != _lastViewDist;
  _lastLod = lod;
  _lastViewDist = viewDist;
  // The length is squared, so 1e-10 stands for a move of 0.00001. The negated comparison also
  // takes a NaN for a turn.
  return zoomed || glm::dot(moved, moved) >= 1e-10f || !(turned > 0.999999f);
}

void GameSceneUIMod::LateUpdate() {
  auto* scene = Velkin::BigSceneFx::ActiveScene();
  host::Camera* camera = scene ? scene->Camera() : nullptr;
  host::Camera* uiCamera = VlkGame::FrameMgr::Inst().uiCamera;
  if (!camera || !uiCamera) return;
  const auto& know = scene->currentKnow;
  const int lod = know.CurrentLod;
  const bool changed = HasMoved(*camera->transform(), lod, know.ViewDist);
  IsCameraChanged = changed || know.IsMoving || know.IsZooming;

  bool inHome = InHome();
  bool intoPicture = Facade::CameraRenderTarget::UseIntermediateRT && Facade::CameraRenderTarget::UseIntermediateRT();
  UI3DRefreshJob job = JobFor(*camera, *uiCamera, intoPicture);
  const Vec3 eye = camera->transform()->Position();
  job.CamPosY = inHome ? eye.z : eye.y;
  job.ViewDist = know.ViewDist;
  job.InHomeState = inHome;
  Vec2 band = BandOf(lod, inHome);
  SceneUICalculationData record{.MaxDises = band.y, .MinDises = band.x};

  for (const auto& root : UI3DRootConfigs) {
    if (!root) continue;
    if (!root->ShowsNow(inHome)) {
      // A resting root remembers that the camera moved; otherwise its widgets would come back at
      // their old places once the camera stands still.
      root->forceUpdate |= changed;
      continue;
    }
    // The exchange stands first so that it runs in any case. Behind `changed ||` a moving camera
    // would skip it, and the flag would force one pass more.
    bool force = std::exchange(root->forceUpdate, false) || changed, inWorld = root->canvas->IsInWorld();
    for (const Widget& ui : UpdateFollowList[size_t(root->type)]) {
      if (ui->State != E3DUIState::Showing || ui->isSkipUpdatePos) continue;
      if (ui->ECSUpdate) {
        ui->SetEntityParams(band.x, band.y, lod);
      } else if (!inWorld) {
        // A false from FillData keeps the widget out of the queue and where it is. The record is
        // reused, since the band is the same for the whole pass and push_back copies it.
        if (!ui->FillData(record, force, lod) || !ui->gameObject) continue;
        _calculationDatas.push_back(record);
        _calculationTransforms.push_back(ui->gameObject->transform());
      } else if (intoPicture) {
        ui->UpdateFollowPosition(false, root->worldPosToUIPos, root->adjustUIPos, job.WorldToViewMatrix, job.PixelWidth,
                                 job.PixelHeight);
      } else {
        ui->UpdateFollowPosition(false, root->worldPosToUIPos, root->adjustUIPos);
      }
    }
  }
  // With nothing queued the pass ends here, so a still frame brings no OnLateUpdate either.
  if (_calculationDatas.empty()) return;

  PlaceQueued(job);
  // Goes by index and reads the size anew, because a callback that makes or frees widgets may
  // change the list and would invalidate iterators.
  for (size_t i = 0; i < LateUpdateList.size(); ++i)
    if (TakesPart(*LateUpdateList[i])) LateUpdateList[i]->OnLateUpdate();
}

void GameSceneUIMod::PlaceQueued(UI3DRefreshJob& job) {
  size_t count = _calculationDatas.size();
  targetPoses_.resize(count);
  targetScales_.resize(count);
  job.CalculationDatas = _calculationDatas;
  job.TargetPoses = targetPoses_;
  job.TargetScales = targetScales_;
  job.Run();

  // The containers of a root all lie in one place, so one inverse serves them.
  const host::Transform* parent = nullptr;
  // Two identities fit a node without a parent, which matches the null above and leaves them
  // untouched.
  host::Mat4 toWorld(1), toLocal(1);
  for (size_t i = 0; i < count; ++i) {
    host::Transform& node = *_calculationTransforms[i];
    if (node.Parent() != parent) {
      parent = node.Parent();
      host::Mat4 place = parent ? parent->World() : host::Mat4(1);
      if (place != toWorld) {
        toWorld = place;
        toLocal = glm::inverse(place);
      }
    }
    Vec2 local(toLocal * host::Vec4(targetPoses_[i], 1));
    // One NaN or infinity spoils the whole sum, so a widget with an unusable result keeps its last
    // pose. With z at 0 it lies flat in its parent's plane.
    if (std::isfinite(local.x + local.y + targetScales_[i].x)) node.LocalPose({local, 0}, node.LocalRotation(), targetScales_[i]);
  }
  // The next pass must not find these raw pointers again, as their widgets may be gone by then.
  _calculationDatas.clear();
  _calculationTransforms.clear();
}

}  // namespace SlgGame
