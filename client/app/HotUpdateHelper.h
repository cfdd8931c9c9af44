#pragma once
// Loads the half of the game that comes as data, and enters it. "hybridConfig.txt" lists its libraries, and those of this
// program that they are built on:
//
//   MetadataForAOTAssemblies
//   libclient.so
//   HotFixAssemblies
//   HotFixAssembly.dll
//
// Library NAME is the asset NAME.bytes. It runs only where the list names it, and each has its signature (SignedCode.h) beside
// it: NAME.bytes.sig and hybridConfig.txt.sig. After a restart within the process a library that an update has brought is loaded
// and takes over; the old one stays in memory, since the game may hold on to its classes.
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/base/Type.h"

namespace host {
class CodeModule;
}
namespace VlkGame {
class ModuleMgr;
}

namespace GameHotUpdate {

// The way in. The half registers its class under the name "SlgGame.Hotfix.ZarnGameMain".
class HotUpdateEntry {
  DESCRIBE_AS("GameHotUpdate.HotUpdateEntry", HotUpdateEntry)

 public:
  virtual ~HotUpdateEntry() = default;
  // Adds the half's modules and fills the hooks. Called once a launch, so also after a restart. What it throws ends the
  // start, with an error in the log.
  virtual void Init(VlkGame::ModuleMgr& modules) = 0;
};

class HotUpdateHelper {
 public:
  using Names = std::vector<std::string>;
  static constexpr const char *DllConfigName = "hybridConfig.txt", *AOTMetadataAssembliesKey = "MetadataForAOTAssemblies",
                              *HotFixAssembliesKey = "HotFixAssemblies", *MainHotFixAssemblyName = "HotFixAssembly.dll";

  static Names AOTAssembliesList, HotFixAssembliesList;  // as the file was read last

  // False where the half can't be used; what was missing is in the log.
  static bool InitHotUpdate();
  // False where there is no entry, or where it failed.
  static bool CallHotUpdateEntry();

  static bool LoadMetadataForAOTAssemblies(const Names& names);
  static bool LoadHotUpdateAssemblies(const Names& names);
  // The content of an asset; empty where there is none.
  static std::string FromUrlGetBytes(const std::string& fileName);

  // A class by its full name; none while nothing that was loaded has it.
  static const host::Type* GetType(std::string_view typeName) { return FindType(typeName); }
  static const host::Type* FindType(std::string_view typeName) { return host::Type::Find(typeName); }
  static host::CodeModule& MainHotFixAssembly();  // throws while it isn't loaded

 private:
  struct Assembly {
    std::string signature;
    std::unique_ptr<host::CodeModule> code;
  };
  static std::unordered_map<std::string, Assembly> assemblies_;
  static std::set<std::string> metadata_;
};

}  // namespace GameHotUpdate
