#pragma once
// What an effect asks of the rest of the game, for as long as it is enabled.
#include <string>
#include <vector>

#include "host/objects/Component.h"

namespace Zarn::Effect {

// Mips of the camera's textures.
class CSCameraTexMipMap : public host::Component {
  DESCRIBE(CSCameraTexMipMap, host::Component)

 public:
  int _MipMap = 1;

  void Fields(host::FieldList& f) override { f("_MipMap", _MipMap); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  int opaque_ = -1, transparent_ = -1;
};

// A decal that lies on whatever the depth shows. On the lowest tier the keyword makes it lie flat instead.
class CSSSDecal : public host::Component {
  DESCRIBE(CSSSDecal, host::Component)

 public:
  static constexpr const char* _Keyword = "_SSDECAL_NO_SS";
  static bool _PipelineReqCopyTransDepth;  // for the hot-update half

  static void OnGameQualitySettingChanged();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  static int _Count, _Index;
};

// Hides a part of the sub-scene, until the last of those that hide it ends, or its screen closes.
class CSSubSceneHideChild : public host::Component {
  DESCRIBE(CSSubSceneHideChild, host::Component)

 public:
  std::string _ChildPath = "Scene";

  void Fields(host::FieldList& f) override { f("_ChildPath", _ChildPath); }

 protected:
  unsigned Passes() const override { return host::kOnlyOnShow; }
  void OnEnable() override;
  void OnDisable() override;

 private:
  static std::vector<const CSSubSceneHideChild*> hiders_;
};

}  // namespace Zarn::Effect
