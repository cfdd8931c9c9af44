/*
 * Waits for pictures that come in their own time, from the web, a video, the camera and an
 * animation, before it takes its own. It then plays the video, and leaves the page to see that the
 * camera's texture goes with it.
 */
#include "host/canvas/Image.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/video/VideoPlayer.h"
#include "host/video/WebCamTexture.h"
#include "sample/tour/widgets/Page.h"
#include "ui/widgets/images/VideoClipToRImage.h"

PAGE(8, "Images") {
  auto picture = [&](const std::string& card) { return tour.Node(screen, "Page/" + card + "/Frame/Picture"); };
  auto shown = [&](const std::string& card) { return picture(card)->GetComponent<host::RawImage>()->Texture(); };
  auto image = [&](const std::string& path) { return tour.Node(screen, "Page/" + path)->GetComponent<host::Image>(); };

  // There may be no texture yet, so that is tested before its name is asked for.
  tour.Until("the picture from the web shows", [&] { return shown("Web") && shown("Web")->Name().ends_with("sunset.png"); });
  auto* clip = picture("Video")->GetComponent<VideoClipToRImage>();
  tour.Until("the video's still shows", [&] { return clip->StartTexture && shown("Video") == clip->StartTexture; });
  tour.Tap(screen, "Page/Camera/Open");
  tour.Until("the camera sees something", [&] {
    // Null as long as the card shows another kind of texture; then the wait goes on.
    auto* camera = dynamic_cast<host::WebCamTexture*>(shown("Camera"));
    return camera && camera->Frame();
  });
  tour.Until("the alpha texture has come", [&] { return image("Split/Row/Blue")->Material()->Shader()->Name() == "UI/Default-B"; });
  tour.Until("the coin turns",
             [&] { return image("Animated/Coin")->Sprite() && image("Animated/Coin")->Sprite()->Name() == "spinning_coin_2"; });
  tour.Picture("images");

  tour.TapText("Play");
  tour.Until("the video plays", [&] { return shown("Video") == picture("Video")->GetComponent<host::VideoPlayer>()->Texture(); });
  // Taken while the page is still open. The check below needs this handle to turn false by itself
  // once the page is left.
  host::Ref<host::Texture> camera = shown("Camera");
  tour.TapText("Text");
  tour.Check(!camera, "the camera is off once the page is left");
}
