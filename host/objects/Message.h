#pragma once
// Calls by name, for senders that don't know who listens.
#include <any>
#include <string_view>

#include "host/objects/GameObject.h"

namespace host {

class IMessageReceiver {
 public:
  // Called for every message to its object: look at the name.
  virtual void OnMessage(std::string_view name, const std::any& value) = 0;

 protected:
  ~IMessageReceiver() = default;
};

// To the components of an active object, in their order. Nobody has to listen.
inline void SendMessage(Ref<GameObject> object, std::string_view name, const std::any& value = {}) {
  for (size_t i = 0; object && object->ActiveInHierarchy() && i < object->Components().size(); ++i)
    if (auto* receiver = dynamic_cast<IMessageReceiver*>(object->Components()[i])) receiver->OnMessage(name, value);
}

}  // namespace host
