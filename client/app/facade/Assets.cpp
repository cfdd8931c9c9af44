/*
 * Gives the asset delegates their storage; whoever fills them supplies the behaviour.
 */
#include "app/facade/Assets.h"

namespace SlgGame::Facade {
Func<host::Object*, const std::string&> Assets::GetAssetSync;
Action<const std::string&> Assets::ReleaseAsset;
Func<STTask<>, const std::string&, bool> Assets::LoadScene;
}  // namespace SlgGame::Facade
