#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/core/VlkModule.h"

namespace SlgGame::Preload {

class PreloadPack;

// Moves all preload packs on, and drops those that have released what they loaded.
class PreLoadMod : public VlkGame::VlkModule {
 public:
  static PreLoadMod& Inst();

  void AddPack(std::shared_ptr<PreloadPack> pack);
  // Of several packs with one name, both mean the latest.
  void RemovePack(const std::string& packName);
  std::shared_ptr<PreloadPack> GetPack(const std::string& packName) const;

  // The screens that a UIPreloadConfig lists, in place of those that were preloaded so before. Their names are appended to
  // `outUIList`. None where there is no such configuration.
  std::shared_ptr<PreloadPack> PreloadUIByConfig(const std::string& configName, bool preloadUILogic,
                                                 std::vector<std::string>& outUIList);

  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 protected:
  bool EnableInCurrentState() const override;

 private:
  std::vector<std::shared_ptr<PreloadPack>> _packs;
};

}  // namespace SlgGame::Preload
