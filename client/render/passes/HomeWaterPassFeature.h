#pragma once
#include "render/passes/MaterialPass.h"

// Tints what lies below the water line, where the mask of UnderWaterMaskFeature has water. Does nothing until it is created
// with that mask made and UnderWaterProfiles::Default loaded.
class HomeWaterPassFeature : public SlgGame::PassFeature {
  DESCRIBE(HomeWaterPassFeature, SlgGame::PassFeature)

 public:
  class HomeWaterPass : public SlgGame::FullScreenPass {
   public:
    static constexpr const char* cmdBufferTag = "PostRender_Pass";
    HomeWaterPass(host::PassEvent evt, host::Material* material) : FullScreenPass(cmdBufferTag, evt, material) {}
  };

  static bool CloseFeature;

  void Create() override;

 protected:
  bool IsWanted() const override;
};

// For the studio's tools: always on, with a material of its own.
class HomeWaterPassFeatureInEditor : public SlgGame::PassFeature {
  DESCRIBE(HomeWaterPassFeatureInEditor, SlgGame::PassFeature)

 public:
  Ref<host::Material> _PostMat;

  void Create() override;
  void Fields(host::FieldList& f) override {
    PassFeature::Fields(f);
    f("_PostMat", _PostMat);
  }
};
