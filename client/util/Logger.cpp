/*
 * Filters Info and Warn lines by LogLevel, while errors always pass, and hands each line with a
 * time stamp to the listeners of its level.
 */
#include "util/Logger.h"

#include "host/base/Date.h"

namespace Tessaly::Utils {

std::atomic<Logger::Level> Logger::LogLevel{Level::Warn};
Logger::Event Logger::InfoHandler, Logger::WarnHandler, Logger::ErrorHandler;

void Logger::Info(const std::string& msg) {
  if (LogLevel <= Level::Info) InfoHandler.Raise(msg);
}
void Logger::Warn(const std::string& msg) {
  if (LogLevel <= Level::Warn) WarnHandler.Raise(msg);
}

void Logger::Event::operator+=(Func<void, const std::string&> listener) {
  std::lock_guard hold(lock_);
  listeners_ += std::move(listener);
}
void Logger::Event::operator-=(const Func<void, const std::string&>& listener) {
  std::lock_guard hold(lock_);
  listeners_ -= listener;
}

void Logger::Event::Raise(const std::string& message) {
  std::unique_lock hold(lock_);
  if (!listeners_) return;
  // Listeners run on a copy with the lock released, so one may log or change the listeners without
  // a deadlock.
  auto listeners = listeners_;
  hold.unlock();
  listeners(message + " (" + host::Date::Now().Stamp() + ")");
}

}  // namespace Tessaly::Utils
