/*
 * Runs the manager on small bundles that each test packs for itself: in town/note.txt the folder
 * is the bundle and the file name is the asset that requests ask for. Requests are made both
 * through the queues, where the test runs frames until a condition holds, and synchronously. Most
 * of what is checked is who holds what afterwards, by the references of an asset, the number of
 * open bundles and the instances in the pool. Several tests step in halfway, with a release, an
 * update, a scene change or a restart, and check that nobody waits for ever or loses what is his.
 */
#include "resources/manager/StandardResourceManager.h"

#include "facade/Assets.h"
#include "host/animation/Animation.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/TextAsset.h"
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/Picture.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Wait.h"
#include "resources/GameObjectResource.h"
#include "resources/handles/ObjectRes.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/preload/PreloadItems.h"
#include "resources/testing/ResourcesTest.h"

using namespace Velkin::Resources;
using host::GameObject, host::TextAsset;

namespace {

// Tells a record that nobody holds, 0, from no record at all, -1.
int Holders(ResourcesTest& resources, const std::string& asset) {
  auto record = resources->FindAsset(asset);
  return record ? record->Reference() : -1;
}

TEST(Resources, EachHolderOfAnAssetHasOneReference) {
  ResourcesTest resources(
      {{"town/House.prefab",
        R"({"components": {"Animation": {"clip": "Open.asset", "playAutomatically": false}}, "children": [{"name": "door"}]})"},
       {"town/Open.asset", R"({"AnimationClip": {"tracks": [{"path": "door", "keys": [{"time": 0, "value": [1, 0, 0]}]}]}})"},
       {"town/Guard.prefab", R"({"components": {"Animator": {}}, "children": [{"name": "arm"}]})"},
       {"town/note.txt", "hello"}});
  auto note = resources->GetAsset<TextAsset>("note.txt");
  std::string heard;
  resources->GetAsset<TextAsset>("note.txt", [&](const std::string& name, TextAsset* text) { heard = name + "=" + text->Bytes(); });
  auto gone = std::make_unique<GameObjectResource>();
  resources->GetAsset<TextAsset>("note.txt", {gone.get(), [&](const std::string&, TextAsset*) { heard = "too late"; }});
  // Its owner is gone before the asset arrives. The answer isn't taken, so the count below is 2
  // and not 3, and heard keeps the text of the first callback.
  gone.reset();
  auto house = resources->Instantiate<GameObject>("House.prefab");
  // All requests so far are for assets of one bundle, so they wait behind a single entry, and the
  // other two queues are still empty.
  EXPECT_EQ(resources->LoaderBusyInfo(), (std::array{1, 0, 0}));
  ASSERT_TRUE(resources.Run([&] { return house.IsCompleted() && note.IsCompleted(); }));
  EXPECT_EQ(note.Result()->Bytes(), "hello");
  EXPECT_EQ(heard, "note.txt=hello");
  // One for the task and one for the callback; the synchronous call that follows adds the third.
  EXPECT_EQ(Holders(resources, "note.txt"), 2);
  EXPECT_EQ(resources->GetAssetSync<TextAsset>("note.txt"), note.Result());
  EXPECT_EQ(Holders(resources, "note.txt"), 3);

  // These end up with nothing, and hold nothing.
  EXPECT_ANY_THROW(resources->GetAsset<GameObject>("note.txt").Result());
  // The asset is there, but not as a GameObject. The reference taken on the way has to go back, or
  // the count would be 4.
  EXPECT_FALSE(resources->GetAssetSync<GameObject>("note.txt"));
  EXPECT_EQ(Holders(resources, "note.txt"), 3);

  // An unknown name fails inside the task, and the synchronous call throws the same type directly.
  EXPECT_THROW(resources->GetAsset("castle").Result(), std::out_of_range);
  EXPECT_THROW(resources->GetAssetSync("castle"), std::out_of_range);
  SlgGame::Facade::Assets::Bind(*resources);
  // The same name that makes the manager throw gives none through the facade.
  for (auto& load : {SlgGame::Facade::Assets::GetAssetSync, SlgGame::Facade::Assets::InstantiateSync})
    EXPECT_FALSE(load("castle")) << "the game tests for none instead";

  // A spare instance is as good as a new one.
  Ref<GameObject> first = house.Result();
  EXPECT_EQ(first->Name(), "House(Clone)");
  // From here to the release the instance is changed in every way that must not show when it is
  // used again: place, size, layer of a child and the pose of an animation.
  first->transform()->LocalPosition({1, 2, 3});
  first->transform()->LocalScale(host::Vec3(0));
  GameObject* door = first->transform()->Child(0)->gameObject();
  door->Layer(5);
  first->GetComponent<host::Animation>()->Play();
  host::Loop::Run(1, 0.1f);
  // The only key of the clip is at time 0 with x = 1, so any frame of it moves the door there.
  EXPECT_EQ(door->transform()->LocalPosition().x, 1);
  resources->ReleaseInstance("House.prefab", first);
  EXPECT_FALSE(first->ActiveSelf());
  // Nothing is run in between, so the result can only be the instance just released, handed out at
  // once.
  EXPECT_EQ(resources->Instantiate<GameObject>("House.prefab").Result(), first);
  EXPECT_TRUE(first->ActiveSelf());
  EXPECT_EQ(door->Layer(), 0);
  EXPECT_EQ(door->transform()->LocalPosition().x, 0);
  // The identity matrix shows that both the position and the scale of 0 are undone.
  EXPECT_EQ(first->transform()->World(), host::Mat4(1));
  auto* guard = dynamic_cast<GameObject*>(resources->InstantiateSync("Guard.prefab"));
  // No clip moved the arm, the test did it by hand; it must be back in place all the same.
  guard->transform()->Child(0)->LocalPosition({0, -1, 0});  // he has fallen
  resources->ReleaseInstance("Guard.prefab", guard);
  EXPECT_EQ(resources->Instantiate<GameObject>("Guard.prefab").Result(), guard);
  EXPECT_EQ(guard->transform()->Child(0)->LocalPosition().y, 0);
  // The only spare one is in use again, so a second has to be made. With it the prefab has two
  // holders: the release before took one away, and both later calls added one.
  EXPECT_NE(resources->InstantiateSync("House.prefab"), first);
  EXPECT_EQ(Holders(resources, "House.prefab"), 2);
}

TEST(Resources, WhatCannotBeLoadedAnswersWithNone) {
  ResourcesTest resources(
      {{"bad/House.prefab", "{}"}, {"bad/Town.scene", "[]"}, {"good/broken.prefab", "[]"}, {"good/note.txt", "hello"}});
  // Spoils the packed files of the first bundle, so that opening it fails. The other bundle can be
  // opened, but its prefab can't be read.
  for (auto& file : std::filesystem::directory_iterator(resources / "packed"))
    if (file.path().filename().string().starts_with("bad")) std::ofstream(file.path()) << "no bundle";
  int calls = 0;
  // A real object would add 100, so a sum of 3 is reached only by three answers of none.
  auto none = [&](const std::string&, host::Object* object) { calls += object ? 100 : 1; };
  resources->GetAsset<host::Object>("House.prefab", none);
  resources->Instantiate<host::Object>("House.prefab", none);
  resources->GetAsset<host::Object>("broken.prefab", none);
  auto scene = resources->LoadScene("Town.scene", false), unknown = resources->LoadScene("Castle.scene", false);
  // Covers all stages in one go: an asset and an instance from a bundle that doesn't open, and an
  // asset that fails inside one that does.
  ASSERT_TRUE(resources.Run([&] { return scene.IsCompleted() && calls == 3; }));
  EXPECT_ANY_THROW(scene.GetResult());
  EXPECT_ANY_THROW(unknown.GetResult());
  // Synchronously too, a known name that can't be loaded gives none and doesn't throw.
  EXPECT_FALSE(resources->GetAssetSync("House.prefab"));
  EXPECT_FALSE(resources->InstantiateSync("broken.prefab"));
  EXPECT_EQ(resources->LoaderBusyInfo(), (std::array{0, 0, 0}));
  EXPECT_TRUE(resources->GetAssetSync("note.txt"));
  // Only the good bundle is open, for the note. The failed one has left nothing in the cache.
  EXPECT_EQ(resources->CachedBundleCount(), 1);
}

// Uses another asset by naming it.
std::string Using(const std::string& asset) { return R"({"children": [{"name": ")" + asset + R"("}]})"; }

TEST(Resources, BundlesStayOpenWhileOthersNeedThem) {
  // The house names stone.txt as its child, so its bundle needs the other one.
  ResourcesTest resources({{"town/House.prefab", Using("stone.txt")}, {"base/stone.txt", "stone"}});
  // The same steps through the queues and then synchronously. The second round also shows that the
  // first left nothing open.
  for (bool sync : {false, true}) {
    if (sync) resources->GetAssetSync("House.prefab");
    else resources->GetAsset("House.prefab");
    ASSERT_TRUE(resources.Run([&] { return Holders(resources, "House.prefab") == 1; }));
    // Only the house was asked for, yet what it needs is open too.
    EXPECT_EQ(resources->CachedBundleCount(), 2);
    EXPECT_EQ(host::AssetBundle::All().size(), 2u);
    // The template stays while its bundle is held for another reason.
    auto hold = resources->LoadAssetBundleSync("town");
    resources->ReleaseAsset("House.prefab");
    // Nobody holds the house any more, only its bundle, and that is enough to keep the asset
    // loaded.
    resources->ForceGC();
    EXPECT_TRUE(resources->FindAsset("House.prefab")->AssetValid());
    // Dropping the last hold closes both bundles at once, without another collection.
    hold = {};
    EXPECT_EQ(resources->CachedBundleCount(), 0);
    EXPECT_EQ(resources->CachedSize(), 0);
    EXPECT_TRUE(host::AssetBundle::All().empty());
  }
}

const std::string kMaterial = R"({"shader": "unlit"})";
std::string With(const std::string& material) {
  return R"({"components": {"MeshRenderer": {"materials": [")" + material + R"("]}}})";
}
// A material whose bundle isn't open leaves an empty place in the list, so counting them isn't
// enough.
bool IsWhole(host::Object* object) {
  auto* shown = dynamic_cast<GameObject*>(object);
  if (!shown) return false;
  const auto materials = shown->GetComponent<host::MeshRenderer>()->SharedMaterials();
  return materials.size() == 1 && materials[0];
}

// A house of the town has a wall of the stones, which lie on ground that has a door of the town.
TEST(Resources, BundlesThatNeedEachOtherStayOpenForEachOther) {
  ResourcesTest resources({{"town/House.prefab", With("Wall.mat")},
                           {"town/Door.mat", kMaterial},
                           {"stones/Rock.prefab", With("Grass.mat")},
                           {"stones/Wall.mat", kMaterial},
                           {"ground/Hill.prefab", With("Door.mat")},
                           {"ground/Grass.mat", kMaterial}});
  const char* all[] = {"House.prefab", "Rock.prefab", "Hill.prefab"};
  // Begins the circle at each of its three bundles, since the one that is opened first is linked
  // to others that come later.
  for (const std::string first : all) {
    SCOPED_TRACE(first);
    host::Object* one = resources->InstantiateSync(first);
    // After the instance goes back, this material is all that is held. It is in town, so stones
    // and ground stay open only because town needs them, directly or by way of the other.
    resources->GetAssetSync("Door.mat");
    resources->ReleaseInstance(first, one);
    resources->ForceGC();
    EXPECT_EQ(resources->CachedBundleCount(), 3);
    for (const char* name : all) EXPECT_TRUE(IsWhole(resources->InstantiateSync(name))) << name;
    // Gives back the instances just made, by name; the one from the start of the round has gone
    // back already.
    for (const char* name : all) resources->ReleaseAsset(name);
    resources->ReleaseAsset("Door.mat");
    resources->ForceGC();
    // Bundles that need each other must not keep each other open once nobody outside holds one of
    // them.
    EXPECT_EQ(resources->CachedBundleCount(), 0);
  }
  std::vector<STTask<Ref<host::Object>>> instances;
  // The same circle through the queues, with all three asked for before any is open.
  for (const char* name : all) instances.push_back(resources->Instantiate(name));
  ASSERT_TRUE(resources.Run([&] { return std::ranges::all_of(instances, [](auto& one) { return one.IsCompleted(); }); }));
  for (auto& one : instances) EXPECT_TRUE(IsWhole(one.Result()));
}

// The wall may then be that of either.
TEST(Resources, BundlesStayOpenForOthersBesideANewerOneOfTheirName) {
  ResourcesTest resources({{"stones/Wall.mat", kMaterial}, {"stones/rock.txt", "rock"}});
  // Keeps the old stones open while the update brings newer ones of the same name, which have no
  // rock.
  resources->GetAssetSync("rock.txt");
  resources.Pack({{"town/House.prefab", With("Wall.mat")}, {"stones/Wall.mat", kMaterial}}, "update");
  auto update =
      Standard::ResourceManagerExtensions::AddLocalAssetProvider(&*resources, resources / "update", "bundlemap.map.txt", 1);
  auto house = resources->Instantiate("House.prefab");
  ASSERT_TRUE(resources.Run([&] { return house.IsCompleted(); }));
  // Now nobody holds the old stones directly. The collection may close them only if the house
  // doesn't depend on them.
  resources->ReleaseAsset("rock.txt");
  resources->ForceGC();
  EXPECT_TRUE(IsWhole(house.Result()));
  // A new instance has to be whole as well, not only the one that was made before the collection.
  EXPECT_TRUE(IsWhole(resources->InstantiateSync("House.prefab")));
}

TEST(Resources, TheLongestUnusedGoFirstUntilTheRestIsSmallEnough) {
  // Moved by hand, the clock makes the waiting times exact. It is set going again at the end, as
  // other tests share it.
  host::Clock::DriveByHand();
  // Lets some seconds pass, runs one update and tells what is left: a-c means that b is gone.
  auto pass = [&](ResourcesTest& resources, float seconds) {
    host::Clock::Advance(seconds);
    host::Clock::NextFrame();
    resources->Update();
    std::string open;
    for (auto name : {"a.txt", "b.txt", "c.txt"}) open += resources->FindAsset(name) ? name[0] : '-';
    return open;
  };
  ResourcesTest resources({{"a/a.txt", "a"}, {"b/b.txt", "b"}, {"c/c.txt", "c"}});
  // Loaded in another order than they are released below, so that only the time of release can
  // explain which one goes first.
  for (auto name : {"c.txt", "a.txt", "b.txt"}) resources->GetAssetSync(name);
  int64_t size = resources->CachedSize();
  // One second apart, which makes b the longest unused, then c, then a.
  for (auto name : {"b.txt", "c.txt", "a.txt"}) {
    resources->ReleaseAsset(name);
    EXPECT_EQ(pass(resources, 1), "abc");
  }
  auto compare = [&](auto a, auto b) {
    return Standard::VlkAsset::CompareFreeTime(*resources->FindAsset(a), *resources->FindAsset(b));
  };
  EXPECT_LT(compare("b.txt", "a.txt"), 0);
  EXPECT_GT(compare("a.txt", "c.txt"), 0);
  EXPECT_EQ(compare("c.txt", "c.txt"), 0);
  // One byte more than what is open: nothing has to go, however long it has been unused.
  resources->PreferedCacheSize(size + 1);
  EXPECT_EQ(pass(resources, 30), "abc");
  resources->PreferedCacheSize(size);
  resources->GetAssetSync("c.txt");  // in use again
  // The cache has reached its preferred size, so b goes. After that the rest is small enough, and
  // a stays although nobody uses it.
  EXPECT_EQ(pass(resources, 4), "a-c");
  EXPECT_EQ(pass(resources, 4), "a-c");
  resources->ReleaseAsset("c.txt");
  resources->PreferedCacheSize(0);
  // Nothing unused is wanted any more. By now a has been free for 53 seconds and goes, while c,
  // free for 14, is still there.
  EXPECT_EQ(pass(resources, 14), "--c");
  // Forced, the collection doesn't wait and takes c as well.
  resources->ForceGC();
  EXPECT_EQ(pass(resources, 0), "---");
  host::Clock::DriveByItself();
}

TEST(Resources, UrgentRequestsComeFirst) {
  ResourcesTest resources({{"a/1.txt", ""}, {"a/2.txt", ""}, {"a/3.txt", ""}});
  // With the bundle open, the requests go straight to the queue of assets, where their priority is
  // put to the test.
  auto hold = resources->LoadAssetBundleSync("a");
  // One at a time, so the order of the answers is the order in which the queue picked them.
  resources->CustomMaxLoadCount(1);
  std::string order;
  auto add = [&](const std::string& name, TextAsset*) { order += name[0]; };
  resources->GetAsset<TextAsset>("1.txt", add, LoadPriority::Low);
  resources->GetAsset<TextAsset>("2.txt", add);
  resources->GetAsset<TextAsset>("3.txt", add, LoadPriority::Prior);
  ASSERT_TRUE(resources.Run([&] { return order.size() == 3; }));
  // Asked for as 1, 2, 3 with rising priority, so they are answered the other way round.
  EXPECT_EQ(order, "321");
  resources->CustomMaxLoadCount(0);
}

TEST(Resources, APictureIsATextureForSomeAndASpriteForOthers) {
  auto png = host::Picture(1, 1).Png();
  ResourcesTest resources({{"ui/dot.png", {png.begin(), png.end()}}});
  host::LogLines log;
  // The sprite is asked for last, then first, then last again, since the type that comes first
  // decides what is loaded first.
  for (bool spriteFirst : {false, true, false}) {
    STTask<Ref<host::Sprite>> sprite;
    if (spriteFirst) sprite = resources->GetAsset<host::Sprite>("dot.png");
    auto any = resources->GetAsset("dot.png");
    auto texture = resources->GetAsset<host::Texture>("dot.png");
    if (!spriteFirst) sprite = resources->GetAsset<host::Sprite>("dot.png");
    ASSERT_TRUE(resources.Run([&] { return any.IsCompleted() && texture.IsCompleted() && sprite.IsCompleted(); }));
    ASSERT_TRUE(sprite.Result());
    // Whoever names no type gets the texture, and the sprite is made on that same texture, not on
    // a second copy.
    EXPECT_TRUE(any.Result() == texture.Result() && sprite.Result()->Texture() == texture.Result());
    EXPECT_EQ(resources->GetAssetSync<host::Sprite>("dot.png"), sprite.Result());
    // Three requests through the queues and one synchronous call make four references.
    for (int i = 0; i < 4; ++i) resources->ReleaseAsset("dot.png");
    // The second round meets what the first left in the cache; the third begins with nothing open.
    if (spriteFirst) resources->ForceGC();
  }
  // No attempt may fail on the way, not even one that is made good afterwards, because that would
  // be logged.
  EXPECT_EQ(log.Take(), "");
}

TEST(Resources, LeavingASceneAnswersAllWhoWait) {
  ResourcesTest resources({{"town/Town.scene", R"([{"name": "gate"}])"}, {"town/House.prefab", "{}"}, {"more/note.txt", ""}});
  int none = 0;
  auto count = [&](const std::string&, host::Object* object) {
    // True only at the first of the two answers, so exactly one new request is made, right while
    // the old ones are being dropped.
    none += !object;
    // Who asks again is served in the next scene.
    if (none == 1) resources->GetAsset("note.txt");
  };
  resources->Instantiate<host::Object>("House.prefab", count);
  resources->GetAsset<host::Object>("note.txt", count);
  // Gets the requests on their way, so that leaving finds them somewhere in the queues.
  resources->Update();
  auto left = resources->TryDoLeaveScene();
  ASSERT_TRUE(resources.Run([&] { return left.IsCompleted(); }));
  resources->DoLeaveScene();
  // Both are answered with none, and neither is left waiting.
  EXPECT_EQ(none, 2);
  auto scene = resources->LoadScene("Town.scene", false);
  ASSERT_TRUE(resources.Run([&] { return scene.IsCompleted(); }));
  scene.GetResult();
  EXPECT_TRUE(GameObject::Find("gate"));
  EXPECT_EQ(resources->GetSceneLoadProgress(), 1);
  // The request made during the leave was not dropped with the others. It has its reference now,
  // and so its bundle is open beside that of the scene.
  EXPECT_EQ(Holders(resources, "note.txt"), 1);
  EXPECT_TRUE(host::AssetBundle::All().size() == 2);
}

TEST(Resources, ASceneThatWaitsForItsTurnGivesWayToTheNext) {
  ResourcesTest resources({{"town/Town.scene", "[]"}, {"field/Field.scene", "[]"}, {"more/note.txt", ""}});
  // The bundle of the first scene is open beforehand, so the request for the note is what the
  // scene still has to wait for.
  auto open = resources->LoadAssetBundleSync("town");
  resources->GetAsset("note.txt");
  auto first = resources->LoadScene("Town.scene", false);
  // Comes while the first scene still waits, so it is canceled, which its status tells apart from
  // a failure.
  resources->DoLeaveScene();
  auto second = resources->LoadScene("Field.scene", false);
  ASSERT_TRUE(resources.Run([&] { return first.IsCompleted() && second.IsCompleted(); }));
  EXPECT_EQ(first.Status(), Velkin::Tasks::AwaiterStatus::Canceled);
  EXPECT_EQ(second.Status(), Velkin::Tasks::AwaiterStatus::Succeeded);
}

TEST(Resources, ARestartDropsASceneOnItsWay) {
  // Stops the load after none to three updates, to catch it at different stages; each must end the
  // same way.
  for (int updates : {0, 1, 2, 3}) {
    ResourcesTest resources({{"town/Town.scene", "[]"}});
    host::LogLines log;
    auto scene = resources->LoadScene("Town.scene", true);
    for (int i = 0; i < updates; ++i) resources->Update();
    resources->ClearAll();
    // The task has to come to an end even though the manager has dropped everything.
    ASSERT_TRUE(resources.Run([&] { return scene.IsCompleted(); }));
    EXPECT_EQ(scene.Status(), Velkin::Tasks::AwaiterStatus::Canceled) << updates;
    EXPECT_THAT(log.Take(), testing::Not(testing::HasSubstr("LoadScene")));  // an earlier bundle may miss its folder
  }
}

TEST(Resources, WhoCannotWaitDisturbsNobody) {
  ResourcesTest resources({{"town/note.txt", "hello"}, {"town/sign.txt", "left"}});
  // Brings a request to the point where its bundle is on the way, which is where the calls below
  // cut in.
  auto begin = [&] {
    auto note = resources->GetAsset<TextAsset>("note.txt");
    resources->Update();
    resources->Update();  // the bundle is being opened
    return note;
  };
  auto note = begin();
  // Needs the same bundle at once and can't wait for the queue. Both ways must end up with one
  // bundle and one record.
  EXPECT_TRUE(resources->GetAssetSync("sign.txt"));
  resources->ReleaseAsset("sign.txt");
  // Nobody holds an asset of the bundle now, yet the note is still waited for and must arrive.
  resources->ForceGC();
  ASSERT_TRUE(resources.Run([&] { return note.IsCompleted(); }));
  EXPECT_EQ(note.Result()->Bytes(), "hello");
  resources->ReleaseAsset("note.txt");
  resources->ForceGC();

  // It is open, but the manager looks again only in the next frame.
  note = begin();
  // Waits without updating the manager until the bundle has been seen open three times, so the
  // host is done while the queue doesn't know it yet.
  ASSERT_TRUE(host::WaitFor([turns = 0]() mutable { return (turns += !host::AssetBundle::All().empty()) > 2; }));
  EXPECT_TRUE(resources->GetAssetSync("sign.txt"));
  ASSERT_TRUE(resources.Run([&] { return note.IsCompleted(); }));
  EXPECT_TRUE(note.Result());
  resources->ReleaseAsset("sign.txt");
  resources->ReleaseAsset("note.txt");
  resources->ForceGC();

  begin();
  Ref<host::Object> sign = resources->GetAssetSync("sign.txt");
  // Drops the waiting request for the note, but the bundle is also in use by the sign, which must
  // not be unloaded with it.
  resources->DoLeaveScene();
  EXPECT_TRUE(sign);
}

TEST(Resources, WhoAsksForTheWrongTypeHarmsOnlyHimself) {
  ResourcesTest resources({{"town/note.txt", "hello"}});
  // With 0 all three requests wait together for the bundle; with 2 the wrong one is already ahead
  // of the others.
  for (int updatesBetween : {0, 2}) {
    auto wrong = resources->GetAsset<GameObject>("note.txt");
    for (int i = 0; i < updatesBetween; ++i) resources->Update();
    auto right = resources->GetAsset<TextAsset>("note.txt");
    auto wrongToo = resources->GetAsset<GameObject>("note.txt");
    ASSERT_TRUE(resources.Run([&] { return wrong.IsCompleted() && right.IsCompleted() && wrongToo.IsCompleted(); }));
    EXPECT_TRUE(right.Result()) << updatesBetween;
    // Both wrong requests have ended and hold nothing; the one left is that of the right type.
    EXPECT_EQ(Holders(resources, "note.txt"), 1);
    resources->ReleaseAsset("note.txt");
    resources->ForceGC();
  }
}

TEST(Resources, AnswersMayChangeWhatTheOthersWaitFor) {
  ResourcesTest resources({{"town/note.txt", "hello"}, {"town/sign.txt", "left"}, {"base/stone.txt", "stone"}});
  int none = 0, updated = 0;
  // Destroys the object while the next request for it is still to be answered, so that one has to
  // get none and not a dead object.
  resources->GetAsset<TextAsset>("note.txt", [](const std::string&, TextAsset* text) { host::DestroyNow(text); });
  resources->GetAsset<TextAsset>("note.txt", [&](const std::string&, TextAsset* text) { none += !text; });
  for (auto name : {"sign.txt", "stone.txt"})
    resources->GetAsset<TextAsset>(name, [&](const std::string& loaded, TextAsset*) {
      ++updated;
      // Asking again and updating inside an answer changes the queues while they are being worked
      // through. Both assets come from different bundles, so this happens more than once.
      resources->GetAsset(loaded, LoadPriority::Prior);
      resources->Update();
    });
  ASSERT_TRUE(resources.Run([&] { return none == 1 && updated == 2; }));
  // The first did take the asset, and destroying the object doesn't give back his reference.
  EXPECT_EQ(Holders(resources, "note.txt"), 1) << "who got none holds nothing";
}

TEST(Resources, AnAssetThatAnUpdateMovesStaysTheSameUntilNobodyHoldsIt) {
  // With square the asset moves to another bundle; with town a newer bundle of the same name
  // replaces the old one.
  for (const char* bundle : {"square", "town"}) {
    SCOPED_TRACE(bundle);
    ResourcesTest resources({{"town/sign.txt", "left"}});
    auto* old = resources->GetAssetSync("sign.txt");
    resources.Pack({{std::string(bundle) + "/sign.txt", "right"}}, "update");
    auto update =
        Standard::ResourceManagerExtensions::AddLocalAssetProvider(&*resources, resources / "update", "bundlemap.map.txt", 1);
    auto later = resources->GetAsset<TextAsset>("sign.txt");
    ASSERT_TRUE(resources.Run([&] { return later.IsCompleted(); }));
    // The update is known by now, but while the first holder has the old object, all others get
    // the same one.
    EXPECT_EQ(later.Result(), old);
    EXPECT_EQ(resources->GetAssetSync("sign.txt"), old);
    // Three holders: the first call, the one through the queue and the synchronous one. A
    // collection before each release must leave the asset alone.
    for (int holders = 3; holders > 0; --holders) {
      resources->ForceGC();
      EXPECT_EQ(Holders(resources, "sign.txt"), holders);
      resources->ReleaseAsset("sign.txt");
    }
    // No collection comes before this, so the old record may still be there. It doesn't count
    // without a holder, and the new text is loaded.
    auto* text = dynamic_cast<TextAsset*>(resources->GetAssetSync("sign.txt"));
    ASSERT_TRUE(text);
    EXPECT_EQ(text->Bytes(), "right");
  }
}

TEST(Resources, AProviderThatIsTakenOutLeavesNobodyWaiting) {
  ResourcesTest resources({{"town/note.txt", "hello"}});
  resources.Pack({{"more/tower.txt", "tower"}}, "more");
  auto more = Standard::ResourceManagerExtensions::AddLocalAssetProvider(&*resources, resources / "more", "bundlemap.map.txt", 1);
  auto tower = resources->GetAsset("tower.txt");
  resources->Update();
  resources->Update();  // the bundle is being opened
  resources->UnregisterAssetProvider(more.Result().get());
  // Drops the test's own share of the provider as well, while its bundle is still being opened.
  more = {};
  ASSERT_TRUE(resources.Run([&] { return tower.IsCompleted(); }));
  // The answer is none; the request neither hangs nor throws.
  EXPECT_FALSE(tower.Result());
}

TEST(Resources, AnInstanceThatIsReleasedAgainAsItHidesGivesBackOneReference) {
  struct Mark : host::Component {
    Func<void> hidden;
    void OnDisable() override {
      // Emptied before the call, so that hiding the object again during that call doesn't start
      // another one.
      if (auto call = std::exchange(hidden, nullptr)) call();
    }
  };
  ResourcesTest resources({{"town/House.prefab", "{}"}});
  // Another holder. A reference given back twice would take his, and the count would be 0 instead
  // of 1.
  resources->InstantiateSync("House.prefab");
  for (bool destroys : {true, false}) {
    auto* house = dynamic_cast<GameObject*>(resources->InstantiateSync("House.prefab"));
    // Releases the instance a second time from within the first release, at the moment when it is
    // switched off.
    house->AddComponent<Mark>()->hidden = [&] { resources->ReleaseInstance("House.prefab", house); };
    if (destroys) resources->ReleaseAndDestroyInstance("House.prefab", house);
    else resources->ReleaseInstance("House.prefab", house);
    EXPECT_EQ(Holders(resources, "House.prefab"), 1);
    // Twice in the pool, the same house would later go to two users.
    EXPECT_EQ(resources->FindAsset("House.prefab")->PoolCount(), destroys ? 0 : 1);
  }
}

TEST(Resources, ADestroyedInstanceGivesBackOneReference) {
  ResourcesTest resources({{"town/House.prefab", "{}"}});
  resources->InstantiateSync("House.prefab");
  for (bool byName : {true, false}) {
    // Destroyed behind the manager's back, so its reference is still counted until somebody gives
    // it back.
    host::DestroyNow(resources->InstantiateSync("House.prefab"));
    // There are two ways to do that: by the name alone, or as an instance that is none.
    if (byName) resources->ReleaseAsset("House.prefab");
    else resources->ReleaseInstance("House.prefab", nullptr);
    // No lost instance is left to account for now, so this one must not take the reference of the
    // living house.
    resources->ReleaseInstance("House.prefab", nullptr);  // of somebody who lost his in a restart
    EXPECT_EQ(Holders(resources, "House.prefab"), 1) << byName;
  }
}

TEST(Resources, AHandleHoldsOneInstanceAndGivesItBackOnce) {
  ResourcesTest resources({{"town/House.prefab", "{}"}, {"town/Tree.prefab", "{}"}});
  GameObjectResource handle;
  int loads = 0;
  handle.OnResLoaded += [&] { ++loads; };
  handle.Load();
  // Without a name there is nothing to load, and the handle stays as it was.
  EXPECT_EQ(handle.ResStatus(), ResStatus::NONE);
  handle.Name("House.prefab");
  handle.Load();
  EXPECT_EQ(handle.ResStatus(), ResStatus::WAIT);
  EXPECT_FALSE(handle.GetEngineComponent<host::Transform>());
  // The house comes late, and goes back.
  handle.Name("Tree.prefab");
  handle.Load();
  // Only the tree is announced. The house that arrives for the old name is given back and not
  // shown.
  ASSERT_TRUE(resources.Run([&] { return loads == 1 && Holders(resources, "House.prefab") == 0; }));
  EXPECT_EQ(handle.GameObject()->Name(), "Tree(Clone)");
  EXPECT_EQ(handle.GameObject()->scene(), host::Scene::Kept());
  EXPECT_EQ(Holders(resources, "Tree.prefab"), 1);

  handle.Destroy();
  // The second call has nothing left to give back; the count must not fall below 0.
  handle.Destroy();
  EXPECT_EQ(Holders(resources, "Tree.prefab"), 0);
  handle.Load();
  EXPECT_EQ(handle.ResStatus(), ResStatus::OK);  // the spare one
  EXPECT_TRUE(handle.GetEngineComponent<host::Transform>());

  handle.Name("House.prefab");
  // Without a spare one the next load has to wait, so that it can be destroyed halfway.
  resources->FindAsset("House.prefab")->ClearPoolObjects();
  handle.Load();
  handle.Destroy();
  // Stays so until the late answer has come. Loading anew is refused meanwhile, and afterwards the
  // handle can be used again.
  EXPECT_EQ(handle.ResStatus(), ResStatus::DESTROYED);
  EXPECT_ANY_THROW(handle.Load());
  ASSERT_TRUE(resources.Run([&] { return handle.ResStatus() == ResStatus::NONE; }));
  EXPECT_EQ(Holders(resources, "House.prefab"), 0);

  // Destroyed after its scene was left, it doesn't hear of the load any more.
  resources->FindAsset("House.prefab")->ClearPoolObjects();
  loads = 0;
  handle.Load();
  handle.OnLeaveScene();
  handle.Destroy();
  resources->DoLeaveScene();
  EXPECT_EQ(handle.ResStatus(), ResStatus::NONE);
  // The dropped request must not reach the handle as a finished load.
  EXPECT_EQ(loads, 0);

  handle.Name("Nowhere.prefab");
  handle.Load();
  // An unknown name is shown in the status and isn't thrown.
  EXPECT_EQ(handle.ResStatus(), ResStatus::ERROR);
  Ref<GameObject> own = GameObject::Create("own");
  handle.SetGameObject(own);
  // Setting the same object again must not destroy it as if it were the old one being replaced.
  handle.SetGameObject(own);
  EXPECT_TRUE(own && handle.GameObject() == own.get());
}

TEST(Resources, WhatComesBackAfterARestartTakesNothingFromOthers) {
  ResourcesTest resources({{"town/House.prefab", "{}"}, {"town/note.txt", "hello"}});
  SlgGame::Preload::PreloadAsset preloaded("note.txt");
  SlgGame::ObjectRes text;
  text.Name("note.txt");
  GameObjectResource house, ruin;
  house.Name("House.prefab");
  ruin.Name("House.prefab");
  preloaded.Load();
  text.Load();
  house.Load();
  ruin.Load();
  // All four have their asset or instance before the restart, so each of them will try to give
  // something back after it.
  ASSERT_TRUE(resources.Run(
      [&] { return preloaded.State == ResStatus::OK && text.IsLoaded() && house.GameObject() && ruin.GameObject(); }));

  host::DestroyNow(ruin.GameObject());  // with its scene
  resources.BeginAnew();
  // The new holders, one for each asset. Their counts of 1 must survive everything that the old
  // ones return.
  resources->GetAssetSync("note.txt");
  resources->InstantiateSync("House.prefab");
  preloaded.Release();
  EXPECT_EQ(Holders(resources, "note.txt"), 1);
  text.Destroy();
  EXPECT_EQ(Holders(resources, "note.txt"), 1);
  // The house still has its instance from before the restart, and the ruin has lost his, so both
  // ways back are tried.
  house.Destroy();
  ruin.Destroy();
  EXPECT_EQ(Holders(resources, "House.prefab"), 1);
  // The old instance isn't kept as a spare one for the new game.
  EXPECT_EQ(resources->FindAsset("House.prefab")->PoolCount(), 0);
}

}  // namespace
