/*
 * Checks the life of objects, screens, copies, transforms and routines by running real frames on a
 * clock driven by hand. Probe appends a letter to the shared string for each call it gets, so a
 * test compares the whole order of calls at once. The fixture empties that string before a test
 * and unloads all scenes after it.
 */
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"

using namespace host;

namespace {

std::string calls;

// Its letters read in order of time: "AESUL" is one woken, enabled, started, updated and
// late-updated. "D" and "X" are its disabling and its end, "+" and "-" its screen opening and
// closing.
class Probe : public Component {
  DESCRIBE(Probe, Component)
 public:
  int number = 0;
  Ref<Probe> other;
  std::vector<std::string> words;
  // The values a clone takes over; a field left out here would keep its default in the copy.
  void Fields(FieldList& f) override {
    f("number", number);
    f("other", other);
    f("words", words);
  }
  unsigned Passes() const override { return kUpdate | kLateUpdate; }
  void Awake() override { calls += "A"; }
  void OnEnable() override { calls += "E"; }
  void Start() override { calls += "S"; }
  void Update() override { calls += "U"; }
  void LateUpdate() override { calls += "L"; }
  void OnDisable() override { calls += "D"; }
  void OnDestroy() override { calls += "X"; }
  void OnScreenShown(bool shown) override { calls += shown ? "+" : "-"; }
};

class Objects : public testing::Test {
 protected:
  void SetUp() override {
    Clock::DriveByHand();
    // The unloading after the test before has added letters of its own.
    calls.clear();
  }
  void TearDown() override { Scene::UnloadAll(); }
};

TEST_F(Objects, ComponentsLiveThroughTheirCallsInOrder) {
  auto* object = GameObject::Create("one");
  object->AddComponent<Probe>();
  // Adding a component wakes and enables it at once; Start waits for the next frame.
  EXPECT_EQ(calls, "AE");
  Loop::Run(1);
  EXPECT_EQ(calls, "AESUL");
  object->SetActive(false);
  object->SetActive(true);
  Loop::Run(1);
  // Switching off and on adds "DE" only: Awake and Start come once in a component's life.
  EXPECT_EQ(calls, "AESULDEUL");
  calls.clear();
  Ref<GameObject> ref = object;
  Destroy(object);
  // Destroy waits for the end of the frame, so the object still gets its "UL" before "DX".
  EXPECT_TRUE(ref);
  Loop::Run(1);
  EXPECT_FALSE(ref);
  EXPECT_EQ(calls, "ULDX");
}

// Is heard beyond its screen.
class Voice : public Probe {
  DESCRIBE(Voice, Probe)
 public:
  // Asks for no update passes, so a Voice never adds "U" or "L".
  unsigned Passes() const override { return kOnlyOnShow; }
};

TEST_F(Objects, WhatIsHeardBeyondItsScreenIsOffWhileThatIsClosed) {
  auto* screen = GameObject::Create("screen");
  GameObject* page = GameObject::Create("page", screen->transform());
  screen->AddComponent<Probe>();
  page->AddComponent<Voice>();
  // Empties the string with each check, so every expectation covers only what happened since the
  // last one.
  auto expect = [](const char* expected) { EXPECT_EQ(std::exchange(calls, ""), expected); };
  expect("AEAE");
  // The "-" comes from the Probe on the screen, which stays enabled, the "D" from the Voice on the
  // page. Closing the page as well, and the screen a second time, adds nothing.
  for (GameObject* closed : {screen, page, screen}) closed->TellScreenShown(false);
  expect("-D");
  screen->TellScreenShown(true);
  expect("+");  // the page is a closed screen of its own
  page->TellScreenShown(true);
  expect("E");

  screen->TellScreenShown(false);
  GameObject* copy = GameObject::Instantiate(page, screen->transform());
  copy->AddComponent<Voice>();
  page->SetActive(false);
  page->SetActive(true);
  Loop::Run(1);
  // "-D" is the closing, "AA" the copied and the added Voice, which wake but are not enabled, and
  // "SUL" the first frame of the Probe on the screen. Switching the page off and on adds nothing,
  // as its Voice is off already.
  expect("-DAASUL");
  copy->transform()->Parent(nullptr);
  // Out from under the closed screen, both Voices of the copy come on; moving back turns both off.
  expect("EE");
  copy->transform()->Parent(screen->transform());
  expect("DD");
}

// As a model does that lists itself among what it hides and what it shows.
class Restless : public Component {
  DESCRIBE(Restless, Component)
 public:
  void OnEnable() override { Switch(); }
  // Each SetActive(true) leads to OnEnable and so back here; only a limit within SetActive can end
  // it.
  void Switch() {
    gameObject()->SetActive(false);
    gameObject()->SetActive(true);
  }
};

TEST_F(Objects, OneThatSwitchesItselfWithoutEndIsStopped) {
  LogLines log;
  GameObject::Create("flag")->AddComponent<Restless>()->Switch();
  EXPECT_NE(log.Take().find("\"flag\" shows and hides itself without end"), std::string::npos);
}

TEST_F(Objects, WhatAComponentPutsBelowItsObjectAsItEndsGoesToo) {
  // Static, because a member of a local struct cannot use the test's local variables.
  static Ref<GameObject> made;
  struct Leaver : Probe {
    void OnDestroy() override { made = GameObject::Create("made", transform()); }
  };
  Transform* at = GameObject::Create("leaver")->AddComponent<Leaver>()->transform();
  // The memory stays until RunDestroys, so `at` can still be passed as a parent below, though its
  // object has ended.
  DestroyNow(at->gameObject());
  EXPECT_FALSE(made);
  Transform* late = GameObject::Create("late", at)->transform();
  late->Parent(at);
  EXPECT_EQ(late->Parent(), nullptr) << "nothing comes below what is gone";
}

TEST_F(Objects, WhatAnUpdateMakesIsReadyWhenItsFrameIsDrawn) {
  struct Maker : Probe {
    // Makes its Probe only when the string holds something: the first Update finds "AES", empties
    // it and makes one.
    void Update() override { std::exchange(calls, "").empty() ? void() : void(GameObject::Create("made")->AddComponent<Probe>()); }
  };
  GameObject::Create("maker")->AddComponent<Maker>();
  Loop::Run(1);
  // The new Probe gives "AE" within Update and "S" in the starts after animation. Then both give
  // "L"; the new one gets no Update in this frame.
  EXPECT_EQ(calls, "AESLL");
}

TEST_F(Objects, ClonesPointIntoTheirOwnTree) {
  auto* made = GameObject::CreateTemplate("unit");
  auto* child = GameObject::Create("arm", made->transform());
  auto* a = made->AddComponent<Probe>();
  auto* b = child->AddComponent<Probe>();
  a->number = 7;
  a->other = b;
  a->words = {"x", "y"};
  EXPECT_EQ(calls, "");  // a template never wakes

  auto* clone = GameObject::Instantiate(made);
  auto* copy = clone->GetComponent<Probe>();
  EXPECT_EQ(clone->Name(), "unit(Clone)");
  EXPECT_EQ(copy->number, 7);
  EXPECT_EQ(copy->words, a->words);
  // The reference to the template's arm must lead to the clone's own arm after copying.
  EXPECT_EQ(copy->other.get(), clone->transform()->Find("arm")->GetComponent<Probe>());
  EXPECT_EQ(calls, "AEAE");
  // A template stands in no scene, so the unloading in TearDown would not reach it.
  DestroyNow(made);
}

// Doubles itself, and has a child of its own, while it is awake.
class Changing : public Component {
  DESCRIBE(Changing, Component)
 public:
  Ref<GameObject> made;
  void Fields(FieldList& f) override { f("made", made); }
  // Runs in the copy, too, on values that were already changed in the original. Without OnCopied
  // the scale would go from 1 to 2 in the original and on to 4 in the copy, which would also have
  // two children.
  void Awake() override {
    transform()->LocalScale(transform()->LocalScale() * 2.0f);
    made = GameObject::Create("Made", transform());
  }
  // Called on the original, it takes its changes back in the copy before that wakes: scale 2
  // becomes 1 again and the copied child goes, then the copy's Awake does both anew.
  void OnCopied(const Copies& copies) override {
    copies.Of(transform())->LocalScale(transform()->LocalScale() / 2.0f);
    DestroyNow(copies.Of(made.get()));
  }
};

TEST_F(Objects, ALivingObjectIsCopiedWithoutWhatItsComponentsChanged) {
  auto* original = GameObject::Create("Original");
  auto* child = GameObject::Create("Child", original->transform());
  child->AddComponent<Changing>();
  auto* copy = GameObject::Instantiate(original)->transform()->Find("Child");
  EXPECT_EQ(copy->LocalScale(), Vec3(2));
  ASSERT_EQ(copy->Children().size(), 1u);
  EXPECT_EQ(copy->Children()[0]->gameObject(), copy->GetComponent<Changing>()->made.get());
}

TEST_F(Objects, MovingToAnotherParentKeepsThePlaceInTheWorld) {
  auto* parent = GameObject::Create("parent")->transform();
  parent->LocalPosition({1, 2, 3});
  parent->LocalEulerAngles({0, 90, 0});
  parent->LocalScale({2, 2, 2});
  auto* child = GameObject::Create("child")->transform();
  child->LocalPosition({5, 5, 5});
  child->LocalEulerAngles({10, 20, 30});
  child->Parent(parent);
  EXPECT_LT(glm::distance(child->Position(), Vec3(5, 5, 5)), 1e-4f);
  EXPECT_LT(glm::distance(child->EulerAngles(), Vec3(10, 20, 30)), 1e-2f);
  // The parent is scaled by 2, so the child's local scale must have become 0.5 to keep 1 in the
  // world.
  EXPECT_LT(glm::distance(child->LossyScale(), Vec3(1)), 1e-5f);
  parent->Position({2, 2, 3});
  // The parent moved by 1 along x, and the child goes with it from 5 to 6.
  EXPECT_LT(glm::distance(child->Position(), Vec3(6, 5, 5)), 1e-4f);
  EXPECT_EQ(GameObject::Find("/parent/child"), child->gameObject());
}

TEST_F(Objects, RoutinesWaitAndEndWithTheirObject) {
  auto* owner = GameObject::Create("owner")->AddComponent<Probe>();
  std::string steps;
  auto inner = [](std::string* steps) -> Routine {
    *steps += "i";
    co_await NextFrame();
    *steps += "j";
  };
  // What a coroutine lambda captures stays in the lambda, not in the coroutine's frame, so this
  // must live as long as the routine it starts.
  auto routine = [inner](std::string* steps) -> Routine {
    *steps += "a";
    co_await NextFrame();
    *steps += "b";
    co_await Inner(inner(steps));
    *steps += "c";
    co_await Seconds(1);
    *steps += "d";
    for (;;) co_await NextFrame();
  };
  owner->StartRoutine(routine(&steps));
  // A routine runs up to its first wait within StartRoutine.
  EXPECT_EQ(steps, "a");
  Loop::Run(1);
  // The inner routine begins in the frame that reaches it, so "b" and "i" come together.
  EXPECT_EQ(steps, "abi");
  Loop::Run(1);
  // The outer one goes on in the very frame in which the inner one ends.
  EXPECT_EQ(steps, "abijc");
  // Three frames make 0.9 seconds, short of the 1 waited for; the fourth makes 1.2 and lets "d"
  // through.
  Loop::Run(3, 0.3f);
  EXPECT_EQ(steps, "abijc");
  Loop::Run(1, 0.3f);
  EXPECT_EQ(steps, "abijcd");
  // The routine loops for ever, so only the end of its owner stops it; the last frame runs with
  // the owner gone.
  DestroyNow(owner->gameObject());
  Loop::Run(1);
}

}  // namespace
