#pragma once
#include <functional>
#include <string>
#include <vector>

namespace host {
class Canvas;
class TextGraphic;
}  // namespace host

namespace sample {

// The texts that the player can see.
bool IsHidden(const host::Canvas& canvas);
void ForEachText(const std::function<void(host::TextGraphic&)>& each);
std::string WordsOf(const host::TextGraphic& text);  // without formatting tags

// What no player should read, a line each: a text's name in its place, an open placeholder, half a text.
std::vector<std::string> TextFaults();

}  // namespace sample
