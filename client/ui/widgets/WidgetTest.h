#pragma once
// What the tests of widgets share: a screen to put them on, a font, and assets that come when the test says so.
#include "host/canvas/Font.h"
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
    host::DestroyNow(screen);
    assets->Answer();
    EXPECT_EQ(assets->Held(), heldForGood);
    assets.reset();
    UITest::TearDown();
  }

  template <class T>
  T* Add(Vec2 size = {100, 100}, GameObject* parent = nullptr) {
    return Node(parent ? parent : screen, "Node", size)->AddComponent<T>();
  }
  template <class T>
  static std::shared_ptr<T> Bind(GameObject* node) {
    return VlkGame::GameUIComponent::Make<T>(node, nullptr, nullptr);
  }
  host::Font* AddFont(const std::string& name = "font") {
    return assets->Add(name, host::Font::Load("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"));
  }

  GameObject* screen = nullptr;
  std::optional<AssetDesk> assets;
  std::string heldForGood;
};

}  // namespace VkGUI
