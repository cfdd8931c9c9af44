#include "client/SampleScene.h"

#include <filesystem>

#include "host/assets/AssetBundle.h"
#include "host/assets/SceneRequest.h"
#include "host/base/Folders.h"

using namespace host;

void LoadSampleScene() {
  for (auto& file : std::filesystem::directory_iterator(Folders::PackagedAssets()))
    if (file.path().extension() == ".bundle" && file.path().stem() != "builtin") AssetBundle::Open(file.path());
  SceneRequest::Load("Town")->Finish();
}
