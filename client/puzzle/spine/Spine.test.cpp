/*
 * Tests spine figures from request to reuse: SpineManager lends instances, these load their
 * figures through the object pool, and both go back for the next taker. The fixture serves a few
 * small prefabs, and Frame and Wait move time on. A load that isn't cached ends in a later frame,
 * so the lines before the first Frame see a waiting instance, while a cached figure is there at
 * once. Pool counts, template references and the log show whether anything was lost or reported on
 * the way.
 */
#include "engine/core/AtRestart.h"
#include "puzzle/spine/SpineGraphicInstance.h"
#include "puzzle/spine/SpineTest.h"
#include "resources/manager/StandardResourceManager.h"

namespace Chess::Common {
namespace {

using host::GameObject;
using testing::HasSubstr;
using Utility::SpineResMgr;
using State = SpineManager::ESpineState;

struct Spines : testing::Test, SpineStage {
  // The nested renderer lets a test see that a clip reaches the children too.
  static constexpr const char* kFigure = R"({"components": {"SkeletonRenderer": {"data": "figure.asset"}},
                                             "children": [{"components": {"SkeletonRenderer": {"data": "figure.asset"}}}]})";
  // Broken holds a list instead of an object, so its load fails. Missing.prefab, asked for below,
  // isn't here at all.
  Spines()
      : SpineStage(
            {{"puzzle/A.prefab", kFigure},
             {"puzzle/Mover.prefab",
              R"({"components": {"SkeletonRenderer": {"data": "figure.asset", "animation": "walk", "loop": true, "sortingOrder": 3}}})"},
             {"puzzle/Broken.prefab", "[]"},
             {"puzzle/Flat.prefab", R"({"components": {"RectTransform": {}, "SkeletonGraphic": {"data": "figure.asset"}}})"}},
            {"red"}, {"walk", "run"}) {}

  // 7 becomes the object's layer and 2 its sorting layer.
  SpineInstance* Get(const char* name = "A.prefab") { return manager.GetSpineInstance(name, ESpineType::Monster, 7, 2); }

  SpineManager& manager = *SpineManager::GetInstance();
  Utility::InstantiateObjectPool& pool = *SpineResMgr::GetInstance()->pool;
  int calls = 0;
};

