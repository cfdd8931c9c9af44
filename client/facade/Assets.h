#pragma once
// The game's assets by name, for everybody who doesn't know the resource manager. Empty until the game is initialised.
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/STTask.h"
#include "host/base/Action.h"

namespace host {
class Object;
}
namespace Velkin::Resources {
class IResourceManager;
enum class LoadPriority : int32_t;
}  // namespace Velkin::Resources

namespace SlgGame::Facade {

struct Assets {
  using Name = const std::string&;
  using Priority = Velkin::Resources::LoadPriority;
  using Got = Func<void, Name, host::Object*>;

  // The caller keeps what it gets until it gives it back.
  static Func<host::Object*, Name> GetAssetSync, InstantiateSync;
  static Action<Name, Got, Priority> GetAsset, GetInstanceAsset;
  static Action<Name> ReleaseAsset;
  static Action<Name, host::Object*> ReleaseInstanceAsset;
  static Func<STTask<>, Name, bool> LoadScene;  // additive or not
  static Action<> ForceGC;
  static Func<bool, Name> HasAsset;
  static void Bind(Velkin::Resources::IResourceManager& resources);

  // Loading takes more of the machine, for times when nobody plays.
  static void IncreaseLoadingPriority(bool enabled);

  // Whether an asset is on the device. A no is asked again after CheckResExitTimeStep seconds, a yes never.
  static bool AssetIsExist(Name resName);
  static float CheckResExitTimeStep;
  static std::unordered_set<std::string> AssetIsExitSet;
  static std::unordered_map<std::string, float> AssetIsExitDic;
};

struct Download {
  static Func<bool, const std::string&> AssetExist, CheckResDownloadedByName;
};

}  // namespace SlgGame::Facade
