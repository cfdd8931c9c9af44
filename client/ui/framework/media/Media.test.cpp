/*
 * Runs the effect and video controls against real templates, files and clips. Each test binds a
 * control to a node of a fresh screen, feeds it resources by name and drives frames by hand until
 * a callback or a changed state shows the result. The log is part of the checks: Take reads it and
 * empties it, so each expectation covers what was logged since the last Take.
 */
#include "host/testing/Media.h"

#include "host/base/Folders.h"
#include "host/canvas/Image.h"
#include "host/draw/SpriteRenderer.h"
#include "host/testing/Wait.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/UITest.h"
#include "ui/framework/media/GameCriVideo.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/framework/media/GameVideo.h"

using namespace VlkGame;
using host::GameObject;
using Velkin::Resources::ResourcesTest;
using Externals = Facade::UI::Externals;

namespace {

// Sets up the screen and its layers for each test. Both default layers are 5, so an effect has the
// same layer whether Loaded or a canvas change chose it.
class Media : public UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    screen = GameObject::Instantiate(Template("Screen", 1));
    Externals::LayerDefUI = Externals::LayerDefEffect = 5;
    frames.Start();
  }
  // Each control sits on the node named "Node", so tests can fetch the components it put there
  // through its gameObject.
  template <class T>
  std::shared_ptr<T> Bind() {
    auto control = GameUIComponent::Make<T>(Node(screen, "Node"), nullptr, nullptr);
    control->IsOnShow = true;
    return control;
  }
  GameObject* screen = nullptr;
};

