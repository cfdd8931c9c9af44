#pragma once
// Plays the phone on machines that are none: the publisher's SDK, the makers' device bridge, and the player who is asked
// for permissions. They follow a script, in which all goes well until somebody changes it:
//
//   Phone phone;                                                      as long as it lives; without one Java has no classes
//   phone.On("Brevon_Login", [&](const JavaArgs&) {                   fails, is silent, throws: as the lambda does
//     phone.Send("Callback_Brevon_Login", R"({"success":"0"})");
//     return "";
//   });
//   phone.Send("Callback_SwitchingAccount", ...);                     or unasked, at any time
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "host/phone/Java.h"

namespace host {

class Phone {
 public:
  using Method = std::function<std::string(const JavaArgs&)>;

  Phone();
  ~Phone();
  Phone(const Phone&) = delete;

  // What a method does from now on. Only those exist that the script knows.
  void On(const std::string& method, Method does);
  // From the SDK's own thread to whoever listens to it, in order.
  void Send(std::string callback, std::string json);
  // Until all that was sent has been heard.
  void Settle();

  // The activity that the publisher's SDK runs in; without one it can't be used.
  void Activity(std::string text) { activity_ = std::move(text); }
  // The player's answer, asked or not.
  void Permit(const std::string& permission, bool granted);

 private:
  friend class Java;
  friend class Permissions;
  struct Entry {
    std::string className;
    Method does;
  };

  void Add(const std::string& className, const std::string& method, Method does = {});
  void AddPublisher();
  void AddBridge();
  void AddPlugIns();
  void Listen(const JavaArgs& args);
  void Speak();

  std::map<std::string, Entry> methods_;
  std::string activity_ = "GameActivity";
  std::set<std::string> granted_, asked_;

  std::mutex lock_;
  std::condition_variable changed_;
  std::shared_ptr<JavaProxy> listener_;
  std::deque<std::pair<std::string, std::string>> waiting_;
  bool speaking_ = false, ending_ = false;
  std::thread thread_;
};

}  // namespace host
