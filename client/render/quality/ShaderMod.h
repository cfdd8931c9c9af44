#pragma once
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "host/objects/DataAsset.h"

namespace host {
class Shader;
}

// Lists of shader variant collections, each for one loading screen.
class ShaderVariantLoadControl : public host::DataAsset {
  DESCRIBE(ShaderVariantLoadControl, host::DataAsset)

 public:
  struct LoadConfig {
    LoadConfig() = default;
    LoadConfig(std::vector<std::string> names, int mustWarmUpCount)
        : list(std::move(names)), warmUpThreshold(std::min(mustWarmUpCount, int(list.size()))) {}

    std::vector<std::string> list;
    int warmUpThreshold = 0;  // so many are worth waiting for; 0: all

    void Fields(host::FieldList& f) {
      f("list", list);
      f("warmUpThreshold", warmUpThreshold);
    }
  };

  std::vector<LoadConfig> loadList;
  std::unordered_set<std::string> warmedList;

  void AddToLoadList(std::vector<std::string> list, int mustWarmUpCount) {
    loadList.emplace_back(std::move(list), mustWarmUpCount);
  }
  int GetWarmUpThreshold(int index) const;
  // Compiles one collection at least, and more until so many seconds are over. Gives how many of the list are done.
  int WarmUp(int index, float maxTime);

  void Fields(host::FieldList& f) override { f("loadList", loadList); }

 private:
  const LoadConfig* ListAt(int index) const;
};

namespace SlgGame {

// Compiles shaders while a loading screen shows, so that the game doesn't stall at their first drawing.
class ShaderMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* ShaderBundle = "shader.bundle";

  static ShaderMod& Inst();

  // As ShaderVariantLoadControl's; 0 without that.
  int WarmUp(int index, float timeout);
  int GetTotalWarmUpCount(int index);
  // A load that fails is logged, and nobody is called.
  void GetShader(const std::string& shaderFileName, Func<void, host::Object*> callBack);
  void OnLogShaderVariant(host::Shader* /*shader*/, int /*pass*/, int /*keywordHash*/, const std::string& /*keywords*/) {}

 private:
  bool LoadControl();

  Ref<ShaderVariantLoadControl> control;
  bool keepsBundle_ = false;
};

}  // namespace SlgGame
