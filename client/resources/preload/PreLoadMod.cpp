/*
 * Keeps a list of preload packs and moves them on with every update, dropping a pack once its own
 * update reports that it was released. Lookup runs from the newest end, so a later pack hides an
 * older one of the same name. A screen configuration becomes one such pack under a fixed name,
 * which takes the place of the one before it.
 */
#include "resources/preload/PreLoadMod.h"

#include "facade/Assets.h"
#include "game/GameState.h"
#include "resources/preload/PreloadPack.h"
#include "resources/preload/UIPreloadConfig.h"

namespace SlgGame {

REGISTER(UIPreloadConfig);

namespace Preload {

PreLoadMod& PreLoadMod::Inst() {
  static PreLoadMod inst;
  return inst;
}

// What is added meanwhile comes next frame.
void PreLoadMod::Update() {
  for (size_t i = _packs.size(); i-- > 0;) {
    // A callback may have removed other packs, so the index can lie past the end: from i = 2 with
    // one pack left, 2 and 1 are skipped and 0 is still updated.
    if (i >= _packs.size()) continue;
    // The copied pointer keeps the pack alive when one of its own steps removes it from the list.
    auto pack = _packs[i];
    // Erased by value, since callbacks may have shifted the positions; a pack already gone is
    // simply not found.
    if (pack->Update()) std::erase(_packs, pack);
  }
}

void PreLoadMod::Dispose() { _packs.clear(); }

bool PreLoadMod::EnableInCurrentState() const {
  int state = GameState::CurrentState();
  return state != GameState::RESTART && state != GameState::RESSYNC && state != GameState::QUIT;
}

void PreLoadMod::AddPack(std::shared_ptr<PreloadPack> pack) { _packs.push_back(std::move(pack)); }

std::shared_ptr<PreloadPack> PreLoadMod::GetPack(const std::string& packName) const {
  auto found = std::find_if(_packs.rbegin(), _packs.rend(), [&](auto& pack) { return pack->PackName == packName; });
  return found == _packs.rend() ? nullptr : *found;
}

void PreLoadMod::RemovePack(const std::string& packName) {
  auto pack = GetPack(packName);
  if (!pack) return;
  pack->Release();
  std::erase(_packs, pack);
}

std::shared_ptr<PreloadPack> PreLoadMod::PreloadUIByConfig(const std::string& configName, bool preloadUILogic,
                                                           std::vector<std::string>& outUIList) {
  constexpr char packName[] = "preloadui";
  if (configName.empty()) return nullptr;
  host::Object* asset = Facade::Assets::GetAssetSync(configName);
  auto* config = dynamic_cast<UIPreloadConfig*>(asset);
  auto pack = config ? std::make_shared<PreloadPack>(packName) : nullptr;
  if (pack) {
    // Comes after the type check, so a missing asset or one of another type leaves the previous
    // pack in place.
    RemovePack(packName);
    for (auto& group : config->UIPreloadResMap) {
      pack->AddItem(std::make_shared<PreloadAsset>(group.uiPrefabName));
      outUIList.push_back(group.uiPrefabName);
      if (preloadUILogic)
        for (auto& logic : group.logics) pack->AddItem(std::make_shared<PreloadUILogic>(logic));
    }
    AddPack(pack);
  }
  // An asset of the wrong type was fetched as well and has to be given back. The items hold copies
  // of the names, so the pack does not need the configuration any longer.
  if (asset) Facade::Assets::ReleaseAsset(configName);
  return pack;
}

}  // namespace Preload
}  // namespace SlgGame
