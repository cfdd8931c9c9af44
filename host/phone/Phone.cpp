#include "host/phone/Phone.h"

#include <pthread.h>

#include <utility>

#include "host/base/Guarded.h"
#include "host/phone/Permissions.h"

namespace host {
namespace {

Phone* phone = nullptr;

}  // namespace

Phone::Phone() {
  AddPublisher();
  AddBridge();
  AddPlugIns();
  thread_ = std::thread([this] { Speak(); });
  pthread_setname_np(thread_.native_handle(), "publisher-sdk");
  phone = this;
}

Phone::~Phone() {
  phone = nullptr;
  {
    std::lock_guard guard(lock_);
    ending_ = true;
  }
  changed_.notify_all();
  thread_.join();
}

void Phone::Add(const std::string& className, const std::string& method, Method does) {
  if (!does) does = [](const JavaArgs&) { return ""; };
  methods_[method] = {className, std::move(does)};
}

void Phone::On(const std::string& method, Method does) { methods_.at(method).does = std::move(does); }

void Phone::Send(std::string callback, std::string json) {
  {
    std::lock_guard guard(lock_);
    waiting_.emplace_back(std::move(callback), std::move(json));
  }
  changed_.notify_all();
}

void Phone::Settle() {
  std::unique_lock guard(lock_);
  changed_.wait(guard, [this] { return waiting_.empty() && !speaking_; });
}

void Phone::Listen(const JavaArgs& args) {
  std::lock_guard guard(lock_);
  listener_ = std::get<std::shared_ptr<JavaProxy>>(args.at(0));
}

void Phone::Speak() {
  std::unique_lock guard(lock_);
  for (;;) {
    changed_.wait(guard, [this] { return ending_ || !waiting_.empty(); });
    if (ending_) return;
    auto [callback, json] = std::move(waiting_.front());
    waiting_.pop_front();
    auto listener = listener_;
    speaking_ = true;
    guard.unlock();
    Guarded([&] {
      if (listener) listener->Call("SendMessageToGameEngine", {callback, json});
    });
    guard.lock();
    speaking_ = false;
    changed_.notify_all();
  }
}

void Phone::Permit(const std::string& permission, bool granted) {
  asked_.erase(permission);
  if (granted) granted_.insert(permission);
  else granted_.erase(permission);
}

bool Permissions::Granted(const std::string& name) { return phone && phone->granted_.contains(name); }
bool Permissions::Asking(const std::string& name) { return phone && phone->asked_.contains(name); }
void Permissions::Request(const std::string& name) {
  if (phone && phone->asked_.insert(name).second) phone->methods_.at("requestPermissions").does({name});
}

std::string Java::Call(const std::string& className, const std::string& method, const JavaArgs& args) {
  auto found = phone ? phone->methods_.find(method) : decltype(phone->methods_)::iterator();
  if (!phone || found == phone->methods_.end() || found->second.className != className)
    throw JavaException("no static method " + className + "." + method);
  return Phone::Method(found->second.does)(args);
}

JavaObject Java::Call(const JavaObject& object, const std::string& method) {
  if (!phone || object.text != phone->activity_) throw JavaException("no method " + object.text + "." + method);
  return {Call("android.app.Activity", method)};
}

bool Java::HasClass(const std::string& className) {
  return phone && std::ranges::any_of(phone->methods_, [&](auto& method) { return method.second.className == className; });
}

std::string Java::Object(const std::string& className, const std::string& field) {
  bool hasActivity = className == "brevon.android.pay.Brevon_GameEntry" || className == kPlayer;
  return phone && hasActivity && field == "currentActivity" ? phone->activity_ : "";
}

}  // namespace host
