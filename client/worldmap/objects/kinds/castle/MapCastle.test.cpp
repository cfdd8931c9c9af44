/*
 * Drives a castle on the world map through its server record and checks what the player would then
 * see. A test usually builds a record, shows it, edits the record and passes it to Change, or
 * moves the camera with Zoom, and then reads the result as a string of visible part names. The
 * opening and folding of a home is played by calling OnCollapsibleStateChanged by hand. Battles,
 * growth and guns load or move over time, so many checks wait with Seconds, Frames or FinishLoads
 * first. Static hooks and player fields are shared state, and several tests reset them before they
 * end.
 */
#include "engine/core/ClearMode.h"
#include "facade/Castle.h"
#include "facade/MapObjects.h"
#include "game/Profiles.h"
#include "game/TimeMod.h"
#include "host/draw/Renderer.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/kinds/castle/MapCastleContent.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {
namespace {

using namespace Message;
using enum EHeadUIType;

struct CastleTest : KindsTest {
  CastleTest() {
    // SetUpGun treats an unset hook as "no gun", so without this one no test would ever see a
    // Cannon. It hands out model 1 on the castle's main node, the same one on every call.
    Facade::Gun::InitCollapsibleGunModel = {
        this, [](Collapsiable::CollapsibleRoot* root) { return root->GetOrCreateModel(1, root->MainNodeTag); }};
  }
  // Those of the names that it shows.
  std::string Of(const MapCastle* castle, std::initializer_list<const char*> names) {
    std::string shown;
    // Names come out in the order of the list, each with a space behind it, so a fort with a gun
    // reads "Fort Cannon " and a castle that shows nothing reads "".
    for (const char* name : names) shown += Shown(castle, name) ? std::string(name) + " " : "";
    return shown;
  }
  std::string Model(const MapCastle* castle) { return Of(castle, {"Fort", "Keep", "Palace", "Cannon"}); }
  std::string Effects(const MapCastle* castle) {
    // Unlike Model, this lets frames pass before it looks, so a check that follows a change need
    // not wait itself.
    Frames();
    return Of(castle, {"Fire", "Smoke", "Shield", "GoldShield", "Fog", "Glitter"});
  }
};

// Takes one castle through level, gun, race and skin. The gun must outlive each change of the
// model beneath it, since ShowOrRefreshMainModel detaches it and OnPartLoaded mounts it on the new
// one.
TEST_F(CastleTest, ItsModelGoesByLevelAndSkinAndCarriesItsGun) {
  Rows(R"({"Model_Map": [{"id": 2002, "ResName": "Fort.prefab", "ModelScale": 1, "ModelSize": [4, 4]}]})");
  auto record = Castle();
  MapObjectCastle& part = *record->Castle();
  part.Lv(0);
  auto* castle = ShowAs<MapCastle>(record);
  EXPECT_EQ(Model(castle), "Fort ");
  part.GiantsLv(1);
  Change(record);
  EXPECT_EQ(Model(castle), "Fort Cannon ");
  part.Lv(2);
  Change(record);
  ASSERT_EQ(Model(castle), "Keep Cannon ");
  // Being visible is not enough: the gun has to hang from the mount inside the castle's model, or
  // it would stay behind when that model moves.
  EXPECT_EQ(Shown(castle, "Cannon")->transform()->Parent()->Name(), "Mount");

  part.Race(2);
  Change(record);
  EXPECT_EQ(Model(castle), "Fort Cannon ");

  // What changes while it is an icon shows when the camera is back.
  Zoom(50);
  auto skin = MapObjDressUpInfo::New();
  skin->DressType("MainCity");
  skin->DressId("palace");
  part.DressUpInfosList(std::vector{skin});
  part.GiantsLv(7);
  Change(record);
  // Neither the old Fort nor the new Palace may be drawn here, because ShowOrRefreshMainModel
  // returns early at this distance. ShowMainModel catches up once the camera is near.
  EXPECT_EQ(Model(castle), "");
  Zoom(30);
  EXPECT_EQ(Model(castle), "Palace ");
}

TEST_F(CastleTest, ItsStatesShowAsEffects) {
  auto record = Castle();
  auto* castle = ShowAs<MapCastle>(record);
  // Each state is a bit position, and the record's whole mask is replaced, so a state left out of
  // the list has ended by the time the effects are read.
  auto undergo = [&](std::initializer_list<CastleState> states) {
    int32_t bits = 0;
    for (CastleState state : states) bits |= 1 << state;
    record->Castle()->BitState(bits);
    Change(record);
    return Effects(castle);
  };
  EXPECT_EQ(undergo({CastleSt_Fire, CastleSt_AntiScout}), "Fire Fog ");
  Seconds(3);
  EXPECT_EQ(Effects(castle), "Fire Fog ");  // longer than its flames last
  // The protected castle shows its shield alone, although the anti-scout bit that gave the Fog
  // above is still set.
  EXPECT_EQ(undergo({CastleSt_Protect, CastleSt_AntiScout}), "Shield ");
  // Both protections together yield one shield, the golden one, and not two on top of each other.
  EXPECT_EQ(undergo({CastleSt_Protect, CastleSt_CrossServerProtect}), "GoldShield ");
  EXPECT_EQ(undergo({CastleSt_Disappear}), "");

  Zoom(50);
  // The states arrive while nothing may be drawn. They still have to be remembered, since the next
  // check expects all three after zooming in without another change of the record.
  EXPECT_EQ(undergo({CastleSt_Fire, CastleSt_Smoke, CastleSt_Protect}), "");
  Zoom(30);
  EXPECT_EQ(Effects(castle), "Fire Smoke Shield ");

  // On the barrel of its gun, too.
  Rows(
      R"({"Giants_Main": [{"id": "big", "level": 2, "unit": 8002, "BigSceneEffectNode": "Mount", "BigSceneEffectRes": "Glitter.prefab"}],
           "Unit_General": [{"id": 8002, "BattleModel": 8002}], "Model_Base": [{"id": 8002, "UnitModel": "Farm.prefab"}]})");
  // Gun level 2 finds the row "big", whose unit 8002 leads to model 8002 and so to Farm.prefab.
  // The glitter is then hung on that model's Mount node.
  record->Castle()->GiantsLv(2);
  Change(record);
  EXPECT_EQ(Effects(castle), "Fire Smoke Shield Glitter ");
  // The open home takes the castle's fire, smoke and gun glitter out of sight, while the shield
  // stays. Folding must bring back all of them without a new record.
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Expanded));
  EXPECT_EQ(Effects(castle), "Shield ");
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Collapsed));
  EXPECT_EQ(Effects(castle), "Fire Smoke Shield Glitter ");
}

