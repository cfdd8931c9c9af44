/*
 * Feeds made-up SDL events through Window::Frame and checks what reaches Input, Application's
 * handlers and the picture. A pushed event only lies in the queue until the next Frame takes it.
 * The window's state, the input and the handlers are shared by the whole process, so a test ends
 * by closing its window.
 */
#include "host/window/Window.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "host/base/Clock.h"
#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Desktop.h"
#include "host/window/Input.h"

using namespace host;

TEST(Window, EventsReachInputAndApplication) {
  // Being set is enough for Window::Open to choose OpenWindow, and the variable outranks the
  // driver hint given there.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // putenv keeps this very array, so it must outlive the call and can be rewritten in place below.
  // POSIX counts westward: HERE-1 lies one hour east of UTC, 60 minutes.
  static char zone[] = "TZ=HERE-1";
  putenv(zone);
  EXPECT_EQ(Clock::LocalOffsetMinutes(), 60);
  Window::Open({.width = 200, .height = 100});
  EXPECT_EQ(Screen::SafeArea(), (Rect{0, 0, 200, 100}));
  Window::Frame();  // what opening it brought

  std::string told;
  Application::FocusChanged() += [](bool) { throw std::runtime_error("keeps no other from hearing"); };
  Application::FocusChanged() += [&](bool focus) { told += focus ? "focus " : "no focus "; };
  Application::PauseChanged() += [&](bool pause) { told += pause ? "pause " : "no pause "; };
  Application::LowMemory() += [&] { told += "memory "; };
  auto send = [](SDL_Event event) { SDL_PushEvent(&event); };
  std::strcpy(zone, "TZ=AWAY-9");
  // One TakeEvents takes both minimized and restored, so Frame doesn't stop to wait here.
  for (auto kind : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_FOCUS_GAINED})
    send({.window = {.type = SDL_WINDOWEVENT, .event = uint8_t(kind)}});
  send({.type = SDL_APP_LOWMEMORY});
  send({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 3, .x = 0.25f, .y = 0.1f}});
  // SDL's right button, 3, becomes 1. The pixel's middle counts, from below: 20 + 0.5 and 100 -
  // 99.5 = 0.5.
  send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .x = 20, .y = 99}});
  send({.wheel = {.type = SDL_MOUSEWHEEL, .preciseY = -1}});
  send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_AC_BACK}}});
  send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_BACKSPACE}}});
  // 0x43C is no Latin letter, so ToKey goes by the scancode and gives V. Control makes
  // TakeComposed drop the text that follows, which leaves only the backspace in Input::Text.
  send({.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_V, .sym = 0x43C, .mod = KMOD_CTRL}}});
  send({.text = {.type = SDL_TEXTINPUT, .text = "м"}});  // on a Russian keyboard
  Window::Frame();
  EXPECT_EQ(told, "no focus pause no pause focus memory ");
  EXPECT_EQ(Clock::LocalOffsetMinutes(), 540);
  ASSERT_EQ(Input::TouchCount(), 1);
  EXPECT_EQ(Input::GetTouch(0).position, Vec2(50, 90));
  EXPECT_TRUE(Input::MouseButtonDown(1));
  EXPECT_EQ(Input::MousePosition(), Vec2(20.5f, 0.5f));
  EXPECT_EQ(Input::ScrollDelta(), Vec2(0, -1));
  EXPECT_TRUE(Input::KeyDown(Key::Back) && Input::KeyDown(Key::V));
  EXPECT_EQ(Input::Text(), "\b");

  // Nothing moves until it can be seen again.
  std::vector<int> frames;
  Application::PauseChanged() = Func<void, bool>([&](bool) { frames.push_back(Clock::FrameCount()); });
  send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
  // Window::Frame doesn't return while minimized, so the event that ends the wait must come from
  // another thread. Both changes are told before Loop::Frame runs, hence the equal frame counts.
  std::thread player([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
  });
  Window::Frame();
  player.join();
  Window::Frame();
  ASSERT_EQ(frames.size(), 2u);
  EXPECT_EQ(frames[0], frames[1]);

  send({.type = SDL_QUIT});
  EXPECT_FALSE(Application::QuitAsked());
  Window::Frame();
  EXPECT_TRUE(Application::QuitAsked());
  // The handlers refer to this test's locals, and a later window would still call them.
  Application::FocusChanged() = {};
  Application::PauseChanged() = {};
  Application::LowMemory() = {};
  Window::Close();
}

