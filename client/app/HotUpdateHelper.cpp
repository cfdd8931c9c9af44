/*
 * Reads the signed list of libraries, loads those it names and calls the entry class they
 * register. InitHotUpdate must come before CallHotUpdateEntry, because the entry is found by name
 * among the registered types. The loaded libraries are kept by name with their signatures, so a
 * later start in the same process reloads only what has changed. Failures are logged and mostly
 * come back as false.
 */
#include "app/HotUpdateHelper.h"

#include <dlfcn.h>

#include "app/SignedCode.h"
#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/VlkRoot.h"
#include "host/assets/TextAsset.h"
#include "host/base/Text.h"
#include "host/code/CodeModule.h"
#include "resources/TheResources.h"
#include "resources/manager/StandardResourceManager.h"

using host::Console;
using host::Format;
using host::LogType;
using VlkGame::D;

namespace GameHotUpdate {
namespace {

std::string ReadText(Velkin::Resources::Standard::IAssetBundle& bundle, const std::string& fileName) {
  auto* asset = dynamic_cast<host::TextAsset*>(bundle.LoadAssetSync(fileName, TypeOf<host::TextAsset>()));
  // The bytes are copied out before the asset is unloaded.
  std::string bytes = asset ? asset->Bytes() : "";
  bundle.UnloadAsset(fileName);
  return bytes;
}

// What the application came with under that name. Empty where that is what the game uses.
std::string ReadPackaged(const std::string& fileName) {
  auto* resources = Velkin::Vlk::Root()->GetComponent<Velkin::Resources::Standard::StandardResourceManager>();
  if (!resources || resources->AssetProviders().empty()) return "";
  // The last provider stands for what the application was packaged with. If its bundle is the same
  // one the resource manager picks, there is no separate packaged copy to compare with, and the
  // result is empty.
  const auto info = resources->AssetProviders().back()->GetBundleInfo(fileName);
  if (!info || info == resources->GetBundleInfo(fileName)) return "";
  return ReadText(*resources->LoadAssetBundleSync(info)->AssetBundle, fileName);
}

}  // namespace

std::unordered_map<std::string, HotUpdateHelper::Assembly> HotUpdateHelper::assemblies_;
std::set<std::string> HotUpdateHelper::metadata_;
HotUpdateHelper::Names HotUpdateHelper::AOTAssembliesList, HotUpdateHelper::HotFixAssembliesList;

bool HotUpdateHelper::InitHotUpdate() {
  std::string config = FromUrlGetBytes(DllConfigName);
  if (config.empty()) {
    D::Error("read hybridConfig.txt error!");
    return false;
  }
  try {
    const std::string sig = std::string(DllConfigName) + ".sig";
    // The list is checked before a single line of it is read, because it decides which libraries
    // run. The packaged signature goes along as well, empty where the game uses the packaged file
    // itself.
    SlgGame::CheckSignedText(DllConfigName, config, FromUrlGetBytes(sig), ReadPackaged(sig));
  } catch (const std::exception& error) {
    D::Error("{0}", error.what());
    return false;
  }
  AOTAssembliesList.clear();
  HotFixAssembliesList.clear();
  // Lines before the first heading belong to no section and are dropped.
  Names* section = nullptr;
  for (std::string_view line : host::Split(config, "\n")) {
    line = host::Trim(line);
    if (line.empty()) continue;
    if (line.starts_with(AOTMetadataAssembliesKey)) section = &AOTAssembliesList;
    else if (line.starts_with(HotFixAssembliesKey)) section = &HotFixAssembliesList;
    else if (section) section->emplace_back(line);
  }
  return LoadMetadataForAOTAssemblies(AOTAssembliesList) && LoadHotUpdateAssemblies(HotFixAssembliesList);
}

// Our libraries bring their own descriptions along; what counts is that they are there.
bool HotUpdateHelper::LoadMetadataForAOTAssemblies(const Names& names) {
  for (const std::string& name : names) {
    if (name.empty()) {
      Console::Write(LogType::Error, "Null Dll asset");
      return false;
    }
    // The set lives as long as the process, so after a restart names seen before are skipped.
    if (!metadata_.insert(name).second) {
      Console::Write(LogType::Log, Format("LoadMetadataForAOTAssembly {0} skipped", name));
      continue;
    }
    // RTLD_NOLOAD loads nothing; it only gives a handle if the library is already in the process.
    // That handle counts as one more reference, which dlclose gives back.
    void* library = dlopen(name.c_str(), RTLD_NOW | RTLD_NOLOAD);
    if (library) dlclose(library);
    if (library) Console::Write(LogType::Log, Format("LoadMetadataForAOTAssembly {0} success", name));
    else Console::Write(LogType::Error, Format("LoadMetadataForAOTAssembly {0}: not part of this program", name));
  }
  Console::Write(LogType::Log, Format("LoadMetadataForAOTAssemblies success, {0} Assemblies", names.size()));
  return true;
}

bool HotUpdateHelper::LoadHotUpdateAssemblies(const Names& names) {
  for (const std::string& name : names) {
    if (name.empty()) {
      Console::Write(LogType::Error, "Null Dll asset");
      return false;
    }
    if (name.find('/') != name.npos) {
      D::Error("LoadHotUpdateAssembly {0} is no library", name);  // patches are signed under such names
      return false;
    }
    const std::string sig = name + ".bytes.sig", signature = FromUrlGetBytes(sig);
    // The signature serves as the version: the same name with the same signature is kept, while a
    // changed one is loaded anew.
    if (auto known = assemblies_.find(name); known != assemblies_.end() && known->second.signature == signature) {
      Console::Write(LogType::Log, Format("LoadHotUpdateAssembly {0} skipped", name));
      continue;
    }
    try {
      auto code = SlgGame::LoadSignedCode(name, FromUrlGetBytes(name + ".bytes"), signature, ReadPackaged(sig));
      // Recorded only after loading succeeded, so an entry always has its code.
      assemblies_[name] = {signature, std::move(code)};
    } catch (const std::exception& error) {
      // This also drops an older library of that name, so MainHotFixAssembly throws instead of
      // handing out the outdated one. Libraries earlier in the list stay loaded.
      assemblies_.erase(name);
      D::Error("LoadHotUpdateAssembly {0}", error.what());
      return false;
    }
    Console::Write(LogType::Log, Format("LoadHotUpdateAssembly {0} success", name));
  }
  Console::Write(LogType::Log, Format("LoadHotUpdateAssemblies success, {0} Assemblies", names.size()));
  return true;
}

host::CodeModule& HotUpdateHelper::MainHotFixAssembly() {
  auto found = assemblies_.find(MainHotFixAssemblyName);
  if (found == assemblies_.end()) throw std::out_of_range(std::string(MainHotFixAssemblyName) + " is not loaded");
  return *found->second.code;
}

bool HotUpdateHelper::CallHotUpdateEntry() {
  const host::Type* type = GetType("SlgGame.Hotfix.ZarnGameMain");
  // A missing class and one that isn't a HotUpdateEntry both end as an empty pointer and get the
  // same error. The entry object lives only for this call, so Init must not leave pointers to it
  // behind.
  std::unique_ptr<HotUpdateEntry> entry(type && type->Is(TypeOf<HotUpdateEntry>()) ? type->New<HotUpdateEntry>() : nullptr);
  if (!entry) {
    D::Error("[HotUpdateHelper.CallHotUpdateEntry] no class SlgGame.Hotfix.ZarnGameMain");
    return false;
  }
  entry->Init(VlkGame::ModuleMgr::Inst());
  return true;
}

std::string HotUpdateHelper::FromUrlGetBytes(const std::string& fileName) {
  auto* resources = Velkin::Resources::TheResources();
  // Missing resources, an unknown name and an asset of another class all give an empty string,
  // just as an empty asset does; callers can't tell them apart.
  if (!resources || !resources->HasAsset(fileName)) return "";
  auto* asset = resources->GetAssetSync<host::TextAsset>(fileName);
  if (!asset) return "";
  // Copied first, since the asset may be gone once it is released.
  std::string bytes = asset->Bytes();
  resources->ReleaseAsset(fileName);
  return bytes;
}

}  // namespace GameHotUpdate