TEST_F(CastleTest, TheTreesFallOnlyWhileItLands) {
  using Velkin::BigSceneFx::NodeHelper;
  // Reads the flag from the castle's node in the scene's entity world, where 1 means that the
  // trees under it are being felled.
  auto fells = [](const MapCastle* castle) {
    const auto& nodes = NodeHelper::GetNodeEnumerator();
    return NodeHelper::World->Entities().Read<Velkin::BigSceneFx::COverrideArea>(nodes.at(castle->node)).EffectFlag == 1;
  };
  for (int64_t owner : {kPlayer, kPlayer + 1}) {
    auto record = Castle(owner);
    auto* castle = ShowAs<MapCastle>(record);
    EXPECT_FALSE(fells(castle)) << owner;
    // The mask claims a new position although the castle stands where it stood. The bit alone must
    // not fell trees; a real change of place is needed.
    castle->RefreshData(true, DataRefreshedBitFlag::RelationChanged | DataRefreshedBitFlag::PositionChanged);
    EXPECT_FALSE(fells(castle)) << "it has become an ally's where it stands";
    // Positions in the record are hundredths of a scene unit, so 200 moves the castle by 2.
    record->ObjHeader()->Pos()->X(record->ObjHeader()->Pos()->X() + 200);
    Change(record);
    EXPECT_TRUE(fells(castle)) << owner;
    Seconds(20);
    EXPECT_FALSE(fells(castle)) << "they would fall again whenever their land loads";
  }
}