// As an input method tells them by way of SDL: "+녕" it composes that, "=녕" a text, of a key or composed; others are keys.
TEST(Window, AnInputMethodsTextComesBeforeTheKeyThatEndedIt) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window::Open({.width = 200, .height = 100});
  struct : Tracked {
  } field;
  bool writes = true;
  Loop::BeforeDraw() += {&field, [&] {
                           if (writes) Desktop::WriteAt({});
                         }};
  // Sends all events in one frame and returns its text, a bar and what is still composed, then the
  // text of three more frames, where anything told late would show.
  auto frame = [](std::initializer_list<const char*> events) {
    for (const std::string text : events) {
      SDL_Event event{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDL_GetKeyFromName(text.c_str())}}};
      if (text[0] == '^') event.key.keysym = {.sym = SDL_GetKeyFromName(text.c_str() + 1), .mod = KMOD_CTRL};
      if (text[0] == '+') {
        event = {.edit = {.type = SDL_TEXTEDITING}};
        // At most 31 of the 32 bytes are filled, so the closing zero stays. A lone "+" copies
        // nothing and so ends the composing.
        text.copy(event.edit.text, 31, 1);
      }
      if (text[0] == '=') {
        event = {.text = {.type = SDL_TEXTINPUT}};
        text.copy(event.text.text, 31, 1);
      }
      SDL_PushEvent(&event);
    }
    Window::Frame();
    std::string told = Input::Text() + "|" + Input::Composing();
    for (int i = 0; i < 3; ++i) {
      Window::Frame();
      told += Input::Text();
    }
    return told;
  };
  EXPECT_EQ(frame({"+녀"}), "|녀");
  EXPECT_EQ(frame({"+녕"}), "|녕");
  EXPECT_EQ(frame({"Return", "=녕", "+"}), "녕\n|");
  frame({"+녕"});
  // The blank is the space key's own text and waits with it; 녕 is not, and goes ahead of both.
  EXPECT_EQ(frame({"Space", "= ", "=녕", "+"}), "녕 |");
  frame({"+a"});
  EXPECT_EQ(frame({"Return", "=a", "+"}), "a\n|") << "Vietnamese";
  frame({"+녕"});
  // Control would drop this text, too, if nothing had been composed when the frame began.
  EXPECT_EQ(frame({"^A", "=녕", "+"}), "녕|");
  EXPECT_EQ(frame({"A", "=a", "Return"}), "a\n|");

  frame({"+녕"});
  Desktop::EndWriting();  // the field has kept it
  // EndWriting left 녕 in the.kept, and TakeComposed strikes it off there instead of sending it
  // again.
  EXPECT_EQ(frame({"+", "=녕"}), "|") << "some tell it all the same";
  EXPECT_EQ(frame({"+녕", "=녕", "+"}), "녕|");
  writes = false;
  // Without WriteAt, the.writes stays false through the frame, and Frame ends the composing
  // itself.
  frame({"+n"});
  EXPECT_EQ(Input::Composing(), "") << "nobody would see it";
  Window::Close();
}

TEST(Window, ItsPictureCanBeDrawnOverAndReadAtAnyTime) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Window::Open({.width = 64, .height = 64});
  Camera* first = GameObject::Create("first")->AddComponent<Camera>();
  // Has a picture of its own, which starts as a copy of the window's.
  Camera* second = GameObject::Create("second")->AddComponent<Camera>();
  second->Clear(ClearFlags::Depth);
  second->RequiresDepthTexture(true);
  Window::Frame();
  Window::Show();
  RenderQuality::Current().renderFrameInterval = 2;
  // The red differs each time, so a picture left from an earlier frame can't pass.
  for (uint8_t red : {50, 100, 150, 200}) {
    first->BackgroundColor({red / 255.0f, 0, 0, 1});
    Window::Frame();
    EXPECT_EQ(Graphics::Capture().At(9, 9), Color32(red, 0, 0, 255));
    Window::Show();
  }
  RenderQuality::Current() = {};
  Scene::UnloadAll();
  Window::Close();
  RunDestroys();
}
