/*
 * Drives the game's modules through start, update, late update, fixed update and disposal. mods_
 * holds them all, updateMods_ those that take part in the passes. While Update or LateUpdate runs,
 * isUpdating_ sends additions and removals to queues, which ApplyChanges works off at the end.
 * LateUpdate relies on the flag that Update left on each module, so it belongs after it.
 */
#include "engine/core/ModuleMgr.h"

#include <algorithm>

#include "engine/core/D.h"
#include "engine/core/FixedListModuleProfiler.h"
#include "host/base/Clock.h"
#include "host/base/Guarded.h"
#include "host/base/Profiler.h"
#include "host/base/Type.h"

namespace VlkGame {
namespace {

bool RemoveFirst(std::vector<IModule*>& list, IModule* mod) {
  auto found = std::ranges::find(list, mod);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace

ModuleMgr::ModuleMgr() = default;
// Defined here because unique_ptr needs the complete profiler type, which the header only
// declares.
ModuleMgr::~ModuleMgr() = default;

ModuleMgr& ModuleMgr::Inst() {
  static auto* inst = new ModuleMgr;
  return *inst;
}

void ModuleMgr::AddModule(IModule* mod) {
  if (isUpdating_) return adding_.push_back(mod);
  mods_.push_back(mod);
  // Without this a module added at the end of Update could get a LateUpdate before its first
  // Update.
  mod->CurrentFrameUpdated(false);
  if (mod->NeedUpdate()) updateMods_.push_back(mod);
}

void ModuleMgr::RemoveModule(IModule* mod) {
  if (isUpdating_) return deling_.push_back(mod);
  // A module that isn't in the list is not disposed, so a second removal does nothing.
  if (!RemoveFirst(mods_, mod)) return;
  RemoveFirst(updateMods_, mod);
  mod->Dispose();
}

void ModuleMgr::Start() {
  for (size_t i = 0; i < mods_.size();) {
    IModule* mod = mods_[i];
    try {
      mod->Start();
    } catch (...) {
      D::Error("[ModuleMgr.Start] {0} start error: {1}", host::ShortName(typeid(*mod)), host::ExceptionText());
    }
    // If the module at 0 removed itself, the next one is at 0 now, and moving on would skip it.
    if (IsAt(i, mod)) ++i;
  }
}

void ModuleMgr::Update() {
  BeginPass();
  double now = host::Clock::RealTime();
  // A module may dispose the manager from its Update, which empties the list; the second bound
  // ends the walk then.
  for (size_t i = 0, count = updateMods_.size(); i < count && i < updateMods_.size(); ++i) {
    IModule* mod = updateMods_[i];
    bool due = mod->Enable() && now - mod->LastUpdateTime() >= mod->UpdateInterval();
    if (profiler_) profiler_->SetEnable(int(i), mod->Enable());
    if (due) {
      host::Profiled stretch(typeid(*mod));
      bool timed = EnableProfiler();
      if (timed) profiler_->BeginUpdate(int(i));
      mod->Update();
      // The profiler may have been switched off during the update, so it is checked again. `timed`
      // keeps one that was switched on meanwhile from getting an End without a Begin.
      if (timed && profiler_) profiler_->EndUpdate(int(i));
      mod->LastUpdateTime(host::Clock::Coarse(now));
    }
    mod->CurrentFrameUpdated(due);
  }
  ApplyChanges();
}

void ModuleMgr::LateUpdate() {
  BeginPass();
  for (size_t i = 0, count = updateMods_.size(); i < count && i < updateMods_.size(); ++i) {
    IModule* mod = updateMods_[i];
    if (!mod->Enable() || !mod->CurrentFrameUpdated()) continue;
    host::Profiled stretch(typeid(*mod));
    bool timed = EnableProfiler();
    if (timed) profiler_->BeginLateUpdate(int(i));
    mod->LateUpdate();
    if (timed && profiler_) profiler_->EndLateUpdate(int(i));
  }
  ApplyChanges();
}

void ModuleMgr::FixedUpdate() {
  // This isn't marked as a pass, so an added module joins the list at once; `count` leaves it out
  // of this round.
  for (size_t i = 0, count = updateMods_.size(); i < count && i < updateMods_.size(); ++i)
    if (updateMods_[i]->Enable() && updateMods_[i]->EnableFixedUpdated()) updateMods_[i]->FixedUpdate();
}

void ModuleMgr::BeginPass() {
  isUpdating_ = true;
  // The profiler goes by index, so a different number of modules starts its statistics anew.
  if (profiler_ && profiler_->Count() != int(updateMods_.size())) InitProfiler();
}

void ModuleMgr::ApplyChanges() {
  isUpdating_ = false;
  // What a module asks for while it is disposed here counts at once.
  for (IModule* mod : std::exchange(adding_, {})) AddModule(mod);
  // Removals come after additions, so a module that was added and removed in the same pass is
  // found and disposed. Each is guarded, so that one that throws doesn't hold up the rest.
  for (IModule* mod : std::exchange(deling_, {})) host::Guarded([&] { RemoveModule(mod); });
}

void ModuleMgr::Dispose() {
  for (size_t i = 0; i < mods_.size();) {
    IModule* mod = mods_[i];
    try {
      mod->Dispose();
    } catch (...) {
      D::Error(host::ExceptionText());
    }
    if (IsAt(i, mod)) ++i;
  }
  mods_.clear();
  updateMods_.clear();
  adding_.clear();
  deling_.clear();
  EnableProfiler(false);
}

bool ModuleMgr::Contains(const std::type_info& type) const {
  return std::ranges::any_of(mods_, [&](IModule* mod) { return typeid(*mod) == type; });
}

void ModuleMgr::EnableProfiler(bool enable) {
  // Switching on what is on already keeps the statistics gathered so far.
  if (enable == EnableProfiler()) return;
  profiler_.reset();
  if (!enable) return;
  profiler_ = std::make_unique<Velkin::Profiler::FixedListModuleProfiler>();
  InitProfiler();
}

void ModuleMgr::InitProfiler() {
  std::vector<std::string> names;
  for (IModule* mod : updateMods_) names.push_back(mod->Name());
  profiler_->InitModules({updateMods_.begin(), updateMods_.end()}, names);
}

}  // namespace VlkGame
