#pragma once
#include "host/draw/Texture.h"
#include "host/draw/light/ReflectionProbe.h"

// Gives chosen models one cube to mirror, wherever they stand. Its probe lies out of everything else's way.
class CSVirtualReflectionProbe : public host::Component {
  DESCRIBE(CSVirtualReflectionProbe, host::Component)

 public:
  static constexpr const char* s_probeObjName = "Virtual Reflection Probe";
  static Ref<CSVirtualReflectionProbe> Inst;  // that was enabled last

  Ref<host::Texture> virtualRefectionCube;
  float virtualProbeIntensity = 0.8f;
  float farAwayFromScene = 10;  // downwards
  Ref<host::GameObject> modelTarget;

  host::ReflectionProbe* GetProbe();
  void RefreshProbe();
  void ApplyTo(host::GameObject* target);

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override { GetProbe(); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<host::ReflectionProbe> probe;
};
