/*
 * Calls Update of each registered ThreadHandler once a frame, and joins the Logger's three events
 * to the console from Awake to OnDestroy. Register and Unregister both go through Change, which
 * alters the list at once or, during a run, notes a wish that Update carries out at its end.
 */
#include "util/threads/MainThreadBehaviour.h"

#include "host/base/Log.h"
#include "util/Logger.h"
#include "util/threads/ThreadHandler.h"

namespace Tessaly::Utils::Host {

REGISTER(MainThreadBehaviour);

namespace {

// Named functions, so that OnDestroy can take off the very ones that Awake has added.
void Info(const std::string& line) { host::Console::Write(host::LogType::Log, line); }
void Warn(const std::string& line) { host::Console::Write(host::LogType::Warning, line); }
void Error(const std::string& line) { host::Console::Write(host::LogType::Error, line); }

}  // namespace

void MainThreadBehaviour::Awake() {
  Logger::InfoHandler += &Info;
  Logger::WarnHandler += &Warn;
  Logger::ErrorHandler += &Error;
}
void MainThreadBehaviour::OnDestroy() {
  Logger::InfoHandler -= &Info;
  Logger::WarnHandler -= &Warn;
  Logger::ErrorHandler -= &Error;
}

void MainThreadBehaviour::Change(ThreadHandler* handler, bool listed) {
  if (!handler) return;
  // Changing handlers_ while Update walks through it would invalidate its iterators, so the change
  // has to wait.
  if (updating_) wishes_.push_back({handler, listed});
  else Apply({handler, listed});
}

void MainThreadBehaviour::Apply(const Wish& wish) {
  auto found = std::ranges::find_if(handlers_, [&](const auto& handler) { return handler.Same(wish.handler); });
  // Registering twice keeps one entry, and taking off a handler that isn't listed does nothing.
  if (wish.listed && found == handlers_.end()) handlers_.push_back(wish.handler);
  if (!wish.listed && found != handlers_.end()) handlers_.erase(found);
}

void MainThreadBehaviour::Update() {
  // An exception leaves the mark set: handlers and wishes wait for the next frame.
  updating_ = true;
  for (const auto& handler : handlers_)
    if (handler) handler->Update();
  // In the order of the calls, so the last one wins. A handler taken off during the run may still
  // get its turn in this frame.
  for (const Wish& wish : wishes_) Apply(wish);
  wishes_.clear();
  updating_ = false;
}

}  // namespace Tessaly::Utils::Host
