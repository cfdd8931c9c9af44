/*
 * Builds a world's systems, sorts them into groups and drives them, by hand or from the frame
 * loop. The constructor makes all systems first, then places each in its group, and only then
 * calls OnCreate from the three root groups downwards. Later additions take the same steps one
 * system at a time. Worlds that joined the loop share one list, which the loop's hooks walk at
 * each stage of the frame.
 */
#include "host/entities/World.h"

#include <algorithm>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Numbers.h"
#include "host/objects/Loop.h"

namespace host::entities {
namespace {

World* defaultWorld = nullptr;

// A world that goes leaves a gap, since it may go while the list is walked.
std::vector<World*>& Running() {
  static auto* worlds = new std::vector<World*>;
  return *worlds;
}

template <class F>
void EachRunning(F step) {
  // Size and slot are read anew each time, since a step may add a world or empty a slot.
  for (size_t i = 0; i < Running().size(); ++i)
    if (World* world = Running()[i]) step(*world);
}

void Guarded(const System& system, FunctionRef<void()> step) {
  try {
    step();
  } catch (...) {
    Console::Write(LogType::Exception, Format("[{0}] {1}", system.Name(), ExceptionText()));
  }
}

}  // namespace

World::World(std::string name) : name_(std::move(name)) {
  if (name_ == kDefaultWorld) {
    if (defaultWorld) throw std::logic_error("There is a default world already");
    defaultWorld = this;
  }
  // The name comes from the static type of the pointer, so each call must pass the concrete class.
  auto own = [this]<class T>(T* system, SystemMarks marks) {
    return &Construct(ShortName(typeid(T)), std::unique_ptr<System>(system), std::move(marks));
  };
  initialization_ = own(new InitializationSystemGroup, {.group = ""});
  simulation_ = own(new SimulationSystemGroup, {.group = ""});
  presentation_ = own(new PresentationSystemGroup, {.group = ""});
  own(new BeginInitializationCommands, {.group = initialization_->Name(), .first = true});
  own(new EndInitializationCommands, {.group = initialization_->Name(), .last = true});
  own(new BeginSimulationCommands, {.first = true});
  own(new EndSimulationCommands, {.last = true});
  own(new BeginPresentationCommands, {.group = presentation_->Name(), .first = true});
  for (const SystemType* type : SystemType::All())
    if (type->marks.world == name_ && type->marks.automatic)
      Construct(type->name, std::unique_ptr<System>(type->make()), type->marks);

  // All systems exist by now, so a group is found even if it was registered after its members.
  // Place may still append a missing group, which is placed on its own way in; the fixed count
  // keeps it from being placed twice.
  for (size_t i = 0, count = systems_.size(); i < count; ++i) Place(*systems_[i]);
  for (System* root : {initialization_, simulation_, presentation_}) Create(*root);
}

World::~World() {
  std::ranges::replace(Running(), this, nullptr);
  // The last created goes first, while the entities and the other systems are still there.
  for (size_t i = created_.size(); i-- > 0;) Guarded(*created_[i], [&] { created_[i]->OnDestroy(); });
  if (defaultWorld == this) defaultWorld = nullptr;
}

World* World::Default() { return defaultWorld; }

System& World::Construct(std::string name, std::unique_ptr<System> system, SystemMarks marks) {
  system->world_ = this;
  system->entities_ = &entities_;
  system->name_ = std::move(name);
  system->marks_ = std::move(marks);
  return *systems_.emplace_back(std::move(system));
}

void World::Place(System& system) {
  const std::string& name = system.marks_.group;
  if (name.empty()) return;
  // Find comes first because GetOrCreateSystem would run OnCreate of an existing group at once,
  // while the constructor is still placing others. A name that belongs to a system which is no
  // group throws std::bad_cast.
  System* group = Find(name);
  dynamic_cast<SystemGroup&>(group ? *group : GetOrCreateSystem(name)).joining_.push_back(&system);
}

void World::Create(System& system) {
  // The mark is set before OnCreate, so systems that ask for each other there do not recurse
  // without end.
  if (std::exchange(system.created_, true)) return;
  Guarded(system, [&] {
    // One that is only half set up must not run.
    try {
      system.OnCreate();
    } catch (...) {
      system.enabled_ = false;
      throw;
    }
  });
  // Added after OnCreate, so whatever a system asked for in there stands before it and is
  // destroyed after it. One whose OnCreate failed is listed too and still gets its OnDestroy.
  created_.push_back(&system);
  if (auto* group = dynamic_cast<SystemGroup*>(&system))
    for (System* member : std::vector(group->Systems())) Create(*member);
}

System* World::Find(std::string_view name) const {
  auto found = std::ranges::find(systems_, name, &System::name_);
  return found == systems_.end() ? nullptr : found->get();
}

System* World::GetExistingSystem(std::string_view name) {
  System* system = Find(name);
  if (system) Create(*system);
  return system;
}

System& World::GetOrCreateSystem(std::string_view name) {
  if (System* system = GetExistingSystem(name)) return *system;
  const SystemType* found = nullptr;
  // The first type of that name will do, unless a later one names this world.
  for (const SystemType* type : SystemType::All())
    if (type->name == name && (!found || type->marks.world == name_)) found = type;
  if (!found) throw std::logic_error(Format("No system {0} is registered", name));
  return AddSystem(found->name, std::unique_ptr<System>(found->make()), found->marks);
}

System& World::AddSystem(std::string name, std::unique_ptr<System> made, SystemMarks marks) {
  System& system = Construct(std::move(name), std::move(made), std::move(marks));
  Place(system);
  Create(system);
  return system;
}

void World::Initialize() {
  delta_ = Clock::DeltaTime();
  // The first frame only sets the mark: with steps of 0.25 the time reads 0, then 0.25, then 0.5.
  if (std::exchange(started_, true)) elapsed_ += delta_;
  initialization_->Update();
}

void World::Update() {
  Initialize();
  simulation_->Update();
  presentation_->Update();
}

uint32_t World::RandomSeed() const {
  // A time of 0.25 gives 250. At time 0 the frame count steps in, and 1 if that is 0 as well,
  // because Xorshift never leaves 0.
  auto seed = uint32_t(Truncate<int64_t>(elapsed_ * 1000));
  if (seed == 0) seed = uint32_t(Clock::FrameCount());
  return seed ? seed : 1;
}

// A world that joins in the middle of a frame starts with the next.
void World::HookIntoLoop() {
  static auto present = [](Presents now) {
    EachRunning([&](World& world) {
      if (world.inFrame_ && world.presents_ == now) world.presentation_->Update();
    });
  };
  Loop::Early() += [] {
    // Gaps are closed here, before the walk, because erasing shifts the slots of the worlds behind
    // them.
    std::erase(Running(), nullptr);
    EachRunning([](World& world) {
      world.inFrame_ = true;
      world.Initialize();
    });
  };
  Loop::AfterUpdate() += [] {
    EachRunning([](World& world) {
      if (world.inFrame_) world.simulation_->Update();
    });
    present(Presents::BeforeLateUpdate);
  };
  Loop::BeforeDraw() += [] { present(Presents::AfterLateUpdate); };
}

void World::JoinLoop(Presents presents) {
  // The static runs the hooking once, with the first world that joins. Joining again only changes
  // when that world presents.
  [[maybe_unused]] static bool hooked = (HookIntoLoop(), true);
  presents_ = presents;
  if (std::ranges::find(Running(), this) == Running().end()) Running().push_back(this);
}

}  // namespace host::entities
