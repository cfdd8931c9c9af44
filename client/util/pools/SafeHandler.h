#pragma once
#include <memory>

namespace Utils {

class SafeHandler;

// A pooled thing that others reach through handles, so that nobody acts on it after it went to its next user.
class ISafeHandlerObject {
 public:
  ISafeHandlerObject() = default;
  ISafeHandlerObject(const ISafeHandlerObject&) = delete;
  ISafeHandlerObject& operator=(const ISafeHandlerObject&) = delete;
  virtual ~ISafeHandlerObject();

  const std::shared_ptr<SafeHandler>& handler() const { return handler_; }
  // The handle there was forgets this thing.
  virtual void handler(std::shared_ptr<SafeHandler> handler);

 private:
  std::shared_ptr<SafeHandler> handler_;
};

// Valid while its thing points back to it. Once disposed it is invalid for all who hold it.
class SafeHandler : public std::enable_shared_from_this<SafeHandler> {
 public:
  // The thing's handle; a new one where it has none.
  static std::shared_ptr<SafeHandler> GetHandler(ISafeHandlerObject* obj);

  bool IsValid() const { return IsReferenceTo(object_); }
  bool IsReferenceTo(const ISafeHandlerObject* obj) const { return obj && obj->handler().get() == this; }
  template <class T>
  T* Object() const {
    return IsValid() ? dynamic_cast<T*>(object_) : nullptr;
  }
  void Dispose();

 private:
  friend class ISafeHandlerObject;
  SafeHandler() = default;
  ISafeHandlerObject* object_ = nullptr;
};

}  // namespace Utils
