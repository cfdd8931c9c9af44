#pragma once
// Tools that are put into a scene, and bring their own controls.
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/objects/Component.h"

namespace GeoLib {
class CellConfig;
class CelledRegionGroup;
}  // namespace GeoLib

class SceneTool : public host::Component {
  DESCRIBE(SceneTool, host::Component)

 protected:
  virtual void OnGUI() = 0;  // see host::Gui
  void OnEnable() override;
  void OnDisable() override;
};

// Frames a second, in the lower left corner.
class FPSShow : public SceneTool {
  DESCRIBE(FPSShow, SceneTool)

 public:
  float timerInterval = 0.5f;
  host::Color color;

  float Fps() const { return fps_; }
  void Fields(host::FieldList& f) override {
    f("timerInterval", timerInterval);
    f("color", color);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnGUI() override;

 private:
  int frames_ = 0;
  float elapsed_ = 0, fps_ = 0;
};

// Scatters territories, to see their borders and what they cost.
class RegionTest : public FPSShow {
  DESCRIBE(RegionTest, FPSShow)

 public:
  RegionTest() { timerInterval = 1; }

  float CellUnitSize = 1, RegionSize = 10;
  host::Rect GenRange{0, 0, 1500, 1500};
  Ref<host::Material> CellMaterial;
  bool Auto = false;
  float AutoInteval = 0.5f;

  void CreateGroup();
  void AddRegion() {
    AddRegion(GenRange, RegionSize);
    ShowRegions();
  }
  void TestAll();

  void Fields(host::FieldList& f) override;

 protected:
  void Update() override;
  void OnGUI() override;
  void OnDestroy() override;

 private:
  void AddRegion(const host::Rect& range, float size);
  void ShowRegions();
  GeoLib::CelledRegionGroup* Group() const;

  std::shared_ptr<const GeoLib::CellConfig> cells_;
  std::vector<Ref<host::Material>> materials_;
  int groupId_ = 0;
  float sinceAdded_ = 0;
};

// Shows a generated ring on its object.
class SimpleMeshTest : public SceneTool {
  DESCRIBE(SimpleMeshTest, SceneTool)

 public:
  void CreateCircle();

 protected:
  void OnGUI() override;
  void OnDestroy() override { host::DestroyNow(mesh_); }

 private:
  Ref<host::Mesh> mesh_;
};
