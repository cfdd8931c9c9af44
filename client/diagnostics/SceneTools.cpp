/*
 * Implements scene tools that draw their own controls: a frame counter, a generator of random
 * regions and a ring mesh. SceneTool hooks OnGUI into the drawing event while the component is
 * enabled. RegionTest builds on FPSShow and calls its Update and OnGUI, so that the frame rate
 * shows while regions are added to the newest group.
 */
#include "diagnostics/SceneTools.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Random.h"
#include "host/device/Screen.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/MeshRenderer.h"
#include "host/gui/Gui.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/MeshCircle.h"

using namespace host;
using GeoLib::CelledRegionMgr;

REGISTER(FPSShow);
REGISTER(RegionTest);
REGISTER(SimpleMeshTest);

// Rows lie 70 apart, so row 3 starts at 290. RegionTest uses 0 to 2 and SimpleMeshTest 3, so both
// fit in one scene.
static bool ButtonInRow(int row, const std::string& text) { return Gui::Button({10, 80 + 70 * float(row), 320, 60}, text); }

// Must pair with OnDisable, or the event would go on calling a tool that is gone.
void SceneTool::OnEnable() { Gui::Drawing() += {this, &SceneTool::OnGUI}; }
void SceneTool::OnDisable() { Gui::Drawing() -= {this, &SceneTool::OnGUI}; }

void FPSShow::Update() {
  ++frames_;
  elapsed_ += Clock::RealDeltaTime();
  // The second test prevents a division by zero when timerInterval is 0.
  if (elapsed_ < timerInterval || elapsed_ <= 0) return;
  // 30 frames in 0.5 seconds give 60.
  fps_ = float(frames_) / elapsed_;
  frames_ = 0;
  elapsed_ = 0;
}

void FPSShow::OnGUI() { Gui::Label({10, float(Screen::Height() - 50), 300, 50}, Format("FPS: {0:F1}", fps_), color); }

GeoLib::CelledRegionGroup* RegionTest::Group() const {
  // Id 0 stands for no group yet; ids count up from 1.
  return groupId_ ? CelledRegionMgr::Inst().GetRegionGroup(groupId_) : nullptr;
}

void RegionTest::CreateGroup() {
  if (CellUnitSize <= 0) return VlkGame::D::Error("[RegionTest] {0} has cells of no size", Name());
  // Made once and shared by the groups, so a later change of CellUnitSize doesn't reach them.
  if (!cells_) cells_ = std::make_shared<GeoLib::CellConfig>(CellUnitSize, GeoLib::CellTexCfg::Normal());
  auto* group = CelledRegionMgr::Inst().CreateRegionGroup(++groupId_, cells_, 32);
  GameObject* object = GameObject::Create(Format("RegionGroup_{0}", groupId_), transform());
  object->AddComponent<MeshFilter>()->SharedMesh(group->Mesh()->GenerateEdgeMesh(true));
  auto* renderer = object->AddComponent<MeshRenderer>();
  if (!CellMaterial) return;
  // A clone for each group, so that its colour doesn't change CellMaterial; OnDestroy destroys the
  // clones.
  Material* material = materials_.emplace_back(CellMaterial->Clone());
  material->SetColor("_Color", {Random::Range(0.6f, 1.0f), Random::Range(0.5f, 1.0f), Random::Value(), 1});
  renderer->SharedMaterial(material);
}

// Only the corner is drawn from `range`, so a region may reach past its edge by up to `size`. The
// mesh isn't updated until ShowRegions.
void RegionTest::AddRegion(const Rect& range, float size) {
  if (!Group()) CreateGroup();
  if (auto* group = Group())
    group->AddRegion(Rect{Random::Range(range.x, range.xMax()), Random::Range(range.y, range.yMax()), size, size});
}

void RegionTest::ShowRegions() {
  if (auto* group = Group()) group->Mesh()->CheckUpdateMesh();
}

void RegionTest::TestAll() {
  constexpr int kRanges = 40;
  constexpr float kSide = 50;
  // 40 by 40 groups, each in its own square: i = 41 gives column 1, row 1, at (50, 50). The size
  // check spares 1600 error messages from CreateGroup.
  for (int i = 0; i < kRanges * kRanges && CellUnitSize > 0; ++i) {
    CreateGroup();
    for (int left = Random::Range(20, 50); left > 0; --left)
      AddRegion({float(i % kRanges) * kSide, float(i / kRanges) * kSide, kSide, kSide}, 10);
    // Once for each group, after all its regions, instead of once for each region.
    ShowRegions();
  }
}

void RegionTest::Update() {
  FPSShow::Update();
  // Time counts only while Auto is on. At most one region comes per frame, and time beyond the
  // interval is dropped.
  if (Auto && (sinceAdded_ += Clock::DeltaTime()) >= AutoInteval) {
    sinceAdded_ = 0;
    AddRegion();
  }
}

void RegionTest::OnGUI() {
  FPSShow::OnGUI();
  if (ButtonInRow(0, "CreateGroup")) CreateGroup();
  if (ButtonInRow(1, "AddRegion")) AddRegion();
  if (ButtonInRow(2, "TestAll")) TestAll();
}

void RegionTest::OnDestroy() {
  CelledRegionMgr::Inst().Dispose();
  for (Material* material : materials_) DestroyNow(material);
}

void RegionTest::Fields(FieldList& f) {
  f("CellUnitSize", CellUnitSize);
  f("RegionSize", RegionSize);
  f("GenRange", GenRange);
  f("CellMaterial", CellMaterial);
  f("Auto", Auto);
  f("AutoInteval", AutoInteval);
}

void SimpleMeshTest::CreateCircle() {
  // Pressing again reuses the mesh, which OnDestroy destroys.
  if (!mesh_) mesh_ = GeoLib::MeshCircle::CreateCircleMesh(4, 1, 0.2f, false);
  gameObject()->GetOrAddComponent<MeshFilter>()->SharedMesh(mesh_);
  auto* renderer = gameObject()->GetOrAddComponent<MeshRenderer>();
  // A material that the object already has is kept.
  if (!renderer->SharedMaterial()) renderer->SharedMaterial(BuiltInMaterial("unlit"));
}

void SimpleMeshTest::OnGUI() {
  if (ButtonInRow(3, "CreateCircle")) CreateCircle();
}
