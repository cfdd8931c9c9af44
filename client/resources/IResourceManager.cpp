/*
 * Turns a request by name into one that always answers its callback, with null where the load
 * fails. It wraps the callback in a waiter and hands that to Request, like the other ways to ask.
 */
#include "resources/IResourceManager.h"

namespace Velkin::Resources {

void IResourceManager::GetOrNone(const std::string& name, const Type& type, bool instance, Callback<host::Object> callback,
                                 LoadPriority priority) {
  struct Answered final : Standard::AssetLoadCallback {
    Answered(const Type& type, const char* kind, const std::string& name, Callback<host::Object> callback)
        : AssetLoadCallback(type, kind, name), callback(std::move(callback)) {}
    bool Alive() const override { return bool(callback); }
    // Empties the member before the call, so Alive is false from then on and a callback that
    // throws isn't called a second time with null.
    void Call(const std::string& name, host::Object* object) override { std::exchange(callback, nullptr)(name, object); }
    void SetException(std::exception_ptr exception) override {
      AssetLoadCallback::SetException(std::move(exception));
      TrySetResult(nullptr);  // unless it was his own answer that threw
    }
    Callback<host::Object> callback;
  };
  Request(name, std::make_unique<Answered>(type, instance ? "Instantiate" : "GetAsset", name, std::move(callback)), priority,
          instance);
}

}  // namespace Velkin::Resources
