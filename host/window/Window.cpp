#include "host/window/Window.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <link.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "host/base/InvokeEach.h"
#include "host/base/Log.h"
#include "host/device/Screen.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Gpu.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/Loop.h"
#include "host/window/Desktop.h"
#include "host/window/Input.h"

namespace host {
namespace {

using Moment = std::chrono::steady_clock::time_point;

struct {
  std::unique_ptr<Gpu> gpu;
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLSurface surface = EGL_NO_SURFACE;
  EGLContext offScreen = EGL_NO_CONTEXT;
  std::string title;
  int swapInterval = 0;
  bool minimized = false;
  bool commands = false, writes = false;
  SDL_Rect caret{};
  std::string kept;  // composed, and kept where the input method was told to forget it
  Moment next{};
} the;

Key ToKey(const SDL_Keysym& keysym) {
  const SDL_Keycode key = keysym.sym;
  if (key >= SDLK_a && key <= SDLK_z) return Key(int(Key::A) + key - SDLK_a);
  if (key >= SDLK_0 && key <= SDLK_9) return Key(int(Key::Digit0) + key - SDLK_0);
  if (key >= SDLK_F1 && key <= SDLK_F12) return Key(int(Key::F1) + key - SDLK_F1);
  switch (key) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Return;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_TAB: return Key::Tab;
    case SDLK_SPACE: return Key::Space;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT: return Key::Shift;
    case SDLK_LCTRL:
    case SDLK_RCTRL: return Key::Control;
    case SDLK_LALT:
    case SDLK_RALT: return Key::Alt;
    case SDLK_LGUI:
    case SDLK_RGUI: return Key::Command;
    default:
      // Where they write no Latin letters, the letters' keys go by their places.
      return key > 127 && keysym.scancode >= SDL_SCANCODE_A && keysym.scancode <= SDL_SCANCODE_Z
                 ? Key(int(Key::A) + keysym.scancode - SDL_SCANCODE_A)
                 : Key::None;
  }
}

void ReadScreen() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(the.window, &width, &height);
  Screen::Resize(width, height);
  Screen::Orientation(width >= height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait);
  int display = std::max(SDL_GetWindowDisplayIndex(the.window), 0);
  float dpi = 0;
  if (SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0) Screen::Dpi(dpi);
  SDL_DisplayMode mode;
  if (SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0) Screen::RefreshRate(float(mode.refresh_rate));
}

// From the window's own units, counted from the top, to pixels from the lower left.
Vec2 ToScreen(int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(the.window, &width, &height);
  return {(float(x) + 0.5f) * float(Screen::Width()) / float(width),
          float(Screen::Height()) - (float(y) + 0.5f) * float(Screen::Height()) / float(height)};
}

void Finger(const SDL_TouchFingerEvent& finger, TouchPhase phase) {
  Input::SendTouch(int(finger.fingerId), phase, {finger.x * float(Screen::Width()), (1 - finger.y) * float(Screen::Height())});
}

void Minimize(bool minimized) {
  if (std::exchange(the.minimized, minimized) != minimized) InvokeEach(Application::PauseChanged(), minimized);
}

std::string KeepComposed() {
  the.kept = Input::Composing();
  Input::EndComposing();
  return the.kept;
}

void Take(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: ReadScreen(); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      tzset();  // the device may have come to another time zone
      InvokeEach(Application::FocusChanged(), true);
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      Input::Reset();
      Input::SendText(KeepComposed());
      InvokeEach(Application::FocusChanged(), false);
      break;
    case SDL_WINDOWEVENT_MINIMIZED: Minimize(true); break;
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED: Minimize(false); break;
  }
}

void Take(const SDL_Event& event) {
  static const int buttons[] = {-1, 0, 2, 1};  // left, middle, right there; left, right, middle here
  switch (event.type) {
    case SDL_QUIT: Application::Quit(); break;
    case SDL_APP_LOWMEMORY: InvokeEach(Application::LowMemory()); break;
    case SDL_WINDOWEVENT: Take(event.window); break;
    case SDL_MOUSEMOTION: Input::SendMouseMove(ToScreen(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button > 3) break;
      Input::SendMouseMove(ToScreen(event.button.x, event.button.y));
      Input::SendMouseButton(buttons[event.button.button], event.type == SDL_MOUSEBUTTONDOWN);
      break;
    case SDL_MOUSEWHEEL: Input::SendScroll({event.wheel.preciseX, event.wheel.preciseY}); break;
    case SDL_FINGERDOWN: Finger(event.tfinger, TouchPhase::Began); break;
    case SDL_FINGERMOTION: Finger(event.tfinger, TouchPhase::Moved); break;
    case SDL_FINGERUP: Finger(event.tfinger, TouchPhase::Ended); break;
    case SDL_TEXTINPUT: Input::SendText(event.text.text); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      Key key = ToKey(event.key.keysym);
      the.commands = event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
      if (event.type == SDL_KEYDOWN && key == Key::Backspace) Input::SendText("\b");
      if (event.type == SDL_KEYDOWN && key == Key::Return) Input::SendText("\n");
      if (key != Key::None) Input::SendKey(key, event.type == SDL_KEYDOWN);
      break;
    }
  }
}

