/*
 * Tests how a set of head widgets divides the work between its own widgets and the hooks of
 * MapMainFix, and how speech bubbles cope with late loading and a missing node. HeadsTest supplies
 * the set and the record of what the hooks show, as pairs of object and type.
 */
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/bubbles/Speech.h"
#include "worldmap/objects/heads/testing/HeadsTest.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {
namespace {

using enum EHeadUIType;

struct HeadSet : HeadsTest {
  HeadSet() {
    Template("UI-3DHeadHoldMirrorTips.prefab", "Root/ImgBackName/TxtName");
    Template("UI-3DHeadHoldBossInvadeTips.prefab", "Root/ImgBackName/TxtName");
    // The member mine is initialised before this body runs, so this drops whatever showing that
    // object has recorded.
    widgets.clear();
  }
  ObjectDataBase* mine = Show(Mine());
};

TEST_F(HeadSet, ItHoldsOneOfATypeUntilThatIsHiddenOrFreedElsewhere) {
  Widget tips = Head(BountyMirrorPVPTips, mine);
  EXPECT_EQ(tips->FollowOffset, MapMainUIProxyShared::MirrorTipsOffset);
  EXPECT_EQ(Head(BountyMirrorPVPTips, mine), tips);
  // Freed past the set, the widget has to take itself out through its OwnerGroup.
  heads.Free(tips.get());
  EXPECT_FALSE(set.Have3DHead(BountyMirrorPVPTips));

  EXPECT_EQ(Head(CommonDialog, mine)->gameObject->Name(), "UI-3DHeadHoldBossInvadeTips.prefab");
  // The freed widget is used again, hence the same pointer.
  EXPECT_EQ(Head(BountyMirrorPVPTips, mine), tips);
  set.HideHeadUI(BountyMirrorPVPTips);
  EXPECT_TRUE(tips->IsFree && set.Have3DHead(CommonDialog));
  EXPECT_FALSE(set.ShowOrRefreshHeadUI(CommonDialog, nullptr, mine));
}

TEST_F(HeadSet, OtherTypesGoToTheHotUpdateHalf) {
  MapMainUIProxyShared::HotFixImpUICom = {CommonDialog};
  for (EHeadUIType type : {BattleSkill, Ctrl, CommonDialog}) EXPECT_FALSE(set.ShowOrRefreshHeadUI(type, target, mine));
  // BattleSkill is recorded as HeadHp, because the set swaps the type before it calls the hook.
  // CommonDialog has a row and gets here only through HotFixImpUICom.
  EXPECT_EQ(widgets, (std::set{std::pair{kMine, HeadHp}, {kMine, Ctrl}, {kMine, CommonDialog}}));
  set.HideHeadUI(BattleSkill);
  EXPECT_FALSE(HasWidget(mine, HeadHp));
  set.Free();
  EXPECT_TRUE(widgets.empty());
}

TEST_F(HeadSet, WhatAHookShowsForAnObjectThatItRemovesGoesToo) {
  auto show = MapMainFix::ShowOrRefreshHeadUI;
  MapMainFix::ShowOrRefreshHeadUI = [&](int32_t type, GameObject* follow, ObjectDataBase* object, const MapMainFix::HeadUI& held) {
    // The set is freed in the middle of its own call, and the hook still shows something
    // afterwards; the set has to give that back.
    set.Free();
    return show(type, follow, object, held);
  };
  set.ShowOrRefreshHeadUI(Ctrl, target, mine);
  EXPECT_TRUE(widgets.empty());
}

TEST_F(HeadSet, WordsSaidWhileTheBubbleLoadsShowWithIt) {
  MapMainUIProxyShared::HotFixImpUICom.clear();
  std::shared_ptr<UI3DHeadMirrorTips> tips;
  ASSERT_TRUE(set.ShowOrRefreshHeadUI(tips, CommonDialog, target, mine));
  // The template has not arrived yet, so the bubble must keep these words until its label exists.
  tips->SetDialogTextContent("early");
  Arrive();
  EXPECT_EQ(Look(tips, "TxtName"), "early");
  tips->SetDialogTextContent("late");
  EXPECT_EQ(Look(tips, "TxtName"), "late");
}

TEST_F(HeadSet, AMissingNodeIsNamedAndStaysEmpty) {
  Template("UI-3DHeadHoldMirrorPVP.prefab", "Root/ImgBackName/TxtName");
  Widget dialog = Head(BountyMirrorPVPDialogue, mine);
  EXPECT_TRUE(Logged("UI-3DHeadHoldMirrorPVP.prefab has no node Root:ImgBackName:Image"));
  // The picture has no node to go to, but the text must still be set.
  static_cast<UI3DHeadMirrorDialog&>(*dialog).SetDialogTextContent("halt", "face.png");
  EXPECT_EQ(Look(dialog, "TxtName"), "halt");
}

}  // namespace
}  // namespace SlgGame
