/*
 * Keeps a thing and its handle pointing at each other, and cuts the link when the thing dies, gets
 * another handle or the handle is disposed.
 */
#include "util/pools/SafeHandler.h"

namespace Utils {

ISafeHandlerObject::~ISafeHandlerObject() {
  if (handler_) handler_->object_ = nullptr;
}

void ISafeHandlerObject::handler(std::shared_ptr<SafeHandler> handler) {
  // Setting the same handle again must not cut its link.
  if (handler_ && handler_ != handler) handler_->object_ = nullptr;
  handler_ = std::move(handler);
}

std::shared_ptr<SafeHandler> SafeHandler::GetHandler(ISafeHandlerObject* obj) {
  if (!obj->handler()) {
    std::shared_ptr<SafeHandler> made(new SafeHandler);
    made->object_ = obj;
    obj->handler(std::move(made));
  }
  return obj->handler();
}

void SafeHandler::Dispose() {
  auto hold = shared_from_this();  // the thing may be the last to hold it
  if (IsValid()) object_->handler(nullptr);
  object_ = nullptr;
}

}  // namespace Utils
