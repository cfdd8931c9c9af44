#pragma once
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

// A place for a camera, and how it gets there.
struct CameraMoveParam {
  std::string Name;
  Ref<host::GameObject> Reference;  // gives both targets
  host::Vec3 TargetPos{0}, TargetRot{0};
  float PosDuration = 0, RotDuration = 0;
  host::AnimationCurve PosCurve, RotCurve;  // without keys: evenly

  void Fields(host::FieldList& f);
};

// The places of the camera on its object, counted from 1.
class CameraMove : public host::Component {
  DESCRIBE(CameraMove, host::Component)

 public:
  std::vector<CameraMoveParam> MoveParams;
  int TargetIndex = 1;

  void SetParams();  // takes the targets from the references
  void PlayCameraMove();

  void Fields(host::FieldList& f) override {
    f("MoveParams", MoveParams);
    f("TargetIndex", TargetIndex);
  }

 protected:
  void Awake() override { SetParams(); }
};

// Moves one camera at a time.
struct CameraMoveControl {
  static void Play(host::GameObject* go, int index, Func<void> onDone);
  // The next move begins where it stands now. Without places of its own it takes those of the camera before.
  static void SetParams(host::GameObject* go);
  static void Move(int index);
  static void Stop(host::GameObject* go);
};
