#pragma once
#include <chrono>

namespace host {

// The pause of a thread that looks for work again and again. It ends by the game's clock, too: where tests and the tour drive that
// ahead of the real time, such a thread still has a turn in each frame.
void Sleep(std::chrono::milliseconds time);

}  // namespace host
