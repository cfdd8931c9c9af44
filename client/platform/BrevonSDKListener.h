#pragma once
// Brings the answers of the publisher's SDK from its threads to the game: they wait in a list, and the main thread raises
// BrevonSDK::Facade for them in the next frame.
#include <functional>
#include <memory>
#include <string>

#include "host/objects/Message.h"

struct CallbackParameter;
namespace host {
class JavaProxy;
}

class BrevonSDKListener : public host::Component, public host::IMessageReceiver {
  DESCRIBE(BrevonSDKListener, host::Component)

 public:
  static constexpr std::string_view ListenerObjectName = "BrevonSDKAgentListener";

  static BrevonSDKListener* GetInstance();
  // What the SDK calls, on threads of its own.
  static std::shared_ptr<host::JavaProxy> GetAndroidPluginCallbackObject();

  // Any thread. Runs in the next frame, in order, and also when another of that frame fails.
  static void QueueOnMainThread(std::function<void()> action);
  static void QueueOnMainThread(auto action, auto param) {
    QueueOnMainThread([=]() mutable { action(param); });
  }
  // Any thread. Levels: 0 error, 1 warning, 2 information, which nobody gets who didn't ask for it.
  static void LogMessageFromSDK(int level, std::string msg);
  // Any thread. Answers that come while the game quits are dropped.
  static void Brevon_SDK_Callback(const std::string& methodName, const std::string& jsonParam);

  // At once. The answer as one text, "METHOD|JSON": some channels send it by this name to the listener's object.
  static void ListenerCallback(const std::string& param);
  void OnMessage(std::string_view name, const std::any& value) override;
  static void ProcessSdkCallback(const CallbackParameter& callback);

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void OnApplicationQuit();
};
