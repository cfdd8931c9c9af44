/*
 * Drives a VideoPlayer through small clips made with ffmpeg, while the clock is moved by hand. The
 * fixture writes each callback as a letter into events: P for Prepared, S for Started, E for
 * Ended, F for Failed with a reason. One string thus shows both the order and the number of
 * callbacks. Decoding has its own thread, so the tests run game frames in a waiting loop until the
 * state they want is there.
 */
#include "host/video/VideoPlayer.h"

#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/Ear.h"
#include "host/testing/Media.h"
#include "host/testing/Wait.h"

using namespace host;

namespace {

class Video : public testing::Test {
 protected:
  // One second of ten pictures: five red, five blue, and a tone for each colour.
  static void SetUpTestSuite() {
    char name[] = "/tmp/video-XXXXXX";
    folder = mkdtemp(name);
    std::string command =
        "ffmpeg -v error -f lavfi -i color=red:s=64x32:r=10:d=0.5 -f lavfi -i color=blue:s=64x32:r=10:d=0.5 "
        "-f lavfi -i sine=400:d=0.5 -f lavfi -i sine=800:d=0.5 -filter_complex '[0][2][1][3]concat=n=2:v=1:a=1' -c:v mpeg4 " +
        folder + "/clip.mp4 </dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
  }
  static void TearDownTestSuite() { std::filesystem::remove_all(folder); }

  void SetUp() override {
    Clock::DriveByHand();
    player = GameObject::Create("video")->AddComponent<VideoPlayer>();
    player->Prepared += [this](VideoPlayer*) { events += "P"; };
    player->Started += [this](VideoPlayer*) { events += "S"; };
    player->FrameReady += [this](VideoPlayer*) { ++pictures; };
    player->Ended += [this](VideoPlayer*) { events += "E"; };
    player->Failed += [this](VideoPlayer*, const std::string& reason) { events += reason.empty() ? "?" : "F"; };
  }
  void TearDown() override { Scene::UnloadAll(); }

  // Plays frames of the game until the events are these; they may have to wait for the decoder.
  bool PlayUntil(std::string_view wanted) {
    return WaitFor([&] {
      // No further frame runs once the events match. Events are only ever added here, so one too
      // many can no longer match.
      if (events != wanted) Loop::Run(1, 0.1f);
      return events == wanted;
    });
  }
  char Colour() const {
    Color32 pixel = player->Texture()->Read().At(10, 10);
    // Well below 255, as the lossy coding shifts the colours a little.
    return pixel.r > 200 ? 'r' : pixel.b > 200 ? 'b' : '?';
  }

