/*
 * Loads acts one after another through the resource manager, collects the asset names their steps
 * ask for, and loads those assets together at the end. With the pool in use, an act that has no
 * pool yet first gets an idle run there. The calls with a list of names then borrow an idle run
 * and let its steps prepare on it, one at a time.
 */
#include "scene/acts/EntityActDataExtensions.h"

#include "scene/acts/VlkEntityActCache.h"
#include "scene/base/Services.h"

using namespace Velkin::Scenes::Base;
using Cache = Velkin::Scenes::Act::VlkEntityActCacheExtensions;

namespace Velkin::Entities::Act {

namespace {

using Manager = EntityActDataExtensions::Manager;

STTask<Ref<EntityActData>> Load(Manager rm, std::string name) {
  Ref<EntityActData> data = co_await rm->GetAsset<EntityActData>(name);
  if (!data) throw std::runtime_error("The act " + name + " can't be loaded");
  co_return data;
}

// What a preload holds goes back, however it ends.
struct Borrowed {
  Manager rm;
  std::string name;
  Ref<EntityActData> data;
  ActPtr run;

  // Gives both back also when an exception leaves the loop. Either may be empty: `run` if no idle
  // one was to be had, `data` if loading threw.
  ~Borrowed() {
    if (run) Cache::ReleaseAct(TheScenes(), run);
    if (data) rm->ReleaseAsset(name);
  }
};

// Comes also where what the step waits for is destroyed, as a camera with its scene: then nobody completes its own task.
STTask<> EndOf(const STTask<>& preparation) {
  struct Waiting {
    STTaskCompletionSource<> end;
    ~Waiting() {
      Guarded([&] { end.TrySetResult(); });
    }
  };
  auto waiting = std::make_shared<Waiting>();
  STTask<> end = waiting->end.Task();
  // The callback does nothing when called, it only owns `waiting`. Once it has been run or
  // dropped, the last owner is gone and the destructor completes `end`.
  preparation.GetAwaiter().OnCompleted([held = std::move(waiting)] {});
  return end;
}

STTask<> Preload(Manager rm, std::vector<std::string> names, bool prepareSteps) {
  std::set<std::string> assets;
  try {
    for (const std::string& name : names) {
      if (name.empty()) continue;
      bool pooled = EntityActDataExtensions::UseActDataCache;
      // The new run takes over one reference to the data, and the Borrowed below gets its own. A
      // name that already has a pool gets no further run, even if all of its runs are playing.
      if (pooled && !Cache::HasAct(TheScenes(), name)) {
        auto run = std::make_shared<EntityActInstance>(name);
        Ref<EntityActData> data = co_await Load(rm, name);
        run->LoadData(data);
        Cache::ReleaseAct(TheScenes(), run);
      }
      Borrowed act{rm, name};
      act.data = co_await Load(rm, name);
      for (const auto& step : act.data->Components())
        if (step) step->GatherAssetName(assets);
      if (pooled && prepareSteps) act.run = Cache::AccuireAct(TheScenes(), name);
      for (size_t i = 0; act.run && act.data && i < act.data->Components().size(); ++i) {
        auto* step = act.data->Components()[i].get();
        STTask<> preparation = step ? step->PreloadAsset(*act.run) : STTask<>();
        co_await EndOf(preparation);
        // A dropped preparation has no result to ask for. A failed one throws here, which ends the
        // loop.
        if (preparation.IsCompleted()) preparation.GetResult();  // or what it failed with
      }
    }
  } catch (...) {
    LogException("PreloadActSub Error Message : ");
  }
  // Names gathered before a failure still count: if B of the acts A, B and C can't be loaded, A's
  // assets are loaded here and C is never looked at.
  if (!assets.empty()) co_await EntityActDataExtensions::PreloadAssets(rm, assets);
}

// Preload logs a failed act itself, so the callback comes after that too.
STTask<> Then(STTask<> preload, Func<void> callback) {
  try {
    co_await preload;
    if (callback) callback();
  } catch (...) {
    LogException();
  }
}

}  // namespace

bool EntityActDataExtensions::UseActDataCache = true;

STTask<> EntityActDataExtensions::PreloadAct(Manager rm, const std::string& actName) { return Preload(rm, {actName}, false); }

STTask<> EntityActDataExtensions::PreloadAct(Manager rm, const std::vector<std::string>& actNames) {
  return Preload(rm, actNames, true);
}

void EntityActDataExtensions::PreloadAct(Manager rm, Func<void> callback, const std::string& actName) {
  Then(PreloadAct(rm, actName), std::move(callback));
}

void EntityActDataExtensions::PreloadAct(Manager rm, Func<void> callback, const std::vector<std::string>& actNames) {
  Then(PreloadAct(rm, actNames), std::move(callback));
}

STTask<> EntityActDataExtensions::PreloadAssets(Manager rm, const std::set<std::string>& assets) {
  std::vector<STTask<>> loads;
  for (const std::string& name : assets) loads.push_back(rm->PreloadAsset(name));
  return STTask<>::WhenAll(std::move(loads));
}

}  // namespace Velkin::Entities::Act