TEST_F(Spines, WhatIsAskedWhileItLoadsIsDoneWhenItComes) {
  EXPECT_FALSE(Get(""));
  SpineInstance *named = Get(), *hasty = Get();
  named->PlayAnim("walk", false);
  // The later of two requests made while waiting wins, so run plays and not walk.
  named->PlayAnim("run", true);
  named->SetSkin("red");
  named->SetOrder(9);
  named->AddLoadedCallBack([&](SpineInstance*) { ++calls; });
  hasty->Play(1, false);
  EXPECT_TRUE(named->Duration(0) == 5 && calls == 0);
  Frame();
  // The figure is there by now, so this callback runs at once: 1 + 10 = 11.
  named->AddLoadedCallBack([&](SpineInstance*) { calls += 10; });
  EXPECT_EQ(calls, 11);
  EXPECT_TRUE(named->GetCurrentAniName() == "run" && named->GetCurrentSkinName() == "red" && named->SpineObj()->Layer() == 7);
  EXPECT_TRUE(named->MainSpineAnima()->SortingOrder() == 9 && named->MainSpineAnima()->SortingLayer() == 2);
  // The early Play(1, false) leaves no trace: the figure loops its idle.
  EXPECT_TRUE(hasty->GetCurrentAniName() == "idle" && hasty->Current()->Loop());

  hasty->Play("walk", false, [&](auto) { ++calls; });
  // The stage has no fly, so walk goes on. Its callback brings calls from 11 to 12, and run waits
  // its turn.
  hasty->Play("fly", false);
  hasty->DelyPlay(0, "run", 0.1f, false);
  Wait(0.26f);
  EXPECT_TRUE(calls == 12 && hasty->GetCurrentAniName() == "walk" && !hasty->IsEnd());
  Wait(0.3f);
  EXPECT_TRUE(hasty->GetCurrentAniName() == "run" && hasty->IsEnd() && hasty->Duration("run") == 0.2f);
  // With 3 in place of 0.2 the run that had ended is under way again.
  hasty->SetDuration(true, 3);
  EXPECT_TRUE(!hasty->IsEnd() && hasty->Duration(1) == 3);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Spines, OneThatIsTakenBackServesAgainAsNew) {
  // A Ref, because the test has to notice when the instance is destroyed.
  Ref<SpineInstance> first = Get();
  Frame();
  GameObject *holder = first->root(), *figure = first->SpineObj();
  auto* child = figure->transform()->Child(0)->GetComponent<host::Renderer>();
  first->PlayAnim("walk", true);
  first->SetSkin("red");
  first->SetColor(1, 0, 0, 1);
  first->SetEffect(0, 1, 0, 1, 0.5f);
  first->SetClipRect(1, 2, 3, 4);
  EXPECT_TRUE(first->GetPropFill("_FillPhase") == 0.5f && child->SharedMaterial()->GetVector("_Mask") == host::Vec4(1, 2, 3, 4));
  // Kept to see that the material made for the clip is destroyed with the return.
  Ref<host::Material> clipped = child->SharedMaterial();
  manager.AddCache(first, 0.1f);
  Wait(0.08f);
  EXPECT_TRUE(first);
  while (first) Frame();
  EXPECT_FALSE(clipped) << "each clip would leave one behind";

  SpineInstance* second = Get();
  // The figure is back in its pool at once, while the holder is parked until the next Update.
  EXPECT_TRUE(second->SpineObj() == figure && second->root() != holder) << "its holder has to wait for a frame";
  EXPECT_TRUE(second->GetCurrentAniName().empty() && second->GetCurrentSkinName() == "default" &&
              second->AnimaState()->Color() == host::Color());
  EXPECT_TRUE(!second->MainSpineAnima()->GetPropertyBlock() && child->SharedMaterial()->GetVector("_Mask") == host::Vec4(0));
  Frame();
  SpineInstance* third = Get();
  EXPECT_EQ(third->root(), holder);

  manager.ClearType(ESpineType::Monster);
  Frame();
  // The second instance has the old figure, and the third was still waiting for its own. Both
  // figures end in the cache.
  EXPECT_TRUE(pool.GetCacheCount("A.prefab") == 2 && pool.GetTotalActiveCount() == 0) << "also the one that was on its way";

  SpineInstance* flat = Get("Flat.prefab");
  Frame();
  flat->SetSkin("red", true);
  manager.AddCache(flat);
  flat = Get("Flat.prefab");
  EXPECT_TRUE(flat->UIGraphic() && flat->GetCurrentSkinName() == "default");
}

TEST_F(Spines, ACopyHasASkeletonOfItsOwn) {
  for (const char* name : {"A.prefab", "Flat.prefab"}) {
    SpineInstance* first = Get(name);
    Frame();
    first->SetSkin("red", bool(first->UIGraphic()));
    if (first->UIGraphic()) first->PlayUIAnimation("run", true);
    else first->Play("run", true);
    auto* copy = GameObject::Instantiate(first->root())->GetComponent<SpineInstance>();
    Frame();
    // The copied object brings a figure along. A single child shows that it doesn't stay beside
    // the copy's own.
    EXPECT_EQ(copy->rootTran()->ChildCount(), 1);
    ASSERT_TRUE(copy->Current());
    EXPECT_TRUE(copy->GetCurrentSkinName() == "red" && copy->Current()->Animation().name == "run" && copy->Current()->Loop());
    EXPECT_EQ(pool.GetTotalActiveCount(), 2) << "each keeps the template loaded";
    // Both go back, or the next round would count four active ones.
    manager.AddCache(first);
    manager.AddCache(copy);
  }
}

