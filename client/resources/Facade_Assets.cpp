/*
 * Connects the function slots of Assets to a resource manager, and remembers which resources were
 * found to exist. Before Bind the slots are empty, so code that may run early has to test them, as
 * ShaderMod::LoadControl does with HasAsset. AssetIsExist doesn't depend on Bind: it asks
 * Download::AssetExist, keeps a yes, and believes a no for a short time.
 */
#include "engine/core/AtRestart.h"
#include "engine/core/VlkRoot.h"
#include "facade/Assets.h"
#include "host/base/Clock.h"
#include "resources/TheResources.h"

using Velkin::Resources::IResourceManager;

namespace SlgGame::Facade {

Func<host::Object*, Assets::Name> Assets::GetAssetSync, Assets::InstantiateSync;
Action<Assets::Name, Assets::Got, Assets::Priority> Assets::GetAsset, Assets::GetInstanceAsset;
Action<Assets::Name> Assets::ReleaseAsset;
Action<Assets::Name, host::Object*> Assets::ReleaseInstanceAsset;
Func<STTask<>, Assets::Name, bool> Assets::LoadScene;
Action<> Assets::ForceGC;
Func<bool, Assets::Name> Assets::HasAsset;
// Seconds for which a no is believed before the question is put again.
float Assets::CheckResExitTimeStep = 2;
std::unordered_set<std::string> Assets::AssetIsExitSet;
std::unordered_map<std::string, float> Assets::AssetIsExitDic;
// Both memories are emptied, so that answers from before a restart don't outlast it.
static const VlkGame::AtRestart renew([] {
  Assets::AssetIsExitSet.clear();
  Assets::AssetIsExitDic.clear();
});
Func<bool, const std::string&> Download::AssetExist, Download::CheckResDownloadedByName;

// The resource manager has logged what the content lacks.
static host::Object* OrNone(const auto& load) {
  // Only out_of_range becomes null; other exceptions go on to the caller.
  try {
    return load();
  } catch (const std::out_of_range&) {
    return nullptr;
  }
}

void Assets::Bind(IResourceManager& resources) {
  // The lambdas keep this bare pointer, so the manager has to live for as long as the slots are
  // called.
  IResourceManager* all = &resources;
  GetAssetSync = [all](Name name) { return OrNone([&] { return all->GetAssetSync(name); }); };
  InstantiateSync = [all](Name name) { return OrNone([&] { return all->InstantiateSync(name); }); };
  GetAsset = [all](Name name, Got got, Priority priority) { all->GetAsset<host::Object>(name, std::move(got), priority); };
  GetInstanceAsset = [all](Name name, Got got, Priority priority) {
    all->Instantiate<host::Object>(name, std::move(got), priority);
  };
  ReleaseAsset = [all](Name name) { all->ReleaseAsset(name); };
  ReleaseInstanceAsset = [all](Name name, host::Object* instance) { all->ReleaseInstance(name, instance); };
  LoadScene = [all](Name name, bool additive) { return all->LoadScene(name, additive); };
  ForceGC = [all] { all->ForceGC(); };
  HasAsset = [all](Name name) { return all->HasAsset(name); };
}

void Assets::IncreaseLoadingPriority(bool enabled) {
  // Without a resource manager the wish is dropped, not kept for later.
  if (auto* resources = Velkin::Resources::TheResources()) resources->SetAsyncHighPriorityLoading(enabled);
}

bool Assets::AssetIsExist(Name resName) {
  if (AssetIsExitSet.contains(resName)) return true;
  double now = host::Clock::RealTime();
  auto [asked, first] = AssetIsExitDic.try_emplace(resName, host::Clock::Coarse(now));
  // A name asked for the first time skips this wait. With a step of 2, a no from second 10 still
  // holds at second 11, and at second 13 the question is put again.
  if (!first && now - asked->second < CheckResExitTimeStep) return false;
  // Noted before asking, so that another no starts a full new wait.
  asked->second = host::Clock::Coarse(now);
  if (!Download::AssetExist || !Download::AssetExist(resName)) return false;
  // A yes moves the name from the timed map to the set, where the first line finds it without
  // asking again.
  AssetIsExitSet.insert(resName);
  AssetIsExitDic.erase(asked);
  return true;
}

}  // namespace SlgGame::Facade