// Sinking starts half a second after a battle begins on the castle's ground and lowers it from 105
// to 104. The test interrupts this at several points and expects the castle to end at the right
// height each time.
TEST_F(CastleTest, ItSinksForABattleThatStaysOnItsGround) {
  auto record = Castle();
  auto* castle = ShowAs<MapCastle>(record);
  // The castle is in battle on every call; what changes is whether the battle keeps to its ground,
  // which is the other half of the condition in MakeRoomForBattle.
  auto height = [&](bool onItsGround, float seconds) {
    record->ObjHeader()->BatState(true);
    record->ObjHeader()->ExpandBatGround(onItsGround);
    Change(record);
    Seconds(seconds);
    return castle->Content()->MainGO()->transform()->Position().y;
  };
  // After 0.3 seconds the delay of 0.5 seconds is still running, so nothing has moved yet.
  EXPECT_EQ(height(true, 0.3f), 105);
  // The battle left the ground within the delay. Had the pending step not been cancelled, it would
  // fire during these 2 seconds and the castle would sink.
  EXPECT_EQ(height(false, 2), 105);
  EXPECT_NEAR(height(true, 2), 104, 0.01f);
  EXPECT_NEAR(height(false, 2), 105, 0.01f);

  // One second leaves about half a second of sinking after the delay, so the castle is caught on
  // its way down.
  const float sinking = height(true, 1);
  EXPECT_LT(sinking, 104.9f);
  EXPECT_GT(height(false, 0), sinking) << "it rises from where it is";

  // The player's would take his open home with it.
  using enum Collapsiable::eCollapsibleState;
  // The battle goes on through all four steps, so the height follows the home alone: 104 when
  // folded, 105 while it opens and while it is open, and 104 again after folding.
  for (auto [state, y] : {std::pair(Collapsed, 104), {Expanding, 105}, {Expanded, 105}, {Collapsed, 104}}) {
    castle->Content()->OnCollapsibleStateChanged(int32_t(state));
    EXPECT_NEAR(height(true, 2), y, 0.01f);
  }
  // Any call of this hook fails the test, since rising and sinking for the home changes the height
  // but is no move of the city.
  MapMainFix::OnMapCityMoveBegin +=
      {this, [](MapCastle*, const host::Vec3&) { ADD_FAILURE() << "it has only risen for its home"; }};
  for (auto state : {Expanding, Collapsed}) castle->Content()->OnCollapsibleStateChanged(int32_t(state));
  // The hook is static, so it is emptied before the rest of the test goes on.
  MapMainFix::OnMapCityMoveBegin = {};

  // Also where the camera is far away when its model comes.
  height(true, 0);
  auto& proxy = *static_cast<MapCastleContent*>(castle->baseContent)->ResProxy;
  proxy.RevertModelToTransparent();
  Zoom(50);
  // Plays a load that ends while the camera is far off. OnModelLoaded hides the model then, but
  // must still go on to MakeRoomForBattle, or the castle would stand at full height when the
  // camera returns.
  proxy.OnModelLoaded(0);
  Seconds(1);
  Zoom(30);
  EXPECT_NEAR(height(true, 2), 104, 0.01f);
}

// Checks that recolouring a transparent castle keeps it transparent, and that a pooled model gets
// its own material back. It runs once for each of two renderer tags.
TEST_F(CastleTest, OneWhoseHomeIsPreparedDuringABattleIsOpaqueAfterwardsAndForItsModelsNextUser) {
  for (const char* tag : {"ChangeColor", ""}) {
    auto record = Castle(kPlayer);
    auto* castle = ShowAs<MapCastle>(record);
    auto* walls = Shown(castle, "Fort")->GetComponent<host::Renderer>();
    // Kept from before the battle, to be compared by pointer at the end: a copy that merely looks
    // the same would not do.
    const host::Material* stone = walls->SharedMaterial();
    walls->gameObject()->Tag(tag);
    auto isTransparent = [&](bool inBattle) {
      record->ObjHeader()->BatState(inBattle);
      record->ObjHeader()->ExpandBatGround(inBattle);
      Change(record);
      // Two seconds cover the half-second delay and the change itself, in either direction.
      Seconds(2);
      return walls->SharedMaterial()->IsKeywordEnabled("_SURFACE_TYPE_TRANSPARENT");
    };
    EXPECT_TRUE(isTransparent(true));
    // Preloading paints all models of the home in the castle's colour. Done without regard to the
    // battle, that would replace the transparent look.
    static_cast<MapCastleContent*>(castle->baseContent)->ResProxy->PreloadCastleForExpand(nullptr);
    EXPECT_TRUE(isTransparent(true));
    EXPECT_FALSE(isTransparent(false));
    isTransparent(true);
    // The castle is removed while still transparent, so the release itself has to restore the
    // material.
    registry.RemoveAllMapObj();
    EXPECT_EQ(walls->SharedMaterial(), stone) << tag;
  }
}

