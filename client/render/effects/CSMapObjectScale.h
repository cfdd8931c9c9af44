#pragma once
#include "host/objects/Component.h"

// Grows and shifts its object as the map's camera draws away. It switches itself off where there is nothing to change.
class CSMapObjectScale : public host::Component {
  DESCRIBE(CSMapObjectScale, host::Component)

 public:
  bool UseMapLodProfilesViewDistances = true;  // in place of the next two
  float startViewDistance = 0, endViewDistance = 0;
  host::Vec3 startLocalScale{1}, endLocalScale{1}, startLocalPosition{0}, endLocalPosition{0};

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;

 private:
  bool _doLocalPositon = false, _doLocalScale = false;
};

// Keeps the line of its object wide enough to be seen.
class CSMarchlineScale : public host::Component {
  DESCRIBE(CSMarchlineScale, host::Component)

 public:
  host::Vec2 ViewDistRange{25, 120}, LineWidthRange{0.1f, 1};
  float LineWidthScale = 1;

  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Apply(float distance);

  float _curLineWidth = 0;
};
