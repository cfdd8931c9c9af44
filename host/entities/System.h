#pragma once
// A system works on a world's entities once a frame. In its .cpp it says where it runs:
//
//   REGISTER_SYSTEM(SCellCulling, .world = "NodeWorld", .after = {"SViewportRefresh"});
//   REGISTER_SYSTEM(SAttachment, .group = "RenderSystemGroup", .before = {"SAttachmentLink"});
//
// Systems and groups are named by their class, without namespace. A mark binds nothing where it names a system that is
// absent, in another group, or not equally `first` or `last`. What the marks leave open goes by name.
#include <string>
#include <string_view>

#include "host/base/Type.h"
#include "host/entities/CommandBuffer.h"
#include "host/entities/EntityManager.h"

namespace host::entities {

class System;
class World;

inline constexpr const char* kDefaultWorld = "Default World";

struct SystemMarks {
  std::string world = kDefaultWorld;
  std::string group = "SimulationSystemGroup";  // or "InitializationSystemGroup", "PresentationSystemGroup", or a registered one
  bool first = false, last = false;
  std::vector<std::string> after, before;
  bool automatic = true;  // else only World::GetOrCreateSystem makes it
};

struct SystemType {
  std::string name;
  System* (*make)();
  SystemMarks marks;

  // A later one of the same name and world (code loaded anew) takes the earlier one's place.
  static const SystemType& Register(SystemType type);
  static std::vector<const SystemType*> All();
};

class System {
 public:
  virtual ~System() = default;

  const std::string& Name() const { return name_; }
  bool Enabled() const { return enabled_; }
  void Enabled(bool enabled) { enabled_ = enabled; }
  World& GetWorld() const { return *world_; }
  EntityManager& Entities() const { return *entities_; }
  // What Chunk::DidChange compares with: all that was written since this system last ran is newer. 0 at first.
  uint32_t LastSystemVersion() const { return lastVersion_; }

  // Runs it, unless it is disabled or asleep. An exception is logged.
  void Update();

 protected:
  // In the order of updating, once all of the world's automatic systems are constructed.
  virtual void OnCreate() {}
  virtual void OnUpdate() {}
  virtual void OnDestroy() {}

  Query GetEntityQuery(const QueryDesc& desc) const { return entities_->CreateEntityQuery(desc); }
  // The same, and the system sleeps while all queries that it got this way are empty.
  Query WakeFor(const QueryDesc& desc) { return wakers_.emplace_back(GetEntityQuery(desc)); }

 private:
  friend class World;
  friend class SystemGroup;

  World* world_ = nullptr;
  EntityManager* entities_ = nullptr;
  std::string name_;
  SystemMarks marks_;
  std::vector<Query> wakers_;
  uint32_t lastVersion_ = 0;
  bool enabled_ = true, created_ = false;
};

class SystemGroup : public System {
 public:
  // In the order of updating.
  const std::vector<System*>& Systems();

 protected:
  void OnUpdate() override;

 private:
  friend class World;
  std::vector<System*> systems_, joining_;
};

// A playback point.
class CommandBufferSystem : public System {
 public:
  // Main thread. It is played back, after those made before it, when this system next runs, and must then be forgotten.
  CommandBuffer& CreateCommandBuffer();

 protected:
  void OnUpdate() override;

 private:
  std::vector<std::unique_ptr<CommandBuffer>> buffers_;
  size_t used_ = 0;
};

// Every world has these.
class InitializationSystemGroup : public SystemGroup {};
class SimulationSystemGroup : public SystemGroup {};
class PresentationSystemGroup : public SystemGroup {};
class BeginInitializationCommands : public CommandBufferSystem {};
class EndInitializationCommands : public CommandBufferSystem {};
class BeginSimulationCommands : public CommandBufferSystem {};
class EndSimulationCommands : public CommandBufferSystem {};
class BeginPresentationCommands : public CommandBufferSystem {};

}  // namespace host::entities

// At namespace scope in a .cpp; the arguments are fields of SystemMarks, in their order.
#define REGISTER_SYSTEM(Class, ...)                                                                                           \
  [[maybe_unused]] static const auto& REGISTER_JOIN(registeredSystem_, __COUNTER__) = ::host::entities::SystemType::Register( \
      {::host::ShortName(typeid(Class)), []() -> ::host::entities::System* { return new Class; }, {__VA_ARGS__}})