TEST_F(CastleTest, OneThatGrowsSinksOnceItsNewLookHasComeAndKeepsItsGunIfThatIsTakenBack) {
  auto record = Castle();
  record->Castle()->GiantsLv(1);
  auto* castle = ShowAs<MapCastle>(record);
  host::GameObject* old = Shown(castle, "Fort");
  record->Castle()->Lv(2);
  Change(record);
  // The growth is taken back. The gun was detached when level 2 was set up, so it must find its
  // way onto the old Fort again.
  record->Castle()->Lv(1);
  Change(record);
  ASSERT_EQ(Model(castle), "Fort Cannon ");
  EXPECT_TRUE(Shown(castle, "Cannon")->transform()->IsChildOf(old->transform()));

  record->ObjHeader()->BatState(true);
  record->ObjHeader()->ExpandBatGround(true);
  record->Castle()->Lv(2);
  Change(record);
  // Called directly instead of after its delay, as if the step came due while the Keep might still
  // be on its way. ChangeModelToTransparent puts itself off for as long as the model is switching.
  static_cast<MapCastleContent*>(castle->baseContent)->ResProxy->ChangeModelToTransparent();
  EXPECT_EQ(Model(castle), "Keep Cannon ");
  // The old model must not be the one whose pennant was hidden, because the pool would hand it on
  // in that state.
  EXPECT_TRUE(old->transform()->Find("Pennant")->gameObject()->ActiveSelf()) << "for its next user";
  Seconds(2);
  EXPECT_EQ(Of(castle, {"Pennant"}), "");
}

// Compares the player's castle, an ally's and a stranger's at four camera settings, including a
// return from icon to model.
TEST_F(CastleTest, FromAfarOnlyOwnAndAlliedCastlesKeepTheirIcons) {
  player.AllianceId = 7;
  auto ally = Castle(kCastle + 1, 4);
  ally->Castle()->AllianceId(7);
  const Records records{Castle(kPlayer, -4), ally, Castle()};
  // Model, name and icon of the player's, the ally's and the stranger's.
  for (auto [distance, expected] :
       {std::pair{30.0f, "mn- mn- mn- "}, {50.0f, "-ni -ni -ni "}, {30.0f, "mn- mn- mn- "}, {200.0f, "--i --i --- "}}) {
    Zoom(distance);
    Show(records);
    std::string seen;
    for (int64_t id : {kPlayer, kCastle + 1, kCastle}) {
      MapObjBase* castle = registry.GetMapObj(id);
      // Each castle adds four characters. At distance 30 it gives "mn- " for model and name, at 50
      // "-ni " for name and icon, and at 200 "--i " or, for the stranger, "--- ".
      seen += {Shown(castle, "Fort") ? 'm' : '-', HasWidget(castle, BuildingName) ? 'n' : '-',
               HasWidget(castle, LodCommonIconStatic) ? 'i' : '-', ' '};
    }
    EXPECT_EQ(seen, expected) << distance;
  }
  // The camera is still at 200, where the alliance alone earns that castle its icon. The player's
  // alliance is cleared before the registry is told, so that relations are worked out anew from
  // the right value.
  player.AllianceId = 0;
  registry.OnQuitAlliance();
  Frames();
  EXPECT_FALSE(HasWidget(registry.GetMapObj(kCastle + 1), LodCommonIconStatic)) << "an ally no longer";
}

