/*
 * Plays the launch video over a still picture and lets the start-up go on when it ends, fails or
 * is skipped. Requests arrive in OnStateChange, which keeps the state in isPlayed: Show starts the
 * player, Hide stops it, Remove also destroys the screen. The picture stays until OnFrameReady
 * gets the first frame; then the video and the skip button appear. OnPlayerEnd and
 * OnPlayErrorReceived set Hide first, then call GoOn, then tell the facade.
 */
#include "game/launch/VideoBackground.h"

#include "app/GameMain.h"
#include "engine/core/VlkRoot.h"
#include "facade/Game.h"
#include "facade/UI.h"
#include "host/assets/BuiltIn.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Selectable.h"
#include "host/device/Preferences.h"
#include "host/draw/Camera.h"
#include "host/objects/GameObject.h"
#include "host/video/VideoPlayer.h"
#include "ui/framework/UIUtils.h"
#include "util/D2.h"

using host::GameObject;

namespace SlgGame {

REGISTER(VideoBackground);

namespace {
constexpr const char *kVideo = "UI-VideoBg", *kVideoTemplate = "Launch/LaunchUI/UI-VideoBg";
constexpr float kWide = 2340, kHigh = 1080, kTallest = 1734;
}  // namespace

VideoBackground* VideoBackground::PreloadUI() {
  GameObject* screen = UIUtils::PreloadUI(kVideo, kVideoTemplate);
  return screen ? screen->GetComponent<VideoBackground>() : nullptr;
}

void VideoBackground::Fields(host::FieldList& f) {
  f("ImageInfoArray", ImageInfoArray);
  f("bgBlack", bgBlack);
  f("bgRectTransform", bgRectTransform);
  f("picture", picture);
  f("skipGo", skipGo);
  f("videoplayer", _videoplayer);
}

void VideoBackground::Awake() {
  SetVideoCamera(true);
  // Only the still picture shows at first; the video and the skip button wait for the first frame.
  if (bgBlack) bgBlack->gameObject()->SetActive(true);
  if (skipGo) skipGo->gameObject()->SetActive(false);
  if (picture) picture->gameObject()->SetActive(false);
  if (_videoplayer) {
    _videoplayer->Prepared += {this, &VideoBackground::OnPrepare};
    _videoplayer->FrameReady += {this, &VideoBackground::OnFrameReady};
    _videoplayer->Ended += {this, &VideoBackground::OnPlayerEnd};
    _videoplayer->Failed += {this, &VideoBackground::OnPlayErrorReceived};
  }
  Facade::Game::OnVideoBgStateChange += {this, &VideoBackground::OnStateChange};
  Facade::UI::OnScrrenInfoChange += {this, &VideoBackground::OnScrrenInfoChange};
}

void VideoBackground::OnDestroy() {
  // These two events belong to the facade and outlive this component, so they would go on calling
  // it.
  Facade::Game::OnVideoBgStateChange -= {this, &VideoBackground::OnStateChange};
  Facade::UI::OnScrrenInfoChange -= {this, &VideoBackground::OnScrrenInfoChange};
}

void VideoBackground::SetVideoCamera(bool isShow) {
  GameObject* camera = GameObject::Find(isShow ? "UICamera" : "UICameraHide");
  if (auto* canvas = GetComponent<host::Canvas>(); canvas && camera) canvas->WorldCamera(camera->GetComponent<host::Camera>());
}

void VideoBackground::OnStateChange(VideoBgStatus isPlay) {
  if (isPlay == isPlayed) return;
  VideoBgStatus before = std::exchange(isPlayed, isPlay);
  if (isPlay == VideoBgStatus::Show) {
    // Show is taken only if the video wasn't seen or hidden before and has a source.
    if (OnlyPlayOnce || before == VideoBgStatus::Hide || !_videoplayer || _videoplayer->Source().empty()) {
      isPlayed = VideoBgStatus::Hide;  // or the start-up would wait for a video that doesn't play
      return;
    }
    _videoplayer->gameObject()->SetActive(true);
    DoVideoPlay();
    return;
  }
  StopVideo();
  // Destroys this component too, so nothing may touch its members afterwards.
  if (isPlay == VideoBgStatus::Remove) host::DestroyNow(gameObject());
}

void VideoBackground::DoVideoPlay() {
  // One start at a time: until the first frame arrives, further calls do nothing.
  if (!_videoplayer || waitsForFrame_) return;
  waitsForFrame_ = true;
  _videoplayer->Play();
}

void VideoBackground::OnPrepare(host::VideoPlayer* player) {
  if (isPlayed == VideoBgStatus::Show && !player->IsPlaying()) DoVideoPlay();
}

void VideoBackground::StopVideo() {
  // A frame that still arrives after the stop is then ignored by OnFrameReady.
  waitsForFrame_ = false;
  if (bgBlack) bgBlack->gameObject()->SetActive(true);
  if (picture) picture->gameObject()->SetActive(false);
  if (skipGo) {
    skipGo->OnClick -= {this, &VideoBackground::OnClickSkipBtn};
    skipGo->gameObject()->SetActive(false);
  }
  if (!_videoplayer) return;
  _videoplayer->Stop();
  _videoplayer->gameObject()->SetActive(false);
}

void VideoBackground::OnFrameReady(host::VideoPlayer* player) {
  // Only the first frame after a start matters; without this the skip handler would be added again
  // with each frame.
  if (!std::exchange(waitsForFrame_, false)) return;
  if (bgBlack) bgBlack->gameObject()->SetActive(false);
  if (picture) {
    picture->Texture(player->Texture());
    picture->gameObject()->SetActive(true);
  }
  if (skipGo) {
    skipGo->gameObject()->SetActive(true);
    skipGo->OnClick += {this, &VideoBackground::OnClickSkipBtn};
  }
  Facade::Game::OnVideoBgPlayed();
}

void VideoBackground::OnPlayerEnd(host::VideoPlayer*) {
  // A skip and the player's own end can both come; the first sets Hide, so the second stops here.
  if (isPlayed != VideoBgStatus::Show) return;
  OnStateChange(VideoBgStatus::Hide);
  // Comes after Hide, so the start-up no longer finds the video showing.
  GoOn();
  host::Preferences::SetInt("IsSkipVideo", 1);
  OnlyPlayOnce = true;
  Facade::Game::OnVideoBgPlayEnd();
}

void VideoBackground::OnPlayErrorReceived(host::VideoPlayer*, const std::string& message) {
  D2::LogImportant("OnPlayErrorReceived " + message);
  if (isPlayed != VideoBgStatus::Show) return;  // nothing waits for it
  OnStateChange(VideoBgStatus::Hide);
  // As after a normal end, but the video isn't recorded as seen.
  GoOn();
  Facade::Game::OnVideoBgPlayEnd();
}

void VideoBackground::GoOn() {
  GameMain* main = GameMain::Inst();
  if (main && main->app) main->app->OnEngineReady();
}

void VideoBackground::SetBackgroundImage(int index) {
  if (index < 0 || index >= int(ImageInfoArray.size())) return;
  currentIndex = index;
  if (bgBlack) bgBlack->Texture(host::BuiltIn::Load<host::Texture>(ImageInfoArray[size_t(index)]));
  SetBackgroundSize(-1, -1);
}

void VideoBackground::SetBackgroundSize(float screenWidth, float screenHeight) {
  if (screenWidth == -1) screenWidth = float(host::Screen::Width());
  if (screenHeight == -1) screenHeight = float(host::Screen::Height());
  // Sorted, so both ways of holding the device give the same scale.
  float small = std::min(screenWidth, screenHeight), large = std::max(screenWidth, screenHeight);
  shortSide_ = int(small);
  longSide_ = int(large);
  host::RectTransform* background = bgRectTransform.get();
  if (!background && bgBlack) background = bgBlack->rectTransform();
  if (!background || large <= 0) return;
  // The picture is laid out for 2340 x 1080. A 2048 x 1536 screen has ratio 0.75 and needs a
  // height of 1755; that is over 1734, so the scale is 1755 / 1734, about 1.012. A 2400 x 1080
  // screen has ratio 0.45 and needs a width of 2367, also about 1.012.
  float ratio = small / large, designed = kHigh / kWide;
  float width = ratio > designed ? kWide : (designed - ratio) * kWide + kWide;
  float height = ratio > designed ? (ratio - designed) * kWide + kHigh : kHigh;
  float scale = width / kWide;
  if (height > scale * kTallest || width > scale * kWide) scale = std::max(height / kTallest, scale);
  // A tenth more than needed, so the edges lie outside the screen.
  background->LocalScale(host::Vec3(scale * 1.1f));
}

void VideoBackground::OnScrrenInfoChange(int width, int height, host::ScreenOrientation) {
  if (width != shortSide_ || height != longSide_) SetBackgroundSize(float(width), float(height));
}

}  // namespace SlgGame
