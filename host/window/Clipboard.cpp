#include "host/window/Clipboard.h"

#include <SDL2/SDL.h>

#include <memory>

namespace host {
namespace {

std::string own;

}  // namespace

std::string Clipboard::Text() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return own;
  std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

void Clipboard::Text(const std::string& text) {
  own = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}  // namespace host
