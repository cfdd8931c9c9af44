/*
 * Drives the media code against a local test server, an off-screen window and a scripted phone.
 * Callbacks write what they report into the shared text `heard`, and Heard() waits for it and
 * empties it, so an expectation covers just what happened since the last one. Time moves only as
 * far as a test runs frames, which is why most steps are followed by Frames or a wait. The
 * callbacks of CloudObjectStore are static: the fixture sets some, tests add their own, and the
 * destructor clears them all.
 */
#include "host/testing/Media.h"

#include "engine/core/D.h"
#include "host/base/Files.h"
#include "host/base/LogLines.h"
#include "host/base/Md5.h"
#include "host/base/Strings.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Graphics.h"
#include "host/phone/ObjectMessages.h"
#include "host/sound/Microphone.h"
#include "host/sound/SoundSource.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/window/Window.h"
#include "platform/PlatformTest.h"
#include "platform/media/AudioUtils.h"
#include "platform/media/CameraControl.h"
#include "platform/media/CameraUtils.h"
#include "platform/media/CloudObjectStore.h"
#include "platform/media/ImagePicker.h"

using namespace ZarnThird;
using namespace host;
using std::filesystem::exists;
using testing::HasSubstr;
using Text = const std::string&;

namespace {

constexpr Color32 kRed{255, 0, 0, 255}, kBlue{0, 0, 255, 128};

struct Media : PlatformTest {
  Media() {
    VlkGame::D::EnableError = true;
    Window::Open({.width = 160, .height = 80, .offScreen = true});
    store.InitClient(server.Url(), "chat", server.Url("/cdn"), "key", "secret", 5000);
    // The number of requests so far is noted with the id, so the text also tells how much had
    // reached the server when success was reported.
    CloudObjectStore::OnUploadSuccess = {
        [this](Text id) { heard += Format("sent {0} after {1}, ", id, server.Requests().size()); }};
    CloudObjectStore::OnUploadFail = {[this] { heard += "failed, "; }};
  }
  // The callbacks are static but capture this fixture or a test's locals. Left in place, they
  // would run in a later test on references that are gone.
  ~Media() override {
    CloudObjectStore::OnUploadSuccess = nullptr;
    CloudObjectStore::OnUploadFail = nullptr;
    CloudObjectStore::OnDownloadTextureSuccess = nullptr;
    CloudObjectStore::OnDownloadAudioSuccess = nullptr;
    WebCamTexture::Devices().clear();
    Microphone::Source("");
    Scene::UnloadAll();
    RunDestroys();
    Window::Close();
  }

  // The lower half red.
  static Picture Flag(int width, int height) {
    Picture picture(width, height, kBlue);
    std::fill_n(picture.pixels.begin(), width * height / 2, kRed);
    return picture;
  }
  // The fixed seed gives the same pixels in every run. It must not be 0, because shifting and
  // xoring 0 yields 0 for ever.
  static Picture Noise(int width, int height) {
    Picture picture(width, height);
    uint32_t state = 1;
    for (Color32& pixel : picture.pixels)
      pixel = std::bit_cast<Color32>((state ^= state << 13, state ^= state >> 17, state ^= state << 5));
    return picture;
  }
  static Picture Stored(Text path) {
    const std::string file = ReadFile(path);
    return Picture::Decode(host::BytesOf(file)).value();
  }
  static std::string Size(const Picture& picture) { return Format("{0}x{1}", picture.width, picture.height); }
  // Returns at once if something is already there, so text left over from an earlier step would be
  // taken for the new answer. A wait that runs out fails the test and returns an empty text.
  std::string Heard() {
    EXPECT_TRUE(WaitFor([&] { return !heard.empty(); }));
    return std::exchange(heard, "");
  }
  static void Frames(int count) {
    while (count--) {
      Clock::Advance(0.1);
      Window::Frame();
    }
  }

