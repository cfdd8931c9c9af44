#include <filesystem>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/canvas/Text.h"
#include "host/phone/ObjectMessages.h"
#include "host/sound/Microphone.h"
#include "host/sound/SoundSource.h"
#include "host/web/WebRequest.h"
#include "platform/media/AudioUtils.h"
#include "platform/media/CameraControl.h"
#include "platform/media/CloudObjectStore.h"
#include "platform/media/ImagePicker.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/facade/UI.h"

using namespace ZarnThird;
using host::GameObject;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

using Text = const std::string&;

constexpr char kScreen[] = "UI-Media.prefab", kCamera[] = "UI-Camera.prefab";

class MediaUI : public VlkGame::UILogicBase {};
REGISTER_UI(kScreen, MediaUI);

// Its parameter hears of the photo that the player keeps.
class CameraUI : public VlkGame::UILogicBase {
 public:
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    kept_ = std::any_cast<Func<void, Text>>(param);
    Control().OnShow();
  }
  void OnHide() override {
    host::Destroy(Control().nowTex);
    Control().OnHide();
    UILogicBase::OnHide();
  }

 protected:
  void Controllers(VlkGame::UIControllerList& ui) override {
    ui("Take:Switch", buttons_[0], {this, [this](GameObject*) { Control().OnTransCamera(); }});
    ui("Take:Take", buttons_[1], {this, [this](GameObject*) { Control().OnTakePhoto(); }});
    ui("Use:Retake", buttons_[2], {this, [this](GameObject*) { Control().OnCancel(); }});
    ui("Use:Keep", buttons_[3], {this, [this](GameObject*) {
                                   kept_(Control().webCamFilePath);
                                   UI::HideUIAndDestroy(kCamera);
                                 }});
  }

 private:
  CameraControl& Control() { return *Root()->GetComponent<CameraControl>(); }

  Func<void, Text> kept_;
  std::array<Ptr<VlkGame::GameButton>, 4> buttons_;
};
REGISTER_UI(kCamera, CameraUI);

// Stands for the phone's album: it holds one picture, and the player takes that.
class Album : public IPicker {
 public:
  void Show(Text, Text) override {
    host::PostToObject("ImagePicker", "OnComplete", host::Folders::FilePath(host::Folders::PackagedAssets()) + "/picked.png");
  }
};

