#pragma once
// The steps that work on the scene's camera rig.
#include "scene/acts/EntityActInstance.h"

namespace host {
class Transform;
}

namespace SlgGame::Entities::Act {

using Velkin::Entities::Act::EntityActComponent;

// Takes the view to a camera of its own, which plays one of its animations: by chance, and each once before any comes again.
class EntityActCardBattleSkillCamera : public EntityActComponent {
  ACT_STEP(EntityActCardBattleSkillCamera, EntityActComponent, "镜头动作（技能）", "镜头动作（技能）")

 public:
  void SetCameraPrefabName(std::string name) { cameraPrefabName = std::move(name); }
  // Depth first, the root included.
  static host::Transform* GetTransform(host::Transform* root, const std::string& name);
  // Down the first children.
  static host::Transform* GetSubTransform(host::Transform* root);

  void Fields(host::FieldList& f) override;
  void GatherAssetName(std::set<std::string>& assets) override { assets.insert(cameraPrefabName); }
  // The camera then waits in the scene, hidden.
  STTask<> PreloadAsset(Run& run) override;
  void OnTrigger(Run& run) override { Trigger(run.shared_from_this()); }
  void DestroyAct(Run& run) override;
  void ChangePlaySpeed(Run& run) override;

 private:
  struct States;
  STTask<> Trigger(Velkin::Entities::Act::ActPtr run);
  void TakeView(Run& run, States& state) const;

  std::string cameraPrefabName, randomName;
  bool FixSensorSize = false;
  host::Vec2 CameraSensorSize{9, 9};
};

// Shakes whichever virtual camera has the view. After a pause that cut it short it shakes anew.
class EntityActCardBattleCameraShake : public EntityActComponent {
  ACT_STEP(EntityActCardBattleCameraShake, EntityActComponent, "卡牌战斗相机震动", "让主摄像机根据一定规则震动")

 public:
  void Fields(host::FieldList& f) override;
  void OnTrigger(Run& run) override;
  void Pause(Run& run) override;
  void Resume(Run& run) override;
  void DestroyAct(Run& run) override { Pause(run); }

 private:
  struct State;
  // None unless this play has started a shake.
  State* Shaken(Run& run) const;

  float durationTime = 0.3f, distanceX = 2, distanceY = 2, distanceZ = 0, frameRate = 0.05f, amplitude = 20;
};

}  // namespace SlgGame::Entities::Act