TEST_F(CastleTest, AnAllysCallForHelpShowsOnlyFromNearby) {
  // Every owner is given a call for help, so distance is the one thing left that can hide the
  // bubble.
  Facade::Castle::GetOwnerAllianceHelpId = {this, [](int64_t) { return 5; }};
  Zoom(200);
  auto* castle = ShowAs<MapCastle>(Castle());
  for (auto [distance, shows] : {std::pair{200.0f, false}, {30.0f, true}, {200.0f, false}, {50.0f, true}}) {
    Zoom(distance);
    EXPECT_EQ(HasWidget(castle, BountyBubble), shows) << distance;
    // Fresh news must respect the distance too: at 200 it may not bring back a bubble that the
    // zoom has just taken away.
    Facade::Bounty::OnRefreshMapAllianceHelp();
    EXPECT_EQ(HasWidget(castle, BountyBubble), shows) << distance << ", after news";
  }
  Facade::Castle::GetOwnerAllianceHelpId = nullptr;
}

TEST_F(CastleTest, IsSelectedWithItsFoeUntilBothAreFree) {
  Show({Castle(), Monster()});
  auto* castle = registry.GetMapObj<MapCastle>(kCastle);
  MapObjBase* foe = registry.GetMapObj(kMonster);
  uint64_t mask = 0;
  castle->SetObjId(kMonster, mask);
  castle->Content()->OnSelect(true, true);
  EXPECT_TRUE(castle->IsSelecting && foe->IsSelecting);
  // The link to the foe is cut before the castle is deselected. The foe was selected through that
  // link, so the castle has to remember whom to let go.
  castle->SetObjId(0, mask);
  castle->Content()->OnSelect(false, true);
  EXPECT_FALSE(castle->IsSelecting || foe->IsSelecting) << "though the fight is over";
}

TEST_F(CastleTest, ThePlayersOwnShinesWithoutItsTownWhenSelected) {
  auto* castle = ShowAs<MapCastle>(Castle(kPlayer));
  auto* root = static_cast<MapCastleContent*>(castle->baseContent)->GetCollapsibleRoot();
  // Puts a house on the home's root by hand: a visible node 9 and on it model 5, shown at once,
  // which stands for the town.
  root->GetOrCreateNode(9, "", true);
  auto* house = root->GetOrCreateModel(5, 9);
  house->ModelParam.ResName("Farm.prefab");
  house->Version = 1;
  house->Show();
  // A property block on the renderer is taken as the sign of the selection's shine.
  auto shines = [&](const char* name) {
    return Shown(castle, name)->GetComponent<host::Renderer>()->GetPropertyBlock() != nullptr;
  };
  EXPECT_FALSE(shines("Farm"));
  castle->Content()->OnSelect(true, true);
  Frames();
  EXPECT_TRUE(shines("Fort") && !shines("Farm"));
}

TEST_F(CastleTest, ThePlayersOwnHasItsNameAgainWhenItStandsAgain) {
  auto record = Castle(kPlayer);
  auto* castle = ShowAs<MapCastle>(record);
  // The castle dies and is added again before it has gone. The same object is expected to live on,
  // so its name plate must return to it as well.
  Change(record, eSMOCT_Del, eSMORT_Die);
  Change(record, eSMOCT_Add);
  Seconds(3.5f);
  EXPECT_TRUE(registry.GetMapObj(kPlayer) == castle && HasWidget(castle, BuildingName));
}

TEST_F(CastleTest, OneThatIsMovedFoldsItsOpenHomeFirst) {
  auto record = Castle(kPlayer);
  auto* castle = ShowAs<MapCastle>(record);
  // A reference and not a copy, so each check below reads the place where the castle is drawn at
  // that moment.
  const host::Transform& shown = *castle->Content()->MainGO()->transform();
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Expanding));
  record->ObjHeader()->Pos()->X(50'300);
  Change(record);
  // The castle's own position is already the new one, but SyncPositoin leaves the drawn one alone
  // while the home is open. Folding has to make up for the skipped move.
  EXPECT_NE(shown.Position(), castle->Position());
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Collapsed));
  EXPECT_EQ(shown.Position(), castle->Position());
}

