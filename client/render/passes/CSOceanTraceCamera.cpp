/*
 * Start takes the heights from the global profile and checks through Connect that all it needs is
 * there; if not, the component logs the reason and disables itself. From then on Update derives a
 * fade from the camera's height and moves the object to where the line of sight meets the sea.
 */
#include "render/passes/CSOceanTraceCamera.h"

#include "host/base/Log.h"
#include "host/objects/GameObject.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/environment/AmbientProfiles.h"

using namespace Velkin::BigSceneFx;

REGISTER(CSOceanTraceCamera);

void CSOceanTraceCamera::Start() {
  if (const GlobalAmbientProfiles* global = GlobalAmbientProfiles::Inst) {
    oceanHeight = global->OceanWave_Height;
    startHeight = global->OceanWave_StartHeight;
    endHeight = global->OceanWave_EndHeight;
  }
  if (const char* missing = Connect()) {
    host::Console::Write(host::LogType::Error, missing);
    return Enabled(false);
  }
  // Until this is set, Show does nothing, so OnEnable may come before Start.
  _initializedOk = true;
  // With the defaults and scale 1 this is 200 / 128 = 1.5625. A count of 0 gives 0, and Update
  // then skips the snapping instead of dividing by it.
  oceanMeshTexel = oceanMeshTexelNum ? oceanMeshSize / float(oceanMeshTexelNum) * transform()->LocalScale().x : 0;
  if (oceanMeshTexel == 0) host::Console::Write(host::LogType::Error, "OceanTraceCamera " + Name() + " has texels of no size");
}

const char* CSOceanTraceCamera::Connect() {
  render = GetComponent<host::MeshRenderer>();
  if (!render) return "OceanTraceCamera.render not found MeshRenderer!";
  mtl = render->SharedMaterial();
  if (!mtl) return "OceanTraceCamera.render sharedMaterial is null!";
  auto* map = BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root());
  if (!map) return "OceanTraceCamera GetBigSceneFx is null!";
  if (!map->Camera) return "OceanTraceCamera slgCam is null!";
  if (!map->Camera->CameraTransform()) return "CameraTransform is null!";
  return nullptr;
}

void CSOceanTraceCamera::Show(bool show) {
  if (_initializedOk && render) render->Enabled(show);
}

void CSOceanTraceCamera::Update() {
  static const host::PropertyId fadeId = "_Fade";
  // Asked for each time: the next map brings another one.
  const host::Transform* camera = ActiveSlgCamera() ? ActiveSlgCamera()->CameraTransform() : nullptr;
  if (!_initializedOk || !ActiveScene() || !camera || !mtl) return;
  host::Vec3 eye = camera->Position(), ahead = camera->Forward();
  // Between 115 and 119.5 a camera at 117.25 gives 1 - 2.25 / 4.5 = 0.5. Equal heights would
  // divide by 0, so they make a hard step.
  float fade =
      startHeight == endHeight ? eye.y < startHeight : 1 - std::clamp((eye.y - endHeight) / (startHeight - endHeight), 0.0f, 1.0f);
  mtl->SetFloat(fadeId, fade);
  Show(fade > 0);
  // A level or rising view never meets the sea ahead, so the object stays where it was.
  if (ahead.y > -1e-5f) return;
  // From 10 above the sea with ahead.y at -0.5 the factor is -10 / -0.5 = 20.
  host::Vec3 look = eye + ahead * ((oceanHeight - eye.y) / ahead.y);
  // With texels of 1.5625, 10 becomes 6 * 1.5625 = 9.375.
  if (oceanMeshTexel != 0) look = glm::floor(look / oceanMeshTexel) * oceanMeshTexel;
  transform()->Position({look.x, oceanHeight, look.z});
}

void CSOceanTraceCamera::Fields(host::FieldList& f) {
  f("oceanHeight", oceanHeight);
  f("startHeight", startHeight);
  f("endHeight", endHeight);
  f("oceanMeshSize", oceanMeshSize);
  f("oceanMeshTexelNum", oceanMeshTexelNum);
}
