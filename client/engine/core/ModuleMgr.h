#pragma once
#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/core/VlkModule.h"

namespace Velkin::Profiler {
class FixedListModuleProfiler;
}

namespace VlkGame {

// Runs the game's modules, in the order in which they were added. It doesn't own them.
class ModuleMgr {
 public:
  static ModuleMgr& Inst();

  // During an update or late update both take effect after it. A module that is added after Start is started by
  // whoever adds it; one that is removed is disposed. An added twin runs twice.
  void AddModule(IModule* mod);
  void RemoveModule(IModule* mod);

  // A module that throws here is logged, and the others go on.
  void Start();
  void Dispose();  // and forgets them all

  // A module that throws ends the pass; the caller logs it. So does one that disposes the manager.
  void Update();
  void LateUpdate();
  void FixedUpdate();  // no module may be removed meanwhile

  // Modules can't be switched by name: changes nothing.
  bool SetModuleEnable(std::string_view /*moduleFullName*/, bool /*enable*/) { return false; }

  const std::vector<IModule*>& AllMods() const { return mods_; }
  const std::vector<IModule*>& AllModules() const { return mods_; }
  // For walks in which a module may remove itself: then the next one has taken its place.
  bool IsAt(size_t place, const IModule* mod) const { return place < mods_.size() && mods_[place] == mod; }
  const std::vector<IModule*>& AllNeedUpdateModules() const { return updateMods_; }
  // Exactly this class, not one derived from it.
  template <class T>
  bool Contains() const {
    return Contains(typeid(T));
  }
  bool Contains(const std::type_info& type) const;

  // Measures what each module costs; the profiler is there while it is on.
  bool EnableProfiler() const { return profiler_ != nullptr; }
  void EnableProfiler(bool enable);
  Velkin::Profiler::FixedListModuleProfiler* Profiler() const { return profiler_.get(); }

 private:
  ModuleMgr();
  ~ModuleMgr();
  void BeginPass();
  void ApplyChanges();
  void InitProfiler();

  bool isUpdating_ = false;
  std::vector<IModule*> mods_, updateMods_;
  std::vector<IModule*> adding_, deling_;
  std::unique_ptr<Velkin::Profiler::FixedListModuleProfiler> profiler_;
};

}  // namespace VlkGame
