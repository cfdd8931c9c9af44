/*
 * Shows pictures from the web, a video, a camera and sprites whose alpha lies in a channel of
 * another texture. Controllers binds the fields that OnInit then fills with their sources. The
 * sprites need settings that the whole program shares: SplitAlpha adds shaders, fills the atlas
 * maps and sets hooks, and Dispose destroys the shaders and clears the hooks. The camera's picture
 * stays transparent until the camera has opened.
 */
#include "facade/UI.h"
#include "host/assets/TextAsset.h"
#include "host/base/Folders.h"
#include "host/video/WebCamTexture.h"
#include "resources/GameConfig.h"
#include "sample/hotfix/widgets/Gallery.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameImage.h"
#include "ui/framework/controls/GameTexture.h"
#include "ui/framework/facade/UI.h"
#include "ui/framework/media/GameVideo.h"
#include "ui/widgets/images/CameraTexture.h"
#include "ui/widgets/images/GameUrlTexture.h"
#include "ui/widgets/images/UIAtlasManager.h"

using namespace VlkGame;
using Externals = VlkGame::Facade::UI::Externals;

namespace SlgGame::Hotfix {
namespace {

class ImagesPage : public GalleryPage {
 public:
  void OnInit() override {
    GalleryPage::OnInit();
    const std::string& content = GameConfig::RemoteCatalogUrl;
    // Cuts the address at its last "/content/" and goes on from there: "x/content/list" becomes
    // "x/pictures/sunset.png". If that part is missing, rfind gives npos and the whole address
    // stays in front.
    web_->Url(content.substr(0, content.rfind("/content/")) + "/pictures/sunset.png");

    // Set before the name, so that the end of the loading can't be missed however soon it comes.
    video_->OnVideoLoadFinish = {this, [this] { video_->Prepare(); }};
    video_->VideoName("valley.mp4");

    // Replaces the list of devices by a single one that plays a packaged clip, so index 0 in
    // OpenCamera means this clip.
    host::WebCamTexture::Devices() = {{.name = "Window", .source = host::Folders::PackagedAssets() + "/camera.mp4"}};
    // White with an alpha of 0, so no blank rectangle shows before there is a picture.
    camera_->RawImage()->Color({1, 1, 1, 0});
    camera_->GetComponent<CameraTexture>()->OnCameraOpened += {this, [this] { camera_->RawImage()->Color({}); }};

    SplitAlpha();
  }

  // Nobody is filmed by a page that he has left.
  void OnHide() override {
    camera_->GetComponent<CameraTexture>()->CloseCamera();
    // Transparent again as in OnInit, or the page would come back with a picture of a closed
    // camera.
    camera_->RawImage()->Color({1, 1, 1, 0});
    GalleryPage::OnHide();
  }

  void Dispose() override {
    GalleryPage::Dispose();
    UIAtlasManager::GetInstance().OnEnterScene();
    for (const auto& shader : shaders_) host::DestroyNow(shader);
    // These hooks belong to no page. Left in place, they would go on choosing names and shifting
    // the edges for other screens.
    Externals::GetSpritesInArrayLogic = nullptr;
    Facade::UI::GetOffsetLeft = Facade::UI::GetOffsetRight = Facade::UI::GetOffsetTop = Facade::UI::GetOffsetDown = nullptr;
  }

 protected:
  void Controllers(UIControllerList& ui) override {
    ui("Page:Web:Frame:Picture", web_);
    ui("Page:Video:Frame:Picture", video_);
    ui("Page:Camera:Frame:Picture", camera_);
    ui("Page:Video:Play", play_, {this, [this](GameObject*) { video_->Play(); }});
    ui("Page:Camera:Open", open_, {this, [this](GameObject*) { camera_->GetComponent<CameraTexture>()->OpenCamera(0, 480, 270); }});
  }

 private:
  // Shaders, maps and hooks come before the images, because loading and SetAtlasMaterial depend on
  // them.
  void SplitAlpha() {
    AddShaders();
    using enum UIAtlasInfo::AlphaChannel;
    UIAtlasInfo::textureChannelMap = {
        {"split_shield.png", Channel_R}, {"split_potion.png", Channel_G}, {"split_gem.png", Channel_B}};
    // All three sprites share one alpha texture, and the map above tells each its channel.
    for (const auto& [texture, channel] : UIAtlasInfo::textureChannelMap) UIAtlasInfo::textureMap[texture] = "split_alpha.png";
    // Takes the last of the names that an image offers. The list must not be empty, as back()
    // needs an element.
    Externals::GetSpritesInArrayLogic = [](const std::vector<std::string>& names) { return names.back(); };
    // The row keeps clear of the card's title, as a whole screen would of a notch.
    Facade::UI::GetOffsetLeft = Facade::UI::GetOffsetRight = [] { return 24; };
    Facade::UI::GetOffsetTop = [] { return 48; };
    Facade::UI::GetOffsetDown = [] { return 24; };
    for (std::string name : {"Red", "Grey", "Green", "Blue"}) {
      auto* image = Make<GameImage>("Page:Split:Row:" + name)->LazyLoadImage();
      image->Enabled(false);
      image->Enabled(true);  // now it can choose among its names
      // The row named "Grey" is the only one that asks for the grey look.
      UIAtlasManager::GetInstance().SetAtlasMaterial(image, image->SpriteName(), name == "Grey");
    }
  }

  // Their names are no file names, so all four are made of one text.
  void AddShaders() {
    const std::string file = "AlphaSplit.txt";
    auto* source = dynamic_cast<host::TextAsset*>(Externals::GetAssetSyncAction(file));
    // Without the text no shaders are added, but the rest of the row is still set up.
    if (!source) return;
    for (auto [name, channel, grey] :
         {std::tuple("R", "r", "0.0"), {"G", "g", "0.0"}, {"B", "b", "0.0"}, {"R (Gray)", "r", "1.0"}}) {
      // A fresh copy for each shader, since the replacing uses up the marks. The text must hold
      // both "CHANNEL" and "GREY": find would give npos for a missing one, and replace would
      // throw. The lengths 7 and 4 are those of the two words.
      std::string text = source->Bytes();
      text.replace(text.find("CHANNEL"), 7, channel);
      text.replace(text.find("GREY"), 4, grey);
      shaders_.emplace_back(host::Shader::Add(Format("UI/Default-{0}", name), text));
    }
    // Released after the loop, as each pass reads the source again.
    Externals::ReleaseAssetAction(file);
  }

  Ptr<GameUrlTexture> web_;
  Ptr<GameVideo> video_;
  Ptr<GameTexture> camera_;
  Ptr<GameButton> play_, open_;
  std::vector<Ref<host::Shader>> shaders_;
};
GALLERY_PAGE(8, "Images", ImagesPage);

}  // namespace
}  // namespace SlgGame::Hotfix
