/*
 * Registers the editor component, lists the fields of the settings and copies them from the
 * component into the static LodUtils.
 */
#include "render/quality/LodUtils.h"

#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace SlgGame::World {

REGISTER(CSLodEditor);

// Until an editor component is enabled, these hold the structs' own defaults.
NPCTalkCfg LodUtils::_npcTalkCfg;
BuildingCfg LodUtils::_buildingCfg;
FishingCfg LodUtils::_fishingCfg;

void NPCTalkCfg::Fields(host::FieldList& f) {
  f("CameraRotation", CameraRotation);
  f("CameraFov", CameraFov);
  f("CameraFarClip", CameraFarClip);
  f("AnimationEditor", AnimationEditor);
}

void BuildingCfg::Fields(host::FieldList& f) {
  f("BuildingCameraParam", BuildingCameraParam);
  f("isTest", isTest);
}
void FishingCfg::Fields(host::FieldList& f) {
  f("Back", Back);
  f("Up", Up);
}

void CSLodEditor::Fields(host::FieldList& f) {
  f("NpcTalkCfgs", NpcTalkCfgs);
  f("BuildingCfg", BuildingCfg);
  f("FishingCfg", FishingCfg);
}

void CSLodEditor::Awake() {
  // Only a root object is kept across scenes; a child shares its parent's fate.
  if (!transform()->Parent()) host::Scene::DontDestroyOnLoad(gameObject());
}

// Overwrites all three settings, so with several editors the last one enabled or changed wins.
void CSLodEditor::OnValidate() {
  LodUtils::RefreshNPCTalkCfg(NpcTalkCfgs);
  LodUtils::RefreshBuildingCfg(BuildingCfg);
  LodUtils::RefreshFishingCfg(FishingCfg);
}

}  // namespace SlgGame::World
