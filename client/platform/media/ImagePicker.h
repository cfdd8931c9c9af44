/*
 * Separates starting the picker, behind the replaceable IPicker, from receiving its answer, which
 * comes to the component as a message. Show returns no result, so whoever calls it sets Completed
 * and Failed first.
 */
#pragma once
// Lets the player pick one of the phone's pictures. The answer reaches only an object that is named "ImagePicker".
#include <memory>

#include "host/base/Action.h"
#include "host/objects/Message.h"

namespace ZarnThird {

class IPicker {
 public:
  virtual ~IPicker() = default;
  virtual void Show(const std::string& title, const std::string& outputFileName) = 0;
};

class PickerAndroid : public IPicker {
 public:
  // A Java class found by its name, so the compiler can't notice when the two no longer match.
  static constexpr const char* PickerClass = "zarnlibs.tessaly.bridge.Picker";
  void Show(const std::string& title, const std::string& outputFileName) override;
};

class PickerUnsupported : public IPicker {
 public:
  void Show(const std::string& title, const std::string& outputFileName) override;
};

class ImagePicker : public host::Component, public host::IMessageReceiver {
  DESCRIBE_AS("ZarnThird.ImagePicker", ImagePicker, host::Component)

 public:
  Action<const std::string&> Completed;  // the picture's path
  Action<const std::string&> Failed;
  // May be swapped for another picker, but must not be null: Show uses it without a check.
  std::unique_ptr<IPicker> picker = std::make_unique<PickerAndroid>();

  void Show(const std::string& title, const std::string& outputFileName, int /*maxSize*/ = 0) {
    picker->Show(title, outputFileName);
  }
  void OnComplete(const std::string& path) { Completed(path); }
  void OnFailure(const std::string& message) { Failed(message); }
  void OnMessage(std::string_view name, const std::any& value) override;
};

}  // namespace ZarnThird
