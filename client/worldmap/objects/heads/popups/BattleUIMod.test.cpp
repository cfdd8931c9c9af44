/*
 * Checks how battle numbers are written, timed, refused and placed. The helpers are tested on
 * plain strings; the rest runs on a fixture that feeds small config tables and templates to the
 * module, pops numbers up, lets time pass and reads the widgets. Expected places and times follow
 * from the constants of the code under test, so a change there must be carried over here.
 */
#include "worldmap/objects/heads/popups/BattleUIMod.h"

#include "engine/core/ClearMode.h"
#include "facade/Battle.h"
#include "host/base/Format.h"
#include "ui/widgets/text/AdvancedText.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/MapUIProxyShared.h"
#include "worldmap/objects/heads/popups/BattleHelpUtils.h"
#include "worldmap/objects/heads/popups/BattleUIParam.h"
#include "worldmap/objects/heads/popups/HeroBattleNumbers.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {
namespace {

using enum EHeadUIType;

TEST(BattleHelpUtils, Numbers) {
  using U = BattleHelpUtils;
  // Needed before the last case: it maps ',' to '.', which turns "1,234" into ":r1:r.:r2:r3:r4".
  U::InitConfig();
  const std::pair<std::string, const char*> cases[] = {{U::ParseNumViewToAdText(999, 1000), "999"},
                                                       {U::ParseNumViewToAdText(1000, 1000), "1.0k"},
                                                       {U::ParseNumViewToAdText(1999, 1000), "1.9k"},
                                                       {U::ParseNumViewToAdText(2'500'000, 1000), "2.5m"},
                                                       {U::ParseNumViewToAdText(1e15, 1000), "1000.0t"},
                                                       {U::ParseNumViewToAdText(5000, 10'000), "5000"},
                                                       {U::FromatAdvTextString(U::ParseNumView(1234), ":r"), ":r1:r.:r2:r3:r4"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

// The two tables supply the offset of 50 that the hero hits are placed with and the text around
// the pincer number.
struct Numbers : HeadsTest {
  Numbers()
      : HeadsTest(R"({"Battle_GameParams": [{"id": 1, "key": "BattleDamgeNormal_XOffset", "value": "50"}],
                            "Lang_English": [{"id": "battle_pinch", "English": "Pincer {0}"}]})") {}
  Widget Pop(EHeadUIType type, std::any param = {}) {
    // Empties the list, so the entry at 0 below is the one just queued. The widget before it is
    // given back and can be used again.
    numbers.HideAllUI();
    numbers.PopUp3DHead(eUI3DType::Dynamic, type, kStart, "120", 0, 0, 0, param);
    Frames();
    Arrive();
    return numbers.UIList.at(0)->UI;
  }
  // Registers a template with an AdvancedText on `outer`, or on its child `inner` where one is
  // named, to match the path that the class binds.
  void Glyphs(const std::string& name, const char* outer, const char* inner = nullptr) {
    templates[name] = [=](GameObject& root) {
      auto* node = GameObject::CreateWith<host::RectTransform>(outer, root.transform());
      (inner ? GameObject::CreateWith<host::RectTransform>(inner, node->transform()) : node)->AddComponent<VkGUI::AdvancedText>();
    };
  }
};

TEST_F(Numbers, ABurstComesHalfASecondApartOnFourHeightsAndGoesAfterThree) {
  Template("UI-3DOwnDamage.prefab", "OwnDamage");
  for (int hit = 0; hit < 6; ++hit) MapUIProxyShared::PopUp3DHead(nullptr, OwnDamage, kStart, "7", hit);
  auto heights = [&] {
    std::string shown;
    for (const auto* entry : numbers.UIList)
      if (entry->UI) shown += Format("{0:F1} ", entry->UI->FollowPosition().y - kStart.y);
    return shown;
  };
  // Hits show at 0, 0.5, 1, 1.5, 2 and 2.5 seconds, so after 0.75 there are two.
  Seconds(0.75f);
  EXPECT_EQ(heights(), "0.0 0.4 ");
  // At 2.75 seconds all six show, and the first, due to go at about 3, is still there. Hits 4 and
  // 5 are back on the two lowest heights.
  Seconds(2);
  EXPECT_EQ(heights(), "0.0 0.4 0.8 1.2 0.0 0.4 ");
  // At 3.75 seconds hits 0 and 1 are gone, having left at about 3 and 3.5.
  Seconds(1);
  EXPECT_EQ(heights(), "0.8 1.2 0.0 0.4 ");
  // At 5.75 seconds the last one, shown at 2.5, has gone too. The follow list must be empty as
  // well, or a widget would have been left behind.
  Seconds(2);
  EXPECT_TRUE(numbers.UIList.empty() && heads.UpdateFollowList[size_t(eUI3DType::Dynamic)].empty());

  MapUIProxyShared::PopUp3DHead(nullptr, OwnDamage, kStart, "7");
  numbers.Clear(ClearMode::ForReconnect);
  EXPECT_EQ(numbers.UIList.size(), 1u);
  numbers.Clear(ClearMode::ForLogin);
  EXPECT_TRUE(numbers.UIList.empty()) << "another world has other battles";
}

TEST_F(Numbers, WhatTheModuleRefusesGoesToTheHook) {
  std::vector<int> handed;
  MapMainFix::PopUp3DHead += {this, [&](auto*, int32_t type, auto&, auto&, int32_t) { handed.push_back(type); }};
  // The module has no row for 102 and 1112, so they reach the hook; 101 it takes itself.
  for (int type : {102, 1112, 101}) MapUIProxyShared::PopUp3DHead(nullptr, EHeadUIType(type), kStart, "1");
  numbers.Dispose();
  // After Dispose the module answers true even for a type it doesn't know, so 102 isn't handed
  // over a second time.
  MapUIProxyShared::PopUp3DHead(nullptr, EHeadUIType(102), kStart, "1");
  EXPECT_EQ(handed, (std::vector{102, 1112}));
}

TEST_F(Numbers, EachWritesItsTextItsOwnWay) {
  Template("UI-3DOwnTreatment.prefab", "OwnTreatment");
  Template("UI-3DPinch.prefab", "TxtPinch");
  Template("UI-3DKillStreak_Single.prefab", "TxtTips EffectNode");
  Glyphs("UI-3DOwnShield.prefab", "OwnTreatment");
  EXPECT_EQ(Look(Pop(OwnTreatment), "OwnTreatment"), "+120");
  EXPECT_EQ(Look(Pop(Pinch), "TxtPinch"), "Pincer 120");
  // Each digit gets its own tag, so "120" in ":y" has three.
  EXPECT_EQ(PartOf<VkGUI::AdvancedText>(Pop(SingleOwnShield), "OwnTreatment").text(), ":y1:y2:y0");

  Widget streak = Pop(SingleKillSteak);
  // The tables above have no row for this key, so the key itself stands before the number. The "+"
  // is the effect, still visible.
  EXPECT_EQ(Look(streak, "TxtTips EffectNode"), "battle_kill_streak120|+");
  // Longer than the half second of the flash, shorter than the stay of the number.
  Seconds(0.7f);
  EXPECT_EQ(Look(streak, "EffectNode"), "-");
  log.Take();  // its effect is not among the assets
}

TEST_F(Numbers, HitsOfAHeroBattleStandInRowsAndLargerInAReport) {
  Glyphs("UI-3DBattleFontRed.prefab", "OwnTreatment", "Info");
  // The offset is static and read only while negative, so this makes OnInit read the 50 of this
  // fixture.
  UI3DHNormalDamage::ShowDamageOffset = -1;
  auto place = [&](int index) {
    BattleUIParam* hit = numbers.AllocBattleUIParam();
    // Matters most on the third call, which gets the first param back after the second Pop has
    // freed it: it must come out cleared.
    EXPECT_EQ(hit->Value, "");
    *hit = {"9", index};
    return PartOf<host::RectTransform>(Pop(HBattle_Normal_Damage, hit), "Info").AnchoredPosition();
  };
  // 4 % 3 is row 1, at height 35; on the map (50, 35) is scaled by 0.8 to (40, 28).
  EXPECT_EQ(place(4), host::Vec2(40, 28));
  // A negative index doesn't move the number, so the reused widget still stands where hit 4 put
  // it.
  EXPECT_EQ(place(-1), host::Vec2(40, 28));
  Facade::BattleReportAOT::IsInPlayReport = {this, [] { return true; }};
  // In a report the scale is 1, so row 2 gives (50, 60) unchanged.
  EXPECT_EQ(place(2), host::Vec2(50, 60));
}

}  // namespace
}  // namespace SlgGame
