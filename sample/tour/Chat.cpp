#include "host/canvas/Image.h"
#include "host/objects/GameObject.h"
#include "sample/tour/frame/Tour.h"

STOP(chat, "a login step by step, the world's channel, a first message and its answer, and half a minute without a net") {
  const std::string screen = "UI-Chat.prefab";
  auto stepsShown = [&] {
    host::GameObject* steps = tour.Node(screen, "Side/Steps");
    if (!steps) return 0;
    return int(
        std::ranges::count_if(steps->GetComponentsInChildren<host::Image>(false), [](auto* dot) { return dot->Color().a == 1; }));
  };
  auto badges = [&] {
    auto images = tour.Node(screen, "Side/List")->GetComponentsInChildren<host::Image>(false);
    return std::ranges::count_if(images, [](auto* image) { return image->gameObject()->Name() == "Badge"; });
  };
  auto untilShown = [&](const std::string& words) {
    tour.UntilAnswered("a text shows " + words, [&] { return tour.Shows(words); });
  };
  // A connection sends only so many requests in a second of the game's time.
  auto breathe = [&] { tour.Wait(1.1f); };

  tour.OpenShowcase("Chat");
  tour.UntilAnswered("the login is under way", [&] { return stepsShown() >= 4; });
  tour.WhileServersStand([&] { tour.Picture("login"); });
  untilShown("Online");
  tour.Check(stepsShown() == 9, "every step from 0 to 8 was told");
  untilShown("The harvest feast begins at sundown. Everybody");
  breathe();
  untilShown("Who took the gold mine"), untilShown("Cedric"), untilShown("Dara"), untilShown("World"),
      untilShown("Brenna is online");
  tour.UntilAnswered("the channel is read", [&] { return badges() == 0; });
  tour.Picture("world");

  breathe();
  tour.TapText("Brenna writes");
  tour.UntilAnswered("her conversation has a badge", [&] { return badges() == 1 && !tour.Shows("12314"); });
  tour.Check(!tour.Shows("Will you ride with me?"), "her text isn't open yet");
  tour.Picture("unread");
  tour.TapText("Brenna");
  untilShown("Will you ride with me?");
  tour.UntilAnswered("the badge is gone", [&] { return badges() == 0; });

  breathe();
  tour.Tap(screen, "Talk/Input");
  tour.Type("At dawn, with every rider I have. They will regret that they ever left their woods.");
  tour.WhileServersStand([&] {
    tour.Tap(screen, "Talk/Send");
    untilShown("Sending ·");
    tour.Picture("sending");
  });
  untilShown("Sent ·"), untilShown("Brenna's client has: At dawn");
  tour.TapText("Brenna writes");
  untilShown("meet me at the old mill");
  tour.Check(badges() == 0, "who reads along is told of nothing unread");
  tour.Picture("sent");
  breathe();
  tour.TapText("World");
  tour.UntilAnswered("what came into the open conversation stays read",
                     [&] { return tour.Shows("Who took the gold mine") && badges() == 0; });

  tour.WhileServersStand([&] { tour.UntilShown("Offline", 40); });
  tour.UntilShown("Online", 40);  // the connection had given up
  tour.LeaveShowcase();
}
