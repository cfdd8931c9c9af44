/*
 * Sends a voice message and two photos and fetches them again, by tapping through a showcase page
 * as a player would. After each message is sent, the local copies are forgotten before the fetch,
 * so that what is then heard or seen has made the whole way back. The last part lets the bucket
 * refuse a photo and sends it again once the bucket takes.
 */
#include "host/testing/Ear.h"
#include "sample/tour/frame/Tour.h"

STOP(media, "a voice message and photos, to the bucket and back") {
  constexpr char kScreen[] = "UI-Media.prefab", kCamera[] = "UI-Camera.prefab";
  constexpr float kVoice = 330;
  host::Ear ear;
  auto fetch = [&] {
    tour.TapText("Fetch");
    tour.Until("both pictures have come",
               [&] { return tour.Node(kScreen, "Box/Photo/Picture") && tour.Node(kScreen, "Box/Thumbnail/Picture"); });
  };
  tour.OpenShowcase("Media");

  tour.TapText("Record");
  tour.UntilShown("Message 1 is sent");
  tour.TapText("Forget copies");
  // The level before the fetch is the measure, so that sound which is there anyway isn't taken for
  // the voice.
  float before = ear.Level(kVoice, 1);
  tour.TapText("Fetch");
  tour.UntilShown("The voice plays");
  tour.Wait(1.5f);
  tour.Check(ear.Level(kVoice, 1) > before + 0.05f, "the voice is heard");

  tour.paintsEveryFrame = true;  // photos are cut from the screen
  tour.TapText("Camera");
  tour.Until("the camera shows", [&] { return tour.Node(kCamera, "Take/Take"); });
  tour.Wait(0.5f);
  tour.TapText("Switch");
  tour.Wait(0.5f);
  tour.Picture("live");
  tour.TapText("Take");
  // The first shot is dropped, so that only the one taken after the second switch reaches Keep.
  tour.TapText("Retake");
  tour.Wait(0.3f);
  tour.TapText("Switch");
  tour.Wait(0.5f);
  tour.TapText("Take");
  tour.Until("the photo shows", [&] { return tour.Node(kCamera, "Taken"); });
  tour.Picture("taken");
  tour.TapText("Keep");
  tour.UntilShown("Message 2 is sent");
  tour.paintsEveryFrame = false;
  tour.TapText("Forget copies");
  fetch();
  tour.Picture("fetched");
  tour.WhileServersStand(fetch);

  tour.TapText("Bucket on/off");
  tour.UntilShown("The bucket refuses");
  tour.Announce("SlowDown");
  tour.paintsEveryFrame = true;
  tour.TapText("Pick");
  tour.UntilShown("Sending failed");
  tour.paintsEveryFrame = false;
  tour.TapText("Bucket on/off");
  tour.UntilShown("The bucket takes");
  // The failed try has used up no number: the message after 2 is 3.
  tour.TapText("Send again");
  tour.UntilShown("Message 3 is sent");
  tour.TapText("Forget copies");
  fetch();
  tour.Picture("picked");
  tour.LeaveShowcase();
}
