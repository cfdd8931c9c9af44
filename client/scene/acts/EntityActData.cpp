/*
 * Maps an act and its steps to the fields of their asset and numbers the steps. What changes while
 * an act plays is kept in the run, under the step, so the steps themselves stay constant and one
 * act can serve several runs.
 */
#include "scene/acts/EntityActData.h"

#include "host/objects/Fields.h"
#include "scene/acts/EntityActInstance.h"

namespace Velkin::Entities::Act {

REGISTER(EntityActData);

void EntityActComponent::Fields(host::FieldList& f) {
  f("triggerTime", triggerTime);
  f("index", index);
  f("ignoreMask", ignoreMask);
}

// Adds first, then compares: with 0.125 a frame and a limit of 0.2, the second call ends the step
// at 0.25. A limit of 0 or less never ends it.
bool EntityActComponent::Age(Run& run, float& time, float maxTime) const {
  time += run.DeltaTime();
  if (maxTime <= 0 || time <= maxTime) return false;
  End(run);
  return true;
}

void EntityActComponent::End(Run& run) const { EntityActComponentExtensions::SetLifeOver(*this, run, true); }
bool EntityActComponent::HasTriggered(const Run& run) const { return EntityActComponentExtensions::GetHasTriggered(*this, run); }
ActStepState* EntityActComponent::UserData(Run& run) const { return EntityActComponentExtensions::GetUserData(*this, run); }

void EntityActComponent::UserData(Run& run, std::unique_ptr<ActStepState> state) const {
  EntityActComponentExtensions::SetUserData(*this, run, std::move(state));
}

void EntityActData::Fields(host::FieldList& f) {
  f("mLifeTime", mLifeTime);
  f("components", components);
}

// Gaps count too, so a step's number is its place in `components`: with a null between them, two
// steps get 0 and 2.
std::string EntityActData::Loaded() {
  for (size_t i = 0; i < components.size(); ++i)
    if (components[i]) components[i]->Index(int(i));
  return {};
}

}  // namespace Velkin::Entities::Act
