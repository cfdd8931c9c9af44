#include "engine/core/VlkRoot.h"

#include "engine/core/SingleThreadSynchronizationContext.h"
#include "engine/core/testing/IdleApplication.h"

using namespace Velkin;

namespace {

std::string calls;

struct Module : EngineModule {
  DESCRIBE(Module, EngineModule)
 public:
  void OnInitialize() override { calls += "I"; }
  void Update() override {
    calls += "u";
    if (fail) throw std::runtime_error("why");
  }
  void LateUpdate() override { calls += "l"; }
  void FixedUpdate() override { calls += "f"; }
  void OnDestroy() override { calls += "D"; }
  void Ready(bool ready) { initialized = ready; }
  bool fail = false;
};
struct Sound : Module {
  DESCRIBE(Sound, Module)
};
struct IBundles {
  DESCRIBE(IBundles)
 public:
  virtual ~IBundles() = default;
};
struct Bundles : Module, IBundles {
  DESCRIBE(Bundles, Module, IBundles)
};

struct App : IdleApplication {
  void DoLogError(const std::string& format, const Texts&) override { calls += format; }
  void OnEngineReady() override { calls += "R"; }
  void Update() override { calls += "U"; }
  void LateUpdate() override { calls += "L"; }
  void FixedUpdate() override { calls += "F"; }
};

std::string Frame() {
  Vlk::Root()->FixedUpdate();
  Vlk::Root()->Update();
  Vlk::Root()->LateUpdate();
  return std::exchange(calls, "");
}

TEST(VlkRoot, TheApplicationRunsOnceTheEngineIsReady) {
  VlkRoot& root = *Vlk::Root();
  App app;
  root.Start(&app);
  EXPECT_EQ(Frame(), "RUL");  // nothing to wait for

  auto* sound = root.AddComponent<Sound>();
  auto* resources = root.AddComponent<Bundles>();
  EXPECT_EQ(root.GetComponent<Sound>(), sound);
  // No component is of this very class and both derive from it, so the one added first is found.
  EXPECT_EQ(root.GetComponent<Module>(), sound);
  EXPECT_EQ(root.GetComponent<IBundles>(), resources);

  root.Start(&app);
  sound->Ready(true);
  EXPECT_EQ(Frame(), "IIffuull");
  resources->Ready(true);
  // Readiness is noticed in Update, after the fixed pass, so this frame has no F yet.
  EXPECT_EQ(Frame(), "ffuuRUllL");
  // Readiness is asked for only during a start; losing it later doesn't hold the application back.
  sound->Ready(false);
  bool posted = false;
  std::thread([&] { Tasks::SingleThreadSynchronizationContext::Instance().Post([&] { posted = true; }); }).join();
  sound->fail = true;
  // The exception skips the other module's update, the posted task and the application's update,
  // but not the late pass.
  EXPECT_EQ(Frame(), "ffFuVlkRoot Update Error std::runtime_error: whyllL");
  EXPECT_FALSE(posted);
  sound->fail = false;
  EXPECT_EQ(Frame(), "ffFuuUllL");
  EXPECT_TRUE(posted);
  root.OnDestroy();
  EXPECT_EQ(Frame(), "DDffuull");
}

}  // namespace