  static inline std::string folder;
  VideoPlayer* player;
  std::string events;
  int pictures = 0;
};

TEST_F(Video, ItsSoundGoesWithThePictures) {
  Ear ear;
  // Never ahead of the decoder, so that no frame holds the video up.
  auto heardAt = [&](double time) {
    player->Time(time);
    int before = pictures;
    EXPECT_TRUE(WaitFor([&] {
      // Steps of no length let the picture arrive while the video's time stands still.
      Loop::Run(1, 0);
      return pictures > before && player->IsPlaying();
    }));
    Loop::Run(1, 0.1f);
    return std::pair(ear.Level(400, 0.05f), ear.Level(800, 0.05f));
  };
  player->Source(folder + "/clip.mp4");
  player->Play();
  auto [low, high] = heardAt(0.1);
  EXPECT_GT(low, 0.03f + high * 10);
  player->Volume(0.5f);
  // At 0.6 the blue half plays its 800 Hz tone; half the volume must give half the level measured
  // before, give or take a tenth of that.
  EXPECT_NEAR(heardAt(0.6).second, low / 2, low / 10);
  player->Pause();
  Loop::Run(1, 0.1f);
  EXPECT_LT(ear.Loudness(0.05f), 1e-4f);
}

TEST_F(Video, PlaysFromStartToEnd) {
  player->Source(folder + "/clip.mp4");
  player->Prepare();
  ASSERT_TRUE(PlayUntil("P"));
  EXPECT_EQ(Colour(), 'r');
  EXPECT_EQ(player->Texture()->Width(), 64);
  EXPECT_NEAR(player->Duration(), 1, 0.01);
  Loop::Run(5);
  EXPECT_EQ(player->Time(), 0);  // not asked to play yet
  player->Play();
  ASSERT_TRUE(PlayUntil("PSE"));
  EXPECT_EQ(player->Status(), VideoStatus::Ended);
  // The first comes with Prepare, the other nine in steps of 0.1 s, which match ten pictures a
  // second, so that no two fall due in one frame.
  EXPECT_EQ(pictures, 10);
  EXPECT_EQ(Colour(), 'b');

  player->Play();
  ASSERT_TRUE(PlayUntil("PSESE"));
  // After the end, a new time brings its picture although nothing asks the video to play.
  player->Time(0.2);
  ASSERT_TRUE(WaitFor([&] {
    Loop::Run(1);
    return Colour() == 'r';
  }));
}

TEST_F(Video, MayBeginAnewWithItsFirstPicture) {
  VideoStatus status{};
  player->FrameReady += [&](VideoPlayer*) {
    if (pictures == 1) {
      player->Stop();
      player->Play();
    }
  };
  player->Source(folder + "/clip.mp4");
  player->Play();
  ASSERT_TRUE(WaitFor([&] {
    Loop::Run(1, 0);
    status = player->Status();
    return pictures == 1;
  }));
  // The handler began a new preparation inside the old one, which must not go on to set Ready or
  // raise Prepared; the single P below shows the same.
  EXPECT_EQ(status, VideoStatus::Preparing);
  EXPECT_TRUE(PlayUntil("PSE"));
}

TEST_F(Video, LoopsPausesAndStops) {
  player->Source(folder + "/clip.mp4");
  player->Looping(true);
  player->Speed(2);
  player->Play();
  // At speed 2 a round takes five steps of 0.1 s. Looping stays in Playing, so S comes once, while
  // each round adds an E.
  ASSERT_TRUE(PlayUntil("PSEEE"));
  EXPECT_TRUE(player->IsPlaying());
  player->Pause();
  double time = player->Time();
  Loop::Run(5, 0.1f);
  EXPECT_EQ(player->Time(), time);
  player->Looping(false);
  player->Play();
  ASSERT_TRUE(PlayUntil("PSEEEE"));
  player->Stop();
  EXPECT_EQ(player->Status(), VideoStatus::Stopped);
}

TEST_F(Video, KeepsItsSizeWherePicturesShrink) {
  std::string file;
  for (const char* look : {"red:s=128x64", "blue:s=64x32"}) {
    const std::string part = folder + "/part.ts";
    RunFfmpeg(std::string("-y -f lavfi -i color=") + look + ":r=10:d=0.3 -c:v mpeg4 " + part);
    // Transport streams can be joined byte by byte, which gives one file whose size changes
    // midway.
    file += ReadFile(part);
  }
  WriteFile(folder + "/shrinks.ts", file);
  player->Source(folder + "/shrinks.ts");
  player->Play();
  EXPECT_TRUE(PlayUntil("PSE"));
  EXPECT_EQ(player->Texture()->Height(), 64);
  EXPECT_EQ(Colour(), 'b');
}

TEST_F(Video, BrokenFilesFail) {
  std::ofstream(folder + "/text.mp4") << "no video";
  // A list to which more may come: its reader would wait for ever.
  WriteFile(folder + "/live.mp4", "#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nclip.mp4\n");
  std::filesystem::copy_file(folder + "/clip.mp4", folder + "/torn.mp4");
  std::filesystem::resize_file(folder + "/torn.mp4", 700);
  for (const char* name : {"/text.mp4", "/live.mp4", "/torn.mp4", "/missing.mp4"}) {
    events.clear();
    // Source calls Stop, so each file starts from Stopped and not from the failure before it.
    player->Source(folder + name);
    player->Play();
    EXPECT_TRUE(PlayUntil("F")) << name;
    EXPECT_EQ(player->Status(), VideoStatus::Failed);
  }
}

}  // namespace
