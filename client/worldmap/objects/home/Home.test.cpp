/*
 * Plays a castle's home through opening and folding, and with it the loading, switching, hiding
 * and animating of its building models. The Home fixture binds itself to the mod's events: a
 * request for child data is answered by adding buildings to the root, and reported state changes
 * are collected in states. A test gives its orders through the facade hooks or directly to root,
 * machine and models, moves time with Frames, and lets pending models arrive with FinishLoads.
 * Between the two it can act while a model is still on its way.
 */
#include "ecs/rendering/ScenePrefabInfo.h"
#include "engine/core/ClearMode.h"
#include "facade/BigScene.h"
#include "game/GameState.h"
#include "game/Profiles.h"
#include "host/draw/Material.h"
#include "host/draw/Renderer.h"
#include "host/draw/Shader.h"
#include "worldmap/objects/home/CollapsibleHelper.h"
#include "worldmap/objects/home/CollapsibleHomeBuildingImpl.h"
#include "worldmap/objects/home/CollapsibleMod.h"
#include "worldmap/objects/home/CollapsibleRoot.h"
#include "worldmap/objects/home/CollapsibleStateMachine.h"
#include "worldmap/objects/home/animation/CollapsibleAnimationMod.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/testing/KindsTest.h"
#include "worldmap/view/camera/CameraProfile.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/environment/CSTimeOfDayPrefab.h"

namespace SlgGame::Collapsiable {
namespace {

using enum eCollapsibleState;
using host::Vec3;
using Tag = CollapseModelTag;
using Move = eCollapsibleAnimationState;
using MapHooks = Velkin::BigSceneFx::Facade::Common;

// The own castle, and a hot-update half that answers with a hall, a wall and a house.
struct Home : KindsTest {
  static constexpr int64_t kHall = 1, kWall = 2, kHouse = 3;

  // Wall.prefab comes with its ScenePrefabInfo disabled, so one that is seen enabled was switched
  // on by the code under test. The castle's outer model is loaded here already; the hall and the
  // wall wait for Answer.
  Home()
      : KindsTest({{"home/Hall.prefab", R"({"components": {"BoxCollider": {"size": [4, 1, 2]}}, "children": [{"name": "Door"}]})"},
                   {"home/Plain.prefab", "{}"},
                   {"home/Lamps.prefab", R"({"components": {"CSTimeOfDayPrefab": {}}})"},
                   {"home/Wall.prefab", R"({"components": {"ScenePrefabInfo": {"enabled": false}}})"},
                   {"home/Smithy.prefab", R"({"children": [{"name": "Common_effect"},
                      {"name": "Roof", "tag": "ChangeColor", "components": {"MeshRenderer": {"materials": ["Stone.mat"]}}}]})"}}) {
    ZoomProfiles::Default = Make<ZoomProfiles>();
    ObjectsRig::Run(CollapsibleAnimationMod::Inst());
    own.id = kPlayer;
    MapCastle::MyCastle = &own;
    root = mod.GetCollapsibleRoot(kPlayer);
    root->ChildDataVersion = root->NewestChildDataVersion = 0;
    // Half size is the scale of the folded castle, the hall's 0.25 that of the open one; the morph
    // test runs between these two.
    Add(kPlayer, Tag::OuterMainBuilding, "Plain.prefab", 0.5f)->Show();
    mod.OnRequestChildData += {this, &Home::Answer};
    mod.OnCollapsibleStateChanged += {this, [this](int64_t, eCollapsibleState now, eCollapsibleState) { states.push_back(now); }};
    FinishLoads();
  }
  // A test that releases the root itself sets the pointer to null, and then there is nothing left
  // to release here.
  ~Home() override {
    if (root) root->Release();
    MapCastle::MyCastle = nullptr;
  }

