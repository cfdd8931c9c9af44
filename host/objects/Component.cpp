/*
 * Turns an object's state and a component's own switch into the calls a component receives.
 * Refresh compares what should run with what does, and registers or withdraws the component in
 * Behaviours. OnDestroyed undoes the same steps for good. Routines are handed to Behaviours, with
 * the component as their owner.
 */
#include "host/objects/Component.h"

#include "host/base/Guarded.h"
#include "host/base/Log.h"
#include "host/objects/Behaviours.h"
#include "host/objects/GameObject.h"

namespace host {

Component::~Component() = default;

Transform* Component::transform() const { return owner_ ? owner_->transform() : nullptr; }

const std::string& Component::Name() const { return owner_ ? owner_->Name() : Object::Name(); }
void Component::Name(std::string_view name) {
  if (owner_) owner_->Name(name);
}

void Component::Enabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  Refresh();
}

// Each flag is set before its callback, so a callback that leads back here finds the new state and
// isn't called twice.
void Component::Refresh() {
  bool active = owner_ && owner_->ActiveInHierarchy();
  if (active && !awake_) {
    awake_ = true;
    Guarded([&] { Awake(); });
    active = Alive() && owner_->ActiveInHierarchy();  // Awake may switch itself off
  }
  bool run = active && enabled_ && (owner_->IsOnShow() || !(Passes() & kOnlyOnShow));
  if (run == running_) return;
  running_ = run;
  if (run) {
    Behaviours::Add(this);
    Guarded([&] { OnEnable(); });
  } else {
    Behaviours::Remove(this);
    Guarded([&] { OnDisable(); });
  }
}

void Component::OnDestroyed() {
  StopAllRoutines();
  if (running_) {
    running_ = false;
    Behaviours::Remove(this);
    Guarded([&] { OnDisable(); });
  }
  if (awake_) Guarded([&] { OnDestroy(); });
  // Its object drops it from the list; when the whole object goes, the list goes with it.
  if (owner_) std::erase(owner_->components_, this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
  // The check is on the object, not on Enabled: a disabled component may still start routines.
  if (!owner_ || !owner_->ActiveInHierarchy()) {
    Console::Write(LogType::Error, "Routine couldn't be started because the object \"" + Name() + "\" is inactive");
    return {};
  }
  return Behaviours::Start(this, routine.Release());
}
void Component::StopRoutine(RoutineHandle handle) { Behaviours::Stop(handle); }
void Component::StopAllRoutines() { Behaviours::StopAll(this); }

}  // namespace host
