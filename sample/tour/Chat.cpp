/*
 * Leads a chat client through login, reading, sending, groups and a lost connection, and judges it
 * by what the screen shows: texts, badges and login dots. The servers are made to stand wherever a
 * passing state, such as a line still being sent, has to last long enough to be seen. Later steps
 * use messages and read marks that earlier ones left, so the order counts. A restart at the end
 * shows that the client still has its messages before it is online again.
 */
#include "host/canvas/Image.h"
#include "host/canvas/RectTransform.h"
#include "host/canvas/Text.h"
#include "host/objects/GameObject.h"
#include "sample/tour/frame/Tour.h"

STOP(chat, "a login step by step, the world's channel, a first message and its answer, and half a minute without a net") {
  const std::string screen = "UI-Chat.prefab";
  // Counts the dots painted with full alpha. Without the panel it gives 0, so it can be polled
  // before the screen is built.
  auto stepsShown = [&] {
    host::GameObject* steps = tour.Node(screen, "Side/Steps");
    if (!steps) return 0;
    return int(
        std::ranges::count_if(steps->GetComponentsInChildren<host::Image>(false), [](auto* dot) { return dot->Color().a == 1; }));
  };
  auto badges = [&] {
    auto images = tour.Node(screen, "Side/View/Conversations")->GetComponentsInChildren<host::Image>(false);
    return std::ranges::count_if(images, [](auto* image) { return image->gameObject()->Name() == "Badge"; });
  };
  // A connection sends only so many requests in a second of the game's time.
  auto breathe = [&] { tour.Wait(1.1f); };

  // Gives the point of the first text that starts with the words, or (0, 0) when there is none,
  // which is why a place noted for later is also checked for y > 0.
  auto placeOf = [&](const std::string& words) {
    for (auto* text : tour.Node(screen, "Talk/View/Messages")->GetComponentsInChildren<host::Text>(false))
      if (text->text().starts_with(words)) return tour.PointOf(text->gameObject());
    return host::Vec2(0);
  };

  tour.OpenShowcase("Chat");
  tour.Until("the login is under way", [&] { return stepsShown() >= 4; });
  tour.WhileServersStand([&] { tour.Picture("login"); });
  tour.UntilShown("Online");
  tour.Check(stepsShown() == 9, "every step from 0 to 8 was told");
  tour.UntilShown("The harvest feast begins at sundown. Everybody");
  breathe();
  tour.UntilShown("Who took the gold mine");
  tour.UntilShown("Cedric");
  tour.UntilShown("Dara");
  tour.UntilShown("World");
  tour.UntilShown("Brenna is online");
  tour.Until("the channel is read", [&] { return badges() == 0; });
  tour.Picture("world");

  breathe();
  tour.TapText("Brenna writes");
  tour.Until("her conversation has a badge", [&] { return badges() == 1 && !tour.Shows("12314"); });
  tour.Check(!tour.Shows("Will you ride with me?"), "her text isn't open yet");
  tour.Picture("unread");
  // Opening the conversation is what marks it as read, so the badge may go only after this tap.
  tour.TapText("Brenna");
  tour.UntilShown("Will you ride with me?");
  tour.Until("the badge is gone", [&] { return badges() == 0; });

  breathe();
  tour.Tap(screen, "Talk/Input");
  tour.Type("At dawn, with every rider I have. They will regret that they ever left their woods.");
  // No answer can come while the servers stand, so the line stays at "Sending" until the picture
  // is taken. Its arrival is awaited only after they go on.
  tour.WhileServersStand([&] {
    tour.Tap(screen, "Talk/Send");
    tour.UntilShown("Sending ·");
    tour.Picture("sending");
  });
  tour.UntilShown("Sent ·");
  tour.UntilShown("Brenna's client has: At dawn");
  // This message comes while her conversation is open and must count as read at once. Going back
  // to the world's channel later checks that it stays so.
  tour.TapText("Brenna writes");
  tour.UntilShown("meet me at the old mill");
  tour.Check(badges() == 0, "who reads along is told of nothing unread");
  tour.Picture("sent");
  breathe();
  tour.Tap(screen, "Talk/Input");
  // Without a line end the words aren't sent and remain a draft in the input, which must not
  // follow the player into another conversation.
  tour.Type("Bring no one.");
  tour.TapText("World");
  tour.Until("what came into the open conversation stays read",
             [&] { return tour.Shows("Who took the gold mine") && badges() == 0; });
  tour.Check(!tour.Shows("Bring no one."), "what was begun for Brenna isn't sent to all the world");

  breathe();
  // Two taps fall before any answer. A second group would betray itself below, where leaving once
  // must remove every "My group".
  tour.WhileServersStand([&] {
    tour.TapText("New group");
    tour.TapText("New group");
  });
  tour.UntilShown("My group");
  tour.UntilShown("I have founded this group.");
  breathe();
  tour.Type("Welcome!\n");
  tour.UntilShown("Welcome!");
  breathe();
  tour.Tap(screen, "Talk/Title");
  // The typing adds to the old title, so "My group" becomes "My group of riders", and the line end
  // confirms it.
  tour.Type(" of riders\n");
  tour.Until("the group has its new name", [&] { return badges() == 0 && tour.Shows("I have changed the group."); });
  tour.UntilShown("My group of riders");
  tour.Picture("group");
  breathe();
  tour.TapText("Leave");
  tour.Until("the group is gone", [&] { return !tour.Shows("My group"); });

  // Eight more messages make her conversation long enough to be scrolled back.
  for (int i = 0; i < 8; ++i) {
    breathe();
    tour.TapText("Brenna writes");
  }
  breathe();
  tour.TapText("Brenna");
  tour.UntilShown("cider");
  breathe();
  tour.Drag({800, 450}, {800, 250});
  // The list has to rest before the place is noted, or its own gliding would look like a shift
  // caused by the new message.
  tour.Wait(4);
  const host::Vec2 reads = placeOf("At dawn");
  tour.TapText("Brenna writes");
  breathe();
  breathe();
  tour.Check(reads.y > 0 && glm::distance(reads, placeOf("At dawn")) < 1, "what is read further back stays where it is");
  tour.Picture("back");
  tour.TapText("New messages below");
  tour.Until("that leads to them", [&] { return !tour.Shows("New messages below"); });
  // 250 letters meet a limit of 200, so 50 are dropped and the counter stands at 200/200.
  tour.Type(std::string(250, 'a'));
  tour.Check(tour.Shows("200/200"), "a line that is cut off tells so");
  tour.Picture("full");
  tour.TapText("World");
  tour.UntilShown("Who took the gold mine");
  breathe();
  tour.WhileServersStand([&] {
    for (const char* words : {"I am on my way.\n", "Keep me a seat!\n"}) {
      tour.Type(words);
      tour.Wait(0.2f);
    }
    tour.UntilShown("Keep me a seat!");
  });
  tour.Until("both lines have arrived", [&] {
    // Points count y from the bottom, so the earlier line needs the greater y. It is checked at
    // every poll, as the answers could swap the lines for a moment.
    tour.Check(placeOf("I am on").y > placeOf("Keep me").y, "what is sent later stays below");
    return tour.Shows("has: Keep me a seat!");
  });
  breathe();
  tour.TapText("Brenna");
  tour.UntilShown("cider");
  tour.Drag({800, 450}, {800, 250});
  tour.TapText("World");
  tour.UntilShown("Keep me a seat!");
  tour.Wait(1);
  host::RectTransform* lines = tour.Node(screen, "Talk/View/Messages")->transform()->rectTransform();
  // The drag was made in Brenna's conversation and its offset must not carry over: the end of a
  // list lies at 0, and less than 1 of difference is allowed.
  tour.Check(std::abs(lines->AnchoredPosition().y) < 1, "another conversation shows its end");

  tour.WhileServersStand([&] {
    tour.UntilShown("Offline", 40);
    tour.Check(stepsShown() == 0, "no step of the login stands any more");
    // A tap that needs the server makes the offline client try again at once. As the servers still
    // stand, the line typed next can only fail.
    tour.TapText("Brenna writes");
    tour.UntilShown("Connecting", 1);
    tour.Tap(screen, "Talk/Input");
    tour.Type("Is anybody there?\n");
    tour.UntilShown("Failed, tap to send again", 40);
    tour.Picture("offline");
  });
  tour.UntilShown("Online", 40);  // the connection had given up

  tour.Restart();
  tour.OpenShowcase("Chat");
  // The login is held early, so that old messages must be readable and a new line accepted before
  // the client is online.
  tour.Until("the next login is under way", [&] { return stepsShown() >= 2; });
  tour.WhileServersStand([&] {
    tour.UntilShown("Keep me a seat!");
    tour.Type("I am back.\n");
    tour.UntilShown("Sending ·");
    tour.Picture("back-again");
  });
  tour.UntilShown("has: I am back.");
  tour.LeaveShowcase();
}