TEST_F(Media, EffectsTakeTheirPlaceBetweenTheCanvases) {
  // The root draws at 3 of its own. Its child has no order, but a mark with an offset of 7.
  ResourcesTest resources({{"fx/Spark.prefab", R"({"components": {"SpriteRenderer": {"sortingOrder": 3}},
    "children": [{"name": "Top", "components": {"SpriteRenderer": {}, "EffectOrder": {"CustomOrder": 7}}}]})"}});
  auto effect = Bind<GameUIEffect>();
  int loaded = 0;
  effect->OnLoadEndCallBack = {screen, [&](const std::string&) { ++loaded; }};
  effect->SetVisible(false);
  // Hidden, so the name is only remembered. The order and scale that follow are kept for the
  // instance to come.
  effect->PrefabName("Spark.prefab");
  EXPECT_FALSE(effect->ActorGameObject());
  effect->SetOrder(120);
  effect->SetScale(2);
  effect->SetVisible(true);
  // Repeating the name must not load a second time, which the count of 1 below proves.
  effect->PrefabName("Spark.prefab");
  ASSERT_TRUE(resources.Run([&] { return effect->ActorGameObject(); }));
  EXPECT_EQ(loaded, 1);
  GameObject* actor = effect->ActorGameObject();
  auto orders = [&] {
    std::vector<int> found;
    for (auto* renderer : actor->GetComponentsInChildren<host::Renderer>()) found.push_back(renderer->SortingOrder());
    return found;
  };
  // A forced order overrides both the root's 3 and the child's offset.
  EXPECT_THAT(orders(), testing::ElementsAre(120, 120));
  // The child comes to 50 + 7 = 57, while the root keeps the 120 forced on it before.
  effect->SetOrderWithCanvas(50);
  EXPECT_THAT(orders(), testing::ElementsAre(120, 57));  // only what lies below a mark has an offset
  EXPECT_TRUE(actor->Layer() == 5 && actor->transform()->LocalScale().x == 2 &&
              actor->transform()->Parent() == effect->gameObject->transform());
  Externals::LayerOutUI = 9;
  effect->OnCanvasEnableChange(false);
  EXPECT_EQ(actor->Layer(), 9);
  effect->SetAutoHide(1);
  Run(0.5f);
  EXPECT_TRUE(effect->Visible());
  // Replaces the half second that is left of the first time.
  effect->SetAutoHide(0);
  Run(0);
  EXPECT_FALSE(effect->Visible());
  effect->Visible(true);
  effect->SetAutoHide(1);
  // Hiding cancels the running second, so the 1.5 seconds below pass without effect.
  effect->Visible(false);
  effect->Visible(true);
  Run(1.5f);
  EXPECT_TRUE(effect->Visible());  // the time of the showing before
  // The first request comes from this call and the others from the two showings in the loop. The
  // last one's message is taken after the loop.
  effect->PrefabName("Lost.prefab");
  for (int showing = 1; showing <= 2; ++showing) {
    EXPECT_THAT(log.Take(), testing::HasSubstr("Lost.prefab")) << "it asks each time";
    effect->Visible(false);
    effect->Visible(true);
  }
  log.Take();
  effect->Dispose(false);
  EXPECT_FALSE(effect->ActorGameObject());
  // The Spark instance outlived its control. Without its UIEffectScale the root is back at the
  // template's 3 and the child at 0.
  actor->SetActive(true);
  Run(0);
  EXPECT_THAT(orders(), testing::ElementsAre(3, 0)) << "for whoever shows the instance next";
}

TEST_F(Media, ShippedVideosBecomeFiles) {
  ResourcesTest resources({{"video/intro.mp4", std::string(1000, 'v')}});
  std::string before = host::Folders::PersistentData();
  host::TempFolder folder;
  host::Folders::PersistentData(folder / "");
  std::string file = host::Folders::PersistentData() + "/intro";
  // 4 bytes where the asset has 1000, so Unpack must write the file again.
  std::ofstream(file) << "half";  // the game was killed while it wrote
  auto video = Bind<GameVideo>();
  bool loaded = false;
  video->OnVideoLoadFinish = {screen, [&] { loaded = true; }};
  // Set before the load on purpose: Loaded has to take it back.
  video->PlayOnAwake(true);
  video->VideoName("intro.mp4");
  EXPECT_TRUE(resources.Run([&] { return loaded; }));
  EXPECT_FALSE(video->PlayOnAwake()) << "it would begin by itself whenever the screen opens";
  EXPECT_EQ(std::filesystem::file_size(file), 1000u);
  video->VideoName("none.mp4");
  EXPECT_EQ(log.Take(), "[GameVideo] text asset is null: none.mp4\n");
  // The data folder is global, so the other tests need the former one again.
  host::Folders::PersistentData(before);
}

TEST_F(Media, AVideoMayBeginOnceItIsPrepared) {
  host::TempFolder folder;
  const std::string clip = folder / "clip.mp4";
  host::WriteRedClip(clip);
  auto video = Bind<GameVideo>();
  bool ended = false;
  video->OnVideoPrepareComplete = {screen, [&] { video->Play(); }};
  video->OnVideoPlayEnd = {screen, [&] { ended = true; }};
  // The clip goes straight to the player, past the asset and Unpack, to test the player's events
  // alone.
  video->gameObject->GetComponent<host::VideoPlayer>()->Source(clip);
  video->Prepare();
  EXPECT_TRUE(host::WaitFor([&] {
    Run(0);
    return ended;
  }));
}

TEST_F(Media, MoviesTellTheirStartAndEnd) {
  host::TempFolder folder;
  std::string clip = folder / "clip.mp4";
  host::WriteRedClip(clip);
  std::ifstream bytes(clip, std::ios::binary);
  // The first is a playable clip, the second has three bytes that no player can decode.
  ResourcesTest resources({{"raw/clip.mp4", std::string(std::istreambuf_iterator<char>(bytes), {})}, {"raw/bad.mp4", "bad"}});
  auto movie = Bind<GameCriVideo>();
  std::string heard;
  // Each listener is used up by its call, so this is needed before each play that is to be heard.
  auto listen = [&] {
    movie->OnPlayStart = {screen, [&] { heard += "start "; }};
    movie->OnPlayEnded = {screen, [&] { heard += "end "; }};
  };
  // An emptied OnPlayEnded is the sign that the end was told. OnUpdate is called by hand, as it is
  // what notices start and end.
  auto playUntilTheEnd = [&] {
    return host::WaitFor([&] {
      Run(0);
      movie->OnUpdate();
      return !movie->OnPlayEnded;
    });
  };
  listen();
  movie->SetMoviePath("clip.mp4");
  // Refused with a message, but the clip chosen before stays and still plays.
  movie->SetMoviePath("none.mp4", true);
  EXPECT_THAT(log.Take(), testing::HasSubstr("none.mp4"));
  movie->SetMoviePath("clip.mp4", true);  // twice
  movie->Play();
  EXPECT_TRUE(playUntilTheEnd());
  // Two clips in a row count as one play, with one start and one end.
  EXPECT_EQ(std::exchange(heard, ""), "start end ");
  EXPECT_TRUE(movie->gameObject->GetComponent<host::RawImage>()->Texture());

  auto* player = movie->gameObject->GetComponent<host::VideoPlayer>();
  movie->Loop(true);
  movie->Play();
  EXPECT_TRUE(host::WaitFor([&] {
    Run(0);
    return player->Time() > 0;
  }));
  // A hidden screen halts the movie where it is, and showing it again lets it run on.
  screen->TellScreenShown(false);
  const double halted = player->Time();
  Run(0.1f);
  EXPECT_EQ(player->Time(), halted);
  screen->TellScreenShown(true);
  EXPECT_TRUE(host::WaitFor([&] {
    Run(0);
    return player->Time() != halted;
  }));
  // A looping movie would never come to its end.
  movie->Loop(false);
  // The movie is already running, so the new OnPlayStart is called at the next update and "start"
  // is heard again.
  listen();
  movie->SetMoviePath("bad.mp4", false, true);
  EXPECT_TRUE(playUntilTheEnd()) << "it plays out, and the next one waits";
  EXPECT_EQ(std::exchange(heard, ""), "start end ");

  listen();
  // Finish has already given the waiting file to the player, so this Play fails on the bad bytes.
  movie->Play();
  EXPECT_TRUE(playUntilTheEnd());
  EXPECT_THAT(log.Take(), testing::HasSubstr("GameCriVideo Play Error. PlayFile : "));

  listen();
  GameCriVideo::ResDownloadChecker = [](const std::unordered_set<std::string>&) { return false; };
  movie->SetMoviePath("clip.mp4");
  movie->Play();
  // One end from the broken file and one from the refused one. Neither got as far as a start.
  EXPECT_EQ(heard, "end end ");
  // The checker is static and would refuse files in later tests as well.
  GameCriVideo::ResDownloadChecker = nullptr;
  movie->SetMoviePath("clip.mp4");
  // The handler destroys the node in the middle of OnUpdate, which then has to cope with a player
  // that is gone.
  movie->OnPlayStart = {movie.get(), [&] { host::DestroyNow(movie->gameObject); }};
  movie->Play();
  EXPECT_TRUE(host::WaitFor([&] {
    Run(0);
    movie->OnUpdate();
    return !movie->gameObject;
  }));
  movie->Play();
  const std::string nothing = "GameCriVideo Play Error. PlayFile == null !!!\n";
  // One message is from the Play after the refusal, the other from the Play after the node was
  // destroyed.
  EXPECT_EQ(log.Take(), nothing + nothing);
}

}  // namespace
