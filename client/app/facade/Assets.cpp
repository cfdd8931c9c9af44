#include "app/facade/Assets.h"

namespace SlgGame::Facade {
Func<host::Object*, const std::string&> Assets::GetAssetSync;
Func<STTask<>, const std::string&, bool> Assets::LoadScene;
}  // namespace SlgGame::Facade
