/*
 * Loads the signed patches found in the patch folder and takes them out again. Load always begins
 * with Unload, so patches never pile up over two calls. The list of loaded modules keeps the load
 * order, which Unload follows backwards.
 */
#include "app/HotFixPatches.h"

#include <algorithm>
#include <filesystem>

#include "app/SignedCode.h"
#include "host/base/Files.h"
#include "host/code/CodeModule.h"
#include "resources/GameConfig.h"
#include "util/D2.h"

namespace SlgGame {
namespace {

struct Patch {
  std::string name;
  std::unique_ptr<host::CodeModule> code;
};
std::vector<Patch> loaded;

}  // namespace

// The last one first: it may lie over an earlier one.
void HotFixPatches::Unload() {
  D2::LogImportant("[UnloadPatch] 开始");
  for (; !loaded.empty(); loaded.pop_back()) {
    D2::LogImportant("[UnloadPatch] 卸载Patch : " + loaded.back().name);
    // Unpatch is optional. It must run before pop_back destroys the module that holds its code.
    if (auto* unpatch = loaded.back().code->Find<void()>("Unpatch")) unpatch();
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
  // With the error code given, a folder that can't be opened yields an empty walk instead of an
  // exception, so no patches are loaded.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, none))
    if (entry.is_regular_file() && entry.path().extension() == ".bytes") files.push_back(entry.path());
  // The walk has no fixed order; sorting by path makes the load order the same each time.
  std::ranges::sort(files);
  for (const auto& path : files) {
    D2::LogImportant("[LoadPatch] 加载Patch : " + path.string());
    std::string name = path.filename().string();
    // "fix1.patch.bytes" becomes "fix1", while a plain "fix1.bytes" keeps its full name.
    if (size_t end = name.find(".patch.bytes"); end != name.npos) name.resize(end);
    // A patch that throws is logged and passed over; the others still load.
    try {
      std::string sig = path.string() + ".sig", signature = std::filesystem::exists(sig) ? host::ReadFile(sig) : "";
      loaded.push_back({name, LoadSignedCode("Patch/" + name, host::ReadFile(path), signature)});
      GameConfig::HotfixPatchLoadedList.push_back(name);
      D2::LogImportant("[LoadPatch] 加载Patch成功 : " + name);
    } catch (const std::exception& error) {
      D2::LogImportant(std::string("[LoadPatch] ") + error.what(), host::LogType::Error);
    }
  }
  D2::LogImportant("[LoadPatch] 结束");
}

}  // namespace SlgGame