TEST_F(CastleTest, ThePlayersOwnIsKnownAndAnnouncedUntilItIsPooled) {
  std::string heard;
  Facade::Castle::OnMyCastlePosChange += {this, [&] { heard += "moved "; }};
  // The event also reports the end of a fire; that is left out of the text, so "burns " stands for
  // a fire that is on.
  Facade::Castle::OnMyCastleFired += {this, [&](bool burns) { heard += burns ? "burns " : ""; }};
  auto record = Castle(kPlayer), stranger = Castle();
  stranger->Castle()->BitState(1 << CastleSt_Fire);
  Show({record, stranger});
  auto* own = registry.GetMapObj<MapCastle>(kPlayer);
  EXPECT_TRUE(MapCastle::MyCastle == own && player.MyCastle == own && own->ForceVisible());
  // Appearing is not moving, and the stranger's fire is nobody's business here, so both events
  // must have kept silent.
  EXPECT_EQ(heard, "");

  record->ObjHeader()->Pos()->X(50'300);
  record->Castle()->BitState(1 << CastleSt_Fire);
  Change(record);
  // One change brings both the move and the fire, and the listeners hear of the move first.
  EXPECT_EQ(heard, "moved burns ");
  // 50'300 in the record comes out as 503 in the scene.
  EXPECT_EQ(own->Content()->MainGO()->transform()->Position(), host::Vec3(503, 105, 500));
  EXPECT_EQ(player.OriginalCastlePos, own->Position());
  registry.RemoveMapObj(kPlayer);
  EXPECT_FALSE(MapCastle::MyCastle || player.MyCastle);

  // The next world's stands elsewhere, but never moved.
  Facade::Castle::OnMyCastleMoved += {this, [&] { heard += "moved "; }};
  Show({record});
  // Drops what was heard while the castle was shown again, so the last check covers the new login
  // alone.
  heard.clear();
  module.Clear(ClearMode::ForLogin);
  EXPECT_FALSE(MapCastle::MyCastle || player.MyCastle);
  player.PlayerId = kPlayer;
  // The castle now stands at 500 after 503 in the world before. A place remembered across Clear
  // would be reported as a move, but "burns " is all that may be heard.
  record->ObjHeader()->Pos()->X(50'000);
  Show({record});
  EXPECT_TRUE(player.MyCastle);
  EXPECT_EQ(heard, "burns ");
}

TEST_F(CastleTest, OneThatIsRemovedAsItMovesIsNoLongerThePlayers) {
  auto record = Castle(kPlayer);
  Show({record});
  // The listener removes the castle from within its own move. Whatever runs after the event must
  // not register the removed castle as the player's again.
  Facade::Castle::OnMyCastlePosChange += {this, [this] { registry.RemoveMapObj(kPlayer); }};
  record->ObjHeader()->Pos()->X(50'300);
  Change(record);
  EXPECT_FALSE(MapCastle::MyCastle || player.MyCastle);
}

TEST_F(CastleTest, EndTimesAreMergedAndOnlyAMovedOneIsAChange) {
  MapCastleStateComponent states(nullptr);
  // Loads one list of end times and returns the times for fire and protection, and whether
  // OnRefreshEvent marked a change. The mask starts at 0 on every call.
  auto set = [&](std::initializer_list<std::pair<CastleState, int64_t>> times) {
    std::vector<Held<DIntLongPair>> list;
    for (auto [state, time] : times) {
      list.push_back(DIntLongPair::New());
      list.back()->Left(state);
      list.back()->Right(time);
    }
    auto castle = MapObjectCastle::New();
    castle->BitStateEndTimeList(list);
    states.SetStateTime(castle->BitStateEndTimeList());
    uint64_t mask = 0;
    states.OnRefreshEvent(mask);
    return std::tuple(states.GetStateEndTime(CastleSt_Fire), states.GetStateEndTime(CastleSt_Protect), mask != 0);
  };
  // The first times set nothing in the mask, since there was no earlier time that could have
  // moved.
  EXPECT_EQ(set({{CastleSt_Fire, 500}, {CastleSt_Protect, 800}}), std::tuple(500, 800, false));
  // An empty list leaves the known times as they are.
  EXPECT_EQ(set({}), std::tuple(500, 800, false));
  // A list with entries is the new truth: protection moves from 800 to 900, which is a change, and
  // fire, which is missing from it, reads -1.
  EXPECT_EQ(set({{CastleSt_Protect, 900}}), std::tuple(-1, 900, true));
}

TEST_F(CastleTest, ABountysCastleTellsWhoseItIsAndWhatIsLeft) {
  auto record = Castle();
  record->ObjHeader()->BountyHead(BountyHeadMapObject::New());
  record->ObjHeader()->BountyHead()->OwnerPlayerId(kCastle);
  record->Castle()->BtRobot(BountyRobotCastle::New());
  auto& robot = *record->Castle()->BtRobot();
  robot.AllianceId(7);
  robot.CurRes(30);
  robot.MaxRes(50);
  robot.ExpireTime(9);
  // Loaded directly from the record without the registry, as only the data is looked at.
  MapCastle castle;
  player.AllianceId = 7;
  for (bool target : {false, true}) {
    // The alliance matches in both rounds, so this flag decides. As no target the castle reports 0
    // left, as a target the 30 from the record.
    record->ObjHeader()->BountyHead()->IsBountyObj(target);
    castle.LoadData(*record);
    EXPECT_EQ(castle.BountyIsMy(), target);
    EXPECT_EQ(castle.BountyCurRes(), target ? 30 : 0);
  }
  castle.Clear();
  EXPECT_EQ(castle.BountyExpireTime, 0) << "the next would show it";
  player.AllianceId = 0;
}

TEST_F(CastleTest, ThatItBecomesABountysTargetReachesItsPlate) {
  auto record = Castle();
  auto* castle = ShowAs<MapCastle>(record);
  uint64_t told = 0;
  // Collects the dirty bits of every refresh; the loop resets them before each change.
  castle->RegDataRefreshEvent({this, [&](IObjEventData& event) { told |= static_cast<DataRefreshedEvent&>(event).DataDirtyMask; }});
  record->ObjHeader()->BountyHead(BountyHeadMapObject::New());
  // The repeated true is the point: it changes nothing, so the name must not be written again.
  for (bool target : {true, true, false}) {
    const bool changes = target != castle->IsBountyObj;
    record->ObjHeader()->BountyHead()->IsBountyObj(target);
    told = 0;
    Change(record);
    EXPECT_EQ((told & DataRefreshedBitFlag::PlayerNameChanged) != 0, changes) << "the name is written in another colour";
  }
  castle->EventHandler().Notify_Select(true, true);
  EXPECT_TRUE(HasWidget(castle, SelectMapBuild));
  // The castle turns into a bounty's target between selecting and deselecting. The widget opened
  // under the old role must still be the one that closes.
  record->ObjHeader()->BountyHead()->IsBountyObj(true);
  Change(record);
  castle->EventHandler().Notify_Select(false, true);
  EXPECT_FALSE(HasWidget(castle, SelectMapBuild)) << "it was selected as another's";
}

TEST_F(CastleTest, ItsHomeLoadsUnseenBeforeItOpens) {
  constexpr uint32_t kHouses = 9;
  // Stands in for the setup that PreloadCastleForExpand calls, and gives the home one house on a
  // visible node.
  MapMainFix::CastleHomeSwitchMod_Setup_MyHomeData += {this, [](Collapsiable::CollapsibleRoot* root) {
                                                         root->GetOrCreateNode(kHouses, "", true);
                                                         auto* house = root->GetOrCreateModel(5, kHouses);
                                                         house->ModelParam.ResName("Farm.prefab");
                                                         house->Version = 1;
                                                       }};
  auto* castle = ShowAs<MapCastle>(Castle());
  auto& proxy = *static_cast<MapCastleContent*>(castle->baseContent)->ResProxy;
  proxy.PreloadCastleForExpand(nullptr);
  EXPECT_FALSE(proxy.IsPreloadCastleForExpandDone());
  FinishLoads();
  EXPECT_TRUE(proxy.IsPreloadCastleForExpandDone());
  // The Farm is loaded by now, yet stays unseen: preloading hides every node but the castle's own.
  EXPECT_EQ(Of(castle, {"Fort", "Farm"}), "Fort ");
}

TEST_F(CastleTest, StaysOutOfItsOpenHomeAndOutOfSightFromAfar) {
  auto record = Castle();
  auto* castle = ShowAs<MapCastle>(record);
  auto* root = static_cast<MapCastleContent*>(castle->baseContent)->GetCollapsibleRoot();
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Expanding));
  record->Castle()->Lv(2);
  Change(record);
  EXPECT_EQ(Model(castle), "Keep ") << "half open";
  // Done by hand, as the open home does it. From here the castle may be rebuilt but not drawn,
  // until rendering is switched on again.
  root->SetNodeRenderVisible(root->MainNodeTag, false);
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Expanded));
  record->Castle()->Lv(1);
  Change(record);
  castle->Content()->OnLOD3UIToggle();
  EXPECT_EQ(Model(castle), "");
  Zoom(50);
  record->Castle()->Lv(2);
  Change(record);
  // Level 2 and back to 1 while too far for models, so that the return of the camera has a reason
  // to refresh the castle.
  record->Castle()->Lv(1);
  Change(record);
  Zoom(30);
  EXPECT_EQ(Model(castle), "") << "changed under a camera that was far away";
  root->SetNodeRenderVisible(root->MainNodeTag, true);
  // It shows the Fort of level 1, so the changes made while it was hidden were applied and not
  // lost.
  EXPECT_EQ(Model(castle), "Fort ");
  Zoom(50);
  // The node is switched on while the camera is far away, so the notice of folding has to hide it
  // again.
  root->SetNodeVisible(root->MainNodeTag, true);
  castle->Content()->OnCollapsibleStateChanged(int32_t(Collapsiable::eCollapsibleState::Collapsed));
  EXPECT_EQ(Model(castle), "") << "it has folded under a camera that left meanwhile";
}

