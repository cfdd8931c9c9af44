/*
 * Gives widget tests a common stage: SetUp makes the screen and the asset desk, and TearDown takes
 * them down in an order that also checks for assets still held. Tests hang nodes with components
 * on the screen, send touches, and collect what callbacks report in one string.
 */
#pragma once
// What the tests of widgets share: a screen to put them on, a font, and assets that come when the test says so.
#include "host/canvas/Font.h"
#include "host/draw/Sprite.h"
#include "ui/framework/UITest.h"
#include "ui/widgets/loading/AssetDesk.h"

namespace VkGUI {

class WidgetTest : public VlkGame::UITest {
 protected:
  using Externals = AssetDesk::Externals;

  void SetUp() override {
    UITest::SetUp();
    screen = GameObject::Instantiate(Template("Screen", 1));
    assets.emplace();
    Run(0);
  }
  void TearDown() override {
    // The screen goes first, so its widgets can let go of their assets. Requests still open are
    // answered next, and only then is the list of held assets compared; a test that expects
    // leftovers names them in heldForGood.
    host::DestroyNow(screen);
    assets->Answer();
    EXPECT_EQ(assets->Held(), heldForGood);
    assets.reset();
    UITest::TearDown();
    // Assets made by the test go after the widgets that used them.
    for (const auto& asset : made_) host::DestroyNow(asset);
    host::RunDestroys();
  }

  template <class T>
  T* Add(Vec2 size = {100, 100}, GameObject* parent = nullptr) {
    return Node(parent ? parent : screen, "Node", size)->AddComponent<T>();
  }
  template <class T>
  static T* Add(GameObject* parent, const std::string& name, Vec2 size = {100, 100}, Vec2 position = {0, 0}) {
    return Node(parent, name, size, position)->template AddComponent<T>();
  }
  // Goes with the test.
  template <class T, class... Args>
  T* Asset(Args... args) {
    // The list owns the object; the caller gets a plain pointer.
    return static_cast<T*>(made_.emplace_back(new T(args...)).get());
  }
  static host::RectTransform* RectOf(GameObject* node) { return node->transform()->rectTransform(); }
  template <class T>
  static std::shared_ptr<T> Bind(GameObject* node) {
    return VlkGame::GameUIComponent::Make<T>(node, nullptr, nullptr);
  }
  host::Font* AddFont(const std::string& name = "font") {
    return assets->Add(name, host::Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"));
  }

  // In even steps, and lets go at rest.
  void Drag(Vec2 from, Vec2 to, int steps = 4) {
    Touch(host::TouchPhase::Began, from);
    // With 4 steps from 0 to 100 the moves land on 25, 50, 75 and 100.
    for (int i = 1; i <= steps; ++i) Touch(host::TouchPhase::Moved, glm::mix(from, to, float(i) / float(steps)));
    Touch(host::TouchPhase::Ended, to);
  }
  // Empties the record, so each check sees only what came since the last one.
  std::string Heard() { return std::exchange(heard, ""); }

  GameObject* screen = nullptr;
  std::optional<AssetDesk> assets;
  std::string heldForGood, heard;

 private:
  std::vector<Ref<host::Object>> made_;
};

}  // namespace VkGUI
