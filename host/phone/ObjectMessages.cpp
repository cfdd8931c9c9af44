#include "host/phone/ObjectMessages.h"

#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/objects/Message.h"

namespace host {

bool SendToObject(const std::string& name, const std::string& method, const std::string& text) {
  GameObject* object = GameObject::Find(name);
  if (object) SendMessage(object, method, text);
  return object;
}

void PostToObject(std::string name, std::string method, std::string text) {
  MainThread::Post([name = std::move(name), method = std::move(method), text = std::move(text)] {
    if (!SendToObject(name, method, text)) Console::Write(LogType::Warning, "No object \"" + name + "\" takes " + method);
  });
}

}  // namespace host
