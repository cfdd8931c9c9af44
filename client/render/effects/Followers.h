#pragma once
// Components that turn or move their object in every frame.
#include "host/draw/Camera.h"
#include "host/objects/Transform.h"
#include "ui/widgets/helpers/SmallWidgets.h"

// Turned as the main camera is.
class BillBoard : public host::Component {
  DESCRIBE(BillBoard, host::Component)

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
};

class LookAtPosition : public host::Component {
  DESCRIBE(LookAtPosition, host::Component)

 public:
  void SetLookPosition(const host::Vec3& position) { _lookPos = position; }  // zero: nowhere
  void Fields(host::FieldList& f) override { f("_lookPos", _lookPos); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  host::Vec3 _lookPos{0};
};

// The screens' billboard, under the name that scenes know it by.
class LookAtCamera : public SlgGame::LookAtCamera {
  DESCRIBE(LookAtCamera, SlgGame::LookAtCamera)
};

// About the world's up axis.
class RotateGameObject : public host::Component {
  DESCRIBE(RotateGameObject, host::Component)

 public:
  float speed = 60;  // degrees a second
  bool RotateDirection = true;

  void Fields(host::FieldList& f) override {
    f("speed", speed);
    f("RotateDirection", RotateDirection);
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
};

class CopyPosition : public host::Component {
  DESCRIBE(CopyPosition, host::Component)

 public:
  Ref<host::Transform> targetTransform;

  void Fields(host::FieldList& f) override { f("targetTransform", targetTransform); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
};
