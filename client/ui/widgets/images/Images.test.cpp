/*
 * Runs the image widgets against a local web server, a scripted phone and a set of test assets,
 * and checks what they show and log. Where the order matters, the test itself decides when a
 * frame, an answer or a load comes. Expected errors are taken from the log and compared like other
 * results.
 */
#include "host/base/Folders.h"
#include "host/phone/Phone.h"
#include "host/testing/Media.h"
#include "host/testing/TempFolder.h"
#include "host/testing/TestServer.h"
#include "host/testing/Wait.h"
#include "host/video/WebCamTexture.h"
#include "ui/widgets/WidgetTest.h"
#include "ui/widgets/images/AnimatedImage.h"
#include "ui/widgets/images/CameraTexture.h"
#include "ui/widgets/images/GameUrlTexture.h"
#include "ui/widgets/images/MultipleSprite.h"
#include "ui/widgets/images/RawImageSizeFitter.h"
#include "ui/widgets/images/UIAtlasManager.h"

using namespace VkGUI;
using host::RawImage;

namespace {

using Images = WidgetTest;

TEST_F(Images, ComeFromTheWeb) {
  host::TempFolder folder;
  std::string before = host::Folders::PersistentData();
  host::Folders::PersistentData(folder / "");
  auto png = [](int width) {
    auto bytes = host::Picture(width, 1).Png();
    return std::string(bytes.begin(), bytes.end());
  };
  host::TestServer server;
  server.Serve("/first.png", png(1));
  server.Serve("/force_debug.txt", png(2));
  server.Serve("/words.png", "no picture");
  // Only the first request for it fails, which makes the widget send a second.
  server.Once("/force_debug.txt", {.status = 503});
  auto image = Bind<VlkGame::GameUrlTexture>(Add<RawImage>()->gameObject());
  auto loaded = [&] { return host::WaitFor([&] { return !image->IsLoading(); }); };

  image->Url(server.Url("/first.png"));
  // This replaces the first address while that still loads. The repeated call finds a request
  // under way for the same address and changes nothing.
  for (int twice = 0; twice < 2; ++twice) image->Url(server.Url("/force_debug.txt?v=/1"));
  ASSERT_TRUE(loaded());
  Ref texture = image->RawImage()->Texture();
  EXPECT_EQ(texture->Width(), 2);
  EXPECT_EQ(server.Requests("/force_debug.txt").size(), 2u);
  EXPECT_TRUE(std::filesystem::exists(image->GetDownloadPath() + "/force_debug.txt"));
  EXPECT_FALSE(std::filesystem::exists(folder / "force_debug.txt"));

  image->Url(server.Url("/words.png"));
  ASSERT_TRUE(loaded());
  // Asking for a new address has destroyed the old texture, so the reference is empty.
  EXPECT_FALSE(texture);
  // The server answers well each time, but the content is no picture. That counts as a failure
  // too, so there is 1 request and 3 retries.
  EXPECT_EQ(server.Requests("/words.png").size(), 4u);
  EXPECT_EQ(log.Take(), "GameTextureUrl download failed! " + server.Url("/words.png") + "\n");
  server.Serve("/words.png", png(3));
  // The address is the same, but neither a request nor a texture is left from it, so it loads
  // again.
  image->Url(server.Url("/words.png"));
  ASSERT_TRUE(loaded());
  EXPECT_EQ(image->RawImage()->Texture()->Width(), 3);
  host::Folders::PersistentData(before);
}

TEST_F(Images, FlipThroughTheirFrames) {
  auto* image = Add<AnimatedImage>();
  image->animationNames = {"0", "1", "2"};
  image->Sprites({assets->AddSprite("0"), assets->AddSprite("1"), nullptr});
  image->SetFPS(4);
  image->Delay(0.5f);
  auto film = [&](int frames) {
    std::string shown;
    while (frames-- > 0) {
      // A frame of 0.25 seconds is one step at 4 fps, so each letter stands for one step.
      host::Loop::Run(1, 0.25f);
      shown += image->Sprite() && image->Enabled() ? image->Sprite()->Name() : "-";
    }
    return shown;
  };
  // The missing third sprite holds everything back, and the time that passes isn't counted.
  EXPECT_EQ(film(2), "--");
  image->Sprites()[2] = assets->AddSprite("2");
  // The 2 stays for its own 0.25 seconds and the delay of 0.5, three frames in all.
  EXPECT_EQ(film(7), "1222012");
  image->Delay(0);
  image->ResetSelf();
  EXPECT_EQ(film(4), "1201");
  image->m_isPlayOnce = true;
  image->ResetSelf();
  // The last frame shows for one update; the next one disables the image.
  EXPECT_EQ(film(4), "12--");
  image->Enabled(true);
  image->SetFPS(12);
  // 0.3 seconds hold three steps of 1/12, which would lead from 0 past 2 and back to 0; playing
  // once stops at 2.
  host::Loop::Run(1, 0.3f);
  EXPECT_EQ(image->Sprite()->Name(), "2") << "a slow frame doesn't show the first one again";
}

TEST_F(Images, ACameraOpensOnceThePlayerAllowsIt) {
  host::TempFolder folder;
  std::string clip = folder / "clip.mp4", permission = "android.permission.CAMERA";
  host::WriteRedClip(clip);
  host::WebCamTexture::Devices() = {{.name = "back", .source = clip}};
  host::Phone phone;
  phone.On("requestPermissions", [](const host::JavaArgs&) { return ""; });
  auto* image = Add<RawImage>();
  auto* camera = image->gameObject()->AddComponent<CameraTexture>();
  int opened = 0;
  camera->OnCameraOpened = {screen, [&] { ++opened; }};
  // Start has to find the raw image, or OpenCamera returns at once.
  Run(0);
  auto answer = [&](bool granted) {
    Run(0.1f);
    phone.Permit(permission, granted);
    Run(0.1f);
  };

  camera->OpenCamera(0, 32, 32);
  answer(false);
  camera->OpenCamera(0, 32, 32);
  // Closed during the wait: the permission comes, the camera doesn't.
  camera->CloseCamera();
  answer(true);
  // The permission is there by now, and with one device the only index is 0.
  camera->OpenCamera(1, 32, 32);
  Run(0.1f);
  EXPECT_EQ(log.Take(), "[CameraTexture] Node: there is no camera 1\n");
  EXPECT_EQ(opened, 0);

  camera->OpenCamera(0, 32, 32);
  camera->OpenCamera(0, 32, 32);
  Run(0.1f);
  EXPECT_EQ(opened, 1);
  Ref live = dynamic_cast<host::WebCamTexture*>(image->Texture());
  ASSERT_TRUE(live && host::WaitFor([&] {
                Run(0);
                return live->Frame();
              }));
  EXPECT_GT(live->Read().At(5, 5).r, 240);
  camera->CloseCamera();
  EXPECT_FALSE(live || image->Texture());
}

TEST_F(Images, KeepTheSizeOfTheirTexture) {
  auto* image = Add<RawImage>();
  auto* fitter = image->gameObject()->AddComponent<SlgGame::RawImageSizeFitter>();
  Run(0);
  image->Texture(assets->AddSprite("a", 24)->Texture());
  // The change of size marks the layout dirty, and the fitter puts the texture's 24 by 8 back.
  image->rectTransform()->SizeDelta({1, 1});
  EXPECT_EQ(image->rectTransform()->Size(), Vec2(24, 8));
  // Disabling ends the fitting for good, because Start, which subscribes, doesn't run a second
  // time.
  fitter->Enabled(false);
  fitter->Enabled(true);
  image->Texture(assets->AddSprite("b")->Texture());
  EXPECT_EQ(image->rectTransform()->Size(), Vec2(24, 8));
}

TEST_F(Images, AChoiceOfSpritesNeedsAnImage) {
  GameObject *bare = Node(screen, "Bare"), *panel = Panel(screen, "Panel");
  bare->AddComponent<MultipleSprite>();
  panel->AddComponent<MultipleSprite>();
  EXPECT_TRUE(!bare->GetComponent<MultipleSprite>() && panel->GetComponent<MultipleSprite>());
  EXPECT_THAT(log.Take(), testing::HasSubstr("当前节点未找到Image"));
}

TEST_F(Images, WaitForTheAlphaOfTheirAtlas) {
  using SlgGame::UIAtlasInfo;
  const char* text = "#vertex\nvoid main() {}\n#fragment\nvoid main() {}\n";
  auto *grey = assets->Add("UI/Default-R (Gray)", host::Shader::Add("UI/Default-R (Gray)", text)),
       *green = assets->Add("UI/Default-G", host::Shader::Add("UI/Default-G", text));
  auto* alpha = assets->Add("atlas", new host::Texture);
  // r and g share an atlas; lost names one that isn't there yet. Only g has a channel listed, so
  // the others read red.
  UIAtlasInfo::textureMap = {{"r", "atlas"}, {"g", "atlas"}, {"lost", "none"}};
  UIAtlasInfo::textureChannelMap = {{"g", UIAtlasInfo::AlphaChannel::Channel_G}};
  auto& manager = UIAtlasManager::GetInstance();
  auto *one = Add<host::Image>(), *other = Add<host::Image>(), *pooled = Add<host::Image>();

  EXPECT_FALSE(manager.SetAtlasMaterial(one, "plain", false));
  manager.SetAtlasMaterial(pooled, "r", true);
  // This takes the image off the waiting list that the line before put it on.
  manager.SetAtlasMaterial(pooled, "plain", false);
  EXPECT_TRUE(manager.SetAtlasMaterial(one, "r", true) && manager.SetAtlasMaterial(other, "g", true));
  manager.PreLoadAlphaTexture("lost");
  EXPECT_EQ(one->Material(), one->DefaultMaterial());
  // Two images wait for the first atlas, yet it is asked for once.
  EXPECT_EQ(assets->Answer(), "atlas none ");
  EXPECT_EQ(log.Take(), "Load Alpha Texture Error none\n");
  // Red is 0, plus 3 for grey: the fourth shader. Green is 1, the second.
  EXPECT_TRUE(one->Material()->Shader() == grey && other->Material()->Shader() == green);
  EXPECT_EQ(one->Material()->GetTexture("_AlphaTex"), alpha);
  EXPECT_EQ(pooled->Material(), pooled->DefaultMaterial()) << "it shows a plain one by then";
  assets->Add("none", new host::Texture);
  manager.SetAtlasMaterial(pooled, "lost", true);
  EXPECT_EQ(assets->Answer(), "none ");
  EXPECT_EQ(pooled->Material()->Shader(), grey) << "a load that failed is tried again";
  host::DestroyNow(alpha);
  assets->Add("atlas", new host::Texture);
  manager.SetAtlasMaterial(one, "r", true);
  EXPECT_EQ(assets->Answer(), "atlas ");
  EXPECT_EQ(assets->Held(), "atlas none ") << "one reference each";

  manager.OnEnterScene();
  manager.SetAtlasMaterial(one, "r", true);
  EXPECT_EQ(one->Material(), one->DefaultMaterial());
  // The manager outlives the test, and so would its atlases.
  manager.OnEnterScene();
}

}  // namespace
