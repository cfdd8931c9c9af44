#pragma once
#include "host/draw/MeshRenderer.h"

// Keeps the waves on its object where the map's camera looks, and fades them out as that rises.
class CSOceanTraceCamera : public host::Component {
  DESCRIBE(CSOceanTraceCamera, host::Component)

 public:
  // GlobalAmbientProfiles has the last word on these three.
  float oceanHeight = 102.2f;
  float startHeight = 119.5f, endHeight = 115;  // of the camera: gone from the first up, whole from the second down
  float oceanMeshSize = 200;
  int oceanMeshTexelNum = 128;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnEnable() override { Show(true); }
  void OnDisable() override { Show(false); }

 private:
  const char* Connect();  // what is missing, or none
  void Show(bool show);

  Ref<host::MeshRenderer> render;
  Ref<host::Material> mtl;
  float oceanMeshTexel = 0;  // it moves by whole ones, so that the waves don't swim
  bool _initializedOk = false;
};
