/*
 * Tests archetype lookup and container passes with small components that write their hook calls
 * into their machine's log. Calls() hands out that log and empties it, so a comparison covers only
 * the hooks run since the last one. The first test follows indexes and their cache, the second a
 * list that changes while a pass walks it.
 */
#include "worldmap/view/components/Archetype.h"

using namespace Velkin::BigSceneFx;

namespace {

struct Machine;
struct Plan : Archetype<Machine> {
  std::unique_ptr<Archetype> Instantiate() const override { return std::make_unique<Plan>(); }
};
struct Machine : ArchetypeComponentContainer<Machine, Plan> {
  explicit Machine(const Plan& plan) : ArchetypeComponentContainer(plan) { plan.InitializeContainer(*this); }
  std::string Calls() { return std::exchange(calls, ""); }
  std::string calls;
};

class Part : public BaseComponent<Machine> {
  DESCRIBE(Part, BaseComponent<Machine>)

 public:
  void Start() override { Note("start"); }
  void Update() override {
    if (then) then();
    Note("update");
  }
  void LateUpdate() override { Note("late"); }
  void OnDestroy() override {
    Note("destroy");
    if (endsItself) Owner()->DelComponent(this);
  }
  void OnDisabled() override { Note("off"); }
  std::function<void()> then;
  bool endsItself = false;

 private:
  void Note(const char* call) { Owner()->calls += GetType().Name() + "." + call + " "; }
};
class A : public Part {
  DESCRIBE(A, Part)
};
class B : public Part {
  DESCRIBE(B, Part)
};
class C : public B {
  DESCRIBE(C, B)
};
class Stranger {
  DESCRIBE(Stranger)
};

TEST(Archetype, FindsByClassAndByBase) {
  Plan plan;
  plan.AppendTypes({&TypeOf<A>()});
  EXPECT_FALSE(plan.HasComponent(TypeOf<B>()));
  // C goes in before the duplicate A throws, and it stays, so the miss cached for B gives way to
  // index 1.
  EXPECT_THROW(plan.AppendTypes({&TypeOf<C>(), &TypeOf<A>()}), std::invalid_argument);
  EXPECT_THROW(plan.AppendTypes({&TypeOf<Stranger>()}), std::invalid_argument);
  EXPECT_EQ(plan.GetComponentIndex(TypeOf<B>()), 1);
  EXPECT_EQ(plan.AppendToNewArchetype({&TypeOf<B>()})->GetComponentIndex(TypeOf<B>()), 2);

  Machine machine(plan);
  EXPECT_EQ(machine.Calls(), "A.start C.start ");
  EXPECT_EQ(Machine(plan).GUID(), machine.GUID() + 1);
  EXPECT_EQ(machine.Add<B>(), machine.GetComponentByIndex(1));
  SingletonArchetypeComponentAccessor<Machine, Plan, C> accessor;
  EXPECT_EQ(accessor.GetComponent(machine), machine.GetArchetypeComponent<C>());

  Ref<B> added = machine.AddNew<B>();
  machine.AddNew<A>();
  EXPECT_EQ(machine.GetComponents<B>().size(), 2u);
  machine.RemoveDynamicComponents();
  EXPECT_EQ(machine.Calls(), "A.destroy B.destroy ");
  EXPECT_TRUE(machine.ComponentCount() == 2 && !added);
}

TEST(ComponentContainer, PassesSurviveWhatComponentsDoToTheList) {
  Plan empty;
  Machine machine(empty);
  A* a = machine.Add<A>();
  machine.Add<B>()->LifeOver(true);
  C* c = machine.Add<C>();
  EXPECT_FALSE(machine.GetArchetypeComponent<A>());
  machine.Update();
  // Taking B out at index 1 steps the pass back to 0 and its end from 3 to 2, so C, moved up to 1,
  // is not skipped.
  EXPECT_EQ(machine.Calls(), "A.update B.update B.destroy C.update ");

  a->then = [&] {
    machine.DelComponent(a);
    machine.AddNew<B>();
  };
  machine.Update();
  // A leaves at index 0, so the end drops from 2 to 1: C moves up and still runs, while the new B
  // waits for the next pass.
  EXPECT_EQ(machine.Calls(), "A.update C.update ");

  machine.EnableComponent<C>(false);
  c->Enable(false);
  machine.LateUpdate();
  c->endsItself = true;
  machine.OnDestroy();
  // Switching C off twice calls its hook once. C takes itself out in OnDestroy, and B, moved up to
  // index 0, still gets its call.
  EXPECT_EQ(machine.Calls(), "C.off B.late C.destroy B.destroy ");
  EXPECT_EQ(machine.ComponentCount(), 0);
}

}  // namespace
