/*
 * Keeps the table of system types, and orders and runs the systems of a group. A group's update
 * first sorts in those that joined, then calls System::Update on its members in turn; that decides
 * whether a system runs and logs what it throws. Command buffer systems in the order play back
 * what was recorded for them.
 */
#include "host/entities/System.h"

#include <algorithm>
#include <map>

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Profiler.h"

namespace host::entities {
namespace {

// Made on first use, because registrations run during static initialisation, whose order across
// source files is not fixed.
std::map<std::pair<std::string, std::string>, SystemType>& Table() {
  static auto* table = new std::map<std::pair<std::string, std::string>, SystemType>;
  return *table;
}

bool Names(const std::vector<std::string>& marks, const std::string& name) { return std::ranges::find(marks, name) != marks.end(); }

}  // namespace

const SystemType& SystemType::Register(SystemType type) {
  // Assigning into the existing map node keeps earlier references and pointers to the entry valid;
  // they see the new type.
  SystemType& entry = Table()[{type.name, type.marks.world}];
  return entry = std::move(type);
}

std::vector<const SystemType*> SystemType::All() {
  std::vector<const SystemType*> all;
  for (const auto& [key, type] : Table()) all.push_back(&type);
  return all;
}

void System::Update() {
  if (!enabled_ || (!wakers_.empty() && std::ranges::all_of(wakers_, &Query::IsEmpty))) return;
  Profiled stretch(typeid(*this));
  uint32_t version = entities_->NextSystemVersion();
  try {
    OnUpdate();
  } catch (...) {
    Console::Write(LogType::Exception, Format("[{0}] {1}", name_, ExceptionText()));
  }
  // Set after OnUpdate, so that during the run DidChange still compares with the previous run.
  lastVersion_ = version;
  entities_->NextSystemVersion();
}

const std::vector<System*>& SystemGroup::Systems() {
  if (joining_.empty()) return systems_;
  // Newcomers are sorted together with the old members, since their marks can change the whole
  // order.
  std::vector<System*> waiting = std::exchange(joining_, {});
  waiting.insert(waiting.end(), systems_.begin(), systems_.end());
  systems_.clear();

  auto rank = [](const System* system) { return system->marks_.first ? 0 : system->marks_.last ? 2 : 1; };
  auto precedes = [&](const System* a, const System* b) {
    if (rank(a) != rank(b)) return rank(a) < rank(b);
    return Names(a->marks_.before, b->name_) || Names(b->marks_.after, a->name_);
  };
  // Among the first a playback point leads, and among the last it ends.
  auto edge = [&](System* system) { return dynamic_cast<CommandBufferSystem*>(system) ? rank(system) : 1; };
  // This is the order where marks are silent. The loop below takes the first system that no
  // waiting one must precede: with A, B, C and A after C, it yields B, C, A.
  std::ranges::sort(waiting, {}, [&](System* system) { return std::tuple(rank(system), edge(system), system->name_); });
  while (!waiting.empty()) {
    auto next = std::ranges::find_if(waiting, [&](const System* system) {
      return std::ranges::none_of(waiting, [&](const System* other) { return other != system && precedes(other, system); });
    });
    // In a circle the first one waiting goes anyway, so the loop ends and no system is lost.
    if (next == waiting.end()) {
      next = waiting.begin();
      Console::Write(LogType::Error, Format("[{0}] order marks go in a circle, at or before {1}", Name(), (*next)->name_));
    }
    systems_.push_back(*next);
    waiting.erase(next);
  }
  return systems_;
}

void SystemGroup::OnUpdate() {
  Systems();
  for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->Update();
}

CommandBuffer& CommandBufferSystem::CreateCommandBuffer() {
  // Buffers are reused after playback. They are held by pointer, so references handed out survive
  // the vector's growth.
  if (used_ == buffers_.size()) buffers_.push_back(std::make_unique<CommandBuffer>());
  return *buffers_[used_++];
}

void CommandBufferSystem::OnUpdate() {
  for (size_t i = 0; i < used_; ++i) buffers_[i]->Playback(Entities());
  used_ = 0;
}

}  // namespace host::entities
