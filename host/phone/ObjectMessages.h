#pragma once
// How the phone's side calls the game without a proxy: by the name of a scene object and of a method. The object's components
// get a message (see host/objects/Message.h) of that name, with the text as a std::string.
#include <string>

namespace host {

// To the active object of that name. False where there is no such object. Main thread only.
bool SendToObject(const std::string& name, const std::string& method, const std::string& text);
// The same from any thread; it arrives with the next frame, or is logged as lost.
void PostToObject(std::string name, std::string method, std::string text);

}  // namespace host