TEST_F(Spines, ARestartEndsWhatThePoolKeepsAndWhatItLent) {
  // One is cached at the restart, one is still out, and one was destroyed while out.
  Ref<GameObject> kept, lent, gone;
  for (auto* one : {&kept, &lent, &gone})
    pool.LoadRes("A.prefab", [one](const std::string&, GameObject* came) { return *one = came; });
  Frame();
  pool.FreeObj("A.prefab", kept);
  host::DestroyNow(gone);
  VlkGame::AtRestart::RenewAll();
  resources.BeginAnew();
  // The one reference that must survive. Releasing by the old counts would take it away.
  resources->InstantiateSync("A.prefab");
  pool.FreeObj("A.prefab", lent);
  pool.ForgetDestroyed("A.prefab");
  EXPECT_EQ(pool.GetTotalCacheCount(), 0) << "the new content has other figures";
  EXPECT_EQ(resources->FindAsset("A.prefab")->Reference(), 1) << "which is somebody else's";
}

TEST_F(Spines, OneFigureTakesThePlaceOfAnother) {
  SpineInstance* instance = Get();
  Frame();
  Ref<GameObject> figure = instance->SpineObj();
  for (int times = 0; times < 2; ++times) {
    instance->LoadRes("Mover.prefab", 0, 0);
    Frame();
    // Mover's walk comes from its prefab and not from a Play, so there is no current entry.
    EXPECT_TRUE(instance->GetCurrentAniName() == "walk" && instance->Current() == nullptr);
    // In the second round this also shows that the 9 set below didn't stay on the cached Mover.
    EXPECT_TRUE(instance->MainSpineAnima()->SortingOrder() == 3 && instance->MainSpineAnima()->SortingLayer() == 0);
    instance->PlayAnim("run", false);
    instance->SetOrder(9);
    instance->LoadRes("A.prefab", 0, 4);
    // No Frame is needed, as the figure was waiting in the cache.
    EXPECT_EQ(instance->SpineObj(), figure);
  }
  // The figure is now hidden through its parent though still active itself. It must not pass for
  // one that is already back.
  instance->root()->SetActive(false);  // its screen has closed
  manager.AddCache(instance);
  EXPECT_EQ(pool.GetObj("A.prefab"), figure);
  // The 4 given above must not reach the next taker.
  EXPECT_EQ(figure->GetComponent<host::Renderer>()->SortingLayer(), 0);
}

TEST_F(Spines, AFailedLoadIsCountedApartAndCallsNobody) {
  SpineInstance* failed = Get("Broken.prefab");
  Get();
  Get("Missing.prefab");
  failed->AddLoadedCallBack([&](SpineInstance*) { ++calls; });
  Frame();
  EXPECT_THAT(log.Take(), HasSubstr("load res failed.Broken.prefab"));
  EXPECT_TRUE(failed->loadFailed() && calls == 0);
  // With no figure to play on it gives false, and the callback still runs, with a null entry.
  EXPECT_FALSE(failed->PlayUIAnimation("walk", false, [&](host::SkeletonEntry* entry) { calls += !entry; }));
  EXPECT_EQ(calls, 1);
  // Missing never completes, so it counts as real beside A, and just Broken counts as failed.
  for (auto [state, count] : {std::pair(State::State_Real, 2), {State::State_Failed, 1}, {State::State_All, 3}})
    EXPECT_EQ(manager.GetSpineCount(ESpineType::Monster, state), count);

  failed->LoadRes("A.prefab", 0, 0);
  Frame();
  EXPECT_TRUE(!failed->loadFailed() && manager.GetSpineCount(ESpineType::Monster, State::State_Real) == 3);
  manager.ClearAll();
  EXPECT_TRUE(manager.GetSpineList(ESpineType::Monster).empty());
}