  // Members are destroyed from the last to the first, so the store is gone before the server it
  // talks to.
  TestServer server;
  CloudObjectStore store;
  LogLines log;
  std::string heard;
};

TEST_F(Media, APictureReportsOnceAndMayBeSentAgain) {
  const std::string key = Md5Text("mine"), picture = "/chat/" + key + ".png", thumbnail = "/chat/" + key + "_thumb.png";
  Flag(8, 8).SavePng(folder / "photo.png");
  Ref<Texture> texture = new Texture(Flag(8, 8));
  // The store takes over the texture: once the pending destroys have run, the Ref to it is empty.
  store.PrepareLocalFile(texture, folder / "photo.png", "mine", 4, 2, {[&](Text given) { heard = given; }});
  EXPECT_EQ(Heard(), key);
  RunDestroys();
  EXPECT_FALSE(texture);
  // Each thumbnail pixel stands for 2x4 pixels of the 8x8 flag, and the colours meet at row 4, so
  // none is mixed and the result equals a flag drawn at 4x2.
  EXPECT_EQ(Stored(store.GetRealPathByRealKey(key, true)).pixels, Flag(4, 2).pixels);

  server.Serve(picture, "");
  server.Serve(thumbnail, "");
  // Replaces a single answer. The second try meets the one served above and succeeds with the same
  // prepared files.
  server.Once(picture, {.status = 503});
  Frames(20);
  store.UploadImgOrAudio(key, -5, false, true);
  EXPECT_EQ(Heard(), "failed, ");
  EXPECT_THAT(server.Requests().back().Header("x-amz-date"), testing::StartsWith("20231114T"));
  EXPECT_THAT(log.Take(), HasSubstr("[OSS] Func PutObjectCallback error info: "));
  store.UploadImgOrAudio(key, -5, false, true);
  EXPECT_EQ(Heard(), "sent -5 after 3, ");
  server.Once(thumbnail, {.status = 503});
  store.UploadImgOrAudio(key, 6, false, true);
  // An upload sends two files, hence 5 after the 3 of the last success, yet its id is reported
  // once. A thumbnail that fails adds a failure behind the picture's success.
  EXPECT_EQ(Heard(), "sent 6 after 5, failed, ");
  EXPECT_EQ(server.Requests(picture).back().body, ReadFile(folder / "photo.png"));
  EXPECT_EQ(server.Requests(thumbnail).back().body, ReadFile(store.GetRealPathByRealKey(key, true)));
}

TEST_F(Media, WhatCannotBeSentIsOnlyLogged) {
  // Without InitClient an upload throws; the cases below, with a client, end in the log.
  EXPECT_THROW(CloudObjectStore().UploadImgOrAudio("key", 1, true, false), std::logic_error);
  store.UploadImgOrAudio("missing", 1, true, false);
  EXPECT_THAT(log.Take(), HasSubstr("[OSS] Func AsyncPutObjectProgress error info: "));
  WriteFile(folder / "a", "a");
  store.AsyncPutObjectProgress(folder / "a", "", 1, "text/plain");
  EXPECT_THAT(log.Take(), HasSubstr("error code: InvalidObjectName; "));
  store.Dispose();
  store.AsyncPutObjectProgress(folder / "a", "a", 1, "text/plain");
  EXPECT_FALSE(store.DoesBucketExist("chat"));
  // Joined into one text, so that "0" proves three things: no callback ran in the whole test, the
  // disposed store logged nothing, and no request was ever sent.
  EXPECT_EQ(heard + log.Take() + ToText(server.Requests().size()), "0");
}

TEST_F(Media, AnUploadOutlivesItsBucket) {
  VlkGame::D::EnableError = false;
  std::atomic<bool> ended = false;
  // Declared behind `ended`, so the thread is joined before the flag it writes goes away.
  std::jthread uploads([&] {
    for (int i = 0; i < 3000; ++i) store.UploadImgOrAudio("missing", i, false, true);
    ended = true;
  });
  while (!ended) {
    store.Dispose();
    // 99 characters don't fit into a std::string's own buffer, so the bucket's name lies on the
    // heap and an upload that still read it after Dispose would touch freed memory. Nothing is
    // compared here; the test passes by getting through.
    store.InitClient(server.Url(), std::string(99, 'b'), "", "key", "secret", 5000);
  }
}

TEST_F(Media, DownloadsAreKeptAndStayInTheirFolder) {
  Flag(8, 4).SavePng(folder / "outside.png");
  server.Serve("/cdn/a.png", ReadFile(folder / "outside.png"));
  server.Serve("/cdn/broken.png", "<html>");
  // Runs after the callback given to DownloadImage, so "8x4 a.png" shows that both were called and
  // in which order. The texture is destroyed here because the first callback still reads it.
  CloudObjectStore::OnDownloadTextureSuccess = {[&](Text name, Texture* texture) {
    heard += name;
    Destroy(texture);
  }};
  auto download = [&](Text name) {
    store.DownloadImage(name, {[&](Text, Texture* texture) { heard += Size(texture->Read()) + " "; }}, {[&] { heard += "error"; }});
    return Heard();
  };
  EXPECT_EQ(download("a.png"), "8x4 a.png");
  EXPECT_EQ(download("a.png"), "8x4 a.png");
  // The picture does exist at the absolute path, so an error there means that the name was
  // refused, not that nothing was found.
  for (Text name : {std::string("../outside.png"), folder / "outside.png", "x;" + folder / "outside.png", std::string()}) {
    EXPECT_EQ(download(name), "error") << name;
    EXPECT_EQ(store.GetRealPathByRealName(name), "");
  }
  // Names of the client's own working files are refused too, even when used as a folder or written
  // with "./" in front.
  for (const char* own : {"tmpTrans.wav/a.png", "./tmpTrans.mp3", "webCamImage.png"}) EXPECT_EQ(download(own), "error") << own;
  // The second a.png came from the kept file, and no refused name got as far as the server.
  EXPECT_EQ(server.Requests().size(), 1u);
  WriteFile(store.GetRealPathByRealName("a.png"), "damaged");
  // The first round finds the damaged file, fetches the picture and keeps it again; the second
  // reads that copy.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(download("a.png"), "8x4 a.png");
  EXPECT_EQ(server.Requests().size(), 2u) << "fetched anew once";
  log.Take();
  server.Serve("/cdn/full", ReadFile(folder / "outside.png"));
  // A folder now stands where the file "full" would be kept, so it can't be written. The picture
  // is still delivered, and only the log tells of it.
  std::filesystem::create_directories(store.GetRealPathByRealName("full/disk"));
  EXPECT_EQ(download("full"), "8x4 full");
  EXPECT_THAT(log.Take(), HasSubstr("[OSS] DownloadImage"));
  EXPECT_EQ(download("broken.png"), "error");
  EXPECT_FALSE(exists(store.GetRealPathByRealName("broken.png")));
}

TEST_F(Media, SamplesBecomeAWaveFile) {
  std::vector<float> samples{1, -1, 0.5f, 3, -3};
  samples.resize(8000);
  // GetRealAudio puts a new clip into `clip`, so `whole` keeps the first one and both have to be
  // destroyed.
  AudioClip *whole = new AudioClip(samples, 1, 8000), *clip = whole;
  const auto bytes = AudioUtils::GetRealAudio(clip);
  ASSERT_EQ(bytes.size(), 16000u);
  // Samples become 16-bit numbers, low byte first: 1 is 32767 (ff7f), -1 is -32767 (0180), and 0.5
  // is 16383.5, cut to 16383 (ff3f). 3 and -3 are clamped to the same values as 1 and -1.
  EXPECT_EQ(HexText({reinterpret_cast<const char*>(bytes.data()), 10}), "ff7f0180ff3fff7f0180");
  auto stream = AudioUtils::CreateEmpty(folder / "a.wav");
  stream << std::string(16000, 0);
  AudioUtils::WriteHeader(stream, clip);
  stream.close();
  // The lengths are low byte first as well: a43e is 16036, the 16000 bytes of sound plus the 36 of
  // header behind this field, and 803e is 16000. In between stand one channel, 8000 samples and
  // 16000 bytes a second, 2 bytes a sample and 16 bits.
  EXPECT_EQ(HexText(ReadFile(folder / "a.wav").substr(0, 44)), HexText("RIFF") + "a43e0000" + HexText("WAVEfmt ") +
                                                                   "1000000001000100401f0000803e000002001000" + HexText("data") +
                                                                   "803e0000");
  WriteFile(folder / "b.wav", "no sound");
  EXPECT_THROW(AudioUtils::WaveToMP3(folder / "b.wav", folder / "b.mp3", 128), std::runtime_error);
  EXPECT_FALSE(exists(folder / "b.mp3"));
  Destroy(whole);
  Destroy(clip);
}

TEST_F(Media, AVoiceGoesFromTheMicrophoneToAnotherPlayer) {
  host::RunFfmpeg("-f lavfi -i sine=440:d=2 " + folder / "voice.wav");
  Microphone::Source(folder / "voice.wav");
  AudioClip *recording = Microphone::Start(10, 16000), *clip = recording;
  // Four steps of a quarter second record one second. The recording has room for 10 x 16000
  // samples, and GetRealAudio cuts the clip down to the 16000 that were filled.
  Loop::Run(4, 0.25f);
  const auto bytes = AudioUtils::GetRealAudio(clip);
  Microphone::End();
  EXPECT_EQ(clip->Samples(), 16000);
  const std::string name = Md5Text("voice") + ".mp3";
  server.Serve("/chat/" + name, "");
  AudioUtils::SaveAudioClipToMp3(clip, bytes, {[&](Text path) { store.PrepareLocalFile(nullptr, path, "voice", 0, 0, {}); }});
  EXPECT_FALSE(exists(store.GetRealPathByRealName("tmpTrans.wav")));
  store.UploadImgOrAudio(Md5Text("voice"), 9, true, true);
  // A voice has no thumbnail, so a single request is enough.
  EXPECT_EQ(Heard(), "sent 9 after 1, ");
  EXPECT_EQ(server.Requests().back().Header("Content-Type"), "audio/mp3");

  server.Serve("/cdn/" + name, server.Requests().back().body);
  // Without this the sender's own file would be found, and nothing would be downloaded.
  std::filesystem::remove(store.GetRealPathByRealName(name));
  AudioClip* received = nullptr;
  CloudObjectStore::OnDownloadAudioSuccess = {[&](Text named, AudioClip*) { heard = named; }};
  store.DownloadAudio(name, {[&](AudioClip* sound) { received = sound; }}, {});
  // Stops the test when no sound came, since `received` would then be null below.
  ASSERT_EQ(Heard(), name);
  EXPECT_NEAR(received->Length(), 1, 0.01);
  // The sine that ffmpeg makes peaks at 1/8, and the way through mp3 and back must keep that
  // loudness.
  EXPECT_NEAR(std::ranges::max(received->Data()), 0.125, 0.02);
  Destroy(recording);
  Destroy(clip);
  Destroy(received);

  // Silence packs so well that a small file could fill the memory.
  host::RunFfmpeg("-f lavfi -i anullsrc=r=48000:cl=stereo -t 200 -b:a 32k " + folder / "long.mp3");
  // 200 seconds at 32 kbit/s are some 800 kB of file, but 200 x 48000 x 2 floats would take 76.8
  // MB.
  server.Serve("/cdn/long.mp3", ReadFile(folder / "long.mp3"));
  store.DownloadAudio("long.mp3", {[&](AudioClip*) { heard = "sound"; }}, {[&] { heard = "error"; }});
  EXPECT_EQ(Heard(), "error");
  EXPECT_THAT(log.Take(), HasSubstr("too long for a voice message"));
}

TEST_F(Media, PhotosBeyondTheLimitShrink) {
  using Sides = glm::ivec2;
  EXPECT_EQ(CameraUtils::ReducedSize({1920, 1080}, 4 << 20, 4), std::nullopt);
  // The limit is in megabytes, and 4 MB above was not yet beyond it. Here 6 MB are, and both sides
  // are divided by 6.
  EXPECT_EQ(CameraUtils::ReducedSize({1920, 1080}, 6 << 20, 4), Sides(320, 180));
  EXPECT_EQ(CameraUtils::ReducedSize({2000, 2000}, 2 << 20, 1), Sides(999, 999));
  // An eighth of 1 would be 0, but a side never falls below 1.
  EXPECT_EQ(CameraUtils::ReducedSize({4000, 1}, 8 << 20, 1), Sides(500, 1));

  // Noise hardly packs, so the file stays near 800 x 400 x 4 bytes, 1.28 MB, and exceeds the limit
  // of 1 that is used below.
  Noise(800, 400).SavePng(folder / "photo.png");
  auto take = [&](Text path, int maxSize) {
    // Answers like the phone would, through the listener that TakePicture passed to it.
    phone.On("TakePicture", [&](auto& args) {
      std::get<std::shared_ptr<JavaProxy>>(args[0])->Call("OnMediaReceived", {path});
      return "";
    });
    CameraUtils::TakePicture({[&](Text stored) { heard = Size(Stored(stored)); }}, 1, maxSize);
    Frames(1);
    return std::exchange(heard, "");
  };
  const int objects = Object::Count();
  // An empty path or a missing file calls nothing back.
  EXPECT_EQ(take("", 100) + take(folder / "missing.jpg", 100), "");
  EXPECT_EQ(take(folder / "photo.png", 100), "100x50");
  EXPECT_EQ(Object::Count(), objects);
  const Sides reduced = CameraUtils::ReducedSize({800, 400}, ReadFile(folder / "photo.png").size(), 1).value();
  // 2000 is more than the longer side, so only the file's size shrinks this one.
  EXPECT_EQ(take(folder / "photo.png", 2000), Format("{0}x{1}", reduced.x, reduced.y));
}

TEST_F(Media, TheLiveCameraSwitchesTakesAPhotoAndEndsWithItsScreen) {
  const std::string video = folder / "clip.mp4", permission = "android.permission.CAMERA";
  host::WriteRedClip(video, 0.3f, 64);
  WebCamTexture::Devices() = {{"back", video}, {"front", video, true, 0, true}, {"third", video}};
  auto* screen = GameObject::CreateWith<RectTransform>("screen");
  screen->AddComponent<Canvas>()->ScaleFactor(2);
  auto part = [&] { return GameObject::CreateWith<RectTransform>("part", screen->transform()); };
  auto* control = screen->AddComponent<CameraControl>();
  control->showImg = part()->AddComponent<RawImage>();
  control->webCamImg = part()->AddComponent<RawImage>();
  control->webCamImg->rectTransform()->SizeDelta({80, 40});
  control->posSign = part();
  control->takeGroup = part();
  control->useGroup = part();
  // Waits for a picture from the camera and describes it: "front -1 -1" is the front camera with
  // its image mirrored by a negative width and turned upside down.
  auto live = [&] {
    Frames(2);
    EXPECT_TRUE(WaitFor([&] {
      Frames(1);
      return control->webCamTex && control->webCamTex->Frame();
    }));
    Frames(1);
    return Format("{0} {1} {2:F0}", control->curDevice.name, control->webCamImg->UvRect().width,
                  control->webCamImg->transform()->Up().y);
  };

  Watch("requestPermissions");
  control->OnShow();
  Frames(2);
  phone.Permit(permission, false);
  Frames(2);
  control->OnTakePhoto();
  EXPECT_TRUE(!control->webCamTex && control->takeGroup->ActiveSelf());
  control->OnShow();
  Frames(2);
  // Hidden while the question is still open, so the permission that follows must not start the
  // camera.
  control->OnHide();
  phone.Permit(permission, true);
  Frames(2);
  EXPECT_FALSE(control->webCamTex);

  control->OnShow();
  EXPECT_EQ(live(), "back 1 1");
  control->OnTransCamera();
  EXPECT_EQ(live(), "front -1 -1");
  // Goes back to the first camera; the third one is not visited.
  control->OnTransCamera();
  EXPECT_EQ(live(), "back 1 1");

  // The path of a folder can't be written as a file, which makes saving the photo fail.
  const std::string path = std::exchange(control->webCamFilePath, folder / "");
  control->OnTakePhoto();
  Frames(2);
  EXPECT_TRUE(control->takeGroup->ActiveSelf() && !control->nowTex) << "a full disk leaves the buttons";
  control->webCamFilePath = path;
  control->OnTakePhoto();
  Frames(2);
  const Picture photo = Stored(control->webCamFilePath);
  // The photo has the size of the image on the screen: 80x40 times the canvas's scale of 2.
  ASSERT_EQ(Size(photo), "160x80");
  EXPECT_TRUE(photo.At(80, 40).r > 240 && photo.At(80, 40).g < 15);
  EXPECT_TRUE(control->useGroup->ActiveSelf() && !control->takeGroup->ActiveSelf() && !control->webCamTex->IsPlaying());
  EXPECT_TRUE(control->nowTex && control->showImg->Texture() == control->nowTex.get());
  // Refs here only watch: they turn empty when the texture is destroyed, as a photo must be once
  // it is cancelled.
  Ref disliked = control->nowTex;
  control->OnCancel();
  EXPECT_EQ(live(), "back 1 1");
  EXPECT_FALSE(disliked);
  control->SaveCameraImage(control->webCamTex, "frame.png", 1, {});
  EXPECT_EQ(Size(Stored(store.GetRealPathByRealName("frame.png"))), "128x64");

  Ref camera = control->webCamTex;
  control->OnHide();
  // On a hidden screen, cancelling must not start the camera again as it did above.
  control->OnCancel();
  Frames(2);
  EXPECT_TRUE(!camera && !control->webCamTex && !control->canTakePic);

  // A restart destroys the screen while it asks whether the photo is liked.
  control->OnShow();
  live();
  control->OnTakePhoto();
  Frames(2);
  Ref unasked = control->nowTex;
  EXPECT_TRUE(unasked);
  Destroy(screen);
  Frames(2);
  EXPECT_FALSE(unasked);
}

TEST_F(Media, ThePickerAnswersTheObjectOfItsName) {
  auto* picker = GameObject::Create("Other")->AddComponent<ImagePicker>();
  picker->Completed = {[&](Text path) { heard += "got " + path; }};
  picker->Failed = {[&](Text message) { heard += message; }};
  picker->Show("title", "out");
  Frames(1);
  EXPECT_EQ(heard, "");
  // Messages find their object by its name, so nothing could be heard before this.
  picker->Name("ImagePicker");
  Watch("show");
  picker->Show("title", "out", 512);
  EXPECT_EQ(calls, "show title out\n");
  PostToObject("ImagePicker", "OnComplete", "a.png");
  EXPECT_EQ(Heard(), "got a.png");
  // Its failure is delivered within the call, so `heard` is read without waiting, unlike the
  // posted answer above.
  PickerUnsupported().Show("title", "out");
  EXPECT_THAT(heard, HasSubstr("not supported"));
}

}  // namespace