  CollapsibleModel* Add(int64_t id, uint32_t tag, const char* name, float scale = 1, Vec3 at = Vec3(0)) {
    root->GetOrCreateNode(tag, "", true);
    CollapsibleModel* model = root->GetOrCreateModel(id, tag);
    model->ModelParam.ResName(name);
    model->ModelParam.SetScale(scale);
    model->ModelParam.Position(at);
    model->Version = 1;
    model->UseAutoGenKey = true;
    return model;
  }
  // With unanswered at 1, request 1 stops here (1 <= 1) and request 2 goes on. The versions are
  // raised last, when the models are already in the root.
  void Answer(CollapsibleRoot*) {
    if (++requests <= unanswered) return;
    Add(kHall, Tag::InnerMainBuilding, "Hall.prefab", 0.25f, {0, 0, 2});
    Add(kWall, Tag::Wall, "Wall.prefab");
    Add(kHouse, Tag::OtherChildBuilding, house, 1, {5, 0, 0});
    root->ChildDataVersion = root->NewestChildDataVersion = 1;
  }
  // The first Frames brings the machine to BeforeExpanding and starts the loads, FinishLoads
  // delivers them, and two more frames lead through Expanding to Expanded.
  void Open() {
    MapHooks::EnterHomeScene(true);
    Frames();
    FinishLoads();
    Frames(2);
  }
  CollapsibleModel* Loaded(const char* name = "Hall.prefab") {
    CollapsibleModel* model = Add(kHouse, Tag::OtherChildBuilding, name, 1, {5, 0, 0});
    model->Show();
    FinishLoads();
    return model;
  }
  // Needs a model whose object has loaded. The object is looked up at each call, because a switch
  // replaces it and a kept reference would show the old one.
  host::Transform& PlaceOf(int64_t id) { return *root->GetModel(id)->TryGetGameObject()->transform(); }

