/*
 * Drives the world map without the game around it: Start sets up the camera and asks for the map,
 * and OnLoaded puts the login screen away once the load succeeds. The panel, markers and gizmos
 * stay idle until _bigsceneLoaded is set, because they read the active scene. Update passes
 * changed settings on, LateUpdate moves the markers, and OnGUI shows counts and logs and offers
 * the way out. Unload takes back the touch wiring, the map and the hidden UI, then destroys the
 * component, whose OnDestroy drops the remaining subscriptions.
 */
#include "diagnostics/map/BigSceneTest.h"

#include "engine/core/D.h"
#include "facade/BigScene.h"
#include "facade/Touch.h"
#include "facade/Wiring.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/light/Environment.h"
#include "host/gui/Gizmos.h"
#include "host/gui/Gui.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "ui/framework/facade/UI.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/contents/VkContent.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/view/batching/BatchRenderingSystem.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/camera/CameraProfileComponent.h"
#include "worldmap/view/camera/Facade.h"
#include "worldmap/view/camera/SlgCamera.h"
#include "worldmap/view/camera/TouchBridgeComponent.h"
#include "worldmap/view/environment/AmbientMgr.h"

using host::Gui;
using VlkGame::D;

namespace Velkin::BigSceneFx::Test {

REGISTER(BigSceneTest);

namespace {

constexpr char kLoginScreen[] = "UI-Login.prefab";
constexpr int kNormalRenderer = 1, kOverdrawRenderer = 4;
constexpr size_t kMostErrors = 51;

}  // namespace

Ref<BigSceneTest> BigSceneTest::Inst;
BigSceneFx* BigSceneTest::fx = nullptr;

void BigSceneTest::Run() {
  // Inst stays set from Awake to OnDestroy, so a second Run keeps the running test and only looks
  // fx up again.
  if (!Inst) host::GameObject::Create("BigSceneTest")->AddComponent<BigSceneTest>();
  fx = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
}

void BigSceneTest::Fields(host::FieldList& f) {
  f("CamearPitch", CamearPitch);
  f("TargetFrameRate", TargetFrameRate);
  f("ShowContentLog", ShowContentLog);
  f("ShowErrorLog", ShowErrorLog);
  f("ShowCenterTerrainLog", ShowCenterTerrainLog);
  f("viewportObject", viewportObject);
  f("screenCenterObject", screenCenterObject);
}

void BigSceneTest::Awake() {
  Inst = this;
  host::Environment::Current().fog = false;
  // Kept for later, since OnLoaded switches this object off and Unload must switch the same one on
  // again. It may be null, hence the checks there.
  uiRoot = host::GameObject::Find("UI Root");
  gameObject()->AddComponent<FPSShow>();
  host::Console::Listen({this, &BigSceneTest::LogCallback});
  host::Gizmos::Drawing() += {this, &BigSceneTest::OnDrawGizmos};
}

void BigSceneTest::Start() {
  InitCamera();
  LoadBigScene();
  // Removing before adding keeps a handler from being registered twice if Start runs again.
  Facade::Common::OnBigSceneLoaded -= {this, &BigSceneTest::OnBigSceneLoaded};
  Facade::Common::OnBigSceneLoaded += {this, &BigSceneTest::OnBigSceneLoaded};
  Facade::Common::OnBigSceneUnload -= {this, &BigSceneTest::OnBigSceneUnloaded};
  Facade::Common::OnBigSceneUnload += {this, &BigSceneTest::OnBigSceneUnloaded};
}

void BigSceneTest::OnBigSceneLoaded() { D::Log("OnBigSceneLoaded"); }
void BigSceneTest::OnBigSceneUnloaded() { D::Log("OnBigSceneUnloaded"); }

// Mirrors the subscriptions of Awake and Start. They hold a pointer to this component and would
// otherwise call it after it is gone.
void BigSceneTest::OnDestroy() {
  host::Console::Unlisten({this, &BigSceneTest::LogCallback});
  host::Gizmos::Drawing() -= {this, &BigSceneTest::OnDrawGizmos};
  Facade::Common::OnBigSceneLoaded -= {this, &BigSceneTest::OnBigSceneLoaded};
  Facade::Common::OnBigSceneUnload -= {this, &BigSceneTest::OnBigSceneUnloaded};
  host::DestroyNow(viewportObject);
  host::DestroyNow(screenCenterObject);
  // From here on Run can create a new test.
  Inst = nullptr;
}

void BigSceneTest::InitCamera() {
  if (!fx) {
    fx = BigSceneFxExtensions::GetBigSceneFx(Vlk::Root());
    if (!fx) D::Error("InitCamera1111  GetBigSceneFx failed!!!");
    return;
  }
  SlgCamera* camera = fx->Camera;
  if (!camera) return D::Error("InitCamera2222");

  // May be null; a pitch of 50 and a farthest distance of 500 then take the place of its values.
  MapLodProfiles* levels = MapLodProfiles::Default;
  auto profile = std::make_shared<CameraProfile>("BigScene");
  profile->initViewPos = {900, 100, 900};
  profile->initViewDistance = 20;
  profile->initRotation = levels ? levels->CameraDefaultAngle : Vec3(50, 0, 0);
  profile->isBigSceneProfile = true;
  profile->terrainFlat = 100;
  // All bits are set, so no layer is left out.
  profile->cullingMask = -1;
  profile->worldMinDown = profile->worldMinUp = Vec2(0);
  profile->worldMaxDown = profile->worldMaxUp = Vec2(1400);
  profile->useWorldBounds = profile->useDynamicWorldBounds = true;
  profile->minDist = 1;
  profile->maxDist = levels ? levels->Lod4_RelativeDist : 500;
  profile->limitDist = profile->enableRebound = true;
  profile->lodProfile = levels;

  // Connects what Unload disconnects, so the two calls must stay paired.
  WireTouches(true);
  camera->BindCamera(host::Camera::Main());
  camera->GetComponent<CameraProfileComponent>()->AddProfile(profile, true);
  // Comes after BindCamera, so that listeners are handed the camera that was just bound.
  Facade::Camera::OnCameraBind(camera->Camera());
}

// One list serves both directions and `on` alone decides which, so a touch added here is also
// taken off again. The bridge is fetched from the camera of fx, which must therefore exist for
// both calls.
void BigSceneTest::WireTouches(bool on) {
  using Touch = SlgGame::Facade::Touch;
  using Bridge = TouchBridgeComponent;
  Bridge* bridge = fx->Camera->GetComponent<Bridge>();
  const SlgGame::Wiring wire{on};
  wire(Touch::OnSingleTouchBegin, {bridge, &Bridge::OnSingleTouchBegin});
  wire(Touch::OnSingleTouchMoved, {bridge, &Bridge::OnSingleTouchMoved});
  wire(Touch::OnSingleTouchEnd, {bridge, &Bridge::OnSingleTouchEnd});
  wire(Touch::OnTouchZoomBegin, {bridge, &Bridge::OnTouchZoomBegin});
  wire(Touch::OnTouchZoomed, {bridge, &Bridge::OnTouchZoomed});
  wire(Touch::OnSceneClicked, {bridge, &Bridge::OnSceneClicked});
  wire(Touch::OnTwoTouchRotate, {bridge, &Bridge::OnTwoTouchRotate});
}

void BigSceneTest::LoadBigScene() {
  if (!fx) return;
  // This only requests the load; _bigsceneLoaded stays false until OnLoaded hears of success.
  fx->LoadBigScene({{"bigscenedata", "BigSceneData.asset"},
                    {"heightprofile", "BigSceneHeightDataProfile.asset"},
                    {"movecitydetourdata", "movecity_walkable_navmesh.bytes"},
                    {"pathfinddetourdata", "pathfind_walkable_navmesh.bytes"},
                    {"bigmap_out_tile_res_name", "OceanEdge.prefab"}},
                   {this, &BigSceneTest::OnLoaded});
}

// An empty string means success. After an error the login screen stays, and the checks of
// _bigsceneLoaded keep the panel away.
void BigSceneTest::OnLoaded(const std::string& error) {
  if (!error.empty()) return D::Error("LoadBigScene Error: {0}", error);
  VlkGame::Facade::UI::HideUI(kLoginScreen);
  if (uiRoot) uiRoot->SetActive(false);
  _bigsceneLoaded = true;
  fx->Active->EnableUpdate = true;
  BatchRenderingSystem::Inst().Enable(true);
  AmbientMgr::Inst().EnableTileAmbientProfile = true;
  AmbientMgr::Inst().SetTempAmbient("AmbientProfiles_Grass.asset", nullptr, nullptr, 0);
  CameraProfile::ScrollSpeedControlParam = 5;
  fx->Active->SetAllTileForceVisible(true, true, nullptr);
}

void BigSceneTest::Unload() {
  // Or the next map's camera would hear every touch twice.
  if (fx && fx->Camera) WireTouches(false);
  // Follows the unwiring, which still needs the camera and its bridge.
  if (fx) fx->UnloadBigScene();
  _bigsceneLoaded = false;
  VlkGame::Facade::UI::ShowUI(kLoginScreen);
  if (uiRoot) uiRoot->SetActive(true);
  // Must stay last: it destroys this component at once, so nothing after it may touch a member.
  host::DestroyNow(gameObject());
}

void BigSceneTest::Update() {
  std::pair settings(CamearPitch, TargetFrameRate);
  // The exchange stores the present pair and hands back the previous one, so the work below runs
  // only in a frame where a value changed. applied_ begins with the defaults, so an untouched 50
  // and 200 are not sent.
  if (std::exchange(applied_, settings) == settings) return;
  if (_bigsceneLoaded) {
    // The other two angles come from the present rotation, so a new pitch does not undo a turn
    // made by touch: 60 over (50, 30, 0) gives (60, 30, 0).
    Vec3 present = fx->Active->currentKnow.CameraRotation;
    fx->Camera->GetComponent<CameraControlComponent>()->ResetRotation({CamearPitch, present.y, present.z});
  }
  host::Loop::TargetFrameRate(TargetFrameRate);
}

void BigSceneTest::LateUpdate() {
  if (!_bigsceneLoaded) return;
  // A copy, so whatever the height query writes into it stays out of the scene's own view
  // position.
  Vec3 looked = fx->Active->currentKnow.ViewPos;
  fx->Active->GetHeight(looked);
  if (viewportObject) viewportObject->transform()->Position(looked);
  if (screenCenterObject) screenCenterObject->transform()->Position(fx->Active->currentKnow.ScreenCenterGroundPos);
}

void BigSceneTest::OnDrawGizmos() {
  // The hook is in place since Awake, when there is no scene to ask yet.
  if (_bigsceneLoaded) host::Gizmos::WireSphere(fx->Active->currentKnow.ViewPos, fx->Active->currentKnow.ViewRadius, {0, 0, 1, 1});
}

void BigSceneTest::OnGUI() {
  constexpr float kButtonFont = 30, kLabelFont = 36;
  if (!_bigsceneLoaded) return;
  // Returns at once, because Unload has destroyed this object and the rest would read its members.
  if (Gui::Button({10, 10, 300, 60}, "UnloadTest", kButtonFont)) return Unload();
  if (Gui::Button({370, 10, 300, 60}, "OverdrawRender", kButtonFont)) {
    // The first press gives the camera renderer 4, the next one renderer 1 again.
    _OverdrawRender = !_OverdrawRender;
    if (host::Camera* camera = fx->Active->Camera()) camera->RendererIndex(_OverdrawRender ? kOverdrawRenderer : kNormalRenderer);
  }
  auto label = [](const host::Rect& place, const std::string& text) {
    Gui::Label(place, text, {}, kLabelFont, Gui::Align::MiddleLeft);
  };
  const Knowledge& know = fx->Active->currentKnow;
  label({730, 10, 300, 120},
        Format("ViewPos:({0:F2}, {1:F2}, {2:F2}) ViewDist:{3:F1} LOD:{4} VL:{5} VisibleTile:{6}\n{7}", know.ViewPos.x,
               know.ViewPos.y, know.ViewPos.z, know.ViewDist, know.CurrentLod, know.CurrentViewLod,
               SCellCulling::VisibleMinCellCount, BatchRenderingSystem::Inst().GetDebugString()));

  // Draws one toggle and, while it is on, its text over the middle 60 percent of the screen: at
  // 1000 by 500 pixels that starts at (200, 100) and is 600 wide and 300 high. `shows` is a
  // reference so that a click lands in the field itself, and the text is built only when it is
  // wanted.
  auto view = [&](float x, const char* name, bool& shows, std::string (BigSceneTest::*text)()) {
    Vec2 screen(host::Screen::Width(), host::Screen::Height());
    Gui::Toggle({x, 110, 300, 60}, shows, name, kLabelFont);
    if (shows) label({screen.x * 0.2f, screen.y * 0.2f, screen.x * 0.6f, screen.y * 0.6f}, (this->*text)());
  };
  view(370, "ShowContentLog", ShowContentLog, &BigSceneTest::GetContentLogString);
  view(730, "ShowErrorLog", ShowErrorLog, &BigSceneTest::GetErrorLog);
  view(1090, "ShowCenterTerrainLog", ShowCenterTerrainLog, &BigSceneTest::GetCenterTerrainInfo);
}

// Plain logs and warnings are dropped, everything else is kept. A message can arrive on another
// thread while OnGUI reads the list, so both sides take lock_.
void BigSceneTest::LogCallback(const std::string& condition, const std::string&, host::LogType type) {
  if (type == host::LogType::Log || type == host::LogType::Warning) return;
  std::lock_guard hold(lock_);
  // The oldest line goes before a new one enters, so the list never exceeds 51: after errors e0 to
  // e59 it holds e9 to e59.
  if (_logList.size() >= kMostErrors) _logList.pop_front();
  _logList.push_back(condition);
}

std::string BigSceneTest::GetErrorLog() {
  // The lines are copied into one string under the lock, so the caller can draw it after the lock
  // is released.
  std::lock_guard hold(lock_);
  std::string text;
  for (const std::string& line : _logList) text.append(line).append("\n");
  return text;
}

std::string BigSceneTest::GetContentLogString() {
  std::string text;
  if (Layer* root = LayerSystem::Inst().Root()) GetContentInfo(*root, text);
  return text;
}

void BigSceneTest::GetContentInfo(const Layer& layer, std::string& sb) {
  // An index of -1 marks a layer without a queue. It gets no line, but its children are still
  // visited, so a parent's line comes before theirs.
  if (layer.ContentQueueIndex() != -1) {
    int showing, loading, unloading;
    ContentSystem::Inst().GetCounts(layer.ContentQueueIndex(), showing, loading, unloading);
    sb += Format("{0} N:-999,FV=0,FH=0 C:Show={1},Loading={2},Unloading={3}\n", layer.Name, showing, loading, unloading);
  }
  for (const Layer* child : layer.ChildLayers()) GetContentInfo(*child, sb);
}

std::string BigSceneTest::GetCenterTerrainInfo() {
  Layer* terrain = LayerSystem::Inst().GetLayer("LayerTerrain");
  if (!fx || !terrain) return {};
  const Scene& scene = *fx->Active;
  // Truncation gives the tile: with tiles of 100 units, a view at x 950 and z 250 lies in tile (9,
  // 2). With 14 tiles in an axis, its key would be 9 + 2 * 14 = 37.
  Int2 tile(Vec2(scene.currentKnow.ViewPos.x, scene.currentKnow.ViewPos.z) / float(scene.TileSize()));
  auto* content = dynamic_cast<VkContent*>(terrain->GetContentByKey(tile.x + tile.y * scene.TileCountInAxis()));
  // The cast also gives null for content of another type, which shows as empty text.
  return content ? content->GetDebugString() : "";
}

}  // namespace Velkin::BigSceneFx::Test
