#include "host/phone/ObjectMessages.h"

#include "host/base/Log.h"
#include "host/base/MainThread.h"
#include "host/objects/GameObject.h"

namespace host {

bool SendToObject(const std::string& name, const std::string& method, const std::string& text) {
  GameObject* object = GameObject::Find(name);
  if (!object) return false;
  for (auto* receiver : object->GetComponents<IMessageReceiver>()) receiver->OnMessage(method, text);
  return true;
}

void PostToObject(std::string name, std::string method, std::string text) {
  MainThread::Post([name = std::move(name), method = std::move(method), text = std::move(text)] {
    if (!SendToObject(name, method, text)) Console::Write(LogType::Warning, "No object \"" + name + "\" takes " + method);
  });
}

}  // namespace host