TEST_F(Spines, AFullCacheLosesTheNameThatCameBackLongestAgo) {
  // Hands in objects that the pool never lent. The Frame lets destroyed ones vanish before the
  // children are counted.
  auto giveBack = [&](const char* name, int count) {
    while (count-- > 0) pool.FreeObj(name, GameObject::Create("x"));
    Frame();
    return pool.cacheRootTrans->ChildCount();
  };
  // Ten is the cap for one name, so two of the twelve are destroyed.
  EXPECT_EQ(giveBack("A", 12), 10);
  EXPECT_EQ(giveBack("B", 5), 15);
  // The sixth B makes 16, one over the total. A came back longest ago and loses its ten, which
  // leaves 6.
  EXPECT_EQ(giveBack("B", 1), 6);
  EXPECT_EQ(pool.GetCacheObjectKeys(), std::vector<std::string>{"B"});

  pool.LoadRes("B", [](auto&, GameObject*) { return true; });
  // The callback throws, so this object counts neither as active nor as cached. With the one taken
  // before, 6 becomes 4.
  pool.LoadRes("B", [](auto&, GameObject*) -> bool { throw std::runtime_error("no"); });
  EXPECT_THAT(log.Take(), HasSubstr("no"));
  // B has one out and so isn't useless; its four stay.
  pool.ClearAllUseless();
  EXPECT_TRUE(pool.GetActiveCount("B") == 1 && pool.GetCacheCount("B") == 4);
}

TEST_F(Spines, TheirTemplateGoesWithTheLastOfThem) {
  SpineInstance* broken = Get();
  for (int more = 0; more < 12; ++more) Get();
  Frame();
  host::DestroyNow(broken->SpineObj());
  manager.ClearAll();
  // Of 13 figures one is destroyed and 12 come back, two more than the cap for a name.
  EXPECT_EQ(pool.GetCacheCount("A.prefab"), 10);
  Get();
  // Still loading when both managers go, so its reference must be given up as well.
  Get("Flat.prefab");
  SpineManager::ReleaseSingle();
  SpineResMgr::ReleaseSingle();
  // The flat one arrives before the frame ends.
  EXPECT_TRUE(resources.Run([&] { return resources->LoaderBusyInfo() == std::array{0, 0, 0}; }));
  resources->ForceGC();
  // A single reference left over would keep a bundle here.
  EXPECT_EQ(resources->CachedBundleCount(), 0);
  EXPECT_EQ(log.Take(), "");
}

TEST_F(Spines, AManagerNeverGoesOrComesSilently) {
  SpineManager::Create();
  EXPECT_THAT(log.Take(), HasSubstr("Chess.Common.SpineManager is Init before Create"));
  // Destroyed without Release, which logs an error and leaves the singleton in the released state.
  host::DestroyNow(manager.gameObject());
  EXPECT_THAT(log.Take(), HasSubstr("Chess.Common.SpineManager is Destory but not call Release()"));
  EXPECT_FALSE(SpineManager::Instance());
  EXPECT_THAT(log.Take(), HasSubstr("SingletonBehaviour<SpineManager> is Released."));
  // Create lifts that state, and its callback runs once.
  EXPECT_TRUE(SpineManager::Create([&](SpineManager*) { ++calls; }) && calls == 1 && SpineManager::IsAlive());
}

TEST_F(Spines, AGraphicInstancePlaysOnceWhatItWasToldBeforeItsStart) {
  SpineInstance* flat = Get("Flat.prefab");
  Frame();
  auto* player = flat->SpineObj()->AddComponent<SpineGraphicInstance>();
  std::string heard;
  player->Play("walk", true, [&] { heard += "done "; }, [&](const std::string& name) { heard += name + " "; });
  Wait(1);
  // The event named end comes before the completion. A second start would make the text longer.
  EXPECT_EQ(heard, "end done ");
}

}  // namespace
}  // namespace Chess::Common