  CollapsibleMod& mod = CollapsibleMod::Inst();
  MapCastle own;
  CollapsibleRoot* root;
  std::vector<eCollapsibleState> states;
  const char* house = "Plain.prefab";
  int requests = 0, unanswered = 0;
};

TEST_F(Home, TheOwnCastleOpensAndFolds) {
  CollapsibleRoot* other = mod.GetCollapsibleRoot(kCastle);
  EXPECT_FALSE(other->StateMachine);
  EXPECT_FALSE(mod.ChangeCollapsibleRootID(kCastle, kPlayer));
  EXPECT_TRUE(Logged("which has a root"));
  other->Release();

  // Entering and leaving before a frame has passed cancel each other: not even BeforeExpanding is
  // reported.
  MapHooks::EnterHomeScene(true);
  MapHooks::ExitHomeScene();
  Frames();
  EXPECT_THAT(states, testing::IsEmpty());
  Open();
  EXPECT_THAT(states, testing::ElementsAre(BeforeExpanding, Expanding, Expanded));
  EXPECT_EQ(root->StateMachine->AimState, None);
  EXPECT_TRUE(root->GetModel(kHall)->IsRenderVisible() && !root->GetModel(kPlayer)->IsRenderVisible());
  EXPECT_EQ(profile->minDist, ZoomProfiles::Default->MinmumDistAfterEnterHome);

  // The lock keeps the town open over three frames and two requests to leave, yet its action runs
  // once, not once a frame.
  int held = 0, left = 0;
  root->IsLockCollapsing = true;
  root->LockCollapsingAction = {this, [&] { ++held; }};
  GameState::HomeState(EHomeState::InHome);
  Func<void> outside = [&] { ++left; };
  MapHooks::ExitHomeSceneEx(outside);
  MapHooks::ExitHomeSceneEx(outside);
  Frames(3);
  EXPECT_EQ(std::pair(root->CurrentState(), held), std::pair(Expanded, 1));

  root->IsLockCollapsing = false;
  Frames(2);
  // The callback was handed over twice and is invoked twice here, but the player leaves once, so
  // it must run a single time.
  mod.InvokeExitHomeCallBack();
  mod.InvokeExitHomeCallBack();
  EXPECT_EQ(std::pair(root->CurrentState(), left), std::pair(Collapsed, 1));
  EXPECT_TRUE(root->GetModel(kPlayer)->IsRenderVisible() && !root->GetModel(kHouse)->IsRenderVisible());
  EXPECT_EQ(root->GetModel(kHall)->Position(), CollapsibleModel::HidePosition);

  // The machine refuses to skip states: from Collapsed the way leads through BeforeExpanding and
  // Expanding.
  root->StateMachine->TransitionTo(Expanded);
  EXPECT_TRUE(Logged("can't transition from Collapsed to Expanded"));
}

// Going back needs no wait, since BeforeExpanding is complete at once when the direction is not
// forward. The models that arrive afterwards must not push the machine on, so Expanding is missing
// from the list.
TEST_F(Home, WhoTurnsBackWhileTheHousesLoadSeesNoneOfThem) {
  MapHooks::EnterHomeScene(true);
  Frames();
  MapHooks::ExitHomeScene();
  FinishLoads();
  Frames(2);
  EXPECT_THAT(states, testing::ElementsAre(BeforeExpanding, Collapsed));
}

// Clearing for a login has to drop two leftovers: the callback of a player who was waiting to
// leave, which would raise left to 1, and the static lock, which must not hold up the next town.
TEST_F(Home, TheNextWorldsOpensAndCallsNobodyWhoWaitedInThisOne) {
  int left = 0;
  GameState::HomeState(EHomeState::InHome);
  MapHooks::ExitHomeSceneEx([&] { ++left; });
  CollapsibleStateController::Locked = true;
  mod.Clear(ClearMode::ForLogin);
  mod.InvokeExitHomeCallBack();
  Open();
  EXPECT_EQ(std::pair(left, root->CurrentState()), std::pair(0, Expanded));
}

// At 19 seconds the unanswered request is still the only one, at 21 a second has gone out, so the
// wait for data ends between the two. The house then fails to load; it is logged as objid=3 and
// the town opens without it.
TEST_F(Home, ItAsksAgainForLateDataAndDoesNotWaitForAModelThatFailed) {
  unanswered = 1;
  house = "Missing.prefab";
  MapHooks::EnterHomeScene(true);
  Seconds(19);
  EXPECT_EQ(requests, 1);
  Seconds(2);
  EXPECT_EQ(requests, 2);
  Open();
  EXPECT_EQ(root->CurrentState(), Expanded);
  const std::string said = log.Take();
  for (const char* line : {"LoadingChildData Timeout", "have not loaded: CollapsibleModel: objid=3"})
    EXPECT_NE(said.find(line), said.npos) << line;
}

TEST_F(Home, AHookMayReleaseTheCastleInTheMiddleOfTheFrame) {
  root->IsLockCollapsing = true;
  // The root goes away inside a callback while the frame that called it is still running. The
  // pointer is cleared first, so the fixture cannot release it a second time.
  mod.OnRefreshDataVersion += {this, [this](CollapsibleRoot*) { std::exchange(root, nullptr)->Release(); }};
  Open();
  EXPECT_EQ(requests, 0);
  EXPECT_FALSE(mod.IsCentralObject(kPlayer));
  // A new root for the same id inherits nothing: it is folded, unlocked and without even the outer
  // model.
  root = mod.GetCollapsibleRoot(kPlayer);
  Frames();
  EXPECT_EQ(root->CurrentState(), Collapsed) << "nobody has asked the new one to open";
  EXPECT_FALSE(root->IsLockCollapsing);
  EXPECT_FALSE(root->GetModel(kPlayer));
}

TEST_F(Home, TheCastlesLampsAreOutWhileTheTownIsOpen) {
  auto areOut = [this](int64_t id) { return PlaceOf(id).GetComponent<Velkin::BigSceneFx::CSTimeOfDayPrefab>()->ForceHide(); };
  CollapsibleModel* castle = root->GetModel(kPlayer);
  castle->ChangeModel("Lamps.prefab", 0, nullptr);
  FinishLoads();
  std::vector<bool> out;
  mod.OnCollapsibleStateChanged += {this, [&](int64_t, eCollapsibleState, eCollapsibleState) { out.push_back(areOut(kPlayer)); }};
  Open();
  mod.OnCollapsibleStateChanged = nullptr;
  EXPECT_THAT(out, testing::ElementsAre(false, true, true));

  // The castle's old object is reused for the house, as the equal pointers show, and must not
  // bring its ForceHide along. The castle's next object has to be hidden anew, because the town is
  // still open.
  host::GameObject* lamps = castle->TryGetGameObject();
  castle->ChangeModel("Plain.prefab", 0, nullptr);
  FinishLoads();
  root->GetModel(kHouse)->ChangeModel("Lamps.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_EQ(root->GetModel(kHouse)->TryGetGameObject(), lamps);
  EXPECT_FALSE(areOut(kHouse)) << "another castle's by now";
  castle->SwitchModel("Lamps.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_TRUE(areOut(kPlayer)) << "it has grown";
}

// A switched wall is a fresh object that starts disabled, so it must be enabled again while the
// town is open. The new root merely loads ahead with its wall's node hidden, and there it must
// stay disabled.
TEST_F(Home, TheWallIsSeenInTheOpenTownOnly) {
  auto isSeen = [&] { return PlaceOf(kWall).GetComponent<ECS::ScenePrefabInfo>()->Enabled(); };
  Open();
  EXPECT_TRUE(isSeen());
  root->GetModel(kWall)->SwitchModel("Wall.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_TRUE(isSeen()) << "it was built up";
  root->Release();
  root = mod.GetCollapsibleRoot(kPlayer);
  Answer(root);
  root->LoadAllChildModel(nullptr);
  root->SetNodeRenderVisible(Tag::Wall, false);
  FinishLoads();
  EXPECT_FALSE(isSeen()) << "the next town's, which is being prepared";
}

TEST_F(Home, APreloadedTownThatNeverOpenedHidesNothingOfTheNextCastles) {
  Loaded();
  // Leaves the nodes hidden and one shrunk to a tenth when the root goes. If the next root took
  // that over, its house would be inactive and have a total scale of 0.1 instead of 1.
  root->SetAllNodeVisible(false);
  root->GetNode(Tag::OtherChildBuilding)->Transform()->LocalScale(Vec3(0.1f));
  root->Release();
  root = mod.GetCollapsibleRoot(kPlayer);
  host::GameObject* house = Loaded()->TryGetGameObject();
  EXPECT_TRUE(house->ActiveInHierarchy() && house->transform()->LossyScale().x == 1);
}

// The castle changes its id while its home is open. The same root must answer under 9, and its
// release must still give the camera the map's minimum distance back.
TEST_F(Home, AnotherServersIdLeavesNoCentreBehind) {
  Open();
  own.id = 9;
  ASSERT_EQ(mod.ChangeCollapsibleRootID(kPlayer, 9), root);
  EXPECT_TRUE(root->IsCentral && mod.IsNearestCentralObject(9));
  std::exchange(root, nullptr)->Release();
  EXPECT_EQ(profile->minDist, Velkin::BigSceneFx::MapLodProfiles::Default->Lod2_MinmumViewDist);
}

TEST_F(Home, TheViewDistanceDrivesTheMorph) {
  Open();
  // With Expanding as both state and aim, the machine stays in the morph and the distance alone
  // changes the picture.
  root->StateMachine->TransitionTo(Expanding);
  root->StateMachine->AimState = Expanding;
  struct Case {
    float distance, hallScale, hallZ, wallHeight, grass;
    bool inside;
  };
  // Scale and wall height lie on a straight line from distance 1 to 5. At 2.5 the share is (2.5 -
  // 1) / 4 = 0.375, so the hall has 0.25 + 0.375 * 0.25 = 0.34375 and the wall 0.4 * (1 - 0.375) =
  // 0.25. The grass follows no such line.
  for (Case at : {Case{1, 0.25f, 0.8f, 0.4f, 0.1f, true}, {2.5f, 0.34375f, 0, 0.25f, 0.25f, true}, {5, 0.5f, 0, 0, 1, false}}) {
    Zoom(at.distance);
    SCOPED_TRACE(at.distance);
    // Hall and castle must agree in size at each distance, or the exchange of one for the other
    // would be seen as a jump.
    EXPECT_NEAR(PlaceOf(kHall).LocalScale().x, at.hallScale, 0.002f);
    EXPECT_NEAR(PlaceOf(kPlayer).LossyScale().x, at.hallScale, 0.002f);
    EXPECT_NEAR(PlaceOf(kPlayer).Position().z, at.hallZ, 0.01f);
    EXPECT_NEAR(PlaceOf(kWall).LocalScale().y, at.wallHeight, 0.002f);
    EXPECT_NEAR(host::Shader::Globals().GetFloat("_GrassShrink"), at.grass, 0.002f);
    EXPECT_EQ(root->GetModel(kHall)->IsRenderVisible(), at.inside);
    EXPECT_NE(root->GetModel(kPlayer)->IsRenderVisible(), at.inside);
  }
}

TEST_F(Home, TheGrassGrowsBackWhenTheCastlesNewLookStillLoads) {
  Open();
  EXPECT_NEAR(host::Shader::Globals().GetFloat("_GrassShrink"), 0.1f, 0.002f);
  // No FinishLoads follows, so the castle's new object is missing during the whole fold. The grass
  // must return to exactly 1 all the same.
  root->GetModel(kPlayer)->ChangeModel("Hall.prefab", 0, nullptr);
  MapHooks::ExitHomeScene();
  Frames(3);
  EXPECT_EQ(root->CurrentState(), Collapsed);
  EXPECT_EQ(host::Shader::Globals().GetFloat("_GrassShrink"), 1);
}

TEST_F(Home, ItOpensOnceTheCastlesNewLookIsThere) {
  Answer(root);
  root->LoadAllChildModel(nullptr);
  FinishLoads();
  root->GetModel(kPlayer)->ChangeModel("Smithy.prefab", 0, nullptr);
  Open();
  EXPECT_EQ(root->CurrentState(), Expanded);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Home, ASwitchShowsTheOldModelUntilTheNewestHasCome) {
  CollapsibleModel* model = Loaded();
  host::GameObject* old = model->TryGetGameObject();
  int switched = 0;
  // The second switch overtakes the first: Farm must not appear, and the old object stays in view
  // until Plain comes at scale 2.
  model->SwitchModel("Farm.prefab", 0, nullptr);
  model->SwitchModel("Plain.prefab", 2, [&] { ++switched; });
  EXPECT_EQ(model->TryGetGameObject(), old);
  FinishLoads();
  EXPECT_EQ(switched, 1);
  EXPECT_TRUE(PlaceOf(kHouse).Name().starts_with("Plain") && model->IsVisible());
  EXPECT_EQ(PlaceOf(kHouse).LocalScale(), Vec3(2));

  // So it does where its castle grows, and where that is taken back meanwhile.
  auto become = [&](int version, const char* name) {
    model->ModelParam.ResName(name);
    model->Version = version;
    model->Show();
    return PlaceOf(kHouse).Name();
  };
  // Version 2 starts a load while Plain stays in view. Back at version 1, that load has lost its
  // purpose and Smithy must not appear when it arrives. The second attempt is left alone and goes
  // through.
  EXPECT_THAT(become(2, "Smithy.prefab"), testing::StartsWith("Plain"));
  become(1, "Plain.prefab");
  FinishLoads();
  EXPECT_THAT(PlaceOf(kHouse).Name(), testing::StartsWith("Plain"));
  become(2, "Smithy.prefab");
  FinishLoads();
  EXPECT_THAT(PlaceOf(kHouse).Name(), testing::StartsWith("Smithy"));

  model->SwitchModel("Missing.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_TRUE(Logged("keeps its model") && model->IsLoaded());

  // ChangeModel overrides a switch that is under way: Farm is dropped, and the count rises to 2
  // through the change's own callback.
  model->SwitchModel("Farm.prefab", 0, nullptr);
  model->ChangeModel("Hall.prefab", 3, [&] { ++switched; });
  FinishLoads();
  EXPECT_EQ(switched, 2);
  EXPECT_TRUE(PlaceOf(kHouse).Name().starts_with("Hall"));
  EXPECT_EQ(PlaceOf(kHouse).LocalScale(), Vec3(3));

  model->SwitchModel("Farm.prefab", 0, nullptr);
  model->Position({7, 0, 0});
  FinishLoads();
  EXPECT_EQ(model->Position(), Vec3(7, 0, 0)) << "moved meanwhile";

  // The player leaves his home before the new one has come.
  model->SwitchModel("Quarry.prefab", 0, nullptr);
  // Hidden in both ways during the load, unrendered and moved away. The arriving object has to
  // take over both, and a later ChangeModel must not bring it back into view.
  model->Hide(true);
  model->SetVisibleByPosition(false);
  FinishLoads();
  EXPECT_TRUE(PlaceOf(kHouse).Name().starts_with("Quarry"));
  EXPECT_FALSE(model->IsRenderVisible());
  EXPECT_EQ(model->Position(), CollapsibleModel::HidePosition);
  model->ChangeModel("Plain.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_FALSE(model->IsRenderVisible());
}

TEST_F(Home, ABuildingThatIsDoneBeforeThePlayerComesHomeWaitsForHimUnseen) {
  // Never shown, yet the switch loads it. It must stay unseen while the home is folded and in
  // BeforeExpanding; in Expanded a new building appears as soon as it has loaded.
  CollapsibleModel* model = Add(kHouse, Tag::OtherChildBuilding, "Plain.prefab");
  model->SwitchModel("Farm.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_TRUE(PlaceOf(kHouse).Name().starts_with("Farm"));
  EXPECT_FALSE(model->IsRenderVisible());
  root->StateMachine->TransitionTo(BeforeExpanding);
  Add(9, Tag::OtherChildBuilding, "Plain.prefab")->SwitchModel("Farm.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_FALSE(root->GetModel(9)->IsRenderVisible());
  Open();
  Add(10, Tag::OtherChildBuilding, "Plain.prefab")->SwitchModel("Farm.prefab", 0, nullptr);
  FinishLoads();
  EXPECT_TRUE(root->GetModel(10)->IsVisible()) << "the player is at home";
}

TEST_F(Home, ABuildingKeepsItsCastlesColourAndItsPlaceInFrontWhenItIsSwitched) {
  CollapsibleModel* model = Loaded("Smithy.prefab");
  const host::Color blue{0, 0, 1, 1};
  model->ChangeColor(blue, 0);
  model->SetZOffset(-2);
  // The first round looks at the loaded object, the second at its successor. Colour and offset
  // belong to the model, which has to apply them again to the object that a switch brings.
  for (bool switched : {false, true}) {
    if (switched) {
      model->SwitchModel("Smithy.prefab", 0, nullptr);
      FinishLoads();
    }
    const host::Material& roof = *PlaceOf(kHouse).Find("Roof")->GetComponent<host::Renderer>()->SharedMaterial();
    EXPECT_EQ(std::pair(roof.GetColor("_ChangeColor"), roof.GetFloat("_OffsetUnits")), std::pair(blue, -2.0f)) << switched;
  }
}

TEST_F(Home, ABuildingThatComesWhileTheTownIsBeingPreparedDoesNotHoldItUp) {
  MapHooks::EnterHomeScene(true);
  Frames();
  // Comes after the other loads have begun. The town opens without it and logs it as not loaded,
  // and the second FinishLoads still brings it in.
  Add(9, Tag::OtherChildBuilding, "Farm.prefab");
  FinishLoads();
  Frames(2);
  FinishLoads();
  EXPECT_EQ(root->CurrentState(), Expanded);
  EXPECT_TRUE(root->GetModel(9)->IsLoaded());
  EXPECT_TRUE(Logged("have not loaded: CollapsibleModel: objid=9"));
}

TEST_F(Home, SmokeShowsAndHidesWithItsBuilding) {
  auto smokes = [&] { return PlaceOf(kHouse).Find("Common_effect")->gameObject()->ActiveSelf(); };
  CollapsibleModel* model = Add(kHouse, Tag::OtherChildBuilding, "Smithy.prefab");
  model->Show();
  // Hide comes before there is an object, so the effect has to be switched off when the object
  // arrives.
  model->Hide(true);
  FinishLoads();
  EXPECT_FALSE(smokes()) << "it came while the home was shut";
  model->Show();
  for (bool switched : {false, true}) {
    if (switched) {
      model->SwitchModel("Smithy.prefab", 0, nullptr);
      FinishLoads();
    }
    EXPECT_TRUE(smokes());
    model->Hide(true);
    EXPECT_FALSE(smokes()) << switched;
    model->Show();
  }
}

TEST_F(Home, ABuildingIsFoundHiddenAndRemoved) {
  CollapsibleModel* model = Loaded();
  host::GameObject* door = PlaceOf(kHouse).Find("Door")->gameObject();
  EXPECT_TRUE(root->FindModel(door, true) == model && !root->FindModel(door, false));
  std::vector<int64_t> hit;
  // The box is 4 wide around x = 5 and spans 3 to 7. The rays at 5 and 6 hit it, the one at 20
  // misses, and the id is listed once despite two hits.
  for (float x : {5.0f, 6.0f, 20.0f}) root->Raycast(Vec3(x, 10, 0), Vec3(0, -1, 0), 0.1f, 20, hit);
  EXPECT_THAT(hit, testing::ElementsAre(kHouse));

  CollapsibleHomeBuildingImpl building;
  building.Attach(model);
  std::vector<bool> told;
  building.CollapsibleVisibleCallback([&](bool visible) { told.push_back(visible); });
  // The box begins at x = 3, so 2.9 leaves it visible and 3.1 hides it. At 4 nothing changes, and
  // the callback hears just false and then true.
  for (auto [radius, visible] : {std::pair(2.9f, true), {3.1f, false}, {4.0f, false}, {0.0f, true}}) {
    model->Node->SetHideArea(Vec3(0), radius);
    EXPECT_EQ(building.IsVisible(), visible) << radius;
  }
  EXPECT_THAT(told, testing::ElementsAre(false, true));
  EXPECT_EQ(building.Position(), Vec3(5, 0, 0));

  building.OnRemove();
  EXPECT_TRUE(!root->GetModel(kHouse) && !building.GameObject());

  building.Attach(Loaded());
  building.Release();
  building.OnRemove();
  EXPECT_FALSE(root->GetModel(kHouse)) << "one that was released first";
}

TEST_F(Home, ABuildingComesBackToItsPlaceThoughItsCastleHasMovedOrItStillLoads) {
  // Add gives a world position, which stays at 5 when the castle moves to 100. The second round
  // uses a local one instead, so the building returns at 100 + 5 = 105.
  for (bool byCastle : {false, true}) {
    root->Transform()->Position(Vec3(0));
    CollapsibleModel* model = Add(kHouse, Tag::OtherChildBuilding, "Plain.prefab", 1, {5, 0, 0});
    if (byCastle) {
      model->ModelParam.Clear();
      model->ModelParam.ResName("Plain.prefab");
      model->ModelParam.LocalPosition({5, 0, 0});
    }
    model->Show();
    model->Node->SetHideArea(Vec3(0), 0);
    FinishLoads();
    EXPECT_EQ(model->Position(), Vec3(5, 0, 0)) << byCastle;
    model->SetVisibleByPosition(false);
    root->Transform()->Position({100, 0, 0});
    model->SetVisibleByPosition(true);
    EXPECT_EQ(model->Position(), Vec3(byCastle ? 105 : 5, 0, 0));
    model->Node->RemoveModel(model);
  }
}

TEST_F(Home, ABuildingThatJumpsAgainLandsWhereItStandsAndOneThatIsHiddenMeanwhileStaysSo) {
  CollapsibleModel* model = Loaded();
  CollapsibleHomeBuildingImpl building;
  building.Attach(model);
  for (bool hidden : {false, true}) {
    // Five frames of 0.1 reach the middle of the jump. A second jump from there must still land on
    // the ground, not at the height where it began. After hiding, the end of the jump may not pull
    // the building back from HidePosition.
    model->DoJump(2, 1);
    Frames(5, 0.1f);
    EXPECT_GT(model->Position().y, 1);
    if (hidden) building.SetVisible(false, false);
    else model->DoJump(2, 1);
    Frames(12, 0.1f);
    EXPECT_EQ(model->Position(), hidden ? model->HidePosition : Vec3(5, 0, 0));
    EXPECT_EQ(building.IsVisible(), !hidden);
  }
}

TEST_F(Home, AnimationsWaitForTheModelAndAJumpIsNotInterrupted) {
  auto slide = std::make_shared<TransformAnimationInfo>();
  slide->Duration = 1;
  slide->FromPos = {0, 9, 0};
  slide->ToPos = {4, 9, 0};
  slide->MovingAxisFlag = slide->AxisIgnore_Y;
  // The config has to be listed before Add makes the node. The list is static, so it is emptied
  // right afterwards to keep the slide from other nodes.
  CollapsibleHelper::DefulatNodeConfigs.emplace_back(Tag::OtherChildBuilding, "", Vec3(0), host::Quat(1, 0, 0, 0), false)
      .SetModelAnimation(Move::Expanding, slide);
  Add(kHouse, Tag::OtherChildBuilding, "Plain.prefab");
  CollapsibleHelper::DefulatNodeConfigs.clear();
  root->PlayAnimations(Move::Expanding, Tag::OtherChildBuilding);
  Loaded("Plain.prefab");
  Frames(2, 0.25f);
  EXPECT_EQ(PlaceOf(kHouse).LocalPosition(), Vec3(2, 0, 0));
  Frames(3, 0.25f);
  EXPECT_FALSE(root->HasAnimationPlaying());

  JumpAnimationInfo jump;
  jump.Duration = 1;
  jump.G = 8;
  auto player = std::make_shared<CollapsibleAnimationPlayer>();
  player->AddAnim(Move::Jump, jump.Create());
  player->AddAnim(Move::Expanding, slide->Create());
  player->BindGameObject(PlaceOf(kHouse).gameObject());
  player->PlayAnimation(Move::Jump);
  player->PlayAnimationQueued(Move::Jump);
  // Refused, not queued: x stays at 4, whereas the slide would start again from 0, and nothing
  // plays after the second jump.
  player->PlayAnimation(Move::Expanding);
  // With G = 8 and one second, the start speed is 4. At 0.5 the height is 2 - 1 = 1, at 1 it is 4
  // - 4 = 0, and the queued jump repeats both.
  for (float height : {1, 0, 1, 0}) {
    Frames(2, 0.25f);
    EXPECT_EQ(PlaceOf(kHouse).LocalPosition(), Vec3(4, height, 0));
  }
  EXPECT_FALSE(player->IsAnimationPlaying());
  player->PlayAnimation(Move::Jump);
  Frames(2, 0.25f);
  player->StopAnimation();
  EXPECT_EQ(PlaceOf(kHouse).LocalPosition().y, 0) << "stopped in the air";

  FloatingAnimationInfo bob;
  bob.Duration = 1;
  bob.OffsetMax = 1;
  player->AddAnim(Move::Floating, bob.Create());
  // Half of a one-second rise to 1 gives 0.5. From the second round on, the part already hangs at
  // 0.5 when it starts; taken as the ground, that would give 1.
  for (bool stopped : {false, true, false}) {
    if (stopped) player->StopAnimation();
    player->PlayAnimation(Move::Floating);
    player->PlayAnimation(Move::Floating);
    Frames(2, 0.25f);
    EXPECT_EQ(PlaceOf(kHouse).LocalPosition().y, 0.5f) << "each time the home opens";
  }
  player->StopAnimation();

  player->PlayAnimation(Move::Jump);
  CollapsibleAnimationMod::Inst().Dispose();
  EXPECT_FALSE(root->HasAnimationPlaying()) << "or the home would wait for it after a restart";
}

}  // namespace
}  // namespace SlgGame::Collapsiable
