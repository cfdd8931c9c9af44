/*
 * Drives layers, content queues, contents and tasks through the scene fixture and checks them by
 * what the probes note down. A probe notes its hooks as "name.word", a function in `then` runs
 * inside the hook of that word, and Heard hands out the notes so far and starts afresh, as
 * log.Take does for log lines. OnVisible only queues a content, so init and show need a frame to
 * run, whereas a hide is noted at once and the release follows in a later pass. Much of what is
 * tested is hooks that change the very lists being worked through.
 */
#include "worldmap/scene/contents/VkContent.h"
#include "worldmap/scene/events/SceneEvents.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/WaitContentLoadedTask.h"
#include "worldmap/scene/pools/ObjectPool.h"
#include "worldmap/scene/testing/SceneTest.h"
#include "worldmap/view/camera/CameraControlComponent.h"

using namespace Velkin::BigSceneFx;
using Velkin::Resources::LoadPriority;
using enum EContentReleaseMode;

namespace {

struct Layers : SceneTest {
  ContentSystem& queues = ContentSystem::Inst();
};

TEST_F(Layers, AreNamedNumberedAndLimited) {
  using enum SlgGame::eMapObjType;
  // The map comes with layers 0 to 8, so this one gets id 9, and its name comes from the first of
  // the two types.
  Layer* castles = layers.CreateMapObjLayer(nullptr, layers.GetLayer("LayerStatic"), {Castle, City});
  EXPECT_EQ(Format("{0} {1} {2}", castles->Name, castles->ID, castles->ParentLayer->Name), "LayerCastle 9 LayerStatic");
  EXPECT_TRUE(layers.GetLayer(City) == castles && !layers.GetLayer(March) && !layers.GetLayer(10) && !layers.GetLayer(-1));
  EXPECT_THROW(layers.CreateMapObjLayer(nullptr, nullptr, {March, City}), std::invalid_argument);
  while (layers.LayerCount() < 64) layers.CreateLayer(Format("Layer{0}", layers.LayerCount()));
  // One refusal for each rule. The list is full by now, yet LayerTerrain is reported as taken,
  // because the name is checked before the limit.
  EXPECT_FALSE(layers.CreateLayer("Terrain") || layers.CreateLayer("LayerTerrain") || layers.CreateLayer("LayerMore"));
  EXPECT_EQ(
      log.Take(),
      "[LayerSystem.CreateLayer] layer name must startwith ‘Layer’ : Terrain\n[LayerSystem.CreateLayer] layer name exist : LayerTerrain\n"
      "[LayerSystem.CreateLayer] layer num beyond limit: 64\n");

  scene.SetLayerVisibleByMask(uint64_t(1) << 40);
  EXPECT_TRUE(scene.GetLayerVisible(40) && !scene.GetLayerVisible(8) && scene.LayerFilter() == uint64_t(1) << 40);
  // Layer 2 is taken out of control, so showing it neither sets its bit nor asks for a forced
  // load. Layer 1 below does both.
  scene.SetUnControlLayerFilter(1 << 2);
  scene.SetLayerVisible(2, true, true);
  EXPECT_FALSE(queues.ForceCompleteLoadingNextFrame());
  scene.SetLayerVisible(1, true, true);
  // Bit 40 is left from the mask and bit 1 was just set; bit 9, the castle layer's, came along
  // with layer 1.
  EXPECT_EQ(scene.LayerFilter(), uint64_t(1) << 40 | 1 << 9 | 1 << 1);
  EXPECT_TRUE(queues.ForceCompleteLoadingNextFrame());
  Frames(2);

  scene.SetNodeTagFilter(1);
  map->UnloadBigScene();
  Enter();
  scene.SetLayerVisible(2, false, false);
  // Nothing carries over to the next map: the node filter is back to 0, the layer filter lacks
  // only the bit just hidden, and layer 2 can be controlled again.
  EXPECT_EQ(std::pair(scene.LayerFilter(), scene.GetNodeFilterMask()), std::pair(~uint64_t(1 << 2), 0u)) << "another map";
}

TEST_F(Layers, KeepContentsByKey) {
  Layer *layer = AddLayer("LayerA"), *other = AddLayer("LayerB");
  Probe &a = AddProbe("a", layer, 1), &b = AddProbe("b", layer, 2), &c = AddProbe("c", layer, 3);
  EXPECT_THROW(AddProbe("d", layer, 1), std::invalid_argument);
  // The first call moves c from key 3 to key 4, so the second finds nothing under 3. The third
  // fails because a holds key 1, and that is the one that is logged.
  EXPECT_TRUE(layer->SetContentId(3, 4) && !layer->SetContentId(3, 5) && !layer->SetContentId(4, 1));
  EXPECT_TRUE(Logged("LayerA has key 1 already"));
  b.OnVisible();
  Frames();
  layer->RemoveContent(&b);
  // The second removal must do nothing, so b.free is heard once.
  layer->RemoveContent(&b);
  EXPECT_EQ(Heard(), "b.init b.show b.hide b.release b.free ");
  EXPECT_EQ(layer->GetContentList(), (std::vector<Content*>{&a, &c}));
  // The list closes the gap that b left, which moves c from index 2 to index 1, and c is found
  // under its new key.
  EXPECT_TRUE(c.IndexInLayer == 1 && layer->GetContentByKey(4) == &c && !layer->GetContentByKey(2));
  other->AddContent(&b);
  // A content that was removed can join another layer and then belongs to that layer's queue.
  EXPECT_EQ(b.ContentQueueIndex, other->ContentQueueIndex());
}

TEST_F(Layers, AHandlerMakesAndTellsContents) {
  // Makes a content for key 1 alone and opens the radius table to the test. `made` has no initial
  // value, so it must be set before key 1 comes into view.
  struct Lazy : LayerLogicHandler {
    Content* LazyCreateContent(int64_t key) override { return key == 1 ? made : nullptr; }
    using LayerLogicHandler::_cullingRadiusPerLayer;
    Content* made;
  };
  Layer* parent = AddLayer("LayerParent", {.loadPriority = LoadPriority::Prior, .delayReleaseTime = 7});
  // This layer has no profile of its own, so it is set up from that of LayerParent.
  Layer* layer = layers.CreateLayer("LayerChild", std::make_unique<Lazy>(), parent);
  layer->Init({});
  auto& handler = static_cast<Lazy&>(*layer->LogicHandler());
  Probe& a = AddProbe("a");
  handler.made = &a;
  // Two errors are due: key 1 isn't made just to be hidden, and key 2 comes into view but the
  // handler has nothing for it.
  handler.ProcessCullingResult(1, false);
  handler.ProcessCullingResult(2, true);
  EXPECT_EQ(std::ranges::count(log.Take(), '\n'), 2);
  // The parent's handler doesn't own this layer, so the call goes by way of the lookup by id and
  // ends in the child's handler, which makes a.
  parent->LogicHandler()->DefaultCullingResultChangedHandler(layer->ID, 1, true);
  // Comes too early to have an effect: a isn't shown yet and doesn't want updates, so neither a
  // hit nor an update is heard below.
  handler.ProcessRaycastHitResult(1, true);
  a.then["show"] = [&] { a.NeedUpdate(true); };
  Frames();
  EXPECT_EQ(Heard(), "a.init a.show ");
  // Priority and delay come from the parent's profile, but the queue is the child's own, made
  // right after the parent's.
  EXPECT_TRUE(a.Priority == LoadPriority::Prior && a.DelayReleaseTime == 7 &&
              layer->ContentQueueIndex() == parent->ContentQueueIndex() + 1);
  // Now a wants updates, so the hit turns them on and the miss turns them off: two frames give one
  // a.update.
  handler.ProcessRaycastHitResult(1, true);
  Frames();
  handler.ProcessRaycastHitResult(1, false);
  Frames();
  EXPECT_EQ(Heard(), "a.hit a.update a.missed ");

  layer->MaxCullingRadius = 3;
  layers.CreateLayer("LayerNarrow", nullptr, layer);
  layers.CreateLayer("LayerWide", nullptr, layer)->MaxCullingRadius = 8;
  handler.InitCullingConfig();
  // The last three slots belong to LayerChild, LayerNarrow and LayerWide. Narrow sets no radius
  // and takes the owner's 3, while Wide keeps its 8.
  EXPECT_THAT(std::span(handler._cullingRadiusPerLayer).last(3), testing::ElementsAre(3, 3, 8));
}

TEST_F(Layers, WithoutQueueOrHandlerShowNothingAndSayItOnce) {
  Layer *bare = layers.CreateLayer("LayerBare"),
        *unlisted = layers.CreateLayer("LayerUnlisted", std::make_unique<CommonLayerHandler>());
  unlisted->Init({});
  // Two rounds with different keys, though each complaint may appear once only. LayerBare lacks a
  // handler; LayerUnlisted has one but no profile, and so no queue.
  for (int id : {1, 2}) {
    AddProbe("a", unlisted, id);
    NodeHelper::OnNodeVisible(bare->ID, id);
    NodeHelper::OnNodeVisible(unlisted->ID, id);
    NodeHelper::OnNodeInVisible(unlisted->ID, id);
  }
  Frames();
  EXPECT_EQ(
      Heard() + log.Take(),
      "InitLayerConfig not found layer: LayerUnlisted\n[Layer] LayerBare has no handler that was built: nothing in it is shown\n"
      "[Layer] LayerUnlisted has no content queue: nothing in it is shown\n");
}

TEST_F(Layers, TheBudgetServesTheHighestPriorityAndTheNearestFirst) {
  Layer* low = AddLayer("LayerLow", {.sortType = ContentSortType::SortByPriority});
  Layer* high = AddLayer("LayerHigh", {.loadPriority = LoadPriority::MostPrior, .sortType = ContentSortType::SortByViewDistance});
  // Each show moves the clock on by 7 ms, so two of them use up a frame's budget and the order of
  // the notes tells who was served first.
  auto slow = [&](const char* name, Layer* layer, float x, LoadPriority priority = LoadPriority::Default) {
    Probe& probe = AddProbe(name, layer);
    probe.position = scene.currentKnow.TargetViewPos + Vec3(x, 0, 0);
    probe.Priority = priority;
    probe.then["show"] = [] { host::Clock::Advance(0.007); };
    probe.OnVisible();
  };
  slow("urgent", low, 0, LoadPriority::Prior);
  slow("plain", low, 0);
  slow("near", high, 1);
  slow("lost", high, NAN);
  slow("far", high, -9);
  Frames();
  // The high queue goes first although low was filled before it, and near at distance 1 precedes
  // far at 9.
  EXPECT_EQ(Heard(), "near.init near.show far.init far.show ");
  Frames();
  // A distance that isn't a number sorts last but is still served. Then comes the low queue, where
  // urgent passes plain by its priority; plain is left waiting.
  EXPECT_EQ(Heard(), "lost.init lost.show urgent.init urgent.show ");

  // In the second frame the map hears of another level.
  queues.ForceCompleteLoadingNextFrame(true);
  Control().ResetPos(kStart, 300);
  // Five contents join before each frame. The first frame is forced and loads them along with
  // plain, leaving 0. The second loads none and leaves 5. The third clears all ten. The fourth is
  // back on the budget, loads two and leaves 3.
  for (size_t waiting : {0, 5, 0, 3}) {
    for (int i = 0; i < 5; ++i) slow("more", low, 0);
    Frames();
    int showing, loading, unloading;
    queues.GetCounts(low->ContentQueueIndex(), showing, loading, unloading);
    EXPECT_EQ(loading, waiting);
  }
}

TEST_F(Layers, HiddenContentsGoByTheirRule) {
  Layer *timed = AddLayer("LayerTimed", {.delayReleaseTime = 2}), *quick = AddLayer("LayerQuick", {.releaseMode = Immediate});
  Probe &a = AddProbe("a", timed), &unseen = AddProbe("unseen", quick);
  a.OnVisible();
  unseen.OnVisible();
  // Hidden before a frame could load it, so it is released without init, show or hide.
  unseen.OnInvisible();
  Seconds(0.3f);
  EXPECT_EQ(Heard(), "a.init a.show unseen.release ");
  a.OnInvisible();
  Seconds(1.5f);
  // Coming back into view ends the delay. The two hidden spells of 1.5 s add up to 3 s, but
  // neither reaches 2 s by itself, so nothing is released yet.
  a.OnVisible();
  Frames();
  a.OnInvisible();
  Seconds(1.5f);
  // Hiding what is hidden already doesn't start the delay again: 1.5 s and the 0.8 s below make
  // 2.3 s, past the limit of 2, and a is released.
  a.OnInvisible();
  EXPECT_EQ(Heard(), "a.hide a.show a.hide ");
  Seconds(0.8f);
  // A released content has to go through init again before it can show.
  a.OnVisible();
  Frames();
  EXPECT_EQ(Heard(), "a.release a.init a.show ");

  Layer* placed = AddLayer("LayerPlaced", {.releaseMode = DelayReleaseByTimeAndPos});
  AddProbe("b", placed, 1);
  NodeHelper::CreateNode(1, placed->ID, kStart.x, 105, kStart.z, 1, false);
  Cull();
  // Time alone isn't enough under this rule: after 3 s with the view 30 away b is still kept, and
  // at 40 it goes within 0.3 s.
  LookAt(kStart + Vec3(30, 0, 0));
  Seconds(3);
  EXPECT_EQ(Heard(), "b.init b.show b.hide ");
  LookAt(kStart + Vec3(40, 0, 0));
  Seconds(0.3f);
  EXPECT_EQ(Heard(), "b.release ");
}

TEST_F(Layers, HooksMayChangeTheQueues) {
  Layer* layer = AddLayer("LayerA", {.releaseMode = Immediate});
  Probe &a = AddProbe("a", layer), &b = AddProbe("b", layer), &c = AddProbe("c", layer), &d = AddProbe("d", layer);
  for (Probe* probe : {&a, &b, &c, &d}) {
    probe->NeedUpdate(true);
    probe->UpdatePerframe = true;
  }
  a.OnVisible();
  b.OnVisible();
  c.OnVisible();
  // The queue serves the latest arrival first, so c leads. It removes itself during its own init
  // and must not be shown after that, while d, queued from the same hook, is loaded in this pass
  // ahead of b and a.
  c.then["init"] = [&] {
    layer->RemoveContent(&c);
    d.OnVisible();
  };
  // Removes b in the middle of the update pass, before its turn: b gets no update, but a behind it
  // still does.
  d.then["update"] = [&] { layer->RemoveContent(&b); };
  Frames();
  EXPECT_EQ(Heard(),
            "c.init c.release c.free d.init d.show b.init b.show a.init a.show d.update b.hide b.release b.free a.update ");

  // Hides a before the event gets to it, so a hears no hit. Only one of the two calls below
  // reaches d, as the single d.hit shows.
  d.then["hit"] = [&] { a.OnInvisible(); };
  SlgGame::CenteralRaycastHitChangedEvent event;
  event.IsHit = true;
  layers.Root()->NotifyShowingContent(event, 1, true);
  layer->NotifyAllContent(event, 2, false);
  EXPECT_EQ(Heard(), "d.hit a.hide ");
  std::vector<Content*> all;
  layer->CollectAllContent(all, 1, false);
  // Collecting takes in the hidden a as well.
  EXPECT_EQ(all, (std::vector<Content*>{&d, &a}));

  d.UpdatePerframe = false;
  // The removal comes from within the release itself, which must not run a second time.
  a.then["release"] = [&] { layer->RemoveContent(&a); };
  Seconds(0.3f);
  EXPECT_EQ(Heard(), "a.release a.free ");
  // The same for hide: OnDispose starts it, the hook removes d, and each step is still heard once.
  d.then["hide"] = [&] { layer->RemoveContent(&d); };
  d.OnDispose();
  EXPECT_EQ(Heard(), "d.hide d.release d.free ");
}

TEST_F(Layers, AContentThatShowsItselfAnewWaitsForTheNextFrame) {
  Layer* layer = AddLayer("LayerA");
  // Hides and shows itself again at the end of each show, so it is back in the queue before its
  // turn is over.
  struct Blinking : Probe {
    using Probe::Probe;
    void OnShow() override {
      Probe::OnShow();
      OnInvisible();
      OnVisible();
    }
  } blinking("a", heard);
  layer->AddContent(&blinking);
  AddProbe("b", layer).OnVisible();
  blinking.OnVisible();
  // A forced pass goes on until the queue is done. If it took the returning content again it would
  // never end, so a gets one turn and b still gets its own.
  queues.ForceCompleteLoadingNextFrame(true);
  Frames();
  EXPECT_EQ(Heard(), "a.init a.show a.hide b.init b.show ");
  // The layer holds a mere pointer to this local, which must be out of it before the test returns.
  layer->RemoveContent(&blinking);
}

TEST_F(Layers, AContentThatReturnsAsItIsReleasedWaitsForTheNextPass) {
  Layer* layer = AddLayer("LayerA", {.releaseMode = Immediate});
  Probe &a = AddProbe("a", layer), &b = AddProbe("b", layer);
  // Arms itself again at each release and asks for the next one straight away. The forced pass
  // below must release a once and go on to b.
  std::function<void()> again = [&] {
    a.then["release"] = again;
    a.OnVisible();
    a.OnInvisible();
  };
  again();
  b.OnVisible();
  b.OnInvisible();
  queues.ForceCompleteUnloadingNextFrame(true);
  Frames();
  EXPECT_EQ(Heard(), "a.release b.release ");
  // The hook refers to locals of this test, so it is dropped before they go.
  a.then.clear();
}

TEST_F(Layers, AContentThatFailsHoldsUpNoOther) {
  Layer* layer = AddLayer("LayerA");
  Probe &bad = AddProbe("bad", layer), &good = AddProbe("good", layer);
  for (Probe* probe : {&good, &bad}) {
    probe->NeedUpdate(true);
    probe->UpdatePerframe = true;
    probe->OnVisible();
  }
  // Each hook notes its word and then throws. The failure is logged, and the content still goes on
  // to its next step: bad.show follows the failed bad.init.
  for (const char* word : {"init", "show", "update", "release"}) bad.then[word] = [word] { throw std::runtime_error(word); };
  Probe& late = AddProbe("late");
  // Brings a new content into the layer while that layer is being emptied; it has to be freed too,
  // as late.free shows.
  good.then["free"] = [&] { layer->AddContent(&late); };
  Frames();
  EXPECT_EQ(Heard(), "bad.init bad.show good.init good.show bad.update good.update ");
  map->UnloadBigScene();
  EXPECT_EQ(Heard(), "bad.hide bad.release bad.free good.hide good.release good.free late.free ");
  // One line for each of the four hooks that threw.
  EXPECT_EQ(std::ranges::count(log.Take(), '\n'), 4);
  Enter();
  // LayerA went with the old map, so only the map's own layers 0 to 8 are there.
  EXPECT_EQ(layers.LayerCount(), 9);
}

// Runs the test below once for each hook from which the map is unloaded.
struct LeavingTheMap : Layers, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(FromAHook, LeavingTheMap, testing::Values("init", "show", "update", "hit", "release"));

TEST_P(LeavingTheMap, EndsThePass) {
  Layer* layer = AddLayer("LayerA", {.releaseMode = Immediate});
  Probe &a = AddProbe("a", layer), &b = AddProbe("b", layer);
  for (Probe* probe : {&a, &b}) {
    probe->NeedUpdate(true);
    probe->UpdatePerframe = true;
    probe->OnVisible();
  }
  // b became visible last and is loaded first, so the map goes while a is still waiting. Heard
  // drops what the unloading itself notes; whatever is noted later is an error.
  b.then[GetParam()] = [&] {
    map->UnloadBigScene();
    Heard();
  };
  // The steps from here on reach the hooks in turn: the frame runs init, show and update, the
  // event runs hit, and hiding b leads to release. Those that come after the unloading must have
  // no effect.
  Frames();
  SlgGame::CenteralRaycastHitChangedEvent event;
  event.IsHit = true;
  layer->NotifyAllContent(event, 1, true);
  b.OnInvisible();
  Seconds(0.3f);
  EXPECT_EQ(Heard() + log.Take(), "");
  EXPECT_FALSE(layers.CreateLayer("LayerLate") || layers.Root());
  EXPECT_TRUE(Logged("no map is loaded : LayerLate"));
}

TEST_F(Layers, AChildCatchesUpWithItsParent) {
  using enum eViewContentState;
  // Each row gives the parent's state, the child's and the calls that bring the child level. Under
  // a hidden parent a new child is only initialised, while a showing one is hidden. In each case
  // the child ends in the parent's state.
  for (auto [parentState, childState, calls] : {std::tuple{Showing, Null, "c.init c.show "},
                                                {Hide, Null, "c.init "},
                                                {Hide, Inited, ""},
                                                {Hide, Showing, "c.hide "},
                                                {Released, Null, ""},
                                                {Released, Showing, "c.hide c.release "}}) {
    Probe &parent = AddProbe("p"), &child = AddProbe("c");
    parent.ViewState(parentState);
    child.ViewState(childState);
    parent.AddChild(&child);
    EXPECT_EQ(Heard() + NameOf(child.ViewState()), std::string(calls) + NameOf(parentState));
  }
  Probe &parent = AddProbe("p"), &child = AddProbe("c", AddLayer("LayerA"));
  child.ViewState(Hide);
  EXPECT_THROW(parent.AddChild(&child), std::logic_error);
  child.DisposeEvent = Note("disposed");
  // The child stays with its parent in spite of the throw, so disposing of the parent disposes of
  // the child too.
  parent.OnDispose();
  EXPECT_EQ(Heard(), "disposed c.free ");
  EXPECT_TRUE(parent.IsCollideWith(kStart + Vec3(1.9f, 50, 0), 3, 1) && !parent.IsCollideWith(kStart + Vec3(0, 0, 1), 3, 1));
}

TEST_F(Layers, AChildThatAHookAddsFollowsItsParentToo) {
  Layer* layer = AddLayer("LayerA");
  for (const char* hook : {"show", "hide"}) {
    Probe &castle = AddProbe("castle", layer), &flag = AddProbe("flag"), &smoke = AddProbe("smoke");
    castle.AddChild(&flag);
    // Adds a sibling while the castle is passing its new state on to its children; the newcomer
    // must get that state as well.
    flag.then[hook] = [&] { castle.AddChild(&smoke); };
    castle.OnVisible();
    Frames();
    // In the round for "hide" smoke isn't added until the castle hides, so there is nothing to
    // check yet.
    if (smoke.Parent()) EXPECT_EQ(smoke.ViewState(), eViewContentState::Showing);
    castle.OnInvisible();
    EXPECT_EQ(smoke.ViewState(), eViewContentState::Hide) << hook;
    castle.RemoveAllChild(false);
  }
  Heard();
}

TEST_F(Layers, WhatIsTakenOffTheMapStaysAwayThoughItsHooksAskForIt) {
  Layer* layer = AddLayer("LayerA");
  for (const char* hook : {"hide", "release"}) {
    Probe& unit = AddProbe("unit", layer);
    unit.OnVisible();
    Frames();
    // Asks to be shown again in the middle of its removal. The request must be lost: two frames
    // later unit.free is still the last note.
    unit.then[hook] = [&] { unit.OnVisible(); };
    layer->RemoveContent(&unit);
    Frames(2);
    EXPECT_EQ(Heard(), "unit.init unit.show unit.hide unit.release unit.free ");
  }
}

TEST_F(Layers, AHookMayTakeAContentFromItsParent) {
  Probe &parent = AddProbe("p"), &a = AddProbe("a"), &b = AddProbe("b");
  parent.AddChild(&a);
  parent.AddChild(&b);
  // Takes a out of the list that the parent is going through; b must not be skipped for it.
  a.then["hide"] = [&] { parent.RemoveChild(&a); };
  parent.OnHide();
  EXPECT_EQ(Heard(), "a.hide b.hide p.hide ");

  auto owned = std::make_unique<Probe>("owned", heard);
  parent.AddChild(owned.get());
  // The event destroys the child, so the parent must not touch it after raising it.
  owned->DisposeEvent = [&] { owned.reset(); };
  parent.OnDispose();
  EXPECT_EQ(parent.ChildCount(), 0);
}

TEST_F(Layers, APooledContentForgetsItsLastUser) {
  Layer* layer = AddLayer("LayerA");
  auto& pool = ObjectPool<VkContent>::Inst();
  VkContent* content = pool.CreateObject();
  Probe& parent = AddProbe("p");
  parent.AddChild(content);
  content->VisibleEvent += Note("first user");
  layer->AddContent(content);
  layer->RemoveContent(content);
  // The pool has to hand out the same object, or the checks below would prove nothing.
  ASSERT_EQ(pool.CreateObject(), content);
  content->OnInit();
  parent.OnRelease();
  // The former parent's release doesn't reach the content, so it no longer counts as a child.
  EXPECT_EQ(content->ViewState(), eViewContentState::Inited);
  layer->AddContent(content);
  content->OnVisible();
  // Nothing is heard from the first user's VisibleEvent, so its callback went with it.
  EXPECT_EQ(Heard(), "p.release ");
  layer->RemoveContent(content);
}

TEST_F(Layers, RunTasksUntilTheyAreOver) {
  // Runs whatever `step` holds at the time, so the test can change task lists from inside a pass.
  struct Chore : TaskBase {
    void Execute_OnUpdate() override { step(); }
    std::function<void()> step;
  };
  Layer* layer = AddLayer("LayerA");
  Probe& a = AddProbe("a", layer);
  auto patient = std::make_shared<WaitContentLoadedTask>(), hasty = std::make_shared<WaitContentLoadedTask>();
  patient->AddContent(&a);
  patient->CompleteCallback = Note("loaded");
  hasty->AddContent(&a);
  hasty->CompleteCallback = Note("gave up");
  hasty->MaxWaitTime = 1;
  auto chore = std::make_shared<Chore>();
  // Adds one task, takes itself off and then fails. Both changes must hold in spite of the
  // exception, and the step must not run again.
  chore->step = [&, self = chore.get()] {
    layer->AddTask(patient);
    layer->RemoveTask(self);
    throw std::runtime_error("boom");
  };
  layer->AddTask(chore);
  layer->AddTask(hasty);
  layer->AddTask(hasty);
  EXPECT_TRUE(Logged("Already Exist Task: WaitContentLoadedTask"));
  Seconds(0.9f);
  // One log line and no callback: the chore ran once, and after 0.9 s hasty is still within its 1
  // s.
  EXPECT_THAT(Heard() + log.Take(), testing::MatchesRegex(".TaskList.RunOnUpdate. task=Chore, ex=.*boom \n"));
  // Brings the wait to about 1.2 s, so hasty gives up while patient stays until a is loaded.
  Seconds(0.3f);
  a.OnVisible();
  Frames(2);
  EXPECT_EQ(Heard(), "gave up a.init a.show loaded ");
  EXPECT_EQ(layer->TaskList()->Count(), 0);
  patient->AddContent(&AddProbe("b", layer));
  patient->CompleteCallback = Note("loaded");
  layer->AddTask(patient);
  Frames(2);
  EXPECT_EQ(Heard() + ToText(layer->TaskList()->Count()), "1") << "a task that is used again waits again";

  // A list by itself, with its passes called by hand, so that changes can be placed between them.
  TaskList tasks;
  auto unwanted = std::make_shared<Chore>();
  unwanted->step = [] {};
  chore->step = [&] { tasks.AddTask(unwanted); };
  tasks.AddTask(chore);
  tasks.RunOnUpdate();
  // The addition is still pending here and is dropped before the late pass would take it in; only
  // the chore remains.
  tasks.RemoveTask(unwanted.get());
  tasks.RunOnLateUpdate();
  EXPECT_EQ(tasks.Count(), 1) << "it was taken back in the same frame";
  chore->step = [&] {
    tasks.AddTask(unwanted);
    tasks.RemoveTask(unwanted.get());
    tasks.AddTask(unwanted);
  };
  tasks.RunOnUpdate();
  tasks.RunOnLateUpdate();
  EXPECT_EQ(tasks.Count(), 2) << "and is wanted after all";
  // The task is in the list by now, so the removal is only a mark, and adding it again wipes the
  // mark.
  chore->step = [&] {
    tasks.RemoveTask(unwanted.get());
    tasks.AddTask(unwanted);
  };
  tasks.RunOnUpdate();
  tasks.RunOnLateUpdate();
  EXPECT_EQ(tasks.Count(), 2) << "also one that ran already";
  chore->step = [&] { tasks.RemoveTask(unwanted.get()); };
  tasks.RunOnUpdate();
  // Between passes the removal is immediate and must also wipe the mark left by the update. With
  // the mark still there, AddTask would merely cancel it and add nothing, and the count would be
  // 1.
  tasks.RemoveTask(unwanted.get());
  tasks.AddTask(unwanted);
  tasks.RunOnLateUpdate();
  EXPECT_EQ(tasks.Count(), 2) << "also between the passes";
}

}  // namespace