// Texts that no key has written by itself.
void TakeComposed(const SDL_Event& event, bool composes) {
  if (event.type == SDL_TEXTINPUT) {
    const std::string_view text = event.text.text;
    if (the.kept.starts_with(text)) the.kept.erase(0, text.size());  // some input methods tell it all the same
    // What isn't Latin comes with Control, too, and would replace the letters just copied.
    else if (composes || !the.commands) Input::SendText(text);
    return;
  }
  const bool isLong = event.type == SDL_TEXTEDITING_EXT;
  const char* text = isLong ? event.editExt.text : event.edit.text;
  if (*text) the.kept.clear();
  Input::SendComposing(text);
  if (isLong) SDL_free(event.editExt.text);
}

bool Writes(const SDL_Keysym& keysym) {
  const Key key = ToKey(keysym);
  return !(keysym.mod & (KMOD_CTRL | KMOD_GUI)) && (key == Key::None || key == Key::Space || (key >= Key::A && key < Key::F1));
}

// A key that ends what is being composed comes before its text, which the player wrote before: it waits, with all that follows.
void TakeEvents() {
  const bool composes = !Input::Composing().empty();
  std::vector<SDL_Event> waiting;
  bool writes = false;  // the key just told, whose text is next
  for (SDL_Event event; SDL_PollEvent(&event);) {
    const bool own = event.type == SDL_TEXTINPUT && writes, pressed = event.type == SDL_KEYDOWN;
    const bool composed =
        !own && (event.type == SDL_TEXTINPUT || event.type == SDL_TEXTEDITING || event.type == SDL_TEXTEDITING_EXT);
    writes = pressed && Writes(event.key.keysym);
    if (composed) TakeComposed(event, composes);
    else if (waiting.empty() && !(pressed && composes)) Take(event);
    else waiting.push_back(event);
  }
  for (const SDL_Event& event : waiting) Take(event);
}

// Unloaded with the window, drivers would leave leak reports that can't be told from ours.
void KeepDrivers() {
  std::vector<std::string> libraries;
  dl_iterate_phdr(
      [](dl_phdr_info* library, size_t, void* to) {
        static_cast<std::vector<std::string>*>(to)->emplace_back(library->dlpi_name);
        return 0;
      },
      &libraries);
  for (const std::string& library : libraries) dlopen(library.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error("The game can't draw: " + what); }

void OpenWindow(const Window::Options& options) {
  // A finger is no mouse here: Input does that itself.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  // Or the first click after the window got the focus would be lost, even much later.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // What is composed comes whole, however long it gets.
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  // Or the game would play unseen where the display named doesn't answer.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
  if (SDL_Init(SDL_INIT_VIDEO)) Fail(std::string("no display answers: ") + SDL_GetError());
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  int width = options.width, height = options.height;
  unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  // A small screen is filled, so that no edge lies beyond it.
  constexpr int kTitleBar = 40;
  if (SDL_Rect room; SDL_GetDisplayUsableBounds(0, &room) == 0 && (width > room.w || height > room.h - kTitleBar)) {
    width = std::min(width, room.w);
    height = std::min(height, room.h - kTitleBar);
    flags |= SDL_WINDOW_MAXIMIZED;
  }
  the.window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
  if (!the.window) Fail(SDL_GetError());
  the.context = SDL_GL_CreateContext(the.window);
  if (!the.context) Fail(SDL_GetError());
  the.swapInterval = 0;
  KeepDrivers();
  ReadScreen();
}

void OpenOffScreen(const Window::Options& options) {
  the.display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (!eglInitialize(the.display, nullptr, nullptr)) Fail("EGL has no display");
  const EGLint wanted[] = {EGL_SURFACE_TYPE,
                           EGL_PBUFFER_BIT,
                           EGL_RENDERABLE_TYPE,
                           EGL_OPENGL_ES3_BIT,
                           EGL_RED_SIZE,
                           8,
                           EGL_GREEN_SIZE,
                           8,
                           EGL_BLUE_SIZE,
                           8,
                           EGL_ALPHA_SIZE,
                           8,
                           EGL_DEPTH_SIZE,
                           24,
                           EGL_STENCIL_SIZE,
                           8,
                           EGL_NONE};
  EGLConfig config;
  EGLint count = 0;
  if (!eglChooseConfig(the.display, wanted, &config, 1, &count) || !count) Fail("EGL has no such surface");
  const EGLint size[] = {EGL_WIDTH, options.width, EGL_HEIGHT, options.height, EGL_NONE};
  const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
  eglBindAPI(EGL_OPENGL_ES_API);
  the.surface = eglCreatePbufferSurface(the.display, config, size);
  the.offScreen = eglCreateContext(the.display, config, EGL_NO_CONTEXT, version);
  if (!eglMakeCurrent(the.display, the.surface, the.surface, the.offScreen)) Fail("EGL has no context");
  Screen::Resize(options.width, options.height);
  Screen::Orientation(options.width >= options.height ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait);
}

}  // namespace

