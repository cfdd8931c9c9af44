#pragma once
// The launch video, over a picture, with a button to skip it. The start-up waits while it shows; it plays at most once.
#include <array>

#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/device/Screen.h"
#include "host/objects/Component.h"

namespace host {
class Button;
class VideoPlayer;
}  // namespace host

namespace SlgGame {

enum class VideoBgStatus : int32_t { Remove = -1, Hide, Show };

class VideoBackground : public host::Component {
  DESCRIBE_AS("SlgGame.VideoBackground", VideoBackground, host::Component)

 public:
  static VideoBackground* PreloadUI();  // none where the package has no such screen

  VideoBgStatus VideoStatus() const { return isPlayed; }
  void OnStateChange(VideoBgStatus isPlay);
  void SetBackgroundImage(int index);
  // -1 is the screen's. Fills the screen, whatever its shape.
  void SetBackgroundSize(float screenWidth, float screenHeight);
  void OnClickSkipBtn() { OnPlayerEnd(nullptr); }
  void DoVideoPlay();
  void SetVideoCamera(bool isShow);
  void OnScrrenInfoChange(int width, int height, host::ScreenOrientation orientation);

  // What the video player tells.
  void OnPrepare(host::VideoPlayer* player);
  void OnFrameReady(host::VideoPlayer* player);
  void OnPlayerEnd(host::VideoPlayer* player);
  void OnPlayErrorReceived(host::VideoPlayer* player, const std::string& message);

  std::vector<std::string> ImageInfoArray{"Launch/LaunchUI/loading01", "Launch/LaunchUI/loading01"};
  int currentIndex = 0;
  bool OnlyPlayOnce = false;             // it was seen
  Ref<host::RawImage> bgBlack, picture;  // behind the video, and the video itself
  Ref<host::Button> skipGo;
  Ref<host::RectTransform> bgRectTransform;  // what is sized to the screen; without it bgBlack
  Ref<host::VideoPlayer> _videoplayer;

  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnDestroy() override;

 private:
  void StopVideo();
  static void GoOn();  // with the start-up

  VideoBgStatus isPlayed = VideoBgStatus::Remove;
  bool waitsForFrame_ = false;
  int shortSide_ = 0, longSide_ = 0;
};

}  // namespace SlgGame
