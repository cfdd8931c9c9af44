#pragma once
#include "host/draw/light/Environment.h"
#include "scene/cameras/BasicCameraFollowTarget.h"
#include "scene/scenes/SubSceneManager.h"

namespace SlgGame::Hotfix {

// The camera and the screen of the arena, for as long as its sub-scene stands. It answers what acts ask of them.
class ArenaView : public host::Tracked {
 public:
  explicit ArenaView(Velkin::Scenes::SubSceneManager& scenes);
  ~ArenaView();

  void Watch(Velkin::Scenes::IEntity* entity, float distance, float height, float seconds = 0.5f);
  // For so many seconds.
  void Write(const std::string& label, const std::string& text, float seconds);
  void Update();

 private:
  void GiveToRig(bool rig);
  host::GameObject* Node(const std::string& name) const;

  VelkinImpl::Camera::SubSceneCamera& camera_;
  Ref<host::GameObject> root_, screen_;
  Velkin::Camera::BasicFollow::BasicCameraFollowTarget* follow_ = nullptr;
  const host::Environment found_ = host::Environment::Current();
  float fieldOfView_, farClip_;
  std::map<std::string, double> shownUntil_;
};

}  // namespace SlgGame::Hotfix
