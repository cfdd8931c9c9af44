#pragma once
#include <string>

namespace host {

// The game's one window, or off screen where there is no display. It brings the screen's size, the player's input and
// the events of Application, and what drawing draws on.
//
//   Window::Open({.title = "..."});
//   while (!Application::QuitAsked()) {
//     Window::Frame();   events, then one frame of the loop
//     Window::Show();    shows the picture, then waits as long as the frame rate asks for
//   }
//   Window::Close();
class Window {
 public:
  struct Options {
    int width = 1280, height = 720;
    std::string title = "Game";
    bool offScreen = false;  // even where there is a display
  };
  // Throws where there is no way to draw.
  static void Open(const Options& options);
  static bool OffScreen();
  static void Frame();
  static void Show();
  static void Close();
};

}  // namespace host
