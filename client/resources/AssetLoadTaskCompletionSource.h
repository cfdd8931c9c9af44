#pragma once
#include <memory>
#include <string>

#include "engine/core/STTask.h"
#include "host/objects/Object.h"

namespace Velkin::Resources::Standard {

template <class T = void>
class AssetLoadTaskCompletionSource;

// Someone who asked for an asset or an instance, as the resource manager sees him.
template <>
class AssetLoadTaskCompletionSource<void> {
 public:
  explicit AssetLoadTaskCompletionSource(const Type& type) : type(type) {}
  virtual ~AssetLoadTaskCompletionSource() = default;
  AssetLoadTaskCompletionSource(const AssetLoadTaskCompletionSource&) = delete;

  // Answers him; none where the load failed. False where he doesn't take the object, because he is gone or it is of
  // another type: then it wasn't given.
  virtual bool TrySetResult(host::Object* object) = 0;
  virtual void SetException(std::exception_ptr exception) = 0;
  // The same as TrySetResult, but what he throws is logged: others wait too.
  bool Answer(host::Object* object);

  const Type& type;

 protected:
  // Whether it is none or of the type; if not, he hears of it.
  bool Fits(host::Object* object);
};

// One who waits for a task.
template <class T>
class AssetLoadTaskCompletionSource final : public AssetLoadTaskCompletionSource<> {
 public:
  AssetLoadTaskCompletionSource() : AssetLoadTaskCompletionSource<>(TypeOf<T>()) {}
  STTask<Ref<T>> Task() const { return source_.Task(); }

  bool TrySetResult(host::Object* object) override { return Fits(object) && source_.TrySetResult(static_cast<T*>(object)); }
  void SetException(std::exception_ptr exception) override { source_.TrySetException(std::move(exception)); }

 private:
  STTaskCompletionSource<Ref<T>> source_;
};

// One who is called back. What goes wrong is logged.
class AssetLoadCallback : public AssetLoadTaskCompletionSource<> {
 public:
  AssetLoadCallback(const Type& type, const char* kind, std::string name)
      : AssetLoadTaskCompletionSource(type), kind_(kind), name_(std::move(name)) {}
  bool TrySetResult(host::Object* object) override;
  void SetException(std::exception_ptr exception) override;

 protected:
  virtual bool Alive() const = 0;
  virtual void Call(const std::string& name, host::Object* object) = 0;

 private:
  const char* kind_;
  std::string name_;
};

}  // namespace Velkin::Resources::Standard