TEST_F(CastleTest, ThatWasHiddenMeanwhileStaysOutOfItsOpenHome) {
  ZoomProfiles::Default = Make<ZoomProfiles>();
  auto record = Castle(kPlayer);
  record->Castle()->BitState(1 << CastleSt_Fire);
  auto* castle = ShowAs<MapCastle>(record);
  auto& content = *static_cast<MapCastleContent*>(castle->baseContent);
  auto show = [&](bool visible) {
    castle->ForceInVisible(!visible);
    Settle();
    FinishLoads();
  };
  for (auto state : {Collapsiable::eCollapsibleState::Expanded, Collapsiable::eCollapsibleState::Collapsed}) {
    // Sets the state machine as well as sending the notice, so that both agree when the castle is
    // hidden and shown again.
    content.SetCollapsibleState(state);
    castle->Content()->OnCollapsibleStateChanged(int32_t(state));
    show(false);
    show(true);
    const bool open = state == Collapsiable::eCollapsibleState::Expanded;
    EXPECT_EQ(Model(castle) + Effects(castle), open ? "" : "Fort Fire ");
  }
}

TEST_F(CastleTest, ItsDialogGoesAfterItsTimeOrWithTheCastle) {
  auto* castle = ShowAs<MapCastle>(Castle());
  // Sends a dialog with its time: a positive number of seconds runs out, 0 closes it at once and
  // -1 leaves it open.
  auto say = [&](float seconds, EHeadUIType type = BountyMirrorPVPDialogue) {
    castle->EventHandler().Notify_ShowBuildingDialog(int32_t(type), "Hello", "", seconds);
  };
  say(1);
  Seconds(0.8f);
  // The second call starts the time afresh. The dialog is due at 1.8 seconds, so it is there at
  // 1.6 and gone at 2.1.
  say(1);
  Seconds(0.8f);
  EXPECT_TRUE(HasWidget(castle, BountyMirrorPVPDialogue));
  Seconds(0.5f);
  EXPECT_FALSE(HasWidget(castle, BountyMirrorPVPDialogue));
  say(1);
  say(0, CommonDialog);
  Seconds(1.2f);
  EXPECT_FALSE(HasWidget(castle, BountyMirrorPVPDialogue)) << "the end of another leaves it its time";
  say(1);
  // Must also cancel the end set by the call before, which would otherwise close the dialog after
  // 1 second.
  say(-1);
  Seconds(2);
  EXPECT_TRUE(HasWidget(castle, BountyMirrorPVPDialogue));
  say(0);
  EXPECT_FALSE(HasWidget(castle, BountyMirrorPVPDialogue));
  EXPECT_TRUE(Logged("BountyMirrorPVPTips Error"));  // the stand-in's widgets take no text
}

}  // namespace
}  // namespace SlgGame
