/*
 * Tests how counts combine in the badge tree, who hears of a change and in what order, and what
 * the widgets then show. The fixture has a RedDotManager of its own and writes what it hears into
 * one string, so order and repeats are checked along with the values. The widget test goes through
 * RedDotManager::Inst() instead, where the badges listen.
 */
#include "engine/core/ClearMode.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/badges/RedDotManager.h"
#include "ui/widgets/badges/UIRedDot.h"

using namespace SlgGame;

namespace {

class RedDots : public VkGUI::WidgetTest {
 protected:
  void Hear(const std::string& path, int64_t id = -1) {
    // With `this` as the listening object, one StopListen(this) takes all of them out. A "#" marks
    // what was heard about a single id.
    tree.Listen(this, [=, this](int64_t count) { heard += Format("{0}{1}={2} ", path, id > 0 ? "#" : "", count); }, path, id);
  }
  std::string Heard() { return std::exchange(heard, ""); }
  RedDotManager tree;
  std::string heard;
};

TEST_F(RedDots, CountsCombine) {
  // In the fifth row two ids and a direct 4 make 6, and the child's -1 is hidden.
  for (auto [first, second, ids, direct, expected] : {std::tuple(3, -1, 0, 0, 3),
                                                      {-1, 3, 0, 0, 3},
                                                      {-1, -1, 0, 0, -2},
                                                      {0, 0, 1, -1, 1},
                                                      {0, -1, 2, 4, 6},
                                                      {-1, 0, 0, -1, -2},
                                                      {INT32_MAX, 5, 0, 0, INT32_MAX}}) {
    RedDotCategory& parent = tree.Category("P");
    // The tree lives through the whole loop, so the ids and counts of the row before must go.
    parent.Reset();
    if (direct) parent.SetCount(direct);
    tree.Category("P:a").SetCount(first);
    // The doubled ':' must still bring the count up to P.
    tree.Category("P::b").SetCount(second);
    // Begins at 0, which Set ignores, so exactly `ids` of them are marked.
    for (int id = 0; id <= ids; ++id) parent.Set(id);
    EXPECT_EQ(parent.GetCount(), expected);
  }
}

TEST_F(RedDots, ChangesAreToldUpward) {
  Hear("A");
  Hear("A:b");
  Hear("A:b", 7);
  EXPECT_EQ(Heard(), "A=0 A:b=0 A:b#=0 ");
  RedDotCategory &top = tree.Category("A"), &leaf = tree.Category("A:b");
  leaf.Set(7);
  leaf.Set(7);
  EXPECT_EQ(Heard(), "A:b#=1 A:b=1 A=1 ");
  top.SetCount(2);
  top.SetCount(2);
  top.Set(1);
  // The child's 1 and the direct 2 make 3, and the marked id makes 4. The repeated SetCount is
  // silent.
  EXPECT_EQ(Heard(), "A=3 A=4 ");
  leaf.Reset(7);
  leaf.Reset(7);
  EXPECT_EQ(Heard(), "A:b#=0 A:b=0 A=3 ");

  leaf.Set(7);
  Heard();
  tree.Clear(ClearMode::ForReconnect);
  EXPECT_EQ(tree.GetListenCount("A:b", 7), 1);
  tree.Clear(ClearMode::ForLogin);
  // A is told twice, once through the reset of its child and once by its own.
  EXPECT_EQ(Heard(), "A:b#=0 A:b=0 A=0 A=0 ");
  tree.StopListen(this);
  leaf.Set(7);
  EXPECT_EQ(Heard(), "");
}

TEST_F(RedDots, WhatIsReadAtOnceIsNewToNobody) {
  int reader = 0;
  tree.Listen(
      &reader,
      [this](int64_t count) {
        if (count > 0) tree.Category("A").Reset();
      },
      "A", -1);
  Hear("A");
  Heard();
  tree.Category("A").SetCount(3);
  // The reader resets A while 3 is being told. Both hear of the 0 first; the 3 that then reaches
  // the second listener no longer matches the count and is dropped.
  EXPECT_EQ(Heard(), "A=0 ");
}

TEST_F(RedDots, ACapLeavesNothingBehind) {
  RedDotCategory& node = tree.Category("A:b");
  for (int id = 1; id <= 7; ++id) node.Set(id);
  Hear("A");
  node.SetMaxCount(5);
  EXPECT_EQ(Heard(), "A=7 A=5 ");
  // The cap limits the count, not the ids: all seven are still marked and have to be taken out.
  for (int id = 1; id <= 7; ++id) node.Reset(id);
  EXPECT_EQ(node.GetCount(), 0);
  node.SetCount(4);
  node.SetMaxCount(2);
  node.SetMaxCount(9);
  EXPECT_EQ(node.GetCount(), 2);
}

TEST_F(RedDots, BadgesShowADotANumberOrASymbol) {
  GameObject *node = Panel(screen, "Badge"), *plain = Node(screen, "Plain");
  for (const char* name : {"RedDotCount", "RedDotMore", "RedDotSymbol"}) Node(node, name)->AddComponent<host::Text>();
  auto badge = Bind<UIRedDot>(node);
  auto simple = Bind<UISimapleRedDot>(plain);
  auto shown = [&] {
    std::string all = std::string(plain->ActiveSelf() ? "simple " : "") + (node->ActiveSelf() ? "dot" : "");
    for (auto* text : node->GetComponentsInChildren<host::Text>()) all += " " + text->text();
    return all;
  };
  int told = 0;
  badge->Listen("Badge", -1, {screen, [&](int32_t count) { told = count; }});
  simple->Listen("Badge");
  RedDotCategory& category = RedDotManager::Inst().Category("Badge");
  // A count of -1 lights the badge without a text and leaves the simple dot off. 99 is still
  // written out, 100 becomes "...".
  for (auto [count, expected] : {std::pair(-1, "dot"), {100, "simple dot ..."}, {0, ""}, {99, "simple dot 99"}}) {
    category.SetCount(count);
    EXPECT_EQ(shown(), expected);
    // The callback gets the plain count, also where the badge shows "..." or no number.
    EXPECT_EQ(told, count);
  }
  badge->SetSymbolShow("!");
  EXPECT_EQ(shown(), "simple dot !");
  badge->SetCurrentShowCount(true);
  EXPECT_EQ(shown(), "simple dot 99");
  badge->SetPause(true);
  // Changes while the badge is paused, which must show 5 afterwards and not the 99 from before.
  category.SetCount(5);
  simple->PauseHide();
  EXPECT_EQ(shown(), "");
  badge->SetPause(false);
  simple->Continue();
  EXPECT_EQ(shown(), "simple dot 5");
  badge->Listen("Other");
  simple->Listen("Other");
  category.SetCount(7);
  EXPECT_EQ(shown(), "") << "in a row that shows another entry now";
  auto showOther = [&](int64_t count) {
    if (count == 3) badge->Listen("Other");
  };
  // Registered before the badge listens again, so it moves the badge to "Other" while the 3 is
  // still on its way to it.
  RedDotManager::Inst().Listen(this, showOther, "Badge", -1);
  badge->Listen("Badge");
  category.SetCount(3);
  EXPECT_EQ(shown(), "") << "also where the same change has told its list to show others";
  RedDotManager::Inst().StopListen(this);
  category.SetCount(7);
  badge->Listen("Badge");
  simple->Listen("Badge");
  badge->Dispose(false);
  simple->StopListen();
  // Neither widget listens any more, so both keep the 7 they showed last.
  category.Reset();
  EXPECT_EQ(shown(), "simple dot 7");
}

}  // namespace
