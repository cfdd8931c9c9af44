/*
 * Hands a loaded object to the one who asked, after checking its type. A mismatch goes through
 * SetException, which each kind of requester handles in its own way.
 */
#include "resources/AssetLoadTaskCompletionSource.h"

#include "resources/ResLogger.h"

namespace Velkin::Resources::Standard {

bool AssetLoadTaskCompletionSource<void>::Fits(host::Object* object) {
  if (!object || object->GetType().Is(type)) return true;
  SetException(std::make_exception_ptr(std::runtime_error("It is a " + object->GetType().Name() + ", no " + type.Name())));
  return false;
}

bool AssetLoadTaskCompletionSource<void>::Answer(host::Object* object) {
  // One who throws counts as having taken the object, since the assignment below is then skipped.
  bool taken = true;
  ResLogger::Guard([&] { taken = TrySetResult(object); });
  return taken;
}

bool AssetLoadCallback::TrySetResult(host::Object* object) {
  // Alive comes first, so no type error is logged for one who is gone.
  if (!Alive() || !Fits(object)) return false;
  try {
    Call(name_, object);
  } catch (...) {
    SetException(std::current_exception());
  }
  return true;
}

void AssetLoadCallback::SetException(std::exception_ptr exception) {
  ResLogger::Error("[{0} Error] res={1}, {2}", kind_, name_, host::ExceptionText(exception));
}

}  // namespace Velkin::Resources::Standard