// A voice message or a photo goes to the bucket, and comes back as another player would get it.
class MediaShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    const char *server = std::getenv("CLOUD_SERVER"), *key = std::getenv("CLOUD_KEY");
    if (!server || !key) return Say("There is no bucket: start the game with ./run");
    cloud_ = Format("http://{0}", server);
    auto pair = host::Split(key, ":");
    store_.InitClient(cloud_, "media", cloud_ + "/media", std::string(pair.front()), std::string(pair.back()), 10'000);
    CloudObjectStore::OnUploadSuccess = {this, [this](Text id) {
                                           Show("Sent", "Message " + id + " is sent");
                                           Say("Media");
                                         }};
    CloudObjectStore::OnUploadFail = {this, [this] { Show("Sent", "Sending failed"); }};

    std::string files = host::Folders::FilePath(host::Folders::PackagedAssets());
    host::Microphone::Source(files + "/microphone.wav");
    host::WebCamTexture::Devices() = {{.name = "back", .source = files + "/camera.mp4"},
                                      {.name = "front", .source = files + "/front_camera.mp4", .isFrontFacing = true}};
    helper_ = GameObject::Create("ImagePicker");
    auto* picker = helper_->AddComponent<ImagePicker>();
    picker->picker = std::make_unique<Album>();
    picker->Completed += {this, &MediaShow::SendPhoto};
    picker->Failed += {this, [this](Text why) { Say(why); }};
    screen_ = UI::ShowUI(kScreen, {}, {}, false);

    Button("Record", {this, &MediaShow::Record});
    Button("Camera", {this, [this] { UI::ShowUI(kCamera, Func<void, Text>{this, &MediaShow::SendPhoto}); }});
    Button("Pick", {this, [picker] { picker->Show("A picture for the chat", "picked.png"); }});
    Button("Send again", {this, &MediaShow::Upload});
    Button("Forget copies", {this, &MediaShow::ForgetCopies});
    Button("Fetch", {this, &MediaShow::Fetch});
    Button("Bucket on/off", {this, &MediaShow::SwitchBucket});
  }

  void Update() override {
    if (!recording_ || host::Microphone::GetPosition() < kVoiceSeconds * kRate) return;
    host::AudioClip* heard = recording_;
    std::vector<uint8_t> samples = AudioUtils::GetRealAudio(heard);
    host::Microphone::End();
    AudioUtils::SaveAudioClipToMp3(heard, samples, {this, [this](Text mp3) { Send(nullptr, mp3); }});
    Show("Voice", Format("Voice: {0:F1} s", heard->Length()));
    host::Destroy(heard);
    host::Destroy(std::exchange(recording_, nullptr));
  }

  void Close() override {
    if (refuses_) SwitchBucket();
    host::Microphone::End();
    host::Microphone::Source("");
    CloudObjectStore::OnUploadSuccess = nullptr;
    CloudObjectStore::OnUploadFail = nullptr;
    store_.Dispose();
    host::Destroy(recording_);
    host::Destroy(helper_);
    for (auto& [place, thing] : fetched_) host::Destroy(thing);
    CloseScreen(kScreen);
  }

  bool CloseDialog() override { return UI::IsVisible(kCamera) && (UI::HideUIAndDestroy(kCamera), true); }

 private:
  static constexpr int kVoiceSeconds = 2, kRate = 24'000;

  void Show(Text label, Text text) { screen_->FindChild("Box/" + label)->GetComponent<host::TextGraphic>()->text(text); }

  void Record() {
    if (!recording_) {
      recording_ = host::Microphone::Start(kVoiceSeconds + 5, kRate);
      Show("Voice", "Voice: recording");
    }
  }

  void SendPhoto(Text path) {
    std::string file = host::ReadFile(path);
    if (auto* photo = host::Texture::Decode(host::BytesOf(file), path)) Send(photo, path);
  }

  void Send(host::Texture* photo, Text path) {
    isAudio_ = !photo;
    store_.PrepareLocalFile(photo, path, Format("message {0}", ++messageId_), 160, 90, {this, [this](Text key) {
                                                                                          key_ = key;
                                                                                          Upload();
                                                                                        }});
  }

  void Upload() {
    if (key_.empty()) return Say("Nothing has been sent yet");
    store_.UploadImgOrAudio(key_, messageId_, isAudio_, !isAudio_);
  }

  void ForgetCopies() {
    if (key_.empty()) return Say("Nothing has been sent yet");
    for (const char* ending : {CloudObjectStore::AUDIO_EXT, CloudObjectStore::TEX_FILE_EXT, CloudObjectStore::TEX_THUMB_EXT})
      std::filesystem::remove(store_.GetRealPathByRealName(key_ + ending));
    Say("This device has forgotten the last message's files");
  }

  void Fetch() {
    if (key_.empty()) return Say("Nothing has been sent yet");
    Func<void> failed{this, [this] { Say("It isn't in the bucket"); }};
    if (isAudio_) return store_.DownloadAudio(key_ + CloudObjectStore::AUDIO_EXT, {this, &MediaShow::Play}, failed);
    for (auto [frame, ending] :
         {std::pair("Thumbnail", CloudObjectStore::TEX_THUMB_EXT), {"Photo", CloudObjectStore::TEX_FILE_EXT}}) {
      Picture(frame).gameObject()->SetActive(false);
      auto show = [this, frame](Text, host::Texture* texture) {
        host::Destroy(std::exchange(fetched_[frame], texture));
        Picture(frame).Texture(texture);
        Picture(frame).gameObject()->SetActive(true);
      };
      store_.DownloadImage(key_ + ending, {this, show}, failed);
    }
  }

  host::RawImage& Picture(Text frame) { return *screen_->FindChild("Box/" + frame + "/Picture")->GetComponent<host::RawImage>(); }

  void Play(host::AudioClip* clip) {
    auto* source = helper_->GetOrAddComponent<host::AudioSource>();
    source->clip = clip;
    source->Play();
    host::Destroy(std::exchange(fetched_["Voice"], clip));
    Say("The voice plays");
  }

  void SwitchBucket() {
    refuses_ = !refuses_;
    host::WebRequest::Post(cloud_ + (refuses_ ? "/refuse" : "/accept"), "now")->Send({this, [this](host::WebRequest&) {
                                                                                        Say(refuses_ ? "The bucket refuses uploads"
                                                                                                     : "The bucket takes uploads");
                                                                                      }});
  }

  CloudObjectStore& store_ = CloudObjectStore::Inst();
  Ref<VlkGame::UILogicBase> screen_;
  Ref<GameObject> helper_;
  Ref<host::AudioClip> recording_;
  std::map<std::string, Ref<host::Object>> fetched_;
  std::string cloud_, key_;
  int64_t messageId_ = 0;
  bool isAudio_ = false, refuses_ = false;
};
SHOWCASE("Media", MediaShow);

}  // namespace
}  // namespace SlgGame::Hotfix
