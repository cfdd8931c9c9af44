#include "app/HotFixPatches.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>

#include "host/code/CodeModule.h"
#include "resources/GameConfig.h"
#include "util/D2.h"
#include "util/codecs/Base64.h"

namespace SlgGame {
namespace {

std::map<std::string, std::unique_ptr<host::CodeModule>> loaded;

std::string Read(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return std::string(std::istreambuf_iterator<char>(file), {});
}

}  // namespace

void HotFixPatches::Unload() {
  D2::LogImportant("[UnloadPatch] 开始");
  for (const std::string& name : GameConfig::HotfixPatchLoadedList) {
    D2::LogImportant("[UnloadPatch] 卸载Patch : " + name);
    if (auto* unpatch = loaded[name]->Find<void()>("Unpatch")) unpatch();
    loaded.erase(name);
  }
  GameConfig::HotfixPatchLoadedList.clear();
  D2::LogImportant("[UnloadPatch] 结束");
}

void HotFixPatches::Load() {
  Unload();
  std::string folder = GameConfig::HOTFIX_PATCH_PATH();
  D2::LogImportant("[LoadPatch] 开始 ： " + folder);
  std::vector<std::filesystem::path> files;
  std::error_code none;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, none))
    if (entry.is_regular_file() && entry.path().extension() == ".bytes") files.push_back(entry.path());
  std::ranges::sort(files);
  for (const auto& path : files) {
    D2::LogImportant("[LoadPatch] 加载Patch : " + path.string());
    std::string name = path.filename().string();
    if (size_t end = name.find(".patch.bytes"); end != name.npos) name.resize(end);
    try {
      loaded[name] = host::CodeModule::Load(name, Read(path), Read(path.string() + ".sig"),
                                            Utils::FromBase64(GameConfig::CODE_PUBLIC_KEY));
      GameConfig::HotfixPatchLoadedList.push_back(name);
      D2::LogImportant("[LoadPatch] 加载Patch成功 : " + name);
    } catch (const std::exception& error) {
      loaded.erase(name);
      D2::LogImportant(std::string("[LoadPatch] ") + error.what(), host::LogType::Error);
    }
  }
  D2::LogImportant("[LoadPatch] 结束");
}

}  // namespace SlgGame
