/*
 * Carries camera settings from a component in a scene to code that has no reference to it.
 * CSLodEditor holds the editable values and pushes them into the static LodUtils when it is
 * enabled or validated; readers then ask LodUtils. The values are copied, so changing a field of
 * the component has no effect on readers until OnValidate runs. Disabling the component leaves the
 * last values in place.
 */
#pragma once
// Camera values that designers set in a scene and the hot-update half reads.
#include <string>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace SlgGame::World {

struct LODLevelInfo {
  float cameraDist = 0;
};

struct CameraPitchLevelInfo {
  float cameraDist = 0, cameraPitch = 0, cameraFov = 0, cameraFarClip = 0, fogStartDist = 0, fogEndDist = 0;
};

struct LodDistCfg {
  float PanelDisplayDist = 0, MoveCityDist = 0, DefaultInSideDist = 0, DefaultOutSideDist = 0, CenterRadius = 0;
  int ObjectIconLod = 0;
  float ShowTaskDist = 0, DefaultCameraMaxDist = 0;
};

// These defaults apply to LodUtils' own copy. The editor component starts from other ones for
// rotation and field of view.
struct NPCTalkCfg {
  float CameraRotation = 0, CameraFov = 0, CameraFarClip = 20;
  host::AnimationCurve AnimationEditor;  // without keys: none

  void Fields(host::FieldList& f);
};

struct BuildingCfg {
  std::string BuildingCameraParam;
  bool isTest = false;

  void Fields(host::FieldList& f);
};

struct FishingCfg {
  float Back = 0, Up = 0;

  void Fields(host::FieldList& f);
};

// Hands its values to LodUtils when it is enabled. Its object outlives the scene.
class CSLodEditor : public host::Component {
  DESCRIBE(CSLodEditor, host::Component)

 public:
  using NPCTalkCfg = World::NPCTalkCfg;
  using BuildingConfig = World::BuildingCfg;
  using FishingConfig = World::FishingCfg;
  using LodDistCfg = World::LodDistCfg;
  struct LodCfg {
    float Dist = 0;
  };
  struct PitchCfg {
    float Dist = 0, Pitch = 0, Fov = 0, FarClip = 0, FogStartDist = 0, FogEndDist = 0;
  };

  // Only the named values differ from the struct's defaults, so the far clip stays 20.
  NPCTalkCfg NpcTalkCfgs{.CameraRotation = 60, .CameraFov = 80};
  // Inside the class this field hides the struct of the same name, which is why its type goes by
  // the alias BuildingConfig. FishingCfg below is in the same position.
  BuildingConfig BuildingCfg;
  FishingConfig FishingCfg{.Back = 5, .Up = 5};

  void OnValidate();  // after its values were changed
  // The map's profiles hold these values now.
  void RefreshLodDef() {}
  void RefreshPitchConf() {}
  void RefreshLodDistCfg() {}

  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  // Enabling the component again pushes its values again, over whatever another editor has set
  // meanwhile.
  void OnEnable() override { OnValidate(); }
};

// The one store of the settings, all static, so it needs no instance and lasts beyond any scene.
class LodUtils {
 public:
  using EventHandler = Func<void>;

  static void InitDefault() {}
  // Replaces the whole struct without merging, so a field left at 0 overwrites the earlier value
  // too.
  static void RefreshNPCTalkCfg(const NPCTalkCfg& cfg) { _npcTalkCfg = cfg; }
  static void RefreshBuildingCfg(const BuildingCfg& cfg) { _buildingCfg = cfg; }
  static void RefreshFishingCfg(const FishingCfg& cfg) { _fishingCfg = cfg; }

  static float GetNPCCfgCameraRotation() { return _npcTalkCfg.CameraRotation; }
  static float GetNPCCfgCameraFov() { return _npcTalkCfg.CameraFov; }
  static float GetNPCCfgFarClip() { return _npcTalkCfg.CameraFarClip; }
  // The reference leads to the stored curve itself, so the next refresh changes what a holder
  // sees. The same goes for the string below; copy either to keep it.
  static const host::AnimationCurve& GetAnimationCurve() { return _npcTalkCfg.AnimationEditor; }
  static const std::string& GetBuildingCameraParam() { return _buildingCfg.BuildingCameraParam; }
  static bool GetBuildingTestParam() { return _buildingCfg.isTest; }
  static float GetFishingBackParam() { return _fishingCfg.Back; }
  static float GetFishingUpParam() { return _fishingCfg.Up; }

 private:
  static NPCTalkCfg _npcTalkCfg;
  static BuildingCfg _buildingCfg;
  static FishingCfg _fishingCfg;
};

}  // namespace SlgGame::World