void Window::Open(const Options& options) {
  the.title = options.title;
  auto set = [](const char* name) { return std::getenv(name) != nullptr; };
  if (!options.offScreen && (set("DISPLAY") || set("WAYLAND_DISPLAY") || set("SDL_VIDEODRIVER"))) OpenWindow(options);
  else OpenOffScreen(options);
  the.gpu = MakeGles();
  Gpu::Use(the.gpu.get());
}

bool Window::OffScreen() { return !the.window; }

const std::string& Desktop::WindowTitle() { return the.title; }
void Desktop::WindowTitle(const std::string& title) {
  the.title = title;
  if (the.window) SDL_SetWindowTitle(the.window, title.c_str());
}

void Desktop::MessageBox(const std::string& caption, const std::string& text) {
  if (!the.window || SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, caption.c_str(), text.c_str(), the.window) != 0)
    Console::Write(LogType::Log, caption + ": " + text);
}

void Desktop::WriteAt(const Rect& caret) {
  the.writes = true;
  if (!the.window) return;
  int width = 1, height = 1;
  SDL_GetWindowSize(the.window, &width, &height);
  const Vec2 scale = Vec2(width, height) / Vec2(Screen::Width(), Screen::Height());
  const SDL_Rect place{int(caret.x * scale.x), int((float(Screen::Height()) - caret.y - caret.height) * scale.y), 1,
                       int(caret.height * scale.y)};
  if (!SDL_IsTextInputActive()) SDL_StartTextInput();
  if (!SDL_RectEquals(&place, &the.caret)) SDL_SetTextInputRect(&(the.caret = place));
}
void Desktop::EndWriting() {
  KeepComposed();
  if (!the.window) return;
  SDL_StopTextInput();
  // What is written before the next field is open belongs there. A keyboard on the screen comes with the field.
  if (!SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
}

void Window::Frame() {
  if (the.window) TakeEvents();
  // As on a phone, a game that can't be seen stands still.
  for (SDL_Event event; the.minimized && !Application::QuitAsked();)
    if (SDL_WaitEventTimeout(&event, 100)) Take(event);
  the.writes = false;
  Loop::Frame();
  if (!the.writes && !Input::Composing().empty()) Desktop::EndWriting();  // no field takes it
}

void Window::Show() {
  const RenderQuality& quality = RenderQuality::Current();
  if (the.window && quality.DrawsThisFrame()) {
    int interval = std::max(quality.vSyncCount, 1);  // so that no picture tears
    if (std::exchange(the.swapInterval, interval) != interval) SDL_GL_SetSwapInterval(interval);
    SDL_GL_SwapWindow(the.window);
    ScreenWasShown();
  }
  // By the clock too: a frame without a picture doesn't wait for the screen, and not every driver does.
  int rate = the.window ? quality.FrameRate() : Loop::TargetFrameRate();
  if (rate <= 0) return;
  // Late frames shift the beat, they are not made up for.
  Moment now = std::chrono::steady_clock::now();
  auto length = std::chrono::duration_cast<Moment::duration>(std::chrono::duration<double>(1.0 / rate));
  the.next = std::max(the.next + length, now);
  if (the.next > now + length) the.next = now + length;
  std::this_thread::sleep_until(the.next);
}

void Window::Close() {
  if (!the.gpu) return;
  EndBuiltIns();
  Gpu::Use(nullptr);
  the.gpu.reset();
  if (the.window) {
    SDL_GL_DeleteContext(the.context);
    SDL_DestroyWindow(the.window);
    SDL_Quit();
    the.window = nullptr;
  } else {
    // The display stays: ending it unloads a driver that still holds memory.
    eglMakeCurrent(the.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(the.display, the.offScreen);
    eglDestroySurface(the.display, the.surface);
  }
}

}  // namespace host
