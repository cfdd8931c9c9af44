#include "diagnostics/tools/GrassDemo.h"
#include "diagnostics/tools/ICMPPacket.h"
#include "diagnostics/tools/ObjectPoolTest.h"
#include "diagnostics/tools/TweenTest.h"
#include "host/base/Clock.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"
#include "util/pools/ObjectPoolManager.h"
#include "util/pools/SimpleObjectPool.h"

using namespace Tuvrak::Tools;
using host::GameObject;
using host::Loop;

namespace {

template <class Kind>
std::shared_ptr<ICMPMessage> With(std::function<void(Kind&)> fill = [](Kind&) {}) {
  auto message = std::make_shared<Kind>();
  fill(*message);
  return message;
}

TEST(ICMPPacket, EveryKindHasItsTypeBodyAndChecksum) {
  const std::tuple<std::shared_ptr<ICMPMessage>, int, Bytes> cases[] = {
      {nullptr, 99, {}},
      {With<ICMPEcho>([](auto& m) {
         m.Identifier = 1;
         m.SequenceNumber = 258;
         m.Data = "abé";
       }),
       8,
       {1, 0, 2, 1, 'a', 'b', '?'}},
      {With<ICMPEchoReply>(), 0, Bytes(4)},
      {With<ICMPDestinationUnreachable>([](auto& m) { m.Data = {9}; }), 3, {0, 0, 0, 0, 9}},
      {With<ICMPSourceQuench>(), 4, Bytes(4)},
      {With<ICMPRedirect>([](auto& m) { m.GatewayInternetAddress = 0x77'FFFFFF01; }), 5, {1, 255, 255, 255}},
      {With<ICMPTimeExceeded>(), 11, Bytes(4)},
      {With<ICMPParameterProblem>([](auto& m) {
         m.Pointer = 5;
         m.Data = {6};
       }),
       12,
       {5, 0, 0, 0, 6}},
      {With<ICMPTimestamp>([](auto& m) { m.ReceiveTimestamp = 7; }), 13, {0, 0, 0, 0, 0, 0, 0, 0, 7, 0, 0, 0, 0, 0, 0, 0}},
      {With<ICMPTimestampReply>(), 14, Bytes(16)},
      {With<ICMPInformationRequest>([](auto& m) { m.SequenceNumber = 2; }), 15, {0, 0, 2, 0}},
      {With<ICMPInformationReply>(), 16, Bytes(4)},
  };
  for (auto& [message, type, body] : cases) {
    Bytes bytes = ICMPPacket{.Type = 99, .Code = 1, .Message = message}.GetBytes();
    EXPECT_EQ(std::tuple(bytes[0], bytes[1], Bytes(bytes.begin() + 4, bytes.end())), std::tuple(type, 1, body));
    int sum = 0;  // as a router adds it up
    for (size_t i = 0; i < bytes.size(); ++i) sum += i % 2 ? bytes[i] : bytes[i] << 8;
    EXPECT_EQ(sum % 0xFFFF, 0) << type;
  }
}

struct Demos : testing::Test {
  Demos() {
    host::Clock::DriveByHand();
    host::Screen::Resize(200, 200);
    host::Input::Reset();
  }
  ~Demos() override {
    host::Scene::UnloadAll();
    host::DestroyNow(bark);
    host::DestroyNow(green);
    host::RunDestroys();
  }

  // It looks down on (100, 100).
  template <class Demo>
  Demo* Start() {
    green->Name("GrassMat_1");
    GameObject* eye = GameObject::Create("eye");
    eye->AddComponent<host::Camera>();
    eye->transform()->Position({100, 150, 100});
    eye->transform()->Rotation(host::FromEuler({90, 0, 0}));
    return eye->AddComponent<Demo>();
  }
  static host::Renderer* Plant(const char* name, host::Material* material, float x) {
    auto* renderer = GameObject::Create(name)->AddComponent<host::MeshRenderer>();
    renderer->SharedMaterial(material);
    renderer->transform()->Position({x, 105, 100});
    return renderer;
  }
  static void Seconds(float seconds) { Loop::Run(int(seconds * 4), 0.25f); }
  static void Click() {
    host::Input::SendMouseMove({100, 100});
    host::Input::SendMouseButton(1, true);
    host::Input::SendMouseButton(1, false);
    Seconds(0.5f);
  }

  host::Material *bark = new host::Material, *green = new host::Material;
};

TEST_F(Demos, TreesFallAndGrassBurnsUntilBothComeBack) {
  auto *tree = Plant("leaf", bark, 99.5f), *farTree = Plant("oak_imposter", bark, 101.5f), *grass = Plant("patch", green, 103);
  Start<GrassDemoScript::TestClick>()->TreeAnimTime = 2;
  for (int round = 0; round < 2; ++round) {
    Click();
    EXPECT_TRUE(tree->Material()->IsKeywordEnabled("TREE_FALL") && farTree->SharedMaterial() == bark);
    EXPECT_EQ(tree->Material()->GetFloat("_FallPercent"), 0.25f);
    host::Material* copy = grass->SharedMaterial();
    EXPECT_TRUE(copy->IsKeywordEnabled("_BURN_EFFECT") && !green->IsKeywordEnabled("_BURN_EFFECT"));
    EXPECT_LT(glm::distance(copy->GetVector("_BurnParams"), host::Vec4(100, 100, 1, 0.5f)), 0.01f);
    Click();
    Seconds(1);
    EXPECT_TRUE(tree->Material()->IsKeywordEnabled("TREE_RECOVER") && tree->Material()->GetFloat("_RecoverPercent") == 0);
    Seconds(3);
    ASSERT_EQ(grass->SharedMaterial(), copy);
    EXPECT_TRUE(copy->GetFloat("_HidePercent") == 1 && !copy->IsKeywordEnabled("_BURN_EFFECT"));
    EXPECT_TRUE(tree->Material()->IsKeywordEnabled("TREE_RECOVER") && !tree->Material()->IsKeywordEnabled("TREE_FALL"));
    Seconds(9);
    EXPECT_TRUE(grass->SharedMaterial() == green && !tree->Material()->IsKeywordEnabled("TREE_RECOVER"));
  }
}

TEST_F(Demos, BlownGrassStaysSoAndKeysMoveTheCamera) {
  auto *grass = Plant("patch", green, 102.5f), *farGrass = Plant("patch", green, 103);
  auto* demo = Start<GrassDemoScript::TestBlowed>();
  Click();
  host::Input::SendKey(host::Key::W, true);
  Seconds(2);
  EXPECT_TRUE(grass->SharedMaterial()->IsKeywordEnabled("_BLOW_EFFECT") && farGrass->SharedMaterial() == green);
  EXPECT_LT(glm::distance(grass->SharedMaterial()->GetVector("_BlowParams"), host::Vec4(100, 100, 3.5f, 1)), 0.01f);
  EXPECT_EQ(demo->transform()->Position(), host::Vec3(100, 150, 102));
}

TEST_F(Demos, TweensOfOneStylePlayAgainAndEffectsRestart) {
  struct Tween : VkGUI::UITweener {
    void OnUpdate(float, bool) override {}
  };
  struct Effect : host::Component {
    void OnEnable() override {
      ++starts;
      if (others) others->assign(9, nullptr);
    }
    int starts = 0;
    std::vector<Ref<GameObject>>* others = nullptr;
  };
  auto* test = GameObject::Create("test")->AddComponent<TweenTest>();
  auto add = [&] { return GameObject::Create("tween", test->transform())->AddComponent<Tween>(); };
  Tween *gone = add(), *same = add(), *other = add();
  other->style = Tween::Style::OnHide;
  auto* effect = GameObject::Create("effect")->AddComponent<Effect>();
  test->EffectObjs = {nullptr, effect->gameObject()};
  Seconds(2);
  host::DestroyNow(gone);
  effect->others = &test->EffectObjs;
  test->playTweens();  // the first step is taken at once
  EXPECT_EQ(std::tuple(same->tweenFactor(), other->tweenFactor(), effect->starts), std::tuple(0.25f, 1, 2));
}

TEST_F(Demos, PoolsGetBackAllThatTheyLent) {
  using Element = Utils::ObjectPoolTest::Element;
  auto lent = [] {
    std::array<Utils::ObjectPoolStatus, 3> status;
    Utils::ObjectPoolManager::GetPool(TypeOf<Element>(), true)->GetStatus(status[0], false);
    Utils::ObjectPool<Element>::Inst().GetStatus(status[1], false);
    Utils::SimpleObjectPool<Element>::Inst().GetStatus(status[2], false);
    return std::array{status[0].mCSubR, status[1].mCSubR, status[2].mCSubR};
  };
  auto* test = GameObject::Create("pools")->AddComponent<Utils::ObjectPoolTest>();
  Seconds(30);
  EXPECT_THAT(lent(), testing::Each(testing::AllOf(testing::Ge(4), testing::Le(21))));  // 1 to 5 seconds each
  test->Enabled(false);
  Utils::ObjectPoolExample::Example();
  EXPECT_THAT(lent(), testing::Each(0));
}

}  // namespace
